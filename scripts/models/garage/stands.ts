// What the showroom stands its goods on, each a model of its own that fades with its corner: the turntable, the lift,
// the tool wall, the pallet and the members' sign. Their lamps take the corner's colour.
import { TorusGeometry } from 'three';
import type { Point } from '@/scenery/chunk/ChunkBuilder';
import { raisedLettering } from '../bench/lettering';
import { DIM_LAMP, finish, LAMP, Model } from '../bench/Model';
import {
  block,
  drum,
  facing,
  lying,
  type Outline,
  pipe,
  plainBox,
  plate,
  polygon,
  rectangle,
  ring,
  rod,
  SIDES,
  shapeOf,
  spread,
  star,
  turned,
} from '../bench/shapes';

/**
 * Finishes that more than one function below uses. A colour that belongs to a single stand is made
 * inside that stand's own function.
 */
const STEEL = finish(0xaab0bd, 'steel');
const IRON = finish(0x30333e, 'iron');
const BLACK = finish(0x17181d, 'rubber');
const GOLD = finish(0xffc247, 'gold');

/** Its top is where the game puts a car. */
export function turntable(): Model {
  // The parts are profiles of radius and height, turned about the upright axis. Each starts where
  // the one below ends: the skirt stops at [2.9, 0.045], the light band runs up to [2.9, 0.075],
  // the rim goes on to [2.675, 0.15] and the deck starts there. Move one of these shared points in
  // both profiles, or a gap opens.
  const model = new Model('giratoria');
  // biome-ignore format: a profile
  const skirt: Outline = [[2.98, 0], [2.98, 0.03], [2.9, 0.045]];
  // biome-ignore format: a profile
  const rim: Outline = [[2.9, 0.075], [2.97, 0.085], [2.98, 0.12], [2.95, 0.145], [2.9, 0.15], [2.72, 0.15], [2.715, 0.14], [2.68, 0.14], [2.675, 0.15]];
  model.add(turned(skirt, 96), IRON);
  model.add(
    turned(
      [
        [2.9, 0.045],
        [2.9, 0.075],
      ],
      96,
    ),
    LAMP,
  );
  model.add(turned(rim, 96), finish(0x8d93a2, 'steel'));
  // Lies in the rim's groove, 4 mm over its floor at 0.14 and 6 mm under the deck at 0.15, so
  // nothing of it stands in a wheel's way.
  model.add(
    turned(
      [
        [2.72, 0.144],
        [2.68, 0.144],
      ],
      96,
    ),
    LAMP,
  );
  // biome-ignore format: a profile
  const deck: Outline = [[2.675, 0.15], [1.9, 0.15], [1.895, 0.146], [1.865, 0.146], [1.86, 0.15], [0.62, 0.15], [0.615, 0.146], [0.585, 0.146], [0.58, 0.15], [0, 0.15]];
  model.add(turned(deck, 72), finish([0x4b4f5c, 0x525765], 'steel'));
  const details = model.fixedPart('hi_parafusos');
  // Zero and a full turn are the same place on the circle, so the first value is dropped, or two
  // bolts would share one spot. That leaves 24, 15 degrees apart, on the flat of the rim between
  // radius 2.72 and 2.9.
  for (const turn of spread(0, 2 * Math.PI, 25).slice(1)) {
    details.add(drum(0.024, 0.012, 8, 0.004), STEEL, [2.8 * Math.cos(turn), 0.153, 2.8 * Math.sin(turn)]);
  }
  return model;
}

