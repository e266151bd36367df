// The tag of the largest drift of a meet, which is worn for a week.
import { KING_DAYS } from '@/account/tags/fixedTags';
import { brasiliaDay } from '@/base/brasilia';
import type { BackEnd } from '../../BackEnd';
import { DAY_MS, HOUR_MS } from '../../time/calendar';
import { HOURS } from './meetCalendar';

export function crown({ store }: BackEnd, day: string, accountId: number): void {
  store.insert('drift_kings', { day, accountId });
}

/** Whether the account made the largest drift of a meet that ended no more than seven days ago. */
export function isDriftKing({ store, clock }: BackEnd, accountId: number): boolean {
  const since = brasiliaDay(clock.now() - KING_DAYS * DAY_MS - HOURS.to * HOUR_MS);
  return store.count`SELECT COUNT(*) FROM drift_kings WHERE account_id = ${accountId} AND day > ${since}` > 0;
}
