/** The weekly meet's drag strip: start lights, both gantries, a stand at the finish and the pit beyond it. */
import { Group, Vector3 } from 'three';
import { seededXorshift } from '@/base/seededGenerators';
import { OwnedResources } from '@/render/stage/OwnedResources';
import { isRich, type VenueTier } from '@/scenery/venueTier';
import type { PitSlot, VenueSet } from '../VenueSet';
import { pitSlots, trackMeshes } from './trackMeshes';
import {
  addCheckerLine,
  addGantry,
  addGrandstand,
  addLightMast,
  addPitLot,
  addStartLights,
  type TrackBatches,
  trackBatches,
} from './trackParts';

/** Across the road from its edge, and along it from the finish. */
const YARD = { afterM: 70, length: 52, fromEdgeM: 0.5, centreM: 7 } as const;
const STAND = { fromEdgeM: 3, before: 190, after: 30 } as const;
const MASTS = { fromEdgeM: 2, from: -40, everyM: 70, after: 140 } as const;
const WORDS = ['LARGADA', 'CHEGADA'] as const;

export class DragSet implements VenueSet {
  readonly kind = 'drag';
  readonly root = new Group();
  readonly yard = new Group();
  /**
   * The yard is missing here because it hangs in the root, moves with it and leaves the scene with
   * it. The pit's meshes hang in the root itself, not in the yard.
   */
  readonly objects = [this.root];
  readonly slots: readonly PitSlot[];
  readonly yardCenter: Readonly<Vector3>;
  private readonly owned = new OwnedResources();

  /** `halfWidth`: from the centre of the road to the farther of its edges at the yard. */
  constructor(
    readonly goal: number,
    halfWidth: number,
    readonly tier: VenueTier,
  ) {
    const yardZ = -this.yardD();
    this.slots = pitSlots(halfWidth + YARD.fromEdgeM, yardZ);
    this.yardCenter = new Vector3(halfWidth + YARD.centreM, 0, yardZ);
    this.root.name = 'quinta-drag';
    this.yard.name = 'quinta-pit';
    const batches = trackBatches();
    addStrip(batches, goal, halfWidth, isRich(tier));
    addPitLot(batches, halfWidth + YARD.fromEdgeM, yardZ, YARD.length, false);
    this.root.add(this.yard, ...trackMeshes(batches, tier, WORDS, this.owned));
  }

  yardD(): number {
    return this.goal + YARD.afterM;
  }

  frame(d: number): void {
    // A strip is not repeated, so nothing is rounded as in a circuit: the start stays at road
    // distance 0 and what lies at distance D comes to z = d - D.
    this.root.position.z = d;
  }

  dispose(): void {
    this.root.removeFromParent();
    this.owned.dispose();
  }
}

function addStrip(batches: TrackBatches, goal: number, halfWidth: number, crowded: boolean): void {
  // The index doubles as the banner's row, so the order of these distances must match WORDS: row 0
  // at the start, row 1 at the finish.
  [0, goal].forEach((d, row) => {
    addCheckerLine(batches, -d);
    addGantry(batches, -d, halfWidth, row, WORDS.length);
  });
  addStartLights(batches, halfWidth);
  // Seeded by the goal alone, so strips of equal length get the same crowd.
  const crowd = crowded ? seededXorshift(goal * 7 + 3) : null;
  addGrandstand(batches, halfWidth + STAND.fromEdgeM, [-goal - STAND.after, -goal + STAND.before], crowd);
  // The type is spelled out because MASTS.from has the literal type -40, to which nothing could be
  // added. A goal of 400 gives pairs at -40, 30 and so on to 520, the last within 540.
  for (let d: number = MASTS.from; d <= goal + MASTS.after; d += MASTS.everyM) {
    for (const side of [-1, 1]) addLightMast(batches, side * (halfWidth + MASTS.fromEdgeM), -d);
  }
}
