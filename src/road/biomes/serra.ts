/** The mountain road: pine forest under ridges, its dim tunnels, and the single-lane pass with its view of the plain. */
import { randRange } from '@/base/maths';
import { lightPoolDisc } from '@/render/effects/groundLights';
import { GROUND, MID_Z } from '@/road/chunk/roadShapes';
import { addBarrier, addLampPost } from '@/road/pieces/barriers';
import type { PieceContext } from '@/road/pieces/pieceContext';
import { addGround, addHill, addSmallPine, addTallPine, addValleyLight } from '@/road/pieces/pieceScenery';
import { addWallWash, every, ledgeFaces } from '@/road/pieces/roadFurniture';
import { withAmbiente } from '@/scenery/ambiente';
import type { Point } from '@/scenery/chunk/ChunkBuilder';
import { BOX_FACE, FACES_X } from '@/scenery/chunk/sizedBox';
import { facingRoad, groundQuad, groundStrip, markNoSlice } from '@/scenery/kit/kitGeometry';
import { addTiered, sceneryShapes } from '@/scenery/kit/sceneryShapes';
import { CHUNK_LENGTH, type Range, SIDES, type Side } from '@/track/routeModel';
import { addDelineators } from './delineators';
import { addEdgeStrip } from './edgeStrips';

/**
 * Curves need no entry here, as addDelineators receives the piece and the side.
 */
const DELINEATORS = { zs: every(12), offset: 1, height: 1.1, postY: 0.55, capY: 0.95 } as const;
/** The lowest branches of a small pine reach this far at scale 1; they must stay behind the barrier. */
const PINE_REACH_M = 2.2;
/** A pass runs along a crest, and its ground falls to the plain. In metres. */
const FALL = {
  /** At a viewpoint from the edge of the road; elsewhere from its centre, behind the last trees. */
  viewBrink: 3,
  forestBrink: 56,
  runM: 80,
  floorY: -62,
} as const;
/** Lights abreast of a viewpoint lie outside the driver's view, so its lights are spread this far ahead. */
const VIEW_LIGHTS_AHEAD_M = 240;

/**
 * A pass must branch off before the ground is laid, because it brings its own, which falls away at
 * the sides. The other roads share level ground and then become either a tunnel or a forest.
 */
export function decorateSerra(piece: PieceContext): void {
  if (piece.isPass) {
    decorateMountainPass(piece);
    return;
  }
  addGround(piece, piece.k.ground);
  if (piece.c.tunnel) addTube(piece);
  else decorateForestRoad(piece);
}

function addTube(piece: PieceContext): void {
  const { b, k, K, emax } = piece;
  // The roof reaches 0.9 m past both edges, exactly to the outer face of the walls, and is centred
  // between edges that may differ. Its underside is at 9.4.
  b.box([emax(-1) + emax(1) + 1.8, 0.6, CHUNK_LENGTH], K.tunnelDark, [(emax(1) - emax(-1)) / 2, 9.7, MID_Z], {
    faces: BOX_FACE.py | BOX_FACE.ny,
  });
  for (const side of SIDES) {
    const faces = ledgeFaces(side);
    // The walls go up to 9.8, which is 0.4 into the roof, so no slit of sky shows at the corner.
    // The dark band below stands 0.03 m nearer the road than the wall, enough to keep the two
    // faces apart.
    piece.rail(side, K.tunnelDark, { offset: 0.605, width: 0.59, height: 9.8, y: 4.9, faces: FACES_X });
    piece.rail(side, K.tunnelDarkBand, { offset: 0.59, width: 0.62, height: 1.2, y: 0.6, faces });
    piece.rail(side, k.concreteLight, { offset: 0.2, width: 0.9, height: 0.25, y: 0.12, faces });
    for (const z of every(12)) {
      b.box([0.35, 0.08, 3.4], K.tunnelSoft, [side * 3.24, 9.35, z]);
      // An offset of 0.25 puts the light just in front of the wall at 0.31 and the band at 0.28.
      // Taking the edge at this z keeps the light on the wall where the edge shifts along the
      // piece.
      addWallWash(piece, k.tunnelPool, [11, 9], [piece.ex(side, piece.tOf(z), 0.25), 6, z], facingRoad(side));
    }
  }
  for (const z of every(24)) b.add(lightPoolDisc(16.4, 14), k.tunnelPool, [0, 0.03, z]);
}

