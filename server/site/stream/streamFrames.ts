// What bridges, overlays and streamers' games may send. The bounds are those of the protocol, tested again here.
import * as v from 'valibot';
import { isHexColour } from '@/base/cssColor';
import { STREAM_BOUNDS as MOST, type StreamClientFrame, type StreamEvent } from '@/site/stream/streamProtocol';
import { text, wholeNumber } from '../../http/fields';
import { frameKinds } from '../../sockets/service';

const atLeastOne = (most: number) => v.pipe(text(most), v.minLength(1));
const whole = v.pipe(v.number(), v.integer());
const count = v.pipe(whole, v.minValue(0));
/**
 * JSON.parse turns an oversized literal such as 1e999 into Infinity, which v.number() lets
 * through, so it is stopped here.
 */
const finite = v.pipe(v.number(), v.finite());
const colour = v.custom<string>(isHexColour);

/**
 * Spread into each kind of event, so a new kind gets the same checks by spreading it too. The
 * user's id is held to word characters, dot, colon and hyphen, which keeps angle brackets and
 * spaces out.
 */
const EVENT = {
  id: atLeastOne(MOST.eventId),
  src: v.picklist(['tikfinity', 'simulado']),
  at: finite,
  user: v.object({
    id: v.pipe(v.string(), v.regex(/^[\w.:-]+$/), v.maxLength(MOST.userId)),
    handle: text(MOST.handle),
    name: text(MOST.name),
  }),
};

/**
 * The value of kind picks the one schema to test, and a kind that none of them names fails. A gift
 * without type reads as type 0, while missing diamonds stay undefined. A chat needs at least one
 * character that is not whitespace.
 */
const event: v.GenericSchema<unknown, StreamEvent> = v.variant('kind', [
  v.object({
    kind: v.literal('gift'),
    ...EVENT,
    gift: v.object({
      id: whole,
      name: text(MOST.giftName),
      type: v.optional(whole, 0),
      count: wholeNumber(1, MOST.count),
      end: v.boolean(),
      diamonds: v.optional(count),
    }),
  }),
  v.object({ kind: v.literal('like'), ...EVENT, likes: v.object({ delta: wholeNumber(0, MOST.count), total: count }) }),
  v.object({ kind: v.literal('chat'), ...EVENT, text: v.pipe(text(MOST.chat), v.regex(/\S/)) }),
  v.object({ kind: v.picklist(['follow', 'share', 'sub']), ...EVENT }),
]);

const goal = v.object({
  id: text(MOST.name),
  name: text(MOST.name),
  have: finite,
  need: finite,
  phase: text(MOST.badge),
  dur: finite,
});

const alert = v.object({
  key: v.pipe(v.string(), v.regex(/^[a-z0-9-]{1,32}$/)),
  a: colour,
  b: colour,
  who: text(MOST.alertWho),
  what: text(MOST.alertWhat),
  badge: text(MOST.badge),
  tier: wholeNumber(0, MOST.tier),
  big: v.boolean(),
});

/**
 * In show, a missing goal and a null one both pass and stay distinct, so the receiver can tell
 * them apart. One bad entry in list or alerts refuses the whole frame.
 */
const streamFrame: v.GenericSchema<unknown, StreamClientFrame> = v.variant('t', [
  v.object({
    t: v.literal('hello'),
    role: v.picklist(['bridge', 'overlay', 'game']),
    token: text(MOST.token),
    re: v.optional(v.literal(1)),
  }),
  v.object({ t: v.literal('ping') }),
  v.object({ t: v.literal('tf'), on: v.boolean() }),
  v.object({
    t: v.literal('ev'),
    list: v.pipe(v.array(event), v.minLength(1), v.maxLength(MOST.eventsInFrame)),
  }),
  v.object({
    t: v.literal('show'),
    goal: v.optional(v.nullable(goal)),
    paused: v.optional(v.boolean()),
    alerts: v.optional(v.pipe(v.array(alert), v.maxLength(MOST.eventsInFrame))),
  }),
]);

export const STREAM_FRAMES = frameKinds(streamFrame, { ev: 20_000, show: 10_000 });
