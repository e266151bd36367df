/*
 * Plays short stretches of police pursuit in fixed ticks and checks the events raised, where the
 * cars end up and which sirens are lit. A test builds a scene, places cars in it, often pins a
 * role or a timer by hand, and then lets `run` advance traffic, police and patrol together.
 * Several time limits are tested from both sides, by one run that ends just before the limit and a
 * short one that crosses it. State carries over between the runs of a scene, so their order
 * matters.
 */
import { describe, expect, test } from 'vitest';
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { laneX } from '@/track/tuning';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import { SyncTraffic } from '@/traffic/schedule/SyncTraffic';
import { setSync } from '@/traffic/schedule/syncedCars';
import { animateTraffic, TrafficManager, updateTraffic } from '@/traffic/TrafficManager';
import { removeCar } from '@/traffic/trafficPool';
import { spawnAt } from '@/traffic/trafficSpawning';
import { type TestDriver, testDriver } from '../../../tests/support/driving/highway';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { BlitzRoadblock, spawnRoadblock, updateRoadblock } from './BlitzRoadblock';
import {
  arrestPlayer,
  bumpPolice,
  PoliceManager,
  patrolRoad,
  resetPolice,
  startPursuit,
  updatePolice,
} from './PoliceManager';
import { canSlipPast, laneScore, POLICE_FORMATION, type PoliceRole, policeBrakeCap } from './policeFormation';
import { Aim, planLane, takeAim } from './pursuitAim';

const DT = 1 / 60;
const CRUISE = 46;

installCanvas();

/** An empty road with the player on it. `run` answers the events that were raised. */
function scene(fields: Partial<TestDriver>) {
  const traffic = new TrafficManager();
  const police = new PoliceManager();
  const player = testDriver({ x: laneX(1), ...fields });
  const random = seededRandom(7);
  const run = (seconds: number, eachTick?: () => void) => {
    const raised: string[] = [];
    for (let tick = 0; tick < Math.round(seconds / DT); tick++) {
      withRandom(random, () => {
        animateTraffic(traffic, tick * DT, DT);
        // A crash joins the list, so a run that is expected to give [] also proves that the player
        // was not hit.
        if (updateTraffic(traffic, DT, player, 0, false).crashWith) raised.push('contact');
        const events = updatePolice(police, DT, player, traffic, CRUISE);
        patrolRoad(police, DT, player, traffic, 0);
        // An event is listed again for each tick that it is on, so the expected lists also prove
        // that it was raised a single time.
        for (const [name, on] of Object.entries(events)) if (on) raised.push(name);
      });
      eachTick?.();
    }
    return raised;
  };
  const pursue = (x = player.x, z = 10) => {
    const car = spawnAt(traffic, 'police', x, z, player.speed);
    startPursuit(police, car);
    return car;
  };
  return { traffic, police, player, run, pursue };
}

const sirenLit = ({ build: { siren } }: TrafficVehicle) =>
  siren !== null && siren.glowRed.material.opacity + siren.glowBlue.material.opacity > 0;

describe('starting a pursuit', () => {
  // The first two rows bracket the speed that sets off the radar. The last two show that a
  // stealthy cruiser ignores that speed from two lanes away but still reacts from one, without a
  // radar event.
  test.each([
    { lanesAway: 2, kmh: 181, stealth: false, events: ['triggered', 'radar'] },
    { lanesAway: 2, kmh: 179, stealth: false, events: [] },
    { lanesAway: 2, kmh: 181, stealth: true, events: [] },
    { lanesAway: 1, kmh: 181, stealth: true, events: ['triggered'] },
  ])('$lanesAway lanes from the cruiser at $kmh km/h, lights off: $stealth', ({ lanesAway, kmh, stealth, events }) => {
    const { traffic, police, run } = scene({ x: laneX(0), speed: kmh / 3.6 });
    Object.assign(police, {
      stealth,
      status: 'cruising',
      cruiser: spawnAt(traffic, 'police', laneX(lanesAway), -9, 22),
    });
    expect(run(1)).toEqual(events);
  });

  test('the first cruiser of a run comes after 16 to 26 seconds', () => {
    const { police, run } = scene({ speed: 30 });
    resetPolice(police);
    // The checks at 15.9 and 26.1 seconds lie just outside the range, so they hold for whatever
    // delay is drawn.
    run(15.9);
    expect(police.car).toBeNull();
    run(10.2);
    expect(police).toMatchObject({ status: 'cruising', car: { kind: 'police', controlled: false } });
  });
});

