/** The last resort: a rival that has come to stand inside other cars gets out of them again. */
import type { LaneMover } from '@/traffic/lanes/laneRules';
import { type RaceObstacle, RacerObstacle } from './racerRecord';

const SKIN = { side: 0.05, end: 0.2 } as const;
const PASSES = 3;

/** Rivals and police behind get out by themselves. Were they to push, a car would end up in whatever is in front of it. */
function givesWay(car: RaceObstacle, self: RacerObstacle, z: number): boolean {
  return car instanceof RacerObstacle ? car.place > self.place : car.controlled === true && car.z > z;
}

/** To the nearer end of a civilian's car, but always behind a rival that is further ahead in the race. */
function leaveAlongRoad(mover: LaneMover, car: RaceObstacle, reachZ: number): void {
  if (car instanceof RacerObstacle || mover.z > car.z) {
    mover.z = car.z + reachZ;
    mover.speed = Math.max(0, Math.min(mover.speed, car.speed));
  } else {
    mover.z = car.z - reachZ;
    mover.speed = Math.max(mover.speed, car.speed);
  }
}

function partOnce(cars: readonly RaceObstacle[], mover: LaneMover, startX: number, self: RacerObstacle, z: number) {
  let moved = false;
  for (let i = 0; i < cars.length; i++) {
    const car = cars[i];
    const reachX = (car.build.width + mover.build.width) / 2 + SKIN.side;
    const reachZ = (car.build.length + mover.build.length) / 2 + SKIN.end;
    if (car === self || Math.abs(car.x - mover.x) >= reachX || Math.abs(car.z - mover.z) >= reachZ) continue;
    if (Math.abs(car.x - startX) >= reachX) mover.x = startX;
    else if (givesWay(car, self, z)) continue;
    else leaveAlongRoad(mover, car, reachZ);
    moved = true;
  }
  return moved;
}

/** Undoes its sideways move where that is enough, else moves it along the road. Answers whether it had to be moved. */
export function leaveOverlaps(
  cars: readonly RaceObstacle[],
  mover: LaneMover,
  startX: number,
  self: RacerObstacle,
): boolean {
  const { z } = mover;
  let passes = 0;
  while (passes < PASSES && partOnce(cars, mover, startX, self, z)) passes++;
  return passes > 0;
}
