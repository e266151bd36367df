/**
 * The resolution governor: it watches frame times and moves the pixel ratio to keep them near their target. This is
 * its state and which frames it believes; what it does about them is in resolutionTrials.ts.
 */
import { roundTo } from '@/base/maths';
import { type FrameBound, FrameWindow, type WindowVerdict } from './FrameWindow';
import { adjustRatio, changeRatio, HOLD, note, type Trial, upTests } from './resolutionTrials';
import type { SampleList } from './SampleList';
import { isBelow, loadCeiling } from './savedCeilings';

/** One frame as the game loop saw it, in ms. */
export interface AdaptFrame {
  now: number;
  /** Since the previous frame. */
  iv: number;
  /** Script time of the previous frame. */
  cpu: number;
  /** The GPU times that have arrived since. */
  gpu: SampleList;
  /** The interval aimed at. */
  target: number;
  /** The moving scene was shown in full. */
  valid: boolean;
}

const QUIET_MS = { afterChange: 1500, raceStart: 6000 } as const;
/** One long interval is a pause. A second in a row is a very slow device, unless it is longer than any frame. */
const LONG_INTERVAL = { fromMs: 250, neverAFrameMs: 2000 } as const;
const STRUGGLING_ABOVE_MS = 40;
const REPORTED_NOTES = 6;

export class AutoResolution {
  /** The pixel ratio in use, and its range. */
  ratio = 1;
  max = 1;
  floor = 1;
  /** The present cap, and the one that is remembered on the device; `max` when there is none. */
  ceiling = 1;
  saved = 1;
  /** When the ceiling may be tested, and how many were set in a row: each is held longer. */
  ceilingUntil = 0;
  ceilingStreak = 0;
  /** The ceiling was set under heavy load, and goes when that does. */
  ceilingHeavy = false;

  /** False at a fixed resolution. Frames are still measured. */
  enabled = true;
  /** The scene is unusually heavy, so nothing learnt now is remembered. */
  heavy = false;
  racing = false;
  /** Seconds of slow frames that no resolution can mend. The game lowers the quality by it. */
  struggle = 0;
  bound: FrameBound = '?';

  readonly window = new FrameWindow();
  trial: Trial | null = null;
  /** Slow and fast windows in a row. */
  slowCount = 0;
  fastCount = 0;
  skipWindows = 0;
  lastChange = -Infinity;
  /** No step down is tried until then, since the last ones gained nothing. */
  noGainUntil = -Infinity;
  noGainStreak = 0;
  /** Frames before this time are not measured. */
  quietUntil = 0;
  /** Long intervals in a row. */
  slowRun = 0;
  prevNow = 0;

  /** For the performance panel: the decisions, the windows judged, and the frames not believed, by cause. */
  readonly log: string[] = [];
  evals = 0;
  lastVerdict: WindowVerdict | null = null;
  readonly drop = { invalid: 0, load: 0, quiet: 0, pause: 0 };

  constructor(readonly onChange: (ratio: number) => void) {}
}

/** Starts afresh. The caller applies the new `ratio` itself. */
export function configureAuto(auto: AutoResolution, max: number, floor: number, enabled: boolean, now: number): void {
  auto.max = max;
  auto.floor = Math.min(floor, max);
  auto.enabled = enabled;
  const remembered = enabled ? loadCeiling(max) : max;
  auto.ratio = auto.ceiling = auto.saved = isBelow(remembered, auto.floor) ? max : remembered;
  const capped = auto.saved < max;
  auto.ceilingUntil = capped ? now + HOLD.firstMs : 0;
  auto.ceilingStreak = capped ? HOLD.rememberedStreak : 0;
  if (capped) note(auto, `teto salvo ${auto.saved}`, now);
  auto.struggle = auto.noGainStreak = 0;
  auto.noGainUntil = -Infinity;
  forgetEvidence(auto, now);
}

function forgetEvidence(auto: AutoResolution, now: number): void {
  auto.trial = null;
  auto.slowCount = auto.fastCount = auto.skipWindows = 0;
  quietAuto(auto, QUIET_MS.afterChange, now);
}

export function quietAuto(auto: AutoResolution, ms: number, now: number): void {
  auto.quietUntil = Math.max(auto.quietUntil, now + ms);
  auto.window.clear();
}

