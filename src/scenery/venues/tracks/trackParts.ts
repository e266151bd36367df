/**
 * What circuits and drag strips are furnished with. A set's own frame is the road's: x across it, and the road
 * distance D at z = −D.
 */
import type { Random } from '@/base/seededGenerators';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import { type Paint, QuadBatch, type Span } from './QuadBatch';

/** One mesh each. */
export interface TrackBatches {
  readonly solid: QuadBatch;
  /** What shines by itself. */
  readonly lit: QuadBatch;
  /** Markings that lie flat on the road. */
  readonly deck: QuadBatch;
  readonly banner: QuadBatch;
  /** The light that lamps cast on the ground. */
  readonly pool: QuadBatch;
}

/**
 * Only the banner and the pool carry texture coordinates, since their materials are the ones that
 * draw a texture. The keys must match those of the materials in trackMeshes, which pairs the two
 * by name.
 */
export function trackBatches(): TrackBatches {
  return {
    solid: new QuadBatch(),
    lit: new QuadBatch(),
    deck: new QuadBatch(),
    banner: new QuadBatch(true),
    pool: new QuadBatch(true),
  };
}

const DARK_METAL = 0x2a2c33;
const MAST_METAL = 0x6d7179;

const CHECKER = { columns: 16, rowM: 0.6, y: 0.035, dark: 0x111111, light: 0xe9e6df } as const;

export function addCheckerLine({ deck }: TrackBatches, z: number): void {
  const { columns, rowM, y, dark, light } = CHECKER;
  const width = (2 * ROAD_HALF_WIDTH) / columns;
  for (let column = 0; column < columns; column++) {
    const x = column * width - ROAD_HALF_WIDTH;
    for (const row of [0, 1]) {
      // Row 0 ends at z and row 1 begins there, so the line is centred on z and reaches 0.6 to
      // either side.
      const from = z + (row - 1) * rowM;
      deck.floor([x, x + width], [from, from + rowM], y, (column + row) % 2 === 1 ? dark : light);
    }
  }
}

const GANTRY = { post: 0.4, height: 7.4, beamHeight: 0.3, overhang: 0.4 } as const;
const BANNER = { y: 6.6, height: 1.5, fromBeamM: 0.12 } as const;

/** `halfSpan` reaches to the posts. The banner shows one row of a texture that has `rows`. */
export function addGantry({ solid, banner }: TrackBatches, z: number, halfSpan: number, row: number, rows: number) {
  const { post, height, beamHeight, overhang } = GANTRY;
  // Measured to the middle of a post, which puts its inner face 0.2 beyond `halfSpan`. The beam
  // adds one post width to twice this, and so ends flush with the outer faces.
  const reach = halfSpan + overhang;
  for (const side of [-1, 1]) solid.box([post, height, post], [side * reach, 0, z], DARK_METAL);
  solid.box([2 * reach + post, beamHeight, post], [0, height, z], DARK_METAL);
  // Two banners hang back to back. The sign also turns the horizontal half axis, so each faces
  // away from the other and its words read the right way round from its own side.
  for (const side of [1, -1]) {
    const at = [0, BANNER.y, z + side * BANNER.fromBeamM] as const;
    // Rows count from the top, but v rises from the bottom. Of two rows, row 0 gets v from 0.5 to
    // 1 and row 1 from 0 to 0.5.
    const cell = [0, 1 - (row + 1) / rows, 1, 1 - row / rows] as const;
    banner.face(at, [side * reach, 0, 0], [0, BANNER.height / 2, 0], 0xffffff, cell);
  }
}

