// The haunted road: what a run may claim for having come through it, and how often.
import { beforeEach, describe, expect, test } from 'vitest';
import { LENDA_TUNING, parseRunTicket, planTerror } from '@/live/legend/legendSchedule';
import { ROOM_NUMBERS } from '@/online/roomCode';
import type { BodyOf } from '../../api';
import { type TestClient, TestRelay } from '../../testing/TestRelay';
import { type TestPlayer, TestServer } from '../../testing/TestServer';
import { SECOND_MS } from '../../time/calendar';
import { unbalancedWallets } from '../../wallet/ledger';

/**
 * Metres per second. The helper at() gives a run d / SPEED seconds, so its distance, its own time
 * and the server's clock agree.
 */
const SPEED = 80;

type Act = BodyOf<'POST /api/lenda'>;
/**
 * The conditional type takes the union apart, so Omit works on each request by itself; on the
 * whole union it would keep just the fields that they share.
 */
type Untimed<Request> = Request extends unknown ? Omit<Request, 'ticket' | 'd' | 't'> : never;

describe('a solo run', () => {
  let server: TestServer;
  let ana: TestPlayer;
  let ticket: string;
  let startedAt: number;

  beforeEach(async () => {
    server = new TestServer();
    for (const name of ['bioTerror', 'bioGlitch'] as const) server.setSwitch(name, true);
    ana = await server.signUp('Ana');
  });

  async function start(): Promise<void> {
    ({ ticket } = await ana.ok('POST /api/progress/start', {}));
    startedAt = server.backEnd.clock.now();
  }

  /** Drives on to `d`, and asks there. */
  function at(d: number, request: Untimed<Act>, player = ana) {
    // The clock moves just by what is missing and never goes back: from 27,500 m to 27,600 m it
    // gains 1.25 s, and a request for a smaller d is sent at once.
    const driven = (server.backEnd.clock.now() - startedAt) / SECOND_MS;
    server.advance(Math.max(0, d / SPEED - driven) * SECOND_MS);
    return player.call('POST /api/lenda', { ...request, ticket, d, t: d / SPEED });
  }

  describe('at night', () => {
    let first: { start: number; end: number };

    beforeEach(async () => {
      // The hour is set before the ticket is taken, since planTerror works with the time that the
      // ticket holds.
      server.setTime('2026-10-20 03:00');
      await server.admin('terror', 'Ana');
      await start();
      const { rand, at: issuedAt } = parseRunTicket(ticket) ?? { rand: '', at: 0 };
      [first] = planTerror(rand, issuedAt, 100_000, false);
    });

    test('a stretch that was survived gives the tag and the engine kit, once', async () => {
      expect(first.start).toBeLessThan(2 * LENDA_TUNING.terror.block);
      expect(await at(first.end - 10, { act: 'terror', ...first })).toMatchObject({ ok: false });
      expect(await at(first.end + 260, { act: 'terror', ...first })).toMatchObject({ ok: true, granted: true });
      expect(ana.user().owned).toEqual(expect.arrayContaining(['tag:t333', 'kit:t333']));
      // The first answer was lost: it is the same again, wherever the player is by now.
      expect(await at(first.end + 900, { act: 'terror', ...first })).toMatchObject({ granted: true });
    });

    test('one that was made up, came too soon or is for a ticket of somebody else gives nothing', async () => {
      const bia = await server.signUp('Bia');
      expect(await at(first.end + 300, { act: 'terror', start: first.start + 1 })).toMatchObject({ why: 'numbers' });
      expect(await at(first.end + 300, { act: 'terror', ...first }, bia)).toMatchObject({ why: 'other' });
      // The two claims below go past at(), which would send a matching t. The clock has run for d
      // / 80 seconds, and 9999 claims more than that; 10 leaves too little for the distance.
      const early = { act: 'terror', ticket, ...first, d: first.end + 300 } as const;
      expect(await ana.call('POST /api/lenda', { ...early, t: 9999 })).toMatchObject({ why: 'time' });
      expect(await ana.call('POST /api/lenda', { ...early, t: 10 })).toMatchObject({ why: 'speed' });
      expect([...ana.user().owned, ...bia.user().owned]).not.toContain('tag:t333');
    });
  });

  test('a called zone is met in the next block, and pays its gems and its duel once', async () => {
    await start();
    await server.admin('zone', 'Ana');
    // Block 3 begins at 30,000 m. From 20,000 m it cannot be asked for yet, from 27,500 m it can.
    expect(await at(20_000, { act: 'peek', k: 3 })).toMatchObject({ ok: false });
    const { zone } = (await at(27_500, { act: 'peek', k: 3 })) as { zone: { start: number; end: number } };
    expect(zone).toMatchObject({ k: 3, ghost: true });
    expect(await at(27_600, { act: 'peek', k: 3 })).toMatchObject({ zone });
    // No zone is stored for block 4, which was never asked for.
    expect(await at(37_500, { act: 'gems', k: 4, gems: 200 })).toMatchObject({ ok: false });

    const duel = { k: 3, result: 'win', dist: 3000, secs: 40 } as const;
    // 3,000 m in 10 s would be 300 m/s; the 40 s of the other claims make it 75.
    expect(await at(zone.end + 300, { act: 'ghost', ...duel, secs: 10 })).toMatchObject({ why: 'speed' });
    for (const d of [300, 400])
      expect(await at(zone.end + d, { act: 'ghost', ...duel })).toMatchObject({ granted: true });
    expect(ana.user().owned).toContain('tag:ghostg');
    // The second claim asks for 200 and hears 150 again: it gets the first one's kept answer, and
    // the balance below stays at 150.
    for (const gems of [150, 200]) {
      expect(await at(zone.end + 300, { act: 'gems', k: 3, gems })).toMatchObject({ gems: 150, capped: false });
    }
    // An account keeps only its newest answers.
    server.backEnd.store.run`DELETE FROM answers`;
    // Without that answer the mark in glitch_blocks still stands, so takeZoneGems answers false
    // and nothing is paid.
    expect(await at(zone.end + 300, { act: 'gems', k: 3, gems: 150 })).toMatchObject({ gems: 0 });
    expect(ana.user().gems).toBe(150);
    expect(unbalancedWallets(server.backEnd)).toEqual([]);
  });

  test('nobody has picked up gems that they have not reached, and there are 200 a day and 400 a week', async () => {
    // A Monday.
    server.setTime('2026-10-19 12:00');
    const paid: unknown[] = [];
    for (const day of [0, 0, 1, 2, 7]) {
      server.setTime(`2026-10-${19 + day} ${12 + paid.length}:00`);
      await start();
      await server.admin('zone', 'Ana');
      const { zone } = (await at(27_500, { act: 'peek', k: 3 })) as { zone: { start: number } };
      // The first run ends after the tenth gem.
      const d = paid.length === 0 ? zone.start + 120 + 9 * 15 : zone.start + 3500;
      const { gems, capped } = (await at(d, { act: 'gems', k: 3, gems: 200 })) as { gems: number; capped: boolean };
      paid.push([gems, capped]);
    }
    // The first claim is cut to 11 by how far that run came, not by a cap. That leaves 200 - 11 =
    // 189 for the day; the next day's 200 make 400 for the week, so the day after pays 0. The last
    // run falls on a Monday again, and both counts begin anew.
    expect(paid).toEqual([
      [11, false],
      [189, true],
      [200, false],
      [0, true],
      [200, false],
    ]);
  });

  test('of tickets that were taken at once, only one leads to haunted roads', async () => {
    // A fraction of 0 lies below the chance of a zone, so a block that is drawn has one.
    server.backEnd.random.fraction = () => 0;
    await start();
    const first = ticket;
    await start();
    expect(await at(27_500, { act: 'peek', k: 3 })).toMatchObject({ zone: { k: 3 } });
    ticket = first;
    expect(await at(27_500, { act: 'peek', k: 3 })).toMatchObject({ why: 'overlap' });
  });

  test('whoever asks for more than a dozen blocks a day finds them empty', async () => {
    await start();
    server.backEnd.random.fraction = () => 0;
    const zones: unknown[] = [];
    // Blocks 3 to 19 are 17 requests. askForBlock counts the rows of the day before it draws, and
    // it stores an empty block too, so that one counts as well.
    for (let k = 3; k < 20; k++) zones.push(((await at(k * 10_000, { act: 'peek', k })) as { zone: unknown }).zone);
    expect(zones.filter(Boolean)).toHaveLength(LENDA_TUNING.glitch.peeksDay);
  });
});

