import { expect, test } from 'vitest';
import { keysOf } from '@/base/fields';
import { lerp } from '@/base/maths';
import { normalizePerf, STOCK_PERF } from '@/cars/upgrades/carPerf';
import { updateCar } from '@/player/carPhysics';
import { setUpgrades } from '@/player/carPower';
import { DRAFT_TUNING, distanceRamp, PLAYER_CAR_TUNING, rankedRamp } from '@/track/tuning';
import { carAt } from '../../tests/support/driving/bareCar';
import { FastestCar } from './fastestCar';

const best = { motor: 5, ind: 5, tank: 5, brakes: 5, susp: 5, tire: 'slick', tireOwn: ['slick'] };
const CARS = {
  stock: { perf: STOCK_PERF, hyper: false },
  turbo: { perf: normalizePerf({ ...best, type: 'turbo', aspOwn: ['turbo'] }), hyper: false },
  supercharged: { perf: normalizePerf({ ...best, type: 'sc', aspOwn: ['sc'] }), hyper: false },
  hyper: { perf: normalizePerf({ ...best, type: 'turbo', aspOwn: ['turbo'] }), hyper: true },
};
const LINES = [402, 1000, 3000, 5000];

/**
 * The game's own car on an empty road without a limit, with endless nitro and always in a slipstream. Answers by which
 * shares the imaginary one leads at the lines.
 */
function leads(
  { perf, hyper }: (typeof CARS)['stock'],
  rampAt: typeof distanceRamp,
  framesPerSecond: number,
): number[] {
  const car = carAt(PLAYER_CAR_TUNING.rollingStart);
  car.power.hyper = hyper;
  car.rules.infiniteBoost = true;
  setUpgrades(car, perf);
  const { cruiseStart, cruiseEnd, noLimitExtra, boostExtra } = PLAYER_CAR_TUNING;
  const fastest = new FastestCar(car.perf, rampAt);
  const input = { steer: 0, brake: false, boost: true };
  const found: number[] = [];
  for (let metres = 0; found.length < LINES.length; metres += car.speed / framesPerSecond) {
    if (metres >= LINES[found.length]) found.push(fastest.d / metres - 1);
    const target = lerp(cruiseStart, cruiseEnd, rampAt(metres)) + noLimitExtra;
    car.draftSpeed = target * car.perf.cruise + boostExtra * car.perf.boostExtra + DRAFT_TUNING.maxOver;
    updateCar(car, 1 / framesPerSecond, input, target, true);
    fastest.driveFor(1 / framesPerSecond);
  }
  return found;
}

test.each(keysOf(CARS))(
  'no %s car gets away from the imaginary one, on whatever device, nor falls far behind',
  (car) => {
    for (const rampAt of [distanceRamp, (metres: number) => rankedRamp(metres, 5000)]) {
      for (const framesPerSecond of [30, 60, 120]) {
        const found = leads(CARS[car], rampAt, framesPerSecond);
        expect(Math.min(...found)).toBeGreaterThan(0);
        expect(Math.max(...found)).toBeLessThan(0.09);
      }
    }
  },
);
