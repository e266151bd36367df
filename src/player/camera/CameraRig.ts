/**
 * The game's one camera. Each step it works out where it wants to be (an override if there is one, else the chase
 * pose as the menu, the showroom or the race bends it), glides there, and only then shakes.
 */
import { PerspectiveCamera, type Vector3, type Vector3Like } from 'three';
import { clamp, damp, smoothstep } from '@/base/maths';
import { BEND_UNIFORMS } from '@/render/bend/worldBend';
import { a11yState } from '@/shell/a11y/a11yState';
import { FOG_TUNING, PLAYER_CAR_TUNING } from '@/track/tuning';
import { shakeCamera } from './cameraShake';
import {
  baseFovForAspect,
  CAM_STYLE_CALM,
  type CamProfile,
  type CamStyle,
  camStyleProfile,
  fovForAspect,
} from './cameraStyles';
import { CameraPose, type CamView, type ChaseView, chasePose } from './chasePose';
import { type CustomCam, isDefaultCamCustom } from './customCam';
import { applyFov, setNear, setViewShift, ViewShift } from './lens';
import { MountedCameras, noteLookBack, type PoseProvider, showMounted } from './mountedCamera';
import { aimLookBack, frameLeader, keepLookBackInView, swingToCrash, swingWithDrift } from './raceShots';
import { aimShowroom, roadsideDepth, ShowroomOrbit } from './showroomOrbit';

/** A pose with which any part of the game can take the camera over for a shot. */
export interface CameraOverride {
  pos: Vector3;
  look: Vector3;
  fov: number;
  /** Jump there instead of gliding. */
  hard?: boolean;
  near?: number;
  /** View shift, in shares of the screen; `shiftY` wins unless `both` is set. */
  shiftX?: number;
  shiftY?: number;
  both?: boolean;
}

interface FollowedCar {
  readonly x: number;
  readonly speed: number;
  readonly steer: number;
}

const WIDE_FROM_ASPECT = 1.15;
const PC_BASE_FOV = baseFovForAspect(16 / 9);
const NEAR_M = { race: 0.45, showroom: 0.12, override: 0.3 } as const;
const SPEED_EFFECTS = {
  from: 10,
  full: PLAYER_CAR_TUNING.cruiseEnd + PLAYER_CAR_TUNING.boostExtra,
  fullRollAt: 30,
} as const;
/** On an upright screen the menu looks down from behind, so that the car stands above the buttons. */
const MENU_POSE = { y: 5.5, z: 11, lookY: -5, lookZ: -2 } as const;
const SHOWROOM_SHIFT = { wideX: 0.22, narrowY: 0.24 } as const;
const OVERRIDE = { jumpFromM: 6, posRate: 8, lookRate: 10 } as const;
/** Rates per second; across the road the camera is quickest. */
const FOLLOW = {
  pos: { x: 5, y: 3, z: 2.5 },
  look: { x: 6, y: 4, z: 3 },
  fov: 3.5,
  roll: 5,
  lookBackFov: 16,
  showroomFactor: 2.5,
} as const;
/** Extra pull of the look point toward a wreck, so that it does not slide out of the picture. */
const CRASH_LOOK = { from: 0.01, share: 0.6, perSeconds: 1 / 60 } as const;

/** Its own `pos`, `look` and `fov` are the smoothed pose, before any shake. */
export class CameraRig extends CameraPose {
  readonly camera: PerspectiveCamera;
  roll = 0;
  wide = false;
  baseFov = this.fov;
  /** Stands still while paused. */
  time = 0;
  shake = 0;
  /** Degrees. */
  kick = 0;

  view: CamView = 'far';
  style: CamStyle = 'normal';
  /** Null while the player's offsets are the defaults. */
  custom: CustomCam | null = null;
  profile = camStyleProfile(this.style, null, false);

  /** Written by the game before each update. */
  menu = false;
  /** How far the car is inside a tunnel, 0 to 1. */
  tunnel = 0;
  lookBack = false;
  /** The chaser to show when looking back, and how much it matters, 0 to 1. */
  backTarget: Readonly<{ x: number; z: number }> | null = null;
  backWeight = 1;
  /** A car ahead to keep in the picture. */
  leader: Vector3Like | null = null;
  /** Swing (radians), extra field of view (degrees) and pull-back (metres) of a drift. */
  readonly drift = { yaw: 0, fov: 0, back: 0 };
  override: CameraOverride | null = null;

