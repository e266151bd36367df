/** The glowing specks that float beside a dressed road, such as fireflies or soap bubbles. */
import { BufferAttribute, BufferGeometry, Group, type Object3D, Points, PointsMaterial, type Texture } from 'three';
import { seededRandom } from '@/base/seededGenerators';
import { dynamicAttribute, GLOWING, unculled } from '@/render/effects/pools/ParticlePool';
import type { QualityTier } from '@/render/quality/gfxOptions';
import type { LinearRgb } from '@/track/routeModel';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import { drawFrom, type Span } from './visits';

const STRETCH = { nearZ: 20, lengthM: 280 } as const;
const HIDDEN_FROM_TUNNEL = 0.98;

export interface MoteKind {
  readonly counts: Readonly<Record<QualityTier, number>>;
  readonly seed: number;
  /** In metres: from the edge of the lanes, and above the ground. */
  readonly aside: Span;
  readonly height: Span;
  /** Taken in turn. */
  readonly colours: readonly LinearRgb[];
  readonly size: number;
  readonly opacity: number;
  /** A shared sprite, which nobody disposes. */
  sprite(): Texture;
  /** Their own motion, on top of the road's. */
  wander(motes: Motes, dt: number, clock: number): void;
}

export class Motes {
  /** An empty group when there are none. */
  readonly root: Object3D;
  readonly positions: BufferAttribute;
  readonly phases: Float32Array;
  private readonly material: PointsMaterial | null = null;

  constructor(
    private readonly kind: MoteKind,
    quality: QualityTier,
    factor: number,
  ) {
    const count = Math.round(kind.counts[quality] * Math.max(0, factor));
    const random = seededRandom(kind.seed);
    const colours = new BufferAttribute(new Float32Array(3 * count), 3);
    this.positions = dynamicAttribute(count, 3);
    this.phases = new Float32Array(count);
    for (let i = 0; i < count; i++) {
      const x = (random() < 0.5 ? -1 : 1) * (ROAD_HALF_WIDTH + drawFrom(kind.aside, random));
      this.positions.setXYZ(i, x, drawFrom(kind.height, random), STRETCH.nearZ - random() * STRETCH.lengthM);
      this.phases[i] = random() * 2 * Math.PI;
      colours.setXYZ(i, ...kind.colours[i % kind.colours.length]);
    }
    if (count === 0) {
      this.root = new Group();
      return;
    }
    this.material = new PointsMaterial({ ...GLOWING, size: kind.size, opacity: kind.opacity, map: kind.sprite() });
    const cloud = new BufferGeometry().setAttribute('position', this.positions).setAttribute('color', colours);
    this.root = unculled(new Points(cloud, this.material));
  }

  /** `delta` is how far the road has moved. */
  update(dt: number, delta: number, clock: number, tunnel: number, calm: boolean): void {
    const { positions, material, kind } = this;
    if (!material) return;
    for (let i = 0; i < positions.count; i++) {
      const z = positions.getZ(i) + delta;
      positions.setZ(i, z - STRETCH.lengthM * Math.ceil((z - STRETCH.nearZ) / STRETCH.lengthM));
    }
    if (!calm) kind.wander(this, dt, clock);
    positions.needsUpdate = true;
    material.opacity = kind.opacity * (1 - tunnel);
    this.root.visible = tunnel < HIDDEN_FROM_TUNNEL;
  }
}
