/*
 * Checks that welcome gems pay for their owner's purchases but not for what benefits another
 * player. The first test goes through the routes: a market purchase and a gift are refused until
 * the account has other gems to pay with. The second writes old spending straight into the ledger,
 * runs a migration again and calls `spendOnOthers` itself, to show that gems given away earlier
 * are no longer held back.
 */
import { expect, test } from 'vitest';
import { migrate } from '../store/migrate';
import { TestServer } from '../testing/TestServer';
import { DAY_MS } from '../time/calendar';
import { spend } from '../wallet/ledger';
import { spendOnOthers } from './welcomeLetter';

/** 25 gems in the shop, 21 in the market. */
const LOOK = { model: 'kaze', mirrors: 'chrome' };
const ITEM = 'mirror:chrome';

test('the welcome gems buy what their owner wants, and bring nobody else anything', async () => {
  const server = new TestServer();
  server.setSwitch('semDiamanteGratis', true);
  const ana = await server.signUp('Ana');
  const novo = await server.signUp('Novo');
  server.give('Ana', { gems: 15, item: ITEM });
  await novo.ok('POST /api/mail', { act: 'claim', id: '*' });
  await ana.ok('POST /api/friends', { act: 'add', name: 'Novo' });
  await novo.ok('POST /api/friends', { act: 'accept', name: 'Ana' });
  server.advance(3 * DAY_MS);
  await ana.ok('POST /api/market', { act: 'sell', look: LOOK, name: 'Espelhos', price: 21 });
  const [{ id }] = (await novo.ok('POST /api/market', { act: 'browse' })).listings ?? [];
  const buy = () => novo.call('POST /api/market', { act: 'buy', id });

  // Nothing has been spent on the owner yet, so the need is the whole price. The word
  // `boas-vindas` tells this refusal from a plain lack of gems.
  expect(await buy()).toMatchObject({ ok: false, need: 21, error: expect.stringContaining('boas-vindas') });
  expect(await novo.call('POST /api/gift', { act: 'send', to: 'Ana', item: 'exhaust:oval' })).toMatchObject({
    need: 30,
  });
  // A fee that comes back makes them no other gems.
  await novo.ok('POST /api/market', { act: 'sell', look: { model: 'aero' }, name: 'Aero', price: 0 });
  const [own] = (await novo.ok('POST /api/market', { act: 'mine' })).listings ?? [];
  await novo.ok('POST /api/market', { act: 'remove', id: own.id });
  // Listing a car and taking it back must not count as spending on oneself, or the need would have
  // dropped.
  expect(await buy()).toMatchObject({ ok: false, need: 21 });

  await novo.ok('POST /api/shop/buy', { item: 'exhaust:oval', currency: 'gems' });
  server.give('Novo', { gems: 21 });
  // The shop purchase used up part of the welcome gems. The 21 new ones cover the price, and the
  // 10 left are the rest of the welcome gems.
  expect(await buy()).toMatchObject({ ok: true, user: { gems: 10 } });
});

test('whoever gave them away before that was refused may give what they buy now', async () => {
  const server = new TestServer();
  const { backEnd } = server;
  const players = await Promise.all(['Ana', 'Bia'].map((name) => server.signUp(name)));
  const [ana, bia] = players;
  for (const player of players) await player.ok('POST /api/mail', { act: 'claim', id: '*' });
  // The old way, which asked nothing: of Ana's 20 gems 5 went into the shop. Bia has only ever given what she had bought.
  spend(backEnd, ana.id, 'gems', 5, 'shop:paint:matte');
  // Calling `spend` directly passes by the check in `spendOnOthers`.
  spend(backEnd, ana.id, 'gems', 15, 'gift:1');
  server.give('Bia', { gems: 30 });
  spend(backEnd, bia.id, 'gems', 30, 'gift:2');
  // With its table and its record gone, the migration runs again and finds the spending written
  // above.
  backEnd.store.db.exec(`
    DROP TABLE welcome_gems_given; DELETE FROM migrations WHERE name = '358-welcome-gems-given'`);
  migrate(backEnd.store.db);

  server.give('Ana', { gems: 30 });
  const give = (id: number, gems: number) => () => spendOnOthers(backEnd, id, gems, 'gift:3');
  // Ana has 20 welcome gems, 15 of them given away, so 5 still count. She spent 5 on herself and
  // has 0 left: 5 - 5 - 0 is no need. Were the 15 not noted, 15 would be missing.
  expect(give(ana.id, 30)).not.toThrow();
  // Bia's 30 given gems were replaced by as many of her own, so her 20 welcome gems still count in
  // full. Giving 1 leaves 19, and 1 is missing.
  expect(give(bia.id, 1)).toThrow();
});
