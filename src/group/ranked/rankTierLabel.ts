/** A tier of the ranked duel as the player reads it. */
import { dataText } from '@/shell/text/dataTexts';
import { knownTier, RANK_TIER_NAMES } from './rankTiers';

const DIVISIONS = ['', ' I', ' II', ' III'];

/** "Lenda II"; without a division, "Lenda". */
export function rankTierLabel(tier: string, division = 0): string {
  return dataText(RANK_TIER_NAMES[knownTier(tier)]) + (DIVISIONS[division] ?? '');
}
