/**
 * The small things that make a plain road look used and lived beside: repairs, cracks and skid marks on it; fences,
 * farms, far lights and billboards along it. They are drawn from a text key, so a key always gives the same pattern.
 */
import { clamp } from '@/base/maths';
import { textSeededRandom } from '@/base/seededGenerators';
import { lightPoolDisc } from '@/render/effects/groundLights';
import { flatQuad, MID_Z, roofPrism } from '@/road/chunk/roadShapes';
import { withAmbiente } from '@/scenery/ambiente';
import { type Point, TIER } from '@/scenery/chunk/ChunkBuilder';
import { FACE_TOP, FACES_NO_BOTTOM, FACES_NO_ENDS, FACES_NO_TOP, FACES_SIDES } from '@/scenery/chunk/sizedBox';
import { facingRoad } from '@/scenery/kit/kitGeometry';
import { sceneryKit } from '@/scenery/kit/SceneryKitMaterials';
import { STORE_SIGNS, signAtlasPlane } from '@/scenery/kit/signAtlas';
import { CHUNK_LENGTH, SIDES, type Side } from '@/track/routeModel';
import { LANE_WIDTH, ROAD_HALF_WIDTH } from '@/track/tuning';
import { every, type Site, seenFromRoad } from './roadFurniture';
import { CLEAR_OVERPASS, type ZoneContext } from './zones/zoneContext';

/** The next number of a keyed sequence, between two values (0 and 1 by default). */
type Draw = ReturnType<typeof textSeededRandom>;

interface GroundPoint {
  x: number;
  z: number;
}

/**
 * The patch and skid chances are rolled once a chunk, those for a fence, farm and billboard at
 * most once a side, and the far light's on each try. Six tries at 0.6 average 3.6 lights a side.
 */
const CHANCE = { patch: 0.55, skid: 0.33, fence: 0.2, farm: 0.5, farLight: 0.6, billboard: 0.16 } as const;
/**
 * The two tyre marks lie `halfTrackM` either side of their middle, so 1.56 m apart. `segments`
 * also sets how many numbers a crack may draw, so changing it moves what is drawn later.
 */
const TAR = { edgeMarginM: 0.4, thickness: 0.004, segments: 6, halfTrackM: 0.78 } as const;
const FAR_LIGHT_TRIES = 6;

/** Wear on the asphalt of one chunk, all of it within `halfWidth` of the centre. */
export function addTarPatches(site: Site, key: string, halfWidth: number): void {
  // One sequence feeds the repair, the cracks and the skid marks in turn, so a draw added to one
  // shifts everything after it.
  const draw = textSeededRandom(key);
  const limit = halfWidth - TAR.edgeMarginM;
  if (draw() < CHANCE.patch) addRepair(site, draw, limit);
  site.b.atTier(TIER.mid, () => {
    for (let cracks = Math.floor(draw(0, 3)); cracks > 0; cracks--) addCrack(site, draw, limit);
    if (draw() < CHANCE.skid) addSkidMarks(site, draw);
  });
}

function addRepair(site: Site, draw: Draw, limit: number): void {
  const { b, k } = site;
  // Picks one of four lanes, counted from -ROAD_HALF_WIDTH, and strays up to 0.4 m from its
  // middle. Lane 2, for example, has its middle 2.5 lane widths in.
  const centre = LANE_WIDTH * (Math.floor(draw(0, 4)) + 0.5) - ROAD_HALF_WIDTH + draw(-0.4, 0.4);
  const width = draw(1.4, 3.4);
  const length = draw(2.5, 8.5);
  // The length must be known first, because it limits the start: a patch of 8.5 m begins at 35.5 m
  // at the latest and so ends by 44 m.
  const near = -draw(4, 44 - length);
  const far = near - length;
  const left = Math.max(-limit, centre - width / 2);
  const right = Math.min(limit, centre + width / 2);
  b.add(flatQuad(left, right, near, far), k.tar, [0, 0.003, 0]);
  b.atTier(TIER.mid, () => {
    const seam = { faces: FACE_TOP };
    // The seams follow the clipped sides, not the drawn width. Their tops are at 7 mm, above the
    // patch at 3 mm.
    for (const x of [left, right]) b.box([0.05, TAR.thickness, length], k.tar, [x, 0.005, (near + far) / 2], seam);
    for (const z of [near, far])
      b.box([right - left, TAR.thickness, 0.05], k.tar, [(left + right) / 2, 0.005, z], seam);
  });
}

