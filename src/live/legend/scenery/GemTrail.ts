/** The 200 gems that lie along the lanes of a glitch zone, and what the car picks up of them. */
import { type InstancedMesh, MeshBasicMaterial, OctahedronGeometry } from 'three';
import { LANE_WIDTH, laneX } from '@/track/tuning';
import type { GlitchZone, PropFrame } from '../legendRecords';
import { gemSpot, LENDA_TUNING } from '../legendSchedule';
import { matrixOf, type Placement, type PropOwner, placeInstances } from './propKit';

const SHAPE = { radius: 0.42, stretched: 1.35, y: 1.1, bobM: 0.12, spin: 2.2, twist: 0.3 } as const;
/** Along and across the road; a gem further behind than `lost` cannot be had any more. */
const REACH = { along: 2.6, across: 0.48 * LANE_WIDTH, lost: 3 } as const;
const SPINS_WITHIN_M = 260;

interface Gem extends Placement {
  /** The run distance at which it lies. */
  readonly d: number;
  taken: boolean;
}

export class GemTrail {
  readonly mesh: InstancedMesh;
  private readonly gems: readonly Gem[];
  /** The first one that is not behind the car. */
  private next = 0;

  constructor(zone: GlitchZone, owner: PropOwner) {
    this.gems = Array.from({ length: LENDA_TUNING.glitch.gems }, (_, i) => {
      const { d, lane } = gemSpot(zone, i);
      return { d, taken: false, x: laneX(lane), y: SHAPE.y, z: zone.start - d, s: 1, sy: SHAPE.stretched };
    });
    const shape = owner.own(new OctahedronGeometry(SHAPE.radius));
    this.mesh = placeInstances(shape, owner.own(new MeshBasicMaterial({ color: 0x7ff3ff })), this.gems);
    this.turnFrom(0, this.gems.length, 0);
  }

  /** Answers how many gems the car has just touched. */
  collect(px: number, d: number): number {
    const { gems } = this;
    while (this.next < gems.length && gems[this.next].d < d - REACH.lost) this.next++;
    let taken = 0;
    for (let i = this.next; i < gems.length && gems[i].d < d + REACH.along; i++) {
      const gem = gems[i];
      const isTouched = Math.abs(gem.d - d) < REACH.along && Math.abs(gem.x - px) < REACH.across;
      if (gem.taken || !isTouched) continue;
      gem.taken = true;
      gem.s = gem.sy = 0;
      this.place(i);
      taken++;
    }
    return taken;
  }

  update({ d, time, calm }: PropFrame): void {
    let end = this.next;
    while (end < this.gems.length && this.gems[end].d < d + SPINS_WITHIN_M) end++;
    this.turnFrom(this.next, end, calm ? 0 : SHAPE.spin * time);
  }

  private turnFrom(first: number, end: number, spin: number): void {
    for (let i = first; i < end; i++) {
      const gem = this.gems[i];
      if (gem.taken) continue;
      gem.y = SHAPE.y + SHAPE.bobM * Math.sin(2 * spin + i);
      gem.ry = spin + SHAPE.twist * i;
      this.place(i);
    }
  }

  private place(i: number): void {
    this.mesh.setMatrixAt(i, matrixOf(this.gems[i]));
    this.mesh.instanceMatrix.needsUpdate = true;
  }
}
