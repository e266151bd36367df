/** Scheduled cars never brake for each other, so a block must be passable as it is built: its walls are taken out. */
import { LANE_COUNT } from '@/track/tuning';
import { WALL_PAD } from '@/traffic/lanes/laneRules';
import type { ScheduledCar } from '@/traffic/looks/trafficTypes';
import { TRAFFIC_LENGTHS } from '@/traffic/trafficMix';
import { NO_LANE } from './trafficSchedule';

/** The rightmost one, where trucks crawl. */
export const SLOW_LANE = LANE_COUNT - 1;
const FAST_LANES = LANE_COUNT - 1;

const MOST_ROUNDS = { plain: 50, slow: 80 } as const;
/** Keeps a probe just inside the reach of the car that it belongs to. */
const PROBE_INSET = 0.01;

type Wall = ScheduledCar[] | null;

function reach(car: ScheduledCar, length: number): number {
  return (car.length + length) / 2 + WALL_PAD;
}

/** The cars abreast of something `length` long at `s`, when they can be in `need` lanes at once. */
function wallAt(cars: readonly ScheduledCar[], s: number, length: number, need: number): Wall {
  const abreast = cars.filter((car) => Math.abs(car.s - s) < reach(car, length));
  const lanes = new Set(abreast.flatMap(({ lane, alt }) => [lane, alt]));
  lanes.delete(NO_LANE);
  return lanes.size >= need ? abreast : null;
}

function findScheduleWall(cars: readonly ScheduledCar[], need: number): Wall {
  for (const { s, length } of cars) {
    const wall = wallAt(cars, s, length, need);
    if (wall) return wall;
  }
  return null;
}

/** Cars in the fast lanes that a slow truck would turn into a wall as they pass it. */
function findSlowLaneWall(cars: readonly ScheduledCar[]): Wall {
  const { truck } = TRAFFIC_LENGTHS;
  for (const car of cars) {
    const before = car.s - reach(car, truck) + PROBE_INSET;
    const after = car.s + reach(car, truck) - PROBE_INSET;
    const wall = wallAt(cars, before, truck, FAST_LANES) ?? wallAt(cars, after, truck, FAST_LANES);
    if (wall) return wall;
  }
  return null;
}

function findWall(cars: readonly ScheduledCar[], slow: boolean): Wall {
  if (!slow) return findScheduleWall(cars, LANE_COUNT);
  const fast = cars.filter(({ lane }) => lane !== SLOW_LANE);
  return findScheduleWall(fast, FAST_LANES) ?? findSlowLaneWall(fast);
}

/** In each wall a car stops weaving; where none weaves, the front one goes. `cars` is sorted by position. */
export function removeWalls(cars: ScheduledCar[], slow: boolean): void {
  for (let round = 0; round < MOST_ROUNDS[slow ? 'slow' : 'plain']; round++) {
    const wall = findWall(cars, slow);
    if (!wall) return;
    const weaver = wall.find(({ alt }) => alt !== NO_LANE);
    if (weaver) weaver.alt = NO_LANE;
    else cars.splice(cars.indexOf(wall[wall.length - 1]), 1);
  }
}
