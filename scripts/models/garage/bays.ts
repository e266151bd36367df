// What stands along the hall's wall, so that each corner of the shop is a place of its own: the house's sign, the
// deposit boxes, the workshop's gate, the wheels, the storeroom's racks and the members' lounge.
import { type BufferGeometry, PlaneGeometry } from 'three';
import { seededRandom } from '@/base/seededGenerators';
import type { Point } from '@/scenery/chunk/ChunkBuilder';
import { raisedLettering } from '../bench/lettering';
import { DIM_LAMP, type Finish, finish, LAMP, type Model } from '../bench/Model';
import {
  block,
  chevrons,
  drum,
  facing,
  lying,
  pipe,
  plainBox,
  plate,
  polygon,
  rectangle,
  ring,
  SIDES,
  shapeOf,
  spread,
  star,
  turned,
} from '../bench/shapes';
import { BAYS, HALL } from './hall';

/**
 * Every bay measures its depth from this plane, so moving it shifts what hangs on the wall, but
 * not the carpet and the posts of the lounge, which have fixed z values.
 */
const WALL_Z = HALL.back + 0.11;
const STEEL = finish(0xaab0bd, 'steel');
const DARK = finish(0x262833, 'paint');
const BLACK = finish(0x17181d, 'rubber');
const GOLD = finish(0xffc247, 'gold');

/**
 * The names follow the order of BAYS. Reordering that list swaps the places of the bays, and with
 * fewer than six entries a name would be undefined and its coordinates NaN.
 */
const [FEATURED, GEMS, CARS, LOOKS, PACKS, MEMBERS] = BAYS.map(({ x }) => x);

/** A flat panel on the wall with a line of light round it. */
function addPanel(hall: Model, [x, y, z]: Point, width: number, height: number, paint: Finish): void {
  hall.add(plate(shapeOf(rectangle(width, height, 0.08, 2)), 0.06, 0.015), paint, [x, y, z + 0.06]);
  // The hole is 0.01 smaller than the panel, so the line of light begins under the panel's edge
  // and no gap opens between them. It shows 0.025 wide all round.
  const frame = shapeOf(rectangle(width + 0.05, height + 0.05, 0.1, 2), [
    rectangle(width - 0.01, height - 0.01, 0.08, 2),
  ]);
  hall.add(plate(frame, 0.03, 0.002), DIM_LAMP, [x, y, z + 0.05]);
}

/** Shallow, since other stages hang their own light before this wall. */
function addSign(hall: Model): void {
  addPanel(hall, [FEATURED, 3.25, WALL_Z], 4.9, 1.25, DARK);
  // The name is moved left of the middle and the arrows right of it, so that together they fill
  // the panel.
  hall.add(raisedLettering('CORVENA', 0.62, [FEATURED - 0.42, 3.25, WALL_Z + 0.06], 0.06), LAMP);
  for (const arrow of chevrons(0.6)) hall.add(plate(arrow, 0.05, 0.012), GOLD, [FEATURED + 1.28, 3.25, WALL_Z + 0.11]);
}

function addDepositBoxes(hall: Model): void {
  const [columns, rows, width, height] = [8, 7, 0.56, 0.42];
  const brass = finish([0xd9a63a, 0xe6b752], 'steel');
  const door = finish([0x6d7687, 0x7a8394], 'steel');
  const details = hall.fixedPart('hi_cofres');
  hall.add(block([columns * width + 0.2, rows * height + 0.2, 0.14], [GEMS, 2.1, WALL_Z + 0.05], 0.03), DARK);
  for (let column = 0; column < columns; column++) {
    for (let row = 0; row < rows; row++) {
      // Counted from the middle of the grid: columns reach 1.96 to either side, and rows run from
      // 0.84 to 3.36 around the centre at 2.1.
      const [x, y] = [GEMS + (column - (columns - 1) / 2) * width, 2.1 + (row - (rows - 1) / 2) * height];
      // Scatters a few gold doors without random numbers, so they stay put. With 8 columns and 7
      // rows five are hit: column 0 in row 0, 2 in row 1, 4 in row 2, 6 in row 3 and 1 in row 6.
      // For column 4, row 2 the sum is 12 + 10 = 22.
      const isGold = (3 * column + 5 * row) % 11 === 0;
      hall.add(block([width - 0.04, height - 0.04, 0.05], [x, y, WALL_Z + 0.13], 0.014), isGold ? brass : door);
      // The knob takes the finish that the door does not have, so it stands out on both kinds.
      details.add(facing(drum(0.035, 0.03, 10, 0.006)), isGold ? door : brass, [x + 0.15, y, WALL_Z + 0.165]);
      details.add(block([0.14, 0.05, 0.01], [x - 0.1, y + 0.06, WALL_Z + 0.16], 0.003), DARK);
    }
  }
}

