/**
 * Makes what the first frame shows behind the boot screen: in slices, between which the bar moves and the player's car
 * goes on being built.
 */
import { sleep } from '@/base/frames';
import { collectBetweenFrames } from '@/render/batch/gameBatchers';
import { batchesPending, prepareBatches } from '@/render/batch/hostedBatches';
import { collectParts } from '@/render/batch/itemParts';
import { updateWorldMatrices } from '@/render/worldMatrices';
import { prebuildWorld } from '@/road/world/WorldStreamer';
import { paintSignAtlasUntil } from '@/scenery/kit/signAtlas';
import type { Game } from '../Game';

const SLICE_MS = 40;
const SHADERS = { patienceMs: 3000, pollMs: 8 } as const;

/** The road around the car, as far as it can be seen. */
export async function layFirstRoad({ route, world, worldDistance, renderer }: Game): Promise<void> {
  const endOfSlice = () => performance.now() + SLICE_MS;
  do await sleep(0);
  while (!paintSignAtlasUntil(endOfSlice()));
  await sleep(0);
  route.ensure(worldDistance);
  while (!prebuildWorld(world, worldDistance, endOfSlice())) {
    await sleep(0);
    prepareBatches(renderer);
  }
}

/** Opens the batches of the road that has just been placed. Each of them compiles a shader. */
export async function openRoadBatches({ batches, scene, world }: Game): Promise<void> {
  updateWorldMatrices(scene);
  let sliceEndsAt = performance.now() + SLICE_MS;
  for (const chunk of [...world.group.children]) {
    collectBetweenFrames(batches.world, () => collectParts(batches.world, chunk, true));
    if (performance.now() < sliceEndsAt) continue;
    await sleep(0);
    sliceEndsAt = performance.now() + SLICE_MS;
  }
}

/** Waits for the shaders of the batches. */
export async function firstShadersReady({ renderer, player }: Game, compilingBlocks: boolean): Promise<void> {
  const deadline = performance.now() + SHADERS.patienceMs;
  // A car that is on its way gets the same time where it would later have to queue with every other shader.
  while (batchesPending(renderer) || (compilingBlocks && player.slot.want)) {
    if (performance.now() > deadline) return;
    await sleep(SHADERS.pollMs);
  }
}
