/** A viaduct: the deck on its piers, and the lights of the valley below. */
import { randRange } from '@/base/maths';
import { lightPoolDisc } from '@/render/effects/groundLights';
import { GROUND, MID_Z, rampPlane } from '@/road/chunk/roadShapes';
import { seenFromRoad } from '@/road/pieces/roadFurniture';
import { randomSign } from '@/road/route/draws';
import { withAmbiente } from '@/scenery/ambiente';
import { FACES_NO_TOP, FACES_SIDES, FACES_X } from '@/scenery/chunk/sizedBox';
import { CHUNK_LENGTH, SIDES } from '@/track/routeModel';
import type { ZoneContext } from './zoneContext';
import { addConcreteBarriers, addEdgeBeam } from './zoneEdges';

const VALLEY = { floorY: -18.5, lights: 26, lightsX: [18, 220] } as const;
/**
 * The centre of the cross beam. Pier tops end at this height, inside the beam.
 */
const CROSS_BEAM_Y = -2.5;

export function dressViaduct(zone: ZoneContext): void {
  const { b, k, road } = zone;
  // A chunk tagged 'in' slopes from ground level down to the valley floor and one tagged 'out'
  // climbs back. Without either tag both heights are the floor, and the ramp is flat.
  const nearY = road.edgeTag === 'in' ? GROUND.y : VALLEY.floorY;
  const farY = road.edgeTag === 'out' ? GROUND.y : VALLEY.floorY;
  addConcreteBarriers(zone);
  // The piers stand halfway along the chunk, where the ramp has the mean of its two heights.
  addDeck(zone, (nearY + farY) / 2);
  b.add(rampPlane(nearY, farY), k.ground, [0, 0, MID_Z]);
  if (road.edgeTag) addAbutment(zone);
  else if (!zone.low) addValleyLights(zone);
  addDeckLamp(zone);
}

function addDeck(zone: ZoneContext, groundY: number): void {
  const { b, k, edge } = zone;
  // Over the flat valley this is -2.5 + 18.5 = 16 m.
  const pierHeight = CROSS_BEAM_Y - groundY;
  // The slab's underside at -2.1 rests on the top of the cross beam. Only its outer sides are
  // built.
  b.box([2 * edge + 1.6, 0.4, CHUNK_LENGTH], k.concrete, [0, -1.9, MID_Z], { faces: FACES_X });
  b.box([2 * edge, 0.8, 2], k.concrete, [0, CROSS_BEAM_Y, MID_Z]);
  for (const side of SIDES) {
    addEdgeBeam(zone, side, k.concrete, { offset: 0.55, width: 0.5, height: 1.9, y: -0.95 });
    // The top is buried in the cross beam and the foot meets the ground, so the upright faces are
    // enough.
    b.box([1.8, pierHeight, 1.8], k.concrete, [side * (edge - 2.5), groundY + pierHeight / 2, MID_Z], {
      faces: FACES_SIDES,
    });
  }
}

function addAbutment({ b, k, edge, road }: ZoneContext): void {
  // Puts the block 2 m inside the end where the ground is level with the road: -2 for 'in', -46
  // for 'out'.
  const z = road.edgeTag === 'in' ? -2 : 2 - CHUNK_LENGTH;
  b.box([2 * edge + 2, 3, 2], k.concrete, [0, -1.5, z], { faces: FACES_NO_TOP });
}

function addValleyLights({ b, k }: ZoneContext): void {
  for (let n = 0; n < VALLEY.lights; n++) {
    // No light comes closer than 18 m to the road's centre line, on either side.
    const x = randomSign() * randRange(...VALLEY.lightsX);
    const z = -randRange(0, CHUNK_LENGTH);
    withAmbiente(b, 'predios', () =>
      b.box([0.5, 0.3, 0.5], k.cityLight, [x, VALLEY.floorY + 0.3, z], { faces: seenFromRoad(x) }),
    );
  }
}

/** A short lamp that stands on the barrier. */
function addDeckLamp({ b, k, edge, alternateSide: side }: ZoneContext): void {
  // The post shares the barrier's centre line, 0.35 m beyond the edge, and starts at 0.8 m, the
  // top of the barrier's main body. Moving or resizing the barrier means adjusting this too.
  b.box([0.12, 2.2, 0.12], k.dark, [side * (edge + 0.35), 1.9, 0]);
  b.box([0.6, 0.1, 0.3], k.lampHead, [side * (edge - 0.05), 3, 0]);
  b.add(lightPoolDisc(10, 12), k.pool, [side * (edge - 2.5), 0.03, 0]);
}
