/*
 * Checks how a look is cut back to what an account may wear, and which cars the garage offers.
 * Looks are built with `lookFrom`, which must leave the tested fields intact, and then judged by
 * `lookHasLocked` and `clampLook` against rights made of switches, VIP and a list of item ids.
 * Launch switches, the owner provider and the server clock are state of the page, so the first two
 * are set anew before each test. The later tests cover trunk pieces, which belong to one car, and
 * the rainbow sale, which depends on time.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { DAY_MS } from '@/base/durations';
import { serverNow, setServerClock } from '@/base/serverClock';
import { HAND_MADE_IDS, MODEL_IDS, RAINBOW_IDS } from '@/cars/catalogue/modelIds';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';
import { sanitizeLook } from '@/cars/look/sanitizeLook';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { carOwned } from './carOwnership';
import { clampLook, lookHasLocked } from './clampLook';
import { lookSwitches } from './lookSwitches';
import { trunkList } from './ownedItems';
import { garageModels, lookFrom, lookParts, ownedForCar, rightsOf, setOwnerProvider } from './pageLooks';
import { countdownText, RAINBOW_S1, rainbowState } from './rainbowSale';

/**
 * Type a; r is 27, that is parts 11 plus the mirror bit 16; width a = 10, position h = 17, outline
 * 2, extra 00, then the two colours.
 */
const TWIN_STRIPES = 'arah200f3efe6111111';
/**
 * Parts are 0 here, which `normalizeStripeCode` accepts only because the banner type allows no
 * parts at all.
 */
const BANNER = 'h0gh100111111f3efe6';

// With their switches off, `carOwned` refuses the s2 cars and the carriola even to their owners.
// The null owner keeps one test's trunk pieces out of the next.
beforeEach(() => {
  takeLaunchSwitches({ escape2: true, carriola: true, s2: true });
  setOwnerProvider(() => null);
});

afterEach(() => vi.useRealTimers());

// Each row gives the fields of a look, items that are enough to unlock it, and whether VIP alone
// would do as well.
test.each<[fields: Partial<CarLook>, items: string[], vipOpensIt: boolean]>([
  [{ paint: 'chrome' }, ['paint:chrome'], true],
  [{ neon: 'rgb' }, ['neon:rgb'], true],
  [{ rim: 'star5' }, ['rims:all'], true],
  [{ trail: 'glitch' }, ['trails:all'], true],
  [{ laser: 'green' }, ['laser:farol'], true],
  [{ plateText: 'RIO', plateStyle: 'jdm' }, ['plate:custom'], true],
  [{ skirts: 'kit' }, ['bumpers:all'], true],
  [{ paint: 'camp_s3' }, ['paint:camp_s3'], false],
  [{ neon: 'lv_aurora' }, ['neon:lv_aurora'], false],
  [{ paint: 'excl-red' }, ['x:ryu_rubi'], false],
  [{ paint: 'phantom' }, ['x:fantasma'], false],
  [{ paint: 'sakura' }, ['paint:sakura'], false],
  [{ neon: 'toxico' }, ['neon:toxico'], false],
  [{ wheels: 'acido' }, ['wcol:acido'], false],
  [{ laser: 'rgb' }, ['laser:rgb'], false],
  [{ laser: 'sakura' }, ['laser:sakura'], false],
  [{ trail: 'storm' }, ['trail:storm'], false],
  [{ trail: 'rks1_chall' }, ['trail:rks1_chall'], false],
  [{ wing: 'triple' }, ['kit:premium'], false],
  [{ nc: 'gold' }, ['nitro:gold'], false],
  [{ sx: '00b20', sxc: '12' }, ['turbo:ryu'], false],
  [{ gc: '45ck', gt: 's' }, ['acc:gapcam', 'gct:sakura'], false],
  [{ ts: 'fl5' }, ['tow:neon'], false],
  [{ fx: 'ka' }, ['perso:fitax'], false],
  [{ esc: 1 }, ['perso:escada'], false],
  [{ cb: 3 }, ['perso:camber'], false],
  [{ dk: 'tovan01', d1: '0323g1a50' }, ['decal:tovan01'], false],
  [{ fa1: BANNER, fat: 'Rio' }, ['fx:jdm'], false],
  [{ model: 'senko' }, ['cars:all'], false],
  [{ model: 'onca' }, ['car:onca'], false],
  [{ model: 'sarthe' }, ['x:sarthe'], false],
  [{ model: 's2_albion' }, ['car:s2_albion'], false],
  [{ model: 'carriola' }, ['xc:carriola'], false],
  [{ model: 'rb_m5', paint: 'rainbow_s1' }, ['car:rb_m5'], false],
])('%j needs %j', (fields, items, vipOpensIt) => {
  // Frozen, so a clamp that wrote to its argument would throw instead of passing unnoticed.
  const look = Object.freeze(lookFrom(fields));
  // If `lookFrom` had dropped a field, the checks below would run on a look with nothing to lock.
  expect(look).toMatchObject(fields);
  expect([
    lookHasLocked(look, rightsOf(false, [])),
    lookHasLocked(look, rightsOf(true, [])),
    lookHasLocked(look, rightsOf(false, items)),
  ]).toEqual([true, !vipOpensIt, false]);
  expect(clampLook(look, rightsOf(false, items))).toEqual(look);
  // Sanitised again before the comparison, so the clamp itself need not clear fields that mean
  // nothing without the locked one.
  expect(sanitizeLook(clampLook(look, rightsOf(false, [])), lookSwitches())).toEqual(LOOK_DEFAULTS);
});

