/** The order of the rarities, which the server goes by too. The ids are the server's. */

/** From the commonest. A rarity's place is its level. */
const RARITY_IDS = ['comum', 'incomum', 'raro', 'épico', 'lendário', 'mítico', 'secreto'] as const;

export type Rarity = (typeof RARITY_IDS)[number];

/** An unknown rarity counts as the commonest. */
export function rarityLevel(rarity: string): number {
  return Math.max(0, RARITY_IDS.indexOf(rarity as Rarity));
}
