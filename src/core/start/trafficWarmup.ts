/**
 * Shows the traffic batcher one car of every body and a roadblock before a race, so that its batches exist and their
 * shaders are compiled by the time real traffic needs them. None of them enters the scene; a later sweep forgets them.
 */
import { makeTrafficCar, templateSteps } from '@/cars/traffic/trafficCars';
import { collectBetweenFrames, warmSample } from '@/render/batch/gameBatchers';
import { collectParts } from '@/render/batch/itemParts';
import type { MeshBatcher } from '@/render/batch/MeshBatcher';
import { objectMarks } from '@/render/marks';
import { blitzBatchSample } from '@/traffic/police/blitzPieces';
import { TRAFFIC_WARM_SET } from '@/traffic/trafficMix';

/** Light and dark paints are different materials. */
const WARM_PAINTS = [0xb8bec8, 0x2a2f38] as const;
const PARKED = { spacingM: 3, y: -40, z: -40 } as const;

export function trafficWarmed(batcher: MeshBatcher): boolean {
  return batcher.warmI >= TRAFFIC_WARM_SET.length;
}

/** Warms the next body, and the roadblock with the last one. True when nothing is left. */
export function warmTrafficStep(batcher: MeshBatcher): boolean {
  if (trafficWarmed(batcher)) return true;
  const count = batcher.warmI++;
  const { kind, variant } = TRAFFIC_WARM_SET[count];
  const { group } = makeTrafficCar(kind, WARM_PAINTS[count % WARM_PAINTS.length], variant);
  group.position.set(PARKED.spacingM * count, PARKED.y, PARKED.z);
  group.traverse((node) => {
    if (objectMarks(node).lodFar) node.visible = true;
  });
  group.updateMatrixWorld(true);
  collectBetweenFrames(batcher, () => collectParts(batcher, group, true));
  if (!trafficWarmed(batcher)) return false;
  warmSample(batcher, blitzBatchSample());
  return true;
}

/** Warms what is left, in steps that each fit between two frames of the menu. */
export function* trafficWarmupSteps(batcher: MeshBatcher): Generator<void> {
  while (!trafficWarmed(batcher)) {
    const { kind, variant } = TRAFFIC_WARM_SET[batcher.warmI];
    yield* templateSteps(kind, variant);
    // Quick now: the body is there to be copied.
    warmTrafficStep(batcher);
    yield;
  }
}
