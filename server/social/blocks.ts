// The table of blocks. A block works both ways: neither hears, finds or reaches the other. Whatever carries a player's
// words or presence to somebody else asks here every time.
import type { BackEnd } from '../BackEnd';

/** More would make every line that is passed on a search. */
export const MOST_BLOCKS = 500;

/** Whether either of the two has blocked the other. Guests block nobody and cannot be blocked. */
export function isBlocked({ store }: BackEnd, accountId: number | null, otherId: number | null): boolean {
  if (accountId === null || otherId === null || accountId === otherId) return false;
  return (
    store.count`
      SELECT COUNT(*) FROM blocks
      WHERE (account_id, blocked_id) IN (VALUES (${accountId}, ${otherId}), (${otherId}, ${accountId}))` > 0
  );
}

/** Everybody whom the account has blocked, or who has blocked it. */
export function strangersTo({ store }: BackEnd, accountId: number): Set<number> {
  return new Set(
    store.column<number>`
      SELECT blocked_id FROM blocks WHERE account_id = ${accountId}
      UNION SELECT account_id FROM blocks WHERE blocked_id = ${accountId}`,
  );
}

/** The names that the account itself has blocked, the latest first. */
export function blockedNames({ store }: BackEnd, accountId: number): string[] {
  return store.column`
    SELECT name FROM blocks JOIN accounts ON id = blocked_id WHERE account_id = ${accountId} ORDER BY at DESC, name`;
}

/** Answers false when the list is full. */
export function block({ store, clock }: BackEnd, accountId: number, blockedId: number): boolean {
  if (accountId === blockedId) return true;
  if (store.count`SELECT COUNT(*) FROM blocks WHERE account_id = ${accountId}` >= MOST_BLOCKS) return false;
  store.run`INSERT OR IGNORE INTO blocks VALUES (${accountId}, ${blockedId}, ${clock.now()})`;
  return true;
}

export function unblock({ store }: BackEnd, accountId: number, blockedId: number): void {
  store.run`DELETE FROM blocks WHERE account_id = ${accountId} AND blocked_id = ${blockedId}`;
}
