/*
 * Drives the containers room through the server's own routes, from the run that brings a container
 * to the gold or item it leaves with the player. A test gets containers by driving runs or by an
 * admin command, reads their ids from the room's state, then acts on them while moving the
 * server's clock forward. Server and player are shared variables renewed before each test, so
 * nothing carries over between tests. The same flow is checked under a fixed schedule, with videos
 * in place of waiting, and with the merito switch off, where draws decide.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { clampLook } from '@/cars/owned/clampLook';
import { accountById } from '../../account/accounts';
import { lookRightsOf } from '../../garage/lookRights';
import { addClubDays } from '../../shop/club/clubs';
import { type TestPlayer, TestServer } from '../../testing/TestServer';
import { drive } from '../../testing/testRuns';
import { DAY_MS, HOUR_MS, MINUTE_MS, SECOND_MS } from '../../time/calendar';
import { unbalancedWallets } from '../../wallet/ledger';
import { byShare } from '../odds';
import { DROP_RULES, isLucky, scheduleOf } from './dropRules';
import { TIER_IDS, TIERS } from './tiers';

const SUNDAY = '2026-10-18 10:00';

/**
 * The helpers below read these two at call time, so they follow whichever server and player the
 * current test was given.
 */
let server: TestServer;
let ana: TestPlayer;

beforeEach(async () => {
  server = new TestServer();
  ana = await server.signUp('Ana');
});

/** The tiers that so many runs bring, in order; "-" for none. */
async function drops(runs: number, distance = 1000): Promise<string> {
  const tiers: string[] = [];
  for (let i = 0; i < runs; i++) {
    // Runs go one after another because the place of a run within the day decides what it brings;
    // in parallel, the order of the answer would mean nothing.
    const { container } = await ana.ok('POST /api/progress/run', await drive(server, ana, distance));
    tiers.push(container?.r ?? '-');
  }
  return tiers.join(' ');
}

const state = () => ana.ok('GET /api/containers');
/**
 * Taken from the client's own signature, so a change to the route's body shows up here as a type
 * error.
 */
type Act = Parameters<typeof ana.ok<'POST /api/containers'>>[1];
/**
 * A refusal comes back as an answer instead of ending the test, which lets the tests match on its
 * ok, status or error.
 */
const act = (body: NonNullable<Act>, player = ana) => player.call('POST /api/containers', body);

/** The id of a container that can be opened. */
async function readyContainer(tier = 'mochila'): Promise<string> {
  await server.admin('container', 'Ana', tier);
  // The new container stands last in the list, so this finds it even when the player already holds
  // others.
  const { id } = (await state()).containers.slice(-1)[0];
  await act({ act: 'start', id });
  // Twelve hours cover the waiting time of the tiers that the tests ask for here; a mochila needs
  // only 15 minutes.
  server.advance(DAY_MS / 2);
  return id;
}