describe('the formation', () => {
  test.each([
    { mp: false, touches: false },
    { mp: true, touches: true },
  ])('a unit drives through a racer in its way: $touches when online is $mp', ({ mp, touches }) => {
    const { traffic, police, player, run, pursue } = scene({ speed: CRUISE });
    const racer = { x: player.x, z: 22, speed: CRUISE, build: { width: 1.9, length: 4.4 } };
    traffic.external = [racer];
    if (mp) setSync(traffic, new SyncTraffic(1));
    const car = pursue(player.x, 60);
    // The 99 seconds outlast the run, so the role cannot change under the test.
    Object.assign(police.units[0], { phase: 'tail', phaseTimer: 99 });
    let touched = false;
    run(8, () => (touched ||= Math.abs(car.x - racer.x) < 1.8 && Math.abs(car.z - racer.z) < 4.2));
    expect(touched).toBe(touches);
  });

  test('a blocker that is still alongside keeps its own line, and with no lane open a unit heads for its target', () => {
    const { police, player, pursue } = scene({ speed: CRUISE });
    const car = pursue(player.x + 2.4, -4);
    const [unit] = police.units;
    const aim = new Aim();
    unit.phase = 'block';
    // Bumpers touch at 4.55 metres and 1.5 more still counts as alongside, so a blocker only 4
    // metres ahead may not pull in, and its target becomes its own x.
    takeAim(aim, unit, unit, player);
    expect(aim.targetX).toBe(car.x);

    aim.targetX = 0;
    // No lane fits the road now, so each candidate is skipped, the best worth stays at negative
    // infinity, and the answer is the target itself.
    police.narrow = () => 1;
    expect(planLane(unit, aim, player, [], police)).toBe(0);
  });

  test.each(['side', 'diag', 'lead', 'tail', 'back'] as PoliceRole[])('a unit takes and holds the role %s', (phase) => {
    const { police, player, run, pursue } = scene({ speed: CRUISE });
    const car = pursue(player.x, 30);
    Object.assign(police.units[0], { phase, phaseTimer: 99 });
    expect(run(12)).toEqual([]);
    const { z, adjacent } = POLICE_FORMATION[phase];
    expect(Math.abs(car.z - z)).toBeLessThan(1);
    expect(car.x).toBeCloseTo(laneX(adjacent ? 2 : 1), 1);
  });

  test('a pass ends in a block, which pulls in only well ahead and stays nine metres off the nose', () => {
    const { police, player, run, pursue } = scene({ speed: CRUISE });
    const car = pursue(laneX(2), 1);
    const [unit] = police.units;
    Object.assign(unit, { phase: 'pass', phaseTimer: 3.5 });
    // Either clear to the side or far enough ahead: bumpers touch at 4.55 metres and a blocker
    // pulls in 5 beyond that, at 9.55, just past the 9.5 checked here.
    const keepsRoom = () => expect(Math.abs(car.x - player.x) > 2.4 || car.z < -9.5).toBe(true);
    run(3.6, keepsRoom);
    expect(unit.phase).toBe('block');
    unit.phaseTimer = 99;
    run(10, keepsRoom);
    // It settles where 9 metres are clear between the bumpers, 13.55 between the centres, and not
    // at the -11 of its role, because the speed rule for a blocker in the player's path overrides
    // the role's station.
    expect(car).toMatchObject({ x: expect.closeTo(player.x), z: expect.closeTo(-9 - (4.8 + 4.3) / 2, 0) });
  });

  test('a unit judges the car ahead by its stopping distance', () => {
    const unit = { x: 0, z: 0, speed: 30, build: { width: 2, length: 4 } };
    const ahead = (gap: number) => ({ x: 0, z: -4 - gap, speed: 25, build: { width: 2, length: 4 } });
    // The unit closes at 5 m/s. At 10 metres the cap of 50 stands, at 5 it must match the 25 of
    // the car ahead, and below 3 it drops back by another 2.5, to 22.5.
    expect([10, 5, 2.5].map((gap) => policeBrakeCap([ahead(gap)], unit, 50, null))).toEqual([50, 25, 22.5]);
    expect([laneScore([], unit, 0, null), laneScore([ahead(400)], unit, 0, null)]).toEqual([200, 180]);
    // Less a margin of 1.5 metres, the gaps last 0.7 and 0.2 seconds at 5 m/s. Moving 2.15 metres
    // aside, with 30 percent added to the time, fits only into the first.
    expect([canSlipPast(ahead(5), unit, 3.6), canSlipPast(ahead(2.5), unit, 3.6)]).toEqual([true, false]);
  });
});

test.each([1, 2, 3, 4, 5, 6])(
  'through a roadblock the units follow by the way that the player took, seed %i',
  (seed) => {
    const { traffic, police, player, run, pursue } = scene({ speed: 40 });
    const blitz = new BlitzRoadblock();
    traffic.roadblocks = [blitz];
    withRandom(seededRandom(seed), () => spawnRoadblock(blitz, 400, 3));
    [player.x] = blitz.barrierXs;
    for (const [lane, z] of [
      [0, 12],
      [3, 30],
    ])
      pursue(laneX(lane), z);
    let distance = 0;
    const touched = new Set<string>();
    // At 40 m/s the player covers 440 metres, enough to bring the unit that starts 30 metres back
    // past the roadblock as well.
    run(11, () => {
      distance += player.speed * DT;
      updateRoadblock(blitz, DT, distance, player, false);
      for (const { car } of police.units) {
        for (const piece of blitz.solids) {
          const reach = (piece.build.length + car.build.length) / 2;
          // Half a metre along and 0.3 across are taken off the reach, so merely brushing a piece
          // does not count.
          const isLevel = Math.abs(piece.z - car.z) < reach - 0.5;
          if (isLevel && Math.abs(piece.x - car.x) < (piece.build.width + car.build.width) / 2 - 0.3)
            touched.add(piece.kind);
        }
      }
    });
    expect([...touched]).toEqual([]);
  },
);

