/** The white marker posts that show the edge of a mountain road at night: amber on the left, red on the right. */
import type { Material } from 'three';
import type { PieceContext } from '@/road/pieces/pieceContext';
import { TIER } from '@/scenery/chunk/ChunkBuilder';
import { boxFaces, FACES_NO_BOTTOM } from '@/scenery/chunk/sizedBox';

export interface DelineatorRow {
  zs: readonly number[];
  offset: number;
  height: number;
  /** Heights of the centres of the post and of its cap. */
  postY: number;
  capY: number;
}

export function edgeReflector({ k, K }: PieceContext, side: number): Material {
  return side > 0 ? K.red : k.amber;
}

export function addDelineators(piece: PieceContext, side: number, row: DelineatorRow): void {
  const { zs, offset, height, postY, capY } = row;
  const post = boxFaces(0.12, height, 0.12, FACES_NO_BOTTOM);
  const cap = boxFaces(0.13, 0.16, 0.13, FACES_NO_BOTTOM);
  for (const z of zs) {
    piece.b.atTier(TIER.near, () => piece.onEdge(post, piece.K.white, side, { z, offset, y: postY }));
    piece.b.atTier(TIER.mid, () => piece.onEdge(cap, edgeReflector(piece, side), side, { z, offset, y: capY }));
  }
}
