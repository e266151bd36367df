// The helicopter over real roads: how it flies, what it keeps clear of, and when it comes and goes.
import { Raycaster, Vector3 } from 'three';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { seededRandom } from '@/base/seededGenerators';
import { WorldMaterials } from '@/road/chunk/WorldMaterials';
import { portal } from '@/road/pieces/specialBuilders';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import { PoliceManager, startPursuit } from '@/traffic/police/PoliceManager';
import { TrafficManager } from '@/traffic/TrafficManager';
import { spawnAt } from '@/traffic/trafficSpawning';
import { heliStage } from '../../../tests/support/driving/heliStage';
import { testDriver } from '../../../tests/support/driving/highway';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { AirLimits, AirQuery, airLimits, HeliAirspace, roadsideWalls } from './HeliAirspace';
import { HeliFlight, spawnFlight, updateFlight } from './HeliFlight';
import { heliLightBar, heliMaterials } from './heliModel';

installCanvas();
const DT = 1 / 30;

// With no fake timers switched on, this pins the Date alone, so code that reads the clock sees the
// same moment in every test. useRealTimers() lifts the pin again.
beforeEach(() => vi.setSystemTime(1));
afterEach(() => vi.useRealTimers());

/** A road with nothing on it or beside it. */
function emptyRoute(): RouteGenerator {
  const route = new RouteGenerator({ seed: 1 });
  // The copy is made before splice removes anything, so the first generated segment lives on as
  // the one road, 1e9 m long.
  route.segments.splice(0, Infinity, { ...route.segments[0], type: 'viaduct', end: 1e9 });
  // An empty highways list also tells follow() not to call ensure(), so the route stays as it was
  // built here.
  route.overpasses.length = route.highways.length = 0;
  return route;
}

/** An empty route with a tunnel from 960 to 1,920 m. */
function routeWithTunnel(): RouteGenerator {
  const route = emptyRoute();
  const [open] = route.segments;
  // The three pieces share their borders at 960 and 1,920 m, leaving no gap, and the last one
  // inherits the far end of 1e9 m.
  route.segments.splice(
    0,
    1,
    { ...open, end: 960 },
    { ...open, type: 'tunnel', start: 960, end: 1920 },
    { ...open, start: 1920 },
  );
  return route;
}

