// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { AccountClient } from '@/account/AccountClient';
import { HOUR_MS } from '@/base/durations';
import { type TestPlayer, TestServer } from '../../../server/testing/TestServer';
import type { CarreiraResultado } from '../rules/phaseRecord';
import { ResultPost } from './ResultPost';

const WON: CarreiraResultado = { fim: 'chegou', d: 1500, t: 23, raspoes: 5, nitro: 9, fugas: 0, rivais: [23.65] };

/**
 * Each entry fails at a different point: down rejects before the server hears anything,
 * losesAnswers lets the server do its work and then hides the reply, and signedOut answers 401 in
 * the server's place.
 */
const NETWORKS = {
  up: (url, init) => server.fetch(url, init),
  down: () => Promise.reject(new TypeError('offline')),
  losesAnswers: (url, init) => server.fetch(url, init).then(() => Promise.reject(new TypeError('cut'))),
  signedOut: async () => Response.json({ ok: false, status: 401, error: 'Entre de novo.' }, { status: 401 }),
} satisfies Record<string, typeof fetch>;

let server: TestServer;
let ana: TestPlayer;
let network: keyof typeof NETWORKS;

/** The page as it is after a load, with this player signed in. */
function postOf(player: TestPlayer): ResultPost {
  // A fresh client and post each time, so nothing held in memory carries over and only
  // localStorage links one page load to the next.
  const account = Object.assign(new AccountClient(), { token: player.token, user: player.user() });
  return new ResultPost(account, () => {});
}

const unsent = () => localStorage.getItem('corvena.cr.pend');
const goldOf = (player: TestPlayer) => player.user().gold;

/** Drives the first fase, and loses the network at its line. */
async function finishRun(atTheLine: typeof network): Promise<void> {
  const { tentativa = '' } = await ana.ok('POST /api/carreira', { act: 'preparar', fase: 'c1-01', car: 'aero' });
  await ana.ok('POST /api/carreira', { act: 'largar', tentativa });
  server.advance(60_000);
  // Switched after the start has gone through, so only the finish meets the broken line, and
  // switched back so that later flushes reach the server.
  network = atTheLine;
  await postOf(ana).send(tentativa, WON, 'Ana');
  network = 'up';
}

beforeEach(async () => {
  localStorage.clear();
  server = new TestServer();
  ana = await server.signUp('Ana');
  network = 'up';
  vi.stubGlobal('fetch', (url: string, init: RequestInit) => NETWORKS[network](url, init));
});

test.each(['down', 'losesAnswers', 'signedOut'] as const)(
  'with the network %s, a result is paid later, once',
  async (net) => {
    await finishRun(net);
    expect(unsent()).not.toBeNull();
    // The first flush delivers the result and clears the key, the second finds nothing to send.
    // With losesAnswers the server gets the same result twice, yet the gold stays at 108.
    for (let opening = 0; opening < 2; opening++) await postOf(ana).flush();
    expect([unsent(), goldOf(ana)]).toEqual([null, 108]);
  },
);

test('a result waits for its own player, and not for ever', async () => {
  await finishRun('down');
  const bia = await server.signUp('Bia');
  await postOf(bia).flush();
  expect([unsent() !== null, goldOf(bia)]).toEqual([true, 0]);
  // One millisecond past the two hours for which a result is kept, so Ana's own flush drops it
  // unsent and her gold stays 0.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 2 * HOUR_MS + 1);
  await postOf(ana).flush();
  expect([unsent(), goldOf(ana)]).toEqual([null, 0]);
});
