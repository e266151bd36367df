/** Which cars a racer's flashing headlights ask out of the way: the nearest one in its line, if it is slow. */
import type { FlashRequest, TrafficVehicle } from '@/traffic/looks/trafficTypes';
import type { TrafficManager } from '@/traffic/TrafficManager';

/** In metres and m/s; a lane makes way once in `perLaneEvery` seconds. */
const RIVAL_YIELD = { nearest: 4, maxAhead: 110, across: 2.6, faster: 3, perLaneEvery: 1.2 } as const;

/** The cars asked in this tick, and beside each who asks; only the first `askedCount` are current. */
const asked: TrafficVehicle[] = [];
const askers: FlashRequest[] = [];
let askedCount = 0;

function nearestInLine(cars: readonly TrafficVehicle[], { x, z }: FlashRequest): TrafficVehicle | null {
  let nearest: TrafficVehicle | null = null;
  for (let i = 0; i < cars.length; i++) {
    const car = cars[i];
    if (car.hit || car.controlled || car.sched || car.laneChange || Math.abs(car.x - x) >= RIVAL_YIELD.across) continue;
    const ahead = z - car.z;
    if (ahead <= RIVAL_YIELD.nearest || ahead >= RIVAL_YIELD.maxAhead) continue;
    if (!nearest || car.z > nearest.z) nearest = car;
  }
  return nearest;
}

export function findRivalYields({ cars, flashFrom, synced }: TrafficManager): void {
  askedCount = 0;
  for (let i = 0; i < flashFrom.length && !synced; i++) {
    const car = nearestInLine(cars, flashFrom[i]);
    if (!car || flashFrom[i].speed - car.speed <= RIVAL_YIELD.faster) continue;
    asked[askedCount] = car;
    askers[askedCount++] = flashFrom[i];
  }
}

/** Who wants this car out of the way, where its lane may make way again. */
export function yieldAskedOf({ blinkClock, rivalYieldLast }: TrafficManager, car: TrafficVehicle): FlashRequest | null {
  if (askedCount === 0 || blinkClock - rivalYieldLast[car.lane] < RIVAL_YIELD.perLaneEvery) return null;
  for (let i = 0; i < askedCount; i++) if (asked[i] === car) return askers[i];
  return null;
}

export function noteRivalYield(traffic: TrafficManager, lane: number): void {
  traffic.rivalYieldLast[lane] = traffic.blinkClock;
}
