/**
 * The mountain descent: a road cut into a forested slope, with the valley falling away on the right, viaducts over its
 * ravines, mist, and the lights of the plain far below.
 */
import { lerp, randRange } from '@/base/maths';
import { GROUND, MID_Z } from '@/road/chunk/roadShapes';
import type { PieceContext } from '@/road/pieces/pieceContext';
import { addValleyLight } from '@/road/pieces/pieceScenery';
import { biomas3Part } from '@/road/stretches/biomeModels';
import {
  addDescidaLamp,
  addPier,
  addSections,
  addSlope,
  addValleyTree,
  ORIGIN,
} from '@/road/stretches/stretchFittings';
import { downhillKit } from '@/road/stretches/stretchKits';
import { b3Builds, selectB3Layer } from '@/road/stretches/stretchLayers';
import { HILLSIDE } from '@/road/stretches/stretchMolds';
import { withAmbiente } from '@/scenery/ambiente';
import { TIER } from '@/scenery/chunk/ChunkBuilder';
import { BOX_FACE, FACES_NO_ENDS, FACES_X } from '@/scenery/chunk/sizedBox';
import { groundQuad, groundStrip } from '@/scenery/kit/kitGeometry';
import { addRidge } from '@/scenery/props/treeCrowns';
import { CHUNK_LENGTH, SIDES, type Side } from '@/track/routeModel';
import { addForestTree, addMistBank, hasMist } from './forest';
import { addHairpinRoad } from './hairpinRoad';

/** The valley side, as metres beyond the right edge and heights: the verge's rim, the steep slope, the far one. */
const VALLEY = { rim: [3, -0.6], knee: [34, -22], foot: [120, -60] } as const;
/** The ravine under a viaduct: metres beyond the edges, and heights over its floor (`crest`: over the road). */
const RAVINE = { crest: [110, 2], left: [30, 16], right: [40, 6] } as const;
/** The mountain's flank after a ravine: how far it reaches back toward the viaduct, and how far down. */
const SPUR = { reachM: 30, footY: -36 } as const;
const DEFAULT_SPAN = [0, -140] as const;

export function decorateDescida(piece: PieceContext): void {
  if (piece.part === 'pista') return;
  const { c, low } = piece;
  const viaduct = c.piece === 'viaduto';
  const floorY = -26 - 6 * Math.sin(2.1 * c.variant);
  if (b3Builds(piece, 'base')) {
    addEdges(piece, viaduct);
    if (viaduct) addViaductDeck(piece, floorY);
  }
  if (b3Builds(piece, 'vale')) {
    if (viaduct) addRavine(piece, floorY);
    else addValley(piece);
    for (let banks = !hasMist(piece) ? 0 : low ? 1 : 3; banks > 0; banks--) {
      const size = [randRange(60, 110), randRange(30, 50)] as const;
      addMistBank(piece, size, piece.emax(1) + randRange(20, 150), randRange(-16, -6));
    }
  }
  if (b3Builds(piece, 'encosta')) addHairpinRoad(piece, viaduct, floorY);
  if (b3Builds(piece, 'fundo')) addDescidaBackdrop(piece);
}

function addEdges(piece: PieceContext, viaduct: boolean): void {
  selectB3Layer(piece, 1);
  addB3Jersey(piece, 1, true);
  selectB3Layer(piece, -1);
  addB3Jersey(piece, -1, viaduct);
  if (!viaduct) piece.rail(-1, piece.k.concreteLight, { offset: 0.9, width: 0.9, height: 0.06, y: -0.02 });
  // On a viaduct there is no ground behind the barrier, so the lamp stands on it.
  addDescidaLamp(piece, -1, { z: MID_Z, offset: viaduct ? 0.55 : 0.9 });
  selectB3Layer(piece, 0);
}

function addB3Jersey(piece: PieceContext, side: Side, withRailing: boolean): void {
  const { b, k } = piece;
  const [jersey, railing] = [biomas3Part('gc_jersey'), biomas3Part('gc_grade')];
  if (jersey) addSections(piece, jersey, k.concrete, side);
  else piece.rail(side, k.concrete, { offset: 0.22, width: 0.44, height: 0.82, y: 0.41 });
  if (!withRailing) return;
  b.atTier(TIER.near, () => {
    if (railing) addSections(piece, railing, k.metal, side);
    else piece.rail(side, k.metal, { offset: 0.3, width: 0.06, height: 0.06, y: 1.45, faces: FACES_NO_ENDS });
  });
}

function addViaductDeck(piece: PieceContext, floorY: number): void {
  const { b, k, emax } = piece;
  const width = emax(-1) + emax(1) + 1.4;
  b.box([width, 1, CHUNK_LENGTH], k.concrete, [0, -0.55, MID_Z], { faces: FACES_X | BOX_FACE.ny });
  for (const share of [-0.36, 0, 0.36]) b.box([1.1, 1.6, CHUNK_LENGTH], k.concrete, [share * width, -1.85, MID_Z]);
  addPier(piece, k.concrete, 0, -2.65, floorY - 3);
}