/** Four posts with two runways. The shop takes the front posts away, so its back ones carry the arms by themselves. */
export function lift(): Model {
  const model = new Model('elevador');
  const yellow = finish(0xf0ac1c, 'paint');
  const red = finish(0xc9282d, 'paint');
  // The top of the runways: they are 0.09 thick and centred 0.045 lower. Cross beams, stops, edge
  // strips and grating are measured from it, but the control box on the post has heights of its
  // own.
  const deckY = 1.28;
  for (const x of SIDES) {
    for (const z of SIDES) {
      const at = [2.62 * x, 1.5 * z] as const;
      model.add(block([0.26, 2.5, 0.2], [at[0], 1.25, at[1]], 0.03), red);
      // The offset is added and not multiplied by z, so the strip is on the +z face of the front
      // and back posts alike. It stands 15 mm proud of the post.
      model.add(block([0.08, 2.3, 0.02], [at[0], 1.25, at[1] + 0.105], 0.005), BLACK);
      model.add(block([0.46, 0.04, 0.44], [at[0], 0.02, at[1] + 0.02 * z], 0.012), IRON);
      model.add(block([0.3, 0.09, 0.24], [at[0], 2.54, at[1]], 0.02), IRON);
    }
    // Set 0.05 back, it spans z from -1.38 to 1.28. It comes within 2 cm of the back posts and
    // ends 12 cm short of the front ones.
    model.add(block([0.16, 0.2, 2.66], [2.62 * x, deckY - 0.2, -0.05], 0.03), yellow);
  }
  for (const z of SIDES) {
    model.add(block([5.3, 0.09, 0.52], [0, deckY - 0.045, 0.78 * z], 0.02), finish(0x646a79, 'steel'));
    model.add(block([5.3, 0.12, 0.05], [0, deckY - 0.1, 0.78 * z + 0.26], 0.012), yellow);
    model.add(block([4.9, 0.025, 0.02], [0, deckY - 0.1, 0.78 * z + 0.292], 0.006), LAMP);
    for (const x of SIDES) model.add(block([0.06, 0.08, 0.5], [2.6 * x, deckY + 0.03, 0.78 * z], 0.015), yellow);
    const details = model.fixedPart('hi_grade');
    // Bars 5 cm wide at every 15 cm. Each sinks 1 mm into the runway, so that its underside
    // doesn't share a plane with the runway's top and flicker.
    for (const x of spread(-2.4, 2.4, 33))
      details.add(plainBox([0.05, 0.006, 0.4], [x, deckY + 0.002, 0.78 * z]), IRON);
  }
  model.add(block([0.3, 0.46, 0.16], [-2.62, 1.45, -1.34], 0.03), IRON);
  // The index picks the colour, from the top down: green at 1.56, yellow at 1.46, red at 1.36.
  // Another height needs another colour in the list.
  for (const [n, y] of [1.56, 1.46, 1.36].entries()) {
    model.add(facing(drum(0.032, 0.02, 12, 0.006)), finish([0x2fd06a, 0xf2c21a, 0xe0222e][n], 'gloss'), [
      -2.62,
      y,
      -1.25,
    ]);
  }
  return model;
}

/** A spanner, upright, its open end on top. */
function spanner(length: number) {
  // Every measure is a share of the length, and the whole outline stays within half a length above
  // and below zero. The hanging code relies on that to line the tools up.
  const [w, r] = [0.075 * length, 0.13 * length];
  const jaw = polygon(r, 10).map(([x, y]) => [x, y + length / 2 - r] as const);
  const shaft = shapeOf([
    [-w / 2, -length / 2],
    [w / 2, -length / 2],
    [w / 2, length / 2 - 1.6 * r],
    [-w / 2, length / 2 - 1.6 * r],
  ]);
  const mouth: Outline = [
    [-0.5 * r, length / 2 - r],
    [0.5 * r, length / 2 - r],
    [0.5 * r, length / 2 - 0.1 * r],
    [-0.5 * r, length / 2 - 0.1 * r],
  ];
  // The mouth is a hole in the jaw and has to stay inside its outline. Lowered by a quarter of r,
  // its upper corners are about 0.82 r from the jaw's centre; without that they would be at 1.03
  // r, outside it. The shaft overlaps the jaw but ends below the hole.
  return [shaft, shapeOf(jaw, [mouth.map(([x, y]) => [x, y - 0.25 * r] as const)])];
}

