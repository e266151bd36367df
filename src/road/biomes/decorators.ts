/** Hands a paved piece to the decorator of its biome. */
import type { PieceContext } from '@/road/pieces/pieceContext';
import { decorateSpecialStretch } from '@/road/stretches/specialStretch';
import type { BiomeId } from '@/track/routeModel';
import { decorateAvenue } from './avenue';
import { decorateMonumental } from './monumental';
import { decorateRiverside } from './riverside';
import { decorateSeafront } from './seafront';
import { decorateSerra } from './serra';
import { decorateSnowPass } from './snowPass';

/**
 * Typed as a full Record, so a new BiomeId fails to compile until it gets an entry. The last three
 * biomes share one decorator, which has to tell them apart from the piece itself.
 */
const DECORATORS: Record<BiomeId, (piece: PieceContext) => void> = {
  velmir: decorateAvenue,
  marginal: decorateRiverside,
  orla: decorateSeafront,
  monumental: decorateMonumental,
  serra: decorateSerra,
  neve: decorateSnowPass,
  descida: decorateSpecialStretch,
  tunel: decorateSpecialStretch,
  ponte: decorateSpecialStretch,
};

/**
 * There is no fallback: the biome in the configuration must be one of the table's keys, or the
 * call throws.
 */
export function decoratePiece(piece: PieceContext): void {
  DECORATORS[piece.c.biome](piece);
}