  /** The cameras on the car, set by their owners: the driver's eye, and the pole's, ahead and behind. */
  cockpit: PoseProvider | null = null;
  gap: PoseProvider | null = null;
  gapBack: PoseProvider | null = null;
  /** Which of them has the view in this step. */
  inCockpit = false;
  inGap = false;
  readonly mounted = new MountedCameras();

  /** The side of the obstacle while the crash camera runs. */
  crashSide: number | null = null;
  /** How long a car stands between the crash camera and the wreck; 0 for none. Set by the game. */
  blockerLength: (camera: Vector3, wreck: Vector3) => number = () => 0;
  crashK = 0;
  leadK = 0;
  wasLookingBack = false;

  readonly showroom = new ShowroomOrbit();
  readonly viewShift = new ViewShift();
  /** This step's view of the car, and the pose that it asks for. */
  readonly chase: ChaseView = {
    x: 0,
    speedK: 0,
    boost: 0,
    tunnel: 0,
    view: this.view,
    wide: false,
    profile: this.profile,
    baseFov: this.baseFov,
    kick: 0,
    custom: null,
  };
  readonly target = new CameraPose();

  constructor(aspect: number) {
    super();
    this.camera = new PerspectiveCamera(this.fov, aspect, NEAR_M.race, FOG_TUNING.far);
    const start = chasePose(this.chase, this.target);
    this.pos.copy(start.pos);
    this.look.copy(start.look);
    setAspect(this, aspect);
  }

  /** The profile in force. */
  get active(): CamProfile {
    return a11yState.reduceMotion ? CAM_STYLE_CALM : this.profile;
  }
}

export function setAspect(rig: CameraRig, aspect: number): void {
  rig.wide = aspect > WIDE_FROM_ASPECT;
  rig.baseFov = baseFovForAspect(aspect);
  rig.camera.aspect = aspect;
  rig.camera.updateProjectionMatrix();
}

export function setStyle(rig: CameraRig, style: CamStyle): void {
  rig.style = style;
  rig.profile = camStyleProfile(style, rig.custom, false);
}

export function setCustom(rig: CameraRig, custom: CustomCam | null): void {
  rig.custom = custom && !isDefaultCamCustom(custom) ? custom : null;
  setStyle(rig, rig.style);
}

/** Starts the crash camera for an obstacle on that side, or ends it with null. */
export function setCrash(rig: CameraRig, side: number | null): void {
  rig.crashSide = side;
}

/** A cut: the camera is where it wants to be at once. */
export function snapRig(rig: CameraRig, car: FollowedCar): void {
  updateRig(rig, 1, car, 0, true);
}

/** `boost` is the smoothed nitro level, 0 to 1. With a `dt` of 0 the camera stands still. */
export function updateRig(rig: CameraRig, dt: number, car: FollowedCar, boost: number, snap = false): void {
  noteLookBack(rig);
  if (rig.override) {
    followOverride(rig, rig.override, dt);
    return;
  }
  rig.time += dt;
  readChase(rig, car, boost);
  if (showMounted(rig, dt)) return;

  const inShowroom = rig.showroom.on;
  const lookingBack = rig.lookBack && !inShowroom;
  const cut = snap || lookingBack !== rig.wasLookingBack || rig.mounted.on !== null;
  rig.wasLookingBack = lookingBack;
  rig.mounted.on = null;
  aim(rig, dt, lookingBack);
  const roll = lookingBack ? 0 : -car.steer * rig.active.roll * clamp(car.speed / SPEED_EFFECTS.fullRollAt, 0, 1);
  if (cut) jump(rig, roll);
  else glide(rig, dt, roll, lookingBack);
  if (lookingBack) keepLookBackInView(rig);

  standOnRoad(rig);
  shakeCamera(rig, dt);
  setNear(rig, inShowroom ? Math.max(NEAR_M.showroom, roadsideDepth(rig)) : NEAR_M.race);
  setViewShift(
    rig,
    inShowroom && rig.wide ? SHOWROOM_SHIFT.wideX : 0,
    inShowroom && !rig.wide ? SHOWROOM_SHIFT.narrowY : 0,
  );
  applyFov(rig);
}

/** For a preview: the camera where it wants to be on a straight and level road, without glide or shake. */
export function aimAtOpenRoad(rig: CameraRig, car: FollowedCar, boost: number): void {
  readChase(rig, car, boost);
  aim(rig, 0, false);
  jump(rig, 0);
  rig.camera.position.copy(rig.pos);
  rig.camera.lookAt(rig.look);
  rig.camera.updateMatrixWorld();
  applyFov(rig);
}

function isOnRoad(rig: CameraRig): boolean {
  return !rig.menu && !rig.showroom.on;
}

