// The nicknames that accounts have given up. Such a name rests for a while, so that nobody can pass for its owner.
import { nameKey } from '@/account/nameCheck';
import type { BackEnd } from '../../BackEnd';
import { DAY_MS } from '../../time/calendar';
import type { Account } from '../accounts';

const REST_MS = 30 * DAY_MS;

export function keepFormerName({ store, clock }: BackEnd, { id, name, nameBlocked }: Account): void {
  const why = nameBlocked ? 'staff' : 'rename';
  store.insert('former_names', { accountId: id, name, foldedName: nameKey(name), givenUpAt: clock.now(), why });
}

/** A player may take an own name back, unless staff took it away. */
export function isResting({ store, clock }: BackEnd, name: string, askerId?: number): boolean {
  const holders = store.count`
    SELECT COUNT(*) FROM former_names
    WHERE folded_name = ${nameKey(name)} AND given_up_at > ${clock.now() - REST_MS}
      AND (account_id IS NOT ${askerId} OR why = 'staff')`;
  return holders > 0;
}

/** When the player last changed the name by choice; null when never. */
export function lastRenameAt({ store }: BackEnd, accountId: number): number | null {
  return store.column<number | null>`
    SELECT MAX(given_up_at) FROM former_names WHERE account_id = ${accountId} AND why = 'rename'`[0];
}
