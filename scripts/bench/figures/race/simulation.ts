// One step of all that shares the road, in Node, and the busiest one: a full pursuit, a rival and the helicopter,
// with both recorders watching the driver.
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { DrivingView } from '@/core/race/DrivingView';
import { PlayerCar } from '@/player/PlayerCar';
import { SkillRecorder } from '@/player/recorders/SkillRecorder';
import { StyleRecorder } from '@/player/recorders/StyleRecorder';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { laneX, POLICE_TUNING } from '@/track/tuning';
import { startPursuit } from '@/traffic/police/PoliceManager';
import { spawnAt } from '@/traffic/trafficSpawning';
import { CrowdedRoad } from '../../../../tests/support/driving/crowdedRoad';
import { heliStage } from '../../../../tests/support/driving/heliStage';
import { installCanvas } from '../../../../tests/support/standIns/canvas';
import { type Figure, type Measure, percentile, timeEach } from '../../figure';

const TEN_MINUTES_OF_STEPS = 36_000;
const DT = 1 / 60;
const DENSEST = 1.5;
const BACKUP_Z = 50;

/** Each in its costlier variant. Answers their share of a step. */
function bothRecorders(road: CrowdedRoad, route: RouteGenerator): () => void {
  const { traffic } = road;
  const player = new PlayerCar();
  // One object for the whole run, changed in place: `ahead` closes over it and so looks from the
  // current distance.
  const race = { player, traffic, route, run: road, tick: { dt: DT }, worldDistance: 0 };
  const view = new DrivingView();
  const ahead = (x: number) => view.carAhead(race, x);
  const style = new StyleRecorder('recorde', 0, 0, { bio: () => route.segmentAt(road.distance).type, ahead, pc: 1 });
  const skill = new SkillRecorder({ modo: 'recorde', carro: 'aero', perfCruise: 1, fino: true }, 0, 0);
  return () => {
    // Distance, position and speed are copied before `view.sample` gets them; otherwise it would
    // be handed those of the step before. Both recorders share the one sample.
    race.worldDistance = road.distance;
    player.x = road.player.x;
    player.speed = road.player.speed;
    const now = view.sample(race, traffic.result.nearMisses.length);
    style.frame(now);
    skill.frame(now, view.carsAround(race), []);
  };
}

/** The pursuit is kept at full strength and the helicopter in the air; only the steps with a rival as well count. */
function busiestSteps(): Figure[] {
  const road = new CrowdedRoad(DENSEST, true);
  const { player, traffic, police, blitz, rivals } = road;
  const route = new RouteGenerator({ seed: 1, biomes: true, b3: true });
  // The stage gets the road's own player, traffic and police, so their changes reach it by
  // themselves. `worldDistance` is a number and has to be written again after each step.
  const { world, director, context } = heliStage({ route, worldDistance: 0, player, traffic, police, blitz });
  const record = bothRecorders(road, route);
  // Indices, because a step's own time is not known until it has ended; they pick the times
  // afterwards.
  const busy: number[] = [];
  const steps = timeEach(TEN_MINUTES_OF_STEPS, (index) => {
    // Starts at most one unit a step, so a pursuit that lost several fills up over as many steps.
    // The count also picks the lane. This work is part of the timed step.
    if (police.count < POLICE_TUNING.maxUnits) {
      startPursuit(police, spawnAt(traffic, 'police', laneX(police.count), BACKUP_Z, player.speed));
    }
    road.step(DT);
    world.worldDistance = road.distance;
    // The route is extended to the new distance before the recorders run: the style recorder's
    // `bio` looks up the segment at `road.distance`.
    route.ensure(road.distance);
    director.summon();
    director.update(DT, context);
    record();
    if (director.hunting && rivals.active.length > 0) busy.push(index);
  });
  // With busy steps 3 and 7, only steps[3] and steps[7] remain. Their number is reported too, as
  // it tells how much the percentiles rest on.
  const times = busy.map((index) => steps[index]);
  return [
    { name: 'steps with pursuit, rival and helicopter', value: times.length, unit: '' },
    { name: 'busiest step, median', value: percentile(times, 0.5), unit: 'ms', budget: 0.5 },
    { name: 'busiest step, 99 %', value: percentile(times, 0.99), unit: 'ms', budget: 0.5 },
  ];
}

export default (() => {
  installCanvas();
  // Built before the timing starts and under a generator of its own, so the timed steps draw from
  // a fresh seed 1 however many draws the building took.
  const road = withRandom(seededRandom(1), () => new CrowdedRoad(1, false));
  const steps = withRandom(seededRandom(1), () => timeEach(TEN_MINUTES_OF_STEPS, () => road.step(DT)));
  return [
    { name: 'traffic step, median', value: percentile(steps, 0.5), unit: 'ms', budget: 0.3 },
    { name: 'traffic step, 99 %', value: percentile(steps, 0.99), unit: 'ms', budget: 0.3 },
    ...withRandom(seededRandom(1), busiestSteps),
  ];
}) satisfies Measure;