/**
 * The profile ends where it began, which closes the inside as well. It is turned about the upright
 * axis, so a tyre lies flat until facing stands it up.
 */
function tyre(radius: number, width: number): BufferGeometry {
  const [inner, half] = [0.62 * radius, width / 2];
  // biome-ignore format: a profile
  return turned([[inner, -half], [0.93 * radius, -half], [radius, -0.7 * half], [radius, 0.7 * half], [0.93 * radius, half], [inner, half], [inner, -half]], 20);
}

/** A wheel that faces the viewer. */
function addWheel(hall: Model, [x, y, z]: Point, radius: number, rim: Finish, spokes: number): void {
  // The layers follow one another towards the viewer: the tyre around z + 0.1, the spokes at z +
  // 0.17 and the cap at z + 0.18. The rim goes out to 0.665 of the radius and the tyre in to 0.62,
  // so they overlap and no ring of wall shows between them.
  hall.add(facing(tyre(radius, 0.2)), BLACK, [x, y, z + 0.1]);
  // biome-ignore format: a profile
  const barrel = turned([[0.5 * radius, -0.06], [0.63 * radius, 0.07], [0.665 * radius, 0.09], [0.665 * radius, 0.1], [0.61 * radius, 0.09]], 24);
  hall.add(facing(barrel), rim, [x, y, z + 0.1]);
  // The tips reach 0.62 of the radius and so run into the front edge of the rim, which begins at
  // 0.61.
  const outline = star(0.62 * radius, 0.22 * radius, spokes);
  hall.add(plate(shapeOf(outline), 0.05, 0.012), rim, [x, y, z + 0.17]);
  hall.add(facing(drum(0.1 * radius, 0.03, 10, 0.008)), GOLD, [x, y, z + 0.18]);
}

function addGate(hall: Model): void {
  const [width, height] = [4.4, 3.5];
  hall.add(block([width + 0.5, 0.42, 0.4], [CARS, height + 0.25, WALL_Z + 0.12], 0.04), DARK);
  for (const side of SIDES) {
    hall.add(
      block([0.22, height, 0.22], [CARS + (side * (width + 0.2)) / 2, height / 2, WALL_Z + 0.1], 0.02),
      finish(0xe9a81c, 'paint'),
    );
  }
  const slat = finish([0x99a0ae, 0x8b92a1], 'steel');
  // The slats are about 0.229 apart and 0.2 high. The lowest ends at 0.32, so the gate stands a
  // little open above the floor.
  for (const y of spread(0.42, height - 0.1, 14)) {
    hall.add(block([width, 0.2, 0.05], [CARS, y, WALL_Z + 0.06], 0.022), slat);
  }
  for (const x of spread(-1.5, 1.5, 4)) {
    hall.add(plate(shapeOf(rectangle(0.62, 0.2, 0.06, 2)), 0.02, 0.004), DIM_LAMP, [CARS + x, 2.34, WALL_Z + 0.1]);
  }
  for (const arrow of chevrons(0.26))
    hall.add(plate(arrow, 0.02, 0.005), GOLD, [CARS - 0.3, height + 0.25, WALL_Z + 0.34]);
  for (const [dx, count] of [
    [-3, 4],
    [2.9, 3],
  ]) {
    for (let level = 0; level < count; level++) {
      // Left lying, as tyre makes them. Each is 0.22 thick and the next is 0.235 higher, so they
      // never cut into one another.
      hall.add(tyre(0.33, 0.22), BLACK, [CARS + dx, 0.12 + 0.235 * level, WALL_Z + 0.72]);
    }
  }
}

