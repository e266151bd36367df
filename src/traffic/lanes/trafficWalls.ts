/**
 * Keeps the road passable. A wall is a stretch with a car in every lane, or in both lanes of one side of a fork: no
 * spawn or lane change may lead to one in the next ten seconds, and one that forms anyway is broken up.
 */
import { LANE_COUNT, TRAFFIC_TUNING } from '@/track/tuning';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import type { TrafficManager } from '@/traffic/TrafficManager';
import { removeCar } from '@/traffic/trafficPool';
import { WALL_PAD } from './laneRules';

const ALL_LANES = 2 ** LANE_COUNT - 1;

const FORECAST = {
  step: 0.25,
  nearby: 260,
  /** A car ends up at the speed of the slowest one this far ahead in its lane. */
  queueLength: 180,
} as const;

const BREAKER = {
  lookAheadSeconds: 3,
  /** Nearer than this it is too late to help. */
  nearest: 25,
  /** Beyond this a car can vanish without being missed. */
  outOfSight: 220,
  slower: 5,
  minSpeed: 12,
} as const;

type Mover = Pick<TrafficVehicle, 'lane' | 'z' | 'speed'>;

/** The car that is being tried in a lane. */
const newcomer: Mover = { lane: 0, z: 0, speed: 0 };

/** A car near the newcomer, as seen from it. */
interface Neighbour {
  lane: number;
  offset: number;
  /** How fast the offset changes. */
  drift: number;
  /** Half its padded length. */
  reach: number;
}

/** Only the first `neighbourCount` are current: the records are reused. */
const neighbours: Neighbour[] = [];
let neighbourCount = 0;

/** The other lane on the same side of a fork's median. */
function twinLane(lane: number): number {
  return lane ^ 1;
}

/** The slowest of the follower and its queue. A search that answered the number would box it at every call. */
function paceSetter(cars: readonly TrafficVehicle[], follower: Mover, self: TrafficVehicle | null): Mover {
  const { lane, z } = follower;
  let slowest = follower;
  for (const car of cars) {
    const inQueue = car !== self && car.lane === lane && car.z < z && car.z >= z - FORECAST.queueLength;
    if (inQueue && car.speed < slowest.speed) slowest = car;
  }
  return slowest;
}

function effectiveSpeed(cars: readonly TrafficVehicle[], follower: Mover, self: TrafficVehicle | null): number {
  return paceSetter(cars, follower, self).speed;
}

function gatherNeighbours(cars: readonly TrafficVehicle[], self: TrafficVehicle | null): void {
  const { z } = newcomer;
  const speed = effectiveSpeed(cars, newcomer, self);
  neighbourCount = 0;
  for (const car of cars) {
    if (car === self || Math.abs(car.z - z) >= FORECAST.nearby) continue;
    neighbours[neighbourCount] ??= { lane: 0, offset: 0, drift: 0, reach: 0 };
    const neighbour = neighbours[neighbourCount++];
    neighbour.lane = car.lane;
    neighbour.offset = car.z - z;
    neighbour.drift = speed - effectiveSpeed(cars, car, car);
    neighbour.reach = car.build.length / 2 + WALL_PAD;
  }
}

/** Whether, at time t, some part of the stretch `from`..`to` is covered in every lane of the mask `openLanes`. */
function isCovered(openLanes: number, from: number, to: number, t: number): boolean {
  if (openLanes === 0) return true;
  const laneBit = openLanes & -openLanes;
  for (let i = 0; i < neighbourCount; i++) {
    const { lane, offset, drift, reach } = neighbours[i];
    if (1 << lane !== laneBit) continue;
    const start = Math.max(from, offset + drift * t - reach);
    const end = Math.min(to, offset + drift * t + reach);
    if (start < end && isCovered(openLanes ^ laneBit, start, end, t)) return true;
  }
  return false;
}

