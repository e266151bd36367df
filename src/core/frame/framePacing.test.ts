/*
 * Checks the period estimate, steady pacing and the frame gate on invented clocks, without waiting
 * for real frames. The estimators get finished lists of intervals. Pacing runs in a closed loop,
 * where the pace just judged sets the next interval. The gate sees nine refreshes in order, since
 * each answer depends on the schedule left by the last.
 */
import { describe, expect, test } from 'vitest';
import { frameVsyncMs, iosVsyncMs } from './displayPeriod';
import { FrameGate, passFrameGate } from './frameGate';
import { FramePaceState, paceScreen, paceTarget, paceUpdate } from './framePacing';

const repeated = (...intervals: number[]) => Array.from({ length: 10 }, () => intervals).flat();

// A lone 40 ms is about 2.4 periods of 60 Hz, which rounds to two, hence 20. In the 120 Hz case 25
// ms is no multiple of 16.67, but both intervals are multiples of 8.33.
test.each([
  ['60 Hz with dropped frames', repeated(16.7, 33.3), 16.67],
  ['120 Hz that never keeps up', repeated(16.7, 25), 8.33],
  ['90 Hz', repeated(11.1, 22.2), 11.11],
  ['too few intervals', [40], 20],
  ['too few, midway between one period and two', [25], 25],
  ['a stalled page', [150], 0],
])('the display period of %s', (_what, intervals, periodMs) => {
  expect(frameVsyncMs(intervals, Math.min(...intervals))).toBeCloseTo(periodMs, 1);
});

test('an Apple display is either 60 or 120 Hz', () => {
  expect([repeated(17, 16, 33), repeated(8, 17, 17), [8]].map(iosVsyncMs)).toEqual([1000 / 60, 1000 / 120, 0]);
});

describe('steady pacing', () => {
  /** Plays a device whose frames cost `costMs`, and answers the pace of every frame. */
  function play(rt: FramePaceState, hz: number, seconds: number, auto: boolean, costMs: (now: number) => number) {
    const periodMs = 1000 / hz;
    const paces: number[] = [];
    for (let now = 1; now < seconds * 1000; ) {
      // A finished frame waits for the next refresh: 22 ms at 120 Hz takes three periods, 25 ms. A
      // lock can only lengthen that.
      const iv = Math.max(Math.ceil(costMs(now) / periodMs) * periodMs, paceTarget(rt, 0));
      now += iv;
      paceScreen(rt, now, iv, hz);
      paceUpdate(rt, { now, iv, cpu: 4, valid: true }, auto);
      paces.push(rt.k);
    }
    return paces;
  }

  // Three seconds end before the first trial is due, so the last pace is the one first settled on.
  test.each([
    ['a fast device runs free', 60, true, 10, 0],
    ['a slow one is not locked to 30 unasked', 60, true, 25, 1],
    ['but is when the player chose pacing', 60, false, 25, 2],
    ['a 120 Hz display offers 40', 120, true, 22, 3],
  ])('%s', (_what, hz, auto, costMs, k) => {
    expect(play(new FramePaceState(), hz, 3, auto, () => costMs).at(-1)).toBe(k);
  });

  // At 25 ms a frame, 4000 frames fill the slow 100 s. Waits of 4, 8, 16 and 32 s leave room for
  // four trials; without the doubling there would be far more.
  test('failed trials come ever more rarely, and a device that recovers runs free again', () => {
    const rt = new FramePaceState();
    const paces = play(rt, 120, 200, true, (now) => (now < 100_000 ? 22 : 7));
    const trialsAtFirst = paces.slice(0, 4000).filter((k, i) => k === 2 && paces[i - 1] === 3);
    expect(trialsAtFirst.length).toBeLessThanOrEqual(5);
    expect(paces.at(-1)).toBe(0);
  });
});

describe('the frame gate', () => {
  function framesPassed(hz: number, setUp: Partial<FrameGate>, pressedAt = -1): number[] {
    const gate = Object.assign(new FrameGate(), { periodMs: 1000 / hz }, setUp);
    return Array.from({ length: 9 }, (_, refresh) => refresh).filter((refresh) => {
      if (refresh === pressedAt) gate.inputMark = true;
      return passFrameGate(gate, refresh * gate.periodMs + (refresh % 3), refresh > 0);
    });
  }

  test('a cap gives even frames on a jittery clock', () => {
    expect(framesPassed(120, { targetMs: 1000 / 60 })).toEqual([0, 2, 4, 6, 8]);
    expect(framesPassed(60, { targetMs: 1000 / 20 })).toEqual([0, 3, 6]);
    expect(framesPassed(60, { targetMs: 1000 / 60 })).toHaveLength(9);
  });

  test('only under the lobby cap is a tap drawn at once', () => {
    // Refresh 3 falls between the frames due at 2 and 4, so only the press can let it through.
    expect(framesPassed(60, { targetMs: 1000 / 30, lobbyCap: true }, 3)).toContain(3);
    expect(framesPassed(60, { targetMs: 1000 / 30 }, 3)).not.toContain(3);
  });
});
