// Who likes whose profile: once a day each.
import { brasiliaDay } from '@/base/brasilia';
import type { BackEnd } from '../../BackEnd';

export function likesOf({ store }: BackEnd, accountId: number): number {
  return store.count`SELECT COUNT(*) FROM profile_likes WHERE liked_id = ${accountId}`;
}

export function hasLikedToday({ store, clock }: BackEnd, accountId: number, likedId: number): boolean {
  const day = brasiliaDay(clock.now());
  return (
    store.count`
      SELECT COUNT(*) FROM profile_likes WHERE account_id = ${accountId} AND liked_id = ${likedId} AND day = ${day}` > 0
  );
}

/** Answers false for the second one of a day, which counts for nothing. */
export function addLike({ store, clock }: BackEnd, accountId: number, likedId: number): boolean {
  const day = brasiliaDay(clock.now());
  return store.run`INSERT OR IGNORE INTO profile_likes VALUES (${accountId}, ${likedId}, ${day})` > 0;
}
