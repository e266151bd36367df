/** Opens one of the device's object databases. They only save work, so one that is missing, blocked or slow is none. */
import { type DBSchema, type IDBPDatabase, openDB, type StoreNames } from 'idb';

const OPEN_WITHIN_MS = 2000;

interface StoreForm {
  /** The field that holds a record's key, if the records do. */
  keyPath?: string;
  /** A field to sort by. A store that players already have gets none. */
  index?: string;
}

interface DatabaseForm<Schema> {
  readonly name: string;
  /** One that is new in this version of the game is added to what the player has. */
  readonly stores: Readonly<Record<StoreNames<Schema> & string, StoreForm>>;
}

export async function openDeviceDatabase<Schema extends DBSchema>({
  name,
  stores,
}: DatabaseForm<Schema>): Promise<IDBPDatabase<Schema> | null> {
  let giveUp = (_: null) => {};
  const givenUp = new Promise<null>((resolve) => {
    giveUp = resolve;
  });
  const limit = setTimeout(giveUp, OPEN_WITHIN_MS, null);
  try {
    const opening = openWith(name, Object.entries<StoreForm>(stores), () => giveUp(null));
    const database = await Promise.race([opening, givenUp]);
    if (!database) opening.then((late) => late.close()).catch(() => null);
    return database as IDBPDatabase<Schema> | null;
  } catch {
    return null;
  } finally {
    clearTimeout(limit);
  }
}

async function openWith(name: string, stores: [string, StoreForm][], blocked: () => void): Promise<IDBPDatabase> {
  const missingIn = ({ objectStoreNames }: IDBPDatabase) =>
    stores.filter(([store]) => !objectStoreNames.contains(store));
  const upgrade = (database: IDBPDatabase): void => {
    for (const [store, { index, ...form }] of missingIn(database)) {
      const made = database.createObjectStore(store, form);
      if (index) made.createIndex(index, index);
    }
  };
  const database = await openDB(name, undefined, { upgrade, blocked });
  if (missingIn(database).length === 0) return database;
  database.close();
  return openDB(name, database.version + 1, { upgrade, blocked });
}
