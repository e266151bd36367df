// Two freight containers, modelled like the real thing: corrugated sheet in a frame, cast corners, and doors that are
// held by rods. The doors stand at the right end, which the hall turns towards the viewer.
import type { BufferGeometry } from 'three';
import { seededRandom } from '@/base/seededGenerators';
import { raisedLettering } from '../bench/lettering';
import { DIM_LAMP, type Finish, finish, LAMP, Model } from '../bench/Model';
import {
  block,
  chevrons,
  corrugated,
  drum,
  facing,
  plainBox,
  plate,
  rectangle,
  rod,
  SIDES,
  shapeOf,
  spread,
  star,
} from '../bench/shapes';
import { coin, gem } from '../prizes/money';

interface FreightDesign {
  /**
   * Names the model, begins the names of its parts, and decides in addSigns whether the star and
   * the belts are added.
   */
  name: 'container' | 'cheio';
  length: number;
  height: number;
  width: number;
  sheet: Finish;
  frame: Finish;
  /** Cast corners, rods and handles. */
  fittings: Finish;
  lettering: Finish;
  serial: string;
  /**
   * Also seeds the arrangement of the prizes and decides how high they lie. With 0 no bars are
   * made.
   */
  goldBars: number;
}

const STEEL = finish(0xc3cad6, 'steel');
const GOLD = finish(0xffc247, 'gold');
const GOLD_BAR = finish([0xffc83a, 0xffdf7c], 'gold');
const LINING = finish(0x241d30, 'rubber');
const BOARDS = finish([0x8a5f38, 0x7d5430], 'wood');
const RUBBER = finish(0x14151a, 'rubber');

// biome-ignore format: a table
const DESIGNS: readonly FreightDesign[] = [
  { name: 'container', length: 1.52, height: 0.84, width: 0.72, sheet: finish(0x9a63ff, 'paint'), frame: finish(0x7541d6, 'paint'), fittings: STEEL, lettering: finish(0xf1edf9, 'paint'), serial: 'CRVU 240 118 7', goldBars: 0 },
  { name: 'cheio',     length: 1.64, height: 0.92, width: 0.76, sheet: finish(0x4d5366, 'paint'),  frame: finish(0x646b80, 'paint'),  fittings: GOLD,  lettering: GOLD,                     serial: 'CRVU 777 000 1', goldBars: 12 },
];

/**
 * The body begins at this height. Everything upright is measured from it, so a new value lifts the
 * whole container.
 */
const FOOT = 0.03;
const POST = 0.07;
const RIB = { pitch: 0.095, depth: 0.022, rows: 3 } as const;

function addFrame(model: Model, { length, height, width, frame, fittings }: FreightDesign): void {
  // Middle lines of the corner posts, set in by half a post so that the outer faces end exactly at
  // the stated length and width.
  const [x, z] = [length / 2 - POST / 2, width / 2 - POST / 2];
  for (const end of SIDES) {
    for (const side of SIDES) {
      model.add(block([POST, height, POST], [x * end, FOOT + height / 2, z * side], 0.01), frame);
      for (const y of [FOOT + 0.035, FOOT + height - 0.035])
        addCasting(model, fittings, [x * end, y, z * side], end, side);
    }
    for (const y of [FOOT + 0.035, FOOT + height - 0.035]) {
      // Here end picks one of the long sides, while on the next line it picks one of the short
      // ends. One loop thus lays all the rails, top and bottom.
      model.add(block([length - 2 * POST, 0.055, 0.05], [0, y, (z + 0.006) * end], 0.01), frame);
      model.add(block([0.05, 0.055, width - 2 * POST], [(x + 0.006) * end, y, 0], 0.01), frame);
    }
    // A line of light under the upper rail.
    model.add(plainBox([length - 2 * POST, 0.014, 0.012], [0, FOOT + height - 0.072, (width / 2 + 0.002) * end]), LAMP);
  }
}

/** With the oval holes that a crane reaches into. */
function addCasting(model: Model, metal: Finish, [x, y, z]: [number, number, number], dx: number, dz: number): void {
  // A casting is 0.092 wide on a post of 0.07, so it stands out by 0.011 all round.
  const [side, high] = [POST + 0.022, 0.085];
  model.add(block([side, high, side], [x, y, z], 0.012), metal);
  // Nothing is cut: each hole is a thin dark plate laid on the face. It has to be a function, as
  // rotateY changes the shape it is called on and each face needs a fresh one.
  const hole = () => plate(shapeOf(rectangle(0.036, 0.05, 0.017, 3)), 0.003, 0.0005);
  model.add(hole().rotateY(dz > 0 ? 0 : Math.PI), RUBBER, [x, y, z + dz * (side / 2 + 0.001)]);
  model.add(hole().rotateY((dx * Math.PI) / 2), RUBBER, [x + dx * (side / 2 + 0.001), y, z]);
}

