/*
 * Exercises the traffic simulation without a schedule: contacts, braking, lane changes, walls of
 * cars, and spawning with its pool. Most tests take a fresh manager from `road`, place cars by
 * lane and by z, and step the traffic around a test driver. z is measured from the player,
 * negative ahead and positive behind, so a car that is overtaken goes from minus to plus. Results
 * are read from the manager and from the car records themselves, which the steps change in place.
 */
import { describe, expect, test } from 'vitest';
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { brakeMat } from '@/cars/paint/lampMaterials';
import { laneX } from '@/track/tuning';
import { type TestDriver, testDriver } from '../../tests/support/driving/highway';
import { willChangeLane } from './lanes/laneChanges';
import { breakWalls, createsWall } from './lanes/trafficWalls';
import type { TrafficKind } from './looks/trafficTypes';
import { animateTraffic, bumpCar, TrafficManager, updateTraffic } from './TrafficManager';
import { pickTrafficKind } from './trafficMix';
import { removeCar } from './trafficPool';
import { clearNear, clearTraffic, populate, spawnAt, warmStep } from './trafficSpawning';

const DT = 1 / 60;

function road() {
  const traffic = new TrafficManager();
  const put = (lane: number, z: number, speed: number, kind: TrafficKind = 'sedan') =>
    spawnAt(traffic, kind, laneX(lane), z, speed);
  // The clock given to `animateTraffic` starts at 0 again in every call, while the cars carry on
  // from where the last call left them.
  const run = (player: TestDriver, seconds: number, live = false) => {
    for (let t = 0; t < seconds; t += DT) {
      animateTraffic(traffic, t, DT);
      updateTraffic(traffic, DT, player, 0, live);
    }
  };
  return { traffic, put, run };
}

describe('meeting the player', () => {
  // The first two rows enclose the speed limit, which is exclusive: a closing speed of 6 does not
  // count, 6.1 does. With -0.1 the bodies overlap by 10 cm, but the crash box has only 0.9 of the
  // width, so it is a miss with its clearance raised to 0.
  test.each([
    { room: 0.5, closing: 6, misses: [] },
    { room: 0.5, closing: 6.1, misses: [{ clearance: expect.closeTo(0.5), side: 1 }] },
    { room: -0.1, closing: 20, misses: [{ clearance: 0, side: 1 }] },
    { room: 1.1, closing: 20, misses: [] },
  ])('passing with $room m of room at $closing m/s', ({ room, closing, misses }) => {
    const { traffic } = road();
    const player = testDriver({ x: 0, speed: 20 + closing });
    // Half of both widths plus `room` puts exactly that gap between the flanks; 1.84 is the
    // sedan's width. Even at 6 m/s the car gets from -10 to about 14 in the 4 seconds, so the pass
    // does end, and an empty list is not just an unfinished one.
    spawnAt(traffic, 'sedan', (1.84 + player.width) / 2 + room, -10, 20);
    const seen = [];
    for (let t = 0; t < 4; t += DT) {
      const { crashWith, nearMisses } = updateTraffic(traffic, DT, player, 0, false);
      expect(crashWith).toBeNull();
      seen.push(...nearMisses);
    }
    expect(seen).toMatchObject(misses);
  });

  test('a car that the player drives through, forgiven, was not missed', () => {
    const { traffic, put } = road();
    const player = testDriver({ x: laneX(1), speed: 45 });
    const struck = put(1, -10, 25);
    const seen = [];
    // The crash result is ignored on purpose, which is how the game forgives a hit. The contact
    // leaves the car's least room at minus infinity, and `endPass` then reports no miss.
    for (let t = 0; t < 1.5; t += DT) seen.push(...updateTraffic(traffic, DT, player, 0, false).nearMisses);
    expect([struck.z > 10, seen]).toEqual([true, []]);
  });

  test('a car in line is a crash, one beside limits the steering, and a struck one slides off and leaves', () => {
    const { traffic, put, run } = road();
    const player = testDriver({ x: laneX(1), speed: 40 });
    // The neighbour must be placed before the car in line: the scan returns at the first crash,
    // and a car later in the list would not limit `sideClear` any more.
    put(0, 0, 40);
    const struck = put(1, -4, 25);
    expect(updateTraffic(traffic, DT, player, 0, false).crashWith).toBe(struck);
    expect(player.sideClear).toEqual({ l: expect.closeTo(1.73), r: Number.POSITIVE_INFINITY });

    bumpCar(struck, 1);
    // For a crashed player the contact scan ends before it looks at any car.
    player.crashed = true;
    run(player, 2);
    expect(struck.x).toBeGreaterThan(laneX(1) + 0.9);
    expect(struck.speed).toBeCloseTo(13);
    run(player, 2);
    expect(traffic.cars).not.toContain(struck);
  });

  test('cars brake, with lights, for a slower car and for the player', () => {
    const { traffic, put, run } = road();
    const player = testDriver({ x: laneX(1), speed: 20 });
    // Unbraked, this car would gain 10 m/s on the player and be through after 2.4 seconds. The
    // follower below starts 18 m behind the slow car and gains 8 m/s.
    const behindPlayer = put(1, 24, 30);
    const slow = put(3, -60, 18);
    const follower = put(3, -42, 26);
    run(player, 0.3);
    expect(follower.build.tailLights.map((lamp) => lamp.material)).toEqual([brakeMat, brakeMat]);
    run(player, 8);
    expect(traffic.result.crashWith).toBeNull();
    expect(behindPlayer.z).toBeGreaterThan(10);
    expect(follower.z - slow.z).toBeGreaterThan(10);
  });
});

