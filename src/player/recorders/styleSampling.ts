/** Who is asked for style metrics today, and how much of them. The server reads its settings by the same rule. */
import { brasiliaDay } from '@/base/brasilia';
import { asRecord, numberIn } from '@/base/fields';
import { fnv1a } from '@/base/hashes';
import { RECORDING_MODES, type RecordingMode } from './drivingSample';

export interface StyleMetricsCfg {
  /** The share of players in a day's sample, in per cent. */
  pct: number;
  /** Runs a day of each of them. */
  porDia: number;
  maxKb: number;
  modos: readonly RecordingMode[];
}

const STYLE_METRICS_DEFAULTS = { pct: 10, porDia: 6, maxKb: 16 } as const;
const LOTS = 10_000;

export function sanitizeStyleMetricsCfg(source: unknown): StyleMetricsCfg {
  const { pct, porDia, maxKb, modos } = asRecord(source);
  return {
    pct: Math.round(numberIn(pct, 0, 100, STYLE_METRICS_DEFAULTS.pct) * 100) / 100,
    porDia: Math.round(numberIn(porDia, 1, 50, STYLE_METRICS_DEFAULTS.porDia)),
    maxKb: Math.round(numberIn(maxKb, 4, 24, STYLE_METRICS_DEFAULTS.maxKb)),
    modos: RECORDING_MODES.filter((mode) => !Array.isArray(modos) || modos.includes(mode)),
  };
}

/** The lot is drawn from the day and the name, so a player is in the sample on every device or on none. */
export function isSampled(name: string, timeMs: number, pct: number): boolean {
  return fnv1a(`${brasiliaDay(timeMs)}|${name.toLowerCase()}`) % LOTS < Math.round(pct * 100);
}
