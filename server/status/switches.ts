// The launch switches as they stand now: what the table sends, with what the admin tool has set on top.
import { LAUNCH_TABLE, type LaunchAnswer, type LaunchSwitch } from '@/base/launchTable';
import type { BackEnd } from '../BackEnd';
import { sameForAll } from '../store/sameForAll';
import { storedValue, storeValue } from '../store/storedValues';
import { timeOf } from '../time/calendar';

const SET_BY_HAND = 'switches';

export function switchesSetByHand({ store }: BackEnd): LaunchAnswer {
  return storedValue<LaunchAnswer>(store, SET_BY_HAND) ?? {};
}

export const launchSwitches = sameForAll((backEnd): LaunchAnswer => {
  const now = backEnd.clock.now();
  const sent = Object.entries(LAUNCH_TABLE)
    .map(([name, { sent, from }]) => [name, from ? now >= timeOf(from) : sent])
    .filter(([, value]) => value !== undefined);
  return { ...Object.fromEntries(sent), ...switchesSetByHand(backEnd) };
});

export function switchOn(backEnd: BackEnd, name: LaunchSwitch): boolean {
  return launchSwitches(backEnd)[name] === true;
}

/** Undefined gives the switch back to the table. */
export function setSwitch(backEnd: BackEnd, name: LaunchSwitch, value: unknown): void {
  storeValue(backEnd.store, SET_BY_HAND, { ...switchesSetByHand(backEnd), [name]: value });
}
