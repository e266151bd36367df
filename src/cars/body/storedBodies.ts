/**
 * Bodies that outlive the page: those that this device has built, in its database, and those baked ahead and served
 * beside the game. Nothing here ever fails; the worst answer is null, and the body is then built anew.
 */
import type { DBSchema } from 'idb';
import { openDeviceDatabase } from '@/base/deviceDatabase';
import { asRecord, type RawRecord } from '@/base/fields';
import { once } from '@/base/loading/once';
import { onIdle } from '@/shell/idleTasks';
import { type BodyParts, decodeBody, encodeBody } from './bodyRecord';

interface BodySchema extends DBSchema {
  bodies: { key: string; value: { key: string; bin: ArrayBuffer } };
  /** When each body was last written or read. Apart, so that ranking them loads no geometry. */
  meta: { key: string; value: { key: string; at: number } };
}

const DATABASE = {
  name: 'corvena-cars',
  stores: { bodies: { keyPath: 'key' }, meta: { keyPath: 'key' } },
  keptBodies: 16,
  idleWithinMs: 3000,
} as const;
const PREBAKED = { folder: 'carros/', index: 'index.json', fileName: /^[\w.~-]+\.bin$/ } as const;

/** The version of the body generators. Empty in development, where they change under a running server. */
export function bodyCode(): string {
  return import.meta.env?.VITE_BODY_CODE ?? '';
}

function databaseOn(): boolean {
  try {
    return bodyCode() !== '' && typeof indexedDB !== 'undefined';
  } catch {
    // Where storage is blocked, even asking for it throws.
    return false;
  }
}

/** One attempt for the page's life. */
export const openBodyDb = once(() => openDeviceDatabase<BodySchema>(DATABASE));

function writeWhenIdle(write: () => Promise<unknown>): void {
  onIdle(() => write().catch(() => null), DATABASE.idleWithinMs);
}

export async function loadStoredBody(cacheKey: string): Promise<BodyParts | null> {
  const database = databaseOn() ? await openBodyDb() : null;
  if (!database) return null;
  const key = `${cacheKey}:${bodyCode()}`;
  try {
    const record = await database.get('bodies', key);
    const parts = record ? decodeBody(record.bin, bodyCode(), key) : null;
    if (parts) writeWhenIdle(async () => database.put('meta', { key, at: Date.now() }));
    return parts;
  } catch {
    return null;
  }
}

/** Also throws out the bodies of older generators, and of the others those used longest ago. */
async function writeBody(key: string, parts: BodyParts): Promise<void> {
  const bin = encodeBody(parts, bodyCode(), key);
  const database = bin && (await openBodyDb());
  if (!bin || !database) return;
  const transaction = database.transaction(['bodies', 'meta'], 'readwrite');
  const [bodies, meta] = [transaction.objectStore('bodies'), transaction.objectStore('meta')];
  const work = async () => {
    await Promise.all([bodies.put({ key, bin }), meta.put({ key, at: Date.now() })]);
    const [keys, uses] = await Promise.all([bodies.getAllKeys(), meta.getAll()]);
    const usedAt = new Map(uses.map((use) => [use.key, use.at]));
    const kept = keys
      .filter((other) => other !== key && other.endsWith(`:${bodyCode()}`))
      .sort((a, b) => (usedAt.get(b) ?? 0) - (usedAt.get(a) ?? 0))
      .slice(0, DATABASE.keptBodies - 1);
    const evicted = keys.filter((other) => other !== key && !kept.includes(other));
    await Promise.all(evicted.flatMap((other) => [bodies.delete(other), meta.delete(other)]));
  };
  await Promise.all([work(), transaction.done]);
}

/** Returns at once: encoding and writing wait for an idle moment. */
export function storeBody(cacheKey: string, parts: BodyParts): void {
  if (!databaseOn()) return;
  const copy = new Map(parts);
  writeWhenIdle(() => writeBody(`${cacheKey}:${bodyCode()}`, copy));
}

/** File names by cache key. A build made without prebaked bodies does not ask: a 404 would show in the console. */
const prebakedFiles = once(async (): Promise<RawRecord> => {
  if (!import.meta.env?.VITE_PREBAKED_BODIES) return {};
  const response = await fetch(PREBAKED.folder + PREBAKED.index, { cache: 'no-cache' });
  const index = asRecord(response.ok ? await response.json() : null);
  return index.code === bodyCode() ? asRecord(index.files) : {};
});

export async function fetchPrebakedBody(cacheKey: string): Promise<BodyParts | null> {
  if (bodyCode() === '' || typeof DecompressionStream === 'undefined') return null;
  try {
    const name = (await prebakedFiles())[cacheKey];
    if (typeof name !== 'string' || !PREBAKED.fileName.test(name)) return null;
    const { ok, body } = await fetch(PREBAKED.folder + name);
    if (!ok || !body) return null;
    const record = await new Response(body.pipeThrough(new DecompressionStream('gzip'))).arrayBuffer();
    return decodeBody(record, bodyCode(), cacheKey);
  } catch {
    return null;
  }
}

/** From the device if it has the body, else from the prebaked files. */
export async function fetchBody(cacheKey: string): Promise<BodyParts | null> {
  return (await loadStoredBody(cacheKey)) ?? fetchPrebakedBody(cacheKey);
}
