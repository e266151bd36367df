/** The regional form of each language that suits this device. */
import type { Lang, TranslatedLang } from '@/base/languages';
import { deviceNavigator } from '@/shell/device';

const DEFAULT_REGION: Record<TranslatedLang, string> = { en: 'en-US', es: 'es-419' };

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
