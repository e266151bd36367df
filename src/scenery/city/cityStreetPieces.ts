/** What stands along the avenue's kerbs and is painted on its asphalt: signals, lamps, palms, screens and fences. */
import type { BufferGeometry, Material } from 'three';
import { lightPoolDisc } from '@/render/effects/groundLights';
import { facingRoad } from '@/scenery/kit/kitGeometry';
import { frondCrown } from '@/scenery/props/treeCrowns';
import { type ChunkBuilder, TIER } from '../chunk/ChunkBuilder';
import { BOX_FACE, FACE_TOP, FACES_NO_BOTTOM, FACES_NO_ENDS, FACES_NO_TOP, FACES_SIDES } from '../chunk/sizedBox';
import { cityKit } from './CityKitMaterials';
import { imperialTrunk, PALM_HEIGHTS, palmCrownshaft, roadArrowGeometry } from './cityGeometry';
import { cityAtlasPlane } from './citySignAtlas';

/** A spot in the chunk. */
interface Spot {
  /**
   * Signed where a function takes a bare spot. In a Lot it is a distance, and the code multiplies
   * it by `side`.
   */
  x: number;
  z: number;
}

/** A lot beside the road: `side` is -1 or +1, and `x` the distance from the road's centre to the lot's front. */
export interface Lot extends Spot {
  side: number;
}

interface LampMaterials {
  pole: Material;
  head: Material;
  pool: Material;
  streak: Material;
  streakShape: BufferGeometry;
}

const SIDES_ONLY = { faces: FACES_SIDES } as const;
const NO_BOTTOM = { faces: FACES_NO_BOTTOM } as const;
const NO_TOP = { faces: FACES_NO_TOP } as const;
const FRONT_ONLY = { faces: BOX_FACE.pz } as const;
const PALM_CROWN_SCALE = 1.35;

/**
 * The tower passes the variant to one screen and its opposite to the other, so the two show
 * different advertisements.
 */
const ledCell = (pizza: boolean) => (pizza ? 'led1' : 'led0');

/** A mast whose arm reaches over the lanes as far as `armEndX`. Nobody stops in this game: it is always green. */
export function addTrafficLight(builder: ChunkBuilder, pole: Material, { side, x, z }: Lot, armEndX: number): void {
  const { paintYellow, lensOff, green, atlas } = cityKit();
  // `x` is a distance but `armEndX` is already signed. With side 1, x 10 and armEndX 2, the arm is
  // 8 m long with its middle at 6, and the heads hang at 2.6 and 6.
  const mastX = side * x;
  const armMiddleX = (mastX + armEndX) / 2;
  builder.box([0.2, 6.2, 0.2], pole, [mastX, 3.1, z], SIDES_ONLY);
  builder.box([Math.abs(mastX - armEndX), 0.16, 0.16], pole, [armMiddleX, 5.9, z], NO_TOP);
  for (const headX of [armEndX + 0.6 * side, armMiddleX]) {
    builder.box([0.42, 1.15, 0.34], pole, [headX, 5.2, z]);
    // Lies against the back of the housing and is 9 cm wider on either side, so it shows as a
    // yellow rim.
    builder.box([0.6, 1.35, 0.04], paintYellow, [headX, 5.2, z - 0.19]);
    [lensOff, lensOff, green].forEach((lens, row) => {
      // Rows go downward, at 5.54, 5.20 and 4.86, which puts green at the bottom. The lens stands
      // out 3.5 cm from the housing; flush with it, the two faces would flicker.
      builder.box([0.24, 0.24, 0.05], lens, [headX, 5.54 - 0.34 * row, z + 0.18], FRONT_ONLY);
    });
  }
  // For pedestrians.
  builder.box([0.38, 1.05, 0.3], pole, [mastX, 3.2, z + 0.2]);
  builder.box([0.22, 0.22, 0.05], green, [mastX, 2.88, z + 0.37], FRONT_ONLY);
  builder.add(cityAtlasPlane('ped', 0.75, 0.75), atlas, [mastX, 4.6, z + 0.12]);
}