/** Whether a car put into this lane at z would close the road. `self` is that car, when it is on the road already. */
export function createsWall(
  { cars, fork }: TrafficManager,
  lane: number,
  z: number,
  speed: number,
  length: number,
  self: TrafficVehicle | null = null,
): boolean {
  newcomer.lane = lane;
  newcomer.z = z;
  newcomer.speed = speed;
  gatherNeighbours(cars, self);
  const split = fork?.split(z) ?? false;
  if (neighbourCount < (split ? 1 : LANE_COUNT - 1)) return false;
  const otherLanes = split ? 1 << twinLane(lane) : ALL_LANES ^ (1 << lane);
  const reach = length / 2 + WALL_PAD;
  for (let t = 0; t <= TRAFFIC_TUNING.wallHorizon; t += FORECAST.step) {
    if (isCovered(otherLanes, -reach, reach, t)) return true;
  }
  return false;
}

/** Where the car will be in t seconds, measured from where the player is now. */
function projectedZ(car: TrafficVehicle, t: number): number {
  return car.z - car.speed * t;
}

function canBeMoved(car: TrafficVehicle): boolean {
  return !car.hit && !car.controlled && car.z > -TRAFFIC_TUNING.despawnAhead && car.z < -BREAKER.nearest;
}

/**
 * The cars that can be moved, with where they will be and how long they are. Each is compared with all others, and a
 * number that is read from a car in such a loop would each time be an object on the heap.
 */
const row = { cars: [] as TrafficVehicle[], z: [] as number[], length: [] as number[] } as const;

function lineUp(cars: readonly TrafficVehicle[], t: number): void {
  let count = 0;
  for (const car of cars) {
    if (!canBeMoved(car)) continue;
    row.cars[count] = car;
    row.z[count] = projectedZ(car, t);
    row.length[count++] = car.build.length;
  }
  row.cars.length = row.z.length = row.length.length = count;
}

function isAbreast(a: number, b: number): boolean {
  return Math.abs(row.z[a] - row.z[b]) < (row.length[a] + row.length[b]) / 2 + WALL_PAD;
}

/** The first car ahead that will have others abreast of it in all lanes, followed by those others. */
function findFourLaneWall(): TrafficVehicle[] | null {
  const { cars } = row;
  for (let first = 0; first < cars.length; first++) {
    let lanes = 0;
    for (let other = 0; other < cars.length; other++) if (isAbreast(first, other)) lanes |= 1 << cars[other].lane;
    if (lanes === ALL_LANES) return [cars[first], ...cars.filter((_, i) => i !== first && isAbreast(first, i))];
  }
  return null;
}

/** The first two cars that will close one side of the fork. */
function findSplitWall({ fork }: TrafficManager): TrafficVehicle[] | null {
  const { cars } = row;
  for (let first = 0; first < cars.length; first++) {
    if (!fork?.split(cars[first].z)) continue;
    const twin = twinLane(cars[first].lane);
    for (let i = 0; i < cars.length; i++)
      if (cars[i].lane === twin && isAbreast(first, i)) return [cars[first], cars[i]];
  }
  return null;
}

/** A far wall loses its front car; in one that the player can see, the rearmost car drops back. */
function openWall(traffic: TrafficManager, wall: readonly TrafficVehicle[], t: number): void {
  const front = wall.reduce((best, car) => (car.z < best.z ? car : best));
  if (front.z < -BREAKER.outOfSight) {
    removeCar(traffic, front);
    return;
  }
  const rear = wall.reduce((best, car) => (projectedZ(car, t) >= projectedZ(best, t) ? car : best));
  const slowest = wall.reduce((least, car) => (car === rear ? least : Math.min(least, car.speed)), rear.cruise);
  rear.cruise = Math.max(BREAKER.minSpeed, slowest - BREAKER.slower);
}

/** Opens the first wall that stands now or within three seconds. */
export function breakWalls(traffic: TrafficManager): void {
  for (let t = 0; t <= BREAKER.lookAheadSeconds; t++) {
    lineUp(traffic.cars, t);
    const wall = findFourLaneWall() ?? findSplitWall(traffic);
    if (!wall) continue;
    openWall(traffic, wall, t);
    return;
  }
}
