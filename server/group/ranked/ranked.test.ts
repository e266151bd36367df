/*
 * Drives ranked duels from end to end against a relay held in memory and checks what each client
 * is told and what the accounts keep. Drivers are signed up over the server's API, queue through
 * `search`, and reach the go through `duel`; `drive` then sets speeds and lets simulated time
 * pass, and `done`, `cut` or `cancel` brings the end about. Results are read from a client's
 * messages while its line is up, or from the account's stored history when it is not. The helpers
 * share the one `relay`, whose clock moves when a test lets time pass, so the order of sends and
 * passes is part of each case.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { lettersOf } from '../../economy/letters';
import { Relay } from '../../online/Relay';
import { TestMember } from '../../testing/TestMember';
import { type TestClient, TestRelay } from '../../testing/TestRelay';
import { TEST_PASSWORD, type TestPlayer } from '../../testing/TestServer';
import { logRaces } from '../../testing/testRuns';
import { DAY_MS } from '../../time/calendar';

/**
 * The helpers and the callbacks in the case tables read this variable when they run, not when they
 * are defined, so they may be called only inside a test, after `beforeEach` has filled it.
 */
let relay: TestRelay;
beforeEach(() => {
  // Tests change points, the mode, the clock and the queue, so a relay carried over from one test
  // would upset the numbers of the next.
  relay = new TestRelay();
});

/** Somebody who may race: with an account, three runs, and as many points. */
async function driver(name: string, points = 1000): Promise<TestPlayer> {
  const player = await relay.server.signUp(name);
  logRaces(relay.server.backEnd, player.id, 3);
  // A player without a stored season already starts at 1000, so that value needs no admin call.
  if (points !== 1000) await relay.server.admin('pr', name, String(points));
  return player;
}

/**
 * The request is spread last, so a test can override the size or add fields such as `dev` and
 * `grp`.
 */
const search = (player: TestPlayer, request: object = {}) =>
  relay.enter({ mode: 'ranked', size: 1, token: player.token, ...request });

/** At the start of their duel, with the road loaded. */
async function duel(players: readonly TestPlayer[], request?: object): Promise<TestClient[]> {
  const clients: TestClient[] = [];
  // One after the other, not in parallel: the order of entering fixes which client belongs to
  // which player, and the result has the same order as `players`.
  for (const player of players) clients.push(await search(player, request));
  // The go comes 8 s after the match when everybody has loaded: 5 s pass here and 3 s after the
  // `lp` messages, so the duel returns right at the go.
  relay.pass(5);
  for (const client of clients) await client.send({ t: 'lp' });
  relay.pass(3);
  return clients;
}

function drive(seconds: number, ...speeds: [TestClient, number][]): void {
  // The speeds are distance per second and are not reset afterwards, so they also hold for a later
  // `relay.pass` until a test sets others.
  for (const [client, speed] of speeds) client.speed = speed;
  relay.pass(seconds);
}

const results = (client: TestClient) => client.all('rk').filter((message) => message.a === 'res');
/**
 * The newest result as this client sees it; undefined while the duel is still running, which some
 * tests rely on.
 */
const resultOf = (client: TestClient) => results(client).at(-1)?.me;
const pointsOf = async (player: TestPlayer) => (await player.ok('GET /api/ranked')).me?.pr;
/**
 * The first entry of the stored history. It serves where the client's own line is cut and can
 * receive no result.
 */
const lastOf = async (player: TestPlayer) => (await player.ok('GET /api/ranked')).me?.hist[0];

test('the last pledge opens the mode for everybody, and each account has one', async () => {
  // With a goal of 2, the shares 0.25, 0.5 and 0.75 round up to 1, 1 and 2 pledges.
  await relay.server.admin('ranked', 'preview', '2');
  const [ana, beto] = [await driver('Ana'), await driver('Beto')];
  const newcomer = await relay.server.signUp('Caio');
  // Caio has an account but no finished runs, and a pledge needs three.
  expect(await newcomer.call('POST /api/ranked/pledge')).toMatchObject({ ok: false });
  expect(await ana.ok('POST /api/ranked/pledge')).toMatchObject({ pledged: true, n: 1, unlocked: false });
  // A repeated pledge is answered before anything is inserted, so the count stays at 1 and no mark
  // is noted twice.
  expect(await ana.ok('POST /api/ranked/pledge')).toMatchObject({ repeat: true, n: 1 });
  const early = await search(ana);
  expect(early.last('rk')).toMatchObject({ a: 'err', code: 'off' });

  expect(await beto.ok('POST /api/ranked/pledge')).toMatchObject({ n: 2, unlocked: true, changed: true });
  // The first pledge fits the shares at 0.25 and 0.5, and the last index wins, hence `p50`. The
  // second also fits 0.75, but reaching the goal takes precedence, hence `open`.
  expect(await relay.server.guest.ok('GET /api/ranked/pledge')).toMatchObject({
    mode: 'on',
    ms: [{ k: 'p50' }, { k: 'open' }],
  });
  // A new search reaches 100 points to either side.
  expect((await search(ana)).last('rk')).toMatchObject({ a: 'q', pr: 1000, lo: 900, hi: 1100 });
});

