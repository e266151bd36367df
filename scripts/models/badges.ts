// Models the badges of the VIP plans and of the club, and writes the file that the shop fetches. They face +z and lean
// on their centre. Run with `npx tsx scripts/models/badges.ts`.
import type { Point } from '@/scenery/chunk/ChunkBuilder';
import { raisedLettering } from './bench/lettering';
import { DIM_LAMP, type Finish, finish, LAMP, Model } from './bench/Model';
import {
  chevrons,
  drum,
  facing,
  type Outline,
  plate,
  polygon,
  ring,
  SIDES,
  shapeOf,
  spread,
  star,
  turned,
} from './bench/shapes';
import { writeModels } from './bench/writeModels';

/**
 * Builds four models and hands them to one writer: a coin for each of two plans, a ring of loose
 * stars and a shield. Each is a stack of flat pieces along z, where a greater z lies nearer the
 * viewer, so the third number of a position decides what covers what. Adding a piece moves its
 * geometry in place, so each piece is made afresh, while the finishes below are shared and stay
 * unchanged.
 */
const GOLD = finish([0xffc53d, 0xffd566], 'gold');
const PALE_GOLD = finish(0xffe39a, 'gold');
const SILVER = finish([0xd4dae6, 0xe6ebf4], 'chrome');
const VIOLET = finish(0x5b21c9, 'gloss');
const NIGHT = finish(0x1d1830, 'gloss');
const RUBY = finish([0xe0224e, 0xb31238], 'gem');
const ICE = finish([0x8fe4ff, 0x4fb9ea], 'gem');

/**
 * The point given is the middle of the crown's bottom edge. Widths and heights grow with `half`,
 * but the depths are fixed. For the monthly badge, half is 0.2 and the base is at 0.32, so the
 * middle ball is centred at 0.32 + 1.14 * 0.2 = 0.548.
 */
function crown(badge: Model, [x, y, z]: Point, width: number, metal: Finish, stone: Finish): void {
  const half = width / 2;
  // biome-ignore format: an outline
  const outline: Outline = [[-0.8 * half, 0], [0.8 * half, 0], [half, 0.84 * half], [0.48 * half, 0.4 * half], [0, 1.04 * half], [-0.48 * half, 0.4 * half], [-half, 0.84 * half]];
  badge.add(plate(shapeOf(outline), 0.12, 0.025), metal, [x, y, z]);
  // Ball centres in units of `half`. They sit 0.08 to 0.1 above the tips of the outline, less than
  // the 0.13 the balls measure, so the balls overlap the metal instead of floating.
  for (const [dx, dy] of [
    [-1, 0.92],
    [0, 1.14],
    [1, 0.92],
  ]) {
    badge.add(facing(drum(0.13 * half, 0.1, 12, 0.02)), metal, [x + dx * half, y + dy * half, z - 0.05]);
  }
  for (const dx of [-0.44, 0, 0.44])
    badge.add(facing(drum(0.12 * half, 0.05, 6, 0.018)), stone, [x + dx * half, y + 0.17 * half, z + 0.01]);
}

/** A coin with an enamelled face: what both VIP plans have in common. */
function medal(badge: Model, radius: number, rim: Finish, face: Finish): void {
  // biome-ignore format: a profile
  const edge = turned([[0, -0.09], [0.94 * radius, -0.09], [radius, -0.05], [radius, 0.05], [0.95 * radius, 0.1], [0.87 * radius, 0.1], [0.83 * radius, 0.05]], 56);
  // The profile begins on the axis at the back and ends at 0.83 of the radius in front, which
  // leaves the front open. The face reaches 0.84, so it closes that opening without a gap.
  badge.add(facing(edge), rim);
  badge.add(facing(drum(0.84 * radius, 0.08, 56, 0.01)), face, [0, 0, 0.015]);
  badge.add(facing(ring(0.76 * radius, 0.012, 56, 5)), LAMP, [0, 0, 0.06]);
}

function month(): Model {
  const badge = new Model('vip30');
  medal(badge, 0.8, SILVER, VIOLET);
  badge.add(raisedLettering('VIP', 0.5, [0, -0.04, 0.05], 0.1), SILVER);
  for (const [x, size] of [
    [-0.2, 0.07],
    [0, 0.1],
    [0.2, 0.07],
  ]) {
    badge.add(plate(shapeOf(star(size, 0.42 * size, 5)), 0.05, 0.012), SILVER, [x, -0.44, 0.09]);
  }
  crown(badge, [0, 0.32, 0.11], 0.4, SILVER, ICE);
  return badge;
}

/**
 * The root is at the origin and the tip points to +y, so a rotation swings the leaf about its
 * root.
 */
function leaf(length: number): Outline {
  return [
    [0, 0],
    [0.2 * length, 0.3 * length],
    [0.16 * length, 0.7 * length],
    [0, length],
    [-0.16 * length, 0.7 * length],
    [-0.2 * length, 0.3 * length],
  ];
}

