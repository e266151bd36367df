/** How fast each traffic car drives: at its own pace, unless the car ahead or the player is in the way. */
import { approach } from '@/base/maths';
import { LANE_COUNT, TRAFFIC_TUNING } from '@/track/tuning';
import { setBraking } from './looks/trafficLooks';
import type { TrafficPlayer, TrafficVehicle } from './looks/trafficTypes';
import type { BlitzRoadblock } from './police/BlitzRoadblock';
import { roadblockAhead } from './roadObstacles';
import type { TrafficManager } from './TrafficManager';
import { SLOW_TRUCKS } from './trafficMix';

/** Closer than a gap, a car drives that much slower than the one ahead, to open it again. */
const FOLLOW = { closeGap: 8, closeSlower: 2, touchGap: 1.5, touchSlower: 3 } as const;
const BEHIND_PLAYER = { sideMargin: 0.4, gap: 20, slower: 0.5, closeGap: 8, closeSlower: 3 } as const;
/** Slow trucks and waiting cars are met at a much higher closing speed, so drivers allow for their braking distance. */
const CLOSING = { plannedDecel: 8, closeGap: 2, hardGap: 1.5, heldUpBy: 1.5 } as const;
const BEHIND_RACER = { sideMargin: 0.3, gap: 16, closeGap: 6, closeSlower: 2 } as const;
/** Where traffic waits before a roadblock, and how early it begins to brake for that. */
const ROADBLOCK = { waitsAt: 40, early: 2 } as const;
const ACCEL = { hardBraking: 16, braking: 9, easy: 2.5 } as const;
/** Slowing by less than this is lifting off: the brake lights stay dark. */
const BRAKE_THRESHOLD = 0.5;
const NO_CAP = Number.POSITIVE_INFINITY;

const lastInLane: (TrafficVehicle | null)[] = new Array(LANE_COUNT).fill(null);

/** An insertion sort: the order hardly changes from one tick to the next. */
function sortFrontToBack(cars: TrafficVehicle[]): void {
  for (let i = 1; i < cars.length; i++) {
    const car = cars[i];
    let slot = i;
    for (; slot > 0 && cars[slot - 1].z > car.z; slot--) cars[slot] = cars[slot - 1];
    cars[slot] = car;
  }
}

function followCap(ahead: TrafficVehicle, gap: number): number {
  if (gap < FOLLOW.touchGap) return ahead.speed - FOLLOW.touchSlower;
  if (gap < FOLLOW.closeGap) return ahead.speed - FOLLOW.closeSlower;
  return gap < TRAFFIC_TUNING.followGap ? ahead.speed : NO_CAP;
}

/** Traffic never runs into the player from behind. */
function playerCap(car: TrafficVehicle, player: TrafficPlayer): number {
  if (car.z <= 0 || car.hit || player.crashed) return NO_CAP;
  if (Math.abs(car.x - player.x) >= (car.build.width + player.width) / 2 + BEHIND_PLAYER.sideMargin) return NO_CAP;
  const gap = car.z - (car.build.length + player.length) / 2;
  if (gap >= BEHIND_PLAYER.gap) return NO_CAP;
  return player.speed - (gap < BEHIND_PLAYER.closeGap ? BEHIND_PLAYER.closeSlower : BEHIND_PLAYER.slower);
}

function racerCap(car: TrafficVehicle, { external }: TrafficManager): number {
  let cap = NO_CAP;
  for (const { x, z, speed, build } of external) {
    if (z >= car.z || Math.abs(x - car.x) > (build.width + car.build.width) / 2 + BEHIND_RACER.sideMargin) continue;
    const gap = car.z - z - (build.length + car.build.length) / 2;
    if (gap < BEHIND_RACER.gap)
      cap = Math.min(cap, gap < BEHIND_RACER.closeGap ? speed - BEHIND_RACER.closeSlower : speed);
  }
  return cap;
}

/** Whether the car has to brake now, to stand well before the roadblock. */
function stopsFor(car: TrafficVehicle, roadblock: BlitzRoadblock): boolean {
  const room = car.z - roadblock.z - car.build.length / 2 - ROADBLOCK.waitsAt;
  return room < car.speed ** 2 / (2 * ACCEL.braking) + ROADBLOCK.early;
}

function driveCar(
  traffic: TrafficManager,
  car: TrafficVehicle,
  ahead: TrafficVehicle | null,
  player: TrafficPlayer,
  dt: number,
): void {
  let target = Math.min(car.cruise, playerCap(car, player), traffic.synced ? NO_CAP : racerCap(car, traffic));
  const roadblock = roadblockAhead(traffic, car.z);
  if (roadblock && stopsFor(car, roadblock)) target = 0;
  let brakesHard = false;
  let heldUp = false;
  if (ahead) {
    const gap = car.z - ahead.z - (car.build.length + ahead.build.length) / 2;
    target = Math.min(target, followCap(ahead, gap));
    heldUp = ahead.speed < car.cruise - CLOSING.heldUpBy && gap < SLOW_TRUCKS.passGap;
    if ((traffic.slowTrucks || roadblock) && car.speed > ahead.speed) {
      const spare = gap - (car.speed - ahead.speed) ** 2 / (2 * CLOSING.plannedDecel);
      const slower = spare < CLOSING.closeGap ? FOLLOW.closeSlower : 0;
      if (spare < TRAFFIC_TUNING.followGap) target = Math.min(target, ahead.speed - slower);
      brakesHard = spare < CLOSING.hardGap;
    }
  }
  car.stuck = traffic.slowTrucks && heldUp ? car.stuck + dt : 0;

  target = Math.max(0, target);
  const braking = target < car.speed - BRAKE_THRESHOLD;
  const rate = brakesHard ? ACCEL.hardBraking : braking ? ACCEL.braking : ACCEL.easy;
  car.speed = approach(car.speed, target, rate * dt);
  if (braking !== car.braking) setBraking(car, braking);
}

/** From the front back, so that each car sees the new speed of the one ahead. */
export function updateSpeeds(traffic: TrafficManager, dt: number, player: TrafficPlayer): void {
  sortFrontToBack(traffic.frontToBack);
  lastInLane.fill(null);
  for (let i = 0; i < traffic.frontToBack.length; i++) {
    const car = traffic.frontToBack[i];
    const drivesItself = !car.controlled && (car.hit || !car.sched);
    if (drivesItself) driveCar(traffic, car, car.hit ? null : lastInLane[car.lane], player, dt);
    lastInLane[car.lane] = car;
  }
}
