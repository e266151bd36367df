// The table of friendships and of the requests that wait for an answer. Whoever lets a friend do more than a stranger
// asks here every time, so the end of a friendship ends all of it.
import type { BackEnd } from '../../BackEnd';
import { isBlocked, strangersTo } from '../blocks';

export type Relation = 'self' | 'friend' | 'out' | 'in' | 'none';

export function friendIds({ store }: BackEnd, accountId: number): number[] {
  return store.column`SELECT friend_id FROM friendships WHERE account_id = ${accountId} AND since IS NOT NULL`;
}

/** The accounts that wait for this one's answer, and those whose answer it waits for. */
export function requestIds(backEnd: BackEnd, accountId: number): { incoming: number[]; outgoing: number[] } {
  const { store } = backEnd;
  const strangers = strangersTo(backEnd, accountId);
  const known = (ids: readonly number[]) => ids.filter((id) => !strangers.has(id));
  return {
    incoming: known(store.column`SELECT account_id FROM friendships WHERE friend_id = ${accountId} AND since IS NULL`),
    outgoing: known(store.column`SELECT friend_id FROM friendships WHERE account_id = ${accountId} AND since IS NULL`),
  };
}

/** Since when the two are friends; null while the account's request waits, undefined without one. */
function sinceOf({ store }: BackEnd, accountId: number, friendId: number): number | null | undefined {
  return store.column<number | null>`
    SELECT since FROM friendships WHERE account_id = ${accountId} AND friend_id = ${friendId}`[0];
}

/** Guests have no friends, and a block suspends a friendship for as long as it lasts, as it does a request. */
export function areFriends(backEnd: BackEnd, accountId: number | null, otherId: number | null): boolean {
  if (accountId === null || otherId === null) return false;
  return friendsSince(backEnd, accountId, otherId) !== null;
}

/** Since when the two are friends, or null. */
export function friendsSince(backEnd: BackEnd, accountId: number, otherId: number): number | null {
  return isBlocked(backEnd, accountId, otherId) ? null : (sinceOf(backEnd, accountId, otherId) ?? null);
}

/** What the other is to the account: `out` is a request of the account's own. */
export function relationTo(backEnd: BackEnd, accountId: number, otherId: number): Relation {
  if (accountId === otherId) return 'self';
  const since = sinceOf(backEnd, accountId, otherId);
  if (since) return 'friend';
  if (isBlocked(backEnd, accountId, otherId)) return 'none';
  if (since === null) return 'out';
  return sinceOf(backEnd, otherId, accountId) === null ? 'in' : 'none';
}

export function askForFriendship({ store }: BackEnd, accountId: number, otherId: number): void {
  store.run`INSERT OR IGNORE INTO friendships VALUES (${accountId}, ${otherId}, NULL)`;
}

export function makeFriends({ store, clock }: BackEnd, accountId: number, otherId: number): void {
  const since = clock.now();
  store.run`
    INSERT OR REPLACE INTO friendships VALUES (${accountId}, ${otherId}, ${since}), (${otherId}, ${accountId}, ${since})`;
}

/** Whatever there was between the two: a friendship, or a request of either. */
export function endFriendship({ store }: BackEnd, accountId: number, otherId: number): void {
  store.run`
    DELETE FROM friendships WHERE (account_id, friend_id) IN (VALUES (${accountId}, ${otherId}), (${otherId}, ${accountId}))`;
}
