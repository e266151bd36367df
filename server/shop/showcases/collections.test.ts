import { expect, test } from 'vitest';
import { TestServer } from '../../testing/TestServer';

test('a theme collection waits for the Gapcam before it sells its skin, and is whole with it', async () => {
  const server = new TestServer();
  for (const name of ['perso2', 'perso2Temas', 'corNitro', 'escape2'] as const) server.setSwitch(name, true);
  const ana = await server.signUp('Ana');
  server.give('Ana', { gems: 5000 });
  const sakura = async () => (await ana.ok('GET /api/shop')).perso?.colecoes.find(({ id }) => id === 'sakura');
  const buy = (item: string) => ana.ok('POST /api/shop/buy', { item, currency: 'gems' });

  const gems = (await sakura())?.pack?.gems ?? 0;
  expect(await ana.ok('POST /api/perso/pacote', { col: 'sakura', gems })).toMatchObject({ bonus: [] });
  expect(await sakura()).toMatchObject({ have: 9, total: 10, done: false });
  expect((await sakura())?.items.filter(({ own }) => !own)).toMatchObject([{ id: 'gct:sakura', need: 'acc:gapcam' }]);

  await buy('acc:gapcam');
  expect((await sakura())?.items.find(({ own }) => !own)).toEqual(expect.not.objectContaining({ need: 'acc:gapcam' }));
  expect(await buy('gct:sakura')).toMatchObject({ colBonus: ['sakura'] });
  expect(ana.user().owned).toContain('paint:col_sakura_noite');
});

test('a collection whose last piece comes from the warehouse brings its colour too', async () => {
  const server = new TestServer();
  server.setTime('2026-10-16 12:00');
  const ana = await server.signUp('Ana');
  server.give('Ana', { gems: 100, items: ['paint:chrome2', 'mirror:chrome', 'exhaust:oval'] });
  const { offers = [] } = await ana.ok('POST /api/mercado', { act: 'state' });
  const { i = -1, gems = 0 } = offers.find(({ key }) => key === 'rim:steelie') ?? {};
  await ana.ok('POST /api/mercado', { act: 'buy', i, currency: 'gems', expect: gems, nonce: 'a' });
  expect(ana.user().owned).toContain('paint:col_champanhe');
});
