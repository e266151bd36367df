/**
 * The drift score. Drifts close together form a chain with a growing multiplier; a chain that survives its last drift
 * for a moment is saved and pays nitro, and one that ends in a crash or a spin-out is lost.
 */
import { clamp, damp, lerp, msToKmh, smoothstep } from '@/base/maths';
import type { DriftModel, DriftModelFrame } from '../DriftModel';
import { DRIFT_MODEL_TUNING } from '../driftModelTuning';

const { giro360: SPIN, nitro: NITRO, pontos: POINTS, saida: EXIT } = DRIFT_MODEL_TUNING;
const MAX_EVENTS = 16;
const GRAZE_COOLDOWN_SECONDS = 0.6;
const STEADINESS = { nervousRate: 0.6, seconds: 0.5 } as const;
const WORTH_LOSING = 0.5;

export const CHAIN_PHASE = { idle: 0, drifting: 1, chaining: 2, saving: 3 } as const;
type ChainPhase = (typeof CHAIN_PHASE)[keyof typeof CHAIN_PHASE];

export interface DriftEvent {
  kind: 'wall' | 'side' | 'exit' | 'giro360' | 'saved' | 'lost' | 'spin';
  /** Points; for `exit` the level, 1 to 3. */
  value: number;
  /** Bottles that a saved chain earned. */
  nitro: number;
}

export class DriftChain {
  phase: ChainPhase = CHAIN_PHASE.idle;
  /** Seconds into the chaining or the saving phase, and the share of it that has passed. */
  phaseT = 0;
  phaseK = 0;
  points = 0;
  mult = 1;
  /** Seconds drifted and cars grazed in this chain. */
  chainT = 0;
  sides = 0;

  /** The drift under way: its seconds, its angle summed over them, and how nervous it is, 0 to 1. */
  driftT = 0;
  angSum = 0;
  stab = 0;
  sideCd = 0;
  sideWas = false;
  wallWas = false;

  /** The run's best chain, how many were saved, and their points together. */
  best = 0;
  saved = 0;
  banked = 0;
  /** Nitro earned and not paid in so far. */
  bank = 0;
  /** Seconds left of a clean exit's boost. */
  boostLeft = 0;
}

export function emitDriftEvent({ events }: DriftModel, kind: DriftEvent['kind'], value: number, nitro = 0): void {
  if (events.length >= MAX_EVENTS) events.shift();
  events.push({ kind, value, nitro });
}

function enterPhase(chain: DriftChain, phase: ChainPhase): void {
  chain.phase = phase;
  chain.phaseT = chain.phaseK = 0;
}

function clearChain(chain: DriftChain): void {
  enterPhase(chain, CHAIN_PHASE.idle);
  chain.points = chain.chainT = chain.sides = 0;
  chain.mult = 1;
}

function saveChain(model: DriftModel): void {
  const { chain } = model;
  const points = Math.round(chain.points);
  const nitro = Math.min(NITRO.maxCorrente, (points / 100) * NITRO.porCem);
  chain.bank += nitro;
  chain.banked += points;
  chain.best = Math.max(chain.best, points);
  if (points > 0) {
    chain.saved++;
    emitDriftEvent(model, 'saved', points, nitro);
  }
  clearChain(chain);
}

export function loseChain(model: DriftModel): void {
  if (model.chain.points > WORTH_LOSING) emitDriftEvent(model, 'lost', Math.round(model.chain.points));
  clearChain(model.chain);
}

/** A spin takes over: the drift under way ends without a clean exit, but its chain lives on. */
export function interruptChain(chain: DriftChain): void {
  chain.boostLeft = 0;
  if (chain.phase === CHAIN_PHASE.drifting) enterPhase(chain, CHAIN_PHASE.chaining);
}

export function awardSpin(model: DriftModel): void {
  const { chain } = model;
  const points = SPIN.pontos * chain.mult;
  chain.points += points;
  enterPhase(chain, CHAIN_PHASE.chaining);
  emitDriftEvent(model, 'giro360', points);
}

export function scoreDrift(model: DriftModel, frame: DriftModelFrame, speed: number): void {
  const { chain } = model;
  chain.sideCd = Math.max(0, chain.sideCd - frame.dt);
  if (model.drifting) scoreSlide(model, frame, speed);
  else waitForNextDrift(model, frame.dt);
  if (frame.controls && !frame.boosting) {
    model.pay = Math.min(chain.bank, NITRO.entra * frame.dt);
    chain.bank -= model.pay;
  }
}

