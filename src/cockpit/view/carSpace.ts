/** Where the car that the camera sits in stands: the player's own, or another player's that is ridden along in. */
import { Matrix4, type Object3D, Quaternion, Vector3 } from 'three';
import type { BuiltCar } from '@/cars/build/builtCar';
import type { CabinFrame } from '@/cars/cabin/cabinFrame';
import type { CarLook } from '@/cars/look/carLook';
import { BEND_UNIFORMS } from '@/render/bend/worldBend';
import type { RiderSeat } from '../crew/rideCrew';
import type { CockpitDirector } from '../director/CockpitDirector';
import type { SpectateTarget } from '../director/directorRecords';
import { UnculledCar } from './UnculledCar';

export class CarSpace {
  /** From the cabin's space to the world's, and back. */
  readonly carM = new Matrix4();
  readonly carInv = new Matrix4();
  /** The node whose rotation is the body's yaw, pitch and roll. */
  visual: Object3D | null = null;
}

/** The eye of a seat, found once for each cabin. */
export class SeatEye {
  layout: CabinFrame | null = null;
  role: RiderSeat | null = null;
  readonly at = new Vector3();
  /** The seat brings its own eye point. */
  own = false;
}

export class WatchedCar {
  spec: SpectateTarget | null = null;
  /** The player's own ghost is wanted beside the driver. */
  specGhost = false;
  /** The view from the passenger's seat can be used. */
  specOk = false;
  /** The eased yaw of the car. */
  specYaw = 0;
  /** −1 for none. */
  specId = -1;
  specDt = 0;
  /** The height of the driver doll's eye, once there is a doll. */
  specEyeY: number | null = null;
  readonly eye = new SeatEye();
  readonly whole = new UnculledCar();
}

export function lookNow({ watched, game }: CockpitDirector): CarLook {
  return watched.spec?.look ?? game.look;
}

/** The car that the camera is in, as it is worn now. */
export function carNow({ watched, game }: CockpitDirector): BuiltCar | null {
  return watched.spec?.model ?? game.player.model;
}

/**
 * Reads where the car stands. False while its nodes do not hang together, as when its model is being changed: the
 * cabin stays out of that frame.
 */
export function carMatrix({ car, watched, game }: CockpitDirector): boolean {
  const { spec } = watched;
  const root = spec?.root ?? game.player.root;
  const group = spec?.model.group ?? game.player.model?.group;
  const visual = group?.parent;
  if (!group || !visual || (spec ? visual !== root : visual.parent !== root)) return false;
  car.visual = visual;
  car.carM.copy(localOf(root));
  if (!spec) car.carM.multiply(localOf(visual));
  car.carM.multiply(localOf(group));
  car.carInv.copy(car.carM).invert();
  return true;
}

/** The cabin stands where the car does. Whoever shows it has asked `carMatrix` for that. */
export function placeCabin({ car }: CockpitDirector, root: Object3D): void {
  root.matrix.copy(car.carM);
  root.matrixWorldNeedsUpdate = true;
}

const across = new Vector3(1, 0, 0);
const tilt = new Quaternion();

/** The world is drawn sheared by the road's grade, the cabin with it. A camera that sits in there goes along. */
export function leanWithRoad(pos: Vector3, rotation: Quaternion): void {
  const grade = BEND_UNIFORMS.uGrade.value;
  if (grade === 0) return;
  pos.y -= grade * pos.z;
  rotation.premultiply(tilt.setFromAxisAngle(across, Math.atan(grade)));
}

/** The renderer brings the matrices up to date only after the camera has been placed. */
function localOf(node: Object3D): Matrix4 {
  if (node.matrixAutoUpdate) node.updateMatrix();
  return node.matrix;
}
