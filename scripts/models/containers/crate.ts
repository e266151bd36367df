// A wooden crate, nailed from single planks. Light falls through the gaps between them.
import type { BufferGeometry } from 'three';
import { seededRandom } from '@/base/seededGenerators';
import type { Point } from '@/scenery/chunk/ChunkBuilder';
import { raisedLettering } from '../bench/lettering';
import { DIM_LAMP, type Finish, finish, LAMP, Model } from '../bench/Model';
import {
  block,
  chevrons,
  drum,
  facing,
  lying,
  pipe,
  plate,
  rectangle,
  rod,
  SIDES,
  shapeOf,
  spread,
} from '../bench/shapes';
import { coin, gem } from '../prizes/money';

const SIZE = { width: 1, height: 0.7, depth: 0.74 } as const;
/**
 * With five rows in a height of 0.7 the pitch is 0.14. The gap is taken off each plank's height,
 * not added to the pitch, so changing it never alters the height of the wall.
 */
const PLANK = { thickness: 0.028, gap: 0.012, rows: 5 } as const;
/** No two planks of a crate are from the same tree. */
const WOODS = [0xe3a462, 0xd09050, 0xedb272, 0xc48547, 0xdc9a58];
const FRAME = finish([0xb37a40, 0xbd8346], 'wood');
const STEEL = finish(0x9aa4b2, 'steel');
const DARK = finish(0x2e333d, 'iron');
const INK = finish(0x15304e, 'paint');
const ROPE = finish([0xd2b988, 0xc0a573], 'paper');

/**
 * One stream of numbers feeds the planks, the prizes and the lid boards, so the look of each
 * depends on how much was drawn before it. An added draw shifts everything that follows, and a
 * second call of crate() carries on with the stream instead of starting it anew.
 */
const random = seededRandom(24);
/**
 * Relies on random() staying below 1, since 1 would give index 5, past the last wood.
 */
const wood = (): Finish => finish(WOODS[Math.floor(random() * WOODS.length)], 'wood');

/** A wall of planks facing +z, its foot at y = 0. */
function planks(model: Model, length: number, place: (shape: BufferGeometry) => BufferGeometry): void {
  const { rows, gap, thickness } = PLANK;
  const pitch = SIZE.height / rows;
  for (let row = 0; row < rows; row++) {
    // A plank comes out 0.124 to 0.128 high, which leaves a slit of 0.012 to 0.016 to its
    // neighbour. The warp brings its face up to 0.004 forward of z = 0, so the wall is not quite
    // flat.
    const [warp, height] = [0.004 * random(), pitch - gap - 0.004 * random()];
    const plank = block([length, height, thickness], [0, pitch * (row + 0.5), warp - thickness / 2], 0.006);
    model.add(place(plank), wood());
  }
}

function addWalls(model: Model): void {
  const { width, height, depth } = SIZE;
  for (const side of SIDES) {
    const half = side > 0 ? 0 : Math.PI;
    // The wall is moved out before it is turned, because the turn is about the middle of the crate
    // and carries the wall round with it. Turned first, both walls would land on the +z side.
    planks(model, width - 0.02, (shape) => shape.translate(0, 0, depth / 2).rotateY(half));
    planks(model, depth - 0.08, (shape) => shape.translate(0, 0, width / 2).rotateY((side * Math.PI) / 2));
  }
  for (const x of SIDES) {
    for (const z of SIDES) {
      const at = [x * (width / 2 + 0.004), height / 2, z * (depth / 2 + 0.004)] as const;
      // The post is set back by 0.028, so its outer face lies at 0.504 - 0.028 + 0.0425 = 0.5185
      // in x. The steel of addCorner reaches 0.522 and thus stays just proud of the wood.
      model.add(block([0.085, height, 0.085], [at[0] - 0.028 * x, at[1], at[2] - 0.028 * z], 0.01), FRAME);
      addCorner(model, at[0], at[2], x, z);
    }
  }
  // The light inside, which the gaps let through.
  const inner = shapeOf(rectangle(width - 0.09, depth - 0.09), [rectangle(width - 0.12, depth - 0.12)]);
  model.add(plate(inner, height - 0.08, 0.001).rotateX(-Math.PI / 2), DIM_LAMP, [0, height - 0.05, 0]);
  model.add(block([width - 0.04, 0.03, depth - 0.04], [0, 0.02, 0], 0.006), FRAME);
}

