// Choices that were bought and not made yet: exclusive cars of a tier, and car packs.
import type { ExclusiveTier } from '@/cars/catalogue/exclusiveCars';
import type { BackEnd } from '../../BackEnd';

export type Pick = ExclusiveTier | 'pack';

export function picksOf({ store }: BackEnd, accountId: number): Partial<Record<Pick, number>> {
  const rows = store.all<{ what: Pick; count: number }>`
    SELECT what, count FROM picks WHERE account_id = ${accountId} AND count > 0`;
  return Object.fromEntries(rows.map(({ what, count }) => [what, count]));
}

export function addPicks({ store }: BackEnd, accountId: number, what: Pick, count: number): void {
  store.run`
    INSERT INTO picks VALUES (${accountId}, ${what}, ${count})
    ON CONFLICT DO UPDATE SET count = count + excluded.count`;
}

/** Answers false when there is none left. */
export function usePick({ store }: BackEnd, accountId: number, what: Pick): boolean {
  return (
    store.run`UPDATE picks SET count = count - 1 WHERE account_id = ${accountId} AND what = ${what} AND count > 0` > 0
  );
}

/** Of a purchase that was given back; those that were used are gone. */
export function withdrawPicks({ store }: BackEnd, accountId: number, what: Pick, count: number): void {
  store.run`UPDATE picks SET count = MAX(0, count - ${count}) WHERE account_id = ${accountId} AND what = ${what}`;
}
