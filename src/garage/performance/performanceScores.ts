/** The four meters of the tuning tab, worked out from the car's real figures, and how its numbers are written. */
import { once } from '@/base/loading/once';
import { clamp } from '@/base/maths';
import {
  type CarPerf,
  INDUCTIONS,
  PART_MAX_LEVEL,
  PERF_TIRES,
  type PerfTire,
  STOCK_PERF,
} from '@/cars/upgrades/carPerf';
import { perfMultipliers } from '@/cars/upgrades/driveMultipliers';
import { fmtNumber } from '@/shell/text/formats';
import { tr } from '@/shell/text/texts';
import { withUpgrade } from './performancePrices';
import { PERF_STATS, type PerfStat, perfStats, statGain } from './perfStats';

export const METER_GROUPS = ['vel', 'acc', 'nitro', 'ctrl'] as const;
export const METER_BLOCKS = 10;
export const TIRE_BAR_BLOCKS = 5;

export type MeterGroup = (typeof METER_GROUPS)[number];
/** Gains over the stock car. */
export type Scores = Record<MeterGroup, number>;

/** A gain up to this is none. */
const NOTICEABLE = 0.0005;
const LEAST_FULL_SCALE = 0.001;
const ONE_DECIMAL_BELOW = 0.1;
const STAT_DECIMALS: Partial<Record<PerfStat, number>> = { top: 0, nitro: 1 };

export const statsOf = (perf: CarPerf) => perfStats(perfMultipliers(perf));
export const stockStats = once(() => statsOf(STOCK_PERF));

export function groupScores(perf: CarPerf): Scores {
  const stats = statsOf(perf);
  const gain = (stat: PerfStat) => statGain(stat, stats[stat], stockStats()[stat]);
  const ctrl = (gain('brake') + gain('grip') + gain('agility')) / 3;
  return { vel: gain('top'), acc: gain('accel'), nitro: gain('nitro'), ctrl };
}

function scoresBy(score: (group: MeterGroup) => number): Scores {
  return { vel: score('vel'), acc: score('acc'), nitro: score('nitro'), ctrl: score('ctrl') };
}

/** A full meter is the best that any fully tuned car reaches. */
const groupMax = once(() => {
  const maxed = withUpgrade(STOCK_PERF, { stage: PART_MAX_LEVEL });
  const builds = INDUCTIONS.flatMap((type) => PERF_TIRES.map((tire) => groupScores({ ...maxed, type, tire })));
  return scoresBy((group) => Math.max(LEAST_FULL_SCALE, ...builds.map((scores) => scores[group])));
});

export function meterBlocks(group: MeterGroup, score: number): number {
  return clamp(Math.round((METER_BLOCKS * score) / groupMax()[group]), 0, METER_BLOCKS);
}

/** Empty for a gain too small to tell. */
export function trendOf(gain: number): 'up' | 'down' | '' {
  if (Math.abs(gain) <= NOTICEABLE) return '';
  return gain > 0 ? 'up' : 'down';
}

/** What the tyre changes against the street tyre, in blocks of its bars; negative for a loss. */
export function tireEffectBlocks(perf: CarPerf, tire: PerfTire): Scores {
  const [fitted, street] = [groupScores({ ...perf, tire }), groupScores({ ...perf, tire: 'rua' })];
  return scoresBy((group) => {
    const change = fitted[group] - street[group];
    return trendOf(change) ? Math.sign(change) * clamp(meterBlocks(group, Math.abs(change)), 1, TIRE_BAR_BLOCKS) : 0;
  });
}

function withDecimals(value: number, decimals: number): string {
  return fmtNumber(value, { minimumFractionDigits: decimals, maximumFractionDigits: decimals });
}

/** "+5,0%", "−25%", or "original". */
export function signedPercent(gain: number): string {
  if (!trendOf(gain)) return tr('gar.pf.original');
  const size = Math.abs(gain);
  return `${gain > 0 ? '+' : '−'}${withDecimals(100 * size, size < ONE_DECIMAL_BELOW ? 1 : 0)}%`;
}

export function statText(stat: PerfStat, value: number): string {
  return `${withDecimals(value, STAT_DECIMALS[stat] ?? 2)} ${PERF_STATS[stat].unit}`;
}