/** Rims on the wall, each in a ring of light, and tins of paint below them. */
function addWheelWall(hall: Model): void {
  const rims = [
    finish(0xe4e8f0, 'chrome'),
    finish(0xffc247, 'gold'),
    finish(0xc79bff, 'steel'),
    finish(0x3a3e4a, 'steel'),
  ];
  for (const [n, rim] of rims.entries()) {
    // Two by two, filled row by row from the top left. The last, n = 3, is at 2.4 to the right of
    // the bay's x and at a height of 2.2; the spokes go up from 5 to 8 with n.
    const at: Point = [LOOKS + 1.42 + 0.98 * (n % 2), 3.18 - 0.98 * Math.floor(n / 2), WALL_Z + 0.02];
    hall.add(facing(ring(0.44, 0.012, 40, 5)), DIM_LAMP, [at[0], at[1], at[2] + 0.03]);
    addWheel(hall, at, 0.38, rim, 5 + n);
  }
  hall.add(block([2.1, 0.05, 0.34], [LOOKS + 1.92, 1.42, WALL_Z + 0.2], 0.012), STEEL);
  const tins = [0xe0222e, 0xff7a1a, 0xf2c21a, 0x2fd06a, 0x2fa8ff, 0x8b3dff, 0xff5fa8];
  for (const [n, colour] of tins.entries()) {
    // The height 1.445 is the top of the shelf, 1.42 + 0.025. Seven tins 0.29 apart are centred on
    // 1.92, as the shelf is.
    const at: Point = [LOOKS + 1.05 + 0.29 * n, 1.445, WALL_Z + 0.2];
    hall.add(drum(0.1, 0.22, 14, 0.012), finish(colour, 'gloss'), [at[0], at[1] + 0.11, at[2]]);
    hall.add(drum(0.104, 0.025, 14, 0.006), STEEL, [at[0], at[1] + 0.225, at[2]]);
  }
}

/** Steel racks full of boxes, orange and blue as in every warehouse. */
function addRacks(hall: Model): void {
  const random = seededRandom(28);
  const [beam, post] = [finish(0xef7a1e, 'paint'), finish(0x2c55a8, 'paint')];
  const boxes = [0xb98350, 0xc69562, 0xa87545, 0x6b34d6, 0xd8d3c6].map((colour) => finish(colour, 'paper'));
  for (const x of [-2.7, 0, 2.7]) {
    for (const z of [0.08, 0.86]) hall.add(block([0.09, 4, 0.09], [PACKS + x, 2, WALL_Z + z], 0.012), post);
  }
  for (const y of [0.5, 1.65, 2.8]) {
    for (const z of [0.08, 0.86]) hall.add(block([5.4, 0.13, 0.06], [PACKS, y, WALL_Z + z], 0.012), beam);
    hall.add(block([5.3, 0.03, 0.76], [PACKS, y + 0.07, WALL_Z + 0.47], 0.006), STEEL);
    // x is the left edge of the next box, from the middle of the rack. The loop has no step of its
    // own, because each step depends on the width just drawn.
    for (let x = -2.55; x < 2.1; ) {
      const size = { width: 0.42 + 0.34 * random(), height: 0.34 + 0.48 * random(), depth: 0.5 + 0.15 * random() };
      const paint = boxes[Math.floor(random() * boxes.length)];
      const at: Point = [PACKS + x + size.width / 2, y + 0.09 + size.height / 2, WALL_Z + 0.48];
      // The middle post takes up 0.05 to either side of 0. A box from -0.3 to 0.2 would cut
      // through it and is left out.
      const crossesPost = x < 0.05 && x + size.width > -0.05;
      if (!crossesPost) {
        hall.add(block([size.width, size.height, size.depth], at, 0.012), paint);
        // A strip of tape round the box: 0.004 higher and 0.006 deeper, so it stands out just
        // enough not to share a face with the cardboard.
        hall.add(plainBox([0.07, size.height + 0.004, size.depth + 0.006], at), finish(0x7d5730, 'paper'));
      }
      // Runs for a box that was left out, too. Otherwise a left edge close to the post would be
      // tried for ever, as every width crosses it from there.
      x += size.width + 0.05 + 0.12 * random();
    }
  }
}

