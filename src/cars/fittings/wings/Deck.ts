/** The top of a car as a wing feels its way over it: heights, slopes, and where a flat stretch ends. */
import { clamp } from '@/base/maths';
import { lidLipHeight } from '@/cars/body/regions/rearFaceRegions';
import { type BuildContext, topAt } from '@/cars/build/buildContext';
import type { CarSpec } from '@/cars/catalogue/CarSpec';

export const STEP_M = 0.01;
/** By how much a slope must pass the deck's own to be its edge: at once, or twice in a row. */
const EDGE = { sharp: 1.2, lasting: 0.3 } as const;
const SIDE = { steepSlope: 0.75, narrowestM: 0.3, stepM: 0.02, stepRiseM: 0.012, dropM: 0.06 } as const;
const SHORTEST_LID_M = 0.28;
const ROOF_SEARCH = { aheadM: 0.25, lengthM: 0.4 } as const;

/** The upper median of the numbers that are known; 0 when none is. */
export function median(values: readonly number[]): number {
  const known = values.filter(Number.isFinite).sort((a, b) => a - b);
  return known[known.length >> 1] ?? 0;
}

export class Deck {
  readonly spec: CarSpec;
  /** The pressed lip of the boot lid, which the heights leave out and a spoiler must rise above. */
  readonly lidLip: number;
  private readonly known = new Map<number, number>();

  constructor(private readonly build: BuildContext) {
    this.spec = build.spec;
    this.lidLip = lidLipHeight(build.spec, build.tier);
  }

  /** NaN beside the body. */
  hit(signedX: number, z: number): number {
    const x = Math.abs(signedX);
    const key = Math.round(z * 2000) * 4096 + Math.round(x * 2000);
    const y = this.known.get(key) ?? (topAt(this.build, x, z) ?? NaN) - this.bedDepth(x, z);
    this.known.set(key, y);
    return y;
  }

  height(x: number, z: number): number {
    return this.hit(x, z) || this.build.measures.profile.topY(-z);
  }

  /** Positive where the body falls towards the tail; NaN at its edge. */
  slope(x: number, z: number): number {
    return (this.hit(x, z - STEP_M) - this.hit(x, z)) / STEP_M;
  }

  /** One for each step from z towards the tail. */
  slopes(x: number, z: number, length: number): number[] {
    return Array.from({ length: Math.round(length / STEP_M) }, (_, k) => this.slope(x, z + (k + 1) * STEP_M));
  }

  /** Where the stretch that starts at z falls away towards the tail; its far end when it does not. */
  deckEnd(x: number, z: number, length = 1, steepest = Infinity): number {
    const slopes = this.slopes(x, z, length);
    const own = clamp(median(slopes.slice(0, 4)), 0, steepest);
    const passes = (k: number, by: number) => k < slopes.length && !(slopes[k] <= own + by);
    const edge = slopes.findIndex(
      (_, k) => passes(k, EDGE.sharp) || (passes(k, EDGE.lasting) && passes(k + 1, EDGE.lasting)),
    );
    return edge < 0 ? z + length : z + edge * STEP_M;
  }

  /** How far towards the nose the stretch that ends at z keeps its slope. */
  flatAhead(x: number, z: number, length: number, rise: number, steepest: number): number {
    const slopes = this.slopes(x, z - length, length).reverse();
    const own = Math.min(steepest, median(slopes.slice(0, 3)));
    const bend = slopes.findIndex((slope) => slope - own > rise || slope - own < -0.6);
    return bend < 0 ? length : bend * STEP_M;
  }

  /** Falling away sideways too fast to stand on, or off the body. */
  steep(x: number, z: number): boolean {
    return !(Math.abs(this.hit(x - 0.03, z) - this.hit(x + 0.03, z)) / 0.06 <= SIDE.steepSlope);
  }

  /** How far out from the centre line the body is level at all of these z. */
  usableHalf(zs: readonly number[], limit: number): number {
    const { narrowestM, stepM, stepRiseM, dropM } = SIDE;
    const stepsAt = (x: number) => zs.some((z) => Math.abs(this.height(x + stepM, z) - this.height(x, z)) > stepRiseM);
    let x = 0.1;
    while (x < limit && !stepsAt(x)) x += stepM;
    let half = x < limit ? Math.max(narrowestM, x - 0.01) : limit;
    const isBadTip = (z: number) =>
      this.steep(half, z) ||
      this.height(0, z) - this.height(half, z) > dropM ||
      this.height(half + 0.015, z) - this.height(half, z) > stepRiseM;
    while (half > narrowestM && zs.some(isBadTip)) half -= stepM;
    return half;
  }

  roofEdge(x: number): number {
    const { aheadM, lengthM } = ROOF_SEARCH;
    const drawnZ = -this.spec.roof[0];
    const edge = this.deckEnd(Math.round(x / SIDE.stepM) * SIDE.stepM, drawnZ - aheadM, lengthM);
    return edge < drawnZ - aheadM + lengthM - STEP_M / 2 ? edge : drawnZ;
  }

  /** Under the rear window of a car that has a boot lid behind it to stand on instead. */
  isAheadOfLid(z: number): boolean {
    const { roofWing, cabin, length } = this.spec;
    return !roofWing && length / 2 + cabin[0][0] > SHORTEST_LID_M && z < -cabin[0][0];
  }

  private bedDepth(x: number, z: number): number {
    const { bed, width } = this.spec;
    return bed && x < width / 2 - bed.rail && -z > bed.from && -z < bed.to ? bed.depth : 0;
  }
}
