/** What a venue offers to the race that is held there, and to the players who park in its yard. */
import type { Group, Object3D, Vector3 } from 'three';
import type { VenueTier } from '@/scenery/venueTier';
import { ROAD_HALF_WIDTH } from '@/track/tuning';

/** Where a car parks, in the yard's own frame; `ry` turns it. */
export interface PitSlot {
  readonly x: number;
  readonly z: number;
  readonly ry: number;
}

/** The set of a venue. It never adds itself to a scene: whoever makes it places `objects` and disposes it. */
export interface VenueSet {
  readonly kind: 'circuito' | 'drag' | 'posto';
  readonly tier: VenueTier;
  readonly objects: readonly Object3D[];
  /** The cars and the crew stand in this group. */
  readonly yard: Group;
  readonly yardCenter: Readonly<Vector3>;
  /** The best places come first. */
  readonly slots: readonly PitSlot[];
  /** The road distance of the yard nearest to `d`. */
  yardD(d: number): number;
  /** Once a frame, with the camera's road distance. */
  frame(d: number): void;
  dispose(): void;
}

/** The station's yard lies this far beyond the finish line. */
export const POSTO_AFTER = 48;
/** From the centre of a circuit's road to its gantry posts; the yard begins just beyond. */
export const CIRCUIT_EDGE = ROAD_HALF_WIDTH + 3.2;
