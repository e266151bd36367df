/** A tier and the points of the ranked duel as the player reads them. */
import { dataText } from '@/shell/text/dataTexts';
import { fmtInt } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import { knownTier, RANK_TIER_NAMES } from './rankTiers';

registerTexts({ 'rk.pr': 'PR' });

const DIVISIONS = ['', ' I', ' II', ' III'];

/** "Lenda II"; without a division, "Lenda". */
export function rankTierLabel(tier: string, division = 0): string {
  return dataText(RANK_TIER_NAMES[knownTier(tier)]) + (DIVISIONS[division] ?? '');
}

/** "1.450 PR" */
export function rankPointsText(points: number): string {
  return `${fmtInt(Math.round(points))} ${tr('rk.pr')}`;
}
