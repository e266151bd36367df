/** The game's languages, as the game, its server and its build know them. */

/** The build makes a pack for each of these, and `npm run check` wants every text in them. */
export const TRANSLATED_LANGS = ['en', 'es'] as const;
export type TranslatedLang = (typeof TRANSLATED_LANGS)[number];

/** The game is written in pt-BR. */
export const LANGS = ['pt-BR', ...TRANSLATED_LANGS] as const;
export type Lang = (typeof LANGS)[number];
