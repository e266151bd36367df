/** Open road, autobahn and interchange: guard rails, fields, trees, and now and then a lone building. */
import { type BufferGeometry, ConeGeometry } from 'three';
import { hash2 } from '@/base/hashes';
import { lerp, randRange } from '@/base/maths';
import { GROUND, MID_Z, openTube } from '@/road/chunk/roadShapes';
import { addBuildingBlock } from '@/road/pieces/buildings';
import { addRoadsideExtras } from '@/road/pieces/roadsideExtras';
import { randomSign } from '@/road/route/draws';
import { withAmbiente } from '@/scenery/ambiente';
import { TIER, type Tier } from '@/scenery/chunk/ChunkBuilder';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { flatPlane, markNoSlice } from '@/scenery/kit/kitGeometry';
import { bushGeometry } from '@/scenery/props/bushes';
import { pineGeometry } from '@/scenery/props/trees';
import { CHUNK_LENGTH, SIDES, type Side } from '@/track/routeModel';
import { CLEAR_OVERPASS, type ZoneContext } from './zoneContext';
import { addGuardRail, addStreetLamp } from './zoneEdges';

/**
 * The crowding exponent pulls trees towards the road: a draw of 0.5 becomes 0.125, which is 14 m
 * beyond the edge instead of 38. A little over half of the trees outside low scenery therefore
 * fall within the 16 m for fine shapes.
 */
const TREES = {
  perSide: { low: 2, autobahn: 5, other: 6 },
  /** Beyond the edge. Low scenery has so few that all of them stand where they rush past. */
  bandM: { low: [6, 16], other: [6, 70] },
  crowding: 3,
  /** Trees further than this from the edge never get their fine shape. */
  fineWithinM: 16,
  pineShare: 0.55,
} as const;
const PINE = { height: 5.5, radius: 1.7 } as const;

interface Tree {
  x: number;
  z: number;
  /**
   * Multiplies the shapes and also the heights of their centres, so that trunks of every size
   * stand on the ground.
   */
  size: number;
  /** Two repeatable numbers in 0..1: the first turns the tree, the second picks its kind. */
  turn: number;
  kind: number;
  /** Close enough to the road to earn its fine shape. */
  fine: boolean;
}

export function dressOpenCountry(zone: ZoneContext): void {
  const { b, k, road, edge, low } = zone;
  for (const side of SIDES) addGuardRail(zone, side);
  // An autobahn or other open chunk gets a lamp only when tagged; an interchange gets one on each
  // chunk, and the side alternates with the chunk's parity.
  if (road.seg.type === 'interchange' || road.edgeTag === 'L') addStreetLamp(zone, zone.alternateSide);
  const field = kitGeometry('field', () =>
    flatPlane(GROUND.width, CHUNK_LENGTH, GROUND.repeatAcross, GROUND.repeatAlong),
  );
  b.add(field, k.ground, [0, GROUND.y, MID_Z]);

  addRoadsideExtras(zone, [road.seg.type, road.variant, road.even, zone.shoulder].join('|'));

  // Low scenery is tested first, so a low autobahn has 2 trees per side and not 5.
  const count = TREES.perSide[low ? 'low' : road.seg.type === 'autobahn' ? 'autobahn' : 'other'];
  for (const side of SIDES) {
    // A cleared side loses its trees but keeps the guard rail added above.
    if (zone.isCleared(side)) continue;
    for (let n = 0; n < count; n++) withAmbiente(b, 'arvores', () => addTree(zone, side));
  }

  if (road.variant === 1 && !(road.clr & CLEAR_OVERPASS)) {
    const side = randomSign();
    // This leaves the whole function, without trying the other side. A step added after this block
    // would be skipped on such chunks.
    if (zone.isCleared(side)) return;
    const plot = { side, distance: edge + 35, z: MID_Z, depth: 18, width: 16, height: randRange(8, 20) };
    withAmbiente(b, 'predios', () => addBuildingBlock(zone, k.street.facades, plot));
  }
}

