/*
 * Drives a simulated car with held keys and compares its state with figures worked out by hand. A
 * typical case builds its own car, sets fields on it directly, lets `hold` run the physics and
 * then reads the car back, so the order of the `hold` calls matters: each goes on from where the
 * last one left the car. The closing cases compare whole states and drives instead: a pose put
 * onto a car, and one slalom at several step rates.
 */
import { describe, expect, test } from 'vitest';
import { carAt, hold } from '../../tests/support/driving/bareCar';
import { applyPose, carPose } from './CarPose';
import { crashCar, reviveCar } from './carCrash';
import { resetCar } from './carPhysics';
import { setRunMods } from './carPower';
import { DriftModel } from './drift/DriftModel';
import { Gearbox } from './gears/Gearbox';
import type { DriveInput } from './input/DriveInput';
import { laneLimit, wallCurveFactor } from './wallLimits';

const STEP = 1 / 120;

describe('steering', () => {
  test('a key bites at once, rises at 6 a second and falls at 7; a standing car ignores it', () => {
    const car = carAt(40);
    hold(car, STEP, { steer: 1 });
    // The jump to 0.35 and the first step's rise fall together: 0.35 + 6/120 = 0.4.
    expect(car.steer).toBeCloseTo(0.35 + 6 * STEP);
    hold(car, 0.2, { steer: 1 });
    hold(car, 0.1);
    // The earlier 0.2 s would lift 0.4 to 1.6, so this also proves the stop at 1: 1 − 7 × 0.1 =
    // 0.3.
    expect(car.steer).toBeCloseTo(0.3);
    hold(car, STEP, { steer: -1 });
    // The opposite key drops the 0.3 still held to the right at once, instead of working it off
    // first.
    expect(car.steer).toBeCloseTo(-0.35 - 6 * STEP);

    const standing = carAt(0.9);
    hold(standing, 1, { steer: 1 });
    expect(standing.x).toBe(0);
  });

  test.each([
    { speed: 11, clearance: Infinity, vx: 7.35 },
    { speed: 35.75, clearance: Infinity, vx: 12.075 },
    { speed: 80, clearance: 0.7, vx: 12.075 * 0.625 },
    { speed: 80, clearance: 0, vx: 12.075 * 0.25 },
  ])('full lock at $speed m/s with $clearance m of room moves $vx m/s', ({ speed, clearance, vx }) => {
    const car = carAt(speed);
    car.sideClear.r = clearance;
    // No room on the left must not slow a move to the right; the rows with endless clearance would
    // fail if it did.
    car.sideClear.l = 0;
    hold(car, STEP, { steer: 1, direct: true });
    expect(car.vx).toBeCloseTo(vx, 5);
  });
});

describe('walls', () => {
  test('limits follow the shoulder, and the curve wall the curvature', () => {
    // The limit grows metre for metre with the shoulder at both ends of this list, but from 1 to
    // 1.4 it gains only 0.18. The plus sign turns the text from `toFixed` back into a number.
    expect([0.6, 1, 1.4, 3.4].map((shoulder) => +laneLimit(shoulder).toFixed(3))).toEqual([6.62, 7.02, 7.2, 9.2]);
    expect([1 / 1100, -1 / 330].map(wallCurveFactor)).toEqual([0, 1]);
  });

  test.each([
    { name: 'pressing into it', steer: 1, squeezeDrag: false, scraping: true },
    { name: 'steering away as it closes in', steer: -0.01, squeezeDrag: false, scraping: false },
    { name: 'being squeezed by it', steer: -0.01, squeezeDrag: true, scraping: true },
  ])('$name: scraping is $scraping', ({ steer, squeezeDrag, scraping }) => {
    const car = carAt(40, { walls: true });
    car.x = 7.2;
    // One step with the road as it was, so that the next sees the wall move: a shoulder of 1 puts
    // the limit at 7.02, 0.18 m inside the car's place.
    hold(car, STEP);
    Object.assign(car.road, { shoulderR: 1, squeezeDrag });
    hold(car, STEP, { steer, direct: true }, { target: 0 });
    expect(car).toMatchObject({ x: laneLimit(1), vx: 0, onShoulder: true, scraping });
    // Coasting costs 1.2 m/s each second and scraping 10 more. The target of 0 keeps the throttle
    // from hiding the loss.
    expect(car.speed).toBeCloseTo(40 - (scraping ? 11.2 : 1.2) * STEP, 5);
  });

  test('a wall that closes in drags the car through the whole of a long step', () => {
    const car = carAt(40, { walls: true });
    car.x = 7.2;
    hold(car, STEP);
    Object.assign(car.road, { shoulderR: 1, squeezeDrag: true });
    hold(car, 1 / 30, {}, { target: 0, hz: 30 });
    expect(car.scraping).toBe(true);
    expect(car.speed).toBeCloseTo(40 - 11.2 / 30, 5);
  });

  // The pairs close in on the moment of the hit: about 0.7 s at full curvature, 1.1 s at 0.3. Just
  // below 0.3 even 5 s bring none.
  test.each([
    { wallCurve: 1, seconds: 0.65, wallHit: 0 },
    { wallCurve: 1, seconds: 0.75, wallHit: -1 },
    { wallCurve: 0.3, seconds: 1.05, wallHit: 0 },
    { wallCurve: 0.3, seconds: 1.15, wallHit: -1 },
    { wallCurve: 0.29, seconds: 5, wallHit: 0 },
  ])('leaning $seconds s on a curve wall of $wallCurve gives hit $wallHit', ({ wallCurve, seconds, wallHit }) => {
    const car = carAt(50, { walls: true });
    car.x = -7.2;
    car.road.wallCurve = wallCurve;
    hold(car, seconds, { steer: -1 });
    expect(car.road.wallHit).toBe(wallHit);
    // The curve wall stands up to 0.15 m further in: at 1 the car rests at −7.05, at 0.3 at
    // −7.155.
    expect(car.x).toBeCloseTo(-7.2 + 0.15 * wallCurve);
  });
});

