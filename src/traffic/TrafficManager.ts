/**
 * Every car on the road but the racers: civilians and police cruisers, as plain records that carry a pooled model.
 * This module holds the state and the order of a tick; the modules beside it hold the rules.
 */
import { Group } from 'three';
import { damp, randRange } from '@/base/maths';
import { applyTrafficShade, shadeGeneration } from '@/cars/traffic/fogThinning';
import { makeTrafficCar } from '@/cars/traffic/trafficCars';
import { LANE_COUNT, laneX } from '@/track/tuning';
import { updateLaneChanges } from './lanes/laneChanges';
import type { LaneObstacle } from './lanes/laneRules';
import { breakWalls } from './lanes/trafficWalls';
import { placeModel } from './looks/trafficLooks';
import type {
  FlashRequest,
  TrafficCarFactory,
  TrafficPlayer,
  TrafficResult,
  TrafficVehicle,
} from './looks/trafficTypes';
import type { BlitzRoadblock } from './police/BlitzRoadblock';
import type { ForkHook } from './roadLimits';
import { breakBarriers, lookForRoadblock } from './roadObstacles';
import { SyncState } from './schedule/SyncState';
import { scanContacts } from './trafficContacts';
import { despawnFarCars, updateSpawning } from './trafficSpawning';
import { updateSpeeds } from './trafficSpeeds';

/** A struck car: the ranges of its spin (rad/s) and slide, how fast each dies away, and the speed that it loses. */
const STRUCK = { spinMin: 1.5, spinMax: 3, spinFade: 1.5, slideMin: 2, slideMax: 4, slideFade: 2, slower: 12 } as const;
/** Nobody drives dead straight. */
const WEAVE = { amplitude: 0.1, perSecond: 0.7, perMetre: 0.05, ease: 0.8 } as const;
const WALL_CHECK_EVERY = 0.1;

export class TrafficManager {
  /** The cars on the road, oldest first. */
  readonly cars: TrafficVehicle[] = [];
  /** Holds their models; the game adds it to the scene. */
  readonly group = new Group();
  readonly result: TrafficResult = { crashWith: null, nearMisses: [] };

  /** Multiplies the number of cars wanted ahead; 0 stops spawning. */
  densityScale = 1;
  /** Multiplies the trucks' share of the mix. */
  truckScale = 1;
  /** Trucks crawl, and other cars pull out to pass them. */
  slowTrucks = false;
  /** How many cars have ever moved aside for the player's headlights. */
  flashYields = 0;

  /** Installed by the road's forks, islands and mountain passes while they are attached. */
  fork: ForkHook | null = null;
  blockLane: ((lane: number, z: number) => boolean) | null = null;
  copLaneBlocked: ((lane: number) => boolean) | null = null;
  /** An empty road is refilled no nearer than this. */
  refillMin = 0;

  /** The racers among the traffic. Whoever drives them keeps the list. */
  external: readonly LaneObstacle[] = [];
  /** Those of them that want to pass. */
  flashFrom: readonly FlashRequest[] = [];
  /** The cars that a mountain pass sends. One that is not on the road is infinitely far behind. */
  scripted: readonly LaneObstacle[] = [];
  /** Those that can stand on the road, and the one that does. */
  roadblocks: readonly BlitzRoadblock[] = [];
  roadblock: BlitzRoadblock | null = null;
  /** All of that, and whether it has been gathered in this tick: `obstaclesOf` does so. */
  readonly obstacles: LaneObstacle[] = [];
  gathered = false;
  /** In runs that several devices share, the cars come from a seeded schedule. */
  readonly sync = new SyncState();

