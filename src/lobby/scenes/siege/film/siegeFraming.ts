/** Puts the player's car into the part of the picture that the menu leaves free, from wherever the camera may stand. */
import { type Box3, MathUtils, Object3D, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { FreeArea } from '@/lobby/layout/freeArea';

export interface Picture {
  /** Its width over its height. */
  readonly aspect: number;
  readonly free: Readonly<FreeArea>;
}

const LEAST_CAR = { length: 2.5, width: 1.4, height: 0.9 } as const;
const LEAST_FREE = 0.2;
const LENS = { leastFov: 12, mostFov: 80 } as const;
const AIMING = { rounds: 3, closeEnough: 0.0001, nearestM: 0.2, lookM: 10 } as const;
const NEAREST_M = 1;
const LOWEST_Y = 0.3;
/** Stepping out of one box may be stepping into the next. */
const CLEARING_PASSES = 2;

/** The player's car, as a box. */
export class FilmedCar {
  readonly carC = new Vector3();
  carL = 0;
  carW = 0;
  carH = 0;
  readonly corners = Array.from({ length: 8 }, () => new Vector3());

  fit({ min, max }: Box3): void {
    this.carC.addVectors(min, max).divideScalar(2);
    this.carL = Math.max(LEAST_CAR.length, max.z - min.z);
    this.carW = Math.max(LEAST_CAR.width, max.x - min.x);
    this.carH = Math.max(LEAST_CAR.height, max.y);
    this.corners.forEach((corner, bits) => {
      corner.set(bits & 1 ? max.x : min.x, bits & 2 ? max.y : Math.max(0, min.y), bits & 4 ? max.z : min.z);
    });
  }
}

/** What the camera films, and what it must stay out of: the station, and the cars. */
export class FilmSet {
  readonly car = new FilmedCar();
  readonly obstacles: Box3[] = [];
  readonly carObstacles: Box3[] = [];
}

/** The axes of the picture, and the way from a point to a corner of the car. */
const right = new Vector3();
const up = new Vector3();
const forward = new Vector3();
const ray = new Vector3();
const spread = { midX: 0, midY: 0, halfX: 0, halfY: 0 };

function turnPicture(direction: Vector3): void {
  right.crossVectors(direction, Object3D.DEFAULT_UP);
  // Straight down, any side may be the right one.
  if (right.lengthSq() < Number.EPSILON) right.set(1, 0, 0);
  up.crossVectors(right.normalize(), direction);
}

/** How far from `centre` the camera must stand back, against its direction of view, for the car to fill its share. */
export function fitDistance(
  { corners }: FilmedCar,
  centre: Vector3,
  direction: Vector3,
  fov: number,
  { aspect, free }: Picture,
  fill: number,
): number {
  const halfHeight = Math.tan(MathUtils.degToRad(fov / 2)) * free.h * fill;
  const halfWidth = Math.tan(MathUtils.degToRad(fov / 2)) * free.w * fill * aspect;
  turnPicture(direction);
  let distance = NEAREST_M;
  for (let i = 0; i < corners.length; i++) {
    ray.subVectors(corners[i], centre);
    const depth = ray.dot(direction);
    const needed = Math.max(Math.abs(ray.dot(right)) / halfWidth, Math.abs(ray.dot(up)) / halfHeight) - depth;
    distance = Math.max(distance, needed);
  }
  return distance;
}

/** Where the car lies in the picture of a camera that looks along `forward`. */
function measureSpread({ corners }: FilmedCar, eye: Vector3): void {
  let [minX, maxX, minY, maxY] = [Infinity, -Infinity, Infinity, -Infinity];
  turnPicture(forward);
  for (let i = 0; i < corners.length; i++) {
    ray.subVectors(corners[i], eye);
    const depth = Math.max(AIMING.nearestM, ray.dot(forward));
    const x = ray.dot(right) / depth;
    const y = ray.dot(up) / depth;
    minX = Math.min(minX, x);
    maxX = Math.max(maxX, x);
    minY = Math.min(minY, y);
    maxY = Math.max(maxY, y);
  }
  spread.midX = (minX + maxX) / 2;
  spread.midY = (minY + maxY) / 2;
  spread.halfX = (maxX - minX) / 2;
  spread.halfY = (maxY - minY) / 2;
}

/** Centres the car in the view, and zooms until it fills its share of the free area. */
export function aim(
  shot: { pos: Vector3; look: Vector3; fov: number },
  car: FilmedCar,
  { aspect, free }: Picture,
  fill: number,
): void {
  forward.subVectors(car.carC, shot.pos).normalize();
  for (let round = 0; round < AIMING.rounds; round++) {
    measureSpread(car, shot.pos);
    if (Math.max(Math.abs(spread.midX), Math.abs(spread.midY)) < AIMING.closeEnough) break;
    forward.addScaledVector(right, spread.midX).addScaledVector(up, spread.midY).normalize();
  }
  shot.look.copy(shot.pos).addScaledVector(forward, AIMING.lookM);
  const tangent = Math.max(
    spread.halfY / Math.max(LEAST_FREE, free.h * fill),
    spread.halfX / Math.max(LEAST_FREE, free.w * fill * aspect),
  );
  shot.fov = clamp(MathUtils.radToDeg(2 * Math.atan(tangent)), LENS.leastFov, LENS.mostFov);
}

/** Moves the point out of the ground and out of the boxes. */
export function keepClear(point: Vector3, { obstacles, carObstacles }: FilmSet): void {
  point.y = Math.max(LOWEST_Y, point.y);
  for (let pass = 0; pass < CLEARING_PASSES; pass++) {
    for (let i = 0; i < obstacles.length; i++) leaveBox(point, obstacles[i]);
    for (let i = 0; i < carObstacles.length; i++) leaveBox(point, carObstacles[i]);
  }
}

/** Through the nearest face; a box that stands on the ground has none below. */
function leaveBox(point: Vector3, { min, max }: Box3): void {
  const { x, y, z } = point;
  if (x <= min.x || x >= max.x || y <= min.y || y >= max.y || z <= min.z || z >= max.z) return;
  const below = min.y > LOWEST_Y ? y - min.y : Infinity;
  const nearest = Math.min(x - min.x, max.x - x, z - min.z, max.z - z, max.y - y, below);
  if (nearest === x - min.x) point.x = min.x;
  else if (nearest === max.x - x) point.x = max.x;
  else if (nearest === z - min.z) point.z = min.z;
  else if (nearest === max.z - z) point.z = max.z;
  else if (nearest === max.y - y) point.y = max.y;
  else point.y = min.y;
}
