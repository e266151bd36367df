/** What an event's records are called, in the player's language; and how its dates and waits are written. */
import { MINUTE_MS } from '@/base/durations';
import { eventNow } from '@/shell/launch/currentEvent';
import { trData } from '@/shell/text/texts';
import type { EventMission, EventRecord } from './eventRecords';

const HOUR_MIN = 60;
const DAY_MIN = 24 * HOUR_MIN;
const YEAR = /-\d{4}$/;
/** The kind of thing, which a swatch already shows. */
const KIND_WORD = /^(?:Pintura|Neon) /;

/** An event that comes back has the same name: "halloween-2026" is "halloween". */
export function baseId(eventId: string): string {
  return eventId.replace(YEAR, '');
}

export function eventName({ id, name }: Pick<EventRecord, 'id' | 'name'>): string {
  return trData(`evento.${baseId(id)}.name`, name);
}

export function bannerTitle(event: EventRecord): string {
  const { banner } = event.theme;
  return banner ? trData(`evento.${baseId(event.id)}.banner`, banner) : eventName(event);
}

export function missionText(event: EventRecord, { id, text }: EventMission): string {
  return trData(`evento.${event.id}.m.${id}`, text);
}

export function eventItemName(item: string, name: string): string {
  return trData(`evento.item.${item}.n`, name);
}

export function eventItemDesc(item: string, desc: string): string {
  return trData(`evento.item.${item}.d`, desc);
}

export function shortItemName(item: string, name: string): string {
  return trData(`evento.item.${item}.s`, name.replace(KIND_WORD, ''));
}

/** "2d 5h", "3h 7min"; the last minute and whatever is over read "1 min". */
export function timeLeft(until: number): string {
  const minutes = Math.max(0, Math.floor((until - eventNow()) / MINUTE_MS));
  const [days, hours] = [Math.floor(minutes / DAY_MIN), Math.floor((minutes % DAY_MIN) / HOUR_MIN)];
  if (days > 0) return `${days}d ${hours}h`;
  return hours > 0 ? `${hours}h ${minutes % HOUR_MIN}min` : `${Math.max(1, minutes)} min`;
}
