/** What the siege adds to the station itself, since its camera comes closer than a race does. */
import { type BufferGeometry, Color } from 'three';
import { FACES_X_TOP, FACES_Z_TOP } from '@/scenery/chunk/sizedBox';
import { boxes, ISLAND_XS } from '@/scenery/venues/postoParts';
import { POSTO_ATLAS } from '@/scenery/venues/postoTextures';
import { atlasPanel, litBox, propBox, propCylinder, propTube } from '@/scenery/venues/propGeometry';

const YELLOW = 0xc9a227;
const BLACK = 0x1b1b1d;
/**
 * Thirteen blocks of 0.6 m run from z -13.4 to -5.6, which leaves 5 cm to either end of the
 * island's box in `siegeObstacles`. The odd count makes both ends yellow.
 */
const HAZARD = { blocks: 13, lengthM: 0.6, fromZ: -13.4 } as const;
/**
 * Places the post and its lit display alike, but `siegeObstacles` repeats the spot in plain
 * numbers, so a move has to be made there too.
 */
const AIR_POST = { x: 9.2, z: -5.3 } as const;
// biome-ignore format: a table
export const CONES = [[-12.4, -0.5], [-13.2, 0.9], [-12.2, 2.2], [12.6, 0.2], [12, 1.6]] as const;
const HATCH = { xs: [-11, 11], zs: [-12, -9.8, -7.6, -5.4], yaw: 0.8 } as const;

/** Along both long edges of a pump island. */
function hazardBlocks(islandX: number): BufferGeometry[] {
  return [-0.755, 0.755].flatMap((aside) =>
    Array.from({ length: HAZARD.blocks }, (_, block) =>
      propBox(
        [0.02, 0.24, HAZARD.lengthM],
        [islandX + aside, 0.12, HAZARD.fromZ + HAZARD.lengthM * (block + 0.5)],
        block % 2 === 0 ? YELLOW : BLACK,
        0,
        FACES_X_TOP,
      ),
    ),
  );
}

/**
 * The body goes from the foot plate at 0.04 up to 0.66, the height that `siegeObstacles` keeps the
 * lens away from. The pale band follows the same slope about 2 cm farther out, so that it doesn't
 * sink into the orange.
 */
function cone(x: number, z: number): BufferGeometry[] {
  return [
    propBox([0.42, 0.04, 0.42], [x, 0.02, z], 0x8f3410),
    propCylinder(0.17, 0.62, [x, 0.35, z], 0xe2591a, 10, 0.03),
    propCylinder(0.121, 0.13, [x, 0.4, z], 0xe8e6de, 10, 0.094),
  ];
}

/**
 * The hose starts on the side face of the head, 0.21 from the middle, sags to 0.35 and comes back
 * up to 1.1, in front of the post.
 */
function airPost(): BufferGeometry[] {
  const { x, z } = AIR_POST;
  return [
    propBox([0.22, 1.25, 0.22], [x, 0.625, z], 0x6d7179),
    propBox([0.42, 0.55, 0.3], [x, 1.45, z], 0xb3201c),
    propTube(
      [
        [x + 0.21, 1.35, z],
        [x + 0.42, 0.9, z + 0.06],
        [x + 0.3, 0.35, z + 0.12],
        [x + 0.14, 0.7, z + 0.14],
        [x + 0.12, 1.1, z + 0.13],
      ],
      0.018,
      0x141518,
    ),
  ];
}

/**
 * The paint is 12 mm high. The stains and pools of `siegeGround` lie at 14 and 16 mm, so thicker
 * paint would cover them.
 */
function markings(): BufferGeometry[] {
  return [
    propBox([4.4, 0.012, 0.35], [0, 0.006, -3.7], 0xb9bcc2, 0, FACES_Z_TOP),
    ...HATCH.xs.flatMap((x) =>
      HATCH.zs.map((z) => propBox([1.5, 0.012, 0.16], [x, 0.006, z], 0xb79424, Math.sign(x) * HATCH.yaw, FACES_Z_TOP)),
    ),
  ];
}

/**
 * These parts go through `bakeLamps`, which multiplies the colours given here by the light of the
 * lamps nearby. What glows by itself belongs in `forecourtLit`, which skips that step.
 */
export function forecourtSolids(): BufferGeometry[] {
  return [
    ...boxes([
      // The bars of the shop's window, and what stands on its roof.
      [[9.1, 0.08, 0.08], [-2.2, 0.54, -19.45], 0x3a3d45],
      [[9.1, 0.08, 0.08], [-2.2, 2.7, -19.45], 0x3a3d45],
      [[1.7, 0.85, 1.2], [-4.2, 4.72, -21.8], 0x6d7179],
      [[1.3, 0.7, 1.1], [3.4, 4.65, -22.4], 0x6d7179],
    ]),
    ...[6.2, 6.8].map((x) => propCylinder(0.24, 0.85, [x, 0.425, -18.95], 0x2f4a3a, 10)),
    ...ISLAND_XS.flatMap(hazardBlocks),
    ...CONES.flatMap(([x, z]) => cone(x, z)),
    ...airPost(),
    ...markings(),
  ];
}

const TRIM = new Color(0.3, 0.12, 0.5);
const ICE_BLUE = new Color(0.25, 0.75, 1.5);
const DISPLAY_GREEN = new Color(0.2, 1.3, 0.5);

export function forecourtLit(): BufferGeometry[] {
  const { x, z } = AIR_POST;
  // Each part sits just proud of what carries it: the display's back is at z + 0.15, exactly the
  // front of the air post's head.
  return [
    atlasPanel(6.8, 0.85, [0, 5.63, -14.575], POSTO_ATLAS.logo, Math.PI),
    litBox([22.02, 0.12, 0.16], [0, 5.18, -14.5], TRIM),
    ...[-11, 11].map((edge) => litBox([0.16, 0.12, 10.02], [edge, 5.18, -9.5], TRIM)),
    litBox([1.3, 0.07, 0.02], [-5.9, 0.86, -18.59], ICE_BLUE),
    litBox([0.26, 0.13, 0.02], [x, 1.52, z + 0.16], DISPLAY_GREEN),
  ];
}
