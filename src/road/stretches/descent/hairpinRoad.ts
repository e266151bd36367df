/** The left side of the descent: the other carriageway on its own shelf, and the rock and forest above it. */
import type { Material } from 'three';
import { lerp, randRange } from '@/base/maths';
import { MID_Z } from '@/road/chunk/roadShapes';
import type { PieceContext } from '@/road/pieces/pieceContext';
import { DASH } from '@/road/pieces/roadFurniture';
import { addCarLights, addColumn, addLampModel, addSlope, ORIGIN } from '@/road/stretches/stretchFittings';
import { downhillKit } from '@/road/stretches/stretchKits';
import { selectB3Layer } from '@/road/stretches/stretchLayers';
import { HILLSIDE } from '@/road/stretches/stretchMolds';
import { TIER } from '@/scenery/chunk/ChunkBuilder';
import { FACE_TOP, FACES_NO_TOP, FACES_X_TOP } from '@/scenery/chunk/sizedBox';
import { flippedQuad, groundStrip } from '@/scenery/kit/kitGeometry';
import { VALLEY_TREE_LIFT } from '@/scenery/kit/roadsidePieces';
import { CHUNK_LENGTH, SIDES } from '@/track/routeModel';
import { addForestTree, addMistBank, hasMist } from './forest';

/** Metres outside the left edge. */
const AT = { verge: 3, shelf: 12, road: 18.5, cutFoot: 24.5, cutTop: 34, crest: 110 } as const;
/** Heights over the other road. */
const HEIGHT = { foot: 0.2, cutTop: 15, crest: 52 } as const;
/** This far from the road the bend needs few vertices. */
const SLICE_M = 16;

/**
 * The x of a point on the left, and so negative: with an edge of 10, the other road's 18.5 gives
 * -28.5.
 */
const outside = ({ emax }: PieceContext, metres: number) => -(emax(-1) + metres);

export function addHairpinRoad(piece: PieceContext, viaduct: boolean, floorY: number): void {
  const { b, k, c, low } = piece;
  const roadX = outside(piece, AT.road);
  // The coarse step holds for all that is added until the bare call at the end, so a return in
  // between would carry it over into whatever is built next.
  b.sliceStep(SLICE_M);
  if (!viaduct) addVerge(piece);

  // Has to come after `addVerge`, which leaves layer -1 selected.
  selectB3Layer(piece, 0, 'o');
  if (viaduct) {
    b.box([12, 1, CHUNK_LENGTH], k.concrete, [roadX, -0.55, MID_Z], { faces: FACES_NO_TOP });
    addColumn(piece, k.concrete, roadX, -1, floorY - 4);
  } else {
    addHillside(piece);
  }
  addOtherRoad(piece, roadX);
  if (c.even || viaduct) addLampModel(piece, 1, [roadX + 5.9, 0, -10]);
  // This mist hangs 30 to 45 m up, against the hillside, so it is left out where there is none or
  // where it sinks at an end.
  if (hasMist(piece) && !viaduct && !c.b3ends) {
    addMistBank(piece, [70, 30], outside(piece, randRange(45, 80)), randRange(30, 45));
  }

  selectB3Layer(piece, 0);
  for (let trees = viaduct || low ? 0 : 4; trees > 0; trees--) {
    // Even at 3.5 m from the edge a crown of size 1 reaches only 2.9 m, so the size limit in
    // `addForestTree` does not cut these trees.
    addForestTree(piece, [outside(piece, randRange(3.5, 6)), randRange(0.6, 2), -randRange(2, 46)], randRange(0.7, 1));
  }
  b.sliceStep();
}

function addVerge(piece: PieceContext): void {
  const { grama, rocha } = downhillKit();
  selectB3Layer(piece, -1);
  addSlope(piece, grama, [outside(piece, 1), 0], [outside(piece, AT.verge), 0.15]);
  addSlope(piece, rocha, [outside(piece, AT.verge), 0.15], [outside(piece, AT.shelf), 0.15]);
}

