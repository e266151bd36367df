// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DAY_MS } from '@/base/durations';
import { installDevice } from '../../tests/support/standIns/device';

const NOW = 1000 * DAY_MS;
type Rating = Awaited<ReturnType<typeof openApp>>['rating'];

/**
 * By default everything allows a request, so a case changes only what it is about. A negative
 * number of days puts an ask in the future, as when the clock has been set back.
 */
async function openApp({ races = 5, askedDaysAgo = [] as number[], on = true, marks = 'CorvenaPlay' } = {}) {
  const asks = askedDaysAgo.map((days) => NOW - days * DAY_MS);
  installDevice({
    navigator: { userAgent: `CorvenaApp ${marks}` },
    stored: { 'corvena.avaliacaoKey': { at: NOW, on }, 'corvena.avaliacao': { first: '', last: '', days: 1, asks } },
  });
  const request = vi.fn();
  vi.stubGlobal('corvenaShell', { hasPlugin: () => true, call: request });
  const { setRatingHost, ratingOnRun, ratingOnLevel, ratingOnRanked } = await import('./ratingPrompt');
  setRatingHost({ menuFree: () => true, racesStarted: () => races, onAsked: () => {} });
  return { rating: { ratingOnRun, ratingOnLevel, ratingOnRanked }, request };
}

beforeEach(() => vi.useFakeTimers({ now: NOW }));
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('asks 2 s after the last dialog has closed, and not for the next record', async () => {
  const { rating, request } = await openApp();
  document.body.innerHTML = '<div aria-modal="true"></div>';
  rating.ratingOnRun(true, 500);
  await vi.advanceTimersByTimeAsync(60_000);
  document.body.replaceChildren();
  // The dialog went at 60 s. The tick at 60.5 s is the first to find the menu free, so at 62 s
  // only 1.5 s have counted, and the tick at 62.5 s asks.
  await vi.advanceTimersByTimeAsync(2000);
  expect(request).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(500);
  rating.ratingOnRun(true, 900);
  // The ask just logged is far younger than the gap of 60 days, so this record brings no second
  // one.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(request.mock.calls).toEqual([['CorvenaReview', 'request', {}]]);
});

// Three asks at 300, 130 and 70 days fill the year's limit, although the gap of 60 days is over.
// With 400, 300 and 61 the oldest falls outside the 365 days, two remain, and the store is asked.
test.each([
  [{ races: 4 }, 0],
  [{ on: false }, 0],
  [{ marks: '' }, 0],
  [{ askedDaysAgo: [59] }, 0],
  [{ askedDaysAgo: [-1] }, 0],
  [{ askedDaysAgo: [300, 130, 70] }, 0],
  [{ askedDaysAgo: [400, 300, 61] }, 1],
])('a ranked win with %j asks %i times', async (app, asks) => {
  const { rating, request } = await openApp(app);
  rating.ratingOnRanked(true);
  await vi.advanceTimersByTimeAsync(5000);
  expect(request).toHaveBeenCalledTimes(asks);
});

/**
 * Level 10 is a milestone, so only the loss can hold it back, which it does for 5 minutes.
 */
function levelAfterLoss(rating: Rating, minutes: number): void {
  rating.ratingOnRanked(false);
  vi.advanceTimersByTime(minutes * 60_000);
  rating.ratingOnLevel(9, 10);
}

// A record has to beat at least 500 m. From 100 to 149 no further fifty is reached, as both give 2
// when divided by 50 and rounded down; 150 gives 3. A start from level 0 never counts.
test.each<[string, (rating: Rating) => void, number]>([
  ['a record over 499 m', (rating) => rating.ratingOnRun(true, 499), 0],
  ['level 4 to 5', (rating) => rating.ratingOnLevel(4, 5), 1],
  ['level 0 to 5', (rating) => rating.ratingOnLevel(0, 5), 0],
  ['level 100 to 149', (rating) => rating.ratingOnLevel(100, 149), 0],
  ['level 149 to 150', (rating) => rating.ratingOnLevel(149, 150), 1],
  ['a level just after a loss', (rating) => levelAfterLoss(rating, 2), 0],
  ['a level long after a loss', (rating) => levelAfterLoss(rating, 6), 1],
])('%s', async (_name, happen, asks) => {
  const { rating, request } = await openApp();
  happen(rating);
  // Long enough for the first tick at 0.5 s and the 2 s of quiet after it.
  await vi.advanceTimersByTimeAsync(5000);
  expect(request).toHaveBeenCalledTimes(asks);
});