describe('with the schedule', () => {
  test.each(TIER_IDS)('the rules sheet names the runs that bring a %s', (tier) => {
    // A Saturday and a Sunday, because the two days can plan different tiers. The run numbers are
    // object keys and so strings, like the digits matched in the sheet's sentence, and the sets
    // drop a run that both days share. Any other number in that sentence would fail the test.
    const runs = ['2026-10-17', '2026-10-18'].flatMap((day) =>
      Object.entries(scheduleOf(day)).flatMap(([run, due]) => (due === tier ? run : [])),
    );
    expect(new Set(TIERS[tier].when.match(/\d+/g))).toEqual(new Set(runs));
  });

  test('valid runs bring what the day plans; with full bays it waits for a later one', async () => {
    // One short of the distance that counts. The next line shows that such a run does not move the
    // day's count either: run 1 is still ahead.
    expect(await drops(1, 999)).toBe('-');
    expect((await state()).next).toEqual({ day: { r: 'mochila', run: 1, left: 1 } });
    expect(await drops(6)).toBe('mochila - mochila - - caixote');
    // These two fill the bays on top of the three containers from runs, so runs 7 to 11 bring
    // nothing. The planned container is not lost: after eleven valid runs it is announced for run
    // 12, with one left.
    await server.admin('container', 'Ana', 'mochila');
    await server.admin('container', 'Ana', 'cheio', 'pass');
    expect(await drops(5)).toBe('- - - - -');
    const { next, containers } = await state();
    expect(next).toEqual({ day: { r: 'container', run: 12, left: 1 } });
    expect(containers.map(({ from }) => from)).toEqual(['Corrida', 'Corrida', 'Corrida', 'Presente', 'Passe']);

    // Club membership adds room, so the container that was held back arrives with the very next
    // run.
    addClubDays(server.backEnd, ana.id, 30, { src: 'pix', auto: false });
    expect(await drops(2)).toBe('container -');
    expect((await state()).info.drop.slots).toBe(5);
  });

  test('the ways to earn name the most gold that a container of today brings', async () => {
    await server.admin('container', 'Ana', 'cheio');
    const [{ contents = {} }] = (await state()).containers;
    // The fixed gold plus what is paid when the player takes gold instead of an item, which is the
    // best case the tag may promise. It is compared in Brazilian number format, with a dot for
    // thousands.
    const { gold = 0, alt = 0 } = contents;
    const { gold: ways } = await ana.ok('GET /api/earn');
    expect(ways.find(({ id }) => id === 'containers')?.tag).toBe(`até ${(gold + alt).toLocaleString('pt-BR')}`);
  });

  test('a Sunday ends with a full container', async () => {
    server.setTime(SUNDAY);
    // Places Ana late in the day without driving the earlier runs. The insert names no columns, so
    // its values depend on their order in the table, and its date has to match the clock set
    // above.
    server.backEnd.store.run`INSERT INTO container_drops VALUES (${ana.id}, '2026-10-18', 9, 3, 0, '[]')`;
    expect(await drops(2)).toBe('cheio -');
    expect((await state()).next).toEqual({});
  });

  test('one opens at a time, and its item waits in the trunk for one car', async () => {
    await drops(3);
    const [first, second] = (await state()).containers;
    expect(first).toMatchObject({ state: 'idle', left: 15 * MINUTE_MS, contents: { gold: 40 } });
    // Two containers of one tier on the same day hold the same, so opening the other one gains
    // nothing.
    expect(first.contents).toEqual(second.contents);
    const item = first.contents?.options?.[0].id ?? '';
    await act({ act: 'start', id: first.id });
    expect(await act({ act: 'start', id: second.id })).toMatchObject({ ok: false });
    expect(await act({ act: 'open', id: first.id, pick: item })).toMatchObject({ ok: false });
    server.advance(15 * MINUTE_MS);
    // The time is up by now, so this refusal is about the pick alone: it is not among the options.
    expect(await act({ act: 'open', id: first.id, pick: 'paint:rgb' })).toMatchObject({ ok: false });

    const before = ana.user().gold;
    const opened = await act({ act: 'open', id: first.id, pick: item });
    expect(opened).toMatchObject({ result: { r: 'mochila', items: [{ amount: 40 }, { id: item, tk: true }] } });
    // The answer was lost, and the player now picks something else.
    expect(await act({ act: 'open', id: first.id, pick: 'gold' })).toMatchObject({ result: opened.result });
    expect(ana.user()).toMatchObject({ gold: before + 40, trunk: [{ item, car: '' }] });
  });

  test('an item that counts on every car already comes as gold', async () => {
    const id = await readyContainer();
    // Read before opening, since the amount paid for an owned item has to equal the gold offered
    // in its place.
    const { alt, options } = (await state()).containers[0].contents ?? {};
    const item = options?.[0].id ?? '';
    server.give('Ana', { items: [item] });
    const { result } = await ana.ok('POST /api/containers', { act: 'open', id, pick: item });
    expect(result?.items).toMatchObject([{ kind: 'gold' }, { kind: 'dupe', id: item, amount: alt }]);
    expect(ana.user().trunk).toEqual([]);
  });

  test('an installed piece counts on its car alone', async () => {
    const id = await readyContainer('caixote');
    const options = (await state()).containers[0].contents?.options ?? [];
    // Swaps in a known rim, so that the rest of the test does not hang on what the day offers.
    // There is no WHERE, which works because Ana's container is the only one. The options were
    // read beforehand, so the count of three is about the original contents.
    server.backEnd.store
      .run`UPDATE containers SET contents = ${{ gold: 0, alt: 0, options: [{ id: 'rim:mesh3', name: '' }] }}`;
    expect(options).toHaveLength(3);
    await act({ act: 'open', id, pick: 'rim:mesh3' });
    const [piece] = ana.user().trunk ?? [];
    const install = (car: string, player = ana) =>
      player.call('POST /api/portamalas', { act: 'install', id: piece.id, car });
    expect(await install('kaze', await server.signUp('Bia'))).toMatchObject({ status: 404 });
    expect(await install('fantasma')).toMatchObject({ status: 403 });
    expect(await install('kaze')).toMatchObject({ repeat: false, user: { tk: { kaze: ['rim:mesh3'] } } });
    // Installing again on the same car is answered as a repeat, while another car is a conflict,
    // because the piece now belongs to the first.
    expect(await install('kaze')).toMatchObject({ repeat: true });
    expect(await install('aero')).toMatchObject({ status: 409 });

    const rights = lookRightsOf(server.backEnd, accountById(server.backEnd, ana.id));
    // Asks for the same rim on both cars; the look falls back to stock where the piece is not
    // installed.
    const rimOn = (model: string) => clampLook({ ...LOOK_DEFAULTS, model, rim: 'mesh3' }, rights).rim;
    expect([rimOn('kaze'), rimOn('aero')]).toEqual(['mesh3', 'stock']);
  });
});

