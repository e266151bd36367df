/**
 * The street rivals of a solo run. Now and then a tuned car comes up from behind, overtakes, races in front of the
 * player for a minute and pulls away. This module says when; `rivalDriving` says how.
 */
import { Group, type Object3D } from 'three';
import { randPick, randRange } from '@/base/maths';
import { perfEvent } from '@/base/perfLog';
import { atEveryLevel } from '@/cars/build/carLod';
import { laneX, PLAYER_CAR_TUNING, RIVALS_TUNING } from '@/track/tuning';
import type { LaneObstacle } from '@/traffic/lanes/laneRules';
import type { RoadLimits } from '@/traffic/roadLimits';
import { isClear, obstaclesOf } from '@/traffic/roadObstacles';
import type { TrafficManager } from '@/traffic/TrafficManager';
import { chooseDetail, RivalDetail, wearLite } from './rivalDetail';
import { driveRival, PLAYER_LANE_REACH } from './rivalDriving';
import {
  buildRival,
  fadePlate,
  type PlateMode,
  prebuildRivalPlates,
  restyleRival,
  rivalModelIds,
  type StreetRival,
} from './streetRivalCars';

export interface RivalsPlayer {
  readonly x: number;
  readonly speed: number;
}

const POOL_SIZE = 3;
const LANES = [0, 1, 2, 3] as const;
const SPAWN = {
  firstMin: 10,
  firstMax: 16,
  retryEvery: 2,
  minPlayerSpeed: 20,
  /** A rival appears this far behind, in a lane that is clear within these distances. */
  z: 42,
  clearAcross: 2.2,
  clearAlong: 25,
} as const;
/** Stretches of z, from ahead to behind. */
const RANGE = {
  onRoad: { from: -380, to: 95 },
  whileFading: { from: -150, to: 28 },
  announced: { from: 4, to: 60 },
  showsOff: { from: -70, to: 22 },
} as const;
const YAW = { share: 0.8, minSpeed: 8, minStep: 0.001 } as const;

export class StreetRivals {
  /** Holds their cars; the game adds it to the scene. */
  readonly group = new Group();
  /** The cars that have been built so far. */
  readonly pool: StreetRival[] = [];
  /** Those on the road. */
  readonly active: StreetRival[] = [];
  building: Promise<void> | null = null;
  /** Compiles a new car's shaders before it joins the pool. */
  prepare: ((object: Object3D) => Promise<void>) | null = null;
  readonly detail = new RivalDetail();

  enabled = true;
  /** The rivals withdraw, and no new one comes. */
  fading = false;
  tagMode: PlateMode = 'all';
  /** Installed by the road's forks and mountain passes while they are attached. */
  fork: RoadLimits['fork'] = null;
  narrow: RoadLimits['narrow'] = null;
  /** Seconds until the next rival may come. */
  next = 12;

  /** What happened in this tick: who passed the player, and who began to race. */
  readonly passed: StreetRival[] = [];
  readonly raceStarted: StreetRival[] = [];
  /** The nearest rival that is coming up from behind. */
  approaching: StreetRival | null = null;

  /** All that is on the road, and the player's car, refilled in every tick. */
  readonly obstacles: LaneObstacle[] = [];
  readonly playerObstacle = { x: 0, z: 0, speed: 0, build: PLAYER_CAR_TUNING };
}

async function buildPool(rivals: StreetRivals): Promise<void> {
  perfEvent('rivais', 'montagem começou');
  prebuildRivalPlates();
  for (const modelId of rivalModelIds().slice(0, POOL_SIZE)) {
    try {
      const rival = await buildRival(modelId);
      await atEveryLevel(rival.build, async () => rivals.prepare?.(rival.group));
      rival.group.visible = false;
      rivals.group.add(rival.group);
      rivals.pool.push(rival);
    } catch (error) {
      console.warn('[rivais]', modelId, error);
    }
  }
}

/** Builds the cars one after another in idle time, once. Until the first is done, no rival comes. */
export function prebuildRivals(rivals: StreetRivals): Promise<void> {
  rivals.building ??= buildPool(rivals);
  return rivals.building;
}

function retire({ active }: StreetRivals, rival: StreetRival): void {
  rival.active = rival.boosting = rival.group.visible = false;
  active.splice(active.indexOf(rival), 1);
}

export function resetRivals(rivals: StreetRivals): void {
  while (rivals.active.length > 0) retire(rivals, rivals.active[0]);
  rivals.next = randRange(SPAWN.firstMin, SPAWN.firstMax);
  rivals.approaching = null;
}

