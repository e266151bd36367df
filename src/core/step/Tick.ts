/** The values of the step under way. One record, refilled by every step, so that none allocates. */

export class Tick {
  /** Seconds of this step. */
  dt = 0;
  /** Seconds of this step, but 0 in a pause: for things that must stand still without losing their state. */
  liveDt = 0;
  /** What the scene advances by: less in a crash's slow motion, a replay's own time, 0 in a pause and at the summary. */
  sceneDt = 0;
  /** How hard the run has become, from 0 towards 1. */
  ramp = 0;
  /** The speed that the car makes for at this distance. */
  cruise = 0;
  /** Revs (0 to 1) that the engine holds whatever the speed, as on the launch limiter. */
  rpmOverride: number | null = null;
  /** The game itself has put the racing car where it is, so its hits do not count. */
  isSafe = false;
}
