/*
 * Runs the windscreen's rain through simulated seconds in steps of a sixtieth, then reads its
 * uniforms and visibility, so nothing has to be rendered. Rain and speed stay constant within a
 * run, and the time that the wipers move is summed from the wiping uniform. Wetness and wiper
 * state build up from frame to frame, so each test starts with a new glass and orders its runs on
 * purpose.
 */
import { expect, test } from 'vitest';
import { cabinFrame } from '@/cars/cabin/cabinFrame';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { WindscreenRain } from './WindscreenRain';

const FRAME_S = 1 / 60;

/** Counts the seconds that the wipers move. */
function rainFor(glass: WindscreenRain, seconds: number, rain: number, reduceMotion = false): number {
  let moving = 0;
  for (let t = 0; t < seconds; t += FRAME_S) {
    glass.update(FRAME_S, rain, 30, reduceMotion);
    moving += FRAME_S * glass.u.uWiping.value;
  }
  return moving;
}

const newGlass = () => new WindscreenRain(cabinFrame(CAR_SPECS.aero));

test('wipers never stop in heavy rain, and rest between two sweeps in light rain', () => {
  expect(rainFor(newGlass(), 20, 0.6)).toBeGreaterThan(19.9);
  // Three rounds of a 1.35 s sweep and a 2.2 s pause: 4.05 s of movement in 10.65 s, checked to
  // within half a second.
  expect(rainFor(newGlass(), 3 * (1.35 + 2.2), 0.13)).toBeCloseTo(3 * 1.35, 0);
});

test('after the rain the wipers go to rest and the glass dries and hides', () => {
  const glass = newGlass();
  expect(glass.mesh.visible).toBe(false);
  rainFor(glass, 5, 0.8);
  expect(glass.mesh.visible).toBe(true);
  rainFor(glass, 30, 0);
  expect(glass.u.uAng.value).toBeCloseTo(0.06);
  expect([glass.u.uWiping.value, glass.mesh.visible]).toEqual([0, false]);
});

test('the drops have run as far as the car has driven them, whatever it does now', () => {
  const glass = newGlass();
  rainFor(glass, 60, 0.8);
  const run = glass.u.uTime.value;
  // At a speed of 30 the drops run at 30 / 45 of full pace, so 60 s count as 40.
  expect(run).toBeCloseTo((60 * 30) / 45, 1);
  glass.update(FRAME_S, 0.8, 0, false);
  expect(glass.u.uTime.value).toBe(run);
});

test('with reduced motion the drops stand still', () => {
  const glass = newGlass();
  rainFor(glass, 1, 0.8, true);
  expect([glass.u.uSpeed.value, glass.u.uTime.value, glass.u.uPeriod.value]).toEqual([0, 0, 1.8]);
});
