/** Where a number of points stands on the ladder, and how far it is to the next step. */
import { rankTierLabel } from '@/account/ranking/rankTierLabel';
import { hasDivisions, RANK_TIERS, type RankTier, TIER_FROM } from '@/account/ranking/rankTiers';
import { clamp } from '@/base/maths';
import type { Division, RankedView } from './rankedRecords';

/** A tier or one of its divisions, with its bounds in points. */
export interface TierStep {
  tier: RankTier;
  div: Division;
  min: number;
  next: number;
}

type Tiers = RankedView['tiers'];

const LOWEST_STEP: TierStep = { tier: 'asfalto', div: 0, min: TIER_FROM.asfalto, next: TIER_FROM.ignicao };
/** How much a last tier holds that does not end where Challenger begins. */
const TOP_WIDTH = 300;
const BAR = { least: 2, most: 100 } as const;

/** Challenger is a place in the ranking, and no step of points. */
export function tierAt(tiers: Tiers, pr: number): TierStep {
  const ladder = tiers.filter(({ id }) => id !== 'challenger');
  if (ladder.length === 0) return LOWEST_STEP;
  const index = Math.max(
    0,
    ladder.findLastIndex(({ min }) => min <= pr),
  );
  const { id: tier, min, divs } = ladder[index];
  const top = ladder[index + 1]?.min ?? (tier === 'graomestre' ? TIER_FROM.challenger : min + TOP_WIDTH);
  if (divs < 1) return { tier, div: 0, min, next: top };
  const width = (top - min) / divs;
  const step = clamp(Math.floor((pr - min) / width), 0, divs - 1);
  return { tier, div: (divs - step) as Division, min: min + step * width, next: min + (step + 1) * width };
}

/** In per cent; a little is always there to be seen. */
export function stepShare(pr: number, min: number, next: number): number {
  return clamp(((pr - min) / Math.max(1, next - min)) * 100, BAR.least, BAR.most);
}

export function tierBarPct(tiers: Tiers, pr: number): number {
  const { min, next } = tierAt(tiers, pr);
  return stepShare(pr, min, next);
}

/** Empty at the top. */
export function nextStepLabel(tier: RankTier, div: number): string {
  if (div > 1) return rankTierLabel(tier, div - 1);
  const next = RANK_TIERS[RANK_TIERS.indexOf(tier) + 1];
  return next ? rankTierLabel(next, hasDivisions(next) ? 3 : 0) : '';
}
