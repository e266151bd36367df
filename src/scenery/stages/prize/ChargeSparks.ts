/** Sparks that rise round a valuable prize while it charges. */
import { BufferGeometry, Float32BufferAttribute, Points, PointsMaterial, type Texture, type Vector3Like } from 'three';
import type { Studio3D } from '@/render/stage/Studio3D';
import { ADDED_LIGHT } from '../stageKit';

const SPARKS = { count: 26, size: 0.09, turn: 2.39996 } as const;

/**
 * One point cloud whose places are worked out anew from the time on every call, so a jump in time
 * needs no catching up.
 */
export class ChargeSparks {
  private readonly shape: BufferGeometry;
  private readonly look: PointsMaterial;
  private readonly points: Points;

  constructor(stage: Studio3D, glow: Texture, colour: number) {
    const { count, size } = SPARKS;
    this.shape = stage.geo(new BufferGeometry());
    this.shape.setAttribute('position', new Float32BufferAttribute(new Float32Array(3 * count), 3));
    this.look = stage.mat(new PointsMaterial({ ...ADDED_LIGHT, map: glow, color: colour, size, opacity: 0 }));
    this.points = new Points(this.shape, this.look);
    // The points move on every call, so bounds taken from an earlier state, such as the zeros at
    // the start, could cull sparks that are in view.
    this.points.frustumCulled = false;
    stage.scene.add(this.points);
  }

  /** @param charge 0 at its start, 1 at its end; the sparks fade during the third that follows */
  pose(seconds: number, charge: number, centre: Vector3Like, top: number): void {
    // Full strength is reached after a third of the charge: 0.2 gives 0.54, 1/3 gives 0.9. Past
    // the end, 1.1 gives 0.63, and 4/3 is dark again.
    this.look.opacity = 0.9 * (charge < 1 ? Math.min(1, 3 * Math.max(0, charge)) : Math.max(0, 1 - 3 * (charge - 1)));
    this.points.visible = this.look.opacity > 0;
    if (!this.points.visible) return;
    const { position } = this.shape.attributes;
    const reach = Math.max(0.35, 0.55 * (top - 0.13));
    for (let spark = 0; spark < SPARKS.count; spark++) {
      // The remainder sends a spark that has reached the top back to the bottom. Five speeds, 0.6
      // to 1.08 rises a second, keep the sparks from climbing in step.
      const rise = (0.618 * spark + seconds * (0.6 + 0.12 * (spark % 5))) % 1;
      const angle = SPARKS.turn * spark + 0.8 * seconds;
      const radius = reach * (0.85 + 0.25 * ((7 * spark) % 3));
      position.setXYZ(
        spark,
        centre.x + Math.cos(angle) * radius,
        0.15 + rise * (top + 0.4),
        centre.z + 0.8 * Math.sin(angle) * radius,
      );
    }
    position.needsUpdate = true;
  }
}
