/** The game's calendar runs on Brasília time. These turn its dates and hours into the player's own. */
import { BEHIND_UTC_MS } from '@/base/brasilia';
import { DAY_MS, HOUR_MS } from '@/base/durations';
import { CLOCK, DAY_MONTH, fmtDayMonth, regionalDate } from './formats';
import { langsEnabled } from './texts';

const WEEKDAY_CLOCK = { weekday: 'long', ...CLOCK } as const;

const DATE = String.raw`(?<day>\d\d)/(?<month>\d\d)(?:/(?<year>\d{4}))?`;
const TIME = String.raw`(?<hour>\d\d):(?<minute>\d\d)(?::\d\d)?`;
const DATE_FIRST = new RegExp(`^${DATE}(?:,? *(?:às )?${TIME})?$`);
const TIME_FIRST = new RegExp(`^${TIME}(?: de ${DATE})?$`);
const WEEKLY_CLOCK = /^(?:([0-6]) +)?(\d\d?):(\d\d)$/;

/** The moments that the weekly market names. The longer ones come first, so that they are replaced whole. */
const BRT_PHRASES = [
  { phrase: 'quinta, às 00:00 (Brasília)', weekday: 4, hour: 0, minute: 0 },
  { phrase: 'quinta, 00:00 (Brasília)', weekday: 4, hour: 0, minute: 0 },
  { phrase: 'domingo, 23:59 (Brasília)', weekday: 0, hour: 23, minute: 59 },
  { phrase: 'domingo, 23:59', weekday: 0, hour: 23, minute: 59 },
] as const;

/** A date whose UTC fields show what a clock in Brasília shows. */
const wallClock = (now: number): Date => new Date(now - BEHIND_UTC_MS);

const todayAt = (hour: number, minute: number, now: number): number =>
  wallClock(now).setUTCHours(hour, minute, 0, 0) + BEHIND_UTC_MS;

/** The first moment after `now` at which it is that weekday (0 is Sunday) and time in Brasília. */
export function nextBrtTime(weekday: number, hour: number, minute: number, now: number): number {
  const thisWeek = todayAt(hour, minute, now) + ((weekday - wallClock(now).getUTCDay() + 7) % 7) * DAY_MS;
  return thisWeek > now ? thisWeek : thisWeek + 7 * DAY_MS;
}

function format(timeMs: number, options: Intl.DateTimeFormatOptions): string | null {
  try {
    return regionalDate(timeMs, options);
  } catch {
    return null;
  }
}

/** "20:00", or "5 20:00" for the next Friday, on the player's clock; null for anything else. */
export function localClock(text: string): string | null {
  const [, weekday, hour, minute] = text.trim().match(WEEKLY_CLOCK) ?? [];
  if (!hour) return null;
  if (!weekday) return format(todayAt(Number(hour), Number(minute), Date.now()), CLOCK);
  return format(nextBrtTime(Number(weekday), Number(hour), Number(minute), Date.now()), WEEKDAY_CLOCK);
}

/** "25/12", "25/12/2026 às 20:00" or "20:00 de 25/12" on the player's clock; anything else as it is. */
export function localMoment(text: string): string {
  const fields = (text.trim().match(DATE_FIRST) ?? text.trim().match(TIME_FIRST))?.groups;
  if (!fields) return text;
  const today = wallClock(Date.now());
  const { year = today.getUTCFullYear(), month = today.getUTCMonth() + 1, day = today.getUTCDate() } = fields;
  const midnight = Date.UTC(Number(year), Number(month) - 1, Number(day));
  const date: Intl.DateTimeFormatOptions = fields.day
    ? { ...DAY_MONTH, year: fields.year ? 'numeric' : undefined }
    : {};
  // A day without a time is the same day everywhere.
  if (!fields.hour) return format(midnight, { ...date, timeZone: 'UTC' }) ?? text;
  const moment = midnight + (Number(fields.hour) + Number(fields.minute) / 60) * HOUR_MS + BEHIND_UTC_MS;
  return format(Math.round(moment), { ...date, ...CLOCK }) ?? text;
}

/** A game that speaks only pt-BR keeps "(Brasília)" as written. */
export function localizeBrtPhrases(text: string): string {
  if (!langsEnabled()) return text;
  return BRT_PHRASES.reduce(
    (local, { phrase, weekday, hour, minute }) =>
      local.replace(phrase, () => fmtDayMonth(nextBrtTime(weekday, hour, minute, Date.now()), WEEKDAY_CLOCK)),
    text,
  );
}
