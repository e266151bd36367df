/**
 * Turns what the streamer's desktop tool tells of a live into the game's own events. Its versions place the same value
 * in different spots, so each value has a list of places. Nothing but the values read here leaves the streamer's computer.
 */
import { asRecord, isFiniteNumber, isRecord, type RawRecord } from '@/base/fields';
import { clamp } from '@/base/maths';
import { STREAM_BOUNDS, STREAM_KINDS, type StreamEvent, type StreamKind } from '@/site/stream/streamProtocol';

export const TIKFINITY_URL = 'ws://localhost:21213/';
/** What this source tells of. */
export const TIKFINITY_CAPS: readonly StreamKind[] = STREAM_KINDS;

/**
 * A map, not an object, so that a message named `constructor` finds nothing. Its keys are
 * `unknown` because the event's name comes unchecked.
 */
const EVENT_KIND: ReadonlyMap<unknown, StreamKind> = new Map([
  ['gift', 'gift'],
  ['like', 'like'],
  ['follow', 'follow'],
  ['share', 'share'],
  ['subscribe', 'sub'],
  ['chat', 'chat'],
]);

/**
 * The order is the precedence, and a dot steps into a nested record. A viewer without a numeric id
 * falls back to the handle.
 */
const PLACES = {
  userId: ['userId', 'user.userId', 'user.id', 'uniqueId', 'user.uniqueId'],
  handle: ['uniqueId', 'user.uniqueId'],
  name: ['nickname', 'user.nickname'],
  messageId: ['msgId', 'common.msgId', 'event.msgId'],
  createdAt: ['createTime', 'common.createTime', 'timestamp'],
  giftId: ['giftId', 'gift.id', 'giftDetails.id', 'gift_id'],
  count: ['repeatCount', 'gift.repeatCount', 'repeat_count'],
  giftType: ['giftType', 'giftDetails.giftType', 'gift.giftType', 'gift.gift_type'],
  end: ['repeatEnd', 'gift.repeatEnd', 'repeat_end'],
  giftName: ['giftName', 'giftDetails.giftName', 'gift.name', 'extendedGiftInfo.name'],
  diamonds: ['diamondCount', 'giftDetails.diamondCount', 'gift.diamondCount', 'extendedGiftInfo.diamond_count'],
  likes: ['likeCount', 'count'],
  allLikes: ['totalLikeCount', 'total'],
  comment: ['comment', 'content', 'text'],
} as const satisfies Record<string, readonly string[]>;

type Place = keyof typeof PLACES;

const LONGEST = { message: 65_536, messageId: 60 } as const;
/**
 * A creation time below this is taken for seconds.
 */
const FIRST_MILLISECONDS = 1e12;
/** Without a creation time, two deliveries within one such step are the same event. */
const SAME_STEP_MS = { usual: 250, rare: 1000 } as const;
const NOT_IN_ID = /[^A-Za-z0-9_.:-]/g;

/**
 * 0 and false count as present; an empty string lets the search go on to the next place.
 */
const isPresent = (value: unknown) => value !== undefined && value !== null && value !== '';

/** The first place that holds something. Only a record's own fields count. */
function pick(data: RawRecord, place: Place): unknown {
  // Walks "gift.id" as `data.gift`, then `id`. Where a step is no record the result is undefined,
  // and nothing throws.
  const valueAt = (path: string) =>
    path.split('.').reduce<unknown>((value, key) => (isRecord(value) ? asRecord(value)[key] : undefined), data);
  return PLACES[place].map(valueAt).find(isPresent);
}

function num(data: RawRecord, place: Place): number | undefined {
  const value = pick(data, place);
  // A blank string stays a string and is turned down below, since `Number` would make it 0. A
  // boolean is not converted either.
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  return isFiniteNumber(number) ? number : undefined;
}

const whole = (data: RawRecord, place: Place, missing: number) => Math.floor(num(data, place) ?? missing);

/**
 * Anything but a string or a number, such as a nested record, gives an empty text.
 */
function text(data: RawRecord, place: Place, longest: number): string {
  const value = pick(data, place);
  return typeof value === 'string' || typeof value === 'number' ? String(value).slice(0, longest) : '';
}

