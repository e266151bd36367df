/** The shell's cross-section at one station: its heights, radii and half-widths. Lateral offsets are written w. */
import { clamp, lerp, smoothstep } from '@/base/maths';
import type { ShellSpec } from '@/cars/body/bodyShell';
import { BODY_BEVEL, cabinTaper } from '@/cars/geometry/SideProfile';
import { lookUp, type ShellOutline, shellOutlineOf } from './shellOutline';

/** Radii and tapers of a section, for records that do not give their own. */
const SHAPES = {
  curved: {
    roofRatio: 0.8,
    shoulder: 0.15,
    cabinShoulder: 0.07,
    tuck: 0.012,
    rollover: 0.035,
    crown: 0.025,
    roofEdge: 0.065,
    corner: 0.022,
  },
  boxy: {
    roofRatio: 0.84,
    shoulder: 0.022,
    cabinShoulder: 0.02,
    tuck: 0.004,
    rollover: 0.008,
    crown: 0.003,
    roofEdge: 0.022,
    corner: 0.012,
  },
} as const;

/** A greenhouse lower or narrower than this is none. */
const MIN_CABIN = { height: 0.002, halfWidth: 0.01 } as const;

/** Everything that the sections of one shell have in common. */
export interface Loft extends ShellOutline {
  spec: ShellSpec;
  shape: Record<keyof typeof SHAPES.curved, number>;
  /** Half-widths between which windscreen and rear window narrow towards the roof. */
  glassHalf: { roofFront: number; screenBase: number; roofRear: number; rearBase: number };
}

/** The part of a section below the windows. */
interface LowerSection {
  /** The height of the floor. */
  yb: number;
  /** The height of the belt. */
  yB: number;
  /** The height of the top. */
  yt: number;
  /** Half-width in plan. */
  hwB: number;
  /** Height of the greenhouse. */
  gH: number;
  /** Shoulder radius. */
  rS: number;
  /** Half-width of the greenhouse's base. */
  cab0: number;
  /** Tuck of the lower corners. */
  et: number;
}

export interface Section extends LowerSection {
  /** Half-widths of the greenhouse at its base and at the roof edge. */
  gBase: number;
  gTop: number;
  /** Radius of the roof edge, and the height at which it begins. */
  rR: number;
  yEdge: number;
  roofCrown: number;
  hasCabin: boolean;
}

export function loftOf(spec: ShellSpec): Loft {
  const stock = spec.boxy ? SHAPES.boxy : SHAPES.curved;
  const shape = {
    ...stock,
    roofRatio: spec.roofRatio ?? stock.roofRatio,
    shoulder: spec.shoulder ?? stock.shoulder,
    tuck: spec.tuck ?? stock.tuck,
    rollover: spec.rollover ?? stock.rollover,
    crown: spec.crown ?? stock.crown,
    roofEdge: spec.roofEdge ?? stock.roofEdge,
  };
  const base = { ...shellOutlineOf(spec), spec, shape };
  const glassHalf = {
    roofFront: shape.roofRatio * lowerSectionAt(base, base.roofFront).cab0,
    screenBase: lowerSectionAt(base, base.cabinMax - 0.004).cab0,
    roofRear: shape.roofRatio * lowerSectionAt(base, base.roofRear).cab0,
    rearBase: lowerSectionAt(base, base.cabinMin + 0.004).cab0,
  };
  return { ...base, glassHalf };
}

type LowerLoft = Omit<Loft, 'glassHalf'>;

/** −∞ outside the cabin's span. */
export function beltAt(loft: LowerLoft, s: number): number {
  return s > loft.cabinMin && s < loft.cabinMax ? loft.body.topY(s) + BODY_BEVEL : -Infinity;
}

/** Floor and top at s. Where the skin wraps under an end of the car, its lower crossing is the floor. */
export function verticalSpan({ spec, skin, cabinMin, cabinMax }: LowerLoft, s: number): [number, number] {
  let [lowest, highest, crossings] = [Infinity, -Infinity, 0];
  for (let i = 1; i < skin.length; i++) {
    const a = skin[i - 1];
    const b = skin[i];
    if (a[0] === b[0] || (s - a[0]) * (s - b[0]) > 0) continue;
    const y = lerp(a[1], b[1], (s - a[0]) / (b[0] - a[0]));
    lowest = Math.min(lowest, y);
    highest = Math.max(highest, y);
    // A station exactly on a point of the skin meets both its segments, but is one crossing.
    if (s !== a[0] || i === 1) crossings++;
  }
  if (highest === -Infinity) return [spec.clearance, spec.clearance + 0.02];
  // Pushing the skin outwards folds it over itself in the hollows at the cabin's ends: that is no underside.
  const fold = highest - lowest < 0.1 && s > cabinMin - 0.15 && s < cabinMax + 0.15;
  const floor = Math.max(spec.clearance, spec.floorAt?.(s) ?? 0);
  return [Math.min(crossings > 1 && !fold ? Math.max(floor, lowest) : floor, highest - 0.02), highest];
}

