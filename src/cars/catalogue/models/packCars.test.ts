/*
 * Checks the pack cars as data, without drawing any of them. One test holds the list of
 * definitions against the catalogue of what each pack sells; the other runs once for each expanded
 * spec and measures its outline, cabin and colours. The first reads the compact definitions and
 * the second the specs made from them, so a slip in a drawing's figures shows up under that car's
 * id.
 */
import { expect, test } from 'vitest';
import { axleStations } from '@/cars/catalogue/CarSpec';
import { PACK_MODELS } from '@/cars/catalogue/modelIds';
import { PAINTS } from '@/cars/cosmetics/paints';
import { WHEEL_COLORS } from '@/cars/cosmetics/wheels';
import { SideProfile } from '@/cars/geometry/SideProfile';
import { PACK_CAR_DEFS, PACK_CAR_SPECS } from './packCars';

test('every pack holds exactly the cars that it is sold with', () => {
  // Flattens the packs into one list of id and pack pairs, pack by pack: a key us whose list
  // begins with toross gives { id: 'toross', pack: 'us' } as its first pair.
  const sold = Object.entries(PACK_MODELS).flatMap(([pack, ids]) => ids.map((id) => ({ id, pack })));
  // Arrays are matched by position and length, so a missing, extra or reordered car fails even
  // when the ids are otherwise right. Within each car only id and pack are compared, and the other
  // fields of the definition are ignored.
  expect(PACK_CAR_DEFS).toMatchObject(sold);
});

test.each(Object.values(PACK_CAR_SPECS))('$id is drawn within its dimensions, in colours that exist', (car) => {
  const { body, cabin, roof, length, wheelR, signature } = car;
  const profile = new SideProfile(body, car.boxy);
  // The outline above each axle must clear the wheel's diameter by more than 0.135, and a tie
  // fails. With a wheelR of 0.35 the height there has to exceed 0.7 + 0.135 = 0.835, so a larger
  // wheel may need a higher body line.
  for (const axle of Object.values(axleStations(car))) expect(profile.topY(axle)).toBeGreaterThan(2 * wheelR + 0.135);
  // Stations run to both sides of zero, hence the absolute value: a car 4 long may have points
  // from -2 to 2, both ends included.
  for (const [station] of body) expect(Math.abs(station)).toBeLessThanOrEqual(length / 2);
  // Ties the roof figures to the cabin drawing: the stations of its second and second-to-last
  // points, then its greatest height. Corsario's cabin points give [-0.42, 0.34, 1.19]. The
  // comparison has no tolerance, so an extra point next to either end of the cabin shifts which
  // stations are read and fails here.
  expect([cabin[1][0], cabin[cabin.length - 2][0], Math.max(...cabin.map(([, y]) => y))]).toEqual(roof);
  // A spec with no signature yields undefined, which is not among the ids, so the optional
  // chaining still ends in a failure and not in a skipped check.
  expect(PAINTS.map(({ id }) => id)).toContain(signature?.paint);
  expect(WHEEL_COLORS.map(({ id }) => id)).toContain(signature?.wheels);
});
