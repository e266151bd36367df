/**
 * A batcher's housekeeping: letting go of meshes that left, of idle batches and of families that nothing uses.
 * The sweep runs during a race and does little at a time; compaction waits for the pause between two.
 */
import { type Object3D, Scene } from 'three';
import { roundTo } from '@/base/maths';
import { materialMarks } from '@/render/marks';
import { coarseBatching } from '@/render/quality/liteFlags';
import type { BatchStore } from './BatchStore';
import type { BatchFamily } from './batchFamilies';
import type { MeshBatcher } from './MeshBatcher';
import { dropSlot } from './slots';

/** In frames: how long a slot outlives its last use, inside a scene and outside, and how long a batch may idle. */
const SWEEP = { keepInScene: 600, keepOutside: 60, keepEmptyBatch: 120, mostReleases: 6 } as const;
const BYTES_PER_MB = 1024 * 1024;

function hangsUnderScene(object: Object3D): boolean {
  return object.parent ? hangsUnderScene(object.parent) : object instanceof Scene;
}

function isReleasable(batch: BatchStore): boolean {
  return batch.empty && batch.stored === 0 && batch.ready;
}

function isObsolete(family: BatchFamily): boolean {
  return family.dead || family.coarse !== coarseBatching();
}

function isShortLived(family: BatchFamily): boolean {
  return materialMarks(family.rep).batchRelease === true;
}

function freeBatch(batcher: MeshBatcher, key: string, batch: BatchStore): void {
  batch.dispose();
  batcher.batches.delete(key);
}

/** Frees the buffers, and remembers enough for the batch to come back without compiling or growing. */
function releaseBatch(batcher: MeshBatcher, key: string, batch: BatchStore): void {
  const { verts = 0, index = 0 } = batcher.readyKeys.get(key) ?? {};
  batcher.readyKeys.set(key, { verts: Math.max(verts, batch.peak.verts), index: Math.max(index, batch.peak.index) });
  freeBatch(batcher, key, batch);
  batcher.released++;
}

export function sweepBatcher(batcher: MeshBatcher): void {
  const { frameNo } = batcher;
  for (const slot of batcher.slots.values()) {
    const idle = frameNo - slot.frame;
    const left = !slot.mesh.parent || (idle > SWEEP.keepOutside && !hangsUnderScene(slot.mesh));
    if (left || idle > SWEEP.keepInScene) dropSlot(batcher, slot);
  }
  if (!batcher.options.releaseEmpty) return;
  const stopAt = batcher.released + SWEEP.mostReleases;
  for (const [key, batch] of batcher.batches) {
    if (batcher.released === stopAt) return;
    if (isReleasable(batch) && frameNo - batch.emptyAt >= SWEEP.keepEmptyBatch) releaseBatch(batcher, key, batch);
  }
}

function dropUnusedFamilies({ families, batches, readyKeys }: MeshBatcher): void {
  const inUse = new Set([...batches.values()].map((batch) => batch.family));
  const dropped = families.list.filter((family) => !inUse.has(family) && (isShortLived(family) || isObsolete(family)));
  families.list = families.list.filter((family) => !dropped.includes(family));
  for (const family of dropped) {
    family.dead = true;
    family.base.dispose();
    for (const key of readyKeys.keys()) if (key.startsWith(`${family.id}|`)) readyKeys.delete(key);
  }
}

/** Between races. */
export function compactBatcher(batcher: MeshBatcher): void {
  const { releaseEmpty, releaseOnCompact, shrinkEmpty } = batcher.options;
  for (const slot of batcher.slots.values()) if (!hangsUnderScene(slot.mesh)) dropSlot(batcher, slot);
  for (const [key, batch] of batcher.batches) {
    if (!batch.empty) continue;
    if (releaseEmpty && batch.ready && isObsolete(batch.family)) releaseBatch(batcher, key, batch);
    else if (isShortLived(batch.family)) freeBatch(batcher, key, batch);
  }
  dropUnusedFamilies(batcher);
  for (const [key, batch] of batcher.batches) {
    if ((releaseEmpty || releaseOnCompact) && isReleasable(batch)) releaseBatch(batcher, key, batch);
    else batch.compact(shrinkEmpty);
  }
}

/** What the last frame drew. */
export function batcherStats({ batches }: MeshBatcher): { draws: number; instances: number; batches: number } {
  const shown = [...batches.values()].map((batch) => batch.lastShown).filter((instances) => instances > 0);
  return {
    draws: shown.length,
    instances: shown.reduce((sum, instances) => sum + instances, 0),
    batches: batches.size,
  };
}

/** What its buffers can hold. */
export function batcherMemory({ batches, instances, released }: MeshBatcher) {
  const capacities = [...batches.values()].map((batch) => batch.capacity);
  const total = (part: keyof BatchStore['capacity']): number =>
    capacities.reduce((sum, capacity) => sum + capacity[part], 0);
  const mb = roundTo((total('bytes') + instances.bytes) / BYTES_PER_MB, 1);
  return {
    batches: batches.size,
    verts: total('verts'),
    index: total('index'),
    instances: total('instances'),
    mb,
    released,
  };
}
