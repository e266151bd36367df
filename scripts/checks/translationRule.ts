// What a complete translation is: every text has an English and a Spanish wording with its placeholders and tags,
// and no wording outlives its text.
import { TRANSLATED_LANGS } from '../../src/base/languages';
import { takeNumbers } from '../../src/base/numberedText';
import type { Wording } from '../texts/codeTexts';
import {
  gatherTexts,
  type Problem,
  phraseTranslations,
  type Sources,
  type TextCatalogue,
  type Translation,
} from '../texts/textCatalogue';

export interface TranslationProblem extends Problem {
  /** Set when the text has no entry at all. */
  missing?: { section: 'keys' | 'phrases'; name: string; original: Wording };
}

const PLACEHOLDER = /\{(\w+)(?:@\w+)?(?::[^{}]*)?\}/g;
const TAG = /<\/?[a-z][^<>]*>/g;
/** A label inside a tag is translated too. */
const SPOKEN_ATTRIBUTE = / (title|aria-label|placeholder|alt)="[^"]*"/g;
/** Types know the keys that code asks for, and not those of markup. */
const MARKUP_KEY = /\bdata-i18n="([^"]+)"/g;
/** Words that another has replaced. `translations/README.md` says which. */
const REPLACED_WORDS = {
  en: /\b(?:[Rr]anking|PR|[Cc]ruiser|[Ss]hav(?:e|ing) past)\b/,
  es: /\b[Oo]nline\b/,
} as const;
/** The keys of data texts have no pt-BR default: the data is the default. */
const DATA_PREFIX = 'dado.';

const formsOf = (wording: Wording): string[] =>
  typeof wording === 'string' ? [wording] : Object.values(wording).flatMap(formsOf);
const generalForm = (wording: Wording): string => formsOf(typeof wording === 'string' ? wording : wording.other)[0];

/** The placeholders and tags of a text, in an order that its grammar does not change. */
function marksOf(text: string): string[] {
  const placeholders = new Set([...text.matchAll(PLACEHOLDER)].map(([, name]) => `{${name}}`));
  const tags = (text.match(TAG) ?? []).map((tag) => tag.replace(SPOKEN_ATTRIBUTE, ''));
  return [...placeholders, ...tags].sort();
}

function wordingFault(original: Wording, wording: Wording | undefined): string | null {
  if (!wording) return 'is missing';
  if (typeof wording !== 'string' && !wording.other) return 'has no "other" form';
  const wanted = marksOf(generalForm(original));
  // A singular may spell its number out.
  const lenient = (marks: string[]) => marks.filter((mark) => mark !== '{n}').join();
  const differs = (form: string): boolean =>
    form === generalForm(wording) ? marksOf(form).join() !== wanted.join() : lenient(marksOf(form)) !== lenient(wanted);
  const wrong = formsOf(wording).find(differs);
  return wrong === undefined ? null : `has [${marksOf(wrong).join(' ')}] in place of [${wanted.join(' ')}]`;
}

function replacedWord(wording: Wording = '', replaced: RegExp): string | null {
  const [word] = formsOf(wording).join('\n').match(replaced) ?? [];
  return word ? `still says "${word}"` : null;
}

function wordingProblems(name: string, original: Wording, translation: Translation, files: string[]): Problem[] {
  return TRANSLATED_LANGS.flatMap((lang) => {
    const wording = translation[lang];
    const fault = wordingFault(original, wording) ?? replacedWord(wording, REPLACED_WORDS[lang]);
    return fault ? [{ files, what: `the ${lang} wording of "${name}" ${fault}` }] : [];
  });
}

function untranslated(catalogue: TextCatalogue): TranslationProblem[] {
  const worded = phraseTranslations(catalogue);
  const lacking = (file: string, section: 'keys' | 'phrases', name: string, original: Wording) => ({
    files: [file],
    what: `"${name}" has no translation`,
    missing: { section, name, original },
  });
  const keys = [...catalogue.keys].filter(([key]) => !catalogue.translated.keys.has(key));
  const phrases = [...catalogue.phrases].filter(([phrase]) => !worded.has(phrase));
  return [
    ...keys.map(([key, { file, value }]) => lacking(file, 'keys', key, value)),
    ...phrases.map(([phrase, { file }]) => lacking(file, 'phrases', phrase, phrase)),
  ];
}

function keyProblems({ keys, translated }: TextCatalogue): Problem[] {
  return [...translated.keys].flatMap(([key, { file, value }]) => {
    const original = keys.get(key);
    if (original) return wordingProblems(key, original.value, value, [file, original.file]);
    if (key.startsWith(DATA_PREFIX)) return wordingProblems(key, value.en ?? '', value, [file]);
    return [{ files: [file], what: `the key "${key}" is gone` }];
  });
}

function phraseProblems({ phrases, translated }: TextCatalogue, modules: string[]): Problem[] {
  return [...translated.phrases].flatMap(([phrase, { file, value }]) => {
    const isGone = !phrases.has(phrase) && !modules.some((source) => source.includes(phrase));
    if (isGone) return [{ files: [file], what: `the phrase "${phrase}" is gone` }];
    // What `numbered` made is found by its phrase without any number.
    if (phrase.includes('{n}') && takeNumbers(phrase).phrase !== phrase) {
      return [{ files: [file], what: `in "${phrase}" not every number is a placeholder` }];
    }
    return wordingProblems(phrase, phrase, value, [file, phrases.get(phrase)?.file ?? file]);
  });
}

/** The page's translator takes a Spanish "Racha" (a streak) for the pt-BR phrase "Racha" (a street race). */
function translatedAgain(catalogue: TextCatalogue): Problem[] {
  const phrases = phraseTranslations(catalogue);
  return [...catalogue.translated.keys].flatMap(([key, { file, value }]) =>
    TRANSLATED_LANGS.flatMap((lang) => {
      const wording = value[lang];
      const turned = typeof wording === 'string' && phrases.get(wording)?.value[lang];
      if (!turned || turned === wording) return [];
      return [{ files: [file], what: `the page would turn the ${lang} wording of "${key}" into "${turned}"` }];
    }),
  );
}

/** Nobody would see a feature's translations that its code does not load. */
function unloaded({ features }: TextCatalogue, modules: string[]): Problem[] {
  return [...features]
    .filter(([, feature]) => !modules.some((source) => source.includes(`loadFeatureTexts('${feature}')`)))
    .map(([file, feature]) => ({ files: [file], what: `no module calls loadFeatureTexts('${feature}')` }));
}

function unregistered({ keys }: TextCatalogue, file: string, source: string): Problem[] {
  const asked = new Set([...source.matchAll(MARKUP_KEY)].map(([, key]) => key));
  return [...asked]
    .filter((key) => !keys.has(key))
    .map((key) => ({ files: [file], what: `"${key}" is not registered` }));
}

export function translationProblems(sources: Sources): TranslationProblem[] {
  const catalogue = gatherTexts(sources);
  const modules = [...sources].flatMap(([file, source]) => (file.endsWith('.ts') ? [source] : []));
  return [
    ...catalogue.problems,
    ...[...sources].flatMap(([file, source]) => unregistered(catalogue, file, source)),
    ...untranslated(catalogue),
    ...keyProblems(catalogue),
    ...translatedAgain(catalogue),
    ...phraseProblems(catalogue, modules),
    ...unloaded(catalogue, modules),
  ];
}
