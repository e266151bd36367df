// What live modifiers pay, and how much of it; and what staff and hosts may do to a room. All amounts are here.
import { LIVE_MOD_IDS, ROOM_EFFECTS } from '@/live/liveMods';
import type { LiveEconomy, LiveModId } from '@/live/liveRecords';
import { MINUTE_MS, SECOND_MS } from '../../time/calendar';

export type LivePay = Pick<LiveEconomy, 'cur' | 'unit' | 'every' | 'cap'>;

/** Gold for each gift, which comes every so many seconds of driving; and how many of them count in a day. */
export const GIFTS: LivePay = { cur: 'gold', unit: 25, every: 12, cap: 24 };
/** Gems for every so many near misses, and how often in a day. */
export const SCRATCHES: LivePay = { cur: 'gems', unit: 1, every: 20, cap: 10 };
const NOTHING_BY_ITSELF: LivePay = { cur: 'gold', unit: 0, every: 0, cap: 0 };

/** Whatever is missing here is only a sight. */
export const LIVE_PAY: Readonly<Partial<Record<LiveModId, LivePay & { mult?: number }>>> = {
  gift_rain: GIFTS,
  gem_tavexo: SCRATCHES,
  gold_x2: { ...NOTHING_BY_ITSELF, mult: 2 },
  gold_x3: { ...NOTHING_BY_ITSELF, mult: 3 },
};

/** The gems that staff leave behind their car. */
export const TRAIL = {
  longestMs: 15 * SECOND_MS,
  gemEveryMs: 500,
  pauseMs: 30 * SECOND_MS,
  gems: 1,
  /** For one player in a day. */
  cap: 20,
} as const;

export const HAMMER = {
  /** In front of whoever drops it, who never picks it up: everybody behind them has time to see it. */
  aheadM: 150,
  pauseMs: 20 * SECOND_MS,
  tag: 'tag:ban',
} as const;

/** Items on the road. */
export const ITEM = {
  /** Whoever takes one is so close to it, along the road and across. */
  reach: { d: 12, x: 3 },
  /** For so long a car is thought to go on as it was last seen. */
  carriedMs: 2 * SECOND_MS,
  lastsMs: 3 * MINUTE_MS,
} as const;

const ALL_EFFECTS = [...ROOM_EFFECTS];
/** Gold and gems for a whole room are never a matter of one button, but for gifts, which have to be caught. */
const FOR_A_ROOM = LIVE_MOD_IDS.filter((mod) => mod === 'gift_rain' || !LIVE_PAY[mod]);

export interface RoomPowers {
  fx: string[];
  mods: LiveModId[];
  zoeira: boolean;
  /** The modifiers are this player's own event, which carries their name. */
  brand: boolean;
  atOnce: number;
  longestMs: number;
}

export const STAFF_POWERS: RoomPowers = {
  fx: ALL_EFFECTS,
  mods: FOR_A_ROOM,
  zoeira: true,
  brand: false,
  atOnce: 10,
  longestMs: 60 * MINUTE_MS,
};
/** An influencer. */
export const HOST_POWERS: RoomPowers = {
  fx: ALL_EFFECTS,
  mods: FOR_A_ROOM.filter((mod) => !LIVE_PAY[mod]),
  zoeira: false,
  brand: true,
  atOnce: 3,
  longestMs: 15 * MINUTE_MS,
};
/** Whatever was asked for. */
export const ROOM_RAIN_MS = 2 * MINUTE_MS;
export const USUAL_MINUTES = 10;
