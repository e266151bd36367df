/**
 * What the autopilot sees coming: each car as a stretch across the road and a window of time in which it could be
 * touched, and when a given way of steering would first touch one.
 */
import { clamp } from '@/base/maths';
import { LANE_COUNT, laneX } from '@/track/tuning';
import { isLane, type LaneObstacle } from '@/traffic/lanes/laneRules';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';

/** Times in seconds, margins in metres. */
export const FORECAST = {
  mostObstacles: 64,
  /** A contact sooner than this needs an answer; time clear beyond it is worth nothing more. */
  horizon: 3.6,
  /** Contacts are looked for up to here, and `clear` is the answer when there is none. */
  searchedUntil: 4.1,
  clear: 4.6,
  ignoredFrom: 5.5,
  pathStep: 0.04,
  pathSamples: 46,
  laneMargin: 0.32,
  contactMargin: 0.22,
} as const;

const WINDOW = { bumperPad: 1.2, sameSpeed: 0.05, always: [-1, 99], early: 0.18, late: 0.12 } as const;
/** A struck car may slide this far; a car that the pilot gains on this fast is worth a close pass. */
const OBSTACLE = { slideM: 1.6, slowFrom: 6 } as const;
/** The way out of a lane is judged `lead` before the contact. A neighbour entered within `shut` of that is none. */
const ESCAPE = { lead: 0.55, shut: 0.2, passed: 0.6 } as const;
const WALL = { from: 1.2, together: 0.45, lanesEachWay: 2 } as const;

export class Obstacle {
  car: TrafficVehicle | null = null;
  /** Across the road. */
  lo = 0;
  hi = 0;
  /** From now until it is alongside, and until it is passed. */
  entry = 0;
  exit = 0;
  slow = false;
}

/** The spring that pulls the pilot's line toward a target. */
export interface Spring {
  readonly omega: number;
  readonly zeta: number;
}

export function springPull({ omega, zeta }: Spring, offset: number, velocity: number): number {
  return omega ** 2 * offset - 2 * zeta * omega * velocity;
}

export class Forecast {
  /** Only the first `count` are of this step. */
  readonly obstacles = Array.from({ length: FORECAST.mostObstacles }, () => new Obstacle());
  count = 0;
  halfWidth = 0;
  /** Where every predicted path begins: the car's place, its line's velocity and the target that it holds. */
  x = 0;
  velocity = 0;
  heldTarget = 0;
  /** The fastest sideways motion that a plan may use. */
  vMax = 0;
  readonly path = new Float64Array(FORECAST.pathSamples);
}

type Driven = Pick<LaneObstacle, 'x' | 'speed'> & LaneObstacle['build'];

export function collect(forecast: Forecast, driven: Driven, cars: readonly TrafficVehicle[]): void {
  forecast.count = 0;
  forecast.halfWidth = driven.width / 2;
  forecast.x = driven.x;
  for (let i = 0; i < cars.length && forecast.count < FORECAST.mostObstacles; i++) {
    const obstacle = forecast.obstacles[forecast.count];
    if (!measureWindow(obstacle, driven, cars[i])) continue;
    measureSpan(obstacle, cars[i]);
    forecast.count++;
  }
}

/** Answers whether the car matters at all. */
function measureWindow(obstacle: Obstacle, driven: Driven, car: TrafficVehicle): boolean {
  const closing = driven.speed - car.speed;
  const reach = (car.build.length + driven.length) / 2 + WINDOW.bumperPad;
  const level = Math.abs(closing) < WINDOW.sameSpeed;
  if (level && Math.abs(car.z) >= reach) return false;
  const first = level ? WINDOW.always[0] : (-reach - car.z) / closing;
  const second = level ? WINDOW.always[1] : (reach - car.z) / closing;
  const entry = Math.min(first, second);
  const exit = Math.max(first, second);
  obstacle.car = car;
  obstacle.entry = entry - WINDOW.early;
  obstacle.exit = exit + WINDOW.late;
  obstacle.slow = closing > OBSTACLE.slowFrom && !car.laneChange && !car.hit;
  return exit >= 0 && entry <= FORECAST.ignoredFrom;
}

