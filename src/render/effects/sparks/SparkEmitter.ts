/** The round hot sparks of an impact: a crash, a police bump, a scraped wall, a backfire. */
import { Color, Points, PointsMaterial } from 'three';
import { randRange } from '@/base/maths';
import { particleCount, particleScales } from '@/render/effects/particles';
import { GLOWING, type Particle, ParticlePool, ParticleVertices, unculled } from '@/render/effects/pools/ParticlePool';
import { emberTexture } from '@/render/effects/sprites';

const SPARK = {
  sizeM: 0.22,
  lifeS: { least: 0.35, most: 0.9 },
  /** Upward speed, as a share of the throw. */
  rise: { least: 0.3, most: 1.2 },
  gravity: 18,
  floorY: 0.02,
  /** Sparks keep a fifth of the car's speed. */
  sweptBack: 0.8,
  brightnessPerSecondLeft: 2.2,
} as const;
const HOT = new Color(3, 1.6, 0.5);

export class SparkEmitter extends ParticlePool {
  private readonly vertices = new ParticleVertices(this.cap, 1);
  readonly points = unculled(
    new Points(this.vertices.geometry, new PointsMaterial({ ...GLOWING, size: SPARK.sizeM, map: emberTexture() })),
  );

  constructor(capacity: number) {
    super(capacity);
    this.drawn.push({ object: this.points, vertices: this.vertices });
  }

  /** `sideBias` adds that share of `speed` to every spark's sideways throw. */
  emit(x: number, y: number, z: number, count: number, speed: number, sideBias = 0): void {
    for (let left = particleCount(count); left > 0; left--) {
      const { pos, vel } = this.take(randRange(SPARK.lifeS.least, SPARK.lifeS.most) * particleScales().life);
      pos.set(x, y, z);
      vel.set(randRange(-1, 1) + sideBias, randRange(SPARK.rise.least, SPARK.rise.most), randRange(-1, 1));
      vel.multiplyScalar(speed);
    }
  }

  update(dt: number, roadSpeed: number): void {
    this.advance(dt, roadSpeed);
  }

  protected move({ pos, vel, life }: Particle, slot: number, dt: number, roadSpeed: number): void {
    vel.y -= SPARK.gravity * dt;
    pos.addScaledVector(vel, dt);
    pos.y = Math.max(SPARK.floorY, pos.y);
    pos.z += SPARK.sweptBack * roadSpeed * dt;
    this.vertices.put(slot, pos, HOT, Math.max(0, life) * SPARK.brightnessPerSecondLeft * particleScales().bright);
  }
}
