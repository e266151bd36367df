/*
 * Checks that switching levels of detail hides and restores the right meshes of built cars. One
 * car with distant forms is built up front and handed from test to test, so the level that one
 * test leaves it at is where the next begins. What counts as shown is read from the scene graph
 * rather than from the car's own bookkeeping.
 */
import { Mesh, type Object3D } from 'three';
import { beforeAll, expect, test } from 'vitest';
import { __dropBodies } from '@/cars/body/bodyCache';
import { loadSimplifier } from '@/cars/geometry/meshSimplifier';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { buildPlayerModel } from './buildPlayerModel';
import type { BuiltCar } from './builtCar';
import { setModelFar, setModelLod, setModelTier } from './carLod';
import { farShellPartsOf } from './far/distantParts';

const farCar = (model: string) => buildPlayerModel({ ...LOOK_DEFAULTS, model, laser: 'red' }, 'low', { far: true });

function shown({ group }: BuiltCar): Object3D[] {
  const meshes: Object3D[] = [];
  group.traverseVisible((node) => node instanceof Mesh && meshes.push(node));
  return meshes;
}

let car: BuiltCar;

// The micro-density build leaves a coarse body in the cache, and the shared car needs one there to
// get its mid model.
beforeAll(async () => {
  await loadSimplifier();
  buildPlayerModel(LOOK_DEFAULTS, 'low', { density: 'micro' });
  car = farCar(LOOK_DEFAULTS.model);
});

test('each level shows the lamps and one painted body, and the way back restores everything', () => {
  const near = shown(car);
  for (const level of [2, 1, 2, 0] as const) {
    setModelTier(car, level);
    expect(shown(car)).toEqual(expect.arrayContaining([...car.headLights, ...car.tailLights, car.glow]));
    expect(car.paintMeshes.filter((mesh) => shown(car).includes(mesh))).toHaveLength(1);
    if (level === 2) expect(shown(car).length).toBeLessThan(10);
  }
  expect(shown(car)).toEqual(near);
  // A car without distant forms would read as zeros here, and the comparisons below would then
  // fail.
  const { near: full = 0, mid = 0, far = 0 } = car.far?.tris ?? {};
  expect(far).toBeLessThan(mid / 2);
  expect(mid).toBeLessThan(full);
});

test('a level is left later than it is entered', () => {
  // The car starts at level 0: 59 is below 60 and enters the mid model, 65 is not yet 70 and stays
  // there, 35 is below 36 and enters the hull, and 44 leaves it.
  const levelAt = (pixels: number) => setModelLod(car, pixels) && car.far?.tier;
  expect([65, 59, 65, 40, 35, 40, 44, 69, 70].map(levelAt)).toEqual([0, 1, 1, 1, 2, 2, 1, 1, 0]);
});

test('without a coarse body at hand there is no mid model, and without distant forms no switch', () => {
  __dropBodies();
  for (const plain of [farCar('ryu'), farCar('carriola')]) {
    expect([setModelTier(plain, 1), plain.far?.tier]).toEqual([true, 0]);
    expect([setModelFar(plain, true), plain.far?.on, plain.wheels[0].visible]).toEqual([true, true, false]);
  }
  expect(setModelFar(buildPlayerModel(LOOK_DEFAULTS, 'low'), true)).toBe(false);
});

test('a far hull is cut once for a model', () => {
  const parts = farShellPartsOf(LOOK_DEFAULTS.model, 'low');
  farCar(LOOK_DEFAULTS.model);
  expect(parts?.has('glass')).toBe(true);
  expect(farShellPartsOf(LOOK_DEFAULTS.model, 'low')).toBe(parts);
});
