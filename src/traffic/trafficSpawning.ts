/**
 * How cars come onto the road and leave it. Records and their models are pooled and warmed before a run, so that a
 * race never waits for a car to be built.
 */
import { lerp, randRange, shuffle } from '@/base/maths';
import { applyTrafficShade } from '@/cars/traffic/fogThinning';
import { vanVariant } from '@/cars/traffic/trafficCars';
import { LANE_COUNT, laneX, TRAFFIC_TUNING } from '@/track/tuning';
import { laneOf } from './lanes/laneRules';
import { createsWall } from './lanes/trafficWalls';
import { placeModel, refreshModel } from './looks/trafficLooks';
import { TRAFFIC_PAINTS } from './looks/trafficPaints';
import type { TrafficKind, TrafficVehicle } from './looks/trafficTypes';
import type { TrafficManager } from './TrafficManager';
import { allowedLane, fullDensity, pickSpeed, pickTrafficKind, TRAFFIC_LENGTHS, TRAFFIC_WARM_SET } from './trafficMix';
import { poolOf, putInPool, removeCar } from './trafficPool';

const SPAWN = {
  /** How far from its lane's centre a new car may start. */
  laneJitter: 0.35,
  /** A car placed ahead is at least this much slower than the player, or it would never be met. */
  minClosing: 3,
  /** Seconds between attempts, shortened by up to `cooldownCut` as the run goes on. */
  cooldownMin: 0.12,
  cooldownMax: 0.4,
  cooldownCut: 0.4,
  /** The road counts as empty with no car from here to the refill distance; thinner traffic may leave it so. */
  emptyFrom: 30,
  refillMinDensity: 0.6,
  refillJitter: 30,
  /** A cruiser appears this much further out than other cars. */
  policeExtraMin: 30,
  policeExtraMax: 70,
  populateTries: 3,
  populateJitter: 8,
} as const;

/** What counts as passing a car comfortably. */
const PASSING = { minClosing: 1, timeFactor: 1.3, spareSeconds: 1.5 } as const;

/** Under the road: out of sight, but drawn once, so that its shaders are compiled. */
const WARM_SPOT = { y: -3, z: -20 } as const;

const laneOrder = [0, 1, 2, 3];

/** What a record holds at the start of every trip. */
const FRESH_TRIP = {
  lane: 0,
  x: 0,
  z: 0,
  speed: 0,
  cruise: 0,
  braking: false,
  minClear: Number.POSITIVE_INFINITY,
  alongside: false,
  hit: false,
  spin: 0,
  slide: 0,
  controlled: false,
  laneChange: null,
  stuck: 0,
  sched: null,
  ghost: false,
  ghostHold: false,
} satisfies Omit<TrafficVehicle, 'kind' | 'build'>;

function newVehicle(traffic: TrafficManager, kind: TrafficKind, variant: number): TrafficVehicle {
  return { kind, build: traffic.makeCar(kind, TRAFFIC_PAINTS[0], variant), ...FRESH_TRIP };
}

/** `seed` chooses a van's body, where every device must show the same. */
export function spawn(
  traffic: TrafficManager,
  kind: TrafficKind,
  lane: number,
  z: number,
  speed: number,
  seed?: number,
): TrafficVehicle {
  const variant = kind === 'van' ? vanVariant(seed ?? traffic.vanSerial++) : 0;
  const car = poolOf(traffic, kind, variant).pop() ?? newVehicle(traffic, kind, variant);
  const x = laneX(lane) + randRange(-SPAWN.laneJitter, SPAWN.laneJitter);
  Object.assign(car, FRESH_TRIP, { lane, x, z, speed, cruise: speed });
  refreshModel(car);
  traffic.group.add(car.build.group);
  traffic.cars.push(car);
  traffic.frontToBack.push(car);
  return car;
}

/** Whether this kind of car may be in the lane at z, other cars left aside. */
export function laneOpenTo(traffic: TrafficManager, kind: TrafficKind, lane: number, z: number): boolean {
  if (!allowedLane(kind, lane) || traffic.blockLane?.(lane, z)) return false;
  return !(kind === 'police' && traffic.copLaneBlocked?.(lane));
}

function laneIsClear(traffic: TrafficManager, lane: number, z: number): boolean {
  for (const car of traffic.cars) {
    if (car.lane === lane && Math.abs(car.z - z) < TRAFFIC_TUNING.sameLaneClear + car.build.length) return false;
  }
  return true;
}

/** Places a car at z in a random lane that has room and stays passable, going no faster than `maxSpeed`. */
function trySpawn(
  traffic: TrafficManager,
  progress: number,
  z: number,
  maxSpeed: number,
  kind = pickTrafficKind(Math.random(), traffic.truckScale),
): TrafficVehicle | null {
  for (let lane = 0; lane < LANE_COUNT; lane++) laneOrder[lane] = lane;
  for (const lane of traffic.fork?.spawnLanes(z) ?? shuffle(laneOrder)) {
    if (!laneOpenTo(traffic, kind, lane, z)) continue;
    const speed = pickSpeed(kind, lane, progress, traffic.slowTrucks);
    if (speed > maxSpeed || !laneIsClear(traffic, lane, z)) continue;
    if (!createsWall(traffic, lane, z, speed, TRAFFIC_LENGTHS[kind])) return spawn(traffic, kind, lane, z, speed);
  }
  return null;
}