function addCrack(site: Site, draw: Draw, limit: number): void {
  let from = { x: draw(-1, 1) * (limit - 0.5), z: -draw(2, 36) };
  for (let n = 0; n < TAR.segments; n++) {
    const heading = draw(-0.55, 0.55);
    // The heading stays within about 32 degrees of the chunk's length, so each step gains at least
    // 0.68 m and a crack cannot double back.
    const length = draw(0.8, 2.4);
    const to = { x: clamp(from.x + length * Math.sin(heading), -limit, limit), z: from.z - length * Math.cos(heading) };
    // A step that would end in the chunk's last metre is dropped whole, and the crack stops there.
    if (to.z < 1 - CHUNK_LENGTH) return;
    // The overlap adds 2 cm at each end, which covers the notch where two segments meet at an
    // angle.
    addTarLine(site, from, to, { width: 0.06, y: 0.005, overlap: 0.04 });
    from = to;
  }
}

function addSkidMarks(site: Site, draw: Draw): void {
  const startX = draw(-5.6, 5.6);
  const length = draw(10, 26);
  const startZ = -draw(2, 46 - length);
  const swerve = draw(-0.8, 0.8);
  for (const wheel of SIDES) {
    const pointAt = (n: number) => {
      const share = n / TAR.segments;
      // Squaring the share makes the marks start straight and bend late: with a swerve of 0.8 m
      // they are 0.2 m across at half length. Both wheels get the same shift, so their spacing
      // holds.
      return { x: startX + wheel * TAR.halfTrackM + swerve * share ** 2, z: startZ - length * share };
    };
    for (let n = 0; n < TAR.segments; n++) {
      addTarLine(site, pointAt(n), pointAt(n + 1), { width: 0.2, y: 0.004, overlap: 0 });
    }
  }
}

function addTarLine(
  { b, k }: Site,
  from: GroundPoint,
  to: GroundPoint,
  { width, y, overlap }: { width: number; y: number; overlap: number },
): void {
  const dx = to.x - from.x;
  const dz = to.z - from.z;
  // The box has its length on z, and the yaw swings that axis onto the line between the points.
  b.box([width, TAR.thickness, Math.hypot(dx, dz) + overlap], k.tar, [from.x + dx / 2, y, from.z + dz / 2], {
    faces: FACE_TOP,
    yaw: Math.atan2(dx, dz),
  });
}

/** The fields on both sides of one chunk of open country. */
export function addRoadsideExtras(site: ZoneContext, key: string): void {
  const { b, edge, low } = site;
  const draw = textSeededRandom(key);
  for (const side of SIDES) {
    // A cleared side takes no numbers at all, so the other side's draws do not depend on what a
    // cleared one would have held.
    if (site.isCleared(side)) continue;
    if (draw() < CHANCE.fence) withAmbiente(b, 'beira', () => addFence(site, side * (edge + 4.6)));
    skipDraws(draw);
    if (low) continue;
    if (draw() < CHANCE.farm) withAmbiente(b, 'beira', () => addFarm(site, draw, side, edge));
    for (let n = 0; n < FAR_LIGHT_TRIES; n++) {
      if (draw() < CHANCE.farLight) withAmbiente(b, 'predios', () => addFarLight(site, draw, side, edge));
    }
    if (draw() < CHANCE.billboard) withAmbiente(b, 'beira', () => addBillboard(site, draw, side));
  }
}

/** These draws place nothing, but every farm and billboard after them would move if they went. */
function skipDraws(draw: Draw): void {
  // This uses up one number or five, depending on the first, so a fixed count could not replace
  // it.
  if (draw() < 0.6) for (let n = 0; n < 4; n++) draw();
}

