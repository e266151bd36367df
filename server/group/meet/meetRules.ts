// The numbers of the weekly meet's rooms.
import { MEET_RULES, type MeetPlace } from '@/group/meet/meetRecords';
import { MINUTE_MS, SECOND_MS } from '../../time/calendar';

export const ROOMS = 8;

export const CALL_MS = MEET_RULES.pronto * SECOND_MS;
export const RETURN_MS = MEET_RULES.volta * MINUTE_MS;
/** So many calls in a row may pass unanswered. */
export const MOST_MISSED = 3;

export const PLACE_NAMES: Readonly<Record<MeetPlace, string>> = {
  postinho: 'Postinho',
  arena: 'Arena',
  kartodromo: 'Kartódromo',
};
