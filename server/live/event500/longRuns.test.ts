// The run that all players watch: who may be it, how far it can have come, and how it ends.
import { beforeEach, expect, test } from 'vitest';
import { type TestClient, TestRelay } from '../../testing/TestRelay';
import type { TestPlayer, TestServer } from '../../testing/TestServer';
import { DAY_MS, HOUR_MS, SECOND_MS } from '../../time/calendar';

/**
 * 600 km, in metres: beyond the 500 km from which runs count, and within what three hours allow.
 */
const FAR = 600_000;

let relay: TestRelay;
let server: TestServer;
let ana: TestPlayer;
let watcher: TestClient;

beforeEach(async () => {
  relay = new TestRelay();
  server = relay.server;
  server.setSwitch('evento500', true);
  ana = await server.signUp('Ana');
  watcher = await relay.enter();
});

/** A run that began three hours ago. */
async function start(player: TestPlayer): Promise<string> {
  const { ticket } = await player.ok('POST /api/progress/start', {});
  server.advance(3 * HOUR_MS);
  return ticket;
}

const tick = (player: TestPlayer, d: number, more = {}) =>
  player.call('POST /api/e5/tick', { run: `run${player.id}`, d, ...more });
const shown = async () => (await server.guest.ok('GET /api/e5')).ev;

test('a run beyond 500 km is shown to everybody, drives on between its ticks, and bursts at 1,000 km', async () => {
  await start(ana);
  // The route takes 499 km, but note drops it as below E5_RUN.fromM.
  expect(await tick(ana, 499_000)).toMatchObject({ on: true, ev: null });
  for (const d of [501_000, 503_000]) {
    server.advance(20 * SECOND_MS);
    await tick(ana, d);
  }
  // The speed comes from the last two ticks: 2,000 m in 20 s are 100 m/s. Ten seconds later the
  // place is 1,000 m further on, without a new tick.
  expect(await shown()).toEqual({ n: 'Ana', d: 503_000, v: 100, st: 'live', more: 0 });
  server.advance(10 * SECOND_MS);
  expect((await server.guest.ok('GET /api/online')).e5).toMatchObject({ d: 504_000 });
  relay.pass(10.1);
  expect(watcher.last('e5')?.e5).toMatchObject({ n: 'Ana', st: 'live' });

  await tick(ana, 1_000_400);
  // The tick needs no end: from 1,000 km on note ends the run itself, and reach cuts off the 400 m
  // beyond.
  expect(await shown()).toMatchObject({ d: 1_000_000, v: 0, st: 'boom' });
  relay.pass(40);
  expect([await shown(), watcher.last('e5')?.e5]).toEqual([null, null]);
});

test('a distance that nobody can have driven since the run began is refused, also in the first tick', async () => {
  expect(await tick(ana, FAR)).toMatchObject({ why: 'none' });
  const ticket = await start(ana);
  // Three hours at 110 m/s are 1,188,000 m, and this is 1 m more.
  expect(await tick(ana, 3 * 3600 * 110 + 1)).toMatchObject({ why: 'speed' });
  // One that was paused, while another was begun on a second device, still knows its own ticket.
  await ana.ok('POST /api/progress/start', {});
  // Without a ticket in the tick the account's newest one counts. It was issued at this very
  // moment, which leaves no time for such a distance.
  expect(await tick(ana, FAR)).toMatchObject({ why: 'speed' });
  expect(await tick(ana, FAR, { ticket })).toMatchObject({ ok: true });
  server.advance(20 * SECOND_MS);
  expect(await tick(ana, FAR + 2000)).toMatchObject({ ok: true });
  server.advance(7 * DAY_MS);
  expect(await tick(ana, FAR, { run: 'other' })).toMatchObject({ why: 'expired' });
  expect(await shown()).toBeNull();
});

test('an account is seen to reach 1,000 km no more often than it could, however many tickets have waited', async () => {
  const tickets = [(await ana.ok('POST /api/progress/start', {})).ticket, await start(ana)];
  const seen = [];
  // The second hour brings the finished run again, which note passes over. The other run counts
  // from the last tick of the first: after about two hours 999 km is too far, after three it is
  // not.
  for (const [hour, run] of ['first', 'first', 'other', 'other'].entries()) {
    for (const d of [999_000, 1_000_000]) {
      await tick(ana, d, { run, ticket: tickets[hour % 2] });
      server.advance(20 * SECOND_MS);
    }
    seen.push((await shown())?.st);
    server.advance(HOUR_MS);
  }
  expect(seen).toEqual(['boom', undefined, undefined, 'boom']);
});

test('after the end of the leading run, which everybody hears of, the next one is watched', async () => {
  const bia = await server.signUp('Bia');
  await start(bia);
  await start(ana);
  await tick(ana, FAR + 90_000);
  await tick(bia, FAR);
  expect(await shown()).toMatchObject({ n: 'Ana', more: 1 });
  // Too soon after the last one, but for an end.
  await tick(bia, FAR + 200_000);
  // Had those 800 km been noted, Bia would lead.
  expect(await shown()).toMatchObject({ n: 'Ana' });
  await tick(ana, FAR + 90_100, { end: true });
  expect(await shown()).toMatchObject({ n: 'Ana', d: FAR + 90_100, st: 'end', more: 1 });
  server.advance(31 * SECOND_MS);
  expect(await shown()).toMatchObject({ n: 'Bia', st: 'live', more: 0 });
  server.advance(40 * SECOND_MS);
  // Bia's last noted tick is 71 s old now, long enough for silence to count as an end. Her endedAt
  // stays null, so the next tick brings the run back.
  expect(await shown()).toMatchObject({ n: 'Bia', st: 'end' });
  await tick(bia, FAR + 5000);
  expect(await shown()).toMatchObject({ n: 'Bia', st: 'live' });
});
