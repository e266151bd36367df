// What an account owns for good. An item is a kind and an id joined by a colon: "paint:ouro", "tag:vet".
import type { BackEnd } from '../BackEnd';
import type { Why } from './ledger';

/** In the order in which they came. */
export function ownedItems({ store }: BackEnd, accountId: number): string[] {
  return store.column`SELECT item FROM owned_items WHERE account_id = ${accountId} ORDER BY at, item`;
}

/** The ids of the account's items of one kind. */
export function ownedOfKind({ store }: BackEnd, accountId: number, kind: string): string[] {
  const items = store.column<string>`
    SELECT item FROM owned_items WHERE account_id = ${accountId} AND item > ${`${kind}:`} AND item < ${`${kind};`}`;
  return items.map((item) => item.slice(kind.length + 1));
}

export function owns({ store }: BackEnd, accountId: number, item: string): boolean {
  return store.count`SELECT COUNT(*) FROM owned_items WHERE account_id = ${accountId} AND item = ${item}` > 0;
}

/** What came to the account since that time, and from where. */
export function itemsSince({ store }: BackEnd, accountId: number, since: number): { item: string; why: Why }[] {
  return store.all`SELECT item, why FROM owned_items WHERE account_id = ${accountId} AND at > ${since}`;
}

/** Answers whether the item is new to the account. */
export function giveItem({ store, clock }: BackEnd, accountId: number, item: string, why: Why): boolean {
  return store.run`INSERT OR IGNORE INTO owned_items VALUES (${accountId}, ${item}, ${clock.now()}, ${why})` > 0;
}

/** Takes back what came with that, and answers the items. */
export function takeItems({ store }: BackEnd, accountId: number, why: Why): string[] {
  const items = store.column<string>`SELECT item FROM owned_items WHERE account_id = ${accountId} AND why = ${why}`;
  store.run`DELETE FROM owned_items WHERE account_id = ${accountId} AND why = ${why}`;
  return items;
}
