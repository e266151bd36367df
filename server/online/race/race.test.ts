import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { type TestClient, TestRelay } from '../../testing/TestRelay';
import { MINUTE_MS } from '../../time/calendar';

let relay: TestRelay;
beforeEach(() => {
  relay = new TestRelay();
});

const GUESTS = [{ name: 'Ana' }, { name: 'Beto' }];
const result = (client: TestClient) => {
  const standings = client.last('standings');
  return standings?.over ? standings.list.map(({ name, reason }) => `${name} ${reason}`) : 'racing';
};

function drive(seconds: number, ...speeds: [TestClient, number][]): void {
  for (const [client, speed] of speeds) client.speed = speed;
  relay.pass(seconds);
}

describe('a queue', () => {
  test('starts when it is full, with one grid for all, and counts who waits', async () => {
    const ana = await relay.enter({ mode: 'finish', size: 2 });
    expect(await relay.server.guest.ok('GET /api/online')).toMatchObject({ players: 1, queue: { 'finish-2': 1 } });
    const beto = await relay.enter({ mode: 'finish', size: 2, bm: 1 });
    expect(ana.last('match')).toMatchObject({ goal: 3000, startIn: 8000, bm: 1, players: [{ slot: 0 }, { slot: 1 }] });
    expect({ ...beto.last('match'), id: ana.id }).toEqual(ana.last('match'));
  });

  test('gives its road radars when that is switched on and every game knows them', async () => {
    relay.server.setSwitch('radares', true);
    const marks = [];
    for (const rr of [0, 1]) {
      const [ana] = await relay.race('finish', [{ rr: 1 }, { rr }]);
      marks.push(ana.last('match')?.rr);
    }
    expect(marks).toEqual([undefined, 1]);
  });

  test('starts 25 s after the second came, or when all confirm; who cancels stays behind', async () => {
    const [ana, beto, caio] = await Promise.all([1, 2, 3].map(() => relay.enter({ mode: 'racha', size: 4 })));
    await caio.send({ t: 'cancel' });
    await ana.send({ t: 'ready', on: true });
    relay.pass(24.9);
    expect(beto.frames.at(-1)).toMatchObject({ t: 'queue', count: 2, ready: 1, me: false });
    relay.pass(0.1);
    expect([beto.last('match')?.players.length, caio.id]).toEqual([2, undefined]);

    const alone = await relay.enter({ mode: 'racha', size: 4 });
    await alone.send({ t: 'ready', on: true });
    expect(alone.last('match')?.players).toHaveLength(1);
  });

  test('keeps nobody waiting for those who come and cancel by turns', async () => {
    const press = () => relay.enter({ mode: 'racha', size: 4 });
    const ana = await press();
    let guest = await press();
    for (let turn = 0; turn < 3; turn++) {
      relay.pass(8);
      const next = await press();
      await guest.send({ t: 'cancel' });
      guest = next;
    }
    relay.pass(1);
    expect(ana.last('match')?.players).toHaveLength(2);
  });

  test('keeps the turn of whoever signs in or changes cars, and gives it to no other account', async () => {
    const [ana, bia] = await Promise.all(['Ana', 'Bia'].map((name) => relay.server.signUp(name)));
    const client = await relay.enter({ mode: 'finish', size: 2, name: 'Visita' });
    await client.send({ t: 'who', token: ana.token, look: { model: 'aero', paint: 'lime' } });
    await client.send({ t: 'who', token: bia.token });
    const other = await relay.enter({ mode: 'finish', size: 2, token: bia.token });
    const driver = { name: 'Ana', look: { paint: 'lime' } };
    expect(other.last('match')?.players).toMatchObject([driver, { name: 'Bia' }]);
    expect(client.isOpen).toBe(true);
  });

  test('takes no more into a party than it is large, so nobody waits for ever', async () => {
    const grp = { key: 'k', n: 2 };
    const five = await Promise.all([1, 2, 3, 4, 5].map(() => relay.enter({ mode: 'finish', size: 3, grp })));
    relay.pass(25);
    expect(five.map((client) => client.last('match')?.players.length)).toEqual([3, 3, 2, 2, 3]);
  });

  test.each(['racha', 'finish'] as const)('of %s gets computer drivers, unless only humans will do', async (mode) => {
    relay.server.setSwitch('ia', { corrida: true, fila: true });
    const { token } = await relay.server.signUp('Ana');
    const ana = await relay.enter({ mode, size: 4, ia: 1, token });
    const picky = await relay.enter({ mode, size: 3, ia: 1, sh: 1 });
    relay.pass(15 + 8);
    expect(ana.last('match')?.players.filter(({ bot }) => bot)).toHaveLength(3);
    drive(38, [ana, 80]);
    ana.done('finish');
    relay.pass(30);
    expect(Math.max(...ana.all('state').map(({ d }) => d))).toBeGreaterThan(200);
    expect(ana.last('standings')).toMatchObject({ over: true, winWhy: 'solo', winFor: ana.id });
    expect(picky.id).toBeUndefined();
  });
});

