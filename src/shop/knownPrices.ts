/** The prices and packs that the game names before the shop has answered. The server's price list has them from here. */

/** Of a basic part, whichever it is. */
export const BASIC_PART_GOLD = 300;

/** Of a theme line's items. */
// biome-ignore format: a table
export const THEME_PRICES: Readonly<Record<string, number>> = {
  'paint:sakura':  130, 'paint:toxico': 130, 'paint:tempestade': 130,
  'neon:sakura':    60, 'neon:toxico':   60, 'neon:tempestade':   60,
  'wcol:rosaouro':  40, 'wcol:acido':    40, 'wcol:eletrico':     40,
  'laser:sakura':  150, 'laser:toxico': 150, 'laser:tempestade': 150,
  'gct:sakura':    100, 'gct:toxico':   100, 'gct:tempestade':   100,
  'tow:sakura':     80, 'tow:toxico':    80, 'tow:tempestade':    80,
};

/** By item. */
export const KNOWN_GEMS: Readonly<Record<string, number>> = { ...THEME_PRICES, 'acc:gapcam': 350 };

/** Of the packs that are sold once: of welcome, which may open all cars and then gives more rubies, and of comeback. */
export const ONCE_PACK = { reais: 4.9, gems: 150, vipDays: 3, rubiesWithCars: 3 } as const;
