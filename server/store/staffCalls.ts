// The staff may call something to a player, such as the ghost car. The admin tool writes the call into the store, where
// the running server finds it. A new call of the same kind takes the place of the last one.
import type { BackEnd } from '../BackEnd';
import { storedValue, storeValue } from './storedValues';

export type Called = 'ghost' | 'glitch' | 'terror';

interface Call {
  accountId: number;
  at: number;
}

const nameOf = (what: Called) => `${what}Call`;

export function callTo({ store, clock }: BackEnd, what: Called, accountId: number): void {
  storeValue(store, nameOf(what), { accountId, at: clock.now() } satisfies Call);
}

/** Ends the call when `answer` has done what it asks for. */
export function takeCall(
  { store, clock }: BackEnd,
  what: Called,
  answer: (accountId: number) => boolean,
  goodForMs = Number.POSITIVE_INFINITY,
): void {
  const call = storedValue<Call | null>(store, nameOf(what));
  if (call && clock.now() - call.at < goodForMs && answer(call.accountId)) storeValue(store, nameOf(what), null);
}
