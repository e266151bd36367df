// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { loanLeftFor } from '@/cars/owned/itemLoans';
import { accountLevel, saveAccountLevel } from '../../../server/progress/levels/accountLevels';
import { TestServer } from '../../../server/testing/TestServer';
import { AccountClient } from '../AccountClient';
import { clear, refresh } from '../client/session';
import { claimDaily, claimPass, levelsBoost, passe2, passe2Buy, progress } from './progression';

// Runs the client's progression calls against a `TestServer`, with the global `fetch` stubbed to
// hand it each request. `gameOn` sets the server's day, signs Ana up and returns the server, her
// account and a line that a test can cut. Cutting it and repeating a call shows whether the nonce
// kept by `withNonce` makes a retry the same act. The stub is global, so it is removed after each
// test.
afterEach(() => vi.unstubAllGlobals());

/** Ana's game on a server of that day. While `isCut` is true, answers get lost. */
async function gameOn(time: string) {
  const server = new TestServer();
  server.setTime(time);
  const ana = await server.signUp('Ana');
  const account = Object.assign(new AccountClient(), { token: ana.token, user: ana.user() });
  const line = { isCut: false };
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    const answer = await server.fetch(url, init);
    // Thrown only after the server has handled the request: the reward or purchase stands, and
    // just its answer is lost.
    if (line.isCut) throw new TypeError('cut');
    return answer;
  });
  return { server, account, line };
}

test('a reward whose answer was lost is not paid again, and the screens hear of it', async () => {
  const { server, account, line } = await gameOn('2026-10-10 12:00');
  account.onProgress = vi.fn();
  expect((await progress(account))?.daily.can).toBe(true);
  line.isCut = true;
  expect(await claimDaily(account)).toMatchObject({ ok: false, net: true });
  line.isCut = false;
  // Route, day and body are unchanged, so the retry goes out under the same nonce and gets the
  // first answer: gold ends at 50, not 100.
  expect(await claimDaily(account)).toMatchObject({ ok: true, gold: 50 });
  expect(account.user?.gold).toBe(50);
  expect(account.onProgress).toHaveBeenLastCalledWith(
    expect.objectContaining({ daily: expect.objectContaining({ can: false }) }),
    [],
  );

  await server.admin('pass-xp', 'Ana', '800');
  expect(await claimPass(account, 2, 'free')).toMatchObject({ ok: true, got: '160 de ouro' });
  clear(account);
  expect(account.progressState).toBeNull();
});

test('levels of the pass whose answer was lost are bought once, and the next ones again', async () => {
  const { server, account, line } = await gameOn('2026-10-19 00:00');
  server.give('Ana', { gems: 1000 });
  const buy = async () => {
    const { season, tier, prices } = await passe2(account);
    // The order is frozen when `buy` is awaited. Calling `first` twice repeats one purchase, while
    // a new `buy` reads the higher tier and so makes another.
    return () => passe2Buy(account, { kind: 'skip', gems: 200, season, tier, levels: prices?.skipLevels });
  };
  const first = await buy();
  line.isCut = true;
  expect(await first()).toMatchObject({ ok: false, net: true });
  line.isCut = false;
  expect(await first()).toMatchObject({ ok: true, levels: 10 });
  expect(await (await buy())()).toMatchObject({ ok: true, passe2: { tier: 20 } });
  // Two purchases of 200 were paid, not three: 1000 - 400 = 600.
  expect(account.user?.gems).toBe(600);
});

test('a boost does not make what is lent last longer', async () => {
  const { server, account } = await gameOn('2026-10-10 12:00');
  const ana = server.idOf('Ana');
  saveAccountLevel(server.backEnd, ana, { ...accountLevel(server.backEnd, ana), boosts: [30] });
  await server.admin('loan', 'Ana', 'paint:chrome', '60');
  await refresh(account);
  server.advance(50_000);
  expect(await levelsBoost(account)).toMatchObject({ ok: true, min: 30 });
  expect(account.user?.lv.x2u).toBeGreaterThan(0);
  // Lent for 60 s, of which 50 s have passed, so at most 10 s remain whatever the boost's answer
  // brings.
  expect(loanLeftFor('paint:chrome')).toBeLessThanOrEqual(10_000);
});

test('the second pass is kept as it was last told, also by a refusal', async () => {
  const { account } = await gameOn('2026-10-18 23:59');
  expect(await passe2(account)).toMatchObject({ on: false });
  // `keepPasse2` stores only a state that is `on`, so the eve of the season leaves nothing behind.
  expect(account.passe2State).toBeNull();
  vi.unstubAllGlobals();

  const later = await gameOn('2026-10-19 00:00');
  const refused = await passe2Buy(later.account, { kind: 'premium', gems: 1 });
  expect(refused).toMatchObject({ ok: false, gold: 0, passe2: { on: true } });
  // This account never called `passe2`: the state can only come from the refusal, which `act`
  // keeps without looking at `ok`.
  expect(later.account.passe2State).toMatchObject({ name: 'Sakura', premium: false });
});
