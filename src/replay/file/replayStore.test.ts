// @vitest-environment happy-dom
import 'fake-indexeddb/auto';
import { IDBFactory, IDBObjectStore } from 'fake-indexeddb';
import { afterEach, beforeEach, expect, it, test, vi } from 'vitest';
import { writeText } from '@/base/storage';
import { madeRace } from '../../../workbench/game/madeRace';
import {
  deleteReplays,
  keepReplay,
  listReplays,
  pickPrune,
  pruneReplays,
  readReplay,
  replaySettings,
  saveReplay,
  saveReplaySettings,
} from './replayStore';

const { header } = madeRace({ seconds: 2 });
/**
 * The bytes are filled with `at`, so that the content tells which race it belongs to.
 */
const storeRace = (at: number, bytes = 3) => saveReplay(new Uint8Array(bytes).fill(at), { ...header, at });

// Emptied through the store's own functions, because the module holds on to its open database
// between tests. Cleared settings mean the standard limits.
beforeEach(async () => {
  localStorage.clear();
  await deleteReplays((await listReplays()).map(({ id }) => id));
});
afterEach(() => vi.restoreAllMocks());

it('keeps the file beside a record for the list, and forgets both', async () => {
  const { id } = await storeRace(5);
  expect(await listReplays()).toMatchObject([
    { id, at: 5, size: 3, me: 'Ana', opp: ['Bia', 'Caio', 'Duda'], place: 4 },
  ]);
  expect(await readReplay(id)).toEqual(Uint8Array.of(5, 5, 5));
  await deleteReplays([id]);
  expect([await listReplays(), await readReplay(id)]).toEqual([[], null]);
});

it('makes room for the eleventh replay by deleting the oldest without a star, and none when all have one', async () => {
  saveReplaySettings({ auto: false, max: 10, mb: 50 });
  for (let at = 1; at <= 10; at++) await storeRace(at);
  // The list has the newest first, so its last entry is race 1.
  const [oldest] = (await listReplays()).slice(-1);
  await keepReplay(oldest.id, true);
  // Eleven are one too many; race 1 has its star, so race 2 goes.
  expect((await storeRace(11)).pruned).toBe(1);
  expect((await listReplays()).map(({ at }) => at)).toEqual([11, 10, 9, 8, 7, 6, 5, 4, 3, 1]);

  for (const { id } of await listReplays()) await keepReplay(id, true);
  // Even an old race is not deleted by its own save.
  expect((await storeRace(0)).pruned).toBe(0);
  // Without an id to protect, race 0 is the only one of the eleven that has no star.
  expect(await pruneReplays()).toBe(1);
  expect(await listReplays()).toHaveLength(10);
});

test('the size is limited too', () => {
  const list = [1, 2, 3].map((at) => ({ id: `r${at}`, at, size: 40 }));
  // Together they take 120 bytes, and 80 are left once `r1` is gone. Below, a limit of 39 is less
  // than a single one takes.
  expect(pickPrune(list, 10, 100)).toEqual(['r1']);
  expect(pickPrune(list, 10, 39)).toEqual(['r1', 'r2', 'r3']);
});

it('leaves no half replay on a full disk, and stores the next one', async () => {
  const { put } = IDBObjectStore.prototype;
  const full = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (this: IDBObjectStore, ...entry) {
    // Only the file's store refuses, and it throws at once, so `saveReplay` never gets to put the
    // record.
    if (this.name === 'blob') throw new DOMException('full', 'QuotaExceededError');
    return put.apply(this, entry);
  });
  await expect(storeRace(1)).rejects.toThrow('full');
  full.mockRestore();
  expect(await listReplays()).toEqual([]);
  await storeRace(2);
  expect(await listReplays()).toHaveLength(1);
});

it('fails without a database, and works once there is one', async () => {
  // A fresh copy of the module has no database open yet; the one imported above would go on using
  // its own.
  vi.resetModules();
  const fresh = await import('./replayStore');
  vi.stubGlobal('indexedDB', undefined);
  await expect(fresh.listReplays()).rejects.toThrow();
  // Works only because a failed opening is forgotten and not kept as the answer.
  vi.stubGlobal('indexedDB', new IDBFactory());
  expect(await fresh.listReplays()).toEqual([]);
  // `afterEach` restores mocks but not globals.
  vi.unstubAllGlobals();
});

// In the second row 31 is not among the choices and gives way to 30, while the text "100" is
// turned into a number that is.
it.each([
  ['', { auto: false, max: 30, mb: 50 }],
  ['{"auto":1,"max":31,"mb":"100"}', { auto: true, max: 30, mb: 100 }],
  ['{broken', { auto: false, max: 30, mb: 50 }],
])('reads the settings %s', (stored, settings) => {
  writeText('corvena.replays', stored);
  expect(replaySettings()).toEqual(settings);
});
