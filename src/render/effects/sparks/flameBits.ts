/**
 * The petals, bubbles and sparks that themed flames shed: three pools for the whole page, made at the first emission.
 */
import { Color, Group, Points, PointsMaterial, type Texture, type Vector3, type Vector3Like } from 'three';
import { seededXorshift } from '@/base/seededGenerators';
import { particleScales } from '@/render/effects/particles';
import {
  GLOWING,
  PARTICLE_ORDER,
  type Particle,
  ParticlePool,
  ParticleVertices,
  popBrightness,
  unculled,
} from '@/render/effects/pools/ParticlePool';
import { bubbleTexture, petalTexture } from '@/render/effects/sprites';
import { glowTexture } from '@/render/textures/glowTextures';
import type { NitroParticle } from '../../exhaust/nitroColors';

/**
 * How one kind looks and moves. `FlameBitPool` reads the throw from it in `emit` and the forces
 * and brightness in `move`, so the pool itself has no case per kind.
 */
interface BitKind {
  sprite(): Texture;
  sizeM: number;
  colour: Color;
  /** The share of the flame's speed that a bit leaves with, and what is added to it at random. */
  carried: number;
  scatter: { x: number; riseLeast: number; riseMost: number; z: number };
  lifeS: { least: number; most: number };
  drag: number;
  /** Upward acceleration; negative falls. */
  lift: number;
  /**
   * A sideways acceleration, asked for anew in every step.
   */
  sideways(life: number, slot: number): number;
  brightness(lifeLeft: number): number;
}

const POOL_SLOTS = 120;
const FLOOR_Y = 0.03;

/** The effects' own stream, so that they never use up a run's seeded numbers. */
export const fxRandom = seededXorshift(1511506142);

/**
 * Sparks draw from this while they move too, so the order of the numbers depends on the frame
 * rate; nothing that must repeat should use this stream.
 */
const between = (a: number, b: number): number => a + (b - a) * fxRandom();

const BIT_KINDS: Readonly<Record<NitroParticle, BitKind>> = {
  petal: {
    sprite: petalTexture,
    sizeM: 0.2,
    colour: new Color(1.6, 0.62, 0.95),
    carried: 1,
    scatter: { x: 1.2, riseLeast: 0.4, riseMost: 1.6, z: 0.6 },
    lifeS: { least: 0.9, most: 1.6 },
    drag: 1.6,
    lift: -1.4,
    // Each slot has its own phase, so that petals don't sway in step.
    sideways: (life, slot) => Math.sin(life * 7 + slot * 1.9) * 2.2,
    // Fades late: at half life the petal still has 0.75 of its brightness.
    brightness: (lifeLeft) => lifeLeft * (2 - lifeLeft),
  },
  bubble: {
    sprite: bubbleTexture,
    sizeM: 0.14,
    colour: new Color(0.75, 1.9, 0.18),
    carried: 0.5,
    scatter: { x: 0.5, riseLeast: 0.6, riseMost: 1.4, z: 0.3 },
    lifeS: { least: 0.55, most: 1.1 },
    drag: 2.2,
    lift: 0.9,
    sideways: () => 0,
    brightness: (lifeLeft) => popBrightness(0.75, lifeLeft),
  },
  spark: {
    sprite: glowTexture,
    sizeM: 0.1,
    colour: new Color(1.3, 2.4, 4.2),
    carried: 1.6,
    scatter: { x: 2.6, riseLeast: 0.4, riseMost: 2.6, z: 1.6 },
    lifeS: { least: 0.14, most: 0.34 },
    drag: 3.2,
    lift: -6,
    // A new push in each step makes the spark jitter; at 1/60 s it changes the sideways speed by
    // up to 0.5.
    sideways: () => between(-30, 30),
    brightness: (lifeLeft) => lifeLeft * between(0.55, 1),
  },
};

export class FlameBitPool extends ParticlePool {
  private readonly vertices = new ParticleVertices(POOL_SLOTS, 1);
  private readonly material = new PointsMaterial({ ...GLOWING, fog: false });
  readonly points = unculled(new Points(this.vertices.geometry, this.material), PARTICLE_ORDER);
  private readonly kind: BitKind;

  constructor(kind: NitroParticle) {
    super(POOL_SLOTS);
    this.kind = BIT_KINDS[kind];
    // The sprite isn't known until `kind` is set, after the field initialisers have made the
    // material.
    this.material.map = this.kind.sprite();
    this.points.name = `flameBits-${kind}`;
    this.drawn.push({ object: this.points, vertices: this.vertices });
  }

  emit(from: Vector3Like, direction: Vector3Like, speed: number, lifeScale: number): void {
    const { lifeS, carried, scatter } = this.kind;
    const { pos, vel } = this.take(between(lifeS.least, lifeS.most) * lifeScale);
    pos.copy(from);
    vel.set(
      between(-scatter.x, scatter.x),
      between(scatter.riseLeast, scatter.riseMost),
      between(-scatter.z, scatter.z),
    );
    // `direction` isn't normalised here, so its length counts as well. With a unit vector and
    // speed 10 a spark gets 16 along the flame, a bubble 5.
    vel.addScaledVector(direction, speed * carried);
  }

  update(dt: number, scroll: number): void {
    // Read afresh so that a change of the particle scales reaches living bits too.
    this.material.size = this.kind.sizeM * particleScales().size;
    this.advance(dt, scroll);
  }

  protected move({ pos, vel, life, lifeLeft }: Particle, slot: number, dt: number, scroll: number): void {
    const { kind } = this;
    // Without the `max` a long step would reverse the flight: drag 3.2 over 0.4 s gives −0.28.
    vel.multiplyScalar(Math.max(0, 1 - kind.drag * dt));
    vel.x += kind.sideways(life, slot) * dt;
    vel.y += kind.lift * dt;
    pos.addScaledVector(vel, dt);
    // Only the height is held; the downward speed stays, so a petal rests on the road instead of
    // bouncing.
    pos.y = Math.max(FLOOR_Y, pos.y);
    // The scroll stays out of `vel`, or drag would eat into it.
    pos.z += scroll * dt;
    this.vertices.put(slot, pos, kind.colour, kind.brightness(lifeLeft) * particleScales().bright);
  }
}

/** The game adds it to its scene once. */
export const flameBits = new Group();

/**
 * Null until the first emission, and until then `updateFlameBits` does nothing.
 */
let pools: Record<NitroParticle, FlameBitPool> | null = null;

function makePools(): Record<NitroParticle, FlameBitPool> {
  const made = {
    petal: new FlameBitPool('petal'),
    bubble: new FlameBitPool('bubble'),
    spark: new FlameBitPool('spark'),
  };
  flameBits.add(made.petal.points, made.bubble.points, made.spark.points);
  return made;
}

/** Throws up to `count` bits from a point of the world; the particle level thins them out. */
export function emitFlameBits(
  kind: NitroParticle,
  from: Vector3,
  direction: Vector3,
  speed: number,
  count: number,
  others = false,
): void {
  pools ??= makePools();
  const scales = particleScales(others);
  for (let left = count; left > 0; left--) {
    // Each bit passes or fails by itself: 10 bits at a count scale of 0.4 give about 4, sometimes
    // none. At 1 or more no random number is spent on the choice.
    if (scales.count >= 1 || fxRandom() <= scales.count) pools[kind].emit(from, direction, speed, scales.life);
  }
}

export function updateFlameBits(dt: number, scroll: number): void {
  pools?.petal.update(dt, scroll);
  pools?.bubble.update(dt, scroll);
  pools?.spark.update(dt, scroll);
}