test('the search widens with the wait, and offers a casual race to whoever stays alone', async () => {
  const ana = await search(await driver('Ana'));
  relay.pass(91);
  // After 90 s the reach has grown from 100 to 600 points to either side.
  expect(ana.last('rk')).toMatchObject({ a: 'q', lo: 400, hi: 1600, n: 1, w: 90, casual: true });
  const beto = await search(await driver('Beto', 1240));
  relay.pass(19);
  // Ana's range up to 1600 has long included 1240, but Beto's still ends at 1140, above her 1000.
  // At 19 s both are therefore still waiting.
  expect(beto.last('rk')).toMatchObject({ a: 'q', lo: 1140, n: 2, casual: false });
  relay.pass(2);
  expect(beto.last('match')?.rk?.pr).toMatchObject({ [ana.id ?? 0]: { tier: 'asfalto', div: 2, pr: 1000 } });
});

describe('a duel', () => {
  test('at 1,000 points brings 25 and, for an early crash, costs 14', async () => {
    const players = [await driver('Ana'), await driver('Beto')];
    const [ana, beto] = await duel(players);
    expect(ana.last('match')).toMatchObject({ goal: 5000, rk: { T: 1, team: 0, teams: [[ana.id], [beto.id]] } });
    drive(3, [ana, 60], [beto, 40]);
    // Ana is at about 180 and Beto at 120. Whoever crashes behind a rival who is still driving
    // loses at once, with no mark to chase.
    beto.done('crash');
    const gold = players.map((player) => player.user().gold);
    expect(resultOf(ana)).toMatchObject({ won: true, before: 1000, delta: 25, pr: 1025, gold: 260, firstWin: true });
    expect(resultOf(beto)).toMatchObject({ won: false, delta: -14, pr: 986, gold: 20 });
    // Too short for the board of wins, which is no matter beside the points that it has brought.
    expect(ana.last('standings')).toEqual({ t: 'standings', list: expect.anything(), over: true });
    // The difference of the rewards, 260 - 20. Comparing the two purses cancels out whatever gold
    // both accounts had before.
    expect(gold[0] - gold[1]).toBe(240);
    expect((await players[0].ok('GET /api/ranked')).me).toMatchObject({
      games: 1,
      wins: 1,
      streak: 1,
      rank: 1,
      hist: [{ won: true, T: 1, place: 1, n: 2, opp: ['Beto'], d: 25 }],
    });
  });

  test.each<[string, number, number, object, object]>([
    ['passed in time', 40, 70, { won: true }, { won: false }],
    ['missed', 40, 12, { won: false }, { won: true }],
    ['too far ahead', 20, 40, { won: false }, { won: true }],
  ])('with a mark %s', async (_, behind, chase, chaser, crashed) => {
    const [ana, beto] = await duel([await driver('Ana'), await driver('Beto')]);
    // Ana gets to 12 × 60 = 720. Beto is at 480 in the first two cases, 240 behind, and at 240 in
    // the third, 480 behind.
    drive(12, [ana, 60], [beto, behind]);
    ana.done('crash');
    // At 70, Beto needs about 3.4 s to make up 240 and wins. At 12 he gains just 240 in the whole
    // 20 s, too late. From 240 he would pass 720 after 12 s at a speed of 40, and loses all the
    // same.
    drive(20, [beto, chase]);
    expect([resultOf(beto), resultOf(ana)]).toMatchObject([chaser, crashed]);
  });

  test('between teams is won by their best, who gets more; a party too, and a new tier brings shields', async () => {
    const players = [await driver('Ana', 1090), await driver('Beto', 1090), await driver('Caio'), await driver('Duda')];
    const [host] = [new TestMember(relay.server, players[0]).send({ t: 'create' })];
    // The two must be in one group on the server; the `grp` key of the search alone is what keeps
    // them together in the queue.
    new TestMember(relay.server, players[1]).join(host);
    const party = { size: 2, grp: { key: 'k', n: 2 } };
    const clients = [await search(players[0], party), await search(players[1], party)];
    // The party waits in the queue before the two single drivers come, so the teams below show
    // that it is kept together and not mixed with them.
    relay.pass(2);
    for (const player of players.slice(2)) clients.push(await search(player, { size: 2 }));
    relay.pass(1);
    const [ana, beto, caio, duda] = clients;
    expect(ana.last('match')?.rk?.teams).toEqual([
      [ana.id, beto.id],
      [caio.id, duda.id],
    ]);
    for (const client of clients) await client.send({ t: 'lp' });
    relay.pass(8);
    // After 10 s they are at about 600, 500, 400 and 300. Ana never crashes, so the duel is
    // decided when Duda, the last of the other side, is out behind her.
    drive(10, [ana, 60], [beto, 50], [caio, 40], [duda, 30]);
    caio.done('crash');
    beto.done('crash');
    duda.done('crash');
    // From 1090 the win carries Ana over the edge of a tier, which is what brings `promo` and the
    // shields.
    expect(resultOf(ana)).toMatchObject({
      mvp: true,
      promo: true,
      shields: 2,
      tier: 'ignicao',
      sq: { alive: true, group: true, clan: false },
    });
    const [best, mate] = [resultOf(ana), resultOf(beto)];
    expect(best?.delta).toBeGreaterThan(mate?.delta ?? 0);
    expect(mate?.sq).toMatchObject({ alive: false, group: true });
    expect([resultOf(caio), resultOf(duda)]).toMatchObject([{ won: false }, { won: false }]);
  });

  test('waits for a slow phone, and starts for both at once', async () => {
    const [ana, beto] = [await search(await driver('Ana')), await search(await driver('Beto'))];
    // The match is there without any time passing, because both stand at 1000 and so lie within
    // each other's first range.
    const planned = ana.last('match')?.goAt ?? 0;
    await ana.send({ t: 'lp' });
    relay.pass(13);
    // The planned 8 s are over, but the countdown stands at 0 and names the one who has not loaded
    // yet.
    expect(ana.last('vai')).toMatchObject({ in: 0, wait: [beto.id] });
    await beto.send({ t: 'lp' });
    relay.pass(0.1);
    // The last `lp` begins a new countdown of 3.5 s for both, instead of starting the late one at
    // once.
    expect(ana.last('vai')).toMatchObject({ fin: 1, in: 3500, wait: [] });
    expect(beto.last('vai')).toEqual(ana.last('vai'));
    expect((ana.last('vai')?.at ?? 0) - planned).toBeGreaterThan(8000);
    // Stops 0.1 s short of the new go; the drive then crosses it, and nobody may be judged for the
    // time spent waiting.
    relay.pass(3.4);
    drive(2, [ana, 60], [beto, 60]);
    expect(results(ana)).toEqual([]);
  });

  test.each([
    ['a cut of 10 s, goes on', 10, true, true],
    ['a dead line of 7 s that nobody has closed, goes on', 7, false, true],
    ['a cut of 30 s, is lost', 30, true, false],
  ])('with %s', async (_, seconds, isClosed, goesOn) => {
    const [ana, beto] = await duel([await driver('Ana'), await driver('Beto')]);
    // The id and the `rt` from the match are what a new connection must show to take the place
    // again.
    const { id = '', rt = '' } = beto.last('match')?.rk ?? {};
    drive(10, [ana, 50], [beto, 60]);
    // Without a speed the client stops reporting, so a line that is not cut looks dead to the
    // relay while its socket stays open.
    beto.speed = null;
    if (isClosed) beto.cut();
    relay.pass(seconds);
    const back = relay.connect();
    await back.send({ t: 'rkback', id, rt });
    expect(back.last('rk')).toMatchObject(goesOn ? { a: 'back', ok: 1 } : { a: 'res', me: { won: false } });
    // The old socket is closed in each case, also where nobody had cut it: a driver who comes back
    // replaces it. As long as the duel goes on, Ana has no result.
    expect([resultOf(ana)?.won, beto.isOpen]).toEqual([goesOn ? undefined : true, false]);
    if (!goesOn) return;
    // Beto was at about 600 before the silence. Coming back at 1100 is about what he would have
    // driven meanwhile, so it does not count as a leap.
    back.d = beto.d + 500;
    drive(2, [back, 60]);
    expect(ana.last('state')).toMatchObject({ id: beto.id, d: back.d });
    // Ana has got to 1100 at most by now, and Beto is at about 1220, so her crash decides the duel
    // for him.
    ana.done('crash');
    expect(resultOf(back)).toMatchObject({ won: true });
  });

  test('takes a dead line for no standing still', async () => {
    const players = [await driver('Ana'), await driver('Beto')];
    const [ana, beto] = await duel(players);
    drive(10, [ana, 50], [beto, 60]);
    Object.assign(beto, { speed: null, isLost: true });
    // Its socket is ended later than a car may stand still, which keeps the place no longer.
    relay.pass(25);
    beto.cut();
    relay.pass(6);
    // The silence has lasted 31 s in all, although the socket closed just 6 s ago. The loss is put
    // down to the lost line (`dc`), not to standing still.
    expect(await lastOf(players[1])).toMatchObject({ won: false, dc: true });
  });

  test.each<[string, number, (rival: TestClient, loseLine: () => void) => void, boolean]>([
    [
      'leads a rival who crashes a moment later, wins',
      12,
      (rival, loseLine) => {
        // Ana is last heard of at 600. A second later Beto crashes at 605, apparently ahead of
        // her, while she is really at about 660. The verdict has to wait for her to come back.
        loseLine();
        relay.pass(1);
        rival.done('crash');
      },
      true,
    ],
    [
      'has a mark to pass, gets no more time for it',
      12,
      (rival, loseLine) => {
        // Beto goes from 550 to 700 and crashes there, so Ana at 600 has to pass 700. When she
        // returns after 12 s she is far beyond it, but the time for the mark has run out.
        rival.moveTo(rival.d + 150);
        rival.done('crash');
        loseLine();
      },
      false,
    ],
    [
      'is the first across the line a moment later, wins',
      5,
      (rival, loseLine) => {
        // After 83 s Ana is at 4980. She crosses the line without a connection at 5000 / 60 =
        // 83.33 s, before Beto's 83.6 s, though his finish is reported first.
        relay.pass(73);
        loseLine();
        relay.pass(0.6);
        rival.moveTo(5000);
        rival.done('finish', 83.6);
      },
      true,
    ],
  ])('whose driver without a line %s', async (_, secondsAway, happens, won) => {
    const players = [await driver('Ana'), await driver('Beto')];
    const [ana, beto] = await duel(players);
    const { id = '', rt = '' } = ana.last('match')?.rk ?? {};
    // `duel` returns at the go, so this is the moment from which Ana's position is worked out
    // later.
    const goAt = relay.server.backEnd.clock.now();
    drive(10, [ana, 60], [beto, 55]);
    happens(beto, () => ana.cut());
    relay.pass(secondsAway);
    const back = relay.connect();
    await back.send({ t: 'rkback', id, rt });
    // Puts her where she would be had she driven on at 60 all the time, but not beyond the goal of
    // 5000.
    back.moveTo(Math.min(5000, (60 * (relay.server.backEnd.clock.now() - goAt)) / 1000));
    if (back.d === 5000) back.done('finish', 5000 / 60);
    relay.pass(1);
    expect(await lastOf(players[0])).toMatchObject({ won });
  });

  test('gives a mark also to a game that seldom speaks', async () => {
    const [ana, beto] = await duel([await driver('Ana'), await driver('Beto')]);
    ana.speed = 60;
    // Thirteen reports, one each 1.5 s, up to 19.5 s: Beto is then at 877.5 and Ana at 1170. With
    // no speed set, the relay knows just these jumps.
    for (let second = 1.5; second < 20; second += 1.5) {
      relay.pass(1.5);
      beto.moveTo(45 * second);
    }
    ana.done('crash');
    relay.pass(1.5);
    // His next report comes 1.5 s after her crash, and the mark must still be offered then.
    beto.moveTo(beto.d + 60);
    relay.pass(0.1);
    expect(beto.last('rk')).toMatchObject({ a: 'mark' });
  });

  test('between teams does not wait for a line that is away on the side that has won', async () => {
    const players = await Promise.all(['Ana', 'Beto', 'Caio', 'Duda'].map((name) => driver(name)));
    const clients = await duel(players, { size: 2 });
    // After 75 s the sides are at 3000 and 3000 against 4500 and 4650, so Duda is lost while
    // leading.
    drive(75, ...clients.map((client, index): [TestClient, number] => [client, [40, 40, 60, 62][index]]));
    clients[3].cut();
    relay.pass(8.4);
    clients[2].done('finish', 83.4);
    // Caio has finished at 83.4 s. Duda has been away for about 10 s, a gap after which a driver
    // may still come back, but nothing she does could change who has won.
    relay.pass(2);
    expect(await lastOf(players[3])).toMatchObject({ won: true });
  });

  const cut = (...clients: TestClient[]) => {
    for (const client of clients) client.cut();
  };
  test.each<[string, (...clients: TestClient[]) => void, number[]]>([
    [
      'everybody falls silent together, is void',
      (ana, beto, caio, duda) => {
        // With all four lines gone at the same moment, neither side can be blamed, so even the
        // crash before it costs nothing.
        beto.done('crash');
        cut(ana, beto, caio, duda);
      },
      [0, 0, 0, 0],
    ],
    [
      'one side pulls the plug together, is lost by it',
      (_ana, beto, caio, duda) => {
        beto.done('crash');
        // Ana's line is still up, which shows that the fault lies with the other side. Beto's
        // crash does not turn that round.
        cut(caio, duda);
      },
      [1, 1, -1, -1],
    ],
    [
      'one side does so, and the others close the game after a crash, is lost by it too',
      (ana, beto, caio, duda) => {
        cut(caio, duda);
        // The 3 s tell the two departures apart. Without them this would look like the first case,
        // in which all fall silent at once.
        relay.pass(3);
        for (const client of [ana, beto]) client.done('crash');
        cut(ana, beto);
      },
      [1, 1, -1, -1],
    ],
  ])('in which %s', async (_, happen, changes) => {
    const players = await Promise.all(['Ana', 'Beto', 'Caio', 'Duda'].map((name) => driver(name)));
    const clients = await duel(players, { size: 2 });
    drive(20, ...clients.map((client, index): [TestClient, number] => [client, 60 - index]));
    happen(...clients);
    relay.pass(25);
    const points = await Promise.all(players.map(pointsOf));
    // Just the direction of the change matters here, as team mates do not all gain or lose the
    // same amount.
    expect(points.map((pr = 0) => Math.sign(pr - 1000))).toEqual(changes);
  });

  test('judges no distance from before its go, but a leap after it', async () => {
    const players = [await driver('Ana'), await driver('Beto')];
    const [ana, beto] = [await search(players[0]), await search(players[1])];
    // Where the last run has ended.
    ana.moveTo(8000);
    for (const client of [ana, beto]) await client.send({ t: 'lp' });
    relay.pass(8);
    // 8000 lies beyond the goal of 5000. Going back to 0 by the go must count neither as a finish
    // nor as a foul.
    ana.moveTo(0);
    drive(10, [ana, 50], [beto, 50]);
    expect(results(ana)).toEqual([]);
    // From about 500 to 3000 within 0.1 s is more than any car can drive.
    ana.moveTo(3000);
    relay.pass(0.1);
    expect(await lastOf(players[0])).toMatchObject({ cheat: true });
  });

  test('takes nobody back who drives on another device by now', async () => {
    const players = [await driver('Ana'), await driver('Beto')];
    const { token } = await relay.server.guest.ok('POST /api/login', { name: 'Beto', password: TEST_PASSWORD });
    relay.pass(61);
    const [, beto] = await duel(players);
    const { id = '', rt = '' } = beto.last('match')?.rk ?? {};
    beto.cut();
    // The same account enters with the token of its second login while the place in the duel is
    // still being kept.
    const computer = await relay.enter({ token });
    const back = relay.connect();
    await back.send({ t: 'rkback', id, rt });
    // A valid id and `rt` are not enough: the newer session stays open and the return is refused
    // as a duplicate.
    expect([back.last('denied')?.dup, computer.isOpen]).toEqual([1, true]);
  });

  test('punishes a finish that was never driven, leaving and standing still, and shuts the queue', async () => {
    const [ana, beto] = [await driver('Ana'), await driver('Beto')];
    const fouls: [(client: TestClient) => void, object][] = [
      [(client) => client.done('finish', 20), { cheat: true }],
      [(client) => client.done('left'), { left: true }],
      [(client) => void drive(21, [client, 0]), { afk: true }],
    ];
    for (const [index, [foul, flags]] of fouls.entries()) {
      // Each round moves both players' points. Setting them back keeps the two within reach of
      // each other and the loss at the same 30.
      await relay.server.admin('pr', 'Beto', '1000');
      await relay.server.admin('pr', 'Ana', '1000');
      const clients = await duel([ana, beto]);
      // Both are at about 600, so a finish reported after 20 s cannot be true.
      drive(10, [clients[0], 60], [clients[1], 60]);
      foul(clients[1]);
      relay.pass(0.1);
      expect(results(clients[1]).at(-1)).toMatchObject({ flags, me: { strike: true, delta: -30 } });
      expect((await search(beto)).last('rk')).toMatchObject({ a: 'err', code: 'cool' });
      // The bar grows with each strike: 5, 15 and then 60 minutes. The extra second steps past its
      // end, as the next round could not enter the queue otherwise.
      relay.pass([5, 15, 60][index] * 60 + 1);
    }
  });

  test.each([1, 2])('of %i a side costs nobody anything when its news and a cancel cross', async (size) => {
    const players = await Promise.all(['Ana', 'Beto', 'Caio', 'Duda'].slice(0, 2 * size).map((name) => driver(name)));
    const clients: TestClient[] = [];
    for (const player of players) clients.push(await search(player, { size }));
    const [ana, ...others] = clients;
    // Her game has given up the search, and so declines the match.
    await ana.send({ t: 'cancel' });
    // Unlike a plain `left` during a duel, this follows a cancel before the go, so it brings no
    // strike.
    ana.done('left');
    for (const client of others) await client.send({ t: 'lp' });
    // Just past the go at 8 s, when the others learn that the match has come to nothing.
    relay.pass(8.1);
    for (const client of others) {
      expect(results(client)).toMatchObject([{ err: expect.stringContaining('não valeu') }]);
      expect(client.last('standings')?.over).toBe(true);
    }
    expect(results(ana)).toEqual([]);
    expect(await Promise.all(players.map(pointsOf))).toEqual(players.map(() => 1000));
    // She may queue again at once, which shows that no bar was set.
    expect((await search(players[0], { size })).last('rk')).toMatchObject({ a: 'q' });
  });

  test('is lost by whoever cancels after its start', async () => {
    const [ana, beto] = [await search(await driver('Ana')), await search(await driver('Beto'))];
    await ana.send({ t: 'lp' });
    // Beto never reports that he has loaded, yet after 32 s the duel has begun without waiting for
    // him any longer.
    relay.pass(32);
    drive(10, [ana, 60], [beto, 50]);
    // After the go a cancel no longer voids the match, so his crash behind Ana counts as an
    // ordinary loss.
    await beto.send({ t: 'cancel' });
    beto.done('crash');
    expect(resultOf(ana)).toMatchObject({ won: true, delta: 25 });
  });

  test.each([
    [
      'calls off',
      async (ana: TestClient, beto: TestClient) => {
        await beto.send({ t: 'cancel' });
        for (const client of [beto, ana]) client.cut();
        relay.pass(10);
      },
    ],
    [
      'never hears of',
      async (ana: TestClient, beto: TestClient) => {
        await ana.send({ t: 'lp' });
        relay.pass(32);
        beto.cut();
        // Ana drives alone for 21 s until the absence of her rival is settled as a walkover.
        drive(21, [ana, 50]);
        expect(resultOf(ana)).toMatchObject({ wo: true, quick: true });
        ana.cut();
      },
    ],
  ])('that somebody %s costs nothing now and then, but not all day', async (_, comeToNothing) => {
    const players = [await driver('Ana'), await driver('Beto')];
    const enter = () => search(players[1]);
    for (let count = 0; count < 5; count++) {
      const beto = await enter();
      // Walkovers may raise Ana's points; back at 1000 she is matched with Beto at once in each
      // round.
      await relay.server.admin('pr', 'Ana', '1000');
      await comeToNothing(await search(players[0]), beto);
    }
    // Five matches that came to nothing shut the queue for a short while, but take no points.
    expect((await enter()).last('rk')).toMatchObject({ a: 'err', code: 'cool' });
    relay.pass(60);
    expect((await enter()).last('rk')).toMatchObject({ a: 'q' });
    expect(await pointsOf(players[1])).toBe(1000);
  });

  test.each([
    ['whose line died at that moment', (client: TestClient) => client.cut()],
    ['whose phone sleeps over an open line', () => {}],
  ])('is given to nobody whose line is dead, and costs nobody anything %s', async (_, goAway) => {
    const [ana, beto] = [await driver('Ana'), await driver('Beto')];
    const lost = await search(ana);
    // The socket stays open but is dead, so Ana still appears to be in the queue.
    lost.isLost = true;
    const rival = await search(beto);
    relay.pass(5);
    // No match has been made in 5 s, although both have 1000 points.
    expect(rival.id).toBeUndefined();
    lost.cut();

    const late = await search(ana);
    // The same account on a live line is matched at once, so it was the dead line that stood in
    // the way.
    expect(rival.last('match')).toBeDefined();
    goAway(late);
    await rival.send({ t: 'lp' });
    relay.pass(32);
    drive(21, [rival, 50]);
    expect(resultOf(rival)).toMatchObject({ won: true, wo: true });
    expect(await pointsOf(ana)).toBe(1000);
  });

  test("has tuned cars, whatever a rival's game says that it can show", async () => {
    const ana = await search(await driver('Ana'));
    // The values sent by this second client must not lower what the match prescribes for both.
    await search(await driver('Beto'), { fx: 0, tk: 0, bm: 0 });
    expect(ana.last('match')).toMatchObject({ fx: { biomes: true, perf: true }, tk: 1, bm: 3 });
  });

  test('between teams never has two accounts on one device, and the second one waits for its turn', async () => {
    const onOne = { size: 2, dev: 'abcdefghij12' };
    const [ana, beto] = [await search(await driver('Ana'), onOne), await search(await driver('Beto'), onOne)];
    for (const name of ['Caio', 'Duda']) await search(await driver(name), { size: 2 });
    relay.pass(1);
    // Four are waiting, enough for two a side, but two of them share a device.
    expect(ana.last('match')).toBeUndefined();
    await ana.send({ t: 'cancel' });
    await search(await driver('Edu'), { size: 2 });
    // Once Ana has gone, Beto, Caio, Duda and Edu make up the four.
    expect([ana, beto].map((client) => client.last('match')?.players.length)).toEqual([undefined, 4]);
  });

  test('of two accounts on one device is annulled', async () => {
    // Alone against each other, two accounts on one device are matched, and the duel is voided at
    // its end, whoever leaves.
    const [ana, beto] = await duel([await driver('Ana'), await driver('Beto')], { dev: 'abcdefghij12' });
    ana.done('left');
    expect([resultOf(ana), resultOf(beto)]).toMatchObject([
      { void: true, delta: 0 },
      { void: true, delta: 0 },
    ]);
  });
});

