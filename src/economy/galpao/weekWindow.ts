/** When the warehouse is open: from Thursday 00:00 until Monday 00:00 in Brasília. Page and server share it. */
import { BEHIND_UTC_MS, brasiliaDay } from '@/base/brasilia';
import { DAY_MS, MINUTE_MS, timeParts } from '@/base/durations';

const [SUNDAY, THURSDAY] = [0, 4];
const DAYS_A_WEEK = 7;

/** `left` is the time until it next opens or closes. */
export function weekWindow(now: number): { open: boolean; left: number } {
  const midnight = Date.parse(brasiliaDay(now)) + BEHIND_UTC_MS;
  const weekday = new Date(now - BEHIND_UTC_MS).getUTCDay();
  const open = weekday >= THURSDAY || weekday === SUNDAY;
  const days = open ? (DAYS_A_WEEK + 1 - weekday) % DAYS_A_WEEK : THURSDAY - weekday;
  return { open, left: Math.max(0, midnight + days * DAY_MS - now) };
}

/** "3d 12h", "5h 7min" or "2min". */
export function stripLeftText(ms: number): string {
  const { d, h, m } = timeParts(Math.max(1, Math.ceil(ms / MINUTE_MS)) * MINUTE_MS);
  if (d > 0) return `${d}d ${h}h`;
  return h > 0 ? `${h}h ${m}min` : `${m}min`;
}
