/**
 * Which sky tonight has: the server's choice, a holiday, the running event, every fourth night, or the small hours. It
 * goes by the time of Brasília, so that all players have the same sky.
 */
import { BEHIND_UTC_MS } from '@/base/brasilia';
import { DAY_MS } from '@/base/durations';
import { isOneOf } from '@/base/fields';
import { fnv1a } from '@/base/hashes';
import { twoDigits } from '@/base/maths';
import { DAILY_NIGHTS, EVENT_NIGHTS, HOLIDAY_NIGHTS, type NightKey, SPECIAL_NIGHTS } from './skyThemes';

const SPECIAL_EVERY_DAYS = 4;
const DAWN_UNTIL_HOUR = 7;
/** What the server sends to have no special sky at all. */
const PLAIN = 'comum';

/** By month and day. */
const FIXED_HOLIDAYS: ReadonlyMap<string, NightKey> = new Map([
  ['01-01', 'anonovo'],
  ['06-12', 'namorados'],
  ['09-07', 'brasil'],
  ['10-12', 'criancas'],
  ['10-31', 'halloween'],
  ['12-24', 'natal'],
  ['12-25', 'natal'],
  ['12-31', 'anonovo'],
]);
/** By the days that are left until Easter. */
const MOVING_HOLIDAYS: ReadonlyMap<number, NightKey> = new Map([
  [0, 'pascoa'],
  [47, 'carnaval'],
  [48, 'carnaval'],
]);
const PANEL_SKIES: readonly NightKey[] = [...SPECIAL_NIGHTS, ...DAILY_NIGHTS, ...HOLIDAY_NIGHTS];

export interface NightChoice {
  readonly kind: NightKey | '';
  readonly why: 'painel' | 'data' | 'evento' | 'especial' | 'madrugada' | '';
}

export const ORDINARY_NIGHT: NightChoice = { kind: '', why: '' };

const wrapped = (n: number, count: number): number => ((n % count) + count) % count;
const dayOf = (moment: number): number => Math.floor((moment - BEHIND_UTC_MS) / DAY_MS);

/** The number of the day of Easter Sunday, by the Gregorian computus. */
function easterDay(year: number): number {
  const { floor } = Math;
  const [golden, century, inCentury] = [year % 19, floor(year / 100), year % 100];
  const moonShift = floor((century - floor((century + 8) / 25) + 1) / 3);
  const toFullMoon = (19 * golden + century - floor(century / 4) - moonShift + 15) % 30;
  const toSunday = (32 + 2 * (century % 4) + 2 * floor(inCentury / 4) - toFullMoon - (inCentury % 4)) % 7;
  const weekEarlier = floor((golden + 11 * toFullMoon + 22 * toSunday) / 451);
  return Date.UTC(year, 2, 22 + toFullMoon + toSunday - 7 * weekEarlier) / DAY_MS;
}

export function specialDayOf(moment: number): NightKey | '' {
  const date = new Date(moment - BEHIND_UTC_MS);
  const monthAndDay = [date.getUTCMonth() + 1, date.getUTCDate()].map(twoDigits).join('-');
  return FIXED_HOLIDAYS.get(monthAndDay) ?? MOVING_HOLIDAYS.get(easterDay(date.getUTCFullYear()) - dayOf(moment)) ?? '';
}

/** Drawn by lot, and drawn again when the night before drew the same. */
function dawnSky(day: number): NightKey {
  const count = DAILY_NIGHTS.length;
  const lotOf = (n: number): number => fnv1a(`corvena-ceu-${n}`) % count;
  const shift = lotOf(day) === lotOf(day - 1) ? 1 + (fnv1a(`corvena-ceu2-${day}`) % (count - 1)) : 0;
  return DAILY_NIGHTS[(lotOf(day) + shift) % count];
}

export function pickNightSky(moment: number, serverSky: string, eventTheme: string): NightChoice {
  if (serverSky === PLAIN) return ORDINARY_NIGHT;
  if (isOneOf(serverSky, PANEL_SKIES)) return { kind: serverSky, why: 'painel' };
  const holiday = specialDayOf(moment);
  if (holiday) return { kind: holiday, why: 'data' };
  const eventSky = EVENT_NIGHTS.get(eventTheme);
  if (eventSky) return { kind: eventSky, why: 'evento' };

  const day = dayOf(moment);
  if (day % SPECIAL_EVERY_DAYS === 0) {
    return { kind: SPECIAL_NIGHTS[wrapped(day / SPECIAL_EVERY_DAYS, SPECIAL_NIGHTS.length)], why: 'especial' };
  }
  const dawn = new Date(moment - BEHIND_UTC_MS).getUTCHours() < DAWN_UNTIL_HOUR;
  return dawn ? { kind: dawnSky(day), why: 'madrugada' } : ORDINARY_NIGHT;
}
