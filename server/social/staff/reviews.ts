// The table of what waits for the team's decision: players who ask for another look, and suspensions that Support
// suggests.
import type { BackEnd } from '../../BackEnd';

export interface Review {
  id: number;
  accountId: number;
  at: number;
  /** The member of Support who suggests it; null for a request of the player. */
  byId: number | null;
  /** Of the suspension that is suggested; null for a request. */
  days: number | null;
  note: string;
  decided: boolean | null;
}

export function addReview({ store, clock }: BackEnd, review: Pick<Review, 'accountId' | 'byId' | 'days' | 'note'>) {
  store.insert('reviews', { ...review, at: clock.now() });
}

/** The oldest first. */
export function openReviews({ store }: BackEnd): Review[] {
  return store.all`SELECT * FROM reviews WHERE decided IS NULL ORDER BY id`;
}

export function reviewById({ store }: BackEnd, id: number): Review | undefined {
  return store.get`SELECT * FROM reviews WHERE id = ${id}`;
}

/** Whether the player's own request, or a suggestion about them, waits already. */
export function isWaiting({ store }: BackEnd, accountId: number, what: 'request' | 'suspension'): boolean {
  return (
    store.count`
      SELECT COUNT(*) FROM reviews
      WHERE account_id = ${accountId} AND decided IS NULL AND (days IS NULL) = ${what === 'request'}` > 0
  );
}

export function settleReview({ store }: BackEnd, id: number, decided: boolean): void {
  store.update('reviews', id, { decided });
}
