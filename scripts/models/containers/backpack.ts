// The smallest container: a racer's backpack. Cloth has no straight edge, so its shapes are turned, and then pressed
// from a circle into a rounded square.
import type { BufferGeometry } from 'three';
import { raisedLettering } from '../bench/lettering';
import { DIM_LAMP, finish, LAMP, Model } from '../bench/Model';
import {
  block,
  chevrons,
  drum,
  type Outline,
  pipe,
  plate,
  rectangle,
  ring,
  SIDES,
  shapeOf,
  turned,
} from '../bench/shapes';
import { coin } from '../prizes/money';

/**
 * Builds a backpack that stands on y = 0 with its front towards +z. One Model is passed through
 * four steps: body, pockets, straps and lid. Most cloth goes through soft, which presses a turned
 * profile to a width and depth; body and lid use the same SIZE, so the lid fits over the brim. The
 * lid is a part with its own pivot, and its two buckles are parts of the lid, so they follow it.
 * Pieces are placed in the pack's coordinates throughout, also inside those parts.
 */
const CLOTH = finish([0x7d90ac, 0x8496b2], 'rubber');
const DARK_CLOTH = finish([0x48546a, 0x4c586f], 'rubber');
const WEBBING = finish(0x20252e, 'rubber');
const STEEL = finish(0xc8d0da, 'chrome');
const ORANGE = finish(0xf0702a, 'paint');

/**
 * Full measures: a profile value of 1 reaches half of them, so 1.03 bulges to 0.299 of the width.
 */
const SIZE = { width: 0.58, depth: 0.38, height: 0.56 } as const;
/** The lower it is, the squarer. */
const SQUARENESS = 0.52;

/** Turned from a profile in half widths, then pressed to the width and depth. */
function soft(profile: Outline, width: number, depth: number, sides = 36): BufferGeometry {
  // Each direction is pressed by a power below 1, which leaves the axes alone and pushes the
  // diagonals out. At 45 degrees 0.707 becomes 0.835, so at a width of 0.58 a profile value of 1
  // lands at x = 0.242 instead of 0.205. Heights stay, and the shape is changed in place.
  const shape = turned(profile, sides);
  const { position } = shape.attributes;
  const press = (part: number) => Math.sign(part) * Math.abs(part) ** SQUARENESS;
  for (let vertex = 0; vertex < position.count; vertex++) {
    const [x, z] = [position.getX(vertex), position.getZ(vertex)];
    const out = Math.hypot(x, z);
    // Points on the axis have no direction, and dividing by zero would turn them into NaN.
    if (out === 0) continue;
    position.setX(vertex, (press(x / out) * out * width) / 2);
    position.setZ(vertex, (press(z / out) * out * depth) / 2);
  }
  return shape;
}

function addBody(pack: Model): void {
  const { width, depth, height } = SIZE;
  // biome-ignore format: a profile
  const bag: Outline = [
    [0, 0], [0.8, 0], [0.93, 0.03], [1, 0.1], [1.03, 0.24], [1.01, 0.4], [0.95, height - 0.02], [0.9, height],
    [0.84, height - 0.01], [0.82, height - 0.1], [0, height - 0.12],
  ];
  // Past the brim at 0.56 the profile turns inwards and down to 0.44 on the axis, which leaves a
  // shallow bowl instead of a hollow bag.
  pack.add(soft(bag, width, depth), CLOTH);
  // A shell just outside the foot of the bag. It starts 0.004 up, so the two undersides do not
  // share a plane.
  pack.add(
    soft(
      [
        [0, 0.004],
        [0.85, 0.004],
        [0.97, 0.035],
        [1.05, 0.1],
        [1.05, 0.125],
      ],
      width,
      depth,
    ),
    DARK_CLOTH,
  );
  // A glowing disc from 0.45 to 0.456, just above the middle of the bowl, lights the prizes from
  // below.
  pack.add(
    soft(
      [
        [0, 0],
        [0.72, 0],
        [0.7, 0.006],
        [0, 0.006],
      ],
      width,
      depth,
    ),
    LAMP,
    [0, height - 0.11, 0],
  );

  // Prizes show at the brim.
  const inside = pack.fixedPart('mochila_dentro');
  for (const [n, x] of [-0.14, -0.02, 0.1, 0.16].entries()) {
    // Shrunk and turned about the origin first and moved last, so the tilt does not shift a coin's
    // place. The tilts run from -1.2 to 0.3 in steps of 0.5.
    inside.take(coin(), (shape) =>
      shape
        .scale(0.62, 0.62, 0.62)
        .rotateX(0.5 * n - 1.2)
        .rotateY(n)
        .translate(x, height - 0.06, 0.03 * (n % 2) - 0.02),
    );
  }
}

