/*
 * Checks the drift model at two levels: bare, with hand-filled frames passed to `stepDriftModel`,
 * and mounted on a car that `hold` drives with given keys for given seconds. `rig` builds a new
 * car and model for each use, so no state leaks between cases, and it renders events as strings in
 * the order they were emitted. Some cases write straight into the chain or the motion to start
 * with points in hand or deep in a slide. Many expected numbers follow from the tuning, so a
 * retuned value can fail a case while the logic is unchanged.
 */
import { describe, expect, test } from 'vitest';
import { STOCK_PERF } from '@/cars/upgrades/carPerf';
import { carAt, hold } from '../../../tests/support/driving/bareCar';
import { crashCar } from '../carCrash';
import type { DriveInput } from '../input/DriveInput';
import { DriftModel, DriftModelFrame, driftSmoke, driftSqueal, stepDriftModel } from './DriftModel';
import { armDriftModel, driftAssistFor, driftScore, driftSpinning } from './driftArming';
import { DEG, DRIFT_MODEL_TUNING, tyreCurve, wrapAngleOnce } from './driftModelTuning';
import { CHAIN_PHASE } from './model/driftChain';

const DRIFT = { steer: 1, boost: true };

/**
 * The model is mounted directly, without `armDriftModel`. The steering assist is off, so that a
 * small side clearance does not weaken the steering in `assistedSteer`. `events` reads the list
 * anew at each call.
 */
function rig(speed = 45, device: Parameters<typeof driftAssistFor>[0] = 'teclado') {
  const car = carAt(speed, { driftTyres: true });
  const model = new DriftModel();
  model.assist = driftAssistFor(device);
  car.drift2 = model;
  car.rules.infiniteBoost = true;
  car.rules.assist = false;
  const events = () => model.events.map(({ kind, value }) => `${kind} ${value}`);
  return { car, model, events };
}

test('a tyre grips most at its peak and keeps its plateau; angles wrap into (−π, π]', () => {
  // The samples run from no slip over the peak at 8° to the plateau; 0.975 lies halfway between
  // 1.1 and 0.85. The unary plus turns the rounded text back into a number.
  const grip = [0, 4, 8, 16.5, 40].map(
    (degrees) => +tyreCurve(degrees * DEG, DRIFT_MODEL_TUNING.pneuFrente).toFixed(3),
  );
  expect(grip).toEqual([0, 0.825, 1.1, 0.975, 0.85]);
  expect([Math.PI, -Math.PI].map(wrapAngleOnce)).toEqual([Math.PI, Math.PI]);
});

test('a step of no time changes nothing and pays nothing', () => {
  const model = new DriftModel();
  model.chain.bank = 0.2;
  // The frame's `dt` is still its default of 0. The handbrake and the filled bank are there so
  // that a wrongly started slide or payout would show.
  expect(stepDriftModel(model, Object.assign(new DriftModelFrame(), { speed: 40, handbrake: true }))).toBe(40);
  expect(model).toMatchObject({ pay: 0, engaged: false });
});

