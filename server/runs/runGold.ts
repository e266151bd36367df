// What a run can have counted in its time, and what it pays.
import { RUN_GOLD } from '@/economy/promisedGifts';

const GOLD = {
  distance: { per: 100, each: 1, most: 60 },
  nearMisses: { per: 10, each: 1, most: 20 },
  escapes: { per: 1, each: 5, most: 25 },
} as const;
const AT_MOST_A_SECOND = { nearMisses: 5, escapes: 0.2 } as const;

export interface RunCounts {
  distance: number;
  seconds: number;
  nearMisses: number;
  escapes: number;
  boostTime: number;
  bestCombo: number;
}

/** In whole numbers, and no more than its time allows. A counter that is too high does not cost the player the run. */
export function plausibleCounts({ distance, seconds, ...claimed }: RunCounts): RunCounts {
  const upTo = (count: number, most: number) => Math.floor(Math.min(count, most));
  const nearMisses = upTo(claimed.nearMisses, seconds * AT_MOST_A_SECOND.nearMisses);
  return {
    distance: Math.floor(distance),
    seconds,
    nearMisses,
    escapes: upTo(claimed.escapes, seconds * AT_MOST_A_SECOND.escapes),
    boostTime: upTo(claimed.boostTime, seconds),
    bestCombo: upTo(claimed.bestCombo, nearMisses),
  };
}

/** @param factor of the live modifiers of that time */
export function goldOfRun(run: RunCounts, earnedThatDay: number, factor = 1): number {
  const goldFor = (deed: keyof typeof GOLD) =>
    Math.min(GOLD[deed].most, Math.floor(run[deed] / GOLD[deed].per) * GOLD[deed].each);
  const gold = Math.round((goldFor('distance') + goldFor('nearMisses') + goldFor('escapes')) * factor);
  return Math.max(0, Math.min(gold, RUN_GOLD.aDay - earnedThatDay));
}
