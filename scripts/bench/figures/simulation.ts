// One step of route, car, traffic and police in Node, and the busiest one: with rivals and the helicopter too.
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { laneX, POLICE_TUNING } from '@/track/tuning';
import { startPursuit } from '@/traffic/police/PoliceManager';
import { spawnAt } from '@/traffic/trafficSpawning';
import { installCanvas } from '../../../tests/support/canvas';
import { CrowdedRoad } from '../../../tests/support/crowdedRoad';
import { HeadlessRace } from '../../../tests/support/headlessRace';
import { heliStage } from '../../../tests/support/heliStage';
import { type Figure, type Measure, percentile, timeEach } from '../figure';

/**
 * Two runs of 36,000 steps at 1/60 s, ten minutes of game time each, are timed step by step. The
 * first steps a headless race; the second steps a crowded road and flies the helicopter's stage
 * over it, and reports only its busy steps. Each run gets a generator freshly seeded with 1, so
 * what the first draws cannot shift the second.
 */
const TEN_MINUTES_OF_STEPS = 36_000;
const DT = 1 / 60;
const DENSEST = 1.5;
const BACKUP_Z = 50;

/** The pursuit is kept at full strength and the helicopter in the air; only the steps with a rival as well count. */
function busiestSteps(): Figure[] {
  const road = new CrowdedRoad(DENSEST, true);
  const { player, traffic, police, blitz, rivals } = road;
  const route = new RouteGenerator({ seed: 1, biomes: true, b3: true });
  const { world, director, context } = heliStage({ route, worldDistance: 0, player, traffic, police, blitz });
  const busy: number[] = [];
  const steps = timeEach(TEN_MINUTES_OF_STEPS, (index) => {
    // At most one unit joins per step, so lost units are replaced over the following steps. The
    // count before joining picks the lane: the first comes in at laneX(0), the next at laneX(1).
    if (police.count < POLICE_TUNING.maxUnits) {
      startPursuit(police, spawnAt(traffic, 'police', laneX(police.count), BACKUP_Z, player.speed));
    }
    road.step(DT);
    // The road moves first and hands its distance on, so route and director work with this step's
    // position.
    world.worldDistance = road.distance;
    route.ensure(road.distance);
    director.summon();
    director.update(DT, context);
    // Only the index can be noted here, because the step's time is known after this callback
    // returns.
    if (director.hunting && rivals.active.length > 0) busy.push(index);
  });
  const times = busy.map((index) => steps[index]);
  return [
    { name: 'steps with pursuit, rival and helicopter', value: times.length, unit: '' },
    { name: 'busiest step, median', value: percentile(times, 0.5), unit: 'ms', budget: 0.5 },
    { name: 'busiest step, 99 %', value: percentile(times, 0.99), unit: 'ms', budget: 0.5 },
  ];
}

export default (() => {
  installCanvas();
  const race = new HeadlessRace(1);
  const steps = withRandom(seededRandom(1), () => timeEach(TEN_MINUTES_OF_STEPS, () => race.step(DT)));
  return [
    { name: 'simulation step, median', value: percentile(steps, 0.5), unit: 'ms', budget: 0.3 },
    { name: 'simulation step, 99 %', value: percentile(steps, 0.99), unit: 'ms', budget: 0.3 },
    ...withRandom(seededRandom(1), busiestSteps),
  ];
}) satisfies Measure;