/** A tall post on the median with a lamp over each carriageway. */
export function addTwinLamp(
  builder: ChunkBuilder,
  lamp: LampMaterials,
  { x, z, reachRight, reachLeft }: Spot & { reachRight: number; reachLeft: number },
): void {
  builder.box([0.26, 12.5, 0.26], lamp.pole, [x, 6.25, z], SIDES_ONLY);
  builder.box([0.55, 0.5, 0.55], lamp.pole, [x, 0.25, z], NO_BOTTOM);
  for (const toward of [1, -1]) {
    const reach = toward > 0 ? reachRight : reachLeft;
    const headX = x + toward * reach;
    // The roll lifts the outer end of either arm, hence its change of sign. With a reach of 8 m
    // the inner end lies at about 12.51, on top of the post, and the outer end near 12.99, by the
    // lamp.
    builder.box([reach, 0.12, 0.14], lamp.pole, [(x + headX) / 2, 12.75, z], { ...NO_TOP, roll: 0.06 * toward });
    builder.box([1, 0.14, 0.42], lamp.head, [headX, 12.92, z], NO_TOP);
    builder.add(lightPoolDisc(16, 20), lamp.pool, [headX + 1.2 * toward, 0.03, z]);
    // A centimetre above the light pool, so that the two do not share a plane.
    builder.add(lamp.streakShape, lamp.streak, [headX, 0.04, z + 9]);
  }
}

export function addPalm(
  builder: ChunkBuilder,
  fronds: Material,
  { x, z, height, yaw }: Spot & { height: number; yaw: number },
): void {
  const { imperial, palmito } = cityKit();
  // Rounded to the steps that the warm-up builds, from 9 to 15 m: a height of 12.2 becomes 12.25.
  // Unrounded heights would each need a trunk geometry of their own.
  const trunkM = Math.round(height / PALM_HEIGHTS.stepM) * PALM_HEIGHTS.stepM;
  builder.add(imperialTrunk(trunkM), imperial, [x, trunkM / 2, z]);
  // Trunk and crownshaft are both centred on their origin. The shaft is 2 m long, so it fills the
  // gap from the trunk's top to the crown.
  builder.add(palmCrownshaft(), palmito, [x, trunkM + 1, z]);
  for (const tier of [TIER.near, TIER.between, TIER.far]) {
    // Between and far share the second crown shape, but each tier needs its own copy or the palm
    // would stand bare at that distance.
    const crown = frondCrown(tier === TIER.near);
    builder.atTier(tier, () => builder.add(crown, fronds, [x, trunkM + 2, z], { yaw, scale: PALM_CROWN_SCALE }));
  }
}

export function addCrosswalk(builder: ChunkBuilder, fromX: number, toX: number, z: number, depth = 4): void {
  builder.atTier(TIER.mid, () => {
    // Half-metre bars at a spacing of 1 m: from 0 to 4 they lie at 0.5, 1.5, 2.5 and 3.5. The
    // limit keeps the last bar short of `toX`, and nothing is drawn unless `fromX` is the smaller.
    for (let x = fromX + 0.5; x < toX - 0.3; x++) {
      builder.box([0.5, 0.02, depth], cityKit().paint, [x, 0.014, z], NO_BOTTOM);
    }
  });
}

export function addRoadArrow(builder: ChunkBuilder, x: number, z: number): void {
  builder.atTier(TIER.mid, () => builder.add(roadArrowGeometry(), cityKit().paint, [x, 0.015, z]));
}

