/** Cuts a stretch of land on one side of the road into cells that are small enough to follow its curves. */
import type { Corner, FlatBuilder } from '@/career/map/meshes/meshBuilders';
import type { CarreiraMap3d } from '../CarreiraMap3d';
import { offX } from '../roadCurve';

/** Between two depths, the nearer first, and two distances from the road's centre. */
export interface LandPatch {
  readonly z: readonly [from: number, to: number];
  readonly d: readonly [from: number, to: number];
  readonly y: number;
}

const CELL = { alongM: 3, acrossM: 40 } as const;

/** The corners of one cell in order around it, and how far each lies from the road. */
type CellVisitor = (corners: readonly [Corner, Corner, Corner, Corner], distances: readonly number[]) => void;

export function cutsOf([from, to]: readonly [number, number], cellM: number): number[] {
  const count = Math.max(1, Math.ceil(Math.abs(to - from) / cellM));
  return Array.from({ length: count + 1 }, (_, i) => from + ((to - from) * i) / count);
}

export function eachCell(map: CarreiraMap3d, side: number, { z, d, y }: LandPatch, visit: CellVisitor): void {
  const depths = cutsOf(z, CELL.alongM);
  const distances = cutsOf(d, CELL.acrossM);
  const corner = (depth: number, distance: number): Corner => [offX(map, depth, side, distance), y, depth];
  for (let row = 1; row < depths.length; row++) {
    for (let column = 1; column < distances.length; column++) {
      const [near, far] = [depths[row - 1], depths[row]];
      const [inner, outer] = [distances[column - 1], distances[column]];
      visit(
        [corner(near, inner), corner(near, outer), corner(far, outer), corner(far, inner)],
        [inner, outer, outer, inner],
      );
    }
  }
}

export function addLand(map: CarreiraMap3d, faces: FlatBuilder, side: number, patch: LandPatch, colour: number): void {
  eachCell(map, side, patch, ([a, b, c, d]) => faces.quad(a, b, c, d, colour));
}
