/**
 * The night petrol station as tables: where everything stands, how large it is and what colour it has. In metres, with
 * x along the frontage, y up and +z toward the street.
 */
import { type BufferGeometry, Color, type ColorRepresentation, PlaneGeometry } from 'three';
import { FACES_NO_BOTTOM, FACES_X_TOP, FACES_Z_TOP } from '@/scenery/chunk/sizedBox';
import { SIDES } from '@/track/routeModel';
import { POSTO_ATLAS, POSTO_PURPLE } from './postoTextures';
import { atlasPanel, glowDecal, litBox, litShape, propBox, propCylinder, propTube, type Triple } from './propGeometry';

/**
 * `z` is the centre, so the canopy runs from -14.5 to -4.5 and 11 to each side. The lit bands, the
 * logo and the columns repeat these measures as plain numbers and must be changed along with them.
 */
export const POSTO_CANOPY = { z: -9.5, depth: 10, width: 22, underY: 5.1, slab: 0.5 } as const;
// biome-ignore format: a table
export const POSTO_COLUMNS = [[-5, -7.4], [5, -7.4], [-5, -11.6], [5, -11.6]] as const;
/**
 * `frontZ` is the front face, not the centre: the building extends back from it to -24.5. The roof
 * cap, the sign and the window pictures are placed to match by hand.
 */
export const POSTO_STORE = { frontZ: -19.5, width: 15, depth: 5, height: 3.8 } as const;
export const POSTO_CURB_Z = 10.5;
export const POSTO_TOTEM = { x: -15.4, z: 8.6 } as const;
export const ISLAND_XS = [-5, 5] as const;

const PUMP_ZS = [-11.1, -7.9] as const;
const { x: TOTEM_X, z: TOTEM_Z } = POSTO_TOTEM;

type BoxRow = readonly [size: Triple, at: Triple, colour: ColorRepresentation, faces?: number];

export const boxes = (rows: readonly BoxRow[]): BufferGeometry[] =>
  rows.map(([size, at, colour, faces]) => propBox(size, at, colour, 0, faces));

// biome-ignore format: a table
const BUILT: readonly BoxRow[] = [
  // The shop's roof cap, awning, sign, door frame and ice chest
  [[15.3, 0.5, 5.3],    [0, 4.05, -22],           0x2a2c33],
  [[15.4, 0.14, 1.5],   [0, 3, -18.78],           0x2b2d34],
  [[10.4, 0.95, 0.3],   [-1.2, 3.55, -19.35],     0x1d1f25],
  [[1.9, 2.5, 0.06],    [4.6, 1.25, -19.46],      0x3a3d45],
  [[1.4, 1, 0.7],       [-5.9, 0.5, -18.95],      0xc9cdd3],
  // The price totem
  [[1.6, 0.5, 0.9],     [TOTEM_X, 0.25, TOTEM_Z], 0x80838a],
  [[2.3, 3.3, 0.42],    [TOTEM_X, 5.25, TOTEM_Z], 0x2a2c33],
  // The yellow line before the street
  [[32, 0.012, 0.16],   [0, 0.006, 9.5],          0xb79424, FACES_Z_TOP],
];

/**
 * The shop picture spans -6.65 to 2.25, so these bars close both its ends and divide it into four.
 * They stand slightly in front of it.
 */
const MULLION_XS = [-6.6, -4.4, -2.2, 0, 2.2] as const;
/**
 * The lines run 2.8 to either side of the island centres at -5 and 5.
 */
const LANE_XS = [-7.8, -2.2, 2.2, 7.8] as const;
/**
 * Seven lines bound six bays of 2.5 m, from -7.5 to 7.5.
 */
const PARKING = { fromX: -7.5, stepM: 2.5, lines: 7, z: -16.9 } as const;

function shell(): BoxRow[] {
  // The slab is 0.2 smaller than the canopy so that its sides stay behind the lit bands. It spans
  // 5.6 to 6.1 in height, and its top is level with theirs.
  const { width, depth, slab, z } = POSTO_CANOPY;
  const { frontZ, ...store } = POSTO_STORE;
  return [
    [[width - 0.2, slab, depth - 0.2], [0, 5.85, z], 0x23262e],
    [[store.width, store.height, store.depth], [0, store.height / 2, frontZ - store.depth / 2], 0x7c7f87],
  ];
}

function fittings(): BoxRow[] {
  // The totem's legs rise from its foot at 0.5 to 3.7, which is 0.1 into the panel, so no gap
  // shows. Ground lines are 0.012 thick and centred at 0.006, which rests them on the ground.
  return [
    ...MULLION_XS.map((x): BoxRow => [[0.1, 2.25, 0.08], [x, 1.62, -19.45], 0x3a3d45]),
    ...SIDES.map((side): BoxRow => [[0.22, 3.2, 0.3], [TOTEM_X + 0.75 * side, 2.1, TOTEM_Z], 0x3a3d45]),
    ...LANE_XS.map((x): BoxRow => [[0.14, 0.012, 9.5], [x, 0.006, -9.5], 0xb9bcc2, FACES_X_TOP]),
    ...Array.from({ length: PARKING.lines }, (_, line): BoxRow => {
      const x = PARKING.fromX + PARKING.stepM * line;
      return [[0.12, 0.012, 3.2], [x, 0.006, PARKING.z], 0xb9bcc2, FACES_X_TOP];
    }),
  ];
}