describe('lane changes', () => {
  test('a flashed car signals, moves away from the player and switches its blinker off', () => {
    const { traffic, put, run } = road();
    const player = testDriver({ x: laneX(1) - 0.3, speed: 25, lights: { flashing: true } });
    const car = put(1, -40, 25);
    run(player, 0.2);
    expect(car).toMatchObject({ lane: 1, laneChange: { phase: 'signal', dir: 1 } });
    expect(car.build.blinkR.every((lamp) => lamp.visible)).toBe(true);
    run(player, 2.6);
    // Precision 0 accepts anything less than half a metre from the lane's middle.
    expect(car).toMatchObject({ lane: 2, laneChange: null, x: expect.closeTo(laneX(2), 0) });
    expect(car.build.blinkR.some((lamp) => lamp.visible)).toBe(false);
    expect(traffic.flashYields).toBe(1);
  });

  test("a car makes way for a racer that flashes, behind the player also into the player's line", () => {
    const { traffic, put, run } = road();
    const player = testDriver({ x: laneX(0), speed: 25 });
    const slow = put(1, 25, 24);
    const fast = put(3, 25, 48);
    // Each racer is 35 m behind its car, but closes on the slow one at 26 m/s and on the fast one
    // at only 2.
    traffic.flashFrom = [1, 3].map((lane) => ({ x: laneX(lane), z: 60, speed: 50, forte: false }));
    run(player, 0.1);
    expect([slow.laneChange?.rival, fast.laneChange]).toEqual(['rival', null]);
    run(player, 3);
    expect(slow.lane).not.toBe(1);
  });

  test('a signalled change is dropped when the lane fills', () => {
    const { put, run } = road();
    const player = testDriver({ x: laneX(0), speed: 25, lights: { flashing: true } });
    const car = put(0, -40, 25);
    run(player, 0.2);
    player.lights.flashing = false;
    // From lane 0 the only way out is lane 1, and this car fills it 10 m further ahead.
    put(1, -50, 25);
    run(player, 1);
    expect(car).toMatchObject({ lane: 0, laneChange: null });
  });

  // The last two rows differ only in distance: closing at 25 m/s, the player covers 90 m in 3.6
  // seconds and 150 m in 6.
  test.each([
    { why: 'into the player close behind', z: -50, speed: 25, allowed: false },
    { why: 'into a player who will be close by then', z: -90, speed: 50, allowed: false },
    { why: 'far ahead of the player', z: -150, speed: 50, allowed: true },
  ])('$why', ({ z, speed, allowed }) => {
    const { traffic, put } = road();
    expect(willChangeLane(traffic, put(2, z, 25), 1, testDriver({ x: laneX(1), speed }), 1.7)).toBe(allowed);
  });

  test('in slow-truck mode a car held up by a truck passes it', () => {
    const { traffic, put, run } = road();
    Object.assign(traffic, { slowTrucks: true, densityScale: 0 });
    const truck = put(3, -330, 13, 'truck');
    const car = put(3, -295, 24);
    // Passing is a matter of chance per second, so the seed makes the outcome repeatable. The
    // player is as fast as the truck, which therefore stays about where it is.
    withRandom(seededRandom(1), () => run(testDriver({ speed: 13 }), 12, true));
    expect(car.lane).toBeLessThan(3);
    expect(car.z).toBeLessThan(truck.z);
  });
});

