// The staff may call the ghost car to a player. The admin tool writes the call into the store, where the room finds it.
import type { BackEnd } from '../../BackEnd';
import { storedValue, storeValue } from '../../store/storedValues';
import { MINUTE_MS } from '../../time/calendar';

const CALL = 'ghostCall';
const GOOD_FOR_MS = MINUTE_MS;

interface Call {
  accountId: number;
  at: number;
}

export function callGhost({ store, clock }: BackEnd, accountId: number): void {
  storeValue(store, CALL, { accountId, at: clock.now() } satisfies Call);
}

/** Ends the call when `answer` has done what it asks for. */
export function takeCall({ store, clock }: BackEnd, answer: (accountId: number) => boolean): void {
  const call = storedValue<Call | null>(store, CALL);
  if (call && clock.now() - call.at < GOOD_FOR_MS && answer(call.accountId)) storeValue(store, CALL, null);
}
