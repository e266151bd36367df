// Live modifiers as players meet them: what is announced, what it pays, and what staff and hosts do to a room.
import { beforeEach, describe, expect, test } from 'vitest';
import type { LiveModId } from '@/live/liveRecords';
import type { ClientFrame } from '../../online/frames/clientFrames';
import { type TestClient, TestRelay } from '../../testing/TestRelay';
import { type TestPlayer, TestServer } from '../../testing/TestServer';
import { drive } from '../../testing/testRuns';
import { DAY_MS, HOUR_MS, MINUTE_MS, SECOND_MS } from '../../time/calendar';
import { unbalancedWallets } from '../../wallet/ledger';
import { GIFTS, TRAIL } from './liveTuning';

describe('shows and runs', () => {
  let server: TestServer;
  let ana: TestPlayer;

  // Each test gets a new server and account, so no takings or started modifiers carry over from
  // the test before.
  beforeEach(async () => {
    server = new TestServer();
    ana = await server.signUp('Ana');
  });

  const live = () => ana.ok('POST /api/live');

  // The weekly show runs from 20:00 to 21:00 on Fridays, Brasília time. At 19:55 it is less than
  // an hour away, so its modifiers are under soon and not yet under mods.
  test('the Friday show is announced, starts by itself, doubles the gold, and says at its end what it brought', async () => {
    server.setTime('2026-10-16 19:55');
    const before = await live();
    expect(before.shows[0]).toMatchObject({ weekly: true, mult: 2, mods: ['gold_x2', 'neon_night'] });
    expect([before.mods, before.soon.map(({ mod }) => mod)]).toEqual([[], ['gold_x2', 'neon_night']]);
    const plain = await ana.ok('POST /api/progress/run', await drive(server, ana, 4000));

    server.setTime('2026-10-16 20:05');
    // A show's modifiers are numbered from its own id, so they keep the same ids before and after
    // the start. A game that learned them from soon can switch them on without asking again.
    expect((await live()).mods.map(({ id }) => id)).toEqual(before.soon.map(({ id }) => id));
    const doubled = await ana.ok('POST /api/progress/run', await drive(server, ana, 4000));
    expect([plain.gold, doubled.gold]).toEqual([40, 80]);
    // The line under live holds only what the modifier added, 80 - 40 = 40. The sum for the show,
    // checked below, holds the whole 80 of that run.
    expect(doubled.live).toMatchObject([{ n: 40, cur: 'gold', evt: before.shows[0].title, name: 'Ouro x2' }]);

    // The end itself no longer belongs to the show: at 21:00 sharp it has left mods and is already
    // under done. The next Friday is within the eight days announced, so it moves up to first
    // place.
    server.setTime('2026-10-16 21:00');
    const { mods, done, shows } = await live();
    expect([mods, done]).toMatchObject([[], [{ id: before.shows[0].id, gold: 80 }]]);
    expect(shows[0].start - before.shows[0].start).toBe(7 * DAY_MS);
    expect((await server.guest.ok('POST /api/live')).done[0].gold).toBe(0);
  });

  test('gifts pay what the time allows, once, and only so many a day', async () => {
    await server.admin('live', 'start', 'gift_rain', '60');
    const [rain] = (await live()).mods;
    // The report claims far more gifts than its seconds allow, and names an id that no modifier
    // has. Only floor(seconds / 12) of them pay, and the unknown id adds nothing.
    const report = { ...(await drive(server, ana, 3000)), lvg: { [rain.id]: 900, other: 900 } };
    const allowed = Math.floor(report.seconds / GIFTS.every);
    const first = await ana.ok('POST /api/progress/run', report);
    expect(first.live).toEqual([{ n: allowed * GIFTS.unit, cur: 'gold', evt: '', name: 'Chuva de presentes' }]);
    const { gold } = ana.user();
    // The same report sent again gets the same answer but moves no gold, so a game may safely
    // repeat it after a lost reply.
    expect(await ana.ok('POST /api/progress/run', report)).toMatchObject({ live: first.live });
    expect(ana.user().gold).toBe(gold);
    expect((await live()).mods[0]).toMatchObject({ got: allowed, out: false });
    // A guest cannot be paid, so the modifier counts as used up from the start.
    expect((await server.guest.ok('POST /api/live')).mods[0]).toMatchObject({ got: 0, out: true });

    // Together these runs claim more than a day gives. The count must stop at exactly 24, which is
    // 24 * 25 = 600 gold.
    for (let run = 0; run < 8; run++) {
      await ana.ok('POST /api/progress/run', { ...(await drive(server, ana, 6000)), lvg: { [rain.id]: 99 } });
    }
    expect((await live()).mods[0]).toMatchObject({ got: GIFTS.cap, out: true });
    await server.admin('live', 'stop', 'gift_rain');
    expect((await live()).mods).toEqual([]);
    expect(unbalancedWallets(server.backEnd)).toEqual([]);
  });

  // What counts is when a run was driven, not when it was reported. Both runs are reported after
  // the start, but the first was over by then and pays nothing. The second lies only partly within
  // the one minute: all its 100 near misses would give 100 / 20 = 5 gems, and it gets 2.
  test('near misses pay gems for as long as their modifier lasts', async () => {
    const before = { ...(await drive(server, ana, 6000)), nearMisses: 100 };
    await server.admin('live', 'start', 'gem_tavexo', '1');
    const half = { ...(await drive(server, ana, 7200)), nearMisses: 100 };
    const gems = [];
    for (const run of [before, half]) gems.push((await ana.ok('POST /api/progress/run', run)).live);
    expect(gems).toEqual([[], [{ n: 2, cur: 'gems', evt: '', name: 'Raspão de diamante' }]]);
    expect(ana.user().gems).toBe(2);
  });

  test('a bad list of gifts does not cost the player the run', async () => {
    const run = await drive(server, ana, 3000);
    expect(await ana.call('POST /api/progress/run', { ...run, lvg: { a: Number.NaN } })).toMatchObject({ gold: 30 });
  });

  test('staff plans a show, and calls it off', async () => {
    const answer = await server.admin(
      'live',
      'show',
      'Lava',
      '2026-10-14',
      '21:00',
      '30',
      'lava',
      'lava_road',
      'gold_x3',
    );
    // Shows are sorted by their start, so the one on the 14th comes before the weekly one on the
    // 16th. Its mult is the highest among its modifiers: lava_road has none and counts as 1,
    // gold_x3 gives 3.
    const [first] = (await live()).shows;
    expect(first).toMatchObject({ title: 'Lava', theme: 'lava', mult: 3, weekly: false });
    expect(first.until - first.start).toBe(30 * MINUTE_MS);
    expect(answer).toContain(first.id);
    // A show that has not begun is deleted, not cut short, so the weekly one is first again.
    await server.admin('live', 'stop', first.id);
    expect((await live()).shows[0].weekly).toBe(true);
    expect(await server.admin('live', 'start', 'gold')).toContain('Expected one of');
  });
});

