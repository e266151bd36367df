import { beforeEach, describe, expect, test } from 'vitest';
import type { BodyOf } from '../api';
import { lettersOf } from '../economy/letters';
import { countDeed } from '../progress/achievements/deeds';
import { type TestPlayer, TestServer } from '../testing/TestServer';
import { drive } from '../testing/testRuns';
import { DAY_MS, HOUR_MS, MINUTE_MS, SECOND_MS } from '../time/calendar';

const DEV = 'guestdevice1';

let server: TestServer;
let ana: TestPlayer;

beforeEach(async () => {
  server = new TestServer();
  ana = await server.signUp('Ana');
});

type Run = Awaited<ReturnType<typeof drive>>;

describe.each(['POST /api/score', 'POST /api/score/daily', 'POST /api/progress/run'] as const)('%s', (name) => {
  const faults: [why: string, how: string, spoil: (run: Run) => Promise<object> | object][] = [
    ['none', 'no ticket', () => ({ ticket: null })],
    ['none', 'a ticket dated back', ({ ticket }) => ({ ticket: ticket.replace(/^\d/, '0') })],
    ['other', "a friend's ticket", async () => drive(server, await server.signUp('Bia'), 3000)],
    ['expired', 'a result of last week', () => ({ waited: server.advance(7 * DAY_MS) })],
    ['numbers', 'no number', () => ({ distance: Number.NaN })],
    ['numbers', 'distance without time', () => ({ seconds: 0 })],
    ['numbers', 'seven hours', () => ({ seconds: 7 * 3600, waited: server.advance(7 * HOUR_MS) })],
    ['time', 'more time than has passed', ({ seconds }) => ({ seconds: seconds + 31 })],
    ['used', 'a second result', async (run) => ({ distance: 3001, first: await ana.ok(name, run) })],
    ['speed', '111 m/s', ({ seconds }) => ({ distance: 111 * seconds })],
    [
      'overlap',
      'two runs at once',
      async () => {
        await ana.ok(name, await drive(server, ana, 3000));
        return { seconds: 100 };
      },
    ],
  ];

  test.each(faults)('says "%s" to %s, and keeps nothing', async (why, _, spoil) => {
    const run = await drive(server, ana, 3000);
    const spoiled = { ...run, ...(await spoil(run)) };
    const before = ana.user();
    expect(await ana.call(name, spoiled)).toMatchObject({ ok: false, why });
    expect(ana.user()).toEqual(before);
  });
});

test('results that waited arrive together, in any order, after a sign-out, and each counts once', async () => {
  const runs = [await drive(server, ana, 3000), await drive(server, ana, 4000)];
  await ana.ok('POST /api/logout');
  for (const run of [runs[1], runs[0], runs[1]]) {
    const reply = await ana.ok('POST /api/progress/run', run);
    expect(reply).toMatchObject({ gold: run.distance / 100, kmMedal: 0 });
    expect(reply).not.toHaveProperty('user');
    await ana.ok('POST /api/score', run);
  }
  // And three levels.
  expect(ana.user()).toMatchObject({ races: 2, gold: 70 + 3 * 50, odo: 7000, odoSeason: 7000, best: 4000 });
  expect(await ana.call('POST /api/score/chase', runs[0])).toMatchObject({ why: 'used' });

  server.advance(1);
  const afterSignOut = await drive(server, server.guest, 5000, DEV);
  expect(await ana.call('POST /api/score', afterSignOut)).toMatchObject({ status: 401 });
});

test('what a phone has kept since before an update counts, whatever newer games send beside it', async () => {
  const { ticket, distance, seconds } = await drive(server, ana, 3000);
  const score = { ticket, distance, seconds };
  const report = { ...score, mode: 'classic', nearMisses: 12, escapes: 1, boostTime: 9, bestCombo: 3 } as const;
  await ana.ok('POST /api/score', score as BodyOf<'POST /api/score'>);
  await ana.ok('POST /api/progress/run', report as BodyOf<'POST /api/progress/run'>);
});

