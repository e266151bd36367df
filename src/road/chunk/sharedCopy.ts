/** Copies of a template's meshes, made by the dozen while somebody drives. */
import { Mesh, type Object3D } from 'three';

/**
 * Shares geometry and material with the original. `clone()` does so too, but first gives each copy its own of both,
 * only to throw them away.
 */
export function sharedCopy(original: Object3D): Object3D {
  if (original.constructor !== Mesh) return original.clone();
  const { geometry, material } = original as Mesh;
  return new Mesh(geometry, material).copy(original);
}