describe('the order of the clamp', () => {
  test('the rainbow paint goes with its car, and an owned paint stays', () => {
    expect(clampLook(lookFrom({ model: 'rb_m5', paint: 'rainbow_s1' }), rightsOf(true, []))).toEqual(LOOK_DEFAULTS);
    expect(clampLook(lookFrom({ model: 'rb_m5', paint: 'matte' }), rightsOf(true, []))).toEqual(
      lookFrom({ paint: 'matte' }),
    );
  });

  // The `pl:` item locks kaze, so the look falls back to aero. Only then are trunk pieces looked
  // up: aero's blade rim stays and kaze's swan wing goes. Looking them up before the fallback
  // would give the reverse.
  test('trunk pieces count on the car that is left after the clamp', () => {
    const owned = ['pl:kaze'];
    setOwnerProvider(() => ({ owned, tk: { kaze: ['wing:swan'], aero: ['rim:blade'] } }));
    const clamped = clampLook(lookFrom({ model: 'kaze', wing: 'swan', rim: 'blade' }), rightsOf(false, owned));
    expect(clamped).toEqual(lookFrom({ model: 'aero', rim: 'blade' }));
  });

  test('a kit and a set of stripes keep what is owned of them', () => {
    const look = lookFrom({ sx: 'abb2c', sxc: '12', fa1: BANNER, fa2: TWIN_STRIPES, fat: 'Rio' });
    // Of `abb2c` only the ecu a is owned, and the turbo takes its level 2 along, which leaves
    // `a0000`. The banner goes too, so the twin stripes move up to `fa1` and the text has nothing
    // to carry it.
    expect(clampLook(look, rightsOf(false, ['ecu:leve', 'fx:dupla']))).toEqual(
      lookFrom({ sx: 'a0000', sxc: '12', fa1: TWIN_STRIPES }),
    );
  });
});

test('the rules go by the switches and rights that they are handed, whatever the page has', () => {
  const switches = { s2Cars: true, carriola: true, escapeKits: true, basicParts: true };
  const rights = { switches, vip: false, owned: ['car:s2_kaminari', 'xc:carriola'] };
  for (const model of ['s2_kaminari', 'carriola']) {
    const look = sanitizeLook({ model, wing: 'gt' }, switches);
    expect(clampLook(look, rights)).toMatchObject({ model, wing: 'stock' });
    // A single millisecond of trial keeps the gt wing, which the owned list does not open.
    expect(clampLook(look, { ...rights, basicTrialMs: 1 }).wing).toBe('gt');
    expect(clampLook(look, { ...rights, owned: [] }).model).toBe('aero');
  }
});

