// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DAY_MS } from '@/base/durations';
import type { CarreiraResultado } from '@/career/rules/phaseRecord';
import { revokeSessions } from '../../../server/account/sessions';
import { TEST_PASSWORD, type TestPlayer, TestServer } from '../../../server/testing/TestServer';
import { AccountClient } from '../AccountClient';
import { finishCareerRun, startCareerRun } from '../api/career';
import { logout } from '../api/signIn';
import { dropReserve, earnerNow, flushRetry, readRetry, reservePapers } from './retryQueue';
import { postRunReport, RUN_QUEUED_TEXT, submitSolo } from './runReports';
import { startRun } from './runTickets';

/**
 * The ways that a request can go. `server` is read at each call, so they follow the new server of
 * every test.
 */
const NETWORKS = {
  up: (url, init) => server.fetch(url, init),
  down: () => Promise.reject(new TypeError('offline')),
  // The server does its work and only the answer is lost, so a second post of the same result must
  // not count twice.
  losesAnswers: (url, init) => server.fetch(url, init).then(() => Promise.reject(new TypeError('cut'))),
  // An answer does come, but the request never reaches the test server.
  failing: async () => Response.json({ ok: false, error: 'Erro.' }, { status: 503 }),
} satisfies Record<string, typeof fetch>;

let server: TestServer;
let ana: TestPlayer;
let account: AccountClient;
let network: keyof typeof NETWORKS;

/** The page as it is after a load: only the device's storage is left of the one before. */
function loadPage(player: Pick<TestPlayer, 'token' | 'user'> = ana): AccountClient {
  // Token and user are put in directly, without a sign-in. The new client has empty bookkeeping
  // and its own `onRetryDone`, so calls are counted per page.
  const client = Object.assign(new AccountClient(), { token: player.token, user: player.user() });
  client.runs.onRetryDone = vi.fn();
  return client;
}

/**
 * Starts a run with the line up and switches to `atTheEnd` just before the score is posted, so
 * that only the result meets the bad network.
 */
async function finishRun(distance: number, atTheEnd: typeof network) {
  network = 'up';
  startRun(account);
  // The ticket has to be here before the network changes, or the run could end up without one.
  await account.runs.papers.ticket;
  // Moves the server's clock on by the 60 seconds that the run claims.
  server.advance(60_000);
  network = atTheEnd;
  return submitSolo(account, { distance, seconds: 60 });
}

beforeEach(async () => {
  localStorage.clear();
  server = new TestServer();
  ana = await server.signUp('Ana');
  account = loadPage();
  // `network` is looked up at each request, so a test can switch it at any moment.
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
    // A round on the bad network must leave the result in the queue for the next one.
    await flushRetry(account);
    network = 'up';
    await flushRetry(account);
    // The 2500.7 m driven are kept as whole metres.
    expect([account.user?.best, readRetry()]).toEqual([2500, []]);
    // Told once, although there were two rounds and, where answers get lost, the server had
    // already seen the result.
    expect(account.runs.onRetryDone).toHaveBeenCalledExactlyOnceWith(
      expect.objectContaining({ path: '/api/score', reply: expect.objectContaining({ record: true }) }),
    );
  },
);

test('what waits until a crash can no longer be undone is left to a later page, and to none once the run goes on', async () => {
  const crash = async () => {
    startRun(account);
    await account.runs.papers.ticket;
    await submitSolo(account, { distance: 2500, seconds: 60, papers: reservePapers(account) });
  };
  network = 'up';
  await crash();
  // Stands for the run going on: the held result is thrown away, not sent.
  dropReserve(account);
  expect(readRetry()).toEqual([]);

  await crash();
  server.advance(60_000);
  // At first neither the page that holds the result nor a fresh one may send it, so one stays
  // queued and the best is 0. A minute later it is sent.
  for (const afterMs of [0, 60_000]) {
    // Without fake timers this moves only the date; timers and promises go on in real time.
    vi.setSystemTime(Date.now() + afterMs);
    for (const page of [account, loadPage()]) await flushRetry(page);
    expect([readRetry().length, ana.user().best]).toEqual(afterMs ? [0, 2500] : [1, 0]);
  }
});

test('after a sign-out it is still sent, and the next player hears nothing of it', async () => {
  await finishRun(2500, 'down');
  network = 'up';
  await logout(account);
  await flushRetry(account);
  // Nobody is signed in, and still the result has reached Ana.
  expect([ana.user().best, account.user, readRetry()]).toEqual([2500, null, []]);
  expect(account.runs.onRetryDone).not.toHaveBeenCalled();
});

