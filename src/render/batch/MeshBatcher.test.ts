/*
 * Drives whole batchers through frames without a renderer and counts what became of the meshes:
 * drawn on their own, or instances in a batch. `stage` builds the scene, and `frame` keeps the
 * order that a real draw needs: world matrices, `beginBatching`, the draw, here replaced by a
 * count of visible meshes, and `endBatching`. Batches and slots outlive a frame, so the frames of
 * a test build on one another.
 */
import {
  BoxGeometry,
  Group,
  type Material,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  PerspectiveCamera,
  Scene,
  ShaderMaterial,
} from 'three';
import { afterEach, describe, expect, test } from 'vitest';
import { makeTrafficCar } from '@/cars/traffic/trafficCars';
import { warmTrafficStep } from '@/core/start/trafficWarmup';
import { materialMarks, objectMarks } from '@/render/marks';
import { setLowTierFlags } from '@/render/quality/liteFlags';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { batcherStats, compactBatcher } from './batchUpkeep';
import { carBatcher, trafficBatcher, warmSample, worldBatcher } from './gameBatchers';
import { beginBatching, endBatching, type MeshBatcher } from './MeshBatcher';

installCanvas();

const camera = new PerspectiveCamera();
const paint = (options = {}) => new MeshStandardMaterial(options);
const box = (material: Material = paint()) => new Mesh(new BoxGeometry(), material);
const hooked = (material: Material) => Object.assign(material, { onBeforeCompile() {} });

function stage(...items: Object3D[]): Group {
  const group = new Group();
  for (const item of items) group.add(item);
  // An item counts as visible only if its chain of parents ends in a `Scene`; without one nothing
  // would be collected.
  new Scene().add(group);
  return group;
}

/** Answers how many meshes the frame drew on their own, and in how many draws and instances the batches drew the rest. */
function frame(batcher: MeshBatcher, group: Object3D) {
  group.updateMatrixWorld(true);
  beginBatching(batcher, camera);
  let alone = 0;
  // Batched meshes are hidden between the two calls, so what is still visible here is drawn alone.
  // The batches' own meshes hang in `batcher.group`, outside this group.
  group.traverseVisible((node) => {
    if (node instanceof Mesh) alone++;
  });
  endBatching(batcher);
  const { draws, instances } = batcherStats(batcher);
  return { alone, draws, instances };
}

afterEach(() => setLowTierFlags(false));

describe('families', () => {
  // The numbers are the draws without and with the low-tier flag. A colour is stored per instance
  // and needs no batch of its own; another roughness or version splits the batch only without the
  // flag.
  test.each([
    ['colour', paint({ color: 0xff0000 }), 1, 1],
    ['roughness', paint({ roughness: 0.7 }), 2, 1],
    ['version', Object.assign(paint(), { needsUpdate: true }), 2, 1],
    ['look', paint({ metalness: 1 }), 2, 2],
    ['shader', hooked(paint({ userData: { ownCompile: true } })), 2, 2],
  ])('materials that differ in %s', (_, other, draws, coarseDraws) => {
    const group = stage(new Group().add(box(), box(other)));
    const batcher = worldBatcher(group, () => 0);
    expect(frame(batcher, group).draws).toBe(draws);
    setLowTierFlags(true);
    expect(frame(batcher, group).draws).toBe(coarseDraws);
    compactBatcher(batcher);
    expect([batcher.batches.size, batcher.families.list.length]).toEqual([coarseDraws, coarseDraws]);
  });

  test('a short-lived material takes its batch and its family with it', () => {
    const banner = box();
    materialMarks(banner.material).batchRelease = true;
    const group = stage(new Group().add(banner));
    const batcher = worldBatcher(group, () => 0);
    frame(batcher, group);
    group.clear();
    compactBatcher(batcher);
    expect([batcher.batches.size, batcher.families.list.length, batcher.readyKeys.size]).toEqual([0, 0, 0]);
  });
});

test.each<[string, (mesh: Mesh) => unknown]>([
  ['mirrored', (mesh) => mesh.scale.setX(-1)],
  ['special', (mesh) => Object.assign(objectMarks(mesh), { special: true })],
  ['drawn in part', (mesh) => mesh.geometry.setDrawRange(0, 6)],
  ['with a shader of its own', (mesh) => Object.assign(mesh, { material: new ShaderMaterial() })],
  ['with a hook that may not be copied', (mesh) => Object.assign(mesh, { material: hooked(paint()) })],
])('a mesh %s is drawn on its own', (_, change) => {
  // The plain box beside it must still be batched, which gives the one instance. The hook in the
  // last case lacks the `ownCompile` mark that the family test sets.
  const odd = box();
  change(odd);
  const group = stage(new Group().add(box(), odd));
  expect(
    frame(
      worldBatcher(group, () => 0),
      group,
    ),
  ).toEqual({ alone: 1, draws: 1, instances: 1 });
});

