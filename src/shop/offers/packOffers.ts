/** The two packs that an account is offered once: after its first race, and on the fourth day to whoever let that pass. */
import { DAY_MS } from '@/base/durations';
import { serverNow } from '@/base/serverClock';
import type { OwnedList } from '@/cars/owned/ownedItems';

export interface PackOffer {
  /** The shop's entry. */
  item: 'starter' | 'comeback';
  ends: number;
}

const DAYS = { welcome: 1, backFrom: 3, backUntil: 4 } as const;

/** @param start when the first of them was first offered */
export function packOffer(start: number, owned: OwnedList, now = serverNow()): PackOffer | null {
  if (owned.includes('starter')) return null;
  const after = (days: number) => start + days * DAY_MS;
  const isBack = now > after(DAYS.backFrom) && now < after(DAYS.backUntil) && !owned.includes('comeback');
  const ends = after(isBack ? DAYS.backUntil : DAYS.welcome);
  return ends > now ? { item: isBack ? 'comeback' : 'starter', ends } : null;
}
