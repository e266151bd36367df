/** Finds a model's headlamps, so that its beams start where its light does. */
import { Box3, Matrix4, Vector3 } from 'three';
import type { BuiltCar } from '@/cars/build/builtCar';

/** The middle and the foremost point of the left and the right lamp, in the car's own frame. */
export type LampPlaces = Record<'l' | 'r', { x: number; z: number }>;

/** Null for a model that does not have a lamp on each side. */
export function measureLamps({ group, headLights }: BuiltCar): LampPlaces | null {
  const left = new Box3();
  const right = new Box3();
  const vertex = new Vector3();
  for (const lamp of headLights) {
    lamp.updateWorldMatrix(true, false);
    const toCar = new Matrix4().copy(group.matrixWorld).invert().premultiply(group.matrix).multiply(lamp.matrixWorld);
    const positions = lamp.geometry.getAttribute('position');
    for (let i = 0; i < positions.count; i++) {
      vertex.fromBufferAttribute(positions, i).applyMatrix4(toCar);
      (vertex.x < 0 ? left : right).expandByPoint(vertex);
    }
  }
  if (left.isEmpty() || right.isEmpty()) return null;
  const placeOf = ({ min, max }: Box3) => ({ x: (min.x + max.x) / 2, z: min.z });
  return { l: placeOf(left), r: placeOf(right) };
}
