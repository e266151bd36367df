/**
 * Every visible text is looked up here by a dotted key. Each module registers its own pt-BR wordings; the table of
 * another language, while one is active, lies over them.
 */
import { getOrMake } from '@/base/collections/getOrMake';
import { Listeners } from '@/base/collections/Listeners';
import { type HtmlValue, html, type Markup, trustedMarkup } from '@/base/dom/html';
import type { Lang } from '@/base/languages';
import { takeNumbers } from '@/base/numberedText';
import { writeNumber } from '@/base/writeNumber';
import type { TextKey } from '../../../translations/textKeys';
import { localeTagOf } from './locale';
import { phraseKey } from './phrases';

export type { Lang } from '@/base/languages';
export type { TextEnd, TextKey } from '../../../translations/textKeys';

/** One wording per plural category, chosen by the parameter `n`. */
type PluralText = Readonly<Partial<Record<Intl.LDMLPluralRule, string>> & { other: string }>;
/** A wording may hold `{name}` placeholders and inline tags such as `<b>`. */
type Wording = string | PluralText;
export type TextTable = Readonly<Record<string, Wording>>;
export type TextParams = Readonly<Record<string, string | number>>;
/** By placeholder. */
type RuleNumbers = Readonly<Record<string, number>>;

const PLACEHOLDER = /\{(\w+)\}/g;
const DIGIT_GROUP_MARK = /[.,\s](?=\d{3}\b)/g;

const defaults = new Map<string, Wording>();
/** The numbers that a text takes from the game's rules, by its key. */
const ruleNumbers = new Map<string, RuleNumbers>();
const language = { active: 'pt-BR' as Lang, table: null as TextTable | null, othersEnabled: false };
/** What came later, with the features that need it. It outlasts a change of language. */
const featureTexts = new Map<Lang, TextTable>();
const changeListeners = new Listeners();
const pluralRules = new Map<string, Intl.PluralRules>();

/** A wording with each of its forms rewritten. */
export function mapWording(wording: Wording, write: (text: string) => string): Wording {
  if (typeof wording === 'string') return write(wording);
  const forms = Object.entries(wording).map(([category, form]) => [category, write(form)]);
  return { other: '', ...Object.fromEntries(forms) };
}

/**
 * Call it at the top of a module, with a literal table: the build collects those for translation.
 * @param rules what the code decides by and these texts promise, such as a price. Who asks for a text need not name it.
 */
export function registerTexts(table: TextTable, rules?: RuleNumbers): void {
  for (const [key, wording] of Object.entries(table)) {
    defaults.set(key, wording);
    if (rules) ruleNumbers.set(key, rules);
  }
}

/** The text as plain text, its values filled in as they are. For markup use `trHtml`. */
export function tr(key: TextKey, params?: TextParams): string {
  return fill(wordingOf(key), withRules(key, params), String);
}

/** The text as markup: the wording's own tags stay, and its values are escaped unless they are `Markup`. */
export function trHtml(key: TextKey, params?: Readonly<Record<string, HtmlValue>>): Markup {
  return trustedMarkup(fill(wordingOf(key), withRules(key, params), (value) => html`${value}`.toString()));
}

/** For a key that is made from somebody else's id: a newer server may have ids without a text here. */
export function isTextKey(key: string): key is TextKey {
  return defaults.has(key);
}

/** `tr` for such a key, or else `otherwise`. */
export function trKnown(key: string, otherwise: string, params?: TextParams): string {
  return isTextKey(key) ? tr(key, params) : otherwise;
}

/** The wording that suits a count, with its placeholders still in it. */
export function unfilledText(key: string, count: unknown): string {
  return formFor(wordingOf(key), count);
}

/**
 * The translation of a text that comes as data in pt-BR, by its id or else by its wording, or that text unchanged. One
 * that `numbered` has made is known by its phrase.
 */
export function trData(id: string, fallback: string, params?: TextParams): string {
  if (!language.table) return fallback;
  const wording = translationOf(`dado.${id}`) ?? translationOf(phraseKey(fallback));
  if (wording !== undefined) return fill(wording, params, String);
  const { phrase, numbers } = takeNumbers(fallback);
  const general = translationOf(phraseKey(phrase));
  return general === undefined ? fallback : fill(general, writeAll(numbers), String);
}

function translationOf(key: string): Wording | undefined {
  if (!language.table) return undefined;
  if (Object.hasOwn(language.table, key)) return language.table[key];
  const later = featureTexts.get(language.active);
  return later && Object.hasOwn(later, key) ? later[key] : undefined;
}

function wordingOf(key: string): Wording {
  return translationOf(key) ?? defaults.get(key) ?? key;
}

/** A wording of that text as it says the rules' numbers in `lang`, with the other placeholders still in it. */
export function promisedText(key: string, wording: string, lang: Lang): string {
  return fill(wording, withRules(key, undefined, lang), String);
}

function withRules<Value>(
  key: string,
  params?: Readonly<Record<string, Value>>,
  lang = language.active,
): Readonly<Record<string, Value | string>> | undefined {
  const rules = ruleNumbers.get(key);
  return rules ? { ...writeAll(rules, lang), ...params } : params;
}

function writeAll(numbers: RuleNumbers, lang = language.active): Readonly<Record<string, string>> {
  const tag = localeTagOf(lang);
  return Object.fromEntries(Object.entries(numbers).map(([name, number]) => [name, writeNumber(number, tag)]));
}

/** A wording with its values in place of their placeholders. One without a value stays. */
export function fill<Value>(
  wording: Wording,
  params: Readonly<Record<string, Value>> | undefined,
  write: (value: Value) => string,
): string {
  const text = formFor(wording, params?.n);
  if (!params) return text;
  return text.replace(PLACEHOLDER, (placeholder, name) =>
    Object.hasOwn(params, name) ? write(params[name]) : placeholder,
  );
}

/** A count may come already formatted, and "1.000" is not one. */
function formFor(wording: Wording, count: unknown): string {
  if (typeof wording === 'string') return wording;
  const n = Number(typeof count === 'string' ? count.replace(DIGIT_GROUP_MARK, '') : (count ?? 0));
  // The platform's Portuguese would write "0 venda".
  return n === 0 ? wording.other : (wording[pluralCategory(n)] ?? wording.other);
}

function pluralCategory(n: number): Intl.LDMLPluralRule {
  const tag = localeTagOf(language.active);
  try {
    const rules = getOrMake(pluralRules, tag, () => new Intl.PluralRules(tag));
    return rules.select(n);
  } catch {
    return n === 1 ? 'one' : 'other';
  }
}

export function activeLang(): Lang {
  return language.active;
}

/** pt-BR needs no table: it is what the modules registered. */
export function setActiveLang(lang: Lang, table: TextTable | null): void {
  const nextTable = lang === 'pt-BR' ? null : table;
  if (lang === language.active && nextTable === language.table) return;
  language.active = lang;
  language.table = nextTable;
  changeListeners.tell();
}

/** @param isLate the feature has been drawn without them */
export function addFeatureTexts(lang: Lang, table: TextTable, isLate: boolean): void {
  featureTexts.set(lang, { ...featureTexts.get(lang), ...table });
  if (isLate) changeListeners.tell();
}

export function onLangChange(listener: () => void): void {
  changeListeners.add(listener);
}

/** Whether the server allows languages other than pt-BR. */
export function langsEnabled(): boolean {
  return language.othersEnabled;
}

export function setLangsEnabled(enabled: boolean): void {
  language.othersEnabled = enabled;
}