test('whoever leaves most of their races with strangers at once waits apart for ten minutes, but not from their party', async () => {
  const [ana, bia] = await Promise.all(['Ana', 'Bia'].map((name) => relay.server.signUp(name)));
  const guest = { token: undefined };
  const guestsAddress = '192.0.2.2';
  /** Whether they race each other when both press. After so many seconds and metres the first one leaves or crashes. */
  async function meet(pair: { token?: string }[], seconds = 0, grp?: { key: string; n: number }, metres = 0) {
    const clients: TestClient[] = [];
    for (const { token } of pair) {
      clients.push(await relay.enter({ mode: 'finish', size: 2, token, grp }, token ? undefined : guestsAddress));
    }
    relay.pass(seconds);
    clients[0].moveTo(metres);
    clients[0].done('crash');
    for (const client of clients) client.cut();
    return clients[0].id !== undefined;
  }

  // Whoever tries the game on one computer leaves every race.
  for (let race = 0; race < 9; race++) await meet([ana, bia]);
  // Of a school, half may leave.
  for (const seconds of [40, 40, 40, 40, 40, 0, 0, 0, 0, 0, 0]) expect(await meet([guest, ana], seconds)).toBe(true);
  expect(await meet([guest, ana])).toBe(false);
  expect([await meet([ana, bia]), await meet([guest, guest])]).toEqual([true, true]);
  const party = { key: 'k', n: 2 };
  expect([await meet([guest, ana], 0, party), await meet([ana, guest], 0, party)]).toEqual([true, true]);
  await relay.enter({ mode: 'finish', size: 2 }, guestsAddress);
  expect(relay.server.backEnd.relay.counts()).toMatchObject({ players: 1, queue: {} });
  relay.server.advance(10 * MINUTE_MS);
  expect(await meet([guest, ana])).toBe(true);

  // Nobody is to blame who brakes at the go and is hit from behind, nor who gives up on rivals that never start.
  for (let race = 0; race < 7; race++) expect(await meet([bia, guest], 11, undefined, 22)).toBe(true);
  for (let race = 0; race < 7; race++) expect(await meet([bia, guest], 14)).toBe(true);
  relay.server.advance(10 * MINUTE_MS);
  // A crash on the grid is no better than leaving, and accounts that take turns at it are known by their network.
  const others = await Promise.all([...'abcde'].map((letter) => relay.server.signUp(`Conta ${letter}`)));
  for (let race = 0; race < 20; race++) expect(await meet([others[race % 5], guest], 9)).toBe(true);
  expect([await meet([guest, others[0]]), await meet([guest, bia])]).toEqual([false, true]);
});

