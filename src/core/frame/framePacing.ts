/**
 * Steady pacing: an even 40 frames a second look better than 50 that stumble. When the game cannot keep up with the
 * display it is locked to a whole number of display periods, and now and then one period less is put on trial.
 */
import { isIosDevice } from '@/shell/device';
import { frameVsyncMs, iosVsyncMs, PERIOD_60_HZ_MS } from './displayPeriod';

const WINDOW_MS = 1000;

const ESTIMATE = { shortestMs: 2, longestMs: 100, mostIntervals: 512, windowsKept: 5 } as const;

const JUDGE = {
  longestIntervalMs: 250,
  fewestFrames: 8,
  /** The slowest pace that may be locked: 40 frames a second, or 30 when the player asked for pacing. */
  slowestAutoMs: 25.1,
  slowestChosenMs: 33.4,
  /** Left to itself, pacing never makes frames this much longer than they come anyway. */
  acceptableSlowdown: 1.25,
  clearlySlower: 1.12,
  /** A mean this share of a period over a whole number still counts as that number. */
  periodSlack: 0.2,
  lateShare: 0.1,
  /** Script time must fit in this share of the faster pace before it is tried. */
  headroom: 0.95,
  holdFreeMs: 10_000,
} as const;

const TRIAL = {
  lastsMs: 2500,
  firstWaitMs: 4000,
  longestWaitMs: 60_000,
  /** Falling behind this soon after a trial that passed counts against the next one. */
  regretMs: 20_000,
} as const;

export class FramePaceState {
  /** The display's period in ms. */
  P = PERIOD_60_HZ_MS;
  /** The estimates of the last windows; `P` is their median. */
  readonly mins: number[] = [];
  /** The estimation window: its start, its intervals and the shortest of them. */
  wT = 0;
  readonly ivs = new Float64Array(ESTIMATE.mostIntervals);
  ivCount = 0;
  wMin = Infinity;

  /** Display periods per game frame; 0 while the game runs free. */
  k = 0;
  /** The smallest `k` that the frame cap allows. */
  kMin = 1;
  /** When the judging window began. */
  t0 = 0;
  /** The window's frames. */
  n = 0;
  /** The window's late frames. */
  miss = 0;
  /** The window's intervals, summed up. */
  sum = 0;
  /** The window's script time, summed up. */
  cpu = 0;

  /** When `k` was last changed, and how long good frames must last before a smaller one is tried. */
  okSince = 0;
  wait: number = TRIAL.firstWaitMs;
  /** When the running trial began (0 for none), the `k` to fall back to, and when a trial last passed. */
  trial = 0;
  prevK = 0;
  upAt = -Infinity;
  /** Until then pacing stays off. */
  holdFree = 0;
}

/** One game frame, as the pacing judges it. */
export interface PacedFrame {
  now: number;
  /** The interval since the game frame before, in ms. */
  iv: number;
  /** The script time of the game frame before, in ms. */
  cpu: number;
  valid: boolean;
}

/** A second of frames, summed up. */
interface Verdict {
  now: number;
  meanMs: number;
  lateShare: number;
  cpuMs: number;
  /** The least `k`: about 60 frames a second. */
  lo: number;
  /** The highest `k`: the slowest pace allowed. */
  hi: number;
  auto: boolean;
}

/** Feeds the estimate of the display's period. `reportedHz` is the rate that an app shell reports, or 0. */
export function paceScreen(rt: FramePaceState, now: number, intervalMs: number, reportedHz: number): void {
  if (reportedHz > 0) {
    rt.P = 1000 / reportedHz;
    restartEstimate(rt, now);
    return;
  }
  if (intervalMs > ESTIMATE.shortestMs && intervalMs < ESTIMATE.longestMs) {
    rt.wMin = Math.min(rt.wMin, intervalMs);
    if (rt.ivCount < rt.ivs.length) rt.ivs[rt.ivCount++] = intervalMs;
  }
  if (now - rt.wT < WINDOW_MS) return;

  const intervals = rt.ivs.subarray(0, rt.ivCount);
  const periodMs = isIosDevice() ? iosVsyncMs(intervals) : frameVsyncMs(intervals, rt.wMin);
  restartEstimate(rt, now);
  if (periodMs === 0) return;
  if (rt.mins.push(periodMs) > ESTIMATE.windowsKept) rt.mins.shift();
  rt.P = Float64Array.from(rt.mins).sort()[rt.mins.length >> 1];
}

/** The locked frame interval in ms under a cap of `capMs` (0 for none), or 0 while the game runs free. */
export function paceTarget(rt: FramePaceState, capMs: number): number {
  rt.kMin = Math.max(1, Math.round(capMs / rt.P));
  if (rt.k === 0) return 0;
  rt.k = Math.max(rt.k, rt.kMin);
  return rt.k * rt.P;
}

