// The hall in which containers are opened: a night warehouse with freight stacked along its back wall, a shutter in the
// middle, and an empty floor where the bays stand. It runs out into the dark on all other sides.
import { type BufferGeometry, MathUtils, PlaneGeometry, type Vector3 } from 'three';
import { BakedLight, type Lamp } from '../bench/BakedLight';
import { lettering } from '../bench/lettering';
import { DIM_LAMP, finish, LAMP, Model, type Piece } from '../bench/Model';
import { block, chevrons, corrugated, drum, lying, plainBox, plate, SIDES, spread } from '../bench/shapes';

/** Every camera of the hall looks from the front at the origin, and the bays stand no farther back than -3.6. */
const HALL = { side: 14, back: -7, front: 9, height: 5 } as const;
/**
 * Spaced 5.2 apart, which places the columns between the stacks at 5.2 and 10.4 and on either side
 * of the shutter. The lamps of lightWarehouse use the same list.
 */
const COLUMNS = [-13, -7.8, -2.6, 2.6, 7.8, 13];
const SHUTTER = { width: 4.4, height: 3 } as const;

const WALL = finish(0x565c6c, 'paint');
const IRON = finish(0x3a3d48, 'iron');
const STEEL = finish(0x8a90a0, 'steel');
const FLOOR = finish(0x4a4b55, 'concrete');
const YELLOW = finish(0xe9a81c, 'paint');
const BLACK = finish(0x15161b, 'paint');
/** Old paint: what stands in the bays is to be read first. */
const WHITE = finish(0x8d92a3, 'paint');
const CARDBOARD = finish([0xa87b4c, 0x97703f, 0xb58856], 'paper');

/** From left to right, and the upper row standing on the lower one. */
// biome-ignore format: a table
const STACK: readonly { x: number; row: number; colour: number }[] = [
  { x: -10.4, row: 0, colour: 0x2c5d8f }, { x: -10.7, row: 1, colour: 0x7a3f2a },
  { x: -5.2,  row: 0, colour: 0x55309c }, { x: -5,    row: 1, colour: 0x2a6a62 },
  { x: 5.2,   row: 0, colour: 0x8a4a22 }, { x: 5.4,   row: 1, colour: 0x4a2391 },
  { x: 10.4,  row: 0, colour: 0x2a6a62 }, { x: 10.1,  row: 1, colour: 0x39415a },
];
const FREIGHT = { length: 4.3, height: 1.72, depth: 1.5 } as const;

function addFreight(hall: Model, { x, row, colour }: (typeof STACK)[number]): void {
  const { length, height, depth } = FREIGHT;
  const [sheet, frame] = [finish(colour, 'paint'), finish(colour, 'iron')];
  // The lower row has its middle at 0.86, the upper at 2.58. The front is at -7 + 0.3 + 1.5 =
  // -5.2, behind the columns, whose feet begin at -5.08.
  const [y, front] = [height * (row + 0.5), HALL.back + 0.3 + depth];
  hall.add(corrugated(length - 0.2, height - 0.2, { pitch: 0.24, depth: 0.05, rows: 4 }), sheet, [x, y, front - 0.07]);
  // side means left and right for the posts and the end sheets, but up and down for the rails.
  // Neither a back nor a bottom is modelled.
  for (const side of SIDES) {
    hall.add(block([0.13, height - 0.02, 0.13], [x + side * (length / 2 - 0.065), y, front - 0.065], 0.015), frame);
    hall.add(block([length, 0.12, 0.12], [x, y + side * (height / 2 - 0.07), front - 0.06], 0.015), frame);
    hall.add(plainBox([0.02, height - 0.05, depth], [x + side * (length / 2 - 0.01), y, front - depth / 2]), sheet);
  }
  hall.add(plainBox([length, 0.02, depth], [x, y + height / 2 - 0.02, front - depth / 2]), sheet);
  hall.add(lettering('CORVENA', 0.42, [x, y + 0.1, front + 0.004]), WHITE);
  for (const arrow of chevrons(0.2, 5))
    hall.add(plate(arrow, 0.004, 0.0005, 1), WHITE, [x - 0.36, y - 0.42, front + 0.006]);
}