function addOtherRoad(piece: PieceContext, x: number): void {
  const { b, k, low } = piece;
  const lengthwise = { faces: FACES_X_TOP };
  b.box([10.6, 0.08, CHUNK_LENGTH], k.asphalt, [x, 0, MID_Z], { faces: FACE_TOP, su: 1.5, sv: 6 });
  for (const side of SIDES) {
    // The asphalt's top is at 0.04 and the paint's at 0.065, so the lines show above it.
    b.box([0.15, 0.03, CHUNK_LENGTH], k.line, [x + 4.9 * side, 0.05, MID_Z], lengthwise);
    b.box([0.45, 0.85, CHUNK_LENGTH], k.concrete, [x + 5.5 * side, 0.42, MID_Z], lengthwise);
  }
  b.atTier(TIER.mid, () => {
    for (const z of DASH.centresZ) b.box([0.14, 0.03, DASH.length], k.line, [x, 0.05, z], lengthwise);
  });
  for (let cars = low ? 1 : 3; cars > 0; cars--) {
    addCarLights(piece, downhillKit().farol, [x + (randRange(0, 1) < 0.5 ? -1.8 : 1.8), 0.75, -randRange(2, 46)]);
  }
}

/** The hillside sinks to the road's level at an end where no other follows, and can then be seen from behind. */
function addHillside(piece: PieceContext): void {
  const { b, c, low } = piece;
  const { rocha, mataChao } = downhillKit();
  const ends = c.b3ends ?? 0;
  // `t` runs from 0 at the chunk's near end to 1 at its far end. With only `ends` set, a full
  // height of 15 is 15 at the start, 7.6 halfway and 0.2 at the end; with both flags set the
  // hillside stays at 0.2 throughout.
  const heightAt = (full: number, t: number) =>
    lerp(HEIGHT.foot, full, lerp(ends & HILLSIDE.begins ? 0 : 1, ends & HILLSIDE.ends ? 0 : 1, t));
  // An x with its near and far heights, in the order `groundStrip` takes them. Faces that share a
  // line meet without a gap.
  const line = (metres: number, full: number) =>
    [outside(piece, metres), heightAt(full, 0), heightAt(full, 1)] as const;
  const addFace = (material: Material, from: ReturnType<typeof line>, to: ReturnType<typeof line>) => {
    const face = groundStrip(...from, ...to);
    b.add(face, material, ORIGIN);
    // A face shows from one side only, so a chunk with a sinking end gets a second copy turned the
    // other way.
    if (ends) b.add(flippedQuad(face), material, ORIGIN);
  };

  // The face under the shelf shows as the other road arches away from ours.
  addSlope(piece, rocha, [outside(piece, AT.verge), -8.3], [outside(piece, AT.shelf), -0.4]);
  // Rises to just below the other road, whose asphalt lies between 13.2 and 23.8 m out, within
  // this strip.
  addSlope(piece, rocha, [outside(piece, AT.shelf), -0.4], [outside(piece, AT.cutFoot), -0.05]);
  addFace(rocha, line(AT.cutFoot, HEIGHT.foot), line(AT.cutTop, HEIGHT.cutTop));
  addFace(mataChao, line(AT.cutTop, HEIGHT.cutTop), line(AT.crest, HEIGHT.crest));
  // The back of the mountain: from the crest it drops almost plumb to -2, and it is flipped to
  // face away from the road.
  b.add(
    flippedQuad(groundStrip(...line(AT.crest, HEIGHT.crest), outside(piece, AT.crest - 0.1), -2, -2)),
    mataChao,
    ORIGIN,
  );

  for (let n = 0; n < (low ? 9 : 40); n++) {
    // The exponent crowds the trees toward the foot of the forest: a draw of 0.5 becomes 0.38. The
    // same value sets both x and height, about 63 m out and 29 m up at full height, which keeps
    // the trunk on the slope.
    const up = randRange(0, 1) ** 1.4;
    const z = -randRange(1, 47);
    const y = heightAt(lerp(HEIGHT.cutTop, HEIGHT.crest, up), piece.tOf(z));
    const x = outside(piece, lerp(AT.cutTop, AT.crest, up));
    addForestTree(piece, [x, y, z], n % 8 === 3 ? null : randRange(1.3, 2.2), VALLEY_TREE_LIFT);
  }
}
