/** One step of the player's car: a `DriveInput` and a target speed become its place, speed, nitro and pose. */
import { approach, clamp, lerp, smoothstep } from '@/base/maths';
import { DRAFT_TUNING, NITRO_TUNING, PLAYER_CAR_TUNING } from '@/track/tuning';
import { poseBody, resetBody, showCarState } from './carBody';
import { resetTumble, updateTumble } from './carCrash';
import { tickExhaust } from './carExhaust';
import { tickLights } from './carLights';
import { isBurnoutRefilling, switchNitro, updateBottles } from './carNitro';
import { boostAccel, boostTarget, brakeDecel, driveAccel, fullSteerSpeed } from './carPower';
import { clearWall, holdWithinWalls, noteWalls } from './carWalls';
import { driftLateral, tapDriftModel } from './drift/DriftModel';
import { assistedLateral, isAssistActing, onDriftTyres, resetDriftAssist, updateDriftBank } from './drift/driftAssist';
import { driveDriftModel, liveDriftModel, resetDriftLink } from './drift/driftModelLink';
import { SPOOL_RATE } from './drift/driftTuning';
import type { DriveInput } from './input/DriveInput';
import type { PlayerCar } from './PlayerCar';

/** Steering toward a car closer than `gap` metres softens, down to `min` of the input. */
const WALL_STEER_ASSIST = { gap: 1.4, min: 0.25 } as const;
const STEER_FROM_SPEED = 1;

/**
 * Between `loadOff` and `loadOn` the flag `car.throttle` keeps its last value, so a pedal hovering
 * near one level does not make it flicker.
 */
const PEDAL = { lifted: 0.05, loadOn: 0.55, loadOff: 0.3, spoolsFrom: 0.6 } as const;
/** The automatic throttle floors it well below the target and feathers it close to it. */
const AUTO_PEDAL = { floorBelow: 1.5, featherWithin: 0.2, feathered: 0.42 } as const;
const SLIPSTREAM_DECEL = 10;
/** A slow phone's long steps are driven in slices, or its drifts would take a line of their own. */
const LONGEST_SLICE = 1 / 50;

/** With `controls` off the driver has no say: the car only rolls toward the target speed. */
export function updateCar(car: PlayerCar, dt: number, input: DriveInput, targetSpeed: number, controls: boolean): void {
  car.body.time += dt;
  if (car.crashed) {
    updateTumble(car, dt);
  } else {
    // A step of 0.05 s is 2.5 slices, rounded up to 3 of about 0.0167 s each; a step of 0 still
    // gets one slice.
    const slices = Math.max(1, Math.ceil(dt / LONGEST_SLICE));
    for (let i = 0; i < slices; i++) drive(car, dt / slices, input, targetSpeed, controls);
    // Inside the loop this would overwrite the old limits, and only the first slice would notice a
    // closing wall.
    noteWalls(car.road);
    poseBody(car, dt);
    showCarState(car, dt);
  }
  tickExhaust(car, dt);
  tickLights(car, dt);
}

/**
 * Sideways motion comes first, at the speed the last slice left, then keys and nitro, then the new
 * speed. `holdWithinWalls` can take scrape speed off the car, so it has to run before
 * `speedBefore` is read, or the drift model would be told of a smaller gain than the engine gave.
 */
