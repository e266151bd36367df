/*
 * Drives a simulated car over real route hazards at 120 steps a second and checks what it feels
 * and what is drawn. Both suites read one route generated from a fixed seed, so the places of
 * bumps and islands repeat from run to run. The rolling helper moves the car, hands every step to
 * the ride function under test and gathers the thumps and the greatest lift. Bounds on lift follow
 * from the measures in the two ride modules. The last test leaves the helper aside and steps
 * traffic past an island instead.
 */
import { Group, Mesh } from 'three';
import { describe, expect, test, vi } from 'vitest';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { laneX } from '@/track/tuning';
import { TrafficManager, updateTraffic } from '@/traffic/TrafficManager';
import { spawnAt } from '@/traffic/trafficSpawning';
import { testDriver } from '../../../tests/support/driving/highway';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { AvenueIslands, attachIslands, clearIslandLane, hopIslands } from './AvenueIslands';
import { placeBumps } from './bumpMesh';
import type { Ride } from './bumpRide';
import type { RidingCar, StrikeHost } from './RoadStrike';
import { bounceOtherCar, rideBumps, SpeedBumps, setBumpRoute, settleOtherCars } from './SpeedBumps';

// Runs before the suites below build their objects, which happens while the tests are being
// collected.
installCanvas();

const DT = 1 / 120;
const route = new RouteGenerator({ seed: 1, biomes: true, velmirReal: true, showFirst: 'velmir' });

/** Rolls a car from 30 m before `at` to well past it. */
function rollOver(
  at: number,
  kmh: number,
  xAt: (past: number) => number,
  ride: (...args: [number, RidingCar, StrikeHost, Ride]) => void,
) {
  const host = { playBump: vi.fn(), shake: vi.fn(), low: false };
  const out = { y: 0, pitch: 0 };
  // The axles sit 1.3 m either side of the car's centre, a wheelbase of 2.6 m; the front is
  // negative because ahead is −z.
  const car = { wd: at - 30, x: 0, v: kmh / 3.6, zf: -1.3, zr: 1.3, live: true };
  let highest = 0;
  // Runs on for 40 m plus one second of travel, longer than the 0.85 s bounce window, so `out`
  // ends with the settled pose.
  for (; car.wd < at + 40 + car.v; car.wd += car.v * DT) {
    car.x = xAt(car.wd - at);
    ride(DT, car, host, out);
    highest = Math.max(highest, out.y);
  }
  return { thumps: host.playBump.mock.calls, highest, endsAt: out };
}

describe('a speed bump', () => {
  const bumps = new SpeedBumps();
  setBumpRoute(bumps, route);
  bumps.plan?.update();
  const [at] = bumps.plan?.list ?? [];

  test.each([
    { kmh: 100, lift: 0.03, strength: 60 / 260, scrape: 0, sparks: false },
    { kmh: 300, lift: 0.137, strength: 1, scrape: 1, sparks: true },
  ])('thumps once and lifts the car by its speed: %o', ({ kmh, lift, strength, scrape, sparks }) => {
    let sparked = false;
    setBumpRoute(bumps, route);
    const { thumps, highest, endsAt } = rollOver(
      at,
      kmh,
      () => 0,
      (...step) => {
        rideBumps(bumps, ...step);
        sparked ||= bumps.strike.sparks.count > 0 && bumps.glow.visible;
      },
    );
    // The gap between the axles' strikes is 2.6 m over kmh / 3.6, which is 9.36 / kmh: about 0.094
    // s at 100 km/h.
    expect(thumps).toEqual([[expect.closeTo(strength), expect.closeTo(9.36 / kmh), expect.closeTo(scrape)]]);
    expect(highest).toBeGreaterThan(0.7 * lift);
    // `lift` is `bumpStrike` at that speed: 0.012 + 0.125 = 0.137 m at 300 km/h. The body takes
    // the mean of two axles that peak at different moments, so it stays below.
    expect(highest).toBeLessThan(lift);
    expect([sparked, bumps.glow.visible, endsAt]).toEqual([sparks, false, { y: 0, pitch: 0 }]);
  });

  test('is drawn in its chunk alone, and sets another car down again once that stops being bounced', () => {
    const chunks = [-1, 0, 1].map((offset) => {
      const chunk = new Group();
      if (bumps.plan) placeBumps(bumps.plan, chunk, Math.floor(at / 48) + offset);
      return chunk.children.map(({ position }) => position.z);
    });
    expect(chunks).toEqual([[], [expect.closeTo(-(at % 48))], []]);

    const model = new Mesh();
    bounceOtherCar(bumps, model, 4.2, 25, at + 1);
    settleOtherCars(bumps);
    // The car was bounced since the last settling, so the first call leaves it raised; the second
    // finds no new bounce and levels it.
    expect(model.position.y).toBeGreaterThan(0);
    settleOtherCars(bumps);
    expect([model.position.y, model.rotation.x]).toEqual([0, 0]);
  });
});

describe('an island', () => {
  const [{ a, b }] = route.ilhas;
  function attached() {
    const host = { route, traffic: new TrafficManager(), player: testDriver({ speed: 30 }) };
    const islands = new AvenueIslands();
    attachIslands(islands, host);
    return { ...host, islands };
  }

  // Lift is 0.22 m times the share of a 2 m wide car that overlaps 3.95 to 7.7. At x 3.15 the car
  // reaches 4.15, so 0.2 of 2 m gives 0.022.
  test.each([
    ['driven over', () => 5.4, 2, 0.22],
    ['straddled', () => 3.95, 2, 0.11],
    ['brushed', () => 3.15, 0, 0.022],
    ['mounted from the side', (past: number) => (past < 10 ? 1.8 : 5.4), 2, 0.22],
    ['passed', () => 1.8, 0, 0],
  ])('%s', (_, xAt, kerbs, lift) => {
    const { islands } = attached();
    const { thumps, highest } = rollOver(a, 60, xAt, (...step) => hopIslands(islands, ...step));
    expect(thumps).toHaveLength(kerbs);
    // One digit allows an error below 0.05 m, which leaves room for the small bounce on top of the
    // island's height.
    expect(highest).toBeCloseTo(lift, 1);
  });

  test('is never driven over by traffic', () => {
    const { islands, traffic, player } = attached();
    const cars = [-60, -110].map((z) => spawnAt(traffic, 'sedan', laneX(3), z, 22));
    for (let d = a - 400; d < b; d += player.speed * DT) {
      clearIslandLane(islands, d);
      updateTraffic(traffic, DT, player, 1, true);
      // Car z is relative to the player and negative ahead, so `d - z` is the car's distance along
      // the route.
      expect(traffic.cars.filter(({ x, z }) => x > 3 && d - z > a && d - z < b)).toEqual([]);
    }
    // Shows that the first car really changed lane, since an empty list above could also come from
    // cars that never got there.
    expect(cars[0].lane).toBeLessThan(3);
  });
});
