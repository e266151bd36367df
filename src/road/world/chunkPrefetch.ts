/**
 * Builds chunks before they are needed, one at a time and a few milliseconds per frame, so that the frame in which a
 * chunk comes into view only has to place it. With nothing left to build, it paints signs and frees old templates.
 */
import type { MeshBasicMaterial } from 'three';
import { perfEvent } from '@/base/perfLog';
import { planSpecials, signSink } from '@/road/pieces/roadSpecials';
import type { Bake } from '@/scenery/chunk/ChunkBuilder';
import { clearPendingSigns, type SignSpec, signMaterialWithin } from '@/scenery/signs/signCache';
import { warmSignFonts } from '@/scenery/signs/signPainters';
import { CHUNK_LENGTH } from '@/track/routeModel';
import { type Chunk, disposeChunk, startChunk, stepAsm } from './chunkAssembly';
import { templateInfo } from './chunkTemplate';
import { evictTemplate, recordTemplate, storeTemplate } from './templateCache';
import type { WorldStreamer } from './WorldStreamer';

/** Chunks beyond the window that are built ahead of need. */
export const PREFETCH_CHUNKS = 6;
/** Built chunks are kept this far beyond the window. */
const READY_SLACK = 12;
/** Chunks beyond the prefetched ones whose signs are painted ahead. */
const SIGN_LOOKAHEAD = 6;
const PREFETCH_MS = 2.5;

/** The one chunk in the making: first its template is baked, if need be, then it is assembled. */
export interface ChunkJob {
  readonly index: number;
  readonly key: string;
  baker: Bake | null;
  chunk: Chunk | null;
}

export class SignQueue {
  /** The first chunk whose signs are not planned. */
  signNext = 0;
  readonly signWork: SignSpec[] = [];
  /** Painted, and uploaded by the next call: both in one frame would be too much. */
  painted: MeshBasicMaterial | null = null;
  fontWarm: Generator<void, void, void> | null = warmSignFonts();
  readonly sink = signSink(this.signWork);
}

/** One frame's share of the work beyond the window of chunks `lo` to `hi`. */
export function prefetch(world: WorldStreamer, lo: number, hi: number): void {
  const deadline = performance.now() + PREFETCH_MS;
  dropReadyOutside(world, lo, hi + READY_SLACK);
  do {
    const stale = world.job;
    if (stale && !stale.baker && (stale.index < lo || stale.index > hi + READY_SLACK || isBuilt(world, stale.index))) {
      dropJob(world);
    }
    world.job ??= jobFor(world, firstMissing(world, hi + 1, hi + PREFETCH_CHUNKS));
    if (!world.job) {
      if (!prepareSigns(world, hi, deadline)) evictTemplate(world.store);
      return;
    }
  } while (advanceJob(world, world.job, deadline) && performance.now() <= deadline);
}

/** Builds the window itself until the deadline; true when all of it is placed or ready. */
export function fillWindow(world: WorldStreamer, lo: number, hi: number, deadline: number): boolean {
  dropReadyOutside(world, lo, hi + READY_SLACK);
  do {
    const index = firstMissing(world, lo, hi);
    // A bake is finished even for another chunk: its template stays valid.
    if (index !== null && world.job && !world.job.baker && world.job.index !== index) dropJob(world);
    if (index !== null) world.job ??= jobFor(world, index);
    if (index === null || !world.job) return true;
  } while (advanceJob(world, world.job, deadline) && performance.now() <= deadline);
  return false;
}

export function dropJob(world: WorldStreamer): void {
  world.job?.baker?.cancel();
  if (world.job?.chunk) disposeChunk(world.job.chunk);
  world.job = null;
}

/** Takes a chunk off the list of those that wait for their place. */
export function takeReady(world: WorldStreamer, index: number): Chunk | undefined {
  const chunk = world.ready.get(index);
  if (chunk) {
    world.ready.delete(index);
    world.readyGroups.splice(world.readyGroups.indexOf(chunk.group), 1);
  }
  return chunk;
}

export function dropAllReady(world: WorldStreamer): void {
  for (const chunk of world.ready.values()) disposeChunk(chunk);
  world.ready.clear();
  world.readyGroups.length = 0;
}

export function restartSigns({ signs }: WorldStreamer): void {
  signs.signNext = 0;
  signs.signWork.length = 0;
  signs.painted = null;
  clearPendingSigns();
}

function dropReadyOutside(world: WorldStreamer, lo: number, hi: number): void {
  for (const chunk of world.ready.values()) {
    if (chunk.index >= lo && chunk.index <= hi) continue;
    takeReady(world, chunk.index);
    disposeChunk(chunk);
  }
}

function isBuilt(world: WorldStreamer, index: number): boolean {
  return world.chunks.has(index) || world.ready.has(index);
}

function firstMissing(world: WorldStreamer, from: number, to: number): number | null {
  for (let index = from; index <= to; index++) if (!isBuilt(world, index)) return index;
  return null;
}

function jobFor(world: WorldStreamer, index: number | null): ChunkJob | null {
  if (index === null) return null;
  const info = templateInfo(world, index);
  const baker = world.store.templates.has(info.key) ? null : recordTemplate(world, info);
  return { index, key: info.key, baker, chunk: null };
}

/** Works on the job's present stage; true when that stage is over. */
function advanceJob(world: WorldStreamer, job: ChunkJob, deadline: number): boolean {
  if (job.baker) {
    if (!job.baker.step(deadline)) return false;
    storeTemplate(world.store, job.key, job.baker.result);
    perfEvent('modelo-bloco', String(world.store.templates.size));
    job.baker = null;
    return true;
  }
  job.chunk ??= startChunk(world, job.index);
  if (!stepAsm(job.chunk, deadline)) return false;
  world.ready.set(job.index, job.chunk);
  world.readyGroups.push(job.chunk.group);
  world.job = null;
  return true;
}

/** Does one thing toward the signs ahead; false when there was nothing to do. */
function prepareSigns({ signs, route, hooks }: WorldStreamer, hi: number, deadline: number): boolean {
  if (signs.fontWarm) {
    do if (signs.fontWarm.next().done) signs.fontWarm = null;
    while (signs.fontWarm && performance.now() <= deadline);
    return true;
  }
  if (signs.painted) {
    const { map } = signs.painted;
    signs.painted = null;
    try {
      if (map) hooks.uploadTexture?.(map);
    } catch {
      // The renderer uploads it anyway when the sign is first drawn.
    }
    return true;
  }

  signs.signNext = Math.max(signs.signNext, hi + PREFETCH_CHUNKS + 1);
  while (signs.signWork.length === 0 && signs.signNext <= hi + PREFETCH_CHUNKS + SIGN_LOOKAHEAD) {
    planSpecials(route, signs.signNext++ * CHUNK_LENGTH, signs.sink);
  }
  const [next] = signs.signWork;
  if (!next) return false;
  try {
    signs.painted = signMaterialWithin(next, deadline);
    if (signs.painted) signs.signWork.shift();
  } catch (error) {
    signs.signWork.shift();
    console.warn('[mundo] placa', error);
  }
  return true;
}