/** Share of the plan half-width at height y, which is `share` of the way from floor to belt. */
function sideFactor({ spec, shape }: LowerLoft, y: number, share: number): number {
  if (spec.sectionAt) return lookUp(spec.sectionAt, y);
  return 1 - shape.tuck * (1 - smoothstep(0, 0.12, share)) - shape.rollover * smoothstep(0.6, 1, share);
}

function smoothMin(a: number, b: number): number {
  const blendM = 0.04;
  const k = Math.max(blendM - Math.abs(a - b), 0) / blendM;
  return Math.min(a, b) - (k * k * blendM) / 4;
}

function lowerSectionAt(loft: LowerLoft, s: number): LowerSection {
  const { spec, shape, cabinMin, cabinMax, roofRear } = loft;
  const [yb, yt] = verticalSpan(loft, s);
  const hwB = (spec.width / 2) * spec.plan(-s);
  const belt = beltAt(loft, s);
  const yB = Number.isFinite(belt) ? Math.min(Math.max(belt, yb + 0.1), yt) : yt;
  const gH = yt - yB;

  const widestShoulder = 0.45 * Math.max(0.03, yB - yb);
  const towardsCabin = gH > MIN_CABIN.height ? smoothstep(0, 0.2, gH) : 0;
  const rS = Math.min(
    lerp(Math.min(shape.shoulder, widestShoulder), shape.cabinShoulder, towardsCabin),
    widestShoulder,
  );

  const beltHalf = hwB * sideFactor(loft, yB, 1);
  const taper = cabinTaper(Math.abs(2 * s - cabinMin - cabinMax) / (cabinMax - cabinMin));
  let cab0 = smoothMin(beltHalf - 0.6 * rS, (spec.width / 2) * spec.cabinWidth * taper);
  if (spec.rearSail && s < roofRear) {
    cab0 = lerp(cab0, beltHalf - 0.75 * rS, spec.rearSail * smoothstep(0, 1, (roofRear - s) / (roofRear - cabinMin)));
  }
  return { yb, yB, yt, hwB, gH, rS, cab0, et: spec.endTuck?.(s) ?? 0 };
}

function roofHalfWidth(loft: Loft, s: number, cab0: number): number {
  const { glassHalf, roofFront, roofRear } = loft;
  if (s > roofFront) {
    return lerp(glassHalf.roofFront, glassHalf.screenBase, (s - roofFront) / (loft.cabinMax - roofFront));
  }
  if (s < roofRear) return lerp(glassHalf.roofRear, glassHalf.rearBase, (roofRear - s) / (roofRear - loft.cabinMin));
  return loft.shape.roofRatio * cab0;
}

export function sectionAt(loft: Loft, s: number): Section {
  const { yb, yB, yt, hwB, gH, rS, cab0, et } = lowerSectionAt(loft, s);
  // The greenhouse keeps its width down to no height: narrowing it there would crumple the cowl.
  const gBase = cab0;
  const gTop = Math.min(cab0, roofHalfWidth(loft, s, cab0));
  const rR = Math.min(loft.shape.roofEdge * smoothstep(0, 0.22, gH), 0.45 * gH, 0.4 * gTop);
  const roofCrown = loft.shape.crown * smoothstep(0, 0.2, gH);
  const yEdge = Math.max(yB + 0.001, yt - rR - roofCrown);
  const hasCabin = gH > MIN_CABIN.height && gBase > MIN_CABIN.halfWidth;
  return { yb, yB, yt, hwB, gH, rS, cab0, et, gBase, gTop, rR, yEdge, roofCrown, hasCabin };
}

export function lowerHalfWidth(loft: Loft, { yb, yB, hwB, et }: Section, y: number): number {
  const share = clamp((y - yb) / Math.max(0.03, yB - yb), 0, 1);
  return hwB * sideFactor(loft, y, share) * (1 - et * (1 - share) ** 2);
}

export function greenhouseHalfWidth(loft: Loft, { yB, yEdge, gBase, gTop }: Section, y: number): number {
  const share = clamp((y - yB) / Math.max(0.0001, yEdge - yB), 0, 1);
  return lerp(gBase, gTop, loft.spec.boxy ? share : share ** 1.25);
}
