// Makes the three language packs, `i18n/<language>.json`: files of the build, and fresh answers in development.
import type { Plugin } from 'vite';
import { phraseKey, ROOTS_KEY } from '../../src/shell/text/phrases';
import { gatherTexts, phraseTranslations, type TextCatalogue, type TranslatedLang } from '../texts/textCatalogue';

type Pack = Record<string, unknown>;

const PACK_PATH = /^\/i18n\/(pt-BR|en|es)\.json/;

/** Phrases stand after the keys: where both have the same pt-BR wording, the page's translator takes the later. */
export function languagePacks(catalogue: TextCatalogue): Record<string, Pack> {
  const phrases = [...phraseTranslations(catalogue)];
  const translatedPack = (lang: TranslatedLang): Pack =>
    Object.fromEntries([
      ...[...catalogue.translated.keys].map(([key, { value }]) => [key, value[lang]]),
      ...phrases.map(([phrase, { value }]) => [phraseKey(phrase), value[lang]]),
    ]);
  return {
    'pt-BR': Object.fromEntries([
      [ROOTS_KEY, catalogue.roots],
      ...[...catalogue.keys].map(([key, { value }]) => [key, value]),
      ...phrases.map(([phrase]) => [phraseKey(phrase), phrase]),
    ]),
    en: translatedPack('en'),
    es: translatedPack('es'),
  };
}

export function textPack(): Plugin {
  return {
    name: 'corvena:text-pack',
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        const lang = request.url?.match(PACK_PATH)?.[1];
        if (!lang) return next();
        response.setHeader('Content-Type', 'application/json').end(JSON.stringify(languagePacks(gatherTexts())[lang]));
      });
    },
    generateBundle() {
      for (const [lang, pack] of Object.entries(languagePacks(gatherTexts()))) {
        this.emitFile({ type: 'asset', fileName: `i18n/${lang}.json`, source: JSON.stringify(pack) });
      }
    },
  };
}