export const CROWD_COLOURS = [
  0xd8d2c4, 0x2b3a67, 0xb23a48, 0x2f6f4f, 0xe0b23c, 0x6b4aa0, 0x1f1f24, 0x8a8f99, 0xc96f2d, 0x3c8fbf,
] as const;
const STEPS = { count: 5, depth: 1.2, firstM: 0.6, height: 0.5, rise: 0.55, colours: [0x666a73, 0x5a5e66] } as const;
const SEATS = { margin: 0.8, gap: 1.5, moreGap: 0.6, emptyShare: 0.22, jitter: 0.3 } as const;
const PERSON = {
  width: 0.42,
  depth: 0.36,
  height: 0.75,
  taller: 0.15,
  head: 0.24,
  headY: 0.8,
  skin: 0xc89a78,
} as const;
const STAND = {
  wall: { depth: 0.4, height: 5.2, atM: 6.4, colour: 0x3c3f46 },
  post: { size: 0.25, height: 5.6, atM: 0.3, everyM: 12, colour: 0x9aa0a8 },
  roof: { depth: 6.8, height: 0.25, atM: 3.2, overhang: 0.6, colour: 0x23262e },
  lamp: { size: [1.6, 0.08, 0.5], y: 5.45, atM: 3, fromM: 4, everyM: 8, untilM: 2, colour: [1.25, 1.2, 1.05] },
} as const;

/** `inner` is its edge's distance from the road's centre, to the left of the road. Without `crowd` it is empty. */
export function addGrandstand(batches: TrackBatches, inner: number, [z0, z1]: Span, crowd: Random | null): void {
  // `z0` must be the smaller end: the length would otherwise be negative and the loops for posts,
  // lamps and people would not run.
  const { solid, lit } = batches;
  const { wall, post, roof, lamp } = STAND;
  const length = z1 - z0;
  const middle = (z0 + z1) / 2;
  for (let step = 0; step < STEPS.count; step++) {
    const x = -(inner + STEPS.firstM + step * STEPS.depth);
    // Every step is a block that stands on the ground, so its height is also the level on which
    // its crowd is placed: 0.5 for the first and 2.7 for the fifth.
    const height = STEPS.height + step * STEPS.rise;
    solid.box([STEPS.depth, height, length], [x, 0, middle], STEPS.colours[step % 2]);
    if (crowd) seatCrowd(solid, x, height, [z0, z1], crowd);
  }
  solid.box([wall.depth, wall.height, length], [-(inner + wall.atM), 0, middle], wall.colour);
  // The small allowance keeps the post at the far end if the sum of steps lands a hair beyond it.
  // A stand of 180 gets 16 posts; one of 220 gets 19, the last 4 short of the end.
  for (let z = z0; z <= z1 + 0.01; z += post.everyM) {
    solid.box([post.size, post.height, post.size], [-(inner + post.atM), 0, z], post.colour);
  }
  solid.box([roof.depth, roof.height, length + roof.overhang], [-(inner + roof.atM), post.height, middle], roof.colour);
  for (let z = z0 + lamp.fromM; z < z1 - lamp.untilM; z += lamp.everyM) {
    lit.box(lamp.size, [-(inner + lamp.atM), lamp.y, z], lamp.colour);
  }
}

/** The order of the draws decides who sits where: it is the same on every device. */
function seatCrowd(solid: QuadBatch, x: number, y: number, [z0, z1]: Span, random: Random): void {
  const { margin, gap, moreGap, emptyShare, jitter } = SEATS;
  const { width, depth, height, taller, head, headY, skin } = PERSON;
  const aside = (): number => x - (random() - 0.5) * jitter;
  // The step is drawn for empty places too, as `continue` still runs it. An empty place uses two
  // draws and a taken one six, and since all steps of a stand share the generator, one draw more
  // or less reseats everybody after it.
  for (let z = z0 + margin; z < z1 - margin; z += gap + moreGap * random()) {
    if (random() < emptyShare) continue;
    const colour = CROWD_COLOURS[Math.floor(random() * CROWD_COLOURS.length)];
    // Drawn before the box is put together. Written inside the call below, it would come after the
    // draw for the height and change the crowd.
    const bodyX = aside();
    solid.box([width, height + taller * random(), depth], [bodyX, y, z], colour);
    solid.box([head, head, head], [aside(), y + headY, z], skin);
  }
}

const MAST = {
  size: [0.45, 15, 0.45],
  head: [3.2, 0.3, 0.8],
  lamp: { size: [3, 0.25, 0.7], y: 14.75, colour: [2.2, 2.1, 1.8] },
  pool: { half: 12, brightness: 0.16, towardRoad: 0.55 },
} as const;

