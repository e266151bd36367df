/** The two packs that an account is offered once: after its first race, and on the fourth day to whoever let that pass. */
import { DAY_MS } from '@/base/durations';
import { serverNow } from '@/base/serverClock';
import type { OwnedList } from '@/cars/owned/ownedItems';

export interface PackOffer {
  /** The shop's entry. */
  item: 'starter' | 'comeback';
  ends: number;
}

/** From when until when each is on offer, in days after the first race. */
export const PACK_DAYS = { starter: [0, 1], comeback: [3, 4] } as const;

/** @param start when the first of them was first offered */
export function packOffer(start: number, owned: OwnedList, now = serverNow()): PackOffer | null {
  if (owned.includes('starter')) return null;
  const after = (days: number) => start + days * DAY_MS;
  const [backFrom, backUntil] = PACK_DAYS.comeback;
  const isBack = now > after(backFrom) && now < after(backUntil) && !owned.includes('comeback');
  const item = isBack ? 'comeback' : 'starter';
  const ends = after(PACK_DAYS[item][1]);
  return ends > now ? { item, ends } : null;
}
