/** The three batchers of a race, each tuned to what it draws: the road's chunks, the traffic, and the detailed cars. */
import { Mesh, type Object3D, Points } from 'three';
import { objectMarks } from '@/render/marks';
import { coarseBatching } from '@/render/quality/liteFlags';
import { collectMoving, endBatching, finishBatching, type ItemSource, MeshBatcher } from './MeshBatcher';

/** Wide enough for a truck with its glow, and for a car. */
const CULL_RADIUS_M = { traffic: 9, cars: 5, pit: 9 } as const;
/** A car's big panels gain nothing from sharing a draw, and nor do a few cars. */
const CARS = { maxVerts: 12_000, minItems: 5 } as const;

const NO_ITEMS: readonly Object3D[] = [];

function childrenWhileVisible(group: Object3D): ItemSource {
  return () => (group.visible ? group.children : NO_ITEMS);
}

function isUnbatchedSpecial(mesh: Object3D): boolean {
  const { special, specialKit } = objectMarks(mesh);
  return special === true && !(specialKit && coarseBatching());
}

/** `anchor` answers how far the chunks have scrolled along z. */
export function worldBatcher(chunks: Object3D, anchor: () => number): MeshBatcher {
  return new MeshBatcher('worldBatch', {
    items: childrenWhileVisible(chunks),
    ahead: () => objectMarks(chunks).ahead ?? NO_ITEMS,
    skip: isUnbatchedSpecial,
    anchor,
    fit: true,
    releaseEmpty: true,
  });
}

/** `extra` answers other cars that are made of the traffic's materials. */
export function trafficBatcher(traffic: Object3D, extra?: ItemSource): MeshBatcher {
  return new MeshBatcher('trafficBatch', {
    items: childrenWhileVisible(traffic),
    extra,
    cullRadius: CULL_RADIUS_M.traffic,
    shrinkEmpty: true,
    releaseEmpty: true,
  });
}

export function carBatcher(cars: ItemSource): MeshBatcher {
  return new MeshBatcher('carBatch', {
    items: cars,
    dynamic: true,
    cullRadius: CULL_RADIUS_M.cars,
    releaseOnCompact: true,
    ...CARS,
  });
}

/** The cars that stand parked in the pit of the weekly meet. */
export function pitBatcher(cars: ItemSource): MeshBatcher {
  return new MeshBatcher('qnPitBatch', {
    items: cars,
    dynamic: true,
    cullRadius: CULL_RADIUS_M.pit,
    releaseEmpty: true,
  });
}

/** Runs `collect` as a frame of its own between two real ones. */
export function collectBetweenFrames(batcher: MeshBatcher, collect: () => void): void {
  batcher.frameNo++;
  try {
    collect();
    finishBatching(batcher);
  } finally {
    endBatching(batcher);
  }
}

/** Opens the batches that `root` will need. Answers what is left to draw on its own, and needs its own shaders. */
export function warmSample(batcher: MeshBatcher, root: Object3D, standardOnly = true): Object3D[] {
  root.updateMatrixWorld(true);
  collectBetweenFrames(batcher, () => collectMoving(batcher, root, standardOnly ? 'dynamicStandard' : 'dynamic'));
  const alone: Object3D[] = [];
  root.traverseVisible((node) => {
    if (!(node instanceof Mesh || node instanceof Points)) return;
    const standIns: readonly Object3D[] = objectMarks(node).batchProxies?.() ?? [node];
    if (!standIns.every((mesh) => batcher.slots.has(mesh))) alone.push(node);
  });
  return alone;
}