function measureSpan(obstacle: Obstacle, { x, build, laneChange, hit }: TrafficVehicle): void {
  const from = laneChange ? laneX(laneChange.from) : x;
  const to = laneChange ? laneX(laneChange.from + laneChange.dir) : x;
  const half = build.width / 2 + (hit ? OBSTACLE.slideM : 0);
  obstacle.lo = Math.min(from, to) - half;
  obstacle.hi = Math.max(from, to) + half;
}

export function overlaps({ lo, hi }: Obstacle, from: number, to: number): boolean {
  return hi > from && lo < to;
}

function isInLane({ halfWidth }: Forecast, obstacle: Obstacle, lane: number): boolean {
  const half = halfWidth + FORECAST.laneMargin;
  return overlaps(obstacle, laneX(lane) - half, laneX(lane) + half);
}

/** When the first obstacle that is not passed by `after` enters the lane. */
export function blockedIn(forecast: Forecast, lane: number, after = Number.NEGATIVE_INFINITY): number {
  let first: number = FORECAST.clear;
  for (let i = 0; i < forecast.count; i++) {
    const obstacle = forecast.obstacles[i];
    if (obstacle.exit > after && isInLane(forecast, obstacle, lane)) first = Math.min(first, obstacle.entry);
  }
  return first;
}

function predict(forecast: Forecast, target: number, delay: number, spring: Spring): void {
  const { path, vMax } = forecast;
  let { x, velocity } = forecast;
  for (let k = 0; k < path.length; k++) {
    path[k] = x;
    const aim = k * FORECAST.pathStep < delay ? forecast.heldTarget : target;
    velocity = clamp(velocity + springPull(spring, aim - x, velocity) * FORECAST.pathStep, -vMax, vMax);
    x += velocity * FORECAST.pathStep;
  }
}

/** Seconds to the first contact when the car turns toward `target` after `delay`. */
export function firstHit(forecast: Forecast, target: number, delay: number, spring: Spring): number {
  predict(forecast, target, delay, spring);
  const { path } = forecast;
  const half = forecast.halfWidth + FORECAST.contactMargin;
  const last = path.length - 1;
  let best: number = FORECAST.clear;
  for (let i = 0; i < forecast.count; i++) {
    const obstacle = forecast.obstacles[i];
    const until = Math.min(obstacle.exit, FORECAST.searchedUntil);
    for (let t = Math.max(0, obstacle.entry); t <= until && t < best; t += FORECAST.pathStep) {
      const sample = Math.min(last, Math.round(t / FORECAST.pathStep));
      if (overlaps(obstacle, path[sample] - half, path[sample] + half)) best = t;
      else if (sample === last) break;
    }
  }
  return best;
}

/** For how long the better neighbour of a lane stays free, when the lane must be left before `contact`. */
export function escapeRoom(forecast: Forecast, lane: number, contact: number): number {
  const leaveAt = Math.max(0, contact - ESCAPE.lead);
  let room = 0;
  for (let neighbour = lane - 1; neighbour <= lane + 1; neighbour += 2) {
    if (!isLane(neighbour)) continue;
    const free = blockedIn(forecast, neighbour, leaveAt - ESCAPE.passed);
    if (free >= leaveAt + ESCAPE.shut) room = Math.max(room, Math.min(free, FORECAST.horizon) - leaveAt);
  }
  return room;
}

/** The front car of a row that closes every lane within reach. */
export function findWall(forecast: Forecast, lane: number): TrafficVehicle | null {
  for (let i = 0; i < forecast.count; i++) {
    const { entry, exit } = forecast.obstacles[i];
    const middle = (entry + exit) / 2;
    const front = middle >= WALL.from ? frontOfRow(forecast, lane, middle) : null;
    if (front) return front;
  }
  return null;
}

function frontOfRow(forecast: Forecast, ownLane: number, at: number): TrafficVehicle | null {
  const lastLane = Math.min(LANE_COUNT - 1, ownLane + WALL.lanesEachWay);
  let front: TrafficVehicle | null = null;
  for (let lane = Math.max(0, ownLane - WALL.lanesEachWay); lane <= lastLane; lane++) {
    let closed = false;
    for (let i = 0; i < forecast.count; i++) {
      const obstacle = forecast.obstacles[i];
      const { car, entry, exit } = obstacle;
      if (!car || entry > at + WALL.together || exit < at - WALL.together) continue;
      if (!isInLane(forecast, obstacle, lane)) continue;
      closed = true;
      if (!front || car.z < front.z) front = car;
    }
    if (!closed) return null;
  }
  return front;
}
