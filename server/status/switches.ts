// The launch switches as they stand now: the game's own list, with what the admin tool has set on top.
import type { BackEnd } from '../BackEnd';
import { LAUNCH, LAUNCH_FROM } from '../data/launch';
import { sameForAll } from '../store/sameForAll';
import { storedValue, storeValue } from '../store/storedValues';
import { timeOf } from '../time/calendar';

const SET_BY_HAND = 'switches';

type Switches = Readonly<Record<string, unknown>>;

export function switchesSetByHand({ store }: BackEnd): Switches {
  return storedValue<Switches>(store, SET_BY_HAND) ?? {};
}

/** Those whose day has come. */
function switchesByDate({ clock }: BackEnd): Switches {
  const now = clock.now();
  return Object.fromEntries(Object.entries(LAUNCH_FROM).map(([name, day]) => [name, now >= timeOf(day)]));
}

export const launchSwitches = sameForAll((backEnd): Switches => {
  return { ...LAUNCH, ...switchesByDate(backEnd), ...switchesSetByHand(backEnd) };
});

export function switchOn(backEnd: BackEnd, name: string): boolean {
  return launchSwitches(backEnd)[name] === true;
}

/** Undefined gives the switch back to the game's own list. */
export function setSwitch(backEnd: BackEnd, name: string, value: unknown): void {
  storeValue(backEnd.store, SET_BY_HAND, { ...switchesSetByHand(backEnd), [name]: value });
}