test('hurrying costs gold by the started minute, at least 10, once, and only from its owner', async () => {
  server.give('Ana', { gold: 1000 });
  const bia = await server.signUp('Bia');
  await server.admin('container', 'Ana', 'container');
  await server.admin('container', 'Ana', 'mochila');
  const [slow, quick] = (await state()).containers;
  expect(await act({ act: 'speed', id: slow.id }, bia)).toMatchObject({ status: 404 });
  // The price shown to the player no longer matches the real 720, so nothing is charged.
  expect(await act({ act: 'speed', id: slow.id, expect: 719 })).toMatchObject({ ok: false });
  // The second call reports the same 720 and the balance stays at 1000 - 720 = 280, so a lost
  // answer can be asked for again.
  for (let i = 0; i < 2; i++) {
    const hurried = await act({ act: 'speed', id: slow.id, expect: 720 });
    expect(hurried).toMatchObject({ paid: 720, containers: [{ state: 'ready' }, {}], user: { gold: 280 } });
  }
  await act({ act: 'start', id: quick.id });
  // Leaves 90 seconds, which count as two started minutes. Their price lies below the minimum, so
  // 10 is taken and 280 becomes 270.
  server.advance(15 * MINUTE_MS - 90 * SECOND_MS);
  expect(await act({ act: 'speed', id: quick.id })).toMatchObject({ paid: 10, user: { gold: 270 } });
});

describe('a video', () => {
  // Goes past the player's client to set the headers itself, hence the token by hand. The shell in
  // the Referer decides which app the server takes the caller for.
  const asApp = async (shell: string) => {
    const headers = {
      Authorization: `Bearer ${ana.token}`,
      Referer: `http://localhost/api/stand-ins/app?shell=${shell}`,
    };
    return (await server.app.request('/api/containers', { headers })).json();
  };

  test('makes one container ready, once the network has confirmed it', async () => {
    await drops(3);
    const [first, second] = (await state()).containers;
    const { nonce } = await ana.ok('POST /api/ads/start', { placement: 'container_open' });
    const claim = (id: string, player = ana) => act({ act: 'adopen', id, nonce }, player);
    expect(await claim(first.id)).toMatchObject({ ok: false, error: expect.stringContaining('confirmado') });
    await server.guest.ok('POST /api/stand-ins/video', { nonce });
    // Confirmed but not granted: only a spin is paid out on confirmation, while a container's
    // video waits to be claimed.
    expect(await ana.ok('POST /api/ads/status', { nonce })).toMatchObject({ verified: true, granted: false });
    const bia = await server.signUp('Bia');
    expect(await bia.ok('POST /api/ads/status', { nonce })).toMatchObject({ verified: false });
    // The second claim finds the container ready and spends nothing, so one of the day's two
    // videos is left both times.
    for (let i = 0; i < 2; i++) expect(await claim(first.id)).toMatchObject({ ok: true, adLeft: 1 });
    // The video was spent on the first container, and the reason stored with it names that one, so
    // it cannot serve another.
    expect(await claim(second.id)).toMatchObject({ ok: false, error: expect.stringContaining('vídeo') });
    expect(await act({ act: 'adopen', id: second.id, skip: true })).toMatchObject({ status: 403 });
  });

  test('takes the place of gold only for those who get its button', async () => {
    expect((await state()).cxAd).toBeUndefined();
    expect(await asApp('ios')).not.toHaveProperty('cxAd');
    expect(await asApp('android')).toMatchObject({ cxAd: { skip: false, left: 2 } });
    await server.admin('give', 'Ana', 'noAds');
    expect((await state()).cxAd).toEqual({ ios: false, skip: true, perDay: 2, left: 2 });
    expect(await asApp('ios')).not.toHaveProperty('cxAd');
    await drops(6);
    const ids = (await state()).containers.map(({ id }) => id);
    const skips = [];
    // One at a time, since each skip uses up the day's allowance. Six runs gave three containers
    // and the limit is two, so the third skip is refused even for a player without ads.
    for (const id of ids) skips.push((await act({ act: 'adopen', id, skip: true })).ok);
    expect(skips).toEqual([true, true, false]);
  });
});