describe('walls', () => {
  // At 25 m/s the fourth car makes up its 40 m on the others in 8 seconds; at 20 it never does.
  test.each([
    { z: -200, speed: 20, wall: true },
    { z: -160, speed: 25, wall: true },
    { z: -160, speed: 20, wall: false },
  ])('beside three cars abreast, a fourth at $z doing $speed', ({ z, speed, wall }) => {
    const { traffic, put } = road();
    for (const lane of [0, 1, 2]) put(lane, -200, 20);
    expect(createsWall(traffic, 3, z, speed, 4.6)).toBe(wall);
  });

  test('a near wall slows its rearmost car, and a far one loses its front car', () => {
    const { traffic, put } = road();
    // Adding the lane to z staggers the row by a metre each: lane 0 is in front and lane 3 is
    // rearmost.
    const wallAt = (z: number) => [0, 1, 2, 3].map((lane) => put(lane, z + lane, 22));
    const near = wallAt(-100);
    breakWalls(traffic);
    expect(near.map((car) => car.cruise)).toEqual([22, 22, 22, 17]);
    clearTraffic(traffic);
    const far = wallAt(-300);
    breakWalls(traffic);
    expect(traffic.cars).toEqual(far.slice(1));
  });
});

describe('spawning', () => {
  test('the truck factor weights the mix', () => {
    // With factor 2 the weights add up to 34 + 24 + 20 + 11 + 22 = 111, so each draw falls in the
    // middle of one unit of weight, and 22 of them hit the truck.
    const trucks = (factor: number) =>
      Array.from({ length: 111 }, (_, i) => pickTrafficKind((i + 0.5) / 111, factor)).filter(
        (kind) => kind === 'truck',
      );
    expect([trucks(0).length, trucks(2).length]).toEqual([0, 22]);
  });

  test.each([
    { why: 'without density', densityScale: 0, speed: 60 },
    { why: 'for a player slower than the traffic', densityScale: 1, speed: 12 },
  ])('nothing spawns $why', ({ densityScale, speed }) => {
    const { traffic, run } = road();
    traffic.densityScale = densityScale;
    run(testDriver({ speed }), 5, true);
    expect(traffic.cars).toEqual([]);
  });

  test('the warm pool holds 41 models, and a record enters it only once', () => {
    const { traffic, put } = road();
    const pooled = () => [...traffic.pool.values()].flat().length;
    populate(traffic, 0);
    clearTraffic(traffic);
    // The warm set holds 12 + 8 + 8 + 4 + 7 + 2 = 41 models.
    while (!warmStep(traffic));
    expect(pooled()).toBeGreaterThanOrEqual(41);
    const before = pooled();
    const [near, driven, far] = [put(0, -10, 20), put(1, -10, 20), put(2, -100, 20)];
    driven.controlled = true;
    clearNear(traffic, -80, 25);
    // `clearNear` has removed this car already. Three models left the pool and one came back,
    // hence `before - 2`; a second entry would make it `before - 1`.
    removeCar(traffic, near);
    expect(traffic.cars).toEqual([driven, far]);
    expect([pooled(), traffic.group.children.length]).toEqual([before - 2, 2]);
  });
});
