// A long drive through everything that shares the road with the player (traffic, pursuits, rivals and roadblocks), with
// a tally of what must not happen there. Needs `installCanvas`.
import { approach, lerp } from '@/base/maths';
import type { BuiltCar } from '@/cars/build/builtCar';
import { makeTrafficCar } from '@/cars/traffic/trafficCars';
import { distanceRamp, LANE_COUNT, PLAYER_CAR_TUNING, TRAFFIC_TUNING } from '@/track/tuning';
import { BlitzRoadblock, spawnRoadblock, updateRoadblock } from '@/traffic/police/BlitzRoadblock';
import { bumpPolice, PoliceManager, patrolRoad, resetPolice, updatePolice } from '@/traffic/police/PoliceManager';
import { holdRivals, StreetRivals, updateRivals } from '@/traffic/rivals/StreetRivals';
import { StreetRival } from '@/traffic/rivals/streetRivalCars';
import { gapAhead } from '@/traffic/roadObstacles';
import { animateTraffic, TrafficManager, updateTraffic } from '@/traffic/TrafficManager';
import { removeCar } from '@/traffic/trafficPool';
import { populate, removeForBlitz } from '@/traffic/trafficSpawning';
import { dodge, testDriver } from './highway';

/**
 * Blocks stand at whole multiples of this distance: at 8600 m driven 400 m are left, so the block
 * goes to 9000.
 */
const ROADBLOCK_EVERY_M = 9000;

/** Rivals in borrowed sedans: real ones take a second each to build. */
export function testRivals(): StreetRivals {
  const rivals = new StreetRivals();
  for (let i = 0; i < 3; i++) {
    const model = { ...makeTrafficCar('sedan', 0), wheels: [], pipes: [] } as unknown as BuiltCar;
    rivals.pool.push(new StreetRival('aero', model));
  }
  return rivals;
}

/**
 * Traffic, police and rivals brought to one shape, so that one overlap test serves them all. As
 * elsewhere here, z is below 0 ahead of the player.
 */
interface Body {
  who: 'traffic' | 'police' | 'rival';
  id: number;
  x: number;
  z: number;
  width: number;
  length: number;
}

/**
 * Each `step` moves the whole road on, and `inspect` then reads where everything ended up. Call
 * them in turn with the same dt, or the tallied seconds and new overlaps no longer match the
 * drive.
 */
export class CrowdedRoad {
  readonly traffic = new TrafficManager();
  readonly police = new PoliceManager();
  readonly rivals = testRivals();
  readonly blitz = new BlitzRoadblock();
  readonly player = testDriver();
  readonly tally = {
    pursuits: 0,
    rivalRaces: 0,
    /** Seconds with a car in every lane somewhere ahead: the longest spell, and all of them. */
    closedLongest: 0,
    closedInAll: 0,
    /** Steps of a car that is far behind, or driven by nobody, and still on the road. */
    leftBehind: 0,
    nowhere: 0,
    /** How often two cars began to overlap, by who they were. */
    overlaps: {} as Record<string, number>,
  };
  distance = 0;
  private time = 0;
  private closedFor = 0;
  /**
   * Pairs that overlapped at the last inspection, so that a lasting overlap counts once.
   */
  private overlapping = new Set<string>();

  constructor(
    private readonly density: number,
    slowTrucks: boolean,
  ) {
    this.traffic.slowTrucks = slowTrucks;
    this.traffic.roadblocks = [this.blitz];
    populate(this.traffic, 0);
    resetPolice(this.police);
  }

  step(dt: number): void {
    const { traffic, police, rivals, player, tally } = this;
    const ramp = distanceRamp(this.distance);
    const cruise = lerp(PLAYER_CAR_TUNING.cruiseStart, PLAYER_CAR_TUNING.cruiseEnd, ramp);
    this.time += dt;
    // Boosts for the last 3 seconds of every 23.
    player.boosting = this.time % 23 > 20;
    // Boxed in by slow cars, a driver now and then drops back to get around them.
    const dropsBack = player.speed < 22 && this.time % 30 < 3;
    const wanted = dropsBack ? 6 : cruise + (player.boosting ? PLAYER_CAR_TUNING.boostExtra : 0);
    // With a way through to aim for, the player only slides sideways towards it, by at most
    // `lateralSpeed * dt`; the ordinary dodging would steer by the traffic instead.
    const wayThrough = gapAhead(traffic, player.x, 0);
    if (wayThrough === null) dodge(player, traffic.cars, wanted, dt);
    else player.x = approach(player.x, wayThrough, PLAYER_CAR_TUNING.lateralSpeed * dt);
    this.distance += player.speed * dt;
    this.runRoadblock(dt);

    animateTraffic(traffic, this.time, dt);
    const { crashWith } = updateTraffic(traffic, dt, player, ramp, true);
    // A crash does not end the drive: a police car is bumped and stays in the pursuit's hands,
    // while any other car is taken off the road.
    if (crashWith?.kind === 'police') bumpPolice(police, player, crashWith);
    else if (crashWith) removeCar(traffic, crashWith);
    const events = updatePolice(police, dt, player, traffic, cruise);
    patrolRoad(police, dt, player, traffic, ramp);
    // A bust starts the police afresh, so that the drive goes on and can meet further pursuits.
    if (events.busted) resetPolice(police);
    updateRivals(rivals, dt, player, traffic, true);
    tally.pursuits += Number(events.triggered);
    tally.rivalRaces += rivals.raceStarted.length;
  }