/** Tops up the cars ahead to the wanted density, and sooner when the road in sight has run empty. */
export function updateSpawning(traffic: TrafficManager, dt: number, playerSpeed: number, progress: number): void {
  traffic.spawnCooldown -= dt;
  if (traffic.spawnCooldown > 0) return;
  const { spawnDistance, spawnJitter } = TRAFFIC_TUNING;
  const refillDistance = Math.max(TRAFFIC_TUNING.refillDistance, traffic.refillMin);
  let ahead = 0;
  let refill = traffic.densityScale > SPAWN.refillMinDensity;
  for (let i = 0; i < traffic.cars.length; i++) {
    const { z } = traffic.cars[i];
    if (z < 0) ahead++;
    if (z > -refillDistance && z < -SPAWN.emptyFrom) refill = false;
  }
  if (!refill && ahead >= Math.round(fullDensity(progress) * traffic.densityScale)) return;

  const distance = refill
    ? refillDistance + randRange(0, SPAWN.refillJitter)
    : spawnDistance + randRange(0, spawnJitter);
  trySpawn(traffic, progress, -distance, playerSpeed - SPAWN.minClosing);
  traffic.spawnCooldown = randRange(SPAWN.cooldownMin, SPAWN.cooldownMax) * (1 - SPAWN.cooldownCut * progress);
}

/** Fills the road ahead at the start of a run, whatever the player's speed. */
export function populate(traffic: TrafficManager, progress: number): void {
  if (traffic.synced) return;
  const count = Math.round(fullDensity(progress));
  for (let row = 0; row < count; row++) {
    const z = -lerp(TRAFFIC_TUNING.firstCarDistance, TRAFFIC_TUNING.spawnDistance, row / Math.max(1, count - 1));
    for (let attempt = 0; attempt < SPAWN.populateTries; attempt++) {
      const jitter = randRange(-SPAWN.populateJitter, SPAWN.populateJitter);
      if (trySpawn(traffic, progress, z + jitter, Number.POSITIVE_INFINITY)) break;
    }
  }
}

/** A cruiser far ahead under the usual rules, or null when there is no place for one. */
export function spawnPolice(traffic: TrafficManager, progress: number, playerSpeed: number): TrafficVehicle | null {
  const distance = TRAFFIC_TUNING.spawnDistance + randRange(SPAWN.policeExtraMin, SPAWN.policeExtraMax);
  return trySpawn(traffic, progress, -distance, playerSpeed - SPAWN.minClosing, 'police');
}

/** A car exactly there, with no test for lanes, room or walls. */
export function spawnAt(
  traffic: TrafficManager,
  kind: TrafficKind,
  x: number,
  z: number,
  speed: number,
): TrafficVehicle {
  const car = spawn(traffic, kind, laneOf(x), z, speed);
  car.x = x;
  placeModel(car);
  return car;
}

/** Removes the cars between two z, except those that somebody else drives. */
export function clearNear(traffic: TrafficManager, from: number, to: number): void {
  for (let i = traffic.cars.length - 1; i >= 0; i--) {
    const car = traffic.cars[i];
    if (!car.controlled && car.z > from && car.z < to) removeCar(traffic, car);
  }
}

/**
 * Clears the way to a roadblock `ahead` metres away: of the cars beyond `keep`, only those within `far` stay that the
 * player will have passed comfortably before they get there.
 */
export function removeForBlitz(traffic: TrafficManager, ahead: number, playerSpeed: number, keep: number, far: number) {
  for (let i = traffic.cars.length - 1; i >= 0; i--) {
    const car = traffic.cars[i];
    const distance = -car.z;
    if (car.controlled || distance <= keep) continue;
    const closing = playerSpeed - car.speed;
    const arrivesIn = (ahead - distance) / Math.max(1, car.speed);
    const passedIn = (PASSING.timeFactor * distance) / closing + PASSING.spareSeconds;
    if (closing < PASSING.minClosing || arrivesIn < passedIn || distance > far) removeCar(traffic, car);
  }
}

export function despawnFarCars(traffic: TrafficManager): void {
  for (let i = traffic.cars.length - 1; i >= 0; i--) {
    const car = traffic.cars[i];
    const gone = car.z > TRAFFIC_TUNING.despawnBehind + car.build.length || car.z < -TRAFFIC_TUNING.despawnAhead;
    if (gone && !car.controlled && !car.sched) removeCar(traffic, car);
  }
}

export function clearTraffic(traffic: TrafficManager): void {
  endWarm(traffic);
  while (traffic.cars.length > 0) removeCar(traffic, traffic.cars[traffic.cars.length - 1]);
}

/** Builds one model that the pool lacks and shows it for a frame. True once the pool is complete. */
export function warmStep(traffic: TrafficManager): boolean {
  endWarm(traffic);
  if (traffic.warmed) return true;
  for (const { kind, variant, count } of TRAFFIC_WARM_SET) {
    const onRoad = traffic.cars.filter((car) => car.kind === kind && car.build.variant === variant).length;
    if (poolOf(traffic, kind, variant).length + onRoad >= count) continue;
    traffic.warming = newVehicle(traffic, kind, variant);
    const { build } = traffic.warming;
    applyTrafficShade(build);
    build.group.position.set(0, WARM_SPOT.y, WARM_SPOT.z);
    traffic.group.add(build.group);
    return false;
  }
  traffic.warmed = true;
  return true;
}

export function endWarm(traffic: TrafficManager): void {
  if (traffic.warming) putInPool(traffic, traffic.warming);
  traffic.warming = null;
}
