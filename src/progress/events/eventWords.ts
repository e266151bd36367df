/** What an event's records are called, in the player's language; and how its dates and waits are written. */
import { timeParts } from '@/base/durations';
import { eventNow } from '@/shell/launch/currentEvent';
import { dataText } from '@/shell/text/dataTexts';
import type { EventRecord } from './eventRecords';

const YEAR = /-\d{4}$/;
/** The kind of thing, which a swatch already shows. */
const KIND_WORD = /^(?:Pintura|Neon) /;

/** An event that comes back has the same name: "halloween-2026" is "halloween". */
export function baseId(eventId: string): string {
  return eventId.replace(YEAR, '');
}

export function bannerTitle({ theme, name }: EventRecord): string {
  return dataText(theme.banner || name);
}

export function shortItemName(name: string): string {
  return dataText(name.replace(KIND_WORD, ''));
}

/** "2d 5h", "3h 7min"; the last minute and whatever is over read "1 min". */
export function timeLeft(until: number): string {
  const { d, h, m } = timeParts(until - eventNow());
  if (d > 0) return `${d}d ${h}h`;
  return h > 0 ? `${h}h ${m}min` : `${Math.max(1, m)} min`;
}
