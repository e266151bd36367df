import { expect, test } from 'vitest';
import { addPiece } from '../economy/trunk/pieces';
import { TestServer } from '../testing/TestServer';
import { DAY_MS } from '../time/calendar';

async function owner(name = 'Ana') {
  const server = new TestServer();
  const ana = await server.signUp(name);
  const keep = async (model: string, interior: object) =>
    (await ana.ok('POST /api/interior', { model, interior })).interior[model];
  return { server, ana, keep };
}

test('a record keeps what is listed and theirs to use, and the rest does not spoil it', async () => {
  const { server, ana, keep } = await owner();
  const free = { leather: 0x7e1418, insertColor: 0xd6d3cc, stitch: 0xf2c21b, ledK: 0.33, pedals: 'black', wheel: 'gt' };
  const junk = { insert: 'fur', led: '#fff', carpet: 1, shell: null, ledX: 1, belt: 7 };
  expect(await keep('aero', { ...free, ...junk, trim: 'wood', item: 'helmet', horn: 'duck' })).toEqual(free);

  server.give('Ana', { items: ['int:mat:wood'] });
  expect(await keep('aero', { trim: 'wood', wheel: 'drift' })).toEqual({ trim: 'wood' });
  // The factory's own look costs nothing.
  expect(await keep('senko', { insert: 'suede', shell: 'carbon', trim: 'wood', wheel: 'yoke' })).toEqual({
    insert: 'suede',
    shell: 'carbon',
    trim: 'wood',
  });

  expect((await ana.call('POST /api/interior', { model: 'constructor', interior: {} })).ok).toBe(false);
  expect((await ana.ok('POST /api/interior', { model: 'senko', reset: true })).interior).toEqual({
    aero: { trim: 'wood' },
  });
  expect((await (await server.signUp('Bia')).ok('POST /api/interior', {})).interior).toEqual({});
});

test('a VIP has some of it for the time being, and a charm from a container hangs in one car', async () => {
  const { server, ana, keep } = await owner();
  server.give('Ana', { vipDays: 1 });
  const charmOf = async (model: string) => (await ana.ok('POST /api/interior', {})).interior[model]?.charm;
  expect(await keep('kaze', { charm: 'dice', plaque: 'fe', wheel: 'drift', horn: 'duck' })).toEqual({
    charm: 'dice',
    plaque: 'fe',
  });
  server.advance(2 * DAY_MS);
  expect(await charmOf('kaze')).toBeUndefined();
  expect(await keep('kaze', { pedals: 'black' })).toEqual({ pedals: 'black' });
  server.give('Ana', { vipDays: 1 });
  expect(await charmOf('kaze')).toBe('dice');
  server.advance(2 * DAY_MS);

  addPiece(server.backEnd, ana.id, 'int:charm:plush', 'Caixote');
  const [{ id, cat }] = ana.user().trunk ?? [];
  await ana.ok('POST /api/portamalas', { act: 'install', id, car: 'kaze' });
  for (const model of ['kaze', 'aero']) await keep(model, { charm: 'plush' });
  expect([cat, await charmOf('kaze'), await charmOf('aero')]).toEqual(['charm', 'plush', undefined]);
});

test('the pack of 26 items brings every one of them', async () => {
  const { server, ana, keep } = await owner();
  const { catalog } = await ana.ok('GET /api/shop');
  const items = catalog.filter(({ kind }) => kind === 'interior').map(({ id }) => id);
  server.give('Ana', { gems: 700 });
  await ana.ok('POST /api/shop/buy', { item: 'int:pack:all', currency: 'gems' });
  expect([items.length, ana.user().owned]).toEqual([26, expect.arrayContaining(items)]);
  const wanted = { charm: 'rosary', horn: 'truck', wheel: 'hyper' };
  expect(await keep('kaze', wanted)).toEqual(wanted);
});
