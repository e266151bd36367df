/** What lines the edges of plain zones: strips, guard rails, concrete barriers and street lamps. */
import type { Material } from 'three';
import { guardRailBeam, guardRailBeamLow, MID_Z, openTube } from '@/road/chunk/roadShapes';
import { addBarrierNose, addLampFittings, every, wallMounted } from '@/road/pieces/roadFurniture';
import { type Point, TIER } from '@/scenery/chunk/ChunkBuilder';
import { FACE_TOP, FACES_SIDES, FACES_X_TOP } from '@/scenery/chunk/sizedBox';
import { CHUNK_LENGTH, SIDES, type Side } from '@/track/routeModel';
import type { ZoneContext } from './zoneContext';

/** A beam the length of the chunk: its centre line beyond the edge, its cross-section, the height of its centre. */
interface EdgeBeam {
  /**
   * Measured outwards on both sides; the side's sign is applied later. An inner face lies at the
   * offset less half the width.
   */
  offset: number;
  width: number;
  height: number;
  y: number;
  /**
   * Left out, the top and the two long sides are built.
   */
  faces?: number;
}

const LAMP_HEIGHT = 9;
const RAIL_Y = 0.66;

/** Follows the edge, also where it tapers. */
export function addEdgeBeam(zone: ZoneContext, side: Side, material: Material, beam: EdgeBeam): void {
  const { offset, width, height, y, faces = FACES_X_TOP } = beam;
  // A slanted beam must be slightly longer to reach both ends of the chunk. Narrowing by 1.1 m
  // over 48 m makes it about 48.013 m.
  const length = Math.hypot(CHUNK_LENGTH, zone.narrowing);
  // The edge is taken at mid-chunk because the box turns about its centre, which lets both ends
  // land on the edge.
  const centre: Point = [side * (zone.edgeAt(MID_Z) + offset), y, MID_Z];
  zone.b.box([width, height, length], material, centre, { faces, yaw: side * zone.slant });
}

export function addGuardRail(zone: ZoneContext, side: Side): void {
  const { b, k } = zone;
  // Looks the edge up again for each z, so posts and reflectors stay with the beam where the
  // shoulder tapers.
  const beyondEdge = (offset: number, y: number, z: number): Point => [side * (zone.edgeAt(z) + offset), y, z];
  const centre = beyondEdge(0.25, RAIL_Y, MID_Z);
  // The right rail is turned half round so that the beam shows the road the same face on both
  // sides. The slant has opposite signs left and right.
  const pose = { yaw: (side > 0 ? Math.PI : 0) + side * zone.slant };

  b.atTier(TIER.near, () => {
    b.add(guardRailBeam(), k.metal, centre, pose);
    for (const z of every(4)) {
      b.box([0.14, 0.76, 0.08], k.dark, beyondEdge(0.4, 0.38, z), { faces: FACES_SIDES });
      b.box([0.12, 0.2, 0.2], k.dark, beyondEdge(0.33, RAIL_Y, z), { faces: FACE_TOP });
    }
  });
  // Further away a simpler beam takes over and the posts are dropped. It shares the centre and
  // pose of the full one, so the rail does not jump when the tier changes.
  for (const tier of [TIER.between, TIER.far]) b.atTier(tier, () => b.add(guardRailBeamLow(), k.metal, centre, pose));
  b.atTier(TIER.mid, () => {
    for (const z of every(16)) {
      b.box([0.06, 0.12, 0.22], k.amber, beyondEdge(0.18, 0.65, z), { faces: wallMounted(side) });
    }
  });

  if (zone.road.first) {
    // The rail begins flared away from the road, so that it does not point at the driver.
    b.box([0.08, 0.32, 3.2], k.metal, [side * (zone.edge + 0.7), 0.5, 1.5], { yaw: 0.28 * side });
    // Positive z lies before the start of the chunk. The flared piece begins about 0.26 m beyond
    // the edge, where it meets the rail, and ends about 1.14 m out beside this post.
    b.box([0.14, 0.7, 0.08], k.dark, [side * (zone.edge + 1.2), 0.35, 3], { faces: FACES_SIDES });
  }
}

export function addConcreteBarriers(zone: ZoneContext): void {
  const { b, k, edge } = zone;
  for (const side of SIDES) {
    addEdgeBeam(zone, side, k.concrete, { offset: 0.35, width: 0.5, height: 0.8, y: 0.4 });
    // A narrower cap on the 0.8 m body, reaching 0.94 m, which is also the height passed for the
    // nose.
    addEdgeBeam(zone, side, k.concreteLight, { offset: 0.35, width: 0.26, height: 0.14, y: 0.87 });
    if (zone.road.first) addBarrierNose(zone, k.concrete, side * (edge + 0.35), 0.5, 0.94);
    b.atTier(TIER.mid, () => {
      for (const z of every(16)) {
        b.box([0.05, 0.1, 0.2], k.amber, [side * (edge + 0.08), 0.6, z], { faces: wallMounted(side) });
      }
    });
  }
}

export function addStreetLamp(zone: ZoneContext, side: Side, z = 0): void {
  const { b, k, edge } = zone;
  const postX = side * (edge + 0.9);
  // Half the height puts the foot of the tube on the ground.
  b.add(openTube(0.09, 0.14, LAMP_HEIGHT, 6), k.dark, [postX, LAMP_HEIGHT / 2, z]);
  const light = { head: k.lampHead, pool: k.pool, streak: k.lampStreak };
  // The head hangs 1.9 m inside the edge, 2.8 m from the post.
  addLampFittings(zone, light, { postX, headX: side * (edge - 1.9), z, height: LAMP_HEIGHT });
}