export function addLightMast(batches: TrackBatches, x: number, z: number): void {
  const { size, head, lamp, pool } = MAST;
  // The road's centre is x = 0, so scaling x moves the pool toward the road from either side. A
  // mast at x = 10 lights the ground around 5.5, from -6.5 to 17.5.
  addLightPool(batches, pool.towardRoad * x, z, pool.half, pool.brightness);
  batches.solid.box(size, [x, 0, z], MAST_METAL);
  batches.solid.box(head, [x, size[1], z], DARK_METAL);
  batches.lit.box(lamp.size, [x, lamp.y, z], lamp.colour);
}

const POOL = { y: 0.05, warmth: [1, 0.95, 0.82] } as const;

function addLightPool({ pool }: TrackBatches, x: number, z: number, half: number, brightness: number): void {
  const [r, g, b] = POOL.warmth;
  // The face's default texture rectangle spreads the whole gradient over this square, with its
  // bright middle at (x, z). Brightness is multiplied into the colour, as linear light.
  pool.floor([x - half, x + half], [z - half, z + half], POOL.y, [r * brightness, g * brightness, b * brightness]);
}

/** Across the yard: two rows of bays, then whatever closes it off. */
const LOT = {
  width: 13,
  surface: { y: 0.02, colour: 0x3b3e45 },
  line: {
    fromM: 1.2,
    width: 0.12,
    y: 0.03,
    colour: 0x9a9da4,
    rows: [
      [1, 5.8],
      [6.2, 11],
    ],
  },
  wall: { size: [0.4, 1.2], atM: 13.5, colour: 0x80838a },
} as const;
/** Between two bays, which is also how far apart the cars stand. */
export const BAY_M = 3.1;
const PIT_BUILDING = {
  size: [6, 4.6],
  atM: 16.5,
  colour: 0x7c7f87,
  roof: { width: 6.6, height: 0.4, overhang: 0.6 },
  door: {
    atM: 13.48,
    y: 1.4,
    halfHeight: 1.3,
    halfWidth: 2.2,
    fromM: 3,
    everyM: 6,
    untilM: 2,
    colour: [0.55, 0.5, 0.42],
  },
  strip: { size: [0.12, 0.5], atM: 13.6, y: 4, shorterM: 4, longestM: 18, colour: [0.3, 0.12, 0.5] },
} as const;
const YARD_LAMP = {
  fromM: 6,
  everyM: 18,
  atM: 6.5,
  post: [0.25, 7, 0.25],
  head: { size: [1.4, 0.2, 0.5], colour: [1.6, 1.5, 1.25] },
  pool: { half: 9, brightness: 0.24 },
} as const;

/** On the right, from `x0` outward. It ends at a row of garages or at a low wall. */
export function addPitLot(batches: TrackBatches, x0: number, middle: number, length: number, garages: boolean): void {
  const { solid } = batches;
  const { surface, line, wall, width } = LOT;
  const span: Span = [middle - length / 2, middle + length / 2];
  solid.floor([x0, x0 + width], span, surface.y, surface.colour);
  // Lines are counted from the end with the smaller z: a lot of 50 gets 16, from 23.8 before its
  // middle to 22.7 after it. The two rows are centred at 3.4 and 8.6 from `x0`, the same numbers
  // as the columns in pitSlots, so a change to one needs the other.
  for (let z = span[0] + line.fromM; z < span[1]; z += BAY_M) {
    const across: Span = [z - line.width / 2, z + line.width / 2];
    for (const [from, to] of line.rows) solid.floor([x0 + from, x0 + to], across, line.y, line.colour);
  }
  if (garages) addPitBuilding(batches, x0, middle, length);
  else solid.box([...wall.size, length], [x0 + wall.atM, 0, middle], wall.colour);
  addYardLamps(batches, x0, span);
}

