/**
 * What there is on the road, for all who drive by computer: the police, the street rivals and those of the career read
 * the same list. It is gathered once a tick, for the first who asks.
 */
import { clamp, lerp } from '@/base/maths';
import { laneX } from '@/track/tuning';
import type { LaneObstacle } from './lanes/laneRules';
import { type BlitzRoadblock, smashAt } from './police/BlitzRoadblock';
import type { TrafficManager } from './TrafficManager';

/** In metres: from where drivers see a roadblock, and around the barrier that a car knocks down. */
const ROADBLOCK = { seenFrom: 260, smashWithin: 2.5 } as const;

/** A line of sight that passes a car's end more closely than this shows only a part of what lies beyond, in metres. */
const SIGHT_MARGIN = 1.5;

type Place = Readonly<Record<'x' | 'z', number>>;

/** One tick begins. No two roadblocks are near enough to each other to be met at once. */
export function lookForRoadblock(traffic: TrafficManager): void {
  const { roadblocks } = traffic;
  traffic.gathered = false;
  traffic.roadblock = null;
  for (let i = 0; i < roadblocks.length; i++) if (roadblocks[i].distance >= 0) traffic.roadblock = roadblocks[i];
}

/** All but the player's car, for which everybody has rules of their own. Good until the next tick. */
export function obstaclesOf(traffic: TrafficManager): readonly LaneObstacle[] {
  if (!traffic.gathered) gather(traffic);
  traffic.gathered = true;
  return traffic.obstacles;
}

function gather({ obstacles, cars, external, scripted, roadblock, synced }: TrafficManager): void {
  let count = 0;
  for (let i = 0; i < cars.length; i++) obstacles[count++] = cars[i];
  // On a shared road the racers are other players, whom nobody steers round.
  for (let i = 0; i < external.length && !synced; i++) obstacles[count++] = external[i];
  for (let i = 0; i < scripted.length; i++) obstacles[count++] = scripted[i];
  for (let i = 0; roadblock && i < roadblock.solids.length; i++) obstacles[count++] = roadblock.solids[i];
  obstacles.length = count;
}

/** Where a car may come onto the road, and how far from there all others have to be. */
type Entrance = Readonly<Record<'z' | 'clearAcross' | 'clearAlong', number>>;

export function isClear(traffic: TrafficManager, x: number, { z, clearAcross, clearAlong }: Entrance): boolean {
  const isNear = (other: LaneObstacle) => Math.abs(other.x - x) < clearAcross && Math.abs(other.z - z) < clearAlong;
  return !obstaclesOf(traffic).some(isNear);
}

/** The length of the longest car in the line of sight between two places on the road; 0 when that is free. */
export function blockerLength(traffic: TrafficManager, from: Place, to: Place): number {
  const obstacles = obstaclesOf(traffic);
  let longest = 0;
  for (let i = 0; i < obstacles.length; i++) {
    const { x, z, build } = obstacles[i];
    const share = clamp((x - from.x) / (to.x - from.x), 0, 1);
    const isAcross = Math.abs(x - lerp(from.x, to.x, share)) < build.width / 2;
    const isAlong = Math.abs(z - lerp(from.z, to.z, share)) < build.length / 2 + SIGHT_MARGIN;
    if (isAcross && isAlong) longest = Math.max(longest, build.length);
  }
  return longest;
}

/** Whoever drives through a barrier knocks it down. */
export function breakBarriers(traffic: TrafficManager): void {
  const { roadblock } = traffic;
  if (!roadblock) return;
  const obstacles = obstaclesOf(traffic);
  for (let i = 0; i < obstacles.length; i++) {
    const { x, z, speed } = obstacles[i];
    if (speed !== 0 && Math.abs(z - roadblock.z) < ROADBLOCK.smashWithin) smashAt(roadblock, x);
  }
}

/** The roadblock that a driver at `z` has in sight. */
export function roadblockAhead({ roadblock }: TrafficManager, z: number): BlitzRoadblock | null {
  return roadblock && roadblock.z < z && z - roadblock.z < ROADBLOCK.seenFrom ? roadblock : null;
}

/** The lane is one of those through which the roadblock ahead can be passed. */
export function leadsThroughRoadblock(traffic: TrafficManager, lane: number, z: number): boolean {
  return roadblockAhead(traffic, z)?.barrierXs.includes(laneX(lane)) ?? false;
}

/** The way through the roadblock ahead that is nearest to a racer's line. */
export function gapAhead(traffic: TrafficManager, x: number, z: number): number | null {
  const roadblock = roadblockAhead(traffic, z);
  if (!roadblock) return null;
  const { barrierXs } = roadblock;
  let nearest = barrierXs[0];
  for (let i = 1; i < barrierXs.length; i++) {
    if (Math.abs(barrierXs[i] - x) < Math.abs(nearest - x)) nearest = barrierXs[i];
  }
  return nearest;
}
