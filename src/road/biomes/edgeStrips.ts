/**
 * Wide strips of land that keep their distance from an edge of the road. They swing out with a widening shoulder
 * instead of jumping, so a river bank or a second carriageway runs on unbroken from chunk to chunk.
 */
import type { Material } from 'three';
import type { PieceContext } from '@/road/pieces/pieceContext';
import { indexedGeometry } from '@/scenery/kit/kitGeometry';
import { CHUNK_LENGTH } from '@/track/routeModel';

export interface EdgeStrip {
  /** Metres outside the edge. */
  from: number;
  to: number;
  y: number;
  /** The height at `to`, for a strip that slopes. */
  outerY?: number;
  /** How often the texture repeats. */
  repeat?: readonly [across: number, along: number];
}

const FACING_UP = { left: [0, 2, 1, 1, 2, 3], right: [0, 1, 2, 2, 1, 3] };

export function addEdgeStrip({ b, ex }: PieceContext, side: number, material: Material, strip: EdgeStrip): void {
  const { from, to, y, outerY = y, repeat: [across, along] = [1, 1] } = strip;
  const endAt = (t: number) => [ex(side, t, from), y, -CHUNK_LENGTH * t, ex(side, t, to), outerY, -CHUNK_LENGTH * t];
  const uvs = [0, 0, across, 0, 0, along, across, along];
  b.add(indexedGeometry([...endAt(0), ...endAt(1)], uvs, FACING_UP[side < 0 ? 'left' : 'right']), material, [0, 0, 0]);
}
