/** The five camera modes of a saved replay, and the five shots that its cinema mode cuts between. */
import { Vector3 } from 'three';
import { clamp, damp } from '@/base/maths';
import type { CameraOverride } from '@/player/camera/CameraRig';

export const CAM_MODES = ['chase', 'opp', 'cine', 'drone', 'free'] as const;
export type CamMode = (typeof CAM_MODES)[number];
export const CINEMA_SHOTS = ['trackside', 'front', 'orbit', 'heli', 'low'] as const;

/** Per second. */
const GLIDE = { chase: 9, drone: 2.5, fov: 4 } as const;
const CHASE = { fov: 60, mostFov: 14, fovFromSpeed: 25, fovPerSpeed: 0.18, mostYaw: 0.4 } as const;
const SHOT_S = 4;
const CINEMA_FOV = { trackside: 38, front: 58, orbit: 45, heli: 42, low: 52 } as const;
/** The roadside camera passes the car, and begins again ahead of it. */
const TRACKSIDE = { x: 8.6, y: 1.3, firstZ: -30, aheadZ: -34, behindZ: 30 } as const;
const FREE = {
  perPixel: { yaw: 0.008, pitch: 0.006 },
  pitch: { least: 0.04, most: 1.35 },
  dist: { least: 3.5, most: 40 },
} as const;

/** The car that the camera follows, as it is in this frame. */
export interface FollowedCar {
  x: number;
  yaw: number;
  v: number;
}

export class PlayerCameras {
  cam: CamMode = 'chase';
  /** On a straight road, with the followed car at z = 0. */
  readonly out: CameraOverride = { pos: new Vector3(), look: new Vector3(), fov: CHASE.fov, hard: true };
  /** `out` holds a pose to glide on from. */
  camInit = false;
  shotIdx = 0;
  shotT = 0;
  trackZ: number = TRACKSIDE.firstZ;
  trackSide = 1;
  /** Radians, and metres from the car. */
  freeYaw = 0.6;
  freePitch = 0.35;
  freeDist = 9;
  readonly target = { pos: new Vector3(), look: new Vector3(), fov: 0 };
}

/** Without another player there is no mode "opp". */
export function nextCam(cams: PlayerCameras, hasOpp: boolean): void {
  do cams.cam = CAM_MODES[(CAM_MODES.indexOf(cams.cam) + 1) % CAM_MODES.length];
  while (cams.cam === 'opp' && !hasOpp);
  cams.camInit = false;
  cams.shotT = 0;
}

/** `playedDt` is the time that the replay moved on by, and `time` is the replay's. The answer is the cameras' own. */
export function moveCamera(cams: PlayerCameras, dt: number, playedDt: number, time: number, car: FollowedCar) {
  switch (cams.cam) {
    case 'chase':
    case 'opp':
      aimChase(cams, car);
      glide(cams, GLIDE.chase, dt);
      break;
    case 'drone':
      aimDrone(cams, time, car.x);
      glide(cams, GLIDE.drone, dt);
      break;
    case 'free':
      aimFree(cams, car.x);
      glide(cams, Infinity, dt);
      break;
    case 'cine':
      stepCinema(cams, dt, playedDt, car);
      aimCinema(cams, time, car.x);
      glide(cams, Infinity, dt);
  }
  cams.camInit = true;
  return cams.out;
}

function glide({ out, target, camInit }: PlayerCameras, rate: number, dt: number): void {
  const jumps = !camInit || rate === Infinity;
  const share = jumps ? 1 : 1 - Math.exp(-rate * dt);
  out.pos.lerp(target.pos, share);
  out.look.lerp(target.look, share);
  out.fov = jumps ? target.fov : damp(out.fov, target.fov, GLIDE.fov, dt);
}

function aimChase({ target }: PlayerCameras, { x, yaw, v }: FollowedCar): void {
  const swing = clamp(yaw, -CHASE.mostYaw, CHASE.mostYaw);
  target.pos.set(0.9 * x + 2 * swing, 2.25, 6.4);
  target.look.set(x + 3 * swing, 0.95, -9);
  target.fov = CHASE.fov + clamp((v - CHASE.fovFromSpeed) * CHASE.fovPerSpeed, 0, CHASE.mostFov);
}

function aimDrone({ target }: PlayerCameras, time: number, x: number): void {
  target.pos.set(x + 9 * Math.sin(0.18 * time), 11 + 2.5 * Math.sin(0.31 * time), 13 + 5 * Math.cos(0.18 * time));
  target.look.set(x, 0.5, -10);
  target.fov = 50;
}

function aimFree({ target, freeYaw, freePitch, freeDist }: PlayerCameras, x: number): void {
  const across = Math.cos(freePitch) * freeDist;
  target.pos.set(x + Math.sin(freeYaw) * across, 0.6 + Math.sin(freePitch) * freeDist, Math.cos(freeYaw) * across);
  target.look.set(x, 0.7, 0);
  target.fov = 55;
}

function stepCinema(cams: PlayerCameras, dt: number, playedDt: number, { x, v }: FollowedCar): void {
  if (playedDt > 0) cams.shotT += dt;
  if (cams.shotT > SHOT_S) {
    cams.shotT = 0;
    cams.shotIdx = (cams.shotIdx + 1) % CINEMA_SHOTS.length;
    cams.trackZ = TRACKSIDE.aheadZ;
    cams.trackSide = x > 0 ? -1 : 1;
  }
  if (CINEMA_SHOTS[cams.shotIdx] !== 'trackside') return;
  cams.trackZ += v * playedDt;
  if (cams.trackZ > TRACKSIDE.behindZ) cams.trackZ = TRACKSIDE.aheadZ;
}

function aimCinema({ target, shotIdx, trackZ, trackSide }: PlayerCameras, time: number, x: number): void {
  const shot = CINEMA_SHOTS[shotIdx];
  const { pos, look } = target;
  target.fov = CINEMA_FOV[shot];
  look.set(x, 0.7, 0);
  switch (shot) {
    case 'trackside':
      pos.set(TRACKSIDE.x * trackSide, TRACKSIDE.y, trackZ);
      break;
    case 'front':
      pos.set(x + 0.4, 0.55, -4.6);
      look.set(x, 0.8, 3);
      break;
    case 'orbit':
      pos.set(x + 7 * Math.sin(0.5 * time), 2.2, 7 * Math.cos(0.5 * time));
      break;
    case 'heli':
      pos.set(x + 6, 16, 18);
      look.set(x, 0, -6);
      break;
    case 'low':
      pos.set(x - 2.6, 0.45, 3.4);
      look.set(x, 0.6, -4);
  }
}

/** By the pixels that a finger has moved. */
export function dragFree(cams: PlayerCameras, dx: number, dy: number): void {
  cams.freeYaw -= dx * FREE.perPixel.yaw;
  cams.freePitch = clamp(cams.freePitch + dy * FREE.perPixel.pitch, FREE.pitch.least, FREE.pitch.most);
}

export function zoomFree(cams: PlayerCameras, factor: number): void {
  cams.freeDist = clamp(cams.freeDist * factor, FREE.dist.least, FREE.dist.most);
}
