/**
 * What a live stream's bridge, its overlay, the streamer's game and the server tell each other. The bridge sends what
 * viewers do, the game what came of it, and the overlay shows that. All of them name a thing as it is named here.
 */
import { MINUTE_MS, SECOND_MS } from '@/base/durations';
import { clamp } from '@/base/maths';

export const STREAM_KINDS = ['gift', 'like', 'follow', 'share', 'sub', 'chat'] as const;
export type StreamKind = (typeof STREAM_KINDS)[number];

/** The longest texts, in characters, and the highest counts. */
export const STREAM_BOUNDS = Object.freeze({
  eventId: 200,
  userId: 40,
  handle: 32,
  name: 40,
  giftName: 32,
  chat: 60,
  count: 100_000,
  token: 128,
  eventsInFrame: 20,
  tier: 6,
  alertWho: 40,
  alertWhat: 90,
  badge: 12,
});

/** How long a pairing code is good, and a streak stands in the overlay. */
export const PAIRING_CODE_MS = 5 * MINUTE_MS;
export const STREAK_SHOWN_MS = 6 * SECOND_MS;

export interface StreamUser {
  id: string;
  handle: string;
  name: string;
}

export interface StreamGift {
  id: number;
  name: string;
  /** 1: sent in a streak. */
  type: number;
  /** Within a streak the sum so far, not what has been added. */
  count: number;
  /** The streak is over. */
  end: boolean;
  diamonds?: number;
}

interface EventBase {
  /** Every delivery of one event has the same id. */
  id: string;
  /** A "simulado" is a test of the streamer's own, and is shown as one. */
  src: 'tikfinity' | 'simulado';
  /** By the server's clock. */
  at: number;
  user: StreamUser;
}

export type StreamEvent = EventBase &
  (
    | { kind: 'gift'; gift: StreamGift }
    | { kind: 'like'; likes: { delta: number; total: number } }
    | { kind: 'chat'; text: string }
    | { kind: 'follow' | 'share' | 'sub' }
  );

/** An event as the game gets it: never twice. */
export type CountedEvent = StreamEvent & {
  /** How many it adds: gifts or likes that nobody has counted yet, and 1 for every other kind. */
  n: number;
  /** The length of the viewer's streak of this gift, itself included. 0 when it belongs to none. */
  streak: number;
};

export interface OverlayGoal {
  id: string;
  name: string;
  have: number;
  need: number;
  /** Collecting; its event is running in the game; any other text: over. */
  phase: string;
  /** How long its event lasts, in seconds. */
  dur: number;
}

export interface OverlayAlert {
  /** Grows with each alert of a session. */
  k: number;
  /** Of the effect, such as "galaxia" or "rastro-neon". */
  key: string;
  /** Two colours, as #rrggbb. */
  a: string;
  b: string;
  who: string;
  what: string;
  /** Short, such as "x5", or empty. */
  badge: string;
  tier: number;
  /** A goal that was reached. */
  big: boolean;
}

export interface OverlayState {
  goal?: OverlayGoal | null;
  top?: { label: string; n: number }[];
  streak?: { who: string; n: number; tier: number } | null;
  alerts?: OverlayAlert[];
  paused?: boolean;
}

export type StreamRole = 'bridge' | 'overlay' | 'game';

/** What the server learns. The game alone sends "show": what changed on the overlay, with the newest alerts. */
export type StreamClientFrame =
  /** `re`: it comes back by itself, after a lost connection. */
  | { t: 'hello'; role: StreamRole; token: string; re?: 1 }
  | { t: 'ping' }
  | { t: 'tf'; on: boolean }
  | { t: 'ev'; list: StreamEvent[] }
  | { t: 'show'; goal?: OverlayGoal | null; paused?: boolean; alerts?: Omit<OverlayAlert, 'k'>[] };

/** What the server says. "st" and "ev" go to the game, "ov" to the overlays. */
export type StreamServerFrame =
  /** A game that was loaded anew goes on with the goal that it had reached. */
  | { t: 'ok'; now: number; goal?: OverlayGoal | null }
  | { t: 'pong' }
  | { t: 'closed' }
  | { t: 'ov'; d: OverlayState }
  | { t: 'ev'; list: CountedEvent[] }
  | { t: 'st'; bridge: boolean; tf: boolean; overlays: number };

export const CLOSE_CODES = Object.freeze({
  /** Another bridge, or another tab of the game, has taken its place. */
  replaced: 4001,
  unpaired: 4003,
  ended: 4004,
  refused: 4401,
  unknown: 4404,
});

/** After these a page connects no more by itself. An overlay has no rival, so it comes back after "replaced". */
export const LAST_CODES: Readonly<Record<StreamRole, readonly number[]>> = Object.freeze({
  bridge: Object.values(CLOSE_CODES),
  game: Object.values(CLOSE_CODES),
  overlay: Object.values(CLOSE_CODES).filter((code) => code !== CLOSE_CODES.replaced),
});

/** From how many gifts on a streak is of tier 1, 2, …. */
const STREAK_TIERS = [2, 5, 10, 25, 50, 100] as const;

export function streakTier(length: number): number {
  return STREAK_TIERS.filter((from) => length >= from).length;
}

/** A tier from outside. */
export function tierOf(value: unknown): number {
  return clamp(Math.trunc(Number(value)) || 0, 0, STREAM_BOUNDS.tier);
}

/** How a viewer is named to people. */
export function viewerLabel({ handle, name }: StreamUser): string {
  return handle ? `@${handle}` : name || 'alguém';
}

export const SESSION_ID = /^[0-9a-f]{16}$/;

/** @param server its address for HTTP calls */
export function streamAddress(server: string, sid: string): string {
  return `${server.replace(/^http/, 'ws')}/streamer?s=${sid}`;
}

/** The pages of a stream. What opens a session stands behind the #, which no server and no log gets to see. */
export function bridgeLink(site: string, code: string): string {
  return new URL(`ponte/#c=${code}`, site).href;
}

export function overlayLink(site: string, sid: string, token: string): string {
  return new URL(`ponte/overlay.html#s=${sid}&k=${token}`, site).href;
}
