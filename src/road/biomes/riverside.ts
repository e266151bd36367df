/** The riverside freeway: a canal with towers across it on the left, warehouses on the right, gantries and bridges. */
import { randRange } from '@/base/maths';
import { lightPoolDisc } from '@/render/effects/groundLights';
import { GROUND, lightStreak, MID_Z } from '@/road/chunk/roadShapes';
import { addBarrier, addLampPost } from '@/road/pieces/barriers';
import type { BuildingPlot } from '@/road/pieces/buildings';
import type { PieceContext } from '@/road/pieces/pieceContext';
import { addGround, addPieceOverpass, addPlainBuilding } from '@/road/pieces/pieceScenery';
import { withAmbiente } from '@/scenery/ambiente';
import type { Point } from '@/scenery/chunk/ChunkBuilder';
import { FACES_NO_BOTTOM, FACES_SIDES } from '@/scenery/chunk/sizedBox';
import { DIRECTION_SIGNS, STORE_SIGNS, signAtlasPlane } from '@/scenery/kit/signAtlas';
import { type Range, SIDES, type Side } from '@/track/routeModel';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import { addEdgeStrip } from './edgeStrips';

/** Metres outside the left edge, and the level of the water. */
const RIVER = { bank: 0.7, water: 6.8, quay: 76.8, farLand: 300.8, waterY: -3.2 } as const;
/** Turns the bright end of a streak toward the far bank, and its tail toward the road behind. */
const REFLECTION_YAW = 0.7 - Math.PI;
/** In the river, and under both ends of the deck. */
const BRIDGE_PIERS_X = [-109, -72, -40, 58, 109];
/**
 * Signs 7 m wide centred 3.6 m from the middle run from 0.1 to 7.1 m, which leaves 0.2 m between
 * the two.
 */
const GANTRY = { postOffset: 0.9, beamY: 9.8, signWidth: 7, signHeight: 1.75, signX: 3.6 } as const;

export function decorateRiverside(piece: PieceContext): void {
  const { k, K, c, low } = piece;
  for (const side of SIDES) addBarrier(piece, side, 'tall');
  addLampPost(piece, c.even ? -1 : 1, { z: 0, warm: false, height: 10, reach: 0.4 });

  addRiver(piece);
  // The setback starts at 80.8 m, 4 m behind the quay line at 76.8, so the towers stand on the far
  // land and not in the water. Each plot goes straight on to addReflections, which needs its z.
  for (let towers = low ? 1 : 2; towers > 0; towers--) {
    addReflections(piece, addTower(piece, -1, { setBack: [80.8, 120.8], along: [8, 40], height: [25, low ? 45 : 75] }));
  }

  // The ground starts at the right half of the road because the left belongs to the canal, whose
  // surface lies at -3.2 and would vanish under a level plane.
  addGround(piece, k.dark, ROAD_HALF_WIDTH, GROUND.width / 2);
  addEdgeStrip(piece, 1, K.grass, { from: 1, to: 10, y: 0.05 });
  withAmbiente(piece.b, 'predios', () => addWarehouse(piece));
  // With low scenery just variant 0 keeps a tower on this side.
  if (!low || c.variant === 0) addTower(piece, 1, { setBack: [45, 80], along: [10, 38], height: [30, 70] });

  if (c.role === 'gantry') addDirectionGantry(piece);
  if (c.role === 'bridgeR' || c.role === 'bridgeL') addRiverBridge(piece);
}

/**
 * The piers are 16 m high and centred at 3.8, so they run from -4.2 to 11.8: the feet end a metre
 * below the water. Raising RIVER.waterY is harmless to them, but lowering it by more than a metre
 * would show them floating.
 */
function addRiverBridge(piece: PieceContext): void {
  addPieceOverpass(piece, MID_Z, 16);
  for (const x of BRIDGE_PIERS_X) piece.b.box([2, 16, 12], piece.k.concrete, [x, 3.8, MID_Z], { faces: FACES_SIDES });
}