test('a result whose session was ended from another device waits for the next one of its player', async () => {
  const bia = await server.signUp('Bia');
  // The session ends before the run does, so it is the server that turns the result away, not the
  // network.
  revokeSessions(server.backEnd, ana.id);
  await finishRun(2500, 'up');
  // Ana's page still has the ended session and Bia's belongs to somebody else. Neither may use up
  // the result, and Bia must not be credited with it.
  for (const player of [ana, bia]) await flushRetry(loadPage(player));
  expect([readRetry().length, bia.user().best]).toEqual([1, 0]);
  const { token } = await server.guest.ok('POST /api/login', { name: 'Ana', password: TEST_PASSWORD });
  await flushRetry(loadPage({ token, user: ana.user }));
  expect([readRetry(), ana.user().best]).toEqual([[], 2500]);
});

test('runs that began without a line push out none that counts: they could only be refused, and that is told', async () => {
  await finishRun(2500, 'down');
  // `now` starts the fake date at the present, so the result queued just before does not change
  // its age.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'], now: Date.now() });
  startRun(account);
  await vi.advanceTimersByTimeAsync(5000);
  const told = await submitSolo(account, { distance: 100, seconds: 5 });
  // The one left is the earlier 2500 m. The new run got no ticket, so it is refused with a reason
  // instead of being queued.
  expect([told, readRetry().length]).toEqual([expect.stringContaining('a largada desta corrida não chegou'), 1]);
});

test.each([
  [0, 900],
  [2, 900],
  [4, 300],
])(
  "of a guest's runs, %i days apart, the longest that still counts goes to whoever signs in next, for each ranking",
  async (days, best) => {
    // No token and no user: the runs below are a guest's.
    account = new AccountClient();
    for (const metres of [500, 900, 300]) {
      await finishRun(metres, 'up');
      server.advance(days * DAY_MS);
      // Server and device move on together. At four days a step, the 900 m are eight days old at
      // the end and past the week that the queue keeps, so the 300 m count. At two days they are
      // four days old and still win.
      vi.setSystemTime(Date.now() + days * DAY_MS);
    }
    startRun(account);
    const old = { mode: 'chase', distance: 700, seconds: 60, ticket: await account.runs.papers.ticket };
    // A single guest's run under a key of its own has to be taken up as well. It is for the chase
    // ranking, so it does not compete with the others.
    localStorage.setItem('corvena.guestRun', JSON.stringify(old));
    server.advance(60_000);
    account = loadPage();
    await flushRetry(account);
    expect([ana.user().best, ana.user().bestChase, readRetry()]).toEqual([best, 700, []]);
    // One answer for each of the two rankings.
    expect(account.runs.onRetryDone).toHaveBeenCalledTimes(2);
  },
);

// 90,000 m in 60 seconds is refused, which leaves 500 m as the best. The 900 m begun a minute
// before midnight are accepted and stay the best, though the 500 m are sent as well.
test.each([
  ['cannot be true', 90_000, '2026-10-14 12:00', 500],
  ['began before midnight in the last month', 900, '2026-10-31 23:59', 900],
])("a guest's later run counts too when the longer one %s", async (_why, metres, begun, best) => {
  account = new AccountClient();
  server.setTime(begun);
  // Sets the device a minute ahead, because `finishRun` moves only the server by that minute.
  // Afterwards both agree.
  vi.setSystemTime(server.backEnd.clock.now() + 60_000);
  await finishRun(metres, 'up');
  server.advance(DAY_MS);
  vi.setSystemTime(Date.now() + DAY_MS);
  await finishRun(500, 'up');
  account = loadPage();
  // Two rounds give the shorter run its turn after the longer one, and its answer is the last to
  // be told.
  for (let round = 0; round < 2; round++) await flushRetry(account);
  expect([ana.user().best, readRetry()]).toEqual([best, []]);
  expect(account.runs.onRetryDone).toHaveBeenLastCalledWith(
    expect.objectContaining({
      reply: expect.objectContaining({ ok: true }),
      body: expect.objectContaining({ distance: 500 }),
    }),
  );
});

const WON: CarreiraResultado = { fim: 'chegou', d: 1500, t: 23, raspoes: 5, nitro: 9, fugas: 0, rivais: [23.65] };

async function prepareFase(): Promise<string> {
  // Prepared directly with the server, so the attempt exists whatever the page's network does.
  const { tentativa = '' } = await ana.ok('POST /api/carreira', { act: 'preparar', fase: 'c1-01', car: 'aero' });
  server.advance(60_000);
  return tentativa;
}

test.each(['down', 'losesAnswers'] as const)(
  'a fase of the career that was won on a network that is %s is paid once, after a sign-out too',
  async (how) => {
    const tentativa = await prepareFase();
    // Set before the start, so both the start and the finish of the attempt go without an answer.
    network = how;
    await startCareerRun(account, tentativa, earnerNow(account));
    await finishCareerRun(account, tentativa, WON, earnerNow(account));
    network = 'up';
    await logout(account);
    // The second round would show a double payment: the gold has to stay at 108.
    for (let page = 0; page < 2; page++) await flushRetry(account);
    expect([readRetry(), ana.user().gold]).toEqual([[], 108]);
  },
);

