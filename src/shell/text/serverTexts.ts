/**
 * The server speaks pt-BR. An object that it sends says in its `i18n` member how to say the same in another language,
 * and is rewritten here before any screen sees it. Every answer is plain text: markup takes it through `html`.
 */
import { asRecord, isRecord, type RawRecord } from '@/base/fields';
import { LANGS } from '@/base/languages';
import { localClock, localMoment } from './brasiliaTime';
import { dataText } from './dataTexts';
import { fmtNumber } from './formats';
import { activeLang, registerTexts, type TextKey, type TextParams, tr, unfilledText } from './texts';

registerTexts({
  'srvw.gold': '{n} de ouro',
  'srvw.gems': { one: '{n} diamante', other: '{n} diamantes' },
});

const MOST = { depth: 6, remembered: 300 } as const;
/** Where the text of an object stands whose `i18n` is just a reason. */
const TEXT_MEMBERS = ['error', 'text', 'msg', 'message'];

/** `{name}`, `{name@brt}` or `{@brt:5 20:00}`, and a full stop that follows it. */
const PLACEHOLDER = /\{(\w*)(?:@(\w+))?(?::([^{}]*))?\}(\.?)/g;
const GROUPED = /^\d{1,3}(\.\d{3})+$/;
const DECIMAL = /^\d+,\d+$/;
const AMOUNT = /^(\d+|\d{1,3}(?:\.\d{3})+) (de ouro|diamantes?)$/;

/** The server's own words, by their translation. */
const originals = new Map<string, string>();

/** Translates a whole answer in place. */
export function trServerPayload<Payload>(payload: Payload): Payload {
  if (activeLang() !== 'pt-BR') walk(payload, 0);
  return payload;
}

function walk(value: unknown, depth: number): void {
  if (typeof value !== 'object' || value === null || depth > MOST.depth) return;
  trServerObject(value);
  for (const [member, inner] of Object.entries(value)) {
    if (member !== 'i18n') walk(inner, depth + 1);
  }
}

/**
 * Translates one object in place. Its `i18n` is a reason (a key, or a key and its parameters), a reason for each of
 * several members (a list of reasons for a list of texts), or the members themselves in each language.
 */
export function trServerObject<Message>(message: Message): Message {
  if (activeLang() === 'pt-BR' || !isRecord(message) || !message.i18n) return message;
  const { i18n } = message;
  if (!isRecord(i18n)) {
    const member = TEXT_MEMBERS.find((name) => typeof message[name] === 'string');
    if (member) takeReasons(message, { [member]: i18n });
  } else if (LANGS.some((lang) => Object.hasOwn(i18n, lang))) {
    takeMembers(message, asRecord(i18n[activeLang()]));
  } else {
    takeReasons(message, i18n);
  }
  return message;
}

function takeReasons(message: Record<string, unknown>, reasons: RawRecord): void {
  for (const [member, reason] of Object.entries(reasons)) {
    const text = message[member];
    if (typeof text === 'string') message[member] = trServerReason(text, reason);
    else if (Array.isArray(text) && Array.isArray(reason)) {
      message[member] = text.map((each, i) => (typeof each === 'string' ? trServerReason(each, reason[i]) : each));
    }
  }
}

/** Only a text takes the place of a text, and a list that of a list. */
function takeMembers(message: Record<string, unknown>, members: RawRecord): void {
  for (const [member, translation] of Object.entries(members)) {
    const own = message[member];
    if (typeof own === 'string' && typeof translation === 'string') message[member] = remember(translation, own);
    else if (Array.isArray(own) && Array.isArray(translation)) message[member] = translation;
  }
}

/** The reason in the player's language, or the server's text when the game has no words for it. */
export function trServerReason(text: string, reason?: unknown): string {
  return remember(serverReasonText(reason) ?? text, text);
}

function remember(translation: string, original: string): string {
  if (translation !== original) originals.set(translation, original);
  const [oldest] = originals.keys();
  if (originals.size > MOST.remembered) originals.delete(oldest);
  return translation;
}

/** What the server itself said, for code that knows a message by its wording. */
export function srvOriginal(text: string | null = ''): string {
  return originals.get(text ?? '') ?? text ?? '';
}

/** Null when the game has no words for it, or has newer ones that name a value which an old letter does not have. */
export function serverReasonText(reason: unknown): string | null {
  const [name, rawParams] = Array.isArray(reason) ? reason : [reason];
  if (typeof name !== 'string' || !name) return null;
  const key = `srv.${name}`;
  const params = asRecord(rawParams);
  const text = unfilledText(key, params.n);
  const lacksValue = [...text.matchAll(PLACEHOLDER)].some(([, value]) => value && !(value in params));
  return text === key || lacksValue ? null : fillLocally(text, params);
}

/** `tr` for a text that names a time in Brasília as `{@brt:20:00}` or, with its weekday, `{@brt:5 20:00}`. */
export function trBrt(key: TextKey, params?: TextParams): string {
  return fillLocally(tr(key, params), {});
}

function fillLocally(text: string, params: RawRecord): string {
  return text.replace(PLACEHOLDER, (whole, name: string, format?: string, argument = '', stop = '') => {
    const value = name ? localParam(params, name, format) : format === 'brt' ? localClock(argument) : null;
    if (value === null) return whole;
    // "8:00 p.m." already ends the sentence.
    return value.endsWith('.') ? value : value + stop;
  });
}

/** A list holds one of the game's own words. */
function localParam(params: RawRecord, name: string, format?: string): string | null {
  if (!(name in params)) return null;
  const value = params[name];
  if (Array.isArray(value)) return dataText(String(value));
  const text = typeof value === 'string' || typeof value === 'number' ? String(value) : '';
  return format === 'brt' ? localMoment(text) : localValue(text);
}

const localNumber = (text: string): string => fmtNumber(Number(text.replaceAll('.', '').replace(',', '.')));

/** "1.500", "2,5" and "2.000 diamantes" as the player writes them; anything else as it is. */
export function localValue(text: string): string {
  if (GROUPED.test(text) || DECIMAL.test(text)) return localNumber(text);
  const [, amount, currency] = text.match(AMOUNT) ?? [];
  return amount ? tr(currency === 'de ouro' ? 'srvw.gold' : 'srvw.gems', { n: localNumber(amount) }) : text;
}