describe('a free-roam room', () => {
  let relay: TestRelay;
  let accounts: TestPlayer[];
  let ana: TestClient;
  let bia: TestClient;

  beforeEach(async () => {
    relay = new TestRelay();
    relay.server.setSwitch('bioGlitch', true);
    accounts = [await relay.server.signUp('Ana'), await relay.server.signUp('Bia')];
    [ana, bia] = await Promise.all(accounts.map(({ token }) => relay.enter({ token })));
  });

  /** Ana, towards a zone of her own. */
  async function driveAlone() {
    bia.cut();
    ana.speed = 80;
    await relay.server.admin('zone', 'Ana');
    relay.pass(2);
    const zone = ana.last('lg');
    if (zone?.a !== 'on') throw new Error('No zone was opened.');
    return zone;
  }

  async function call() {
    await relay.server.admin('zone', 'Ana');
    // The room looks for a call once a second, so 1.1 s is enough for it to be found.
    relay.pass(1.1);
    const news = bia.last('lg');
    if (news?.a !== 'on') throw new Error('No zone was opened.');
    return news;
  }

  const end = (client: TestClient, k: string, n: number) => client.send({ t: 'lg', a: 'end', k, n });

  test('the first one out of a zone wins what they picked up, and the others hear of it', async () => {
    ana.speed = 80;
    bia.speed = 70;
    const zone = await call();
    expect([zone.by, zone.end - zone.start]).toEqual(['Ana', LENDA_TUNING.glitch.length]);
    const guest = await relay.enter();
    relay.pass(1.1);
    expect(guest.last('lg')).toEqual(zone);

    // Bia reports twice in vain: now the zone is still ahead, and later, 10 m/s slower than Ana,
    // she is more than 60 m short of its end.
    await end(bia, zone.k, 200);
    relay.pass((zone.end - ana.d) / ana.speed + 1);
    await end(bia, zone.k, 200);
    expect(ana.last('lg')).toEqual(zone);
    // Ana's first report closes the zone, so her second and Bia's find none and pay nothing.
    for (const client of [ana, ana, bia]) await end(client, zone.k, 120);
    const won = { t: 'lg', a: 'win', k: zone.k, name: 'Ana', gems: 120, tag: true };
    for (const client of [ana, bia]) {
      expect(client.all('lg').slice(1)).toEqual([
        { ...won, me: client === ana },
        { t: 'lg', a: 'off', k: zone.k },
      ]);
    }
    expect(accounts.map((account) => account.user().gems)).toEqual([120, 0]);
    expect(accounts[0].user().owned).toContain('tag:ghostg');

    // The others see it on the name, once its player puts that tag first.
    const { token } = accounts[0];
    const isGlitched = async () =>
      (await relay.enter({ token })).last('match')?.players.find(({ name }) => name === 'Ana')?.gn;
    expect(await isGlitched()).toBe(undefined);
    await accounts[0].ok('POST /api/nametags', { tags: ['ghostg'], pod: true, gold: true, title: true });
    expect(await isGlitched()).toBe(true);
  });

  test('it is won too by somebody alone who has driven out of it without a line', async () => {
    const zone = await driveAlone();
    // This takes Ana past the signs, so her entry is noted before the line is cut.
    relay.pass((zone.start - ana.d) / 80);
    const { d } = ana;
    ana.cut();
    const secondsAway = (zone.end - d) / 80 + 1;
    relay.pass(secondsAway);
    const { room, seed } = ana.last('match') ?? {};
    const back = await relay.enter({ token: accounts[0].token, room, re: { seed, bm: 3 } });
    // She comes back where her game would be by now, 80 m past the end. Her entry outlived the
    // cut, and the time away is long enough for the distance from there.
    back.moveTo(d + 80 * secondsAway);
    await end(back, zone.k, 120);
    expect(back.all('lg').map(({ a }) => a)).toContain('win');
    expect(accounts[0].user().gems).toBe(120);
  });

  test('a restart of the server takes it from nobody, and what follows is another zone', async () => {
    const zone = await driveAlone();
    // Ten seconds before the end; the 5 s and 6 s after the restart bring her 80 m past it.
    relay.pass((zone.end - ana.d) / 80 - 10);
    relay.restart();
    relay.pass(5);
    const { room, seed } = ana.last('match') ?? {};
    const back = await relay.enter({ token: accounts[0].token, room, re: { seed, bm: 3 } });
    back.d = ana.d;
    back.speed = 80;
    relay.pass(6);
    await end(back, zone.k, 120);
    // The set of those who were told is not kept, so the restarted room tells the zone again; the
    // kept entry lets it be won.
    expect(back.all('lg').map(({ a, k }) => [a, k])).toEqual(['on', 'win', 'off'].map((a) => [a, zone.k]));
    expect(accounts[0].user().gems).toBe(120);

    relay.restart();
    const again = await relay.enter({ token: accounts[0].token, room, re: { seed, bm: 3 } });
    again.moveTo(back.d);
    relay.pass(1.1);
    // With the win, close stored null for the zone, so the room has nothing to bring back.
    expect(again.all('lg')).toEqual([]);
    await relay.server.admin('zone', 'Ana');
    relay.pass(1.1);
    expect(again.last('lg')).toMatchObject({ a: 'on', k: expect.not.stringMatching(`^${zone.k}$`) });
  });

  test('nobody wins by a leap to its end', async () => {
    ana.speed = bia.speed = 60;
    const zone = await call();
    ana.moveTo(zone.signs + 1);
    relay.pass(1);
    ana.moveTo(zone.end + 10);
    // She is past the end, but about 1 s after her entry, far less than the fastest car needs from
    // there.
    await end(ana, zone.k, 200);
    expect(ana.last('lg')).toEqual(zone);
  });

  test('zones open by themselves from 30 km on, but never on a road without biomes', async () => {
    relay.server.backEnd.random.fraction = () => 0;
    ana.speed = 100;
    // This makes 27,000 m, and block 3 is drawn only from 27,500 m; the 6 s below cross that.
    relay.pass(270);
    expect(bia.all('lg')).toEqual([]);
    relay.pass(6);
    expect(bia.last('lg')).toMatchObject({ a: 'on', signs: 30_000, by: 'Ana' });

    // What was drawn for a road is not drawn again where somebody brings it back, be it in several rooms at once.
    const { seed } = ana.last('match') ?? {};
    for (const client of [ana, bia]) client.cut();
    const priv = { act: 'join', pw: 'abcd' } as const;
    const comeBack = (room: number) => relay.enter({ room, priv, re: { seed, bm: 3 } });
    const rooms = [ROOM_NUMBERS.firstPrivate, ROOM_NUMBERS.last];
    const [back, beside] = await Promise.all(rooms.map(comeBack));
    back.d = 27_500;
    beside.d = 27_400;
    back.speed = beside.speed = 100;
    relay.pass(90);
    // From 27,500 m to 36,500 m the first room meets block 3, which is marked as drawn for this
    // seed, and it stays short of 37,500 m, where block 4 is drawn.
    expect([back.last('match')?.seed, back.all('lg')]).toEqual([seed, []]);
    relay.pass(15);
    expect(back.last('lg')).toMatchObject({ signs: 40_000 });
    // This client drives 100 m behind the other, so it reaches block 4 one second after that one
    // has drawn it.
    expect([beside.last('match')?.seed, beside.all('lg')]).toEqual([seed, []]);

    for (const client of [back, beside]) client.cut();
    relay.pass(61);
    const plain = await relay.enter({ bm: 0 });
    plain.speed = 100;
    relay.pass(276);
    expect(plain.d).toBeGreaterThan(27_500);
    expect([plain.last('match')?.bm, plain.all('lg')]).toEqual([undefined, []]);
  });
});
