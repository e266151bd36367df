/** Numbers and dates as the active language writes them. Each has a plain form for a platform that refuses. */
import { BEHIND_UTC_MS } from '@/base/brasilia';
import { distText, twoDigits } from '@/base/maths';
import { localeTagOf } from './locale';
import { activeLang, langsEnabled, registerTexts, tr } from './texts';

registerTexts({ 'race.rg.pos': '{n}º' });

const BRASILIA = 'America/Sao_Paulo';
const DAY_MONTH: Intl.DateTimeFormatOptions = { day: '2-digit', month: '2-digit' };
const ONE_DECIMAL: Intl.NumberFormatOptions = { minimumFractionDigits: 1, maximumFractionDigits: 1 };
const TWO_DECIMALS: Intl.NumberFormatOptions = {
  minimumFractionDigits: 2,
  maximumFractionDigits: 2,
  useGrouping: false,
};

const WRITTEN_NUMBER = /\d{1,3}(?:,\d{3})+(?:\.\d+)?|\d+\.\d+/g;

/** Making a formatter is far slower than using one, and the HUD formats numbers all the time. */
const numberFormats = new Map<string, Intl.NumberFormat>();

export function localeTag(): string {
  return localeTagOf(activeLang());
}

export function fmtNumber(value: number, options?: Intl.NumberFormatOptions, tag = localeTag()): string {
  const key = options ? `${tag}|${JSON.stringify(options)}` : tag;
  try {
    const format = numberFormats.get(key) ?? new Intl.NumberFormat(tag, options);
    numberFormats.set(key, format);
    return format.format(value);
  } catch {
    return String(value);
  }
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
export function fmtDayMonth(timeMs: number, options = DAY_MONTH): string {
  try {
    const format = langsEnabled()
      ? new Intl.DateTimeFormat(localeTag(), options)
      : new Intl.DateTimeFormat('pt-BR', { ...options, timeZone: BRASILIA });
    return format.format(timeMs);
  } catch {
    const date = new Date(timeMs - BEHIND_UTC_MS);
    return [date.getUTCDate(), date.getUTCMonth() + 1].map(twoDigits).join('/');
  }
}

export function fmtDate(timeMs: number, options?: Intl.DateTimeFormatOptions): string {
  try {
    return new Intl.DateTimeFormat(localeTag(), options).format(timeMs);
  } catch {
    return new Date(timeMs).toLocaleDateString();
  }
}

/** The time that is left, as a clock: "1h02", and "1:05" in the last hour. It rests at "0:00". */
export function tnCountdown(leftMs: number): string {
  const seconds = Math.max(0, Math.ceil(leftMs / 1000));
  const minutes = Math.floor(seconds / 60);
  if (minutes >= 60) return `${Math.floor(minutes / 60)}h${twoDigits(minutes % 60)}`;
  return `${minutes}:${twoDigits(seconds % 60)}`;
}
