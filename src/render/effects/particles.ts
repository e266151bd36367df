/**
 * What all particle effects share: the player's particle level with its scale factors, a tight sprite shape, and the
 * upload of only that stretch of a buffer which a frame touched.
 */
import { type BufferAttribute, BufferGeometry, Float32BufferAttribute } from 'three';
import type { Settings } from '@/shell/settings/settings';

export type ParticleLevel = 'high' | 'medium' | 'low';

export interface ParticleScales {
  /** Also the chance of an emission, for effects that emit one particle at a time. */
  readonly count: number;
  readonly size: number;
  readonly bright: number;
  readonly life: number;
}

const PARTICLE_SCALES: Record<ParticleLevel, ParticleScales> = {
  high: { count: 1, size: 1, bright: 1, life: 1 },
  medium: { count: 0.6, size: 0.88, bright: 0.8, life: 0.8 },
  low: { count: 0.3, size: 0.7, bright: 0.62, life: 0.55 },
};

/** Other players' cars give way before the player's own. */
const OTHER_PARTICLE_SCALES: Record<ParticleLevel, ParticleScales> = {
  high: { count: 1, size: 1, bright: 1, life: 1 },
  medium: { count: 0.4, size: 0.75, bright: 0.62, life: 0.65 },
  low: { count: 0.15, size: 0.55, bright: 0.45, life: 0.45 },
};

/** Dead particles wait at this height, far under anything the camera sees, so that pools need no compacting. */
export const PARK_Y = -10000;

const DISC_SIDES = 12;

let level: ParticleLevel = 'medium';

export function particleLevel(): ParticleLevel {
  return level;
}

export function particleScales(others = false): ParticleScales {
  return (others ? OTHER_PARTICLE_SCALES : PARTICLE_SCALES)[level];
}

export function particleCount(base: number, others = false, minimum = 1): number {
  return Math.max(minimum, Math.round(base * particleScales(others).count));
}

/** Adopts the player's particle setting; while that is automatic, it follows the quality. */
export function applyParticles(settings: Pick<Settings, 'particles' | 'particlesAuto' | 'quality'>): void {
  if (settings.particlesAuto) settings.particles = settings.quality === 'low' ? 'low' : 'medium';
  level = settings.particles;
}

/** A twelve-sided disc around the circle of `radius`, mapped like a unit square: a sprite without its empty corners. */
export function spriteDisc(radius = 0.49): BufferGeometry {
  const cornerRadius = radius / Math.cos(Math.PI / DISC_SIDES);
  const positions = [0, 0, 0];
  const normals = [0, 0, 1];
  const uvs = [0.5, 0.5];
  const triangles: number[] = [];
  for (let side = 0; side < DISC_SIDES; side++) {
    const angle = ((side + 0.5) / DISC_SIDES) * Math.PI * 2;
    const x = Math.cos(angle) * cornerRadius;
    const y = Math.sin(angle) * cornerRadius;
    positions.push(x, y, 0);
    normals.push(0, 0, 1);
    uvs.push(x + 0.5, y + 0.5);
    triangles.push(0, 1 + side, 1 + ((side + 1) % DISC_SIDES));
  }
  return new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute(positions, 3))
    .setAttribute('normal', new Float32BufferAttribute(normals, 3))
    .setAttribute('uv', new Float32BufferAttribute(uvs, 2))
    .setIndex(triangles);
}

const pendingRanges = new WeakMap<BufferAttribute, { start: number; count: number }>();

/** Marks the elements [from, to) for upload. Marks made before the next draw join into one stretch. */
export function markRange(attribute: BufferAttribute, from: number, to: number): void {
  if (to <= from) return;
  let range = pendingRanges.get(attribute);
  if (!range) {
    range = { start: 0, count: 0 };
    pendingRanges.set(attribute, range);
  }
  const pending = attribute.updateRanges;
  const joins = pending.length === 1 && pending[0] === range;
  const end = joins ? Math.max(range.start + range.count, to) : to;
  range.start = joins ? Math.min(range.start, from) : from;
  range.count = end - range.start;
  pending[0] = range;
  pending.length = 1;
  attribute.needsUpdate = true;
}
