/** How the coach drives when it shows a lesson: where it steers, and what it presses. It changes nothing on the road. */
import { clamp } from '@/base/maths';
import { laneX, PLAYER_CAR_TUNING, ROAD_HALF_WIDTH } from '@/track/tuning';
import { isLane, laneOf } from '@/traffic/lanes/laneRules';
import type { Onboarding } from './Onboarding';
import type { Lesson } from './onboardState';

/** A traffic car as the coach sees it; negative z is ahead. */
export interface CoachCar {
  readonly x: number;
  readonly z: number;
  readonly lane: number;
  readonly hit: boolean;
  /** Placed by its owner, as the chaser is. */
  readonly controlled: boolean;
  readonly build: { readonly width: number };
}

export interface RoadView {
  /** The player's x. */
  px: number;
  cars: readonly CoachCar[];
}

/** What a demonstration does in place of the player. One record, refilled by every step. */
export class CoachAssist {
  /** Null leaves the wheel to the player. */
  steer: number | null = null;
  throttle = false;
  boost = false;
  flash = false;
}

/** A lane change made with less than `leastInDemo` would not be seen as one. */
const STEERING = { deadZoneM: 0.12, perMetre: 0.9, leastInDemo: 0.45 } as const;
const FREE_LANE = { aheadM: 45, behindM: 8 } as const;
const GRAZE = { nearestM: 18, farthestM: 110, roomM: 0.55, edgeM: 0.2, othersM: 0.3, behindM: 6, beyondM: 12 } as const;
const FLASH = { nearestM: 6, farthestM: 54, inLineM: 1.3 } as const;
const DODGE = { arrivedM: 0.35, roomM: 0.6, nearestM: 4, farthestM: 55 } as const;

export function steerToward(x: number, target: number): number {
  const offM = target - x;
  return Math.abs(offM) < STEERING.deadZoneM ? 0 : clamp(offM * STEERING.perMetre, -1, 1);
}

/** The room between the car's flank and the player's, were the player at `x`. */
function roomBeside(car: CoachCar, x: number): number {
  return Math.abs(car.x - x) - (car.build.width + PLAYER_CAR_TUNING.width) / 2;
}

/** The police on the player's tail make room by themselves. */
function isFree({ cars }: RoadView, lane: number): boolean {
  for (const car of cars) {
    if (!car.hit && !car.controlled && car.lane === lane && car.z > -FREE_LANE.aheadM && car.z < FREE_LANE.behindM)
      return false;
  }
  return isLane(lane);
}

/** The neighbouring lane on `side` (+1 is right) when it is free, else the one on the other side. */
export function freeLane(view: RoadView, side: number): number | null {
  const own = laneOf(view.px);
  if (isFree(view, own + side)) return own + side;
  return isFree(view, own - side) ? own - side : null;
}

function nearestAhead({ cars }: RoadView, range: { nearestM: number; farthestM: number }): CoachCar | null {
  let nearest: CoachCar | null = null;
  for (const car of cars) {
    if (car.hit || car.controlled || -car.z < range.nearestM || -car.z > range.farthestM) continue;
    if (!nearest || car.z > nearest.z) nearest = car;
  }
  return nearest;
}

/** The line that passes the next car by a hand's width, on the player's side of it where there is room. */
export function grazeTarget(view: RoadView): number | null {
  const car = nearestAhead(view, GRAZE);
  if (!car) return null;
  const offset = ((car.build.width + PLAYER_CAR_TUNING.width) / 2 + GRAZE.roomM) * (car.x >= view.px ? -1 : 1);
  if (isLineOpen(view, car, car.x + offset)) return car.x + offset;
  return isLineOpen(view, car, car.x - offset) ? car.x - offset : null;
}

function isLineOpen({ cars }: RoadView, grazed: CoachCar, x: number): boolean {
  for (const car of cars) {
    const onTheWay = car.z < GRAZE.behindM && car.z > grazed.z - GRAZE.beyondM;
    if (car !== grazed && !car.hit && onTheWay && roomBeside(car, x) < GRAZE.othersM) return false;
  }
  return Math.abs(x) <= ROAD_HALF_WIDTH - PLAYER_CAR_TUNING.width / 2 - GRAZE.edgeM;
}

/** The centre of the lane of the next car that would see a flash of the headlights. */
export function laneAheadTarget(view: RoadView): number | null {
  const car = nearestAhead(view, FLASH);
  return car && laneX(car.lane);
}

/** The lane to be in. A change that has begun is finished first, or the car would dither between two obstacles. */
export function dodgeLane(view: RoadView, goal: number | null): number {
  const { px } = view;
  if (goal !== null && Math.abs(laneX(goal) - px) > DODGE.arrivedM) return goal;
  return (isBlocked(view) ? freeLane(view, px > 0 ? -1 : 1) : goal) ?? laneOf(px);
}

function isBlocked({ px, cars }: RoadView): boolean {
  for (const car of cars) {
    const ahead = -car.z > DODGE.nearestM && -car.z < DODGE.farthestM;
    if (ahead && !car.hit && !car.controlled && roomBeside(car, px) < DODGE.roomM) return true;
  }
  return false;
}

/** One step of a demonstration. */
export function assist(onb: Onboarding, lesson: Lesson, view: RoadView): CoachAssist {
  const { command, progress } = onb;
  command.steer = null;
  command.throttle = lesson === 'gas' || onb.options.manual;
  command.boost = lesson === 'boost';
  command.flash = false;

  if (lesson === 'lane') {
    command.steer = weave(onb, view);
  } else if (lesson === 'graze') {
    command.steer = steerToward(view.px, grazeTarget(view) ?? view.px);
  } else if (lesson === 'flash') {
    const target = laneAheadTarget(view);
    command.steer = steerToward(view.px, target ?? view.px);
    command.flash = target !== null && Math.abs(target - view.px) < FLASH.inLineM;
  } else if (lesson === 'chase' || lesson === 'heli') {
    progress.dodgeGoal = dodgeLane(view, progress.dodgeGoal);
    command.steer = steerToward(view.px, laneX(progress.dodgeGoal));
  }
  return command;
}

/** Over to a free lane and back, beginning with the side that the player has not tried. */
function weave({ progress }: Onboarding, view: RoadView): number | null {
  progress.laneGoal ??= freeLane(view, progress.left > 0 ? 1 : -1);
  if (progress.laneGoal === null) return null;
  const steer = steerToward(view.px, laneX(progress.laneGoal));
  if (steer === 0 && !progress.laneBack) {
    progress.laneBack = true;
    progress.laneGoal = freeLane(view, progress.right > 0 ? -1 : 1);
  }
  return Math.sign(steer) * Math.max(STEERING.leastInDemo, Math.abs(steer));
}
