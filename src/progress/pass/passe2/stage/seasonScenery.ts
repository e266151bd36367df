/**
 * What stands around the turntable in each season, so that every one is a place of its own: a blossoming garden gate, a
 * window over a city in the storm, a snowed-in corner with its tree, a lava cave, and a port among the stars.
 */
import type { BufferGeometry } from 'three';
import { drawWithin, seededXorshift } from '@/base/seededGenerators';
import type { Passe2SeasonId } from '../passe2Seasons';
import { box, cone, lamp, lump, post, ring, type Scenery, solid } from './propPieces';

/**
 * Each builder that scatters things starts its generator from this fixed number, so a season looks
 * the same each time it is built. An added or removed draw shifts all the draws after it.
 */
const SEED = 0x2545f491;
/** Views painted on the back wall, each layer over the one before. */
const VIEW_Z = -3.8;

/** A flat layer of such a view. */
function layer(lamps: Scenery['lamps'], shape: BufferGeometry, colour: number, x: number, y: number): void {
  // A shape one unit deep shrinks to a thousandth, so the layers of a view lie practically in one
  // plane. What covers what then hangs on the order of the pushes: sky first, nearest things last.
  lamps.push(lamp(shape, colour, { at: [x, y, VIEW_Z], scale: [1, 1, 0.001] }));
}

/**
 * A cylinder stands along y; the quarter turn about x makes its round caps face the viewer along
 * z. Its depth of 1 is what `layer` flattens.
 */
const disc = (radius: number, sides = 32) => post(radius, radius, 1, sides).rotateX(Math.PI / 2);

/** A chain of hills, told by where each stands, how high and how wide it is. */
function hills(
  lamps: Scenery['lamps'],
  colour: number,
  footY: number,
  chain: readonly (readonly [number, number, number])[],
): void {
  // A cone's origin is half way up, hence the added half height that puts its foot on `footY`. The
  // width is a radius: a hill of 0.72 reaches 0.72 to either side of its x.
  for (const [x, height, width] of chain) layer(lamps, cone(width, height, 4), colour, x, footY + height / 2);
}

// biome-ignore format: a table
const BLOSSOMS = [
  { at: [0, 2.55, 0],        radius: 0.95, colour: 0xffb3d4 },
  { at: [0.75, 2.3, 0.2],    radius: 0.7,  colour: 0xff9cc7 },
  { at: [-0.7, 2.25, -0.1],  radius: 0.72, colour: 0xffc6df },
  { at: [0.25, 3.05, -0.2],  radius: 0.62, colour: 0xffd6e8 },
  { at: [1.25, 1.95, 0.05],  radius: 0.5,  colour: 0xff8fbf },
  { at: [-0.2, 2.1, 0.55],   radius: 0.55, colour: 0xffa8cf },
] as const;
const BARK = 0x4a2a24;
const VERMILION = 0xb3261e;
const PETALS = { count: 90, colours: [0xffc2dc, 0xff9cc7, 0xffe0ee], near: 3.1, far: 5.6, size: 0.09 } as const;

/**
 * `s` scales thicknesses, lengths and offsets alike, so the tree keeps its proportions, while `x`
 * and `z` stay as given. A positive turn about z leans the trunk towards −x, and the negative one
 * sends the branch towards +x.
 */
function blossomTree({ solid: pieces }: Scenery, x: number, z: number, s: number): void {
  pieces.push(
    solid(post(0.09 * s, 0.17 * s, 2.2 * s), BARK, { at: [x, 1.1 * s, z], turn: [0, 0, 0.12] }),
    solid(post(0.05 * s, 0.08 * s, 1.3 * s), BARK, { at: [x + 0.45 * s, 1.9 * s, z], turn: [0, 0, -0.9] }),
  );
  for (const { at, radius, colour } of BLOSSOMS) {
    pieces.push(solid(lump(radius * s, 1), colour, { at: [x + at[0] * s, at[1] * s, z + at[2] * s] }));
  }
}

