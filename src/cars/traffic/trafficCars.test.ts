/*
 * Checks finished traffic cars from the outside: bounds, draw counts and ray hits for the bodies,
 * then the level of detail, fog factors and brake lamps as settings and distance change. Cars come
 * from makeTrafficCar, whose templates are cached, so tests in this run share geometry and most
 * materials. Tier, view, bloom and fog settings are module state too, which is why they are put
 * back after each test. Several expectations are sequences in which an earlier step sets up the
 * next, so their order matters.
 */
import { Box3, Group, Mesh, MeshBasicMaterial, MeshStandardMaterial, Raycaster, Vector3 } from 'three';
import { afterEach, expect, test } from 'vitest';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { CAR_MATS, plainPaintMat } from '@/cars/paint/carMaterials';
import { brakeMat, sirenMats, tailDimMat, tailMat } from '@/cars/paint/lampMaterials';
import { fogFactorOf } from '@/render/bend/worldBend';
import { applyTrafficShade, registerLiteShadeTree, setLiteFog, setTrafficView, shadeGeneration } from './fogThinning';
import { animateSiren } from './policeSiren';
import { makeTrafficCar, setBrakeLamps, type TrafficModelKind, vanVariant } from './trafficCars';
import { setFarTailBloom, setTrafficMicro, setTrafficTier, updateTrafficLod } from './trafficLod';

const RED = 0x8e1b1f;
// biome-ignore format: kind and variant
const BODIES: [TrafficModelKind, number][] = [['sedan', 0], ['hatch', 0], ['suv', 0], ['van', 0], ['van', 1], ['van', 2], ['police', 0], ['truck', 0]];

afterEach(() => {
  setTrafficTier('high');
  setTrafficMicro(false);
  setFarTailBloom(true);
  setTrafficView('mid');
  setLiteFog(false);
});

test.each(BODIES)(
  '%s %i stands on the road at its size, in few draws, and shows lamps and plate behind',
  (kind, variant) => {
    const car = makeTrafficCar(kind, RED, variant);
    const { min, max } = new Box3().setFromObject(car.near, true);
    expect(min.y).toBeCloseTo(0, 2);
    expect(Math.abs(max.z - min.z - car.length)).toBeLessThan(0.45);
    expect(car.near.children.length).toBeLessThanOrEqual(kind === 'truck' || kind === 'police' ? 13 : 7);
    expect([car.far.children.length, car.far.visible, car.blinkL.length]).toEqual([4, false, 3]);

    // The rays below use world matrices, and with no renderer running nothing else brings the
    // whole car up to date.
    car.group.updateMatrixWorld();
    // The lenses stay outside the near group because they change per car, so they are added by
    // hand.
    const solid = [...car.near.children, car.tailLights[0]];
    const seenFromBehind = new Set();
    for (let y = 0.4; y < 1.2; y += 0.01) {
      // The first column looks for the plate, the outer two for lamps. Both are needed: the panel
      // van's lens spans x from 0.825 to 0.975, so 0.76 misses it and 0.88 hits.
      for (const x of [0.1, 0.38 * car.width, 0.44 * car.width]) {
        const [hit] = new Raycaster(new Vector3(x, y, 10), new Vector3(0, 0, -1)).intersectObjects<Mesh>(solid);
        seenFromBehind.add(hit?.object.material);
      }
    }
    expect([seenFromBehind.has(tailMat), seenFromBehind.has(CAR_MATS.plate)]).toEqual([true, true]);
  },
);