describe('with chance', () => {
  beforeEach(() => server.setSwitch('merito', false));

  test('a million draws match the published odds', () => {
    let seed = 7;
    const fraction = () => {
      // A small generator with a fixed seed gives the same draws on every run, so this test cannot
      // fail by chance. The products stay below 2^53 and are therefore exact.
      seed = (seed * 48271) % 0x7fffffff;
      return seed / 0x7fffffff;
    };
    const draws = 1_000_000;
    for (const rows of [TIER_IDS.map((id) => TIERS[id]), ...TIER_IDS.map((id) => TIERS[id].prizes)]) {
      expect(rows.reduce((sum, { pct }) => sum + pct, 0)).toBe(100);
      const counts = new Map<object, number>();
      // Each table gets 200,000 draws, enough for every share to land within the half percentage
      // point allowed below. Rows are counted by identity, so the draw has to return the row
      // object itself.
      for (let i = 0; i < draws / 5; i++) {
        const row = byShare<{ pct: number }>(rows, fraction());
        counts.set(row, (counts.get(row) ?? 0) + 1);
      }
      for (const row of rows) expect(((counts.get(row) ?? 0) / (draws / 5)) * 100).toBeCloseTo(row.pct, 0);
    }
    const lucky = Array.from({ length: draws }, () => isLucky({ runs: 2, drops: 1, runsWithout: 0 }, fraction()));
    expect(lucky.filter(Boolean).length / draws).toBeCloseTo(DROP_RULES.chance, 2);
    // A long enough streak without a container wins even on a poor draw, and the day's maximum
    // refuses even the best one.
    expect(isLucky({ runs: 9, drops: 1, runsWithout: DROP_RULES.pity }, 0.99)).toBe(true);
    expect(isLucky({ runs: 9, drops: DROP_RULES.dayMax, runsWithout: 9 }, 0)).toBe(false);
  });

  test('items serve every car, what is owned turns into gold, and a day brings only so much of it', async () => {
    expect(await drops(1)).not.toBe('-');
    // Under chance the prize is drawn on opening, so there is nothing to show beforehand.
    expect((await state()).containers[0]).not.toHaveProperty('contents');
    const fraction = vi.spyOn(server.backEnd.random, 'fraction');
    const openAt = async (draw: number) => {
      fraction.mockReturnValue(draw);
      const id = await readyContainer('cheio');
      const opened = await act({ act: 'open', id });
      // Takes back the twelve hours that the helper let pass, so that all openings fall on one day
      // and count towards the same gold limit.
      server.advance(-DAY_MS / 2);
      return opened.result;
    };
    expect(await openAt(0.999)).toMatchObject({ items: [{ kind: 'item' }] });
    // The item goes straight to what the account owns and skips the trunk. A tag alone would not
    // satisfy the matcher.
    expect(ana.user()).toMatchObject({
      trunk: [],
      owned: expect.arrayContaining([expect.not.stringMatching(/^tag:/)]),
    });
    // The same draw picks the same item, which is owned by now and turns into gold.
    expect(await openAt(0.999)).toMatchObject({ items: [{ kind: 'dupe' }] });
    await openAt(0);
    expect(await openAt(0)).toMatchObject({ capped: true });
    // With the run's gold and its level's.
    expect(ana.user().gold).toBe(2500 + 10 + 50);
    expect(unbalancedWallets(server.backEnd)).toEqual([]);
  });
});

test('browsers hear of a ready container once', async () => {
  await drops(1);
  const [{ id }] = (await state()).containers;
  const keys = { p256dh: 'k', auth: 'a' };
  await ana.ok('POST /api/push/sub', { sub: { endpoint: 'https://push.stand-in.invalid/ana', keys } });
  await act({ act: 'start', id });
  // Well past the 15 minutes of a mochila, so the check finds it ready. A further hour then
  // passes, and the outbox must still hold exactly one message.
  server.advance(HOUR_MS);
  await server.admin('check');
  server.advance(HOUR_MS);
  expect((await server.admin('outbox')).match(/Container pronto/g)).toHaveLength(1);
});