function sakura(scenery: Scenery): void {
  blossomTree(scenery, -3.6, -2.7, 1.15);
  blossomTree(scenery, 3.9, -3.1, 0.95);
  const { solid: pieces, lamps } = scenery;
  // `side` mirrors positions and leans together. Each gate post tips inwards about its middle, so
  // its foot lands near 1.75 + 1.55 × 0.04 = 1.81, which is why the black base sits at 1.82 and
  // not at 1.75.
  for (const side of [-1, 1]) {
    pieces.push(
      solid(post(0.12, 0.15, 3.1, 8), VERMILION, { at: [1.75 * side, 1.55, -3.5], turn: [0, 0, 0.04 * side] }),
      solid(box(0.42, 0.16, 0.42), 0x16100f, { at: [1.82 * side, 0.08, -3.5] }),
      solid(post(0.07, 0.1, 0.62), 0x6d6a68, { at: [2.75 * side, 0.31, -2.9] }),
      solid(cone(0.34, 0.26, 4), 0x4d4a49, { at: [2.75 * side, 1.07, -2.9], turn: [0, Math.PI / 4, 0] }),
    );
    // The light fills the gap in the stone lantern: the post ends at 0.62, this box runs from 0.63
    // to 0.93, and the roof starts at 0.94.
    lamps.push(lamp(box(0.26, 0.3, 0.26), 0xffc27a, { at: [2.75 * side, 0.78, -2.9] }));
  }
  // The small plate goes from 2.70 to 3.12, just the space between the lower beam and the upper
  // one. Change the height of a beam and the plate has to follow.
  pieces.push(
    solid(box(4.7, 0.17, 0.3), VERMILION, { at: [0, 3.2, -3.5] }),
    solid(box(5.1, 0.12, 0.38), 0x16100f, { at: [0, 3.35, -3.5] }),
    solid(box(3.9, 0.15, 0.18), VERMILION, { at: [0, 2.62, -3.5] }),
    solid(box(0.36, 0.42, 0.12), 0x16100f, { at: [0, 2.91, -3.46] }),
  );
  // Through the gate one sees the moon over the hills.
  layer(lamps, box(3.3, 3.1, 1), 0x2a0d26, 0, 1.55);
  layer(lamps, disc(0.72), 0x9c6f80, 0.35, 1.95);
  hills(lamps, 0x54203f, 0, [
    [-0.9, 1.25, 0.72],
    [0.75, 1, 0.85],
  ]);
  // The lower, darker chain is pushed after the taller one, so it reads as the nearer row of
  // hills.
  hills(lamps, 0x3a142e, 0, [
    [-0.25, 0.8, 0.9],
    [1.15, 0.62, 0.45],
    [-1.2, 0.6, 0.4],
  ]);
  const random = seededXorshift(SEED);
  for (let i = 0; i < PETALS.count; i++) {
    const [way, far] = [drawWithin(random, [0, 2 * Math.PI]), drawWithin(random, [PETALS.near, PETALS.far])];
    // The petals lie in an oval ring: at a distance of 3.1 one reaches 3.1 along x but only about
    // 2.0 along z. The height of 0.02 keeps the thin discs just clear of the floor.
    const at = [far * Math.cos(way), 0.02, 0.65 * far * Math.sin(way)] as const;
    const petal = post(PETALS.size, PETALS.size, 0.01, 5);
    pieces.push(solid(petal, PETALS.colours[i % 3], { at, turn: [0, way, 0], scale: [1, 1, 0.6] }));
  }
}

// biome-ignore format: a table
const WINDOW = [
  { at: [0, 3.6],      size: [7.6, 0.18] },
  { at: [0, 0.9],      size: [7.6, 0.18] },
  { at: [-3.75, 2.25], size: [0.18, 2.9] },
  { at: [3.75, 2.25],  size: [0.18, 2.9] },
  { at: [0, 2.25],     size: [0.12, 2.9] },
] as const;
const CITY = { towers: 17, width: 0.46, low: 0.5, high: 1.9, faces: [0x0d1730, 0x122042, 0x0a1228] } as const;
const CITY_LIGHTS = [0xffd58a, 0xbfe0ff, 0xff9d5c] as const;

