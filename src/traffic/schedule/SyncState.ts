/** What the traffic remembers while its cars come from a shared schedule. `trafficYields` runs it. */
import type { Side } from '@/track/routeModel';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import type { TrafficSchedule } from './trafficSchedule';

/** A scheduled car moves one lane aside for somebody's headlights. */
export interface Yield {
  dir: Side;
  /** The race's clock when it begins. */
  t0: number;
}

export class SyncState {
  schedule: TrafficSchedule | null = null;
  /** A duel is driven on an empty road. */
  noScript = false;
  /** The cars on the road and the yields, by the id in the schedule. */
  readonly cars = new Map<number, TrafficVehicle>();
  readonly yields = new Map<number, Yield>();

  /** A mountain pass says by z which cars are not on its road, and which are only ghosts at its end. */
  hideSync: ((z: number) => boolean) | null = null;
  ghostSync: ((z: number) => boolean) | null = null;
  /** A car once hidden stays so while it is in reach, and none is a ghost. */
  hideSticky = false;

  /** Counts the updates. For each id on the road or hidden, the update that last met it. */
  tick = 0;
  readonly lastMet = new Map<number, number>();
  readonly hidden = new Set<number>();
  /** The race clock and the player's distance at the last update. */
  clock = 0;
  distance = 0;
}
