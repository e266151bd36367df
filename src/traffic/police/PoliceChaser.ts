/**
 * The one police car of the chase mode. It is placed rather than driven, so it cannot be shaken off: one crash and it
 * glues itself to the player, a second one in that time is the arrest.
 */
import { damp } from '@/base/maths';
import { animateSiren } from '@/cars/traffic/policeSiren';
import { laneOf } from '@/traffic/lanes/laneRules';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import type { TrafficManager } from '@/traffic/TrafficManager';
import { spawnAt } from '@/traffic/trafficSpawning';

/** What a crash means. */
export type ChaseVerdict = 'ignored' | 'stumble' | 'caught';

interface Quarry {
  readonly x: number;
  readonly speed: number;
}

/** Seconds after a first crash: until the police drop back, and in which further touches count as the same crash. */
export const CHASE_TIMES = { heat: 8, grace: 1.3 } as const;
/** Metres behind the player. */
const GAP = { start: 46, cruising: 26, sway: 3, swaySeconds: 1.4, heated: 6.5, glued: 7.4, closeGlue: 16.4 } as const;
/** How quickly the car takes up its gap and the player's line. */
const EASING = { close: { gap: 2.2, x: 3 }, cruising: { gap: 0.6, x: 1.2 } } as const;
const YAW_PER_METRE = -0.04;

export class PoliceChaser {
  active = false;
  /** Seconds left in which another crash is the arrest. */
  heat = 0;
  grace = 0;
  car: TrafficVehicle | null = null;
  gap: number = GAP.start;
  /** Seconds left in which it stays close because a scene asked for it. */
  glueT = 0;
  /** Seconds of chasing; the time base of the siren and of the gap's sway. */
  clock = 0;

  get glued(): boolean {
    return this.heat === 0 && this.glueT > 0;
  }
}

function sendCar(chase: PoliceChaser, traffic: TrafficManager, player: Quarry): TrafficVehicle {
  chase.car = spawnAt(traffic, 'police', player.x, chase.gap, player.speed);
  chase.car.controlled = true;
  return chase.car;
}

export function startChaser(chase: PoliceChaser, traffic: TrafficManager, player: Quarry): void {
  chase.active = true;
  chase.heat = chase.grace = chase.glueT = 0;
  chase.gap = GAP.start;
  sendCar(chase, traffic, player);
}

/** The car stays on the road, dark, until the traffic is cleared. */
export function stopChaser(chase: PoliceChaser): void {
  if (chase.car?.build.siren) animateSiren(chase.car.build.siren, false, chase.clock);
  chase.active = false;
  chase.car = null;
}

/** Keeps the car right behind for a while; with `close` it jumps into view first. */
export function glueChaser(chase: PoliceChaser, seconds: number, close = false): void {
  chase.glueT = Math.max(chase.glueT, seconds);
  if (close) chase.gap = Math.min(chase.gap, GAP.closeGlue);
}

function wantedGap({ heat, glued, clock }: PoliceChaser): number {
  if (heat > 0) return GAP.heated;
  return glued ? GAP.glued : GAP.cruising + GAP.sway * Math.sin(clock / GAP.swaySeconds);
}

/** Call it after the traffic's tick. */
export function updateChaser(chase: PoliceChaser, dt: number, player: Quarry, traffic: TrafficManager): void {
  if (!chase.active) return;
  chase.grace = Math.max(0, chase.grace - dt);
  chase.heat = Math.max(0, chase.heat - dt);
  chase.glueT = Math.max(0, chase.glueT - dt);
  chase.clock += dt;
  // A car that was taken off the road is no longer `controlled`, even when the pool has sent it out again.
  const car = chase.car?.controlled ? chase.car : sendCar(chase, traffic, player);

  const easing = chase.heat > 0 || chase.glued ? EASING.close : EASING.cruising;
  car.z = chase.gap = damp(chase.gap, wantedGap(chase), easing.gap, dt);
  car.x = damp(car.x, player.x, easing.x, dt);
  car.lane = laneOf(car.x);
  car.speed = car.cruise = player.speed;

  const { group, siren } = car.build;
  group.position.set(car.x, 0, car.z);
  group.rotation.y = YAW_PER_METRE * (car.x - player.x);
  if (siren) animateSiren(siren, true, chase.clock);
}

/** Judges the player's crash into `car`. Touching the chaser itself in the heat is the arrest, grace or not. */
export function judgeCrash(chase: PoliceChaser, car: TrafficVehicle): ChaseVerdict {
  if (chase.heat > 0 && car === chase.car) return 'caught';
  if (chase.grace > 0) return 'ignored';
  if (chase.heat > 0) return 'caught';
  chase.heat = CHASE_TIMES.heat;
  chase.grace = CHASE_TIMES.grace;
  return 'stumble';
}
