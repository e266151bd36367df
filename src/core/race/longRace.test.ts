/*
 * Steps a headless race through thirty simulated minutes at 60 steps a second, then checks what
 * built up on the way. The same seeded generator serves for building the race and for stepping it,
 * so both draw from one sequence.
 */
import { expect, test } from 'vitest';
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { installCanvas } from '../../../tests/support/canvas';
import { HeadlessRace } from '../../../tests/support/headlessRace';

const DT = 1 / 60;
const STEPS_A_MINUTE = 3600;

installCanvas();

test('half an hour of racing: every number stays a number, the car on the road, and no list keeps growing', () => {
  const random = seededRandom(7);
  const race = withRandom(random, () => new HeadlessRace(7));
  const { player, traffic, police, route } = race;
  const carsKept: number[] = [];
  let strays = 0;
  withRandom(random, () => {
    for (let minute = 0; minute < 30; minute++) {
      for (let step = 0; step < STEPS_A_MINUTE; step++) {
        race.step(DT);
        // A NaN or an infinity in one term survives the addition, so a single test covers every
        // car.
        const sum = traffic.cars.reduce((total, car) => total + car.x + car.z + car.speed, police.bust + player.boost);
        // Written as a negated `<` so that a NaN position counts as a stray too.
        if (!Number.isFinite(sum + player.speed) || !(Math.abs(player.x) < 12)) strays++;
      }
      carsKept.push(traffic.cars.length + [...traffic.pool.values()].flat().length);
    }
  });

  expect(strays).toBe(0);
  expect(race.distance).toBeGreaterThan(40_000);
  expect(race.pursuits).toBeGreaterThan(3);
  // Compares the counts after 30 minutes and after 10.
  expect(carsKept[29]).toBeLessThan(1.5 * carsKept[9]);
  // The route remembers the road behind, a few segments to the kilometre, and is never far ahead.
  expect(route.cursor - race.distance).toBeLessThan(40_000);
});
