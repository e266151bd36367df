// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { applyLaunch } from '@/shell/launch/launchConfig';
import { platformBadgeHtml, platformOf, trackPlatform } from './platformBadges';

test('the last input says what a player drives with, while the switch is on', () => {
  vi.useFakeTimers();
  // Minus infinity stands for a pad never touched, earlier than any page input.
  const pad = { activeAt: -Infinity, state: { connected: false, wheel: false } } as Parameters<
    typeof trackPlatform
  >[0]['pad'];
  const report = vi.fn();
  // The first millisecond makes each input strictly later than the one before, as the tracker
  // compares with `>`; the next 2000 let one regular check run.
  const later = (change: () => void) => {
    vi.advanceTimersByTime(1);
    change();
    vi.advanceTimersByTime(2000);
    return report.mock.lastCall?.[0];
  };
  const usePad = (wheel: boolean) => () => {
    pad.activeAt = performance.now();
    Object.assign(pad.state, { connected: true, wheel });
  };

  trackPlatform({ pad, report });
  // With the switch off there is no report, no code and no badge.
  expect([report.mock.calls, platformOf({ pf: 'c' }), String(platformBadgeHtml('c'))]).toEqual([[], undefined, '']);
  applyLaunch({ plataforma: true });
  expect(report.mock.calls).toEqual([['p']]);
  expect([later(usePad(false)), later(usePad(true)), later(() => dispatchEvent(new Event('keydown')))]).toEqual([
    'c',
    'v',
    'p',
  ]);
  // A launch without the flag turns the switch off, which reports null.
  expect(later(() => applyLaunch({}))).toBeNull();
});
