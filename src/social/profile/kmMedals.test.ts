/*
 * Checks which medal steps a profile shows for a distance, and how many kilometres remain to the
 * next, from nothing driven up to all steps earned.
 */
import { expect, test } from 'vitest';
import { kmTo, MEDAL_STEPS_KM, medalsFor, medalsShown } from './kmMedals';

test.each([
  [123_456_000, [100, 1000, 5000, 10_000, 50_000, 100_000, 200_000], 200_000, 76_544],
  [0, [100, 1000, 5000, 10_000, 50_000], 100, 100],
  [99_999.9, [100, 1000, 5000, 10_000, 50_000], 100, 1],
  [1e9, MEDAL_STEPS_KM, undefined, undefined],
])(
  'after %d m a profile shows the medals that count for it, and how far the next one is',
  (metres, shown, next, left) => {
    expect(medalsShown(medalsFor(metres))).toEqual({ shown, next });
    expect(next && kmTo(next, metres)).toBe(left);
  },
);
