/** What flies about the rock for a moment: golden sparks, tumbling stones and puffs of dust. */
import {
  BufferAttribute,
  BufferGeometry,
  DynamicDrawUsage,
  InstancedMesh,
  type Material,
  Matrix4,
  Points,
  Quaternion,
  type Sprite,
  Vector3,
} from 'three';
import type { Evento500Scene } from './Evento500Scene';
import { glowSprite, sparkMaterial } from './goldMaterials';
import { E5_SCENE, easeOutQuad, lumpySphere, type Rgb, shadeFacets } from './goldShapes';

/**
 * Pool sizes, fixed at construction. No slot is added later, so a throw larger than its pool
 * reuses sparks or puffs, or goes short of stones.
 */
const COUNTS = { full: { stones: 36, puffs: 10, sparks: 220 }, low: { stones: 14, puffs: 5, sparks: 90 } } as const;
/**
 * A stone is given up below the height `lostBelow`, in the rock's own space. `scatter` is a full
 * width: 30 means up to 15 to either side.
 */
const STONE = { seed: 3.3, amplitude: 0.3, lostBelow: -40, spin: 14, scatter: 30 } as const;
const STONE_COLORS = { shining: [1.1, 0.78, 0.3], dull: [0.7, 0.46, 0.14] } as const;
const SPARK = { size: 11, weight: 0.35, scatter: 10 } as const;
const DUST = { color: 0xd9a24a, opacity: 0.42 } as const;

/** Speeds in m/s: outwards, and upwards. */
export interface SparkBurst {
  speed: number;
  up: number;
  color: Rgb;
  /** In seconds, more or less. */
  life: number;
  /**
   * Multiplies the width in which the sparks start: 4 makes it 40, so up to 20 to either side. 1
   * if left out.
   */
  spread?: number;
}

export interface StoneThrow {
  speed: number;
  up: number;
  size: number;
}

/**
 * A slot that is used again and again; `on` tells whether its stone is in the air.
 */
interface Stone {
  on: boolean;
  p: Vector3;
  v: Vector3;
  /** Turns about this axis at `w` radians a second, and has come to the angle `a`. */
  ax: Vector3;
  w: number;
  a: number;
  s: number;
}

/**
 * Here the sprite's `visible` is the mark of a slot in use. `t` counts up to `life`, and `g` is
 * the size that the growth is measured by.
 */
interface Puff {
  s: Sprite;
  t: number;
  life: number;
  v: Vector3;
  g: number;
}

/** The oldest sparks make room for new ones. */
class Sparks {
  readonly p: Float32Array;
  readonly v: Float32Array;
  readonly c: Float32Array;
  /**
   * The colour at full brightness. `c` is worked out from it anew in each step, so fading never
   * adds up rounding errors.
   */
  readonly base: Float32Array;
  readonly life: Float32Array;
  readonly max: Float32Array;
  readonly points: Points<BufferGeometry>;
  /**
   * The slot that the next spark takes, going round the arrays.
   */
  next = 0;

  constructor(readonly n: number) {
    [this.p, this.v, this.c, this.base] = [3, 3, 3, 3].map((numbers) => new Float32Array(numbers * n));
    this.life = new Float32Array(n);
    this.max = new Float32Array(n).fill(1);
    const cloud = new BufferGeometry()
      .setAttribute('position', new BufferAttribute(this.p, 3).setUsage(DynamicDrawUsage))
      .setAttribute('color', new BufferAttribute(this.c, 3).setUsage(DynamicDrawUsage));
    this.points = new Points(cloud, sparkMaterial(SPARK.size));
    // The bounds used for culling are not worked out again as the sparks move, so they could
    // vanish while still in view.
    this.points.frustumCulled = false;
    this.points.visible = false;
  }
}

export class EventParticles {
  readonly debris: InstancedMesh;
  readonly deb: readonly Stone[];
  readonly dust: readonly Puff[];
  readonly sp: Sparks;

