/** The shared crowns of roadside trees, and the hill that comes in a near and a far version. */
import { type BufferGeometry, type Material, SphereGeometry } from 'three';
import { lcgRandom } from '@/base/seededGenerators';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { mergeWelded } from '@/scenery/kit/kitGeometry';
import { type ChunkBuilder, type Point, TIER } from '../chunk/ChunkBuilder';
import { bushLobe } from './bushes';
import { ridgeGeometry, roundRidge } from './ridge';
import { palmFrondGeometry } from './trees';

const FAR_CROWNS = [
  { y: -0.02, radius: 1.12 },
  { y: 0, radius: 1.18 },
  { y: 0.05, radius: 1.05 },
] as const;

const FROND_CROWNS = { near: { fronds: 11, segments: 8 }, far: { fronds: 7, segments: 4 } } as const;

const RIDGE_DETAIL = [
  { tier: TIER.mid, around: 22, up: 6 },
  { tier: TIER.far, around: 12, up: 4 },
] as const;

const COCONUTS: readonly Point[] = [
  [0.18, -0.15, 0.05],
  [-0.1, -0.15, 0.16],
  [-0.06, -0.15, -0.17],
];

/** A single lobe of twenty triangles: all that a distant tree needs. */
export function farCrown(variant: number): BufferGeometry {
  const shape = Math.abs(variant) % FAR_CROWNS.length;
  const { y, radius } = FAR_CROWNS[shape];
  return kitGeometry(`farCrown:${shape}`, () => mergeWelded([bushLobe(0, y, 0, radius, 0, 31 + 7 * shape)]));
}

/** The crown of a palm or an embaúba. */
export function frondCrown(near = true): BufferGeometry {
  return kitGeometry(`frondCrown:${near}`, () => {
    const { fronds, segments } = near ? FROND_CROWNS.near : FROND_CROWNS.far;
    const random = lcgRandom(5);
    const placeFrond = (_: unknown, index: number) => {
      const length = 3.1 + 1.3 * random();
      const yaw = (2 * Math.PI * index) / fronds + 0.35 * random();
      const lift = -0.35 + 0.75 * random();
      return palmFrondGeometry(length, segments).clone().rotateX(-lift).rotateY(yaw);
    };
    return mergeWelded(Array.from({ length: fronds }, placeFrond));
  });
}

export function coconutCluster(): BufferGeometry {
  return kitGeometry('coconuts', () =>
    mergeWelded(COCONUTS.map((at) => new SphereGeometry(0.16, 6, 4).translate(...at))),
  );
}

interface Ridge {
  radius: number;
  height: number;
  seed: number;
  /** An alpine peak keeps its point; other hills are worn round. */
  pointed?: boolean;
}

/** Places a hill by its centre. */
export function addRidge(
  builder: ChunkBuilder,
  material: Material,
  { radius, height, seed, pointed }: Ridge,
  at: Point,
): void {
  for (const { tier, around, up } of RIDGE_DETAIL) {
    const hill = ridgeGeometry(radius, height, seed, around, up);
    builder.atTier(tier, () => builder.add(pointed ? hill : roundRidge(hill, height), material, at));
  }
}
