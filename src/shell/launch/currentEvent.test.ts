// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { writeJson } from '@/base/storage';
import { setEventVisuals } from '../settings/preferences';
import { currentEvent, EVENTS_KEY, themedEvent } from './currentEvent';

const HOUR_MS = 3_600_000;
const EVENT = { id: 'halloween-2026', start: 1, end: 10 * HOUR_MS };

function keep({ ageH = 1, serverH = 1, event = {} }): void {
  writeJson(EVENTS_KEY, {
    at: Date.now() - ageH * HOUR_MS,
    serverNow: serverH * HOUR_MS,
    event: { ...EVENT, ...event },
  });
}

beforeEach(() => localStorage.clear());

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

test('a theme is read with defaults and limits, and dresses the game only while the player allows it', () => {
  const theme = { id: 'hal<lo>ween', sky: { k: 7, moonScale: 900 }, decor: { set: 'halloween', lightning: 1 } };
  keep({ event: { theme } });
  expect(themedEvent()?.theme).toEqual({
    id: 'halloween',
    sky: { top: 0, horizon: 0, fog: 0, k: 1, moonScale: 320 },
    decor: { set: 'halloween', density: 1, lowDensity: 0.5, particles: 1, lightning: false },
  });
  setEventVisuals(false);
  expect([themedEvent(), currentEvent()?.id]).toEqual([null, EVENT.id]);
});
