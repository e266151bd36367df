// The autopilot at the wheel of the real car.
import { expect, test } from 'vitest';
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { updateCar } from '@/player/carPhysics';
import type { DriveInput } from '@/player/input/DriveInput';
import { PlayerCar } from '@/player/PlayerCar';
import { laneX } from '@/track/tuning';
import { PoliceManager, startPursuit, updatePolice } from '@/traffic/police/PoliceManager';
import { TrafficManager, updateTraffic } from '@/traffic/TrafficManager';
import { populate, spawnAt } from '@/traffic/trafficSpawning';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { AutoPilot, drivePilot, resetPilot } from './AutoPilot';

installCanvas();
const DT = 1 / 60;

/**
 * An otherwise empty road with the player in lane 1 at speed 60. The default for `input` is worked
 * out at each call, so the pilot steers every tick unless a caller passes an input, which leaves
 * the pilot unasked.
 */
function road(seed = 1) {
  const car = Object.assign(new PlayerCar(), { x: laneX(1), speed: 60 });
  const traffic = new TrafficManager();
  const pilot = new AutoPilot(seed);
  resetPilot(pilot, car.x);
  function step(live = false, input: DriveInput = drivePilot(pilot, DT, car, traffic.cars)) {
    // Filled up before each tick, so what the nitro used in one tick is not missing in the next.
    car.boost = 1;
    updateCar(car, DT, input, pilot.cruise, true);
    return updateTraffic(traffic, DT, car, 0.35, live);
  }
  return { car, traffic, pilot, step };
}

test('on an empty road it holds its lane against a curve, with the nitro on but for short rests', () => {
  const { car, step } = road();
  car.road.curveDrift = 2;
  let rested = 0;
  // 3600 ticks are one minute, so the rests may take between 1 and 6 of its 60 seconds.
  for (let i = 0; i < 3600; i++) {
    step();
    expect(Math.abs(car.x - laneX(1))).toBeLessThan(0.3);
    if (!car.boosting) rested += DT;
  }
  expect(rested).toBeGreaterThan(1);
  expect(rested).toBeLessThan(6);
});

test.each([
  { closed: [1, 2], ends: 0 },
  { closed: [0, 1], ends: 2 },
  { closed: [0, 1, 2], ends: 3 },
])('with lanes $closed closed it passes in lane $ends, untouched', ({ closed, ends }) => {
  const { traffic, pilot, step } = road();
  const [row] = closed.map((lane) => spawnAt(traffic, 'van', laneX(lane), -170, 22));
  // The vans start level and equally fast, so the first stands for the row; at 10 it is behind the
  // player.
  while (row.z < 10) expect(step().crashWith).toBeNull();
  expect(pilot.lane).toBe(ends);
});

test('a closed road: it names the front car, and cuts the nitro when there is no way out', () => {
  const { traffic, pilot, step } = road();
  // Negative is ahead, so the car in lane 2 is the front one by 2 m.
  const row = [0, 1, 2, 3].map((lane) => spawnAt(traffic, 'sedan', laneX(lane), lane === 2 ? -162 : -160, 22));
  step();
  expect(pilot.wall).toBe(row[2]);
  for (const car of row) car.z = -30;
  step();
  expect(pilot.nitro).toBe(false);
});

/**
 * Has no time limit: the loop ends only with an escape or an arrest.
 */
function pursuitEnds(seed: number, input?: DriveInput) {
  const { car, traffic, step } = road(seed);
  const police = new PoliceManager();
  populate(traffic, 0);
  startPursuit(police, spawnAt(traffic, 'police', laneX(2), 15, 50));
  for (;;) {
    step(true, input);
    const { escaped, busted } = updatePolice(police, DT, car, traffic, 46);
    if (escaped || busted) return escaped ? 'escaped' : 'busted';
  }
}

test.each([1, 2, 3])('pursuit %i: the autopilot escapes, and a driver on the brake does not', (seed) => {
  const slowly = { steer: 0, brake: true, boost: false };
  // Each driver gets a fresh stream from the same seed. The undefined input brings in the default
  // of `step`, which is the autopilot.
  const ends = [undefined, slowly].map((input) => withRandom(seededRandom(seed), () => pursuitEnds(seed, input)));
  expect(ends).toEqual(['escaped', 'busted']);
});
