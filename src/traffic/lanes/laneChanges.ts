/**
 * Why and when traffic changes lane: for flashed headlights, the player's or a racer's, to pass a slow truck, or on a
 * whim. Every change is signalled first, and dropped if the lane stops being safe before the car has begun to move.
 */
import { lerp, randRange, smoothstep } from '@/base/maths';
import { opposite, type Side } from '@/track/routeModel';
import { LANE_CHANGE_PACE, LANE_CHANGE_TUNING, LANE_COUNT, laneX } from '@/track/tuning';
import { endLaneChange, setBlinker } from '@/traffic/looks/trafficLooks';
import type { FlashRequest, LaneChange, RivalYield, TrafficPlayer, TrafficVehicle } from '@/traffic/looks/trafficTypes';
import { leadsThroughRoadblock } from '@/traffic/roadObstacles';
import type { TrafficManager } from '@/traffic/TrafficManager';
import { laneRhythm, SLOW_TRUCKS } from '@/traffic/trafficMix';
import { laneOpenTo } from '@/traffic/trafficSpawning';
import { findRivalYields, noteRivalYield, yieldAskedOf } from './rivalYields';
import { createsWall } from './trafficWalls';

/** The room that a driver wants in the new lane: to any car, and to one behind that is `faster` by more than this. */
const ROOM = {
  normal: { gap: 14, gapToFaster: 40, faster: 1.5 },
  lenient: { gap: 7, gapToFaster: 16, faster: 4 },
} as const;
type ChangeMode = keyof typeof ROOM | RivalYield;

/** How a change is decided and announced. `horizon` is how many seconds ahead the driver checks the new lane. */
interface Manoeuvre {
  mode: ChangeMode;
  horizon: number;
  signalMin: number;
  signalMax: number;
}

const UNHURRIED: Manoeuvre = {
  mode: 'normal',
  horizon: LANE_CHANGE_TUNING.signalMax,
  signalMin: LANE_CHANGE_TUNING.signalMin,
  signalMax: LANE_CHANGE_TUNING.signalMax,
};
const GIVING_WAY: Manoeuvre = { mode: 'lenient', horizon: 0.8, signalMin: 0.45, signalMax: 0.8 };

/** For a racer. */
const STEPPING_ASIDE: Readonly<Record<RivalYield, Manoeuvre>> = {
  rival: { mode: 'rival', horizon: 0.8, signalMin: 0.35, signalMax: 0.6 },
  forte: { mode: 'forte', horizon: 0.8, signalMin: 0.35, signalMax: 0.6 },
};

/** Before a roadblock, at any price but the player's. */
const PULLING_OVER: Manoeuvre = {
  mode: 'forte',
  horizon: LANE_CHANGE_TUNING.signalMax,
  signalMin: 0.6,
  signalMax: 1.1,
};

const LANE_ENDING: Manoeuvre = { mode: 'normal', horizon: 0.8, signalMin: 0.6, signalMax: 0.6 };

export const BLINK = { period: 0.7, lit: 0.38 } as const;
/** Which cars notice the headlights. */
export const FLASH_REACH = { nearest: 4, across: 2.6 } as const;
/** Nobody pulls into the player's line this close ahead; well `behind`, only for a racer. */
const PLAYER_LINE = { ahead: 70, across: 2.8, behind: 10 } as const;
/** The room left to a racer in the new lane. */
const RACER_ROOM = { sideMargin: 0.6, gap: 25 } as const;
/** The stretch ahead in which cars change lane of their own accord. */
const FREE_STRETCH = { nearest: 45, farthest: 280 } as const;

const flashTargets: (TrafficVehicle | null)[] = new Array(LANE_COUNT).fill(null);

function claimsLane(car: TrafficVehicle, lane: number): boolean {
  return car.lane === lane || (car.laneChange !== null && car.laneChange.from + car.laneChange.dir === lane);
}

/** Whether every car in the lane, or heading into it, leaves room in `horizon` seconds without passing this one. */
function laneHasRoom(traffic: TrafficManager, car: TrafficVehicle, lane: number, horizon: number, mode: ChangeMode) {
  const room = mode === 'normal' ? ROOM.normal : ROOM.lenient;
  for (const other of traffic.cars) {
    if (other === car || !claimsLane(other, lane)) continue;
    const behindNow = other.z - car.z;
    const behind = behindNow + (car.speed - other.speed) * horizon;
    const gap = Math.abs(behind) - (car.build.length + other.build.length) / 2;
    if (Math.sign(behindNow) !== Math.sign(behind) || gap < room.gap) return false;
    if (behind > 0 && gap < room.gapToFaster && other.speed - car.speed > room.faster) return false;
  }
  return !cutsOffRacer(traffic, car, lane, horizon);
}

