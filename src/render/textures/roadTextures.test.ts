// @vitest-environment happy-dom
import 'fake-indexeddb/auto';
import { afterEach, expect, test, vi } from 'vitest';
import { generateRoadMaps } from './roadMaps';

// The spy still runs the real generator and only counts its calls, which tells a generated copy
// from one that was read.
vi.mock('./roadMaps', { spy: true });

const SIZE = 32;

async function startPage() {
  // Drops the module's own state, as a new page would, while localStorage and the database carry
  // over from one start to the next.
  vi.resetModules();
  vi.mocked(generateRoadMaps).mockClear();
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  return import('./roadTextures');
}

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('the maps are saved once the game is idle, read at the next start, and generated when the database fails', async () => {
  const first = await startPage();
  await first.loadRoadTextures(SIZE);
  const generated = first.roadTextures(SIZE).map.image.data;
  let idle = false;
  first.saveRoadTexturesLater(() => idle);
  // Covers the first attempt and some retries. None may even open the database while the game is
  // busy.
  vi.advanceTimersByTime(20_000);
  expect(await indexedDB.databases()).toEqual([]);
  idle = true;
  vi.advanceTimersByTime(5000);
  await vi.waitFor(() => expect(localStorage.getItem('corvena.roadTex')).toMatch(/^v2-32-/));

  const second = await startPage();
  await second.loadRoadTextures(SIZE);
  expect(second.roadTextures(SIZE).map.image.data).toEqual(generated);
  expect(generateRoadMaps).not.toHaveBeenCalled();

  const third = await startPage();
  vi.spyOn(indexedDB, 'open').mockImplementation(() => {
    throw new Error('denied');
  });
  await third.loadRoadTextures(SIZE);
  const { map } = third.roadTextures(SIZE);
  expect(map.image.data).toEqual(generated);
  // Counted before the GPU step below, because restoring the bytes runs the generator again.
  expect(generateRoadMaps).toHaveBeenCalledOnce();
  map.onUpdate?.(map);
  expect(map.image.data, 'for a GPU that was lost').toEqual(generated);
});
