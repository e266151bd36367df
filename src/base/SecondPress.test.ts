/*
 * Steps a fake clock past the 3000 ms limit to check when a press counts as the confirming one and
 * when the wait runs out.
 */
import { expect, test, vi } from 'vitest';
import { SecondPress } from './SecondPress';

test('only a second press on the same thing counts, and only soon after the first', () => {
  vi.useFakeTimers();
  const whenOver = vi.fn();
  const sure = new SecondPress(3000);
  const press = (what: string) => sure.press(what, whenOver);

  // The first "kick 3" takes the place of "leave" and asks anew.
  expect([press('leave'), press('kick 3'), press('kick 3'), sure.armed]).toEqual([false, false, true, '']);
  vi.advanceTimersByTime(3000);
  expect(whenOver).not.toHaveBeenCalled();

  press('leave');
  vi.advanceTimersByTime(3000);
  expect(whenOver).toHaveBeenCalledTimes(1);
  expect([press('leave'), sure.armed]).toEqual([false, 'leave']);
  vi.useRealTimers();
});