/** The city is painted on a pane behind the window: the sky first, then the towers, then their lights. */
function tempestade({ solid: pieces, lamps }: Scenery): void {
  for (const { at, size } of WINDOW) {
    pieces.push(solid(box(size[0], size[1], 0.16), 0x1a2233, { at: [at[0], at[1], -3.6] }));
  }
  // The pane spans 0.9 to 3.6 in height, the middle lines of the lower and upper bars, so the
  // frame hides its edges.
  lamps.push(lamp(box(7.5, 2.7, 0.01), 0x0b1730, { at: [0, 2.25, VIEW_Z] }));
  const random = seededXorshift(SEED);
  for (let i = 0; i < CITY.towers; i++) {
    // Centres the row: tower 0 stands at −3.52, tower 8 at 0 and tower 16 at 3.52. A step of 0.44
    // is less than the width of 0.46, so no sky shows between neighbours.
    const x = (i - (CITY.towers - 1) / 2) * 0.44;
    const height = drawWithin(random, [CITY.low, CITY.high]);
    lamps.push(lamp(box(CITY.width, height, 0.01), CITY.faces[i % 3], { at: [x, 0.95 + height / 2, VIEW_Z] }));
    // The rows stop 0.1 below the roof, as the towers stand on 0.95. A tower 0.5 high has its roof
    // at 1.45 and gets two rows, at 1.1 and 1.26.
    for (let y = 1.1; y < 0.85 + height; y += 0.16) {
      for (const side of [-0.12, 0, 0.12]) {
        // About a quarter of the windows are lit. A dark one uses up one draw and a lit one two,
        // so changing this share also changes the heights of the later towers.
        if (random() > 0.24) continue;
        const colour = CITY_LIGHTS[Math.floor(random() * CITY_LIGHTS.length)];
        lamps.push(lamp(box(0.04, 0.06, 0.01), colour, { at: [x + side, y, VIEW_Z] }));
      }
    }
  }
}

// biome-ignore format: a table
const PINE = [
  { radius: 1,    height: 1.3, y: 1.05, colour: 0x1d6b3e },
  { radius: 0.78, height: 1.1, y: 1.75, colour: 0x23804a },
  { radius: 0.52, height: 0.9, y: 2.4,  colour: 0x2a9455 },
] as const;
// biome-ignore format: a table
const SNOW = [
  { at: [-5.2, 0, -3.1], size: [1.5, 0.42, 0.8] },
  { at: [-3.5, 0, -2.5], size: [1.5, 0.2, 0.9] },
  { at: [-1.6, 0, -3.7], size: [1.6, 0.3, 0.5] },
  { at: [0.9, 0, -3.8],  size: [1.8, 0.24, 0.5] },
  { at: [3.4, 0, -3.1],  size: [1.7, 0.4, 0.9] },
  { at: [5.3, 0, -2.6],  size: [1.3, 0.55, 0.9] },
] as const;
// biome-ignore format: a table
const CRYSTALS = [
  { at: [3.5, -2.9], height: 2.3, lean: 0.1 },
  { at: [4.05, -2.7], height: 1.5, lean: -0.32 },
  { at: [3.05, -2.75], height: 1.25, lean: 0.42 },
  { at: [3.7, -2.35], height: 0.8, lean: -0.12 },
] as const;
// biome-ignore format: a table
const GIFTS = [
  { at: [-2.75, -2.1], size: 0.34, colour: 0xc22a35, ribbon: 0xffe08a },
  { at: [-3.25, -1.75], size: 0.26, colour: 0x2b7bd0, ribbon: 0xffffff },
  { at: [-4.4, -1.85], size: 0.38, colour: 0xe9eef2, ribbon: 0xc22a35 },
] as const;
const AURORA = {
  rays: 46,
  from: -2.9,
  apart: 0.127,
  y: 2.55,
  colours: [0x0d4f50, 0x14705f, 0x126a70, 0x0e4a63],
} as const;
const ICICLES = { count: 26, from: -5.4, apart: 0.43, y: 4.12, short: 0.25, long: 0.8 } as const;
const ICE = 0x9fdcf5;

