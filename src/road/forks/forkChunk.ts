/**
 * Records one chunk of a fork. It is built as a straight road whose median is a band a hand wide; the world bend
 * pushes the two sides apart and stretches whatever lies inside the band across the gap.
 */
import { ConeGeometry, CylinderGeometry } from 'three';
import { forkHash } from '@/base/hashes';
import { once } from '@/base/loading/once';
import { lerp } from '@/base/maths';
import { type Random, seededRandom } from '@/base/seededGenerators';
import { lightPoolDisc } from '@/render/effects/groundLights';
import { flatQuad, GROUND, lightStreak, MID_Z, openTube } from '@/road/chunk/roadShapes';
import { addMarkings } from '@/road/pieces/recordRoad';
import { addLaneLine, every, type Site } from '@/road/pieces/roadFurniture';
import { ZoneContext } from '@/road/pieces/zones/zoneContext';
import { addGuardRail, addStreetLamp } from '@/road/pieces/zones/zoneEdges';
import { withAmbiente } from '@/scenery/ambiente';
import { FACE_TOP, FACES_NO_BOTTOM, FACES_NO_TOP, FACES_SIDES } from '@/scenery/chunk/sizedBox';
import { flatPlane, markNoSlice } from '@/scenery/kit/kitGeometry';
import { CHUNK_LENGTH, SIDES, type Side } from '@/track/routeModel';
import { LANE_WIDTH } from '@/track/tuning';
import { FORK_TUNING } from './ForkPlanner';
import { type ForkChunk, forkChunkKey } from './forkChunkRecord';
import { addTunnelSide } from './forkTunnel';
import { addMedianWall } from './medianWall';

/**
 * `repeatAcross` is counted over the whole band, so the bend spreads those 2.2 repeats over the
 * full width of the open gap.
 */
const MEDIAN_GROUND = { y: -0.04, repeatAcross: 2.2 } as const;
/** The lines of the approach spread to this x at the nose. */
const GORE = {
  x: 0.62,
  bollards: 5,
  bollardEveryM: 8,
  bars: [2, 3, 4, 5, 6, 7],
  barsFromM: 18,
  barEveryM: 3.4,
} as const;
/**
 * With a half width of 0.58 the pad stays just inside `GORE.x`, 0.62, where the two gore lines
 * end.
 */
const NOSE_PAD = { width: 1.16, height: 0.86, depth: 0.5, stripes: 5 } as const;
const LAMP = { height: 9, postOut: 0.9, headIn: 1.9, poolX: 5.4 } as const;

interface Planting {
  /** At full and at low detail. */
  count: readonly [number, number];
  /** Metres beyond the edge; every third tree may stand as far out as `stray`. */
  out: readonly [near: number, far: number];
  /**
   * It replaces the far limit for slots 2, 5, 8 and so on. Where both are equal, as in `FIELD`, it
   * changes nothing.
   */
  stray: number;
  scale: readonly [min: number, max: number];
}
const WOOD: Planting = { count: [12, 6], out: [3.4, 16], stray: 40, scale: [1.1, 1.8] };
const FIELD: Planting = { count: [4, 2], out: [6, 70], stray: 70, scale: [0.7, 1.4] };

/** Both stand on their origin. */
export const forkTree = once(() => ({
  crown: markNoSlice(new ConeGeometry(1.7, 5.5, 7).translate(0, 3.6, 0)),
  trunk: new CylinderGeometry(0.18, 0.25, 1.6, 5, 1, true).translate(0, 0.8, 0),
}));

/**
 * The approach roles get one undivided road and every other role gets two carriageways; then each
 * side gets its border. The result must depend on the record alone, since chunks with equal
 * records share the template: anything tied to one place belongs in `decorateFork`.
 */
