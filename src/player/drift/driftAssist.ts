/**
 * The drift of a car on drift tyres: lighting the nitro while steering swings the body out on a spring, the car
 * follows its nose, and holding the slide fills a bank that is paid into the bottle once the nitro is released.
 */
import { clamp, damp, lerp } from '@/base/maths';
import { addBoost } from '../carNitro';
import { fullSteerSpeed } from '../carPower';
import type { PlayerCar } from '../PlayerCar';
import { DriftSway } from './DriftSway';
import { DRIFT_TUNING, fastCatchK, SLIDE_TUNING, slideBase } from './driftTuning';

const SPRING = { step: 1 / 120, restAngle: 0.003, restRate: 0.02, powerFromPedal: 0.6 } as const;
/** Earnings grow with the angle, around the one that pays the plain rate. */
const EARNING = { plainAngle: 0.45, least: 0.5, most: 1.5 } as const;
const BODY = { blendSeconds: 0.15, visibleSway: 0.004, steeringFrom: 0.05 } as const;

export class DriftAssist {
  driftArmed = false;
  /** Seconds until an armed drift has faded. */
  driftLeft = 0;
  /** Seconds that the nitro has burned and the brake has been held. */
  nitroT = 0;
  brakeT = 0;
  nitroWas = false;
  /** The burn began slowly enough to arm a drift. */
  armOk = false;

  /** Seconds of scoring slide, and of the lapse that may still be bridged. */
  driftTime = 0;
  driftGap = 0;
  /** Bottles earned by this drift, and bottles not paid in so far. */
  driftEarned = 0;
  driftBank = 0;

  /** The yaw spring: angle, rate and smoothed target. Steering right swings it negative. */
  yawP = 0;
  yawV = 0;
  yawWant = 0;
  /** What is left of the grip yaw as the body moves onto the spring. */
  yawBlend = 0;
  yawEntered = false;
  readonly sway = new DriftSway();
}

export function onDriftTyres(car: PlayerCar): boolean {
  return car.perf.grip !== 1;
}

/** Strength of the drift: 1 under nitro, fading to 0 after it. */
export function driftK(car: PlayerCar): number {
  if (!onDriftTyres(car) || !car.driftAssist.driftArmed) return 0;
  return car.boosting ? 1 : Math.min(1, car.driftAssist.driftLeft / DRIFT_TUNING.recover);
}

export function driftYawRate(car: PlayerCar): number {
  return car.driftAssist.yawV;
}

function isSpringMoving({ yawP, yawV }: DriftAssist): boolean {
  return yawP !== 0 || yawV !== 0;
}

function isFlicking({ braking, driftAssist }: PlayerCar): boolean {
  return braking && driftAssist.driftArmed && driftAssist.brakeT < DRIFT_TUNING.flickMax;
}

export function isAssistActing(car: PlayerCar): boolean {
  return driftK(car) > 0 || isSpringMoving(car.driftAssist);
}

export function isAssistShowing(car: PlayerCar): boolean {
  const { sway, yawP } = car.driftAssist;
  if (!onDriftTyres(car)) return false;
  return driftK(car) > 0 || yawP !== 0 || sway.swaying || (car.body.driftOn && Math.abs(sway.ang) > BODY.visibleSway);
}

/** The lateral speed while the assist acts: between what the tyres would give and where the nose points. */
export function assistedLateral(car: PlayerCar, dt: number, gripVx: number, curveDrift: number): number {
  const { driftAssist: assist, perf, speed } = car;
  const strength = driftK(car);
  const fullVx = fullSteerSpeed(perf, speed);
  const maxAngle = slideBase(speed);
  if (!isSpringMoving(assist) && strength > 0) {
    assist.yawP = assist.yawWant = clamp(-(car.vx - curveDrift) / fullVx, -1, 1) * maxAngle;
    assist.yawEntered = true;
  }
  driftYaw(car, dt, maxAngle);
  const slideVx = clamp(-assist.yawP / maxAngle, -1, 1) * fullVx + curveDrift;
  const catchRate = DRIFT_TUNING.catch * lerp(1, perf.grip, strength) * fastCatchK(speed);
  return damp(car.vx, lerp(gripVx, slideVx, strength), catchRate, dt);
}

