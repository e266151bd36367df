/*
 * Feeds the loader bad downloads and the merger mismatched geometries. A model read from disk is
 * served through a stubbed `fetch`, so the real parser runs on real bytes.
 */
import { readFileSync } from 'node:fs';
import { BoxGeometry, PlaneGeometry, Uint8BufferAttribute } from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import { loadModel, mergePieces } from './modelFiles';

const MODEL = new Uint8Array(readFileSync('src/scenery/stages/posto.glb'));

afterEach(() => vi.unstubAllGlobals());

// Each title doubles as the URL, so no case meets another's cached file. The last one leaves the
// 12 header bytes intact, so only the parser refuses it.
test.each([
  ['an error', () => new Response(MODEL, { status: 503 })],
  ['a page', () => new Response('<!doctype html><title>Corvena</title>')],
  ['half a file', () => new Response(MODEL.slice(0, 9000))],
  ['rubbish behind a good header', () => new Response(MODEL.slice().fill(33, 20, 60))],
])('%s is not kept as the model, and the real one is fetched only once', async (name, badAnswer) => {
  const fetch = vi.fn(async () => new Response(MODEL)).mockResolvedValueOnce(badAnswer());
  vi.stubGlobal('fetch', fetch);
  await expect(loadModel(name)).rejects.toThrow();
  // Both calls share one download but parse it separately; with the refused answer that makes two
  // fetches.
  const [one, other] = await Promise.all([loadModel(name), loadModel(name)]);
  expect(one).not.toBe(other);
  expect(one.getObjectByName('posto_ceu')).toBeDefined();
  expect(fetch).toHaveBeenCalledTimes(2);
});

test('a merge keeps every piece, however differently they are stored', () => {
  const red = new PlaneGeometry().deleteAttribute('uv');
  red.setAttribute(
    'color',
    new Uint8BufferAttribute(
      [1, 2, 3, 4].flatMap(() => [255, 0, 0]),
      3,
      true,
    ),
  );
  const whole = mergePieces([red, new BoxGeometry().toNonIndexed().translate(10, 0, 0), new BoxGeometry()]);
  whole?.computeBoundingBox();
  expect(whole?.index?.count).toBe(6 + 36 + 36);
  expect(whole?.boundingBox?.max.x).toBe(10.5);
  // Floats 9 to 11 are the plane's fourth vertex, with 255 normalised to 1; 12 to 14 are the first
  // box's, filled with white.
  expect([...(whole?.attributes.color.array.slice(9, 15) ?? [])]).toEqual([1, 0, 0, 1, 1, 1]);
  expect(mergePieces([])).toBeUndefined();
});
