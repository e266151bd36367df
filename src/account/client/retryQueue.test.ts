// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type TestPlayer, TestServer } from '../../../server/testing/TestServer';
import { AccountClient } from '../AccountClient';
import { logout } from '../api/signIn';
import { flushRetry, readRetry } from './retryQueue';
import { RUN_QUEUED_TEXT, submitFree, submitSolo } from './runReports';
import { startRun } from './runTickets';

const NETWORKS = {
  up: (url, init) => server.fetch(url, init),
  down: () => Promise.reject(new TypeError('offline')),
  losesAnswers: (url, init) => server.fetch(url, init).then(() => Promise.reject(new TypeError('cut'))),
  failing: async () => Response.json({ ok: false, error: 'Erro.' }, { status: 503 }),
} satisfies Record<string, typeof fetch>;

let server: TestServer;
let ana: TestPlayer;
let account: AccountClient;
let network: keyof typeof NETWORKS;

/** The page as it is after a load: only the device's storage is left of the one before. */
function loadPage(): AccountClient {
  const client = Object.assign(new AccountClient(), { token: ana.token, user: ana.user() });
  client.runs.onRetryDone = vi.fn();
  return client;
}

async function finishRun(distance: number, atTheEnd: typeof network) {
  network = 'up';
  startRun(account);
  await account.runs.papers.ticket;
  server.advance(60_000);
  network = atTheEnd;
  return submitSolo(account, { distance, seconds: 60 });
}

beforeEach(async () => {
  localStorage.clear();
  server = new TestServer();
  ana = await server.signUp('Ana');
  account = loadPage();
  vi.stubGlobal('fetch', (url: string, init: RequestInit) => NETWORKS[network](url, init));
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each(['down', 'losesAnswers', 'failing'] as const)(
  'a result outlives a network that is %s and a reload',
  async (how) => {
    expect(await finishRun(2500.7, how)).toBe(RUN_QUEUED_TEXT);
    account = loadPage();
    await flushRetry(account);
    network = 'up';
    await flushRetry(account);
    expect([account.user?.best, readRetry()]).toEqual([2500, []]);
    expect(account.runs.onRetryDone).toHaveBeenCalledExactlyOnceWith(
      '/api/score',
      expect.objectContaining({ record: true }),
      expect.objectContaining({ seconds: 60 }),
    );
  },
);

test('after a sign-out it is still sent, and the next player hears nothing of it', async () => {
  await finishRun(2500, 'down');
  network = 'up';
  await logout(account);
  await flushRetry(account);
  expect([ana.user().best, account.user, readRetry()]).toEqual([2500, null, []]);
  expect(account.runs.onRetryDone).not.toHaveBeenCalled();
});

test('the queue keeps the newest twenty, for 11.5 hours, and through nine faults of the server', async () => {
  for (let run = 1; run <= 25; run++) await finishRun(run, 'failing');
  for (let tries = 0; tries < 9; tries++) await flushRetry(account);
  expect([readRetry().length, readRetry()[0]]).toMatchObject([20, { n: 9, body: { distance: 6 } }]);
  await flushRetry(account);
  expect(readRetry()[0]).toMatchObject({ n: 1, body: { distance: 7 } });
  vi.setSystemTime(Date.now() + 11.5 * 3_600_000 + 25);
  expect(readRetry()).toEqual([]);
});

test('a ticket that could not be had at the start is asked for again, but not for a run that is over', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  network = 'down';
  startRun(account);
  const abandoned = account.runs.papers;
  startRun(account);
  await vi.advanceTimersByTimeAsync(5000);
  network = 'up';
  expect(await submitSolo(account, { distance: 100, seconds: 5 })).toContain('a largada desta corrida não chegou');
  await vi.advanceTimersByTimeAsync(4000);
  await vi.waitFor(async () => expect(await account.runs.papers.ticket).not.toBeNull());
  expect([await submitSolo(account, { distance: 100, seconds: 5 }), await abandoned.ticket]).toEqual([true, null]);
});

test("a run that is too long is told its board's limit", async () => {
  await finishRun(100, 'up');
  startRun(account);
  const tooLong = { distance: 100, seconds: 7 * 3600 };
  expect(await submitSolo(account, tooLong)).toContain('até 3 horas');
  expect(await submitFree(account, tooLong)).toContain('até 6 horas');
});