function addShell(model: Model, { length, height, width, sheet }: FreightDesign): void {
  const inner = { length: length - 2 * POST, height: height - 0.11, width: width - 2 * POST };
  const middle = FOOT + height / 2;
  for (const side of SIDES) {
    // Built on the +z side and then turned about the middle of the container, so the far wall is
    // the same wall turned by half a circle and its ribs face outwards too.
    const wall = corrugated(inner.length, inner.height, RIB).translate(0, middle, width / 2 - 0.034);
    model.add(wall.rotateY(side > 0 ? 0 : Math.PI), sheet);
    // A dark sheet just behind the corrugated one, so that the inside shows a lining and not the
    // back of the paint.
    model.add(plainBox([inner.length, inner.height, 0.006], [0, middle, side * (width / 2 - 0.04)]), LINING);
  }
  // Only the left end is closed: a quarter turn to the negative side takes +z to -x. The right end
  // stays open for the doors.
  const end = corrugated(inner.width, inner.height, RIB).translate(0, middle, length / 2 - 0.034);
  model.add(end.rotateY(-Math.PI / 2), sheet);
  const roof = corrugated(inner.length, width - 0.1, { ...RIB, depth: 0.012 }).rotateX(-Math.PI / 2);
  model.add(roof, sheet, [0, FOOT + height - 0.026, 0]);
  model.add(plainBox([length - 0.1, 0.006, width - 0.1], [0, FOOT + height - 0.036, 0]), LINING);
  // The top of these boards is at FOOT + 0.04 + 0.015 = FOOT + 0.055, which addContents uses as
  // its floor. Change both together.
  model.add(block([length - 0.1, 0.03, width - 0.08], [0, FOOT + 0.04, 0], 0.004), BOARDS);
  model.add(block([0.01, inner.height - 0.08, inner.width - 0.06], [0.05 - length / 2 + POST, middle, 0], 0.002), LAMP);
}

function addSigns(model: Model, { name, length, height, width, lettering, serial }: FreightDesign): void {
  const front = width / 2 - 0.008;
  const middle = FOOT + height / 2;
  const board = (size: [number, number], at: [number, number]) =>
    model.add(plate(shapeOf(rectangle(...size, 0.02, 2)), 0.012, 0.003), finish(0x17151f, 'paint'), [
      at[0],
      at[1],
      front,
    ]);
  board([0.86, 0.25], [-0.14, middle + 0.03]);
  model.add(raisedLettering('CORVENA', 0.16, [-0.14, middle + 0.03, front], 0.014), lettering);
  // No board lies behind the serial, so it is set 0.012 deeper than the name, nearer to the sheet.
  model.add(raisedLettering(serial, 0.038, [0.28, FOOT + height - 0.125, front - 0.012], 0.012), lettering);
  for (const arrow of chevrons(0.085, 6)) {
    model.add(plate(arrow, 0.014, 0.002), name === 'cheio' ? GOLD : DIM_LAMP, [-0.57, middle - 0.19, front]);
  }
  // From here on only the other design is dressed, so the fixed places of the belts need to suit
  // its length alone.
  if (name === 'container') return;
  // The best of them is sealed with a star, and belted in gold.
  const at = [length / 2 - 0.33, middle + 0.03] as const;
  model.add(facing(drum(0.145, 0.03, 40, 0.008)), finish(0x17151f, 'gloss'), [...at, front]);
  model.add(plate(shapeOf(star(0.125, 0.055, 5)), 0.034, 0.012), GOLD, [...at, front + 0.034]);
  // Each belt is two uprights and a strap over the roof. The disc reaches from x = 0.345 to 0.635,
  // clear of the belt at 0.3.
  for (const x of [-0.62, 0.3]) {
    for (const side of SIDES)
      model.add(block([0.035, height - 0.02, 0.014], [x, middle, side * (width / 2 + 0.004)], 0.004), GOLD);
    model.add(block([0.035, 0.014, width + 0.02], [x, FOOT + height + 0.004, 0], 0.004), GOLD);
  }
}