function decorateForestRoad(piece: PieceContext): void {
  const { c, low, emax } = piece;
  // Zero matches neither side, so a road that isn't a curve gets guard rails and the looser
  // planting on both.
  const rockSide = c.piece === 'curva' ? c.sign : 0;
  lineEdges(piece, rockSide);
  addLoneLamp(piece, rockSide);
  for (const side of SIDES) {
    const onRock = side === rockSide;
    alongEdge(low ? 7 : onRock ? 3.8 : 5.2, (z) => plantPine(piece, side, z, onRock ? [3.2, 4.8] : [3, 6], [1, 1.5]));
  }
  for (const side of SIDES) {
    const onRock = side === rockSide;
    // Behind rock the tall pines are fewer and stay within 14 m of the edge; on an open side they
    // scatter up to 50 m and are a tenth larger.
    for (let pines = low ? 2 : onRock ? 3 : 5; pines > 0; pines--) {
      const x = side * (emax(side) + randRange(4, onRock ? 14 : 50));
      addTallPine(piece, x, -randRange(2, 46), randRange(0.8, 1.3) * (onRock ? 1 : 1.1));
    }
    if (onRock) for (let shrubs = low ? 1 : 3; shrubs > 0; shrubs--) addShrub(piece, side);
  }
  addRidges(piece);
}

function decorateMountainPass(piece: PieceContext): void {
  const { c, low } = piece;
  const rockSide = c.piece === 'tg-curva' ? c.sign : 0;
  // The view opens opposite to the sign of the curve, so it can't fall on the rock side. Zero
  // again means that there is none, and the checks below rely on it being falsy.
  const viewSide = c.role === 'vista' ? -c.sign : 0;
  for (const side of SIDES) addPassGround(piece, side, side === viewSide);
  lineEdges(piece, rockSide);
  if (c.role !== 'block') addLoneLamp(piece, rockSide);
  else for (const side of SIDES) addLampPost(piece, side, { z: -12, warm: false, reach: 1 });

  const spacing = low ? 6.5 : 3.6;
  for (const side of SIDES) {
    // Pines along the edge would block the view.
    if (side === viewSide) continue;
    alongEdge(spacing, (z) => {
      plantPine(piece, side, z, side === rockSide ? [3.2, 4.6] : [2, 3.4], [1, 1.45]);
      // The second row is shifted by half a step and stands behind the first, so its trees fill
      // the gaps between those in front.
      if (!low) plantPine(piece, side, z - spacing / 2, [6, 10], [1.1, 1.6]);
    });
  }
  for (const side of SIDES) addPassTrees(piece, side, side === viewSide);

  // A viewpoint shows lights far beyond its own piece. Elsewhere a few glimmer on the side away
  // from the rock, and just as far ahead as the piece is long.
  if (viewSide) addPlainLights(piece, viewSide, low ? 14 : 40, VIEW_LIGHTS_AHEAD_M);
  else if (rockSide && c.variant === 2 && !low) addPlainLights(piece, -rockSide, 12, CHUNK_LENGTH);
  addRidges(piece, viewSide);
}

function lineEdges(piece: PieceContext, rockSide: number): void {
  for (const side of SIDES) {
    addBarrier(piece, side, side === rockSide ? 'rock' : 'guard');
    if (side !== rockSide) addDelineators(piece, side, DELINEATORS);
  }
}

/**
 * The lamp stands opposite the rock, and on the right when there is no rock. One variant of the
 * even pieces has it, which keeps the road mostly dark.
 */
function addLoneLamp(piece: PieceContext, rockSide: number): void {
  if (piece.c.variant !== 0 || !piece.c.even) return;
  addLampPost(piece, rockSide > 0 ? -1 : 1, { z: -20, warm: true, height: 8.5, reach: 1 });
}

/** Visits the whole piece at uneven steps of about `spacing` metres. */
function alongEdge(spacing: number, visit: (z: number) => void): void {
  // Steps vary by a fifth either way: a spacing of 5.2 gives 4.16 to 6.24 m. The spacing must be
  // above zero or the loop won't end.
  for (let z = -randRange(0.5, 2); z > 0.5 - CHUNK_LENGTH; z -= spacing * randRange(0.8, 1.2)) visit(z);
}

function plantPine(piece: PieceContext, side: Side, z: number, setBack: Range, sizes: Range): void {
  // A large tree is pushed back when its branches would reach the road: size 1.5 needs 3.3 m, so a
  // wanted 3 m becomes 3.3.
  const [wanted, size] = [randRange(...setBack), randRange(...sizes)];
  addSmallPine(piece, side * (piece.emax(side) + Math.max(wanted, PINE_REACH_M * size)), z, size);
}

