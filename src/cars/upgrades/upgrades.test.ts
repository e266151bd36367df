// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { DEFAULT_PERF_TABLE, type Upgrade, upgradePrice } from '@/garage/performance/performancePrices';
import { perfStats, STAT_ORDER, statGain } from '@/garage/performance/perfStats';
import { type CarPerf, INDUCTIONS, inductionOwned, normalizePerf, PERF_TIRES, STOCK_PERF, tireOwned } from './carPerf';
import { applyMultipliers, type DriveMultipliers, perfMultipliers, UNIT_MULTIPLIERS } from './driveMultipliers';
import { perfLineHtml } from './perfTexts';

/**
 * Checks the tuning record from reading to display: what `normalizePerf` accepts, how levels and
 * tyres become drive factors, the figures derived from them, and the summary line. Cases list only
 * the fields that differ from `STOCK_PERF`, and this helper fills in the others. The expected
 * numbers are written out by hand, so a change to the effect tables or the level curve has to be
 * carried over here.
 */
const tuned = (fields: Partial<CarPerf>): CarPerf => ({ ...STOCK_PERF, ...fields });
const FULL_TURBO = tuned({ motor: 5, ind: 5, tank: 5, brakes: 5, susp: 5, type: 'turbo' });

// Covers wrong types, levels out of range, an induction or tyre in use that is not owned,
// duplicates, and older records without lists. Owned items come back in the order of the constant
// lists, so `sc, turbo, sc` becomes `turbo, sc`.
test.each<[unknown, Partial<CarPerf>]>([
  [null, {}],
  ['turbo', {}],
  [
    { motor: '3', ind: 2.9, tank: -1, brakes: 9, susp: {}, cheat: 1 },
    { motor: 3, ind: 2, brakes: 5 },
  ],
  [{ type: 'turbo', aspOwn: ['sc'], tire: 'slick', tireOwn: ['rua'] }, { aspOwn: ['sc'] }],
  [
    { type: 'sc', aspOwn: ['sc', 'turbo', 'sc', 'nitro'] },
    { type: 'sc', aspOwn: ['turbo', 'sc'] },
  ],
  [{ type: 'turbo', ind: 0 }, {}],
  [
    { type: 'turbo', ind: 1 },
    { type: 'turbo', ind: 1, aspOwn: ['turbo'] },
  ],
  [{ type: 'sc' }, { type: 'sc', aspOwn: ['sc'] }],
  [{ tires: 2 }, { tire: 'semi', tireOwn: ['semi'] }],
  [{ tires: 2, tire: 'slick' }, { tireOwn: ['semi'] }],
])('%j is read as stock with %j', (stored, fields) => {
  // Compares the whole record, so a stray key such as `cheat` getting through would fail too.
  expect(normalizePerf(stored)).toEqual(tuned(fields));
});

test('whatever a stock car lacks has a price', () => {
  // Counts as free both when there is no price at all and when the price is 0 gems.
  const free = (upgrade: Upgrade) => !upgradePrice(DEFAULT_PERF_TABLE, STOCK_PERF, upgrade)?.gems;
  for (const asp of ['stock', ...INDUCTIONS] as const) expect(free({ asp })).toBe(inductionOwned(STOCK_PERF, asp));
  for (const tire of PERF_TIRES) expect(free({ tire })).toBe(tireOwned(STOCK_PERF, tire));
});

// Level 2 has a share of 0.52, so the motor's 0.12 gives 1 + 0.0624. With everything at level 5,
// motor and tank add up on `boostAccel`: 1 + 0.04 - 0.03 = 1.01.
test.each<[Partial<CarPerf>, Partial<DriveMultipliers>]>([
  [{ type: 'turbo' }, {}],
  [{ tire: 'drift' }, { grip: 0.85, brake: 0.9 }],
  [{ motor: 2 }, { accel: 1.0624, boostAccel: 1.0208 }],
  [{ ind: 4 }, { accelHigh: 1.1376, boostExtra: 1.0344 }],
  [
    { ind: 1, type: 'sc' },
    { accelLow: 1.096, boostAccel: 1.024, boostExtra: 1.006, drain: 1.015 },
  ],
  [
    FULL_TURBO,
    { boostExtra: 1.07, accel: 1.12, boostAccel: 1.01, drain: 0.85, lateral: 1.035, brake: 1.2, spool: 1.15 },
  ],
])('%j drives with %j', (fields, changed) => {
  expect(perfMultipliers(tuned(fields))).toEqual({ ...UNIT_MULTIPLIERS, ...changed });
});

test('factors multiply', () => {
  const factors = { ...UNIT_MULTIPLIERS, drain: 0.5 };
  // The same record is base and factor, which works because the product goes into a copy.
  expect(applyMultipliers(factors, factors)).toEqual({ ...UNIT_MULTIPLIERS, drain: 0.25 });
});

test('the stock car takes 377 steps from 100 to 200 km/h', () => {
  const stock = perfStats(perfMultipliers(STOCK_PERF));
  // `accel` is in seconds, and 120 steps make one second: 377 / 120 = 3.1417.
  expect(stock.accel * 120).toBeCloseTo(377);
  expect(STAT_ORDER.map((stat) => stock[stat].toFixed(4))).toEqual([
    '3.1417',
    '367.2000',
    '3.3333',
    '1.0684',
    '0.1083',
    '0.3333',
  ]);
});

test('a gain is positive for what got better, whichever way its figure runs', () => {
  const stock = perfStats(UNIT_MULTIPLIERS);
  const full = perfStats(perfMultipliers(FULL_TURBO));
  expect([full.accel, full.top]).toEqual([expect.closeTo(2.5583, 4), expect.closeTo(375.768, 4)]);
  // Less time is better, so the ratio is turned over: 3.1417 / 2.5583 - 1 = 0.228. Top speed runs
  // the other way: 375.768 / 367.2 - 1 = 0.0233.
  expect(statGain('accel', full.accel, stock.accel)).toBeCloseTo(0.228, 3);
  expect(statGain('top', full.top, stock.top)).toBeCloseTo(0.0233, 4);
  expect(statGain('agility', perfStats(perfMultipliers(tuned({ tire: 'drift' }))).agility, stock.agility)).toBeLessThan(
    0,
  );
});

test('the performance line names what is fitted, and a label stays text', () => {
  const texts = (selector: string) => [...document.querySelectorAll(selector)].map((node) => node.textContent);
  document.body.innerHTML = String(perfLineHtml(tuned({ motor: 5, ind: 3, type: 'sc', tire: 'semi' }), '<img src=x>'));
  // Had the label been parsed as markup, its text would be empty. The sum is 5 + 3 out of 5 parts
  // times 5 levels.
  expect(texts('.pfl > b, .pfl-sum, .pfl-tire b')).toEqual(['<img src=x>', '8/25', 'Semi-slick']);
  // Found by the part's name in the tooltip, while the visible text names the induction in use.
  expect(texts('[title="Indução: nível 3"]')).toEqual(['Supercharger']);
  document.body.innerHTML = String(perfLineHtml(STOCK_PERF));
  expect(texts('.is-stock .pfl-sum')).toEqual(['original']);
});
