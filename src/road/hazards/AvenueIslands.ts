/** Makes the avenue's islands solid: traffic leaves their lane in time, and the player's car climbs their kerbs. */
import { msToKmh } from '@/base/maths';
import type { RouteGenerator } from '@/road/route/RouteGenerator';
import type { IslandSpan } from '@/track/routeModel';
import { moveOff } from '@/traffic/lanes/laneChanges';
import type { TrafficPlayer } from '@/traffic/looks/trafficTypes';
import type { TrafficManager } from '@/traffic/TrafficManager';
import { removeCar } from '@/traffic/trafficPool';
import { BUMP_SETTINGS, bumpResponse, bumpStrike, levelRide, type Ride } from './bumpRide';
import { ISLAND_LANE, islandAhead, islandOverlap, islandRide } from './islandRide';
import { grown, IDLE, type RidingCar, RoadStrike, type StrikeHost, UNDERSIDE } from './RoadStrike';

/** Cars are asked to leave `earlyM` before their lane closes. One that cannot may vanish, but only out of sight. */
const CLEARING = { earlyM: 60, unseenAheadM: 140, unseenBehindM: 30 } as const;
/** With less of the car over it than this, an island is only brushed. */
const KERB_OVERLAP = 0.15;
const BOTH_AXLES_ON_M = 0.5;
const SIDE_HOP = { lift: 0.8, pitch: 0.12 } as const;

const KERBS = {
  up: {
    scrape: { fromKmh: 110, rangeKmh: 130, most: 1 },
    sparks: { fromKmh: 70, rangeKmh: 170, most: 1.2 },
    sparksPerSecond: 950,
  },
  down: {
    scrape: { fromKmh: 150, rangeKmh: 130, most: 1 },
    sparks: { fromKmh: 110, rangeKmh: 170, most: 1.2 },
    sparksPerSecond: 1100,
  },
} as const;
type Kerb = keyof typeof KERBS;

const BLOW = { fromKmh: 30, rangeKmh: 250, most: 1.15 } as const;
/** What is left of a blow when the car barely overlaps the island. */
const GLANCING = 0.6;
const FEEL = {
  shake: { least: 0.06, gain: 0.45, power: 1.4 },
  buzz: { fromKmh: 40, doubleFrom: 0.5, singleMs: 16, frontMs: 22, rearMs: 28 },
} as const;
/** In seconds after the strike. */
const SPARKS = { upUntil: 0.1, downFrom: 0.02, downUntil: 0.16, over: 0.7 } as const;
/** Going up, it is the corners of the nose that hit. */
const NOSE = { insideM: 0.55, y: 0.14, speed: 2.6, aheadM: 0.25 } as const;

export interface IslandHost {
  route: RouteGenerator;
  traffic: TrafficManager;
  player: TrafficPlayer;
}

export class AvenueIslands {
  /** Null while detached. */
  host: IslandHost | null = null;
  /** The player's distance in this step. */
  d0 = 0;
  readonly strike = new RoadStrike();
  /** The game adds it to the scene. */
  readonly group = this.strike.sparks.group;
  kerb: Kerb = 'up';
  /** The car's overlap with the island that it was level with in the step before; null when there was none. */
  prevOverlap: number | null = null;
  /** Seconds since the car crossed an island's long side, or `IDLE`. */
  sideHop = IDLE;
}

/** Does nothing on a route without the real avenue. */
export function attachIslands(islands: AvenueIslands, host: IslandHost): void {
  detachIslands(islands);
  if (!host.route.velmirReal) return;
  islands.host = host;
  host.traffic.blockLane = (lane, z) => islandAhead(host.route.ilhas, lane, islands.d0 - z);
}

export function detachIslands(islands: AvenueIslands): void {
  if (islands.host) islands.host.traffic.blockLane = null;
  islands.host = null;
  islands.d0 = 0;
  islands.prevOverlap = null;
  islands.sideHop = IDLE;
  islands.strike.reset();
}