function addShutter(hall: Model): void {
  const { width, height } = SHUTTER;
  const front = HALL.back + 0.16;
  // Fifteen slats between 0.12 and 2.9 are about 0.199 apart, and each is 0.19 high, so a thin
  // dark joint remains between them.
  for (const y of spread(0.12, height - 0.1, 15)) hall.add(block([width, 0.19, 0.05], [0, y, front], 0.02), STEEL);
  for (const side of SIDES) {
    hall.add(block([0.2, height + 0.1, 0.22], [side * (width / 2 + 0.1), height / 2, front + 0.04], 0.02), IRON);
    hall.add(plainBox([0.035, height, 0.02], [side * (width / 2 + 0.1), height / 2, front + 0.16]), LAMP);
  }
  hall.add(block([width + 0.5, 0.42, 0.42], [0, height + 0.22, front + 0.12], 0.04), IRON);
  for (const arrow of chevrons(0.2, 7)) hall.add(plate(arrow, 0.02, 0.003), LAMP, [-0.5, height + 0.22, front + 0.345]);
  // Sixteen stripes, their middles about 0.275 apart and each 0.28 wide, overlap a little and
  // leave no gap. The outer ones end exactly at the edges of the shutter.
  for (const [n, x] of spread(-width / 2 + 0.14, width / 2 - 0.14, 16).entries()) {
    hall.add(plainBox([0.28, 0.11, 0.01], [x, 0.12, front + 0.03]), n % 2 ? YELLOW : BLACK);
  }
}

function addColumn(hall: Model, x: number): void {
  const z = HALL.back + 2.15;
  // These are the two flanges of a steel beam; the narrow block after them is the web that joins
  // them.
  for (const side of SIDES)
    hall.add(block([0.36, HALL.height, 0.06], [x, HALL.height / 2, z + 0.13 * side], 0.012), IRON);
  hall.add(block([0.08, HALL.height, 0.24], [x, HALL.height / 2, z], 0.008), IRON);
  hall.add(block([0.56, 0.05, 0.46], [x, 0.025, z], 0.012), IRON);
  // The strip runs from 0.45 to 3.45, its foot hidden by the yellow base. It only looks lit: the
  // violet lamp near it in lightWarehouse gives the light, so the two belong together.
  hall.add(plainBox([0.045, 3, 0.02], [x, 1.95, z + 0.17]), LAMP);
  hall.add(block([0.5, 0.5, 0.5], [x, 0.25, z + 0.02], 0.05), YELLOW);
  hall.add(block([0.51, 0.13, 0.51], [x, 0.26, z + 0.02], 0.05), BLACK);
}

/** What stands about in a warehouse, left and right of where the bays are. */
function addClutter(hall: Model): void {
  const clutter = hall.fixedPart('hi_miudezas');
  const stacks = [-12.2, -8.6, -3.6, 3.5, 8.9, 12];
  for (const [n, x] of stacks.entries()) {
    const z = HALL.back + 2.6;
    clutter.add(block([1, 0.1, 0.8], [x, 0.05, z], 0.01), finish(0x7d5a33, 'wood'));
    // The pallets carry 3, 4 and 5 boxes in turn, two to a row. A fifth box stands alone on the
    // left of the third row, and boxes get smaller by 0.04 with each row.
    for (let box = 0; box < 3 + (n % 3); box++) {
      const [row, place] = [Math.floor(box / 2), box % 2];
      const size = 0.42 - 0.04 * row;
      clutter.add(block([size, size * 0.8, size], [x + (place - 0.5) * 0.46, 0.27 + 0.35 * row, z], 0.008), CARDBOARD);
    }
  }
  for (const [x, colour] of [
    [-11, 0xb83a2e],
    [-10.3, 0x2d68b8],
    [7, 0xb83a2e],
    [11, 0x2d68b8],
  ] as const) {
    const barrel = finish(colour, 'paint');
    clutter.add(drum(0.29, 0.86, 20, 0.02), barrel, [x, 0.43, HALL.back + 2.75]);
    for (const y of [0.28, 0.58]) clutter.add(drum(0.3, 0.03, 20, 0.01), barrel, [x, y, HALL.back + 2.75]);
  }
  clutter.add(lying(drum(0.17, 2 * HALL.side, 14, 0.02)), STEEL, [0, 4.3, HALL.back + 0.6]);
}

