/** What the road's forks and narrowings forbid to whoever drives by computer. Their runtimes install these hooks. */
import { clamp } from '@/base/maths';

/** The fork around the player. `z` is a car's place in the track frame. */
export interface ForkHook {
  /** The median, or its approach, lies between the two lanes. */
  blocks(fromLane: number, toLane: number, z: number): boolean;
  /** The road counts as two roads of two lanes here. */
  split(z: number): boolean;
  /** The order in which a new car tries the lanes; null outside the fork. The list is reused. */
  spawnLanes(z: number): readonly number[] | null;
  /** The two positions lie on different carriageways. */
  across(x1: number, x2: number, z: number): boolean;
  /** `x`, pushed clear of the median on the side that the sign of `sideHint` names. */
  keepSide(x: number, z: number, sideHint: number): number;
  /** From 0 to 1: how firmly scheduled cars must hold their lane here. */
  syncHold(z: number): number;
}

/** Police and rivals carry both hooks; each is null while its runtime is not attached. */
export interface RoadLimits {
  fork: ForkHook | null;
  /** How far from the centre a car may be at `z`. */
  narrow: ((z: number) => number) | null;
}

export function fitsRoad({ narrow }: RoadLimits, x: number, z: number): boolean {
  return !narrow || Math.abs(x) <= narrow(z);
}

/** Where a car that comes from `previousX` and wants to be at `x` may be. */
export function keepOnRoad({ fork, narrow }: RoadLimits, x: number, z: number, previousX: number): number {
  const kept = fork ? fork.keepSide(x, z, previousX) : x;
  return narrow ? clamp(kept, -narrow(z), narrow(z)) : kept;
}