/** What is worth the wait stands right behind the doors. */
function addContents(model: Model, { name, length, width, goldBars, height }: FreightDesign): void {
  const inside = model.fixedPart(`${name}_dentro`);
  // A generator of its own for each container, seeded with 5 or 17, so the two are strewn
  // differently and neither depends on what was modelled before.
  const random = seededRandom(goldBars + 5);
  const floor = FOOT + 0.055;
  const brink = length / 2 - 0.2;
  inside.add(block([0.4, 0.3, width - 0.2], [brink - 0.42, floor + 0.15, 0], 0.02), BOARDS);
  inside.add(block([0.41, 0.03, width - 0.19], [brink - 0.42, floor + 0.23, 0], 0.006), STEEL);
  inside.add(block([0.02, 0.02, width - 0.16], [brink + 0.12, floor + 0.006, 0], 0.004), LAMP);
  for (let bar = 0; bar < goldBars; bar++) {
    // Four bars to a row, so twelve make three rows, and each odd row is shifted by 0.03. Bar 5 is
    // in row 1 at place 1: z = -0.5 * 0.125 + 0.03 = -0.0325, and its middle is 0.078 above the
    // floor.
    const [row, place] = [Math.floor(bar / 4), bar % 4];
    const z = (place - 1.5) * 0.125 + 0.03 * (row % 2);
    inside.add(block([0.22, 0.05, 0.11], [brink - 0.08, floor + 0.025 + 0.053 * row, z], 0.014), GOLD_BAR);
  }
  for (const z of spread(-0.2, 0.2, 6)) {
    // Three rows of bars end 0.156 above the floor, so the prizes go to 0.2 there. Without bars
    // they lie at 0.05.
    const [turn, up] = [6 * random(), goldBars ? 0.2 : 0.05];
    const prize = random() < 0.5 ? gem() : coin();
    const x = brink - 0.1 + 0.12 * random();
    // Scaling comes first and moving last. The other way round, the prize's distance from the
    // origin would shrink and turn along with it.
    inside.take(prize, (shape) =>
      shape
        .scale(0.7, 0.7, 0.7)
        .rotateX(0.8)
        .rotateY(turn)
        .translate(x, floor + up, z),
    );
  }
  inside.add(plainBox([length - 0.4, 0.01, 0.03], [0, FOOT + height - 0.05, 0]), LAMP);
}

/** Both doors are modelled in front view, then turned onto the end. */
function addDoor(model: Model, design: FreightDesign, side: -1 | 1): void {
  const { name, length, height, width, sheet, frame, fittings } = design;
  const letter = side < 0 ? 'e' : 'd';
  // Each leaf is 0.012 narrower than half the container and centred on its half, which leaves
  // 0.006 free at the hinge and 0.006 at the middle.
  const across = width / 2 - 0.012;
  const [middleX, middleY] = [(side * width) / 4, FOOT + height / 2];
  // Turning the front view onto the end takes +x to -z. The leaf with side = 1 therefore ends up
  // at negative z, and its hinge line is at z = -width / 2. That is why side is negated here but
  // not in the shapes.
  const door = model.part(`${name}_porta_${letter}`, [length / 2, 0, (-side * width) / 2]);
  const onEnd = (shape: BufferGeometry) => shape.rotateY(Math.PI / 2).translate(length / 2, 0, 0);
  const add = (part: Model, shape: BufferGeometry, look: Finish) => part.add(onEnd(shape), look);

  add(door, block([across, height - 0.03, 0.028], [middleX, middleY, 0.022], 0.008), frame);
  for (const y of spread(-0.3, 0.3, 4)) {
    add(door, block([across - 0.07, 0.14 * height, 0.014], [middleX, middleY + y * height, 0.04], 0.006), sheet);
  }
  // The seal reaches from 0.002 to 0.014 off the middle line, past the leaf's edge at 0.006. The
  // gap of 0.012 between the leaves shrinks to 0.004.
  add(door, block([0.012, height - 0.05, 0.034], [0.008 * side, middleY, 0.024], 0.003), RUBBER);
  for (const y of spread(-0.36, 0.36, 4)) {
    add(
      door,
      drum(0.014, 0.07, 10, 0.003).translate(side * (width / 2 - 0.004), middleY + y * height, 0.036),
      fittings,
    );
  }
  for (const [n, x] of [0.075, 0.24].entries()) {
    const at = side * x;
    add(door, rod([at, FOOT + 0.03, 0.066], [at, FOOT + height - 0.03, 0.066], 0.011, 10), fittings);
    for (const y of [-0.42, -0.16, 0.2, 0.42]) {
      add(door, block([0.045, 0.03, 0.03], [at, middleY + y * height, 0.056], 0.007), fittings);
    }
    const handleY = middleY - 0.03 - 0.07 * n;
    // The handle belongs to the door and goes along with it. Its own point is on the line of its
    // rod, again with the sign changed, because x of the front view becomes -z.
    const handle = door.part(`${name}_trava_${letter}${n + 1}`, [length / 2 + 0.08, 0, -at]);
    add(handle, block([0.115, 0.026, 0.014], [at + 0.045 * side, handleY, 0.084], 0.006), fittings);
    add(handle, drum(0.02, 0.04, 12, 0.005).translate(at, handleY, 0.074), fittings);
  }
  if (side > 0) add(door, block([0.05, 0.05, 0.02], [0.16, middleY + 0.24 * height, 0.05], 0.008), LAMP);
}

export function freight(): Model[] {
  return DESIGNS.map((design) => {
    const model = new Model(design.name);
    addFrame(model, design);
    addShell(model, design);
    addSigns(model, design);
    addContents(model, design);
    for (const side of SIDES) addDoor(model, design, side);
    return model;
  });
}