/** The first seconds of a race are busy with things that do not come again. */
export function setRacing(auto: AutoResolution, racing: boolean, now: number): void {
  if (racing && !auto.racing) quietAuto(auto, QUIET_MS.raceStart, now);
  auto.racing = racing;
}

/** `heavyAt` is when known heavy work last ran. */
export function feedFrame(auto: AutoResolution, frame: AdaptFrame, heavyAt: number): void {
  const previous = auto.prevNow;
  auto.prevNow = frame.now;
  if (frame.iv <= 0) return;
  if (isPause(auto, frame.iv)) auto.drop.pause++;
  else if (heavyAt > previous - frame.iv - 1) auto.drop.load++;
  else if (!frame.valid) auto.drop.invalid++;
  else if (frame.now < auto.quietUntil) auto.drop.quiet++;
  else if (auto.window.add(frame)) evaluate(auto, auto.window.close(frame.target, frame.now));
}

function isPause(auto: AutoResolution, iv: number): boolean {
  auto.slowRun = iv > LONG_INTERVAL.fromMs ? auto.slowRun + 1 : 0;
  return auto.slowRun === 1 || iv > LONG_INTERVAL.neverAFrameMs;
}

function evaluate(auto: AutoResolution, verdict: WindowVerdict): void {
  auto.evals++;
  auto.lastVerdict = verdict;
  auto.bound = verdict.bound;
  countStruggle(auto, verdict);
  if (!auto.enabled) return;
  if (auto.skipWindows > 0) auto.skipWindows--;
  else adjustRatio(auto, verdict);
}

function countStruggle(auto: AutoResolution, { mean, iv, now, cpuLimited, seconds }: WindowVerdict): void {
  const canHelp = auto.enabled && isBelow(auto.floor, auto.ratio) && now >= auto.noGainUntil && !cpuLimited;
  if (Math.min(mean, iv) <= STRUGGLING_ABOVE_MS) auto.struggle = 0;
  else if (!canHelp) auto.struggle += seconds;
}

/**
 * Leaves any trial and goes back to the best ratio that is not known to be too slow. A `soft` restore is for the end
 * of a heavy stretch: it lifts only a ceiling that the stretch brought about, but does so before its time.
 */
export function restoreAuto(auto: AutoResolution, reason: string, now: number, soft = false): void {
  if (soft && !auto.ceilingHeavy && isBelow(auto.ratio, auto.max)) {
    quietAuto(auto, QUIET_MS.afterChange, now);
    return;
  }
  if (now >= auto.ceilingUntil) auto.ceiling = Math.max(auto.ceiling, auto.saved);
  if (soft || !isBelow(auto.ceiling, auto.max)) {
    auto.ceiling = auto.saved;
    auto.ceilingUntil = 0;
  }
  const capped = isBelow(auto.ceiling, auto.max);
  if (!capped && !soft) auto.ceilingStreak = 0;
  forgetEvidence(auto, now);
  if (!auto.enabled || !(isBelow(auto.ratio, auto.ceiling) || isBelow(auto.ceiling, auto.ratio))) return;
  note(auto, `${capped ? 'volta para o teto' : 'subiu de volta para'} ${auto.ceiling} (${reason})`, now);
  changeRatio(auto, auto.ceiling, now);
}

function verdictText({ now, iv, cpu, gpu, target }: WindowVerdict): string {
  const times = `iv ${iv.toFixed(1)} cpu ${cpu.toFixed(1)} gpu ${gpu?.toFixed(1) ?? '?'} alvo ${target.toFixed(1)}`;
  return `${Math.round(now / 1000)}s ${times}`;
}

/** A snapshot for the performance panel. */
export function autoInfo(auto: AutoResolution, now: number) {
  const { ratio, max, floor, ceiling, saved, enabled, bound, evals, slowCount, trial, lastVerdict } = auto;
  return {
    ratio,
    max,
    floor,
    ceiling,
    saved,
    upTestsLeft: upTests.left,
    ceilingFor: isBelow(ceiling, max) ? Math.max(0, Math.round((auto.ceilingUntil - now) / 1000)) : 0,
    enabled,
    bound,
    struggle: roundTo(auto.struggle, 1),
    trial: trial && `${trial.dir} ${trial.from}→${trial.to}${trial.phase === 'base' ? ' (medindo)' : ''}`,
    evals,
    lastEval: lastVerdict ? verdictText(lastVerdict) : '',
    slowCount,
    drop: { ...auto.drop },
    log: auto.log.slice(-REPORTED_NOTES),
  };
}
