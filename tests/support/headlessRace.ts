// A race with no page and no GPU: the real route, car, traffic and police, stepped in the game's order by a driver
// who dodges and is put back on the road after every crash.
import { clamp, lerp } from '@/base/maths';
import { shapeRoadForCar } from '@/core/race/road/roadContact';
import { addBoost } from '@/player/carNitro';
import { resetCar, updateCar } from '@/player/carPhysics';
import { clearWall } from '@/player/carWalls';
import type { DriveInput } from '@/player/input/DriveInput';
import { PlayerCar } from '@/player/PlayerCar';
import { ZONE_TRAFFIC } from '@/road/route/highwayThemes';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { distanceRamp, laneX, NITRO_TUNING, PLAYER_CAR_TUNING } from '@/track/tuning';
import { bumpPolice, PoliceManager, resetPolice, updatePolice } from '@/traffic/police/PoliceManager';
import { animateTraffic, TrafficManager, updateTraffic } from '@/traffic/TrafficManager';
import { populate, removeCar } from '@/traffic/trafficSpawning';
import { dodge, testDriver } from './highway';

/** On the middle of a lane nobody is grazed, so the driver wanders across it as a player does. */
const WANDER = { metres: 1, radPerSecond: 0.3 } as const;

export class HeadlessRace {
  readonly route: RouteGenerator;
  readonly player = new PlayerCar();
  readonly traffic = new TrafficManager();
  readonly police = new PoliceManager();
  pursuits = 0;
  distance = 0;
  time = 0;

  /** Picks the lane; the real car then has to get there. */
  private readonly scout = testDriver();
  private readonly input: DriveInput = { steer: 0, throttle: true, brake: false, boost: false };

  constructor(seed: number) {
    this.route = new RouteGenerator({ seed, biomes: true });
    resetCar(this.player);
    populate(this.traffic, 0);
  }

  step(dt: number): void {
    const { route, player, traffic, police } = this;
    const ramp = distanceRamp(this.distance);
    const cruise = lerp(PLAYER_CAR_TUNING.cruiseStart, PLAYER_CAR_TUNING.cruiseEnd, ramp);
    route.ensure(this.distance);
    shapeRoadForCar(player, route, this.distance, true);
    traffic.densityScale = ZONE_TRAFFIC[route.segmentAt(this.distance).type];

    updateCar(player, dt, this.steer(cruise, dt), cruise, true);
    this.distance += player.speed * dt;
    this.time += dt;
    animateTraffic(traffic, this.time, dt);
    const { crashWith, nearMisses } = updateTraffic(traffic, dt, player, ramp, true);
    addBoost(player, nearMisses.length * NITRO_TUNING.nearMissGain);
    if (player.road.wallHit) clearWall(player);
    if (crashWith?.kind === 'police') {
      bumpPolice(police, player, crashWith);
    } else if (crashWith) {
      removeCar(traffic, crashWith);
    }

    const events = updatePolice(police, dt, player, traffic, ramp, cruise, true);
    if (events.triggered) this.pursuits++;
    if (events.busted) resetPolice(police);
  }

  private steer(cruise: number, dt: number): DriveInput {
    const { scout, player, input } = this;
    scout.x = player.x;
    scout.speed = player.speed;
    dodge(scout, this.traffic.cars, cruise + PLAYER_CAR_TUNING.boostExtra, dt);
    const aimX = laneX(scout.lane) + WANDER.metres * Math.sin(WANDER.radPerSecond * this.time);
    input.steer = clamp(aimX - player.x, -1, 1);
    input.brake = scout.speed < player.speed;
    input.boost = !input.brake && (player.boosting || player.boost > NITRO_TUNING.start);
    return input;
  }
}
