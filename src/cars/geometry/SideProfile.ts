/**
 * A car seen from the side, and the curves that every body builder shapes it with. A profile point is (u, v): u along
 * the car, positive toward the front (so z = -u), and v the height.
 */
import { CatmullRomCurve3, Vector3 } from 'three';

export type ProfilePoint = readonly [u: number, v: number];

/** An extruded shell's outline lies this far outside its profile. */
export const BODY_BEVEL = 0.05;

const FACE_GAP = 0.012;
const BOXY_STEP = 0.05;
const HEIGHT_OFF_OUTLINE = 0.8;

function sampleStraight(points: readonly ProfilePoint[]): ProfilePoint[] {
  const outline: ProfilePoint[] = [];
  for (let i = 0; i + 1 < points.length; i++) {
    const [u, v] = points[i];
    const du = points[i + 1][0] - u;
    const dv = points[i + 1][1] - v;
    const steps = Math.max(2, Math.ceil(Math.hypot(du, dv) / BOXY_STEP));
    for (let step = 0; step < steps; step++) outline.push([u + (du * step) / steps, v + (dv * step) / steps]);
  }
  outline.push(points[points.length - 1]);
  return outline;
}

function sampleSpline(points: readonly ProfilePoint[]): ProfilePoint[] {
  const knots = points.map(([u, v]) => new Vector3(u, v, 0));
  const samples = new CatmullRomCurve3(knots, false, 'centripetal').getPoints(Math.max(80, 12 * points.length));
  return samples.map(({ x, y }) => [x, y]);
}

/** The two ends of a car, for whatever asks which one is meant by a `front`. */
export const NOSE = true;
export const TAIL = false;

export class SideProfile {
  /** The outline from the rear lower corner over the top to the front lower corner. */
  upper: readonly ProfilePoint[];

  /** A boxy profile keeps its straight edges; any other is a spline through the points. */
  constructor(points: readonly ProfilePoint[], boxy = false) {
    this.upper = boxy ? sampleStraight(points) : sampleSpline(points);
  }

  /** A profile of an outline that is sampled already. */
  static fromOutline(outline: readonly ProfilePoint[]): SideProfile {
    const profile = new SideProfile(outline.slice(0, 1), true);
    profile.upper = outline;
    return profile;
  }

  topY(u: number): number {
    let top = Number.NEGATIVE_INFINITY;
    for (let i = 1; i < this.upper.length; i++) {
      const a = this.upper[i - 1];
      const b = this.upper[i];
      if (a[0] === b[0] || (u - a[0]) * (u - b[0]) > 0) continue;
      top = Math.max(top, a[1] + ((b[1] - a[1]) * (u - a[0])) / (b[0] - a[0]));
    }
    return Number.isFinite(top) ? top : HEIGHT_OFF_OUTLINE;
  }

  /** The u where the outline crosses height v at the nose or the tail. */
  edgeX(v: number, front: boolean): number {
    const outward = front ? 1 : -1;
    let reach = -1;
    for (let i = 1; i < this.upper.length; i++) {
      const a = this.upper[i - 1];
      const b = this.upper[i];
      if (a[1] === b[1] || (v - a[1]) * (v - b[1]) > 0) continue;
      reach = Math.max(reach, outward * (a[0] + ((b[0] - a[0]) * (v - a[1])) / (b[1] - a[1])));
    }
    return reach >= 0 ? outward * reach : this.upper[front ? this.upper.length - 1 : 0][0];
  }

  /** The z just behind the extruded body at height v. */
  rearZ(v: number): number {
    return -this.edgeX(v, TAIL) + BODY_BEVEL + FACE_GAP;
  }

  /** The z just ahead of the extruded body at height v. */
  frontZ(v: number): number {
    return -this.edgeX(v, NOSE) - BODY_BEVEL - FACE_GAP;
  }
}

/** `steps` + 1 evenly spaced points of a smooth curve through `points` (by rising x) that never overshoots them. */
export function monotoneResample(points: readonly ProfilePoint[], steps: number): [number, number][] {
  const last = points.length - 1;
  const widths = points.slice(1).map(([x], k) => Math.max(1e-6, x - points[k][0]));
  const slopes = widths.map((width, k) => (points[k + 1][1] - points[k][1]) / width);
  const tangents = points.map((_, k) => {
    if (k === 0 || k === last) return slopes[Math.min(k, last - 1)];
    if (slopes[k - 1] * slopes[k] <= 0) return 0;
    const before = 2 * widths[k] + widths[k - 1];
    const after = widths[k] + 2 * widths[k - 1];
    return (before + after) / (before / slopes[k - 1] + after / slopes[k]);
  });

  const samples: [number, number][] = [];
  for (let i = 0, k = 0; i <= steps; i++) {
    const x = points[0][0] + ((points[last][0] - points[0][0]) * i) / steps;
    while (k < last - 1 && x > points[k + 1][0]) k++;
    const t = Math.max(0, Math.min(1, (x - points[k][0]) / widths[k]));
    const t2 = t * t;
    const t3 = t2 * t;
    const fromStart = (2 * t3 - 3 * t2 + 1) * points[k][1] + (t3 - 2 * t2 + t) * widths[k] * tangents[k];
    const fromEnd = (3 * t2 - 2 * t3) * points[k + 1][1] + (t3 - t2) * widths[k] * tangents[k + 1];
    samples.push([x, fromStart + fromEnd]);
  }
  return samples;
}

/** How a cabin narrows in plan from its middle (t = 0) to its ends (t = 1): full width, then eased into a slope. */
export function cabinTaper(t: number): number {
  if (t <= 0.42) return 1;
  const fall = t < 0.54 ? (t - 0.42) ** 2 / 0.24 : t - 0.48;
  return 1 - (0.12 * fall) / 0.54;
}
