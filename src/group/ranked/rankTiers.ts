/** The tiers of the ranked duel, from the lowest to the highest. */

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
