/**
 * A small tyre-force model of a sliding car. It decides when a drift starts and ends, and tells the car its lateral
 * speed, speed, heading and the nitro that its points have earned. It knows nothing of the car or the page.
 */
import { clamp, smoothstep } from '@/base/maths';
import { PLAYER_CAR_TUNING } from '@/track/tuning';
import { DEG, DRIFT_MODEL_TUNING, type DriftAssistId, GRAVITY } from './driftModelTuning';
import { DriftChain, type DriftEvent, emitDriftEvent, loseChain, scoreDrift } from './model/driftChain';
import { DriftGestures, filterTaps, readGestures, wantsDrift } from './model/driftGestures';
import { engageSlide, followGrip, integrateSlide, SlideMotion, stopSlide } from './model/slideDynamics';
import { Spin360, startSpinOnGesture, stepSpin } from './model/spin360';

const T = DRIFT_MODEL_TUNING;
/** Rear slip, in peaks, from which the tyres put down none of the engine's pull. */
const FULL_WHEELSPIN = (T.pneuTras.platoGraus / T.pneuTras.picoGraus) * 0.6;
const HANDBRAKE_OFF = 0.2;
const PITCH = { gain: 4, most: 0.05 } as const;
/** Smoke and squeal build with speed and with the rear slip, counted in peaks. */
const SKID = { fullAtSpeed: 30, fullSmokeSlip: 3.5, squealFromSlip: 0.8, fullSquealSlip: 2.5 } as const;

/** What the model is told of the car; one record, refilled at every step. */
export class DriftModelFrame {
  dt = 0;
  /** Before and after the car's own speed update of this step. */
  speed0 = 0;
  speed = 0;
  target = 0;
  steer = 0;
  /** The car's lateral speed at full lock. */
  lat: number = PLAYER_CAR_TUNING.lateralSpeed;
  brake = false;
  boosting = false;
  nitroKey = false;
  pedal = 0;
  handbrake = false;
  controls = true;
  boostAccel: number = PLAYER_CAR_TUNING.boostAccel;
  minSpeed: number = PLAYER_CAR_TUNING.minSpeed;
  /** The wall that holds the car: −1, 0 or 1. */
  touching = 0;
  /** Metres from the tail to the wall, and to the cars alongside. */
  wallGap = Infinity;
  sideL = Infinity;
  sideR = Infinity;
  vx = 0;
  /** The lateral speed that the road's curve imposes. */
  curve = 0;
}

export class DriftModel {
  assist: DriftAssistId = 'toque';
  /** The model drives the car. */
  engaged = false;
  /** The slide has gone far enough to count. */
  drifting = false;
  spin360 = false;
  /** Set by a spin-out, cleared by the car. */
  spun = false;
  /** Nitro paid in this step. */
  pay = 0;
  /** What happened since the display last emptied the list. */
  readonly events: DriftEvent[] = [];

  motion = new SlideMotion();
  gestures = new DriftGestures();
  spin = new Spin360();
  chain = new DriftChain();

  /** Where the nose points, positive to the left. */
  get heading(): number {
    const { motion, spin } = this;
    return this.spin360 ? spin.spinH0 + spin.spinDir * spin.spinPhi : motion.theta - motion.beta;
  }

  get angleDeg(): number {
    return this.engaged ? Math.abs(this.motion.beta) / DEG : 0;
  }

  /** Swells and fades once over a spin. */
  get spinPulse(): number {
    return this.spin360 ? Math.sin(Math.PI * Math.min(1, this.spin.spinK)) : 0;
  }

  get roll(): number {
    return this.engaged ? (-T.visual.rolar * this.motion.latAcc) / GRAVITY : 0;
  }

  get pitch(): number {
    const shifted = this.motion.wt / (T.carro.massa * GRAVITY);
    return clamp(shifted * T.visual.mergulhar * PITCH.gain, -PITCH.most, PITCH.most);
  }
}

export function resetDriftModel(model: DriftModel): void {
  model.engaged = model.drifting = model.spin360 = model.spun = false;
  model.pay = model.events.length = 0;
  model.motion = new SlideMotion();
  model.gestures = new DriftGestures();
  model.spin = new Spin360();
  model.chain = new DriftChain();
}

export function crashDriftModel(model: DriftModel): void {
  loseChain(model);
  stopSlide(model);
  model.chain.boostLeft = 0;
}

