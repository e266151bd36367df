/*
 * Plays the market route through two signed-up accounts on a TestServer whose clock and switches
 * the tests set, and checks opening hours, half prices, purchases, sealed cubes and gold sales.
 * The last test calls drawOffers directly, because it needs many draws instead of one stored week.
 * Server and accounts are made anew before each test, so no gems, offers or switches carry over.
 * The time has to be set before the first look, since that look lays the week out.
 */
import { beforeEach, expect, test } from 'vitest';
import { seededRandom } from '@/base/seededGenerators';
import { isS2Car } from '@/cars/catalogue/passS2Cars';
import { type TestPlayer, TestServer } from '../../testing/TestServer';
import { drawOffers } from './offerDraw';

let server: TestServer;
let ana: TestPlayer;
let bia: TestPlayer;

beforeEach(async () => {
  server = new TestServer();
  [ana, bia] = [await server.signUp('Ana'), await server.signUp('Bia')];
});

const look = (player = ana) => player.ok('POST /api/mercado', { act: 'state' });

test('it opens from Thursday to Sunday', async () => {
  const states = [];
  for (const time of ['2026-10-14 23:59', '2026-10-15 00:00', '2026-10-18 23:59', '2026-10-19 00:00']) {
    server.setTime(time);
    const { open, week, left, opensIn } = await look();
    // An open market answers with left, a shut one with opensIn, both in milliseconds. Divided by
    // 60,000 they are minutes, so a whole day reads 1440.
    states.push([open, week, (left ?? opensIn ?? 0) / 60_000]);
  }
  expect(states).toEqual([
    [false, '2026-10-15', 1],
    [true, '2026-10-15', 4 * 1440],
    [true, '2026-10-15', 1],
    [false, '2026-10-22', 3 * 1440],
  ]);
  expect(await ana.call('POST /api/mercado', { act: 'reveal', i: 'all' })).toMatchObject({ status: 409 });
});

test('with merit everybody sees the same six, and buys one once at half its price', async () => {
  server.setTime('2026-10-16 12:00');
  const { offers = [] } = await look();
  expect((await look(bia)).offers).toEqual(offers);
  expect(offers).toHaveLength(6);
  expect(['car', 'excl']).toContain(offers[0].kind);
  expect(['épico', 'lendário', 'mítico']).toContain(offers[1].r);
  for (const { gems = 0, wasGems = 0 } of offers) expect(gems).toBe(Math.ceil(wasGems / 2));

  const { i, gems = 0, key = '' } = offers[0];
  // The overrides are spread last, so one call can send an outdated price or key while the rest
  // stays valid.
  const buy = (nonce: string, shown: { expect?: number; key?: string } = {}) =>
    ana.call('POST /api/mercado', { act: 'buy', i, currency: 'gems', expect: gems, key, nonce, ...shown });
  // Five gems more than the price: after one payment exactly 5 remain, and a second payment would
  // show in the balance.
  server.give('Ana', { gems: gems + 5 });
  expect(await buy('a', { expect: gems - 1 })).toMatchObject({ ok: false, offers });
  // What lay in that place last week may have cost the same.
  expect(await buy('a', { key: 'paint:ouro' })).toMatchObject({ ok: false, offers });
  // The same nonce twice has to give the same answer and take the gems once.
  for (let repeat = 0; repeat < 2; repeat++) {
    expect(await buy('b')).toMatchObject({ paid: gems, offer: { bought: true }, user: { gems: 5 } });
  }
  // A new nonce counts as a new purchase, so this one reaches the check for an offer already
  // bought.
  expect(await buy('c')).toMatchObject({ ok: false });
  expect(ana.user().owned).toContain(key);
  expect((await look(bia)).offers?.[0].bought).toBeUndefined();
});

test('without it, each player has sealed offers of their own, which stay as they were drawn', async () => {
  server.setSwitch('merito', false);
  server.setTime('2026-10-16 12:00');
  expect((await look()).offers).toEqual(Array.from({ length: 6 }, (_, i) => ({ i, rev: false })));
  const sealed = { act: 'buy', i: 2, currency: 'gems', expect: 1, nonce: 'a' } as const;
  // Slot 2 has not been revealed, so the purchase fails whatever price is expected.
  expect(await ana.call('POST /api/mercado', sealed)).toMatchObject({ ok: false });
  const { offer } = await ana.ok('POST /api/mercado', { act: 'reveal', i: 2 });
  expect(offer).toMatchObject({ i: 2, rev: true });
  expect((await look()).offers?.[2]).toEqual(offer);
  const reveal = { act: 'reveal', i: 'all' } as const;
  expect((await ana.ok('POST /api/mercado', reveal)).offers).not.toEqual(
    (await bia.ok('POST /api/mercado', reveal)).offers,
  );
});

test('from the announced day, gold buys cars but no looks', async () => {
  server.setTime('2026-10-16 12:00');
  const soldForGold = async () => {
    const { catalog } = await ana.ok('GET /api/shop');
    const { offers = [] } = await look();
    return new Set([...catalog, ...offers].flatMap(({ kind = '', gold }) => (gold ? kind : [])));
  };
  expect((await soldForGold()).has('item')).toBe(true);
  // The switch holds a moment in time; setting it to the present makes the announced day begin
  // now.
  server.setSwitch('precosOuroEm', server.backEnd.clock.now());
  expect([...(await soldForGold())].sort()).toEqual(['basicpart', 'car', 'cars']);
});

test('the cars of the classic pass turn up once it has closed', () => {
  const drawnAt = (time: string) => {
    server.setTime(time);
    // Seeds 0 to 99 make the hundred draws repeatable, so the count doesn't vary from run to run.
    const draws = Array.from({ length: 100 }, (_, seed) => drawOffers(server.backEnd, seededRandom(seed)));
    return draws.flat().filter(({ key }) => isS2Car(key)).length;
  };
  expect(drawnAt('2026-10-15 12:00')).toBe(0);
  expect(drawnAt('2026-10-22 12:00')).toBeGreaterThan(0);
});