describe('a race ends', () => {
  test('at the line, which counts from each grid row; leaving afterwards keeps the result', async () => {
    const clients = await relay.race('finish', [...GUESTS, { name: 'Caio' }, { name: 'Duda' }, { name: 'Edu' }]);
    const [ana, beto, caio, duda, edu] = clients;
    edu.d = -10;
    drive(40, [ana, 70], [beto, 60], [caio, 10], [duda, 74], [edu, 75]);
    edu.done('finish', 39.9);
    edu.done('left');
    duda.cut();
    drive(3);
    ana.done('finish', 1);
    beto.done('crash');
    expect(result(ana)).toBe('racing');
    drive(27);
    expect(result(ana)).toEqual(['Edu finish', 'Ana finish', 'Beto crash', 'Caio end', 'Duda left']);
    const [first, second] = ana.last('standings')?.list ?? [];
    expect([first.d, first.time, second.time]).toEqual([3000, 39.9, 42]);
  });

  test('without whoever was silent for too long, unless they are back before its end', async () => {
    const [ana, beto] = await relay.race('finish', GUESTS);
    const isOut = () => beto.last('standings')?.list.find(({ name }) => name === 'Ana')?.out;
    drive(20, [ana, 70], [beto, 20]);
    ana.speed = null;
    drive(31);
    expect(isOut()).toBe(true);
    drive(21, [ana, 80]);
    expect(isOut()).toBe(false);
    ana.done('finish', 72);
    beto.done('crash');
    expect(result(beto)).toEqual(['Ana finish', 'Beto crash']);
  });

  test.each([
    ['passed', 40, ['Beto end', 'Ana crash']],
    ['missed', 10, ['Ana crash', 'Beto end']],
  ])('with the mark %s', async (_, speed, order) => {
    relay.server.setSwitch('classico', true);
    const [ana, beto] = await relay.race('survival', GUESTS);
    drive(10, [ana, 60], [beto, 40]);
    ana.done('crash');
    expect(beto.last('cmk')).toMatchObject({ d: 600, in: 13_000, holder: ana.id, survName: 'Beto' });
    drive(4, [beto, speed]);
    expect(result(ana)).toBe('racing');
    drive(9.1);
    expect(result(ana)).toEqual(order);
  });

  test('at the line also for whoever is left alone on the grid, but at once when the others give up later', async () => {
    relay.server.setSwitch('classico', true);
    for (const reason of ['left', 'crash'] as const) {
      const [ana, beto] = await relay.race('survival', GUESTS);
      beto.done(reason);
      drive(50, [ana, 60]);
      expect(result(ana)).toBe('racing');
      ana.done('finish', 50);
      expect(result(ana)).toEqual(['Ana finish', `Beto ${reason}`]);
    }

    const [caio, duda] = await relay.race('survival', [{ name: 'Caio' }, { name: 'Duda' }]);
    drive(31, [caio, 50], [duda, 50]);
    duda.done('left');
    expect(result(caio)).toEqual(['Caio end', 'Duda left']);
  });

  test('with a new mark when somebody who seemed gone came back, and crashed ahead', async () => {
    relay.server.setSwitch('classico', true);
    const [ana, beto, caio] = await relay.race('survival', [...GUESTS, { name: 'Caio' }]);
    drive(20, [ana, 50], [beto, 30], [caio, 90]);
    ana.done('crash');
    caio.speed = null;
    drive(31, [beto, 10]);
    expect(beto.last('cmk')?.holder).toBe(ana.id);
    drive(20, [caio, 20], [beto, 10]);
    caio.done('crash');
    expect([beto.last('cmk')?.holder, result(beto)]).toEqual([caio.id, 'racing']);
  });

  test('with a mark for a computer driver too', async () => {
    relay.server.setSwitch('classico', true);
    relay.server.setSwitch('ia', { corrida: true, fila: true });
    const ana = await relay.enter({ mode: 'survival', size: 2, ia: 1 });
    relay.pass(15 + 8);
    drive(6, [ana, 85]);
    ana.done('crash');
    expect(ana.last('cmk')).toMatchObject({ d: 510, holder: ana.id });
  });

  test('in survival with the last one left, however far behind, but not with somebody who is silent', async () => {
    const [ana, beto] = await relay.race('survival', GUESTS);
    drive(5, [ana, 60], [beto, 40]);
    ana.done('crash');
    expect(result(ana)).toEqual(['Beto end', 'Ana crash']);

    const [caio, duda] = await relay.race('survival', [{ name: 'Caio' }, { name: 'Duda' }]);
    drive(5, [caio, 40], [duda, 40]);
    duda.speed = null;
    relay.pass(3);
    caio.done('crash');
    expect(result(caio)).toBe('racing');
    relay.pass(30);
    expect(result(caio)).toEqual(['Caio crash', 'Duda left']);
  });

  test('by the police, who let go of whoever closes the gap', async () => {
    const [ana, beto] = await relay.race('survival', GUESTS);
    drive(21, [ana, 50], [beto, 10]);
    drive(6, [ana, 10], [beto, 90]);
    drive(24, [ana, 50], [beto, 0]);
    expect([beto.all('cop').map(({ on }) => on), result(ana)]).toEqual([[true, false, true], 'racing']);
    drive(3);
    expect([beto.all('busted').length, result(ana)]).toEqual([1, ['Ana end', 'Beto busted']]);
  });
});

