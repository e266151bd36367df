/** The power bulge on a hood, as a height field that the shell adds to its top. */
import { clamp, smoothstep } from '@/base/maths';
import { type CarSpec, cabinSpan, type HoodDome, type HoodVent } from '@/cars/catalogue/CarSpec';

/** Width of the slope from the hood up to the dome's top. */
const FLANK = { tapered: 0.12, rounded: 0.09 } as const;

/** The model's own dome, else the stock one of the `powerDome` extra. */
export function powerDomeOf(spec: CarSpec, cabinFront = cabinSpan(spec).front): HoodDome | null {
  if (spec.dome) return spec.dome;
  return spec.extras.includes('powerDome') ? [cabinFront + 0.12, cabinFront + 1, 0.34 * spec.width, 0.03] : null;
}

/** Leaves the hood flat and meets the top at an angle, which draws the dome's edge as a line. */
function rise(share: number): number {
  const t = clamp(share, 0, 1);
  return t * t * (2 - t);
}

function halfWidthAt([from, to, width, , taper = 1]: HoodDome, s: number): number {
  return (width / 2) * (1 - (1 - taper) * clamp((s - from) / Math.max(1e-6, to - from), 0, 1));
}

export function domeHeight(dome: HoodDome, w: number, s: number): number {
  const [from, to, width, height, taper] = dome;
  if (taper !== undefined) {
    const along = smoothstep(from - 0.05, from - 0.01, s) * (1 - smoothstep(to - 0.06, to + 0.06, s));
    return height * along * rise((halfWidthAt(dome, s) - Math.abs(w)) / FLANK.tapered);
  }
  const length = to - from;
  const corner = 0.45 * Math.min(width, length);
  const across = Math.abs(w) - (width / 2 - corner);
  const along = Math.abs(s - (from + to) / 2) - (length / 2 - corner);
  const outside = Math.hypot(Math.max(across, 0), Math.max(along, 0)) + Math.min(Math.max(across, along), 0) - corner;
  return height * rise(-outside / FLANK.rounded);
}

/** Lateral offsets, outermost first, at which the shell needs points to follow the dome's flank. */
export function domeKnots(dome: HoodDome, s: number): number[] {
  const half = halfWidthAt(dome, s);
  const flank = dome[4] === undefined ? FLANK.rounded : FLANK.tapered;
  return [half, half - flank / 2, half - flank];
}

/** The model's own hood vents, else the stock pair of the `hoodVents` extra. */
export function hoodVentList(spec: CarSpec): readonly HoodVent[] {
  if (spec.vents) return spec.vents;
  return spec.extras.includes('hoodVents') ? [[cabinSpan(spec).front + 0.8, 0.32, 0.32, 0.13 * spec.width]] : [];
}
