/** The game's calendar: its days and months change at midnight in Brasília, which keeps no daylight saving. */
import { DAY_MS, HOUR_MS } from './durations';

export const BEHIND_UTC_MS = 3 * HOUR_MS;

/** "2026-10-31" */
export function brasiliaDay(timeMs: number): string {
  return new Date(timeMs - BEHIND_UTC_MS).toISOString().slice(0, 10);
}

/** "2026-10" */
export function brasiliaMonth(timeMs: number): string {
  return brasiliaDay(timeMs).slice(0, 7);
}

/** The midnight that ends a day. */
export function endOfDay(day: string): number {
  return Date.parse(day) + BEHIND_UTC_MS + DAY_MS;
}

/** The midnight that ends a month. */
export function endOfMonth(month: string): number {
  const [year, number] = month.split('-').map(Number);
  return Date.UTC(year, number, 1) + BEHIND_UTC_MS;
}
