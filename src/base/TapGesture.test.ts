/*
 * Runs short scripts of presses and pauses against a fake clock and compares the calls heard, in
 * order, with those expected.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { TapGesture } from './TapGesture';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

// A script is a row of calls and of milliseconds to wait.
test.each([
  ['a tap waits for a second one', 'down 50 up 299', []],
  ['and then counts', 'down 50 up 300', ['tap']],
  ['two quick taps are one double', 'down 50 up 100 down 50 up 999', ['double']],
  ['two slow taps are two', 'down 50 up 305 down 5 up 999', ['tap', 'tap']],
  ['a hold is no tap', 'down 280 up 999', ['hold true', 'hold false']],
  ['a repeating key does not delay the hold', 'down 200 down 80', ['hold true']],
  ['cancel releases a hold', 'down 300 cancel up 999', ['hold true', 'hold false']],
  ['cancel keeps a finished tap', 'down 50 up cancel 999', ['tap']],
])('%s', (_name, script, expected) => {
  const heard: string[] = [];
  const gesture = new TapGesture({
    tap: () => heard.push('tap'),
    double: () => heard.push('double'),
    hold: (on) => heard.push(`hold ${on}`),
  });
  // In "two slow taps" the releases are 305 + 5 = 310 ms apart, less than the 320 of a double.
  // Still they count as two, because the first was reported after 300 ms and that forgets its
  // release.
  for (const step of script.split(' ')) {
    if (step === 'down' || step === 'up' || step === 'cancel') gesture[step]();
    else vi.advanceTimersByTime(Number(step));
  }
  expect(heard).toEqual(expected);
});
