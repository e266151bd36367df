/**
 * The replays on this device: the files in a database of their own, each beside a small record for the list. The oldest
 * are deleted to stay within the player's limits, but never one that the player has starred.
 */
import type { DBSchema, IDBPDatabase } from 'idb';
import { openDeviceDatabase } from '@/base/deviceDatabase';
import { isOneOf } from '@/base/fields';
import { readRecord, writeJson } from '@/base/storage';
import type { ReplayHeader, ReplayMode } from './replayTypes';

export interface ReplayMeta {
  id: string;
  at: number;
  /** In bytes. */
  size: number;
  mode: ReplayMode;
  /** A classic survival match. */
  cl?: 1;
  /** The names of the others, and of the player who recorded it. */
  opp: string[];
  me: string;
  place: number;
  of: number;
  won: boolean;
  dur: number;
  game: string;
  fmt: number;
  imported?: true;
  /** Starred. */
  keep?: true;
}

interface ReplayDatabase extends DBSchema {
  meta: { key: string; value: ReplayMeta };
  blob: { key: string; value: ArrayBuffer };
}

export interface ReplaySettings {
  /** Every recorded race is kept. */
  auto: boolean;
  /** The most replays, and the most megabytes. */
  max: number;
  mb: number;
}

const DATABASE = { name: 'corvena-replays', stores: { meta: { keyPath: 'id' }, blob: {} } } as const;
const SETTINGS_KEY = 'corvena.replays';
export const LIMITS = { max: [10, 30, 60, 100], mb: [20, 50, 100, 200] } as const;
const STANDARD = { max: 30, mb: 50 } as const;
export const MEGABYTE = 1 << 20;

let opening: Promise<IDBPDatabase<ReplayDatabase> | null> | null = null;

/** Throws where the device keeps nothing: a private window, a full disk. The next call tries again. */
async function openReplayDb(): Promise<IDBPDatabase<ReplayDatabase>> {
  opening ??= openDeviceDatabase<ReplayDatabase>(DATABASE);
  const database = await opening;
  // The browser may take it away later, as when the player clears the site's data.
  if (database) database.onclose = forgetDatabase;
  if (database) return database;
  forgetDatabase();
  throw new Error('No database for replays');
}

function forgetDatabase(): void {
  opening = null;
}

export function replaySettings(): ReplaySettings {
  const raw = readRecord(SETTINGS_KEY);
  const limit = (name: keyof typeof LIMITS) => {
    const chosen = Number(raw[name]);
    return isOneOf(chosen, LIMITS[name]) ? chosen : STANDARD[name];
  };
  return { auto: Boolean(raw.auto), max: limit('max'), mb: limit('mb') };
}

export function saveReplaySettings(settings: ReplaySettings): void {
  writeJson(SETTINGS_KEY, settings);
}

/** Answers the new replay's id, and how many older ones had to go for it. */
export async function saveReplay(file: Uint8Array<ArrayBuffer>, header: ReplayHeader, imported = false) {
  const meta = metaOf(header, file.length, imported);
  const transaction = (await openReplayDb()).transaction(['meta', 'blob'], 'readwrite');
  // The file goes first: where it is refused at once, no record of it may be under way.
  await Promise.all([
    transaction.objectStore('blob').put(file.slice().buffer, meta.id),
    transaction.objectStore('meta').put(meta),
    transaction.done,
  ]);
  // It is stored by now, whatever becomes of the old ones.
  return { id: meta.id, pruned: await pruneReplays(meta.id).catch(() => 0) };
}

/** The same race with its result. A replay that the player has deleted meanwhile stays away. */
export async function replaceReplay(id: string, file: Uint8Array<ArrayBuffer>, header: ReplayHeader): Promise<void> {
  const transaction = (await openReplayDb()).transaction(['meta', 'blob'], 'readwrite');
  const [meta, blob] = [transaction.objectStore('meta'), transaction.objectStore('blob')];
  const stored = await meta.get(id);
  if (stored) {
    await blob.put(file.slice().buffer, id);
    await meta.put({ ...stored, ...header.result, size: file.length });
  }
  await transaction.done;
}

function metaOf(header: ReplayHeader, size: number, imported: boolean): ReplayMeta {
  const { at, mode, cl, me, players, result, dur, game, fmt } = header;
  return {
    id: `${at.toString(36)}-${Math.random().toString(36).slice(2, 8)}`,
    at,
    size,
    mode,
    ...(cl ? { cl } : null),
    opp: players.filter(({ id }) => id !== me).map(({ name }) => name),
    me: players.find(({ id }) => id === me)?.name ?? '',
    ...result,
    dur,
    game,
    fmt,
    ...(imported ? { imported } : null),
  };
}

/** The newest first. */
export async function listReplays(): Promise<ReplayMeta[]> {
  const list = await (await openReplayDb()).getAll('meta');
  return list.sort((a, b) => b.at - a.at);
}

export async function readReplay(id: string): Promise<Uint8Array<ArrayBuffer> | null> {
  const file = await (await openReplayDb()).get('blob', id);
  return file ? new Uint8Array(file) : null;
}

export async function deleteReplays(ids: readonly string[]): Promise<void> {
  if (ids.length === 0) return;
  const transaction = (await openReplayDb()).transaction(['meta', 'blob'], 'readwrite');
  const stores = [transaction.objectStore('meta'), transaction.objectStore('blob')];
  await Promise.all([...ids.flatMap((id) => stores.map((store) => store.delete(id))), transaction.done]);
}

export async function keepReplay(id: string, on: boolean): Promise<void> {
  const transaction = (await openReplayDb()).transaction('meta', 'readwrite');
  const stored = await transaction.store.get(id);
  if (stored) {
    const { keep, ...meta } = stored;
    await transaction.store.put(on ? { ...meta, keep: true } : meta);
  }
  await transaction.done;
}

/** Deletes what is beyond the limits, and answers how many that were. The replay `fresh` has just been stored. */
export async function pruneReplays(fresh?: string): Promise<number> {
  const { max, mb } = replaySettings();
  const list = await listReplays();
  const ids = pickPrune(
    list.map((meta) => (meta.id === fresh ? { ...meta, keep: true } : meta)),
    max,
    mb * MEGABYTE,
  );
  await deleteReplays(ids);
  return ids.length;
}

/** The oldest that are not starred, until the rest fits. */
export function pickPrune(
  list: readonly Pick<ReplayMeta, 'id' | 'at' | 'size' | 'keep'>[],
  mostCount: number,
  mostBytes: number,
): string[] {
  let count = list.length;
  let bytes = list.reduce((sum, { size }) => sum + size, 0);
  const chosen: string[] = [];
  for (const { id, size, keep } of [...list].sort((a, b) => a.at - b.at)) {
    if (count <= mostCount && bytes <= mostBytes) break;
    if (keep) continue;
    chosen.push(id);
    count--;
    bytes -= size;
  }
  return chosen;
}
