/** The ghost for the weakest devices: all that is plain bodywork becomes one mesh, with its colours in the vertices. */
import {
  BufferGeometry,
  Float32BufferAttribute,
  type Material,
  type Matrix4,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
} from 'three';
import { once } from '@/base/loading/once';
import type { BuiltCar } from '@/cars/build/builtCar';
import { bakeMesh, emptySurfaces } from '@/cars/lite/bakedSurfaces';
import { liteMeshes } from '@/cars/lite/liteMaterials';
import { objectMarks } from '@/render/marks';

/** Every ghost of the page wears it. */
const ghostMaterial = once(
  () => new MeshStandardMaterial({ name: 'fantasmaLeve', vertexColors: true, roughness: 0.5, metalness: 0.45 }),
);

function isShown(object: Object3D | null): boolean {
  return object === null || (object.visible && isShown(object.parent));
}

function isPlain(material: Material): boolean {
  return (
    material instanceof MeshStandardMaterial &&
    !material.transparent &&
    (material.emissive.getHex() === 0 || material.emissiveIntensity === 0)
  );
}

/** Lights and whatever glows stay as they are. */
export function bakeFantasmaLite(car: BuiltCar): void {
  const sources = liteMeshes(car).filter((mesh) => isShown(mesh) && isPlain(mesh.material));
  if (sources.length < 2) return;
  car.group.updateMatrixWorld(true);
  const toCar: Matrix4 = car.group.matrixWorld.clone().invert();
  const baked = { main: emptySurfaces(), glow: emptySurfaces() };
  for (const mesh of sources) bakeMesh(baked, mesh, toCar.clone().multiply(mesh.matrixWorld));

  const { pos, nor, col, idx } = baked.main;
  const geometry = new BufferGeometry().setIndex(idx);
  geometry.setAttribute('position', new Float32BufferAttribute(pos, 3));
  geometry.setAttribute('normal', new Float32BufferAttribute(nor, 3));
  geometry.setAttribute('color', new Float32BufferAttribute(col, 3));
  for (const mesh of sources) takeOut(mesh);
  car.group.add(new Mesh(geometry, ghostMaterial()));
}

/** What hangs under it keeps its place. */
function takeOut(mesh: Mesh): void {
  if (!objectMarks(mesh).sharedGeo) mesh.geometry.dispose();
  if (mesh.children.length > 0) mesh.geometry = new BufferGeometry();
  else mesh.removeFromParent();
}
