/**
 * Makes a finished cabin cheap enough for the weakest devices: the colours move into the vertices, so that nearly all
 * of it becomes a handful of draws. What lives (the steering wheel, screens, mirror and light strips) stays as it is.
 */
import { type Material, type Mesh, MeshStandardMaterial, type Object3D } from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import { mergeGroupByMaterialNow } from '@/cars/geometry/mergeGroup';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { objectMarks } from '@/render/marks';
import { paintVertices } from './finish/finishCabin';
import type { InteriorParts } from './interiorRecords';

const QUARTERS = 4;
const toQuarter = (value: number) => Math.round(value * QUARTERS) / QUARTERS;

/** Kept, since all cabins share them. */
const liteMaterials = new Map<string, MeshStandardMaterial>();

function liteCabinMaterial({ side, flatShading, envMapIntensity, ...own }: MeshStandardMaterial): MeshStandardMaterial {
  const [roughness, metalness] = [toQuarter(own.roughness), toQuarter(own.metalness)];
  const surface = { roughness, metalness, side, flatShading, envMapIntensity };
  return getOrMake(
    liteMaterials,
    Object.values(surface).join(),
    () => new MeshStandardMaterial({ name: 'cabine-leve', vertexColors: true, ...surface }),
  );
}

/** A colour is all that tells it from other surfaces. */
function isPlain(material: Material): material is MeshStandardMaterial {
  if (!(material instanceof MeshStandardMaterial)) return false;
  const { map, normalMap, roughnessMap, metalnessMap, emissiveMap, alphaMap, aoMap, emissive } = material;
  const { transparent, vertexColors, polygonOffset, alphaTest, depthWrite } = material;
  const isTextured = map || normalMap || roughnessMap || metalnessMap || emissiveMap || alphaMap || aoMap;
  const isSpecial = transparent || vertexColors || polygonOffset || alphaTest > 0 || !depthWrite;
  return !isTextured && !isSpecial && emissive.getHex() === 0;
}

/** The cabin's `dispose` then frees the new pieces too. */
export function lightenInterior(parts: InteriorParts): void {
  const { root, wheel, mirror, mirrorGlass, cluster, center, seatItem, ledMeshes } = parts;
  const alive = new Set<Object3D>();
  for (const piece of [wheel.mount, mirror, mirrorGlass, cluster, center, seatItem, ...ledMeshes]) {
    piece?.traverse((object) => alive.add(object));
  }
  const staysApart = (mesh: Mesh) => alive.has(mesh) || objectMarks(mesh).noMerge === true;
  for (const mesh of meshesUnder(root)) {
    const { material, geometry } = mesh;
    if (alive.has(mesh) || 'isInstancedMesh' in mesh || Array.isArray(material)) continue;
    if (!geometry.attributes.position || !isPlain(material)) continue;
    paintVertices(mesh, { color: material.color.toArray() });
    mesh.material = liteCabinMaterial(material);
  }
  const merged = [...mergeGroupByMaterialNow(root, staysApart).values()];
  for (const mesh of merged) mesh.matrixAutoUpdate = false;
  const { dispose } = parts;
  parts.dispose = () => {
    for (const { geometry } of merged) geometry.dispose();
    dispose();
  };
}