function columns(): BufferGeometry[] {
  // A shaft is centred at half its height, so it reaches from the ground to the canopy's underside
  // at 5.1. The collar around it starts at about 0.25, where the island's base ends.
  return POSTO_COLUMNS.flatMap(([x, z]) => [
    propCylinder(0.3, 5.1, [x, 2.55, z], 0xc9ccd2, 10),
    propCylinder(0.38, 0.35, [x, 0.42, z], 0x6d7179, 10),
  ]);
}

function island(x: number): BufferGeometry[] {
  return [
    propBox([1.5, 0.25, 7.8], [x, 0.125, -9.5], 0x80838a),
    propBox([1.56, 0.06, 7.86], [x, 0.27, -9.5], 0x9a9da4),
    ...SIDES.flatMap((side) =>
      [-13.25, -5.75].map((z) => propCylinder(0.08, 0.95, [x + 0.45 * side, 0.75, z], 0xc9a227)),
    ),
    // The extinguisher and the bin.
    propCylinder(0.09, 0.5, [x + 0.45, 0.55, -6.15], 0xb3201c),
    propCylinder(0.22, 0.8, [x - 0.35, 0.65, -12.5], 0x2f4a3a),
    ...PUMP_ZS.flatMap((z) => pump(x, z)),
  ];
}

/**
 * The parts stack on the island's top at 0.3: the lower body reaches 1.2, the upper one 2.15 and
 * the head 2.49, with a thin ledge over the first join. Each hose leaves the side at 1.75, sags to
 * 0.55 and climbs back to the nozzle at about 1.1.
 */
function pump(x: number, z: number): BufferGeometry[] {
  return [
    propBox([0.6, 0.9, 1], [x, 0.75, z], 0x2b2e36),
    propBox([0.56, 0.95, 0.96], [x, 1.675, z], 0x3a2a5e),
    propBox([0.66, 0.08, 1.06], [x, 1.2, z], 0x8d9099),
    propBox([0.7, 0.34, 1.1], [x, 2.32, z], 0x1d1f25),
    ...SIDES.flatMap((side) => [
      propTube(
        [
          [x + 0.31 * side, 1.75, z + 0.42],
          [x + 0.59 * side, 1.05, z + 0.52],
          [x + 0.51 * side, 0.55, z + 0.5],
          [x + 0.38 * side, 0.78, z + 0.46],
          [x + 0.33 * side, 1.08, z + 0.44],
        ],
        0.022,
        0x141518,
      ),
      propBox([0.07, 0.07, 0.24], [x + 0.35 * side, 1.12, z + 0.44], 0x2a2b30),
    ]),
  ];
}

/**
 * Tests where a block starts, with both ends included: the starts 4 to 8 drop out, which opens
 * five metres, and likewise on the negative side.
 */
const isDriveway = (x: number): boolean => Math.abs(x) >= 4 && Math.abs(x) <= 8;

/** Painted blocks of a metre, with a gap for each of the two driveways. */
function curb(reachM: number): BufferGeometry[] {
  // A reach of 22 gives the starts -22 to 21, and 34 of the 44 blocks remain after the driveways.
  // The reach should be a whole number, as the starts are counted from it and their parity picks
  // the colour.
  const starts = Array.from({ length: 2 * reachM }, (_, block) => block - reachM).filter((x) => !isDriveway(x));
  // The parity test holds for negative starts too: -22 % 2 is -0, which equals 0, and -21 % 2 is
  // -1.
  return starts.map((x) =>
    propBox([1, 0.16, 0.25], [x + 0.5, 0.08, POSTO_CURB_Z], x % 2 === 0 ? 0xc9a227 : 0x1b1b1d, 0, FACES_NO_BOTTOM),
  );
}

/** What the lamps shine on, in portions of work. The curb runs `curbReachM` to each side. */
export function postoSolids(curbReachM = 22): (() => BufferGeometry[])[] {
  // Nothing is built until a portion is called, so a caller can spread the four over time.
  return [
    () => [...boxes([...shell(), ...BUILT, ...fittings()]), ...columns()],
    ...ISLAND_XS.map((x) => () => island(x)),
    () => curb(curbReachM),
  ];
}

/**
 * Channels above 1 are intended: `Color` does not clamp them.
 */
export const LAMP_WHITE = new Color(1.25, 1.2, 1.05);
const TRIM_PURPLE = new Color(0.3, 0.12, 0.5);
const CEILING = new Color(0.1, 0.104, 0.115);
const PUMP_BAND = new Color(0.28, 0.12, 0.48);
const CANOPY_LAMPS = { xs: [-8.75, -5.25, -1.75, 1.75, 5.25, 8.75], zs: [-12.8, -10.6, -8.4, -6.2], y: 5.1 } as const;
const AWNING_LAMPS = { fromX: -6.5, stepM: 2.6, count: 6 } as const;

