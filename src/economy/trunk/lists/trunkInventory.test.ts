/*
 * Checks what the trunk lists for a given account. Each case writes a raw user record, has
 * readUser turn it into an account as the program would, and builds the inventory from that and a
 * default look. The helpers then reduce a section to its names. The expected numbers and names
 * come from the real catalogues, so adding a paint, rim or part to those can change them.
 */
import { expect, test } from 'vitest';
import { type AccountUser, readUser } from '@/account/accountUser';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { ownedBodyParts } from './ownedParts';
import { buildTrunkInventory, sectionItems } from './trunkInventory';

const player = (fields: object): AccountUser | null => readUser({ name: 'Ana', owned: [], ...fields });
/**
 * The shop is made to know one name only, so that the other items have to be named from their ids.
 */
const inventory = (fields: object, look = {}) =>
  buildTrunkInventory(player(fields), { ...LOOK_DEFAULTS, ...look }, new Map([['wing:swan', 'Pescoço de cisne']]));
const names = (fields: object, section: string, look = {}) =>
  sectionItems(inventory(fields, look), section).map(({ name }) => name);

test('a VIP has what the shop sells to everybody, for as long as the VIP lasts', () => {
  const { sections, total } = inventory({ vip: true });
  const counts = Object.fromEntries(sections.map(({ id, items }) => [id, items.length]));
  // Nothing is owned here, so all of this comes from the VIP. The single row under "parts" is the
  // one that sums up the common VIP parts.
  expect(counts).toMatchObject({ paints: 5, rims: 6, neons: 1, trails: 8, laser: 4, plates: 6, parts: 1, perf: 0 });
  // No containers are held, so the total has to equal the rows alone.
  expect(total).toBe(Object.values(counts).reduce((sum, count) => sum + count, 0));
  const parts = ownedBodyParts(player({ vip: true }), LOOK_DEFAULTS);
  expect([parts.length, parts.every(({ vipOnly }) => vipOnly)]).toEqual([13, true]);
});

// In the last case "falke8" has nothing tuned and "ghost" is not in the car catalogue, so one row
// remains.
test.each([
  ['a RAINBOW car brings its paint', { owned: ['car:rb_urus'] }, 'paints', ['Rainbow S1']],
  [
    'shop names, and words from an item that it has not told',
    { owned: ['wing:swan', 'wing:roof2', 'parts:all'] },
    'parts',
    ['Pescoço de cisne', 'Roof2', 'Todas as peças'],
  ],
  ['tuned cars only', { perf: { aero: { motor: 3 }, falke8: {}, ghost: { motor: 5 } } }, 'perf', ['Aero RS']],
])('%s', (_, fields, section, expected) => {
  expect(names(fields, section)).toEqual(expected);
});

test('a tuned car tells its levels in one line', () => {
  const aero = { motor: 3, brakes: 2, ind: 4, type: 'turbo', aspOwn: ['turbo'], tire: 'slick', tireOwn: ['slick'] };
  const [row] = sectionItems(inventory({ perf: { aero } }), 'perf');
  // The 9 is motor 3, brakes 2 and induction 4; the tire is named but adds no level.
  expect(row.sub).toBe('Nível 9 de 25 · Turbo 4, Motor 3, Freios 2, Pneu Slick');
});

test('containers that make no sense are passed over', () => {
  const containers = [null, { id: 7 }, { id: 'a', name: 'x'.repeat(60) }, { id: 'b' }];
  // The first two go because their id is not a string. The name of 60 letters is cut to 40, and
  // the missing one becomes "Container".
  const held = inventory({ containers }).containers.map(({ id, name }) => [id, name.length]);
  expect(held).toEqual([
    ['a', 40],
    ['b', 'Container'.length],
  ]);
});
