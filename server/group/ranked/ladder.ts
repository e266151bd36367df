// The tiers of the ranked duel by points, and how far each of them races.
import { hasDivisions, RANK_TIERS, type RankTier, TIER_FROM } from '@/account/ranking/rankTiers';
import type { Division, RankedView, RankStanding } from '@/group/ranked/rankedRecords';

export const POINTS = { start: 1000, floor: 900 } as const;
/** The first so many of the ranking, from these points on. */
export const CHALLENGER = { places: 50, min: TIER_FROM.challenger } as const;

export const LADDER: RankedView['tiers'] = RANK_TIERS.map((id) => ({
  id,
  min: TIER_FROM[id],
  divs: hasDivisions(id) ? 3 : 0,
}));
/** Whoever has the points but no place among the challengers is in the last of these. */
const BY_POINTS = LADDER.slice(0, -1);

/** In metres. */
export const GOALS: Readonly<Record<RankTier, number>> = {
  asfalto: 5000,
  ignicao: 6000,
  turbo: 7000,
  nitro: 8000,
  fantasma: 9000,
  lenda: 10_000,
  mestre: 11_500,
  graomestre: 13_000,
  challenger: 13_000,
};

export interface Step extends RankStanding {
  /** Its own bounds; there is none above the last. */
  min: number;
  next?: number;
}

export const heightOf = (tier: RankTier) => RANK_TIERS.indexOf(tier);

/** @param place in the season's ranking, or 0 for none */
export function stepAt(pr: number, place = 0): Step {
  if (pr >= CHALLENGER.min && place > 0 && place <= CHALLENGER.places) {
    return { tier: 'challenger', div: 0, pr, min: CHALLENGER.min };
  }
  const index = Math.max(
    0,
    BY_POINTS.findLastIndex(({ min }) => pr >= min),
  );
  const { id: tier, min, divs } = BY_POINTS[index];
  const next = LADDER[index + 1].min;
  if (divs === 0) return { tier, div: 0, pr, min, next: pr < next ? next : undefined };
  const width = (next - min) / divs;
  const step = Math.min(divs - 1, Math.max(0, Math.floor((pr - min) / width)));
  const bound = (steps: number) => Math.ceil(min + steps * width);
  return { tier, div: (divs - step) as Division, pr, min: bound(step), next: bound(step + 1) };
}
