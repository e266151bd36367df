/**
 * The one thing about shared traffic that players tell each other: a scheduled car moves a lane aside for somebody's
 * headlights. Here such a car is chosen, and the yields of others are let in or refused.
 */
import { clamp } from '@/base/maths';
import type { Side } from '@/track/routeModel';
import { LANE_CHANGE_PACE, LANE_COUNT, laneX, TRAFFIC_TUNING } from '@/track/tuning';
import { FLASH_REACH } from '@/traffic/lanes/laneChanges';
import type { ScheduledCar, TrafficVehicle } from '@/traffic/looks/trafficTypes';
import type { TrafficManager } from '@/traffic/TrafficManager';
import { allowedLane } from '@/traffic/trafficMix';
import type { SyncState } from './SyncState';
import { NO_LANE, type TrafficSchedule, usesLane } from './trafficSchedule';

interface Racer {
  readonly x: number;
  readonly speed: number;
}

/** The room that the new lane must have: to another car, and to a racer with the seconds that it needs to close. */
const ROOM = { car: 18, racer: 20, closingSeconds: 2.5, across: FLASH_REACH.across } as const;
const REMOTE = {
  /** How far the sender's clock may be from this one, in seconds. */
  clockSlack: 10,
  /** The car must be on the road between here and this far ahead, which no leader of a race exceeds. */
  aheadM: 15_000,
  behindM: TRAFFIC_TUNING.despawnBehind,
} as const;

/** Whether a car that moved into `lane` would be in the way of a racer at `z`. */
function yieldHits(car: TrafficVehicle, lane: number, racer: Racer, z: number): boolean {
  const behind = z - car.z;
  const needed = ROOM.racer + Math.max(0, racer.speed - car.speed) * ROOM.closingSeconds;
  return Math.abs(racer.x - laneX(lane)) < ROOM.across && behind >= -ROOM.racer && behind < needed;
}

function mayOccupy({ yields }: SyncState, { sched, lane: present }: TrafficVehicle, lane: number): boolean {
  if (present === lane || !sched) return present === lane;
  const before = lane - (yields.get(sched.id)?.dir ?? 0);
  return usesLane(sched, lane) || (before !== NO_LANE && usesLane(sched, before));
}

function hasRoomIn(traffic: TrafficManager, schedule: TrafficSchedule, car: TrafficVehicle, lane: number): boolean {
  if (!allowedLane(car.kind, lane) || schedule.fixedLane(lane) || traffic.fork?.blocks(car.lane, lane, car.z))
    return false;
  for (const other of traffic.sync.cars.values()) {
    if (other !== car && Math.abs(other.z - car.z) < ROOM.car && mayOccupy(traffic.sync, other, lane)) return false;
  }
  return !traffic.external.some((racer) => yieldHits(car, lane, racer, racer.z));
}

function seesFlash({ flashLast }: TrafficManager, car: TrafficVehicle, playerX: number, clock: number): boolean {
  const sinceLast = clock - flashLast[car.lane];
  const rested = sinceLast < 0 || sinceLast >= LANE_CHANGE_PACE.perLaneEvery;
  const ahead = car.z <= -FLASH_REACH.nearest && car.z >= -LANE_CHANGE_PACE.maxAhead;
  return rested && ahead && !car.hit && Math.abs(car.x - playerX) <= FLASH_REACH.across;
}

/** The nearest car in the player's flashing headlights that can move aside now. Hand it to `syncYield`. */
export function pickSyncYield(
  traffic: TrafficManager,
  playerX: number,
  clock: number,
): { id: number; dir: Side } | null {
  const { schedule, cars, yields } = traffic.sync;
  if (!schedule) return null;
  for (const [id, car] of [...cars].sort(([, a], [, b]) => b.z - a.z)) {
    const keepsLane = car.sched?.alt === NO_LANE && !schedule.fixedLane(car.sched.lane);
    if (!keepsLane || yields.has(id) || !seesFlash(traffic, car, playerX, clock)) continue;
    const sides: Side[] = car.x >= playerX ? [1, -1] : [-1, 1];
    const dir = sides.find((side) => hasRoomIn(traffic, schedule, car, car.lane + side));
    if (!dir) continue;
    traffic.flashLast[car.lane] = clock;
    return { id, dir };
  }
  return null;
}

/**
 * Registers a yield of this player or of a replay, also for a car that is not in sight. It lasts until the car has
 * been left behind. Answers false when the car has yielded already.
 */
export function syncYield({ sync }: TrafficManager, id: number, dir: number, t0: number): boolean {
  if (sync.yields.has(id)) return false;
  sync.yields.set(id, { dir: dir < 0 ? -1 : 1, t0 });
  return true;
}

function findWithinReach({ schedule, distance, clock }: SyncState, id: number): ScheduledCar | undefined {
  const cars = schedule?.carsAt(distance - REMOTE.behindM, distance + REMOTE.aheadM, clock, []);
  return cars?.find((car) => car.id === id);
}

/**
 * Registers another player's yield, as it came over the network. It must name a car that this player can still meet,
 * at about this clock, and must not push that car into this player. That is judged now, so it begins no later, and the
 * car may not weave on into another lane.
 */
export function receiveYield(traffic: TrafficManager, id: unknown, dir: unknown, at: unknown, player: Racer): boolean {
  const { sync } = traffic;
  if (typeof id !== 'number' || typeof at !== 'number' || !(Math.abs(at - sync.clock) <= REMOTE.clockSlack))
    return false;
  const side = typeof dir === 'number' && dir < 0 ? -1 : 1;
  const car = sync.cars.get(id);
  if (car && !car.hit && yieldHits(car, clamp(car.lane + side, 0, LANE_COUNT - 1), player, 0)) return false;
  const entry = car?.sched ?? findWithinReach(sync, id);
  if (entry?.alt !== NO_LANE) return false;
  return syncYield(traffic, id, side, Math.min(at, sync.clock));
}

export function syncCarInfo({ sync }: TrafficManager, id: number): Pick<TrafficVehicle, 'z' | 'lane'> | null {
  return sync.cars.get(id) ?? null;
}