test('a friend who watches sees everything five seconds late, also the end', async () => {
  const [ana, beto, duda] = [await driver('Ana'), await driver('Beto'), await driver('Duda')];
  await duda.ok('POST /api/friends', { act: 'add', name: 'Ana' });
  await ana.ok('POST /api/friends', { act: 'accept', name: 'Duda' });
  const [driving, rival] = await duel([ana, beto]);
  expect((await duda.ok('GET /api/friends')).friends).toMatchObject([{ st: 'race', rk: true }]);
  drive(1, [driving, 50], [rival, 50]);
  const viewer = relay.connect();
  await viewer.send({ t: 'watch', who: 'Ana', token: duda.token });
  expect(viewer.last('match')).toMatchObject({ wt: 1, ride: driving.id, wd: 5000 });
  expect(viewer.last('match')?.rk?.rt).toBe('');
  relay.pass(4.9);
  expect(viewer.all('state')).toEqual([]);
  relay.pass(1);
  // At 50 per second, five seconds of delay leave the viewer about 250 behind; 200 allows for the
  // spacing of the reports.
  expect(viewer.last('state')?.d).toBeLessThan(driving.d - 200);
  rival.done('crash');
  relay.pass(4.9);
  // The crash too is held back for the full 5 s: not yet there after 4.9 s, there after 5.1 s.
  expect(viewer.last('standings')).toBeUndefined();
  relay.pass(0.2);
  expect(viewer.frames.slice(-2)).toMatchObject([{ t: 'standings', over: true }, { t: 'wend' }]);
});

