/** Reads what the chat's server sends: the one door through which other players' words come in. */
import { validCountry } from '@/account/names/countryCodes';
import { isRecord, numberIn, oneOf, type RawRecord, textOr } from '@/base/fields';
import {
  listOf,
  numberOf,
  optionalNumber,
  optionalRecord,
  recordsOf,
  sentenceOf,
  wordOf,
} from '@/online/relay/frameFields';
import type { ChatServerFrame } from '../../../server/social/chat/chatFrames';
import type { CallState, ChatAuthor, ChatMessage, ChatSelf } from './chatRecords';
import { readDrop } from './readDrop';

/** What a channel's owner hears of. */
export type ChatFrame = Exclude<ChatServerFrame, { t: 'pong' }>;
/**
 * A reader takes the raw frame and returns its fields without `t`, which readChatFrame puts back,
 * or null when the frame is of no use. Tying the result to `Type` makes the compiler refuse a
 * reader that builds another frame's fields.
 */
type FrameReader<Type extends ChatFrame['t']> = (raw: RawRecord) => Omit<Extract<ChatFrame, { t: Type }>, 't'> | null;

/**
 * Upper limits for what one frame may bring: `history` and `mentions` count entries, `letters` and
 * `base64` count characters. The limit for letters lies far above the 140 of LONGEST_LINE.
 */
const MOST = { history: 200, mentions: 10, letters: 2000, base64: 300_000 } as const;
const PODIUM = 3;
export const CHAT_LANGS = ['pt', 'en', 'es'] as const;
export const IMAGE_TYPES = ['image/webp', 'image/jpeg', 'image/png'] as const;
/**
 * Exactly six digits or capital letters: "AB12CD" passes, "ab12cd" and "AB12C" do not.
 */
const CARD_CODE = /^[0-9A-Z]{6}$/;
const CALL_STATES: readonly CallState[] = ['open', 'go', 'end', 'full'];

/**
 * Makes an empty word undefined, so that an optional field has one way of being absent and not
 * two.
 */
const optionalWord = (value: unknown): string | undefined => wordOf(value) || undefined;
/**
 * A malformed code becomes an empty string while the rest of its card is kept, so an empty code
 * has to be expected wherever a party's card is used.
 */
const codeOf = (value: unknown): string => (CARD_CODE.test(wordOf(value)) ? wordOf(value) : '');

const readClan = (value: unknown) => optionalRecord(value, ({ t, c }) => ({ t: wordOf(t), c: wordOf(c) }));

/**
 * Refuses nothing: fields that are missing or malformed fall back one by one. Both readSelf and
 * readMessage spread the result, so a field added here reaches the player's own standing as well
 * as each message.
 */
function readAuthor({ n, g, gt, r, tg, cl, cc }: RawRecord): ChatAuthor {
  return {
    n: wordOf(n),
    g: Boolean(g),
    gt: Boolean(gt),
    r: optionalWord(r),
    tg: optionalWord(tg),
    cl: readClan(cl),
    cc: validCountry(cc) || undefined,
  };
}

/**
 * Null only when the value is no record. `post` and `md` grant rights and therefore must be
 * exactly true; a 1 or a "true" counts as no. The flags for looks, such as `g`, take any truthy
 * value.
 */
export function readSelf(value: unknown): ChatSelf | null {
  if (!isRecord(value)) return null;
  const { post, why, mute, md } = value;
  return {
    ...readAuthor(value),
    post: post === true,
    why: sentenceOf(why),
    mute: numberOf(mute),
    md: md === true,
  };
}

/** Null for what is no message. */
export function readMessage(value: unknown): ChatMessage | null {
  if (!isRecord(value)) return null;
  const raw = value;
  const id = wordOf(raw.id);
  // The id is the one field that a message cannot do without. Everything else has a fallback, so
  // an unknown `k`, for example, turns into a plain text.
  if (!id) return null;
  return {
    ...readAuthor(raw),
    id,
    at: numberOf(raw.at),
    x: textOr(raw.x, MOST.letters, ''),
    k: oneOf(raw.k, ['t', 'p', 'q', 'c', 'd'], 't'),
    pd: numberIn(raw.pd, 0, PODIUM, 0),
    inf: Boolean(raw.inf),
    approved: Boolean(raw.approved),
    lg: oneOf(raw.lg, CHAT_LANGS, undefined),
    bc: oneOf(raw.bc, ['all', 'here'], undefined),
    mn: recordsOf(raw.mn, MOST.mentions).map(({ n, tg, cl }) => ({
      n: wordOf(n),
      tg: optionalWord(tg),
      cl: readClan(cl),
    })),
    q: optionalRecord(raw.q, (q) => ({ id: wordOf(q.id), n: wordOf(q.n), x: sentenceOf(q.x), del: Boolean(q.del) })),
    im: optionalRecord(raw.im, ({ w, h, mime, data }) => ({
      w: numberIn(w, 1, 10_000, 1),
      h: numberIn(h, 1, 10_000, 1),
      mime: oneOf(mime, IMAGE_TYPES, IMAGE_TYPES[0]),
      data: textOr(data, MOST.base64, '') || undefined,
    })),
    ...readCards(raw),
  };
}

