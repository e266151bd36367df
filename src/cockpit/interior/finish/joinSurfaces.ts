/**
 * Draws all surfaces of a finished cabin together. They share a program, so colour, kind and finish can move from their
 * materials into the vertices, and twenty draws become two for each part that moves by itself.
 */
import type { Material, Object3D } from 'three';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { joinedSurface } from '../../materials/interiorMaterials';
import type { InteriorParts } from '../interiorRecords';
import { disposerOf, isInstanced, paintVertices } from './finishCabin';
import { mergeByMaterial } from './mergeByMaterial';

/** The cabin's `dispose` then frees the new pieces too. */
export function* joinSurfaces(parts: InteriorParts): Generator<void, void> {
  const { root, wheel, mirror, cluster, center, dispose } = parts;
  for (const mesh of meshesUnder(root)) {
    const joined = isInstanced(mesh) ? null : joinedSurface(mesh.material as Material);
    if (!joined) continue;
    paintVertices(mesh, joined.attributes);
    mesh.material = joined.material;
  }
  yield;
  const apart = new Set<Object3D>([wheel.mount, mirror, cluster, center]);
  yield* mergeByMaterial(root, (object) => apart.has(object));
  for (const moving of [wheel.spin, mirror]) yield* mergeByMaterial(moving, () => false);
  const disposePieces = disposerOf(root, []);
  parts.dispose = () => {
    disposePieces();
    dispose();
  };
}