test('a geometry that is edited leaves its batch for good, and a car out of view draws nothing', () => {
  const flag = box();
  const group = stage(new Group().add(flag));
  const batcher = trafficBatcher(group);
  expect(frame(batcher, group).instances).toBe(1);
  group.position.z = 50;
  // The camera looks along -z, so 50 lies behind it. The mesh is hidden all the same but gets no
  // instance, hence zero on both counts.
  expect(frame(batcher, group)).toMatchObject({ alone: 0, instances: 0 });
  group.position.z = 0;
  flag.geometry.translate(1, 0, 0);
  // The second frame matters: the geometry has not changed again, yet must stay out.
  expect([frame(batcher, group).alone, frame(batcher, group).alone]).toEqual([1, 1]);
});

test('a car is drawn where it is, in its present colour, and with a halo that grows while it stands', () => {
  const material = paint();
  const halo = box(material);
  const car = new Group().add(halo);
  const group = stage(car);
  const batcher = trafficBatcher(group);
  batcher.audit = { quick: 0, diff: 0, why: {} };
  const drive = (z: number) => {
    car.position.z = z;
    frame(batcher, group);
  };
  drive(0);
  drive(-1);
  material.color.set(0xff0000);
  drive(-2);
  // The car stays at -2 this time, so only the halo's own matrix tells that something changed.
  halo.scale.setScalar(3);
  halo.updateMatrix();
  drive(-2);
  expect(batcher.audit).toEqual({ quick: 2, diff: 0, why: {} });
});

test('cars are batched from five on, until only two are left', () => {
  const group = stage();
  const batcher = carBatcher(() => group.children);
  const batchedWith = (cars: number) => {
    group.clear().add(...Array.from({ length: cars }, () => new Group().add(box())));
    return frame(batcher, group).instances;
  };
  // The order matters, as the batcher remembers whether it was busy. Counts of 3 and 4 keep the
  // last state, so 3 after 5 is batched, but 4 after 2 is not.
  expect([4, 5, 3, 2, 4].map(batchedWith)).toEqual([0, 5, 3, 0, 0]);
});

test('a new batch waits for its shader; a released one comes back ready, ahead of its chunk', async () => {
  const material = paint();
  const [post, onlyBatched] = [box(material), box(material)];
  objectMarks(onlyBatched).batchOnly = true;
  const group = stage(new Group().add(post, onlyBatched));
  const batcher = worldBatcher(group, () => 0);
  batcher.prepare = () => Promise.reject(new Error('a failed preparation ends the wait too'));
  // Until the batch is ready `post` is drawn alone, while the `batchOnly` mesh is not drawn at
  // all.
  expect(frame(batcher, group)).toEqual({ alone: 1, draws: 0, instances: 0 });
  // The handlers of the rejected promise are queued before this continuation, so one turn is
  // enough.
  await Promise.resolve();
  expect(frame(batcher, group)).toEqual({ alone: 0, draws: 1, instances: 2 });

  group.clear();
  for (const mesh of [post, onlyBatched]) mesh.geometry.dispose();
  // A sweep comes every 30 frames, so the batch has eight of them in which to go.
  for (let idle = 0; idle < 240; idle++) frame(batcher, group);
  expect([batcher.batches.size, batcher.slots.size]).toEqual([0, 0]);

  const next = new Group().add(box(material));
  objectMarks(group).ahead = [next];
  frame(batcher, group);
  expect([...batcher.batches.values()].map((batch) => batch.stored)).toEqual([1]);
  // Nothing is awaited here, though `prepare` still rejects: the batch has to be ready from the
  // start.
  expect(frame(batcher, group.add(next)).instances).toBe(1);
});

test('after the warm-up real traffic opens no batch, and a sample tells what stays on its own', () => {
  const group = stage();
  const batcher = trafficBatcher(group);
  while (!warmTrafficStep(batcher));
  const warmed = batcher.batches.size;
  group.add(...(['sedan', 'van', 'truck', 'police'] as const).map((kind) => makeTrafficCar(kind, 0x8a1c1c).group));
  expect(frame(batcher, group).instances).toBeGreaterThan(4);
  // A larger count would mean that the cars needed a batch which the warm-up had missed.
  expect(batcher.batches.size).toBe(warmed);

  const flare = box(new ShaderMaterial());
  expect(warmSample(batcher, new Group().add(box(), flare))).toEqual([flare]);
});
