/** What both drift models look like: the body turns about its front axle, leans, and the front wheels steer. */
import type { Object3D } from 'three';
import type { PlayerCar } from '../PlayerCar';
import type { DriftModel } from './DriftModel';
import { DriftSway } from './DriftSway';
import { SLIDE_TUNING } from './driftTuning';

const NO_WHEELS: readonly Object3D[] = [];
const offset = { x: 0, z: 0 };

/** Adds to the pose that the body already has for this step. */
export function driftPivot(car: PlayerCar, driftModel: DriftModel | null): void {
  const { body, driftLink, visual } = car;
  const wheels = car.model?.wheels ?? NO_WHEELS;
  const blend = driftModel ? driftLink.pivotK : 1;
  body.driftOn = true;
  DriftSway.pivot(body.yaw, DriftSway.frontAxle(wheels), offset);
  visual.position.x += offset.x * blend;
  visual.position.z += offset.z * blend;
  if (driftModel) {
    visual.rotation.z += driftModel.roll * blend;
    DriftSway.turnFront(wheels, driftLink.wheelAngle);
  } else {
    visual.rotation.z -= SLIDE_TUNING.roll * body.yaw;
    DriftSway.steerFront(wheels, body.yaw);
  }
}

export function endDrift(car: PlayerCar): void {
  car.body.driftOn = false;
  car.driftAssist.sway.reset();
  DriftSway.turnFront(car.model?.wheels ?? NO_WHEELS, 0);
}
