import { expect, test } from 'vitest';
import { TestServer } from '../testing/TestServer';
import { DAY_MS } from '../time/calendar';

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

  expect(await buy()).toMatchObject({ ok: false, need: 21, error: expect.stringContaining('boas-vindas') });
  expect(await novo.call('POST /api/gift', { act: 'send', to: 'Ana', item: 'exhaust:oval' })).toMatchObject({
    need: 30,
  });
  // A fee that comes back makes them no other gems.
  await novo.ok('POST /api/market', { act: 'sell', look: { model: 'aero' }, name: 'Aero', price: 0 });
  const [own] = (await novo.ok('POST /api/market', { act: 'mine' })).listings ?? [];
  await novo.ok('POST /api/market', { act: 'remove', id: own.id });
  expect(await buy()).toMatchObject({ ok: false, need: 21 });

  await novo.ok('POST /api/shop/buy', { item: 'exhaust:oval', currency: 'gems' });
  server.give('Novo', { gems: 21 });
  expect(await buy()).toMatchObject({ ok: true, user: { gems: 10 } });
});