test('a result that cannot be written yet is told as soon as it is', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const [ana, beto] = await duel([await driver('Ana'), await driver('Beto')]);
  drive(3, [ana, 60], [beto, 40]);
  // Just the next transaction fails, so the attempt after it can write the result.
  vi.spyOn(relay.server.backEnd.store, 'transaction').mockImplementationOnce(() => {
    throw new Error('The database is locked.');
  });
  beto.done('crash');
  // The clients learn that the duel is over, but with no `me`: points are not announced before
  // they are stored.
  expect(results(ana)).toEqual([{ t: 'rk', a: 'res', id: ana.last('match')?.rk?.id }]);
  relay.pass(5.1);
  expect(resultOf(ana)).toMatchObject({ won: true, delta: 25 });
});

test('only five quick wins a day bring points, so no row of made-up rivals lifts anybody far', async () => {
  const ana = await driver('Ana');
  const rivals = await Promise.all([...'abcdefg'].map((letter) => driver(`Rival ${letter}`)));
  const beat = async (rival: TestPlayer, seconds: number) => {
    // Equal points before each duel keep the gain at 25 and the two within reach of each other.
    for (const { name } of [ana, rival]) await relay.server.admin('pr', name, '1000');
    const [winner, loser] = await duel([ana, rival]);
    drive(seconds, [winner, 60], [loser, 50]);
    loser.done('crash');
    return resultOf(winner);
  };
  // Five different rivals, so the limit counts quick wins over all of them and not for each one.
  for (const rival of rivals.slice(0, 5)) expect(await beat(rival, 3)).toMatchObject({ quick: true, delta: 25 });
  expect(await beat(rivals[5], 3)).toMatchObject({ won: true, quick: true, delta: 0, gold: 60 });
  // A duel of 31 s is not a quick one and brings points even with the day's five used up.
  expect(await beat(rivals[6], 31)).toMatchObject({ delta: 25 });
  relay.server.advance(DAY_MS);
  expect(await beat(rivals[5], 3)).toMatchObject({ delta: 25 });
});