/** The player's view and offsets hold only on the road: the menu is laid out for the plain far view. */
function readChase(rig: CameraRig, car: FollowedCar, boost: number): void {
  const { chase } = rig;
  chase.x = car.x;
  chase.speedK = smoothstep(SPEED_EFFECTS.from, SPEED_EFFECTS.full, car.speed);
  chase.boost = boost;
  chase.tunnel = rig.tunnel;
  chase.view = isOnRoad(rig) ? rig.view : 'far';
  chase.wide = rig.wide || chase.view === 'pc';
  chase.profile = rig.active;
  chase.baseFov = chase.view === 'pc' ? PC_BASE_FOV : rig.baseFov;
  chase.kick = rig.kick;
  chase.custom = isOnRoad(rig) ? rig.custom : null;
}

function aim(rig: CameraRig, dt: number, lookingBack: boolean): void {
  const { chase, target } = rig;
  chasePose(chase, target);
  if (rig.showroom.on) {
    aimShowroom(rig, dt, chase.x);
  } else {
    if (rig.menu && !rig.wide) {
      target.pos.set(chase.x, MENU_POSE.y, MENU_POSE.z);
      target.look.set(chase.x, MENU_POSE.lookY, MENU_POSE.lookZ);
    }
    frameLeader(rig, dt);
    if (lookingBack) aimLookBack(rig);
    else if (!rig.menu) swingWithDrift(rig);
  }
  swingToCrash(rig, dt);
  if (chase.view === 'pc') target.fov = fovForAspect(target.fov, rig.camera.aspect);
}

function jump(rig: CameraRig, roll: number): void {
  rig.pos.copy(rig.target.pos);
  rig.look.copy(rig.target.look);
  rig.fov = rig.target.fov;
  rig.roll = roll;
}

function glide(rig: CameraRig, dt: number, roll: number, lookingBack: boolean): void {
  const { target } = rig;
  const pacedDt = dt * (rig.showroom.on ? FOLLOW.showroomFactor : rig.active.follow);
  rig.roll = damp(rig.roll, roll, FOLLOW.roll, pacedDt);
  if (lookingBack) {
    // The camera is bolted to the car here, or the car would slide about in the middle of the picture.
    rig.pos.copy(target.pos);
    rig.look.copy(target.look);
    rig.fov = damp(rig.fov, target.fov, FOLLOW.lookBackFov, dt);
    return;
  }
  dampEachAxis(rig.pos, target.pos, FOLLOW.pos, pacedDt);
  dampEachAxis(rig.look, target.look, FOLLOW.look, pacedDt);
  rig.fov = damp(rig.fov, target.fov, FOLLOW.fov, pacedDt);
  if (rig.crashK > CRASH_LOOK.from) {
    rig.look.lerp(target.look, 1 - (1 - CRASH_LOOK.share * rig.crashK) ** (dt / CRASH_LOOK.perSeconds));
  }
}

function dampEachAxis(point: Vector3, target: Vector3, rates: Vector3Like, dt: number): void {
  point.x = damp(point.x, target.x, rates.x, dt);
  point.y = damp(point.y, target.y, rates.y, dt);
  point.z = damp(point.z, target.z, rates.z, dt);
}

/** The world is drawn sheared by the road's grade; the camera goes with it, or it would dip into a rising road. */
function standOnRoad({ camera, look, pos, roll }: CameraRig): void {
  const grade = BEND_UNIFORMS.uGrade.value;
  camera.position.set(pos.x, pos.y - grade * pos.z, pos.z);
  camera.lookAt(look.x, look.y - grade * look.z, look.z);
  camera.rotateZ(roll);
}

function followOverride(rig: CameraRig, shot: CameraOverride, dt: number): void {
  const jumps = shot.hard || rig.pos.distanceTo(shot.pos) > OVERRIDE.jumpFromM;
  rig.pos.lerp(shot.pos, jumps ? 1 : 1 - Math.exp(-OVERRIDE.posRate * dt));
  rig.look.lerp(shot.look, jumps ? 1 : 1 - Math.exp(-OVERRIDE.lookRate * dt));
  rig.fov = shot.fov;
  rig.camera.position.copy(rig.pos);
  rig.camera.lookAt(rig.look);

  const shiftY = shot.shiftY ?? 0;
  setViewShift(rig, shiftY === 0 || shot.both ? (shot.shiftX ?? 0) : 0, shiftY);
  setNear(rig, shot.near ?? NEAR_M.override);
  applyFov(rig);
}