describe('speed', () => {
  test('the brake takes 40 m/s to 11 in 1.1 s and no further, and it beats the nitro', () => {
    const car = carAt(40);
    hold(car, 1.1, { brake: true, boost: true });
    // Braking takes 26 m/s each second: 40 − 26 × 1.1 = 11.4.
    expect(car.speed).toBeCloseTo(11.4);
    hold(car, 2, { brake: true });
    expect(car.speed).toBe(11);
  });

  test('the automatic throttle feathers at the target; the manual one slows when lifted, but not in a slipstream', () => {
    const car = carAt(25);
    hold(car, 6, {}, { target: 46 });
    expect(car).toMatchObject({ speed: 46, pedal: 0.42, throttle: true, topSpeed: 46 });
    car.rules.manualThrottle = true;
    hold(car, 0.5, {}, { target: 46 });
    const lifted = car.speed;
    hold(car, 1, {}, { target: 46 });
    // The half second before lets the lifted pedal settle, so that only steady slowing is
    // measured.
    expect(lifted - car.speed).toBeCloseTo(2.4);
    car.draftSpeed = 52;
    hold(car, 1, { throttle: true }, { target: 46 });
    expect(car.speed).toBe(52);
  });

  test('a manual gearbox left in first holds the car on its limiter', () => {
    const car = carAt(10);
    car.gearbox = new Gearbox(6);
    hold(car, 10, {}, { target: 60 });
    expect(car.speed).toBeCloseTo(22, 1);
  });

  test('run modifiers are capped, junk is ignored, and hyper power multiplies them', () => {
    const car = carAt(0);
    setRunMods(car, { accel: 0.5, cruise: 0, drain: 'x', boostExtra: Number.NaN, brake: 0.2 });
    // Modifiers are extras on top of 1, and the 0.5 asked for `accel` counts as 0.3.
    expect(car.perf).toMatchObject({ accel: 1.3, cruise: 1, drain: 1, boostExtra: 1, brake: 1 });
    car.power.hyper = true;
    expect(car.perf.accel).toBeCloseTo(1.3 * 1.35);
    car.power.perfOn = false;
    setRunMods(car, null);
    // Hyper power is still on here, so `perfOn` must silence it too; otherwise this would be 1.35.
    expect(car.perf.accel).toBe(1);
  });
});

describe('nitro', () => {
  test('it needs more than 0.08 to light, and then burns to the last drop', () => {
    const car = carAt(46);
    car.boost = 0.08;
    hold(car, STEP, { boost: true });
    expect(car.boosting).toBe(false);
    hold(car, 0.25, { boost: true }, { target: 46 });
    expect(car.boosting).toBe(true);
    expect(car.speed).toBeCloseTo(46 + 28 * 0.25);
    // At 0.3 a second, 0.08 lasts about 0.27 s: the burn outlives the 0.25 s above and dies within
    // this 0.1 s.
    hold(car, 0.1, { boost: true });
    expect(car.boosting).toBe(false);
  });

  test('the second bottle takes over and drains at the full rate', () => {
    const car = carAt(46);
    Object.assign(car, { boost: 0, boost2: 0.9 });
    car.rules.dualNitro = true;
    hold(car, 2, { boost: true });
    expect(car.boost2).toBeCloseTo(0.3);
  });

  test('a burnout refills the bottle', () => {
    const car = carAt(11);
    car.rules.burnoutRefill = true;
    hold(car, 1, { boost: true, brake: true });
    // The bottle starts at 0.6, and the brake keeps the held nitro key from draining it.
    expect(car.boost).toBeCloseTo(0.6 + 0.152);
  });
});

