import { expect, test, vi } from 'vitest';
import { partyWait } from '@/account/api/company/party';
import { sleep } from '@/base/frames';
import type { Game } from '@/core/Game';
import { followInbox } from './inboxLoop';

vi.mock('@/account/api/company/party', { spy: true });

const HELD_MS = 25_000;
const BEAT_MS = 30_000;
const MINUTE_MS = 60_000;

test('a request held in vain is followed by one on the beat, and news by one at once', async () => {
  vi.useFakeTimers({ now: 0 });
  vi.stubGlobal('document', { hidden: false });
  const askedAt: number[] = [];
  const inbox = { sq: 1, si: 'id' };
  vi.mocked(partyWait).mockImplementation(async (_account, { sq }) => {
    askedAt.push(performance.now());
    if (sq === inbox.sq) await sleep(HELD_MS);
    return { w: 1, nx: 0, invites: [], asks: [], nos: [], ...inbox };
  });
  const game = { account: { user: {}, token: 'a' }, state: 'menu', online: { match: null } } as unknown as Game;
  void followInbox(game, { take: () => {}, setHeld: () => {} });
  const sinceBeat = () => (askedAt.at(-1) ?? Number.NaN) % BEAT_MS;

  await vi.advanceTimersByTimeAsync(4 * MINUTE_MS);
  expect(askedAt[1] - askedAt[0]).toBeLessThan(1000);
  expect(sinceBeat()).toBeCloseTo(0);
  inbox.sq++;
  await vi.advanceTimersByTimeAsync(HELD_MS + 1000);
  expect(sinceBeat()).toBeCloseTo(HELD_MS + 200);
  vi.useRealTimers();
  vi.unstubAllGlobals();
});
