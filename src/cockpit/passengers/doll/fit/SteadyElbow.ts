/**
 * An arm that is kept inside the car may find another way around an obstacle from one frame to the next. Its hand stays
 * where it has to be, and the elbow takes a few frames to get there.
 */
import { Quaternion, Vector3 } from 'three';
import type { FigureArm } from '@/cars/figures/FigureRig';
import { solveTwoBoneIk } from '@/cars/figures/twoBoneIk';
import { elbowStuck, type SeatedDoll } from '../cabinLimits';

/** Faster than any pose moves an elbow by itself. */
const FASTEST_RAD_PER_S = 12;

const wanted = new Vector3();
const wrist = new Vector3();
const keptShoulder = new Quaternion();
const keptElbow = new Quaternion();

export class SteadyElbow {
  /** From the shoulder, in the chest's frame. */
  private readonly direction = new Vector3();

  /** @param doll undefined while it is out of everything that its elbow could meet on the way */
  follow(arm: FigureArm, dt: number, doll?: SeatedDoll): void {
    const { shoulder, elbow, upperBase, foreBase } = arm;
    const { direction } = this;
    wanted.set(0, -1, 0).applyQuaternion(shoulder.quaternion);
    const angle = direction.lengthSq() > 0 ? direction.angleTo(wanted) : 0;
    const step = FASTEST_RAD_PER_S * dt;
    if (angle <= step) {
      direction.copy(wanted);
      return;
    }
    wrist.set(0, -foreBase, 0).applyQuaternion(elbow.quaternion);
    wrist.y -= upperBase;
    wrist.applyQuaternion(shoulder.quaternion).add(shoulder.position);
    direction.lerp(wanted, step / angle).normalize();
    keptShoulder.copy(shoulder.quaternion);
    keptElbow.copy(elbow.quaternion);
    solveTwoBoneIk(shoulder, elbow, upperBase, foreBase, wrist, direction);
    // Where the way around leads through the door, a jerk is what nobody notices.
    if (doll && elbowStuck(doll, arm)) {
      shoulder.quaternion.copy(keptShoulder);
      elbow.quaternion.copy(keptElbow);
    }
    direction.set(0, -1, 0).applyQuaternion(shoulder.quaternion);
  }
}
