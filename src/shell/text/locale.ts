/** The game's languages, and the regional form of each that suits this device. */
import { deviceNavigator } from '@/shell/device';

/** The game is written in pt-BR; the others are translations of it. */
export const LANGS = ['pt-BR', 'en', 'es'] as const;
export type Lang = (typeof LANGS)[number];

const DEFAULT_REGION = { en: 'en-US', es: 'es-419' } as const;

/** The device's language tags, most wanted first. */
export function deviceLanguages(): readonly string[] {
  const { languages, language } = deviceNavigator();
  if (languages?.length) return languages;
  return language ? [language] : [];
}

/** A British phone gets British numbers and dates with the English texts. */
export function localeTagOf(lang: Lang): string {
  if (lang === 'pt-BR') return lang;
  return deviceLanguages().find((tag) => tag.toLowerCase().startsWith(lang)) ?? DEFAULT_REGION[lang];
}
