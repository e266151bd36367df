/** Turns a built car into its cheap form for the weakest devices: no clearcoat, few materials, fewer triangles. */
import { InstancedMesh, type Material, type Mesh, MeshPhysicalMaterial, MeshStandardMaterial } from 'three';
import type { BuiltCar } from '@/cars/build/builtCar';
import { mergeGroupByMaterial } from '@/cars/geometry/mergeGroup';
import { simplifyGeometry } from '@/cars/geometry/meshSimplifier';
import { isShared } from '@/cars/geometry/sharing/sharedGeometry';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { CAR_MATS, isRimMetal, plainPaintMat } from '@/cars/paint/carMaterials';
import { lightPaletteOf } from '@/cars/paint/paletteAtlas';
import { isAnimatedPaint } from '@/cars/paint/specialPaints';
import { discMat } from '@/cars/wheels/brakes';
import { materialMarks, objectMarks } from '@/render/marks';

const METAL_FROM = 0.85;
const SIMPLIFY = { maxErr: 0.003, normalW: 0.2, free: true } as const;
// biome-ignore format: one list
const DARK: ReadonlySet<Material> = new Set(
  (['trimMatte', 'trimGloss', 'grille', 'lensHousing', 'rubber', 'sidewall', 'disc', 'carbon', 'badge', 'darkChrome'] as const)
    .map((name) => CAR_MATS[name]),
);

export function liteMat(material: Material): Material {
  if (materialMarks(material).palette) return lightPaletteOf(material);
  // An opaque stand-in for a lamp's clear cover would hide the lamp.
  if (isAnimatedPaint(material) || material.transparent) return material;
  if (material === CAR_MATS.glass) return CAR_MATS.glassLite;
  if (DARK.has(material) || material === discMat()) return CAR_MATS.darkLite;
  if (material instanceof MeshStandardMaterial && material.metalness >= METAL_FROM) {
    // A painted rim keeps its colour. On the low tier, the batches draw it with all other metal.
    return isRimMetal(material) ? material : CAR_MATS.metalLite;
  }
  return material instanceof MeshPhysicalMaterial && !material.map ? plainPaintMat(material.color.getHex()) : material;
}

/** The lights, which keep their materials and their shape. */
export function liteKeepSet(car: BuiltCar, extra: readonly Mesh[] = []): Set<Mesh> {
  const laser = car.laser ? [car.laser] : [];
  return new Set([...car.tailLights, ...car.headLights, car.glow, car.reflection, ...laser, ...extra]);
}

type SingleMaterialMesh = Mesh<Mesh['geometry'], Material>;

/** The meshes that change in the cheap form. */
export function liteMeshes(car: BuiltCar, extra?: readonly Mesh[]): SingleMaterialMesh[] {
  const kept = liteKeepSet(car, extra);
  return meshesUnder(car.group).filter(
    (mesh): mesh is SingleMaterialMesh => !kept.has(mesh) && !Array.isArray(mesh.material),
  );
}

/** For good: meshes that now share a material become one. */
export function* liteSwapMerge(car: BuiltCar, extra?: readonly Mesh[]): Generator<void, void> {
  const kept = liteKeepSet(car, extra);
  for (const mesh of liteMeshes(car, extra)) mesh.material = liteMat(mesh.material);
  const paint = car.paintMeshes.at(0)?.material;
  for (const child of [...car.group.children]) {
    yield* mergeGroupByMaterial(child, (mesh) => kept.has(mesh) || objectMarks(mesh).noMerge === true);
  }
  car.paintMeshes = meshesUnder(car.group).filter(
    (mesh) => mesh.material === paint && !(mesh instanceof InstancedMesh),
  );
}

export function* liteSimplify(car: BuiltCar, extra?: readonly Mesh[]): Generator<void, void> {
  for (const mesh of liteMeshes(car, extra)) {
    const { geometry } = mesh;
    if (mesh instanceof InstancedMesh || isShared(geometry) || objectMarks(mesh).sharedGeo) continue;
    yield;
    mesh.geometry = simplifyGeometry(geometry, SIMPLIFY);
    if (mesh.geometry === geometry) continue;
    mesh.geometry.computeBoundingSphere();
    geometry.dispose();
  }
}
