/** The last steps of every cabin: it is frozen, merged to one mesh for each material, thinned out and counted. */
import { BufferAttribute, type BufferGeometry, type InstancedMesh, type Mesh, type Object3D } from 'three';
import { simplifyGeometry } from '@/cars/geometry/meshSimplifier';
import { elementCount, meshesUnder } from '@/cars/geometry/vertexBuffers';

/** By so much a surface may move. */
const THINNING = { maxErr: 0.001, normalW: 0.5 } as const;

export const isInstanced = (mesh: Mesh): mesh is InstancedMesh => (mesh as InstancedMesh).isInstancedMesh === true;

/** Nothing in a cabin moves by itself but the steering wheel. */
export function freezeMatrices(cabin: Object3D, steering: Object3D): void {
  cabin.traverse((object) => {
    object.updateMatrix();
    object.matrixAutoUpdate = object === steering;
  });
}

/** Gives all vertices of a mesh the same values. Its geometry may be another's too, so it gets its own. */
export function paintVertices(mesh: Mesh, values: Readonly<Record<string, readonly number[]>>): void {
  const painted = mesh.geometry.clone();
  const { count } = painted.attributes.position;
  for (const [name, value] of Object.entries(values)) {
    const array = Float32Array.from({ length: count * value.length }, (_, at) => value[at % value.length]);
    painted.setAttribute(name, new BufferAttribute(array, value.length));
  }
  mesh.geometry.dispose();
  mesh.geometry = painted;
}

/** Pauses after each mesh. */
export function* thinOut(root: Object3D): Generator<void, void> {
  for (const mesh of meshesUnder(root)) {
    if (isInstanced(mesh)) continue;
    const full: BufferGeometry = mesh.geometry;
    mesh.geometry = simplifyGeometry(full, THINNING);
    if (mesh.geometry !== full) full.dispose();
    yield;
  }
}

export function trianglesUnder(root: Object3D): number {
  return meshesUnder(root).reduce((sum, mesh) => {
    return sum + (elementCount(mesh.geometry) / 3) * (isInstanced(mesh) ? mesh.count : 1);
  }, 0);
}

/** Frees what hangs below `root` now, and nothing that is hung there later. */
export function disposerOf(root: Object3D, belongings: readonly { dispose(): void }[]): () => void {
  const meshes = meshesUnder(root);
  return () => {
    for (const mesh of meshes) {
      mesh.geometry.dispose();
      if (isInstanced(mesh)) mesh.dispose();
    }
    for (const belonging of belongings) belonging.dispose();
  };
}
