/** The raised islands in the avenue's right lane: their measures, who must keep off them, and the ride over one. */
import { clamp } from '@/base/maths';
import type { IslandSpan } from '@/track/routeModel';
import { BUMP_SETTINGS, bumpResponse, bumpStrike, levelRide, poseOnAxles, type Ride, settlingSpeed } from './bumpRide';

/** In metres. */
export const ISLAND_SETTINGS = {
  /** Into its chunk. */
  fromM: 8,
  toM: 40,
  x0: 3.95,
  x1: 7.7,
  height: 0.22,
  kerbM: 0.35,
  /** Traffic keeps out of the lane this far before and after it. */
  ilhaAviso: 110,
  clearAfterM: 6,
  halfCar: 1,
} as const;

export const ISLAND_LANE = 3;
/** Dropping off the far end is a softer blow than climbing the near one. */
const DROP_SHARE = 0.8;

/** The share of a car's width that is over the island. */
export function islandOverlap({ x0, x1 }: IslandSpan, x: number): number {
  const { halfCar } = ISLAND_SETTINGS;
  return clamp((Math.min(x + halfCar, x1) - Math.max(x - halfCar, x0)) / (2 * halfCar), 0, 1);
}

function islandHeight({ a, b }: IslandSpan, d: number): number {
  return ISLAND_SETTINGS.height * clamp(Math.min(d - a, b - d) / ISLAND_SETTINGS.kerbM, 0, 1);
}

/** Whether an island closes this lane to traffic at `d`. */
export function islandAhead(islands: readonly IslandSpan[], lane: number, d: number): boolean {
  if (lane !== ISLAND_LANE) return false;
  for (let i = 0; i < islands.length; i++) {
    const { a, b } = islands[i];
    if (d > a - ISLAND_SETTINGS.ilhaAviso && d < b + ISLAND_SETTINGS.clearAfterM) return true;
  }
  return false;
}

function kerbBounce({ a, b }: IslandSpan, axle: number, pace: number): number {
  return bumpResponse((axle - a) / pace) + DROP_SHARE * bumpResponse((axle - b) / pace);
}

/** The ride of a car at `x` whose axles are at these distances along the route; false while it rolls level. */
export function islandRide(
  islands: readonly IslandSpan[],
  front: number,
  rear: number,
  x: number,
  out: Ride,
  speed = 0,
): boolean {
  const pace = settlingSpeed(speed);
  for (const island of islands) {
    if (front < island.a || rear > island.b + pace * BUMP_SETTINGS.window) continue;
    const overlap = islandOverlap(island, x);
    if (overlap <= 0) continue;
    const strike = bumpStrike(speed) * overlap;
    const frontBounce = strike * kerbBounce(island, front, pace);
    const frontY = islandHeight(island, front) * overlap + frontBounce;
    const rearY = islandHeight(island, rear) * overlap + strike * kerbBounce(island, rear, pace);
    return poseOnAxles(out, frontY, rearY, frontBounce, front - rear);
  }
  return levelRide(out);
}
