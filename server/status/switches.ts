// The launch switches as they stand now: the game's own list, with what the admin tool has set on top.
import type { BackEnd } from '../BackEnd';
import { LAUNCH } from '../data/launch';
import { storedValue, storeValue } from '../store/storedValues';

const SET_BY_HAND = 'switches';

type Switches = Readonly<Record<string, unknown>>;

export function switchesSetByHand({ store }: BackEnd): Switches {
  return storedValue<Switches>(store, SET_BY_HAND) ?? {};
}

export function launchSwitches(backEnd: BackEnd): Switches {
  return { ...LAUNCH, ...switchesSetByHand(backEnd) };
}

export function switchOn(backEnd: BackEnd, name: string): boolean {
  return launchSwitches(backEnd)[name] === true;
}

/** Undefined gives the switch back to the game's own list. */
export function setSwitch(backEnd: BackEnd, name: string, value: unknown): void {
  storeValue(backEnd.store, SET_BY_HAND, { ...switchesSetByHand(backEnd), [name]: value });
}
