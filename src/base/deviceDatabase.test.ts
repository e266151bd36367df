/*
 * Opens one database twice, the second time with one more store, and checks that the old record is
 * kept and the new store's index works.
 */
import 'fake-indexeddb/auto';
import type { DBSchema } from 'idb';
import { expect, test } from 'vitest';
import { openDeviceDatabase } from './deviceDatabase';

interface FirstVersion extends DBSchema {
  races: { key: string; value: string };
}
interface SecondVersion extends FirstVersion {
  notes: { key: string; value: { at: number }; indexes: { at: number } };
}

test('a store of a newer version joins what the player has kept', async () => {
  const before = await openDeviceDatabase<FirstVersion>({ name: 'replays', stores: { races: {} } });
  await before?.put('races', 'a race', 'r1');
  // A connection left open would block the upgrade to version 2, and the second opening would
  // answer null.
  before?.close();
  const database = await openDeviceDatabase<SecondVersion>({
    name: 'replays',
    stores: { races: {}, notes: { index: 'at' } },
  });
  await database?.put('notes', { at: 5 }, 'n1');
  expect(await database?.get('races', 'r1')).toBe('a race');
  expect(await database?.getAllKeysFromIndex('notes', 'at')).toEqual(['n1']);
});