function gelo({ solid: pieces, lamps }: Scenery): void {
  // A winter night lies open behind the hall, with its northern lights.
  layer(lamps, box(7, 3.9, 1), 0x06182a, 0, 1.95);
  for (let ray = 0; ray < AURORA.rays; ray++) {
    // Slow waves move the foot between 2.27 and 2.83, and the height below stays between 0.4 and
    // 1.1, so no ray shrinks to nothing or turns over.
    const foot = AURORA.y + 0.28 * Math.sin(0.21 * ray);
    const height = 0.75 + 0.35 * Math.sin(0.9 * ray) * Math.sin(0.13 * ray);
    // Splits the rays into four bands of colour from left to right: rays 0 to 11 take the first,
    // ray 12 begins the second. As `ray` stays below the count, the index never reaches 4.
    const colour = AURORA.colours[Math.floor((ray / AURORA.rays) * AURORA.colours.length)];
    // A disc of four sides is a diamond two units tall, so half the height is the right scale.
    // Each is 0.18 wide at a step of 0.127, and the rays overlap into a curtain.
    layer(lamps, disc(1, 4).scale(0.09, height / 2, 1), colour, AURORA.from + AURORA.apart * ray, foot + height / 2);
  }
  hills(lamps, 0x17405c, 0, [
    [-2.4, 2.1, 1.1],
    [-0.6, 1.6, 1.2],
    [1.3, 2.3, 1.2],
    [2.7, 1.5, 0.8],
  ]);
  // Snow caps for the first and third hill above, with the same peaks and slopes: 1.45 + 0.65 =
  // 2.1, and 1.1 × 0.65 / 2.1 gives the 0.34. Change such a hill and its cap must change too.
  hills(lamps, 0x7fa9bd, 1.45, [
    [-2.4, 0.65, 0.34],
    [1.3, 0.85, 0.44],
  ]);
  hills(lamps, 0x0d2c42, 0, [
    [-1.6, 1.05, 1.3],
    [0.3, 0.85, 1.4],
    [2.2, 0.95, 1.2],
  ]);
  const [x, z] = [-3.7, -2.6];
  pieces.push(solid(post(0.1, 0.14, 0.5), 0x3a2416, { at: [x, 0.25, z] }));
  // `y` is the middle of a tier, and the tiers overlap: the first ends at 1.7, the second starts
  // at 1.2. The snow's radius of 0.52 is slightly more than the tier has at that height, so the
  // green does not poke through.
  for (const { radius, height, y, colour } of PINE) {
    pieces.push(solid(cone(radius, height), colour, { at: [x, y, z] }));
    // Snow lies on the upper half of each tier.
    pieces.push(solid(cone(0.52 * radius, 0.5 * height), 0xf4fbff, { at: [x, y + 0.27 * height, z] }));
  }
  lamps.push(lamp(lump(0.2), 0xffe08a, { at: [x, 2.98, z] }));
  // A ball of radius 1 is scaled, so `size` holds half extents. Its centre is at floor level, and
  // only the upper half shows as a drift.
  for (const { at, size } of SNOW) pieces.push(solid(lump(1, 1), 0xeaf6fc, { at, scale: size }));
  for (const { at, height, lean } of CRYSTALS) {
    const turn = [0, 0, lean] as const;
    const width = 0.09 + 0.08 * height;
    // `at` holds x and z of the foot. The tip is the foot moved by `height` along the leaning
    // axis: 2.3 at a lean of 0.1 ends near x 3.27 and y 2.29. The column is then centred half way
    // between the two.
    const tip = [at[0] - Math.sin(lean) * height, Math.cos(lean) * height, at[1]] as const;
    pieces.push(
      solid(post(width, 0.8 * width, height), ICE, { at: [(at[0] + tip[0]) / 2, tip[1] / 2, at[1]], turn }),
      solid(cone(width, 2 * width, 6), 0xd5f3ff, {
        at: [tip[0] - Math.sin(lean) * width, tip[1] + Math.cos(lean) * width, at[1]],
        turn,
      }),
    );
  }
  for (const { at, size, colour, ribbon } of GIFTS) {
    // The turn comes from the size, so the three presents stand at different angles. The ribbons
    // are 3% larger than the box, which keeps their faces from lying in the same plane as its
    // sides.
    const turn = [0, size * 4, 0] as const;
    const middle = [at[0], size / 2, at[1]] as const;
    pieces.push(
      solid(box(size, size, size), colour, { at: middle, turn }),
      solid(box(0.2 * size, 1.03 * size, 1.03 * size), ribbon, { at: middle, turn }),
      solid(box(1.03 * size, 1.03 * size, 0.2 * size), ribbon, { at: middle, turn }),
    );
  }
  const random = seededXorshift(SEED);
  for (let i = 0; i < ICICLES.count; i++) {
    const length = drawWithin(random, [ICICLES.short, ICICLES.long]);
    // Subtracting half the length hangs each icicle by its wide end at 4.12, whatever its length;
    // one of 0.8 is centred at 3.72 and ends at 3.32. The half turn about x points the tip down.
    const at = [ICICLES.from + ICICLES.apart * i, ICICLES.y - length / 2, -3.45] as const;
    pieces.push(solid(cone(0.07, length, 5), 0xd5f3ff, { at, turn: [Math.PI, 0, 0] }));
  }
}

