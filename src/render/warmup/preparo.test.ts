// @vitest-environment happy-dom
import { BoxGeometry, Group, InstancedMesh, Mesh, MeshBasicMaterial, PointLight } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { warmGateStart } from '@/base/loading/warmGate';
import { bootMarks } from '@/base/perfLog';
import { flushPreparo, preparoActive, programSamples, startPreparo, stepPreparo } from './preparo';

const box = new BoxGeometry();
const mesh = (name: string, material = new MeshBasicMaterial()) => Object.assign(new Mesh(box, material), { name });

/** Every name is a program. */
function start(ready: () => boolean) {
  // A name that is compiled twice leaves the size as it was, as a program that already exists
  // would. The set keeps insertion order, so the joined names show the order of compiling.
  const programs = new Set<string>();
  const gone = mesh('x');
  const scene = new Group().add(mesh('a'), mesh('c'), gone, mesh('d'));
  startPreparo({
    scene,
    parts: [() => mesh('a'), () => JSON.parse('{'), () => mesh('b')],
    compile: (object) => programs.add(object.name),
    // Nothing waits to be linked. A positive answer would send the menu's loop back to the gate
    // before it compiled anything.
    touch: () => 0,
    ready,
    programs: () => programs.size,
  });
  // The samples were collected when the warm-up started, so this one is still queued; it must be
  // dropped when its turn comes, and `x` never appears.
  gone.removeFromParent();
  return () => [...programs].join('');
}

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

test('one sample for each way of drawing a material, and none that holds a light', () => {
  const shared = new MeshBasicMaterial();
  const instanced = Object.assign(new InstancedMesh(box, shared, 1), { name: 'instanced' });
  // It comes first in the traversal with the same signature as `first`, and must be passed over
  // without using that signature up.
  const lamp = mesh('lamp', shared).add(new PointLight());
  const scene = new Group().add(lamp, mesh('first', shared), mesh('copy', shared), instanced, mesh('other'));
  expect(programSamples(scene).map(({ name }) => name)).toEqual(['first', 'instanced', 'other']);
});

test('the menu works through it once it is free, past a part that fails', async () => {
  let free = false;
  const compiled = start(() => free);
  warmGateStart();
  await vi.advanceTimersByTimeAsync(5000);
  expect([compiled(), preparoActive()]).toEqual(['', true]);
  free = true;
  await vi.advanceTimersByTimeAsync(2000);
  // The menu has already finished, so this returns at once and must not add the mark of an early
  // race.
  flushPreparo();
  expect([compiled(), preparoActive(), Object.keys(bootMarks())]).toEqual(['abcd', false, ['preparo-menu']]);
});

test('an early race takes one program a step, or the rest at once', () => {
  const compiled = start(() => false);
  // The second step passes the part that throws and goes on to `b`. The third meets the scene's
  // `a`, whose program exists, and goes on to `c`.
  expect([1, 2, 3].map(() => `${stepPreparo()} ${compiled()}`)).toEqual(['false a', 'false ab', 'false abc']);
  flushPreparo();
  expect([compiled(), stepPreparo(), 'preparo-largada' in bootMarks()]).toEqual(['abcd', true, true]);
});
