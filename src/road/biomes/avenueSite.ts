/** The cross-section of the avenue, and the keyed draws that make one of its chunks look the same in every build. */
import { textSeededRandom } from '@/base/seededGenerators';
import type { PieceContext } from '@/road/pieces/pieceContext';
import { type CityKitMaterials, cityKit } from '@/scenery/city/CityKitMaterials';

/** Metres outside the left edge: the median, then the four lanes of the opposite carriageway. */
export const LEFT_OFFSET = {
  kerb: 0.3,
  median: 5.8,
  medianEnd: 11.3,
  oppositeInner: 11.6,
  oppositeOuter: 26.8,
} as const;
/** From the right edge, and from the far edge of the opposite carriageway, to the fronts. */
const FRONTS = { right: 5.6, left: 5, underViaduct: 14 } as const;

export interface AvenueSite {
  piece: PieceContext;
  city: CityKitMaterials;
  /** The next keyed number between two values; 0 and 1 by default. */
  draw: ReturnType<typeof textSeededRandom>;
  underViaduct: boolean;
  /** The piece where the highway's exit joins the avenue. */
  isExit: boolean;
  medianX: number;
  /** Distances from the road's centre. */
  oppositeOuter: number;
  leftFronts: number;
  rightFronts: number;
}

export function avenueSite(piece: PieceContext): AvenueSite {
  const { c, emax } = piece;
  const key = ['velmir', c.piece, c.role, c.sign, c.sh0, c.sh1, c.warn, c.variant, c.even, c.mark ?? '', c.low];
  const underViaduct = c.piece === 'viaduto';
  const setBack = underViaduct ? FRONTS.underViaduct : 0;
  const oppositeOuter = emax(-1) + LEFT_OFFSET.oppositeOuter;
  return {
    piece,
    city: cityKit(),
    draw: textSeededRandom(key.join('|')),
    underViaduct,
    isExit: c.piece === 'saidaBR',
    medianX: -(emax(-1) + LEFT_OFFSET.median),
    oppositeOuter,
    leftFronts: oppositeOuter + FRONTS.left + setBack,
    rightFronts: emax(1) + FRONTS.right + setBack,
  };
}