/** A pillar with one screen toward the traffic and the other advertisement toward the road. `x` is signed. */
export function addLedTower(builder: ChunkBuilder, { x, z }: Spot, variant: boolean): void {
  const { fence, led } = cityKit();
  // Zero would put the side screen inside the pillar, so `x` must lie to one side of the road's
  // centre.
  const side = Math.sign(x);
  builder.box([3.4, 10, 1.2], fence, [x, 5, z], NO_BOTTOM);
  builder.add(cityAtlasPlane(ledCell(variant), 3, 2.8), led, [x, 7, z + 0.62]);
  // The pillar is 1.7 m from centre to side; the extra centimetre keeps the screen in front of its
  // wall.
  builder.add(cityAtlasPlane(ledCell(!variant), 1.1, 2.6), led, [x - 1.71 * side, 7, z], { yaw: facingRoad(side) });
}

/** A billboard on two posts, lit by two lamps from above. `x` is signed. */
export function addLedBoard(
  builder: ChunkBuilder,
  post: Material,
  head: Material,
  { x, z }: Spot,
  variant: boolean,
): void {
  builder.box([8.4, 3.4, 0.3], post, [x, 9.4, z - 0.05]);
  // The panel's front is at z + 0.1, so the picture floats 2 cm before it.
  builder.add(cityAtlasPlane(ledCell(variant), 8, 3.2), cityKit().atlas, [x, 9.4, z + 0.12]);
  for (const end of [-1, 1]) {
    builder.box([0.3, 8, 0.3], post, [x + 2.4 * end, 4, z], SIDES_ONLY);
    builder.box([0.08, 0.08, 0.8], post, [x + 2.6 * end, 11.14, z + 0.25]);
    // Rests on its bracket, whose top is at 11.18, and reaches out in front of the picture.
    builder.box([0.5, 0.15, 0.4], head, [x + 2.6 * end, 11.255, z + 0.6], NO_TOP);
  }
}

/** A low garden wall with railings, from `z0` to `z1`. */
export function addRailWall(
  builder: ChunkBuilder,
  rail: Material,
  { side, x, z0, z1 }: { side: number; x: number; z0: number; z1: number },
): void {
  const wallX = side * x;
  // The two ends may come in either order; the bars below sort them too.
  const length = Math.abs(z1 - z0);
  const middleZ = (z0 + z1) / 2;
  builder.box([0.25, 1.1, length], cityKit().wall, [wallX, 0.55, middleZ], NO_BOTTOM);
  builder.atTier(TIER.near, () => {
    // From -4 to -40 the first bar is at -4.6. The bars stand on the wall at 1.1 m and end in the
    // handrail at 2.1 m; they are too thin to matter beyond the near tier, where the wall alone
    // remains.
    for (let z = Math.max(z0, z1) - 0.6; z > Math.min(z0, z1); z -= 0.6) {
      builder.box([0.04, 1, 0.04], rail, [wallX, 1.6, z], SIDES_ONLY);
    }
    builder.box([0.06, 0.06, length], rail, [wallX, 2.1, middleZ], NO_BOTTOM);
  });
}

/** An empty lot behind a wire fence. */
export function addFencedLawn(
  builder: ChunkBuilder,
  { side, x, z, length, depth }: Lot & { length: number; depth: number },
): void {
  const { lawn, fence } = cityKit();
  // The fence stands 0.3 m inside the lot's front, on the lawn.
  const fenceX = side * (x + 0.3);
  builder.box([depth, 0.06, length], lawn, [side * (x + depth / 2), 0.03, z], { faces: FACE_TOP });
  builder.atTier(TIER.near, () => {
    // Every 3 m, starting half a metre in: a 20 m lot at z = -24 gets seven posts, from -14.5 to
    // -32.5.
    for (let postZ = z + length / 2 - 0.5; postZ > z - length / 2; postZ -= 3) {
      builder.box([0.12, 1.5, 0.12], fence, [fenceX, 0.75, postZ], SIDES_ONLY);
    }
  });
  builder.atTier(TIER.mid, () => {
    // The wires have a tier of their own, apart from the posts. They run the full length, and
    // their tiny end faces are left out.
    for (const y of [0.6, 1, 1.4]) builder.box([0.025, 0.025, length], fence, [fenceX, y, z], { faces: FACES_NO_ENDS });
  });
}
