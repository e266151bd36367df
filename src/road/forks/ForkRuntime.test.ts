/*
 * Drives a simulated car through a planned fork and checks that the separate systems agree on it.
 * A helper builds a real route, traffic, police and player, attaches one shared fork runtime to
 * them, and returns a step function that the tests call at increasing distances. The host's two
 * callbacks are mocks, so radar hits can be counted. The cases cover side keeping, a steady view
 * at both ends, the radar and the ticker.
 */
import { Group } from 'three';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { PlayerCar } from '@/player/PlayerCar';
import { BEND_UNIFORMS, bendOffsetOf, sampleBend } from '@/render/bend/worldBend';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { SIDES, type Side } from '@/track/routeModel';
import { laneX } from '@/track/tuning';
import { PoliceManager, startPursuit, updatePolice } from '@/traffic/police/PoliceManager';
import { animateTraffic, TrafficManager, updateTraffic } from '@/traffic/TrafficManager';
import { spawnAt } from '@/traffic/trafficSpawning';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { forkEnvelope, type RoadFork } from './ForkPlanner';
import {
  attachForks,
  detachForks,
  ForkRuntime,
  forksAfterPlayer,
  forkTicker,
  frameForks,
  inForkTunnel,
} from './ForkRuntime';

installCanvas();

const DT = 1 / 30;
const level = () => 0;
const forks = new ForkRuntime();
// The runtime and the bend uniforms outlive a test; detaching closes the median, so the next test
// starts on an unsplit road.
afterEach(() => detachForks(forks));

/** A run on a road with a tunnel fork, which the player's car passes through at the x that the test sets. */
function runToFork() {
  const route = new RouteGenerator({ seed: 3 });
  // Must come before attaching, which plans forks just for the highways generated so far.
  route.ensure(100_000);
  const police = new PoliceManager();
  const player = new PlayerCar();
  const traffic = new TrafficManager();
  const host = {
    route,
    world: { forks: null },
    traffic,
    police,
    drivers: [police],
    player,
    follow: [new Group()],
    holdRivals: vi.fn(),
    onRadar: vi.fn(),
  };
  // At 100 percent the hash check turns no highway down, so a fork comes wherever one fits.
  attachForks(forks, host, { straight: false, pct: 100, radar: true });
  const fork = forks.run?.plan.list.find(({ kind }) => kind === 'tunel') as RoadFork;
  player.speed = 55;
  const stepAt = (d: number) => {
    // The fork multiplies the density by 1.3 in each step near it, which would compound without
    // this reset.
    traffic.densityScale = 1;
    forksAfterPlayer(forks, d, DT);
    sampleBend(level, level, d);
    frameForks(forks, d);
  };
  return { ...host, fork, stepAt };
}

describe.each(SIDES)('a fork taken on side %i', (side) => {
  test('player, traffic, police, effects and the view agree on every car’s side', () => {
    const { fork, stepAt, player, traffic, police, follow } = runToFork();
    const sides = new Map<object, number>();
    let carsSeenInside = 0;
    withRandom(seededRandom(side + 5), () => {
      for (const lane of [0, 3]) startPursuit(police, spawnAt(traffic, 'police', laneX(lane), 12, player.speed));
      for (let d = fork.a - 400; d < fork.b + 100; d += 55 * DT) {
        // Once inside, the driver does all he can to get across.
        player.speed = 55;
        // The side is taken at 2 m from the centre. Later the car drifts 0.1 m a step inwards,
        // from 1.5 to 1.4 at full opening, and is pushed back to 1.5.
        player.x = d < fork.a + 5 ? side * 2 : player.x - side * 0.1;
        player.vx = -side * 3;
        stepAt(d);
        animateTraffic(traffic, d / 55, DT);
        updateTraffic(traffic, DT, player, 1, true);
        police.bust = 0;
        updatePolice(police, DT, player, traffic, 55);

        // A car object that leaves the traffic and returns may take a new side.
        for (const car of sides.keys()) if (!traffic.cars.some((other) => other === car)) sides.delete(car);
        for (const car of traffic.cars) {
          const opening = forkEnvelope(fork, d - car.z);
          if (opening === 0) continue;
          carsSeenInside++;
          expect(Math.sign(car.x)).toBe(sides.get(car) ?? Math.sign(car.x));
          // The limit grows with the opening: half open, a car must stay beyond 0.725 m, less 2 cm
          // of tolerance.
          expect(Math.abs(car.x)).toBeGreaterThan(1.45 * opening - 0.02);
          sides.set(car, Math.sign(car.x));
        }
        if (d < fork.ta || d >= fork.tb) continue;
        expect([player.x, Math.sign(follow[0].position.x), BEND_UNIFORMS.uForkCar.value.y]).toEqual([
          side * 1.5,
          side,
          side,
        ]);
        // The view stays with the player's carriageway, so the other lies twice 13 m away.
        expect([bendOffsetOf(player.x, 0).x, bendOffsetOf(-player.x, 0).x]).toEqual([
          expect.closeTo(0, 2),
          expect.closeTo(-26 * side, 2),
        ]);
        expect([forks.innerScrape, inForkTunnel(forks, d)]).toEqual([true, side === fork.busy]);
      }
    });
    // Guards against passing with hardly a car checked.
    expect(carsSeenInside).toBeGreaterThan(1000);
    expect([BEND_UNIFORMS.uFork.value.w, follow[0].position.x]).toEqual([0, 0]);
  });

  test('the road ahead does not jump when the view changes hands at the nose and the tail', () => {
    const { fork, stepAt, player } = runToFork();
    player.x = side * 3;
    const roadAt = (d: number) => {
      stepAt(d);
      return SIDES.flatMap((half) => [-60, -150, -300].map((z) => bendOffsetOf(half * 3, z).x));
    };
    for (const end of [fork.a, fork.b]) {
      // Two centimetres apart, these samples straddle the switch between the player's current side
      // and the side fixed at the nose.
      const before = roadAt(end - 0.01);
      // The samples lie 30 m apart, and widen the road where it turns.
      expect(roadAt(end + 0.01)).toEqual(before.map((x) => expect.closeTo(x, 1)));
    }
  });
});

test.each([
  ['on the expressway, too fast', 'open', 51, false, 1],
  ['within the limit', 'open', 50, false, 0],
  ['with the lights off', 'open', 70, true, 0],
  ['on the other side', 'busy', 70, false, 0],
] as const)('the radar, %s', (_, road, speed, lightsOff, calls) => {
  const { fork, stepAt, player, police, onRadar } = runToFork();
  Object.assign(player, { x: fork[road] * 4, speed });
  player.lights.lightsOff = lightsOff;
  // Several steps fall within the radar's 60 m, yet it may fire once per fork.
  for (let d = fork.a; d < fork.b; d += 2) stepAt(d);
  expect([onRadar.mock.calls.length, police.count]).toEqual([calls, calls]);
});

test('the ticker names both ways from left to right, until the nose', () => {
  const { fork } = runToFork();
  const labels: Record<Side, string> = { [-1]: 'Túnel ou Expressa', 1: 'Expressa ou Túnel' };
  expect(forkTicker(forks, fork.a - 1000)).toEqual({ label: labels[fork.busy], distance: 1000 });
  expect([forkTicker(forks, fork.a - 1200), forkTicker(forks, fork.a)]).toEqual([null, null]);
});
