/** Where the rock stands: far ahead and a little to the right, wherever the camera turns. */
import { MathUtils, type PerspectiveCamera, Vector3 } from 'three';
import type { Evento500Scene } from './Evento500Scene';
import { E5_SCENE } from './goldShapes';
import { topOf } from './rockLook';

const VIEW = { followsPerS: 0.8, lagsAtMost: 0.45 } as const;
/** Without a ground to stand on, this far below the camera. */
const BELOW = { ground: 2, camera: 6 } as const;
/** A tall rock is made smaller, so that its top stays within this share of the upper half of the view. */
const FIT = { viewShare: 0.6, above: 80, perS: 3 } as const;

const forward = new Vector3();

/** Reads the camera once for all that stands around it. */
export function lookThrough(scene: Evento500Scene, camera: PerspectiveCamera): void {
  // This also brings the camera's matrices up to date.
  camera.getWorldDirection(forward);
  scene.eye.setFromMatrixPosition(camera.matrixWorld);
  scene.heading = Math.atan2(forward.x, -forward.z);
}

/** The rock follows a turn slowly, but never leaves the view. */
function followHeading(scene: Evento500Scene, dt: number): number {
  const { heading } = scene;
  if (Number.isNaN(scene.yawS)) scene.yawS = heading;
  const behind = turnBetween(scene.yawS, heading);
  const left = behind - behind * Math.min(1, VIEW.followsPerS * dt);
  scene.yawS = heading - MathUtils.clamp(left, -VIEW.lagsAtMost, VIEW.lagsAtMost);
  return scene.yawS;
}

/** The shorter way round. */
function turnBetween(from: number, to: number): number {
  return MathUtils.euclideanModulo(to - from + Math.PI, 2 * Math.PI) - Math.PI;
}

export function placeScene(scene: Evento500Scene, dt: number, camera: PerspectiveCamera, groundY?: number): void {
  const { eye, pose } = scene;
  const { root } = scene.rock;
  const bearing = followHeading(scene, dt) + E5_SCENE.bearing;
  const base = groundY === undefined ? eye.y - BELOW.camera : groundY - BELOW.ground;
  const over = (topOf(scene) + FIT.above) * E5_SCENE.scale - (eye.y - base);
  const limit = Math.tan(MathUtils.degToRad((FIT.viewShare * camera.fov) / 2)) * E5_SCENE.distanceM;
  const target = over > 0 ? Math.min(1, limit / over) : 1;
  scene.fit += (target - scene.fit) * Math.min(1, FIT.perS * dt);
  root.scale.setScalar(E5_SCENE.scale * scene.fit);
  root.position.set(
    eye.x + E5_SCENE.distanceM * Math.sin(bearing),
    base - (1 - Math.min(1, pose.rise)) * 4 * E5_SCENE.scale,
    eye.z - E5_SCENE.distanceM * Math.cos(bearing),
  );
  root.rotation.y = -bearing;
}