describe('flight', () => {
  /** Follows a weaving car, and calls `each` after every step with how far the step jumped. */
  function follow(
    route: RouteGenerator,
    seed: number,
    speed: number,
    metres: number,
    each: (flight: HeliFlight, d: number, jumpM: number) => void,
  ) {
    // The loop moves worldDistance forward on this same object, which is how the airspace learns
    // where the car has got to.
    const road = { route, worldDistance: 0 };
    const flight = new HeliFlight(new HeliAirspace(road), seededRandom(seed));
    const car = { x: 0, speed };
    spawnFlight(flight, car, seed % 2 === 0);
    // Distance ends the loop, not time: 30,000 m at 55 m/s take about 545 s, or some 16,400 steps.
    for (let time = 0; road.worldDistance < metres; time += DT) {
      const { x, y } = flight.p;
      road.worldDistance += speed * DT;
      if (route.highways.length > 0) route.ensure(road.worldDistance);
      car.x = 5 * Math.sin(0.6 * time);
      updateFlight(flight, DT, car, time);
      // Smaller z is further ahead, so a helicopter at z -40 is 40 m further along the route than
      // the car. The jump counts sideways and vertical movement but not z, and the first step
      // reports 0 because it has no flown step before it.
      each(flight, road.worldDistance - flight.p.z, time === 0 ? 0 : Math.hypot(flight.p.x - x, flight.p.y - y));
    }
  }

  test('flies all its moves, banks into its pull, and dives over the car', () => {
    const modes = new Set<string>();
    // Starting from Infinity makes the upper bound on nearestM fail if no dive ever takes place.
    const seen = { nearestM: Infinity, lowestM: Infinity, mostRoll: 0, bankedIn: 0, bankedOut: 0 };
    follow(emptyRoute(), 1, 55, 30_000, ({ mode, p, roll, aSm, yaw }) => {
      modes.add(mode);
      if (mode === 'dive') seen.nearestM = Math.min(seen.nearestM, p.length());
      seen.lowestM = Math.min(seen.lowestM, p.y);
      seen.mostRoll = Math.max(seen.mostRoll, Math.abs(roll));
      // Projects the smoothed acceleration onto the helicopter's own right-hand axis. A roll of
      // the opposite sign leans into the pull: at yaw 0, aSm.x = 3 with roll -0.3 gives -0.9 and
      // counts as bankedIn. Rolls up to 0.2 are left out, since their sign says little.
      const toItsRight = aSm.x * Math.cos(yaw) - aSm.z * Math.sin(yaw);
      if (Math.abs(roll) > 0.2) seen[roll * toItsRight < 0 ? 'bankedIn' : 'bankedOut']++;
    });
    expect([...modes].sort()).toEqual(['ahead', 'away', 'dive', 'flank', 'inbound', 'orbit', 'turn']);
    expect(seen.nearestM).toBeLessThan(12);
    expect(seen.lowestM).toBeGreaterThanOrEqual(6.5);
    expect(seen.mostRoll).toBeGreaterThan(0.4);
    expect(seen.bankedOut).toBeLessThan(seen.bankedIn / 10);
  });

  test.each([
    [1, 45],
    [2, 60],
    [3, 75],
    [4, 95],
  ])('road %i at %i m/s: touches no wall, bridge or tunnel mouth', (seed, speed) => {
    const route = new RouteGenerator({ seed, biomes: true, neve: true, b3: true, velmirReal: true, solo: true });
    const touched: string[] = [];
    const jumps: number[] = [];
    follow(route, seed, speed, 150_000, ({ p, space, mode }, d, jumpM) => {
      const segment = route.segmentAt(d);
      const skidsY = p.y - 2.4;
      // How far the outer side, 1.2 m from the centre line of the helicopter, reaches past the
      // shoulder; negative while it is over the road. A wall is touched once this exceeds the
      // wall's offset with the skids below its top.
      const beyondM = Math.abs(p.x) + 1.2 - ROAD_HALF_WIDTH - route.shoulderAt(d, p.x);
      const inWall = roadsideWalls(segment, p.x).some(([offsetM, heightM]) => beyondM > offsetM && skidsY < heightM);
      // The body is taken as the stretch from the skids up to p.y, and it hits a span when that
      // stretch overlaps the one from bottom to top.
      const inSpan = space.spans.some(({ a, b, bottom, top }) => d > a && d < b && p.y > bottom && skidsY < top);
      if (inWall || inSpan) touched.push(`${mode} at ${Math.round(d)} m`);
      // More than 2.5 m in a thirtieth of a second would be over 75 m/s across or upwards, so such
      // a step counts as being put back and not as flying.
      if (jumpM > 2.5) jumps.push(jumpM);
    });
    expect(touched).toEqual([]);
    // It flies clear: being put back is the rare exception.
    expect(jumps.length).toBeLessThanOrEqual(2);
    expect(Math.max(0, ...jumps)).toBeLessThan(6);
  });

  test('flies over the mountain of a tunnel as the scenery builds it, never through it', () => {
    const mouthM = 960;
    // The portal is built with its mouth at z 0, so groundAt() turns a route distance into mouthM
    // - d: 1,020 m becomes z -60.
    const rock = portal(new WorldMaterials(1, false), { edge: ROAD_HALF_WIDTH + 1.4, z: 0 }, 'TÚNEL');
    // No renderer runs here to refresh the world matrices, and the raycaster relies on them.
    rock.updateMatrixWorld(true);
    const plumb = new Raycaster(new Vector3(), new Vector3(0, -1, 0));
    const groundAt = (x: number, d: number) => {
      plumb.ray.origin.set(x, 500, mouthM - d);
      // Hits come sorted by distance, so the first one from 500 m up is the highest surface. Where
      // the ray meets nothing, the ground is at 0.
      return plumb.intersectObject(rock).at(0)?.point.y ?? 0;
    };
    // Proves that the ray really finds the mountain; with no rock under it, the flights below
    // would pass without testing anything.
    expect(groundAt(0, mouthM + 60)).toBeGreaterThan(30);

    const struck = new Set<string>();
    for (let seed = 1; seed <= 60; seed++) {
      follow(routeWithTunnel(), seed, 30 + seed, mouthM + 300, ({ p, mode }, d) => {
        // Limits the costly raycast to the stretch from 890 to 1,150 m. The set keeps one entry
        // per flight and mode, however many steps strike.
        if (Math.abs(d - mouthM - 60) < 130 && p.y - 2.4 < groundAt(p.x, d)) struck.add(`flight ${seed}, ${mode}`);
      });
    }
    expect([...struck]).toEqual([]);
  });

  test('a tunnel inside a biome has the walls of a tunnel', () => {
    const [, tunnel] = routeWithTunnel().segments;
    expect(roadsideWalls({ ...tunnel, biome: 'serra' }, 1)).toEqual(roadsideWalls(tunnel, 1));
  });

  test('a tunnel is passed high over its mouth and lower over its tube', () => {
    const space = new HeliAirspace({ route: routeWithTunnel(), worldDistance: 0 });
    // Equal ends make the query ask about a single point of the road, and fresh objects keep one
    // distance from colouring the next.
    const floorAt = (d: number) =>
      airLimits(space, Object.assign(new AirQuery(), { spansFrom: d, spansTo: d, height: 20 }), new AirLimits()).floor;
    expect([900, 960, 1110, 1500, 1920, 2000].map(floorAt).map((m) => +m.toFixed(1))).toEqual([
      0, 40, 40, 13.8, 23.6, 0,
    ]);
  });
});