/**
 * Reads the four cards whatever `k` says, so `k` alone does not prove that the matching card is
 * there.
 */
function readCards({ p, fq, cb, d }: RawRecord): Pick<ChatMessage, 'p' | 'fq' | 'cb' | 'd'> {
  return {
    p: optionalRecord(p, ({ code, exp, mode }) => ({ code: codeOf(code), exp: numberOf(exp), mode: wordOf(mode) })),
    fq: optionalRecord(fq, ({ mode, size, n, exp, done }) => ({
      mode: wordOf(mode),
      size: numberOf(size),
      n: numberOf(n),
      exp: numberOf(exp),
      done: Boolean(done),
    })),
    cb: optionalRecord(cb, (call) => ({ ...readConvoy(call), mode: wordOf(call.mode), exp: numberOf(call.exp) })),
    d: optionalRecord(d, readDrop),
  };
}

/**
 * Shared by the card in a message and the `cb` frame, so that both read a convoy's numbers and
 * state alike. An unknown state counts as 'open'.
 */
const readConvoy = ({ n, max, st }: RawRecord) => ({
  n: numberOf(n),
  max: numberOf(max),
  st: oneOf(st, CALL_STATES, 'open'),
});

/**
 * The mapped type demands one reader for each frame type, so a type added to ChatServerFrame does
 * not compile until it has its reader here. Fields that a reader does not name are dropped.
 */
const FRAMES: { readonly [Type in ChatFrame['t']]: FrameReader<Type> } = {
  hello({ me, hist, slow, online }) {
    const self = readSelf(me);
    // An unusable message is left out and the others stay: of three entries, one without an id,
    // two remain.
    const history = listOf(hist, MOST.history).flatMap((message) => readMessage(message) ?? []);
    // Without a readable `me` the whole greeting is refused, even when its history is good.
    return self && { me: self, hist: history, slow: numberOf(slow), online: numberOf(online) };
  },
  me({ me }) {
    const self = readSelf(me);
    return self && { me: self };
  },
  msg({ m }) {
    const message = readMessage(m);
    return message && { m: message };
  },
  ok: ({ cid, id }) => ({ cid: wordOf(cid), id: wordOf(id) }),
  // Any truthy `terms` becomes 1 and anything else undefined.
  err: ({ cid, error, wait, terms }) => ({
    cid: optionalWord(cid),
    error: sentenceOf(error),
    wait: optionalNumber(wait),
    terms: terms ? 1 : undefined,
  }),
  del: ({ id }) => ({ id: wordOf(id) }),
  purge: ({ n }) => ({ n: wordOf(n) }),
  slow: ({ ms }) => ({ ms: numberOf(ms) }),
  online: ({ n }) => ({ n: numberOf(n) }),
  mute: ({ until, error }) => ({ until: numberOf(until), error: sentenceOf(error) }),
  denied: ({ error }) => ({ error: sentenceOf(error) }),
  mention: ({ from, bc }) => ({ from: wordOf(from), bc: oneOf(bc, ['all', 'here'], undefined) }),
  drop: ({ id, c }) => ({ id: wordOf(id), c: numberOf(c) }),
  pc: ({ id, exp }) => ({ id: wordOf(id), exp: numberOf(exp) }),
  fq: ({ id, n, done }) => ({ id: wordOf(id), n: optionalNumber(n), done: Boolean(done) }),
  cb: (raw) => ({ id: wordOf(raw.id), ...readConvoy(raw) }),
  tr: ({ id, to, x, why }) => ({
    id: wordOf(id),
    to: wordOf(to),
    x: textOr(x, MOST.letters, '') || undefined,
    why: oneOf(why, ['off', 'rate', 'fail'], undefined),
  }),
  reported: ({ ok, error }) => ({ ok: ok === true, error: sentenceOf(error) }),
  img: ({ id, data, error }) => ({
    id: wordOf(id),
    data: textOr(data, MOST.base64, '') || undefined,
    error: sentenceOf(error) || undefined,
  }),
};

/** Null for a frame that the game does not know, or cannot use. */
export function readChatFrame(raw: RawRecord): ChatFrame | null {
  const { t } = raw;
  // An own key is required because `t` comes from outside: with `in`, a frame called "toString"
  // would find the inherited function and run it as a reader.
  if (typeof t !== 'string' || !Object.hasOwn(FRAMES, t)) return null;
  const read = FRAMES[t as ChatFrame['t']](raw);
  // The cast is needed because the compiler cannot tie the reader that was looked up to this very
  // `t`.
  return read && ({ ...read, t } as ChatFrame);
}