export function toolWall(): Model {
  const model = new Model('ferramentas');
  const chrome = finish(0xdfe5ee, 'chrome');
  const red = finish(0xc9282d, 'gloss');
  const [width, boardY] = [3.1, 2.15];
  model.add(block([width, 1.5, 0.05], [0, boardY, -0.32], 0.012), finish(0x2f3340, 'paint'));
  // The opening is 2 cm smaller than the board both ways, so the frame covers the board's edge by
  // 1 cm all round.
  const frame = shapeOf(rectangle(width + 0.1, 1.6, 0.05, 2), [rectangle(width - 0.02, 1.48, 0.03, 2)]);
  model.add(plate(frame, 0.08, 0.012), STEEL, [0, boardY, -0.25]);
  model.add(block([width - 0.2, 0.03, 0.05], [0, boardY + 0.69, -0.24], 0.01), LAMP);
  addHangingTools(model, boardY);

  // Its top is at 0.995. The things in addBench are placed at fixed heights to stand on it, so
  // they must move when it does.
  model.add(block([width + 0.1, 0.07, 0.74], [0, 0.96, 0], 0.015), finish(0xa9713c, 'wood'));
  for (const x of [-1.02, 0, 1.02]) {
    model.add(block([0.98, 0.84, 0.62], [x, 0.5, -0.02], 0.02), red);
    // Centre height and height of each drawer, with 3 cm between neighbours: the top one spans
    // 0.76 to 0.88 and the next 0.61 to 0.73. The handle keeps 35 mm below the upper edge whatever
    // the drawer's height.
    for (const [row, height] of [
      [0.82, 0.12],
      [0.67, 0.12],
      [0.48, 0.2],
      [0.23, 0.24],
    ]) {
      model.add(block([0.9, height, 0.03], [x, row, 0.3], 0.012), finish(0xd8363b, 'gloss'));
      model.add(block([0.62, 0.018, 0.03], [x, row + height / 2 - 0.035, 0.325], 0.006), chrome);
    }
  }
  for (const x of SIDES) {
    for (const z of SIDES) model.add(lying(drum(0.05, 0.04, 12, 0.01)), BLACK, [1.4 * x, 0.05, 0.22 * z]);
  }
  addBench(model);
  return model;
}

function addHangingTools(model: Model, boardY: number): void {
  const chrome = finish(0xdfe5ee, 'chrome');
  const grips = [0xe0222e, 0xf2c21a, 0x2fa8ff, 0x2fd06a, 0xff7a1a];
  const z = -0.24;
  for (const n of [0, 1, 2, 3, 4, 5, 6]) {
    const length = 0.34 + 0.045 * n;
    // Half the length is taken off so that the tops line up at boardY + 0.56 while the lower ends
    // step down. The shortest is 0.34 long, the longest 0.61.
    model.add(plate(spanner(length), 0.022, 0.005), chrome, [-1.36 + 0.15 * n, boardY + 0.56 - length / 2, z]);
  }
  for (const [n, grip] of grips.entries()) {
    const x = -0.16 + 0.14 * n;
    model.add(drum(0.026, 0.17, 8, 0.008), finish(grip, 'gloss'), [x, boardY + 0.45, z]);
    model.add(drum(0.009, 0.26, 6, 0.002), chrome, [x, boardY + 0.24, z]);
  }
  // A hammer, a torque wrench, and a row of sockets.
  model.add(block([0.24, 0.085, 0.07], [0.86, boardY + 0.5, z], 0.015), STEEL);
  model.add(drum(0.02, 0.46, 8, 0.005), finish(0xb9824c, 'wood'), [0.86, boardY + 0.24, z]);
  model.add(rod([1.2, boardY - 0.2, z], [1.2, boardY + 0.54, z], 0.016), chrome);
  model.add(drum(0.03, 0.2, 10, 0.008), BLACK, [1.2, boardY - 0.16, z]);
  model.add(facing(drum(0.05, 0.06, 14, 0.012)), chrome, [1.2, boardY + 0.54, z]);
  model.add(block([2.5, 0.03, 0.1], [0, boardY - 0.46, z], 0.006), STEEL);
  for (const [n, x] of spread(-1.15, 0.85, 14).entries()) {
    // The sockets widen from 0.028 to about 0.049 in radius, still well under half their spacing
    // of 0.15. Half their height of 0.1 above the rail's top gives boardY - 0.395, so they rest on
    // it.
    model.add(drum(0.028 + 0.0016 * n, 0.1, 10, 0.006), chrome, [x, boardY - 0.395, z + 0.01]);
  }
  model.add(facing(ring(0.13, 0.03, 20, 8)), finish(0xff7a1a, 'rubber'), [1.3, boardY - 0.44, z + 0.02]);
}

