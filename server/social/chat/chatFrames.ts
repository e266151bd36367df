// What the game and the chat say to each other, on one socket a channel. The game imports only the types.
import * as v from 'valibot';
import { type CallState, type ChatMessage, type ChatSelf, REPORT_WHYS } from '@/social/chat/chatRecords';
import { nameField, text, wholeNumber } from '../../http/fields';
import { frame, RACE_MODES } from '../../online/frames/clientFrames';
import { frameKinds } from '../../sockets/service';

/** Longer than a line may be, so that one that is too long gets an answer and is not merely dropped. */
const LONGEST_TYPED = 2000;
/** The letters of base64 in the largest picture that the game sends. */
const PICTURE_LETTERS = Math.ceil(199_680 / 3) * 4;
/** What a frame may hold beside a picture. */
const WORDS_LETTERS = 8 * 1024;
export const MOST_LETTERS = { frame: WORDS_LETTERS, withPicture: WORDS_LETTERS + PICTURE_LETTERS } as const;
/** No line holds more: each takes an @, three letters and a blank. */
const MOST_NAMED = 28;

export const messageIdField = v.pipe(v.string(), v.regex(/^[0-9a-z]{1,24}$/));
/** Where a convoy wants to go; as a party's leader picks it. */
const destination = v.picklist(['free', 'private', 'ranked', 'classic', 'race', '', ...RACE_MODES]);
const cid = text(32);
const code = v.pipe(v.string(), v.regex(/^[0-9A-Z]{6}$/));

const chatFrame = v.variant('t', [
  frame('auth', {
    token: text(128),
    /** Of a conversation, the friend's name. */
    w: v.optional(nameField),
    tv: v.optional(v.number()),
  }),
  frame('ping', {}),
  frame('reauth', {}),
  frame('say', {
    text: text(LONGEST_TYPED),
    cid,
    replyTo: v.optional(messageIdField),
    /** The players whom the text names. */
    mn: v.optional(v.pipe(v.array(nameField), v.maxLength(MOST_NAMED)), []),
    /** A staff picture as base64. */
    img: v.optional(text(PICTURE_LETTERS)),
    /** The language of the text. */
    lg: v.optional(v.picklist(['pt', 'en', 'es'])),
  }),
  /** Calls to a party, a queue and a convoy; and the end of a queue's. */
  frame('party', { code, mode: v.optional(destination, ''), size: v.optional(wholeNumber(0, 16)), cid }),
  frame('queue', { mode: v.picklist(RACE_MODES), size: wholeNumber(1, 16), n: v.optional(wholeNumber(0, 16)), cid }),
  frame('comboio', { code, mode: v.optional(destination, ''), cid }),
  frame('qdone', { id: messageIdField }),
  frame('tr', { id: messageIdField, to: v.picklist(['pt', 'en', 'es']) }),
  frame('img', { id: messageIdField }),
  frame('report', { id: messageIdField, why: v.picklist(REPORT_WHYS) }),
  frame('block', { name: nameField }),
  frame('unblock', { name: nameField }),
]);

export const CHAT_FRAMES = frameKinds(chatFrame, { say: MOST_LETTERS.withPicture });

/** As the game writes it. */
export type ChatClientFrame = v.InferInput<typeof chatFrame>;

export type HeardInChat<Type extends ChatClientFrame['t'] = ChatClientFrame['t']> = Extract<
  v.InferOutput<typeof chatFrame>,
  { t: Type }
>;

interface Frames {
  /** The latest lines, the oldest first, pictures without their data; the pause between two lines; who is there. */
  hello: { me: ChatSelf; hist: ChatMessage[]; slow: number; online: number };
  me: { me: ChatSelf };
  pong: unknown;
  msg: { m: ChatMessage };
  /** With the id of the new line or card. */
  ok: { cid: string; id: string };
  /** `wait` tells when the next convoy may be called, `terms` that they must be accepted first. */
  err: { cid?: string; error: string; wait?: number; terms?: 1; i18n?: unknown };
  del: { id: string };
  /** All lines of that player. */
  purge: { n: string };
  slow: { ms: number };
  online: { n: number };
  mute: { until: number; error?: string; i18n?: unknown };
  /** The channel is closed to this player. */
  denied: { error: string; i18n?: unknown };
  mention: { from: string; bc?: ChatMessage['bc'] };
  /** How many have claimed that giveaway. */
  drop: { id: string; c: number };
  /** The card of a call to a party is over at `exp`. */
  pc: { id: string; exp: number };
  /** The card of a call to a queue as it is now. */
  fq: { id: string; n?: number; done?: boolean };
  /** The card of a call to a convoy as it is now. */
  cb: { id: string; n: number; max: number; st: CallState };
  /** A line's translation (`x`), or why there is none. */
  tr: { id: string; to: string; x?: string; why?: 'off' | 'rate' | 'fail' };
  reported: { ok: boolean; error?: string; i18n?: unknown };
  img: { id: string; data?: string; error?: string; i18n?: unknown };
}

export type ChatServerFrame<Type extends keyof Frames = keyof Frames> = { [T in Type]: { t: T } & Frames[T] }[Type];