// biome-ignore format: a table
const ROCKS = [
  { at: [-3.6, -2.4], radius: 0.9 },
  { at: [3.8, -2.8],  radius: 1.1 },
  { at: [-2.6, -3.3], radius: 0.6 },
] as const;
const BASALT = { count: 21, apart: 0.56, low: 0.9, high: 3.6, colours: [0x241210, 0x2e1713, 0x1c0e0d] } as const;
const CRACKS = { count: 13, from: 3.1, legs: 4, leg: 0.55, bend: 0.7, width: 0.1 } as const;
const LAVA = [0xff7a1f, 0xff4a10, 0xffb03a] as const;

/** A lava run on the floor, leg by leg, ever thinner away from the turntable. */
function crack(lamps: Scenery['lamps'], way: number, random: () => number): void {
  let [x, z, heading] = [CRACKS.from * Math.cos(way), CRACKS.from * Math.sin(way), way];
  for (let leg = 0; leg < CRACKS.legs; leg++) {
    // The bend adds to the heading of the leg before, so a run wanders instead of zigzagging about
    // its first direction.
    heading += drawWithin(random, [-CRACKS.bend, CRACKS.bend]);
    const [nextX, nextZ] = [x + CRACKS.leg * Math.cos(heading), z + CRACKS.leg * Math.sin(heading)];
    const at = [(x + nextX) / 2, 0.012, (z + nextZ) / 2] as const;
    // The four legs are 0.12, 0.095, 0.07 and 0.045 wide; the added 0.02 keeps the last one from
    // getting too thin.
    const width = CRACKS.width * (1 - leg / CRACKS.legs) + 0.02;
    // The box lies along x, and a positive turn about y swings x towards −z, hence the minus. The
    // extra 0.04 of length closes the joints where the run bends.
    lamps.push(lamp(box(CRACKS.leg + 0.04, 0.01, width), LAVA[leg % 2], { at, turn: [0, -heading, 0] }));
    [x, z] = [nextX, nextZ];
  }
}

function inferno({ solid: pieces, lamps }: Scenery): void {
  for (const { at, radius } of ROCKS) {
    pieces.push(solid(lump(radius), 0x2a1410, { at: [at[0], radius / 2, at[1]] }));
  }
  // The rock behind the columns glows from below.
  layer(lamps, box(12, 4.5, 1), 0x150605, 0, 2.25);
  hills(lamps, 0x4a1408, 0, [
    [-1.1, 1.9, 1.7],
    [1.2, 2.2, 1.8],
  ]);
  hills(lamps, 0x8a2a0c, 0, [[0, 1.35, 1.5]]);
  const random = seededXorshift(SEED);
  for (let i = 0; i < BASALT.count; i++) {
    // Runs from −5.6 to 5.6 with column 10 at 0. The height there is 0.9 to 1.8, and beyond 5.5 on
    // either side, where the `min` stops the rise, 3.6 to 4.5.
    const x = (i - (BASALT.count - 1) / 2) * BASALT.apart;
    // A cave mouth: the columns are highest at the sides.
    const height = BASALT.low + (BASALT.high - BASALT.low) * Math.min(1, Math.abs(x) / 5.5) + 0.9 * random();
    const colour = BASALT.colours[i % BASALT.colours.length];
    pieces.push(solid(post(0.3, 0.34, height), colour, { at: [x, height / 2, -3.62 - 0.15 * (i % 2)] }));
    if (i % 3 !== 1) continue;
    const flow = 0.75 * height;
    // Half a step beside the column, 0.28 of 0.56, the stream runs down the seam to the next one.
    // Its centre at half its length makes it reach the floor, where the pool lies.
    lamps.push(lamp(box(0.07, flow, 0.03), LAVA[i % LAVA.length], { at: [x + 0.28, flow / 2, -3.36] }));
    lamps.push(lamp(post(0.32, 0.4, 0.02, 7), LAVA[0], { at: [x + 0.28, 0.02, -3.2], scale: [1, 1, 0.6] }));
  }
  // Each crack has its own thirteenth of the circle and shifts by at most half of that, so two
  // neighbours start at least half a share apart.
  for (let i = 0; i < CRACKS.count; i++) crack(lamps, (2 * Math.PI * (i + 0.5 * random())) / CRACKS.count, random);
}