describe('the slide', () => {
  // Each entry in `keys` is held for a quarter of a second, one after the other. Brake and
  // steering together start a slide, but the same pair after half a second of plain braking does
  // not.
  test.each<[name: string, speed: number, keys: Partial<DriveInput>[], engaged: boolean]>([
    ['steering alone', 45, [{ steer: 1 }], false],
    ['nitro and steering', 45, [DRIFT], true],
    ['the handbrake', 45, [{ handbrake: true }], true],
    ['the handbrake at a crawl', 13, [{ handbrake: true }], false],
    ['a stab of the brake', 45, [{ steer: 1, brake: true }], true],
    ['steering late into a long braking', 60, [{ brake: true }, { brake: true }, { steer: 1, brake: true }], false],
    ['a flick', 45, [{ steer: 1 }, { steer: -1 }], true],
  ])('%s at %i m/s', (_name, speed, keys, engaged) => {
    const { car, model } = rig(speed);
    for (const held of keys) hold(car, 0.25, held);
    expect(model.engaged).toBe(engaged);
  });

  // The expected limit shrinks by a factor of 0.6 with each neighbour: 40, then 24, then 14.4.
  test.each([
    { name: 'in the open', side: Infinity, wallGap: Infinity, limit: 40 },
    { name: 'beside a car', side: 1, wallGap: Infinity, limit: 24 },
    { name: 'between a car and the wall', side: 1, wallGap: 1, limit: 14.4 },
  ])('with touch assist, $name, it stays within 2° of $limit°', ({ side, wallGap, limit }) => {
    const model = new DriftModel();
    const frame = Object.assign(new DriftModelFrame(), {
      dt: 0.05,
      speed: 45,
      speed0: 45,
      steer: 1,
      sideL: side,
      wallGap,
    });
    frame.boosting = frame.handbrake = true;
    // The returned speed is not fed back, so the model sees a steady 45 for 5 s. `&&` passes the
    // angle on because that speed is not 0.
    const angles = Array.from({ length: 100 }, () => stepDriftModel(model, frame) && model.angleDeg);
    // The lower bound proves that the slide really gets near its limit; a model that never slid
    // would pass the upper one alone.
    expect(Math.max(...angles)).toBeGreaterThan(0.75 * limit);
    expect(Math.max(...angles)).toBeLessThanOrEqual(limit + 2.0001);
  });

  test('steering right slides the car right with its nose in, smoking; letting go straightens it', () => {
    const { car, model } = rig();
    hold(car, 2, DRIFT, { target: 45 });
    expect(car.vx).toBeGreaterThan(3);
    // Heading is positive to the left, so a nose turned right gives a negative angle.
    expect(car.visual.rotation.y).toBeLessThan(-20 * DEG);
    expect(Math.min(driftSmoke(model, car.speed), driftSqueal(model, car.speed))).toBeGreaterThan(0.5);
    hold(car, 2);
    expect([model.engaged, car.body.driftOn, driftSmoke(model, car.speed)]).toEqual([false, false, 0]);
  });

  test('with a wheel, a slide past 90° spins out: the chain and 30 % of the speed are lost', () => {
    const { car, model, events } = rig(45, 'volante');
    hold(car, 0.3, { steer: 0.5, boost: true, direct: true });
    Object.assign(model.chain, { phase: CHAIN_PHASE.drifting, points: 480 });
    // Puts the slide past the spin-out angle at once. The step that follows is very short, so
    // nearly all the speed it loses is the spin-out's own share: 45 becomes about 31.5.
    model.motion.beta = 95 * DEG;
    const before = car.speed;
    hold(car, 1 / 120, { steer: 0.5, direct: true });
    // `spinOut` emits its own event before it drops the chain, which fixes this order.
    expect(events()).toEqual(['spin 0', 'lost 480']);
    expect(car.speed / before).toBeCloseTo(0.7);
    expect(model.chain.points).toBe(0);
  });
});

describe('the score', () => {
  function driftFor(seconds: number) {
    const drive = rig();
    // Counts by the chain's own clock, since holding the keys takes a moment to become a drift. If
    // no drift ever started, this loop would not end.
    while (drive.model.chain.driftT < seconds) hold(drive.car, 1 / 120, DRIFT, { target: 45 });
    return drive;
  }

  test.each([
    { seconds: 0.6, exits: [], boost: 0 },
    { seconds: 3.2, exits: ['exit 2'], boost: 1.2 },
    { seconds: 5, exits: ['exit 3'], boost: 2 },
  ])('a drift of $seconds s earns $boost s of exit boost', ({ seconds, exits, boost }) => {
    const { car, model, events } = driftFor(seconds);
    while (model.drifting) hold(car, 1 / 120);
    expect(events()).toEqual(exits);
    // The loop above ends on the very step in which the drift does, before `applyExitBoost` has
    // used up any of the time, so the value can be compared exactly.
    expect(model.chain.boostLeft).toBe(boost);
  });

  test('4.1 s and one graze make the multiplier 4, and it stops at 5', () => {
    const { car, model, events } = driftFor(4.1);
    car.sideClear.r = 1.4;
    hold(car, 0.1, DRIFT);
    expect([model.chain.mult, ...events()]).toEqual([4, 'side 750']);
    hold(car, 6, DRIFT);
    expect(model.chain.mult).toBe(5);
    crashCar(car, 1);
    // Only the event's kind is compared, as the points lost depend on the whole run. With `true`,
    // `driftScore` also counts points that are not saved yet.
    expect([events().at(-1)?.split(' ')[0], driftScore(car, true)]).toEqual(['lost', 0]);
  });

  test.each([
    { points: 1200, nitro: 0.12 },
    { points: 9000, nitro: 0.35 },
  ])('$points points are saved after 3.5 s and pay $nitro at 0.2 a second, nitro off', ({ points, nitro }) => {
    // At 1200 points the bank gets 0.12, a ten-thousandth per point; 9000 would give 0.9 but stops
    // at 0.35. Holding nitro keeps the bank from paying out while it is measured.
    const { car, model } = rig();
    Object.assign(model.chain, { phase: CHAIN_PHASE.chaining, points });
    hold(car, 3.4, { boost: true });
    expect([driftScore(car), driftScore(car, true)]).toEqual([0, points]);
    hold(car, 1, { boost: true });
    expect([driftScore(car), model.chain.best]).toEqual([points, points]);
    expect(model.chain.bank).toBeCloseTo(nitro);
    // Emptied so that the refill shows by itself: half a second at 0.2 makes up the 0.1.
    car.boost = 0;
    hold(car, 0.5);
    expect(car.boost).toBeCloseTo(0.1 + 0.006);
  });
});

