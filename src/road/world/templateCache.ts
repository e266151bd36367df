/**
 * Bakes chunk templates and their parts, keeps them, and lets go of those that the road has left behind. They age by
 * metres driven, not by time, so standing in the menu costs none of them.
 */
import type { Group } from 'three';
import { perfEvent } from '@/base/perfLog';
import { type PartCache, TemplateInstanceBuilder } from '@/road/chunk/TemplateInstanceBuilder';
import type { WorldMaterials } from '@/road/chunk/WorldMaterials';
import { recordForkChunk } from '@/road/forks/forkChunk';
import { buildRoadPiece } from '@/road/pieces/buildRoadPiece';
import type { PieceConfig } from '@/road/pieces/pieceContext';
import { recordRoad } from '@/road/pieces/recordRoad';
import type { StretchSection } from '@/road/stretches/stretchMolds';
import { type Bake, ChunkBuilder } from '@/scenery/chunk/ChunkBuilder';
import { freeGeometry } from '@/scenery/chunk/sharedGeometry';
import type { TemplateInfo } from './chunkTemplate';
import type { Recording } from './splitPlans';
import type { TemplateCopy } from './TemplateCopy';
import type { WorldStreamer } from './WorldStreamer';

/** Above the soft limit old templates go; above the others the least recently used goes whatever its age. */
const TEMPLATE_SOFT_LIMIT = 48;
const TEMPLATE_HARD_LIMIT = 96;
const PART_LIMIT = 128;
/** Metres without use: for what recurs all the time, for biome scenery, and for what is cheap or seldom met. */
const KEEP_LONG = 8000;
const KEEP_MOLD = 3000;
const KEEP_SHORT = 1200;
/** Calls skipped after one that found nothing to free. */
const EVICTION_PAUSE = 20;
/** Biome, fork and snow templates, and those composed of parts. */
const SHORT_LIVED_KEY = /^[bf]\||\|sn|#/;

interface Cached {
  readonly group: Group;
  /** The odometer at its last use. */
  lastD: number;
}

export interface Template extends Cached {
  /** Chunks that hold a clone of it. */
  uses: number;
  /** The copies that chunks have left behind, for the next ones. */
  readonly spares: TemplateCopy[];
}

/** Both maps run from the least to the most recently used. */
export class TemplateStore {
  /** Forward metres travelled: the clock of every age here. */
  odo = 0;
  readonly templates = new Map<string, Template>();
  readonly subs = new Map<string, Cached>();
  /** Out of date, but placed chunks still showed them when they were last looked at. */
  retired: Template[] = [];
  evicted = 0;
  subsBuilt = 0;
  evictWait = 0;

  readonly partCache: PartCache = {
    get: (key) => touch(this, this.subs, key)?.group,
    put: (key, group) => storePart(this, key, group),
  };
}

/** Starts the bake of a template. */
export function recordTemplate(world: WorldStreamer, { whole, plan }: TemplateInfo): Bake {
  if (!plan) return recordPart(world, whole);
  const parts = [plan.pista, plan.cenario];
  return new TemplateInstanceBuilder(world.store.partCache, parts, (part) => recordPart(world, part));
}

/** Records a half of a template, or a whole one, ready to be merged. */
export function recordPart({ kit, lowScenery }: WorldStreamer, { content, options }: Recording): ChunkBuilder {
  const b = new ChunkBuilder({ ...options, share: true });
  if ('road' in content) recordRoad({ b, k: kit }, content.road, lowScenery);
  else if ('fork' in content) recordForkChunk({ b, k: kit }, content.fork);
  else recordPiece(b, kit, content.piece, content.sections);
  return b;
}

/** Sections are put off to the bake, which spreads them over frames. */
function recordPiece(
  b: ChunkBuilder,
  kit: WorldMaterials,
  piece: PieceConfig,
  sections?: readonly StretchSection[],
): void {
  if (!sections) buildRoadPiece(b, kit, piece);
  else for (const b3sec of sections) b.pending.push(() => buildRoadPiece(b, kit, { ...piece, b3sec }));
}

/** A cached template, which now counts as just used. */
export function findTemplate(store: TemplateStore, key: string): Template | undefined {
  return touch(store, store.templates, key);
}

/** Caches a finished bake. Two bakes can race for one key; the later one is thrown away. */
export function storeTemplate(store: TemplateStore, key: string, group: Group): Template {
  const template = findTemplate(store, key) ?? { group, lastD: store.odo, uses: 0, spares: [] };
  if (template.group !== group) freeGeometry(group);
  store.templates.set(key, template);
  return template;
}

function storePart(store: TemplateStore, key: string, group: Group): Group {
  const older = touch(store, store.subs, key);
  if (older) {
    freeGeometry(group);
    return older.group;
  }
  store.subs.set(key, { group, lastD: store.odo });
  store.subsBuilt++;
  perfEvent('molde-novo', `${key.slice(0, 3)} ${store.subs.size}`);
  return group;
}

function touch<Entry extends Cached>(store: TemplateStore, cache: Map<string, Entry>, key: string): Entry | undefined {
  const entry = cache.get(key);
  if (entry) {
    entry.lastD = store.odo;
    cache.delete(key);
    cache.set(key, entry);
  }
  return entry;
}

/** Frees at most one part or template, so that no frame pays for many. */
export function evictTemplate(store: TemplateStore): void {
  if (store.evictWait > 0) store.evictWait--;
  else if (!evictSub(store) && !evictWhole(store)) store.evictWait = EVICTION_PAUSE;
}

function evictSub(store: TemplateStore): boolean {
  const over = store.subs.size > PART_LIMIT;
  for (const [key, part] of store.subs) {
    const age = store.odo - part.lastD;
    if (!over && age < KEEP_SHORT) return false;
    if (!over && age < partLifetime(key)) continue;
    store.subs.delete(key);
    freeGeometry(part.group);
    perfEvent('molde-liberado', String(store.subs.size));
    return true;
  }
  return false;
}

function partLifetime(key: string): number {
  if (key.startsWith('b|')) return KEEP_SHORT;
  return key.startsWith('bm|') || key.startsWith('b3') ? KEEP_MOLD : KEEP_LONG;
}

function evictWhole(store: TemplateStore): boolean {
  const count = store.templates.size;
  for (const [key, template] of store.templates) {
    const age = store.odo - template.lastD;
    const expired = SHORT_LIVED_KEY.test(key) ? age >= KEEP_SHORT : count > TEMPLATE_SOFT_LIMIT && age >= KEEP_LONG;
    if (template.uses > 0 || !(expired || count > TEMPLATE_HARD_LIMIT)) continue;
    store.templates.delete(key);
    freeGeometry(template.group);
    store.evicted++;
    perfEvent('modelo-liberado', String(store.templates.size));
    return true;
  }
  return false;
}

/** Empties both caches. Templates hold their own references, so placed chunks outlive the parts freed here. */
export function retireStore(store: TemplateStore): void {
  store.retired.push(...store.templates.values());
  store.templates.clear();
  for (const part of store.subs.values()) freeGeometry(part.group);
  store.subs.clear();
  freeRetired(store);
}

/** Frees those that no chunk shows any more. */
export function freeRetired(store: TemplateStore): void {
  for (const template of store.retired) if (template.uses === 0) freeGeometry(template.group);
  store.retired = store.retired.filter(({ uses }) => uses > 0);
}