describe('the bust meter', () => {
  test.each([
    { speed: 17, events: ['busted'], status: 'arrest' },
    { speed: 20, events: [], status: 'pursuit' },
  ])('four seconds at $speed m/s with a unit on the tail', ({ speed, events, status }) => {
    const { police, run, pursue } = scene({ speed });
    pursue();
    police.units[0].phaseTimer = 99;
    expect(run(3.9)).toEqual([]);
    expect(run(0.2)).toEqual(events);
    expect(police.status).toBe(status);
  });

  test('a wreck is not arrested, and the pursuit waits for what becomes of it', () => {
    const { police, player, run, pursue } = scene({ speed: 0, crashed: true });
    pursue();
    // Both values must come through eight seconds unchanged: a wreck neither fills nor drains the
    // meter, and the clock of the pursuit stands still.
    Object.assign(police, { bust: 0.8, pursuitTime: 69 });
    expect(run(8)).toEqual([]);
    expect(police).toMatchObject({ status: 'pursuit', bust: 0.8, pursuitTime: 69 });
    Object.assign(player, { crashed: false, speed: CRUISE });
    expect(run(2)).toEqual([]);
    expect(police.bust).toBeLessThan(0.3);
  });

  test('touching a police car enlists it, parts the two and fills the meter up to 1', () => {
    const { traffic, police, player, run } = scene({ speed: 40 });
    const car = spawnAt(traffic, 'police', player.x + 1.5, 1, 40);
    expect(bumpPolice(police, player, car)).toBe(-1);
    expect(police).toMatchObject({ status: 'pursuit', count: 1, bust: 0.3 });
    expect(run(DT)).toEqual([]);
    // At 0.3 a bump, the four together would come to 1.2, but the meter stops at 1.
    for (let bump = 0; bump < 3; bump++) bumpPolice(police, player, car);
    expect(police).toMatchObject({ count: 1, bust: 1 });
  });
});

describe('ending a pursuit', () => {
  test('backup comes once, and when time is up the units drive on with their lights off', () => {
    const { traffic, police, run, pursue } = scene({ speed: CRUISE });
    const car = pursue();
    // Half of it, and of what backup adds.
    police.pursuitLength = 100;
    police.pursuitMul = 0.5;
    expect(run(24.9)).toEqual([]);
    expect(run(35)).toEqual(['backup']);
    expect(sirenLit(car)).toBe(true);
    // The end falls between 59.9 and 60.1 seconds: half of 100 gives 50, and the halved extra time
    // of the backup gives the other 10.
    expect(run(0.2)).toEqual(['escaped', 'survived']);
    expect([traffic.cars.length, traffic.cars.some(sirenLit)]).toEqual([2, false]);
    run(8);
    expect(traffic.cars).toEqual([]);
  });

  test('outrunning a unit counts only after its twelve seconds of grace', () => {
    const { traffic, police, run, pursue } = scene({ speed: CRUISE + 70 });
    const car = pursue();
    expect(run(11.9)).toEqual([]);
    expect(police.behind).toBe(car);
    expect(run(0.2)).toEqual(['escaped']);
    expect(traffic.cars).toEqual([]);
  });

  test('a reset after an arrest leaves no car behind', () => {
    const { traffic, police, player, run, pursue } = scene({ speed: 0 });
    const car = pursue();
    arrestPlayer(police);
    run(3);
    // From exactly the player's line the lead takes the right side. Closing 8.5 metres at 6 m/s
    // takes about 1.4 seconds, and 2.7 across at 4 m/s about 0.7, so three seconds are enough.
    expect(car).toMatchObject({ x: expect.closeTo(player.x + 2.7), z: expect.closeTo(1.5) });
    resetPolice(police);
    player.speed = 30;
    // Five seconds stay short of the 16 before a new cruiser may come, so a car found here could
    // only be a leftover.
    run(5);
    expect([traffic.cars, sirenLit(car)]).toEqual([[], false]);
  });

  test('a unit that somebody else removes ends the pursuit silently, and comes back dark', () => {
    const { traffic, police, run, pursue } = scene({ speed: CRUISE });
    const car = pursue();
    run(1);
    removeCar(traffic, car);
    // The pool hands out the same object again, so the unit's reference now points at a car that
    // is back on the road under another use. A single tick must end the pursuit and leave the
    // siren dark.
    expect(spawnAt(traffic, 'police', laneX(3), -200, 20)).toBe(car);
    expect(run(DT)).toEqual([]);
    expect([police.status, sirenLit(car)]).toEqual(['none', false]);
  });
});
