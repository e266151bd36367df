// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { toBase64Url } from '@/base/base64Url';
import { followLink } from '@/base/dom/handOver';
import { AccountClient } from '../AccountClient';
import { googleAppPoll } from '../api/otherWaysIn';
import { captureReferral } from '../client/deviceId';
import { appSignInCode } from './appSignInCode';
import { prewarmGoogleApp, signInGoogleApp } from './googleApp';
import { sha256 } from './secrets';

// The tests run signInGoogleApp on fake timers with the poll and the link mocked, so no browser
// opens and no server is asked. begin starts a sign-in and collects what the player and the
// browser would get, and each test then moves the poll's answer or the clock.
vi.mock('@/base/dom/handOver');
vi.mock('../api/otherWaysIn');

beforeEach(() => {
  vi.useFakeTimers();
  // The reset also drops the calls of the test before, on which calls[0] and the count of 151
  // depend.
  vi.mocked(googleAppPoll).mockReset().mockResolvedValue('pending');
});
afterEach(() => vi.useRealTimers());

async function begin() {
  // With a pair ready, signInGoogleApp reaches followLink before its first await, so note and link
  // can be read as soon as the call returns.
  await prewarmGoogleApp();
  let note = '';
  const outcome = signInGoogleApp(new AccountClient(), (markup) => {
    note = markup.toString();
  });
  const link = new URL(vi.mocked(followLink).mock.lastCall?.[0].href ?? '').searchParams;
  return { outcome, note, link, challenge: link.get('c') ?? '' };
}

test("shows the page's code, keeps the verifier out of the link, and polls at once on coming back", async () => {
  captureReferral(new URLSearchParams({ ref: 'Ana Lu' }));
  const { outcome, note, link, challenge } = await begin();
  // The page makes the account, and has to know whose friend it is.
  expect(link.get('ref')).toBe('Ana Lu');
  expect(note).toContain(appSignInCode(challenge));
  vi.mocked(googleAppPoll).mockResolvedValue(null);
  document.dispatchEvent(new Event('visibilitychange'));
  expect(await outcome).toBeNull();
  expect(toBase64Url(await sha256(vi.mocked(googleAppPoll).mock.calls[0][1]))).toBe(challenge);
});

test('a second sign-in cancels the first, has a challenge of its own, and gives up after five minutes', async () => {
  const first = await begin();
  const second = await begin();
  expect(await first.outcome).toBe('cancel');
  expect(second.challenge).not.toBe(first.challenge);
  await vi.advanceTimersByTimeAsync(400_000);
  expect(await second.outcome).toContain('O tempo para entrar acabou');
  // Polls fall at 2 s, 4 s and so on. The 150th, at 300 s, is still within the limit and plans one
  // more, which gives up at 302 s. The first sign-in adds none, being cancelled before its first
  // timer.
  expect(googleAppPoll).toHaveBeenCalledTimes(151);
});
