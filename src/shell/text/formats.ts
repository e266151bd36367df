/** Numbers and dates as the active language writes them. Each has a plain form for a platform that refuses. */
import { BEHIND_UTC_MS } from '@/base/brasilia';
import { distText, twoDigits } from '@/base/maths';
import { writeNumber } from '@/base/writeNumber';
import { localeTagOf } from './locale';
import { activeLang, langsEnabled, registerTexts, tr } from './texts';

registerTexts({ 'race.rg.pos': '{n}º' });

const BRASILIA = 'America/Sao_Paulo';
export const DAY_MONTH = { day: '2-digit', month: '2-digit' } as const;
export const CLOCK = { hour: '2-digit', minute: '2-digit' } as const;
const ONE_DECIMAL: Intl.NumberFormatOptions = { minimumFractionDigits: 1, maximumFractionDigits: 1 };
const TWO_DECIMALS: Intl.NumberFormatOptions = {
  minimumFractionDigits: 2,
  maximumFractionDigits: 2,
  useGrouping: false,
};

/** English writes "2:59 AM", without it. */
const ZERO_BEFORE_AM = /\b0(?=\d:\d\d\s[ap]m\b)/i;
const WRITTEN_NUMBER = /\d{1,3}(?:,\d{3})+(?:\.\d+)?|\d+\.\d+/g;

export function localeTag(): string {
  return localeTagOf(activeLang());
}

export function fmtNumber(value: number, options?: Intl.NumberFormatOptions, tag = localeTag()): string {
  return writeNumber(value, tag, options);
}

/** "1.234.567" */
export function fmtInt(value: number): string {
  return fmtNumber(value);
}

/** "12,5" */
export function fmtDec1(value: number): string {
  return fmtNumber(value, ONE_DECIMAL);
}

/** "1234,50" */
export function fmtDec2(value: number): string {
  return fmtNumber(value, TWO_DECIMALS);
}

/** A translation with the numbers that stand in it, "2,000" and "4.5", as the region writes all others. */
export function withLocalNumbers(text: string, tag: string): string {
  return text.replace(WRITTEN_NUMBER, (number) => {
    const decimals = number.split('.').at(1)?.length ?? 0;
    const digits = { minimumFractionDigits: decimals, maximumFractionDigits: decimals };
    return fmtNumber(Number(number.replaceAll(',', '')), digits, tag);
  });
}

/** "999 m" or "1,23 km", cut and never rounded up. */
export function fmtDistance(metres: number): string {
  if (metres < 1000 || activeLang() === 'pt-BR') return distText(metres);
  return `${fmtDec2(Math.floor(metres / 10) / 100)} km`;
}

/** "3º"; "#3" in English. */
export const fmtPlace = (place: number): string => tr('race.rg.pos', { n: place });

/** "31/12". While the game speaks only pt-BR, its days are Brasília's, wherever the device is. */
export function fmtDayMonth(timeMs: number, options: Intl.DateTimeFormatOptions = DAY_MONTH): string {
  try {
    return regionalDate(timeMs, langsEnabled() ? options : { ...options, timeZone: BRASILIA });
  } catch {
    const date = new Date(timeMs - BEHIND_UTC_MS);
    return [date.getUTCDate(), date.getUTCMonth() + 1].map(twoDigits).join('/');
  }
}

export function fmtDate(timeMs: number, options?: Intl.DateTimeFormatOptions): string {
  try {
    return regionalDate(timeMs, options);
  } catch {
    return new Date(timeMs).toLocaleDateString();
  }
}

/** "02:59", or "2:59 AM". `day` has the fields of its date, if that is told too. */
export function fmtTimeOfDay(timeMs: number, day?: Intl.DateTimeFormatOptions): string {
  return fmtDate(timeMs, { ...day, ...CLOCK });
}

/** Throws on a platform that refuses. */
export function regionalDate(timeMs: number, options?: Intl.DateTimeFormatOptions): string {
  return new Intl.DateTimeFormat(localeTag(), options).format(timeMs).replace(ZERO_BEFORE_AM, '');
}

/** The time that is left, as a clock: "1h02", and "1:05" in the last hour. It rests at "0:00". */
export function tnCountdown(leftMs: number): string {
  const seconds = Math.max(0, Math.ceil(leftMs / 1000));
  const minutes = Math.floor(seconds / 60);
  if (minutes >= 60) return `${Math.floor(minutes / 60)}h${twoDigits(minutes % 60)}`;
  return `${minutes}:${twoDigits(seconds % 60)}`;
}
