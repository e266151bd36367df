// Everything that the game says, gathered from its sources, beside the English and Spanish of `translations/`.
// The language packs are made from this, and the check of the translations judges it.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { TranslatedLang } from '../../src/base/languages';
import { filesUnder, ROOT } from '../projectFiles';
import { registeredTexts, tableTexts, type Wording } from './codeTexts';
import { markupTexts } from './markupTexts';

/** The contents of the project's files, by their paths. */
export type Sources = ReadonlyMap<string, string>;
export type Translation = Partial<Record<TranslatedLang, Wording>>;

interface TranslationFile {
  /** The feature that loads the keys of this file by itself, in a pack of their own. */
  feature?: string;
  keys?: Record<string, Translation>;
  phrases?: Record<string, Translation>;
  /** The modules or folders that hold data texts, each with the names of the fields or constants that do. */
  tables?: Record<string, string[]>;
}

export interface Problem {
  /** The files that it concerns; the first is the one to mend. */
  files: string[];
  what: string;
}

type Entries<Value> = Map<string, { file: string; value: Value }>;

export interface TextCatalogue {
  /** The pt-BR wordings, by key. */
  keys: Entries<Wording>;
  /** The texts of markup and data tables, which are known by their pt-BR wording alone. */
  phrases: Map<string, { file: string }>;
  roots: string[];
  translated: { keys: Entries<Translation>; phrases: Entries<Translation> };
  /** The translation files whose keys a feature loads by itself, each with its feature. */
  features: Map<string, string>;
  /** What went wrong while gathering. */
  problems: Problem[];
}

/** Units and names that are the same in every language. */
const UNIVERSAL = /\b(km\/h|km|kg|ms|fps|hz|rpm|xp|vip|ok|corvena)\b/gi;
const needsTranslation = (phrase: string): boolean => /\p{L}{2}/u.test(phrase.replace(UNIVERSAL, ''));

export function projectSources(): Sources {
  const files = ['index.html', ...['src', 'server', 'translations'].flatMap(filesUnder)].filter(
    (file) => /\.(ts|html)$|^translations\/.*\.json$/.test(file) && !file.endsWith('.test.ts'),
  );
  return new Map(files.map((file) => [file, readFileSync(join(ROOT, file), 'utf8')]));
}

export function gatherTexts(sources = projectSources()): TextCatalogue {
  const catalogue: TextCatalogue = {
    keys: new Map(),
    phrases: new Map(),
    roots: [],
    translated: { keys: new Map(), phrases: new Map() },
    features: new Map(),
    problems: [],
  };
  for (const [file, source] of sources) {
    try {
      if (file.endsWith('.html')) takeMarkup(catalogue, file, source);
      else if (file.endsWith('.json')) takeTranslations(catalogue, file, JSON.parse(source), sources);
      else addEntries(catalogue, catalogue.keys, file, registeredTexts(file, source));
    } catch (error) {
      catalogue.problems.push({ files: [file], what: String(error) });
    }
  }
  return catalogue;
}

/** Two wordings of one name are a problem: the order of the files would pick one. */
function addEntries<Value>(catalogue: TextCatalogue, to: Entries<Value>, file: string, added: [string, Value][]): void {
  for (const [name, value] of added) {
    const earlier = to.get(name);
    if (!earlier) to.set(name, { file, value });
    else if (JSON.stringify(earlier.value) !== JSON.stringify(value)) {
      catalogue.problems.push({
        files: [file, earlier.file],
        what: `"${name}" is worded otherwise in ${earlier.file}`,
      });
    }
  }
}

function addPhrases({ phrases }: TextCatalogue, file: string, added: string[]): void {
  for (const phrase of added.filter(needsTranslation)) {
    if (!phrases.has(phrase)) phrases.set(phrase, { file });
  }
}

function takeMarkup(catalogue: TextCatalogue, file: string, source: string): void {
  const { roots, phrases, unreachable } = markupTexts(source);
  catalogue.roots.push(...roots);
  addPhrases(catalogue, file, phrases);
  const [stray] = unreachable.filter(needsTranslation);
  if (stray) catalogue.problems.push({ files: [file], what: `the top element around "${stray}" needs an id` });
}

function takeTranslations(catalogue: TextCatalogue, file: string, content: TranslationFile, sources: Sources): void {
  if (content.feature) catalogue.features.set(file, content.feature);
  addEntries(catalogue, catalogue.translated.keys, file, Object.entries(content.keys ?? {}));
  addEntries(catalogue, catalogue.translated.phrases, file, Object.entries(content.phrases ?? {}));
  for (const [path, names] of Object.entries(content.tables ?? {})) {
    const modules = [...sources].filter(([module]) => module.startsWith(path) && module.endsWith('.ts'));
    const found = modules.map(([module, source]) => ({ module, texts: tableTexts(module, source, names) }));
    for (const { module, texts } of found) addPhrases(catalogue, module, texts);
    if (found.every(({ texts }) => texts.length === 0)) {
      catalogue.problems.push({ files: [file, path], what: `${path} holds no such texts` });
    }
  }
}

/** Every phrase that has a translation: one of its own, or that of the last key which says the same in pt-BR. */
export function phraseTranslations({ keys, phrases, translated }: TextCatalogue): Entries<Translation> {
  const borrowed = [...keys].flatMap(([key, { value }]) => {
    const translation = translated.keys.get(key);
    return translation && typeof value === 'string' && phrases.has(value) ? [[value, translation] as const] : [];
  });
  return new Map([...borrowed, ...translated.phrases]);
}
