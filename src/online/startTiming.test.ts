/*
 * Checks how relay time becomes a local start: the clock's offset is learned from timed answers, a
 * go time is converted with it or replaced by the page's own estimate, and the countdown and load
 * wait follow. Every moment is passed in as a number, so no test waits.
 */
import { describe, expect, it } from 'vitest';
import { MpClock } from './relay/link/MpClock';
import { loadWaitHolds, localGoAt, startRecord, stepCountdown } from './startTiming';

const AHEAD = 1_700_000_000_000;

/**
 * The answer is stamped midway between sending at 0 and arrival at 100, which makes the offset
 * exactly `ms`.
 */
function clockAhead(ms: number): MpClock {
  const clock = new MpClock();
  clock.add(0, 100, 50 + ms);
  return clock;
}

describe('the relay clock', () => {
  it('follows a small change at 4 ms a second, a large one at once, and no slow answer', () => {
    const clock = clockAhead(AHEAD);
    clock.add(0, 3000, 0);
    clock.add(0, 100, 50 + AHEAD + 200);
    // Two seconds after the first answer, at 4 ms each, gives 8 of the 200.
    expect([clock.offset(2100) - AHEAD, clock.jumps]).toEqual([8, 0]);
    for (let fast = 0; fast < 3; fast++) clock.add(2080, 2100, 2090 + AHEAD + 300);
    expect([clock.offset(2100) - AHEAD, clock.jumps]).toEqual([300, 1]);
  });

  it.each([
    [120, 0.12],
    [-5, 0],
    [-90, null],
    [2500, null],
  ])('reads a stamp of %d ms ago, across its wrap', (ms, age) => {
    const clock = clockAhead(0);
    const now = 104_900;
    expect(clock.age(clock.stamp(now - ms), now)).toBe(age);
  });
});

describe('the start', () => {
  it.each([
    [9500, 10_000, 10_000],
    [9500, 10_001, 9500],
    [3000, 4001, 3000],
    [3000, -3001, 3000],
    [-5, undefined, 0],
  ])('in %d ms, and by the relay at %s, is at %d', (startIn, goAt, expected) => {
    // With a start in 9500 ms the latest accepted go is min(10000, 10500), so 10001 falls back to
    // 9500; the 3 s cap makes −3000 the earliest.
    expect(localGoAt(startRecord(goAt && goAt + AHEAD, startIn, 0), clockAhead(AHEAD), 0, 3)).toBe(expected);
  });

  it('is counted down without ever rising', () => {
    // A `startAt` of 0 just subtracts the frame; 2500 would give 2.5 s, so the count stays at 1.
    expect([0, 500, 2500].map((startAt) => stepCountdown(1, 0.25, startAt, 0, 3))).toEqual([0.75, 0.5, 1]);
  });

  it('waits for the others three seconds once loaded, and twenty before', () => {
    // The wait runs from the later of `readyAt` and the start at 1000: 2000 + 3000, or 1000 +
    // 20000, the end itself excluded.
    const holds = (readyAt: number, now: number) => loadWaitHolds(false, readyAt, 1000, now);
    expect([holds(2000, 4999), holds(2000, 5000), holds(0, 20_999), holds(0, 21_000)]).toEqual([
      true,
      false,
      true,
      false,
    ]);
  });
});
