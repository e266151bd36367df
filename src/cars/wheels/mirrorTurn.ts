/**
 * Finds out whether a left wheel's geometry is just the right one turned around, first about the vertical and then
 * about the axle. Where it is, all four wheels can draw from one buffer.
 */
import type { BufferGeometry } from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import type { AnyAttribute } from '@/cars/geometry/vertexBuffers';

const TOLERANCE = { position: 0.0005, uv: 0.001, normal: 0.004 } as const;
const GRID = { cellsPerMetre: 2000, origin: 8192, side: 16384 } as const;
const MAX_CANDIDATES = 64;

type VertexGrid = Map<number, number[]>;

function gridCoordinate(metres: number): number {
  return metres * GRID.cellsPerMetre + GRID.origin;
}

function cellKey(x: number, y: number, z: number): number {
  return (x * GRID.side + y) * GRID.side + z;
}

/** Each vertex goes into the eight cells around it, so that one look-up finds it from either side of a cell wall. */
function gridOf(position: AnyAttribute): VertexGrid {
  const grid: VertexGrid = new Map();
  for (let vertex = 0; vertex < position.count; vertex++) {
    const x = Math.floor(gridCoordinate(position.getX(vertex)));
    const y = Math.floor(gridCoordinate(position.getY(vertex)));
    const z = Math.floor(gridCoordinate(position.getZ(vertex)));
    for (let corner = 0; corner < 8; corner++) {
      const key = cellKey(x + (corner & 1), y + ((corner >> 1) & 1), z + (corner >> 2));
      getOrMake(grid, key, () => []).push(vertex);
    }
  }
  return grid;
}

function agrees(attribute: AnyAttribute, vertex: number, values: readonly number[], tolerance: number): boolean {
  return values.every((value, part) => Math.abs(attribute.getComponent(vertex, part) - value) <= tolerance);
}

function fits(right: BufferGeometry, left: BufferGeometry, grid: VertexGrid, angle: number): boolean {
  const cos = Math.cos(angle);
  const sin = Math.sin(angle);
  const turned = (attribute: AnyAttribute, vertex: number) => {
    const y = attribute.getY(vertex);
    const z = attribute.getZ(vertex);
    return [-attribute.getX(vertex), y * cos - z * sin, -(y * sin + z * cos)];
  };
  const { position, normal, uv } = right.attributes;
  for (let vertex = 0; vertex < position.count; vertex++) {
    const place = turned(position, vertex);
    const [x, y, z] = place.map((metres) => Math.round(gridCoordinate(metres)));
    const found = grid
      .get(cellKey(x, y, z))
      ?.some(
        (twin) =>
          agrees(left.attributes.position, twin, place, TOLERANCE.position) &&
          (!uv || agrees(left.attributes.uv, twin, [uv.getX(vertex), uv.getY(vertex)], TOLERANCE.uv)) &&
          (!normal || agrees(left.attributes.normal, twin, turned(normal, vertex), TOLERANCE.normal)),
      );
    if (!found) return false;
  }
  return true;
}

/** The angles that would carry the right wheel's outermost vertex onto some vertex of the left wheel. */
function candidateAngles(right: AnyAttribute, left: AnyAttribute): number[] {
  const radiusOf = (position: AnyAttribute, vertex: number) => Math.hypot(position.getY(vertex), position.getZ(vertex));
  let outermost = 0;
  for (let vertex = 1; vertex < right.count; vertex++) {
    if (radiusOf(right, vertex) > radiusOf(right, outermost)) outermost = vertex;
  }
  const radius = radiusOf(right, outermost);
  const start = Math.atan2(right.getZ(outermost), right.getY(outermost));
  const angles = new Map<number, number>();
  for (let vertex = 0; vertex < left.count && angles.size < MAX_CANDIDATES; vertex++) {
    if (Math.abs(left.getX(vertex) + right.getX(outermost)) > TOLERANCE.position) continue;
    if (Math.abs(radiusOf(left, vertex) - radius) > TOLERANCE.position) continue;
    const angle = Math.atan2(-left.getZ(vertex), left.getY(vertex)) - start;
    angles.set(Math.round(angle * 1e4), angle);
  }
  return [...angles.values()];
}

/** The turn about the axle (often 0) with which the two match, or null when none does. */
export function mirrorTurn(right: BufferGeometry, left: BufferGeometry): number | null {
  const { position } = left.attributes;
  if (right.attributes.position.count !== position.count) return null;
  if (['uv', 'normal'].some((name) => right.hasAttribute(name) !== left.hasAttribute(name))) return null;
  const grid = gridOf(position);
  if (fits(right, left, grid, 0)) return 0;
  return candidateAngles(right.attributes.position, position).find((angle) => fits(right, left, grid, angle)) ?? null;
}
