/**
 * The governor's decisions. Every change of resolution is a trial that is kept only when it paid off, and one that
 * failed is not tried again for a while: a plain "lower when slow, raise when fast" would swing for ever.
 */
import { roundTo } from '@/base/maths';
import type { AutoResolution } from './AutoResolution';
import type { WindowVerdict } from './FrameWindow';
import { isBelow, saveCeiling } from './savedCeilings';

export interface Trial {
  dir: 'down' | 'up';
  /** A step down first measures the old ratio again, in the "base" phase. */
  phase: 'base' | 'test';
  /** 2 for the second step of a step down whose first gained nothing. */
  depth: 1 | 2;
  from: number;
  to: number;
  baseIv: number;
  /** Windows to skip after the change. */
  settle: number;
  samples: number[];
}

const STEP = 0.25;
/** Shares of the target interval. */
const PACE = { slowAbove: 1.2, fastUpTo: 1.08, recoveredUpTo: 1.12, gpuRoom: 0.75 } as const;
const WINDOWS = { toAct: 3, toMeasure: 2 } as const;
const SPACING_MS = { down: 3000, up: 6000 } as const;
const LEAST_GAIN = { share: 0.08, ms: 0.8 } as const;
const NO_GAIN_BACK_OFF_MS = [60_000, 180_000] as const;
const LOG_LINES = 16;
const CPU_NOTE_END = 'mantém resolução';

/** Each ceiling in a row is held twice as long as the one before. */
export const HOLD = { firstMs: 60_000, mostFactor: 4, rememberedStreak: 2 } as const;
/** A test above the ceiling may cost the player seconds of stutter, so a page gets only one. */
export const upTests = { left: 1 };

const ms = (time: number): string => time.toFixed(1);

export function note({ log }: AutoResolution, text: string, now: number): void {
  log.push(`${Math.round(now / 1000)}s ${text}`);
  if (log.length > LOG_LINES) log.shift();
}

export function changeRatio(auto: AutoResolution, ratio: number, now: number): void {
  auto.ratio = roundTo(ratio, 2);
  auto.lastChange = now;
  auto.window.clear();
  auto.onChange(auto.ratio);
}

/** Acts on one judged window. */
export function adjustRatio(auto: AutoResolution, verdict: WindowVerdict): void {
  if (auto.trial) {
    continueTrial(auto, auto.trial, verdict);
    return;
  }
  auto.slowCount = verdict.iv > PACE.slowAbove * verdict.target ? auto.slowCount + 1 : 0;
  auto.fastCount = verdict.iv <= PACE.fastUpTo * verdict.target ? auto.fastCount + 1 : 0;
  if (verdict.now >= auto.ceilingUntil) auto.ceiling = Math.max(auto.ceiling, auto.saved);
  if (auto.slowCount >= WINDOWS.toAct) considerStepDown(auto, verdict);
  else if (auto.fastCount >= WINDOWS.toAct) considerStepUp(auto, verdict);
}

function stepBelow(auto: AutoResolution, ratio: number): number {
  return roundTo(Math.max(auto.floor, ratio - STEP), 2);
}

function considerStepDown(auto: AutoResolution, { now, iv, cpu, gpuLimited, cpuLimited }: WindowVerdict): void {
  const from = auto.ratio;
  if (now - auto.lastChange < SPACING_MS.down || !isBelow(auto.floor, from)) return;
  if (gpuLimited && now >= auto.noGainUntil) {
    const to = stepBelow(auto, from);
    auto.trial = { dir: 'down', phase: 'base', depth: 1, from, to, baseIv: 0, settle: 0, samples: [] };
    auto.slowCount = 0;
  } else if (cpuLimited && !auto.log.at(-1)?.endsWith(CPU_NOTE_END)) {
    note(auto, `lento ${ms(iv)} ms com CPU ${ms(cpu)} ms: ${CPU_NOTE_END}`, now);
  }
}

function considerStepUp(auto: AutoResolution, { now, iv, gpu, target }: WindowVerdict): void {
  const { ratio: from, ceiling, max } = auto;
  const atExpiredCeiling = now >= auto.ceilingUntil && isBelow(ceiling, max) && !isBelow(from, ceiling);
  const above = atExpiredCeiling && upTests.left > 0 && isOrdinaryRace(auto);
  const limit = Math.min(max, above ? ceiling + STEP : ceiling);
  if (now - auto.lastChange < SPACING_MS.up || !isBelow(from, limit)) return;
  const to = roundTo(Math.min(limit, from + STEP), 2);
  if (gpu !== null && gpu * (to / from) ** 2 > PACE.gpuRoom * target) return;

  if (above) {
    upTests.left--;
    note(auto, `testa acima do teto: ${from}→${to}`, now);
  }
  auto.trial = { dir: 'up', phase: 'test', depth: 1, from, to, baseIv: iv, settle: 1, samples: [] };
  auto.fastCount = 0;
  changeRatio(auto, to, now);
}