  private runRoadblock(dt: number): void {
    const { traffic, rivals, blitz, player, distance } = this;
    // Runs from 9000 down to just above 0, and jumps back to 9000 on the line itself.
    const ahead = ROADBLOCK_EVERY_M - (distance % ROADBLOCK_EVERY_M);
    // New traffic stops 900 m before the line, and the wanted density returns once the line is
    // passed.
    traffic.densityScale = ahead < 900 ? 0 : this.density;
    if (ahead < 900) holdRivals(rivals, 4);
    // The test for a negative distance keeps a block that already stands from being placed again
    // in each step of the last 420 m.
    if (ahead < 420 && blitz.distance < 0) {
      spawnRoadblock(blitz, distance + ahead, 3.2);
      removeForBlitz(traffic, ahead, player.speed, 120, 330);
    }
    updateRoadblock(blitz, dt, distance, player, true);
  }

  /** Adds the step just made to the tally. */
  inspect(dt: number): void {
    const { traffic, police, tally } = this;
    // One open step ends the spell but leaves the sum: closed for 3 steps, open for 1 and closed
    // for 2 at 1/30 s gives a longest spell of 0.1 s and about 0.17 s in all.
    this.closedFor = this.isClosed() ? this.closedFor + dt : 0;
    if (this.closedFor > 0) tally.closedInAll += dt;
    tally.closedLongest = Math.max(tally.closedLongest, this.closedFor);
    for (const car of traffic.cars) {
      const pursuing = police.units.some((unit) => unit.car === car);
      // A controlled car without a police unit counts at once, wherever it is; the others get 20 m
      // of grace beyond the despawn line.
      if (!pursuing && (car.controlled || car.z > TRAFFIC_TUNING.despawnBehind + 20)) tally.leftBehind++;
    }
    const bodies = this.bodies();
    tally.nowhere += [...bodies, ...this.blitz.objs, ...this.blitz.shards].filter(isNowhere).length;
    this.countOverlaps(bodies);
  }

  /**
   * A car bars its lane wherever the player's car would overlap it lengthwise. If all lanes are
   * barred at some point, they still are just before the first of those stretches ends, so testing
   * the near end of each car's stretch is enough.
   */
  private isClosed(): boolean {
    const ahead = this.traffic.cars.filter((car) => car.z < 0 && !car.controlled);
    const reach = (car: (typeof ahead)[number]) => (car.build.length + PLAYER_CAR_TUNING.length) / 2;
    return ahead.some((first) => {
      // The centimetre keeps the point inside the car's own stretch, as the comparison below is
      // strict. With a reach of 4 m, a car at -50 gives -46.01: one at -43 bars its lane there
      // too, one at -41 does not.
      const z = first.z + reach(first) - 0.01;
      return (
        new Set(ahead.filter((car) => Math.abs(car.z - z) < reach(car)).map(({ lane }) => lane)).size === LANE_COUNT
      );
    });
  }

  private bodies(): Body[] {
    const cars = this.traffic.cars.map(({ controlled, x, z, build: { group, width, length } }): Body => {
      return { who: controlled ? 'police' : 'traffic', id: group.id, x, z, width, length };
    });
    const rivals = this.rivals.active.map(({ group, x, z, build: { width, length } }): Body => {
      return { who: 'rival', id: group.id, x, z, width, length };
    });
    return [...cars, ...rivals];
  }

  private countOverlaps(bodies: readonly Body[]): void {
    const now = new Set<string>();
    bodies.forEach((a, index) => {
      for (const b of bodies.slice(index + 1)) {
        // Bodies that merely touch do not overlap.
        if (Math.abs(a.z - b.z) >= (a.length + b.length) / 2 || Math.abs(a.x - b.x) >= (a.width + b.width) / 2)
          continue;
        const pair = `${a.id} ${b.id}`;
        // Sorted, so that both orders of a pair share one entry, such as "police with traffic".
        const kinds = [a.who, b.who].sort().join(' with ');
        if (!this.overlapping.has(pair)) this.tally.overlaps[kinds] = (this.tally.overlaps[kinds] ?? 0) + 1;
        now.add(pair);
      }
    });
    // Replaced as a whole, so a pair that parts and meets again counts anew.
    this.overlapping = now;
  }
}

function isNowhere(thing: { x: number; z?: number; dist?: number }): boolean {
  // One bad number spoils the sum, and a thing with neither z nor dist counts as nowhere too.
  return !Number.isFinite(thing.x + (thing.z ?? thing.dist ?? Number.NaN));
}

/** Drives that far at 30 steps a second, and answers the tally. */
export function driveCrowdedRoad(metres: number, density: number, slowTrucks: boolean): CrowdedRoad['tally'] {
  const road = new CrowdedRoad(density, slowTrucks);
  // Only distance ends the loop, so the player has to keep moving; the last step may overshoot a
  // little.
  while (road.distance < metres) {
    road.step(1 / 30);
    road.inspect(1 / 30);
  }
  return road.tally;
}
