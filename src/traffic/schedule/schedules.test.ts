import { createHash } from 'node:crypto';
import { describe, expect, test } from 'vitest';
import { laneX } from '@/track/tuning';
import type { ScheduledCar, TrafficVehicle } from '@/traffic/looks/trafficTypes';
import { animateTraffic, bumpCar, TrafficManager, updateTraffic } from '@/traffic/TrafficManager';
import { allowedLane } from '@/traffic/trafficMix';
import { clearTraffic } from '@/traffic/trafficSpawning';
import { testDriver } from '../../../tests/support/driving/highway';
import { SyncTraffic } from './SyncTraffic';
import { setSync, syncUpdate } from './syncedCars';
import { poseAt, roadAt, ScheduledPose, type TrafficSchedule, usesLane } from './trafficSchedule';
import { pickSyncYield, receiveYield, syncCarInfo, syncYield } from './trafficYields';
import { ZoneTraffic } from './ZoneTraffic';

const zones = (distance: number) => ({ mul: distance > 3000 && distance < 5000 ? 0 : 1.2, trucks: 2 });
const SCHEDULES: [name: string, make: (seed: number) => TrafficSchedule][] = [
  ['plain', (seed) => new SyncTraffic(seed)],
  ['slow', (seed) => new SyncTraffic(seed, true)],
  ['zone', (seed) => new ZoneTraffic(seed, zones)],
];

const carsOf = (schedule: TrafficSchedule, from: number, to: number, clock = 0) => schedule.carsAt(from, to, clock, []);

/** One player's device. */
class Device {
  readonly traffic = new TrafficManager();
  readonly player = testDriver({ x: 20, speed: 50 });
  clock = 0;

  constructor(schedule: TrafficSchedule) {
    setSync(this.traffic, schedule);
    this.driveTo(0, 1);
  }

  driveTo(clock: number, dt: number, eachStep?: () => void): void {
    do {
      this.clock = Math.min(clock, this.clock + dt);
      syncUpdate(this.traffic, this.clock, this.player.speed * this.clock);
      animateTraffic(this.traffic, this.clock, dt);
      updateTraffic(this.traffic, dt, this.player, 0, true);
      eachStep?.();
    } while (this.clock < clock);
  }

  view() {
    const shown = this.traffic.cars.map(({ sched, kind, lane, x, z, speed, build }) => {
      const blinkers = [build.blinkL[0].visible, build.blinkR[0].visible];
      return {
        id: sched?.id ?? 0,
        kind,
        lane,
        x,
        z,
        speed,
        blinkers,
        body: build.variant,
        paint: build.paintMeshes[0].material,
      };
    });
    return shown.sort((a, b) => a.id - b.id);
  }
}

describe.each(SCHEDULES)('the %s schedule', (name, make) => {
  test('never changes: other players and saved replays rely on it', () => {
    const digest = createHash('sha1')
      .update(JSON.stringify(carsOf(make(2024), -500, 20_000)))
      .digest('hex');
    expect(digest.slice(0, 10)).toBe({ plain: '44c9e41304', slow: '9a9367283b', zone: '8a079656c8' }[name]);
  });

  test('is the same in any order of asking, and after its cache has turned over', () => {
    const schedule = make(7);
    const before = structuredClone(carsOf(schedule, 5000, 6000, 40));
    carsOf(schedule, 6000, 60_000);
    expect(carsOf(schedule, 5000, 6000, 40)).toEqual(before);
    const everyCar = carsOf(make(7), 0, 9000).filter((car) => Math.abs(roadAt(car, 40) - 5500) <= 500);
    expect(new Set(before.map(({ id }) => id))).toEqual(new Set(everyCar.map(({ id }) => id)));
  });

  test('keeps the grid free, heavy vehicles to the right, and cars of one lane apart', () => {
    for (let seed = 0; seed < 10; seed++) {
      const schedule = make(seed);
      const cars = carsOf(schedule, -45, 8000);
      const shareALane = (a: ScheduledCar, b: ScheduledCar) =>
        usesLane(b, a.lane) || (a.alt >= 0 && usesLane(b, a.alt));
      const misplaced = cars.filter(
        (car) =>
          car.s < 90 ||
          !allowedLane(car.kind, car.lane) ||
          (car.alt >= 0 &&
            (!allowedLane(car.kind, car.alt) || schedule.fixedLane(car.alt) || schedule.fixedLane(car.lane))) ||
          (name === 'slow' && car.kind === 'truck' && car.lane !== 3) ||
          cars.some(
            (other) =>
              other !== car &&
              shareALane(car, other) &&
              Math.abs(car.s - other.s) < (car.length + other.length) / 2 + 13,
          ),
      );
      expect(cars.length).toBeGreaterThan(200);
      expect(misplaced).toEqual([]);
    }
  });

  test('two devices show the same cars at the same clock, at different step lengths and after yields', () => {
    const [first, second] = [new Device(make(99)), new Device(make(99))];
    let yields = 0;
    for (let clock = 0.5; clock <= 60; clock += 0.5) {
      first.driveTo(clock, 1 / 60);
      second.driveTo(clock, 0.047);
      expect(second.view()).toEqual(first.view());
      const picked = pickSyncYield(first.traffic, laneX((2 * clock) % 4), clock);
      if (!picked) continue;
      yields++;
      syncYield(first.traffic, picked.id, picked.dir, clock);
      expect(receiveYield(second.traffic, picked.id, picked.dir, clock, second.player)).toBe(true);
    }
    expect(yields).toBeGreaterThan(8);
    expect(first.traffic.sync.yields.size).toBeLessThan(6);
  });
});

