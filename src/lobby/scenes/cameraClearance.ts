/** Keeps the menu's camera out of walls, tunnel roofs, the ground and the traffic. Each function moves the point given. */
import type { Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { Game } from '@/core/Game';
import type { RouteGenerator } from '@/road/route/RouteGenerator';
import { TUNNEL_PROFILE } from '@/road/stretches/tunnel/tunnelKit';
import type { RouteSegment } from '@/track/routeModel';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import type { TrafficKind } from '@/traffic/looks/trafficTypes';

const TUNNEL_SAMPLE_M = 4;
const LOWEST_Y = 0.3;
/** A tunnel counts from this far outside its mouths. */
const MOUTH_M = 1.6;
const PLAIN_TUNNEL = { wallGapM: 0.4, highestY: 7.6 } as const;
const DEEP_TUNNEL = { wallGapM: 0.7, roofGapM: 2 } as const;
const OPEN_AIR = { wallGapM: 0.3, pavementM: 4.5 } as const;

const HEIGHTS_M: Readonly<Record<TrafficKind, number>> = {
  truck: 4,
  van: 2.7,
  suv: 2.1,
  sedan: 1.9,
  hatch: 1.9,
  police: 1.9,
};
/** Within `headOnM` of a car's line, the camera steps to the side on which the player is. */
const DODGE = { gapM: 0.35, headOnM: 0.3, passes: 2 } as const;

/** Whether a tunnel lies anywhere between two distances ahead of the car; negative ones are behind it. */
export function tunnelNear({ route, worldDistance }: Game, fromM: number, toM: number): boolean {
  for (let aheadM = fromM; aheadM < toM + TUNNEL_SAMPLE_M; aheadM += TUNNEL_SAMPLE_M) {
    if (route.segmentAt(worldDistance + Math.min(aheadM, toM)).type === 'tunnel') return true;
  }
  return false;
}

function tunnelAt(route: RouteGenerator, d: number): RouteSegment | null {
  const segment = route.segmentAt(d);
  return segment.type === 'tunnel' ? segment : null;
}

export function cineClear({ route, worldDistance }: Game, p: Vector3): void {
  const d = worldDistance - p.z;
  const side = p.x < 0 ? -1 : 1;
  const wallX = ROAD_HALF_WIDTH + route.shoulderAt(d, side);
  const tunnel = tunnelAt(route, d) ?? tunnelAt(route, d + MOUTH_M) ?? tunnelAt(route, d - MOUTH_M);
  const { prof, tg, type } = route.segmentAt(d);
  if (tunnel?.biome === 'tunel') {
    const { half, spring, crown } = TUNNEL_PROFILE;
    keepWithin(p, half - DEEP_TUNNEL.wallGapM);
    p.y = Math.min(p.y, spring + (crown - spring) * Math.sqrt(1 - (p.x / half) ** 2) - DEEP_TUNNEL.roofGapM);
  } else if (tunnel) {
    keepWithin(p, wallX - PLAIN_TUNNEL.wallGapM);
    p.y = Math.min(p.y, PLAIN_TUNNEL.highestY);
  } else if (prof || tg !== undefined || route.snowWallAt(d, side) > 0) {
    keepWithin(p, wallX - OPEN_AIR.wallGapM);
  } else if (type === 'city') {
    keepWithin(p, wallX + OPEN_AIR.pavementM);
  }
  p.y = Math.max(p.y, LOWEST_Y);
}

function keepWithin(p: Vector3, halfWidth: number): void {
  p.x = clamp(p.x, -halfWidth, halfWidth);
}

/** Moves the camera aside `foresight` seconds early. `speed` is its own: it tells from which end a car comes. */
export function cineAvoidCars({ traffic, player }: Game, p: Vector3, speed: number, foresight: number): void {
  // Stepping out of one car may be stepping into the next.
  for (let pass = 0; pass < DODGE.passes; pass++) {
    for (const { kind, build, x, z, speed: carSpeed } of traffic.cars) {
      if (p.y > HEIGHTS_M[kind] || !isInPath(p.x - x, p.z - z, build, (speed - carSpeed) * foresight)) continue;
      stepAside(p, x, build, Math.abs(p.x - x) < DODGE.headOnM ? player.x - x : p.x - x);
    }
    if (p.y <= HEIGHTS_M.sedan && isInPath(p.x - player.x, p.z, player, (speed - player.speed) * foresight)) {
      stepAside(p, player.x, player, p.x - player.x);
    }
  }
}

interface Footprint {
  readonly width: number;
  readonly length: number;
}

/** The offsets are the camera's from the car, which will soon have moved `closingM` toward the back of the frame. */
function isInPath(dx: number, dz: number, { width, length }: Footprint, closingM: number): boolean {
  const halfLength = length / 2 + DODGE.gapM;
  const inLine = Math.abs(dx) < width / 2 + DODGE.gapM;
  return inLine && dz > Math.min(0, closingM) - halfLength && dz < Math.max(0, closingM) + halfLength;
}

function stepAside(p: Vector3, carX: number, { width }: Footprint, toward: number): void {
  p.x = carX + (toward < 0 ? -1 : 1) * (width / 2 + DODGE.gapM);
}