test('a prize edition does not unlock the gold paint', () => {
  const gold = lookFrom({ paint: 'excl-gold' });
  expect([['x:rk_s1_gm'], ['x:aero_ouro']].map((owned) => lookHasLocked(gold, rightsOf(false, owned)))).toEqual([
    true,
    false,
  ]);
});

test('trunk pieces join only the account’s own list, on their own car', () => {
  const owned = ['neon:rgb'];
  setOwnerProvider(() => ({ owned, tk: { ryu: ['wing:swan', 'neon:rgb'] } }));
  // `neon:rgb` is both owned and in the trunk, yet is listed once.
  expect(ownedForCar(owned, 'ryu')).toEqual(['neon:rgb', 'wing:swan']);
  // A plain object inherits `constructor`, so an unguarded lookup by model would find a function
  // instead of no pieces.
  expect(ownedForCar(owned, 'constructor')).toBe(owned);
  const wing = (model: string, list: string[]) => lookParts(lookFrom({ model, wing: 'swan' }), false, list).wing;
  // The last list has equal contents but is a copy: trunk pieces join only the very array that the
  // provider hands out.
  expect([wing('ryu', owned), wing('kaze', owned), wing('ryu', [...owned])]).toEqual(['swan', 'stock', 'stock']);
});

test('the trunk list drops what is no piece', () => {
  expect(trunkList({})).toBeNull();
  // Null and the entry with a numeric id are dropped. The piece that stays gets its item as name,
  // 0 for the unreadable `at`, and empty text for the rest.
  expect(
    trunkList({ trunk: [null, { id: 3, item: 'a' }, { id: 'p1', item: 'wing:swan', at: 'x', car: 'ryu' }] }),
  ).toEqual([{ id: 'p1', item: 'wing:swan', name: 'wing:swan', cat: '', at: 0, from: '', car: 'ryu' }]);
});

test('a guest drives the hand-made cars, and so does a VIP', () => {
  expect(MODEL_IDS.filter((model) => carOwned(model, rightsOf(true, [])))).toEqual(HAND_MADE_IDS);
});

test('the garage lists by family and by the server’s clock, and hides what must be won', () => {
  // The device clock stands at the end of the sale and the server's at its start, so reading the
  // wrong one would change the list. The NaN must leave the server time as it was.
  vi.useFakeTimers({ now: RAINBOW_S1.end });
  setServerClock(RAINBOW_S1.start);
  setServerClock(Number.NaN);
  expect(serverNow()).toBe(RAINBOW_S1.start);
  expect(garageModels([]).slice(-4)).toEqual(['quaranta', 'rb_a3', 'rb_c180', 'rb_m5']);
  // Owned cars join their family's place rather than the end: `rb_g63` is listed though its sale
  // has not begun, and fantasma comes before the s2 car.
  const rich = garageModels(['car:rb_g63', 'xc:carriola', 'car:s2_albion', 'x:fantasma']);
  expect(rich.slice(-8).join(' ')).toBe('quaranta fantasma s2_albion carriola rb_a3 rb_c180 rb_m5 rb_g63');
});

test('the rainbow sale rolls through its cars', () => {
  const onDay = (id: string, day: number) => rainbowState(id, RAINBOW_S1.start + day * DAY_MS);
  expect(RAINBOW_S1.cars.map(({ id }) => id)).toEqual(RAINBOW_IDS);
  // The start of a sale window is inside it and the end is not: `rb_jetta` sells from day 6 until
  // just before day 12.
  expect([5.9, 6, 11.9, 12].map((day) => onDay('car:rb_jetta', day))).toEqual(['soon', 'sale', 'sale', 'gone']);
  expect([onDay('rb_g63', 45.9), onDay('rb_g63', 46), onDay('aero', 0)]).toEqual(['sale', 'gone', null]);
  // At most two units are shown, and a last part-second rounds up: 90,061,000 ms is 1d 1h 1min 1s
  // and gives `1d 1h`, while 59,500 ms gives `60s`. Past times stop at `0s`.
  expect([90_061_000, DAY_MS, 3_600_000, 120_000, 59_500, -5].map((ms) => countdownText(ms, 0))).toEqual([
    '1d 1h',
    '1d',
    '1h 00min',
    '2min',
    '60s',
    '0s',
  ]);
});
