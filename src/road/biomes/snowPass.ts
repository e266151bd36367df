/** The snow pass: white fields, ploughed banks and walls with their stakes, tyre tracks, snowy pines and peaks. */
import { lerp, randRange } from '@/base/maths';
import { addBarrier } from '@/road/pieces/barriers';
import type { PieceContext } from '@/road/pieces/pieceContext';
import { addGround, addHill } from '@/road/pieces/pieceScenery';
import { every, LANE_CENTRE_X } from '@/road/pieces/roadFurniture';
import { withAmbiente } from '@/scenery/ambiente';
import { TIER } from '@/scenery/chunk/ChunkBuilder';
import { boxPart, FACE_TOP, FACES_NO_BOTTOM, innerFace } from '@/scenery/chunk/sizedBox';
import { rampBlock } from '@/scenery/kit/kitGeometry';
import { addSnowPack, addSnowPatches } from '@/scenery/kit/roadsidePieces';
import { addTiered, sceneryShapes } from '@/scenery/kit/sceneryShapes';
import { CHUNK_LENGTH, SIDES, type Side } from '@/track/routeModel';
import { addDelineators, edgeReflector } from './delineators';

/** The cover from which the fields are grey, the road has tracks, and the fields are white. */
const COVER = { thin: 0.45, tracks: 0.6, deep: 0.8 } as const;
/** The heights from which a wall is drawn, and has stakes, ice and lumps. */
const WALL = { offset: 1.65, width: 1.5, drawnFrom: 0.9, stakesFrom: 1.2, iceAbove: 1.8, lumpsAbove: 2 } as const;
/**
 * Taller than on the mountain road, so that the caps at 1.25 clear the banks better.
 */
const DELINEATORS = { zs: every(16, 6), offset: 0.4, height: 1.2, postY: 0.75, capY: 1.25 } as const;
const TRACK_CHANCE = 0.75;

export function decorateSnowPass(piece: PieceContext): void {
  const { b, c, low } = piece;
  // A piece without snow values counts as fully covered. The mean decides for the whole piece: 0.5
  // and 0.9 give 0.7, which is enough for tracks but not for white fields.
  const [near, far] = c.snow ?? [1, 1];
  const cover = (near + far) / 2;
  addFields(piece, cover);
  for (const side of SIDES) addSnowPack(piece, side, cover);
  if (cover >= COVER.tracks) b.atTier(TIER.mid, () => addTyreTracks(piece));
  for (const side of SIDES) {
    addBarrier(piece, side, 'snowbank');
    addSnowWall(piece, side);
    addDelineators(piece, side, DELINEATORS);
    addPines(piece, side, cover);
    // On the right a peak stands in each variant, on the left in all but variant 2.
    if (!low && (side > 0 || c.variant !== 2)) addPeak(piece, side);
  }
}

function addFields(piece: PieceContext, cover: number): void {
  const { b, k, K, emax } = piece;
  const { thin, deep } = COVER;
  // Patches bridge the steps between the three grounds. A cover of 0.3 gives bare ground with
  // patches at 0.67 of their range, and 0.6 gives grey ground with patches at 0.43. From 0.8 the
  // ground is white and needs none.
  addGround(piece, cover >= deep ? K.snow : cover >= thin ? K.snowThin : k.ground);
  if (cover < thin) addSnowPatches(b, K.snowPatchThin, cover / thin, emax(-1), emax(1));
  else if (cover < deep) addSnowPatches(b, K.snowPatch, (cover - thin) / (deep - thin), emax(-1), emax(1));
}

/** The ridges of slush that wheels leave down the middle of each lane. */
function addTyreTracks({ b, K }: PieceContext): void {
  for (const laneX of LANE_CENTRE_X) {
    // Walks down the lane in runs and gaps. A run starts before -46 and is cut off at -47.5, so it
    // is at least 1.5 m long and its box can't have a negative length. About a quarter of the runs
    // are left out, which widens the gap there.
    for (let z = -randRange(0, 4); z > -46; ) {
      const endZ = Math.max(-47.5, z - randRange(2, 7));
      if (randRange(0, 1) < TRACK_CHANCE) {
        const width = randRange(0.3, 0.7);
        b.box([width, 0.02, z - endZ], K.snowTrack, [laneX + randRange(-0.15, 0.15), 0.008, (z + endZ) / 2], {
          faces: FACE_TOP,
          yaw: randRange(-0.03, 0.03),
        });
      }
      z = endZ - randRange(1.5, 6);
    }
  }
}

