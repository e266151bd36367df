// A stand-in for the player in tests of traffic and police: just the fields that they read, and a way to dodge.
import { approach } from '@/base/maths';
import { laneX, PLAYER_CAR_TUNING } from '@/track/tuning';
import {
  isLane,
  type LaneObstacle,
  laneChangeClear,
  laneGapAhead,
  laneOf,
  rivalFollowSpeed,
} from '@/traffic/lanes/laneRules';

export class TestDriver {
  x = laneX(0);
  readonly z = 0;
  speed = 25;
  readonly width = PLAYER_CAR_TUNING.width;
  readonly length = PLAYER_CAR_TUNING.length;
  readonly build = PLAYER_CAR_TUNING;
  crashed = false;
  boosting = false;
  lights = { flashing: false };
  readonly sideClear = { l: 0, r: 0 };
  /** The lane that `dodge` heads for. */
  lane = 0;
}

export function testDriver(fields: Partial<TestDriver> = {}): TestDriver {
  return Object.assign(new TestDriver(), fields);
}

/** Drives as near to `wanted` as the traffic allows, in the freest lane within reach. */
export function dodge(driver: TestDriver, cars: readonly LaneObstacle[], wanted: number, dt: number): void {
  const present = laneOf(driver.x);
  const free = (lane: number) => laneGapAhead(cars, driver, laneX(lane));
  driver.lane = laneChangeClear(cars, driver, laneX(driver.lane)) ? driver.lane : present;
  for (const lane of [present - 1, present + 1]) {
    if (isLane(lane) && free(lane) > free(driver.lane) + 8 && laneChangeClear(cars, driver, laneX(lane)))
      driver.lane = lane;
  }
  driver.speed = approach(driver.speed, rivalFollowSpeed(cars, driver, wanted), PLAYER_CAR_TUNING.brakeDecel * dt);
  driver.x = approach(driver.x, laneX(driver.lane), PLAYER_CAR_TUNING.lateralSpeed * dt);
}
