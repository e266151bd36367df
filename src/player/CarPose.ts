/** The car as it looks in one instant: what a replay records, and what it drives the car with. */
import { showCarState } from './carBody';
import { tickExhaust } from './carExhaust';
import { tickLights } from './carLights';
import { endDrift } from './drift/driftPivot';
import type { PlayerCar } from './PlayerCar';

export interface CarPose {
  /** Where the body is seen: in a drift it turns about its front axle, and so leaves the car's own place. */
  x: number;
  /** Lift of the body. */
  y: number;
  /** The body's rotation, with drift, bumps and the crash tumble in it. */
  yaw: number;
  roll: number;
  pitch: number;
  speed: number;
  braking: boolean;
  boosting: boolean;
}

/** Refills a record that the caller keeps. */
export function poseInto(car: PlayerCar, out: CarPose): CarPose {
  const { position, rotation } = car.visual;
  out.x = car.x + position.x;
  out.y = position.y;
  out.yaw = rotation.y;
  out.roll = rotation.z;
  out.pitch = rotation.x;
  out.speed = car.speed;
  out.braking = car.braking;
  out.boosting = car.boosting;
  return out;
}

export function blankPose(): CarPose {
  return { x: 0, y: 0, yaw: 0, roll: 0, pitch: 0, speed: 0, braking: false, boosting: false };
}

export function carPose(car: PlayerCar): CarPose {
  return poseInto(car, blankPose());
}

export function applyPose(car: PlayerCar, pose: CarPose, dt: number): void {
  car.x = pose.x;
  car.speed = pose.speed;
  car.braking = pose.braking;
  car.boosting = pose.boosting;
  // The run may have ended in a drift.
  endDrift(car);
  car.vx = 0;
  car.visual.position.set(0, pose.y, 0);
  car.visual.rotation.set(pose.pitch, pose.yaw, pose.roll);
  showCarState(car, dt);
  tickExhaust(car, dt);
  tickLights(car, dt);
}
