/**
 * Records one chunk of a plain zone: the asphalt and its paint, which all zones share, then the zone's own dressing.
 * What is added inside an ambience scope is the scenery half of a split template; the rest is its road half.
 */
import { asphaltPlane, MID_Z } from '@/road/chunk/roadShapes';
import { TIER } from '@/scenery/chunk/ChunkBuilder';
import { addSnowRoadside, LANE_DIVIDER_X } from '@/scenery/kit/roadsidePieces';
import { CHUNK_LENGTH, SIDES, type ZoneType } from '@/track/routeModel';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import {
  addDashes,
  addEdgeLine,
  addHatchMark,
  addStuds,
  every,
  HATCHED_SHOULDER_M,
  type Site,
  STUD,
} from './roadFurniture';
import { addTarPatches } from './roadsideExtras';
import { dressBeach } from './zones/beach';
import { dressCity } from './zones/city';
import { dressOpenCountry } from './zones/openCountry';
import { dressTunnel } from './zones/tunnel';
import { dressViaduct } from './zones/viaduct';
import { type RoadRecord, ZoneContext } from './zones/zoneContext';
import { addEdgeBeam } from './zones/zoneEdges';

const DRESSERS: Partial<Record<ZoneType, (zone: ZoneContext) => void>> = {
  open: dressOpenCountry,
  autobahn: dressOpenCountry,
  interchange: dressOpenCountry,
  city: dressCity,
  beach: dressBeach,
  tunnel: dressTunnel,
  viaduct: dressViaduct,
};

export function recordRoad(site: Site, road: RoadRecord, lowScenery: boolean): void {
  const zone = new ZoneContext(site, road, lowScenery);
  addSurface(zone);
  addMarkings(zone, LANE_DIVIDER_X);
  DRESSERS[road.seg.type]?.(zone);
  if (road.sn > 0) addSnowRoadside(zone.b, zone.k, road.sn, zone.edge);
}

function addSurface(zone: ZoneContext): void {
  const { b, k, edge, road } = zone;
  const { type } = road.seg;
  const farEdge = zone.edgeAt(-CHUNK_LENGTH);
  b.add(asphaltPlane(edge, farEdge), k.asphalt, [0, 0, MID_Z]);
  if (type !== 'tunnel' && type !== 'viaduct') {
    const key = [type, zone.shoulder, road.variant, road.even, road.tp ?? ''].join('|');
    addTarPatches(zone, key, Math.min(edge, farEdge));
  }
}

/** Kerbs, edge lines, hatching, and dashes with studs at each of the `dividers`. */
export function addMarkings(zone: ZoneContext, dividers: readonly number[]): void {
  const { b, k } = zone;
  for (const side of SIDES) {
    addEdgeBeam(zone, side, k.concreteLight, { offset: -0.1, width: 0.28, height: 0.1, y: 0.05 });
    addEdgeLine(zone, side);
  }
  b.atTier(TIER.mid, () => {
    for (const x of dividers) {
      addDashes(zone, x);
      addStuds(zone, k.bright, x);
    }
    for (const side of SIDES) {
      addStuds(zone, k.amber, side * STUD.edgeX);
      for (const z of every(8)) {
        const shoulder = zone.edgeAt(z) - ROAD_HALF_WIDTH;
        if (shoulder > HATCHED_SHOULDER_M) addHatchMark(zone, side, shoulder, z);
      }
    }
  });
}
