/** Points in a plane, and lines through them that are walked by their length. */
import { clamp, lerp } from '@/base/maths';

/** A place on a surface, or in a design. */
export type Point = readonly [u: number, v: number];

export function distance(a: Point, b: Point): number {
  return Math.hypot(b[0] - a[0], b[1] - a[1]);
}

export function between(a: Point, b: Point, share: number): Point {
  return [lerp(a[0], b[0], share), lerp(a[1], b[1], share)];
}

/** Of length 1; of none when the points coincide. */
export function direction(from: Point, to: Point): Point {
  const length = distance(from, to) || 1;
  return [(to[0] - from[0]) / length, (to[1] - from[1]) / length];
}

/** A point moved `ahead` along a direction and `left` across it. */
export function shifted([u, v]: Point, [du, dv]: Point, ahead: number, left: number): Point {
  return [u + du * ahead - dv * left, v + dv * ahead + du * left];
}

export function onCircle([u, v]: Point, radius: number, angle: number): Point {
  return [u + radius * Math.cos(angle), v + radius * Math.sin(angle)];
}

export class Polyline {
  readonly length: number;
  /** The length walked up to each point. */
  private readonly walked = [0];

  /** Two points at least. */
  constructor(private readonly points: readonly Point[]) {
    for (let i = 1; i < points.length; i++) this.walked.push(this.walked[i - 1] + distance(points[i - 1], points[i]));
    this.length = this.walked[points.length - 1];
  }

  /** Beyond its ends, the end. */
  at(along: number): { point: Point; heading: Point } {
    const { points, walked } = this;
    let end = 1;
    while (end < points.length - 1 && walked[end] < along) end++;
    const share = clamp((along - walked[end - 1]) / (walked[end] - walked[end - 1] || 1), 0, 1);
    return { point: between(points[end - 1], points[end], share), heading: direction(points[end - 1], points[end]) };
  }

  piece(from: number, to: number): Point[] {
    const inner = this.points.filter((_, i) => this.walked[i] > from && this.walked[i] < to);
    return [this.at(from).point, ...inner, this.at(to).point];
  }
}