function drive(car: PlayerCar, dt: number, input: DriveInput, targetSpeed: number, controls: boolean): void {
  const driftModel = liveDriftModel(car);

  filterSteering(car, dt, controls ? assistedSteer(car, input.steer) : 0, input.direct === true);
  car.vx = lateralSpeed(car, dt, controls ? car.road.curveDrift : 0);
  car.x += car.vx * dt;
  holdWithinWalls(car, dt);

  const brakeKey = controls && input.brake;
  const nitroKey = controls && input.boost;
  // The model must see the brake key before `car.braking` is set: a press it takes as a handbrake
  // pull neither slows the car as a brake nor switches the nitro off.
  const handbrakeTap = driftModel !== null && tapDriftModel(driftModel, brakeKey, nitroKey, dt);
  car.braking = brakeKey && !handbrakeTap;
  switchNitro(car, nitroKey && !car.braking);
  const burnoutRefilling = isBurnoutRefilling(car, nitroKey);
  updateBottles(car, dt, controls, burnoutRefilling);
  if (onDriftTyres(car) && !driftModel) updateDriftBank(car, dt, input.steer, controls);

  const cruise = controls && targetSpeed > PLAYER_CAR_TUNING.rollingStart ? targetSpeed * car.perf.cruise : targetSpeed;
  const ownTarget = boostTarget(cruise, car.perf, car.boosting);
  // `ownTarget` already holds the nitro's extra speed, so a slipstream counts only while it is
  // faster than what the car can aim for by itself.
  const inSlipstream = controls && car.draftSpeed > ownTarget;
  const target = inSlipstream ? car.draftSpeed : ownTarget;
  // The pedal moves before the turbo and the speed are worked out, because both read `car.pedal`.
  // Braking or lost controls ask for 0, but the pedal still takes its time to fall.
  movePedal(car, dt, controls && !car.braking ? wantedPedal(car, input, target) : 0, controls);
  spoolTurbo(car, dt, burnoutRefilling);

  const speedBefore = car.speed;
  car.gearbox?.step(car.speed);
  car.speed = nextSpeed(car, dt, target, inSlipstream, controls && car.rules.manualThrottle);
  if (driftModel) driveDriftModel(car, driftModel, dt, input, speedBefore, target, controls);
  car.topSpeed = Math.max(car.topSpeed, car.speed);
}

/**
 * Softens only the side being steered toward, so steering away from a near obstacle keeps its full
 * strength. With the assist on, full steer at 0.7 m is halfway through the gap: smoothstep gives
 * 0.5, lerp gives 0.625, and the car gets 0.625 of the input.
 */
function assistedSteer(car: PlayerCar, request: number): number {
  if (car.speed <= STEER_FROM_SPEED) return 0;
  const steer = clamp(request, -1, 1);
  const clearanceM = steer > 0 ? car.sideClear.r : car.sideClear.l;
  if (!car.rules.assist || clearanceM >= WALL_STEER_ASSIST.gap) return steer;
  return steer * lerp(WALL_STEER_ASSIST.min, 1, smoothstep(0, WALL_STEER_ASSIST.gap, clearanceM));
}

/** Keys and buttons bite at once and then ramp, so that a short tap still moves the car. */
function filterSteering(car: PlayerCar, dt: number, wanted: number, direct: boolean): void {
  const { steerBite, steerFall, steerRise } = PLAYER_CAR_TUNING;
  if (direct) {
    car.steer = wanted;
    return;
  }
  if (wanted !== 0) {
    const bite = Math.min(Math.abs(wanted), steerBite * car.perf.steer);
    // The signed product is negative while the car still steers the other way, so a reversal skips
    // the ramp through zero: from -0.8 with 1 wanted, the steering lands on the bite at once.
    if (car.steer * Math.sign(wanted) < bite) car.steer = Math.sign(wanted) * bite;
  }
  // By now a wanted turn and the current one share a sign, so comparing sizes is enough to tell
  // easing off from turning in. Upgrades quicken only the turning in.
  const rate = Math.abs(wanted) < Math.abs(car.steer) ? steerFall : steerRise * car.perf.steer;
  car.steer = approach(car.steer, wanted, rate * dt);
}

function lateralSpeed(car: PlayerCar, dt: number, curveDrift: number): number {
  const gripVx = car.steer * fullSteerSpeed(car.perf, car.speed) + curveDrift;
  const driftModel = liveDriftModel(car);
  if (driftModel) return driftLateral(driftModel, gripVx, curveDrift, car.speed);
  return isAssistActing(car) ? assistedLateral(car, dt, gripVx, curveDrift) : gripVx;
}

/**
 * An analogue amount wins over the key even when it is 0, since `??` falls through only on null or
 * undefined.
 */
