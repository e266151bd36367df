/*
 * Drives GarageEye through its public calls and reads the results back from `view`, `isFlying` and
 * `stage.busy`. The stage and the cars are plain objects with just the members these calls touch,
 * around a real three camera.
 */
import { PerspectiveCamera } from 'three';
import { expect, test } from 'vitest';
import type { Studio3D } from '@/render/stage/Studio3D';
import type { GarageCars } from './GarageCars';
import { GarageEye } from './GarageEye';

function openEye(calm = false) {
  const stage = { opts: { calm }, camera: new PerspectiveCamera(), busy: false, markDirty() {} };
  const turntable = { holder: { rotation: { y: 0.5 } }, turn() {} };
  const cars = { carLen: 4.4, carH: 1.3, turntable };
  return { stage, eye: new GarageEye(stage as unknown as Studio3D, cars as unknown as GarageCars, 'destaques') };
}

test('the hand takes over from a flight, and zooms only so far', () => {
  const { stage, eye } = openEye();
  eye.showPart('rim');
  expect([eye.isFlying, stage.busy]).toEqual([true, true]);
  eye.orbit(10, 0);
  expect([eye.isFlying, stage.busy, eye.view.uAz]).toEqual([false, false, -0.08]);
  for (const [factor, limit] of [
    [9, 1.7],
    [0.01, 0.68],
  ]) {
    eye.zoom(factor);
    expect(eye.view.uZoom).toBe(limit);
  }
});

test('a pushed car turns on for a while, but not for whoever wants little motion', () => {
  for (const calm of [false, true]) {
    const { eye } = openEye(calm);
    eye.showPart('wing');
    eye.orbit(20, 0);
    eye.release();
    expect(eye.spinOn(0.1)).toBe(!calm);
    // The push leaves 0.048 × 20 = 0.96 rad/s, and a step of 0.1 s keeps exp(-0.4), about 0.67 of
    // it. The tenth step brings it under the 0.02 of rest, so thirty are ample.
    for (let step = 0; step < 30; step++) eye.spinOn(0.1);
    expect(eye.spinOn(0.1)).toBe(false);
  }
});
