/** Answers traffic, police and rivals what the fork around the player means for a car at a place in the track frame. */
import { clamp, shuffle } from '@/base/maths';
import type { ForkHook } from '@/traffic/roadLimits';
import { FORK_TUNING, forkEnvelope, type RoadFork } from './ForkPlanner';

/** Metres before the nose and after the tail that each rule reaches. */
const REACH = {
  inside: { before: 0, after: 0 },
  noCrossing: { before: 110, after: 15 },
  twoRoads: { before: 150, after: 60 },
  heldLanes: { before: 200, after: 105 },
} as const;
const HOLD_FADE_M = 90;
const BUSY_SIDE_FIRST = 0.75;
const FIRST_RIGHT_LANE = 2;

/** Keeps a car on its carriageway: the side on which it was before. */
export function offMedian(fork: RoadFork, d: number, x: number, sideHint: number): number {
  const limit = FORK_TUNING.carX * forkEnvelope(fork, d);
  return sideHint < 0 ? Math.min(x, -limit) : Math.max(x, limit);
}

export class ForkLanes implements ForkHook {
  /** The fork that the player is in or near, and the player's distance. */
  cur: RoadFork | null = null;
  d0 = 0;

  private readonly pair = [0, 0];
  private readonly order = [0, 0, 0, 0];

  blocks(fromLane: number, toLane: number, z: number): boolean {
    return fromLane < FIRST_RIGHT_LANE !== toLane < FIRST_RIGHT_LANE && this.at(z, REACH.noCrossing) !== null;
  }

  split(z: number): boolean {
    return this.at(z, REACH.twoRoads) !== null;
  }

  spawnLanes(z: number): readonly number[] | null {
    const fork = this.at(z, REACH.inside);
    if (!fork) return null;
    const first = Math.random() < BUSY_SIDE_FIRST ? fork.busy : fork.open;
    this.orderPair(0, first);
    this.orderPair(2, -first);
    return this.order;
  }

  across(x1: number, x2: number, z: number): boolean {
    return x1 * x2 < 0 && this.at(z, REACH.inside) !== null;
  }

  keepSide(x: number, z: number, sideHint: number): number {
    const fork = this.at(z, REACH.inside);
    return fork ? offMedian(fork, this.d0 - z, x, sideHint) : x;
  }

  syncHold(z: number): number {
    const fork = this.at(z, REACH.heldLanes);
    if (!fork) return 0;
    const d = this.d0 - z;
    const { before, after } = REACH.heldLanes;
    return clamp(Math.min(d - (fork.a - before), fork.b + after - d) / HOLD_FADE_M, 0, 1);
  }

  private at(z: number, reach: { before: number; after: number }): RoadFork | null {
    const { cur } = this;
    const d = this.d0 - z;
    return cur && d >= cur.a - reach.before && d <= cur.b + reach.after ? cur : null;
  }

  private orderPair(at: number, side: number): void {
    const { pair, order } = this;
    pair[0] = side < 0 ? 0 : FIRST_RIGHT_LANE;
    pair[1] = pair[0] + 1;
    shuffle(pair);
    order[at] = pair[0];
    order[at + 1] = pair[1];
  }
}
