/** What an online match's route may contain. Every player derives it from the match, so all drive the same road. */
import { tougeRuleOf } from '@/road/route/mountainPass';

/** The percentage of highways with a fork, by kind of play. */
export const FORK_PCT = { solo: 12, mp: 5 } as const;

/** Each biome level adds to the one before: biomes and the pass, the harder pass, then descent, tunnel and bridge. */
export function matchBiomeMode(
  level: unknown,
  quickMatch: boolean,
): { on: boolean; touge: false | 1 | 2; b3: boolean } {
  const reached = quickMatch || typeof level !== 'number' ? 0 : level;
  const on = reached >= 1;
  return { on, touge: on && tougeRuleOf(reached), b3: reached >= 3 };
}
