/** The monumental axis: wide lawns under cold lamps, with a floodlit palace on alternate sides and a portico overhead. */
import { randRange } from '@/base/maths';
import { MID_Z } from '@/road/chunk/roadShapes';
import { addBarrier, addLampPost } from '@/road/pieces/barriers';
import type { PieceContext } from '@/road/pieces/pieceContext';
import { addGround } from '@/road/pieces/pieceScenery';
import { addWallWash } from '@/road/pieces/roadFurniture';
import { withAmbiente } from '@/scenery/ambiente';
import { TIER } from '@/scenery/chunk/ChunkBuilder';
import { FACES_NO_BOTTOM, FACES_SIDES } from '@/scenery/chunk/sizedBox';
import { flatPlane } from '@/scenery/kit/kitGeometry';
import { sceneryShapes } from '@/scenery/kit/sceneryShapes';
import { SIDES, type Side } from '@/track/routeModel';
import { addEdgeStrip } from './edgeStrips';

/** The centre of a monument, and the side of the road that it stands on. */
interface Plot {
  side: Side;
  x: number;
  z: number;
}

/** By variant. */
const MONUMENTS = [addTwinTowers, addDomeAndBowl, addMinistry];
/** Metres of facade that one repeat of the window texture covers. */
const WINDOWS_REPEAT = { across: 24, up: 60 } as const;

export function decorateMonumental(piece: PieceContext): void {
  const { b, k, K, c } = piece;
  addGround(piece, k.ground);
  for (const side of SIDES) {
    addBarrier(piece, side, 'curb');
    addEdgeStrip(piece, side, K.grass, { from: 0.5, to: 22.8, y: 0.1 });
  }
  addLampPost(piece, c.even ? -1 : 1, { z: -12, warm: false, height: 13, reach: 1.2 });

  const side = c.even ? 1 : -1;
  const plot: Plot = { side, x: side * (piece.emax(side) + randRange(38, 60)), z: -randRange(14, 34) };
  // The molds that thinning keeps are all of variant 0: low scenery would show nothing but towers.
  const kind = (c.variant + Number(piece.low && c.even)) % MONUMENTS.length;
  withAmbiente(b, 'predios', () => MONUMENTS[kind](piece, plot));
  if (c.role === 'portico') addPortico(piece);
}

const glazing = (across: number, up: number) => ({
  faces: FACES_SIDES,
  su: across / WINDOWS_REPEAT.across,
  sv: up / WINDOWS_REPEAT.up,
});

function addTwinTowers(piece: PieceContext, { x, z }: Plot): void {
  const { b, k, K } = piece;
  for (const towerX of [x - 5.5, x + 5.5]) {
    b.box([7, 56, 11], k.cityWindows, [towerX, 28, z], glazing(11, 56));
    for (const finZ of [z - 5.6, z + 5.6]) b.box([7.3, 56, 0.6], K.monumentDim, [towerX, 28, finZ]);
    b.box([7.4, 0.6, 11.4], K.monumentDim, [towerX, 56.3, z]);
    b.box([7.15, 0.22, 11.15], K.uplight, [towerX, 53.5, z]);
    addWallWash(piece, K.coldPool, [8, 70], [towerX, 8, z + 6]);
  }
  b.box([4.4, 3, 8], K.monumentDim, [x, 42, z]);
}

function addDomeAndBowl(piece: PieceContext, { side, x, z }: Plot): void {
  const { b, K } = piece;
  const { dome, bowl } = sceneryShapes();
  b.box([70, 3, 34], K.monument, [x, 1.5, z], { faces: FACES_NO_BOTTOM });
  for (const step of ['mid', 'far'] as const) {
    b.atTier(TIER[step], () => {
      b.add(dome[step], K.monument, [x - 18 * side, 3, z]);
      b.add(bowl[step], K.monument, [x + 16 * side, 10.5, z]);
    });
  }
  for (let n = -3; n <= 3; n++) {
    b.box([0.6, 0.6, 0.6], K.uplight, [x + 9 * n, 3.3, z + 17 * side]);
    addWallWash(piece, K.coldPool, [8, 6], [x + 9 * n, 0.3, z + 17.1]);
  }
}

/** A long glass block on columns, with a reflecting pool before it. */
function addMinistry({ b, k, K }: PieceContext, { side, x, z }: Plot): void {
  b.box([64, 1.2, 22], K.monumentDim, [x, 31, z]);
  b.box([16, 24, 60], k.cityWindows, [x, 18.5, z], { ...glazing(60, 24), yaw: Math.PI / 2 });
  b.box([56, 6.5, 16], K.black, [x, 3.25, z]);
  b.add(flatPlane(64, 14), k.sea, [x, 0.14, z - 18 * side]);
  for (let n = -5; n <= 5; n++) {
    b.box([0.7, 6.5, 0.7], K.monument, [x + 6 * n, 3.25, z - 10.5 * side]);
    if (n % 2 !== 0) b.box([0.5, 0.3, 0.5], K.uplight, [x + 6 * n, 0.2, z - 11.8 * side]);
  }
  // The slab that the columns carry.
  b.box([62, 0.5, 22], K.monument, [x, 6.5, z]);
}

function addPortico({ b, K, emax }: PieceContext): void {
  const width = emax(-1) + emax(1);
  const centreX = (emax(1) - emax(-1)) / 2;
  for (const side of SIDES) b.box([1.4, 11.5, 1.4], K.monument, [side * (emax(side) + 1.4), 5.75, MID_Z]);
  b.box([width + 4.2, 1.6, 2.2], K.monument, [centreX, 12.2, MID_Z]);
  b.box([width, 0.08, 0.5], K.uplight, [centreX, 11.35, MID_Z]);
}
