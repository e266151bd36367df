// What prizes come in besides the safes: the gift, the parcel and the sealed cube, and the pedestal that they stand on.
import { TorusGeometry } from 'three';
import { raisedLettering } from '../bench/lettering';
import { DIM_LAMP, finish, LAMP, Model } from '../bench/Model';
import {
  block,
  chevrons,
  drum,
  facing,
  type Outline,
  pipe,
  plate,
  rectangle,
  ring,
  SIDES,
  shapeOf,
  turned,
} from '../bench/shapes';

/**
 * Builds the pedestal, gift, parcel and cube out of simple solids, with y = 0 as the ground and +z
 * as the front. The three boxes are hollow walls with a floor and a lamp slab low inside, so that
 * light is there when the lid goes. A lid is a part with its own pivot, yet what is added to it is
 * still placed in the coordinates of the whole model. Details that go round a box are moved out to
 * the front first and then turned by QUARTERS, which only fits a square footprint.
 */
const QUARTERS = [0, 1, 2, 3].map((quarter) => (quarter * Math.PI) / 2);

export function pedestal(): Model {
  const steel = finish(0x565c6a, 'steel');
  const dark = finish(0x2c2f3a, 'iron');
  // biome-ignore format: a profile
  const foot: Outline = [[0, 0], [0.84, 0], [0.86, 0.018], [0.84, 0.034], [0.77, 0.044]];
  // biome-ignore format: a profile
  const top: Outline = [[0.77, 0.066], [0.82, 0.076], [0.83, 0.1], [0.815, 0.122], [0.79, 0.13], [0.64, 0.13], [0.632, 0.124], [0, 0.124]];
  // The profiles are pairs of radius and height, and they share their end points: the foot stops
  // at [0.77, 0.044], the lamp band runs from there to [0.77, 0.066], and the top starts there.
  // Move one and its neighbour must follow, or a gap opens.
  return new Model('pedestal')
    .add(turned(foot, 64), dark)
    .add(
      turned(
        [
          [0.77, 0.044],
          [0.77, 0.066],
        ],
        64,
      ),
      LAMP,
    )
    .add(turned(top, 64), steel)
    .add(ring(0.71, 0.004, 64, 5), LAMP, [0, 0.13, 0]);
}

export function gift(): Model {
  const paper = finish([0x6b34d6, 0x7a43e6], 'paint');
  const lidPaper = finish(0x8a55f2, 'paint');
  const ribbon = finish(0xffcf5a, 'gold');
  const [side, height] = [0.62, 0.42];
  const model = new Model('presente');
  const wall = shapeOf(rectangle(side, side, 0.03, 2), [rectangle(side - 0.05, side - 0.05, 0.02, 1)]);
  // The wall is drawn as a floor plan, and the turn about x stands its thickness upright. It is
  // placed by its upper rim, hence `height` and not 0.
  model.add(plate(wall, height, 0.008).rotateX(-Math.PI / 2), paper, [0, height, 0]);
  model.add(block([side - 0.03, 0.02, side - 0.03], [0, 0.014, 0], 0.004), paper);
  model.add(block([side - 0.12, 0.006, side - 0.12], [0, 0.05, 0], 0.002), LAMP);
  for (const turn of QUARTERS) {
    model.add(block([0.11, height - 0.01, 0.012], [0, height / 2, side / 2 + 0.002], 0.004).rotateY(turn), ribbon);
  }
  // Light comes out all round under the lid.
  model.add(
    plate(
      shapeOf(rectangle(side + 0.004, side + 0.004, 0.03, 2), [rectangle(side - 0.05, side - 0.05)]),
      0.01,
      0.001,
    ).rotateX(-Math.PI / 2),
    DIM_LAMP,
    [0, height + 0.004, 0],
  );

  // The pivot lies in the middle of the rim, not on an edge as with the parcel and the cube.
  const lid = model.part('presente_tampa', [0, height, 0]);
  lid.add(block([side + 0.05, 0.11, side + 0.05], [0, height + 0.06, 0], 0.02), lidPaper);
  // Two turns are enough, as a band crosses the whole lid: 0.684 long over a lid of 0.67.
  for (const turn of QUARTERS.slice(0, 2)) {
    lid.add(block([0.115, 0.118, side + 0.064], [0, height + 0.06, 0], 0.02).rotateY(turn), ribbon);
  }
  const knot = height + 0.125;
  for (const turn of [0.35, 0.35 + Math.PI, -0.75, -0.75 + Math.PI]) {
    // The shift comes before the turns, so that a loop swings about the knot. Its inner end
    // reaches x = 0.105 - 0.099 * 1.25 = -0.019 and is hidden in the knot.
    const loop = new TorusGeometry(0.085, 0.014, 6, 20).scale(1.25, 0.72, 3.4).translate(0.105, 0.055, 0);
    lid.add(loop.rotateZ(0.28).rotateY(turn), ribbon, [0, knot, 0]);
  }
  lid.add(block([0.085, 0.07, 0.085], [0, knot + 0.035, 0], 0.024), ribbon);
  // Here `side` is a sign for left or right and hides the width of the box.
  for (const side of SIDES) {
    const tail = pipe(
      [
        [0, 0.02, 0],
        [0.12 * side, 0.02, 0.12],
        [0.2 * side, 0.012, 0.24],
      ],
      0.012,
      10,
      6,
    );
    lid.add(tail, ribbon, [0, knot, 0]);
  }
  return model;
}

