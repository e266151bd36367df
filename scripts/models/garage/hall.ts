// The showroom's hall: 47 m of ribbed wall, columns with a line of light, beams overhead, and a polished floor. What a
// player looks at from one place is a bay of 7 m; the room runs out into the dark at its ends and towards the viewer.
import { BufferGeometry, Color, Float32BufferAttribute, MathUtils, PlaneGeometry, Vector3 } from 'three';
import type { Point } from '@/scenery/chunk/ChunkBuilder';
import { CORNER_SPACING, CORNERS } from '@/scenery/stages/garage/garageCorners';
import { BakedLight, type Lamp } from '../bench/BakedLight';
import { DIM_LAMP, type Finish, finish, LAMP, type Model, type Piece } from '../bench/Model';
import { block, chevrons, drum, lying, plainBox, plate, shapeOf, spread } from '../bench/shapes';

/** What the stage's floor continues beyond the hall. */
export const HALL = { left: -6, right: 41, back: -4.2, front: 8, height: 5.2 } as const;
export const BAYS = Object.values(CORNERS).map(({ index, colour }) => ({ x: index * CORNER_SPACING, colour }));

const COLUMNS = [...BAYS.map(({ x }) => x - CORNER_SPACING / 2), HALL.right - 2.5];
const RIB = { width: 0.34, depth: 0.05, rows: 9 } as const;
const PLINTH = { height: 0.34, depth: 0.12, stripe: 0.42 } as const;
const WALL_FOOT = PLINTH.height;
const WALL_TOP = 4.7;

const STREAK = { width: 0.2, length: 2.6, power: 6 } as const;

const WALL = finish(0x5c6272, 'paint');
const IRON = finish(0x3a3d48, 'iron');
const FLOOR = finish(0x43454f, 'concrete');
const HAZARD = { yellow: finish(0xe9a81c, 'paint'), black: finish(0x15161b, 'paint') };

/** A ribbed sheet, with a row of vertices often enough for the light to fall off down the wall. */
function ribbedWall(): BufferGeometry {
  const profile: [number, number][] = [];
  for (let x: number = HALL.left; x < HALL.right; x += RIB.width) {
    profile.push(
      [x, 0],
      [x + 0.42 * RIB.width, 0],
      [x + 0.5 * RIB.width, RIB.depth],
      [x + 0.92 * RIB.width, RIB.depth],
    );
  }
  const heights = spread(WALL_FOOT, WALL_TOP, RIB.rows + 1);
  const corners: number[] = [];
  const z = HALL.back + 0.05;
  for (let n = 1; n < profile.length; n++) {
    const [[x0, out0], [x1, out1]] = [profile[n - 1], profile[n]];
    for (let row = 1; row < heights.length; row++) {
      const [low, high] = [heights[row - 1], heights[row]];
      const [a, b, c, d] = [
        [x0, low, z + out0],
        [x1, low, z + out1],
        [x1, high, z + out1],
        [x0, high, z + out0],
      ];
      corners.push(...a, ...b, ...c, ...a, ...c, ...d);
    }
  }
  return new BufferGeometry().setAttribute('position', new Float32BufferAttribute(corners, 3));
}

/** Slanting stripes along the foot of the wall, as at the kerb of a loading bay. */
function addPlinth(hall: Model): void {
  const length = HALL.right - HALL.left;
  const front = HALL.back + PLINTH.depth + 0.05;
  hall.add(
    plainBox(
      [length, PLINTH.height, PLINTH.depth],
      [HALL.left + length / 2, PLINTH.height / 2, front - PLINTH.depth / 2],
    ),
    IRON,
  );
  const [low, high, step] = [0.14, 0.27, PLINTH.stripe / 2];
  let stripe = 0;
  for (let x: number = HALL.left; x < HALL.right - 1; x += step) {
    const quad = plate(
      shapeOf([
        [x, low],
        [x + step, low],
        [x + step + 0.13, high],
        [x + 0.13, high],
      ]),
      0.006,
      0.0005,
      1,
    );
    hall.add(quad, stripe++ % 2 === 0 ? HAZARD.yellow : HAZARD.black, [0, 0, front + 0.006]);
  }
  hall.add(plainBox([length, 0.02, 0.02], [HALL.left + length / 2, PLINTH.height + 0.015, front - 0.02]), DIM_LAMP);
}

