/** What the camera on the pole sees: from just over its head, ahead over the car's roof or back down the road. */
import { MathUtils, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { GapcamInst } from './gapcamModel';

/** In the car's space; they follow the pole to its side by half. */
const LOOK_AT = { ahead: { y: 0, z: -7 }, back: { y: 0.5, z: 14 }, sideShare: 0.5 } as const;
/** Degrees: across the picture, and the limits of what that makes of its height. */
export const GAPCAM_LENS = {
  fisheye: { across: 134, least: 86, most: 130 },
  plain: { across: 100, least: 64, most: 104 },
} as const;
export const NARROWEST_ASPECT = 0.3;

export class GapPose {
  readonly pos = new Vector3();
  readonly look = new Vector3();
  readonly up = new Vector3(0, 1, 0);
  /** Vertical, in degrees. */
  fov = 90;
}

function eyeLooking({ eye, root, mount }: GapcamInst, { y, z }: { y: number; z: number }, pose: GapPose): void {
  const car = root.parent ?? root;
  eye.getWorldPosition(pose.pos);
  pose.look.set(mount.hub.x * LOOK_AT.sideShare, y, z).applyMatrix4(car.matrixWorld);
  pose.up.set(0, 1, 0).transformDirection(car.matrixWorld);
}

export function gapcamEyeFront(inst: GapcamInst, pose: GapPose): void {
  eyeLooking(inst, LOOK_AT.ahead, pose);
}

export function gapcamEyeBack(inst: GapcamInst, pose: GapPose): void {
  eyeLooking(inst, LOOK_AT.back, pose);
}

export function gapcamFov(aspect: number, fisheye: boolean): number {
  const { across, least, most } = fisheye ? GAPCAM_LENS.fisheye : GAPCAM_LENS.plain;
  const halfHeight = Math.tan((across / 2) * MathUtils.DEG2RAD) / Math.max(NARROWEST_ASPECT, aspect);
  return clamp(2 * Math.atan(halfHeight) * MathUtils.RAD2DEG, least, most);
}

export function gapcamPose(inst: GapcamInst, aspect: number, fisheye: boolean, pose: GapPose): GapPose {
  gapcamEyeFront(inst, pose);
  pose.fov = gapcamFov(aspect, fisheye);
  return pose;
}
