/** The 360: a scripted full turn, started by a gesture at full lock, that always ends facing down the road. */
import { clamp, lerp, smoothstep } from '@/base/maths';
import type { DriftModel, DriftModelFrame } from '../DriftModel';
import { DRIFT_MODEL_TUNING, wrapAngleOnce } from '../driftModelTuning';
import { awardSpin, interruptChain } from './driftChain';
import { stopSlide } from './slideDynamics';

const SPIN = DRIFT_MODEL_TUNING.giro360;
/** The wait is counted from the start of a spin, so it gets the spin's own second on top. */
const COOLDOWN_SECONDS = SPIN.espera + 1;
const SNAP_RAD = 0.01;
const STRAIGHTEN_SECONDS = 0.1;

export class Spin360 {
  /** Spins completed in this run. */
  spins = 0;
  spinCd = 0;
  /** How long, and to which side, brake and nitro have been held at full lock. */
  gestT = 0;
  gestSide = 0;

  spinDir = 0;
  /** Heading and speed at the start. */
  spinH0 = 0;
  spinU0 = 0;
  /** Angle turned, angle to turn, and their ratio. */
  spinPhi = 0;
  spinEnd = 0;
  spinK = 0;
  spinT = 0;
  spinW = 0;
  /** Momentum brought in from the slide, 0 to 1. */
  spinEmb = 0;
}

export function startSpinOnGesture(model: DriftModel, frame: DriftModelFrame): void {
  const { gestures, spin } = model;
  spin.spinCd = Math.max(0, spin.spinCd - frame.dt);
  const side = Math.sign(frame.steer);
  const ready =
    Math.abs(frame.steer) > SPIN.volante && frame.controls && frame.speed >= SPIN.velMin && spin.spinCd === 0;
  const holding = ready && gestures.combo;
  spin.gestT = holding ? (side === spin.gestSide ? spin.gestT : 0) + frame.dt : 0;
  spin.gestSide = holding ? side : 0;
  if (!ready) return;

  const pressedInSlide = model.angleDeg > SPIN.anguloGraus && (gestures.hbPressed || gestures.comboPressed);
  if (gestures.hbDoubleTap || pressedInSlide || spin.gestT >= SPIN.segurarCel) startSpin(model, frame.speed, side);
}

function startSpin(model: DriftModel, speed: number, side: number): void {
  const { spin } = model;
  spin.spinDir = -side;
  spin.spinH0 = model.heading;
  spin.spinU0 = speed;
  spin.spinEnd = 2 * Math.PI + wrapAngleOnce(-spin.spinDir * spin.spinH0);
  spin.spinW = Math.max(0, spin.spinDir * model.motion.r);
  spin.spinEmb = Math.min(1, spin.spinW / SPIN.embalo);
  spin.spinPhi = spin.spinK = spin.spinT = spin.gestT = spin.gestSide = 0;
  spin.spinCd = COOLDOWN_SECONDS;
  stopSlide(model);
  model.engaged = model.spin360 = true;
  interruptChain(model.chain);
}

/** Answers the car's new speed. */
export function stepSpin(model: DriftModel, frame: DriftModelFrame): number {
  const { motion, spin } = model;
  if (frame.speed < DRIFT_MODEL_TUNING.velMin || !frame.controls) {
    stopSlide(model);
    return frame.speed;
  }
  turn(spin, frame);
  motion.theta *= Math.exp(-frame.dt / STRAIGHTEN_SECONDS);
  if (spin.spinK >= 1) finishSpin(model);
  const scrubbed = spin.spinU0 * (1 - SPIN.perda * smoothstep(0, 1, spin.spinK));
  return clamp(scrubbed, Math.min(frame.speed, frame.minSpeed), frame.speed);
}

function turn(spin: Spin360, { dt, steer }: DriftModelFrame): void {
  const steerAlong = clamp(steer * -spin.spinDir, -1, 1);
  const steerGain = steerAlong > 0 ? SPIN.volanteMais : SPIN.volanteMenos;
  const peakRate = lerp(SPIN.picoMin, SPIN.picoMax, spin.spinEmb) * (1 + steerGain * steerAlong);
  const wantedRate = lerp(SPIN.fimW, peakRate, smoothstep(0, SPIN.fechaRad, spin.spinEnd - spin.spinPhi));
  spin.spinW = clamp(wantedRate, spin.spinW - SPIN.freia * dt, spin.spinW + SPIN.acel * dt);
  spin.spinPhi += spin.spinW * dt;
  spin.spinT += dt;
  if (spin.spinEnd - spin.spinPhi < SNAP_RAD || spin.spinT >= SPIN.max) spin.spinPhi = spin.spinEnd;
  spin.spinK = spin.spinPhi / spin.spinEnd;
}

function finishSpin(model: DriftModel): void {
  awardSpin(model);
  stopSlide(model);
  model.spin.spins++;
  model.motion.theta = 0;
  model.gestures.hbLock = true;
}
