// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { objectsPerCall } from '../../tests/support/allocations';
import { carAt } from '../../tests/support/driving/bareCar';
import { CameraRig, updateRig } from './camera/CameraRig';
import { addShake } from './camera/cameraShake';
import { updateCar } from './carPhysics';
import { DriftModel } from './drift/DriftModel';
import { InputHub, readInput } from './input/InputHub';

/** The profiler and the optimiser make a few objects of their own. */
const NOISE = 0.4;

// A control for the test below: if the counter missed this one object per call, a result near zero
// would prove nothing. Storing the object in `kept` keeps it reachable, and the bar is 2 × 0.4 =
// 0.8.
test('the count sees a record made on every call', async () => {
  const kept: object[] = [];
  expect(await objectsPerCall((index) => (kept[0] = { index }))).toBeGreaterThan(2 * NOISE);
});

test.each([false, true])('input, car and camera allocate nothing in a drift (tyre model: %s)', async (tyreModel) => {
  const hub = new InputHub(document.createElement('div'));
  const car = carAt(50, { driftTyres: true, walls: true });
  const rig = new CameraRig(2);
  car.drift2 = tyreModel ? new DriftModel() : null;
  car.rules.infiniteBoost = true;
  rig.leader = { x: 0, y: 0, z: -100 };
  rig.backTarget = { x: 0, z: 20 };
  // No keyup follows, so both keys stay held through all the frames.
  for (const code of ['KeyD', 'Space']) window.dispatchEvent(new KeyboardEvent('keydown', { code }));

  const frame = (index: number) => {
    updateCar(car, 1 / 60, readInput(hub), 50, true);
    // Switches the view every 50 frames, so both camera directions are counted.
    rig.lookBack = hub.lookBack || index % 100 < 50;
    addShake(rig, 0.1);
    updateRig(rig, 1 / 60, car, index % 2);
  };
  expect(await objectsPerCall(frame)).toBeLessThan(NOISE);
  // Without this the test could pass on a car that never began to drift.
  expect(car.body.driftOn).toBe(true);
});
