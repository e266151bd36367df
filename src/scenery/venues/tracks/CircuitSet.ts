/**
 * A closed circuit of the weekly meet: kerbs, stands, masts and the pit beside its line. Three laps of it stand one
 * after another, all alike, so that nobody sees the set jump by a lap when the camera is half way round.
 */
import { Group, Vector3 } from 'three';
import { seededXorshift } from '@/base/seededGenerators';
import { OwnedResources } from '@/render/stage/OwnedResources';
import { isRich, type VenueTier } from '@/scenery/venueTier';
import { type CircuitDef, circuitCurves } from '@/track/circuits';
import { CIRCUIT_EDGE, type VenueSet } from '../VenueSet';
import { pitSlots, trackMeshes } from './trackMeshes';
import {
  addCheckerLine,
  addGantry,
  addGrandstand,
  addKerbs,
  addLightMast,
  addPitLot,
  type TrackBatches,
  trackBatches,
} from './trackParts';

const LAPS = [-1, 0, 1] as const;
const YARD = { d: -37, length: 50, x: CIRCUIT_EDGE + 0.5, centreX: CIRCUIT_EDGE + 7 } as const;
const STAND = { x: CIRCUIT_EDGE + 3, from: -70, to: 110 } as const;
const MASTS = { x: -(CIRCUIT_EDGE + 2), at: [140, 70, 0, -70], curveX: CIRCUIT_EDGE + 4 } as const;

export class CircuitSet implements VenueSet {
  readonly kind = 'circuito';
  readonly root = new Group();
  readonly yard = new Group();
  /**
   * The yard is not a child of the root, because the two jump by a lap at different road
   * distances. Both therefore have to enter the scene, and dispose takes both out.
   */
  readonly objects = [this.root, this.yard];
  readonly slots = pitSlots(YARD.x, -YARD.d);
  readonly yardCenter = new Vector3(YARD.centreX, 0, -YARD.d);
  private readonly owned = new OwnedResources();

  constructor(
    readonly circuit: CircuitDef,
    readonly tier: VenueTier,
  ) {
    this.root.name = `quinta-${circuit.id}`;
    this.yard.name = 'quinta-pit';
    const batches = trackBatches();
    for (const lap of LAPS) addLap(batches, circuit, tier, lap * circuit.lap);
    const word = circuit.id === 'kart' ? 'CHEGADA' : 'ARENA';
    // The batches are turned into geometry here, once, so a quad added to them later would not
    // show. One word goes with the row 0 of 1 that addLap gives to addGantry.
    this.root.add(...trackMeshes(batches, tier, [word], this.owned));
  }

  /** The lap whose line is nearest to `d`. */
  lapAt(d: number): number {
    return Math.round(d / this.circuit.lap);
  }

  yardD(d: number): number {
    const { lap } = this.circuit;
    // Rounds by the yard's own distance and not by the line's. With a lap of 400 and d = 180 this
    // is round(217 / 400) = 1, so 363, while lapAt still answers 0.
    return Math.round((d - YARD.d) / lap) * lap + YARD.d;
  }

  frame(d: number): void {
    // This stays within half a lap of zero, so one of the three lines is always at least half a
    // lap ahead and another as far behind.
    this.root.position.z = d - this.lapAt(d) * this.circuit.lap;
    this.yard.position.z = d - (this.yardD(d) - YARD.d);
  }

  dispose(): void {
    for (const object of this.objects) object.removeFromParent();
    this.owned.dispose();
  }
}

function addLap(batches: TrackBatches, circuit: CircuitDef, tier: VenueTier, start: number): void {
  const curves = circuitCurves(circuit);
  for (const { at, len } of curves) addKerbs(batches, start + at, start + at + len);
  addCheckerLine(batches, -start);
  addGantry(batches, -start, CIRCUIT_EDGE, 0, 1);
  // Each lap starts a new generator from the same seed. One shared by the laps would seat three
  // different crowds, and the jump by a lap would show.
  const crowd = isRich(tier) ? seededXorshift(circuit.lap) : null;
  // Road distance runs against z, so the far end comes first: for the middle lap the span is -110
  // to 70, in rising order as addGrandstand needs it.
  addGrandstand(batches, STAND.x, [-start - STAND.to, -start - STAND.from], crowd);
  for (const at of MASTS.at) addLightMast(batches, MASTS.x, -start - at);
  if (tier !== 'micro') for (const { at, len } of curves) addLightMast(batches, MASTS.curveX, -start - at - len / 2);
  addPitLot(batches, YARD.x, -start - YARD.d, YARD.length, circuit.id === 'kart');
}
