// @vitest-environment happy-dom
import { BoxGeometry, Group, Mesh, MeshBasicMaterial, Vector3 } from 'three';
import { expect, test, vi } from 'vitest';
import type { BuiltCar } from '@/cars/build/builtCar';
import { cabinFrame } from '@/cars/cabin/cabinFrame';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { BodyFlattener } from './BodyFlattener';
import { type NeckDrive, NeckMotion } from './NeckMotion';

const layout = cabinFrame(CAR_SPECS.aero);
/**
 * The height to which a pillar beside the driver is expected to be pressed. It is derived from the
 * eye, so it follows the layout of the car.
 */
const cutY = layout.eye.y + layout.dy - 0.17;

/** Pillars as tall as a man: beside the eye on either side of the cabin, in its middle, and far ahead. */
function carOf(...places: [x: number, z: number][]) {
  const group = new Group();
  const pillars = places.map(([x, z]) => {
    const pillar = new Mesh(new BoxGeometry(0.02, 2, 0.02));
    // A box is centred on its own origin, so at y = 1 it reaches from 0 to 2. A top of 2 therefore
    // means untouched in the tests below. `z` is counted from the eye.
    pillar.position.set(x, 1, layout.eye.z + z);
    group.add(pillar);
    return pillar;
  });
  return { car: { group } as BuiltCar, pillars };
}

/**
 * Reads the vertices themselves, since pressing shows in the geometry and not in the mesh's
 * transform. Rotation and scale are ignored, so it suits only upright pillars of full size.
 */
const topOf = (pillar: Mesh): number => {
  const { position } = pillar.geometry.attributes;
  return Math.max(...Array.from({ length: position.count }, (_, at) => position.getY(at))) + pillar.position.y;
};

test('only what stands beside the driver is pressed down, and it rises again', () => {
  const { car, pillars } = carOf([1.2 * layout.half, 0], [0, 0], [1.2 * layout.half, -4]);
  // Stands where the first pillar does, but tilted. Its pressed height is not checked, only that
  // its geometry comes back.
  const turned = new Mesh(new BoxGeometry(0.02, 2, 0.02));
  turned.position.copy(pillars[0].position);
  turned.rotation.x = 0.1;
  car.group.add(turned);
  const before = [...pillars, turned].map(({ geometry }) => geometry);
  const body = new BodyFlattener();
  body.apply(car, layout);
  // Rounded because vertex positions are 32-bit floats. Only the first pillar is cut; the one in
  // the middle and the one 4 m ahead stay at 2.
  expect(pillars.map((pillar) => +topOf(pillar).toFixed(3))).toEqual([+cutY.toFixed(3), 2, 2]);
  // There is no call to `restore` here: taking on another car must itself release the first.
  body.apply(carOf([0, 0]).car, layout);
  expect([...pillars, turned].map(({ geometry }) => geometry)).toEqual(before);
});

test('low trim is not drawn, light on the road is, and a kart keeps everything', () => {
  const { car, pillars } = carOf([0, -2], [0, -2], [0, -2]);
  // Leaves 0.2 of the height of 2. The first pillar still hangs around y = 1, while the other two
  // are lowered to end at 0.25, and of those only the transparent one counts as light.
  for (const pillar of pillars) pillar.scale.y = 0.1;
  for (const low of pillars.slice(1)) low.position.y = 0.15;
  pillars[2].material = new MeshBasicMaterial({ transparent: true });
  // Cameras see layer 0 unless told otherwise, so leaving that layer hides a mesh without touching
  // its `visible` flag.
  const drawn = () => pillars.map(({ layers }) => layers.isEnabled(0));
  const body = new BodyFlattener();
  body.apply(car, layout);
  expect(drawn()).toEqual([true, false, true]);
  body.restore();
  expect(drawn()).toEqual([true, true, true]);
  // The same low trim as before, now on a car that brings its own cockpit hooks, must stay drawn.
  car.group.userData.cockpit = { hide() {}, show() {} };
  body.apply(car, layout);
  expect(drawn()).toEqual([true, true, true]);
});

test('a door mirror keeps its housing', () => {
  const { car, pillars } = carOf([1.2 * layout.half, 0]);
  // The mirror sits at the top of the pillar, in the place where the first test expects a pillar
  // to be pressed.
  const center = new Vector3(1.2 * layout.half, 2, layout.eye.z);
  const glass = { side: 1, center, size: [0.2, 0.1], normal: new Vector3(0, 0, 1), lens: [], belt: 1, glassX: 0.7 };
  new BodyFlattener().apply({ ...car, mirrors: [{ ...glass, size: [0.2, 0.1], inside: null }] }, layout);
  expect(topOf(pillars[0])).toBe(2);
});

test('a car that is thrown away while it is pressed takes its own geometry with it, once', () => {
  const { car, pillars } = carOf([1.2 * layout.half, 0]);
  const freed = vi.fn();
  pillars[0].geometry.addEventListener('dispose', freed);
  const body = new BodyFlattener();
  body.apply(car, layout);
  // Disposes of whatever geometry the pillar wears while pressed, whereas the listener sits on the
  // one it had before. The check comes after `restore`, so a second disposal there would fail too.
  pillars[0].geometry.dispose();
  body.restore();
  expect(freed).toHaveBeenCalledOnce();
});

test.each([
  ['rests without motion', 1, true, 0],
  ['rests at no strength', 0, false, 0],
  ['nods forward under the brake, also in long frames', 1, false, -1],
])('the head %s', (_, strength, reduceMotion, nod) => {
  const neck = new NeckMotion();
  neck.intensity = strength;
  const drive: NeckDrive = { speed: 60, vx: 0, steer: 0, boosting: false, scraping: false, onShoulder: false };
  // Speed falls by 2 in each frame of 0.1 s, from 60 to 46: braking at 20 m/s².
  for (let frame = 0; frame < 8; frame++) neck.update(0.1, { ...drive, speed: 60 - 2 * frame }, reduceMotion);
  // `toBe` tells 0 from -0, so a head at rest must give a plain 0.
  expect(Math.sign(neck.out.z)).toBe(nod);
  expect(Math.abs(neck.out.z)).toBeLessThan(0.1);
});
