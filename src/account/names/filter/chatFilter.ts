/**
 * Decides whether a short text of a player (a nickname, a title, a chat line) may be used. It refuses contact data
 * and forbidden words, however they are disguised. Page and server decide by this same rule.
 */
import { once } from '@/base/loading/once';
import { hasContact } from './contactData';
import {
  ABBREVIATIONS,
  COMMON_WORDS,
  EXACT_MILD,
  EXACT_STRICT,
  FORBIDDEN_SOURCES,
  SAFE_WORDS,
  WORD_SUFFIXES,
  type WordSource,
} from './filterWords';
import { cleanChatText, strictKey, wordKey } from './wordKeys';

export const BLOCK_REASONS = { contact: 'Sem contato, @ ou link.', word: 'Tem palavra proibida.' } as const;

/** Shorter beginnings and inner parts would be found in harmless words. */
const MIN_LETTERS = { prefix: 4, infix: 5 } as const;
/** A word of this length or less may be a piece of a split word. */
const PIECE_LETTERS = 3;

const TOKEN = /[\p{L}\p{N}@$!|€£]+/gu;
const EXACT_TOKEN = /[\p{L}\p{N}@$]+/gu;
const CAMEL_JOIN = /(\p{Ll})(\p{Lu})/gu;

/** A list with its entries as word keys. */
interface WordList {
  /** Whole words. */
  readonly x: ReadonlySet<string>;
  /** Each with a blank on both sides. */
  readonly phrases: readonly string[];
  /** Beginnings of words. */
  readonly s: readonly string[];
  /** What counts anywhere in a word, and, unless it is also a whole one, across blanks from the beginning of one. */
  readonly i: readonly string[];
}

/** The ways to read a text, all in word keys. */
interface WordSplit {
  readonly words: readonly string[];
  /** Words without the digits at their end. */
  readonly alts: readonly string[];
  /** Words that were spaced out letter by letter. */
  readonly merged: readonly string[];
  /** Two neighbours read as one word, or three that are too short for most words. */
  readonly joined: readonly string[];
  /** From each word to the end, without the blanks. */
  readonly tails: readonly string[];
  readonly padded: string;
}

const keysOf = (tokens: readonly string[]): string[] => tokens.map(wordKey).filter(Boolean);
const padded = (keys: readonly string[]): string => ` ${keys.map((key) => ABBREVIATIONS.get(key) ?? key).join(' ')} `;

function compileWordList(sources: readonly WordSource[]): WordList {
  const all = (part: keyof WordSource) => sources.flatMap((source) => source[part]);
  const entries = all('x').map((entry) => keysOf(entry.split(' ')));
  return {
    x: new Set(entries.filter((keys) => keys.length === 1).flat()),
    phrases: entries.filter((keys) => keys.length > 1).map(padded),
    s: keysOf(all('s')).filter((prefix) => prefix.length >= MIN_LETTERS.prefix),
    i: keysOf(all('i')).filter((infix) => infix.length >= MIN_LETTERS.infix),
  };
}

const tables = once(() => ({
  lists: [compileWordList(FORBIDDEN_SOURCES.severe), compileWordList(FORBIDDEN_SOURCES.insults)],
  exact: new Set(
    [EXACT_STRICT, EXACT_MILD].flatMap(({ words, endings }) =>
      words.flatMap((word) => endings.map((ending) => word + ending)),
    ),
  ),
  safe: new Set(SAFE_WORDS),
  common: new Set(keysOf(COMMON_WORDS)),
  suffixes: WORD_SUFFIXES.map(wordKey),
}));

function mergedLetters(words: readonly string[]): string[] {
  const runs = words.map((word) => (word.length === 1 ? word : ' ')).join('');
  return keysOf(runs.match(/\S{2,}/g) ?? []);
}

const isPiece = (word: string): boolean => word.length <= PIECE_LETTERS;

function neighbours(words: readonly string[], count: number, areJoined: (parts: readonly string[]) => boolean) {
  return words
    .slice(count - 1)
    .map((_, start) => words.slice(start, start + count))
    .filter((parts) => areJoined(parts) && !parts.every((part) => tables().common.has(part)))
    .map((parts) => wordKey(parts.join('')));
}

function splitWords(text: string): WordSplit {
  const raw = text.match(TOKEN) ?? [];
  const words = keysOf(raw);
  return {
    words,
    alts: keysOf(raw.filter((token) => /\p{L}\d+$/u.test(token)).map((token) => token.replace(/\d+$/, ''))),
    merged: mergedLetters(words),
    joined: [
      ...neighbours(words, 2, (two) => two.some(isPiece)),
      ...neighbours(words, 3, (three) => three.every(isPiece)),
    ],
    tails: words.map((_, start) => words.slice(start).join('')),
    padded: padded(words),
  };
}

function listHit(word: string, list: WordList): boolean {
  return (
    tables().suffixes.some((end) => word.endsWith(end) && list.x.has(word.slice(0, word.length - end.length))) ||
    list.s.some((prefix) => word.startsWith(prefix)) ||
    list.i.some((infix) => word.includes(infix))
  );
}

function splitHit(split: WordSplit, list: WordList): boolean {
  const wholes = [...split.words, ...split.alts, ...split.merged];
  return (
    wholes.some((word) => listHit(word, list)) ||
    // Only a whole listed word: "por noite" begins like one.
    split.joined.some((word) => list.x.has(word) || list.s.includes(word)) ||
    // "a little room" holds one from the middle of a word on, and "it'll erase" begins like a listed word.
    list.i.some((infix) => !list.x.has(infix) && split.tails.some((tail) => tail.startsWith(infix))) ||
    list.phrases.some((phrase) => split.padded.includes(phrase))
  );
}

/** A drawn-out letter may stand for one or for two. */
function exactHit(key: string): boolean {
  const { exact, safe } = tables();
  const drawnOut = /(.)\1{2,}/g;
  return !safe.has(key) && [key, key.replace(drawnOut, '$1$1'), key.replace(drawnOut, '$1')].some((v) => exact.has(v));
}

function maskSafeWords(text: string): string {
  return text.replace(TOKEN, (token) => (tables().safe.has(strictKey(token)) ? 'ok' : token));
}

function hasForbiddenWord(text: string): boolean {
  if (text.match(EXACT_TOKEN)?.some((token) => exactHit(strictKey(token)))) return true;
  const split = splitWords(maskSafeWords(text));
  return tables().lists.some((list) => splitHit(split, list));
}

function reasonFor(text: string): string {
  if (hasContact(text)) return BLOCK_REASONS.contact;
  return hasForbiddenWord(text) ? BLOCK_REASONS.word : '';
}

/** Why the text may not be used, in pt-BR, or the empty text when it may. It never says which word it found. */
export function chatBlockReason(value: unknown): string {
  const text = cleanChatText(String(value ?? ''));
  const unjoined = text.replace(CAMEL_JOIN, '$1 $2');
  return (unjoined !== text && reasonFor(unjoined)) || reasonFor(text);
}
