/**
 * Bands of light, flat on the road or standing on it, that follow a point and fade with age. All of a trail's strips
 * share one mesh.
 */
import { type BufferAttribute, BufferGeometry, Color, Mesh, type MeshBasicMaterial, NormalBlending } from 'three';
import { smoothstep } from '@/base/maths';
import { dynamicAttribute, unculled } from '@/render/effects/pools/ParticlePool';
import { bandIndex, TRAIL_FLOOR_Y, trailMaterial } from './trailMaterial';

export interface StripSpec {
  /** Pairs of vertices. */
  cap: number;
  /** Seconds that a point lasts. */
  life: number;
  color: Color;
  width?: number;
  y?: number;
  /** The height of a standing wall; without it the strip lies flat. */
  wall?: number;
  /** Colours that run along the strip in place of `color`, `gradK` rounds for each second of age. */
  grad?: readonly Color[];
  gradK?: number;
}

const RECORD_EVERY_S = 1 / 45;
const FADE = { exponent: 1.6, atHead: 0.35, narrowing: 0.35, solidAlpha: 0.92 } as const;
const RIBBON_ORDER = 2;

class TrailPoint {
  x = 0;
  z = 0;
  age = 0;
}

const shade = new Color();

export class TrailStrip {
  /** The owner may change these three in every frame. */
  readonly color: Color;
  width: number;
  gradPhase = 0;

  private readonly tip = new TrailPoint();
  /** A ring, from the newest point at `head` to the oldest of `n`. */
  private readonly history: readonly TrailPoint[];
  private head = 0;
  private n = 0;
  private since = 0;
  /** Its vertices are collapsed. */
  private flat = true;

  constructor(
    private readonly spec: StripSpec,
    /** Its first vertex in the shared mesh. */
    private readonly base: number,
    private readonly positions: BufferAttribute,
    private readonly colours: BufferAttribute,
  ) {
    this.color = spec.color.clone();
    this.width = spec.width ?? 0;
    this.history = Array.from({ length: spec.cap - 1 }, () => new TrailPoint());
  }

  /** `record` is false while the car stands, so that no points pile up. */
  follow(x: number, z: number, dt: number, record = true): void {
    this.tip.x = x;
    this.tip.z = z;
    this.since += dt;
    if (!record || this.since < RECORD_EVERY_S) return;
    const { length } = this.history;
    this.since = 0;
    this.head = (this.head + length - 1) % length;
    this.n = Math.min(length, this.n + 1);
    const point = this.history[this.head];
    point.x = x;
    point.z = z;
    point.age = 0;
  }

  /** Answers whether it drew anything. */
  update(dt: number, scroll: number, brightness: number, lifeScale: number): boolean {
    const { cap } = this.spec;
    const life = this.spec.life * lifeScale;
    for (let k = 1; k <= this.n; k++) {
      const point = this.pointAt(k);
      point.z += scroll * dt;
      point.age += dt;
    }
    while (this.n > 0 && this.pointAt(this.n).age > life) this.n--;

    if (this.n === 0) {
      if (!this.flat) this.positions.array.fill(0, 3 * this.base, 3 * (this.base + 2 * cap));
      this.flat = true;
      return false;
    }
    this.flat = false;
    for (let k = 0; k <= this.n; k++) {
      const spent = Math.min(1, this.pointAt(k).age / life);
      this.placePair(k, spent);
      this.colourPair(k, brightness * (1 - spent) ** FADE.exponent * Math.min(1, k / 2 + FADE.atHead));
    }
    // The spare quads collapse onto the last pair.
    for (let vertex = this.base + 2 * (this.n + 1); vertex < this.base + 2 * cap; vertex++) {
      this.positions.copyAt(vertex, this.positions, vertex - 2);
    }
    return true;
  }

  clear(): void {
    this.n = 0;
  }

  /** Point 0 is the live tip; the recorded ones follow, newest first. */
  private pointAt(k: number): TrailPoint {
    return k === 0 ? this.tip : this.history[(this.head + k - 1) % this.history.length];
  }

  private placePair(k: number, spent: number): void {
    const { y = TRAIL_FLOOR_Y, wall = 0 } = this.spec;
    const { x, z } = this.pointAt(k);
    const before = this.pointAt(Math.max(k - 1, 0));
    const after = this.pointAt(Math.min(k + 1, this.n));
    const dx = after.x - before.x;
    const dz = after.z - before.z;
    const aside = ((this.width / 2) * (1 - FADE.narrowing * spent)) / (Math.sqrt(dx * dx + dz * dz) || 1);
    this.positions.setXYZ(this.base + 2 * k, x - dz * aside, y, z + dx * aside);
    this.positions.setXYZ(this.base + 2 * k + 1, x + dz * aside, y + wall, z - dx * aside);
  }

  private colourPair(k: number, opacity: number): void {
    const { colours } = this;
    const { r, g, b } = this.colourAt(this.pointAt(k).age);
    for (let vertex = this.base + 2 * k; vertex < this.base + 2 * k + 2; vertex++) {
      if (colours.itemSize === 4) colours.setXYZW(vertex, r, g, b, opacity * FADE.solidAlpha);
      else colours.setXYZ(vertex, r * opacity, g * opacity, b * opacity);
    }
  }

  private colourAt(age: number): Color {
    const { grad, gradK = 1 } = this.spec;
    if (!grad) return this.color;
    const rounds = age * gradK - this.gradPhase;
    const place = (rounds - Math.floor(rounds)) * grad.length;
    const index = Math.floor(place);
    return shade.lerpColors(
      grad[index % grad.length],
      grad[(index + 1) % grad.length],
      smoothstep(0, 1, place - index),
    );
  }
}

export class TrailRibbons {
  readonly mesh: Mesh<BufferGeometry, MeshBasicMaterial>;
  readonly strips: TrailStrip[] = [];
  private readonly positions: BufferAttribute;
  private readonly colours: BufferAttribute;

  /** With `vertexAlpha` the strips are painted onto the road instead of added to it, and keep their hues. */
  constructor(specs: readonly StripSpec[], vertexAlpha = false) {
    const vertices = specs.reduce((sum, { cap }) => sum + 2 * cap, 0);
    this.positions = dynamicAttribute(vertices, 3);
    this.colours = dynamicAttribute(vertices, vertexAlpha ? 4 : 3);
    const index: number[] = [];
    let base = 0;
    for (const spec of specs) {
      this.strips.push(new TrailStrip(spec, base, this.positions, this.colours));
      index.push(...bandIndex(base, spec.cap));
      base += 2 * spec.cap;
    }
    const geometry = new BufferGeometry().setAttribute('position', this.positions).setAttribute('color', this.colours);
    this.mesh = unculled(new Mesh(geometry.setIndex(index), trailMaterial()), RIBBON_ORDER);
    if (vertexAlpha) this.mesh.material.blending = NormalBlending;
  }

  update(dt: number, scroll: number, brightness = 1, lifeScale = 1): void {
    let drew = false;
    for (let i = 0; i < this.strips.length; i++)
      if (this.strips[i].update(dt, scroll, brightness, lifeScale)) drew = true;
    if (drew) this.positions.needsUpdate = this.colours.needsUpdate = true;
    this.mesh.visible = drew;
  }

  clear(): void {
    for (const strip of this.strips) strip.clear();
    this.mesh.visible = false;
  }
}
