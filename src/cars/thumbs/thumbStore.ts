/** Where finished pictures are kept: the newest in memory, more in the device's database. Nothing here ever fails. */
import type { DBSchema, IDBPDatabase } from 'idb';
import { getOrMake } from '@/base/collections/getOrMake';
import { LruMap } from '@/base/collections/LruMap';
import { openDeviceDatabase } from '@/base/deviceDatabase';
import { once } from '@/base/loading/once';
import { bodyCode } from '@/cars/body/storedBodies';
import { GAME_VERSION } from '@/shell/buildSettings';

export interface Shot {
  url: string;
  /** Made by this version of the game. An older one is shown until it has been made anew. */
  fresh: boolean;
}

interface ShotSchema extends DBSchema {
  shots: { key: string; value: { key: string; url: string; v: string; at: number }; indexes: { at: number } };
}

const DATABASE = { name: 'corvena-thumbs', stores: { shots: { keyPath: 'key', index: 'at' } } } as const;
const RETIRED_CACHE = 'corvena-car-thumbs';
const KEPT = { inMemory: 40, inDatabase: 96 } as const;
const RENEW_AFTER_MS = 3000;

export function isPicture(url: unknown): url is string {
  return typeof url === 'string' && url.startsWith('data:image/');
}

function renderVersion(): string {
  return `${GAME_VERSION}|${bodyCode()}`;
}

async function dropRetiredCache(): Promise<void> {
  await caches.delete(RETIRED_CACHE);
}

export class ThumbStore {
  readonly memory = new LruMap<string, Shot>(KEPT.inMemory);
  private readonly reading = new Map<string, Promise<Shot | undefined>>();
  /** Read lately; their age is renewed together. */
  private readonly used = new Set<string>();

  readonly open = once(() => {
    dropRetiredCache().catch(() => null);
    return openDeviceDatabase<ShotSchema>(DATABASE);
  });

  /** From memory, or else from the database into memory. */
  async find(key: string): Promise<Shot | undefined> {
    const held = this.memory.get(key);
    if (held) return held;
    return getOrMake(this.reading, key, () => this.read(key).finally(() => this.reading.delete(key)));
  }

  async keep(key: string, url: string): Promise<void> {
    this.memory.set(key, { url, fresh: true });
    await this.withDatabase(async (database) => {
      await database.put('shots', { key, url, v: renderVersion(), at: Date.now() });
      const oldestFirst = await database.getAllKeysFromIndex('shots', 'at');
      await Promise.all(oldestFirst.slice(0, -KEPT.inDatabase).map((old) => database.delete('shots', old)));
    });
  }

  private async read(key: string): Promise<Shot | undefined> {
    const record = await this.withDatabase((database) => database.get('shots', key));
    // A render may have ended meanwhile, and its picture is the newer one.
    if (isPicture(record?.url) && !this.memory.get(key)) {
      this.memory.set(key, { url: record.url, fresh: record.v === renderVersion() });
      if (this.used.size === 0) setTimeout(() => this.renewUsed(), RENEW_AFTER_MS);
      this.used.add(key);
    }
    return this.memory.get(key);
  }

  private renewUsed(): void {
    const keys = [...this.used];
    this.used.clear();
    void this.withDatabase((database) => {
      const { store, done } = database.transaction('shots', 'readwrite');
      const renew = async (key: string) => {
        const record = await store.get(key);
        if (record) await store.put({ ...record, at: Date.now() });
      };
      return Promise.all([...keys.map(renew), done]);
    });
  }

  private async withDatabase<Result>(work: (database: IDBPDatabase<ShotSchema>) => Promise<Result>) {
    try {
      const database = await this.open();
      return database ? await work(database) : undefined;
    } catch {
      return undefined;
    }
  }
}
