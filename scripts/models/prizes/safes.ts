// Four safes, from a cash box to a small bank vault. The door and its wheel are parts that the game turns.
import type { BufferGeometry } from 'three';
import { seededRandom } from '@/base/seededGenerators';
import { type Finish, finish, LAMP, Model } from '../bench/Model';
import {
  block,
  chevrons,
  drum,
  facing,
  plate,
  polygon,
  rectangle,
  ring,
  rod,
  SIDES,
  shapeOf,
  spread,
} from '../bench/shapes';
import { gem } from './money';

/**
 * Builds four safes from a table of sizes, finishes and counts. For a row of the table, safes()
 * makes a model and hands it to addBody, addContents and addDoor, and addDoor passes its door on
 * to addWheel. They share no state but the model; what makes them fit is that they derive the
 * opening from the same FEET and WALL. The door is a part of the safe and the wheel a part of the
 * door, so the wheel goes along when the door swings. Positions inside both parts remain those of
 * the whole safe.
 */
interface SafeDesign {
  name: string;
  width: number;
  height: number;
  depth: number;
  body: Finish;
  door: Finish;
  trim: Finish;
  /** Spokes of the wheel; the smallest has a knob. */
  spokes: number;
  /** Rows of bolts along the door's free edge. */
  bolts: number;
  /**
   * Shelves above the bottom. The count also seeds the scatter of the gems, so two designs with
   * the same count draw the same numbers.
   */
  shelves: number;
  /**
   * Bars of gold on the bottom, stacked in rows of three: 8 makes rows of 3, 3 and 2.
   */
  bars: number;
}

const STEEL = finish(0xb9c0ca, 'steel');
const CHROME = finish(0xdfe5ee, 'chrome');
const GOLD = finish(0xffc247, 'gold');
const GOLD_BAR = finish([0xffc83a, 0xffdf7c], 'gold');
const LINING = finish(0x2a2036, 'rubber');
const BLACK = finish(0x22242b, 'iron');

// biome-ignore format: a table
const DESIGNS: readonly SafeDesign[] = [
  { name: 'cofre_p', width: 0.5,  height: 0.42, depth: 0.4,  body: finish(0x5b6472, 'paint'), door: finish(0x79869a, 'paint'), trim: STEEL,  spokes: 0, bolts: 2, shelves: 0, bars: 0 },
  { name: 'cofre_m', width: 0.6,  height: 0.6,  depth: 0.46, body: finish(0x1f4a86, 'paint'), door: finish(0x2d68b8, 'paint'), trim: CHROME, spokes: 3, bolts: 3, shelves: 1, bars: 0 },
  { name: 'cofre_g', width: 0.7,  height: 0.78, depth: 0.52, body: finish(0x4a2391, 'paint'), door: finish(0x6a35c9, 'paint'), trim: GOLD,   spokes: 4, bolts: 4, shelves: 1, bars: 3 },
  { name: 'cofre_l', width: 0.86, height: 0.94, depth: 0.6,  body: finish(0x30333d, 'iron'),  door: finish(0x4a4f5c, 'steel'), trim: GOLD,   spokes: 5, bolts: 5, shelves: 2, bars: 8 },
];

/**
 * The body starts at this height, so anything placed by the height of the safe has to add it.
 */
const FEET = 0.035;
/**
 * The body, the contents and the door all subtract it twice to get the opening; a width of 0.5
 * leaves 0.38.
 */
const WALL = 0.06;

