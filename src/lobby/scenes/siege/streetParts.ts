/** What lies around the station of the siege: the street with its lamps, the houses beyond it, fences and trees. */
import { type BufferGeometry, Color } from 'three';
import { BOX_FACE, FACE_TOP, FACES_NO_BOTTOM, FACES_Z_TOP } from '@/scenery/chunk/sizedBox';
import { boxes } from '@/scenery/venues/postoParts';
import { POSTO_ATLAS } from '@/scenery/venues/postoTextures';
import {
  atlasPanel,
  type Blob,
  cullInsideBlobs,
  litBox,
  propBlob,
  propBox,
  propCylinder,
} from '@/scenery/venues/propGeometry';
import { SIDES } from '@/track/routeModel';

/**
 * The poles, their obstacles, the baked light and the pools on the ground all take their x from
 * here. Their z and heights are written separately in `siegeObstacles`, `lampLight` and
 * `siegeGround`, and have to follow `LAMP` by hand.
 */
export const LAMP_XS = [-24, -11.5, 11.5, 24] as const;
const LAMP = { poleZ: 12.9, headZ: 14.8, headY: 7.48, poleM: 7.6 } as const;
/** Between the slabs of the pavement, as far as the camera comes. */
const JOINTS = { count: 25, fromX: -18, everyM: 1.5 } as const;
/**
 * Dashes of 3 m with gaps of 3 m, along the middle of a road that reaches from z 13.5 to 23.5.
 */
const DASHES = { count: 15, fromX: -44, everyM: 6, z: 18.5 } as const;

/**
 * Half the distance between the two fences. The bushes and the camera's obstacles are placed by it
 * as well, but the strip of grass outside has its own fixed place.
 */
export const FENCE_X = 17;
const FENCE = { fromZ: -26.5, toZ: 10.5, postEveryM: 2.4, railYs: [0.85, 1.5, 2.15] } as const;

const LEAVES = [0x27402a, 0x2f4a2c, 0x223a2c] as const;
const BARK = 0x3b3129;

/** Across the street: the near face's place, and the size. */
// biome-ignore format: a table
const HOUSES = [
  { x: -36, z: 31, width: 12, height: 14, depth: 10 },
  { x: -22, z: 30, width: 11, height: 9,  depth: 9 },
  { x: -8,  z: 32, width: 13, height: 19, depth: 10 },
  { x: 6,   z: 30, width: 10, height: 11, depth: 9 },
  { x: 19,  z: 31, width: 12, height: 16, depth: 10 },
  { x: 33,  z: 30, width: 11, height: 8,  depth: 9 },
] as const;

/**
 * The heights decide what covers what. The near pavement ends at 0.04 and its joints at 0.044, the
 * road at 0.02 and its dashes at 0.03. The lamps' pools in `siegeGround` lie at 0.05, over all of
 * these, so anything raised above that would cut through the light.
 */
function street(): BufferGeometry[] {
  return [
    ...boxes([
      [[80, 0.04, 3], [0, 0.02, 12], 0x36373c, FACES_Z_TOP],
      [[90, 0.02, 10], [0, 0.01, 18.5], 0x24262c, FACE_TOP],
      [[90, 0.14, 0.25], [0, 0.07, 23.5], 0x80838a, FACES_Z_TOP],
      [[90, 0.1, 3], [0, 0.05, 25], 0x3b3d43, FACE_TOP],
    ]),
    ...Array.from({ length: JOINTS.count }, (_, joint) =>
      propBox([0.035, 0.004, 3], [JOINTS.fromX + JOINTS.everyM * joint, 0.042, 12], 0x1d1e22, 0, FACE_TOP),
    ),
    ...Array.from({ length: DASHES.count }, (_, dash) =>
      propBox([3, 0.01, 0.14], [DASHES.fromX + DASHES.everyM * dash, 0.025, DASHES.z], 0xb79424, 0, FACE_TOP),
    ),
  ];
}

/**
 * Pole and arm both end at 7.6. The housing's underside is at 7.5, and the glowing strip from
 * `streetLit` hangs 5 mm below it, since both are placed from `headY`.
 */
function streetLamp(x: number): BufferGeometry[] {
  const { poleZ, headZ, headY, poleM } = LAMP;
  return [
    propCylinder(0.11, poleM, [x, poleM / 2, poleZ], 0x4d5058, 7, 0.07),
    propBox([0.08, 0.08, headZ - poleZ], [x, poleM - 0.04, (headZ + poleZ) / 2], 0x4d5058),
    propBox([0.3, 0.12, 0.75], [x, headY + 0.08, headZ], 0x2a2c33),
  ];
}

