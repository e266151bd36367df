/*
 * Drives a test car step by step against roadblocks and a pursuing police car, and checks what
 * each reports back. The roadblock tests share one `blitz`, so they put it up again whenever a
 * fresh layout matters, with a seeded generator fixing its random choices. The chaser tests build
 * everything anew through `chased`, whose `run` moves the traffic first and the chaser after it.
 * Ahead of the player z is negative, behind it positive.
 */
import { describe, expect, test } from 'vitest';
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { laneX } from '@/track/tuning';
import { laneOf } from '@/traffic/lanes/laneRules';
import { bumpCar, TrafficManager, updateTraffic } from '@/traffic/TrafficManager';
import { clearTraffic, removeForBlitz, spawnAt } from '@/traffic/trafficSpawning';
import { testDriver } from '../../../tests/support/driving/highway';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { BlitzRoadblock, releaseChaser, spawnRoadblock, spawnTouge, updateRoadblock } from './BlitzRoadblock';
import { glueChaser, judgeCrash, PoliceChaser, startChaser, updateChaser } from './PoliceChaser';

installCanvas();

describe('a roadblock', () => {
  const AT = 1000;
  const blitz = new BlitzRoadblock();
  const putUp = (seed: number) => withRandom(seededRandom(seed), () => spawnRoadblock(blitz, AT, 3.2));

  /** Drives from 100 m before it to `until` metres past it. */
  function driveThrough(x: number, { speed = 40, dt = 1 / 60, live = true, until = 30 } = {}) {
    const player = testDriver({ x, speed });
    const seen = { breaks: 0, crash: null as string | null };
    // The step uses the speed that the update has just left, so a car slowed by a barrier also
    // covers less ground afterwards.
    for (let distance = AT - 100; distance < AT + until; distance += player.speed * dt) {
      const events = updateRoadblock(blitz, dt, distance, player, live);
      seen.breaks += Number(events.broke);
      // Keeps the first crash; later steps cannot replace it.
      seen.crash ??= events.crash;
    }
    return { ...seen, speed: player.speed };
  }

  test('can be passed only through a barrier, wherever the car is and however long the step', () => {
    for (let seed = 1; seed <= 6; seed++) {
      for (let x = -9.4; x <= 9.4; x += 0.2) {
        putUp(seed);
        // At 102 m/s and 1/20 s the car moves 5.1 m per step, so a check of its position at the
        // end of each step alone could jump over the obstacles.
        const { breaks, crash } = driveThrough(x, { speed: 102, dt: 1 / 20 });
        expect(breaks === 1 || crash !== null, `seed ${seed}, x ${x}`).toBe(true);
      }
    }
  });

  test('a barrier costs a tenth of the speed, flies apart, and is reported once', () => {
    putUp(1);
    expect(driveThrough(blitz.barrierXs[0])).toEqual({ breaks: 1, crash: null, speed: 36 });
    const places = blitz.shards.map(({ mesh }) => mesh.position.z);
    expect(new Set(places).size).toBe(3);

    let seed = 1;
    // Tries seeds until a layout has at least two barriers, which the next drive needs.
    do putUp(seed++);
    while (blitz.barrierXs.length < 2);
    // Between two barriers the car breaks both in the same step: one break is counted, but the
    // speed is cut twice, 40 × 0.9 × 0.9 = 32.4.
    expect(driveThrough(blitz.barrierXs[0] + 1.8)).toMatchObject({ breaks: 1, speed: 40 * 0.9 * 0.9 });
  });

  test('hits nothing unless live, and leaves nothing in the scene once passed', () => {
    putUp(2);
    expect(driveThrough(blitz.barrierXs[0], { live: false })).toEqual({ breaks: 0, crash: null, speed: 40 });
    driveThrough(blitz.barrierXs[0], { until: 70 });
    expect([blitz.distance, blitz.group.children.length]).toEqual([-1, 0]);
  });

  test('lets its cruisers go one by one, and has them back the next time', () => {
    putUp(3);
    // Lanes without a barrier hold the cruisers. `includes` compares exactly, so this relies on
    // barriers standing at precisely the values of `laneX`.
    const parked = [0, 1, 2, 3].map(laneX).filter((x) => !blitz.barrierXs.includes(x));
    // Asks once more than there are cruisers; the extra call must yield nothing. The order matters
    // too: they leave in the order of their lanes.
    expect([...parked, 0].map(() => releaseChaser(blitz)?.x)).toEqual([...parked, undefined]);
    expect(driveThrough(parked[0]).crash).toBeNull();
    putUp(3);
    expect(blitz.objs.every(({ mesh }) => mesh.visible)).toBe(true);
  });

  test.each([-1, 1] as const)('on a mountain pass it leaves the outer lane on side %i open', (side) => {
    const outcomes = [0, 1, 2, 3].map((lane) => {
      // Put up afresh for each lane, since a barrier broken by one drive would be missing in the
      // next.
      spawnTouge(blitz, AT, side);
      const { breaks, crash } = driveThrough(side * laneX(lane));
      return crash ? 'crash' : breaks;
    });
    // Counted from the side opposite the open one: two lanes are blocked, the third has a barrier
    // and the last is free. Multiplying by `side` mirrors the lanes, so one list serves both
    // cases.
    expect(outcomes).toEqual(['crash', 'crash', 1, 0]);
  });

  test('keeps only the cars that the player passes before they reach it', () => {
    const traffic = new TrafficManager();
    for (const [z, speed] of [
      [-100, 49],
      [-130, 15],
      [-130, 49.5],
      [-300, 25],
      [-340, 1],
    ])
      spawnAt(traffic, 'sedan', 0, z, speed);
    removeForBlitz(traffic, 410, 50, 120, 330);
    // The speeds all differ, so they identify the cars that were kept.
    expect(traffic.cars.map(({ speed }) => speed)).toEqual([49, 15]);
  });
});

