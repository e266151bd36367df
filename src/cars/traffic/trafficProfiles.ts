/**
 * The handful of numbers that each traffic body is generated from, in metres. A silhouette point is (u, v): u along
 * the car, positive toward the front, and v the height.
 */
import type { ProfilePoint } from '@/cars/geometry/SideProfile';
import type { HolePattern } from '@/cars/wheels/trafficWheel';

/** One lamp of a pair: its centre, its size, and how far the lens wraps around onto the side. */
export interface LampSpec {
  x: number;
  y: number;
  w: number;
  h: number;
  wrap?: number;
}

export interface TrafficProfile {
  length: number;
  width: number;
  /** Height of the body's lower edge at the wheel arches. */
  clearance: number;
  wheelR: number;
  wheelbase: number;
  /** The u halfway between the axles. */
  wheelShift: number;
  /** From the rear lower corner over the top to the front lower corner. */
  body: readonly ProfilePoint[];
  /** From the base of the rear window over the roof to the base of the windscreen. */
  cabin: readonly ProfilePoint[];
  /** As a share of `width`. */
  cabinWidth: number;
  /** The share by which the cabin narrows toward its roof. */
  tumble: number;
  /** Widths of the A pillar, C pillar and roof rail; the u of the B pillar; the u behind which a van has no glass. */
  pillars: { a: number; c: number; top: number; b: number; glassFrom?: number };
  tails: LampSpec;
  /** A lit bar between the tail lamps. */
  tailBar?: { y: number; h: number };
  /** A high-mounted stop lamp. */
  chmsl: boolean;
  head: LampSpec;
  /** Daytime running lights. */
  drl?: { y: number; h: number };
  plateY: number;
  /** How much the wings bulge around the wheels. */
  hips: number;
  rim: HolePattern;
  /** Between tyre and arch. */
  archGap: number;
  darkBumpers?: boolean;
  /** Dark arch flares and sills. */
  cladding?: boolean;
  rails?: boolean;
  panelCabin?: boolean;
  /** A pickup's bed, in u. */
  bed?: { from: number; to: number };
}

export type ProfileKind = 'sedan' | 'police' | 'hatch' | 'suv' | 'van';

// biome-ignore format: related measurements share a line
const SEDAN: TrafficProfile = {
  length: 4.6, width: 1.84, clearance: 0.2, wheelR: 0.33, wheelbase: 2.66, wheelShift: 0.02,
  body: [
    [-2.27, 0.34], [-2.31, 0.62], [-2.29, 0.9], [-2.18, 1.02], [-1.6, 1.05],
    [0.95, 0.99], [1.75, 0.9], [2.2, 0.78], [2.31, 0.56], [2.28, 0.34],
  ],
  cabin: [[-1.5, 1], [-0.98, 1.44], [0.22, 1.46], [1, 0.95]],
  cabinWidth: 0.86, tumble: 0.13, pillars: { a: 0.07, c: 0.22, top: 0.06, b: -0.22 },
  tails: { x: 0.63, y: 0.9, w: 0.44, h: 0.14, wrap: 0.16 }, chmsl: true,
  head: { x: 0.6, y: 0.76, w: 0.42, h: 0.11, wrap: 0.12 }, drl: { y: 0.69, h: 0.025 },
  plateY: 0.62, hips: 0.02, rim: 'alloy', archGap: 0.07,
};

// biome-ignore format: related measurements share a line
const HATCH: TrafficProfile = {
  length: 4, width: 1.76, clearance: 0.2, wheelR: 0.32, wheelbase: 2.52, wheelShift: -0.06,
  body: [
    [-1.97, 0.34], [-2, 0.62], [-1.99, 0.9], [-1.95, 1.03], [-1.6, 1.05],
    [0.8, 0.99], [1.5, 0.9], [1.92, 0.76], [2, 0.54], [1.97, 0.34],
  ],
  cabin: [[-1.9, 1], [-1.58, 1.39], [-0.85, 1.46], [0.18, 1.48], [0.9, 0.96]],
  cabinWidth: 0.87, tumble: 0.13, pillars: { a: 0.07, c: 0.13, top: 0.06, b: -0.3 },
  tails: { x: 0.7, y: 0.86, w: 0.18, h: 0.32, wrap: 0.12 }, chmsl: true,
  head: { x: 0.56, y: 0.76, w: 0.38, h: 0.12, wrap: 0.1 },
  plateY: 0.6, hips: 0.02, rim: 'cap', archGap: 0.07,
};

// biome-ignore format: related measurements share a line
const SUV: TrafficProfile = {
  length: 4.75, width: 1.95, clearance: 0.3, wheelR: 0.41, wheelbase: 2.75, wheelShift: 0.02,
  body: [
    [-2.33, 0.44], [-2.37, 0.75], [-2.36, 1.1], [-2.27, 1.2], [-1.8, 1.22],
    [1, 1.18], [1.85, 1.11], [2.3, 1.02], [2.37, 0.72], [2.34, 0.44],
  ],
  cabin: [[-2.27, 1.17], [-2.1, 1.69], [0.32, 1.72], [1.12, 1.15]],
  cabinWidth: 0.88, tumble: 0.1, pillars: { a: 0.08, c: 0.17, top: 0.07, b: -0.42 },
  tails: { x: 0.74, y: 1.08, w: 0.3, h: 0.13, wrap: 0.2 }, tailBar: { y: 1.08, h: 0.04 }, chmsl: true,
  head: { x: 0.64, y: 0.96, w: 0.42, h: 0.09, wrap: 0.1 }, drl: { y: 1.04, h: 0.025 },
  plateY: 0.8, hips: 0.03, rim: 'alloy', archGap: 0.09, cladding: true, rails: true,
};

