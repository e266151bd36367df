/** What an online match's route may contain. Every player derives it from the match, so all drive the same road. */
import type { ForkRules } from '@/road/forks/ForkPlanner';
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

export function matchRouteOptions({ seed, fx, bm }: { seed: number; fx: { biomes: boolean }; bm?: number }) {
  const { on, touge, b3 } = matchBiomeMode(bm, false);
  return { seed, biomes: fx.biomes, touge, neve: on, b3 } satisfies RouteOptions;
}
