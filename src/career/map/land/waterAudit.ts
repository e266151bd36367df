/** Finds what stands in the sea. Nothing in the game asks for it; tests and the workbench do. */
import { Box3, InstancedMesh, Matrix4, Mesh, Points, Vector3 } from 'three';
import { auditLabel } from '@/career/map/meshes/mapObjects';
import type { CarreiraMap3d } from '../CarreiraMap3d';
import { ROAD, roadX } from '../roadCurve';
import { noMar, praiaList } from './beaches';

export interface WetPoint {
  /** What kind of thing it belongs to. */
  readonly tipo: string;
  readonly x: number;
  readonly z: number;
  /** How far inside the sea, in metres. */
  readonly fundo: number;
}

export interface WaterReport {
  /** Stretches of sea. */
  readonly trechos: number;
  /** Objects and instances that were looked at, and their points. */
  readonly pecas: number;
  readonly pontos: number;
  /** Corners of the sea itself that lie on the road or right of it. */
  readonly ladoErrado: number;
  /** The deepest first. */
  readonly dentro: readonly WetPoint[];
}

const SHALLOW_M = 0.05;
/** Of one kind, only one point is told in each square of this size. */
const CELL_M = 3;

const point = new Vector3();
const matrix = new Matrix4();

export function auditarAgua(map: CarreiraMap3d): WaterReport {
  map.window.open();
  map.scene.updateMatrixWorld();
  const found = new Map<string, WetPoint>();
  let pecas = 0;
  let pontos = 0;
  const test = (tipo: string, x: number, z: number) => {
    pontos++;
    const fundo = noMar(map, x, z);
    const key = `${tipo}:${Math.round(x / CELL_M)}:${Math.round(z / CELL_M)}`;
    if (fundo > SHALLOW_M && !found.has(key)) found.set(key, { tipo, x, z, fundo });
  };
  map.scene.traverse((object) => {
    const label = object instanceof Mesh && auditLabel(object);
    if (!label) return;
    pecas += object instanceof InstancedMesh ? object.count : 1;
    const points = object instanceof InstancedMesh ? instanceCorners(object) : vertices(object);
    for (const { x, z } of points) test(label, x, z);
  });
  return {
    trechos: map.seaMesh ? praiaList(map).length : 0,
    pecas,
    pontos,
    ladoErrado: wrongSide(map),
    dentro: [...found.values()].sort((a, b) => b.fundo - a.fundo),
  };
}

/** Of the box round each instance. Every point is the same object. */
function* instanceCorners(mesh: InstancedMesh): Generator<Vector3> {
  mesh.geometry.computeBoundingBox();
  const { min, max } = mesh.geometry.boundingBox ?? new Box3();
  for (let i = 0; i < mesh.count; i++) {
    mesh.getMatrixAt(i, matrix);
    for (let corner = 0; corner < 8; corner++) {
      point.set(corner & 1 ? max.x : min.x, corner & 2 ? max.y : min.y, corner & 4 ? max.z : min.z);
      yield point.applyMatrix4(matrix);
    }
  }
}

function* vertices({ geometry, matrixWorld }: Mesh): Generator<Vector3> {
  const position = geometry.getAttribute('position');
  for (let i = 0; i < position.count; i++) yield point.fromBufferAttribute(position, i).applyMatrix4(matrixWorld);
}

function wrongSide(map: CarreiraMap3d): number {
  if (!map.seaMesh) return 0;
  const position = map.seaMesh.geometry.getAttribute('position');
  let count = 0;
  for (let i = 0; i < position.count; i++) {
    point.fromBufferAttribute(position, i);
    if (point.x > roadX(map, point.z) - ROAD.half) count++;
  }
  return count;
}

/** Meshes and point clouds in the scene. */
export function stats(map: CarreiraMap3d): { objetos: number } {
  let objetos = 0;
  map.scene.traverse((object) => {
    if (object instanceof Mesh || object instanceof Points) objetos++;
  });
  return { objetos };
}