test('a crash throws the car away from the hit and stays on the road; revive and reset set it straight', () => {
  const car = carAt(60, { walls: true });
  car.x = -6;
  crashCar(car, 1);
  expect(car.speed).toBe(27);
  // The weakest spin is 4 × 0.6 = 2.4, negative because the hit was on side 1.
  expect(car.tumble.spinVel).toBeLessThanOrEqual(-2.4);
  // A tumbling car may sink 0.3 m past the limit of 7.2; the last digit allows for rounding.
  hold(car, 3, { steer: 1, boost: true }, { afterStep: () => expect(car.x).toBeGreaterThanOrEqual(-7.5001) });
  // Fading at 1.8 a second for 3 s leaves 27 × e^−5.4, about 0.12.
  expect(car.speed).toBeLessThan(0.2);

  const replayed = carAt(0);
  applyPose(replayed, carPose(car), STEP);
  expect(carPose(replayed)).toEqual(carPose(car));

  car.x = -7.5;
  car.road.wallCurve = 1;
  reviveCar(car, 30);
  // The curve wall's limit of 7.05 less the gap of 0.5 m gives 6.55.
  expect(car.root.position.x).toBeCloseTo(-6.55);
  expect(carPose(car)).toMatchObject({ speed: 30, yaw: 0, roll: 0, y: 0 });
  resetCar(car);
  expect(car).toMatchObject({ x: 0, speed: 0, boost: 0.6, crashed: false });
});

test('a replay shows a drifting car where it was seen, whatever the run has left of a drift', () => {
  const car = carAt(45, { driftTyres: true });
  hold(car, 0.6, { steer: 1, boost: true });
  // A drift turns the body about its front axle and so shifts `visual` within `root`; only the sum
  // is the place on screen.
  const seenX = () => car.root.position.x + car.visual.position.x;
  const [seen, pose] = [seenX(), carPose(car)];
  // Without a clear shift, the comparison at the end would prove nothing.
  expect(Math.abs(seen - car.x)).toBeGreaterThan(0.1);
  crashCar(car, 1);
  hold(car, 0.5);
  applyPose(car, pose, STEP);
  expect(seenX()).toBeCloseTo(seen);
});

describe.each([
  { tyres: 'street tyres', driftTyres: false, model: false, withinM: 0.35 },
  { tyres: 'the drift assist', driftTyres: true, model: false, withinM: 0.6 },
  { tyres: 'the tyre model', driftTyres: true, model: true, withinM: 0.6 },
])('with $tyres', ({ driftTyres, model, withinM }) => {
  const SLALOM: [seconds: number, keys: Partial<DriveInput>][] = [
    [1, {}],
    [0.4, { steer: 1 }],
    [0.7, { steer: -1 }],
    [0.5, {}],
    [1, { steer: 1, boost: true }],
    [0.8, { steer: -1, boost: true }],
    [1.5, {}],
    [0.6, { brake: true }],
    [1, {}],
  ];

  function lineAt(hz: number) {
    const car = carAt(40, { driftTyres });
    car.drift2 = model ? new DriftModel() : null;
    let distance = 0;
    // One car drives all legs in order, so each entry holds the distance since the start, and
    // errors of early legs carry into later ones.
    return SLALOM.map(([seconds, keys]) => {
      hold(car, seconds, keys, { hz, target: 50, afterStep: (dt) => (distance += car.speed * dt) });
      return { x: car.x, distance };
    });
  }

  test.each([30, 60])('%i steps a second drive nearly the line of 120', (hz) => {
    const reference = lineAt(120);
    lineAt(hz).forEach(({ x, distance }, index) => {
      expect(Math.abs(x - reference[index].x)).toBeLessThan(withinM);
      // The allowance grows with the way driven: 4 m after 400 m.
      expect(Math.abs(distance / reference[index].distance - 1)).toBeLessThan(0.01);
    });
  });
});