test('short runs cannot be piled into the same half minute', async () => {
  for (let i = 0; i < 20; i++) {
    const run = await drive(server, ana, 0);
    await ana.call('POST /api/progress/run', { ...run, distance: 3000, seconds: 30 });
  }
  // 100 s have passed, and the slack is granted once at either end.
  expect(ana.user().races).toBe(5);
});

/** A result for a ticket that was taken at some other time than `drive` takes it. */
const resultOf = (ticket: string, seconds: number, dev = '') =>
  ({
    mode: 'classic',
    nearMisses: 0,
    escapes: 0,
    boostTime: 0,
    bestCombo: 0,
    distance: 1000,
    ticket,
    seconds,
    dev,
  }) as const;

test('a run that its game could only announce late counts from its start, if its driver was here by then', async () => {
  const report = async (seconds: number) => {
    const { ticket } = await ana.ok('POST /api/progress/start', { underWayMs: seconds * SECOND_MS });
    return ana.call('POST /api/progress/run', resultOf(ticket, seconds));
  };
  server.advance(MINUTE_MS);
  expect(await report(600)).toMatchObject({ why: 'time' });
  server.advance(HOUR_MS);
  expect(await report(900)).toMatchObject({ ok: true });
  expect(await report(900)).toMatchObject({ why: 'overlap' });
  expect(await report(1200)).toMatchObject({ why: 'time' });
  // The server's clock is set back to before the player was here.
  server.advance(-DAY_MS);
  expect(await report(20)).toMatchObject({ ok: true });
});

test("a guest's run is dated back no further than to when their device was first heard of", async () => {
  const report = async () => {
    const { ticket } = await server.guest.ok('POST /api/progress/start', { dev: DEV, underWayMs: 5 * MINUTE_MS });
    return server.guest.call('POST /api/guest/run', resultOf(ticket, 300, DEV));
  };
  expect(await report()).toMatchObject({ why: 'time' });
  const seg = { src: 'direto', cmp: '', set: '', ad: '', plt: 'pc', land: 'jogo' } as const;
  await server.guest.ok('POST /api/fx', { step: 'js', dev: DEV, seg });
  server.advance(5 * MINUTE_MS);
  expect(await report()).toMatchObject({ ok: true });
});

test('a run may be paused for another one, but nobody drives for longer than time passes', async () => {
  const start = async () => (await ana.ok('POST /api/progress/start')).ticket;
  const counts = async (ticket: string, seconds: number) =>
    (await ana.call('POST /api/progress/run', resultOf(ticket, seconds))).ok;
  const paused = await start();
  server.advance(45 * SECOND_MS);
  const other = await start();
  server.advance(70 * SECOND_MS);
  expect(await counts(other, 70)).toBe(true);
  server.advance(95 * SECOND_MS);
  expect(await counts(paused, 130)).toBe(true);

  // Two devices at once for twenty minutes. One of them holds its results back until a while later.
  const held = [];
  for (let nth = 0; nth < 20; nth++) {
    held.push(await start());
    const told = await start();
    server.advance(MINUTE_MS);
    expect(await counts(told, 60)).toBe(true);
  }
  server.advance(2 * MINUTE_MS);
  const late = [];
  for (const ticket of held) late.push(await counts(ticket, 60));
  expect(late.filter((isCounted) => isCounted)).toHaveLength(2);
});

test('gems for run after run end with the five hundredth of a day', async () => {
  const gems = async () => {
    for (let run = 1; run < 50; run++) countDeed(server.backEnd, ana.id, 'milestoneRuns');
    return (await ana.ok('POST /api/progress/run', await drive(server, ana, 1000))).milestone?.gems ?? 0;
  };
  const paid = [];
  for (let day = 0; day < 2; day++) {
    for (let milestone = 0; milestone < 11; milestone++) paid.push(await gems());
    server.advance(DAY_MS);
  }
  expect(paid).toEqual([...Array(10).fill(10), 0, ...Array(10).fill(10), 0]);
});

