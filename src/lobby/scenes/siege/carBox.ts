/** How much room the player's car takes, whatever has been built onto it. */
import { Box3, Matrix4, Mesh, type Object3D, Vector3 } from 'three';

/** For a car that has not been measured, or that measures like no car. */
export const USUAL_CAR: Readonly<Box3> = new Box3(new Vector3(-0.95, 0, -2.25), new Vector3(0.95, 1.3, 2.25));
const MOST = { lengthM: 9, widthM: 4 } as const;

/** The box of a car in its own frame, turned to face the camera. Halos and beams of light are no part of it. */
export function measureCercoCar(car: Object3D): Box3 {
  const whole = new Box3();
  const piece = new Box3();
  car.updateWorldMatrix(true, true);
  const toCar = new Matrix4().copy(car.matrixWorld).invert();
  car.traverseVisible((node) => {
    if (!(node instanceof Mesh) || [node.material].flat().some(({ transparent }) => transparent)) return;
    if (!node.geometry.boundingBox) node.geometry.computeBoundingBox();
    whole.union(piece.copy(node.geometry.boundingBox).applyMatrix4(node.matrixWorld).applyMatrix4(toCar));
  });
  const { min, max } = whole;
  if (whole.isEmpty() || max.z - min.z > MOST.lengthM || max.x - min.x > MOST.widthM) return USUAL_CAR.clone();
  return new Box3(new Vector3(-max.x, Math.max(0, min.y), -max.z), new Vector3(-min.x, max.y, -min.z));
}
