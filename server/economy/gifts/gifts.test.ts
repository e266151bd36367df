/*
 * Plays the gift routes through from both ends on a test server: sending, opening, cancelling,
 * declining, expiry and refusals. Each test starts from a fresh server with two players, Ana
 * holding 1000 gems, whose friendship is three days old. The server, the players and the price are
 * shared variables that the helpers read when called. What the tests compare is the gift's state,
 * Ana's gems and the letter in Bia's mailbox, which must agree however a gift ends.
 */
import { beforeEach, expect, test } from 'vitest';
import { type TestPlayer, TestServer } from '../../testing/TestServer';
import { DAY_MS } from '../../time/calendar';

const ITEM = 'paint:matte';

let server: TestServer;
let ana: TestPlayer;
let bia: TestPlayer;
/** In gems, as the shop sells it today. */
let price: number;
beforeEach(async () => {
  server = new TestServer();
  ana = await server.signUp('Ana');
  bia = await server.signUp('Bia');
  server.give('Ana', { gems: 1000 });
  await ana.ok('POST /api/friends', { act: 'add', name: 'Bia' });
  await bia.ok('POST /api/friends', { act: 'accept', name: 'Ana' });
  // A new friendship may not give yet: the last test renews it and gets a 403 until three days
  // have passed. Without this step the sends to Bia would be refused.
  server.advance(3 * DAY_MS);
  // Read after the clock has moved, because a day's deals can change what the shop asks.
  price = (await ana.ok('GET /api/shop')).catalog.find(({ id }) => id === ITEM)?.gems ?? 0;
});

const send = (fields = {}) => ana.call('POST /api/gift', { act: 'send', to: 'bia', item: ITEM, ...fields });
/**
 * The id '1' fits wherever a test sends one gift, since the fresh server numbers from 1.
 */
const act = (player: TestPlayer, what: 'cancel' | 'accept' | 'decline' | 'report', id = '1') =>
  player.call('POST /api/gift', { act: what, id });
const letters = async () => (await bia.ok('GET /api/mail')).mail.filter(({ gift }) => gift);

test('a gift is paid once, waits in the mailbox, and is opened once', async () => {
  const sent = await send({ msg: ' Feliz <b>dia</b>! ', rid: 'r1' });
  expect(sent).toMatchObject({ gift: { state: 'pending', price, to: 'Bia', msg: 'Feliz <b>dia</b>!' } });
  // The same rid with the same fields is answered as a success but not charged again; with other
  // fields, as in the next call, it is refused.
  expect(await send({ msg: ' Feliz <b>dia</b>! ', rid: 'r1' })).toMatchObject({ ok: true });
  expect(await send({ rid: 'r1' })).toMatchObject({ ok: false });
  expect(ana.user().gems).toBe(1000 - price);
  expect(await letters()).toMatchObject([{ from: 'Ana', gift: { id: '1', from: 'Ana' }, claimed: false }]);

  // Neither "collect all" nor "delete what I have read" touches it.
  await bia.ok('POST /api/mail', { act: 'read', id: '*' });
  await bia.ok('POST /api/mail', { act: 'claim', id: '*' });
  // The letter is read by now, so this does reach deleteLetter, which keeps it because its gift is
  // still unclaimed.
  await bia.ok('POST /api/mail', { act: 'delete', id: '*' });
  expect((await bia.ok('GET /api/mail')).mail).toHaveLength(1);

  expect(await act(ana, 'accept')).toMatchObject({ ok: false });
  expect(await act(bia, 'accept')).toMatchObject({ got: ['Pintura Preto fosco'], gift: { state: 'accepted' } });
  expect(await act(bia, 'accept')).toMatchObject({ repeat: true, gift: { state: 'accepted' } });
  expect(await act(ana, 'cancel')).toMatchObject({ ok: false });
  expect(ana.user().gems).toBe(1000 - price);
  expect(bia.user().owned).toContain(ITEM);
});

test('a gift costs what its button said; after a change of price it is not sent, and the new price is told', async () => {
  const giftables = (await ana.ok('POST /api/gift', { act: 'list' })).items ?? [];
  const { deals } = await ana.ok('GET /api/shop');
  const { id: item, gems: seen = 0, wasGems } = deals.find(({ id }) => giftables.includes(id)) ?? {};
  // A day later the deal is over and the item costs wasGems again, so the price seen is out of
  // date.
  server.advance(DAY_MS);
  expect(await send({ item, price: seen })).toMatchObject({ ok: false, status: 409, price: wasGems });
  expect(ana.user().gems).toBe(1000);
  expect(await send({ item, price: wasGems })).toMatchObject({ ok: true, user: { gems: 1000 - (wasGems ?? 0) } });
});

test.each([
  ['declined', () => act(bia, 'decline')],
  ['cancelled', () => act(ana, 'cancel')],
  ['expired', () => server.advance(7 * DAY_MS)],
  [
    'returned',
    () => {
      // Bia already owns the item when she accepts, so the gift ends as 'returned' instead of
      // 'accepted'.
      server.give('Bia', { item: ITEM });
      return act(bia, 'accept');
    },
  ],
] as const)('the gems of a gift that is %s go back once, and its letter goes', async (state, settle) => {
  await send();
  await settle();
  // Both calls come after the gift is settled. A second refund would leave Ana with more than 1000
  // gems.
  await act(ana, 'cancel');
  await act(bia, 'decline');
  expect(await ana.ok('POST /api/gift', { act: 'list' })).toMatchObject({ out: [{ state }], user: { gems: 1000 } });
  expect(await letters()).toEqual([]);
});

test('refused: strangers, new friends, what is no gift, rude words and a fourth one; a deleted friend pays back', async () => {
  await server.signUp('Cris');
  await ana.ok('POST /api/friends', { act: 'add', name: 'Cris' });
  for (const fields of [
    { to: 'Cris' },
    { to: 'Ana' },
    { item: 'car:kaze' },
    { msg: 'porra' },
    { msg: 'me add @ana' },
  ]) {
    expect(await send(fields)).toMatchObject({ ok: false });
  }
  await bia.ok('POST /api/friends', { act: 'remove', name: 'Ana' });
  // Making friends again starts the three days anew, however old the first friendship was.
  await bia.ok('POST /api/friends', { act: 'add', name: 'Ana' });
  await ana.ok('POST /api/friends', { act: 'accept', name: 'Bia' });
  expect(await send()).toMatchObject({ ok: false, status: 403 });
  server.advance(3 * DAY_MS);
  for (const ok of [true, true, true, false]) expect((await send()).ok).toBe(ok);
  await bia.ok('POST /api/account/delete', { confirm: 'Bia' });
  expect(ana.user().gems).toBe(1000);
});