function scoreSlide(model: DriftModel, frame: DriftModelFrame, speed: number): void {
  const { angleDeg, chain } = model;
  const { dt } = frame;
  if (chain.phase !== CHAIN_PHASE.drifting) {
    if (chain.phase === CHAIN_PHASE.saving) saveChain(model);
    enterPhase(chain, CHAIN_PHASE.drifting);
    chain.driftT = chain.angSum = chain.stab = 0;
  }
  chain.driftT += dt;
  chain.chainT += dt;
  chain.angSum += angleDeg * dt;
  const nervousness = Math.min(1, Math.abs(model.motion.bdot) / STEADINESS.nervousRate);
  chain.stab = damp(chain.stab, nervousness, 1 / STEADINESS.seconds, dt);

  const angle = angleFactor(angleDeg);
  const nearWall = frame.wallGap < POINTS.muroFolga;
  if (nearWall && !chain.wallWas && angle > 0) emitDriftEvent(model, 'wall', 0);
  chain.wallWas = nearWall;
  scoreGraze(model, Math.min(frame.sideL, frame.sideR) < POINTS.tavexoFolga);

  const steadiness = 1 + POINTS.estabilidade * (1 - chain.stab);
  const wall = lerp(POINTS.muroFator, 1, clamp(frame.wallGap / POINTS.muroFolga, 0, 1));
  chain.mult = Math.min(POINTS.multMax, 1 + Math.floor(chain.chainT / POINTS.multCada) + chain.sides);
  chain.points += POINTS.porSegundo * angle * speedFactor(msToKmh(speed)) * steadiness * wall * chain.mult * dt;
}

function angleFactor(degrees: number): number {
  const overdone = smoothstep(POINTS.cheioAteGraus, POINTS.altoGraus, degrees);
  return smoothstep(POINTS.zeroGraus, POINTS.cheioDeGraus, degrees) * lerp(1, POINTS.altoFator, overdone);
}

function speedFactor(kmh: number): number {
  const { velBaixaKmh, velBaixaFator, velAltaKmh, velAltaFator } = POINTS;
  if (kmh <= velBaixaKmh) return (velBaixaFator * kmh) / velBaixaKmh;
  return lerp(velBaixaFator, velAltaFator, Math.min(1, (kmh - velBaixaKmh) / (velAltaKmh - velBaixaKmh)));
}

function scoreGraze(model: DriftModel, carAlongside: boolean): void {
  const { chain } = model;
  if (carAlongside && !chain.sideWas && chain.sideCd === 0) {
    const points = POINTS.tavexoPontos * chain.mult;
    chain.sides++;
    chain.sideCd = GRAZE_COOLDOWN_SECONDS;
    chain.points += points;
    emitDriftEvent(model, 'side', points);
  }
  chain.sideWas = carAlongside;
}

function waitForNextDrift(model: DriftModel, dt: number): void {
  const { chain } = model;
  chain.sideWas = chain.wallWas = false;
  if (chain.phase === CHAIN_PHASE.idle) return;
  if (chain.phase === CHAIN_PHASE.drifting) {
    rewardCleanExit(model);
    enterPhase(chain, CHAIN_PHASE.chaining);
    return;
  }
  const chaining = chain.phase === CHAIN_PHASE.chaining;
  chain.phaseT += dt;
  chain.phaseK = Math.min(1, chain.phaseT / (chaining ? POINTS.corrente : POINTS.guardar));
  if (chain.phaseK < 1) return;
  if (chaining) enterPhase(chain, CHAIN_PHASE.saving);
  else saveChain(model);
}

function rewardCleanExit(model: DriftModel): void {
  const { chain } = model;
  if (chain.driftT < EXIT.minTempo || chain.angSum / chain.driftT < EXIT.minGraus) return;
  let level = 0;
  for (const [driftSeconds, boostSeconds] of EXIT.niveis) {
    if (chain.driftT < driftSeconds) break;
    level++;
    chain.boostLeft = Math.max(chain.boostLeft, boostSeconds);
  }
  emitDriftEvent(model, 'exit', level);
}
