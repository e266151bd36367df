// The end of an account. After some years it has tens of thousands of rows, and to delete them in one piece would hold up
// every race: they go in parts, and the account last. Once that has begun it is not undone, whatever comes between.
import type { BackEnd } from '../../BackEnd';
import { settleGiftsOf } from '../../economy/gifts/gifts';
import { callOffAllOf } from '../../group/tournaments/tournaments';
import { leaveClan } from '../../social/clans/clanActs';
import { MINUTE_MS } from '../../time/calendar';
import type { Closing } from '../../time/closings';
import { accountById, removeAccount } from '../accounts';
import { revokeSessions } from '../sessions';
import { barRemovedNames } from './formerNames';

/** By then the request that has begun it is over, or the server was restarted meanwhile. */
const LEFT_UNDONE_MS = 10 * MINUTE_MS;

/** @param takeTurn is awaited between the parts */
export async function beginEnd(backEnd: BackEnd, id: number, takeTurn: () => Promise<void>): Promise<void> {
  backEnd.store.run`UPDATE accounts SET leaving_at = ${backEnd.clock.now()} WHERE id = ${id}`;
  while (backEnd.store.transaction(() => removeSome(backEnd, id))) await takeTurn();
}

/**
 * Of what grows with the years, or with a player's fame. Whatever somebody else has at stake in the account waits for its
 * end. Answers whether there is more.
 */
function removeSome({ store }: BackEnd, id: number): boolean {
  return (
    store.deleteSome`DELETE FROM runs WHERE account_id = ${id}` ||
    store.deleteSome`DELETE FROM career_attempts WHERE account_id = ${id}` ||
    store.deleteSome`DELETE FROM scores WHERE account_id = ${id}` ||
    store.deleteSome`DELETE FROM profile_likes WHERE liked_id = ${id}` ||
    store.deleteSome`UPDATE accounts SET invited_by = NULL WHERE invited_by = ${id}` ||
    store.deleteSome`UPDATE ledger SET account_id = NULL WHERE account_id = ${id}`
  );
}

export function endAccount(backEnd: BackEnd, id: number): void {
  const account = accountById(backEnd, id);
  settleGiftsOf(backEnd, id);
  leaveClan(backEnd, id);
  callOffAllOf(backEnd, id);
  backEnd.chat.removeAllOf(account);
  barRemovedNames(backEnd, id);
  revokeSessions(backEnd, id);
  removeAccount(backEnd, id);
  backEnd.store.afterCommit(() => {
    backEnd.relay.forget(id);
    backEnd.parties.showOut(id, 'party.session');
  });
}

/** Its periods are accounts. */
export const accountEnds: Closing = {
  what: 'account',
  due: ({ store }, now) =>
    store.column<number>`SELECT id FROM accounts WHERE leaving_at <= ${now - LEFT_UNDONE_MS}`.map(String),
  closePart(backEnd, id) {
    if (removeSome(backEnd, Number(id))) return 0;
    endAccount(backEnd, Number(id));
    return 'done';
  },
};
