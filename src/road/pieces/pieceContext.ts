/**
 * One 48 m piece of a biome stretch, as its decorators see it: what it is, where its edges run, and how to lay
 * things along them. Its shoulders change linearly from end to end, and may be negative, which narrows the road.
 */
import type { BufferGeometry, Material } from 'three';
import { clamp, lerp } from '@/base/maths';
import type { WorldMaterials } from '@/road/chunk/WorldMaterials';
import { TOUGE_TUNING } from '@/road/route/mountainPass';
import type { StretchSection } from '@/road/stretches/stretchMolds';
import { type ChunkBuilder, type Point, type TemplateHalf, TIER } from '@/scenery/chunk/ChunkBuilder';
import { boxFaces, FACES_ALL, FACES_X_TOP, type Shape } from '@/scenery/chunk/sizedBox';
import { type SceneryKitMaterials, sceneryKit } from '@/scenery/kit/SceneryKitMaterials';
import { type BiomeId, CHUNK_LENGTH, onSide, type Side, type SidePair } from '@/track/routeModel';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import type { Site } from './roadFurniture';

/** A landmark of the avenue, or a lot on the left (`vazioE`) or right (`vazioD`) kept empty beside one. */
export type AvenueSlot = 'teatro' | 'posto' | 'shopping' | 'vazioE' | 'vazioD';

export interface PieceConfig {
  biome: BiomeId;
  /** The piece's key within its biome, or ''. */
  piece: string;
  /**
   * This chunk's role within the piece, or ''. What stands beside the road is shared by chunks of many roles: a landmark
   * there needs a class of its own in `world/splitPlans.ts`, or it never shows.
   */
  role: string;
  /** The side that the piece turns to. */
  sign: Side;
  /** Shoulder widths at the near and the far end. */
  sh0: SidePair;
  sh1: SidePair;
  /** Codes of `WARN`. */
  warn: SidePair;
  /** 0, 1 or 2. */
  variant: number;
  even: boolean;
  /** Low scenery. */
  low: boolean;
  tunnel: boolean;
  /** The first chunk of the biome stretch. */
  first: boolean;
  mark?: AvenueSlot;
  /** Snow cover, 0 to 1. */
  snow?: readonly [near: number, far: number];
  /** Snow wall heights. */
  wall?: readonly [leftNear: number, leftFar: number, rightNear: number, rightFar: number];

  // The descent, the deep tunnel and the bridge.
  /** The altitudes between which the whole stretch runs. */
  span?: readonly [highest: number, lowest: number];
  /** Bits of `HILLSIDE`. */
  b3ends?: number;
  /** The half being recorded, and which section of the scenery. */
  b3part?: TemplateHalf;
  b3sec?: StretchSection;
  /** What the altitude asks of the road half: see `b3RoadClass`. */
  b3cls?: string;
  mold?: number;
}

/** A beam: its cross-section and the height of its centre. */
export interface Beam {
  width: number;
  height: number;
  y: number;
  faces?: number;
  /** Used in place of a box. */
  shape?: (length: number) => BufferGeometry;
}

/** A beam along an edge, `offset` metres outside it, over the whole piece or between two fractions of it. */
export interface Rail extends Beam {
  offset: number;
  from?: number;
  to?: number;
}

/** A place `offset` metres outside an edge. */
export interface EdgePlace {
  z: number;
  offset: number;
  y: number;
  yaw?: number;
}

/** A mountain pass draws its edges further in than its shoulder says, by the full inset at the narrow width. */
const { inset: PASS_INSET, narrow: PASS_SHOULDER } = TOUGE_TUNING;
const PASS_PREFIX = 'tg-';
/** A pass narrows along a curve, which strips follow more closely the nearer they are. */
const PASS_SLICES = {
  withinTier: 8,
  byTier: [
    [TIER.near, 12],
    [TIER.between, 4],
    [TIER.far, 1],
  ],
} as const;

