/*
 * Checks how the modelled parts are fetched, served and baked, with `fetch` replaced by a stub.
 * The module under test remembers its one load, good or failed, so each loading test imports a
 * fresh copy. Baking keeps no state and is tested on the ordinary import.
 */
import { readFile } from 'node:fs/promises';
import { BufferGeometry, Int16BufferAttribute, Matrix4 } from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import { bakePartGeometry } from './biomeModels';

/**
 * The reset has to come before the import; otherwise the import would return the copy that has
 * already loaded.
 */
async function withServer(answer: (url: URL) => Promise<Response>) {
  const fetched = vi.fn(answer);
  vi.stubGlobal('fetch', fetched);
  vi.resetModules();
  return { fetched, models: await import('./biomeModels') };
}

afterEach(() => vi.unstubAllGlobals());

test('the file is fetched once, and its parts are ready for a chunk', async () => {
  const { fetched, models } = await withServer(async (url) => new Response(await readFile(url)));
  const loading = models.loadBiomas3Parts();
  expect(models.loadBiomas3Parts()).toBe(loading);
  expect(models.biomas3Part('gc_jersey')).toBeNull();
  await loading;
  expect(fetched).toHaveBeenCalledOnce();
  expect(models.biomas3Ready()).toBe(true);
  expect(Object.keys(models.biomas3Part('pt_torre')?.attributes ?? {})).toEqual(['position', 'normal', 'uv']);
});

// The first answer fails on its status, the second in the parser. Either way the promise still
// resolves, and the second call fetches nothing.
test.each([
  ['a missing file', () => new Response('', { status: 404 })],
  ['a damaged file', () => new Response('<html>')],
])('%s leaves the boxes, for good', async (_, response) => {
  const warned = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { fetched, models } = await withServer(async () => response());
  await models.loadBiomas3Parts();
  await models.loadBiomas3Parts();
  expect([models.biomas3Ready(), models.biomas3Part('tn_portal')]).toEqual([false, null]);
  expect(fetched).toHaveBeenCalledOnce();
  expect(warned).toHaveBeenCalled();
});

test('baking unpacks quantised positions, moves them, and makes up what is missing', () => {
  // Normalised 16-bit storage reads 32767 as 1, so this is a unit triangle; moved by 5 along x,
  // its corners lie at x = 5, 6 and 5.
  const packed = new Int16BufferAttribute([0, 0, 0, 32767, 0, 0, 0, 32767, 0], 3, true);
  const baked = bakePartGeometry(
    new BufferGeometry().setAttribute('position', packed),
    new Matrix4().makeTranslation(5, 0, 0),
  );
  expect([...baked.attributes.position.array]).toEqual([5, 0, 0, 6, 0, 0, 5, 1, 0]);
  expect([baked.attributes.normal.getZ(0), baked.index?.count]).toEqual([1, 3]);
});