function driftYaw(car: PlayerCar, dt: number, maxAngle: number): void {
  const assist = car.driftAssist;
  const tuning = DRIFT_TUNING;
  const flick = isFlicking(car);
  const holding = assist.driftArmed && (car.boosting || flick);
  const power = car.boosting || car.pedal > SPRING.powerFromPedal;

  const target = holding ? -car.steer * maxAngle * (power || flick ? 1 : tuning.offPower) : 0;
  assist.yawWant = damp(assist.yawWant, target, 1 / tuning.wantTau, dt);

  const omega = tuning.yawOmega * (flick ? tuning.flickK : power ? tuning.powerK : tuning.offK);
  const maxRate = tuning.yawRate * (flick ? tuning.flickRate : power ? tuning.powerRate : 1);
  const zeta = holding ? tuning.yawZeta : tuning.yawZetaRecover;
  for (let left = dt; left > 0; left -= SPRING.step) {
    const h = Math.min(left, SPRING.step);
    const accel = omega * omega * (assist.yawWant - assist.yawP) - 2 * zeta * omega * assist.yawV;
    assist.yawV = clamp(assist.yawV + accel * h, -maxRate, maxRate);
    assist.yawP += assist.yawV * h;
  }

  const limit = maxAngle + SLIDE_TUNING.overshoot;
  if (Math.abs(assist.yawP) > limit) {
    assist.yawP = Math.sign(assist.yawP) * limit;
    if (assist.yawV * assist.yawP > 0) assist.yawV = 0;
  }
  const settled = Math.abs(assist.yawP) < SPRING.restAngle && Math.abs(assist.yawV) < SPRING.restRate;
  if (settled && !holding && driftK(car) === 0) assist.yawP = assist.yawV = assist.yawWant = 0;
}

/** Arms and fades the drift, and earns and pays its nitro. `steerInput` is what the driver asks, unfiltered. */
export function updateDriftBank(car: PlayerCar, dt: number, steerInput: number, controls: boolean): void {
  const assist = car.driftAssist;
  const nitroLit = car.boosting && !assist.nitroWas;
  assist.nitroWas = car.boosting;
  if (nitroLit) {
    assist.nitroT = 0;
    assist.armOk = car.speed <= DRIFT_TUNING.armMaxSpeed;
  }
  if (car.boosting) armUnderNitro(assist, dt, steerInput);
  fadeDrift(car, dt);
  earnNitro(car, dt);
  if (controls && !car.boosting) {
    const payment = Math.min(assist.driftBank, DRIFT_TUNING.payRate * dt);
    assist.driftBank -= payment;
    addBoost(car, payment);
  }
  if (nitroLit && driftK(car) === 0) assist.sway.sway();
}

function armUnderNitro(assist: DriftAssist, dt: number, steerInput: number): void {
  assist.nitroT += dt;
  if (assist.driftArmed || !assist.armOk || assist.nitroT > DRIFT_TUNING.armWindow) return;
  if (Math.abs(steerInput) <= DRIFT_TUNING.armSteer) return;
  assist.driftArmed = true;
  assist.driftEarned = 0;
}

function fadeDrift(car: PlayerCar, dt: number): void {
  const assist = car.driftAssist;
  assist.brakeT = car.braking ? assist.brakeT + dt : 0;
  const held = assist.driftArmed && (car.boosting || isFlicking(car));
  assist.driftLeft = held ? DRIFT_TUNING.recover : Math.max(0, assist.driftLeft - dt);
  if (assist.driftLeft === 0) assist.driftArmed = false;
}

function earnNitro(car: PlayerCar, dt: number): void {
  const assist = car.driftAssist;
  const { gapMax, minSpeed, scoreAngle, scoreCap, scoreMin, scoreRate } = DRIFT_TUNING;
  const angle = driftK(car) > 0 && car.boosting && car.speed > minSpeed ? Math.abs(assist.yawP) : 0;
  if (angle > scoreAngle) {
    assist.driftTime += dt;
    assist.driftGap = 0;
  } else {
    assist.driftGap += dt;
    if (assist.driftGap > gapMax) assist.driftTime = 0;
  }
  if (assist.driftTime < scoreMin) return;
  const rate = scoreRate * clamp(angle / EARNING.plainAngle, EARNING.least, EARNING.most);
  const earned = clamp(scoreCap - assist.driftEarned, 0, rate * dt);
  assist.driftEarned += earned;
  assist.driftBank += earned;
}

/** The body turns smoothly from its grip yaw onto the spring, and the sway adds its wobble. */
export function assistBodyYaw(car: PlayerCar, dt: number): number {
  const assist = car.driftAssist;
  if (!car.body.driftOn || assist.yawEntered) assist.yawBlend = car.body.yaw - assist.yawP;
  assist.yawEntered = false;
  assist.yawBlend *= Math.exp(-dt / BODY.blendSeconds);
  const slide = Math.min(1, Math.abs(car.vx) / SLIDE_TUNING.fullSlide) * driftK(car);
  const wobble = assist.sway.extra(dt, car.speed, slide, Math.abs(car.steer) > BODY.steeringFrom);
  return assist.yawP + assist.yawBlend + wobble;
}

/** Ends drift and burn at once; whatever is in the bank is lost. */
export function loseDrift({ driftAssist: assist }: PlayerCar): void {
  assist.driftArmed = assist.nitroWas = false;
  assist.driftLeft = assist.driftTime = assist.driftGap = assist.driftBank = 0;
  assist.yawP = assist.yawV = assist.yawWant = 0;
}

export function resetDriftAssist(car: PlayerCar): void {
  const assist = car.driftAssist;
  loseDrift(car);
  assist.nitroT = assist.brakeT = assist.driftEarned = assist.yawBlend = 0;
  assist.armOk = assist.yawEntered = false;
  assist.sway.reset();
}
