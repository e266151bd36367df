/** What is seen from the bridge across the bay: a city on the left, a refinery on the right, their lights in the water. */
import { CylinderGeometry } from 'three';
import { randRange } from '@/base/maths';
import type { PieceContext } from '@/road/pieces/pieceContext';
import { bridgeKit } from '@/road/stretches/stretchKits';
import { withAmbiente } from '@/scenery/ambiente';
import type { Point } from '@/scenery/chunk/ChunkBuilder';
import { BOX_FACE, FACES_SIDES } from '@/scenery/chunk/sizedBox';
import { flatPlane, markNoSlice } from '@/scenery/kit/kitGeometry';
import { CHUNK_LENGTH } from '@/track/routeModel';

/** The level of the bay, with the land at 0. */
export const BRIDGE_WATER_Y = -6;

/**
 * Distances from x = 0 on either side. The city takes them negated, so its blocks stand between
 * -170 and -320.
 */
const SHORE_X = [170, 320] as const;
const REFLECTION_LENGTH_M = 120;
/**
 * Upper bounds for a single draw between 0 and 1, tested in this order: 0.3 gives a tank, 0.6 a
 * chimney, and 0.8 or more the mast with a cone on top.
 */
const PLANT_BELOW = { tank: 0.4, chimney: 0.8 } as const;

interface Reflection {
  x: number;
  z: number;
  width: number;
  length: number;
  warm: boolean;
}

/** A streak on the water that reaches from a light at `z` toward the viewer. */
export function addWaterReflection({ b }: PieceContext, { x, z, width, length, warm }: Reflection): void {
  const { reflexoQuente, reflexoFrio } = bridgeKit();
  // The plane is placed by its middle: for a light at z = -20 and a length of 120 it is centred on
  // 40 and runs from -20 to 100. The 0.05 lifts it just clear of the water's level.
  b.add(flatPlane(width, length), warm ? reflexoQuente : reflexoFrio, [x, BRIDGE_WATER_Y + 0.05, z + length / 2]);
}

export function addFarShore(piece: PieceContext, onLand: boolean): void {
  const { b, low } = piece;
  // The builder has to run first, because the width it returns sizes the streak. On land the foot
  // is at 0 and that width goes unused.
  const place = (side: number, build: (piece: PieceContext, foot: Point) => number) =>
    withAmbiente(b, 'predios', () => {
      const [x, z] = [side * randRange(...SHORE_X), -randRange(0, CHUNK_LENGTH)];
      const width = build(piece, [x, onLand ? 0 : BRIDGE_WATER_Y, z]);
      if (!onLand) addWaterReflection(piece, { x, z, width, length: REFLECTION_LENGTH_M, warm: true });
    });
  for (let blocks = low ? 2 : 4; blocks > 0; blocks--) place(-1, addCityBlock);
  for (let plants = low ? 1 : 3; plants > 0; plants--) place(1, addPlant);
}

/** Answers the width of its reflection, as `addPlant` does. */
function addCityBlock({ b, K }: PieceContext, [x, y, z]: Point): number {
  const { predio, janelas, janelasFrias } = bridgeKit();
  const [height, size] = [randRange(30, 110), randRange(14, 30)];
  b.box([size, height, size], predio, [x, y + height / 2, z], { faces: FACES_SIDES });
  for (let windows = 6; windows > 0; windows--) {
    const glow = randRange(0, 1) < 0.7 ? janelas : janelasFrias;
    // The window's middle strays at most a third of `size` and its half width is 0.15, so it stays
    // on the wall: at size 30 it reaches 14.5 of the 15 m to the corner.
    const at: Point = [x + randRange(-size / 3, size / 3), y + randRange(4, height - 3), z + size / 2 + 0.15];
    b.box([0.3 * size, 1.2, 0.2], glow, at, { faces: BOX_FACE.pz });
  }
  b.box([0.8, 0.8, 0.8], K.red, [x, y + height + 0.4, z]);
  return size / 2;
}

function addPlant({ b, k, K }: PieceContext, [x, y, z]: Point): number {
  const { tanque, tocha } = bridgeKit();
  const kind = randRange(0, 1);
  if (kind < PLANT_BELOW.tank) {
    const [radius, height] = [randRange(8, 14), randRange(10, 16)];
    b.add(markNoSlice(new CylinderGeometry(radius, radius, height, 14)), tanque, [x, y + height / 2, z]);
  } else if (kind < PLANT_BELOW.chimney) {
    const height = randRange(50, 90);
    b.add(new CylinderGeometry(1.6, 2.6, height, 10, 1, true), tanque, [x, y + height / 2, z]);
    // Halfway up, the chimney's radius is 2.1, between 2.6 at the foot and 1.6 at the top, so a
    // lamp centred 2.2 m out sits half sunk in the wall.
    b.box([0.9, 0.9, 0.9], K.red, [x, y + height / 2, z + 2.2]);
    b.box([0.9, 0.9, 0.9], K.red, [x, y + height + 0.5, z]);
  } else {
    b.box([0.8, 40, 0.8], k.dark, [x, y + 20, z]);
    // The cone is 5 m high and centred at 42.5, so its base rests on the top of the 40 m mast.
    b.add(new CylinderGeometry(0, 1.4, 5, 6), tocha, [x, y + 42.5, z]);
  }
  for (let lights = 5; lights > 0; lights--) {
    const head = randRange(0, 1) < 0.6 ? K.warmHead : K.coldHead;
    b.box([0.8, 0.8, 0.8], head, [x + randRange(-30, 30), y + randRange(3, 25), z + randRange(-20, 20)]);
  }
  return 6;
}