function floorPlane(): BufferGeometry {
  // The floor is 28 by 16, cut into squares of 0.5. A single large square would have light only at
  // its four corners, and the pools under the lamps and the fading edge would be lost.
  const [width, depth] = [2 * HALL.side, HALL.front - HALL.back];
  return new PlaneGeometry(width, depth, 56, 32).rotateX(-Math.PI / 2).translate(0, 0, HALL.back + depth / 2);
}

function addMarkings(hall: Model): void {
  // Twenty dashes of 0.8, about 1.37 apart, make one line along the back and one along the front
  // of the empty floor.
  for (const z of [-3.95, 3.4]) {
    for (const x of spread(-HALL.side + 1, HALL.side - 1, 20))
      hall.add(plainBox([0.8, 0.004, 0.07], [x, 0.002, z]), YELLOW);
  }
}

/** The room fades out towards its open sides, so that no edge of it is ever seen. */
function presence({ x, z }: Vector3): number {
  // Full up to 10 from the middle and gone at 13.8, just inside the edge at 14. Halfway, at 11.9,
  // half the light is left; the outermost columns at 13 keep about a ninth.
  const aside = 1 - MathUtils.smoothstep(Math.abs(x), HALL.side - 4, HALL.side - 0.2);
  // The factors are multiplied, so darkness on one side is enough. There is none for the back,
  // where the wall closes the room.
  return aside * (1 - MathUtils.smoothstep(z, 4.5, HALL.front - 0.5));
}

class WarehouseLight extends BakedLight {
  override at(point: Vector3, normal: Vector3) {
    // Scaling the finished light, and not each lamp, takes everything to black at the edges,
    // whatever its source.
    return super.at(point, normal).multiplyScalar(presence(point));
  }
}

export function lightWarehouse(pieces: readonly Piece[]): BakedLight {
  // Pieces without a surface are dropped here, since an empty array adds nothing to a flatMap.
  const solid = pieces.flatMap(({ shape, surface }) => (surface ? shape : []));
  const light = new WarehouseLight(solid, 1.6, 0.26);
  // Hangs just below the top of the hall at 5 and leans slightly towards the back wall, so the
  // fronts of what stands there catch light as well.
  const down = (x: number, z: number, power: number, colour: number): Lamp => ({
    at: [x, 4.7, z],
    colour,
    power,
    towards: [0, -1, -0.3],
    focus: 7,
  });
  // Warm lamps in front of the stacks and the shutter, cooler ones over the empty floor, and a
  // weak violet one without a direction at each column.
  light.lamps.push(
    ...[-10.4, -5.2, 0, 5.2, 10.4].map((x) => down(x, HALL.back + 3.4, 17, 0xffc98a)),
    ...[-6.5, 0, 6.5].map((x) => down(x, 1.6, 11, 0xe9e4ff)),
    ...COLUMNS.map((x): Lamp => ({ at: [x, 1.9, HALL.back + 2.7], colour: 0x8b3dff, power: 1.6 })),
  );
  return light;
}

/** Backs and undersides, which no camera of the hall ever sees. */
export const isUnseenInHall = (_middle: Vector3, normal: Vector3) => normal.z < -0.3 || normal.y < -0.9;

export function warehouse(): Model {
  const hall = new Model('galpao');
  const wall = corrugated(2 * HALL.side, HALL.height, { pitch: 0.36, depth: 0.06, rows: 5 });
  hall.add(wall, WALL, [0, HALL.height / 2, HALL.back]);
  for (const freight of STACK) addFreight(hall, freight);
  addShutter(hall);
  for (const x of COLUMNS) addColumn(hall, x);
  // Runs through the columns behind their front flanges, so it seems to pass from one to the next.
  hall.add(plainBox([2 * HALL.side, 0.05, 0.09], [0, 4.2, HALL.back + 2.2]), DIM_LAMP);
  addClutter(hall);
  addMarkings(hall);
  hall.add(floorPlane(), FLOOR);
  return hall;
}