function addRavine(piece: PieceContext, floorY: number): void {
  const { low, emax } = piece;
  const { mataChao } = downhillKit();
  const crest = [-emax(-1) - RAVINE.crest[0], RAVINE.crest[1]] as const;
  const left = [-emax(-1) - RAVINE.left[0], floorY + RAVINE.left[1]] as const;
  const right = [emax(1) + RAVINE.right[0], floorY + RAVINE.right[1]] as const;
  const profile = [crest, left, [0, floorY], right, [emax(1) + VALLEY.foot[0], VALLEY.foot[1]]] as const;
  for (let n = 1; n < profile.length; n++) addSlope(piece, mataChao, profile[n - 1], profile[n]);

  const plant = (x: number) => addValleyTree(piece, [x, heightOn(profile, x), -randRange(2, 46)], randRange(1.3, 2));
  for (let trees = low ? 5 : 14; trees > 0; trees--) {
    const x = randRange(left[0] + 4, right[0] - 6);
    const clearOfPier = Math.abs(x) >= 3;
    if (clearOfPier) plant(x);
  }
  for (let trees = low ? 3 : 10; trees > 0; trees--) plant(randRange(crest[0] + 5, left[0] - 4));
}

/** Where the hillside ends the valley rises to the road, so that no ground is left to end in the air. */
function addValley(piece: PieceContext): void {
  const { b, c, low } = piece;
  const { grama, mataChao } = downhillKit();
  const edge = piece.emax(1);
  const profile = Object.values(VALLEY).map(([beyond, y]) => [edge + beyond, y] as const);
  const [rim, knee, foot] = profile;
  const farDepth = (c.b3ends ?? 0) & HILLSIDE.ends ? 0 : 1;
  const farY = (y: number) => lerp(GROUND.y, y, farDepth);
  const addFall = (from: typeof rim, to: typeof rim) =>
    b.add(groundStrip(from[0], from[1], farY(from[1]), to[0], to[1], farY(to[1])), mataChao, ORIGIN);

  selectB3Layer(piece, 1);
  addSlope(piece, grama, [edge + 0.45, -0.05], rim);
  addFall(rim, knee);
  addFall(knee, foot);
  selectB3Layer(piece, 0);
  if ((c.b3ends ?? 0) & HILLSIDE.begins)
    addSpur(piece, [[-edge - RAVINE.crest[0], GROUND.y], [edge, GROUND.y], ...profile]);

  for (let n = 0; n < (low ? 10 : 46); n++) {
    const x = rim[0] + 0.5 + 106 * randRange(0, 1) ** 1.6;
    const z = -randRange(1, 47);
    const y = heightOn(profile, x) * lerp(1, farDepth, piece.tOf(z));
    addForestTree(piece, [x, y, z], n % 9 === 4 ? null : randRange(1.2, 2.1));
  }
}

/** Closes the near end of the ground after a ravine; at the top of the descent it lies under the chunk before. */
function addSpur({ b }: PieceContext, profile: readonly (readonly [number, number])[]): void {
  const { reachM, footY } = SPUR;
  for (let n = 1; n < profile.length; n++) {
    const [[x0, y0], [x1, y1]] = [profile[n - 1], profile[n]];
    const flank = groundQuad([x0, y0 + footY, reachM], [x1, y1 + footY, reachM], [x0, y0, 0], [x1, y1, 0]);
    b.add(flank, downhillKit().mataChao, ORIGIN);
  }
}

/** The height at `x` of a line of points that runs from left to right. */
function heightOn(profile: readonly (readonly [x: number, y: number])[], x: number): number {
  const next = Math.max(
    1,
    profile.findIndex(([pointX]) => pointX >= x),
  );
  const [[x0, y0], [x1, y1]] = [profile[next - 1], profile[next]];
  return lerp(y0, y1, (x - x0) / (x1 - x0));
}

/** Peaks and the plain keep their height in the world, so the peaks grow as the road drops. */
function addDescidaBackdrop(piece: PieceContext): void {
  const { b, K, c, low } = piece;
  const [top, bottom] = c.span ?? DEFAULT_SPAN;
  // From the top the plain lies too far down to be seen; these villages keep the valley lit all the way.
  for (let lights = low ? 4 : 14; lights > 0; lights--) {
    addValleyLight(piece, [randRange(130, 330), randRange(-72, -48), -randRange(0, CHUNK_LENGTH)], 1);
  }
  selectB3Layer(piece, 0, 'a');
  if (!low && c.variant !== 2) {
    const [footY, radius] = [bottom - 60, randRange(85, 125)];
    for (const side of c.even ? SIDES : [1]) {
      const height = top + (side > 0 ? randRange(40, 120) : randRange(110, 200)) - footY;
      const [x, z] = [side > 0 ? randRange(200, 300) : -randRange(210, 290), -randRange(0, CHUNK_LENGTH)];
      withAmbiente(b, 'relevo', () =>
        addRidge(b, K.ridge, { radius, height, seed: randRange(0, 1) }, [x, footY + height / 2, z]),
      );
    }
  }
  for (let lights = low ? 4 : 14; lights > 0; lights--) {
    addValleyLight(piece, [randRange(150, 330), bottom - 110 + randRange(-8, 8), -randRange(0, CHUNK_LENGTH)], 1);
  }
  selectB3Layer(piece, 0);
}
