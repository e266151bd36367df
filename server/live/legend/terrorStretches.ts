// The terror stretches of a run, which follow from its ticket as they do in the player's game.
import type { TerrorStretch } from '@/live/legend/legendRecords';
import { HALLOWEEN_EVENT, inTerrorHours, LENDA_TUNING, planTerror } from '@/live/legend/legendSchedule';
import type { BackEnd } from '../../BackEnd';
import { EVENTS } from '../../progress/events/eventList';
import { takeCall } from '../../store/staffCalls';

const FIRST_BLOCK_END = 2 * LENDA_TUNING.terror.block;

/** A game that does not know of the event yet plans without it, and is not to blame. */
export function findStretch(ticket: { id: string; issuedAt: number }, start: number): TerrorStretch | undefined {
  const { id, issuedAt } = ticket;
  const event = EVENTS.find((each) => each.id === HALLOWEEN_EVENT);
  const isOn = event !== undefined && issuedAt >= event.start && issuedAt < event.end;
  const plans = (isOn ? [true, false] : [false]).map((haunted) => planTerror(id, issuedAt, start, haunted));
  return plans.flat().find((stretch) => stretch.start === start);
}

/** The random part of a new ticket. After a call of the staff it is one that has a stretch in its first block. */
export function ticketSeed(backEnd: BackEnd, digits: number, accountId: number | null, issuedAt: number): string {
  let seed = backEnd.random.hex(digits);
  if (accountId === null || !inTerrorHours(issuedAt)) return seed;
  takeCall(backEnd, 'terror', (called) => {
    if (called !== accountId) return false;
    while (planTerror(seed, issuedAt, FIRST_BLOCK_END - 1, false).length === 0) seed = backEnd.random.hex(digits);
    return true;
  });
  return seed;
}
