/**
 * Works out the display's refresh period from the intervals between frames. Browsers do not tell it, and a slow game
 * sees only multiples of it.
 */

export const PERIOD_60_HZ_MS = 1000 / 60;

const COMMON_RATES_HZ = [60, 75, 90, 100, 120, 144, 165, 240] as const;

const DETECTION = {
  fewestIntervals: 8,
  longestUsableMs: 100,
  /** No frame comes faster than the display, give or take the clock's jitter. */
  shortestShare: 0.95,
  toleranceMs: 0.7,
  toleranceShare: 0.035,
  fittingShare: 0.9,
  /** A shortest interval above this is more than one period of any display. */
  slowestDisplayMs: 21,
  /** Apple's displays run at 60 or at 120 Hz, and their clock is too coarse for the general test. */
  appleFastMs: 12.5,
  appleFastShare: 0.25,
} as const;

function shareOfMultiples(intervals: ArrayLike<number>, periodMs: number): number {
  let fitting = 0;
  for (let i = 0; i < intervals.length; i++) {
    const nearestMs = Math.max(1, Math.round(intervals[i] / periodMs)) * periodMs;
    const toleranceMs = Math.max(DETECTION.toleranceMs, DETECTION.toleranceShare * nearestMs);
    if (Math.abs(intervals[i] - nearestMs) <= toleranceMs) fitting++;
  }
  return fitting / intervals.length;
}

/** The period in ms, or 0 when the intervals cannot tell. */
export function frameVsyncMs(intervals: ArrayLike<number>, shortestMs: number): number {
  if (shortestMs > DETECTION.longestUsableMs) return 0;
  if (intervals.length >= DETECTION.fewestIntervals) {
    for (const rate of COMMON_RATES_HZ) {
      const periodMs = 1000 / rate;
      if (shortestMs < DETECTION.shortestShare * periodMs) continue;
      if (shareOfMultiples(intervals, periodMs) >= DETECTION.fittingShare) return periodMs;
    }
  }
  if (shortestMs <= DETECTION.slowestDisplayMs) return shortestMs;
  // Rounds a half down: 25 ms, midway between one period and two, is no display of 80 Hz.
  return shortestMs / Math.max(1, Math.ceil(shortestMs / PERIOD_60_HZ_MS - 0.5));
}

/** The time between two pictures of an iPhone's or iPad's display, in ms; 0 while it is not known. */
export function iosVsyncMs(intervals: ArrayLike<number>): number {
  if (intervals.length < DETECTION.fewestIntervals) return 0;
  let fast = 0;
  for (let i = 0; i < intervals.length; i++) if (intervals[i] < DETECTION.appleFastMs) fast++;
  return fast >= DETECTION.appleFastShare * intervals.length ? PERIOD_60_HZ_MS / 2 : PERIOD_60_HZ_MS;
}
