/**
 * What this device knows of the limited events: the server's last answer, held in memory and kept for the next visit.
 * It gives every room the same event on the same clock, and says when something about it has changed. The boot screen
 * reads the kept copy by the same rules (`shell/page/firstPaint.ts`).
 */
import { Listeners } from '@/base/collections/Listeners';
import { HOUR_MS } from '@/base/durations';
import { isFiniteNumber } from '@/base/fields';
import { readRecord, removeKey, writeJson } from '@/base/storage';
import type { EventRecord, EventsState } from '@/progress/events/eventRecords';
import { eventVisualsOn, setEventVisuals } from '../settings/preferences';
import { eventProgressOf, normalizeEventsState } from './eventsAnswer';

export const EVENTS_KEY = 'corvena.events';

const TRUSTED_FOR_MS = 6 * HOUR_MS;

const held = {
  /** Undefined until somebody asks: then the kept copy is read. */
  state: undefined as EventsState | null | undefined,
  /** Whether the player wants the events' look; likewise. */
  visuals: undefined as boolean | undefined,
};
const changes = new Listeners();

/** Called after every change that shows. */
export function onEventsChange(listener: () => void): void {
  changes.add(listener);
}

export function tellEventsChange(): void {
  changes.tell();
}

export function eventState(): EventsState | null {
  if (held.state === undefined) loadEventsCache();
  return held.state ?? null;
}

/** A copy that is too old is worth nothing, and neither is one from before the device's clock was set back. */
export function loadEventsCache(): void {
  const kept = readRecord(EVENTS_KEY);
  const { at, serverNow } = kept;
  const isSound = isFiniteNumber(at) && isFiniteNumber(serverNow) && isTrusted(at);
  held.state = isSound ? normalizeEventsState(kept, at) : null;
}

function isTrusted(at: number): boolean {
  const ageMs = Date.now() - at;
  return ageMs >= 0 && ageMs < TRUSTED_FOR_MS;
}

function keep(state: EventsState): void {
  held.state = state;
  writeJson(EVENTS_KEY, state);
}

/** What the screens and the scene show unasked. The panel is drawn when it opens. */
function shownPart(state: EventsState | null): string {
  const { event, preview, progress, leftover, next } = state ?? {};
  return JSON.stringify([
    [event?.id, event?.end, event?.theme, preview, progress],
    [leftover?.id, leftover?.progress],
    [next?.id, next?.start],
  ]);
}

/** Takes the place of everything known so far. */
export function takeEventsAnswer(answer: unknown): void {
  const before = shownPart(eventState());
  const state = normalizeEventsState(answer, Date.now());
  keep(state);
  if (shownPart(state) !== before) changes.tell();
}

export function forgetEvents(): void {
  held.state = null;
  removeKey(EVENTS_KEY);
}

/** Another player sits here now: the event goes on, but what was done and won in it was somebody else's. */
export function forgetEventProgress(): void {
  const state = eventState();
  if (!state?.progress && !state?.leftover) return;
  keep({ ...state, progress: null, leftover: null });
  changes.tell();
}

/** After a claim: the event may be the running one, or the one whose prizes are left over. */
export function applyEventProgress(eventId: string, answer: unknown): void {
  const state = eventState();
  const progress = eventProgressOf(answer);
  if (!state || !progress) return;
  if (state.event?.id === eventId) keep({ ...state, progress });
  else if (state.leftover?.id === eventId) keep({ ...state, leftover: { ...state.leftover, progress } });
  else return;
  changes.tell();
}

/** The time by the server's clock, in ms; by the device's when the server's is not known. */
export function eventNow(): number {
  const state = eventState();
  return state ? state.serverNow + (Date.now() - state.at) : Date.now();
}

/** The server tells of an event only once it runs, so its start plays no part. A preview outlives its end. */
export function currentEvent(): EventRecord | null {
  const state = eventState();
  if (!state?.event || !isTrusted(state.at)) return null;
  return state.preview || eventNow() < state.event.end ? state.event : null;
}

/** The running event, unless the player wants the game to keep its usual look. */
export function themedEvent(): EventRecord | null {
  return eventVisualsShown() ? currentEvent() : null;
}

export function eventVisualsShown(): boolean {
  held.visuals ??= eventVisualsOn();
  return held.visuals;
}

export function setEventVisualsShown(on: boolean): void {
  if (on === eventVisualsShown()) return;
  held.visuals = on;
  setEventVisuals(on);
  changes.tell();
}
