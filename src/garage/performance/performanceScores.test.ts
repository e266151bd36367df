// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { STOCK_PERF } from '@/cars/upgrades/carPerf';
import { DEFAULT_PERF_TABLE, tableAt, upgradePrice, withUpgrade } from './performancePrices';
import { groupScores, METER_GROUPS, meterBlocks, signedPercent, tireEffectBlocks } from './performanceScores';
import './performanceTexts';

// Checks the figures of the tuning tab: how a gain becomes meter blocks or a percentage, and how a
// timed deal lowers a price without bringing it to zero.
test('the meters run from a stock car to the best build, and a tyre shows what it gives and takes', () => {
  const best = withUpgrade(STOCK_PERF, { stage: 5 });
  expect(METER_GROUPS.map((group) => meterBlocks(group, groupScores(STOCK_PERF)[group]))).toEqual([0, 0, 0, 0]);
  expect(meterBlocks('vel', groupScores({ ...best, type: 'turbo', tire: 'slick' }).vel)).toBe(10);
  expect(meterBlocks('ctrl', groupScores({ ...STOCK_PERF, tire: 'drift' }).ctrl)).toBe(0);
  expect(tireEffectBlocks(best, 'rua')).toEqual({ vel: 0, acc: 0, nitro: 0, ctrl: 0 });
  expect(Object.values(tireEffectBlocks(best, 'slick')).map(Math.sign)).toEqual([1, 1, 0, -1]);
  // 0.0005 lies exactly on the limit that still counts as no gain. Below 10% one decimal is
  // written, from there on none.
  expect([0.0005, 0.05, -0.25].map(signedPercent)).toEqual(['original', '+5,0%', '−25%']);
});

test('a deal never makes anything free, says nothing where it saves nothing, and ends at its time', () => {
  const table = { ...DEFAULT_PERF_TABLE, deal: { part: 'motor', off: 90, ends: 1000 } } as const;
  const priceAt = (now: number, level: number) =>
    upgradePrice(tableAt(table, now), { ...STOCK_PERF, motor: level - 1 }, { part: 'motor', level });
  // 90% off 2 gems would leave 0.2, but the price stops at 1 gem, with 20 gold to match.
  expect(priceAt(999, 3)).toEqual({ gems: 1, gold: 20, was: { gems: 2, gold: 40 } });
  expect(priceAt(1000, 3)).toEqual({ gems: 2, gold: 40 });
  // Level 1 costs 1 gem even without the deal, so nothing is saved and `was` stays out.
  expect(priceAt(999, 1)).toEqual({ gems: 1, gold: 20 });
});
