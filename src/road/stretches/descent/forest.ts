/** What covers both slopes of the descent: rain forest, and the mist that lies on it. */
import { randRange } from '@/base/maths';
import type { PieceContext } from '@/road/pieces/pieceContext';
import { addValleyTree } from '@/road/stretches/stretchFittings';
import { downhillKit } from '@/road/stretches/stretchKits';
import type { Point } from '@/scenery/chunk/ChunkBuilder';
import { flatPlane, markNoSlice } from '@/scenery/kit/kitGeometry';
import { addEmbauba } from '@/scenery/kit/roadsidePieces';
import { CHUNK_LENGTH } from '@/track/routeModel';

/** How far the crown of a tree of size 1 reaches from its trunk, and how high above its foot. */
const CROWN_REACH_M = 2.9;
const CROWN_TOP_M = 5.7;
/** The warning boards on the right reach this far beyond the edge, and down to this height. */
const BOARDS = { reachM: 4.1, bottomY: 2.4 } as const;

/** The largest tree at this place whose crown keeps out of the lanes and, on the right, behind or below the boards. */
function largestSize({ emax }: PieceContext, [x, y]: Point): number {
  const room = Math.abs(x) - emax(x);
  if (x < 0) return room / CROWN_REACH_M;
  const clearOfBoards = Math.max((room - BOARDS.reachM) / CROWN_REACH_M, (BOARDS.bottomY - y) / CROWN_TOP_M);
  return Math.min(room / CROWN_REACH_M, clearOfBoards);
}

/** A tree of that size, or an embaúba for none. One close to the road stays smaller. */
export function addForestTree(piece: PieceContext, foot: Point, size: number | null, lift = 0): void {
  if (size === null) addEmbauba(piece, downhillKit().embauba, foot, randRange(1, 1.4), lift);
  else addValleyTree(piece, foot, Math.min(size, largestSize(piece, foot)), lift);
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