test('nobody wins by being the last to lose the line when all do', async () => {
  const [ana, beto] = await Promise.all(['Ana', 'Beto'].map((name) => relay.server.signUp(name)));
  const clients = await relay.race('survival', [{ token: ana.token }, { token: beto.token }]);
  drive(40, [clients[0], 30], [clients[1], 30]);
  for (const client of clients) {
    client.cut();
    relay.pass(1);
  }
  relay.pass(10);
  expect([ana.user().wins, beto.user().wins]).toEqual([0, 0]);
});

test('the standings come also when nothing can be written, and say that the win does not count', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => void vi.restoreAllMocks());
  const [ana, beto] = await Promise.all(['Ana', 'Beto'].map((name) => relay.server.signUp(name)));
  const [winner, loser] = await relay.race('survival', [{ token: ana.token }, { token: beto.token }]);
  drive(31, [winner, 30], [loser, 30]);
  relay.server.backEnd.store.db.pragma('query_only = ON');
  loser.done('crash');
  expect(loser.last('standings')).toMatchObject({ over: true, winWhy: 'other', winFor: winner.id });
});

describe('what a game claims', () => {
  test.each<[string, (cheat: TestClient) => void]>([
    ['a finish never driven', (cheat) => cheat.done('finish', 20)],
    ['a leap that the slow start would have had time for', (cheat) => cheat.moveTo(2990)],
    ['a leap to where no page can lay the road', (cheat) => cheat.moveTo(1e9)],
  ])('counts for nothing: %s', async (_, cheat) => {
    const [ana, beto] = await relay.race('finish', GUESTS);
    drive(28, [ana, 30], [beto, 20]);
    cheat(ana);
    ana.done('finish', 28);
    beto.done('crash');
    expect(result(beto)).toEqual(['Beto crash', 'Ana left']);
    expect(beto.last('state')?.d).toBeLessThan(3000);
  });

  test.each([0.9, 1.7, 4])('counts as the first finish, although its link was away for %f s', async (seconds) => {
    const [ana, beto] = await relay.race('finish', GUESTS);
    drive(59.2, [ana, 50.5], [beto, 50.25]);
    ana.speed = null;
    drive(0.5);
    beto.done('finish', 59.7);
    drive(seconds - 0.5);
    ana.moveTo(3000);
    ana.done('finish', 59.4);
    expect(result(ana)).toEqual(['Ana finish', 'Beto finish']);
  });

  test('counts when it comes in a burst after a stall', async () => {
    const [ana, beto] = await relay.race('finish', GUESTS);
    drive(20, [ana, 90], [beto, 20]);
    ana.speed = null;
    drive(14);
    for (let state = 0; state < 350; state++) ana.moveTo(ana.d + 90 / 25);
    ana.done('finish', 33.4);
    beto.done('crash');
    expect([result(beto), beto.all('state').length]).toEqual([['Ana finish', 'Beto crash'], 550]);
  });

  test('counts also when the clock of the server is set back', async () => {
    const [ana, beto] = await relay.race('finish', GUESTS);
    drive(10, [ana, 90], [beto, 20]);
    relay.server.advance(-8000);
    drive(24);
    ana.done('finish', 33.4);
    beto.done('crash');
    expect(result(beto)).toEqual(['Ana finish', 'Beto crash']);
  });
});

test('wins count between accounts, in races that last, five times against one rival and thirty times a day', async () => {
  const [ana, ...rivals] = await Promise.all([...'abcdefgh'].map((letter) => relay.server.signUp(`Rival ${letter}`)));
  async function win(against: string | undefined, seconds = 30) {
    const [winner, loser] = await relay.race('survival', [{ token: ana.token }, { token: against }]);
    relay.pass(seconds - 10);
    drive(10, [winner, 30], [loser, 30]);
    loser.done('crash');
    for (const client of [winner, loser]) client.cut();
    return winner.last('standings')?.winWhy;
  }
  expect([await win(undefined), await win(rivals[0].token, 29)]).toEqual(['solo', 'short']);
  for (const [index, rival] of rivals.slice(0, 6).entries()) {
    for (let count = 0; count < 5; count++) expect(await win(rival.token)).toBeUndefined();
    if (index === 0) expect(await win(rival.token)).toBe('sameopp');
  }
  expect(await win(rivals[6].token)).toBe('cap');
  expect(ana.user()).toMatchObject({ wins: 30, lv: { xp: 30 * 100 } });
});
