// Which offers of the day an account has looked at, holds for a purchase, or has bought.
import type { BackEnd } from '../../BackEnd';
import { DAY_MS } from '../../time/calendar';

/** Nobody asks for them. */
const LOOKS_KEPT_MS = 30 * DAY_MS;

/** @param ending of the offer's id */
export function hasBought({ store }: BackEnd, accountId: number, ending: string): boolean {
  const bought = store.column<string>`SELECT offer FROM offers WHERE account_id = ${accountId} AND bought_at NOT NULL`;
  return bought.some((offer) => offer.endsWith(ending));
}

/** The ids of those bought since that time. */
export function offersBoughtSince({ store }: BackEnd, accountId: number, since: number): string[] {
  return store.column`SELECT offer FROM offers WHERE account_id = ${accountId} AND bought_at >= ${since}`;
}

export function noteOffer(
  { store, clock }: BackEnd,
  accountId: number,
  offer: string,
  what: 'opened' | 'reserved' | 'bought',
): void {
  const now = clock.now();
  const at = { opened: null, reserved: null, bought: null, [what]: now };
  store.run`
    INSERT INTO offers VALUES (${accountId}, ${offer}, ${at.opened}, ${at.reserved}, ${at.bought})
    ON CONFLICT DO UPDATE SET opened_at = COALESCE(opened_at, excluded.opened_at),
      reserved_at = COALESCE(excluded.reserved_at, reserved_at), bought_at = COALESCE(bought_at, excluded.bought_at)`;
}

/** Those held for a purchase and not bought, the latest first. */
export function reservedOffers({ store }: BackEnd, accountId: number, since = 0): string[] {
  return store.column`
    SELECT offer FROM offers
    WHERE account_id = ${accountId} AND reserved_at > ${since} AND bought_at IS NULL ORDER BY reserved_at DESC`;
}

/** Of whoever only looked at them. */
export function forgetOldLooks({ store, clock }: BackEnd): boolean {
  return store.deleteSome`
    DELETE FROM offers
    WHERE reserved_at IS NULL AND bought_at IS NULL AND opened_at < ${clock.now() - LOOKS_KEPT_MS}`;
}