test('a result of the career that an earlier version of the game has kept still reaches its player', async () => {
  // The older form is one record that names its player and holds no token.
  const unsent = { tentativa: await prepareFase(), r: WON, at: Date.now(), user: 'Ana' };
  localStorage.setItem('corvena.cr.pend', JSON.stringify(unsent));
  // Bia's page comes first and must leave Ana's win alone.
  await flushRetry(loadPage(await server.signUp('Bia')));
  await flushRetry(account);
  // The old key is gone as well, so the win cannot be taken up again.
  expect([readRetry(), localStorage.getItem('corvena.cr.pend'), ana.user().gold]).toEqual([[], null, 108]);
});

test('the queue keeps the newest twenty, for a week, and through nine faults of the server', async () => {
  for (let run = 1; run <= 25; run++) await finishRun(run, 'failing');
  for (let tries = 0; tries < 9; tries++) await flushRetry(account);
  // Of 25 runs the last twenty stay, 6 m to 25 m, oldest first. Nine rounds have counted nine
  // faults against the oldest.
  expect([readRetry().length, readRetry()[0]]).toMatchObject([20, { n: 9, body: { distance: 6 } }]);
  await flushRetry(account);
  // The tenth fault drops the 6 m and the round goes on to the 7 m. Its count is only 1, so the
  // earlier rounds had stopped at the oldest.
  expect(readRetry()[0]).toMatchObject({ n: 1, body: { distance: 7 } });
  vi.setSystemTime(Date.now() + 7 * 24 * 3_600_000);
  // Reading alone leaves out what is a week old; no round of posting is needed.
  expect(readRetry()).toEqual([]);
});

test.each([45, 8])(
  'a run that began without a line counts from its start when it ends %i seconds after the line is back',
  async (secondsAfter) => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
    // Moves the server and the page's timers in step, second by second, so that a ticket fetched
    // between two steps meets the right time on both sides.
    const pass = async (seconds: number) => {
      for (let second = 0; second < seconds; second++) {
        server.advance(1000);
        await vi.advanceTimersByTimeAsync(1000);
      }
    };
    network = 'down';
    startRun(account);
    // Kept to show that a run replaced by a new one gets no ticket later, even once the line is
    // back.
    const abandoned = account.runs.papers;
    startRun(account);
    await pass(35);
    network = 'up';
    await pass(secondsAfter);
    // The seconds count from the start and include the 35 without a line: 80 in the first case, 43
    // in the second.
    const run = { distance: 2500, seconds: 35 + secondsAfter };
    // Its report and its score need the same ticket.
    const deeds = { mode: 'classic', nearMisses: 0, escapes: 0, boostTime: 0, bestCombo: 0 } as const;
    const [report, score] = await Promise.all([postRunReport(account, { ...run, ...deeds }), submitSolo(account, run)]);
    // The 2500 m earn 25 gold and the score is accepted.
    expect([report?.gold, score, await abandoned.ticket]).toEqual([25, true, null]);
  },
);

test('a run whose line is back only when its results are due is paid as well as ranked', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  network = 'down';
  startRun(account);
  server.advance(60_000);
  await vi.advanceTimersByTimeAsync(60_000);
  // The first request after the run fails once more and the following ones go through, so the
  // results themselves have to bring the ticket in.
  vi.stubGlobal('fetch', vi.fn(NETWORKS.up).mockImplementationOnce(NETWORKS.down));
  const run = { distance: 2500, seconds: 60 };
  const deeds = { mode: 'classic', nearMisses: 0, escapes: 0, boostTime: 0, bestCombo: 0 } as const;
  const [report, score] = await Promise.all([postRunReport(account, { ...run, ...deeds }), submitSolo(account, run)]);
  expect([report?.gold, score]).toEqual([25, true]);
});

test.each([5, 7])('a run of %i hours counts, and for six at most', async (hours) => {
  await finishRun(100, 'up');
  startRun(account);
  await account.runs.papers.ticket;
  // 200,000 m an hour: seven hours make 1,400,000 m, of which six hours' worth, 1,200,000 m,
  // becomes the best. Five hours keep their full 1,000,000 m.
  const run = { distance: hours * 200_000, seconds: hours * 3600 };
  server.advance(run.seconds * 1000);
  const deeds = { mode: 'classic', nearMisses: 0, escapes: 0, boostTime: 0, bestCombo: 0 } as const;
  // Both lengths earn the same 60 gold, and neither score is refused.
  expect([(await postRunReport(account, { ...run, ...deeds }))?.gold, await submitSolo(account, run)]).toEqual([
    60,
    true,
  ]);
  expect(ana.user().best).toBe(Math.min(hours, 6) * 200_000);
});
