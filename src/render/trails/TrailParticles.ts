/** A trail's emitter: glowing sprites or short streaks that fall, drag, wobble and bounce on the passing road. */
import {
  type BufferGeometry,
  type Color,
  LineBasicMaterial,
  LineSegments,
  Points,
  PointsMaterial,
  type Texture,
  Vector3,
} from 'three';
import { type ParticleScales, particleScales } from '@/render/effects/particles';
import {
  GLOWING,
  PARTICLE_ORDER,
  type Particle,
  ParticlePool,
  ParticleVertices,
  popBrightness,
  unculled,
} from '@/render/effects/pools/ParticlePool';
import { softOnRoad } from '@/render/effects/smoke/softOnRoad';
import { glowTexture } from '@/render/textures/glowTextures';
import { TRAIL_FLOOR_Y } from './trailMaterial';

/**
 * Distances are in metres and times in seconds; what is left out takes the defaults set in the
 * constructor.
 */
export interface EmitterSpec {
  cap: number;
  /** Lines along their path in place of sprites. */
  streak?: boolean;
  size?: number;
  sprite?: Texture;
  /** The particles flare at their end instead of fading. */
  pop?: boolean;
  /** Negative rises. */
  gravity?: number;
  /**
   * The share of the sideways and lengthwise speed lost in a second; falling is not slowed.
   */
  drag?: number;
  wobble?: number;
}

const USUAL_SIZE_M = 0.3;
/** A sprite of this size reaches into the road. */
const CLOUD_FROM_M = 1;
/**
 * The sign turns the fall round and the rest is lost: −2 m/s comes back as 0.7 m/s.
 */
const BOUNCE = -0.35;
const POP_BRIGHTNESS = 0.8;
const STREAK = { exposureS: 0.03, tailBrightness: 0.15 } as const;

const tailEnd = new Vector3();

export class TrailParticles extends ParticlePool {
  readonly obj: Points<BufferGeometry, PointsMaterial> | LineSegments<BufferGeometry, LineBasicMaterial>;
  private readonly spec: Required<EmitterSpec>;
  private readonly vertices: ParticleVertices;
  private scale: ParticleScales | null = null;

  constructor(spec: EmitterSpec) {
    super(spec.cap);
    const usual = {
      streak: false,
      size: USUAL_SIZE_M,
      sprite: glowTexture(),
      pop: false,
      gravity: 0,
      drag: 0,
      wobble: 0,
    };
    this.spec = { ...usual, ...spec };
    const { cap, streak, size, sprite } = this.spec;
    // A streak needs a vertex for each of its two ends.
    this.vertices = new ParticleVertices(cap, streak ? 2 : 1);
    const { geometry } = this.vertices;
    this.obj = streak
      ? new LineSegments(geometry, new LineBasicMaterial({ ...GLOWING, fog: false }))
      : new Points(geometry, new PointsMaterial({ ...GLOWING, fog: false, size, map: sprite }));
    if (this.obj instanceof Points && size >= CLOUD_FROM_M) softOnRoad(this.obj.material);
    this.drawn.push({ object: unculled(this.obj, PARTICLE_ORDER), vertices: this.vertices });
  }

  /**
   * Size belongs to the material, so a change shows at once on sprites already in the air; count,
   * life and brightness only touch those emitted later.
   */
  setScale(scale: ParticleScales): void {
    this.scale = scale;
    if (this.obj.material instanceof PointsMaterial) this.obj.material.size = this.spec.size * scale.size;
  }

  /** One particle, unless the particle level drops it. */
  emit(at: Vector3, velocity: Vector3, life: number, colour: Color, glow = 1): void {
    const scale = this.scale ?? particleScales();
    // Below 1 the count is a chance: at 0.4, about four in ten calls emit. At 1 or more each call
    // emits exactly one.
    if (scale.count < 1 && Math.random() > scale.count) return;
    const particle = this.take(life * scale.life);
    particle.pos.copy(at);
    particle.vel.copy(velocity);
    particle.colour.copy(colour).multiplyScalar(glow * scale.bright);
  }

  update(dt: number, scroll: number): void {
    this.advance(dt, scroll);
  }

  protected move({ pos, vel, colour, life, lifeLeft }: Particle, slot: number, dt: number, scroll: number): void {
    const { gravity, drag, wobble, pop, streak } = this.spec;
    // With a drag of 3, a frame of 1/60 s keeps 0.95 of the speed. The floor of 0 stops a long
    // frame from reversing it: half a second would give −0.5.
    const kept = Math.max(0, 1 - drag * dt);
    // The slot shifts the phase, so that neighbours do not sway in step.
    if (wobble !== 0) vel.x += Math.sin(life * 6 + slot * 1.7) * wobble * dt;
    vel.set(vel.x * kept, vel.y - gravity * dt, vel.z * kept);
    // The road's motion goes into the place and not the velocity, so drag never slows it.
    pos.addScaledVector(vel, dt).z += scroll * dt;
    if (pos.y < TRAIL_FLOOR_Y) {
      pos.y = TRAIL_FLOOR_Y;
      vel.y *= BOUNCE;
    }

    const brightness = pop ? popBrightness(POP_BRIGHTNESS, lifeLeft) : lifeLeft * lifeLeft;
    // The particle in slot 3 owns vertex 3 as a sprite, but 6 and 7 as a streak.
    this.vertices.put(streak ? 2 * slot : slot, pos, colour, brightness);
    if (!streak) return;
    // Where the particle would have been 0.03 s earlier, road included: at a scroll of 60 a streak
    // with no speed of its own is 1.8 m long.
    tailEnd.copy(pos).addScaledVector(vel, -STREAK.exposureS).z -= scroll * STREAK.exposureS;
    this.vertices.put(2 * slot + 1, tailEnd, colour, brightness * STREAK.tailBrightness);
  }
}
