/** The tyre smoke of the cars that come drifting down a pass: a ring of soft points that rise and fade. */
import { AdditiveBlending, BufferAttribute, BufferGeometry, Points, PointsMaterial } from 'three';
import { randRange } from '@/base/maths';
import { glowTexture } from '@/render/textures/glowTextures';

const COUNT = { full: 90, low: 40 } as const;
const PUFF = {
  size: 4,
  y: 0.4,
  spread: 1.2,
  riseMin: 0.6,
  riseMax: 1.4,
  carried: 0.3,
  fadeRate: 0.55,
  grey: 0.5,
  blue: 1.05,
} as const;

/**
 * Sized for the full count even at low quality, so `reset` can switch between the two without new
 * buffers.
 */
const triples = () => new BufferAttribute(new Float32Array(3 * COUNT.full), 3);

/**
 * `puff` fills the slots in turn and `update` moves and fades them. With additive blending black
 * adds nothing to the picture, so a puff's colour serves as its opacity and a dead slot is simply
 * black.
 */
export class DriftSmoke {
  readonly points = new Points(
    new BufferGeometry(),
    new PointsMaterial({
      map: glowTexture(),
      size: PUFF.size,
      vertexColors: true,
      transparent: true,
      blending: AdditiveBlending,
      depthWrite: false,
    }),
  );
  private readonly positions = triples();
  private readonly colours = triples();
  /** Across, up, and along the route. */
  private readonly velocities = triples();
  /**
   * From 1 when fresh down to 0; at 0.55 per second a puff lasts about 1.8 s.
   */
  private readonly lives = new Float32Array(COUNT.full);
  private count: number = COUNT.full;
  private next = 0;

  constructor() {
    this.points.geometry.setAttribute('position', this.positions).setAttribute('color', this.colours);
    // The points move all the time, and three.js would cull them by a bounding sphere computed
    // from old positions.
    this.points.frustumCulled = false;
  }

  reset(low: boolean): void {
    this.count = low ? COUNT.low : COUNT.full;
    this.next = 0;
    this.lives.fill(0);
    this.points.geometry.setDrawRange(0, this.count);
    this.points.visible = false;
  }

  /** `carSpeed` is along the route, so it is negative for an oncoming car. */
  puff(x: number, z: number, carSpeed: number): void {
    const slot = this.next;
    // The oldest slot is overwritten once the ring is full: with 40 puffs, slot 39 is followed by
    // 0.
    this.next = (slot + 1) % this.count;
    this.positions.setXYZ(slot, x, PUFF.y, z);
    this.velocities.setXYZ(
      slot,
      randRange(-PUFF.spread, PUFF.spread),
      randRange(PUFF.riseMin, PUFF.riseMax),
      PUFF.carried * carSpeed,
    );
    // Colour and upload are left to the next `update`, which does nothing unless `visible` is set
    // here.
    this.lives[slot] = 1;
    this.points.visible = true;
  }

  update(dt: number, playerSpeed: number): void {
    const { points, positions, velocities, colours, lives } = this;
    if (!points.visible) return;
    points.visible = false;
    for (let slot = 0; slot < this.count; slot++) {
      lives[slot] = Math.max(0, lives[slot] - PUFF.fadeRate * dt);
      const grey = PUFF.grey * lives[slot];
      // Written before dead slots are skipped, so that a puff's last step really turns it black.
      colours.setXYZ(slot, grey, grey, PUFF.blue * grey);
      if (grey === 0) continue;
      points.visible = true;
      // Things ahead have negative z and come closer as the player drives. Smoke of a car at -20
      // m/s drifts at -6, so at a player speed of 45 it nears at 51 m/s.
      positions.setXYZ(
        slot,
        positions.getX(slot) + velocities.getX(slot) * dt,
        positions.getY(slot) + velocities.getY(slot) * dt,
        positions.getZ(slot) + (playerSpeed - velocities.getZ(slot)) * dt,
      );
    }
    positions.needsUpdate = colours.needsUpdate = true;
  }
}
