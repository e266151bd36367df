/** How high a built car reaches over every spot of its plan, kits, wings and bodywork included. */
import type { Mesh, Object3D } from 'three';
import { clamp } from '@/base/maths';
import type { BuiltCar } from '@/cars/build/builtCar';
import { bodyMeshes } from '@/cars/geometry/bodyMeshes';
import { elementCount, floatAttribute } from '@/cars/geometry/vertexBuffers';

export const CELL_M = 0.04;
/** For a car that shows nothing: the plan of an ordinary one. */
const PLAIN_PLAN = { left: -1, right: 1, front: -2.3, rear: 2.3 } as const;
/** A corner that two triangles share must not fall between them. */
const EDGE = -1e-6;

export interface BodyHeightMap {
  /** The grid's corner, in the car's space. */
  x0: number;
  z0: number;
  nx: number;
  nz: number;
  /** Row by row along z; 0 where there is no car. */
  h: Float32Array;
}

/** Its triangles' corners in the car's space, three numbers each. */
type Corners = Float32Array;

function cornersOf({ geometry, matrixWorld }: Mesh, car: Object3D): Corners {
  const toCar = car.matrixWorld.clone().invert().multiply(matrixWorld);
  const { array } = floatAttribute(geometry.attributes.position, 3).applyMatrix4(toCar);
  const index = geometry.index?.array;
  if (!index) return array as Corners;
  const corners = new Float32Array(3 * elementCount(geometry));
  for (let corner = 0; corner < index.length; corner++) {
    for (let axis = 0; axis < 3; axis++) corners[3 * corner + axis] = array[3 * index[corner] + axis];
  }
  return corners;
}

function emptyMap(pieces: readonly Corners[]): BodyHeightMap {
  let [left, right, front, rear] = [Infinity, -Infinity, Infinity, -Infinity];
  for (const corners of pieces) {
    for (let at = 0; at < corners.length; at += 3) {
      left = Math.min(left, corners[at]);
      right = Math.max(right, corners[at]);
      front = Math.min(front, corners[at + 2]);
      rear = Math.max(rear, corners[at + 2]);
    }
  }
  if (!(left <= right && front <= rear)) ({ left, right, front, rear } = PLAIN_PLAN);
  const [x0, z0] = [left - CELL_M, front - CELL_M];
  const nx = Math.max(1, Math.ceil((right - x0) / CELL_M) + 1);
  const nz = Math.max(1, Math.ceil((rear - z0) / CELL_M) + 1);
  return { x0, z0, nx, nz, h: new Float32Array(nx * nz) };
}

/** The triangle's height over the middle of each cell that it covers. `at` is the place of its first corner. */
function rasterTriangle({ x0, z0, nx, nz, h }: BodyHeightMap, corners: Corners, at: number): void {
  const [ax, ay, az] = [(corners[at] - x0) / CELL_M, corners[at + 1], (corners[at + 2] - z0) / CELL_M];
  const [bx, by, bz] = [(corners[at + 3] - x0) / CELL_M, corners[at + 4], (corners[at + 5] - z0) / CELL_M];
  const [cx, cy, cz] = [(corners[at + 6] - x0) / CELL_M, corners[at + 7], (corners[at + 8] - z0) / CELL_M];
  const area = (bx - ax) * (cz - az) - (cx - ax) * (bz - az);
  if (Math.abs(area) < 1e-9) return;

  const firstColumn = clamp(Math.ceil(Math.min(ax, bx, cx) - 0.5), 0, nx);
  const lastColumn = clamp(Math.floor(Math.max(ax, bx, cx) - 0.5), -1, nx - 1);
  const firstRow = clamp(Math.ceil(Math.min(az, bz, cz) - 0.5), 0, nz);
  const lastRow = clamp(Math.floor(Math.max(az, bz, cz) - 0.5), -1, nz - 1);
  for (let row = firstRow; row <= lastRow; row++) {
    for (let column = firstColumn; column <= lastColumn; column++) {
      const [x, z] = [column + 0.5 - ax, row + 0.5 - az];
      const toB = (x * (cz - az) - z * (cx - ax)) / area;
      const toC = (z * (bx - ax) - x * (bz - az)) / area;
      if (toB < EDGE || toC < EDGE || toB + toC > 1 - EDGE) continue;
      const height = ay + toB * (by - ay) + toC * (cy - ay);
      const cell = row * nx + column;
      if (height > h[cell]) h[cell] = height;
    }
  }
}

export function* bodyHeightMapSteps(car: BuiltCar): Generator<void, BodyHeightMap> {
  car.group.updateWorldMatrix(true, true);
  const pieces: Corners[] = [];
  for (const mesh of bodyMeshes(car)) {
    pieces.push(cornersOf(mesh, car.group));
    yield;
  }
  const map = emptyMap(pieces);
  for (const corners of pieces) {
    for (let at = 0; at + 8 < corners.length; at += 9) rasterTriangle(map, corners, at);
    yield;
  }
  return map;
}

export function heightAt({ x0, z0, nx, nz, h }: BodyHeightMap, x: number, z: number): number {
  const column = Math.floor((x - x0) / CELL_M);
  const row = Math.floor((z - z0) / CELL_M);
  return column >= 0 && column < nx && row >= 0 && row < nz ? h[row * nx + column] : 0;
}

/** The highest point within `reachM` along either axis. */
export function heightNear(map: BodyHeightMap, x: number, z: number, reachM: number): number {
  const cells = Math.round(reachM / CELL_M);
  let highest = 0;
  for (let row = -cells; row <= cells; row++) {
    for (let column = -cells; column <= cells; column++) {
      highest = Math.max(highest, heightAt(map, x + column * CELL_M, z + row * CELL_M));
    }
  }
  return highest;
}
