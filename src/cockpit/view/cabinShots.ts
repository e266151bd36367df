/** Shots of the cabin that are no drive: the flight through it in the garage, and the inside view of a replay. */
import { Quaternion, Vector3 } from 'three';
import { easeOutCubic } from '@/base/easing';
import { clamp } from '@/base/maths';
import type { CabinFrame } from '@/cars/cabin/cabinFrame';
import type { GameState } from '@/core/gameStates';
import type { CameraOverride } from '@/player/camera/CameraRig';
import { ensureCabin } from '../cabin/interiorCache';
import type { CockpitDirector } from '../director/CockpitDirector';
import { carMatrix } from './carSpace';
import { driverPose, SEAT_STEP } from './cockpitPose';
import type { SeatPosition } from './seatAdjustment';

/** Writes where the camera is and what it looks at, in the cabin's space, and answers the field of view. */
type Focus = (from: Vector3, at: Vector3, layout: CabinFrame, eye: Vector3, seat: SeatPosition) => number;

const PREVIEW_FOCUS = {
  overview(from, at, { driverX, roofY, dy, dashTopY, dashRearZ }, eye) {
    from.set(driverX * 0.25, roofY + dy - 0.13, eye.z + 0.32);
    at.set(0, dashTopY + dy - 0.08, dashRearZ - 0.1);
    return 72;
  },
  wheel(from, at, { wheelC, dy }, eye) {
    from.set(eye.x + 0.04, eye.y + 0.03, eye.z + 0.06);
    at.set(wheelC.x, wheelC.y + dy, wheelC.z);
    return 40;
  },
  seats(from, at, { driverX, hip, dy }, eye) {
    from.set(eye.x + 0.08, eye.y + 0.1, eye.z + 0.12);
    at.set(-driverX, hip.y + dy + 0.28, hip.z + 0.08);
    return 58;
  },
  leather(from, at, { driverX, hip, dy }, eye) {
    from.set(eye.x + 0.2, eye.y + 0.04, eye.z - 0.02);
    at.set(-driverX, hip.y + dy + 0.2, hip.z + 0.1);
    return 40;
  },
  trim(from, at, { driverX, dashTopY, dashRearZ, dy }, eye) {
    from.set(eye.x + 0.12, eye.y, eye.z + 0.05);
    at.set(-driverX * 0.6, dashTopY + dy - 0.12, dashRearZ);
    return 50;
  },
  leds(from, at, { driverX, dashTopY, dashRearZ, dy }, eye) {
    from.set(eye.x + 0.1, eye.y + 0.06, eye.z + 0.18);
    at.set(-driverX * 0.4, dashTopY + dy - 0.2, dashRearZ + 0.1);
    return 72;
  },
  details(from, at, { driverX, hip, dy }, eye) {
    from.set(eye.x + 0.1, eye.y + 0.12, eye.z + 0.2);
    at.set(-driverX * 0.6, hip.y + dy + 0.02, hip.z - 0.3);
    return 66;
  },
  driver(from, at, _, eye, { seatY, seatZ, fov }) {
    from.set(eye.x, eye.y + SEAT_STEP.y * seatY, eye.z + SEAT_STEP.z * seatZ);
    at.set(from.x, from.y - 0.32, from.z - 3);
    return 60 + SEAT_STEP.fovDeg * fov;
  },
} as const satisfies Record<string, Focus>;

export type PreviewFocus = keyof typeof PREVIEW_FOCUS;

/** The camera comes from outside the car, up to the driver's window. */
const INTRO = {
  seconds: 1.25,
  from: new Vector3(-2.6, 1.7, -2.6),
  besideEye: new Vector3(-0.75, 0.05, -0.35),
  fov: 46,
  closerDeg: 6,
  near: 0.3,
} as const;
const FOCUS = {
  rate: 4,
  near: 0.06,
  tallWidens: 1.45,
  widestDeg: 100,
  lowest: -1.2,
  highest: 0.8,
  leastM: 0.5,
} as const;
/** Clear of the garage's panel. */
const SHIFT = { wideX: 0.22, tallY: 0.24 } as const;
const REPLAY = { near: 0.15, lookAheadM: 20 } as const;

function shotOf(near: number, hard: boolean): CameraOverride {
  return { pos: new Vector3(), look: new Vector3(), fov: 60, hard, near, shiftX: 0, shiftY: 0 };
}

export class InsideReplay {
  /** The player has chosen to see replays from inside. */
  inside = false;
  /** This frame shows the view from inside. */
  active = false;
  readonly shot = shotOf(REPLAY.near, true);
}

