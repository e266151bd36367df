// The nicknames that accounts have given up. Such a name rests for a while, so that nobody can pass for its owner; one
// that the staff has taken away rests for good, and still lets its owner sign in.
import { nameKey } from '@/account/nameCheck';
import type { BackEnd } from '../../BackEnd';
import { DAY_MS } from '../../time/calendar';
import { type Account, accountByName } from '../accounts';

const REST_MS = 30 * DAY_MS;

function keep({ store, clock }: BackEnd, { id, name }: Account, why: 'rename' | 'staff'): void {
  store.insert('former_names', { accountId: id, name, foldedName: nameKey(name), givenUpAt: clock.now(), why });
}

export const keepFormerName = (backEnd: BackEnd, account: Account): void => keep(backEnd, account, 'rename');
export const keepRemovedName = (backEnd: BackEnd, account: Account): void => keep(backEnd, account, 'staff');

/** A player may take an own name back, unless staff took it away. */
export function isResting({ store, clock }: BackEnd, name: string, askerId?: number): boolean {
  const holders = store.count`
    SELECT COUNT(*) FROM former_names
    WHERE folded_name = ${nameKey(name)}
      AND (why = 'staff' OR (given_up_at > ${clock.now() - REST_MS} AND account_id IS NOT ${askerId}))`;
  return holders > 0 || store.count`SELECT COUNT(*) FROM barred_names WHERE folded_name = ${nameKey(name)}` > 0;
}

/** Before an account is deleted: nobody gets a name back that way. */
export function barRemovedNames({ store }: BackEnd, accountId: number): void {
  store.run`
    INSERT OR IGNORE INTO barred_names
    SELECT folded_name FROM former_names WHERE account_id = ${accountId} AND why = 'staff'`;
}

/** When the player last changed the name by choice; null when never. */
export function lastRenameAt({ store }: BackEnd, accountId: number): number | null {
  return store.column<number | null>`
    SELECT MAX(given_up_at) FROM former_names WHERE account_id = ${accountId} AND why = 'rename'`[0];
}

/** The last one that staff took away from the player and has not given back. */
export function removedNameOf({ store }: BackEnd, accountId: number): string | undefined {
  return store.column<string>`
    SELECT name FROM former_names WHERE account_id = ${accountId} AND why = 'staff' ORDER BY rowid DESC LIMIT 1`[0];
}

export function releaseRemovedName({ store }: BackEnd, accountId: number, name: string): void {
  store.run`DELETE FROM former_names WHERE account_id = ${accountId} AND name = ${name} AND why = 'staff'`;
}

/** For getting in: somebody whose nickname staff took away may not know yet what they are called now. */
export function accountToOpen(backEnd: BackEnd, name: string): Account | null {
  const taken = backEnd.store.get<Account>`
    SELECT accounts.* FROM former_names JOIN accounts ON id = account_id
    WHERE former_names.folded_name = ${nameKey(name)} AND why = 'staff'`;
  return accountByName(backEnd, name) ?? taken ?? null;
}

/** For a link that was shared under the name. It leads to whoever has that, or else to whoever had it last. */
export function accountOfLink(backEnd: BackEnd, name: string): Account | null {
  const last = backEnd.store.get<Account>`
    SELECT accounts.* FROM former_names JOIN accounts ON id = account_id
    WHERE former_names.folded_name = ${nameKey(name)} ORDER BY former_names.rowid DESC LIMIT 1`;
  return accountByName(backEnd, name) ?? last ?? null;
}
