/** The signed distances that lamps, grilles and windows are drawn on the shell with: metres, positive inside. */
import { clamp } from '@/base/maths';
import type { RegionSpec, Relief, SurfaceField, SurfacePoint } from '@/cars/body/panelSplitter';
import { UNREFINED } from '@/cars/body/split/channels';
import type { LampElement, Outline } from '@/cars/catalogue/CarSpec';

export const LAMP_DEFAULTS = { w: 0.3, h: 0.08, r: 0.1, hollowR: 0.05, lineW: 0.012, hollowW: 0.01 } as const;

/** Further than this outside an outline's box, the distance to the box is good enough. */
const FAR_M = { polygon: 0.12, line: 0.25 } as const;

interface Bounds {
  left: number;
  right: number;
  bottom: number;
  top: number;
}

const knownBounds = new WeakMap<Outline, Bounds>();

export function boundsOf(points: Outline): Bounds {
  let bounds = knownBounds.get(points);
  if (!bounds) {
    const xs = points.map(([x]) => x);
    const ys = points.map(([, y]) => y);
    bounds = { left: Math.min(...xs), right: Math.max(...xs), bottom: Math.min(...ys), top: Math.max(...ys) };
    knownBounds.set(points, bounds);
  }
  return bounds;
}

/** Several times quicker than `Math.hypot`, and these run a million times a car. */
export function lengthOf(x: number, y: number): number {
  return Math.sqrt(x * x + y * y);
}

/** The distance to the outline's box when that is more than `far` in x or y, else 0. */
function farDistance(points: Outline, x: number, y: number, far: number): number {
  const { left, right, bottom, top } = boundsOf(points);
  const dx = Math.max(left - x, x - right, 0);
  const dy = Math.max(bottom - y, y - top, 0);
  return dx > far || dy > far ? lengthOf(dx, dy) : 0;
}

function edgeDistance(points: Outline, x: number, y: number, closed: boolean): number {
  let nearestSq = Infinity;
  for (let i = closed ? 0 : 1; i < points.length; i++) {
    const from = points[i === 0 ? points.length - 1 : i - 1];
    const ex = points[i][0] - from[0];
    const ey = points[i][1] - from[1];
    const px = x - from[0];
    const py = y - from[1];
    const t = clamp((px * ex + py * ey) / (ex * ex + ey * ey || 1), 0, 1);
    nearestSq = Math.min(nearestSq, (px - ex * t) ** 2 + (py - ey * t) ** 2);
  }
  return Math.sqrt(nearestSq);
}

/** Where the edge that ends in point i crosses height y; NaN when it does not. */
function crossingX(points: Outline, i: number, y: number): number {
  const from = points[i === 0 ? points.length - 1 : i - 1];
  const to = points[i];
  return from[1] > y === to[1] > y ? NaN : from[0] + ((to[0] - from[0]) * (y - from[1])) / (to[1] - from[1]);
}

/** Unsigned distance to an open line. */
export function polylineDistance(points: Outline, x: number, y: number): number {
  return farDistance(points, x, y, FAR_M.line) || edgeDistance(points, x, y, false);
}

export function polygonDistance(points: Outline, x: number, y: number): number {
  const far = farDistance(points, x, y, FAR_M.polygon);
  if (far > 0) return -far;
  let sign = -1;
  for (let i = 0; i < points.length; i++) if (x < crossingX(points, i, y)) sign = -sign;
  return sign * edgeDistance(points, x, y, true);
}

/** The polygon's extent at height y, inset from both ends; null where nothing useful is left. */
export function polygonSpan(points: Outline, y: number, inset: number): [left: number, right: number] | null {
  const crossings = points.map((_, i) => crossingX(points, i, y)).filter(Number.isFinite);
  const left = Math.min(...crossings) + inset;
  const right = Math.max(...crossings) - inset;
  return right - left > 0.02 ? [left, right] : null;
}

/** For a rectangle of w × h centred on the origin. */
export function roundRectDistance(dx: number, dy: number, w: number, h: number, corner: number): number {
  const radius = Math.min(corner, w / 2, h / 2);
  const qx = Math.abs(dx) - w / 2 + radius;
  const qy = Math.abs(dy) - h / 2 + radius;
  return radius - lengthOf(Math.max(qx, 0), Math.max(qy, 0)) - Math.min(Math.max(qx, qy), 0);
}

function strokeOrFill(lamp: LampElement, points: Outline, x: number, y: number): number {
  if (lamp.shape !== 'line') return polygonDistance(points, x, y);
  return (lamp.w ?? LAMP_DEFAULTS.lineW) / 2 - polylineDistance(points, x, y);
}

function faceDistance(lamp: LampElement, { x, y }: SurfacePoint): number {
  const mirrored = lamp.mirror !== false;
  if (lamp.pts) return strokeOrFill(lamp, lamp.pts, mirrored ? Math.abs(x) : x, y);
  const dx = mirrored ? Math.abs(x) - Math.abs(lamp.x) : x - lamp.x;
  const dy = y - lamp.y;
  if (lamp.shape !== 'round') {
    const { w = LAMP_DEFAULTS.w, h = LAMP_DEFAULTS.h } = lamp;
    return roundRectDistance(dx, dy, w, h, 0.3 * Math.min(w, h));
  }
  if (!lamp.hollow) return (lamp.r ?? LAMP_DEFAULTS.r) - lengthOf(dx, dy);
  return (lamp.w ?? LAMP_DEFAULTS.hollowW) / 2 - Math.abs(lengthOf(dx, dy) - (lamp.r ?? LAMP_DEFAULTS.hollowR));
}

export function lampField(lamp: LampElement, point: SurfacePoint): number {
  const onFace = faceDistance(lamp, point);
  if (!lamp.sidePts) return onFace;
  const sideways = (Math.abs(point.nx) - 0.3) * 0.5;
  return Math.max(onFace, Math.min(sideways, strokeOrFill(lamp, lamp.sidePts, -point.z, point.y)));
}

/** A field that answers a repeated question from memory: a lamp is asked by its lens, its housing and more in a row. */
export function remembering(field: SurfaceField): SurfaceField {
  let [x, y, z, nx, value] = [NaN, NaN, NaN, NaN, 0];
  return (point) => {
    if (point.x !== x || point.y !== y || point.z !== z || point.nx !== nx) {
      ({ x, y, z, nx } = point);
      value = field(point);
    }
    return value;
  };
}

export function unionField(fields: readonly SurfaceField[]): SurfaceField {
  return (point) => {
    let best = -1;
    for (let i = 0; i < fields.length; i++) best = Math.max(best, fields[i](point));
    return best;
  };
}

/** A record that only presses the surface in or out, and leaves it to whoever claims it. */
export function bodyRelief(field: SurfaceField, relief: Relief, detail = UNREFINED): RegionSpec {
  return { key: 'body', field, detail, relief, pass: true };
}
