/** What covers both slopes of the descent: rain forest, and the mist that lies on it. */
import { randRange } from '@/base/maths';
import type { Point } from '@/road/chunk/ChunkBuilder';
import type { PieceContext } from '@/road/pieces/pieceContext';
import { CHUNK_LENGTH } from '@/road/route/routeModel';
import { addValleyTree } from '@/road/stretches/stretchFittings';
import { downhillKit } from '@/road/stretches/stretchKits';
import { flatPlane, markNoSlice } from '@/scenery/kit/kitGeometry';
import { addEmbauba } from '@/scenery/kit/roadsidePieces';

/** How far the crown of a tree of size 1 reaches from its trunk. */
const CROWN_REACH_M = 2.9;

/** A tree of that size, or an embaúba for none. One close to the road stays small enough to keep out of the lanes. */
export function addForestTree(piece: PieceContext, foot: Point, size: number | null, lift = 0): void {
  const room = Math.abs(foot[0]) - piece.emax(foot[0]);
  if (size === null) addEmbauba(piece, downhillKit().embauba, foot, randRange(1, 1.4), lift);
  else addValleyTree(piece, foot, Math.min(size, room / CROWN_REACH_M), lift);
}

/** Low scenery has mist in every second chunk. */
export const hasMist = ({ low, c }: PieceContext): boolean => !low || c.even;

export function addMistBank(
  { b }: PieceContext,
  [width, depth]: readonly [number, number],
  x: number,
  y: number,
): void {
  const bank = markNoSlice(flatPlane(width, depth));
  b.add(bank, downhillKit().mist, [x, y, -randRange(0, CHUNK_LENGTH)], { yaw: randRange(0, 3) });
}
