/** Takes the shots of the siege in turn. Where the camera stands follows from the time alone. */
import { Vector3 } from 'three';
import type { CameraOverride } from '@/player/camera/CameraRig';
import { moveByHand } from '../../unsteadyHand';
import { aim, type FilmSet, keepClear, type Picture } from './siegeFraming';
import { SHOTS, shotPose } from './siegeShots';

export const CYCLE_S = SHOTS.reduce((sum, { lasts }) => sum + lasts, 0);

/** The shot that stands still for players who want no motion, and how far through it. */
const STILL = { shot: 0, progress: 0.5 } as const;
/** With no shift at all on one axis, the rig would leave out the other's. */
const LEAST_SHIFT = 0.0001;
const NEAR_M = 0.15;

export class SiegeCamera implements CameraOverride {
  readonly pos = new Vector3(0, 1, 8);
  readonly look = new Vector3();
  readonly both = true;
  readonly hard = true;
  readonly near = NEAR_M;
  fov = 36;
  shiftX = 0;
  shiftY = 0;
}

/** Part of every shot drifts evenly, and part of it starts and ends softly. */
function ease(progress: number): number {
  return 0.5 * progress + 0.5 * progress ** 3 * (progress * (6 * progress - 15) + 10);
}

/** Answers the name of the shot. `time` is in seconds. */
export function updateCamera(cam: SiegeCamera, time: number, calm: boolean, set: FilmSet, picture: Picture): string {
  let index: number = STILL.shot;
  let progress: number = STILL.progress;
  let side = 1;
  if (!calm) {
    let since = time % CYCLE_S;
    while (since >= SHOTS[index].lasts && index < SHOTS.length - 1) since -= SHOTS[index++].lasts;
    progress = ease(Math.min(1, since / SHOTS[index].lasts));
    side = SHOTS[index].side * (Math.floor(time / CYCLE_S) % 2 === 0 ? 1 : -1);
  }
  const shot = SHOTS[index];
  shotPose(shot, progress, side, set.car, picture, cam.pos);
  if (!calm) moveByHand(cam.pos, shot.hand, time);
  keepClear(cam.pos, set);
  aim(cam, set.car, picture, shot.fill);
  cam.shiftX = visibleShift(0.5 - picture.free.cx);
  cam.shiftY = visibleShift(0.5 - picture.free.cy);
  return shot.name;
}

export function visibleShift(shift: number): number {
  return Math.abs(shift) < LEAST_SHIFT ? LEAST_SHIFT : shift;
}
