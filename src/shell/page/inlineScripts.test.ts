// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { installPage } from '../../../tests/support/game/page';
import { installDevice } from '../../../tests/support/standIns/device';

const HOUR_MS = 3_600_000;
const NOW = 100 * HOUR_MS;
/**
 * With `serverNow` at 0, `end` counts from the moment of storing: a record 2 hours old with an end
 * of 1 hour is over, though still within the 6 hours a record is good for.
 */
const events = (id: string, ageMs: number, end = 24 * HOUR_MS) => ({
  'corvena.events': { at: NOW - ageMs, serverNow: 0, event: { theme: { id }, end } },
});

beforeEach(() => vi.useFakeTimers({ now: NOW }));
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  ['a running event', events('natal', HOUR_MS), 'ev-t-natal'],
  ['an old record', events('natal', 7 * HOUR_MS), ''],
  ['an event that has ended since', events('natal', 2 * HOUR_MS, HOUR_MS), ''],
  ['an id that is none', events('Natal x', 0), ''],
  ['event visuals off', { ...events('natal', 0), 'corvena.evVisual': 'off' }, ''],
  ['junk', { 'corvena.events': '{' }, ''],
])('the first paint with %s', async (_name, stored, rootClass) => {
  const root = document.documentElement;
  root.className = '';
  delete root.dataset.uicor;
  installDevice({ stored: { ...stored, 'corvena.uicor': 'verde' } });
  // The script reads storage while it is being evaluated, so the root and the stored values must
  // be ready before the import.
  await import('./firstPaint');
  // The colour is expected even beside junk, because each step fails on its own.
  expect([root.className, root.dataset.uicor]).toEqual([rootClass, 'verde']);
});

test('the caption explains a slow download until the code has arrived', async () => {
  installPage();
  installDevice({ navigator: { language: 'en-GB' } });
  const marks: string[] = [];
  // The stub hands out this same array every time, so a later push is seen by the next check.
  vi.stubGlobal('performance', { getEntriesByName: () => marks });
  await import('./bootScreen');
  const captionAfter = (ms: number) => {
    vi.advanceTimersByTime(ms);
    return document.querySelector('#boot p')?.textContent;
  };
  // The waits add up to 6, 7 and 18 seconds, and each limit already counts as reached at its exact
  // value.
  expect([6000, 1000, 11_000].map(captionAfter)).toEqual([
    'Getting the road ready',
    'Slow connection · downloading the game',
    'First time is slow · then it is fast',
  ]);
  // The next check finds the mark, stops the timer and puts the usual caption back.
  marks.push('corvena:js');
  expect(captionAfter(1000)).toBe('Getting the road ready');
});
