/** Where a race's cars stand before the go: four a row, the rows one behind the other. */
import { clamp } from '@/base/maths';
import { RUN_TIMING } from '@/core/gameStates';
import { laneX, PLAYER_CAR_TUNING } from '@/track/tuning';

/** The inner lanes are the better places. */
export const GRID_LANE_ORDER = [1, 2, 0, 3] as const;
const ROW_M = 10;

export function gridSlotX(slot: number): number {
  return laneX(GRID_LANE_ORDER[slot % GRID_LANE_ORDER.length]);
}

/** The distance at which this place's run begins: 0 in the front row, negative behind it. */
export function gridSlotBack(slot: number): number {
  // Not −0: it would be written as "-0" wherever the distance is shown.
  return 0 - ROW_M * Math.floor(slot / GRID_LANE_ORDER.length);
}

/**
 * The metres of road that have rolled under the grid since the countdown began. The clock is 0 at the go. On a circuit
 * the grid stands at its line.
 */
export function rolledM(raceClock: number, isCircuit: boolean): number {
  if (isCircuit) return 0;
  const { countdown } = RUN_TIMING;
  return PLAYER_CAR_TUNING.rollingStart * clamp(countdown + raceClock, 0, countdown);
}
