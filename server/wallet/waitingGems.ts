// Gems that are promised and reach the wallet only after a wait, so that a payment can still be taken back before.
import type { BackEnd } from '../BackEnd';
import type { Closing } from '../time/closings';
import { earn, type Why } from './ledger';

interface WaitingGems {
  accountId: number;
  amount: number;
  why: Why;
}

export function promiseGems({ store, clock }: BackEnd, gems: WaitingGems, afterMs: number): void {
  const at = clock.now();
  store.insert('waiting_gems', { ...gems, at, releaseAt: at + afterMs });
}

/** What the account still waits for from one kind of source ("pay", "sale"): all of it, or what was promised since. */
export function waitingGems({ store }: BackEnd, accountId: number, source: string, since = 0): number {
  return store.count`
    SELECT SUM(amount) FROM waiting_gems
    WHERE account_id = ${accountId} AND why LIKE ${`${source}:%`} AND at >= ${since}`;
}

/** Takes back at most so many, and answers how many will not come. */
export function withdrawPromise({ store }: BackEnd, accountId: number, why: Why, most = Infinity): number {
  const promise = store.get<{ id: number; amount: number }>`
    SELECT id, amount FROM waiting_gems WHERE account_id = ${accountId} AND why = ${why}`;
  if (!promise) return 0;
  const withdrawn = Math.min(most, promise.amount);
  store.update('waiting_gems', promise.id, { amount: promise.amount - withdrawn });
  return withdrawn;
}

export const gemReleases: Closing = {
  what: 'waiting-gems',
  due: ({ store }, now) =>
    store.column<number>`SELECT id FROM waiting_gems WHERE release_at <= ${now} ORDER BY release_at`.map(String),
  close(backEnd, id) {
    const gems = backEnd.store.get<WaitingGems>`SELECT account_id, amount, why FROM waiting_gems WHERE id = ${id}`;
    if (!gems) return;
    earn(backEnd, gems.accountId, 'gems', gems.amount, gems.why);
    backEnd.store.run`DELETE FROM waiting_gems WHERE id = ${id}`;
  },
};