describe('in a room', () => {
  let relay: TestRelay;
  let accounts: Record<'ceo' | 'host' | 'ana', TestPlayer>;
  let ceo: TestClient;
  let host: TestClient;
  let ana: TestClient;

  beforeEach(async () => {
    relay = new TestRelay();
    const { server } = relay;
    accounts = {
      ceo: await server.signUp('Chefe'),
      host: await server.signUp('Duda'),
      ana: await server.signUp('Ana'),
    };
    await server.admin('role', 'Chefe', 'ceo');
    await server.admin('role', 'Duda', 'influencer');
    // The clients are unpacked in the order of the keys in accounts, so both lists must stay in
    // step.
    [ceo, host, ana] = await Promise.all(Object.values(accounts).map(({ token }) => relay.enter({ token })));
    relay.pass(1.1);
  });

  const start = (client: TestClient, mod: LiveModId, min = 10) => client.send({ t: 'lv', act: 'start', mod, min });
  // Read from Ana's frames, since she has no powers: this is what an ordinary player is told.
  const roomMods = () => ana.last('lv')?.mods ?? [];

  test('everybody sees the crowns, and only those with rights get to know them', () => {
    for (const client of [ceo, host, ana]) {
      expect(client.last('lv')).toMatchObject({ ceo: [ceo.id], adm: [], inf: [host.id], mods: [] });
    }
    expect(ceo.last('lv')?.can).toMatchObject({ zoeira: true, brand: false });
    expect(host.last('lv')?.can).toMatchObject({ zoeira: false, brand: true });
    expect(ana.last('lv')?.can).toBeUndefined();
  });

  test.each<ClientFrame>([
    { t: 'lv', act: 'trail' },
    { t: 'lv', act: 'hammer' },
    { t: 'lv', act: 'fx', fx: 'horn' },
    { t: 'lv', act: 'start', mod: 'lava_road' },
    { t: 'lv', act: 'stop', id: 'x' },
  ])("a player's $act is refused, and nobody else hears of it", async (frame) => {
    await ana.send(frame);
    relay.pass(1.1);
    expect(ana.last('lverr')?.text).toBeTruthy();
    // The boss stands for the others in the room, and must have got neither an effect nor an item.
    expect([ceo.last('lvfx'), ceo.last('lvdrop'), roomMods()]).toEqual([undefined, undefined, []]);
  });

  // The boss stays connected while the role is taken away. The second act is refused all the same,
  // because powers are looked up at each act and not kept from the entry.
  test('a right ends with the role', async () => {
    await ceo.send({ t: 'lv', act: 'fx', fx: 'emote', e: 2 });
    expect(ana.last('lvfx')).toEqual({ t: 'lvfx', fx: 'emote', n: 'Chefe', e: 2 });
    await relay.server.admin('role', 'Chefe', 'none');
    await ceo.send({ t: 'lv', act: 'fx', fx: 'horn' });
    expect([ceo.all('lverr').length, ana.all('lvfx').length]).toEqual([1, 1]);
  });

  test('a host has three sights at a time, for a quarter of an hour, and stops only their own', async () => {
    await start(ceo, 'rainbow');
    // Two of the six are refused because they pay, and snack_rain because three are already
    // running. The boss's rainbow does not use up one of the host's places.
    for (const mod of ['gift_rain', 'gold_x2', 'lava_road', 'neon_rain', 'glitch', 'snack_rain'] as const) {
      await start(host, mod, 60);
      relay.pass(0.5);
    }
    expect(roomMods().map(({ mod, host: name }) => [mod, name])).toEqual([
      ['rainbow', undefined],
      ['lava_road', 'Duda'],
      ['neon_rain', 'Duda'],
      ['glitch', 'Duda'],
    ]);
    expect(host.all('lverr')).toHaveLength(3);
    const [rainbow, lava] = roomMods();
    expect(lava.until - lava.start).toBe(15 * MINUTE_MS);
    // The host's stop works on lava_road, but leaves the rainbow, which somebody else started.
    for (const { id } of [rainbow, lava]) await host.send({ t: 'lv', act: 'stop', id });
    const left = ['rainbow', 'neon_rain', 'glitch'];
    expect(roomMods().map(({ mod }) => mod)).toEqual(left);

    // They outlive a restart of the server.
    const { room, seed } = ana.last('match') ?? {};
    relay.restart();
    // The variable must point to the new client, because roomMods reads the frames of whichever
    // client it holds.
    ana = await relay.enter({ token: accounts.ana.token, room, re: { seed } });
    relay.pass(0.1);
    expect(roomMods().map(({ mod }) => mod)).toEqual(left);
  });

  test('gifts of a room pay whoever was there, for two minutes, also when the room has closed since', async () => {
    const { server } = relay;
    const bia = await server.signUp('Bia');
    // Both tickets are drawn before the rain, so the two runs differ only in who was in the room.
    const { ticket } = await accounts.ana.ok('POST /api/progress/start');
    const strangers = await bia.ok('POST /api/progress/start');
    await start(ceo, 'gift_rain', 10);
    const [{ id, start: from, until }] = roomMods();
    expect(until - from).toBe(2 * MINUTE_MS);
    relay.pass(60);
    // Ana leaves after 60 of the 120 seconds, so 60 / 12 = 5 gifts count, although 25 would fit
    // into the 300 seconds she reports.
    for (const client of [ceo, host, ana]) client.cut();
    relay.pass(HOUR_MS / SECOND_MS / 6);
    // With the relay restarted, the time she spent in the rain can only come from what was stored.
    relay.restart();

    const report = { mode: 'free', distance: 9000, seconds: 300, lvg: { [id]: 25 } } as const;
    const run = { ...report, nearMisses: 0, escapes: 0, boostTime: 0, bestCombo: 0 };
    const { live } = await accounts.ana.ok('POST /api/progress/run', { ...run, ticket });
    expect(live).toMatchObject([{ n: 5 * GIFTS.unit }]);
    expect(await bia.ok('POST /api/progress/run', { ...run, ticket: strangers.ticket })).toMatchObject({ live: [] });
  });

  test('each gem of a trail has one taker, also at full speed, and only so many a day', async () => {
    ceo.speed = 100;
    await ceo.send({ t: 'lv', act: 'trail', secs: 15 });
    relay.pass(16);
    const gems = ana.all('lvdrop');
    // One gem every 500 ms for 15 seconds makes 30.
    expect(gems).toHaveLength(30);
    const pick = (client: TestClient, i: number) => client.send({ t: 'lv', act: 'pick', i });
    await pick(ana, gems[9].i);
    await pick(ceo, gems.at(-1)?.i ?? 0);
    expect(ana.all('lvpick')).toEqual([]);

    // The last state is old by the time the request comes; the car is not where it was.
    ana.speed = 100;
    // A gem can be taken from 12 away at most, and she was last seen 40 short of it. At a speed of
    // 100, the 0.4 seconds carry her those 40, so the pick counts.
    ana.moveTo(gems[9].d - 40);
    ana.speed = null;
    relay.pass(0.4);
    await pick(ana, gems[9].i);
    await pick(host, gems[9].i);
    expect(host.all('lvpick')).toEqual([{ t: 'lvpick', i: gems[9].i, pid: ana.id, n: 1 }]);
    expect(accounts.ana.user().gems).toBe(TRAIL.gems);

    // The tenth gem is gone already, and the others would take her past the cap. She ends at 20,
    // and the host hears of 20 picks and no more.
    for (const { d, i } of gems) {
      ana.moveTo(d);
      await pick(ana, i);
    }
    expect(accounts.ana.user().gems).toBe(TRAIL.cap);
    expect(ana.last('lvpick')).toMatchObject({ cap: 1 });
    expect(host.all('lvpick')).toHaveLength(TRAIL.cap);
  });

  test('the hammer strikes the first who drives over it, and its tag comes once', async () => {
    for (const tag of [1, undefined]) {
      await ceo.send({ t: 'lv', act: 'hammer' });
      const hammer = host.last('lvdrop');
      ana.moveTo(hammer?.d ?? 0);
      await ana.send({ t: 'lv', act: 'pick', i: hammer?.i ?? 0 });
      // The second time, spreading undefined adds no key, so the frame is expected without a tag.
      expect(host.last('lvham')).toEqual({ t: 'lvham', pid: ana.id, n: 'Ana', by: 'Chefe', ...(tag && { tag }) });
      // Longer than the pause of 20 seconds between two hammers, or the second would be refused.
      relay.pass(25);
    }
    expect(accounts.ana.user().owned).toContain('tag:ban');
  });
});
