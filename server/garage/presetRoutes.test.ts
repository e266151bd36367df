/*
 * Drives the preset routes over a test server, as signed-in players would, and reads the list back
 * after each change. The first test covers the cleaning of what is sent and the wall between two
 * accounts; the second covers the limit on saved looks, with an import that lands exactly on it.
 */
import { expect, test } from 'vitest';
import { TestServer } from '../testing/TestServer';

const named = (...names: string[]) => names.map((name) => ({ name, look: { model: 'kaze' } }));

test('saved looks are cleaned but need not be owned, and nobody reaches those of another', async () => {
  const server = new TestServer();
  const [ana, bia] = [await server.signUp('Ana'), await server.signUp('Bia')];
  const look = { model: 'senko', paint: 'chrome', rimSize: 99, plateText: 'P0RRA', junk: '<b>' };
  const [saved] = (await ana.ok('POST /api/presets', { act: 'save', name: ' <i>Drift  "roxo" ', look })).presets;
  expect(saved).toMatchObject({ name: 'iDrift roxo', look: { model: 'senko', paint: 'chrome', plateText: '' } });
  expect(saved.look).not.toHaveProperty('junk');

  const { id } = saved;
  expect((await bia.call('POST /api/presets', { act: 'save', id, name: 'Meu', look })).ok).toBe(false);
  expect((await bia.call('POST /api/presets', { act: 'rename', id, name: 'Meu' })).ok).toBe(false);
  // A delete is not refused when the id is not the sender's, it just removes nothing. So the proof
  // is in Ana's list below, not in this answer.
  await bia.call('POST /api/presets', { act: 'delete', id });
  expect((await ana.ok('GET /api/presets')).presets).toEqual([saved]);
});

test('an import keeps its order, skips what is held, and is refused whole when the rest does not fit', async () => {
  const ana = await new TestServer().signUp('Ana');
  const bring = (...names: string[]) => ana.call('POST /api/presets', { act: 'import', presets: named(...names) });
  const held = async () => (await ana.ok('GET /api/presets')).presets;
  const eighteen = Array.from({ length: 18 }, (_, nth) => `Carro ${nth}`);
  await bring(...eighteen);
  // With 20 places and 18 looks held, 'Carro 3' is skipped but three new ones would make 21, so
  // not even 'a' is kept. Without 'c' the next import makes exactly 20.
  expect((await bring('Carro 3', 'a', 'b', 'c')).ok).toBe(false);
  await bring('Carro 3', 'a', 'b');
  expect((await held()).map(({ name }) => name)).toEqual(['a', 'b', ...eighteen]);

  expect(await ana.call('POST /api/presets', { act: 'save', ...named('c')[0] })).toMatchObject({ status: 409 });
  // Overwriting still works on a full list, because the number of looks does not grow.
  await ana.ok('POST /api/presets', { act: 'save', id: (await held())[1].id, ...named('c')[0] });
  expect((await held())[1].name).toBe('c');
});