test('gold follows what the time allows, and stops at 400 a day', async () => {
  const report = async (distance: number, deeds = {}) =>
    (await ana.ok('POST /api/progress/run', { ...(await drive(server, ana, distance)), ...deeds })).gold;
  const everything = { nearMisses: 9999, escapes: 9999 };
  expect(await report(300, everything)).toBe(3 + 2 + 5);
  const gold = [];
  for (let i = 0; i < 5; i++) gold.push(await report(9000, everything));
  expect(gold).toEqual([105, 105, 105, 75, 0]);
  server.advance(DAY_MS);
  expect(await report(1250)).toBe(12);
});

test("a guest's gold and ticket go to the first account that presents them", async () => {
  const bia = await server.signUp('Bia');
  const run = await drive(server, server.guest, 4000, DEV);
  expect(await server.guest.call('POST /api/guest/run', { ...run, dev: 'otherdevice1' })).toMatchObject({
    why: 'other',
  });
  expect(await server.guest.ok('POST /api/guest/run', run)).toMatchObject({ gold: 40, pending: 40 });
  expect(await server.guest.call('POST /api/guest/run', run)).toMatchObject({ why: 'used' });
  expect(await ana.call('POST /api/progress/run', run)).toMatchObject({ why: 'used' });

  expect(await ana.ok('POST /api/score', run)).toMatchObject({ record: true });
  expect(await bia.call('POST /api/score', run)).toMatchObject({ why: 'other' });
  expect(await ana.ok('POST /api/guest/claim', { dev: DEV })).toMatchObject({ gold: 40, user: { gold: 40 } });
  expect(await bia.ok('POST /api/guest/claim', { dev: DEV })).toMatchObject({ gold: 0 });
});

test('made-up devices bring an account no more than one real guest could', async () => {
  for (let i = 0; i < 12; i++) {
    const dev = `madeupdevice${i}`;
    await server.guest.ok('POST /api/guest/run', await drive(server, server.guest, 6000, dev));
    await ana.ok('POST /api/guest/claim', { dev });
  }
  expect(ana.user().gold).toBe(500);
});

test('a run is revived twice at most, and a repeated request is free', async () => {
  server.give('Ana', { gold: 200, gems: 100 });
  const { ticket } = await drive(server, ana, 500);
  const revive = (n: number, currency: 'gold' | 'gems') => ana.call('POST /api/revive', { ticket, n, currency });
  expect(await revive(1, 'gems')).toMatchObject({ ok: false });
  expect(await revive(0, 'gold')).toMatchObject({ next: { gold: 400, gems: 25 }, user: { gold: 50 } });
  expect(await revive(0, 'gold')).toMatchObject({ user: { gold: 50 } });
  expect(await revive(1, 'gold')).toMatchObject({ ok: false, need: 350 });
  expect(await revive(1, 'gems')).toMatchObject({ next: null, user: { gems: 75 } });
  expect(await revive(2, 'gems')).toMatchObject({ ok: false });
});

test("the newcomer's third run pays both friends, once", async () => {
  const bia = await server.signUp('Bia', { ref: 'Ana' });
  const letters = () =>
    [ana, bia].map(({ id }) => lettersOf(server.backEnd, id).filter((l) => l.reward?.gold === 500).length);
  const seen = [];
  for (let i = 0; i < 4; i++) {
    await bia.ok('POST /api/progress/run', await drive(server, bia, 600));
    seen.push([...letters(), ana.user().refCount].join(''));
  }
  expect(seen).toEqual(['000', '000', '111', '111']);
});

test("metrics are taken for today only, within the day's count and the size limit", async () => {
  server.setSwitch('metricasCfg', { porDia: 1, maxKb: 4 });
  const send = async (dia: string, samples = 10) => {
    const x = new Array(samples).fill(180);
    return (await ana.call('POST /api/metricas/corrida', { dia, run: { v: 1, modo: 'recorde', x, sp: x, f: x } })).ok;
  };
  const today = '2026-10-14';
  expect([await send('2026-10-13'), await send(today, 500), await send(today), await send(today)]).toEqual([
    false,
    false,
    true,
    false,
  ]);
});
