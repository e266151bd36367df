/** What viewers do, as the race takes it: the one table from their acts to what these set off, and to the live's goal. */
import { asRecord, isOneOf, numberIn, type RawRecord, textOr } from '@/base/fields';
import type { StreamEffect } from '@/site/stream/overlay/effectLooks';
import { STREAM_BOUNDS, STREAM_KINDS, type StreamKind, viewerLabel } from '@/site/stream/streamProtocol';

interface ActRule {
  effect: StreamEffect;
  /** So many of them set it off once. */
  per: number;
  /** What each adds to the goal; a gift, for each diamond that it costs. */
  points: number;
}

const RULES: Readonly<Record<StreamKind, ActRule>> = {
  gift: { effect: 'policia', per: 1, points: 10 },
  like: { effect: 'galaxia', per: 50, points: 1 },
  share: { effect: 'rastro-neon', per: 1, points: 10 },
  sub: { effect: 'fogos', per: 1, points: 200 },
  follow: { effect: 'viewer', per: 1, points: 10 },
  chat: { effect: 'viewer', per: 1, points: 0 },
};
const DEAR_GIFT = { fromDiamonds: 50, effect: 'heli' } as const;

export interface ViewerAct {
  kind: StreamKind;
  who: string;
  /** How many more of them there are now. */
  n: number;
  /** The length of the streak that it belongs to, or 0. */
  streak: number;
  /** The price of one, for a gift. */
  diamonds: number;
  /** The streamer tries out the bridge. */
  isTest: boolean;
}

/** The acts that the server has told. Whatever is none is left out. */
export function readActs(list: unknown): ViewerAct[] {
  return Array.isArray(list) ? list.map(asRecord).flatMap(readAct) : [];
}

function readAct(raw: RawRecord): ViewerAct[] {
  const { kind, src, user, gift } = raw;
  if (!isOneOf(kind, STREAM_KINDS)) return [];
  const { handle, name } = asRecord(user);
  const count = (value: unknown, least: number) => Math.floor(numberIn(value, least, STREAM_BOUNDS.count, least));
  const who = viewerLabel({
    id: '',
    handle: textOr(handle, STREAM_BOUNDS.handle, ''),
    name: textOr(name, STREAM_BOUNDS.name, ''),
  });
  const diamonds = kind === 'gift' ? count(asRecord(gift).diamonds, 1) : 0;
  return [{ kind, who, n: count(raw.n, 1), streak: count(raw.streak, 0), diamonds, isTest: src === 'simulado' }];
}

export function effectOf({ kind, diamonds }: ViewerAct): StreamEffect {
  return diamonds >= DEAR_GIFT.fromDiamonds ? DEAR_GIFT.effect : RULES[kind].effect;
}

/** How many of its kind it takes. */
export function neededFor({ kind }: ViewerAct): number {
  return RULES[kind].per;
}

/** A test moves no goal. */
export function pointsOf({ kind, n, diamonds, isTest }: ViewerAct): number {
  return isTest ? 0 : RULES[kind].points * n * Math.max(1, diamonds);
}