export function recordForkChunk(site: Site, chunk: ForkChunk): void {
  const { sh, variant, even, low, role } = chunk;
  const road = {
    seg: { type: 'open', shoulder: sh },
    variant,
    even,
    edgeTag: '',
    tp: null,
    clr: 0,
    sn: 0,
    first: false,
  } as const;
  // The zone presents the chunk as a plain open road, so that the shared helpers for markings,
  // lamps and rails work on it unchanged.
  const zone = new ZoneContext(site, road, low);
  // One generator serves both sides in turn, so a change to the first side's draws also moves the
  // trees on the second.
  const random = scatterOf(chunk);
  addMarkings(zone, [-LANE_WIDTH, LANE_WIDTH]);
  if (role === 'ap0' || role === 'ap1') addApproach(zone, role);
  else addCarriageways(zone, chunk);
  for (const side of SIDES) {
    // `tun` is 0 where there is no tunnel and then matches neither side. A tunnel side brings its
    // own walls and hill, so it gets no rail and no trees.
    if (side === chunk.tun) {
      addTunnelSide(zone, side, chunk.mouth);
    } else {
      addGuardRail(zone, side);
      plant(zone, side, side === chunk.mata ? WOOD : FIELD, random);
    }
  }
}

/**
 * The seed comes from the record and never from the chunk's index, so equal records scatter their
 * trees alike. `low`, `rj` and `rc` count only through the length of the key. A hash of 0 is
 * replaced by 1.
 */
function scatterOf(chunk: ForkChunk): Random {
  const { variant, even, tun, mata, sh } = chunk;
  const seed =
    forkChunkKey(chunk).length * 131 + variant * 17 + (even ? 7 : 3) + tun * 5 + mata * 11 + Math.round(10 * sh);
  return seededRandom(forkHash(seed) || 1);
}

/**
 * The road is still whole here, with asphalt from edge to edge. In `ap0` the two inner lines run
 * straight at the band's edges; `ap1`, the last chunk before the nose, lets them spread.
 */
function addApproach(zone: ZoneContext, role: 'ap0' | 'ap1'): void {
  const { b, k, edge } = zone;
  b.add(flatQuad(-edge, edge, 0, -CHUNK_LENGTH), k.asphalt, [0, 0, 0]);
  b.add(flatPlane(GROUND.width, CHUNK_LENGTH, GROUND.repeatAcross, GROUND.repeatAlong), k.ground, [0, GROUND.y, MID_Z]);
  addStreetLamp(zone, zone.alternateSide);
  if (role === 'ap1') addGore(zone);
  else for (const side of SIDES) addLaneLine(zone, side * FORK_TUNING.band, MID_Z, CHUNK_LENGTH);
}

/** The hatched wedge, lined with bollards, that leads up to the striped nose. */
function addGore({ b, k }: Site): void {
  const { band } = FORK_TUNING;
  // The wedge starts at `band` where the chunk begins, which joins it to the straight lines of
  // `ap0`, and reaches 0.62 at the far end. The lines, bollards and bars all take their place from
  // this one function.
  const halfWidthAt = (z: number) => lerp(band, GORE.x, -z / CHUNK_LENGTH);
  for (const side of SIDES) {
    // The turn has the opposite sign on each side, so that each box, centred on its line's
    // midpoint, points from the band's edge to the wedge's corner at the nose.
    const yaw = -side * Math.atan2(GORE.x - band, CHUNK_LENGTH);
    b.box([0.14, 0.02, CHUNK_LENGTH], k.line, [side * halfWidthAt(MID_Z), 0.012, MID_Z], { faces: FACE_TOP, yaw });
    for (let n = 1; n <= GORE.bollards; n++) {
      const z = -n * GORE.bollardEveryM;
      b.box([0.1, 0.7, 0.1], k.dark, [side * halfWidthAt(z), 0.35, z], { faces: FACES_SIDES });
      b.box([0.12, 0.14, 0.12], k.amber, [side * halfWidthAt(z), 0.77, z], { faces: FACES_NO_BOTTOM });
    }
  }
  for (const n of GORE.bars) {
    // The first bar lies at 18 + 2 × 3.4 = 24.8 m and the last at 41.8 m, where the wedge is wide
    // enough to show hatching.
    const z = -(GORE.barsFromM + n * GORE.barEveryM);
    b.box([2 * halfWidthAt(z), 0.02, 0.5], k.line, [0, 0.012, z], { faces: FACE_TOP });
  }
  const { width, height, depth, stripes } = NOSE_PAD;
  for (let n = 0; n < stripes; n++) {
    // Stripe centres lie evenly about the middle: with five stripes of 0.232 m they run from
    // −0.464 through 0 to 0.464. Even stripes are dark, so both outer ones are.
    const x = width * ((n + 0.5) / stripes - 0.5);
    // The pad's back is flush with the chunk's far end, where the split road begins.
    b.box([width / stripes, height, depth], n % 2 ? k.amber : k.dark, [x, height / 2, depth / 2 - CHUNK_LENGTH], {
      faces: FACES_NO_BOTTOM,
    });
  }
}