/** Only what is learnt here holds for the next visit too. */
function isOrdinaryRace({ racing, heavy }: AutoResolution): boolean {
  return racing && !heavy;
}

function continueTrial(auto: AutoResolution, trial: Trial, verdict: WindowVerdict): void {
  if (trial.settle > 0) {
    trial.settle--;
    return;
  }
  const { samples } = trial;
  samples.push(trial.dir === 'up' ? verdict.iv : verdict.mean);
  if (samples.length < WINDOWS.toMeasure) return;

  auto.trial = null;
  auto.slowCount = auto.fastCount = 0;
  const average = samples.reduce((sum, sample) => sum + sample) / samples.length;
  if (trial.phase === 'base') endBaseline(auto, trial, average, verdict);
  else if (trial.dir === 'down') endStepDown(auto, trial, average, verdict.now);
  else endStepUp(auto, trial, average, verdict);
}

function endBaseline(auto: AutoResolution, trial: Trial, average: number, verdict: WindowVerdict): void {
  const { now, cpu, gpu, target } = verdict;
  if (Math.min(...trial.samples) <= PACE.recoveredUpTo * target) {
    note(auto, `lento passou sozinho (${ms(average)} ms): mantém ${auto.ratio}`, now);
    return;
  }
  const load = `cpu ${ms(cpu)}, gpu ${gpu === null ? '?' : ms(gpu)}`;
  note(auto, `lento ${ms(average)} ms (${load}): testa ${trial.from}→${trial.to}`, now);
  auto.trial = { ...trial, phase: 'test', baseIv: average, samples: [] };
  changeRatio(auto, trial.to, now);
}

function endStepDown(auto: AutoResolution, trial: Trial, average: number, now: number): void {
  const { from, to, baseIv } = trial;
  const times = `${ms(baseIv)}→${ms(average)} ms`;
  if (baseIv - average >= Math.max(LEAST_GAIN.ms, LEAST_GAIN.share * baseIv)) {
    auto.noGainStreak = 0;
    const holdMs = holdCeiling(auto, to, now);
    note(auto, `baixou ${from}→${to}: ${times} (fica; tenta subir em ${holdMs / 1000} s)`, now);
  } else if (trial.depth === 1 && isBelow(auto.floor, to)) {
    // Frames last whole display periods, so a real gain may show only one step further.
    const next = stepBelow(auto, to);
    note(auto, `${to} sem ganho: testa ${next}`, now);
    auto.trial = { ...trial, depth: 2, to: next, settle: 1, samples: [] };
    changeRatio(auto, next, now);
  } else {
    auto.noGainUntil = now + (NO_GAIN_BACK_OFF_MS.at(auto.noGainStreak++) ?? Infinity);
    note(auto, `baixou ${from}→${to} sem ganho (${times}): volta`, now);
    takeBack(auto, trial, now);
  }
}

function endStepUp(auto: AutoResolution, trial: Trial, average: number, { now, target }: WindowVerdict): void {
  const { from, to } = trial;
  const time = `(${ms(average)} ms)`;
  if (average > PACE.slowAbove * target) {
    const minutes = holdCeiling(auto, from, now) / 60_000;
    note(auto, `subiu ${from}→${to} e ficou lento ${time}: volta, teto ${from} por ${minutes} min`, now);
    takeBack(auto, trial, now);
    return;
  }
  const atMax = !isBelow(to, auto.max);
  if (atMax) auto.ceilingStreak = 0;
  if (isBelow(auto.saved, to) && isOrdinaryRace(auto)) {
    remember(auto, atMax ? auto.max : to);
    auto.ceiling = Math.max(auto.ceiling, auto.saved);
  }
  note(auto, atMax ? `subiu de volta para ${to} ${time}` : `subiu ${from}→${to} ${time}`, now);
}

function takeBack(auto: AutoResolution, trial: Trial, now: number): void {
  changeRatio(auto, trial.from, now);
  auto.skipWindows = 1;
}

function remember(auto: AutoResolution, ceiling: number): void {
  auto.saved = ceiling;
  saveCeiling(auto.max, ceiling);
}

/** Answers for how many ms. */
function holdCeiling(auto: AutoResolution, ratio: number, now: number): number {
  const holdMs = HOLD.firstMs * Math.min(HOLD.mostFactor, 2 ** auto.ceilingStreak++);
  auto.ceiling = ratio;
  auto.ceilingHeavy = auto.heavy;
  auto.ceilingUntil = now + holdMs;
  if (isOrdinaryRace(auto) && isBelow(ratio, auto.max)) remember(auto, ratio);
  return holdMs;
}
