/** What an online match's route may contain. Every player derives it from the match, so all drive the same road. */
import type { MeetMatch } from '@/group/meet/meetRecords';
import type { ForkRules } from '@/road/forks/ForkPlanner';
import { qnRouteSpec } from '@/road/route/meetRoads';
import { tougeRuleOf } from '@/road/route/mountainPass';
import type { RouteOptions } from '@/road/route/RouteGenerator';

/** The percentage of highways with a fork, by kind of play. */
export const FORK_PCT = { solo: 12, mp: 5 } as const;
/** Whatever the switches of this device. */
export const MATCH_FORKS: ForkRules = { straight: true, pct: FORK_PCT.mp, radar: false };

/** Each biome level adds to the one before: biomes and the pass, the harder pass, then descent, tunnel and bridge. */
export function matchBiomeMode(
  level: unknown,
  quickMatch: boolean,
): { on: boolean; touge: false | 1 | 2; b3: boolean } {
  const reached = quickMatch || typeof level !== 'number' ? 0 : level;
  const on = reached >= 1;
  return { on, touge: on && tougeRuleOf(reached), b3: reached >= 3 };
}

interface MatchRoad {
  seed: number;
  fx: { biomes: boolean };
  /** The level of the road's biomes. */
  bm?: number;
  goal?: number;
  /** The heat of the weekly meet that is driven on it. */
  qn?: MeetMatch;
}

/** A heat of the weekly meet has the plain road on which its players wait in the pit. */
export function matchRouteOptions({ seed, fx, bm, goal, qn }: MatchRoad): RouteOptions & { seed: number } {
  if (qn) {
    const { key: _, ...road } = qnRouteSpec(qn.prova, seed, goal || qn.goal);
    return road;
  }
  const { on, touge, b3 } = matchBiomeMode(bm, false);
  return { seed, biomes: fx.biomes, touge, neve: on, b3 };
}