export function parcel(): Model {
  const card = finish([0xc08a52, 0xc99560], 'paper');
  const tape = finish(0x8b3dff, 'gloss');
  const label = finish(0xf2eee4, 'paper');
  const ink = finish(0x2a2430, 'paper');
  const [width, height, depth] = [0.84, 0.6, 0.7];
  const model = new Model('pacote');
  // The hole is 0.04 smaller than the outline, which leaves a wall 0.02 thick.
  const wall = shapeOf(rectangle(width, depth, 0.012, 1), [rectangle(width - 0.04, depth - 0.04)]);
  model.add(plate(wall, height, 0.006).rotateX(-Math.PI / 2), card, [0, height, 0]);
  model.add(block([width - 0.02, 0.02, depth - 0.02], [0, 0.012, 0], 0.004), card);
  model.add(block([width - 0.14, 0.006, depth - 0.14], [0, 0.06, 0], 0.002), LAMP);
  // The tape is split at the rim: this strip stays on the box, and the one over the top belongs to
  // the lid.
  model.add(block([0.11, 0.17, 0.008], [0, height - 0.085, depth / 2 + 0.002], 0.002), tape);
  model.add(block([0.3, 0.2, 0.008], [0.2, 0.2, depth / 2 + 0.002], 0.003), label);
  model.add(raisedLettering('CORVENA', 0.045, [0.2, 0.25, depth / 2 + 0.006], 0.004), ink);
  for (const [row, length] of [0.22, 0.16, 0.19].entries()) {
    // Adding half the length lines the rows up on the left at x = 0.09: the one of 0.16 has its
    // middle at 0.17 and ends at 0.25.
    model.add(block([length, 0.012, 0.004], [0.09 + length / 2, 0.2 - 0.03 * row, depth / 2 + 0.007], 0.001), ink);
  }
  for (const arrow of chevrons(0.13)) model.add(plate(arrow, 0.006, 0.001), ink, [-0.36, 0.2, depth / 2 + 0.006]);
  for (const side of SIDES) {
    const hold = plate(shapeOf(rectangle(0.16, 0.05, 0.024, 3)), 0.004, 0.001).rotateY((side * Math.PI) / 2);
    model.add(hold, ink, [side * (width / 2 + 0.003), 0.42, 0]);
  }

  // The pivot is on the back edge of the rim, so a turn about x lifts the front.
  const lid = model.part('pacote_tampa', [0, height, -depth / 2]);
  lid.add(block([width + 0.01, 0.026, depth + 0.01], [0, height + 0.015, 0], 0.006), card);
  lid.add(block([0.11, 0.008, depth + 0.02], [0, height + 0.031, 0], 0.002), tape);
  return model;
}

