/**
 * Bends a limb of two bones so that its end reaches a point. Both bones point down their own −y. A crew asks for dozens
 * of limbs a frame, so the sums are written out: a number that is handed to a function may become an object.
 */
import { type Object3D, Quaternion, Vector3 } from 'three';
import { clamp } from '@/base/maths';

const DOWN = new Vector3(0, -1, 0);
const UP = new Vector3(0, 1, 0);
/** Never folded flat, and never quite straight. */
const SLACK = { folded: 0.01, straight: 0.002 } as const;
const NO_BEND = 1e-6;

const along = new Vector3();
const bend = new Vector3();
const upperDir = new Vector3();
const lowerDir = new Vector3();
const lowerTurn = new Quaternion();

/** What of a direction is square to the limb. False when nothing is left of it. */
function bendAcross({ x, y, z }: Vector3): boolean {
  const lengthwise = x * along.x + y * along.y + z * along.z;
  bend.x = x - lengthwise * along.x;
  bend.y = y - lengthwise * along.y;
  bend.z = z - lengthwise * along.z;
  if (bend.x * bend.x + bend.y * bend.y + bend.z * bend.z < NO_BEND) return false;
  bend.normalize();
  return true;
}

/**
 * `target` and `pole`, toward which the joint points, are in the space of the upper bone's parent.
 * @param out receives the turn of both bones together
 */
export function solveTwoBoneIk(
  upper: Object3D,
  lower: Object3D,
  upperLen: number,
  lowerLen: number,
  target: Vector3,
  pole: Vector3,
  out?: Quaternion,
): void {
  along.subVectors(target, upper.position);
  const { x, y, z } = along;
  const shortest = Math.abs(upperLen - lowerLen) + SLACK.folded;
  const reach = clamp(Math.sqrt(x * x + y * y + z * z), shortest, upperLen + lowerLen - SLACK.straight);
  along.normalize();
  const cos = clamp((upperLen * upperLen + reach * reach - lowerLen * lowerLen) / (2 * upperLen * reach), -1, 1);
  if (!bendAcross(pole)) bendAcross(UP);
  const sin = Math.sqrt(1 - cos * cos);
  upperDir.x = cos * along.x + sin * bend.x;
  upperDir.y = cos * along.y + sin * bend.y;
  upperDir.z = cos * along.z + sin * bend.z;
  upper.quaternion.setFromUnitVectors(DOWN, upperDir);
  lowerDir.x = reach * along.x - upperLen * upperDir.x;
  lowerDir.y = reach * along.y - upperLen * upperDir.y;
  lowerDir.z = reach * along.z - upperLen * upperDir.z;
  lowerDir.normalize();
  lowerTurn.setFromUnitVectors(DOWN, lowerDir);
  lower.quaternion.copy(upper.quaternion).invert().multiply(lowerTurn);
  out?.copy(upper.quaternion).multiply(lower.quaternion);
}
