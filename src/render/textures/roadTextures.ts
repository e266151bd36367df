/**
 * The asphalt's texture, and the copy of its maps kept on the device so that later starts need not generate them.
 * The cache may fail in any way it likes: the maps are then generated again.
 */
import { type DBSchema, type IDBPDatabase, openDB } from 'idb';
import type { DataTexture } from 'three';
import { fnv1a } from '@/base/hashes';
import { type PatientWorker, patientWorker } from '@/base/loading/patientWorker';
import { perfEvent } from '@/base/perfLog';
import { readText, writeText } from '@/base/storage';
import { isTouchFirst } from '@/shell/device';
import { asphaltTexels } from '../surfaces/asphalt';
import { settledWithin } from '../warmup/timeLimit';
import { dataTexture, leaveBytesToGpu } from './canvasTextures';
import { generateRoadMaps, ROAD_MAPS_VERSION, type RoadMaps } from './roadMaps';

interface RoadRecord {
  key: string;
  maps: RoadMaps;
}

interface TextureDatabase extends DBSchema {
  tex: { key: 'road'; value: RoadRecord };
}

/** Texels on a side. */
const SIZE = { touch: 512, others: 1024 } as const;
const DATABASE = { name: 'corvena-tex', version: 1 } as const;
/** Holds the key of the record last written, so that a start without one never opens the database. */
const SAVED_KEY_NOTE = 'corvena.roadTex';
const SAVE = { firstAfterMs: 6000, idleTimeoutMs: 5000, retryAfterMs: 5000, attempts: 40 } as const;
const LOG_KIND = 'textura-asfalto';

/** Past this, generating the maps anew is quicker than waiting for the device's copy. */
const READ_PATIENCE_MS = 300;

/** Read from the database or generated ahead, waiting to be used. */
let loaded: RoadRecord | undefined;
/** Of the maps that were generated and are not in the database yet. To hold them until then would take several MB. */
let unsavedSize: number | undefined;
/** The key known to be in the database. */
let savedKey = '';
let requested = false;

/** Reading ahead and using must ask for the same size, or the device's copy is never used. */
function usualSize(): number {
  return isTouchFirst() ? SIZE.touch : SIZE.others;
}

function cacheKey(size: number): string {
  return `v2-${size}-${fnv1a(ROAD_MAPS_VERSION).toString(36)}`;
}

async function withDatabase<Result>(
  use: (database: IDBPDatabase<TextureDatabase>) => Promise<Result>,
): Promise<Result> {
  const database = await new Promise<IDBPDatabase<TextureDatabase>>((resolve, reject) => {
    openDB<TextureDatabase>(DATABASE.name, DATABASE.version, {
      upgrade: (fresh) => fresh.createObjectStore('tex'),
      blocked: () => reject(new Error('blocked')),
    }).then(resolve, reject);
  });
  try {
    return await use(database);
  } finally {
    database.close();
  }
}

function holdsMaps(record: RoadRecord | undefined, size: number): record is RoadRecord {
  if (record?.key !== cacheKey(size) || !Array.isArray(record.maps) || record.maps.length !== 3) return false;
  return record.maps.every((map) => map instanceof Uint8Array && map.length === size * size * 4);
}

/** Has the maps ready before `roadTextures` is called: the device's copy, or else new ones from a worker. Never fails. */
export async function loadRoadTextures(size = usualSize()): Promise<void> {
  await settledWithin(readCopy(size), READ_PATIENCE_MS);
  if (loaded || requested) return;
  const startedAt = performance.now();
  const maps = await generateAside(size).catch(() => null);
  if (!maps || requested) return;
  loaded = { key: cacheKey(size), maps };
  perfEvent(LOG_KIND, `gerada ${size}`, performance.now() - startedAt);
}

/** Null where there is no worker to be had. */
function generateAside(size: number): Promise<RoadMaps | null> {
  return new Promise((resolve) => {
    if (typeof Worker !== 'function') return resolve(null);
    const settle = (maps: RoadMaps | null): void => {
      worker.end();
      resolve(maps);
    };
    const start = () => new Worker(new URL('./roadMapsWorker.ts', import.meta.url), { type: 'module' });
    const worker: PatientWorker<number> = patientWorker(start, settle);
    worker.send(size);
  });
}

async function readCopy(size: number): Promise<void> {
  const startedAt = performance.now();
  if (readText(SAVED_KEY_NOTE) !== cacheKey(size) || typeof indexedDB === 'undefined') return;
  const record = await withDatabase((database) => database.get('tex', 'road')).catch(() => undefined);
  if (!holdsMaps(record, size)) return;
  savedKey = record.key;
  // Too late to be used, it still holds what was generated meanwhile: nothing needs writing.
  if (requested) return;
  loaded = record;
  perfEvent(LOG_KIND, `lida ${size}`, performance.now() - startedAt);
}

function takeMaps(size: number): RoadMaps {
  const record = holdsMaps(loaded, size) ? loaded : generateHere(size);
  loaded = undefined;
  requested = true;
  if (record.key !== savedKey) unsavedSize = size;
  return record.maps;
}

function generateHere(size: number): RoadRecord {
  const startedAt = performance.now();
  const maps = generateRoadMaps(size);
  perfEvent(LOG_KIND, `gerada ${size}`, performance.now() - startedAt);
  return { key: cacheKey(size), maps };
}

/** One new tiling texture for both, which the caller owns; it holds the roughness too. */
export function roadTextures(size = usualSize()): Record<'map' | 'normalMap', DataTexture> {
  const texels = asphaltTexels(takeMaps(size));
  const surface = leaveBytesToGpu(dataTexture(texels, size, size, { repeat: true }), () =>
    asphaltTexels(generateRoadMaps(size)),
  );
  return { map: surface, normalMap: surface };
}

async function writeMaps(size: number): Promise<void> {
  const key = cacheKey(size);
  try {
    const maps = (await generateAside(size)) ?? generateRoadMaps(size);
    await withDatabase((database) => database.put('tex', { key, maps }, 'road'));
    savedKey = key;
    writeText(SAVED_KEY_NOTE, key);
  } catch {
    // A full or forbidden database only costs the next start one more generation.
  }
}

/** Writes newly generated maps, made once more, when the page is visible and the game idle: copying takes a long frame. */
export function saveRoadTexturesLater(isIdle: () => boolean): void {
  if (typeof window === 'undefined' || typeof indexedDB === 'undefined') return;
  let attempts = 0;
  const attempt = (): void => {
    if (!unsavedSize || cacheKey(unsavedSize) === savedKey) return;
    if (document.hidden || !isIdle()) {
      if (++attempts < SAVE.attempts) setTimeout(attempt, SAVE.retryAfterMs);
      return;
    }
    void writeMaps(unsavedSize);
    unsavedSize = undefined;
  };
  setTimeout(() => {
    if (typeof requestIdleCallback === 'function') requestIdleCallback(attempt, { timeout: SAVE.idleTimeoutMs });
    else attempt();
  }, SAVE.firstAfterMs);
}
