/** One draw for each material of a cabin, in place of hundreds. Texture coordinates stay, which the interior's patterns need. */
import {
  BufferAttribute,
  BufferGeometry,
  type InstancedMesh,
  type Material,
  type Matrix4,
  Mesh,
  type Object3D,
} from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import { joinParts } from '@/cars/geometry/mergeGroup';
import { floatAttribute, indexAttribute } from '@/cars/geometry/vertexBuffers';

/** A copy in the group's frame, with what the interior's materials read and nothing else. */
function partOf({ geometry, matrixWorld }: Mesh, toGroup: Matrix4): BufferGeometry {
  const { position, normal, uv, ckColor, ckLook } = geometry.attributes;
  const { count } = position;
  const part = new BufferGeometry()
    .setAttribute('position', floatAttribute(position))
    .setAttribute('normal', floatAttribute(normal))
    .setAttribute('uv', uv ? floatAttribute(uv) : new BufferAttribute(new Float32Array(2 * count), 2));
  if (ckLook) part.setAttribute('ckLook', ckLook).setAttribute('ckColor', ckColor);
  const corners = geometry.index?.array ?? Uint32Array.from({ length: count }, (_, vertex) => vertex);
  return part.setIndex(indexAttribute(corners, count)).applyMatrix4(toGroup.clone().multiply(matrixWorld));
}

/**
 * Turns all plain meshes of a material into one, and answers how many went. `exclude` spares an object with all that
 * hangs below it. Pauses after each material.
 */
export function* mergeByMaterial(group: Object3D, exclude: (object: Object3D) => boolean): Generator<void, number> {
  const meshes = new Map<Material, Mesh[]>();
  const collect = (object: Object3D): void => {
    if (exclude(object)) return;
    const mesh = object as Mesh;
    if (mesh.isMesh && !(object as InstancedMesh).isInstancedMesh && !Array.isArray(mesh.material)) {
      getOrMake(meshes, mesh.material, () => []).push(mesh);
    }
    object.children.forEach(collect);
  };
  // By force: what an earlier merge has made is frozen, and doesn't know yet where it stands.
  group.updateWorldMatrix(true, true, true);
  const toGroup = group.matrixWorld.clone().invert();
  group.children.forEach(collect);

  let removed = 0;
  for (const [material, sources] of meshes) {
    if (sources.length < 2) continue;
    const joined = joinParts(sources.map((mesh) => partOf(mesh, toGroup)));
    if (!joined) continue;
    const merged = new Mesh(joined, material);
    merged.renderOrder = sources[0].renderOrder;
    merged.matrixAutoUpdate = false;
    for (const { geometry } of sources) geometry.dispose();
    for (const mesh of sources) mesh.removeFromParent();
    group.add(merged);
    removed += sources.length;
    yield;
  }
  return removed;
}
