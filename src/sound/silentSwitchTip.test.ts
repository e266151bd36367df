// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { elById } from '@/base/dom/elements';
import { showSilentTip } from './silentSwitchTip';

it('shows only on an iPhone, and then not again for thirty days', () => {
  const showsOnDay = (day: number) => {
    vi.setSystemTime(new Date(2030, 0, day));
    showSilentTip();
    return document.querySelector('#silent-tip:not(.hidden)') !== null;
  };
  // Without an iPhone's user agent nothing is shown.
  expect(showsOnDay(1)).toBe(false);
  vi.stubGlobal('navigator', { userAgent: 'iPhone' });
  expect(showsOnDay(1)).toBe(true);
  elById('silent-tip-no').click();
  // Dismissed on day 1, the tip is 29 days old on day 30 and stays away; on day 32 it is 31 days
  // old and returns.
  expect([showsOnDay(30), showsOnDay(32)]).toEqual([false, true]);
});
