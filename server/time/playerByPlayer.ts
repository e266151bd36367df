// A closing that does something for each of thousands of players. Whom it fails for is passed over, so that one reward
// that cannot be paid holds up nobody else, and is tried again until it can. Until then the period stays open.
import { accountById } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { HOUR_MS } from './calendar';
import { attempt, type Closing } from './closings';

const RETRY_MS = HOUR_MS;
/** Reached with the last player. Accounts that are made while somebody still waits have no part in the period. */
const ALL = Number.MAX_SAFE_INTEGER;

interface PlayerClosing extends Pick<Closing, 'what' | 'due'> {
  /** Of a walk over all whom it concerns, in the order of their ids: 0 after the last one. */
  next(backEnd: BackEnd, period: string, lastId: number): number;
  /** Runs in one transaction with the note that it is done for that player. */
  closeFor(backEnd: BackEnd, period: string, accountId: number): void;
}

export function playerByPlayer(closing: PlayerClosing): Closing {
  const { what, due, next } = closing;
  return {
    what,
    due,
    closePart(backEnd, period, lastId) {
      const nextId = next(backEnd, period, lastId);
      if (nextId) {
        tryFor(backEnd, closing, period, nextId);
        return nextId;
      }
      const waiting = backEnd.store.get<{ accountId: number; at: number }>`
        SELECT account_id, at FROM passed_over WHERE what = ${what} AND period = ${period} ORDER BY at LIMIT 1`;
      if (!waiting) return 'done';
      if (waiting.at <= backEnd.clock.now() - RETRY_MS) tryFor(backEnd, closing, period, waiting.accountId);
      else if (lastId === ALL) return 'later';
      return ALL;
    },
  };
}

function tryFor(backEnd: BackEnd, { what, closeFor }: PlayerClosing, period: string, accountId: number): void {
  const { store, clock } = backEnd;
  const { name } = accountById(backEnd, accountId);
  const isDone = attempt(backEnd, `The closing "${what}" of ${period} failed for ${name}.`, () => {
    closeFor(backEnd, period, accountId);
    store.run`DELETE FROM passed_over WHERE account_id = ${accountId} AND what = ${what} AND period = ${period}`;
    return true;
  });
  if (!isDone) store.run`INSERT OR REPLACE INTO passed_over VALUES (${accountId}, ${what}, ${period}, ${clock.now()})`;
}
