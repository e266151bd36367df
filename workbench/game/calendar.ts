// Makes the game believe that it is a given day, on which a given event runs.
import { DAY_MS } from '@/base/durations';
import { takeEventsAnswer } from '@/shell/launch/currentEvent';
import type { SceneParams } from '../scene';

/** An evening with no holiday and no special sky, so that a picture does not depend on the day that it is taken. */
const ORDINARY_EVENING = '2026-03-10T21:00';

const EVENT_THEMES: Readonly<Record<string, object | undefined>> = {
  halloween: {
    sky: { top: 0x0a0316, horizon: 0x4a1a52, fog: 0x1e0c2a, k: 0.7, moon: 0xff9a40, moonScale: 260 },
    decor: { set: 'halloween', lightning: true },
  },
  criancas: { decor: { set: 'criancas' } },
};

/** What `/api/events` answers here. The back end has a clock of its own. */
let answer: object | null = null;

/** `date` is in the time of Brasília; `date=server` leaves the calendar and its events to the back end. */
export function storeCalendar(params: SceneParams): void {
  const date = params.text('date', ORDINARY_EVENING);
  if (date === 'server') return;
  const serverNow = Date.parse(`${date}-03:00`);
  const id = params.text('event', '');
  const theme = EVENT_THEMES[id];
  const event = theme && {
    id: `${id}-2026`,
    start: serverNow - DAY_MS,
    end: serverNow + DAY_MS,
    theme: { id, ...theme },
  };
  if (!answer) answerEvents();
  answer = { ok: true, serverNow, event };
  takeEventsAnswer(answer);
}

function answerEvents(): void {
  const { fetch } = globalThis;
  globalThis.fetch = async (resource, options) =>
    String(resource).endsWith('/api/events') ? Response.json(answer) : fetch(resource, options);
}