export class GaragePreview {
  /** These three are the garage panel's to write: its tab is open, what it is about, and how far the view is turned. */
  on = false;
  focus: PreviewFocus = 'overview';
  readonly drag = { yaw: 0, pitch: 0 };

  /** This frame shows the view from inside. */
  active = false;
  /** Seconds since it began; −1 while it is off. */
  t = -1;
  /** `from` and `at` hold the last shot, in the cabin's space. */
  set = false;
  readonly from = new Vector3();
  readonly at = new Vector3();
  readonly shot = shotOf(FOCUS.near, false);
}

const rotation = new Quaternion();

/** The driver's view for the replay's camera; null when the replay must use its own. Asked in every frame of one. */
export function replayShot(director: CockpitDirector): CameraOverride | null {
  const { replay, game, cabin } = director;
  const { shot } = replay;
  replay.active = false;
  if (!replay.inside || !director.on) return null;
  ensureCabin(director, 'replay');
  if (!cabin.parts?.root.parent || cabin.warmQ || !carMatrix(director)) return null;
  shot.fov = driverPose(director, shot.pos, rotation, game.rig.camera.aspect);
  shot.look.set(0, 0, -REPLAY.lookAheadM).applyQuaternion(rotation).add(shot.pos);
  replay.active = true;
  return shot;
}

export function previewWanted({ preview }: CockpitDirector, state: GameState): boolean {
  if (!preview.on || state !== 'menu') return false;
  const garage = document.getElementById('garage');
  return garage !== null && !garage.classList.contains('hidden');
}

/** The garage shows what the driver sees. */
export function isFromDriversEye({ focus, set }: GaragePreview): boolean {
  return set && focus === 'driver';
}

/** Moves the garage's camera through the cabin, whose place must be known. */
export function previewShot(director: CockpitDirector, layout: CabinFrame, dt: number): void {
  const { preview, car, game } = director;
  const { shot } = preview;
  const tall = game.rig.camera.aspect < 1;
  preview.t = Math.max(0, preview.t) + dt;
  shot.hard = false;
  shot.shiftX = tall ? 0 : SHIFT.wideX;
  shot.shiftY = tall ? SHIFT.tallY : 0;
  if (preview.t < INTRO.seconds) comeIn(preview, layout);
  else lookAround(director, layout, tall, dt);
  shot.pos.applyMatrix4(car.carM);
  shot.look.applyMatrix4(car.carM);
  game.rig.override = shot;
}

export function endPreview({ preview, game }: CockpitDirector): void {
  if (game.rig.override === preview.shot) game.rig.override = null;
  preview.active = preview.set = false;
  preview.t = -1;
  preview.drag.yaw = preview.drag.pitch = 0;
}

function comeIn({ shot, t }: GaragePreview, { eye, dy }: CabinFrame): void {
  const share = easeOutCubic(t / INTRO.seconds);
  const { from, besideEye } = INTRO;
  shot.pos.copy(eye).add(besideEye);
  shot.pos.y += dy;
  shot.pos.lerpVectors(from, shot.pos, share);
  shot.look.set(eye.x / 2, eye.y + dy - 0.1, eye.z - 0.3);
  shot.fov = INTRO.fov - INTRO.closerDeg * share;
  shot.near = INTRO.near;
}

const eye = new Vector3();
const wantedFrom = new Vector3();
const wantedAt = new Vector3();

function lookAround({ preview, seat }: CockpitDirector, layout: CabinFrame, tall: boolean, dt: number): void {
  const { shot, from, at, drag } = preview;
  eye.copy(layout.eye);
  eye.y += layout.dy;
  const fov = PREVIEW_FOCUS[preview.focus](wantedFrom, wantedAt, layout, eye, seat.pos);
  shot.hard = !preview.set;
  const share = preview.set ? 1 - Math.exp(-FOCUS.rate * dt) : 1;
  preview.set = true;
  from.lerp(wantedFrom, share);
  at.lerp(wantedAt, share);

  const { x, y, z } = shot.look.subVectors(at, from);
  const distance = Math.max(FOCUS.leastM, shot.look.length());
  const yaw = Math.atan2(-x, -z) + drag.yaw;
  const pitch = clamp(Math.atan2(y, Math.hypot(x, z)) + drag.pitch, FOCUS.lowest, FOCUS.highest);
  shot.pos.copy(from);
  shot.look
    .set(-Math.sin(yaw) * Math.cos(pitch), Math.sin(pitch), -Math.cos(yaw) * Math.cos(pitch))
    .multiplyScalar(distance)
    .add(from);
  shot.fov = tall ? Math.min(FOCUS.widestDeg, fov * FOCUS.tallWidens) : fov;
  shot.near = FOCUS.near;
}
