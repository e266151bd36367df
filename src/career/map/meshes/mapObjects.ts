/** How things come into the map's scene: merged land, and one instanced mesh for each kind of thing that repeats. */
import {
  AdditiveBlending,
  type BufferGeometry,
  Color,
  InstancedMesh,
  type Material,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  type MeshBasicMaterialParameters,
  Quaternion,
  Vector3,
} from 'three';
import type { CarreiraMap3d } from '@/career/map/CarreiraMap3d';

/** One instance. Its scale is 1 and its turn 0 unless said; the colour tints the whole model. */
export interface Scatter {
  readonly x: number;
  readonly y: number;
  readonly z: number;
  readonly sx?: number;
  readonly sy?: number;
  readonly sz?: number;
  readonly ry?: number;
  readonly c?: number;
}

/** For light that lies on the road: so flat, the asphalt would cut it off. */
export const OVER_ROAD = { polygonOffset: true, polygonOffsetFactor: -4, polygonOffsetUnits: -4 } as const;

/** A random turn about the vertical is a share of this. */
export const FULL_TURN = 6.28;

const UP = new Vector3(0, 1, 0);
const position = new Vector3();
const turn = new Quaternion();
const scale = new Vector3();
const matrix = new Matrix4();
const tint = new Color();

/** What a mesh is called when the water audit finds it in the sea. */
export function auditLabel({ userData }: Mesh): string | undefined {
  return userData.audit;
}

/**
 * Shows the material's colours as they were chosen. The game's film-like tone curve is made for lit streets: it would
 * turn the map's land black, and its fog darker than the sky.
 */
export function asPainted<Paint extends Material>(material: Paint): Paint {
  material.toneMapped = false;
  return material;
}

/** For light that is added to the picture. */
export function glow(options: MeshBasicMaterialParameters): MeshBasicMaterial {
  return new MeshBasicMaterial({ transparent: true, blending: AdditiveBlending, depthWrite: false, ...options });
}

/** Adds one mesh that is as long as the career, in steps. Nothing to show adds nothing. */
export function* addMerged(
  map: CarreiraMap3d,
  geometry: BufferGeometry | null,
  material: Material,
  audit?: string,
): Generator<void, Mesh | null> {
  map.own(asPainted(material));
  if (!geometry) return null;
  const mesh = new Mesh(map.own(geometry), material);
  // Its bounds are the whole road's.
  mesh.frustumCulled = false;
  mesh.matrixAutoUpdate = false;
  if (audit) mesh.userData.audit = audit;
  yield* map.window.addMerged(mesh);
  map.scene.add(mesh);
  return mesh;
}

/** Adds all things of one kind. */
export function inst(
  map: CarreiraMap3d,
  geometry: BufferGeometry,
  material: Material,
  list: readonly Scatter[],
  audit?: string,
): InstancedMesh | null {
  if (list.length === 0) {
    geometry.dispose();
    material.dispose();
    return null;
  }
  const mesh = map.own(new InstancedMesh(map.own(geometry), map.own(asPainted(material)), list.length));
  const sorted = [...list].sort((a, b) => b.z - a.z);
  const tinted = list.some(({ c }) => c !== undefined);
  sorted.forEach(({ x, y, z, sx = 1, sy = 1, sz = 1, ry = 0, c = 0xffffff }, index) => {
    mesh.setMatrixAt(
      index,
      matrix.compose(position.set(x, y, z), turn.setFromAxisAngle(UP, ry), scale.set(sx, sy, sz)),
    );
    if (tinted) mesh.setColorAt(index, tint.setHex(c));
  });
  mesh.frustumCulled = false;
  mesh.matrixAutoUpdate = false;
  if (audit) mesh.userData.audit = audit;
  map.window.addInstanced(mesh);
  map.scene.add(mesh);
  return mesh;
}
