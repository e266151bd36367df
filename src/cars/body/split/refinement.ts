/** Decides whether a triangle is too coarse for the borders that pass near it. Fields are costly, so it asks sparingly. */
import { Vector3 } from 'three';
import type { Channel } from './channels';
import type { PointTable, Vertex } from './PointTable';

/** Barycentric weights of the four points at which a triangle's inside is sampled. */
const SAMPLE_WEIGHTS = [
  [0.5, 0.5, 0],
  [0, 0.5, 0.5],
  [0.5, 0, 0.5],
  [0.5, 0.25, 0.25],
] as const;

/** Distances to a border, as shares of the triangle's longest edge. */
const REACH = { keep: 0.6, keepMarginM: 0.01, thin: 0.5, cover: 0.3 } as const;

const ab = new Vector3();
const ac = new Vector3();

export function readEdge(out: Vector3, rows: Float64Array, from: Vertex, to: Vertex): Vector3 {
  return out.set(rows[to] - rows[from], rows[to + 1] - rows[from + 1], rows[to + 2] - rows[from + 2]);
}

/** Writes the gradient of the values interpolated over a triangle; false for a triangle without area. */
export function linearGradient(
  out: Vector3,
  { slot }: Channel,
  { rows }: PointTable,
  [a, b, c]: readonly Vertex[],
  minArea: number,
): boolean {
  readEdge(ab, rows, a, b);
  readEdge(ac, rows, a, c);
  const skew = ab.dot(ac);
  const determinant = ab.lengthSq() * ac.lengthSq() - skew * skew;
  if (determinant < minArea) return false;
  const toB = rows[b + slot] - rows[a + slot];
  const toC = rows[c + slot] - rows[a + slot];
  out.copy(ab).multiplyScalar((toB * ac.lengthSq() - toC * skew) / determinant);
  out.addScaledVector(ac, (toC * ab.lengthSq() - toB * skew) / determinant);
  return true;
}

function distanceSq(rows: Float64Array, a: Vertex, b: Vertex): number {
  return (rows[a] - rows[b]) ** 2 + (rows[a + 1] - rows[b + 1]) ** 2 + (rows[a + 2] - rows[b + 2]) ** 2;
}

export class Refinement {
  private readonly criteria: Channel[];
  private readonly kept: Channel[];
  private readonly gradient = new Vector3();
  /** The triangle under test, its longest edge, and its samples so far (points, and values by field slot). */
  private corners: readonly Vertex[] = [];
  private size = 0;
  private points: readonly Vertex[] | null = null;
  private values: number[][] = [];

  constructor(
    channels: readonly Channel[],
    private readonly table: PointTable,
  ) {
    this.criteria = channels.filter(({ detail }) => detail < 1);
    this.kept = channels.filter(({ keep, pass }) => keep && !pass);
  }

  isTooCoarse(corners: readonly Vertex[], levelsLeft: number): boolean {
    const { criteria } = this;
    const { rows } = this.table;
    const a = corners[0];
    const b = corners[1];
    const c = corners[2];
    const size = Math.sqrt(Math.max(distanceSq(rows, a, b), distanceSq(rows, b, c), distanceSq(rows, c, a)));
    this.corners = corners;
    this.size = size;
    if (this.points) this.values = [];
    this.points = null;
    for (let i = 0; i < criteria.length; i++) {
      const { slot, threshold, detail, extraDepth } = criteria[i];
      if (size <= detail || levelsLeft + extraDepth <= 0) continue;
      const inA = rows[a + slot] - threshold;
      const inB = rows[b + slot] - threshold;
      const inC = rows[c + slot] - threshold;
      // Most borders are further from all corners than the triangle is long.
      if ((inA < -size && inB < -size && inC < -size) || (inA > size && inB > size && inC > size)) continue;
      if (this.asks(criteria[i])) return true;
    }
    return false;
  }

  /** The middles of the edges ab, bc and ca of the triangle under test, and a point inside it. */
  samplePoints(): readonly Vertex[] {
    if (!this.points) {
      const { table } = this;
      const [a, b, c] = this.corners;
      const opposite = table.addBetween(b, c, 0.5);
      this.points = [
        table.addBetween(a, b, 0.5),
        opposite,
        table.addBetween(c, a, 0.5),
        table.addBetween(a, opposite, 0.5),
      ];
    }
    return this.points;
  }

  private depthIn({ slot, threshold }: Channel, vertex: Vertex): number {
    return this.table.rows[vertex + slot] - threshold;
  }

  private nearestCorner(channel: Channel): number {
    const { corners } = this;
    return Math.min(
      Math.abs(this.depthIn(channel, corners[0])),
      Math.abs(this.depthIn(channel, corners[1])),
      Math.abs(this.depthIn(channel, corners[2])),
    );
  }

  private asks(channel: Channel): boolean {
    const { corners, size } = this;
    const inside = this.depthIn(channel, corners[0]) > 0;
    const crossing =
      inside !== this.depthIn(channel, corners[1]) > 0 || inside !== this.depthIn(channel, corners[2]) > 0;
    const nearest = this.nearestCorner(channel);
    if (channel.tol > 0 && !channel.thin && !this.isNearKept()) {
      if (channel.minSize > 0 && size > channel.minSize && nearest < size / 2) return true;
      return (crossing || this.hidesBorder(channel, inside)) && this.bendsTooMuch(channel, crossing);
    }
    if (crossing) return true;
    if (channel.thin && channel.cover && !this.isNearKept()) {
      const closest = Math.min(nearest, ...this.samples(channel).map((value) => Math.abs(value - channel.threshold)));
      return closest < REACH.cover * size || this.hidesBorder(channel, inside);
    }
    return (channel.thin && nearest < REACH.thin * size) || this.hidesBorder(channel, inside);
  }

  private isNearKept(): boolean {
    const reach = REACH.keepMarginM + REACH.keep * this.size;
    for (const channel of this.kept) if (this.nearestCorner(channel) < reach) return true;
    return false;
  }

  /** Whether some sample lies on the other side of the border than the first corner. */
  private hidesBorder(channel: Channel, inside: boolean): boolean {
    return this.samples(channel).some((value) => value > channel.threshold !== inside);
  }

  /** Whether a straight cut would miss the true border by more than the channel's tolerance. */
  private bendsTooMuch(channel: Channel, crossing: boolean): boolean {
    if (!linearGradient(this.gradient, channel, this.table, this.corners, 1e-18)) return crossing;
    const [a, b, c] = this.corners;
    const { slot } = channel;
    const { rows } = this.table;
    const allowed = channel.tol * this.gradient.length();
    return this.samples(channel).some((value, i) => {
      const [wa, wb, wc] = SAMPLE_WEIGHTS[i];
      return Math.abs(value - wa * rows[a + slot] - wb * rows[b + slot] - wc * rows[c + slot]) > allowed;
    });
  }

  private samples({ slot, field }: Channel): number[] {
    const values = this.values[slot] ?? this.samplePoints().map((point) => field(this.table.show(point)));
    this.values[slot] = values;
    return values;
  }
}