function addBench(model: Model): void {
  model.add(block([0.2, 0.13, 0.2], [-1.25, 1.06, 0.16], 0.02), finish(0x2d68b8, 'paint'));
  // The jaws leave 10 cm between them. The front one is clear of the vice's body and meets only
  // the screw that runs out beneath it.
  for (const z of [0.16, 0.31])
    model.add(block([0.24, 0.11, 0.05], [-1.25, 1.17, z], 0.012), finish(0x2d68b8, 'paint'));
  model.add(rod([-1.25, 1.1, 0.2], [-1.25, 1.1, 0.46], 0.016), STEEL);
  model.add(rod([-1.35, 1.1, 0.45], [-1.15, 1.1, 0.45], 0.009), STEEL);
  for (const [n, colour] of [0x8b3dff, 0xff5fa8, 0x2fa8ff, 0xf2c21a].entries()) {
    // Shared by the can and its cap, as is the 5 cm stagger of every second one. The can reaches
    // from 1.0 to 1.2, where the cap begins.
    const x = 0.62 + 0.13 * n;
    model.add(drum(0.045, 0.2, 14, 0.01), finish(colour, 'gloss'), [x, 1.1, 0.1 - 0.05 * (n % 2)]);
    // biome-ignore format: a profile
    model.add(turned([[0.042, 0], [0.02, 0.03], [0.02, 0.06], [0, 0.06]], 12), finish(0xf0f0f4, 'gloss'), [x, 1.2, 0.1 - 0.05 * (n % 2)]);
  }
  // A rim that somebody was polishing.
  // biome-ignore format: a profile
  const barrel = turned([[0.2, 0], [0.23, 0.01], [0.235, 0.04], [0.2, 0.06], [0.2, 0.16], [0.235, 0.18], [0.24, 0.2], [0.215, 0.2]], 28);
  const at: Point = [-0.28, 1, 0.05];
  model.add(barrel, GOLD, at);
  // Turned to lie flat, face up, just below the barrel's lip at 1.2. Only x and z follow the
  // barrel's position; this height and the hub's are written out and must be changed with it.
  model.add(plate(shapeOf(star(0.21, 0.075, 5)), 0.03, 0.008).rotateX(-Math.PI / 2), GOLD, [at[0], 1.18, at[2]]);
  model.add(drum(0.035, 0.03, 10, 0.008), IRON, [at[0], 1.19, at[2]]);
}

export function pallet(): Model {
  const model = new Model('palete');
  const wood = finish([0xb98a55, 0xa97c49], 'wood');
  const [width, depth] = [2.3, 1.3];
  for (const z of spread(-depth / 2 + 0.06, depth / 2 - 0.06, 8))
    model.add(block([width, 0.028, 0.12], [0, 0.142, z], 0.006), wood);
  // The layers stack without gaps: skid 0 to 0.022, blocks to 0.102, cross board to 0.128, deck
  // boards to 0.156. A change in one thickness shifts the centres of all those above.
  for (const x of [-1.08, 0, 1.08]) {
    model.add(block([0.13, 0.026, depth], [x, 0.115, 0], 0.005), wood);
    for (const z of [-0.54, 0, 0.54]) model.add(block([0.13, 0.08, 0.16], [x, 0.062, z], 0.008), wood);
    model.add(block([0.13, 0.022, depth], [x, 0.011, 0], 0.005), wood);
  }
  return model;
}