test.each([1, 2, 3, 4, 5, 6])(
  'traffic waits at a roadblock, out of the way of whoever drives through it, seed %i',
  (seed) => {
    const traffic = new TrafficManager();
    const blitz = new BlitzRoadblock();
    traffic.roadblocks = [blitz];
    traffic.densityScale = 0;
    const player = testDriver({ speed: 15 });
    withRandom(seededRandom(seed), () => {
      spawnRoadblock(blitz, 420, 3.2);
      for (let i = 0; i < 6; i++)
        spawnAt(traffic, i === 0 ? 'truck' : 'sedan', laneX((seed + i) % 4), -40 - 25 * i, 20 + i);
      // Stops 100 m short of the roadblock at 420, which leaves the six cars time to queue while
      // the player is still behind them.
      for (let distance = 0; distance < 320; distance += player.speed * 0.02) {
        updateRoadblock(blitz, 0.02, distance, player, false);
        updateTraffic(traffic, 0.02, player, 0, false);
      }
    });
    // A larger z is nearer the player, so each car must stand more than 38 m before the roadblock.
    // Exactly six entries are expected: a car lost or added fails as well.
    expect(traffic.cars.map(({ z, speed }) => [z - blitz.z > 38, speed])).toEqual(Array(6).fill([true, 0]));
    expect(traffic.cars.filter(({ x }) => blitz.barrierXs.some((way) => Math.abs(way - x) < 2))).toEqual([]);
  },
);

describe('the chaser', () => {
  function chased() {
    const traffic = new TrafficManager();
    const chase = new PoliceChaser();
    const player = testDriver({ speed: 50 });
    // Lives in a traffic of its own, so the chase does not meet it on the road; it serves only as
    // the car that was hit.
    const other = spawnAt(new TrafficManager(), 'sedan', 0, 0, 0);
    startChaser(chase, traffic, player);
    const run = (seconds: number) => {
      for (let step = 0; step < seconds * 50; step++) {
        updateTraffic(traffic, 0.02, player, 0, false);
        updateChaser(chase, 0.02, player, traffic);
      }
    };
    return { traffic, chase, player, other, run };
  }

  // The cases bracket two limits: a repeat stops being ignored somewhere between 1 and 2 s, and
  // the danger of arrest ends between 7.9 and 8.1 s.
  test.each([
    [1, 'ignored'],
    [2, 'caught'],
    [7.9, 'caught'],
    [8.1, 'stumble'],
  ])('a second crash after %d s is %s', (seconds, verdict) => {
    const { chase, other, run } = chased();
    expect(judgeCrash(chase, other)).toBe('stumble');
    run(seconds);
    expect(judgeCrash(chase, other)).toBe(verdict);
  });

  test('closes in after a crash without ever touching the player, and touching it then is the arrest', () => {
    const { traffic, chase, player, other, run } = chased();
    run(8);
    expect(Math.abs(chase.gap - 26)).toBeLessThan(3);
    judgeCrash(chase, other);
    // Immediately after the first crash another ordinary car would be ignored, but the police car
    // itself counts at once.
    expect(judgeCrash(chase, traffic.cars[0])).toBe('caught');
    // Changing lane and slowing from 50 to 20 m/s forces the chaser to follow across and brake
    // while it is closing in.
    player.x = laneX(3);
    player.speed = 20;
    run(4);
    expect(traffic.cars[0].z).toBeCloseTo(6.5, 1);
    expect([laneOf(traffic.cars[0].x), traffic.result.crashWith]).toEqual([3, null]);
  });

  test('the car that was crashed into is no near miss afterwards', () => {
    const { traffic, player } = chased();
    spawnAt(traffic, 'sedan', player.x + 1, -10, 20);
    let nearMisses = 0;
    for (let step = 0; step < 100; step++) {
      const met = updateTraffic(traffic, 0.02, player, 0, false);
      // Without the bump the test would not cover the car's state after a crash, when it is still
      // beside the player and about to be passed.
      if (met.crashWith) bumpCar(met.crashWith, 1);
      nearMisses += met.nearMisses.length;
    }
    expect(nearMisses).toBe(0);
  });

  test('glues itself on request, and comes back when the road is cleared', () => {
    const { traffic, chase, run } = chased();
    glueChaser(chase, 8, true);
    // A shorter request without the flag must not undo the one before it.
    glueChaser(chase, 1);
    expect(chase.gap).toBe(16.4);
    clearTraffic(traffic);
    run(5);
    expect(traffic.cars).toHaveLength(1);
    expect(traffic.cars[0].z).toBeCloseTo(7.4, 1);
  });
});