const PLANET = { at: [2.75, 3.05, -3.5], radius: 0.8 } as const;
const MOON = { at: [-3.3, 3.5, -3.6], radius: 0.3 } as const;
const GATE = { radius: 2.35, y: 1.95, z: -3.6, plates: 12, stars: 70 } as const;
/** x, y, radius and colour, from the outside in. */
const NEBULAE = [
  [-0.5, 2.5, 1.25, 0x1a0d4a],
  [-0.35, 2.6, 0.85, 0x2e1678],
  [-0.2, 2.7, 0.45, 0x5426b0],
  [0.95, 1.6, 0.7, 0x1b0f50],
  [1, 1.65, 0.35, 0x3a1c8c],
] as const;
const ASTEROIDS = { count: 22, near: 3.2, far: 5.8, low: 0.25, high: 3.9, small: 0.07, large: 0.34 } as const;

function galaxia({ solid: pieces, lamps }: Scenery): void {
  pieces.push(
    solid(lump(PLANET.radius, 1), 0x8a5cf0, { at: PLANET.at }),
    solid(lump(MOON.radius, 1), 0xcfc3ea, { at: MOON.at }),
  );
  const random = seededXorshift(SEED);
  // The gate opens on deep space.
  layer(lamps, disc(GATE.radius), 0x0a0526, 0, GATE.y);
  for (const [x, y, radius, colour] of NEBULAE) layer(lamps, disc(radius), colour, x, y);
  for (let i = 0; i < GATE.stars; i++) {
    // The square root spreads the stars evenly over the disc: a draw of 0.25 gives half the
    // radius, which encloses a quarter of the area. Without it they would crowd round the middle.
    const [way, far] = [drawWithin(random, [0, 2 * Math.PI]), GATE.radius * Math.sqrt(random())];
    const size = drawWithin(random, [0.012, 0.04]);
    layer(lamps, disc(size, 5), 0xf0e6ff, far * Math.cos(way), GATE.y + far * Math.sin(way));
  }
  // A torus stands upright facing z; almost a quarter turn about x lays it nearly flat, so it is
  // seen as a narrow ellipse. Both rings of the planet share the tilt and stay in one plane.
  const tilt = [Math.PI / 2 - 0.32, 0.3, 0] as const;
  lamps.push(
    lamp(ring(1.3 * PLANET.radius, 0.025, 40), 0xe6b8ff, { at: PLANET.at, turn: tilt }),
    lamp(ring(1.5 * PLANET.radius, 0.04, 40), 0xa678ff, { at: PLANET.at, turn: tilt }),
    lamp(ring(GATE.radius, 0.035, 48), 0xc9a6ff, { at: [0, GATE.y, GATE.z] }),
  );
  for (let i = 0; i < GATE.plates; i++) {
    const way = (2 * Math.PI * i) / GATE.plates;
    const out = GATE.radius + 0.16;
    const at = [out * Math.cos(way), GATE.y + out * Math.sin(way), GATE.z] as const;
    // Turned by its own angle, a plate has its long side along the rim. The test drops those whose
    // middle would be at or below 0.1: of the twelve, the three lowest go, and the gate seems to
    // sink into the floor.
    if (at[1] > 0.1) pieces.push(solid(box(0.2, 0.85, 0.26), 0x3a3358, { at, turn: [0, 0, way] }));
  }
  // The sides alternate and x starts at 3.2, which leaves the middle free. The turn comes from the
  // index, so it needs no draws.
  for (let i = 0; i < ASTEROIDS.count; i++) {
    const side = i % 2 ? 1 : -1;
    const at = [
      side * drawWithin(random, [ASTEROIDS.near, ASTEROIDS.far]),
      drawWithin(random, [ASTEROIDS.low, ASTEROIDS.high]),
      drawWithin(random, [-3.4, -1.2]),
    ] as const;
    const size = drawWithin(random, [ASTEROIDS.small, ASTEROIDS.large]);
    const scale = [size, size * drawWithin(random, [0.6, 1]), size * 0.8] as const;
    pieces.push(solid(lump(1), 0x5a5178, { at, scale, turn: [i, 2 * i, 0] }));
  }
}

/**
 * The record demands an entry for each season id, so a new season does not compile until it has a
 * builder.
 */
const BUILDERS: Readonly<Record<Passe2SeasonId, (scenery: Scenery) => void>> = {
  sakura,
  tempestade,
  gelo,
  inferno,
  galaxia,
};

/**
 * Each call builds new geometries, which belong to the caller. The builders only append to the two
 * lists, and the order in them is the order of painting for the views.
 */
export function sceneryOf(season: Passe2SeasonId): Scenery {
  const scenery: Scenery = { solid: [], lamps: [] };
  BUILDERS[season](scenery);
  return scenery;
}
