/** Decides whether a triangle is too coarse for the borders that pass near it. Fields are costly, so it asks sparingly. */
import { Vector3 } from 'three';
import type { SurfacePoint } from '@/cars/body/panelSplitter';
import { type Channel, depthIn, pointBetween, type Vertex } from './channels';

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

/** Writes the gradient of the values interpolated over a triangle; false for a triangle without area. */
export function linearGradient(out: Vector3, channel: Channel, corners: readonly Vertex[], minArea: number): boolean {
  const [a, b, c] = corners;
  ab.subVectors(b, a);
  ac.subVectors(c, a);
  const skew = ab.dot(ac);
  const determinant = ab.lengthSq() * ac.lengthSq() - skew * skew;
  if (determinant < minArea) return false;
  const toB = b.f[channel.slot] - a.f[channel.slot];
  const toC = c.f[channel.slot] - a.f[channel.slot];
  out.copy(ab).multiplyScalar((toB * ac.lengthSq() - toC * skew) / determinant);
  out.addScaledVector(ac, (toC * ab.lengthSq() - toB * skew) / determinant);
  return true;
}

function distanceSq(a: SurfacePoint, b: SurfacePoint): number {
  return (a.x - b.x) ** 2 + (a.y - b.y) ** 2 + (a.z - b.z) ** 2;
}

export class Refinement {
  private readonly criteria: Channel[];
  private readonly kept: Channel[];
  private readonly gradient = new Vector3();
  /** The triangle under test, its longest edge, and its samples so far (points, and values by field slot). */
  private corners: readonly Vertex[] = [];
  private size = 0;
  private points: SurfacePoint[] | null = null;
  private readonly values = new Map<number, number[]>();

  constructor(channels: readonly Channel[]) {
    this.criteria = channels.filter(({ detail }) => detail < 1);
    this.kept = channels.filter(({ keep, pass }) => keep && !pass);
  }

  isTooCoarse(corners: readonly Vertex[], levelsLeft: number): boolean {
    const [a, b, c] = corners;
    this.corners = corners;
    this.size = Math.sqrt(Math.max(distanceSq(a, b), distanceSq(b, c), distanceSq(c, a)));
    if (this.points) this.values.clear();
    this.points = null;
    for (const channel of this.criteria) {
      if (levelsLeft + channel.extraDepth > 0 && this.size > channel.detail && this.asks(channel)) return true;
    }
    return false;
  }

  private nearestCorner(channel: Channel): number {
    const { corners } = this;
    return Math.min(
      Math.abs(depthIn(channel, corners[0])),
      Math.abs(depthIn(channel, corners[1])),
      Math.abs(depthIn(channel, corners[2])),
    );
  }

  private asks(channel: Channel): boolean {
    const { corners, size } = this;
    const inside = depthIn(channel, corners[0]) > 0;
    const crossing = inside !== depthIn(channel, corners[1]) > 0 || inside !== depthIn(channel, corners[2]) > 0;
    const nearest = this.nearestCorner(channel);
    if (!crossing && nearest > size) return false;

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
    if (!linearGradient(this.gradient, channel, this.corners, 1e-18)) return crossing;
    const [a, b, c] = this.corners;
    const { slot } = channel;
    const allowed = channel.tol * this.gradient.length();
    return this.samples(channel).some((value, i) => {
      const [wa, wb, wc] = SAMPLE_WEIGHTS[i];
      return Math.abs(value - wa * a.f[slot] - wb * b.f[slot] - wc * c.f[slot]) > allowed;
    });
  }

  private samples({ slot, field }: Channel): number[] {
    if (!this.points) {
      const [a, b, c] = this.corners;
      const opposite = pointBetween(b, c, 0.5);
      this.points = [pointBetween(a, b, 0.5), opposite, pointBetween(c, a, 0.5), pointBetween(a, opposite, 0.5)];
    }
    const values = this.values.get(slot) ?? this.points.map((point) => field(point));
    this.values.set(slot, values);
    return values;
  }
}
