/** Lens geometry: the pitch and field of view that it takes to keep given points in the picture. */
import { MathUtils, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { CameraPose } from './chasePose';

const BISECTIONS = 40;
const LEAST_HALF_HEIGHT = 0.05;
/** Room around a shown point for the car that stands there. */
const SHOW = { halfHeightM: 1.3, halfWidthM: 2.4, margin: 1.06, nearestM: 0.5, minFov: 12, maxFov: 95 } as const;

const UP = new Vector3(0, 1, 0);
const forward = new Vector3();
const right = new Vector3();
const up = new Vector3();
const toPoint = new Vector3();

function elevationOf({ x, y, z }: Vector3): number {
  return Math.atan2(y, Math.sqrt(x * x + z * z));
}

/**
 * The narrowest view, in radians, that puts two directions at given heights of the screen: shares of its half-height
 * from the middle, negative below.
 */
export function fitPitchFov(
  below: Vector3,
  above: Vector3,
  heights: Readonly<{ below: number; above: number }>,
  out: { pitch: number; fov: number },
): void {
  const lowest = elevationOf(below);
  const highest = elevationOf(above);
  let from = lowest;
  let to = highest;
  for (let i = 0; i < BISECTIONS; i++) {
    const pitch = (from + to) / 2;
    if (Math.tan(lowest - pitch) / heights.below > Math.tan(highest - pitch) / heights.above) to = pitch;
    else from = pitch;
  }
  out.pitch = (from + to) / 2;
  const forAbove = Math.tan(highest - out.pitch) / heights.above;
  const forBelow = Math.tan(lowest - out.pitch) / heights.below;
  out.fov = 2 * Math.atan(Math.max(forAbove, forBelow, LEAST_HALF_HEIGHT));
}

/** The vertical field of view, in radians, that shows this horizontal one. */
export function verticalFov(horizontal: number, aspect: number): number {
  return 2 * Math.atan(Math.tan(horizontal / 2) / aspect);
}

/** The vertical field of view, in degrees, that keeps a car at `point` in the picture. */
export function fovToShow({ pos, look }: CameraPose, aspect: number, point: Vector3): number {
  forward.subVectors(look, pos).normalize();
  const aheadM = toPoint.subVectors(point, pos).dot(forward);
  if (aheadM < SHOW.nearestM) return SHOW.maxFov;
  right.crossVectors(forward, UP).normalize();
  up.crossVectors(right, forward);
  const distanceM = toPoint.length();
  const halfHeight = Math.atan(Math.abs(toPoint.dot(up)) / aheadM) + Math.atan(SHOW.halfHeightM / distanceM);
  const halfWidth = Math.atan(Math.abs(toPoint.dot(right)) / aheadM) + Math.atan(SHOW.halfWidthM / distanceM);
  const fov = Math.max(2 * halfHeight, verticalFov(2 * halfWidth, aspect));
  return clamp(SHOW.margin * fov * MathUtils.RAD2DEG, SHOW.minFov, SHOW.maxFov);
}