// biome-ignore format: related measurements share a line
const PANEL_VAN: TrafficProfile = {
  length: 5.2, width: 2, clearance: 0.3, wheelR: 0.36, wheelbase: 3.3, wheelShift: 0.2,
  body: [[-2.58, 0.4], [-2.61, 0.9], [-2.59, 1.2], [1.7, 1.18], [2.28, 1.04], [2.55, 0.84], [2.6, 0.56], [2.57, 0.38]],
  cabin: [[-2.59, 1.15], [-2.58, 1.96], [-2.46, 2.07], [0.92, 2.1], [1.34, 1.94], [1.86, 1.14]],
  cabinWidth: 0.97, tumble: 0.07, pillars: { a: 0.08, c: 0.1, top: 0.2, b: 0.5, glassFrom: 0.5 },
  tails: { x: 0.9, y: 0.86, w: 0.15, h: 0.5 }, chmsl: true,
  head: { x: 0.66, y: 0.95, w: 0.36, h: 0.16, wrap: 0.08 },
  plateY: 0.5, hips: 0, rim: 'steel', archGap: 0.06, darkBumpers: true, panelCabin: true,
};

// biome-ignore format: related measurements share a line
const PEOPLE_CARRIER: TrafficProfile = {
  length: 5.2, width: 2, clearance: 0.22, wheelR: 0.36, wheelbase: 3.06, wheelShift: 0.12,
  body: [
    [-2.56, 0.38], [-2.6, 0.7], [-2.58, 1], [-2.47, 1.09], [-1.8, 1.11],
    [1.1, 1.06], [1.9, 0.98], [2.45, 0.82], [2.6, 0.58], [2.57, 0.36],
  ],
  cabin: [[-2.5, 1.06], [-2.4, 1.7], [-1.95, 1.79], [0.6, 1.81], [1.85, 1.04]],
  cabinWidth: 0.93, tumble: 0.09, pillars: { a: 0.08, c: 0.13, top: 0.07, b: -0.2 },
  tails: { x: 0.78, y: 1, w: 0.3, h: 0.15, wrap: 0.22 }, tailBar: { y: 1, h: 0.04 }, chmsl: true,
  head: { x: 0.68, y: 0.86, w: 0.4, h: 0.1, wrap: 0.12 }, drl: { y: 0.8, h: 0.025 },
  plateY: 0.66, hips: 0.02, rim: 'alloy', archGap: 0.08,
};

// biome-ignore format: related measurements share a line
const PICKUP: TrafficProfile = {
  length: 5.2, width: 2, clearance: 0.3, wheelR: 0.4, wheelbase: 3.15, wheelShift: 0.05,
  body: [
    [-2.58, 0.46], [-2.6, 0.8], [-2.6, 1.2], [-2.52, 1.24], [-0.62, 1.24], [-0.45, 1.17],
    [1.15, 1.14], [1.95, 1.08], [2.5, 0.98], [2.6, 0.72], [2.56, 0.44],
  ],
  cabin: [[-0.52, 1.18], [-0.44, 1.86], [0.55, 1.88], [1.32, 1.14]],
  cabinWidth: 0.9, tumble: 0.1, pillars: { a: 0.08, c: 0.12, top: 0.07, b: 0.36 },
  tails: { x: 0.86, y: 0.98, w: 0.14, h: 0.3 }, chmsl: true,
  head: { x: 0.66, y: 0.98, w: 0.4, h: 0.1, wrap: 0.1 }, drl: { y: 0.92, h: 0.025 },
  plateY: 0.66, hips: 0.02, rim: 'alloy', archGap: 0.09, darkBumpers: true, cladding: true,
  bed: { from: -2.5, to: -0.66 },
};

function stretched(profile: TrafficProfile, length: number): TrafficProfile {
  const factor = length / profile.length;
  const stretch = (points: readonly ProfilePoint[]) => points.map(([u, v]): ProfilePoint => [u * factor, v]);
  const pillars = { ...profile.pillars, b: profile.pillars.b * factor };
  return { ...profile, length, body: stretch(profile.body), cabin: stretch(profile.cabin), pillars };
}

export const VAN_VARIANTS: readonly TrafficProfile[] = [PANEL_VAN, PEOPLE_CARRIER, PICKUP];

export const TRAFFIC_PROFILES: Readonly<Record<ProfileKind, TrafficProfile>> = {
  sedan: SEDAN,
  police: { ...stretched(SEDAN, 4.8), wheelbase: 2.78, rim: 'steel' },
  hatch: HATCH,
  suv: SUV,
  van: PANEL_VAN,
};