function addShrub({ b, K, emax }: PieceContext, side: Side): void {
  const x = side * (emax(side) + randRange(4.5, 6));
  withAmbiente(b, 'arvores', () =>
    addTiered(b, sceneryShapes().shrub, K.pine, [x, 1.14, -randRange(3, 45)], { scale: 2.4 }),
  );
}

/** Ground that stayed level would cover the lights of the plain. */
function addPassGround(piece: PieceContext, side: Side, isView: boolean): void {
  const { b, k, K, emax } = piece;
  const { viewBrink, forestBrink, runM, floorY } = FALL;
  if (isView) {
    // The grass begins a metre inside the edge so that no gap shows beside the road. The slope
    // then falls from 3 to 83 m, and addPassTrees works out its heights from the same numbers.
    addEdgeStrip(piece, side, K.grass, { from: -1, to: viewBrink, y: GROUND.y });
    addEdgeStrip(piece, side, K.pine, { from: viewBrink, to: viewBrink + runM, y: GROUND.y, outerY: floorY });
    return;
  }
  // These are measured from the centre, so the brink runs straight even where the edge of the road
  // does not. On the left they are -56 and -136.
  const [brinkX, footX] = [side * forestBrink, side * (forestBrink + runM)];
  addGround(piece, k.ground, 0, brinkX);
  b.add(groundStrip(brinkX, GROUND.y, GROUND.y, footX, floorY, floorY), K.pine, [0, 0, 0]);
  // The flank of the spur that closes a viewpoint; anywhere else it lies under the ground of the chunk before.
  const inner: Point[] = [
    [side * emax(side), floorY, -floorY],
    [side * emax(side), GROUND.y, 0],
  ];
  const outer: Point[] = [
    [footX, floorY, 0],
    [brinkX, GROUND.y, 0],
  ];
  // The corners go in from left to right as seen by x. On the left side the outer pair has the
  // smaller x, so the pairs swap; without this the face would be turned the other way there.
  const [left, right] = side < 0 ? [outer, inner] : [inner, outer];
  b.add(markNoSlice(groundQuad(left[0], right[0], left[1], right[1])), K.pine, [0, 0, 0]);
}

function addPassTrees(piece: PieceContext, side: Side, isView: boolean): void {
  const { b, K, low } = piece;
  const count = isView ? (low ? 1 : 2) : low ? 2 : 5;
  for (let n = 0; n < count; n++) {
    const setBack = isView ? randRange(40, 80) : randRange(9, 45);
    // Trees in a view stand on the slope, so their foot follows it: a setback of 43 m is halfway
    // down, at -31. The range of 40 to 80 must stay between the brink at 3 and the foot at 83.
    const groundY = isView ? (FALL.floorY * (setBack - FALL.viewBrink)) / FALL.runM : 0;
    const [x, z] = [side * (piece.emax(side) + setBack), -randRange(2, 46)];
    if (n % 2 === 0) {
      addTallPine(piece, x, z, randRange(0.9, 1.4), groundY);
    } else {
      const pose = { scale: randRange(1.2, 1.9), yaw: randRange(0, 3) };
      // The origin rises with the size of the tree and is then sunk by half a metre: scale 1.2 on
      // level ground gives 3.7.
      const y = groundY + 3.5 * pose.scale - 0.5;
      withAmbiente(b, 'arvores', () => addTiered(b, sceneryShapes().conifer, K.pine, [x, y, z], pose));
    }
  }
}

function addPlainLights(piece: PieceContext, side: number, count: number, aheadM: number): void {
  for (let n = 0; n < count; n++) {
    // The lights float between 2 and 24 m above the floor of the plain at -62; a lower one would
    // be hidden by it.
    addValleyLight(piece, [side * randRange(90, 340), randRange(-60, -38), -randRange(0, aheadM)], 0.9);
  }
}

/** None stands in the view. Those of a pass reach down to the plain, as a viewpoint shows their feet. */
function addRidges(piece: PieceContext, viewSide = 0): void {
  if (piece.low) return;
  for (const side of SIDES) {
    // The left has a ridge in each variant, the right in variant 2 alone, and the side of a view
    // none.
    if (side === viewSide || (side > 0 && piece.c.variant !== 2)) continue;
    const [x, z] = [side * randRange(150, 260), -randRange(0, CHUNK_LENGTH)];
    addHill(piece, x, z, randRange(70, 110), randRange(110, 190), { rootM: piece.isPass ? -FALL.floorY : 0 });
  }
}
