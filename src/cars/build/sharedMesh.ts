/** Meshes on geometry that many cars draw for good, as the kart and the stand-in are made of. */
import { BufferGeometry, type Material, Mesh, MeshBasicMaterial, type Object3D } from 'three';
import { type ObjectMarks, objectMarks } from '@/render/marks';

const NOTHING = { geometry: new BufferGeometry(), material: new MeshBasicMaterial({ visible: false }) };

/** Merging, flattening and disposal all leave it alone. */
export function sharedMesh(geometry: BufferGeometry, material: Material, name: string, parent: Object3D): Mesh {
  const mesh = Object.assign(new Mesh(geometry, material), { name });
  Object.assign(objectMarks(mesh), { sharedGeo: true, noMerge: true, noFlatten: true } satisfies ObjectMarks);
  parent.add(mesh);
  return mesh;
}

/** Stands where a full car has its glow or its reflection, so that owners can fade them without asking. */
export function absentLight(name: string, parent: Object3D): Mesh {
  return Object.assign(sharedMesh(NOTHING.geometry, NOTHING.material, name, parent), { visible: false });
}