  constructor(rockMat: Material, low: boolean) {
    const { stones, puffs, sparks } = low ? COUNTS.low : COUNTS.full;
    const shape = shadeFacets(lumpySphere(0, STONE.seed, STONE.amplitude), (facet) =>
      facet % 3 === 0 ? STONE_COLORS.shining : STONE_COLORS.dull,
    );
    this.debris = new InstancedMesh(shape, rockMat, stones);
    this.debris.frustumCulled = false;
    this.debris.count = 0;
    this.deb = Array.from({ length: stones }, () => ({
      on: false,
      p: new Vector3(),
      v: new Vector3(),
      ax: new Vector3(),
      w: 0,
      a: 0,
      s: 0,
    }));
    this.dust = Array.from({ length: puffs }, () => {
      const s = glowSprite(DUST.color);
      s.visible = false;
      return { s, t: 0, life: 1, v: new Vector3(), g: 0 };
    });
    this.sp = new Sparks(sparks);
  }
}

/**
 * Shared by all stones and overwritten for each one, which spares new objects in every step.
 */
const matrix = new Matrix4();
const turn = new Quaternion();
const size = new Vector3();

/** Throws sparks from a point in the rock's own space. */
export function emit(
  { particles: { sp }, r }: Evento500Scene,
  count: number,
  x: number,
  y: number,
  z: number,
  { speed, up, color, life, spread = 1 }: SparkBurst,
): void {
  const scatter = SPARK.scatter * spread;
  for (let thrown = 0; thrown < count; thrown++) {
    const i = sp.next;
    const at = 3 * i;
    // With 220 slots, 219 is followed by 0, whether or not the spark there still glows.
    sp.next = (i + 1) % sp.n;
    const around = 2 * Math.PI * r();
    const above = (r() - 0.3) * 1.2;
    const pace = speed * (0.4 + 0.6 * r());
    sp.p[at] = x + (r() - 0.5) * scatter;
    sp.p[at + 1] = y;
    sp.p[at + 2] = z + (r() - 0.5) * scatter;
    sp.v[at] = Math.cos(around) * Math.cos(above) * pace;
    sp.v[at + 1] = up * (0.5 + 0.7 * r()) + 0.5 * Math.sin(above) * pace;
    sp.v[at + 2] = Math.sin(around) * Math.cos(above) * pace;
    const shine = 0.75 + 0.5 * r();
    for (let channel = 0; channel < 3; channel++) sp.base[at + channel] = color[channel] * shine;
    // Both get the same value, so the spark starts at full brightness. A `life` of 1.6 gives from
    // 0.96 to 1.92 seconds.
    sp.life[i] = sp.max[i] = life * (0.6 + 0.6 * r());
  }
  // Sparks are stepped only while the points are visible; without this they would neither move nor
  // fade.
  if (count > 0) sp.points.visible = true;
}

/** Throws stones from a point in the rock's own space, as many as are still free. */
export function rocks(
  { particles, r }: Evento500Scene,
  count: number,
  x: number,
  y: number,
  z: number,
  { speed, up, size: about }: StoneThrow,
): void {
  let left = count;
  for (const stone of particles.deb) {
    if (left <= 0) return;
    // A stone in the air is never taken over, so a throw may yield fewer stones than asked for.
    if (stone.on) continue;
    left--;
    const heading = 2 * Math.PI * r();
    stone.p.set(x + (r() - 0.5) * STONE.scatter, y, z + (r() - 0.5) * STONE.scatter);
    const aside = Math.cos(heading) * speed * (0.3 + 0.7 * r());
    const rise = up * (0.6 + 0.6 * r());
    stone.v.set(aside, rise, 0.6 * Math.sin(heading) * speed * (0.3 + 0.7 * r()));
    // The quaternion made from this axis is a pure rotation only if the axis has length 1.
    stone.ax.set(r() - 0.5, r() - 0.5, r() - 0.5).normalize();
    stone.w = (r() - 0.5) * STONE.spin;
    stone.a = 0;
    stone.s = about * (0.5 + r());
    stone.on = true;
  }
}