function bool(data: RawRecord, place: Place): boolean {
  // The cast only satisfies the compiler. The comparison is strict, so "false", 0 and a missing
  // value all give false.
  return [true, 1, '1', 'true'].includes(pick(data, place) as string);
}

function createdAt(data: RawRecord): number | undefined {
  const time = num(data, 'createdAt');
  return time !== undefined && time < FIRST_MILLISECONDS ? time * 1000 : time;
}

function readMessage(raw: unknown): RawRecord | null {
  if (typeof raw !== 'string') return isRecord(raw) ? asRecord(raw) : null;
  // Checked before parsing, so that an oversized message costs no work.
  if (raw.length > LONGEST.message) return null;
  try {
    const message: unknown = JSON.parse(raw);
    return isRecord(message) ? asRecord(message) : null;
  } catch {
    return null;
  }
}

function readGift(data: RawRecord) {
  const id = num(data, 'giftId');
  if (id === undefined) return null;
  // -1 stands for unknown: the field is then left out, while a true 0 is kept.
  const diamonds = whole(data, 'diamonds', -1);
  return {
    id: Math.floor(id),
    name: text(data, 'giftName', STREAM_BOUNDS.giftName),
    type: whole(data, 'giftType', 0),
    count: clamp(whole(data, 'count', 1), 1, STREAM_BOUNDS.count),
    end: bool(data, 'end'),
    ...(diamonds >= 0 && { diamonds }),
  };
}

/**
 * @param raw a message as text, or parsed
 * @param now by the server's clock
 * @returns null for what the game has no use for, or cannot use
 */
export function fromTikfinity(raw: unknown, now = Date.now()): StreamEvent | null {
  const message = readMessage(raw);
  const kind = EVENT_KIND.get(message?.event);
  if (!message || !kind || !isRecord(message.data)) return null;
  const data = asRecord(message.data);
  // Cut first and cleaned afterwards. An id with no usable character leaves nobody to credit, so
  // the event is dropped.
  const userId = text(data, 'userId', STREAM_BOUNDS.userId).replace(NOT_IN_ID, '');
  if (!userId) return null;

  const messageId = text(data, 'messageId', LONGEST.messageId);
  const created = createdAt(data);
  // Either a creation time in milliseconds or the number of a 250 ms step. At 1700000000100 and at
  // 1700000000249 that is 6800000000; one millisecond later it is 6800000001.
  const time = created ?? Math.floor(now / SAME_STEP_MS.usual);
  const common = {
    src: 'tikfinity' as const,
    at: now,
    user: {
      id: userId,
      handle: text(data, 'handle', STREAM_BOUNDS.handle),
      name: text(data, 'name', STREAM_BOUNDS.name),
    },
  };
  // The tool's own message id wins. Otherwise the parts make the key, such as
  // "g:abc:12:100000:1:6800000000".
  const idOr = (...parts: (string | number)[]) => (messageId ? `m:${messageId}` : parts.join(':'));

  if (kind === 'gift') {
    const gift = readGift(data);
    if (!gift) return null;
    // Count and end belong to the key, or the steps of one combo with the same creation time would
    // share an id.
    return { ...common, id: idOr('g', userId, gift.id, gift.count, Number(gift.end), time), kind, gift };
  }
  if (kind === 'like') {
    const delta = Math.max(0, whole(data, 'likes', 0));
    const total = Math.max(0, whole(data, 'allLikes', 0));
    // One of the two is enough: a message with only the total still passes, with a delta of 0.
    // Negative numbers have become 0 by now.
    if (delta === 0 && total === 0) return null;
    const likes = { delta: Math.min(delta, STREAM_BOUNDS.count), total };
    return { ...common, id: idOr('l', userId, total, delta, time), kind, likes };
  }
  if (kind === 'chat') {
    const comment = text(data, 'comment', STREAM_BOUNDS.chat);
    // Blanks alone are no comment, but the text itself is passed on untrimmed. Its length helps to
    // tell apart two comments of one viewer within the same step.
    return comment.trim() ? { ...common, id: idOr('c', userId, time, comment.length), kind, text: comment } : null;
  }
  // Follows, shares and subscriptions carry nothing else to tell them apart, so without a creation
  // time they use the longer step of a second.
  return { ...common, id: idOr(kind, userId, created ?? Math.floor(now / SAME_STEP_MS.rare)), kind };
}