describe('a back end that is killed', () => {
  const restart = () => {
    const { backEnd } = relay.server;
    // What is only in memory is gone.
    Object.assign(backEnd, { relay: new Relay(backEnd) });
  };

  test("during a duel changes nobody's points", async () => {
    const players = [await driver('Ana'), await driver('Beto')];
    const [ana, beto] = await duel(players);
    const { id = '', rt = '' } = ana.last('match')?.rk ?? {};
    drive(10, [ana, 60], [beto, 30]);
    restart();
    const back = relay.connect();
    await back.send({ t: 'rkback', id, rt });
    // A running duel lives in the relay alone, so the new one does not know the ticket.
    expect(back.last('rk')).toMatchObject({ a: 'back', ok: 0 });
    expect(await Promise.all(players.map(pointsOf))).toEqual([1000, 1000]);
  });

  test('just after one keeps the result, tells it to whoever missed it, and pays once', async () => {
    const players = [await driver('Ana'), await driver('Beto')];
    const [ana, beto] = await duel(players);
    const { id = '', rt = '' } = ana.last('match')?.rk ?? {};
    drive(3, [ana, 60], [beto, 40]);
    beto.done('crash');
    // Read after the reward has been paid, to show below that asking for the result again pays
    // nothing more.
    const { gold } = players[0].user();
    restart();
    // The stored result can be fetched more than once, with the same answer each time.
    for (let attempt = 0; attempt < 2; attempt++) {
      const back = relay.connect();
      await back.send({ t: 'rkback', id, rt });
      expect(back.all('rk')).toMatchObject([
        { a: 'back', ok: 1, fin: 1 },
        { a: 'res', id, me: { delta: 25 } },
      ]);
      expect(back.last('standings')).toMatchObject({ over: true, list: [{ id: ana.id }, { id: beto.id }] });
    }
    expect([players[0].user().gold, await pointsOf(players[0])]).toEqual([gold, 1025]);
    const thief = relay.connect();
    // One character too many in `rt`, and not even a finished duel is told.
    await thief.send({ t: 'rkback', id, rt: `${rt}0` });
    expect(thief.last('rk')).toMatchObject({ a: 'back', ok: 0 });
  });
});