function cutsOffRacer({ external }: TrafficManager, car: TrafficVehicle, lane: number, horizon: number): boolean {
  for (const { x, z, speed, build } of external) {
    if (Math.abs(x - laneX(lane)) > (build.width + car.build.width) / 2 + RACER_ROOM.sideMargin) continue;
    const gap = Math.abs(z - car.z + (car.speed - speed) * horizon) - (build.length + car.build.length) / 2;
    if (gap < RACER_ROOM.gap) return true;
  }
  return false;
}

function cutsOffPlayer(lane: number, z: number, player: TrafficPlayer, mode: ChangeMode): boolean {
  const stepsAside = mode === 'rival' || mode === 'forte';
  if (stepsAside && z > PLAYER_LINE.behind) return false;
  return z > -PLAYER_LINE.ahead && Math.abs(laneX(lane) - player.x) < PLAYER_LINE.across;
}

function roadAllows(traffic: TrafficManager, car: TrafficVehicle, lane: number, z: number): boolean {
  if (leadsThroughRoadblock(traffic, lane, z) && !leadsThroughRoadblock(traffic, car.lane, z)) return false;
  return laneOpenTo(traffic, car.kind, lane, z) && !traffic.fork?.blocks(car.lane, lane, z);
}

/** Whether the lane is safe for this car right now. */
function canChangeLane(
  traffic: TrafficManager,
  car: TrafficVehicle,
  lane: number,
  player: TrafficPlayer,
  mode: ChangeMode = 'normal',
): boolean {
  if (!roadAllows(traffic, car, lane, car.z) || cutsOffPlayer(lane, car.z, player, mode)) return false;
  if (!laneHasRoom(traffic, car, lane, 0, mode)) return false;
  return mode === 'forte' || !createsWall(traffic, lane, car.z, car.speed, car.build.length, car);
}

/** Whether the lane is safe now and will still be in `horizon` seconds. */
export function willChangeLane(
  traffic: TrafficManager,
  car: TrafficVehicle,
  lane: number,
  player: TrafficPlayer,
  horizon: number,
  mode: ChangeMode = 'normal',
): boolean {
  if (!canChangeLane(traffic, car, lane, player, mode)) return false;
  const laterZ = car.z + (player.speed - car.speed) * horizon;
  if (!roadAllows(traffic, car, lane, laterZ)) return false;
  return !cutsOffPlayer(lane, laterZ, player, mode) && laneHasRoom(traffic, car, lane, horizon, mode);
}

function trySide(traffic: TrafficManager, car: TrafficVehicle, dir: Side, player: TrafficPlayer, how: Manoeuvre) {
  if (!willChangeLane(traffic, car, car.lane + dir, player, how.horizon, how.mode)) return false;
  const duration = randRange(how.signalMin, how.signalMax);
  const rival = how.mode === 'rival' || how.mode === 'forte' ? how.mode : undefined;
  car.laneChange = { phase: 'signal', t: 0, duration, from: car.lane, dir, fromX: car.x, rival };
  return true;
}

function tryEitherSide(
  traffic: TrafficManager,
  car: TrafficVehicle,
  first: Side,
  player: TrafficPlayer,
  how: Manoeuvre,
) {
  return trySide(traffic, car, first, player, how) || trySide(traffic, car, opposite(first), player, how);
}

/** Asks a car whose lane is about to end to move one to the left. Answers whether it is on its way. */
export function moveOff(traffic: TrafficManager, car: TrafficVehicle, player: TrafficPlayer): boolean {
  if (car.laneChange) return car.laneChange.dir < 0;
  return !car.controlled && !car.hit && !car.sched && trySide(traffic, car, -1, player, LANE_ENDING);
}

function carryOn(traffic: TrafficManager, car: TrafficVehicle, change: LaneChange, player: TrafficPlayer, dt: number) {
  const lane = change.from + change.dir;
  change.t += dt;
  setBlinker(car, change.dir, traffic.blinkClock % BLINK.period < BLINK.lit);
  if (change.phase === 'move') {
    car.x = lerp(change.fromX, laneX(lane), smoothstep(0, LANE_CHANGE_TUNING.moveTime, change.t));
    if (change.t >= LANE_CHANGE_TUNING.moveTime) endLaneChange(car);
  } else if (car.hit || !canChangeLane(traffic, car, lane, player, change.rival)) {
    endLaneChange(car);
  } else if (change.t >= change.duration) {
    change.phase = 'move';
    change.t = 0;
    change.fromX = car.x;
    car.lane = lane;
  }
}

