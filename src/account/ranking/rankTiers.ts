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

/** The points from which on a driver is in it. */
export const TIER_FROM: Readonly<Record<RankTier, number>> = {
  asfalto: 900,
  ignicao: 1100,
  turbo: 1250,
  nitro: 1400,
  fantasma: 1550,
  lenda: 1700,
  mestre: 1800,
  graomestre: 1900,
  challenger: 2000,
};

export const hasDivisions = (tier: RankTier): boolean => !['mestre', 'graomestre', 'challenger'].includes(tier);

/** A tier that this game does not know is shown as the lowest. */
export function knownTier(tier: string): RankTier {
  return isOneOf(tier, keysOf(RANK_TIER_NAMES)) ? tier : 'asfalto';
}