/** Sees the keys before the car does, and answers whether this brake press is a pull of the handbrake. */
export function tapDriftModel(model: DriftModel, brake: boolean, nitroKey: boolean, dt: number): boolean {
  model.gestures.tapped = true;
  return filterTaps(model.gestures, brake, nitroKey, dt);
}

export function driftLateral(model: DriftModel, gripVx: number, curve: number, speed: number): number {
  return model.engaged ? -speed * Math.tan(model.motion.theta) + curve : gripVx;
}

/** Tyre smoke, 0 to 1. */
export function driftSmoke(model: DriftModel, speed: number): number {
  return skidding(model, speed, T.visual.fumacaDe, SKID.fullSmokeSlip);
}

/** Tyre squeal, 0 to 1. */
export function driftSqueal(model: DriftModel, speed: number): number {
  return skidding(model, speed, SKID.squealFromSlip, SKID.fullSquealSlip);
}

function skidding(model: DriftModel, speed: number, fromSlip: number, fullSlip: number): number {
  if (!model.engaged) return 0;
  const slip = model.spin360 ? 1 : smoothstep(fromSlip, fullSlip, model.motion.slipR);
  return slip * Math.min(1, speed / SKID.fullAtSpeed);
}

/** Answers the car's new speed, and sets `pay`. */
export function stepDriftModel(model: DriftModel, frame: DriftModelFrame): number {
  model.pay = 0;
  if (frame.dt <= 0) return frame.speed;
  readGestures(model.gestures, frame);
  if (!model.spin360) startSpinOnGesture(model, frame);
  if (model.spin360) return stepSpin(model, frame);

  if (!model.engaged && wantsDrift(model.gestures, frame)) engageSlide(model, frame);
  if (model.engaged && (frame.speed < T.velMin || !frame.controls)) stopSlide(model);
  let speed = frame.speed;
  if (model.engaged) speed = slide(model, frame);
  else followGrip(model, frame);

  speed = applyExitBoost(model, frame, speed);
  scoreDrift(model, frame, speed);
  return speed;
}

function slide(model: DriftModel, frame: DriftModelFrame): number {
  const { motion } = model;
  const betaBefore = motion.beta;
  integrateSlide(model, frame);
  motion.bdot = (motion.beta - betaBefore) / frame.dt;
  motion.armT += frame.dt;
  if (model.angleDeg >= T.liga.inicioGraus) model.drifting = true;

  const slowest = Math.min(frame.speed, frame.minSpeed);
  const speed = Math.max(slowest, frame.speed - speedLoss(motion, frame));
  if (!T.ajudas[model.assist].limiteDuro && model.angleDeg > T.rodadaGraus) {
    spinOut(model);
    return Math.max(slowest, speed * (1 - T.rodadaPerda));
  }
  if (hasSettled(model)) stopSlide(model);
  return speed;
}

function speedLoss(motion: SlideMotion, frame: DriftModelFrame): number {
  const gained = Math.max(0, frame.speed - frame.speed0);
  const kept = frame.boosting ? T.tracaoNoDriftNitro : T.tracaoNoDrift;
  const spunAway = gained * smoothstep(1, FULL_WHEELSPIN, motion.slipR) * (1 - kept);
  return spunAway + (motion.drag * T.perdaVelocidade + motion.hb * T.freioDeMao.freada) * frame.dt;
}

function spinOut(model: DriftModel): void {
  emitDriftEvent(model, 'spin', 0);
  crashDriftModel(model);
  model.motion.theta = 0;
  model.spun = true;
}

function hasSettled({ angleDeg, drifting, motion }: DriftModel): boolean {
  const straight = angleDeg < T.liga.fimGraus && Math.abs(motion.bdot) < T.liga.giroFim;
  const gripping = motion.slipR <= 1 && motion.hb < HANDBRAKE_OFF;
  return straight && gripping && (drifting || motion.armT > T.entrada.desiste);
}

/** After a clean exit the car pulls at its nitro rate for a moment, without burning any. */
function applyExitBoost({ chain, drifting }: DriftModel, frame: DriftModelFrame, speed: number): number {
  if (drifting) chain.boostLeft = 0;
  if (chain.boostLeft <= 0) return speed;
  chain.boostLeft = Math.max(0, chain.boostLeft - frame.dt);
  if (speed >= frame.target || frame.brake) return speed;
  return Math.min(frame.target, Math.max(speed, frame.speed0 + frame.boostAccel * frame.dt));
}