function addColumn(hall: Model, x: number): void {
  const z = HALL.back + 0.36;
  const details = hall.fixedPart('hi_coluna');
  hall.add(block([0.46, HALL.height, 0.1], [x, HALL.height / 2, z - 0.16], 0.02), IRON);
  hall.add(block([0.46, HALL.height, 0.07], [x, HALL.height / 2, z + 0.16], 0.02), IRON);
  hall.add(block([0.16, HALL.height, 0.3], [x, HALL.height / 2, z], 0.01), IRON);
  hall.add(block([0.66, 0.05, 0.56], [x, 0.025, z], 0.015), IRON);
  hall.add(block([0.05, 3.5, 0.02], [x, 2.35, z + 0.2], 0.006), LAMP);
  for (const y of [0.52, 4.2]) hall.add(block([0.12, 0.07, 0.04], [x, y, z + 0.21], 0.012), finish(0x8a90a0, 'steel'));
  for (const side of [-0.25, 0.25]) {
    for (const bolt of [-0.2, 0.2])
      details.add(drum(0.022, 0.03, 6, 0.004), finish(0x9aa0ae, 'steel'), [x + side, 0.06, z + bolt]);
  }
}

/** Beams over every column, with pipes and lines of light that run the whole length. */
function addCeiling(hall: Model): void {
  const length = HALL.right - HALL.left;
  const middle = HALL.left + length / 2;
  const roof = new PlaneGeometry(length, 8, 60, 10).rotateX(Math.PI / 2).translate(middle, HALL.height, HALL.back + 4);
  hall.add(roof, finish(0x2a2c36, 'paint'));
  for (const x of COLUMNS) {
    hall.add(block([0.24, 0.34, 7.6], [x, HALL.height - 0.2, HALL.back + 4], 0.02), IRON);
    hall.add(block([0.34, 0.04, 7.6], [x, HALL.height - 0.38, HALL.back + 4], 0.01), IRON);
  }
  for (const [z, y] of [
    [-2.4, 4.62],
    [0.4, 4.7],
  ]) {
    hall.add(plainBox([length, 0.07, 0.16], [middle, y + 0.06, z]), IRON);
    for (const { x } of BAYS) hall.add(block([5.2, 0.035, 0.07], [x, y, z], 0.01), LAMP);
  }
  const details = hall.fixedPart('hi_dutos');
  details.add(lying(drum(0.16, length, 16, 0.02)), finish(0x8b91a0, 'steel'), [middle, 4.45, -3.5]);
  details.add(lying(drum(0.035, length, 8, 0.005)), finish(0xb83a2e, 'paint'), [middle, 4.25, -3.72]);
  for (const x of spread(HALL.left + 1, HALL.right - 1, 24)) {
    details.add(lying(drum(0.175, 0.05, 16, 0.008)), IRON, [x, 4.45, -3.5]);
  }
}

/** Short walls at both ends, which the camera sees when a car is looked over from its side. */
function addEnds(hall: Model): void {
  const depth = 4.6;
  for (const [x, inwards] of [
    [HALL.left, 1],
    [HALL.right, -1],
  ] as const) {
    const wall = new PlaneGeometry(depth, HALL.height, 12, 10).rotateY((inwards * Math.PI) / 2);
    hall.add(wall, WALL, [x + 0.02 * inwards, HALL.height / 2, HALL.back + depth / 2]);
    hall.add(block([0.34, HALL.height, 0.34], [x - 0.1 * inwards, HALL.height / 2, HALL.back + depth], 0.03), IRON);
    hall.add(block([0.05, 3.5, 0.02], [x - 0.1 * inwards, 2.35, HALL.back + depth + 0.18], 0.006), LAMP);
    for (const [n, arrow] of chevrons(0.9).entries()) {
      const sign = plate(arrow, 0.03, 0.008)
        .translate(-1.1, 0, 0)
        .rotateY((inwards * Math.PI) / 2);
      hall.add(sign, n === 2 ? LAMP : DIM_LAMP, [x + 0.06 * inwards, 2.9, HALL.back + depth / 2]);
    }
  }
}

/** The room runs out into the dark towards the viewer, so that no edge of it is ever seen. */
const presence = (z: number) => 1 - MathUtils.smoothstep(z, 0.6, 3.6);