test('a season ends with one letter for the highest tier, and the next starts half-way back', async () => {
  const ana = await driver('Ana', 1540);
  const rivals = await Promise.all([...'abcde'].map((letter) => driver(`Rival ${letter}`, 1540)));
  for (let game = 0; game < 10; game++) {
    const [winner, loser] = await duel([ana, rivals[game % 5]]);
    drive(1, [winner, 60], [loser, 40]);
    loser.done('crash');
    // Also runs after the last duel, so the season ends at exactly 1540, whatever the wins have
    // brought.
    for (const { name } of [ana, rivals[game % 5]]) await relay.server.admin('pr', name, '1540');
  }
  const { pr = 0, peak } = (await ana.ok('GET /api/ranked')).me ?? {};
  expect(peak).toBe('fantasma');
  relay.server.setTime('2026-11-16 00:01');
  const { me } = await ana.ok('GET /api/ranked');
  // The distance from 1000 is halved for each season: 1000 + 540 / 2 = 1270. Nothing is stored for
  // the new season yet, so there are no games and the rank is 0.
  expect(me).toMatchObject({ pr: Math.round((1000 + pr) / 2), games: 0, rank: 0 });
  const letters = lettersOf(relay.server.backEnd, ana.id).filter(({ title }) => title.startsWith('Duelo Ranqueado'));
  const items = ['neon:rks1_ignicao', 'paint:rks1_turbo', 'paint:rks1_nitro', 'neon:rks1_fantasma'];
  // The one letter holds the items of the tiers up to the highest one reached, not a letter for
  // each tier.
  expect(letters.map(({ reward }) => reward)).toEqual([{ gold: 1000, items }]);
});
