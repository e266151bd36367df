/** The coast road: sea, sand and palms on the left, low buildings on the right. */
import { randRange } from '@/base/maths';
import { GROUND, MID_Z } from '@/road/chunk/roadShapes';
import { addBuildingBlock } from '@/road/pieces/buildings';
import { addPalmTree } from '@/road/pieces/pieceScenery';
import { withAmbiente } from '@/scenery/ambiente';
import { FACES_X_TOP } from '@/scenery/chunk/sizedBox';
import { flatPlane } from '@/scenery/kit/kitGeometry';
import { CHUNK_LENGTH } from '@/track/routeModel';
import type { ZoneContext } from './zoneContext';
import { addEdgeBeam, addGuardRail, addStreetLamp } from './zoneEdges';

/** Widths in metres. */
const SHORE = { sand: 14, sea: 420, inland: 300 } as const;
const PALMS = { count: 2, trunkHeight: 7.3, maxLean: 0.18 } as const;

export function dressBeach(zone: ZoneContext): void {
  const { b, k, road, edge } = zone;
  addEdgeBeam(zone, -1, k.concreteLight, { offset: 0.3, width: 0.4, height: 0.55, y: 0.28 });
  addGuardRail(zone, 1);
  if (road.even) addStreetLamp(zone, 1);
  addShore(zone);

  for (let n = 0; n < PALMS.count; n++) {
    // Palms take no key, unlike the roadside extras. At 3 to 11 m from the edge they stay on the
    // sand, which is 14 m wide.
    addPalmTree(zone, -(edge + randRange(3, 11)), -randRange(4, 44), PALMS);
  }
  // Variant 2 leaves this plot empty, which breaks up the row of buildings.
  if (road.variant !== 2) {
    const plot = { side: 1, distance: edge + 20, z: MID_Z, depth: 16, width: 14, height: randRange(8, 18) };
    withAmbiente(b, 'predios', () => addBuildingBlock(zone, k.street.facades, plot));
  }
}

/** Sand and grass reach in under a tapering road, so that no gap opens beside it. */
function addShore({ b, k, edge, narrowing }: ZoneContext): void {
  // The extra width all goes inwards. With a narrowing of 2 the sand is 16 m wide, from 1.5 m
  // inside the edge to 14.5 m outside it, half a metre past the water line.
  const sandX = edge + 0.5 + (SHORE.sand - narrowing) / 2;
  const waterLine = edge + SHORE.sand;
  b.add(flatPlane(SHORE.sand + narrowing, CHUNK_LENGTH), k.sand, [-sandX, -0.12, MID_Z]);
  b.add(flatPlane(SHORE.sea, CHUNK_LENGTH, 14, 1.6), k.sea, [-(waterLine + SHORE.sea / 2), -0.55, MID_Z]);
  // The strip's underside is 3 cm above the sea, and it reaches 0.1 m beyond the end of the sand.
  b.box([0.8, 0.04, CHUNK_LENGTH], k.line, [-(waterLine + 0.2), -0.5, MID_Z], { faces: FACES_X_TOP });
  const inland = flatPlane(SHORE.inland + narrowing, CHUNK_LENGTH, GROUND.repeatAcross / 2, GROUND.repeatAlong);
  // The same shift keeps the outer side at 300 m while the inner side moves in by the narrowing.
  b.add(inland, k.ground, [edge + (SHORE.inland - narrowing) / 2, GROUND.y, MID_Z]);
}
