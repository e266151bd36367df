// When the meet is, and where: every Thursday evening, at its places in turn.
import { BEHIND_UTC_MS, brasiliaDay } from '@/base/brasilia';
import { keysOf } from '@/base/fields';
import { MEET_PLACES, type MeetPlace } from '@/group/meet/meetRecords';
import { DAY_MS, HOUR_MS } from '../../time/calendar';

const WEEK_MS = 7 * DAY_MS;
/** Of the evening, by Brasília's clock. */
export const HOURS = { from: 20, to: 22 } as const;
const PLACES = keysOf(MEET_PLACES);

export interface Meet {
  /** "2026-10-15" */
  day: string;
  start: number;
  end: number;
  local: MeetPlace;
}

function meetOfWeek(week: number): Meet {
  // The first day of the epoch was a Thursday.
  const midnight = week * WEEK_MS + BEHIND_UTC_MS;
  const [start, end] = [midnight + HOURS.from * HOUR_MS, midnight + HOURS.to * HOUR_MS];
  return { day: brasiliaDay(start), start, end, local: PLACES[week % PLACES.length] };
}

/** The running meet or the next one, and those that follow. */
export function comingMeets(now: number, count: number): Meet[] {
  const thisWeek = Math.floor((now - BEHIND_UTC_MS) / WEEK_MS);
  const first = now < meetOfWeek(thisWeek).end ? thisWeek : thisWeek + 1;
  return Array.from({ length: count }, (_, index) => meetOfWeek(first + index));
}

/** The last ones that are over, newest first. */
export function endedMeets(now: number, count: number): Meet[] {
  const [{ start }] = comingMeets(now, 1);
  const next = Math.floor((start - BEHIND_UTC_MS) / WEEK_MS);
  return Array.from({ length: count }, (_, index) => meetOfWeek(next - 1 - index));
}

export function runningMeet(now: number): Meet | null {
  const [meet] = comingMeets(now, 1);
  return now >= meet.start ? meet : null;
}
