/** The race as the driving recorders see it. Its records are refilled every step, so watching allocates nothing. */
import type { RemoteCar } from '@/online/cars/RemoteCar';
import { DrivingSample, SeenCar, SeenRival } from '@/player/recorders/drivingSample';
import { IN_LINE_M } from '@/player/recorders/drivingTables';
import { PLAYER_CAR_TUNING, ROAD_HALF_WIDTH } from '@/track/tuning';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import type { Game } from '../Game';

/**
 * Traffic has a negative `z` ahead of the player and a positive one behind.
 */
const SEEN = { behindM: 15, aheadM: 90 } as const;
const WIDTH = { truck: 2.5, other: 1.9 } as const;
/**
 * How far the middle of the player's car can be from the middle of the road with its side still on
 * the road.
 */
const FARTHEST_ON_ROAD = ROAD_HALF_WIDTH - PLAYER_CAR_TUNING.width / 2;

type WatchedRace = Pick<Game, 'player' | 'traffic' | 'route' | 'worldDistance'> & {
  run: { distance: number };
  tick: { dt: number };
};

export class DrivingView {
  private readonly now = new DrivingSample();
  private readonly around: SeenCar[] = [];
  /** Traffic records are pooled, so each keeps one of these for good. */
  private readonly seen = new WeakMap<TrafficVehicle, SeenCar>();
  private lastId = 0;
  private readonly others: SeenRival[] = [];
  private readonly met = new WeakMap<RemoteCar, SeenRival>();

  /**
   * Answers the same record every time, so a caller that needs the values beyond the next step has
   * to copy them.
   */
  sample({ run, player, tick, route, worldDistance }: WatchedRace, grazes: number): DrivingSample {
    const { now } = this;
    now.dt = tick.dt;
    now.distance = run.distance;
    now.x = player.x;
    now.speed = player.speed;
    now.steer = player.steer;
    now.boosting = player.boosting;
    now.braking = player.braking;
    now.grazes = grazes;
    now.fullBottle = player.boost >= 1;
    now.curvature = route.curvatureAt(worldDistance);
    now.onWall = player.road.wallT > 0;
    now.flashing = player.lights.flashing;
    now.dark = player.lights.lightsOff;
    now.limL = FARTHEST_ON_ROAD + player.road.shoulderL;
    now.limR = FARTHEST_ON_ROAD + player.road.shoulderR;
    return now;
  }

  /**
   * The array is reused as well, and the next call overwrites it.
   */
  carsAround({ traffic }: WatchedRace): readonly SeenCar[] {
    let count = 0;
    for (const car of traffic.cars) {
      if (car.z <= SEEN.behindM && -car.z <= SEEN.aheadM) this.around[count++] = this.see(car);
    }
    // Cuts off what an earlier, longer list left behind.
    this.around.length = count;
    return this.around;
  }

  /**
   * Keeps the order of the remote cars. `dd` is positive for a rival who is ahead.
   */
  rivals({ remotes, run }: Pick<Game, 'remotes' | 'run'>): readonly SeenRival[] {
    const { others, met } = this;
    others.length = remotes.cars.length;
    for (let i = 0; i < others.length; i++) {
      const car = remotes.cars[i];
      const rival = met.get(car) ?? new SeenRival();
      met.set(car, rival);
      rival.dd = car.showD - run.distance;
      rival.x = car.showX;
      rival.crashed = car.st === 'crash';
      others[i] = rival;
    }
    return others;
  }

  /** The nearest car in line with `x`. It is asked for a few times a minute. */
  carAhead({ traffic, player }: WatchedRace, x: number): { dz: number; rel: number } | null {
    // `filter` makes a new array, so the sort below leaves the order of the traffic itself alone.
    const inLine = traffic.cars.filter((car) => car.z <= 0 && Math.abs(car.x - x) < IN_LINE_M);
    // With every `z` at or below zero, the largest is the nearest: of -12 and -40, -12 comes first
    // and gives a `dz` of 12. A positive `rel` means that the player is closing in.
    const nearest = inLine.sort((a, b) => b.z - a.z).at(0);
    return nearest ? { dz: -nearest.z, rel: player.speed - nearest.speed } : null;
  }

  /**
   * Refreshes only what moves; the id, the kind and the width stay as `meet` set them.
   */
  private see(car: TrafficVehicle): SeenCar {
    const seen = this.seen.get(car) ?? this.meet(car);
    seen.dz = -car.z;
    seen.x = car.x;
    seen.v = car.speed;
    return seen;
  }

  private meet(car: TrafficVehicle): SeenCar {
    const seen = new SeenCar();
    // Counted up before use, so the first id is 1.
    seen.id = ++this.lastId;
    seen.truck = car.kind === 'truck';
    seen.w = seen.truck ? WIDTH.truck : WIDTH.other;
    this.seen.set(car, seen);
    return seen;
  }
}