/** Bent steel around each corner, with bolts. */
function addCorner(model: Model, x: number, z: number, dx: number, dz: number): void {
  for (const y of [0.055, SIZE.height - 0.055]) {
    // This strip runs 0.015 past the given corner point, into the strip of the other face, whose
    // middle is 0.012 out. The two overlap there and close the corner.
    model.add(block([0.17, 0.1, 0.012], [x - 0.07 * dx, y, z + 0.012 * dz], 0.004), STEEL);
    model.add(block([0.012, 0.1, 0.17], [x + 0.012 * dx, y, z - 0.07 * dz], 0.004), STEEL);
    for (const along of [0.04, 0.12]) {
      model.add(facing(drum(0.011, 0.014, 6, 0.003)), DARK, [x - along * dx, y, z + 0.02 * dz]);
      model.add(lying(drum(0.011, 0.014, 6, 0.003)), DARK, [x + 0.02 * dx, y, z - along * dz]);
    }
  }
}

function addFront(model: Model): void {
  const { width, height, depth } = SIZE;
  const front = depth / 2 + 0.016;
  for (const y of [0.07, height - 0.07]) {
    for (const side of SIDES) {
      model.add(block([width - 0.17, 0.08, 0.026], [0, y, side * (front - 0.002)], 0.007), FRAME);
    }
  }
  // The brace is tilted while it still lies at the origin, so it turns about its own middle; the
  // position given to add then takes it to the back wall. At 0.56 radians its middle line climbs
  // about 0.46, enough to reach from rail to rail.
  const brace = block([0.86, 0.075, 0.024], [0, 0, 0], 0.007).rotateZ(0.56);
  model.add(brace, FRAME, [0, height / 2, -front]);
  // A painted sign on a board of its own.
  model.add(block([0.56, 0.25, 0.02], [0, height / 2, front - 0.006], 0.006), finish(0xf3cf94, 'wood'));
  model.add(raisedLettering('CORVENA', 0.1, [0, height / 2 + 0.035, front + 0.002], 0.006), INK);
  for (const arrow of chevrons(0.07, 5)) {
    model.add(plate(arrow, 0.006, 0.001), LAMP, [-0.13, height / 2 - 0.065, front + 0.008]);
  }
  for (const side of SIDES) {
    const x = side * (width / 2 + 0.014);
    // Every outward step is multiplied by side, so both handles bow away from the crate. The rope
    // sags from 0.46 at the knots to 0.385 in the middle.
    const hold: Point[] = [
      [x, 0.46, -0.12],
      [x + 0.045 * side, 0.4, -0.07],
      [x + 0.055 * side, 0.385, 0],
      [x + 0.045 * side, 0.4, 0.07],
      [x, 0.46, 0.12],
    ];
    model.add(pipe(hold, 0.014, 18, 7), ROPE);
    for (const z of SIDES) model.add(lying(drum(0.026, 0.03, 10, 0.008)), ROPE, [x, 0.465, 0.12 * z]);
  }
}