describe('the 360', () => {
  function doubleTap(car: ReturnType<typeof rig>['car'], steer = 1) {
    // Press, release and press again within 0.15 s. Direct steering reaches the wanted lock at
    // once, where a ramp could still be short of it.
    for (const handbrake of [true, false, true]) hold(car, 0.05, { steer, handbrake, direct: true });
  }

  // Each case misses one condition only: full lock but too slow, or fast enough with too little
  // lock.
  test.each([
    { speed: 24, steer: 1 },
    { speed: 45, steer: 0.8 },
  ])('does not start at $speed m/s with steer $steer', ({ speed, steer }) => {
    const { car } = rig(speed);
    doubleTap(car, steer);
    expect(driftSpinning(car)).toBe(false);
  });

  test('turns once without a jump, pays 300, locks the handbrake and needs 11 s to come back', () => {
    const { car, model, events } = rig();
    doubleTap(car);
    let turned = car.body.yaw;
    let yaw = car.body.yaw;
    const afterStep = () => {
      // Adding up wrapped changes lets the sum reach a whole turn even if the yaw itself jumps by
      // 2π; the bound of 0.15 rad per step catches a visible snap.
      const change = wrapAngleOnce(car.body.yaw - yaw);
      expect(Math.abs(change)).toBeLessThan(0.15);
      turned += change;
      yaw = car.body.yaw;
    };
    hold(car, 2.2, { handbrake: true }, { afterStep });
    expect(turned).toBeCloseTo(-2 * Math.PI, 1);
    // The handbrake was held all through the turn and after it, yet no new slide has begun.
    expect([model.engaged, ...events()]).toEqual([false, 'giro360 300']);

    hold(car, 8, {}, { target: 45 });
    doubleTap(car);
    // About 10 s after the first spin the same taps give only an ordinary slide. Two seconds later
    // the wait is over, and brake, nitro and opposite steering held together start a spin as well.
    expect([model.engaged, model.spin360]).toEqual([true, false]);
    hold(car, 2, {}, { target: 45 });
    hold(car, 0.45, { steer: -1, brake: true, boost: true });
    expect(model.spin360).toBe(true);
  });
});

test('arming needs the switch, unless the run forces it and lends drift tyres', () => {
  const { car } = rig();
  const input = { handbrakeOn: true };
  // `armDriftModel` writes to `input` as well as to the car. `toBe` asks for the very same object,
  // so nothing is copied when no tyres are lent.
  expect(armDriftModel(car, input, false, STOCK_PERF)).toBe(STOCK_PERF);
  expect([car.drift2, input.handbrakeOn, driftScore(car)]).toEqual([null, false, 0]);
  const lent = armDriftModel(car, input, false, STOCK_PERF, true);
  expect([lent.tire, lent.tireOwn, input.handbrakeOn]).toEqual(['drift', ['drift'], true]);
  // A car already on drift tyres gets its own record back instead of having them lent twice.
  expect(armDriftModel(car, input, false, lent, true)).toBe(lent);
});