function addPitBuilding({ solid, lit }: TrackBatches, x0: number, middle: number, length: number): void {
  const { size, atM, colour, roof, door, strip } = PIT_BUILDING;
  solid.box([...size, length], [x0 + atM, 0, middle], colour);
  solid.box([roof.width, roof.height, length + roof.overhang], [x0 + atM, size[1], middle], DARK_METAL);
  // Limits the middles of the doors, not their edges. A length of 50 gives eight, from 22 before
  // the middle to 20 after it.
  const end = middle + length / 2 - door.untilM;
  for (let z = middle - length / 2 + door.fromM; z < end; z += door.everyM) {
    // The half axes are ordered so that the door faces the road. It stands 0.02 in front of the
    // building's wall, which begins at 13.5; in the same plane the two would flicker.
    lit.face([x0 + door.atM, door.y, z], [0, 0, door.halfWidth], [0, door.halfHeight, 0], door.colour);
  }
  const stripLength = Math.min(length - strip.shorterM, strip.longestM);
  lit.box([...strip.size, stripLength], [x0 + strip.atM, strip.y, middle], strip.colour);
}

function addYardLamps(batches: TrackBatches, x0: number, [z0, z1]: Span): void {
  const { fromM, everyM, atM, post, head, pool } = YARD_LAMP;
  // A yard of 50 gets three lamps, at 19 and 1 before its middle and 17 after it.
  for (let z = z0 + fromM; z < z1; z += everyM) {
    batches.solid.box(post, [x0 + atM, 0, z], MAST_METAL);
    batches.lit.box(head.size, [x0 + atM, post[1], z], head.colour);
    addLightPool(batches, x0 + atM, z, pool.half, pool.brightness);
  }
}

const KERB = { tileM: 3, lastM: 0.5, y: 0.03, across: [-0.05, 1.15], colours: [0xc8202e, 0xe8e6e0] } as const;

/** Red and white tiles on both sides of a curve between two road distances. */
export function addKerbs({ deck }: TrackBatches, from: number, to: number): void {
  const { tileM, lastM, y, across, colours } = KERB;
  const [inner, outer] = across.map((x) => ROAD_HALF_WIDTH + x);
  // Tiles are always whole, and none starts with 0.5 or less to go. A curve of 20 gets seven and
  // ends 1 too far; one of 18.4 gets six and ends 0.4 short.
  for (let at = from, tile = 0; at < to - lastM; at += tileM, tile++) {
    // Both spans run from the smaller to the larger value. With one of them swapped, the floor's
    // normal would point down.
    const span: Span = [-at - tileM, -at];
    const colour = colours[tile % 2];
    deck.floor([inner, outer], span, y, colour);
    deck.floor([-outer, -inner], span, y, colour);
  }
}

/**
 * The lamps' z goes with `d` and the housing's depth and must be changed with them: the housing's
 * near face is at -6 + 0.2 = -5.8, and the lamps reach from -5.81 to -5.75, so they stand out
 * toward the start.
 */
const START_LIGHTS = {
  d: 6,
  fromEdgeM: 1.4,
  pole: [0.3, 3.2, 0.3],
  housing: { size: [0.7, 2.2, 0.4], colour: 0x15161a },
  lamp: { size: [0.36, 0.3, 0.06], z: -5.78 },
} as const;
/**
 * Each y is the bottom of a lamp 0.3 tall, which leaves gaps of 0.2. All four must fit in the
 * housing, which reaches from 3.2 to 5.4.
 */
const START_LAMPS: readonly (readonly [y: number, colour: Paint])[] = [
  [4.9, [2.4, 1.3, 0.2]],
  [4.4, [2.4, 1.3, 0.2]],
  [3.9, [2.4, 1.3, 0.2]],
  [3.4, [0.3, 2.4, 0.6]],
];

/** The tree of lamps to the left of a drag strip's start. */
export function addStartLights({ solid, lit }: TrackBatches, halfWidth: number): void {
  const { d, fromEdgeM, pole, housing, lamp } = START_LIGHTS;
  const x = -(halfWidth + fromEdgeM);
  solid.box(pole, [x, 0, -d], DARK_METAL);
  solid.box(housing.size, [x, pole[1], -d], housing.colour);
  for (const [y, colour] of START_LAMPS) lit.box(lamp.size, [x, y, lamp.z], colour);
}
