/** The small record that a wheel is generated from, and what follows from it for every part of the wheel. */

export type TyreKind = 'street' | 'semislick' | 'slick' | 'drift';
/** Absent means full detail. */
export type SegmentTier = 'micro' | 'lite' | 'low' | 'mid';
/** +1 is the car's right, where the wheel's outer face looks along +x. */
export type WheelSide = 1 | -1;

export interface WheelOptions {
  /** Outer radius of the tyre. */
  radius: number;
  width: number;
  rimHex: number;
  /** Of the classic styles; 0 gives a covered wheel whatever the style. */
  spokes: number;
  /** A `TyreKind`; any other id is a street tyre, and none at all a plain cylinder. */
  tire?: string;
  caliper?: boolean;
  /** Absent: the palette's red. */
  caliperHex?: number | null;
  /** Absent: "multi". */
  style?: string;
  /** 0 to 4; above 0 the tyre is low-profile. */
  rimSize?: number;
  seg?: SegmentTier;
  brakes?: 'lite';
}

/** The segments of a round part at this tier, from its counts at full detail and at "lite". */
export function tierSegments({ seg }: Pick<WheelOptions, 'seg'>, full: number, lite: number): number {
  if (seg === 'micro') return Math.max(10, Math.round(0.7 * lite));
  if (seg === 'lite') return lite;
  if (seg === 'low') return Math.round(1.2 * lite);
  return seg === 'mid' ? Math.round((full + lite) / 2) : full;
}
