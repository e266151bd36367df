import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type PartyNews, partyWait } from '@/account/api/company/party';
import { sleep } from '@/base/frames';
import type { Game } from '@/core/Game';
import { followInbox } from './inboxLoop';

vi.mock('@/account/api/company/party', { spy: true });

const LONGEST_HOLD_MS = 25_000;
const BEAT_MS = 30_000;
const MINUTE_MS = 60_000;

const noNews = (): PartyNews => ({ nx: 0, invites: [], asks: [], nos: [], sq: 1, si: 'id' });
const inMenu = () => ({ account: { user: {}, token: 'a' }, state: 'menu', online: { match: null } }) as unknown as Game;

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('document', { hidden: false });
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('an invitation always finds a request waiting within a second, and each beat has one', async () => {
  vi.advanceTimersByTime(BEAT_MS / 2);
  const asked: number[] = [];
  const answered: number[] = [];
  vi.mocked(partyWait).mockImplementation(async (_account, { sq, holdMs = 0 }) => {
    asked.push(performance.now());
    if (sq > 0) await sleep(Math.min(holdMs, LONGEST_HOLD_MS));
    answered.push(performance.now());
    return noNews();
  });
  void followInbox(inMenu(), { take: () => {}, setHeld: () => {} });

  await vi.advanceTimersByTimeAsync(4 * MINUTE_MS);
  expect(Math.max(...asked.slice(1).map((at, i) => at - answered[i]))).toBeLessThan(1000);
  expect(asked.filter((at) => at % BEAT_MS < 1000)).toHaveLength(8);
});

test('the refused request of a session that has ended does not make the next one wait', async () => {
  const game = inMenu();
  vi.mocked(partyWait).mockImplementation(async ({ token }) => {
    await sleep(1000);
    return token === game.account.token ? noNews() : null;
  });
  const setHeld = vi.fn();
  void followInbox(game, { take: () => {}, setHeld });
  await vi.advanceTimersByTimeAsync(500);
  game.account.token = 'b';
  await vi.advanceTimersByTimeAsync(2000);
  expect(setHeld.mock.calls).toEqual([[true]]);
});
