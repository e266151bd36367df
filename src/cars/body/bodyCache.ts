/** Keeps the bodies built last, so that another paint or other wheels cost no lofting and no cutting. */
import type { BufferGeometry, Material } from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import { LruMap } from '@/base/collections/LruMap';
import { sleep } from '@/base/frames';
import type { CarTier } from '@/cars/build/builtCar';
import { carDetail } from '@/cars/build/carDetail';
import { type BodyOrder, cutAside } from '@/cars/build/cutting/cutAside';
import { bodyKey } from '@/cars/build/plan/bodyPlan';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { isCarriola } from '@/cars/catalogue/modelIds';
import { loadSimplifier } from '@/cars/geometry/meshSimplifier';
import type { SurfaceProbeGrid } from '@/cars/geometry/SurfaceProbeGrid';
import { resolveParts } from '@/cars/geometry/sharing/partReferences';
import { settledWithin } from '@/render/warmup/timeLimit';
import { deviceNavigator, mediaMatches } from '@/shell/device';
import { type BodyParts, decodeBody } from './bodyRecord';
import type { BodyShell } from './bodyShell';
import type { SlattedOpening } from './regions/faceOpenings';
import { fetchBody, storeBody } from './storedBodies';

const DOWNLOAD_WAIT_MS = 3000;
const PRELOADED_BODIES = 8;

/** What all cars of one model, tier and density have in common. Cars copy its geometry: none of it reaches the GPU. */
export interface BodyEntry {
  /** Its geometry holds positions only. */
  shell: BodyShell;
  /** The panels by region key; after a build mostly references into that car, to be read through `resolveParts`. */
  parts: Map<string, BufferGeometry>;
  /** The materials of the regions that the look has no say in. */
  materials: ReadonlyMap<string, Material>;
  slats: readonly SlattedOpening[];
  /** For rays along the car, and from above. */
  probeZ: SurfaceProbeGrid;
  probeY: SurfaceProbeGrid;
  /** Answers of the surface queries so far. */
  surfaceMemo: Map<string, number>;
}

/** Least recently used first. */
const bodies = new Map<string, BodyEntry>();
/** Panels that were read or cut ahead, until a build takes them. */
let preloaded = new LruMap<string, BodyParts>(PRELOADED_BODIES);
/** Bodies on their way. Each who has asked for one can say whether they still want it. */
const arriving = new Map<string, { ready: Promise<void>; askers: (() => boolean)[] }>();

/** How many bodies the device can spare memory for: of the player's own tier, and of all others. */
function limits(): { current: number; other: number } {
  const touch = mediaMatches('(pointer: coarse)');
  const gigabytes = deviceNavigator().deviceMemory;
  if (!touch) return { current: 8, other: (gigabytes ?? 8) < 8 ? 6 : 12 };
  if (!gigabytes || gigabytes < 4) return { current: 4, other: 3 };
  return { current: 4, other: gigabytes < 6 ? 5 : 8 };
}

export function hasBody(model: string, tier: CarTier = carDetail(), density?: CarTier): boolean {
  return bodies.has(bodyKey(model, tier, density));
}

export function lookupBody(key: string): BodyEntry | undefined {
  const entry = bodies.get(key);
  if (entry && bodies.delete(key)) bodies.set(key, entry);
  return entry;
}

function forgetOldest(keys: string[], limit: number): void {
  for (const key of keys.slice(0, -limit)) bodies.delete(key);
}

/** The two classes are limited apart, so that a room full of strangers cannot push out the player's own cars. */
export function keepBody(key: string, entry: BodyEntry): void {
  bodies.delete(key);
  bodies.set(key, entry);
  const { current, other } = limits();
  const isCurrent = (candidate: string) => candidate.endsWith(`:${carDetail()}`);
  const sameClass = [...bodies.keys()].filter((candidate) => isCurrent(candidate) === isCurrent(key));
  forgetOldest(sameClass, isCurrent(key) ? current : other);
  forgetOldest([...bodies.keys()], current + other);
}

export function bodyPartsOf(model: string, tier: CarTier, density?: CarTier): BodyParts | null {
  const entry = bodies.get(bodyKey(model, tier, density));
  return entry ? resolveParts(entry.parts) : null;
}

export function takePreloadedBody(key: string): BodyParts | undefined {
  return preloaded.take(key);
}

/** From the device or the server if they have it, else from a worker. */
async function readAhead(order: BodyOrder, isWanted: () => boolean): Promise<void> {
  const { key } = order;
  let parts = preloaded.get(key) ?? (await Promise.race([fetchBody(key), sleep(DOWNLOAD_WAIT_MS)]));
  if (!parts) {
    const record = await cutAside(order, isWanted);
    parts = record && decodeBody(record, '', key);
    if (parts) storeBody(key, parts);
  }
  if (parts && !bodies.has(key)) preloaded.set(key, parts);
}

/**
 * Resolves when a build of this body can start at its best. Never fails, and does not wait long for a download. A body
 * that nobody wants any more is not cut: a player who leafs through the garage passes dozens.
 */
export async function preloadBody(
  model: string,
  tier: CarTier = carDetail(),
  density?: CarTier,
  isWanted = () => true,
): Promise<void> {
  const key = bodyKey(model, tier, density);
  if (bodies.has(key) || isCarriola(model)) return;
  const order = { key, spec: CAR_SPECS[model], tier, density };
  const arrival = getOrMake(arriving, key, () => {
    const askers: (() => boolean)[] = [];
    const read = readAhead(order, () => askers.some((wantsIt) => wantsIt()));
    return { ready: read.finally(() => arriving.delete(key)), askers };
  });
  arrival.askers.push(isWanted);
  await Promise.all([arrival.ready, settledWithin(loadSimplifier(), DOWNLOAD_WAIT_MS)]);
}

export function __dropBodies(): void {
  bodies.clear();
  preloaded = new LruMap(PRELOADED_BODIES);
}
