/** The tiers of the ranked duel, from the lowest to the highest. */
import { isOneOf, keysOf } from '@/base/fields';

export const RANK_TIER_NAMES = {
  asfalto: 'Asfalto',
  ignicao: 'Ignição',
  turbo: 'Turbo',
  nitro: 'Nitro',
  fantasma: 'Fantasma',
  lenda: 'Lenda',
  mestre: 'Mestre',
  graomestre: 'Grão-Mestre',
  challenger: 'Challenger',
} as const;

export type RankTier = keyof typeof RANK_TIER_NAMES;

export const RANK_TIERS = keysOf(RANK_TIER_NAMES);

/** A tier that this game does not know is shown as the lowest. */
export function knownTier(tier: string): RankTier {
  return isOneOf(tier, keysOf(RANK_TIER_NAMES)) ? tier : 'asfalto';
}
