/**
 * Cameras that are fixed to the car: the driver's eye and the one on the pole. Whoever owns one hands the rig its pose
 * in every step; the rig takes it as it is, and adds only what speed, nitro and blows do to it.
 */
import { Quaternion, Vector3 } from 'three';
import { a11yState } from '@/shell/a11y/a11yState';
import type { CameraRig } from './CameraRig';
import { fadeKick, jolt } from './cameraShake';
import { applyFov, setNear, setViewShift } from './lens';

export interface PoseProvider {
  /** The near plane in metres. */
  readonly near: number;
  /** The view shows by itself what is behind. */
  readonly ownsLookBack?: boolean;
  /**
   * Writes where the camera is and how it is turned, and answers the vertical field of view in degrees. `back` asks for
   * the view behind; `fresh` says that another camera was on until now. It may write nothing: the camera then stays.
   */
  pose(pos: Vector3, rotation: Quaternion, aspect: number, back: boolean, dt: number, fresh: boolean): number;
}

type Mount = 'cockpit' | 'gap';

export class MountedCameras {
  /** The one that was on at the last update. */
  on: Mount | null = null;
  /** Looking back goes by turns to the pole's camera and to the chase. */
  gapBackMode: 'gap' | 'front' = 'gap';
  backWas = false;
}

/** Shares of the field of view that speed, nitro and kicks add to a chase; then what is felt of a shake. */
const FEEL = {
  cockpit: { speed: 0.3, boost: 0.55, kick: 0.35, shake: 0.15, roll: 0.024 },
  gap: { speed: 0.25, boost: 0.4, kick: 0.3, shake: 0.2, roll: 0.03 },
} as const;
/** Metres, and radians for the roll, at the top speed of the chase. */
const BUZZ = { from: 0.001, x: 0.0006, y: 0.0009, roll: 0.0009 } as const;
const RUMBLE = { fromBoost: 0.01, y: 0.012 } as const;
const LOOK_AHEAD_M = 20;

const place = new Vector3();
const rotation = new Quaternion();

/** Once for every update, also while an override has the camera. */
export function noteLookBack(rig: CameraRig): void {
  const { mounted, lookBack } = rig;
  if (lookBack && !mounted.backWas && rig.gapBack)
    mounted.gapBackMode = mounted.gapBackMode === 'gap' ? 'front' : 'gap';
  mounted.backWas = lookBack;
  rig.inCockpit = rig.inGap = false;
}

/** Answers whether a mounted camera has the view. One that has just lost it leaves `mounted.on` for the chase to cut. */
export function showMounted(rig: CameraRig, dt: number): boolean {
  const { cockpit, gap, gapBack, lookBack, mounted } = rig;
  if (rig.menu || rig.showroom.on || rig.crashSide !== null) return false;
  const back = lookBack && !cockpit?.ownsLookBack && mounted.gapBackMode === 'gap' ? gapBack : null;
  const pole = lookBack ? back : gap;
  if (pole) mount(rig, pole, 'gap', dt);
  else if (cockpit && (!lookBack || cockpit.ownsLookBack)) mount(rig, cockpit, 'cockpit', dt);
  else return false;
  return true;
}

function mount(rig: CameraRig, provider: PoseProvider, kind: Mount, dt: number): void {
  const { camera, mounted, chase, active } = rig;
  const feel = FEEL[kind];
  place.copy(camera.position);
  rotation.copy(camera.quaternion);
  const fov = provider.pose(place, rotation, camera.aspect, rig.lookBack, dt, mounted.on !== kind);
  rig.inCockpit = kind === 'cockpit';
  rig.inGap = kind === 'gap';
  mounted.on = kind;
  rig.crashK = rig.leadK = 0;
  rig.wasLookingBack = rig.lookBack;

  camera.position.copy(place);
  camera.quaternion.copy(rotation);
  if (kind === 'cockpit' && !a11yState.reduceMotion) buzz(rig);
  jolt(rig, dt, feel.shake, feel.roll);
  rig.fov =
    fov +
    feel.speed * chase.speedK * active.fovSpeed +
    feel.boost * chase.boost * active.fovBoost +
    feel.kick * rig.kick;
  fadeKick(rig, dt);

  rig.pos.copy(camera.position);
  rig.look.set(0, 0, -LOOK_AHEAD_M).applyQuaternion(camera.quaternion).add(camera.position);
  rig.roll = 0;
  setNear(rig, provider.near);
  setViewShift(rig, 0, 0);
  applyFov(rig);
}

/** The road in the driver's seat: waves whose rates share no factor, so that no pattern shows. */
function buzz({ camera, chase, active, time: t }: CameraRig): void {
  const road = active.shake * chase.speedK ** 2;
  if (road > BUZZ.from) {
    camera.position.x += BUZZ.x * road * (Math.sin(63 * t) + 0.6 * Math.sin(97 * t + 1.1));
    camera.position.y += BUZZ.y * road * (Math.sin(71 * t + 0.4) + 0.5 * Math.sin(113 * t));
    camera.rotateZ(BUZZ.roll * road * Math.sin(41 * t + 2.2));
  }
  if (chase.boost > RUMBLE.fromBoost) {
    camera.position.y += RUMBLE.y * active.boostRumble * chase.boost * Math.sin(47 * t + 1.3);
  }
}