function year(): Model {
  const badge = new Model('vip365');
  badge.add(plate(shapeOf(star(0.98, 0.82, 24)), 0.08, 0.012), PALE_GOLD, [0, 0, -0.06]);
  // The turn of pi / 24 is half the step between 24 points, so these smaller rays, set farther
  // back, show between those of the first star.
  badge.add(plate(shapeOf(star(0.93, 0.78, 24, Math.PI / 2 + Math.PI / 24)), 0.06, 0.01), GOLD, [0, 0, -0.1]);
  medal(badge, 0.74, GOLD, finish(0x8a1030, 'gloss'));
  badge.add(raisedLettering('VIP', 0.47, [0, -0.03, 0.05], 0.13), PALE_GOLD);
  for (const side of SIDES) {
    for (const turn of spread(0.3, 1.35, 6)) {
      // Counted from the bottom of the coin: a turn of 0 would be straight down, and `side`
      // mirrors it. The branches begin at 0.3, leaving the bottom free for the gem.
      const angle = side * turn - Math.PI / 2;
      // Turned by `angle` alone, a leaf follows the circle anticlockwise, which is upwards only on
      // the right. The left needs half a turn more. The 0.3 then tips each leaf outwards: the
      // lowest right one ends at 0.3 - 0.3 = 0 and points straight along +x.
      const upwards = side > 0 ? angle : angle + Math.PI;
      const blade = plate(shapeOf(leaf(0.17)), 0.035, 0.01).rotateZ(upwards - 0.3 * side);
      badge.add(blade, GOLD, [0.49 * Math.cos(angle), 0.49 * Math.sin(angle), 0.1]);
    }
  }
  // The top ball is centred at 0.44 + 1.14 * 0.31 = 0.79, beyond the coin's radius of 0.74, so
  // this crown rises over the rim.
  crown(badge, [0, 0.44, 0.16], 0.62, GOLD, RUBY);
  badge.add(
    facing(
      turned(
        [
          [0, -0.05],
          [0.08, 0],
          [0.05, 0.05],
          [0, 0.05],
        ],
        8,
      ),
    ),
    ICE,
    [0, -0.5, 0.1],
  );
  return badge;
}

/** Little stars that turn about the middle of the yearly badge. */
function sparkles(): Model {
  const stars = new Model('hi_brilhos365');
  // Turns 0 and 2 pi are the same spot, so the first is dropped lest two stars coincide.
  for (const [n, turn] of spread(0, 2 * Math.PI, 8)
    .slice(1)
    .entries()) {
    // Sizes repeat every three stars and radii every two, so the pattern looks irregular: 0.05 at
    // 0.94, 0.08 at 0.99, 0.11 at 0.94, 0.05 at 0.99. The outer ones are the bright ones.
    const size = 0.05 + 0.03 * (n % 3);
    const radius = 0.94 + 0.05 * (n % 2);
    stars.add(plate(shapeOf(star(size, 0.2 * size, 4)), 0.01, 0.001), n % 2 ? LAMP : DIM_LAMP, [
      radius * Math.cos(turn),
      radius * Math.sin(turn),
      0.14,
    ]);
  }
  return stars;
}

/**
 * Scaled about the origin, so shields of several sizes nest. Gold at 0.98 under night at 0.86
 * leaves a border of 0.84 * 0.12, about 0.1, at the sides.
 */
const shield = (size: number): Outline =>
  (
    [
      [0, -1],
      [0.46, -0.66],
      [0.78, -0.2],
      [0.84, 0.3],
      [0.84, 0.72],
      [0.42, 0.82],
      [0, 0.94],
      [-0.42, 0.82],
      [-0.84, 0.72],
      [-0.84, 0.3],
      [-0.78, -0.2],
      [-0.46, -0.66],
    ] as const
  ).map(([x, y]) => [size * x, size * y] as const);

function club(): Model {
  const badge = new Model('clube');
  badge.add(plate(shapeOf(shield(0.98)), 0.18, 0.04), GOLD, [0, 0, 0.02]);
  badge.add(plate(shapeOf(shield(0.86)), 0.08, 0.015), NIGHT, [0, 0, 0.06]);
  // The smaller shield is a hole, which leaves only a thin line of light.
  badge.add(plate(shapeOf(shield(0.82), [shield(0.79)]), 0.02, 0.002), LAMP, [0, 0, 0.075]);
  for (const [n, arrow] of chevrons(0.5).entries()) {
    const metal = n === 2 ? PALE_GOLD : GOLD;
    badge.add(plate(arrow, 0.1, 0.025).translate(-0.57, 0, 0), metal, [0, 0.16, 0.15]);
  }
  badge.add(raisedLettering('CLUBE', 0.2, [0, -0.33, 0.06], 0.07), PALE_GOLD);
  // The shield tapers here: at this height the inner edge of the lit line is about 0.26 from the
  // middle, so there is hardly room to move these outwards.
  for (const side of SIDES) badge.add(plate(shapeOf(polygon(0.05, 4)), 0.04, 0.012), ICE, [0.2 * side, -0.6, 0.1]);
  badge.add(plate(shapeOf(star(0.09, 0.04, 5)), 0.05, 0.012), PALE_GOLD, [0, -0.62, 0.1]);
  badge.add(plate(shapeOf(star(0.12, 0.05, 5)), 0.05, 0.012), PALE_GOLD, [0, 0.6, 0.1]);
  return badge;
}

await writeModels(
  'src/shop/showcase/selos.glb',
  [month(), year(), sparkles(), club()].map((model) => ({ model })),
);
