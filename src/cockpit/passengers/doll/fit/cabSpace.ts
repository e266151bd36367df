/**
 * Where the joints of a doll are in its cabin. Each pass that fits a doll enters its cab first, and then refreshes just
 * the joints that it has turned: a whole doll has a hundred, and a crew is fitted in every frame.
 */
import { Matrix4, type Object3D, type Quaternion, Vector3 } from 'three';
import type { FigureArm, FigureRig } from '@/cars/figures/FigureRig';

const cabFromWorld = new Matrix4();
const place = new Vector3();
const size = new Vector3();

/** False while nobody has put the doll into a cabin. */
export function enterCab({ root }: FigureRig): boolean {
  if (!root.parent) return false;
  cabFromWorld.copy(root.parent.matrixWorld).invert();
  return true;
}

export function refresh(joint: Object3D): void {
  joint.updateWorldMatrix(false, false);
}

/** From the doll's root up to its head and shoulders. */
export function refreshTorso({ root, body, pelvis, waist, chest, neck, head, armL, armR }: FigureRig): void {
  refresh(root);
  refresh(body);
  refresh(pelvis);
  refresh(waist);
  refresh(chest);
  refresh(neck);
  refresh(head);
  refresh(armL.shoulder);
  refresh(armR.shoulder);
}

/** From the shoulder to the finger tips. */
export function refreshArm({ shoulder, elbow, hand, thumb }: FigureArm): void {
  refresh(shoulder);
  refresh(elbow);
  refresh(hand);
  refresh(thumb);
}

/** Takes a point of the world into the cab, in place. */
export function toCab(point: Vector3): Vector3 {
  return point.applyMatrix4(cabFromWorld);
}

export function jointInCab(joint: Object3D, out: Vector3): Vector3 {
  return toCab(out.setFromMatrixPosition(joint.matrixWorld));
}

/** What takes points of a joint's own frame into the cab. */
export function cabFromJoint(joint: Object3D, out: Matrix4): Matrix4 {
  return out.multiplyMatrices(cabFromWorld, joint.matrixWorld);
}

/** How a joint is turned in the world, as it was last refreshed. */
export function worldTurn(joint: Object3D, out: Quaternion): Quaternion {
  joint.matrixWorld.decompose(place, out, size);
  return out;
}