describe('a pause, through which the traffic drives on', () => {
  const STEP = 0.02;
  const traffic = new TrafficManager();
  const schedule = new SyncTraffic(5);

  /** The player drives up to `clock`, stands still for a while, and drives on. Answers whom they hit within `lookS`. */
  function pauseAt(clock: number, seconds: number, lookS: number, steer: () => number) {
    clearTraffic(traffic);
    const player = testDriver({ speed: 50 });
    setSync(traffic, schedule);
    const step = (at: number, distance: number) => {
      syncUpdate(traffic, at, distance);
      return updateTraffic(traffic, STEP, player, 0, true).crashWith;
    };
    step(clock - STEP, 50 * clock - 1);
    step(clock, 50 * clock);
    player.x = steer();
    for (let t = STEP; t < lookS; t += STEP) {
      const hit = step(clock + seconds + t, 50 * (clock + t));
      if (hit) return hit;
    }
    return null;
  }

  test('brings nobody into the player, or right before their nose', () => {
    const hits = Array.from({ length: 200 }, (_, i) =>
      pauseAt(20 + 3 * i, 0.5 + (i % 20) / 2, 0.4, () => laneX(i % 4)),
    );
    expect(hits.filter(Boolean)).toEqual([]);
  });

  test('is no way out of a crash', () => {
    let ahead: TrafficVehicle | undefined;
    const hit = pauseAt(33, 0.4, 2, () => {
      ahead = traffic.cars.find(({ z, sched }) => z < -6 && z > -40 && sched?.alt === -1);
      return ahead?.x ?? Number.NaN;
    });
    expect(hit?.sched?.id).toBe(ahead?.sched?.id);
  });
});

test.each([false, true])('cars at one speed never close the road (slow lane: %s)', (slow) => {
  const pose = new ScheduledPose();
  for (let clock = 0; clock < 200; clock += 7) {
    const cars = carsOf(new SyncTraffic(clock, slow), 0, 6000, clock);
    for (const first of cars) {
      const at = roadAt(first, clock) - (first.length + 4.3) / 2 + 0.01;
      const abreast = cars.filter((car) => Math.abs(roadAt(car, clock) - at) < (car.length + 4.3) / 2);
      expect(new Set(abreast.map((car) => poseAt(car, clock, pose).lane)).size).toBeLessThan(4);
    }
  }
});

