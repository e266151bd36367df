// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AccountClient } from '@/account/AccountClient';
import { HOUR_MS } from '@/base/durations';
import { PledgeStore } from './PledgeStore';

// The clock is faked so that a test can skip ahead, and the storage is emptied so that news told
// in one test does not count as told in the next.
beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function storeFor(answer: { n: number; ms: object[] }) {
  // `answer` is spread at each request, not once, so a test that changes its object changes the
  // next reply.
  vi.stubGlobal('fetch', async () =>
    Response.json({ ok: true, mode: 'preview', goal: 200, pledged: false, ...answer }),
  );
  const store = new PledgeStore(new AccountClient());
  const told: string[] = [];
  store.onMark = ({ text }) => told.push(text);
  return { store, told };
}

test('an answer that comes late takes no confirmation back', async () => {
  const answer = { n: 90, ms: [] };
  const { store } = storeFor(answer);
  await store.load();
  answer.n = 80;
  await store.load();
  expect(store.n).toBe(90);
  // The lower count was refused right after the higher one; 41 seconds later the same 80 is
  // believed.
  vi.advanceTimersByTime(41_000);
  await store.load();
  expect(store.n).toBe(80);
});

test('of all news only the latest is told, once on a device, and none that is two days old', async () => {
  const at = (hours: number, text: string) => ({ k: text, at: Date.now() - hours * HOUR_MS, n: 1, goal: 2, text });
  const answer = { n: 1, ms: [at(49, 'old'), at(3, 'first'), at(1, 'second')] };
  // The storage is kept between the two rounds, so the second store acts as a later visit on the
  // same device: it tells nothing, yet still has 'second' as its latest mark. At 49 hours 'old'
  // lies just past the two days.
  for (const expected of [['second'], []]) {
    const { store, told } = storeFor(answer);
    await store.load();
    expect([told, store.latestMark()?.text]).toEqual([expected, 'second']);
  }
});