/** A curtain behind a rope on brass posts, and cups on a shelf. */
function addLounge(hall: Model): void {
  const [width, height] = [5.6, 3.9];
  // The 112 columns are 0.05 wide. The finer of the two waves repeats about every 0.27, so even it
  // gets five or more points; with far fewer the folds would turn jagged.
  const curtain = new PlaneGeometry(width, height, 112, 6);
  const { position } = curtain.attributes;
  for (let vertex = 0; vertex < position.count; vertex++) {
    const x = position.getX(vertex);
    // Two waves that do not fit together make the folds uneven. They add up to 0.12 at most, so
    // the curtain, hung 0.2 in front of WALL_Z, keeps at least 0.08 from it.
    position.setZ(vertex, 0.09 * Math.sin(9.5 * x) + 0.03 * Math.sin(23 * x + 1));
  }
  hall.add(curtain, finish(0x8a1f4a, 'rubber'), [MEMBERS, 0.36 + height / 2, WALL_Z + 0.2]);
  hall.add(lying(drum(0.045, width + 0.3, 12, 0.01)), GOLD, [MEMBERS, 0.42 + height, WALL_Z + 0.22]);
  for (const side of SIDES)
    hall.add(drum(0.08, 0.16, 12, 0.03), GOLD, [MEMBERS + side * (width / 2 + 0.18), 0.42 + height, WALL_Z + 0.22]);
  hall.add(block([3.4, 0.012, 4.2], [MEMBERS, 0.006, -1.5], 0.004), finish(0x6e1738, 'rubber'));
  // The gold edge is 0.016 high and the carpet 0.012, so the edge shows on top of it.
  for (const side of SIDES) hall.add(block([0.07, 0.016, 4.2], [MEMBERS + 1.6 * side, 0.008, -1.5], 0.003), GOLD);
  for (const side of SIDES) {
    const posts: Point[] = [
      [MEMBERS + 2.15 * side, 0, 0.35],
      [MEMBERS + 2.15 * side, 0, -1.15],
      [MEMBERS + 2.15 * side, 0, -2.65],
    ];
    for (const at of posts) {
      // biome-ignore format: a profile
      const stand = turned([[0.17, 0], [0.17, 0.025], [0.05, 0.05], [0.026, 0.08], [0.026, 0.9], [0.05, 0.92], [0.05, 0.96], [0.03, 0.99], [0, 1.01]], 16);
      hall.add(stand, GOLD, at);
    }
    // The middles between neighbouring posts, which are 1.5 apart. The rope reaches 0.72 each way,
    // ends against the posts at 0.9 and sags to 0.62.
    for (const z of [-0.4, -1.9]) {
      const x = MEMBERS + 2.15 * side;
      hall.add(
        pipe(
          [
            [x, 0.9, z + 0.72],
            [x, 0.68, z + 0.3],
            [x, 0.62, z],
            [x, 0.68, z - 0.3],
            [x, 0.9, z - 0.72],
          ],
          0.032,
          14,
          7,
        ),
        finish(0xa3204f, 'rubber'),
      );
    }
  }
  addCups(hall);
}

function addCups(hall: Model): void {
  for (const side of SIDES) {
    const x = MEMBERS + 2.85 * side;
    // The turn stands the plate's depth upright and makes a six-sided column of it. The cup on it
    // has its foot at the same 0.9.
    hall.add(plate(shapeOf(polygon(0.26, 6)), 0.9, 0.02).rotateX(-Math.PI / 2), DARK, [x, 0.9, WALL_Z + 0.75]);
    // biome-ignore format: a profile
    const cup = turned([[0.13, 0], [0.13, 0.05], [0.035, 0.09], [0.03, 0.2], [0.07, 0.24], [0.15, 0.36], [0.17, 0.52], [0.155, 0.52], [0.13, 0.38], [0, 0.3]], 18);
    hall.add(cup, GOLD, [x, 0.9, WALL_Z + 0.75]);
    for (const ear of SIDES) hall.add(facing(ring(0.07, 0.012, 14, 6)), GOLD, [x + 0.19 * ear, 1.32, WALL_Z + 0.75]);
  }
}

export function addBays(hall: Model): void {
  // Each function places its bay by itself, and the only random numbers, in addRacks, come from a
  // generator made there. The order can change without moving anything.
  for (const add of [addSign, addDepositBoxes, addGate, addWheelWall, addRacks, addLounge]) add(hall);
}