/** Counts a frame and, once a second, judges the pace. `auto`: the player never set the pacing option. */
export function paceUpdate(rt: FramePaceState, frame: PacedFrame, auto: boolean): void {
  const { now, iv } = frame;
  if (!frame.valid || iv <= 0 || iv > JUDGE.longestIntervalMs) {
    restartJudging(rt, now);
    return;
  }
  rt.n++;
  rt.sum += iv;
  rt.cpu += frame.cpu;
  if (rt.k > 0 && iv > (rt.k + 0.5) * rt.P) rt.miss++;
  if (now - rt.t0 < WINDOW_MS) return;

  if (rt.n >= JUDGE.fewestFrames) judge(rt, verdictOf(rt, now, auto));
  restartJudging(rt, now);
}

/** Starts over after the display was switched to another rate. */
export function paceRetune(rt: FramePaceState, now: number, rateHz: number): void {
  rt.P = 1000 / rateHz;
  rt.mins.length = 0;
  rt.k = 0;
  rt.trial = 0;
  rt.holdFree = 0;
  rt.okSince = now;
  restartEstimate(rt, now);
  restartJudging(rt, now);
}

function restartEstimate(rt: FramePaceState, now: number): void {
  rt.wT = now;
  rt.ivCount = 0;
  rt.wMin = Infinity;
}

function restartJudging(rt: FramePaceState, now: number): void {
  rt.t0 = now;
  rt.n = rt.miss = rt.sum = rt.cpu = 0;
}

function verdictOf(rt: FramePaceState, now: number, auto: boolean): Verdict {
  const lo = Math.max(rt.kMin, Math.round(PERIOD_60_HZ_MS / rt.P));
  const hi = Math.max(lo, Math.floor((auto ? JUDGE.slowestAutoMs : JUDGE.slowestChosenMs) / rt.P));
  return { now, meanMs: rt.sum / rt.n, lateShare: rt.miss / rt.n, cpuMs: rt.cpu / rt.n, lo, hi, auto };
}

function judge(rt: FramePaceState, verdict: Verdict): void {
  rt.k = Math.min(rt.k, verdict.hi);
  if (rt.k === 0) judgeFreeRunning(rt, verdict);
  else if (verdict.lateShare > JUDGE.lateShare) slowDown(rt, verdict);
  else trySpeedingUp(rt, verdict);
}

function judgeFreeRunning(rt: FramePaceState, verdict: Verdict): void {
  const { now, meanMs, lo, hi } = verdict;
  if (now < rt.holdFree) return;
  if (meanMs <= rt.kMin * rt.P * JUDGE.clearlySlower) {
    passTrialWhenDue(rt, now);
    return;
  }
  if (rt.trial) {
    failTrial(rt);
  } else {
    const k = Math.min(hi, Math.max(lo, Math.ceil(meanMs / rt.P - JUDGE.periodSlack)));
    if (!isAcceptable(rt, k, verdict)) {
      rt.holdFree = now + JUDGE.holdFreeMs;
      return;
    }
    rt.k = k;
  }
  rt.okSince = now;
}

function slowDown(rt: FramePaceState, verdict: Verdict): void {
  const { now } = verdict;
  rt.okSince = now;
  if (rt.trial) {
    failTrial(rt);
    return;
  }
  if (rt.k >= verdict.hi) return;
  if (isAcceptable(rt, rt.k + 1, verdict)) {
    rt.k++;
    if (now - rt.upAt < TRIAL.regretMs) waitLonger(rt);
  } else {
    rt.k = 0;
    rt.holdFree = now + JUDGE.holdFreeMs;
  }
}

function trySpeedingUp(rt: FramePaceState, { now, cpuMs, lo }: Verdict): void {
  passTrialWhenDue(rt, now);
  const steadyMs = now - rt.okSince;
  if (steadyMs > TRIAL.longestWaitMs) rt.wait = TRIAL.firstWaitMs;
  const fasterK = rt.k - 1;
  if (rt.trial || steadyMs <= rt.wait || cpuMs >= fasterK * rt.P * JUDGE.headroom) return;
  rt.prevK = rt.k;
  rt.k = fasterK < lo ? 0 : fasterK;
  rt.trial = rt.okSince = now;
}

function isAcceptable(rt: FramePaceState, k: number, { auto, lo, meanMs }: Verdict): boolean {
  return !auto || k <= lo || k * rt.P <= JUDGE.acceptableSlowdown * meanMs;
}

function passTrialWhenDue(rt: FramePaceState, now: number): void {
  if (!rt.trial || now - rt.trial <= TRIAL.lastsMs) return;
  rt.trial = 0;
  rt.upAt = now;
}

function failTrial(rt: FramePaceState): void {
  rt.k = Math.max(rt.k, rt.prevK);
  rt.trial = 0;
  waitLonger(rt);
}

function waitLonger(rt: FramePaceState): void {
  rt.wait = Math.min(TRIAL.longestWaitMs, 2 * rt.wait);
}