/** Sodium light down the wall, white light where the goods stand, and the corner's own colour from below. */
function lampsOf({ x, colour }: (typeof BAYS)[number]): Lamp[] {
  const spot = (dx: number, z: number, towards: Point, power: number, tint: number): Lamp => ({
    at: [x + dx, 4.5, z],
    colour: tint,
    power,
    towards,
    focus: 9,
  });
  return [
    ...[-2.2, 0, 2.2].map((dx) => spot(dx, -2.7, [0, -1, -0.5], 16, 0xffc98a)),
    spot(0, 0.4, [0, -1, -0.12], 26, 0xfff4e6),
    ...[-2.4, 0, 2.4].map((dx): Lamp => ({ at: [x + dx, 0.55, -3.3], colour, power: 1.5 })),
  ];
}

/** How near a point of the floor is to the edge, where the game goes on with the floor's mean colour. */
function edgeShare(x: number, z: number): number {
  const inside = Math.min(x - HALL.left, HALL.right - x, HALL.front - z);
  return 1 - MathUtils.smoothstep(inside, 0, 3);
}

/** The floor is polished: every column's line of light runs towards the viewer in it. */
function streaksAt({ x, z }: Vector3): Color {
  const streak = new Color(0x8b3dff);
  const nearest = Math.min(...COLUMNS.map((column) => Math.abs(column - x)));
  return streak.multiplyScalar(
    STREAK.power * Math.exp(-((nearest / STREAK.width) ** 2) - (z - HALL.back) / STREAK.length),
  );
}

class HallLight extends BakedLight {
  private readonly floorMean = new Color();

  override at(point: Vector3, normal: Vector3): Color {
    const light = super.at(point, normal);
    const isFloor = point.y === 0 && normal.y > 0.99;
    if (isFloor) light.add(streaksAt(point));
    return isFloor ? light.lerp(this.floorMean, edgeShare(point.x, point.z)) : light.multiplyScalar(presence(point.z));
  }

  /** The mean with its own edge included, which is why the edge counts for nothing here. */
  measureFloor(floor: BufferGeometry): void {
    const { position } = floor.attributes;
    const up = new Vector3(0, 1, 0);
    let weight = 0;
    for (let vertex = 0; vertex < position.count; vertex++) {
      const point = new Vector3().fromBufferAttribute(position, vertex);
      const share = 1 - edgeShare(point.x, point.z);
      this.floorMean.add(super.at(point, up).multiplyScalar(share));
      weight += share;
    }
    this.floorMean.multiplyScalar(1 / weight);
  }
}

export function lightHall(pieces: readonly Piece[]): BakedLight {
  const solid = pieces.flatMap(({ shape, surface }) => (surface ? shape : []));
  const light = new HallLight(solid, 1.6, 0.34);
  light.lamps.push(...BAYS.flatMap(lampsOf));
  light.lamps.push(...COLUMNS.map((x): Lamp => ({ at: [x, 2.3, -3.4], colour: 0x9a6cff, power: 0.9 })));
  light.measureFloor(floorPlane());
  return light;
}

/** A road painter's work: a box for each car, and its number. */
function addMarkings(hall: Model): void {
  const paint: Finish = finish(0xdfe2ea, 'paint');
  const details = hall.fixedPart('hi_faixas');
  for (const x of COLUMNS.slice(0, -1)) {
    for (const z of spread(-2.9, 1.7, 10)) details.add(plainBox([0.09, 0.004, 0.5], [x, 0.002, z]), paint);
  }
}

export function addHall(hall: Model): void {
  hall.add(ribbedWall(), WALL);
  addPlinth(hall);
  for (const x of COLUMNS) addColumn(hall, x);
  addCeiling(hall);
  addEnds(hall);
  addMarkings(hall);
  hall.fixedPart('piso').add(floorPlane(), FLOOR);
}

/** Closer meshed where the columns are mirrored. */
function floorPlane(): BufferGeometry {
  const across: number[] = [HALL.left, HALL.right];
  for (const { x } of BAYS) across.push(...spread(x - 2.8, x + 2.8, 9));
  for (const x of COLUMNS) across.push(...[-0.42, -0.28, -0.14, 0, 0.14, 0.28, 0.42].map((dx) => x + dx));
  const xs = [...new Set(across.filter((x) => x >= HALL.left && x <= HALL.right))].sort((a, b) => a - b);
  const zs = spread(HALL.back, HALL.front, 25);
  const shape = new PlaneGeometry(1, 1, xs.length - 1, zs.length - 1);
  shape.attributes.position.array.set(zs.flatMap((z) => xs.flatMap((x) => [x, 0, z])));
  return shape;
}