function addSnowWall(piece: PieceContext, side: Side): void {
  const { b, K, c } = piece;
  // The four heights are the near and far end on the left, then the same on the right. With 1, 2,
  // 0.5 and 0.8 the left wall is drawn and the right is not, as its higher end stays below 0.9.
  // Without heights both ends are 0 and nothing is drawn.
  const [near = 0, far = 0] = c.wall?.slice(side < 0 ? 0 : 2) ?? [];
  if (Math.max(near, far) < WALL.drawnFrom) return;
  const { offset, width } = WALL;
  const heightAt = (z: number) => lerp(near, far, piece.tOf(z));
  const shape = (length: number) => rampBlock(width, near, far, length);
  piece.rail(side, K.snowWall, { offset, width, height: near, y: 0, shape });
  // The strip of ice reaches up to about 1.73, so the lower end of the wall has to be above it, or
  // the ice would stick out over the top. It stands 0.03 m proud of the wall's inner face at 0.9.
  if (Math.min(near, far) > WALL.iceAbove) {
    piece.rail(side, K.ice, { offset: 0.89, width: 0.04, height: 0.85, y: 1.3, faces: innerFace(side) });
  }
  const mounds = sceneryShapes().snowMounds;
  every(6).forEach((z, n) => {
    // Height is taken at each spot, so a wall that rises from 1 to 3 has lumps in its far half
    // alone. They sink 0.12 into the sloping top to hide their undersides.
    if (heightAt(z) <= WALL.lumpsAbove) return;
    const place = { z, offset: 1.7 + randRange(-0.15, 0.25), y: heightAt(z) - 0.12, yaw: randRange(-0.2, 0.2) };
    piece.onEdge(mounds[n % mounds.length], K.snowWall, side, place);
  });
  b.atTier(TIER.mid, () => {
    for (const z of every(16)) if (heightAt(z) >= WALL.stakesFrom) addStake(piece, side, z, heightAt(z));
  });
}

/** Shows the plough where the road is. */
function addStake(piece: PieceContext, side: Side, z: number, footY: number): void {
  const { K } = piece;
  // Heights count from the top of the wall. The pole is 2 m long and centred at 0.9, so its foot
  // is buried by 0.1. The black bands are slightly thicker than the pole and the reflector sits
  // nearer the road, which keeps them visible.
  const at = (y: number, offset = 1.2) => ({ z, offset, y: footY + y });
  piece.onEdge(boxPart(0.07, 2, 0.07), K.snowStake, side, at(0.9));
  for (const y of [0.55, 1.25]) piece.onEdge(boxPart(0.075, 0.18, 0.075), K.black, side, at(y));
  piece.onEdge(boxPart(0.09, 0.12, 0.05), edgeReflector(piece, side), side, at(1.8, 1.17));
}

/** Beside a straight they stand close; in curves they keep behind the walls, and are taller to be seen over them. */
function addPines(piece: PieceContext, side: Side, cover: number): void {
  const { b, c, low, emax } = piece;
  const straight = c.piece === 'reta';
  for (let pines = straight ? (low ? 3 : 6) : low ? 1 : 3; pines > 0; pines--) {
    const x = side * (emax(side) + (straight ? randRange(4, 46) : randRange(10, 60)));
    const size = (straight ? 1 : 1.35) * randRange(0.9, 1.5);
    const z = -randRange(2, 46);
    // The chance of a white tree grows with the cover: none up to 0.08, 65 percent at 0.6, and
    // certain from 0.88.
    const snowy = randRange(0, 1) < 1.25 * cover - 0.1;
    withAmbiente(b, 'arvores', () => addSnowPine(piece, x, z, size, snowy));
  }
}

function addSnowPine({ b, k, K }: PieceContext, x: number, z: number, size: number, snowy: boolean): void {
  const { pineLayer, snowCap } = sceneryShapes();
  // One yaw serves all layers and caps, so that each cap fits the branches beneath it.
  const yaw = randRange(0, 3);
  b.box([0.3, 2 * size, 0.3], k.trunk, [x, size, z], { faces: FACES_NO_BOTTOM });
  for (const layer of [0, 1, 2]) {
    // Going up, the layers shrink from 2.3 to 1.7 and 1.1 while their heights are 2.4, 3.85 and
    // 5.3, all times the size. The cap is lifted in proportion to its own layer.
    const pose = { yaw, scale: (2.3 - 0.6 * layer) * size };
    const y = (2.4 + 1.45 * layer) * size;
    addTiered(b, pineLayer, snowy ? K.snowPine : K.pine, [x, y, z], pose);
    if (snowy) addTiered(b, snowCap, K.snowBank, [x, y + 0.45 * pose.scale, z], pose);
  }
}

function addPeak(piece: PieceContext, side: Side): void {
  const [height, radius] = [randRange(120, 200), randRange(70, 110)];
  // With a centre at least 160 m out and a radius of at most 110, the foot stays 50 m or more from
  // the middle of the road.
  addHill(piece, side * randRange(160, 270), -randRange(0, CHUNK_LENGTH), radius, height, { snowy: true });
}
