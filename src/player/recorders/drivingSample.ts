/** What the two recorders see of a step, and the lane rule that they share. The game refills one record of each. */
import { LANE_WIDTH, laneX } from '@/track/tuning';

/** The kinds of run that can be recorded, by the names that the server files them under. */
export const RECORDING_MODES = ['livre', 'recorde', 'racha', 'chegada', 'classico', 'sobrev', 'rk'] as const;
export type RecordingMode = (typeof RECORDING_MODES)[number];

/** A crash this soon after a lane change is put down to the change, in seconds. */
export const LANE_CHANGE_CRASH_WINDOW = 1.2;
/** "No lane change yet", as a time before the run. */
export const LONG_AGO_S = -99;

const SETTLED_WITHIN_M = 0.35 * LANE_WIDTH;
const LONGEST_PAUSE_S = 3600;

export class DrivingSample {
  dt = 0;
  distance = 0;
  x = 0;
  speed = 0;
  steer = 0;
  boosting = false;
  braking = false;
  /** Near misses of this step. */
  grazes = 0;
  fullBottle = false;
  curvature = 0;
  /** The car leans on the wall of a curve. */
  onWall = false;
  /** The headlights flash, or are switched off. */
  flashing = false;
  dark = false;
  /** How far the car's centre may go to the left and to the right of the road's middle. */
  limL = 0;
  limR = 0;
}

/** A traffic car around the player. */
export class SeenCar {
  /** The car keeps its id for as long as it is on the road. */
  id = 0;
  /** Metres ahead of the player; negative behind. */
  dz = 0;
  x = 0;
  /** The speed in m/s. */
  v = 0;
  w = 0;
  truck = false;
}

/** Another player's car. */
export class SeenRival {
  /** Metres ahead of the player; negative behind. */
  dd = 0;
  x = 0;
  crashed = false;
}

/** A lane change counts only once the car has arrived, so weaving along a lane line is none. */
export function hasSettledIn(lane: number, x: number): boolean {
  return Math.abs(x - laneX(lane)) <= SETTLED_WITHIN_M;
}

export function tenths(value: number): number {
  return Math.round(value * 10);
}

export function tenthsSince(then: number, now: number): number {
  return tenths(Math.min(now - then, LONGEST_PAUSE_S));
}
