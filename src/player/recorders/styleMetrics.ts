/** The server's wish for style metrics, kept on the device, and how many have been sent today. */
import { brasiliaDay } from '@/base/brasilia';
import { isFiniteNumber } from '@/base/fields';
import type { LaunchAnswer } from '@/base/launchTable';
import { readRecord, writeJson } from '@/base/storage';
import { devOverride } from '@/shell/launch/devParams';
import { readTrusted, writeStamped } from '@/shell/launch/trustedRecords';
import type { RecordingMode } from './drivingSample';
import { isSampled, type StyleMetricsCfg, sanitizeStyleMetricsCfg } from './styleSampling';

const KEYS = { wish: 'corvena.mest', sentToday: 'corvena.mest.n' } as const;
const EVERYBODY_PCT = 100;

/**
 * Null until somebody first asks. After that the stored wish is not read again, and a launch
 * answer replaces both this and the stored copy.
 */
let held: { on: boolean; cfg: StyleMetricsCfg } | null = null;

function wishOf(on: unknown, cfg: unknown) {
  // Only a literal `true` switches the metrics on. When they are off, the settings that came along
  // are dropped.
  return { on: on === true, cfg: sanitizeStyleMetricsCfg(on === true ? cfg : null) };
}

function wish() {
  if (held) return held;
  const { on, cfg } = readTrusted(KEYS.wish);
  held = wishOf(on, cfg);
  return held;
}

export function applyStyleMetrics(launch: LaunchAnswer): void {
  held = wishOf(launch.metricasEstilo, launch.metricasCfg);
  writeStamped(KEYS.wish, held);
}

export function styleMetricsOn(): boolean {
  // With `??`, an override of `false` also beats the server's wish.
  return devOverride('metricasEstilo') ?? wish().on;
}

export function styleUploadMaxBytes(): number {
  return wish().cfg.maxKb * 1024;
}

/** Today, while this player is in its sample and still owes a run of this kind; otherwise null. */
export function styleSampleDay(name: string, mode: RecordingMode): string | null {
  const { pct, porDia, modos } = wish().cfg;
  if (!styleMetricsOn() || name === '' || !modos.includes(mode)) return null;
  // Read once, so that the day and the lot cannot fall on different sides of midnight.
  const now = Date.now();
  const day = brasiliaDay(now);
  // The override lets in every name, as all lots from 0 to 9999 are below 10,000, but the modes
  // and the daily number still hold.
  const sampled = isSampled(name, now, devOverride('metricasEstilo') ? EVERYBODY_PCT : pct);
  return sampled && sentOn(day) < porDia ? day : null;
}

export function bumpStyleSamples(day: string): void {
  writeJson(KEYS.sentToday, { d: day, n: sentOn(day) + 1 });
}

function sentOn(day: string): number {
  // A count from another day is worth 0, so the next bump starts again at 1 without any clearing.
  const { d, n } = readRecord(KEYS.sentToday);
  return d === day && isFiniteNumber(n) ? n : 0;
}