function fence(side: number): BufferGeometry[] {
  const { fromZ, toZ, postEveryM, railYs } = FENCE;
  const x = side * FENCE_X;
  const length = toZ - fromZ;
  const middle = (fromZ + toZ) / 2;
  // Over 37 m, a post every 2.4 m gives 15 whole gaps and so 16 posts. The last stands at z 9.5, a
  // metre before the wall and the rails end.
  const posts = Math.floor(length / postEveryM) + 1;
  return [
    propBox([0.24, 0.6, length], [x, 0.3, middle], 0x6d7179, 0, FACES_NO_BOTTOM),
    ...railYs.map((y) => propBox([0.05, 0.06, length], [x, y, middle], 0x3a3d45)),
    ...Array.from({ length: posts }, (_, post) =>
      propBox([0.08, 1.7, 0.08], [x, 1.45, fromZ + postEveryM * post], 0x3a3d45, 0, FACES_NO_BOTTOM),
    ),
    propBox([14, 0.03, 50], [side * 25, 0.015, -8], 0x1d2b1f, 0, FACE_TOP),
  ];
}

function bushes(side: number): BufferGeometry[] {
  return Array.from({ length: 9 }, (_, bush) => {
    // The remainder runs through 0, 1, 2, 3, so the radii go from 0.75 to 1.11. Sizes repeat after
    // four bushes and colours after three, hence no two of the nine are alike, and yet each build
    // gives the same row.
    const r = 0.75 + 0.12 * ((5 * bush) % 4);
    const at = { x: side * (FENCE_X + 0.95), y: 0.55, z: -25 + 4.2 * bush };
    return propBlob({ ...at, r, sy: 0.85 }, LEAVES[bush % LEAVES.length]);
  });
}

/** A trunk and two balls of leaves, less what one hides of the other. */
function tree(x: number, z: number, height: number, kind: number): BufferGeometry[] {
  // The proportions make the crown end about 2% above `height`. For 5 m, the lower ball has its
  // centre at 3 and a radius of 1.5, the upper one its centre at 4.125 and a radius of 1.08,
  // flattened to 0.97, which ends at 5.1.
  const r = 0.3 * height;
  const lower: Blob = { x, y: 0.6 * height, z, r, sy: 0.9 };
  const upper: Blob = { x: x + 0.35 * r, y: 0.6 * height + 0.75 * r, z: z - 0.2 * r, r: 0.72 * r, sy: 0.9 };
  const leaves = LEAVES[kind % LEAVES.length];
  // The trunk ends in the centre of the lower ball, so its top needs no cover. Both balls are cut
  // against the other's full shape, not against what is left of it, so the order doesn't matter.
  return [
    cullInsideBlobs(propCylinder(0.16, 0.6 * height, [x, 0.3 * height, z], BARK, 6, 0.11), [lower]),
    cullInsideBlobs(propBlob(lower, leaves), [upper]),
    cullInsideBlobs(propBlob(upper, leaves), [lower]),
  ];
}

function treesBeside(side: number): BufferGeometry[] {
  // Three distances from the fence take turns, and the heights jump between 4.5 and 6.9 m, so that
  // the row doesn't look planted. The right side starts one leaf colour later, or the two sides
  // would mirror each other.
  return Array.from({ length: 6 }, (_, n) =>
    tree(side * (21 + 3.2 * (n % 3)), -27 + 6.4 * n, 4.5 + 0.6 * ((7 * n) % 5), n + Number(side > 0)),
  ).flat();
}

/** The shop hides their trunks. */
function treesBehind(): BufferGeometry[] {
  return Array.from({ length: 7 }, (_, n) =>
    tree(-15 + 5 * n + 1.1 * (n % 2), -29 - 1.6 * (n % 3), 5 + 0.8 * (n % 3), n),
  ).flat();
}

function houses(): BufferGeometry[] {
  // The table gives the near face, so the centre lies half a depth behind it: 31 becomes 36 for a
  // house 10 m deep. The far face is left out along with the bottom, as the camera stays on the
  // station's side.
  return HOUSES.map(({ x, z, width, height, depth }) =>
    propBox([width, height, depth], [x, height / 2, z + depth / 2], 0x23262e, 0, FACES_NO_BOTTOM & ~BOX_FACE.pz),
  );
}

/** In portions of work. */
export const STREET_SOLIDS: readonly (() => BufferGeometry[])[] = [
  () => [...street(), ...LAMP_XS.flatMap(streetLamp), ...houses()],
  ...SIDES.flatMap((side) => [() => fence(side), () => bushes(side), () => treesBeside(side)]),
  treesBehind,
];

const SODIUM = new Color(2.4, 1.55, 0.75);

/**
 * Merged apart from the solids and never passed to `bakeLamps`, so these colours stay as written.
 * The windows hang 4 cm before the front of each house, since at the same depth the two surfaces
 * would flicker, and are turned by half a circle to face the station.
 */
export function streetLit(): BufferGeometry[] {
  return [
    ...LAMP_XS.map((x) => litBox([0.24, 0.03, 0.6], [x, LAMP.headY, LAMP.headZ], SODIUM)),
    ...HOUSES.map(({ x, z, width, height }) =>
      atlasPanel(width - 0.6, height - 0.8, [x, height / 2, z - 0.04], POSTO_ATLAS.win, Math.PI, 0.8),
    ),
  ];
}
