/** Finds what stands in the sea. Nothing in the game asks for it; tests and the workbench do. */
import { Box3, InstancedMesh, Matrix4, Mesh, Points, Vector3 } from 'three';
import type { CarreiraMap3d } from '../CarreiraMap3d';
import { auditLabel } from '../mapObjects';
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
  const test = (tipo: string) => {
    pontos++;
    const { x, z } = point;
    const fundo = noMar(map, x, z);
    const key = `${tipo}:${Math.round(x / CELL_M)}:${Math.round(z / CELL_M)}`;
    if (fundo > SHALLOW_M && !found.has(key)) found.set(key, { tipo, x, z, fundo });
  };
  map.scene.traverse((object) => {
    if (!(object instanceof Mesh)) return;
    const label = auditLabel(object);
    if (!label) return;
    const { geometry } = object;
    if (object instanceof InstancedMesh) {
      geometry.computeBoundingBox();
      const { min, max } = geometry.boundingBox ?? new Box3();
      for (let i = 0; i < object.count; i++) {
        object.getMatrixAt(i, matrix);
        pecas++;
        for (const x of [min.x, max.x]) {
          for (const y of [min.y, max.y]) {
            for (const z of [min.z, max.z]) {
              point.set(x, y, z).applyMatrix4(matrix);
              test(label);
            }
          }
        }
      }
      return;
    }
    pecas++;
    const position = geometry.getAttribute('position');
    for (let i = 0; i < position.count; i++) {
      point.fromBufferAttribute(position, i).applyMatrix4(object.matrixWorld);
      test(label);
    }
  });
  return {
    trechos: map.seaMesh ? praiaList(map).length : 0,
    pecas,
    pontos,
    ladoErrado: wrongSide(map),
    dentro: [...found.values()].sort((a, b) => b.fundo - a.fundo),
  };
}

function wrongSide(map: CarreiraMap3d): number {
  const position = map.seaMesh?.geometry.getAttribute('position');
  let count = 0;
  for (let i = 0; i < (position?.count ?? 0); i++) {
    point.fromBufferAttribute(position as NonNullable<typeof position>, i);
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