function addRiver(piece: PieceContext): void {
  const { k } = piece;
  const { bank, water, quay, farLand, waterY } = RIVER;
  // The bank slopes from 0.1 down to -3.3 and ends 0.2 m past the start of the water. It thus dips
  // just under the surface at -3.2, and no gap opens along the waterline.
  addEdgeStrip(piece, -1, k.concrete, { from: bank, to: water + 0.2, y: 0.1, outerY: waterY - 0.1 });
  addEdgeStrip(piece, -1, k.sea, { from: water, to: quay, y: waterY, repeat: [10, 1.6] });
  // Centred on the seam with a width of 1.2, the quay wall covers the joint of water and far land.
  // It rises from the water at -3.2 to 0.8, which is 0.4 above the land behind it.
  piece.rail(-1, k.concrete, { offset: quay, width: 1.2, height: 4, y: -1.2 });
  addEdgeStrip(piece, -1, k.dark, { from: quay, to: farLand, y: 0.4 });
}

/**
 * Draws a plot within the given ranges, builds it and hands it back, so that a caller can line up
 * other things with the same random position. The distance counts from the centre of the road,
 * hence the added emax.
 */
function addTower(
  piece: PieceContext,
  side: Side,
  ranges: { setBack: Range; along: Range; height: Range },
): BuildingPlot {
  const plot = {
    side,
    distance: piece.emax(side) + randRange(...ranges.setBack),
    z: -randRange(...ranges.along),
    depth: randRange(14, 22),
    width: randRange(14, 22),
    height: randRange(...ranges.height),
  };
  addPlainBuilding(piece, plot);
  return plot;
}

/** The windows of a tower across the river, drawn out over the water toward the driver. */
function addReflections({ b, K, emax }: PieceContext, tower: BuildingPlot): void {
  // The streaks lie 22 m short of the quay and 0.05 above the water, so the two surfaces don't
  // flicker. A tower at z -20 gets them at 4, 11 and 18, on the driver's side of it.
  withAmbiente(b, 'beira', () => {
    for (const [n, light] of [K.warmStreak, K.coldStreak, K.warmStreak].entries()) {
      const at: Point = [-(emax(-1) + RIVER.quay - 22), RIVER.waterY + 0.05, tower.z + 24 + 7 * n];
      b.add(lightStreak(3, 60), light, at, { yaw: REFLECTION_YAW });
    }
  });
}

function addWarehouse({ b, k, K, emax }: PieceContext): void {
  const [height, length] = [randRange(6, 10), randRange(20, 34)];
  const [x, z] = [emax(1) + 24, -randRange(14, 34)];
  // The front wall faces the road, 9 m nearer than the centre of the 18 m box. The door sits off
  // centre toward the driver: a length of 30 at z -20 puts it at -14. Glow strip and door stand a
  // few centimetres proud of the wall, or they would flicker against it.
  const [frontX, doorZ] = [x - 9, z + 0.2 * length];
  b.box([18, height, length], K.shed, [x, height / 2, z], { faces: FACES_NO_BOTTOM });
  b.box([18.6, 0.35, length + 0.6], k.dark, [x, height + 0.1, z]);
  b.box([0.06, 0.5, 0.7 * length], K.shopGlow[1], [frontX - 0.03, height - 1.2, z]);
  b.box([0.08, 4.2, 4.6], k.dark, [frontX - 0.02, 2.1, doorZ]);
  b.box([0.5, 0.12, 0.4], K.warmHead, [frontX - 0.3, 4.6, doorZ]);
  b.add(lightPoolDisc(6, 6), K.warmPool, [frontX - 2, 0.03, doorZ]);
}

function addDirectionGantry({ b, k, K, emax }: PieceContext): void {
  const { postOffset, beamY, signWidth, signHeight, signX } = GANTRY;
  // The two edges may lie at different distances, so the beam is centred between the posts and not
  // on the road. Edges at 8 and 10 m give posts at -8.9 and 10.9, and a beam of 19.8 m centred at
  // 1.
  const [left, right] = [emax(-1) + postOffset, emax(1) + postOffset];
  const firstSign = Math.floor(randRange(0, DIRECTION_SIGNS.length));
  b.box([left + right, 0.5, 0.5], k.metal, [(right - left) / 2, beamY, MID_Z]);
  SIDES.forEach((side, n) => {
    // In the atlas the direction signs follow the shop names.
    const cell = STORE_SIGNS.length + ((firstSign + n) % DIRECTION_SIGNS.length);
    b.box([0.4, 10.3, 0.4], k.metal, [side * (emax(side) + postOffset), 5.15, MID_Z]);
    // The lower edge of a sign is at 9.95, just under the top of the beam at 10.05. The plane
    // stands 0.05 in front of the beam, on the side from which the driver comes.
    b.add(signAtlasPlane(cell, signWidth, signHeight), K.atlas, [side * signX, 10.825, MID_Z + 0.3]);
  });
}