/** No rival comes within this many seconds. */
export function holdRivals(rivals: StreetRivals, seconds: number): void {
  rivals.next = Math.max(rivals.next, seconds);
}

/** Answers whether a car and a lane were free. */
function spawnRival(rivals: StreetRivals, player: RivalsPlayer, traffic: TrafficManager): boolean {
  const free = rivals.pool.filter((rival) => !rival.active && rival !== rivals.detail.warming);
  const lanes = LANES.filter((lane) => {
    const x = laneX(lane);
    return Math.abs(x - player.x) > PLAYER_LANE_REACH && isClear(traffic, x, SPAWN);
  });
  if (free.length === 0 || lanes.length === 0) return false;
  const rival = randPick(free);
  rival.lane = randPick(lanes);
  rival.x = laneX(rival.lane);
  rival.z = SPAWN.z;
  rival.speed = rival.cruise = player.speed + randRange(RIVALS_TUNING.speedOverMin, RIVALS_TUNING.speedOverMax);
  rival.mode = 'arrive';
  rival.planTimer = rival.raceTime = 0;
  rival.active = rival.group.visible = true;
  wearLite(rival, false);
  restyleRival(rival);
  wearLite(rival, rivals.detail.lite && rival.liteOk);
  rivals.active.push(rival);
  return true;
}

function isRivalDue({ enabled, fading, next, active }: StreetRivals, player: RivalsPlayer): boolean {
  for (const rival of active) if (rival.mode !== 'leave') return false;
  return enabled && !fading && next <= 0 && player.speed > SPAWN.minPlayerSpeed;
}

function lookAround({ obstacles, playerObstacle }: StreetRivals, player: RivalsPlayer, traffic: TrafficManager): void {
  const others = obstaclesOf(traffic);
  const count = others.length;
  for (let i = 0; i < count; i++) obstacles[i] = others[i];
  playerObstacle.x = player.x;
  playerObstacle.speed = player.speed;
  obstacles[count] = playerObstacle;
  obstacles.length = count + 1;
}

function within(z: number, range: { from: number; to: number }): boolean {
  return z > range.from && z < range.to;
}

function showRival(rivals: StreetRivals, rival: StreetRival, previousX: number, dt: number): void {
  const { group, build, x, z, speed } = rival;
  const sideways = (x - previousX) / Math.max(dt, YAW.minStep);
  group.position.set(x, 0, z);
  group.rotation.y = -YAW.share * Math.atan2(sideways, Math.max(speed, YAW.minSpeed));
  for (const wheel of build.wheels) wheel.rotation.x -= (speed / build.wheelR) * dt;
  chooseDetail(rivals.detail, rival);
  rival.exhaust.setNitro(rival.boosting);
  rival.exhaust.update(dt);
  fadePlate(rival, rivals.tagMode);
}

function updateRival(
  rivals: StreetRivals,
  rival: StreetRival,
  dt: number,
  player: RivalsPlayer,
  traffic: TrafficManager,
) {
  const { x: previousX, z: previousZ } = rival;
  const braking = driveRival(rivals, rival, dt, player, traffic);
  rival.boosting = !braking && within(rival.z, RANGE.showsOff);
  showRival(rivals, rival, previousX, dt);

  if (previousZ > 0 && rival.z <= 0) rivals.passed.push(rival);
  const coming = rival.mode === 'arrive' && within(rival.z, RANGE.announced);
  if (coming && (!rivals.approaching || rival.z < rivals.approaching.z)) rivals.approaching = rival;
  if (!within(rival.z, rivals.fading ? RANGE.whileFading : RANGE.onRoad)) retire(rivals, rival);
}

/** One tick, after the traffic's. Unless `live`, those on the road drive on but none comes. */
export function updateRivals(
  rivals: StreetRivals,
  dt: number,
  player: RivalsPlayer,
  traffic: TrafficManager,
  live: boolean,
): void {
  const { active } = rivals;
  rivals.passed.length = rivals.raceStarted.length = 0;
  rivals.approaching = null;
  rivals.next -= dt;
  if (live && isRivalDue(rivals, player)) {
    const spawned = spawnRival(rivals, player, traffic);
    rivals.next = spawned ? randRange(RIVALS_TUNING.minInterval, RIVALS_TUNING.maxInterval) : SPAWN.retryEvery;
  }
  // Where none of them may come, the racers are others.
  if (rivals.enabled) traffic.external = active;
  if (active.length === 0) return;
  lookAround(rivals, player, traffic);
  for (let i = active.length - 1; i >= 0; i--) updateRival(rivals, active[i], dt, player, traffic);
}
