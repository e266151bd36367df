/** The looks of the distance counter, which climbs through them on the way. */

/** The style sheet knows them by their number. */
const COUNTER_TIERS = ['branco', 'gelo', 'lava', 'trovao', 'glitch', 'dourado', 'rubi', 'sakura', 'arco-iris'] as const;
export const LAST_TIER = COUNTER_TIERS.length - 1;
/** So far apart. */
export const TIER_KM = 10;
