// Lengths of time, and the days, weeks and times of Brasília.
import { BEHIND_UTC_MS, brasiliaDay } from '@/base/brasilia';
import { DAY_MS } from '@/base/durations';

export { DAY_MS, HOUR_MS, MINUTE_MS, SECOND_MS } from '@/base/durations';

/** "2026-10-07 21:30". */
export function brasiliaTime(time: number): string {
  return new Date(time - BEHIND_UTC_MS).toISOString().slice(0, 16).replace('T', ' ');
}

/** The instant of a Brasília day ("2026-10-07") or time ("2026-10-07 21:30"); NaN for any other text. */
export function timeOf(brasilia: string): number {
  const [, day, clock = '00:00'] = /^(\d{4}-\d\d-\d\d)(?:[ T](\d\d:\d\d))?$/.exec(brasilia) ?? [];
  return day ? Date.parse(`${day}T${clock}Z`) + BEHIND_UTC_MS : Number.NaN;
}

/** The Monday of that time's week: "2026-10-12". */
export function weekOf(time: number): string {
  const today = Date.parse(brasiliaDay(time));
  const sinceMonday = (new Date(today).getUTCDay() + 6) % 7;
  return new Date(today - sinceMonday * DAY_MS).toISOString().slice(0, 10);
}

/** The midnight with which that time's day began. */
export const dayStart = (time: number): number => timeOf(brasiliaDay(time));

/** The midnight with which that time's week began, on a Monday. */
export const weekStart = (time: number): number => timeOf(weekOf(time));

/** "07/10/2026 às 21:30": the form in a text for players, which the client turns into their own time. */
export function dateText(time: number): string {
  return brasiliaTime(time).replace(/(\d+)-(\d+)-(\d+) /, '$3/$2/$1 às ');
}