function addFence({ b, k }: Site, x: number): void {
  b.atTier(TIER.near, () => {
    for (const z of every(4)) b.box([0.1, 1.3, 0.1], k.trunk, [x, 0.65, z], { faces: FACES_SIDES });
  });
  b.atTier(TIER.mid, () => {
    for (const y of [0.75, 1.15]) b.box([0.025, 0.025, CHUNK_LENGTH], k.metal, [x, y, MID_Z], { faces: FACES_NO_ENDS });
  });
}

function addFarm({ b, k }: Site, draw: Draw, side: Side, edge: number): void {
  const x = side * (edge + draw(22, 48));
  const z = -draw(8, 40);
  const yaw = draw(-0.3, 0.3);
  // The windows turn with the house; left where they were, one would hang beside the wall and one hide in it.
  const onFront = (along: number): Point => [
    x - 2.78 * side * Math.cos(yaw) + along * Math.sin(yaw),
    1.6,
    z + 2.78 * side * Math.sin(yaw) + along * Math.cos(yaw),
  ];
  b.box([5.5, 3, 8], k.concrete, [x, 1.5, z], { faces: FACES_NO_BOTTOM, yaw });
  b.add(roofPrism(6.2, 1.8, 8.6), k.trunk, [x, 3, z], { yaw });
  // The wall is 2.75 m from the middle of the house and the pane's centre 2.78 m, so the pane
  // stands out by 9 cm.
  b.box([0.12, 0.9, 1.2], k.cityLight, onFront(1.5), { yaw });
  b.box([0.12, 0.9, 1.2], draw() < 0.5 ? k.cityLight : k.dark, onFront(-2), { yaw });

  // The lamp ignores the yaw, yet even at 0.3 it stays at least 3.3 m out along one of the house's
  // own axes, or further along the other, and clear of the walls.
  const yardLamp = (y: number): Point => [x - 5 * side, y, z + 5];
  b.box([0.12, 5, 0.12], k.dark, yardLamp(2.5));
  b.box([0.4, 0.15, 0.3], k.lampHead, yardLamp(5), { faces: FACES_NO_TOP });
  b.add(lightPoolDisc(10, 10), k.pool, yardLamp(0.05));
}

function addFarLight({ b, k }: Site, draw: Draw, side: Side, edge: number): void {
  const at: Point = [side * (edge + draw(80, 280)), draw(0.9, 2.9), -draw(0, CHUNK_LENGTH)];
  b.box([0.6, 0.45, 0.6], k.cityLight, at, { faces: seenFromRoad(side) });
}

function addBillboard({ b, k, edge, road }: ZoneContext, draw: Draw, side: Side): void {
  const x = side * (edge + 14);
  // Both draws come before the overpass check, so a skipped billboard still uses its numbers and
  // the other side stays the same.
  const z = -draw(10, 38);
  const advert = signAtlasPlane(Math.floor(draw(0, STORE_SIGNS.length)), 8, 2);
  // It would stand inside the abutment.
  if (road.clr & CLEAR_OVERPASS) return;
  // The board's front is 5 cm behind the advert, and it shows as a rim 0.2 m wide at the ends and
  // 0.3 m above and below.
  b.box([0.3, 2.6, 8.4], k.dark, [x + 0.2 * side, 7.3, z]);
  b.add(advert, sceneryKit(k).atlas, [x, 7.3, z], { yaw: facingRoad(side) });
  for (const end of [-1, 1]) {
    b.box([0.25, 6.5, 0.25], k.metal, [x, 3.25, z + 1.8 * end], { faces: FACES_SIDES });
    // The arm rests on the board's top edge at 8.6 m, and the lamp head rests on the arm at 8.68
    // m.
    b.box([1, 0.08, 0.08], k.dark, [x - 0.45 * side, 8.64, z + 2.5 * end]);
    b.box([0.5, 0.15, 0.3], k.lampHead, [x - 0.9 * side, 8.755, z + 2.5 * end], { faces: FACES_NO_TOP });
  }
}
