/*
 * Races a scripted driver through live traffic and police for twenty minutes of game time, once
 * for each row of the table, and holds the tallies against limits. In `race` a tick moves the
 * driver first, then the traffic, then the police, and measures last, so the counts see the tick's
 * finished state. `roadIsClosed` judges the road by its own geometry instead of asking the wall
 * rules. A seed repeats its race as long as only the race itself draws from the seeded stream.
 */
import { expect, test } from 'vitest';
import { lerp } from '@/base/maths';
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { plainPaintMat } from '@/cars/paint/carMaterials';
import { makeTrafficCar } from '@/cars/traffic/trafficCars';
import { distanceRamp, LANE_COUNT, PLAYER_CAR_TUNING } from '@/track/tuning';
import { dodge, testDriver } from '../../tests/support/driving/highway';
import { TRAFFIC_PAINTS } from './looks/trafficPaints';
import type { TrafficCarFactory, TrafficVehicle } from './looks/trafficTypes';
import { bumpPolice, PoliceManager, patrolRoad, resetPolice, updatePolice } from './police/PoliceManager';
import { animateTraffic, TrafficManager, updateTraffic } from './TrafficManager';
import { populate } from './trafficSpawning';

const DT = 1 / 30;
const MINUTES = 20;

/** Whether some stretch ahead, as long as the player's car, meets a civilian in every lane. */
function roadIsClosed(cars: readonly TrafficVehicle[]): boolean {
  const ahead = cars.filter((car) => car.z < 0 && !car.controlled);
  return ahead.some((first) => {
    // Puts the stretch right behind this car, overlapping it by one centimetre. A car of 4 m at
    // -50 and a player of 4.4 m give -45.81, which is 4.19 away and just under the limit of 4.2.
    // Trying this spot for each car is enough: a stretch that meets all lanes can slide back until
    // it is about to lose its first car.
    const z = first.z + (first.build.length + PLAYER_CAR_TUNING.length) / 2 - 0.01;
    const there = ahead.filter((car) => Math.abs(car.z - z) < (car.build.length + PLAYER_CAR_TUNING.length) / 2);
    return new Set(there.map((car) => car.lane)).size === LANE_COUNT;
  });
}

// New meshes and materials draw their ids from Math.random. Kept out of the seeded stream, they cannot change the race.
const unseeded = Math.random;
const makeCarAside: TrafficCarFactory = (...order) => withRandom(unseeded, () => makeTrafficCar(...order));
// `refreshModel` asks for these materials in the middle of a race, so each paint is asked for once
// here, outside the seeded stream.
for (const paint of TRAFFIC_PAINTS) plainPaintMat(paint);

function race(densityScale: number, slowTrucks: boolean) {
  const traffic = Object.assign(new TrafficManager(makeCarAside), { densityScale, slowTrucks });
  const police = new PoliceManager();
  const player = testDriver();
  const roles = new Set<string>();
  const seen = {
    closedFor: 0,
    closedInAll: 0,
    mostCars: 0,
    pursuits: 0,
    laneChanges: 0,
    strays: 0,
    notNumbers: 0,
    rammed: 0,
  };
  let distance = 0;
  let closed = 0;
  populate(traffic, 0);
  resetPolice(police);

  // 1200 seconds at 30 ticks a second make 36000 ticks.
  for (let tick = 0; tick < (MINUTES * 60) / DT; tick++) {
    const time = tick * DT;
    const progress = distanceRamp(distance);
    const cruise = lerp(PLAYER_CAR_TUNING.cruiseStart, PLAYER_CAR_TUNING.cruiseEnd, progress);
    // The nitro burns for the last 3 of every 23 seconds, and the headlights flash for the last of
    // every 7.
    player.boosting = time % 23 > 20;
    player.lights.flashing = time % 7 > 6;
    const xBefore = player.x;
    // Boxed in by slow cars, a driver now and then drops back to get around them.
    const dropsBack = player.speed < 22 && time % 30 < 3;
    const wanted = cruise + (player.boosting ? PLAYER_CAR_TUNING.boostExtra : 0);
    dodge(player, traffic.cars, dropsBack ? 6 : wanted, DT);
    distance += player.speed * DT;

    animateTraffic(traffic, time, DT);
    const { crashWith } = updateTraffic(traffic, DT, player, progress, true);
    // A crash with a civilian has no effect here, so the race goes on for its full time.
    if (crashWith?.kind === 'police') {
      const cutIn = crashWith.build.group.rotation.y !== 0 && Math.abs(crashWith.z) < 3;
      // The player held its line while a turned police car was beside it, so the police car drove
      // into the player.
      if (cutIn && player.x === xBefore) seen.rammed++;
      bumpPolice(police, player, crashWith);
    }
    const events = updatePolice(police, DT, player, traffic, cruise);
    patrolRoad(police, DT, player, traffic, progress);
    // Without an arrest the police still start afresh every 9000 ticks, which is five minutes.
    if (events.busted || tick % 9000 === 8999) resetPolice(police);

    closed = roadIsClosed(traffic.cars) ? closed + DT : 0;
    if (closed > 0) seen.closedInAll += DT;
    seen.closedFor = Math.max(seen.closedFor, closed);
    seen.mostCars = Math.max(seen.mostCars, traffic.cars.length);
    if (events.triggered) seen.pursuits++;
    for (const unit of police.units) roles.add(unit.phase);
    for (const car of traffic.cars) {
      // `t` is 0 only as the move begins, so a change counts once, and one dropped while
      // signalling not at all.
      if (car.laneChange?.phase === 'move' && car.laneChange.t === 0) seen.laneChanges++;
      // Catches both a controlled car that no unit holds and a unit's car that is not controlled.
      if (car.controlled !== police.units.some((unit) => unit.car === car)) seen.strays++;
      // One NaN or infinity among the four spoils the whole sum, so a single check covers them.
      if (!Number.isFinite(car.x + car.z + car.speed + car.build.group.rotation.y)) seen.notNumbers++;
    }
  }
  // Cars on the road and in the pool together, so records that pile up in either show.
  const records = traffic.cars.length + [...traffic.pool.values()].flat().length;
  return { ...seen, records, roles: roles.size, traffic };
}

test.each([
  { seed: 1, densityScale: 1, slowTrucks: false },
  { seed: 2, densityScale: 1, slowTrucks: true },
  { seed: 3, densityScale: 1.5, slowTrucks: false },
  { seed: 4, densityScale: 1.5, slowTrucks: true },
])('twenty minutes of racing: seed $seed, density $densityScale', ({ seed, densityScale, slowTrucks }) => {
  const { traffic, ...run } = withRandom(seededRandom(seed), () => race(densityScale, slowTrucks));
  expect(run).toMatchObject({ strays: 0, notNumbers: 0, rammed: 0, roles: 7 });
  // Without the wall rules these races spend 30 to 150 seconds with the road closed somewhere ahead.
  expect(run.closedInAll).toBeLessThan(20);
  expect(run.closedFor).toBeLessThan(4);
  expect(run.pursuits).toBeGreaterThan(4);
  expect(run.laneChanges).toBeGreaterThan(30);
  expect(run.mostCars).toBeLessThan(40);
  expect(run.records).toBeLessThan(90);
  // A car that left the road must also be gone from the sorted list and from the scene.
  expect([traffic.frontToBack.length, traffic.group.children.length]).toEqual([
    traffic.cars.length,
    traffic.cars.length,
  ]);
});
