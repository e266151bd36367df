/** The inside of a plain tunnel: its shell, its rows of lights, and the equipment on its walls and ceiling. */
import { CylinderGeometry } from 'three';
import { lightPoolDisc } from '@/render/effects/groundLights';
import { lightStreak, MID_Z } from '@/road/chunk/roadShapes';
import { every, ledgeFaces, wallMounted } from '@/road/pieces/roadFurniture';
import { TIER } from '@/scenery/chunk/ChunkBuilder';
import { BOX_FACE, FACES_NO_TOP, FACES_X, innerFace } from '@/scenery/chunk/sizedBox';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { CHUNK_LENGTH, SIDES, type Side } from '@/track/routeModel';
import type { ZoneContext } from './zoneContext';
import { addEdgeBeam } from './zoneEdges';

/**
 * Shared by the ceiling lights and their streaks on the road, so that each streak stays below its
 * row.
 */
const LIGHT_ROW_X = 3.24;
const FAN = { x: 2.4, z: -12, radius: 0.55, length: 3.2 } as const;

export function dressTunnel(zone: ZoneContext): void {
  const { b, k, edge, road } = zone;
  // The underside lies at 9.4 m while the walls reach 9.8, so no gap shows at the corner. Half the
  // width is the edge plus 0.9, which is where the walls' outer faces are.
  b.box([2 * edge + 1.8, 0.6, CHUNK_LENGTH], k.tunnelWall, [0, 9.7, MID_Z], { faces: BOX_FACE.py | BOX_FACE.ny });
  for (const side of SIDES) {
    addTunnelWall(zone, side);
    addLights(zone, side);
    if (road.variant === 0) addJetFan(zone, side);
  }
  // The flat light shapes overlap, so each kind has its own height: 0.03 here, 0.035 for the long
  // pools at the sides and 0.04 for the streaks. At equal heights they would flicker.
  for (const z of every(16)) b.add(lightPoolDisc(2 * edge, 14), k.tunnelPool, [0, 0.03, z]);
  addWallEquipment(zone, road.even ? 1 : -1);
}

/**
 * The wall's inner face is 0.3 m beyond the edge. The band's is at 0.28, so it stands 2 cm proud
 * of the wall, and the kerb reaches 0.25 m in over the asphalt.
 */
export function addTunnelWall(zone: ZoneContext, side: Side): void {
  const { k } = zone;
  const faces = ledgeFaces(side);
  addEdgeBeam(zone, side, k.tunnelWall, { offset: 0.6, width: 0.6, height: 9.8, y: 4.9, faces: FACES_X });
  addEdgeBeam(zone, side, k.tunnelBand, { offset: 0.59, width: 0.62, height: 1.2, y: 0.6, faces });
  addEdgeBeam(zone, side, k.concreteLight, { offset: 0.2, width: 0.9, height: 0.25, y: 0.12, faces });
}

function addLights(zone: ZoneContext, side: Side): void {
  const { b, k, edge } = zone;
  const x = side * LIGHT_ROW_X;
  // The boxes span 9.31 to 9.39 m, just under the ceiling, so their tops are left out.
  for (const z of every(8)) b.box([0.35, 0.08, 3.4], k.tunnelLight, [x, 9.35, z], { faces: FACES_NO_TOP });
  for (const z of every(16, 4)) b.add(lightStreak(1.2, 12), k.tunnelStreak, [x, 0.04, z + 6]);

  const faces = innerFace(side) | BOX_FACE.ny;
  addEdgeBeam(zone, side, k.tunnelStrip, { offset: 0.24, width: 0.12, height: 0.1, y: 7.4, faces });
  // The dark ledge runs from the edge to the wall face, 4 cm above the light strip. It can be seen
  // from more sides, hence the added top face.
  addEdgeBeam(zone, side, k.dark, { offset: 0.15, width: 0.3, height: 0.12, y: 7.55, faces: faces | BOX_FACE.py });
  b.add(lightPoolDisc(4, 46), k.tunnelPool, [side * (edge - 1.6), 0.035, MID_Z]);

  b.atTier(TIER.mid, () => {
    for (const z of every(12)) {
      b.box([0.04, 0.05, 0.14], k.tunnelGuide, [side * (edge + 0.28), 0.9, z], { faces: wallMounted(side) });
    }
  });
}

function addJetFan({ b, k }: ZoneContext, side: Side): void {
  const barrel = kitGeometry('jetFan', () => new CylinderGeometry(FAN.radius, FAN.radius, FAN.length, 12));
  // A three.js cylinder stands along the y axis; the quarter turn lays it along the road.
  b.add(barrel, k.metal, [side * FAN.x, 8.65, FAN.z], { pitch: Math.PI / 2 });
  // The hanger spans 8.9 to 9.4 m: its top meets the ceiling and its foot sinks into the barrel,
  // whose top is at 9.2.
  b.box([0.1, 0.5, 0.1], k.dark, [side * FAN.x, 9.15, FAN.z]);
}

/** A hydrant cabinet, or an emergency door under its sign. */
function addWallEquipment({ b, k, edge, road }: ZoneContext, side: Side): void {
  if (road.variant === 2) {
    b.box([0.12, 0.9, 0.7], k.hydrant, [side * (edge + 0.24), 1.35, MID_Z]);
    return;
  }
  // The door's foot is at 0.25 m, level with the top of the kerb.
  b.box([0.06, 2.3, 1.3], k.dark, [side * (edge + 0.28), 1.4, MID_Z]);
  b.box([0.07, 0.36, 1], k.exitSign, [side * (edge + 0.27), 2.95, MID_Z]);
}