function addPockets(pack: Model): void {
  const { width, depth } = SIZE;
  // biome-ignore format: a profile
  const pouch: Outline = [[0, 0], [0.82, 0], [0.96, 0.03], [1, 0.1], [0.97, 0.2], [0.84, 0.235], [0, 0.245]];
  // The pouch is a whole turned shape with its back sunk in the bag: 0.21 ± 0.08 reaches from 0.13
  // to 0.29, and the bag ends near 0.19.
  const front = depth / 2 + 0.02;
  pack.add(soft(pouch, 0.4, 0.16, 28), DARK_CLOTH, [0, 0.06, front]);
  pack.add(
    soft(
      [
        [0.99, 0],
        [1.03, 0.006],
        [1.03, 0.018],
        [0.99, 0.024],
      ],
      0.4,
      0.16,
      28,
    ),
    STEEL,
    [0, 0.235, front],
  );
  // A reflective band with the road's arrows.
  pack.add(block([0.3, 0.034, 0.012], [0, 0.125, front + 0.078], 0.004), LAMP);
  pack.add(raisedLettering('CORVENA', 0.042, [0, 0.195, front + 0.068], 0.01), ORANGE);
  for (const side of SIDES) {
    const x = side * (width / 2 + 0.015);
    pack.add(
      soft(
        [
          [0, 0],
          [0.9, 0],
          [1, 0.04],
          [1, 0.17],
          [0.9, 0.19],
          [0, 0.17],
        ],
        0.13,
        0.24,
        24,
      ),
      DARK_CLOTH,
      [x, 0.04, 0],
    );
  }
  // The flask stands in the right pocket only. Its outer side at 0.367 stays just within the
  // pocket's 0.37.
  const flask = width / 2 + 0.03;
  pack.add(drum(0.047, 0.3, 20, 0.012), STEEL, [flask, 0.22, 0.02]);
  pack.add(drum(0.038, 0.05, 16, 0.008), ORANGE, [flask, 0.39, 0.02]);
  // ring lies flat, so this quarter turn stands it up as a loop, its lower edge sunk in the cap.
  pack.add(ring(0.016, 0.005, 16, 6).rotateX(Math.PI / 2), STEEL, [flask, 0.425, 0.02]);
}

function addStraps(pack: Model): void {
  const { depth, height } = SIZE;
  for (const side of SIDES) {
    const x = 0.15 * side;
    pack.add(block([0.042, 0.2, 0.014], [x, 0.42, depth / 2 + 0.012], 0.004), WEBBING);
    // Both ends lie close to the bag's back at z = -0.19, while the middle swings out to -0.28 and
    // leaves room for an arm.
    const path = [
      [x, height, -0.17],
      [1.5 * x, 0.5, -0.27],
      [1.7 * x, 0.28, -0.28],
      [1.5 * x, 0.08, -0.19],
    ] as const;
    pack.add(pipe(path, 0.026, 14, 8), WEBBING);
  }
}

function addLid(pack: Model): void {
  const { width, depth, height } = SIZE;
  // The pivot is on the top back edge, so the lid swings open backwards like a hinged cover.
  const lid = pack.part('mochila_tampa', [0, height, -depth / 2]);
  // biome-ignore format: a profile
  const dome: Outline = [[0, 0.012], [0.94, 0.008], [1.05, -0.045], [1.1, -0.04], [1.09, 0.02], [1, 0.07], [0.8, 0.105], [0.45, 0.122], [0, 0.126]];
  // The lip hangs 0.045 below the brim and is wider than the bag there, 1.05 against about 0.95,
  // so the lid closes over it.
  lid.add(soft(dome, width, depth), CLOTH, [0, height, 0]);
  lid.add(
    soft(
      [
        [1.09, -0.036],
        [1.12, -0.03],
        [1.12, -0.018],
        [1.09, -0.012],
      ],
      width,
      depth,
    ),
    ORANGE,
    [0, height, 0],
  );
  // plate has its front at z = 0, and this turn makes that front the top. It ends at 0.13 above
  // the brim, just proud of the dome's 0.126.
  lid.add(plate(shapeOf(rectangle(0.3, 0.13, 0.03, 3)), 0.01, 0.004).rotateX(-Math.PI / 2), DARK_CLOTH, [
    0,
    height + 0.13,
    0.01,
  ]);
  for (const arrow of chevrons(0.07)) {
    // The row starts at x = 0 and is about 0.157 long, so it is moved back by 0.07 to sit near the
    // middle. The arrows sink 0.001 into the patch below.
    lid.add(
      plate(arrow, 0.008, 0.002)
        .translate(-0.07, 0, 0)
        .rotateX(-Math.PI / 2),
      DIM_LAMP,
      [0, height + 0.137, 0.01],
    );
  }
  lid.add(
    pipe(
      [
        [-0.07, 0.1, -0.12],
        [-0.05, 0.17, -0.13],
        [0.05, 0.17, -0.13],
        [0.07, 0.1, -0.12],
      ],
      0.013,
      12,
      8,
    ),
    WEBBING,
    [0, height, 0],
  );
  for (const [n, side] of SIDES.entries()) {
    const x = 0.15 * side;
    const front = depth / 2 + 0.03;
    // Runs forward over the lid to z = 0.22, where the buckle's webbing takes over.
    lid.add(block([0.042, 0.014, 0.24], [x, height + 0.095, 0.1], 0.004), WEBBING);
    const buckle = lid.part(`mochila_trava_${n + 1}`, [x, height - 0.01, front]);
    buckle.add(block([0.042, 0.11, 0.014], [x, height - 0.05, front], 0.004), WEBBING);
    // The hole is 0.045 wide, which lets the 0.042 webbing pass through the frame.
    const frame = shapeOf(rectangle(0.075, 0.06, 0.012, 2), [rectangle(0.045, 0.028)]);
    buckle.add(plate(frame, 0.016, 0.004), STEEL, [x, height - 0.1, front + 0.016]);
    buckle.add(block([0.012, 0.05, 0.012], [x, height - 0.1, front + 0.014], 0.003), STEEL);
  }
}

export function backpack(): Model {
  const pack = new Model('mochila');
  addBody(pack);
  addPockets(pack);
  addStraps(pack);
  addLid(pack);
  return pack;
}
