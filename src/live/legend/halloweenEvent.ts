/** Whether this device knows that the Halloween event runs. */
import { currentEvent, eventState } from '@/shell/launch/currentEvent';
import { HALLOWEEN_EVENT } from './legendSchedule';

/** A preview of the event changes only the look of things. */
export function isHalloweenEvent(): boolean {
  return currentEvent()?.id === HALLOWEEN_EVENT && !eventState()?.preview;
}