/** The warehouse's sealed offer: nobody sees what is inside. */
export function cube(): Model {
  const frame = finish(0x6b7182, 'steel');
  const panel = finish(0x262336, 'paint');
  const brass = finish(0xffc247, 'gold');
  const [side, height, beam] = [0.7, 0.58, 0.07];
  const half = side / 2;
  const model = new Model('cubo');
  const wall = shapeOf(rectangle(side - 0.04, side - 0.04), [rectangle(side - 0.1, side - 0.1)]);
  model.add(plate(wall, height - 0.02, 0.004).rotateX(-Math.PI / 2), panel, [0, height - 0.01, 0]);
  model.add(block([side - 0.04, 0.03, side - 0.04], [0, 0.02, 0], 0.006), panel);
  model.add(block([side - 0.16, 0.008, side - 0.16], [0, 0.06, 0], 0.002), LAMP);
  for (const turn of QUARTERS) {
    // The middle is half a beam inside both faces, 0.35 - 0.035 = 0.315, which keeps the post
    // flush with the outside.
    const post = block([beam, height, beam], [half - beam / 2, height / 2, half - beam / 2], 0.014);
    model.add(post.rotateY(turn), frame);
    for (const y of [beam / 2, height - beam / 2]) {
      // Two beams shorter than the side, 0.56, to fit between the posts.
      model.add(block([side - 2 * beam, beam * 0.9, beam * 0.8], [0, y, half - beam / 2], 0.012).rotateY(turn), frame);
    }
    model.add(raisedLettering('?', 0.26, [0, height / 2, half - 0.022], 0.012).rotateY(turn), LAMP);
    const line = shapeOf(rectangle(side - 0.2, height - 0.2, 0.03, 2), [
      rectangle(side - 0.216, height - 0.216, 0.024, 2),
    ]);
    model.add(
      plate(line, 0.008, 0.001)
        .translate(0, height / 2, half - 0.014)
        .rotateY(turn),
      DIM_LAMP,
    );
  }

  const lid = model.part('cubo_tampa', [0, height, -half]);
  lid.add(block([side + 0.02, 0.06, side + 0.02], [0, height + 0.034, 0], 0.018), frame);
  lid.add(block([side - 0.14, 0.06, side - 0.14], [0, height + 0.06, 0], 0.02), panel);
  for (const arrow of chevrons(0.2)) {
    lid.add(
      plate(arrow, 0.01, 0.002)
        .translate(-0.24, 0, 0)
        .rotateX(-Math.PI / 2),
      LAMP,
      [0, height + 0.096, 0],
    );
  }

  // The padlock hangs on the model and not on the lid, so it can move by itself.
  const lock = model.part('cubo_cadeado', [0, height - 0.06, half]);
  lock.add(block([0.17, 0.14, 0.06], [0, height - 0.12, half + 0.03], 0.02), brass);
  // Half a torus is an arch; its ends stand at height - 0.05, exactly where the brass body stops.
  lock.add(new TorusGeometry(0.052, 0.013, 8, 16, Math.PI), finish(0xdfe5ee, 'chrome'), [
    0,
    height - 0.05,
    half + 0.03,
  ]);
  lock.add(facing(drum(0.018, 0.01, 12, 0.002)), finish(0x1a1620, 'iron'), [0, height - 0.11, half + 0.062]);
  lock.add(block([0.012, 0.04, 0.008], [0, height - 0.13, half + 0.062], 0.002), finish(0x1a1620, 'iron'));
  return model;
}