/** The prizes lie on light. */
function addContents(model: Model): void {
  const { width, height, depth } = SIZE;
  const inside = model.fixedPart('caixote_dentro');
  inside.add(block([width - 0.14, 0.02, depth - 0.14], [0, height - 0.2, 0], 0.004), LAMP);
  for (let n = 0; n < 9; n++) {
    // The spot stays within 0.33 of the middle in x and 0.2 in z, which keeps the prizes off the
    // walls. Gems are numbers 0, 3 and 6, the other six are coins.
    const [x, z, turn] = [(random() - 0.5) * (width - 0.34), (random() - 0.5) * (depth - 0.34), 6 * random()];
    const prize = n % 3 === 0 ? gem() : coin();
    inside.take(prize, (shape) =>
      shape
        .rotateX(n % 3 === 0 ? 0.4 : 1.2 + 0.5 * random())
        .rotateY(turn)
        .translate(x, height - 0.13, z),
    );
  }
}

function addLid(model: Model): void {
  const { width, height, depth } = SIZE;
  const back = -depth / 2 - 0.01;
  // The lid's own point lies on the back edge, by the hinge barrels. Its shapes are still given in
  // the crate's coordinates and not measured from that point, hence the height in each of them.
  const lid = model.part('caixote_tampa', [0, height, back]);
  const boards = 6;
  const pitch = (depth + 0.05) / boards;
  for (let board = 0; board < boards; board++) {
    const z = -(depth + 0.05) / 2 + pitch * (board + 0.5);
    lid.add(block([width + 0.05, 0.03, pitch - 0.008], [0, height + 0.018 + 0.003 * random(), z], 0.007), wood());
  }
  for (const x of SIDES) {
    // Board tops vary between 0.033 and 0.036 above the crate. The batten begins at 0.031, so it
    // sinks into each board and no slit shows under it.
    lid.add(block([0.09, 0.028, depth + 0.03], [0.36 * x, height + 0.045, 0], 0.008), FRAME);
    for (const z of spread(-0.3, 0.3, 4)) lid.add(drum(0.011, 0.012, 6, 0.003), DARK, [0.36 * x, height + 0.063, z]);
    lid.add(lying(drum(0.02, 0.13, 12, 0.004)), STEEL, [0.3 * x, height + 0.008, back - 0.012]);
  }
  for (const arrow of chevrons(0.2)) {
    lid.add(
      plate(arrow, 0.006, 0.001)
        .translate(-0.2, 0, 0)
        .rotateX(-Math.PI / 2),
      DIM_LAMP,
      [0, height + 0.044, 0],
    );
  }
  for (const [n, x] of [-0.36, 0.36].entries()) addHasp(model, lid, n + 1, x);
}

/** It hangs from the lid over a staple on the crate, and springs up. */
function addHasp(model: Model, lid: Model, number: number, x: number): void {
  const { height, depth } = SIZE;
  const front = depth / 2 + 0.05;
  lid.add(lying(drum(0.014, 0.1, 10, 0.003)), STEEL, [x, height + 0.02, front]);
  const hasp = lid.part(`caixote_trava_${number}`, [x, height + 0.02, front]);
  // The slot is moved down by 0.035, and the strap hangs at height - 0.07, so the slot is centred
  // at height - 0.105, just where the staple's rod is. The rod is 0.018 thick in a slot 0.022
  // wide. Move one of these and the others must follow.
  const strap = shapeOf(rectangle(0.08, 0.17, 0.02, 3), [
    rectangle(0.022, 0.05, 0.008, 2).map(([a, b]) => [a, b - 0.035]),
  ]);
  hasp.add(plate(strap, 0.012, 0.004), STEEL, [x, height - 0.07, front + 0.008]);
  model.add(block([0.1, 0.09, 0.014], [x, height - 0.1, front - 0.016], 0.004), DARK);
  model.add(rod([x, height - 0.105, front - 0.01], [x, height - 0.105, front + 0.032], 0.009, 8), STEEL);
  model.add(facing(drum(0.017, 0.014, 10, 0.004)), STEEL, [x, height - 0.105, front + 0.034]);
}

export function crate(): Model {
  const model = new Model('caixote');
  addWalls(model);
  addFront(model);
  addContents(model);
  addLid(model);
  return model;
}