function wantedPedal(car: PlayerCar, input: DriveInput, target: number): number {
  if (car.rules.manualThrottle) return car.boosting ? 1 : (input.throttleAmount ?? (input.throttle ? 1 : 0));
  // With a target of 40 the pedal is floored below 38.5 and feathered from 39.8 up. In between,
  // `autoPedal` keeps its last value, which stops it from hunting around a single threshold.
  if (car.speed < target - AUTO_PEDAL.floorBelow) car.autoPedal = 1;
  else if (car.speed >= target - AUTO_PEDAL.featherWithin) car.autoPedal = AUTO_PEDAL.feathered;
  return car.boosting ? 1 : car.autoPedal;
}

function movePedal(car: PlayerCar, dt: number, wanted: number, controls: boolean): void {
  // The tuning gives seconds for the full travel from 0 to 1, hence the division.
  const travelSeconds = wanted > car.pedal ? PLAYER_CAR_TUNING.pedalRise : PLAYER_CAR_TUNING.pedalFall;
  car.pedal = approach(car.pedal, wanted, dt / travelSeconds);
  if (!controls || car.pedal < PEDAL.loadOff) car.throttle = false;
  else if (car.pedal > PEDAL.loadOn) car.throttle = true;
}

function spoolTurbo(car: PlayerCar, dt: number, burnoutRefilling: boolean): void {
  if (car.perf.spool === 1) return;
  const onLoad = car.boosting || car.pedal > PEDAL.spoolsFrom || burnoutRefilling;
  car.spoolK = approach(car.spoolK, onLoad ? 1 : 0, (onLoad ? SPOOL_RATE.up : SPOOL_RATE.down) * dt);
}

/**
 * The cases are tried in order of precedence: brake, lifted pedal, too fast, then pulling. In a
 * slipstream a lifted pedal does not count as lifting, but under manual throttle the pull is still
 * scaled by the pedal.
 */
function nextSpeed(car: PlayerCar, dt: number, target: number, inSlipstream: boolean, manual: boolean): number {
  const { speed, perf } = car;
  if (car.braking) return slowedBy(speed, brakeDecel(perf) * dt);
  if (manual && !inSlipstream && car.pedal < PEDAL.lifted) return slowedBy(speed, PLAYER_CAR_TUNING.liftDecel * dt);
  // Easing down stops exactly at the target. Leaving here also means that `driveAccel`, which
  // divides by the target, is reached only with a target above the current speed.
  if (speed >= target) {
    return Math.max(target, speed - (inSlipstream ? SLIPSTREAM_DECEL : PLAYER_CAR_TUNING.coastDecel) * dt);
  }
  const unboosted = inSlipstream ? DRAFT_TUNING.pull : driveAccel(perf, speed, target, car.spoolK);
  // Nitro replaces the engine's or the slipstream's pull rather than adding to it.
  const accel = (car.boosting ? boostAccel(perf) : unboosted) * (car.gearbox?.accelK ?? 1) * (manual ? car.pedal : 1);
  return Math.min(target, speed + accel * dt);
}

/** Brake and lifted pedal never stop the car on the highway, nor speed up one that is slower already. */
function slowedBy(speed: number, loss: number): number {
  // The floor is the lower of the two speeds: a car 1 above the minimum loses 1 even if the loss
  // is 3, and one below it keeps its speed.
  return Math.max(Math.min(speed, PLAYER_CAR_TUNING.minSpeed), speed - loss);
}

/** Puts the car on the centre line, at rest, for a new run. */
export function resetCar(car: PlayerCar): void {
  car.x = car.speed = car.topSpeed = car.steer = car.vx = 0;
  car.pedal = car.spoolK = car.boost2 = car.nitroStyle.nitroShow = 0;
  // `wantedPedal` may leave this value as it is, so a new run needs a definite start.
  car.autoPedal = 1;
  car.boost = NITRO_TUNING.start;
  car.boosting = car.braking = car.scraping = car.throttle = false;
  car.body.launching = false;
  car.body.arriveT = 1;
  resetTumble(car);
  clearWall(car);
  resetDriftAssist(car);
  resetDriftLink(car);
  resetBody(car);
}
