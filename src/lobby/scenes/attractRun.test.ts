// The film behind the menu, played for many minutes without a renderer.
import { afterEach, expect, test, vi } from 'vitest';
import { damp } from '@/base/maths';
import { seededRandom, withRandom } from '@/base/seededGenerators';
import type { Game } from '@/core/Game';
import { shapeRoadForCar } from '@/core/race/road/roadContact';
import { CameraRig } from '@/player/camera/CameraRig';
import { PlayerCar } from '@/player/PlayerCar';
import { ZONE_TRAFFIC } from '@/road/route/highwayThemes';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import { PoliceManager } from '@/traffic/police/PoliceManager';
import { TrafficManager } from '@/traffic/TrafficManager';
import { heliStage } from '../../../tests/support/driving/heliStage';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { stopFilm, updateCinematic } from './attractRun';
import { CineState } from './CineState';
import { cineView } from './sceneSwitch';
import { SHOTS } from './shotPoses';

installCanvas();
// Also puts back the real date, which `lobby` replaces.
afterEach(() => vi.useRealTimers());

/**
 * These are 0.2 to 0.4 m lower than the heights that `cineAvoidCars` steers by, so a camera just
 * above a roof is no fault.
 */
const ROOF_M = { truck: 3.8, van: 2.5, suv: 1.9, sedan: 1.5, hatch: 1.5, police: 1.7 };

async function lobby(seed: number, aspect: number) {
  // Must come before `new CineState()`, which seeds its pilot from the clock: seed 1 gives the
  // pilot 8. Only the date is replaced, so real timers still run for the wait below.
  vi.setSystemTime(seed);
  const { world, director, context } = heliStage({
    route: new RouteGenerator({ seed }),
    worldDistance: 0,
    time: 0,
    zone: { tunnelK: 0 },
    settings: { steerAssist: true },
    powers: { lightsOff: false },
    rig: new CameraRig(aspect),
    cine: new CineState(),
    menuIdle: { idle: false },
    player: new PlayerCar(),
    traffic: new TrafficManager(),
    police: new PoliceManager(),
  });
  // The cast hides that this is only part of a game. Whatever else the film comes to read has to
  // be added to the world above.
  const game = Object.assign(world, { heli: director }) as unknown as Game;
  const random = seededRandom(seed);
  context.stage = 'menu';
  director.update(0, context);
  await vi.waitUntil(() => director.warmDone);

  function step(dt: number): void {
    const { route, zone, worldDistance } = game;
    route.ensure(worldDistance);
    const { type } = route.segmentAt(worldDistance);
    shapeRoadForCar(game.player, route, worldDistance, false);
    // Has to be set afresh in each step, because the film multiplies it by 0.33 every time: left
    // alone, 1 would become 0.33, then 0.11, and the traffic would die out.
    game.traffic.densityScale = ZONE_TRAFFIC[type];
    context.tunnel = zone.tunnelK = damp(zone.tunnelK, Number(type === 'tunnel'), 3, dt);
    game.time += dt;
    // The generator is made once per lobby and carries on from step to step, so a seed stands for
    // one whole run.
    withRandom(random, () => updateCinematic(game, dt));
    cineView(game);
    director.update(dt, context);
  }
  return { game, step };
}

/** What the camera is inside of, if anything. */
function cameraIsIn({ cine, route, worldDistance, traffic, player }: Game): string | null {
  const { x, y, z } = cine.out.pos;
  // Positive `z` lies behind the car, so a camera at `z` 10 is over the road 10 m back.
  const d = worldDistance - z;
  const { type } = route.segmentAt(d);
  // Negative inside the wall and positive beyond it.
  const beyondWallM = Math.abs(x) - ROAD_HALF_WIDTH - route.shoulderAt(d, x);
  // Written as a negation so that NaN counts as a fault too.
  if (!(y >= 0.3)) return 'the ground';
  // `cineClear` stays 0.4 m from a plain tunnel's wall and at most 7.6 m high, so both limits
  // leave 0.1 m to spare.
  if (type === 'tunnel' && (beyondWallM > -0.3 || y > 7.7)) return 'a tunnel';
  if (type === 'city' && beyondWallM > 5) return 'a building';
  if (Math.abs(x - player.x) < 1.1 && Math.abs(z) < 2.5 && y < 1.4) return 'the car';
  // A car 2 m wide counts as hit within 1.1 m of its middle, while `stepAside` leaves 1.35 m.
  const within = (offset: number, size: number) => Math.abs(offset) < size / 2 + 0.1;
  const struck = traffic.cars.find(
    (car) => y < ROOF_M[car.kind] && within(x - car.x, car.build.width) && within(z - car.z, car.build.length),
  );
  return struck ? `a ${struck.kind}` : null;
}

test.each([
  { seed: 1, aspect: 16 / 9, fps: 60 },
  { seed: 2, aspect: 390 / 844, fps: 30 },
  { seed: 3, aspect: 16 / 9, fps: 20 },
  { seed: 4, aspect: 390 / 844, fps: 60 },
])(
  '20 minutes at $fps frames a second: every shot is taken, and none from inside anything',
  async ({ seed, aspect, fps }) => {
    const { game, step } = await lobby(seed, aspect);
    const { cine, traffic, police } = game;
    const shots = new Set<string>();
    // Counts frames by shot and obstacle, so a failure names the shot and shows how long it
    // lasted.
    const faults: Record<string, number> = {};
    const steps = 20 * 60 * fps;
    const seen = { pursued: 0, struck: new Set<number>(), mostCars: 0 };
    for (let i = 0; i < steps; i++) {
      step(1 / fps);
      shots.add(cine.kind);
      const inside = cameraIsIn(game);
      if (inside) faults[`${cine.kind} in ${inside}`] = (faults[`${cine.kind} in ${inside}`] ?? 0) + 1;
      if (police.behind && police.behind.z < 60) seen.pursued++;
      // One contact can last many frames, so strikes are grouped into spans of five seconds: 7.6 s
      // and 12.4 s both round to 2 and count once.
      if (traffic.result.crashWith) seen.struck.add(Math.round(game.time / 5));
      seen.mostCars = Math.max(seen.mostCars, traffic.cars.length);
    }
    expect(faults).toEqual({});
    // Works both ways: no kind of shot may be missing, and none may be unknown to `SHOTS`.
    expect([...shots].sort()).toEqual(Object.keys(SHOTS).sort());
    // Pursuits may end and be called again, so gaps are allowed: at 60 frames a second, more than
    // 43,200 of the 72,000 steps need a police car close behind.
    expect(seen.pursued / steps).toBeGreaterThan(0.6);
    expect(seen.struck.size).toBeLessThanOrEqual(2);
    expect(seen.mostCars).toBeLessThan(20);
  },
);

test('the end of the film leaves nothing of it to the race', async () => {
  const { game, step } = await lobby(1, 16 / 9);
  const { rig, traffic, police, player } = game;
  // The first call comes after 1.2 s. Stopping sooner would leave no police to clear, and without
  // a single step `stopFilm` would return at once.
  while (police.count === 0) step(1 / 30);
  stopFilm(game);
  // The film switches the steering assist off in every step, so `true` shows that the player's own
  // setting was put back.
  expect([rig.override, traffic.cars, police.status, player.x, player.rules.assist]).toEqual([
    null,
    [],
    'none',
    0,
    true,
  ]);
});
