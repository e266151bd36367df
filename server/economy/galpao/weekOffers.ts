// The offers of a week as they lie in front of one account: open and the same for all, or drawn for that account and
// sealed. They are stored before anything of them is shown.
import { brasiliaDay } from '@/base/brasilia';
import { fnv1a } from '@/base/hashes';
import type { Currency } from '@/economy/currency';
import type { GalpaoOffer } from '@/economy/galpao/galpaoState';
import { weekWindow } from '@/economy/galpao/weekWindow';
import type { BackEnd } from '../../BackEnd';
import { itemHeld, soldForGold } from '../../shop/catalogue';
import { DAY_MS } from '../../time/calendar';
import { ownedItems } from '../../wallet/items';
import { drawOffers, isStillSold, type LaidOffer } from './offerDraw';

/**
 * weekOf counts back from closing time by this number, so it must equal the length of the open
 * period in weekWindow. Otherwise the week would change its name on opening.
 */
const OPEN_DAYS = 4;
const KEPT_DAYS = 30;

/**
 * The offer is stored whole, so its price and rarity stay as drawn even if the shop changes.
 * currency and paid are null until it is bought.
 */
export interface StoredOffer {
  slot: number;
  offer: LaidOffer;
  revealed: boolean;
  currency: Currency | null;
  paid: number | null;
}

/**
 * These three values together pick one set of rows; every query on the offers here filters by all
 * of them.
 */
export interface Week {
  accountId: number;
  /** The Thursday on which it opens. */
  week: string;
  sealed: boolean;
}

/**
 * Gives the same Thursday before and during the opening. On Friday 2026-10-16 at 12:00, 2.5 days
 * are left until Monday 00:00, and four days before that is 2026-10-15. On Wednesday at 23:59, one
 * minute ahead is the same date.
 */
export function weekOf(now: number): string {
  const { open, left } = weekWindow(now);
  return brasiliaDay(open ? now + left - OPEN_DAYS * DAY_MS : now + left);
}

/** Repeatable, so everybody gets the same, also after a restart. */
function settledBy(seed: string): () => number {
  // The counter is part of the hashed text, so successive calls give different numbers from one
  // seed. Dividing by 2 ** 32 brings a 32-bit hash below 1, which keeps the index in drawOffers
  // inside its group.
  let count = 0;
  return () => fnv1a(`${count++} ${seed}`) / 2 ** 32;
}

/**
 * The first request of a week draws and stores; later ones read the rows. Reading back after the
 * draw gives both cases the same form.
 */
export function offersOf(backEnd: BackEnd, week: Week): StoredOffer[] {
  const stored = storedOffers(backEnd, week);
  if (stored.length > 0) return stored;
  layOut(backEnd, week);
  return storedOffers(backEnd, week);
}

function storedOffers({ store }: BackEnd, { accountId, week, sealed }: Week): StoredOffer[] {
  return store.all`
    SELECT slot, offer, revealed, currency, paid FROM galpao_offers
    WHERE account_id = ${accountId} AND week = ${week} AND sealed = ${sealed} ORDER BY slot`;
}

function layOut(backEnd: BackEnd, { accountId, week, sealed }: Week): void {
  // Only the sealed draw looks at what the account owns. In the open one that would make the
  // offers differ between players.
  const offers = sealed
    ? drawOffers(backEnd, () => backEnd.random.fraction(), ownedItems(backEnd, accountId))
    : drawOffers(backEnd, settledBy(`corvena-galpao-${week}`));
  offers.forEach((offer, slot) => {
    backEnd.store.insert('galpao_offers', { accountId, week, sealed, slot, offer, revealed: !sealed });
  });
}

export function reveal({ store }: BackEnd, { accountId, week, sealed }: Week, slots: readonly number[]): void {
  for (const slot of slots) {
    store.run`
      UPDATE galpao_offers SET revealed = 1
      WHERE account_id = ${accountId} AND week = ${week} AND sealed = ${sealed} AND slot = ${slot}`;
  }
}

export function markBought(
  { store }: BackEnd,
  { accountId, week, sealed }: Week,
  slot: number,
  { currency, paid }: { currency: Currency; paid: number },
): void {
  store.run`
    UPDATE galpao_offers SET currency = ${currency}, paid = ${paid}
    WHERE account_id = ${accountId} AND week = ${week} AND sealed = ${sealed} AND slot = ${slot}`;
}

/** As the game shows them: a sealed one tells nothing but its slot. */
export function offerViews(backEnd: BackEnd, week: Week): GalpaoOffer[] {
  const owned = ownedItems(backEnd, week.accountId);
  return offersOf(backEnd, week).map(({ slot, offer: { gold, wasGold, ...offer }, revealed, currency, paid }) => {
    // Returning here keeps the key, name, rarity and price of a sealed offer out of the answer.
    if (!revealed) return { i: slot, rev: false };
    // The stored gold price is shown only while its kind sells for gold, so a change of that rule
    // also reaches weeks already laid out.
    const forGold = gold && soldForGold(backEnd, offer.kind ?? '') ? { gold, wasGold } : {};
    const bought = currency && paid !== null ? { bought: true, cur: currency, paid } : {};
    const gone = !isStillSold(backEnd, offer.key);
    return {
      i: slot,
      rev: true,
      ...offer,
      ...forGold,
      ...bought,
      owned: itemHeld(offer.key, owned),
      ...(gone && { gone }),
    };
  });
}

/**
 * Weeks are dates written as 2026-10-15, so comparing them as text follows the calendar. That week
 * is kept through 2026-11-14 and can be deleted from the next day.
 */
export function forgetOldOffers({ store, clock }: BackEnd): boolean {
  return store.deleteSome`DELETE FROM galpao_offers WHERE week < ${brasiliaDay(clock.now() - KEPT_DAYS * DAY_MS)}`;
}