describe('director', () => {
  function race() {
    const stage = heliStage({
      route: emptyRoute(),
      worldDistance: 0,
      player: testDriver({ speed: 60 }),
      traffic: new TrafficManager(),
      police: new PoliceManager(),
    });
    const { world, director, context } = stage;
    const run = (seconds: number, each = () => {}) => {
      // Stopping at half a step absorbs rounding in the countdown, so run(DT) is exactly one step
      // and run(1) is thirty.
      for (let left = seconds; left > DT / 2; left -= DT) {
        each();
        director.update(DT, context);
      }
    };
    const pursue = () => startPursuit(world.police, spawnAt(world.traffic, 'police', 0, 20, 60));
    const bringHeli = () => {
      // Summons before every step until the helicopter is active, but gives up after 60 simulated
      // seconds, so a failure shows up in the assertions and not as an endless loop.
      for (let left = 60; left > 0 && director.phase !== 'active'; left -= DT) run(DT, () => director.summon());
    };
    return { ...stage, run, pursue, bringHeli };
  }

  test('passing police cars in a pursuit counts once each, and brings the helicopter', () => {
    const { world, director, told, run, pursue } = race();
    const overtake = (car: { z: number }) => {
      car.z = -5;
      // Thirty steps of a third of a metre carry the car from z -5 to 5, past the player at 0.
      run(1, () => (car.z += 10 * DT));
    };
    pursue();
    const length = world.police.pursuitLength;
    const [first, second, third] = [2, 4, 6].map((x) => spawnAt(world.traffic, 'police', x, -5, 50));
    overtake(first);
    // The second pass of the same car must add nothing: heat is still about 49.5 afterwards.
    overtake(first);
    expect(director.heat.value).toBeCloseTo(49.5, 0);
    expect(told.chip).toBe('heat');

    overtake(second);
    overtake(third);
    expect([told.chip, world.police.spotter]).toEqual(['inbound', true]);
    run(20);
    expect([told.chip, told.news, world.police.pursuitLength]).toEqual(['active', ['come'], length + 20]);
    expect(told.levels[0]).toBeGreaterThan(0);
  });

  test('the beam holds a weaving car, but for its short searches', () => {
    const { world, director, run, pursue, bringHeli } = race();
    pursue();
    bringHeli();
    let steps = 0;
    let lit = 0;
    run(60, () => {
      world.player.x = 4 * Math.sin(0.02 * steps++);
      // With no helicopter the aim lies at Infinity, so the step counts as unlit.
      const { x, z } = director.unit?.beam.aim ?? { x: Infinity, z: 0 };
      if (Math.hypot(x - world.player.x, z) < 2.5 && director.unit?.light.group.visible) lit++;
    });
    expect(lit / steps).toBeGreaterThan(0.65);
    // The upper bound matters as much as the lower one: a beam that held the car throughout would
    // mean that the searches had stopped.
    expect(lit / steps).toBeLessThan(0.95);
  });

  test('a tunnel shakes it off, and for a while nothing brings it back', () => {
    const { world, director, context, told, run, pursue, bringHeli } = race();
    pursue();
    bringHeli();
    context.tunnel = 1;
    run(DT);
    expect([director.phase, told.news, told.chip, world.police.spotter]).toEqual([
      'leaving',
      ['come', 'lost'],
      null,
      false,
    ]);
    // Boosting stays on for the whole wait, and heat must still end at 0.
    world.player.boosting = true;
    run(24);
    expect([director.phase, director.heat.value, told.levels[0]]).toEqual(['none', 0, 0]);
    director.summon();
    run(1);
    expect(director.phase).toBe('none');
  });

  test('it gives up on a driver who provokes nobody, and hovers a moment over a wreck', () => {
    const { director, context, told, run, bringHeli } = race();
    bringHeli();
    run(28);
    expect(told.news).toEqual(['come', 'gaveUp']);
    bringHeli();
    context.stage = 'ending';
    run(3);
    expect(director.unit?.flight.mode).toBe('hover');
    run(1);
    expect(director.phase).toBe('leaving');
  });

  test('a driver who is back on the road is hunted on, and not escorted', () => {
    const { world, director, context, run, bringHeli, pursue } = race();
    pursue();
    bringHeli();
    for (let revives = 0; revives < 2; revives++) {
      context.stage = 'ending';
      // Three seconds is still within the hover over a wreck, which the test above sees end by the
      // fourth, so the driver returns before the helicopter leaves.
      run(3);
      context.stage = 'running';
      run(3);
    }
    // The fallback has mode 'hover', so a missing helicopter fails the next assertion.
    const { p, mode } = director.unit?.flight ?? { p: new Vector3(), mode: 'hover' };
    expect([director.phase, mode]).toEqual(['active', 'orbit']);
    expect(Math.hypot(p.x - world.player.x, p.z)).toBeGreaterThan(30);
  });

  test.each([
    ['the run is over', { stage: 'over' }, 1],
    ['the police have been called off', { allowed: false }, 28],
  ] as const)('it flies off when %s, and does not vanish', (_, change, seconds) => {
    const { director, context, run, bringHeli } = race();
    bringHeli();
    Object.assign(context, change);
    run(seconds);
    expect([director.phase, director.unit?.model.root.visible]).toEqual(['leaving', true]);
    run(30, () => Object.assign(context, { allowed: false }));
    expect(director.phase).toBe('none');
  });

  test('the others have helicopters over their own cars, which leave when the hunt is over, or with the match', () => {
    const { director, context, told, run } = race();
    const far = { x: 2, z: -150, speed: 60 };
    const cars = [far, { x: -2, z: 40, speed: 60 }];
    context.others = cars;
    run(30);
    const { helis } = director.others;
    for (const { unit, car } of helis) {
      const { aim } = unit.beam;
      // The beam's aim.z is compared with 0 but the model's z with the car's, so the aim is
      // measured along the road from the helicopter's own car, and the model from the player.
      expect(Math.hypot(aim.x - (car?.x ?? 0), aim.z)).toBeLessThan(3);
      expect(Math.abs(unit.model.root.position.z - (car?.z ?? 0))).toBeLessThan(120);
    }
    expect([helis.length, director.phase, told.levels[0], told.levels[1] > 0]).toEqual([2, 'none', 0, true]);

    context.others = [far];
    run(30);
    // The list taken earlier still holds both helicopters; the one whose car has gone stays in it
    // with car set to null.
    expect(helis.map(({ car }) => car)).toEqual([far, null]);
    context.others = null;
    run(DT);
    expect([told.levels[1], ...helis.map(({ unit }) => unit.model.root.visible)]).toEqual([0, false, false]);
  });

  test('it stays out of the next race when the summary gives back a scene in which it still flew', () => {
    const { director, context, run, bringHeli } = race();
    const { scene } = director.host;
    bringHeli();
    const flying = scene.children.filter((object) => object.visible);
    context.stage = 'off';
    run(DT);
    // Plays the part of the summary, which makes everything visible again after the race was
    // already cleared. The next step in stage 'off' has to hide both objects once more.
    for (const object of flying) object.visible = true;
    run(DT);
    expect(flying.map((object) => object.visible)).toEqual([false, false]);
  });

  test('a pause only silences it, and the end of the run leaves nothing of it', () => {
    const { world, director, context, told, run, bringHeli } = race();
    bringHeli();
    // Cloned, because comparing the live vector with itself would pass however far the helicopter
    // moved.
    const place = director.unit?.flight.p.clone();
    context.stage = 'paused';
    run(1);
    expect([director.phase, director.unit?.flight.p, told.levels[0]]).toEqual(['active', place, 0]);
    context.stage = 'off';
    run(DT);
    const shown = director.unit?.model.root.visible || director.unit?.light.group.visible;
    expect([director.phase, director.heat.value, shown, told.chip, world.police.spotter]).toEqual([
      'none',
      0,
      false,
      null,
      false,
    ]);
  });
});

test('calm lights never flash', () => {
  const { giro, beacon, strobe } = heliMaterials();
  const mostChange = (calm: boolean) => {
    const levels = Array.from({ length: 300 }, (_, frame) => {
      heliLightBar(frame / 60, calm);
      // heliLightBar() writes into the shared materials, so the numbers are copied out after every
      // frame.
      return [giro.x, giro.y, beacon.r, strobe.r];
    });
    return Math.max(
      ...levels.slice(1).flatMap((now, frame) => now.map((level, i) => Math.abs(level - levels[frame][i]))),
    );
  };
  expect(mostChange(true)).toBeLessThan(0.05);
  expect(mostChange(false)).toBeGreaterThan(8);
});
