/*
 * Drives a simulated player through the first pass of a seeded route and checks what the director
 * does to traffic, police, signs and the roadblock. Route, traffic and scripted cars are the real
 * ones; only the host's callbacks are mocks or fixed answers. `drivePass` runs the steps in a
 * fixed order and hands each one to the test's `watch`, which collects or checks the state. The
 * last test skips the drive and steps the scripted cars directly.
 */
import { expect, test, vi } from 'vitest';
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import type { TougePass } from '@/track/routeModel';
import { PoliceManager } from '@/traffic/police/PoliceManager';
import { obstaclesOf } from '@/traffic/roadObstacles';
import { TrafficManager, updateTraffic } from '@/traffic/TrafficManager';
import { testDriver } from '../../../tests/support/driving/highway';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import {
  attachTouge,
  detachTouge,
  TougeDirector,
  tougeEvents,
  tougeInfinite,
  tougeTicker,
  tougeZone,
} from './TougeDirector';
import { armTougeCars, TougeCars, updateTougeCars } from './tougeCars';

// Leaf textures are drawn on a canvas, so one must be available before a director builds its
// stock.
installCanvas();

/**
 * At `SPEED` this makes 1.5 m per step.
 */
const DT = 1 / 30;
const SPEED = 45;

/** Drives through a pass at one x, calling `watch` after every step. */
function drivePass(
  x: number,
  watch: (d: number, director: TougeDirector) => void,
  startOf = (pass: TougePass) => pass.a - 1600,
  { hasRoadblocks = true, isHaunted = false } = {},
) {
  const route = new RouteGenerator({ seed: 8, touge: true, showFirst: 'touge' });
  const [pass] = route.touges;
  const director = new TougeDirector();
  const host = {
    route,
    traffic: new TrafficManager(),
    drivers: [new PoliceManager()],
    player: testDriver({ x, speed: SPEED }),
    low: false,
    synced: true,
    replayed: false,
    hasRoadblockAt: () => hasRoadblocks,
    isHauntedAt: () => isHaunted,
    holdRivals: vi.fn(),
    setDense: vi.fn(),
    popup: vi.fn(),
    prepare: vi.fn(),
  };
  attachTouge(director, host);
  withRandom(seededRandom(1), () => {
    // Goes on well beyond the 80 m for which a pass stays current after its end, so the tests also
    // see the director let go of it.
    for (let d = startOf(pass); d < pass.end + 200; d += SPEED * DT) {
      // The director only ever sets the density to 0, so it has to be restored before each step.
      // `tougeZone` comes next because it sets `d0`, from which the limits and sync zones used by
      // the traffic are worked out.
      host.traffic.densityScale = 1;
      tougeZone(director, d, DT, true);
      updateTraffic(host.traffic, DT, host.player, 0, true);
      tougeEvents(director, DT, d, true);
      watch(d, director);
    }
  });
  return { ...host, pass, director };
}

test('a pass is announced once, counts down to its funnel and its roadblock, and leaves nothing behind', () => {
  const signs: (string | null)[] = [];
  const { pass, popup, director, traffic, drivers, setDense } = drivePass(2.3, (d, touge) => {
    const sign = tougeTicker(touge, d)?.label ?? tougeInfinite(touge, d);
    // Keeps changes only. The list starts empty, so the initial null is recorded too.
    if (sign !== signs.at(-1)) signs.push(sign);
  });
  expect(popup.mock.calls).toEqual([['Serra à frente', `${pass.name} · pista simples, mão dupla`]]);
  expect(signs).toEqual([
    null,
    `${pass.name} · pista simples`,
    `${pass.name} · nitro infinito`,
    'Bloqueio à frente',
    null,
  ]);

  // Taken out before `detachTouge` sets both to null. They expect a z relative to the player, so
  // `shownAt` passes `d0 - d`, which they turn back into `d`.
  const { hideSync, ghostSync } = traffic.sync;
  const shownAt = (d: number) =>
    hideSync?.(director.d0 - d) ? 'no' : ghostSync?.(director.d0 - d) ? 'as a ghost' : 'yes';
  expect([pass.a - 500, pass.a - 300, pass.a, pass.block, pass.block + 100, pass.block + 300].map(shownAt)).toEqual([
    'yes',
    'as a ghost',
    'no',
    'no',
    'as a ghost',
    'yes',
  ]);

  detachTouge(director);
  expect([traffic.copLaneBlocked, traffic.sync.hideSync, drivers[0].narrow, setDense.mock.lastCall]).toEqual([
    null,
    null,
    null,
    [0],
  ]);
  // The scripted cars and the roadblock must have left the group, so only the traffic's own cars
  // remain.
  expect(traffic.group.children).toHaveLength(traffic.cars.length);
});