test('cars of one body share geometry but not what changes per car', () => {
  const [a, b] = [makeTrafficCar('police', RED), makeTrafficCar('police', RED)];
  expect(meshesUnder(a.group).every((mesh, i) => mesh.geometry === meshesUnder(b.group)[i].geometry)).toBe(true);
  expect(a.reflection.material).not.toBe(b.reflection.material);
  expect(a.paintMeshes[0].material).toBe(plainPaintMat(0x121316));
  const [left, right] = [a, b].map((car) => car.siren ?? expect.unreachable());
  animateSiren(left, true, 0, 0);
  animateSiren(right, true, 0, 1);
  expect([left.red.material, left.blue.material, right.blue.material]).toEqual([
    sirenMats.redOn,
    sirenMats.blueOff,
    sirenMats.blueOn,
  ]);
  expect([left.glowRed.material.opacity, right.glowRed.material.opacity]).toEqual([0.9, 0]);
});

test('only vans have variants, and half of them are people carriers', () => {
  // Variants wrap around, 4 % 3 being 1, while a kind other than van gets 0.
  expect([makeTrafficCar('van', RED, 4).variant, makeTrafficCar('sport', RED, 2).variant]).toEqual([1, 0]);
  const carriers = Array.from({ length: 1000 }, (_, seed) => vanVariant(seed)).filter((variant) => variant === 1);
  expect(carriers.length / 1000).toBeCloseTo(0.5, 1);
});

test('the far model comes with hysteresis, and its lamps grow only without bloom', () => {
  const car = makeTrafficCar('sedan', RED);
  const at = (distance: number) => {
    updateTrafficLod(car, -distance);
    // Reads the matrix, not the scale, because automatic matrix updates are off below the root and
    // a scale alone would not show.
    return { far: car.far.visible, tail: car.farTail.matrix.elements[0], shown: car.group.visible };
  };
  setTrafficTier('mid');
  // The limit is 70 m, but 64 m once the far model shows, so 65 keeps it and 63 drops it.
  expect([69, 71, 65, 63].map((distance) => at(distance).far)).toEqual([false, true, true, false]);
  expect(at(140).tail).toBe(1);
  setFarTailBloom(false);
  // 140 / 70 gives 2, while 400 / 70 is about 5.7 and is capped at 4.5.
  expect([at(140).tail, at(400).tail]).toEqual([2, 4.5]);
  setTrafficMicro(true);
  expect([at(189).shown, at(191).shown]).toEqual([true, false]);
});

test('a near view thins the fog for traffic, and for other cars only at low quality', () => {
  const car = makeTrafficCar('sedan', RED);
  const others = [new MeshStandardMaterial(), new MeshBasicMaterial()];
  registerLiteShadeTree(new Group().add(...others.map((material) => new Mesh(undefined, material))));
  const factors = () => {
    applyTrafficShade(car);
    return [tailMat, car.reflection.material, plainPaintMat(RED), ...others].map(fogFactorOf);
  };
  const generation = shadeGeneration();
  setTrafficView('near');
  // The generation is read before factors() runs, so the step of 1 comes from the view change
  // alone.
  expect([shadeGeneration() - generation, ...factors()]).toEqual([1, 0.5, 0.5, 0.68, null, null]);
  setLiteFog(true);
  expect(factors().slice(3)).toEqual([0.68, 0.5]);
  setTrafficView('far');
  expect(factors()).toEqual([null, null, null, null, null]);
});

test('braking lights the lamps but not the reflectors, and from far off the halo grows until the brake is let go', () => {
  const car = makeTrafficCar('sedan', RED);
  const wearing = (material: unknown) => meshesUnder(car.group).filter((mesh) => mesh.material === material).length;
  const haloAt = (metresAhead: number, braking: boolean) => {
    // Must come before the update, which picks the halo's scale by the material set here.
    setBrakeLamps(car, braking);
    updateTrafficLod(car, -metresAhead);
    return car.glow.matrix.getMaxScaleOnAxis();
  };
  expect(haloAt(10, true)).toBe(1);
  expect([wearing(tailMat), wearing(brakeMat), wearing(tailDimMat)]).toEqual([0, 2, 1]);
  // 60 / 22 is about 2.7 in height, under the cap of 3.2; the width grows only to about 1.4.
  expect(haloAt(60, true)).toBeGreaterThan(2.5);
  expect(haloAt(60, false)).toBe(1);
});