/** `tOf`, `ex` and `emax` may be taken off the context and called on their own. */
export class PieceContext implements Site {
  /** The materials of the scenery. */
  readonly K: SceneryKitMaterials;
  readonly low: boolean;
  readonly isPass: boolean;
  readonly part: TemplateHalf;
  readonly mold: number;

  constructor(
    readonly b: ChunkBuilder,
    readonly k: WorldMaterials,
    readonly c: PieceConfig,
  ) {
    this.K = sceneryKit(k);
    this.low = c.low;
    this.isPass = c.piece.startsWith(PASS_PREFIX);
    this.part = c.b3part ?? 'pista';
    this.mold = c.mold ?? 0;
  }

  /** The fraction of the piece at `z`. */
  readonly tOf = (z: number): number => clamp(-z / CHUNK_LENGTH, 0, 1);

  /** The shoulder that the route asks for, at a fraction of the piece. */
  plannedShoulder(side: number, t: number): number {
    return lerp(onSide(this.c.sh0, side), onSide(this.c.sh1, side), t);
  }

  /** The shoulder as it is drawn. */
  shoulder(side: number, t: number): number {
    const width = this.plannedShoulder(side, t);
    return this.isPass ? width - PASS_INSET * clamp(width / PASS_SHOULDER, 0, 1) : width;
  }

  /** The x of an edge at a fraction of the piece, or of a line `extra` metres outside it. */
  readonly ex = (side: number, t: number, extra = 0): number =>
    side * (ROAD_HALF_WIDTH + this.shoulder(side, t) + extra);

  /** The furthest that an edge gets from the centre; always positive. */
  readonly emax = (side: number): number => ROAD_HALF_WIDTH + Math.max(this.shoulder(side, 0), this.shoulder(side, 1));

  /** Draws a strip that runs the whole piece, as slices between two fractions. */
  slices(draw: (from: number, to: number) => void): void {
    const inSlices = (count: number) => {
      for (let n = 0; n < count; n++) draw(n / count, (n + 1) / count);
    };
    if (!this.isPass) inSlices(1);
    else if (this.b.tier !== TIER.always) inSlices(PASS_SLICES.withinTier);
    else for (const [tier, count] of PASS_SLICES.byTier) this.b.atTier(tier, () => inSlices(count));
  }

  rail(side: number, material: Material, rail: Rail): void {
    const { offset, from = 0, to = 1 } = rail;
    const pointAt = (t: number) => [this.ex(side, t, offset), -CHUNK_LENGTH * t] as const;
    if (from > 0 || to < 1) {
      this.beam(material, pointAt(from), pointAt(to), { ...rail, shape: undefined });
      return;
    }
    this.slices((near, far) => {
      const shape = far - near === 1 ? rail.shape : undefined;
      this.beam(material, pointAt(near), pointAt(far), { ...rail, faces: rail.faces ?? FACES_X_TOP, shape });
    });
  }

  /** A beam between two points of the ground, given as x and z. */
  beam(material: Material, [x1, z1]: readonly [number, number], [x2, z2]: readonly [number, number], beam: Beam): void {
    const length = Math.hypot(x2 - x1, z2 - z1);
    const shape = beam.shape?.(length) ?? boxFaces(beam.width, beam.height, length, beam.faces ?? FACES_ALL);
    this.b.add(shape, material, [(x1 + x2) / 2, beam.y, (z1 + z2) / 2], { yaw: Math.atan2(x1 - x2, z1 - z2) });
  }

  /** Places a shape beside an edge, turned with it. */
  onEdge(shape: Shape, material: Material, side: number, { z, offset, y, yaw = 0 }: EdgePlace): void {
    const slant = Math.atan2(this.ex(side, 0) - this.ex(side, 1), CHUNK_LENGTH);
    const at: Point = [this.ex(side, this.tOf(z), offset), y, z];
    this.b.add(shape, material, at, { yaw: yaw + slant });
  }
}