test.each([
  ['in the oncoming lane is hit by the drifters', -2.3, true],
  ['in the own lane is not', 1.2, false],
])('a driver %s', (_, x, hit) => {
  let drifterHits = 0;
  let mostDrifters = 0;
  let blockMet = false;
  drivePass(x, (d, { events, stock, cur, host }) => {
    const drifters = stock().pool.cars.filter((car) => car.active && car.drift);
    mostDrifters = Math.max(mostDrifters, drifters.length);
    // Compared by identity: a crash into the roadblock is reported as a fresh record and can't be
    // mistaken for a car.
    if (drifters.some((car) => car === events.crash)) drifterHits++;
    if (!cur || !host) return;
    expect(obstaclesOf(host.traffic), 'those who drive by computer know of them').toEqual(
      expect.arrayContaining(drifters),
    );
    // Events are cleared in every step, so a hit near the roadblock has to be remembered.
    if (Math.abs(d - cur.pass.block) < 10) blockMet ||= events.crash !== null || events.broke !== null;
    if (d > cur.pass.narrowFrom && d < cur.pass.narrowTo) {
      expect(host.drivers[0].narrow?.(0)).toBeCloseTo(3.8);
      expect(host.traffic.cars.filter((car) => car.x < 0 && Math.abs(car.z) < 40)).toEqual([]);
    }
  });
  expect([mostDrifters, drifterHits > 0, blockMet]).toEqual([3, hit, true]);
});

test('without roadblocks the way out of a pass is free, and none is announced', () => {
  // A set, so that one differing value anywhere on the way would show up beside the expected two.
  const seen = new Set<unknown>();
  const watch = (d: number, director: TougeDirector) => {
    // Before this point the ticker rightly counts down to the funnel.
    if (director.cur && d > director.cur.pass.narrowFrom)
      seen.add(director.block.distance).add(tougeTicker(director, d));
  };
  drivePass(1.2, watch, undefined, { hasRoadblocks: false });
  expect([...seen]).toEqual([-1, null]);
});

test('on a haunted road, where nobody can brake, a pass sends no cars', () => {
  // Summed over all steps, so a car that is active for a single step fails the test.
  let sent = 0;
  const watch = (_: number, { stock }: TougeDirector) => {
    sent += stock().pool.cars.filter(({ active }) => active).length;
  };
  drivePass(1.2, watch, undefined, { isHaunted: true });
  expect(sent).toBe(0);
});

// The drive starts at `open`, and the notice is given only before `narrowTo`.
test('nobody who joins behind a pass is told that it lies ahead', () => {
  const { popup } = drivePass(
    2.3,
    () => undefined,
    ({ open }) => open,
  );
  expect(popup).not.toHaveBeenCalled();
});

test('no scripted car comes against a player who has jumped past the narrow road', () => {
  const route = new RouteGenerator({ seed: 8, touge: true, showFirst: 'touge' });
  const [pass] = route.touges;
  const pool = new TougeCars();
  // Armed as for a normal approach, then stepped once at `open`, as if the player had skipped
  // everything between.
  armTougeCars(pool, pass, false);
  updateTougeCars(pool, DT, pass.open, testDriver(), route, true);
  expect(pool.cars.filter(({ active }) => active)).toHaveLength(0);
});