/** For each lane, the nearest car that the flashing headlights reach. */
function findFlashTargets(cars: readonly TrafficVehicle[], player: TrafficPlayer): void {
  flashTargets.fill(null);
  if (!player.lights.flashing) return;
  for (const car of cars) {
    if (car.hit || car.controlled || car.sched || Math.abs(car.x - player.x) >= FLASH_REACH.across) continue;
    if (car.z <= -LANE_CHANGE_PACE.maxAhead || car.z >= -FLASH_REACH.nearest) continue;
    const nearest = flashTargets[car.lane];
    if (!nearest || car.z > nearest.z) flashTargets[car.lane] = car;
  }
}

function isFlashed(traffic: TrafficManager, car: TrafficVehicle): boolean {
  const rested = traffic.blinkClock - traffic.flashLast[car.lane] >= LANE_CHANGE_PACE.perLaneEvery;
  return rested && flashTargets[car.lane] === car;
}

function giveWay(traffic: TrafficManager, car: TrafficVehicle, player: TrafficPlayer): void {
  if (!tryEitherSide(traffic, car, car.x >= player.x ? 1 : -1, player, GIVING_WAY)) return;
  traffic.flashLast[car.lane] = traffic.blinkClock;
  traffic.flashYields++;
}

function stepAside(traffic: TrafficManager, car: TrafficVehicle, asker: FlashRequest, player: TrafficPlayer): void {
  const mode = asker.forte && car.z > PLAYER_LINE.behind ? 'forte' : 'rival';
  const { lane } = car;
  if (tryEitherSide(traffic, car, car.x >= asker.x ? 1 : -1, player, STEPPING_ASIDE[mode]))
    noteRivalYield(traffic, lane);
}

/** Whoever waits at a roadblock leaves the way through it free. */
function pullOver(traffic: TrafficManager, car: TrafficVehicle, player: TrafficPlayer): void {
  tryEitherSide(traffic, car, leadsThroughRoadblock(traffic, car.lane - 1, car.z) ? 1 : -1, player, PULLING_OVER);
}

const isFree = ({ hit, controlled }: TrafficVehicle): boolean => !hit && !controlled;

function isFreeToChoose(car: TrafficVehicle): boolean {
  return isFree(car) && car.kind !== 'truck' && car.z <= -FREE_STRETCH.nearest;
}

function tryOvertake(
  traffic: TrafficManager,
  car: TrafficVehicle,
  player: TrafficPlayer,
  progress: number,
  dt: number,
) {
  if (car.lane === 0 || car.stuck <= SLOW_TRUCKS.passPatience || Math.random() >= SLOW_TRUCKS.passRate * dt)
    return false;
  if (!trySide(traffic, car, -1, player, UNHURRIED)) return false;
  car.cruise = Math.max(car.cruise, laneRhythm(car.lane - 1, progress));
  car.stuck = 0;
  return true;
}

function tryWhim(traffic: TrafficManager, car: TrafficVehicle, player: TrafficPlayer, progress: number, dt: number) {
  const chance = lerp(LANE_CHANGE_TUNING.chanceStart, LANE_CHANGE_TUNING.chanceEnd, progress) * dt;
  if (car.z < -FREE_STRETCH.farthest || Math.random() > chance) return;
  tryEitherSide(traffic, car, Math.random() < 0.5 ? -1 : 1, player, UNHURRIED);
}

export function updateLaneChanges(
  traffic: TrafficManager,
  dt: number,
  player: TrafficPlayer,
  progress: number,
  live: boolean,
): void {
  traffic.blinkClock += dt;
  findFlashTargets(traffic.cars, player);
  findRivalYields(traffic);
  for (let i = 0; i < traffic.cars.length; i++) {
    const car = traffic.cars[i];
    if (car.sched) continue;
    const asker = car.laneChange ? null : yieldAskedOf(traffic, car);
    if (car.laneChange) carryOn(traffic, car, car.laneChange, player, dt);
    else if (isFree(car) && leadsThroughRoadblock(traffic, car.lane, car.z)) pullOver(traffic, car, player);
    else if (isFlashed(traffic, car)) giveWay(traffic, car, player);
    else if (asker) stepAside(traffic, car, asker, player);
    else if (!live || !isFreeToChoose(car)) continue;
    else if (!tryOvertake(traffic, car, player, progress, dt)) tryWhim(traffic, car, player, progress, dt);
  }
}