// biome-ignore format: a table
const LIT: readonly (readonly [size: Triple, at: Triple, colour: Color])[] = [
  // The band around the canopy, and the strip under its front
  [[22, 1, 0.14],       [0, 5.6, -4.5],   POSTO_PURPLE],
  [[22, 1, 0.14],       [0, 5.6, -14.5],  POSTO_PURPLE],
  [[0.14, 1, 10],       [-11, 5.6, -9.5], POSTO_PURPLE],
  [[0.14, 1, 10],       [11, 5.6, -9.5],  POSTO_PURPLE],
  [[22.02, 0.12, 0.16], [0, 5.18, -4.5],  TRIM_PURPLE],
];

// biome-ignore format: a table
const PICTURES = [
  { cell: 'logo',  width: 6.8,  height: 0.85, at: [0, 5.63, -4.425],                yaw: 0,       brightness: 1 },
  { cell: 'store', width: 10.2, height: 0.85, at: [-1.2, 3.55, -19.19],             yaw: 0,       brightness: 0.92 },
  { cell: 'shop',  width: 8.9,  height: 2.1,  at: [-2.2, 1.62, -19.49],             yaw: 0,       brightness: 0.8 },
  { cell: 'door',  width: 1.7,  height: 2.35, at: [4.6, 1.22, -19.425],             yaw: 0,       brightness: 0.75 },
  { cell: 'totem', width: 2.05, height: 2.95, at: [TOTEM_X, 5.25, TOTEM_Z + 0.215], yaw: 0,       brightness: 0.9 },
  { cell: 'totem', width: 2.05, height: 2.95, at: [TOTEM_X, 5.25, TOTEM_Z - 0.215], yaw: Math.PI, brightness: 0.9 },
] as const;

function canopyLamps(): BufferGeometry[] {
  // The 24 lamps are 0.03 thick around 5.1, so their tops at 5.115 stay just below the ceiling
  // plane at 5.12.
  const { xs, zs, y } = CANOPY_LAMPS;
  return xs.flatMap((x) => zs.map((z) => litBox([0.42, 0.03, 0.42], [x, y, z], LAMP_WHITE)));
}

function awningLamps(): BufferGeometry[] {
  // Six lamps at steps of 2.6 run from -6.5 to 6.5, right at the awning's underside.
  const { fromX, stepM, count } = AWNING_LAMPS;
  return Array.from({ length: count }, (_, lamp) =>
    litBox([0.3, 0.03, 0.3], [fromX + stepM * lamp, 2.92, -18.7], LAMP_WHITE),
  );
}

function pumpLights(x: number, z: number): BufferGeometry[] {
  return [
    ...SIDES.map((side) =>
      atlasPanel(0.9, 1.1, [x + 0.282 * side, 1.65, z], POSTO_ATLAS.pump, (side * Math.PI) / 2, 0.9),
    ),
    litBox([0.72, 0.1, 1.12], [x, 2.19, z], PUMP_BAND),
  ];
}

/** What shines by itself, for one unlit material with the atlas. */
export function postoLit(): BufferGeometry[] {
  const { width, depth, underY, z } = POSTO_CANOPY;
  // A plane faces +z, and this quarter turn makes it face down. It closes the space between the
  // bands, well below the slab.
  const ceiling = new PlaneGeometry(width - 0.3, depth - 0.3).rotateX(Math.PI / 2).translate(0, underY + 0.02, z);
  return [
    ...LIT.map(([size, at, colour]) => litBox(size, at, colour)),
    litShape(ceiling, CEILING),
    ...PICTURES.map(({ cell, width, height, at, yaw, brightness }) =>
      atlasPanel(width, height, at, POSTO_ATLAS[cell], yaw, brightness),
    ),
    ...canopyLamps(),
    ...awningLamps(),
    ...ISLAND_XS.flatMap((x) => PUMP_ZS.flatMap((z) => pumpLights(x, z))),
  ];
}

/**
 * Eight patches of 6.2 m stand at most 5.25 apart, so neighbours overlap and their light adds up.
 * That is why the colours below are so dim.
 */
const POOLS = { xs: [-7, -1.75, 1.75, 7], zs: [-7.3, -11.7], sizeM: 6.2 } as const;
const POOL_LIGHT = { canopy: new Color(0.17, 0.16, 0.14), store: new Color(0.2, 0.17, 0.13) } as const;

/** The light on the ground under the canopy and before the shop, to be added to it. */
export function postoPools(y = 0.05): BufferGeometry[] {
  // The default height lifts the patches clear of the painted lines, whose tops are at 0.012, so
  // the two do not flicker through each other.
  const { xs, zs, sizeM } = POOLS;
  return [
    ...xs.flatMap((x) => zs.map((z) => glowDecal(sizeM, sizeM, [x, y, z], POOL_LIGHT.canopy))),
    glowDecal(10, 3.6, [-1.2, y, -17.3], POOL_LIGHT.store),
  ];
}