describe('on the road', () => {
  const LONE: ScheduledCar = {
    id: 5,
    kind: 'sedan',
    color: 0,
    length: 4.6,
    lane: 1,
    s: 50,
    v: 50,
    alt: -1,
    period: 0,
    phase: 0,
    wobble: 0,
  };

  function withCars(...cars: ScheduledCar[]): Device {
    const carsAt: TrafficSchedule['carsAt'] = (from, to, clock) =>
      cars.filter((car) => roadAt(car, clock) >= from && roadAt(car, clock) <= to);
    return new Device({ carsAt, fixedLane: () => false });
  }

  test('a weaving car signals, takes 1.7 s to cross, and counts as in the new lane from half way', () => {
    const weaver = { ...LONE, alt: 2, period: 40 };
    const poses = [18, 19, 20.8, 20.9, 21.8].map((clock) => ({ ...poseAt(weaver, clock, new ScheduledPose()) }));
    expect(poses.map(({ lane, blink }) => `${lane} ${blink}`)).toEqual(['1 0', '1 1', '1 1', '2 1', '2 0']);
  });

  test('a flashed car signals for 0.6 s and has moved a second later, away from a car beside it', () => {
    const device = withCars(LONE, { ...LONE, id: 6, lane: 2, s: 65 });
    expect(pickSyncYield(device.traffic, laneX(1) - 0.5, 0)).toEqual({ id: 5, dir: -1 });
    expect(pickSyncYield(device.traffic, laneX(1), 2.9)).toBeNull();
    syncYield(device.traffic, 5, -1, 0);
    const xs = [0.6, 1.1, 1.6].map((clock) => {
      device.driveTo(clock, 0.1);
      return Math.round(device.traffic.cars[0].x / 1.8);
    });
    expect([...xs, syncCarInfo(device.traffic, 5)?.lane]).toEqual([-1, -2, -3, 0]);
  });

  test.each([
    ['a car in sight', 5, 0.2, true],
    ['a car still far ahead', 8, 0.2, true],
    ['a car left behind', 9, 0.2, false],
    ['a car that weaves', 10, 0.2, false],
    ['a car that does not exist', 77, 0.2, false],
    ['half a car', 5.5, 0.2, false],
    ['an id in quotes', '5', 0.2, false],
    ['a time in quotes', 5, '0.2', false],
    ['no time', 5, Number.NaN, false],
    ['a time far from the clock', 5, 500, false],
  ])('another player yields %s', (_, id, at, accepted) => {
    const far = [
      { id: 8, s: 3000 },
      { id: 9, s: -300 },
      { id: 10, s: 3000, alt: 2, period: 40 },
    ];
    const { traffic, player } = withCars(LONE, ...far.map((car) => ({ ...LONE, ...car })));
    expect(receiveYield(traffic, id, 1, at, player)).toBe(accepted);
    expect(traffic.sync.yields.size).toBe(Number(accepted));
  });

  test('a yield that would push a car into this player is refused, and none waits until it would', () => {
    const device = withCars(LONE);
    expect(receiveYield(device.traffic, 5, 1, 4, { x: laneX(2), speed: 70 })).toBe(false);
    expect(receiveYield(device.traffic, 5, -1, 4, { x: laneX(2), speed: 70 })).toBe(true);
    device.driveTo(1.6, 0.1);
    expect(syncCarInfo(device.traffic, 5)?.lane).toBe(0);
  });

  test.each([
    ['one ahead is hit', { v: 30 }, null, true],
    ['one from behind is not', { s: -1.6, v: 50 }, null, false],
    ['a ghost is not, even when it turns solid inside the player', { v: 30 }, (z: number) => z < -1, false],
  ])('%s', (_, car, ghostSync, crashes) => {
    const device = withCars({ ...LONE, ...car });
    device.player.x = laneX(1);
    device.traffic.sync.ghostSync = ghostSync;
    let crashed = false;
    device.driveTo(5, 0.02, () => {
      crashed ||= device.traffic.result.crashWith !== null;
    });
    expect(crashed).toBe(crashes);
  });

  test('a car hidden by a mountain pass leaves the road, and stays away when the rule is sticky', () => {
    const device = withCars({ ...LONE, v: 45 });
    Object.assign(device.traffic.sync, { hideSync: (z: number) => z < -45, hideSticky: true });
    device.driveTo(2, 0.1);
    expect(device.traffic.cars).toHaveLength(0);
    device.traffic.sync.hideSticky = false;
    device.driveTo(2.1, 0.1);
    expect(device.traffic.cars).toHaveLength(1);
  });

  test('on the way to a mountain pass no car vanishes in sight of a player who has the road to themselves', () => {
    const device = new Device(new SyncTraffic(3));
    const { traffic, player } = device;
    player.speed = 60;
    const inPass = (z: number) => Math.abs(player.speed * device.clock - z - 4000) < 800;
    Object.assign(traffic.sync, { hideSync: inPass, hideSticky: true });
    const vanished: number[] = [];
    let seen = new Map<number, number>();
    device.driveTo(100, 0.05, () => {
      const now = new Map(traffic.cars.map(({ sched, z }) => [sched?.id ?? 0, z]));
      for (const [id, z] of seen) if (!now.has(id) && z < 0 && z > -300) vanished.push(z);
      seen = now;
    });
    expect(vanished).toEqual([]);
  });

  test('a car that was hit moves freely, and leaves the road behind the player', () => {
    const device = withCars({ ...LONE, s: 5, v: 27 });
    bumpCar(device.traffic.cars[0], 1);
    device.driveTo(2, 0.05);
    expect(device.traffic.cars[0].z).toBeGreaterThan(2 * (50 - 27));
    device.driveTo(15, 0.05);
    expect(device.traffic.cars).toHaveLength(0);
  });
});