function addBody(model: Model, { width, height, depth, body, trim, name }: SafeDesign): void {
  const middle = FEET + height / 2;
  const hole = rectangle(width - 2 * WALL, height - 2 * WALL, 0.015, 1);
  // A frame as deep as the safe, open at both ends; the next block closes the back.
  model.add(plate(shapeOf(rectangle(width, height, 0.035, 3), [hole]), depth, 0.016), body, [0, middle, depth / 2]);
  model.add(block([width - 0.04, height - 0.04, 0.03], [0, middle, 0.02 - depth / 2], 0.01), body);
  model.add(block([width - 2 * WALL, height - 2 * WALL, 0.02], [0, middle, 0.05 - depth / 2], 0.004), LINING);
  for (const x of SIDES) {
    for (const z of SIDES) {
      model.add(drum(0.035, FEET + 0.01, 12, 0.006), BLACK, [x * (width / 2 - 0.07), FEET / 2, z * (depth / 2 - 0.07)]);
    }
  }
  // The smallest is told by its name, here and in addDoor. Renaming it in the table would give it
  // armoured corners and chevrons, and take its handle away.
  if (name === 'cofre_p') {
    model.add(handle(width), trim, [0, FEET + height, 0]);
    return;
  }
  // Armoured corners.
  for (const x of SIDES) {
    for (const y of SIDES) {
      const at = [x * (width / 2 - 0.03), middle + y * (height / 2 - 0.03)] as const;
      // The middle is 0.03 inside the edge and half the block is 0.0425, so the armour stands out
      // by 0.0125.
      model.add(block([0.085, 0.085, depth + 0.012], [...at, 0], 0.018), trim);
    }
  }
}

function handle(width: number): BufferGeometry {
  // Half the length of the handle: 0.14 for a safe 0.5 wide. The outline runs along the underside
  // from left to right and comes back over the top.
  const grip = 0.28 * width;
  return plate(
    shapeOf(
      [
        [-grip, 0],
        [-grip + 0.02, 0],
        [-grip + 0.03, 0.035],
        [grip - 0.03, 0.035],
        [grip - 0.02, 0],
        [grip, 0],
        [grip - 0.015, 0.055],
        [0.015 - grip, 0.055],
      ],
      [],
    ),
    0.035,
    0.006,
  ).translate(0, 0, 0.0175);
}

/** Something worth the noise: gems on every floor of it, and bars of gold. */
function addContents(model: Model, { width, height, depth, shelves, bars }: SafeDesign): void {
  const random = seededRandom(shelves + 7);
  const inner = { width: width - 2 * WALL, height: height - 2 * WALL, depth: depth - 0.14 };
  // The last value is the ceiling and is dropped. With two shelves in a height of 0.82, the four
  // values are 0.095, 0.368, 0.642 and 0.915, and the first three are floors.
  const floors = spread(FEET + WALL, FEET + WALL + inner.height, shelves + 2).slice(0, -1);
  model.add(
    block([0.8 * inner.width, 0.8 * inner.height, 0.008], [0, FEET + height / 2, 0.075 - depth / 2], 0.002),
    LAMP,
  );
  for (const [floor, y] of floors.entries()) {
    // Floor 0 is the bottom of the body itself and needs no board.
    if (floor > 0) model.add(block([inner.width, 0.014, inner.depth], [0, y, 0.02], 0.004), BLACK);
    for (const x of spread(-0.38, 0.38, 6)) {
      // A gem takes four draws, three here and one for its depth. Another draw, or another order,
      // changes the gems that follow.
      const [scale, turn, tilt] = [0.34 + 0.2 * random(), 6 * random(), random() - 0.5];
      const at = [x * inner.width, y + 0.05, 0.08 + 0.1 * random()] as const;
      // Size and turns come before the move, because they work about the origin, where gem() has
      // its middle.
      model.take(gem(), (stone) =>
        stone
          .scale(scale, scale, scale)
          .rotateZ(tilt)
          .rotateY(turn)
          .translate(...at),
      );
    }
  }
  for (let bar = 0; bar < bars; bar++) {
    const row = Math.floor(bar / 3);
    // Odd rows are shifted by 0.06, like bricks. Bar 4 is in row 1, column 1, and gets x = 0.13 -
    // 0.13 + 0.06 = 0.06.
    const x = (bar % 3) * 0.13 - 0.13 + 0.06 * (row % 2);
    model.add(block([0.115, 0.045, 0.2], [x, floors[0] + 0.025 + 0.048 * row, -0.06], 0.012), GOLD_BAR);
  }
}

