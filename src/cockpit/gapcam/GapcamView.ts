/**
 * The race as the camera on the pole films it. Left alone it looks over the car's roof; with a rival or the police
 * around it slowly turns to them, and keeps the own car in the picture. The camera rig asks it for its pose.
 */
import { MathUtils, Matrix4, type Object3D, Quaternion, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { CareerRun } from '@/career/race/CareerRun';
import type { RemoteCars } from '@/online/cars/RemoteCars';
import type { PoseProvider } from '@/player/camera/mountedCamera';
import { type BendOffset, bendOffset } from '@/render/bend/worldBend';
import { a11yState } from '@/shell/a11y/a11yState';
import type { StreetRivals } from '@/traffic/rivals/StreetRivals';
import type { TrafficManager } from '@/traffic/TrafficManager';
import { AimCandidate, AimTracker } from './AimTracker';
import { type AimLimits, wrapAngle } from './gapcamAim';
import type { GapcamInst } from './gapcamModel';
import { GAPCAM_LENS, GapPose, gapcamEyeBack, gapcamPose, NARROWEST_ASPECT } from './gapcamPose';

const { degToRad } = MathUtils;

const FOV_WITHOUT_POLE = 70;
const TARGET_Y = 0.7;
const BACK = { fisheyeYaw: degToRad(60), plainYaw: degToRad(42), reachOfHalf: 0.8 } as const;
/** How far from the picture's edge the own car and the target stay, and the ease as a share of half the picture. */
const AROUND = { least: degToRad(10), car: degToRad(15), target: degToRad(12), ease: 0.5 } as const;
/**
 * In radians, about 80 degrees. It stops short of straight up or down, where a yaw no longer gives
 * a direction.
 */
const STEEPEST = 1.4;
const NEGLIGIBLE = { turn: 1e-5, length: 1e-4 } as const;

/** Where a car is on the straightened road: metres across it, and behind the player. */
export type AddTarget = (key: object, x: number, z: number, cls?: AimCandidate['cls']) => void;

export interface GapcamViewHost {
  /** The pole on the player's car. */
  instance(): GapcamInst | null;
  /** The picture is drawn through the bent lens. */
  fisheye(): boolean;
  /** Tells of every car that may be worth a look. */
  targets(add: AddTarget): void;
  /** The one that the player looks back at. */
  chaser(): Readonly<{ key: object | null; x: number; z: number }> | null;
}

export class GapcamView implements PoseProvider {
  readonly near = 0.06;
  private readonly view = new GapPose();
  private readonly tracker = new AimTracker();
  private wasBack = false;

  /**
   * A pool that grows to the largest number of cars seen in a step and is reused after that. Only
   * the first `count` entries belong to the current step; those behind them are left over from
   * earlier ones.
   */
  private readonly candidates: AimCandidate[] = [];
  private count = 0;
  /** The car's frame in this step, and where the camera looks in it by itself. */
  private readonly carTurn = new Quaternion();
  private readonly toCar = new Quaternion();
  private readonly carAt = new Vector3();
  private baseYaw = 0;
  private basePitch = 0;

  private readonly backLimits: AimLimits = { maxYaw: 0, reach: 0, around: null };
  private readonly around = { car: 0, tgt: 0, ease: 0 };
  private readonly frontLimits: AimLimits = { maxYaw: 0, reach: 0, around: this.around };

  private readonly ray = new Vector3();
  private readonly bend: BendOffset = { x: 0, y: 0 };
  private readonly turn = new Matrix4();

  constructor(private readonly host: GapcamViewHost) {}

  /**
   * Writes the camera's place and turn into `pos` and `rotation` and returns the field of view in
   * degrees. Without a pole it leaves both as they are. The pose is built anew from the pole in
   * each call, and the tracker's turn is put on top, so only the tracker carries the aim from step
   * to step.
   */
  pose(pos: Vector3, rotation: Quaternion, aspect: number, back: boolean, dt: number, fresh: boolean): number {
    const inst = this.host.instance();
    if (!inst) return FOV_WITHOUT_POLE;
    const { view } = this;
    const fisheye = this.host.fisheye();
    gapcamPose(inst, aspect, fisheye, view);
    if (back) gapcamEyeBack(inst, view);
    // A new shot, or a change between ahead and back, is a cut: the turn of the previous shot must
    // not carry over into this one.
    const cuts = fresh || back !== this.wasBack;
    if (cuts) this.tracker.reset();
    // Set before `follow`, because `track` reads it to choose between looking back and looking
    // ahead.
    this.wasBack = back;
    this.follow(inst, aspect, fisheye, dt, cuts);

    pos.copy(view.pos);
    rotation.setFromRotationMatrix(this.turn.lookAt(view.pos, view.look, view.up));
    return view.fov;
  }

  private follow({ root }: GapcamInst, aspect: number, fisheye: boolean, dt: number, cuts: boolean): void {
    const { view, ray, tracker } = this;
    this.enterCar(root.parent ?? root);
    // The length is kept so that the turned look point ends up as far from the eye as before. It
    // has to be taken now, as `add` overwrites `ray` during `track`.
    const length = ray.subVectors(view.look, view.pos).applyQuaternion(this.toCar).length();
    if (length <= NEGLIGIBLE.length) return;
    // Yaw is 0 along -z and grows to the right: a ray of (1, 0, -1) gives 45 degrees.
    this.baseYaw = Math.atan2(ray.x, -ray.z);
    this.basePitch = Math.atan2(ray.y, Math.hypot(ray.x, ray.z));
    this.track(aspect, fisheye, dt, cuts);
    if (Math.abs(tracker.yaw) < NEGLIGIBLE.turn && Math.abs(tracker.pitch) < NEGLIGIBLE.turn) return;

    const yaw = this.baseYaw + tracker.yaw;
    const pitch = clamp(this.basePitch + tracker.pitch, -STEEPEST, STEEPEST);
    ray.set(Math.sin(yaw) * Math.cos(pitch), Math.sin(pitch), -Math.cos(yaw) * Math.cos(pitch));
    // From the car's frame back to the world, then out from the eye.
    view.look.copy(ray.multiplyScalar(length).applyQuaternion(this.carTurn)).add(view.pos);
  }

  private enterCar(car: Object3D): void {
    car.getWorldQuaternion(this.carTurn);
    this.toCar.copy(this.carTurn).invert();
    car.getWorldPosition(this.carAt);
  }

  private track(aspect: number, fisheye: boolean, dt: number, cuts: boolean): void {
    const enabled = !a11yState.reduceMotion;
    this.count = 0;
    if (this.wasBack) {
      // With time standing still the aim is left alone, but a cut still has to find the chaser, or
      // the first picture would miss it.
      if (dt <= 0 && !cuts) return;
      const chaser = this.host.chaser();
      if (chaser?.key) this.add(chaser.key, chaser.x, chaser.z);
      // The count decides, since the first entry of the pool may be left over from an earlier
      // step.
      const target = this.count > 0 ? this.candidates[0] : null;
      this.tracker.stepGiven(dt, target, this.limitsBack(fisheye), enabled, cuts);
    } else if (dt > 0) {
      this.host.targets(this.add);
      this.tracker.step(dt, this.candidates, this.count, this.limitsAhead(aspect, fisheye), enabled);
    }
  }

  private limitsBack(fisheye: boolean): AimLimits {
    const { across } = fisheye ? GAPCAM_LENS.fisheye : GAPCAM_LENS.plain;
    const { backLimits } = this;
    backLimits.maxYaw = fisheye ? BACK.fisheyeYaw : BACK.plainYaw;
    // The reach goes beyond the largest turn, because a target need not be in the middle to be
    // seen. With a lens 100 degrees across, the bent one would reach 60 + 0.8 * 50 = 100 degrees.
    backLimits.reach = backLimits.maxYaw + BACK.reachOfHalf * degToRad(across / 2);
    return backLimits;
  }

  private limitsAhead(aspect: number, fisheye: boolean): AimLimits {
    const { across } = fisheye ? GAPCAM_LENS.fisheye : GAPCAM_LENS.plain;
    const { around, frontLimits, view } = this;
    // Half the picture's width as an angle, from its height and aspect: 90 degrees high at aspect
    // 1 gives 45. The narrower of this and the lens counts below.
    const seen = Math.atan(Math.tan(degToRad(view.fov / 2)) * Math.max(NARROWEST_ASPECT, aspect));
    const half = Math.min(degToRad(across / 2), seen);
    // With half a picture of 50 degrees the camera turns by 35 for the car's sake, the target may
    // be 38 off the middle, and the reach is 73. `frontLimits` holds this same `around` object, so
    // it sees the new values.
    around.car = Math.max(AROUND.least, half - AROUND.car);
    around.tgt = Math.max(AROUND.least, half - AROUND.target);
    around.ease = AROUND.ease * half;
    frontLimits.maxYaw = frontLimits.reach = around.car + around.tgt;
    return frontLimits;
  }

  /**
   * An arrow function in a field, so that the host can call it bare and `this` still holds. It
   * relies on `enterCar` and the base angles of this step, and turns a place on the straight road
   * into angles relative to the camera's own view.
   */
  private readonly add: AddTarget = (key, x, z, cls = 0) => {
    const { bend, candidates, carAt, ray, view } = this;
    if (this.count === candidates.length) candidates.push(new AimCandidate());
    const candidate = candidates[this.count++];
    // The road is drawn bent, so the camera must aim at where the car appears and not at its place
    // on the straight road.
    bendOffset(x, z, bend);
    candidate.key = key;
    candidate.cls = cls;
    candidate.dist = Math.hypot(x + bend.x - carAt.x, z - carAt.z);
    ray
      .set(x + bend.x, bend.y + TARGET_Y, z)
      .sub(view.pos)
      .applyQuaternion(this.toCar);
    // Wrapped, since the difference can pass half a turn: looking back at 180 degrees, a car at
    // -170 gives -350, which becomes 10.
    candidate.bearing = wrapAngle(Math.atan2(ray.x, -ray.z) - this.baseYaw);
    candidate.pitch = Math.atan2(ray.y, Math.hypot(ray.x, ray.z)) - this.basePitch;
  };
}

interface FilmedWorld {
  traffic: TrafficManager;
  rivals: StreetRivals;
  remotes: RemoteCars;
  careerRun: CareerRun;
}

/** The police who chase the player, and everybody who races. */
export function collectGapTargets(add: AddTarget, { traffic, rivals, remotes, careerRun }: FilmedWorld): void {
  // Each car's group serves as its key, as it stays the same object while the car moves. The
  // police get class 1, which comes after the racers' default of 0 however near they are.
  for (let i = 0; i < traffic.cars.length; i++) {
    const { build, kind, controlled, x, z } = traffic.cars[i];
    const { group } = build;
    if (kind === 'police' && controlled && group.visible && group.parent) add(group, x, z, 1);
  }
  for (let i = 0; i < rivals.active.length; i++) {
    const { group, x, z } = rivals.active[i];
    if (group.visible) add(group, x, z);
  }
  for (let i = 0; i < remotes.cars.length; i++) {
    const { group } = remotes.cars[i];
    if (group.visible) add(group, group.position.x, group.position.z);
  }
  // Without a career start there are no opponents, and the loop's condition ends it at once.
  const opponents = careerRun.crStart?.run.entradaCars;
  for (let i = 0; opponents && i < opponents.length; i++) {
    const { group } = opponents[i];
    if (group.visible && group.parent) add(group, group.position.x, group.position.z);
  }
}
