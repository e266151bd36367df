// The restart that players are told of beforehand. The admin tool sets its time in the store, where the relay finds it.
import type { BackEnd } from '../BackEnd';
import { storedValue, storeValue } from '../store/storedValues';

const RESTART_AT = 'restartAt';

/** 0 calls it off. */
export function planRestart({ store }: BackEnd, at: number): void {
  storeValue(store, RESTART_AT, at);
}

/** Both are 0 when none lies ahead. */
export function plannedRestart({ store }: BackEnd, now: number): { at: number; in: number } {
  const at = storedValue<number>(store, RESTART_AT) ?? 0;
  return at > now ? { at, in: at - now } : { at: 0, in: 0 };
}