function addCarriageways(zone: ZoneContext, chunk: ForkChunk): void {
  const { b, k, edge } = zone;
  const { band, lineX } = FORK_TUNING;
  // Each half covers the ground from the band's edge outwards. The repeat across is halved with
  // the width, which keeps the texture at the same scale as on the approach.
  const field = flatPlane(GROUND.width / 2, CHUNK_LENGTH, GROUND.repeatAcross / 2, GROUND.repeatAlong);
  const median = flatPlane(2 * band, CHUNK_LENGTH, MEDIAN_GROUND.repeatAcross, GROUND.repeatAlong);
  // Only this plane lies between the two band edges, so it is the part that the bend stretches
  // over the gap. Asphalt and fields start at the band's edge and move whole.
  b.add(median, k.ground, [0, MEDIAN_GROUND.y, MID_Z]);
  for (const side of SIDES) {
    const [left, right] = side < 0 ? [-edge, -band] : [band, edge];
    b.add(flatQuad(left, right, 0, -CHUNK_LENGTH), k.asphalt, [0, 0, 0]);
    b.add(field, k.ground, [side * (band + GROUND.width / 4), GROUND.y, MID_Z]);
    addLaneLine(zone, side * lineX, MID_Z, CHUNK_LENGTH);
    // The tunnel has an inner wall and lights of its own, so the median wall and the lamp are left
    // out on its side.
    if (side === chunk.tun) continue;
    addMedianWall(zone, side, chunk);
    // The wood side stays unlit. Elsewhere the lamps of the two sides are staggered by half a
    // chunk.
    if (side !== chunk.mata) addCarriagewayLamp(zone, side, side === zone.alternateSide ? 0 : MID_Z);
  }
}

/** Its pool of light is narrow: one that reached over the band would be smeared across the whole median. */
function addCarriagewayLamp({ b, k, edge }: ZoneContext, side: Side, z: number): void {
  const { height, postOut, headIn, poolX } = LAMP;
  const postX = side * (edge + postOut);
  const headX = side * (edge - headIn);
  b.add(openTube(0.09, 0.14, height, 6), k.dark, [postX, height / 2, z]);
  // The arm spans from the post, 0.9 m outside the edge, to the head, 1.9 m inside it, so it is
  // 2.8 m long and centred between them.
  b.box([postOut + headIn, 0.1, 0.12], k.dark, [(postX + headX) / 2, height, z], { faces: FACES_NO_TOP });
  b.box([1.1, 0.12, 0.42], k.lampHead, [headX, height - 0.12, z], { faces: FACES_NO_TOP });
  b.add(lightPoolDisc(10, 20), k.pool, [side * poolX, 0.03, z]);
  b.add(lightStreak(1.6, 18), k.lampStreak, [headX, 0.04, z + 9]);
}

function plant(
  { b, k, edge, low }: ZoneContext,
  side: Side,
  { count, out, stray, scale }: Planting,
  random: Random,
): void {
  const { crown, trunk } = forkTree();
  // `low` picks the second count, so fewer trees are spread over the same length with wider slots.
  const spacing = CHUNK_LENGTH / count[Number(low)];
  every(spacing, 0).forEach((slotZ, n) => {
    // In the wood, a draw of 0.5 puts an ordinary tree 9.7 m beyond the edge, but every third one
    // 21.7 m.
    const x = side * (edge + lerp(out[0], n % 3 === 2 ? stray : out[1], random()));
    // Each tree is moved on by less than one slot, which keeps the row irregular without leaving
    // long gaps or bunching it in one place.
    const at = [x, GROUND.y, slotZ - spacing * random()] as const;
    // All three draws are made before `withAmbiente`, so the sequence does not depend on what it
    // does with the callback. Crown and trunk share place and pose, or they would come apart.
    const pose = { scale: lerp(...scale, random()) };
    withAmbiente(b, 'arvores', () => {
      b.add(crown, k.leaf, at, pose);
      b.add(trunk, k.trunk, at, pose);
    });
  });
}