function addTree(zone: ZoneContext, side: Side): void {
  // Most stand near the road, where they are seen and rush past.
  const setBack = zone.low
    ? randRange(...TREES.bandM.low)
    : lerp(...TREES.bandM.other, randRange(0, 1) ** TREES.crowding);
  const x = side * (zone.edge + setBack);
  // Keeps the trunks 2 m inside both ends of the 48 m chunk.
  const z = -randRange(2, 46);
  const size = randRange(0.7, 1.4);
  // Swapping the arguments gives a second number from the same position, so kind and turn need no
  // further random draws.
  const tree = { x, z, size, turn: hash2(x, z), kind: hash2(z, x), fine: !zone.low && setBack <= TREES.fineWithinM };
  // Only fine trees can have a bush, and about half of them do. The bush's own placing relies on
  // this lower bound for the turn.
  if (tree.fine && tree.turn > 0.5) addUndergrowth(zone, side, tree);
  if (tree.kind < TREES.pineShare) addPine(zone, tree);
  else addBroadleaf(zone, tree);
}

function addUndergrowth({ b, k }: ZoneContext, side: Side, { x, z, turn, kind }: Tree): void {
  // As the turn is above 0.5 here, the bush moves at most 1.5 m along the road either way. It
  // stands 1.5 to 3.5 m further out than the trunk, and is recorded for the near tier alone.
  b.atTier(TIER.near, () =>
    b.add(bushGeometry(Math.floor(7 * turn), 0), k.leaf, [x + side * (1.5 + 2 * kind), 0.45, z + 6 * (turn - 0.75)], {
      yaw: 6 * kind,
      scale: 0.75 + 0.5 * kind,
    }),
  );
}

/**
 * Records one pine as several shapes for different viewing tiers. The tiers chosen for a fine tree
 * and for a plain one must each cover the whole range without overlap, or the pine would vanish or
 * be drawn twice at some distance.
 */
function addPine({ b, k }: ZoneContext, { x, z, size, turn, fine }: Tree): void {
  const crown = (tier: Tier, shape: BufferGeometry) =>
    b.atTier(tier, () => b.add(shape, k.leaf, [x, 3.6 * size, z], { yaw: 6 * turn, scale: size }));
  const trunk = (tier: Tier, sides: number) =>
    b.atTier(tier, () => b.add(openTube(0.18, 0.25, 1.6, sides), k.trunk, [x, 0.8 * size, z], { scale: size }));

  if (fine) {
    crown(TIER.near, pineGeometry(PINE.height, PINE.radius, 9));
    trunk(TIER.near, 6);
  }
  // A fine pine already has its 9-sided crown for the near tier, so this one fills only the tier
  // between. Any other pine uses it for the whole of mid.
  crown(fine ? TIER.between : TIER.mid, pineGeometry(PINE.height, PINE.radius, 7));
  // One five-sided cone under one key serves all pines, because size and turn are applied when it
  // is placed.
  crown(
    TIER.far,
    kitGeometry('farPine', () => markNoSlice(new ConeGeometry(PINE.radius, PINE.height, 5))),
  );
  trunk(fine ? TIER.notNear : TIER.always, 4);
}

function addBroadleaf({ b, k }: ZoneContext, { x, z, size, turn, kind, fine }: Tree): void {
  // Trunk and crown go into the same tier together, so a broadleaf needs just two versions where a
  // pine has a separate far crown.
  const grow = (tier: Tier, trunkSides: number, crownDetail: 0 | 1) =>
    b.atTier(tier, () => {
      // Picks one of three bush shapes from finer digits of the kind, which is at least 0.55 here.
      // A kind of 0.65 gives 19 and shape 1; 0.72 gives 21 and shape 0.
      const crown = bushGeometry(Math.floor(30 * kind) % 3, crownDetail);
      b.add(openTube(0.15, 0.24, 2.6, trunkSides), k.trunk, [x, 1.3 * size, z], { scale: size });
      b.add(crown, k.leaf, [x, 3.5 * size, z], { yaw: 6 * turn, scale: 1.75 * size });
    });

  if (fine) grow(TIER.near, 7, 1);
  grow(fine ? TIER.notNear : TIER.always, 4, 0);
}