/** A crown over three letters, raised in gold with the light behind them. */
export function memberSign(): Model {
  const model = new Model('vip');
  const dark = finish(0x2b2030, 'paint');
  // biome-ignore format: a profile
  const step: Outline = [[0, 0], [1.5, 0], [1.52, 0.02], [1.52, 0.1], [1.47, 0.12]];
  // The squeeze in z makes an oval of the round step, 1.52 by about 0.94 from its centre. The
  // light band and the gold top need the same factor, since their profiles join this one at radius
  // 1.47.
  model.add(turned(step, 64).scale(1, 1, 0.62), dark);
  model.add(
    turned(
      [
        [1.47, 0.12],
        [1.47, 0.145],
      ],
      64,
    ).scale(1, 1, 0.62),
    LAMP,
  );
  model.add(
    turned(
      [
        [1.47, 0.145],
        [1.5, 0.155],
        [1.5, 0.2],
        [1.46, 0.22],
        [0, 0.22],
      ],
      64,
    ).scale(1, 1, 0.62),
    GOLD,
  );
  // The legs run from 0.195 to 0.745, so their ends are buried in the step, whose top is 0.22, and
  // behind the panel, which starts at 0.68.
  for (const x of SIDES) model.add(block([0.09, 0.55, 0.09], [0.85 * x, 0.47, -0.06], 0.015), GOLD);
  model.add(plate(shapeOf(rectangle(2.7, 1.24, 0.2, 5)), 0.14, 0.03), dark, [0, 1.3, 0]);
  const border = shapeOf(rectangle(2.74, 1.28, 0.22, 5), [rectangle(2.6, 1.14, 0.16, 5)]);
  model.add(plate(border, 0.18, 0.03, 2), GOLD, [0, 1.3, 0.03]);
  const line = shapeOf(rectangle(2.52, 1.06, 0.13, 5), [rectangle(2.48, 1.02, 0.11, 5)]);
  model.add(plate(line, 0.02, 0.002), LAMP, [0, 1.3, 0.015]);
  // The same letters a little larger and further back, so that a thin edge of light shows round
  // the gold ones.
  model.add(raisedLettering('VIP', 0.74, [0, 1.3, 0], 0.035), LAMP);
  model.add(raisedLettering('VIP', 0.7, [0, 1.3, 0.035], 0.11), GOLD);
  addCrown(model, [0, 1.98, -0.03]);
  return model;
}

function addCrown(model: Model, [x, y, z]: Point): void {
  // biome-ignore format: an outline
  const outline: Outline = [[-0.4, 0], [0.4, 0], [0.5, 0.42], [0.25, 0.2], [0, 0.52], [-0.25, 0.2], [-0.5, 0.42]];
  model.add(plate(shapeOf(outline), 0.12, 0.03), GOLD, [x, y, z + 0.06]);
  model.add(block([0.86, 0.1, 0.16], [x, y + 0.03, z], 0.02), GOLD);
  // Each bead sits 4 or 5 cm above a tip of the outline and is 6 cm from centre to point, so it
  // dips into the tip and doesn't float.
  for (const [dx, dy] of [
    [-0.5, 0.46],
    [0, 0.57],
    [0.5, 0.46],
  ]) {
    // biome-ignore format: a profile
    model.add(turned([[0, -0.06], [0.055, -0.02], [0.055, 0.02], [0, 0.06]], 8), DIM_LAMP, [x + dx, y + dy, z]);
  }
  for (const dx of [-0.24, 0, 0.24]) {
    model.add(facing(drum(0.045, 0.03, 8, 0.014)), finish(dx === 0 ? 0xe0222e : 0x2fa8ff, 'gem'), [
      x + dx,
      y + 0.03,
      z + 0.085,
    ]);
  }
  for (const side of SIDES) {
    // The height is the panel's middle, written out, and doesn't follow y: moving the crown up or
    // down leaves these side rings and their hooks where they are.
    model.add(new TorusGeometry(0.03, 0.01, 5, 10), GOLD, [x + 1.25 * side, 1.3, z + 0.08]);
    model.add(
      pipe(
        [
          [x + 1.25 * side, 1.3, z],
          [x + 1.25 * side, 1.32, z + 0.05],
          [x + 1.25 * side, 1.3, z + 0.08],
        ],
        0.01,
        4,
        5,
      ),
      GOLD,
    );
  }
}
