// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { HOUR_MS } from '@/base/durations';
import { writeJson } from '@/base/storage';
import {
  applyEventProgress,
  currentEvent,
  EVENTS_KEY,
  eventState,
  forgetEventProgress,
  loadEventsCache,
  onEventsChange,
  setEventVisualsShown,
  takeEventsAnswer,
  themedEvent,
} from './currentEvent';
import { normalizeEventsState } from './eventsAnswer';

const EVENT = { id: 'halloween-2026', start: 1, end: 10 * HOUR_MS };

/**
 * Stores an answer received `ageH` hours ago, when the server's clock stood at `serverH` hours.
 * The event's present time is their sum: 1 + 1 = 2 hours by default, well before the end at 10.
 */
function keep({ ageH = 1, serverH = 1, event = {}, preview = false }): void {
  writeJson(EVENTS_KEY, {
    at: Date.now() - ageH * HOUR_MS,
    serverNow: serverH * HOUR_MS,
    event: { ...EVENT, ...event },
    preview,
  });
  // The module holds its state in memory, so writing to storage alone would change nothing.
  loadEventsCache();
}

beforeEach(() => localStorage.clear());

// An age must be at least zero and under six hours, so exactly six is already too old. In the
// third case 9.5 + 1 = 10.5 hours lies past the end at 10.
test.each([
  ['the answer is six hours old', { ageH: 6 }],
  ['the clock was set back', { ageH: -1 }],
  ['it has ended since, by the server’s clock', { serverH: 9.5 }],
  ['its id is malformed', { event: { id: 'Halloween!' } }],
  ['it ends before it starts', { event: { start: 11 * HOUR_MS } }],
])('there is no event when %s', (_, kept) => {
  keep(kept);
  expect(currentEvent()).toBeNull();
});

test('a preview outlives its end', () => {
  // The clock reads 12 + 1 = 13 hours, past the end, but the copy is only an hour old and so still
  // counts.
  keep({ serverH: 12, preview: true });
  expect(currentEvent()?.id).toBe(EVENT.id);
});

test('a theme is read with defaults and limits, and dresses the game only while the player allows it', () => {
  const theme = {
    id: 'hal<lo>ween',
    accent: 'red;}',
    glow: '#FF8a2a',
    sky: { k: 7, moonScale: 900 },
    decor: { set: 'x' },
  };
  keep({ event: { theme } });
  // The refused accent comes out undefined, which `toEqual` treats as absent. `k` and `moonScale`
  // are brought down to their upper limits.
  expect(themedEvent()?.theme).toEqual({
    id: 'halloween',
    glow: '#FF8a2a',
    banner: '',
    sky: { top: 0, horizon: 0, fog: 0, k: 1, moonScale: 320 },
    decor: { set: 'x', density: 1, lowDensity: 0.5, particles: 1, lightning: false },
  });
  const heard = vi.fn();
  onEventsChange(heard);
  // The second call changes nothing, so the listener hears only one change.
  for (const on of [false, false]) setEventVisualsShown(on);
  expect([themedEvent(), currentEvent()?.id, heard.mock.calls.length]).toEqual([null, EVENT.id, 1]);
  // The choice is held in module memory, which clearing the storage does not reset, so it is put
  // back for later tests.
  setEventVisualsShown(true);
});

test('lists are cut, and what cannot be sold is left out', () => {
  const state = normalizeEventsState(
    {
      ttl: 5000,
      event: {
        ...EVENT,
        missions: Array.from({ length: 25 }, () => ({ goal: 0 })),
        shop: [{ item: 'paint:a', gold: 0.9 }, { gold: 5 }, { item: 'paint:b', gold: 7.9 }],
      },
    },
    9,
  );
  const { missions, shop } = state.event ?? {};
  // The gold of 0.9 is floored to 0 and its item dropped, the second entry has no item, and 7.9 is
  // sold for 7. The missing server time falls back to the 9 passed in.
  expect([state.ttl, state.serverNow, missions?.length, missions?.[0].goal, shop?.map(({ gold }) => gold)]).toEqual([
    60_000,
    9,
    20,
    1,
    [7],
  ]);
});

test('only what shows is told of, and progress belongs to one event and one player', () => {
  const done = { missions: [{ id: 'm', value: 1, done: true, claimed: false }] };
  const answer = { serverNow: HOUR_MS, event: EVENT, progress: done, leftover: { ...EVENT, id: 'criancas-2026' } };
  takeEventsAnswer(answer);
  const heard = vi.fn();
  onEventsChange(heard);
  // Neither `ttl` nor the offers belong to the part that is compared, so this answer is kept
  // without telling anyone.
  takeEventsAnswer({ ...answer, ttl: 70_000, event: { ...EVENT, offers: [{}] } });
  // This id matches neither the running event nor the leftover one, so the progress is ignored.
  applyEventProgress('natal-2026', done);
  expect(heard).not.toHaveBeenCalled();
  applyEventProgress('criancas-2026', done);
  expect([heard.mock.calls.length, eventState()?.leftover?.progress]).toEqual([1, done]);
  forgetEventProgress();
  // Reading the copy back shows that the progress was removed from storage too, not just from
  // memory.
  loadEventsCache();
  expect([eventState()?.event?.id, eventState()?.progress, eventState()?.leftover]).toEqual([EVENT.id, null, null]);
});
