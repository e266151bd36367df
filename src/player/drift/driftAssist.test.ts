// @vitest-environment happy-dom
import { describe, expect, test } from 'vitest';
import { carAt, hold } from '../../../tests/support/driving/bareCar';
import { crashCar, reviveCar } from '../carCrash';
import { DriftMeter } from './DriftMeter';
import { DriftSway } from './DriftSway';
import { driftK, driftYawRate } from './driftAssist';

/**
 * Full steering and nitro together, which is what arms the drift; the positive steer swings `yawP`
 * negative.
 */
const DRIFT = { steer: 1, boost: true };

function driftCar(speed = 60) {
  const car = carAt(speed, { driftTyres: true });
  car.rules.infiniteBoost = true;
  return car;
}

describe('the drift assist', () => {
  // Speeds are in m/s, so 67 is 241.2 km/h, just past the arming limit. Each row builds its own
  // car, so no drift state carries over between rows.
  test.each([
    { name: 'steering under nitro', car: driftCar(), before: 0, steer: 1, k: 1 },
    { name: 'street tyres', car: carAt(60), before: 0, steer: 1, k: 0 },
    { name: 'nitro lit above 240 km/h', car: driftCar(67), before: 0, steer: 1, k: 0 },
    { name: 'too little steering', car: driftCar(), before: 0, steer: 0.3, k: 0 },
    { name: 'steering too late', car: driftCar(), before: 1.1, steer: 1, k: 0 },
  ])('$name gives strength $k', ({ car, before, steer, k }) => {
    // The nitro stays lit across both holds, so `nitroT` runs on: after 1.1 s the arming window
    // has closed before the steering begins.
    hold(car, before, { boost: true });
    hold(car, 0.3, { steer, boost: true });
    expect(driftK(car)).toBe(k);
    expect(driftYawRate(car) !== 0).toBe(k === 1);
  });

  test.each([
    { speed: 25, angle: 0.06 },
    { speed: 62, angle: 0.6 },
  ])('at $speed m/s the slide settles at $angle rad and overshoots by at most 0.06', ({ speed, angle }) => {
    const car = driftCar(speed);
    // The angle limit depends on speed, so the speed is pinned; the extra 0.0001 is room for
    // rounding.
    const afterStep = () => {
      car.speed = speed;
      expect(-car.driftAssist.yawP).toBeLessThanOrEqual(angle + 0.0601);
    };
    hold(car, 4, DRIFT, { afterStep });
    expect(car.visual.rotation.y).toBeCloseTo(-angle);
    expect(car.vx).toBeGreaterThan(9);
  });

  test('it fades over 1.3 s, a flick of the brake keeps it, and in the end the body stands straight', () => {
    const car = driftCar();
    hold(car, 1, DRIFT);
    // A brake held for less than `flickMax` keeps refilling `driftLeft`, so the fade starts only
    // at the next hold: 0.65 s of 1.3 s leaves 0.5.
    hold(car, 0.35, { steer: 1, brake: true });
    expect(driftK(car)).toBe(1);
    hold(car, 0.65);
    expect(driftK(car)).toBeCloseTo(0.5);
    hold(car, 8);
    expect(car.body.driftOn).toBe(false);
    expect(car.visual.position.length()).toBe(0);
  });

  test('a long slide earns 0.3 of a bottle, paid at 0.2 a second after the burn; a crash loses the rest', () => {
    const car = driftCar();
    hold(car, 2, DRIFT, { target: 50 });
    // Nothing is earned until `driftTime` reaches `scoreMin`; after that `scoreCap` stops the bank
    // at 0.3.
    expect(car.driftAssist.driftBank).toBe(0);
    hold(car, 5, DRIFT, { target: 50 });
    expect(car.driftAssist.driftBank).toBeCloseTo(0.3);
    // With the bottle emptied first, one second pays in 0.2 and leaves 0.1 in the bank for the
    // crash to take.
    car.boost = 0;
    hold(car, 1);
    expect(car.boost).toBeCloseTo(0.2 + 0.012);
    crashCar(car, 1);
    expect(car.driftAssist.driftBank).toBe(0);
  });

  test('a car that is revived with the nitro still held can drift again', () => {
    const car = driftCar();
    hold(car, 2, DRIFT);
    crashCar(car, 1);
    reviveCar(car, 60);
    // This works only if the crash clears `nitroWas`: the held nitro then counts as newly lit and
    // opens a fresh arming window.
    hold(car, 0.3, DRIFT);
    expect(driftK(car)).toBe(1);
  });
});

test('the meter counts seconds, then nitro, and goes a second after the bank is empty', () => {
  const meter = new DriftMeter();
  const car = driftCar();
  // Each call also advances the meter, so the times must rise.
  const shown = (nowMs: number) => {
    meter.update(car, nowMs);
    const element = document.querySelector('.drift-hud');
    return `${element?.className}: ${element?.textContent}`;
  };
  hold(car, 0.1, DRIFT);
  car.driftAssist.driftTime = 1.3;
  expect(shown(0)).toBe('drift-hud on: DRIFT 1,3 s');
  Object.assign(car.driftAssist, { driftTime: 0, driftEarned: 0.12, driftBank: 0.12 });
  car.boosting = false;
  expect(shown(100)).toBe('drift-hud on earn paying: DRIFT +12%');
  car.driftAssist.driftBank = 0;
  // The second runs from 100, the last update that still found nitro in the bank.
  expect(shown(1099)).toContain(' on');
  expect(shown(1100)).not.toContain(' on');
});

describe('the body sway', () => {
  const run = (seconds: number, step: (dt: number) => number) =>
    Array.from({ length: seconds * 100 }, () => step(0.01));

  test('a slide settles at its angle, never leans against the motion, and swings through when let go', () => {
    const sway = new DriftSway();
    expect(run(6, (dt) => sway.update(dt, 70, 10, 10, false)).at(-1)).toBeCloseTo(-0.6);
    expect(Math.max(...run(3, (dt) => sway.update(dt, 70, 0, 0, false, 0)))).toBeGreaterThan(0.1);
    run(3, (dt) => sway.update(dt, 70, 10, 10, false));
    // The body starts near −0.6, but `keepWithSlide` brings it to −0.03 on the first reversed
    // step.
    expect(Math.min(...run(1, (dt) => sway.update(dt, 70, -10, -10, false)))).toBeCloseTo(-0.03);
  });

  test('the one-off sway peaks at 0.208 rad and lasts 1.4 s', () => {
    const sway = new DriftSway();
    sway.sway();
    const angles = run(2, (dt) => sway.extra(dt, 70, 0, false));
    expect(Math.max(...angles)).toBeCloseTo(0.208, 3);
    // The angle is exactly 0 once the sway ends, at about the 140th step; a precision of −0.5
    // allows about 1.58 either way, so rounding in the summed time does no harm.
    expect(angles.indexOf(0)).toBeCloseTo(139.5, -0.5);
  });
});
