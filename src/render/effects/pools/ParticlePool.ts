/**
 * The ring that sparks, flame bits and trail particles all live in, and the vertices that they are drawn from. A dead
 * particle stays in its slot, parked out of sight, so that nothing is ever compacted or allocated.
 */
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  Color,
  DynamicDrawUsage,
  type Object3D,
  Vector3,
} from 'three';
import { markRange, PARK_Y } from '@/render/effects/particles';

/** What every glowing particle material has in common. */
export const GLOWING = {
  vertexColors: true,
  transparent: true,
  blending: AdditiveBlending,
  depthWrite: false,
} as const;

/** After the road's own lights and the ribbons that lie on it. */
export const PARTICLE_ORDER = 3;

const POP = { fromLifeLeft: 0.15, flare: 8 } as const;

export class Particle {
  readonly pos = new Vector3();
  readonly vel = new Vector3();
  readonly colour = new Color();
  /** Seconds left, of `maxLife`. */
  life = 0;
  maxLife = 1;
  /** Its vertices are parked. */
  dead = true;

  /** 1 at its birth, 0 at its end. */
  get lifeLeft(): number {
    return Math.max(0, this.life / this.maxLife);
  }
}

/** A bubble's brightness: `steady` for most of its life, then a flare as it bursts. */
export function popBrightness(steady: number, lifeLeft: number): number {
  return steady + Math.max(0, POP.fromLifeLeft - lifeLeft) * POP.flare;
}

export function dynamicAttribute(vertices: number, size: number): BufferAttribute {
  return new BufferAttribute(new Float32Array(vertices * size), size).setUsage(DynamicDrawUsage);
}

/** For an object whose vertices move every frame: its bounds would always be stale. It starts hidden. */
export function unculled<Drawn extends Object3D>(object: Drawn, renderOrder = 0): Drawn {
  object.frustumCulled = object.visible = false;
  object.renderOrder = renderOrder;
  return object;
}

/** Coloured vertices, `perSlot` to a particle, of which only the stretch that was written to is uploaded. */
export class ParticleVertices {
  readonly geometry = new BufferGeometry();
  private readonly pos: BufferAttribute;
  private readonly col: BufferAttribute;
  private from = Infinity;
  private to = 0;

  constructor(
    slots: number,
    private readonly perSlot: number,
  ) {
    this.pos = dynamicAttribute(slots * perSlot, 3);
    this.col = dynamicAttribute(slots * perSlot, 3);
    this.geometry.setAttribute('position', this.pos).setAttribute('color', this.col);
    for (let vertex = 0; vertex < this.pos.count; vertex++) this.pos.setY(vertex, PARK_Y);
  }

  put(vertex: number, { x, y, z }: Vector3, { r, g, b }: Color, brightness = 1): void {
    this.pos.setXYZ(vertex, x, y, z);
    this.col.setXYZ(vertex, r * brightness, g * brightness, b * brightness);
    this.touch(vertex);
  }

  park(slot: number): void {
    for (let vertex = slot * this.perSlot; vertex < (slot + 1) * this.perSlot; vertex++) {
      this.pos.setY(vertex, PARK_Y);
      this.col.setXYZ(vertex, 0, 0, 0);
      this.touch(vertex);
    }
  }

  upload(): void {
    markRange(this.pos, this.from * 3, this.to * 3);
    markRange(this.col, this.from * 3, this.to * 3);
    this.from = this.pos.count;
    this.to = 0;
  }

  private touch(vertex: number): void {
    this.from = Math.min(this.from, vertex);
    this.to = Math.max(this.to, vertex + 1);
  }
}

interface DrawnVertices {
  readonly object: Object3D;
  readonly vertices: ParticleVertices;
}

/** A kind of particle says how one of them moves and is drawn; the pool does the rest. */
export abstract class ParticlePool {
  /** How many lived after the last update. */
  alive = 0;
  protected readonly drawn: DrawnVertices[] = [];
  private readonly particles: readonly Particle[];
  private next = 0;
  private asleep = true;

  constructor(readonly cap: number) {
    this.particles = Array.from({ length: cap }, () => new Particle());
  }

  clear(): void {
    for (const particle of this.particles) particle.life = 0;
    this.advance(0, 0);
  }

  /** Called for each living particle, already aged. `scroll` is the speed at which the road passes. */
  protected abstract move(particle: Particle, slot: number, dt: number, scroll: number): void;

  /** The next slot of the ring: when all are in use, the oldest particle gives way. */
  protected take(life: number): Particle {
    const particle = this.particles[this.next];
    this.next = (this.next + 1) % this.cap;
    particle.life = particle.maxLife = life;
    particle.dead = this.asleep = false;
    return particle;
  }

  protected advance(dt: number, scroll: number): void {
    if (this.asleep) return;
    this.alive = 0;
    for (let slot = 0; slot < this.cap; slot++) {
      const particle = this.particles[slot];
      if (particle.life > 0) {
        particle.life -= dt;
        this.move(particle, slot, dt, scroll);
        this.alive++;
      } else if (!particle.dead) {
        particle.dead = true;
        for (let i = 0; i < this.drawn.length; i++) this.drawn[i].vertices.park(slot);
      }
    }
    this.asleep = this.alive === 0;
    for (let i = 0; i < this.drawn.length; i++) {
      this.drawn[i].vertices.upload();
      this.drawn[i].object.visible = !this.asleep;
    }
  }
}