  /** The vehicles of `cars`, sorted by z once a tick. */
  readonly frontToBack: TrafficVehicle[] = [];
  /** Free records by kind, with ":variant" for the second and third van. */
  readonly pool = new Map<string, TrafficVehicle[]>();
  /** Counts vans, to choose their bodies. */
  vanSerial = 0;
  /** The record that is being shown under the road to warm it up. */
  warming: TrafficVehicle | null = null;
  /** The pool has been complete once, and records are never destroyed. */
  warmed = false;
  spawnCooldown = 0;
  wallCheckTimer = 0;
  /** Seconds; the time base of the blinkers and of `flashLast`. */
  blinkClock = 0;
  /** For each lane, when a car last gave way to the headlights. */
  readonly flashLast: number[] = new Array(LANE_COUNT).fill(Number.NEGATIVE_INFINITY);
  /** For each lane, when a car last gave way to a racer. */
  readonly rivalYieldLast: number[] = new Array(LANE_COUNT).fill(Number.NEGATIVE_INFINITY);
  /** The fog thinning that the models were last given. */
  shadeSeen = shadeGeneration();

  constructor(readonly makeCar: TrafficCarFactory = makeTrafficCar) {
    this.group.name = 'traffic';
  }

  get synced(): boolean {
    return this.sync.schedule !== null;
  }
}

function followFogSetting(traffic: TrafficManager): void {
  if (traffic.shadeSeen === shadeGeneration()) return;
  traffic.shadeSeen = shadeGeneration();
  for (const cars of [traffic.cars, ...traffic.pool.values()]) for (const car of cars) applyTrafficShade(car.build);
}

function moveCars(traffic: TrafficManager, dt: number, playerSpeed: number): void {
  for (let i = 0; i < traffic.cars.length; i++) {
    const car = traffic.cars[i];
    if (car.sched && !car.hit) continue;
    car.z += (playerSpeed - car.speed) * dt;
    if (car.hit) {
      const slidTo = car.x + car.slide * dt;
      car.x = traffic.fork?.keepSide(slidTo, car.z, car.x) ?? slidTo;
      car.slide *= Math.exp(-STRUCK.slideFade * dt);
      car.build.group.rotation.y += car.spin * dt;
      car.spin *= Math.exp(-STRUCK.spinFade * dt);
    }
    placeModel(car);
  }
}

function watchForWalls(traffic: TrafficManager, dt: number): void {
  traffic.wallCheckTimer -= dt;
  if (traffic.wallCheckTimer > 0) return;
  traffic.wallCheckTimer = WALL_CHECK_EVERY;
  breakWalls(traffic);
}

/**
 * One tick. `progress` is the run's difficulty ramp (0 to 1). Unless `live`, cars drive on but none is added and
 * none changes lane of its own accord. The answer is the manager's own record.
 */
export function updateTraffic(
  traffic: TrafficManager,
  dt: number,
  player: TrafficPlayer,
  progress: number,
  live: boolean,
): TrafficResult {
  followFogSetting(traffic);
  lookForRoadblock(traffic);
  if (live && !traffic.synced) updateSpawning(traffic, dt, player.speed, progress);
  updateSpeeds(traffic, dt, player);
  updateLaneChanges(traffic, dt, player, progress, live);
  moveCars(traffic, dt, player.speed);
  scanContacts(traffic.cars, player, traffic.result);
  despawnFarCars(traffic);
  if (!traffic.synced) watchForWalls(traffic, dt);
  breakBarriers(traffic);
  return traffic.result;
}

/** Lets the free cars wander about their lane's centre. Call it right before `updateTraffic`. */
export function animateTraffic(traffic: TrafficManager, time: number, dt: number): void {
  const eased = damp(0, 1, WEAVE.ease, dt);
  for (let i = 0; i < traffic.cars.length; i++) {
    const car = traffic.cars[i];
    if (car.hit || car.controlled || car.sched || car.laneChange?.phase === 'move') continue;
    const wander = WEAVE.amplitude * Math.sin(WEAVE.perSecond * time + WEAVE.perMetre * car.z);
    car.x += (laneX(car.lane) + wander - car.x) * eased;
  }
}

/** The player struck this car; `side` is +1 when it is on the player's right. */
export function bumpCar(car: TrafficVehicle, side: number): void {
  car.hit = true;
  car.spin = side * randRange(STRUCK.spinMin, STRUCK.spinMax);
  car.slide = side * randRange(STRUCK.slideMin, STRUCK.slideMax);
  car.cruise = Math.max(0, car.speed - STRUCK.slower);
}
