/** How the body rides on the physics: yaw, pitch and roll, launch and burnout shake, bumps, and the turning wheels. */
import { damp, randRange } from '@/base/maths';
import { levelGround, setBrakeLights } from './carLights';
import { assistBodyYaw, isAssistShowing } from './drift/driftAssist';
import { isModelShowing, liveDriftModel, modelBodyYaw } from './drift/driftModelLink';
import { driftPivot, endDrift } from './drift/driftPivot';
import type { PlayerCar } from './PlayerCar';

const BODY = {
  /** The nose points this far along the direction of travel. */
  yawShare: 0.9,
  yawFromSpeed: 6,
  yawRate: 14,
  pitch: 0.03,
  pitchRate: 6,
  diveFromSpeed: 12,
  rollPerSteer: 0.045,
} as const;

const LAUNCH_SHAKE = { liftM: 0.018, roll: 0.004 } as const;
const BURNOUT = { squat: 0.035, roll: 0.007, rollRate: 47, liftM: 0.006, liftRate: 61, wheelSpeed: 70 } as const;
const ARRIVAL = { fromM: 7, seconds: 1.1 } as const;
const HEADLIGHT_LEAD_PER_VX = 0.6;

export class BodyMotion {
  yaw = 0;
  pitch = 0;
  /** Runs across runs; the clock of the shakes. */
  time = 0;
  /** Progress of a newly built car's slide into place; 1 when it stands there. */
  arriveT = 1;
  /** The body is turned about its front axle. */
  driftOn = false;

  /** Launch control shakes the body during the countdown. */
  launching = false;
  /** Burnout intensity, 0 to 1, and the scale of its shake. */
  burnout = 0;
  burnoutShake = 1;
  /** The wheels turn at least this fast (m/s). */
  idleRoll = 0;
  /** Lift (m) and pitch of speed bumps and kerbs. */
  bumpY = 0;
  bumpPitch = 0;
}

export function poseBody(car: PlayerCar, dt: number): void {
  const { body, visual } = car;
  const driftModel = liveDriftModel(car);
  const drifting = driftModel ? isModelShowing(car, driftModel) : isAssistShowing(car);
  const gripYaw = -Math.atan2(car.vx, Math.max(car.speed, BODY.yawFromSpeed)) * BODY.yawShare;

  // A crash or a spin leaves whole turns in the yaw, which must not be unwound on screen.
  body.yaw -= 2 * Math.PI * Math.round(body.yaw / (2 * Math.PI));
  if (drifting) {
    body.yaw = driftModel ? modelBodyYaw(car, driftModel, dt, gripYaw) : assistBodyYaw(car, dt);
  } else {
    if (body.driftOn) endDrift(car);
    body.yaw = damp(body.yaw, gripYaw, BODY.yawRate, dt);
  }
  body.pitch = damp(body.pitch, driftModel?.engaged ? driftModel.pitch : pedalPitch(car), BODY.pitchRate, dt);
  body.arriveT = Math.min(1, body.arriveT + dt / ARRIVAL.seconds);

  visual.rotation.set(body.pitch, body.yaw, car.steer * BODY.rollPerSteer);
  visual.position.set(0, 0, ARRIVAL.fromM * (1 - body.arriveT) ** 3);
  if (drifting) driftPivot(car, driftModel);
  shakeBody(car);
}

function pedalPitch(car: PlayerCar): number {
  if (car.boosting) return BODY.pitch;
  return car.braking && car.speed > BODY.diveFromSpeed ? -BODY.pitch : 0;
}

function shakeBody({ body, visual: { position, rotation } }: PlayerCar): void {
  if (body.launching) {
    position.y = randRange(0, LAUNCH_SHAKE.liftM);
    rotation.z += randRange(-LAUNCH_SHAKE.roll, LAUNCH_SHAKE.roll);
  }
  if (body.burnout > 0) {
    const shake = body.burnout * body.burnoutShake;
    rotation.x += BURNOUT.squat * body.burnout;
    rotation.z += Math.sin(BURNOUT.rollRate * body.time) * BURNOUT.roll * shake;
    position.y = BURNOUT.liftM * shake * (1 + Math.sin(BURNOUT.liftRate * body.time));
  }
  position.y += body.bumpY;
  if (body.bumpPitch !== 0) rotation.x += body.bumpPitch;
}

/** Makes lamps, wheels and place agree with the car's state. */
export function showCarState(car: PlayerCar, dt: number): void {
  setBrakeLights(car, car.braking);
  spinWheels(car, dt);
  placeCar(car);
}

function spinWheels({ body, model, speed }: PlayerCar, dt: number): void {
  if (!model) return;
  const rolling = Math.max(speed, body.idleRoll);
  for (let i = 0; i < model.wheels.length; i++) {
    const wheel = model.wheels[i];
    const slip = wheel.position.z > 0 ? BURNOUT.wheelSpeed * body.burnout : 0;
    wheel.rotation.x = (wheel.rotation.x - ((rolling + slip) / model.wheelR) * dt) % (2 * Math.PI);
  }
}

export function placeCar(car: PlayerCar): void {
  levelGround(car);
  car.root.position.x = car.x;
  car.lights.spot.target.position.x = HEADLIGHT_LEAD_PER_VX * car.vx;
}

export function resetBody(car: PlayerCar): void {
  car.body.yaw = car.body.pitch = 0;
  car.visual.rotation.set(0, 0, 0);
  car.visual.position.set(0, 0, 0);
  endDrift(car);
  showCarState(car, 0);
}