function addDoor(safe: Model, design: SafeDesign): void {
  const { name, width, height, depth, door: paint, trim, bolts } = design;
  // The door is 0.012 smaller than the opening, which leaves a slit of 0.006 on each side.
  const [across, up] = [width - 2 * WALL - 0.012, height - 2 * WALL - 0.012];
  const hinge = -width / 2 + WALL;
  const front = depth / 2 + 0.012;
  const middle = FEET + height / 2;
  // The pivot is the left edge of the opening at the front of the body, so a turn about y opens
  // the door.
  const door = safe.part(`${name}_porta`, [hinge, 0, depth / 2]);
  door.add(plate(shapeOf(rectangle(across, up, 0.02, 2)), 0.06, 0.012), paint, [0, middle, front]);
  door.add(plate(shapeOf(rectangle(across - 0.09, up - 0.09, 0.03, 3)), 0.014, 0.006), paint, [
    0,
    middle,
    front + 0.012,
  ]);
  door.add(block([across - 0.1, up - 0.1, 0.03], [0, middle, front - 0.07], 0.01), STEEL);
  for (const y of spread(-0.36, 0.36, bolts)) {
    const bolt = drum(0.014, 0.05, 10, 0.003).rotateZ(Math.PI / 2);
    // The bolts reach past the steel plate on the side away from the hinge but end 0.01 short of
    // the door's edge, so they clear the frame.
    door.add(bolt, CHROME, [across / 2 - 0.035, middle + y * up, front - 0.07]);
  }
  for (const y of SIDES) {
    door.add(drum(0.02, 0.12, 12, 0.005), trim, [hinge - 0.004, middle + 0.32 * y * up, front + 0.01]);
  }
  addWheel(door, design, [0.06 * width, middle, front + 0.012]);
  if (name !== 'cofre_p') {
    for (const arrow of chevrons(0.045))
      door.add(plate(arrow, 0.008, 0.002), trim, [-0.06, middle - 0.36 * up, front + 0.02]);
  }
}

function addWheel(door: Model, { name, width, trim, spokes }: SafeDesign, [x, y, z]: [number, number, number]): void {
  const radius = (spokes > 0 ? 0.2 : 0.12) * width;
  // The dark disc and the glowing ring belong to the door, so they stay still while the wheel
  // turns.
  door.add(facing(drum(radius * 0.78, 0.02, 32, 0.006)), BLACK, [x, y, z + 0.008]);
  door.add(facing(ring(radius * 0.8, 0.006, 40, 6)), LAMP, [x, y, z + 0.016]);
  const wheel = door.part(`${name}_trava`, [x, y, z]);
  wheel.add(facing(drum(radius * 0.34, 0.07, 24, 0.01)), trim, [x, y, z + 0.035]);
  if (spokes === 0) {
    wheel.add(plate(shapeOf(polygon(radius * 0.62, 12)), 0.03, 0.008), trim, [x, y, z + 0.05]);
    // The mark sits above the centre, so that it shows how far the knob is turned.
    wheel.add(block([0.01, radius * 0.4, 0.01], [x, y + radius * 0.38, z + 0.052], 0.002), BLACK);
    return;
  }
  wheel.add(facing(ring(radius, 0.014, 40, 8)), trim, [x, y, z + 0.055]);
  for (let spoke = 0; spoke < spokes; spoke++) {
    // The quarter turn points the first spoke straight up. Spokes run to 1.16 radii, through the
    // rim, and end in a grip.
    const angle = (2 * Math.PI * spoke) / spokes + Math.PI / 2;
    const tip = [x + 1.16 * radius * Math.cos(angle), y + 1.16 * radius * Math.sin(angle), z + 0.055] as const;
    wheel.add(rod([x, y, z + 0.055], tip, 0.01, 8), trim);
    wheel.add(facing(drum(0.02, 0.035, 12, 0.007)), trim, tip);
  }
}

export function safes(): Model[] {
  return DESIGNS.map((design) => {
    const safe = new Model(design.name);
    addBody(safe, design);
    addContents(safe, design);
    addDoor(safe, design);
    return safe;
  });
}
