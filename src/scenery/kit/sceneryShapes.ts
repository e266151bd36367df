/** The round shapes that the biome decorators share: pines, the monument's domes and mounds of snow. */
import { type BufferGeometry, ConeGeometry, type Material, SphereGeometry } from 'three';
import { pineGeometry } from '@/scenery/props/trees';
import { type ChunkBuilder, type Point, type Pose, TIER } from '../chunk/ChunkBuilder';
import { bumpyDome, markNoSlice } from './kitGeometry';

/** One shape in three levels of detail, named after the tiers in which they are drawn. */
type TieredShape = Record<(typeof STEPS)[number], BufferGeometry>;
type Sides = readonly [near: number, between: number, far: number];

const STEPS = ['near', 'between', 'far'] as const;

function cones(radius: number, height: number, sides: Sides, open: boolean): TieredShape {
  const [near, between, far] = sides.map((count) => markNoSlice(new ConeGeometry(radius, height, count, 1, open)));
  return { near, between, far };
}

function halfSphere(radius: number, around: number, heightShare: number): BufferGeometry {
  const half = new SphereGeometry(radius, around, around / 2, 0, 2 * Math.PI, 0, Math.PI / 2);
  return markNoSlice(half.scale(1, heightShare, 1));
}

class SceneryShapes {
  /** Unit cones, to be scaled: a shrub, and one layer of a tall pine. */
  readonly shrub = cones(1, 1, [7, 6, 5], false);
  readonly tallPineLayer = cones(1, 1, [8, 6, 5], false);
  /** A whole conifer, 7 m high. */
  readonly conifer: TieredShape = {
    near: pineGeometry(7, 1.7, 9),
    between: pineGeometry(7, 1.7, 7),
    far: markNoSlice(new ConeGeometry(1.7, 7, 5, 1, true)),
  };
  /** One layer of a small pine, and the snow that lies on it. */
  readonly pineLayer = cones(1, 1.5, [7, 6, 5], true);
  readonly snowCap = cones(0.5, 0.62, [7, 5, 5], true);
  readonly dome = { mid: halfSphere(13, 16, 0.55), far: halfSphere(13, 12, 0.55) };
  readonly bowl = { mid: halfSphere(15, 16, 0.5).rotateX(Math.PI), far: halfSphere(15, 12, 0.5).rotateX(Math.PI) };
  readonly snowMounds = [bumpyDome(0.75, 0.42, 1.6), bumpyDome(0.68, 0.55, 2.2), bumpyDome(0.8, 0.35, 1.3)].map(
    markNoSlice,
  );
}

let shapes: SceneryShapes | null = null;

export function sceneryShapes(): SceneryShapes {
  shapes ??= new SceneryShapes();
  return shapes;
}

/** Places all three versions at one spot, so that exactly one shows at any distance. */
export function addTiered(builder: ChunkBuilder, shape: TieredShape, material: Material, at: Point, pose?: Pose): void {
  for (const step of STEPS) builder.atTier(TIER[step], () => builder.add(shape[step], material, at, pose));
}
