/** Joins the tyre model to the car: fills its frame, takes its speed and nitro, and eases the body onto its heading. */
import { damp } from '@/base/maths';
import { addBoost } from '../carNitro';
import { boostAccel, fullSteerSpeed } from '../carPower';
import { laneLimitAt, sideOf } from '../carWalls';
import type { DriveInput } from '../input/DriveInput';
import type { PlayerCar } from '../PlayerCar';
import { curveWallLimit } from '../wallLimits';
import { crashDriftModel, type DriftModel, DriftModelFrame, resetDriftModel, stepDriftModel } from './DriftModel';
import { onDriftTyres } from './driftAssist';
import { DRIFT_MODEL_TUNING } from './driftModelTuning';

/**
 * Metres from the car's position back to its tail. A heading of 0.5 rad puts the tail 2.6 × sin
 * 0.5 ≈ 1.25 m toward +x, and the wall gap is measured from there.
 */
const TAIL_M = 2.6;
/** Seconds over which each part of the pose comes and goes. */
const EASE = { yaw: 0.12, pivotIn: 0.15, pivotOutInSpin: 0.12, pivotOut: 0.25, wheels: 0.1 } as const;
/** Out of a spin the body straightens gently at first. */
const RECOVERY = { rate: 10, softerBy: 6.5, softSeconds: 0.7, fadeSeconds: 0.35 } as const;

export class DriftModelLink {
  /**
   * One object refilled on every step, so a field that driveDriftModel stops writing would keep
   * its old value.
   */
  readonly frame = new DriftModelFrame();
  wasEngaged = false;
  /** What is left of the grip yaw as the body moves onto the model's heading. */
  yawBlend = 0;
  /** How far the body pivots about its front axle, 0 to 1. */
  pivotK = 0;
  wheelAngle = 0;
  /**
   * Seconds of gentle straightening left after a spin; they run down only once the model has let
   * go.
   */
  softT = 0;
}

/** The tyre model drives only a car on drift tyres. */
export function liveDriftModel(car: PlayerCar): DriftModel | null {
  return onDriftTyres(car) ? car.drift2 : null;
}

export function driveDriftModel(
  car: PlayerCar,
  model: DriftModel,
  dt: number,
  input: DriveInput,
  speedBefore: number,
  target: number,
  controls: boolean,
): void {
  const { perf, road } = car;
  const { frame } = car.driftLink;
  const tailX = car.x + TAIL_M * Math.sin(model.heading);
  frame.dt = dt;
  frame.speed0 = speedBefore;
  frame.speed = car.speed;
  frame.target = target;
  frame.steer = car.steer;
  frame.lat = fullSteerSpeed(perf, speedBefore);
  frame.brake = car.braking;
  frame.boosting = car.boosting;
  frame.nitroKey = controls && input.boost;
  frame.pedal = car.pedal;
  frame.handbrake = input.handbrake === true;
  frame.controls = controls;
  frame.boostAccel = boostAccel(perf);
  frame.touching = road.touching;
  // Turns negative when the tail is past the limit, on either side of the road.
  frame.wallGap = curveWallLimit(laneLimitAt(road, tailX), road.wallCurve) - Math.abs(tailX);
  frame.sideL = car.sideClear.l;
  frame.sideR = car.sideClear.r;
  frame.vx = car.vx;
  frame.curve = controls ? road.curveDrift : 0;

  // The frame must be complete by here, with `speed0` and `speed` spanning this step, because
  // their difference over `dt` gives the weight transfer.
  car.speed = stepDriftModel(model, frame);
  addBoost(car, model.pay);
  if (model.spun && DRIFT_MODEL_TUNING.rodada === 'batida') road.wallHit = sideOf(car.x);
  // Cleared once read, so that one spin cannot set the wall hit again on a later step.
  model.spun = false;
}

/**
 * Stays true after the model lets go, until the pivot and the soft time have run out.
 */
export function isModelShowing({ driftLink }: PlayerCar, model: DriftModel): boolean {
  return model.engaged || driftLink.wasEngaged || driftLink.pivotK > 0 || driftLink.softT > 0;
}

export function modelBodyYaw(car: PlayerCar, model: DriftModel, dt: number, gripYaw: number): number {
  const link = car.driftLink;
  const justEngaged = model.engaged && !link.wasEngaged;
  link.wasEngaged = model.engaged;
  if (!model.engaged) return recoveringYaw(link, car.body.yaw, gripYaw, dt);

  // Starting from the present difference avoids a jump: yaw 0.1 and heading 0.3 give −0.2, which
  // shrinks to about −0.07 after 0.12 s.
  if (justEngaged) link.yawBlend = car.body.yaw - model.heading;
  link.yawBlend *= Math.exp(-dt / EASE.yaw);
  link.wheelAngle = model.motion.delta;
  if (model.spin360) {
    link.softT = RECOVERY.softSeconds;
    link.pivotK = Math.max(0, link.pivotK - dt / EASE.pivotOutInSpin);
  } else {
    link.pivotK = Math.min(1, link.pivotK + dt / EASE.pivotIn);
  }
  return model.heading + link.yawBlend;
}

function recoveringYaw(link: DriftModelLink, yaw: number, gripYaw: number, dt: number): number {
  link.pivotK = Math.max(0, link.pivotK - dt / EASE.pivotOut);
  // The decay alone would never reach zero, so the wheels are set straight when the pivot ends.
  link.wheelAngle = link.pivotK > 0 ? link.wheelAngle * Math.exp(-dt / EASE.wheels) : 0;
  link.softT = Math.max(0, link.softT - dt);
  // With 0.7 s left the rate is 3.5; it holds until 0.35 s, passes 6.75 at 0.175 s and ends at 10.
  const rate = RECOVERY.rate - RECOVERY.softerBy * Math.min(1, link.softT / RECOVERY.fadeSeconds);
  return damp(yaw, gripYaw, rate, dt);
}

function straighten(link: DriftModelLink): void {
  link.wasEngaged = false;
  link.yawBlend = link.pivotK = link.wheelAngle = link.softT = 0;
}

export function crashDriftLink(car: PlayerCar): void {
  // Asks for `drift2` itself, not liveDriftModel, so a model is also told when the car is off
  // drift tyres.
  if (car.drift2) crashDriftModel(car.drift2);
  straighten(car.driftLink);
}

export function resetDriftLink(car: PlayerCar): void {
  if (car.drift2) resetDriftModel(car.drift2);
  straighten(car.driftLink);
}
