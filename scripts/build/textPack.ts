// Makes the language packs, `i18n/<language>.json`, and those of features, `i18n/<language>.<feature>.json`: files
// of the build, and fresh answers in development.
import type { Plugin } from 'vite';
import { TRANSLATED_LANGS, type TranslatedLang } from '../../src/base/languages';
import { phraseKey, ROOTS_KEY } from '../../src/shell/text/phrases';
import { gatherTexts, phraseTranslations, type TextCatalogue } from '../texts/textCatalogue';

/**
 * The values are wordings, a string or an object of plural forms, and under ROOTS_KEY the
 * catalogue's roots.
 */
type Pack = Record<string, unknown>;

/**
 * The end is left open, so a query may follow: '/i18n/en.road.json?v=2' gives 'en.road'.
 */
const PACK_PATH = /^\/i18n\/([\w.-]+)\.json/;

/** Phrases stand after the keys: where both have the same pt-BR wording, the page's translator takes the later. */
export function languagePacks(catalogue: TextCatalogue): Record<string, Pack> {
  const phrases = [...phraseTranslations(catalogue)];
  // Without a feature this picks the keys of files that belong to none, because the lookup then
  // gives undefined as well.
  const keysFor = (lang: TranslatedLang, feature?: string) =>
    [...catalogue.translated.keys]
      .filter(([, { file }]) => catalogue.features.get(file) === feature)
      .map(([key, { value }]) => [key, value[lang]]);
  const translatedPack = (lang: TranslatedLang): Pack =>
    Object.fromEntries([...keysFor(lang), ...phrases.map(([phrase, { value }]) => [phraseKey(phrase), value[lang]])]);
  // Several files may share a feature, and the set makes one pack of them for each language, such
  // as 'es.road'.
  const featurePacks = [...new Set(catalogue.features.values())].flatMap((feature) =>
    TRANSLATED_LANGS.map((lang) => [`${lang}.${feature}`, Object.fromEntries(keysFor(lang, feature))]),
  );
  return {
    'pt-BR': Object.fromEntries([
      [ROOTS_KEY, catalogue.roots],
      ...[...catalogue.keys].map(([key, { value }]) => [key, value]),
      ...phrases.map(([phrase]) => [phraseKey(phrase), phrase]),
    ]),
    ...Object.fromEntries(TRANSLATED_LANGS.map((lang) => [lang, translatedPack(lang)])),
    ...Object.fromEntries(featurePacks),
  };
}

export function textPack(): Plugin {
  return {
    name: 'corvena:text-pack',
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        const name = request.url?.match(PACK_PATH)?.[1];
        if (!name) return next();
        // A map finds only the packs themselves, where a plain object would also answer to
        // inherited names such as 'constructor'. The texts are gathered again for each request.
        const pack = new Map(Object.entries(languagePacks(gatherTexts()))).get(name);
        if (!pack) return next();
        response.setHeader('Content-Type', 'application/json').end(JSON.stringify(pack));
      });
    },
    generateBundle() {
      // The names include 'pt-BR' and those with a feature, so 'es.road' becomes
      // i18n/es.road.json.
      for (const [lang, pack] of Object.entries(languagePacks(gatherTexts()))) {
        this.emitFile({ type: 'asset', fileName: `i18n/${lang}.json`, source: JSON.stringify(pack) });
      }
    },
  };
}
