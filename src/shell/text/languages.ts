/** Which language the player gets, and the packs of translated texts, fetched once per build and kept on the device. */
import { asRecord, isRecord, oneOf } from '@/base/fields';
import { sleep } from '@/base/frames';
import { LANGS, type Lang } from '@/base/languages';
import { readRecord, readText, removeKey, writeJson, writeText } from '@/base/storage';
import { BUILD_TAG } from '@/shell/buildSettings';
import { withLocalNumbers } from './formats';
import { deviceLanguages, localeTagOf } from './locale';
import { ROOTS_KEY } from './phrases';
import { activeLang, addFeatureTexts, langsEnabled, mapWording, type TextTable } from './texts';

const CHOICE_KEY = 'corvena.idioma';
const PACK_KEY_PREFIX = 'corvena.i18n.';

/** Nobody is kept waiting longer for a pack. */
export const PACK_WAIT_MS = 3000;

export interface LangPack {
  texts: TextTable;
  /** The ids of the elements whose markup is translated. Only the pt-BR pack has any. */
  roots: readonly string[];
}

/** A language's own pack, or that of a feature: "en.carreira". */
type PackName = Lang | `${Lang}.${string}`;

const packs = new Map<PackName, Promise<LangPack>>();

export function storedLang(): Lang | 'auto' {
  return oneOf(readText(CHOICE_KEY), LANGS, 'auto');
}

export function storeLang(choice: Lang | 'auto'): void {
  if (choice === 'auto') removeKey(CHOICE_KEY);
  else writeText(CHOICE_KEY, choice);
}

/** The first of the tags that the game speaks. Whoever speaks none of its languages is likeliest to read English. */
export function pickLang(tags = deviceLanguages()): Lang {
  for (const tag of tags) {
    const match = LANGS.find((lang) => lang.slice(0, 2) === tag.slice(0, 2).toLowerCase());
    if (match) return match;
  }
  return tags.length > 0 ? 'en' : 'pt-BR';
}

/** What the player would get if the server allowed it. */
export function wantedLang(): Lang {
  const choice = storedLang();
  return choice === 'auto' ? pickLang() : choice;
}

export function effectiveLang(): Lang {
  return langsEnabled() ? wantedLang() : 'pt-BR';
}

/** Callers share one download. It rejects when that fails, and the next call tries again. */
export function loadLangPack(name: PackName): Promise<LangPack> {
  const held = packs.get(name);
  if (held) return held;
  const pack = readOrFetchPack(name).then((raw) => parsePack(raw, writerFor(name)));
  packs.set(name, pack);
  pack.catch(() => packs.delete(name));
  return pack;
}

/**
 * For texts that only one feature needs. It asks before each time that it shows them: a pack that is here costs nothing,
 * and one that was lost is fetched again. Until it comes they stay in pt-BR.
 */
export async function loadFeatureTexts(feature: string): Promise<void> {
  const lang = activeLang();
  if (lang === 'pt-BR') return;
  let isLate = false;
  const load = loadLangPack(`${lang}.${feature}`)
    .then(({ texts }) => addFeatureTexts(lang, texts, isLate))
    .catch(() => undefined);
  await Promise.race([load, sleep(PACK_WAIT_MS)]);
  isLate = true;
}

async function readOrFetchPack(name: PackName): Promise<unknown> {
  const cached = readRecord(PACK_KEY_PREFIX + name);
  if (cached.v === BUILD_TAG && isRecord(cached.d)) return cached.d;
  const response = await fetch(`./i18n/${name}.json?v=${BUILD_TAG}`);
  if (!response.ok) throw new Error(String(response.status));
  const pack: unknown = await response.json();
  writeJson(PACK_KEY_PREFIX + name, { v: BUILD_TAG, d: pack });
  return pack;
}

/**
 * To an Argentine, the "2,000" of a translation would be two. An American reads it as it is written, and the pt-BR
 * wordings stay: the others are found by them.
 */
function writerFor(name: PackName): (text: string) => string {
  const lang = oneOf(name.split('.')[0], LANGS, 'pt-BR');
  const tag = localeTagOf(lang);
  if (tag === 'pt-BR' || tag === 'en-US') return String;
  return (text) => withLocalNumbers(text, tag);
}

/** An entry that is no wording is dropped, so that its key falls back to pt-BR. */
function parsePack(pack: unknown, write: (text: string) => string): LangPack {
  const { [ROOTS_KEY]: roots, ...texts } = asRecord(pack);
  const entries = Object.entries(texts).filter(isWordingEntry);
  return {
    texts: Object.fromEntries(entries.map(([key, wording]) => [key, mapWording(wording, write)])),
    roots: Array.isArray(roots) ? roots.filter((id) => typeof id === 'string') : [],
  };
}

function isWordingEntry(entry: [string, unknown]): entry is [string, TextTable[string]] {
  const [, wording] = entry;
  if (!isRecord(wording)) return typeof wording === 'string';
  return 'other' in wording && Object.values(wording).every((form) => typeof form === 'string');
}
