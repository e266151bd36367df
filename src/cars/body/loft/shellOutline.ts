/** The shell seen from the side: body and greenhouse joined into one skin, and where along the car it begins and ends. */
import { lerp, smoothstep } from '@/base/maths';
import type { ShellSpec } from '@/cars/body/bodyShell';
import type { Outline, Point2 } from '@/cars/catalogue/CarSpec';
import { BODY_BEVEL, monotoneResample, SideProfile } from '@/cars/geometry/SideProfile';

const OUTLINE = {
  cabinCurveSteps: 160,
  cabinSamples: 90,
  /** The greenhouse is sunk into the body over this distance from its ends, so that it rises out of it smoothly. */
  cabinBlendM: 0.14,
  /** A cabin whose back is shorter than this in side view ends in a wall, like a pick-up's. */
  rearWallM: 0.05,
  endInsetM: 0.002,
  noseSlopeDeg: 45,
} as const;

/** Stations are written s: along the car, positive towards the nose. */
export interface ShellOutline {
  body: SideProfile;
  skin: Outline;
  sMin: number;
  sMax: number;
  /** Where the flat nose face begins; infinite without one. */
  sNose: number;
  cabinMin: number;
  cabinMax: number;
  roofRear: number;
  roofFront: number;
}

/** Piecewise-linear lookup in points sorted by their first coordinate, held at both ends. */
export function lookUp(points: Outline, x: number): number {
  const after = points.findIndex((point) => point[0] > x);
  if (after <= 0) return points[after === 0 ? 0 : points.length - 1][1];
  const [x0, y0] = points[after - 1];
  const [x1, y1] = points[after];
  return lerp(y0, y1, (x - x0) / (x1 - x0));
}

function cabinSamples(spec: ShellSpec, body: SideProfile, cabinMin: number, cabinMax: number): Point2[] {
  const line = spec.boxy
    ? new SideProfile(spec.cabin, true).upper
    : monotoneResample(spec.cabin, OUTLINE.cabinCurveSteps);
  const top = [...line].sort((a, b) => a[0] - b[0]);
  return Array.from({ length: OUTLINE.cabinSamples + 1 }, (_, k) => {
    const s = lerp(cabinMin, cabinMax, k / OUTLINE.cabinSamples);
    if (k === 0 || k === OUTLINE.cabinSamples) return [s, body.topY(s)];
    const sunk = BODY_BEVEL * (1 - smoothstep(0, OUTLINE.cabinBlendM, Math.min(s - cabinMin, cabinMax - s)));
    return [s, Math.max(body.topY(s), lookUp(top, s) - sunk)];
  });
}

/** Round a wall at `wallAt` the skin is only lifted: pushed out of the cabin's span, it would be as wide as the body. */
function pushedOutwards(outline: Outline, wallAt?: number): Outline {
  const foot = outline.findIndex(([s]) => s === wallAt);
  return outline.map(([s, y], i) => {
    if (foot > 0 && i >= foot - 1 && s < outline[foot][0] + OUTLINE.cabinBlendM) return [s, y + BODY_BEVEL];
    const before = outline[Math.max(0, i - 1)];
    const after = outline[Math.min(outline.length - 1, i + 1)];
    const ds = after[0] - before[0];
    const dy = after[1] - before[1];
    const scale = BODY_BEVEL / (Math.hypot(ds, dy) || 1);
    return [s - dy * scale, y + ds * scale];
  });
}

/** Walks back from the tip of the nose to where it stops being steep. */
function noseFaceStart(skin: Outline, slopeDeg: number): number {
  const tip = skin.reduce((best, point, i) => (point[0] > skin[best][0] ? i : best), 0);
  const steep = Math.tan((slopeDeg * Math.PI) / 180);
  for (let i = tip; i > 0; i--) {
    if (Math.abs(skin[i][1] - skin[i - 1][1]) >= steep * Math.abs(skin[i][0] - skin[i - 1][0])) continue;
    return skin[i][0] < skin[tip][0] - 0.01 ? skin[i][0] : Infinity;
  }
  return Infinity;
}

export function shellOutlineOf(spec: ShellSpec): ShellOutline {
  const { cabin, fullEnds, noseFace } = spec;
  const body = new SideProfile(spec.body, spec.boxy);
  const cabinMin = cabin[0][0];
  const cabinMax = cabin[cabin.length - 1][0];
  // On an estate the tail's lower corner lies within the cabin's span too, but comes before the outline's rear end.
  const rearEnd = body.upper.reduce((best, [s], i) => (s < body.upper[best][0] ? i : best), 0);
  const underCabin = ([s]: Point2, i: number) => i >= rearEnd && s > cabinMin && s < cabinMax;
  const firstUnderCabin = body.upper.findIndex(underCabin);
  const skin = pushedOutwards(
    body.upper.flatMap((point, i) => {
      if (i === firstUnderCabin) return cabinSamples(spec, body, cabinMin, cabinMax);
      return underCabin(point, i) ? [] : [point];
    }),
    cabin[1][0] - cabinMin < OUTLINE.rearWallM ? cabinMin : undefined,
  );
  const stations = skin.map(([s]) => s);
  return {
    body,
    skin,
    sMin: fullEnds ? Math.min(...stations) + OUTLINE.endInsetM : stations[0],
    sMax: fullEnds ? Math.max(...stations) - OUTLINE.endInsetM : stations[stations.length - 1],
    sNose: fullEnds && noseFace ? noseFaceStart(skin, noseFace.slope ?? OUTLINE.noseSlopeDeg) : Infinity,
    cabinMin,
    cabinMax,
    roofRear: cabin[1][0],
    roofFront: cabin[cabin.length - 2][0],
  };
}
