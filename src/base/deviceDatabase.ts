/** Opens one of the device's object databases. They only save work, so one that is missing, blocked or slow is none. */
import { type DBSchema, type IDBPDatabase, openDB } from 'idb';

const OPEN_WITHIN_MS = 2000;

export async function openDeviceDatabase<Schema extends DBSchema>(
  { name, version }: { name: string; version: number },
  upgrade: (database: IDBPDatabase<Schema>) => void,
): Promise<IDBPDatabase<Schema> | null> {
  let giveUp = (_: null) => {};
  const givenUp = new Promise<null>((resolve) => {
    giveUp = resolve;
  });
  const limit = setTimeout(giveUp, OPEN_WITHIN_MS, null);
  try {
    const opening = openDB<Schema>(name, version, { upgrade, blocked: () => giveUp(null) });
    const database = await Promise.race([opening, givenUp]);
    if (!database) opening.then((late) => late.close()).catch(() => null);
    return database;
  } catch {
    return null;
  } finally {
    clearTimeout(limit);
  }
}
