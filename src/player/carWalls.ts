/** Keeps the car between the walls: scraping costs speed, and leaning on a curve wall for too long is a hit. */
import { PLAYER_CAR_TUNING, ROAD_HALF_WIDTH, SHOULDER_WIDTH } from '@/track/tuning';
import type { PlayerCar } from './PlayerCar';
import { curveWallLimit, laneLimit, wallContactTime, wallGrace } from './wallLimits';

export type Side = -1 | 1;

export const SCRAPE = { fromSpeed: 15, decel: 10, closingM: 0.0001 } as const;
const SHOULDER_FROM_X = ROAD_HALF_WIDTH - 0.3 * PLAYER_CAR_TUNING.width;

/** The road under the car, as the game sets it before each step, and the car's contact with its walls. */
export class RoadContact {
  shoulderL: number = SHOULDER_WIDTH;
  shoulderR: number = SHOULDER_WIDTH;
  /** The road narrows here: a wall that moves inward drags the car. */
  squeezeDrag = false;
  /** Lateral speed that the curve imposes. */
  curveDrift = 0;
  /** Strength of the curve wall, 0 to 1. */
  wallCurve = 0;

  /** The wall that holds the car in this step. */
  touching: Side | 0 = 0;
  /** Seconds spent leaning on a curve wall. */
  wallT = 0;
  /** The wall that was hit; the game decides on the crash and calls `clearWall`. */
  wallHit: Side | 0 = 0;
  prevLimL = Infinity;
  prevLimR = Infinity;
}

export function sideOf(x: number): Side {
  return x >= 0 ? 1 : -1;
}

/** The limit of |x| on the side where `x` lies, before the curve wall. */
export function laneLimitAt(road: RoadContact, x: number): number {
  return laneLimit(x >= 0 ? road.shoulderR : road.shoulderL);
}

export function clearWall(car: PlayerCar): void {
  car.road.wallHit = 0;
  car.road.wallT = 0;
}

export function holdWithinWalls(car: PlayerCar, dt: number): void {
  const { road } = car;
  const side = sideOf(car.x);
  const limit = laneLimitAt(road, car.x);
  const wallX = curveWallLimit(limit, road.wallCurve);
  const squeezed = road.squeezeDrag && limit < (side > 0 ? road.prevLimR : road.prevLimL) - SCRAPE.closingM;
  const touching = Math.abs(car.x) > wallX || (squeezed && Math.abs(car.x) === wallX);
  car.onShoulder = Math.abs(car.x) > SHOULDER_FROM_X;
  car.scraping = false;

  if (touching) {
    car.scraping = (squeezed || car.vx * side > 0) && car.speed > SCRAPE.fromSpeed;
    if (car.scraping) car.speed -= SCRAPE.decel * dt;
    car.x = side * wallX;
    car.vx = 0;
  }

  road.touching = touching ? side : 0;
  road.wallT = wallContactTime(road.wallT, touching, road.wallCurve, dt);
  if (road.wallT >= wallGrace(road.wallCurve)) road.wallHit = side;
}

/** Once a step: the walls close in between steps, and drag the car in every slice of the next one. */
export function noteWalls(road: RoadContact): void {
  road.prevLimL = laneLimit(road.shoulderL);
  road.prevLimR = laneLimit(road.shoulderR);
}