/** Raises dust. With every puff in the air the first one begins anew. */
export function puff(
  { particles: { dust }, r }: Evento500Scene,
  x: number,
  y: number,
  z: number,
  about: number,
  life: number,
  rise: number,
): void {
  let free = dust[0];
  for (const one of dust) {
    if (one.s.visible) continue;
    free = one;
    break;
  }
  free.t = 0;
  free.life = life * (0.8 + 0.4 * r());
  free.g = about * (0.8 + 0.4 * r());
  free.s.position.set(x, y, z);
  free.v.set((r() - 0.5) * 30, rise, (r() - 0.5) * 20);
  free.s.visible = true;
}

export function stepParticles({ particles }: Evento500Scene, dt: number): void {
  stepStones(particles, dt);
  if (particles.sp.points.visible) stepSparks(particles.sp, dt);
  for (const one of particles.dust) if (one.s.visible) stepPuff(one, dt);
}

/** The stones in the air are drawn as the first ones of their mesh. */
function stepStones({ deb, debris }: EventParticles, dt: number): void {
  // Also the next free place in the mesh: if stones 0, 3 and 5 fly, they fill instances 0, 1 and
  // 2, and `count` hides the rest.
  let drawn = 0;
  for (const stone of deb) {
    if (!stone.on) continue;
    stone.v.y += E5_SCENE.gravity * dt;
    stone.p.addScaledVector(stone.v, dt);
    stone.a += stone.w * dt;
    // Frees the slot for the next throw, before the stone is drawn again.
    stone.on = stone.p.y >= STONE.lostBelow;
    if (!stone.on) continue;
    matrix.compose(stone.p, turn.setFromAxisAngle(stone.ax, stone.a), size.setScalar(stone.s));
    debris.setMatrixAt(drawn++, matrix);
  }
  debris.count = drawn;
  debris.visible = drawn > 0;
  if (drawn > 0) debris.instanceMatrix.needsUpdate = true;
}

function stepSparks(sp: Sparks, dt: number): void {
  let anyLeft = false;
  for (let i = 0; i < sp.n; i++) {
    if (sp.life[i] <= 0) continue;
    sp.life[i] -= dt;
    const at = 3 * i;
    sp.v[at + 1] += SPARK.weight * E5_SCENE.gravity * dt;
    // With 0.4 of 1.6 seconds left a spark has a quarter of its colour; the step that ends its
    // life writes it black.
    const shine = Math.max(0, sp.life[i] / sp.max[i]);
    for (let axis = at; axis < at + 3; axis++) {
      sp.p[axis] += sp.v[axis] * dt;
      sp.c[axis] = sp.base[axis] * shine;
    }
    if (sp.life[i] > 0) anyLeft = true;
  }
  sp.points.visible = anyLeft;
  const { position, color } = sp.points.geometry.attributes;
  position.needsUpdate = color.needsUpdate = true;
}

function stepPuff(one: Puff, dt: number): void {
  const { s, life, v, g } = one;
  one.t += dt;
  const age = one.t / life;
  if (age >= 1) {
    s.visible = false;
    return;
  }
  s.position.addScaledVector(v, dt);
  s.scale.setScalar(g * (0.4 + 1.2 * easeOutQuad(age)));
  // Brightest at about a third of its life. The sine reaches 0 at an age of 0.68 and the limit of
  // 1 holds it there, so the puff is unseen from then on but keeps its slot until 1.
  s.material.opacity = DUST.opacity * Math.sin(Math.PI * Math.min(1, 1.4 * age + 0.05)) * (1 - age);
}

export function dropStones({ deb }: EventParticles): void {
  // Only frees the slots, so that a throw right afterwards can have all of them. The mesh follows
  // in the next step.
  for (const stone of deb) stone.on = false;
}

/** Nothing stays in the air. */
export function clearParticles(particles: EventParticles): void {
  dropStones(particles);
  // Set here as well, since freeing the stones leaves the drawn ones in the mesh until a step is
  // made.
  particles.debris.count = 0;
  particles.sp.life.fill(0);
  particles.sp.points.visible = false;
  for (const { s } of particles.dust) s.visible = false;
}