export function clearIslandLane(islands: AvenueIslands, d: number): void {
  if (!islands.host) return;
  const { route, traffic, player } = islands.host;
  islands.d0 = d;
  for (let i = traffic.cars.length - 1; i >= 0; i--) {
    const car = traffic.cars[i];
    if (car.lane !== ISLAND_LANE || car.controlled || car.sched || car.kind === 'police') continue;
    const closing =
      islandAhead(route.ilhas, car.lane, d - car.z) || islandAhead(route.ilhas, car.lane, d - car.z + CLEARING.earlyM);
    if (!closing || moveOff(traffic, car, player)) continue;
    if (car.z < -CLEARING.unseenAheadM || car.z > CLEARING.unseenBehindM) removeCar(traffic, car);
  }
}

/** One step of the player's car; writes its ride into `out`. */
export function hopIslands(islands: AvenueIslands, dt: number, car: RidingCar, host: StrikeHost, out: Ride): void {
  levelRide(out);
  if (!islands.host) return;
  const spans = islands.host.route.ilhas;
  islandRide(spans, car.wd - car.zf, car.wd - car.zr, car.x, out, car.v);
  crossEnds(islands, spans, car, host);
  crossSides(islands, spans, car, host);
  addSideHop(islands, dt, car, out);
  if (islands.strike.since !== IDLE && dt > 0) throwSparks(islands, dt, car, host);
  islands.strike.moveSparks(dt, car.v);
}

function crossEnds(islands: AvenueIslands, spans: readonly IslandSpan[], car: RidingCar, host: StrikeHost): void {
  const front = car.wd - car.zf;
  const from = islands.strike.rollTo(front, car.live);
  for (const island of spans) {
    const overlap = islandOverlap(island, car.x);
    if (overlap < KERB_OVERLAP) continue;
    if (from < island.a && front >= island.a) hitKerb(islands, 'up', overlap, car, host);
    if (from < island.b && front >= island.b) hitKerb(islands, 'down', overlap, car, host);
  }
}

function crossSides(islands: AvenueIslands, spans: readonly IslandSpan[], car: RidingCar, host: StrikeHost): void {
  const before = islands.prevOverlap;
  let overlap: number | null = null;
  for (const island of spans) {
    const level = car.wd - car.zf >= island.a + BOTH_AXLES_ON_M && car.wd - car.zr <= island.b - BOTH_AXLES_ON_M;
    if (level) overlap = islandOverlap(island, car.x);
  }
  islands.prevOverlap = overlap;
  if (before === null || overlap === null || !car.live || before < KERB_OVERLAP === overlap < KERB_OVERLAP) return;
  hitKerb(islands, overlap > before ? 'up' : 'down', Math.max(before, overlap), car, host);
  islands.sideHop = 0;
}

function addSideHop(islands: AvenueIslands, dt: number, car: RidingCar, out: Ride): void {
  if (islands.sideHop === IDLE) return;
  islands.sideHop += dt;
  const bounce = bumpStrike(car.v) * bumpResponse(islands.sideHop);
  out.y += SIDE_HOP.lift * bounce;
  out.pitch += SIDE_HOP.pitch * bounce;
  if (islands.sideHop > BUMP_SETTINGS.window) islands.sideHop = IDLE;
}

function hitKerb(islands: AvenueIslands, kerb: Kerb, overlap: number, car: RidingCar, host: StrikeHost): void {
  const { strike } = islands;
  const { scrape, sparks } = KERBS[kerb];
  const kmh = msToKmh(car.v);
  const strength = grown(kmh, BLOW) * (GLANCING + (1 - GLANCING) * overlap);
  islands.kerb = kerb;
  strike.begin(car, grown(kmh, sparks));
  host.playBump(BLOW.most * Math.min(1, strength), strike.rearDelay, grown(kmh, scrape));
  strike.makeFelt(kmh, strength, FEEL, host);
}

function throwSparks({ strike, kerb }: AvenueIslands, dt: number, car: RidingCar, { low }: StrikeHost): void {
  const rate = KERBS[kerb].sparksPerSecond;
  strike.since += dt;
  if (kerb === 'up') {
    if (strike.since < SPARKS.upUntil) strike.spray(car, NOSE, car.zf - NOSE.aheadM, rate, dt, low);
  } else if (strike.since > SPARKS.downFrom && strike.since < SPARKS.downUntil + strike.rearDelay) {
    strike.spray(car, UNDERSIDE, 'rear', rate, dt, low);
  }
  if (strike.since > SPARKS.over) strike.since = IDLE;
}
