/** Bends a limb of two bones so that its end reaches a point. Both bones point down their own −y. */
import { type Object3D, Quaternion, Vector3 } from 'three';
import { clamp } from '@/base/maths';

const DOWN = new Vector3(0, -1, 0);
/** Never folded flat, and never quite straight. */
const SLACK = { folded: 0.01, straight: 0.002 } as const;
const NO_BEND = 1e-6;

const along = new Vector3();
const bend = new Vector3();
const upperDir = new Vector3();
const lowerDir = new Vector3();
const lowerTurn = new Quaternion();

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
  const shortest = Math.abs(upperLen - lowerLen) + SLACK.folded;
  const reach = clamp(along.length(), shortest, upperLen + lowerLen - SLACK.straight);
  along.normalize();
  const cos = clamp((upperLen ** 2 + reach ** 2 - lowerLen ** 2) / (2 * upperLen * reach), -1, 1);
  bend.copy(pole).addScaledVector(along, -pole.dot(along));
  if (bend.lengthSq() < NO_BEND) bend.set(0, 1, 0).addScaledVector(along, -along.y);
  bend.normalize();
  upperDir
    .copy(along)
    .multiplyScalar(cos)
    .addScaledVector(bend, Math.sqrt(1 - cos ** 2));
  upper.quaternion.setFromUnitVectors(DOWN, upperDir);
  lowerDir.copy(along).multiplyScalar(reach).addScaledVector(upperDir, -upperLen).normalize();
  lowerTurn.setFromUnitVectors(DOWN, lowerDir);
  lower.quaternion.copy(upper.quaternion).invert().multiply(lowerTurn);
  out?.copy(upper.quaternion).multiply(lower.quaternion);
}
