/**
 * The renderer as the host of its batchers: it lends them its shader preparation and its fast upload, and answers
 * for all of them at once.
 */
import type { Object3D } from 'three';
import type { GameRenderer } from '@/render/GameRenderer';
import { prepareObject } from '@/render/warmup/shaderWarmup';
import { updateWorldMatrices } from '@/render/worldMatrices';
import { batcherMemory, compactBatcher } from './batchUpkeep';
import { fastTextureUpload } from './fastTextureUpload';
import { beginBatching, endBatching, type MeshBatcher } from './MeshBatcher';

export function addBatch(renderer: GameRenderer, batcher: MeshBatcher): void {
  renderer.batches.push(batcher);
  renderer.batchGroups.add(batcher.group);
  renderer.scene.add(batcher.group);
  batcher.prepare = (mesh) => prepareObject(renderer, mesh);
  batcher.upload = fastTextureUpload(renderer.renderer);
  batcher.joined = !renderer.renderer.extensions.has('WEBGL_multi_draw');
}

/** Fills the batches without drawing, so that they exist and start compiling before a race does. */
export function prepareBatches({ scene, camera, batches, beforeMatrices }: GameRenderer): void {
  beforeMatrices?.(camera);
  updateWorldMatrices(scene);
  try {
    for (const batcher of batches) beginBatching(batcher, camera);
  } finally {
    for (const batcher of batches) endBatching(batcher);
  }
}

/** A batch drew this mesh in the last frame. */
export function batchPlaced(renderer: GameRenderer, mesh: Object3D): boolean {
  return renderer.batches.some((batcher) => batcher.slots.get(mesh)?.isShown);
}

/** Some batch is still waiting for its shader. */
export function batchesPending(renderer: GameRenderer): boolean {
  return renderer.batches.some((batcher) => [...batcher.batches.values()].some((batch) => !batch.ready));
}

export function compactBatches(renderer: GameRenderer): void {
  for (const batcher of renderer.batches) compactBatcher(batcher);
}

/** The memory of each batcher, by its name. */
export function batchStats(renderer: GameRenderer): Record<string, ReturnType<typeof batcherMemory>> {
  return Object.fromEntries(renderer.batches.map((batcher) => [batcher.group.name, batcherMemory(batcher)]));
}
