/**
 * Lofts a car's outer skin as one closed surface, from rings along its length, and answers the questions about its
 * shape that everything placed on it asks. Pure: the same record always gives the same surface.
 *
 * A station s runs along the car towards the nose and lies at z = −s.
 */
import { BufferGeometry, Float32BufferAttribute } from 'three';
import { lerp } from '@/base/maths';
import type { Outline, Point2 } from '@/cars/catalogue/CarSpec';
import { dropDegenerate, orientShell } from '@/cars/geometry/shapes/creaseNormals';
import { indexAttribute } from '@/cars/geometry/vertexBuffers';
import { FINE_RING, planRings, ringAt } from './loft/shellRing';
import {
  beltAt,
  greenhouseHalfWidth,
  type Loft,
  loftOf,
  lowerHalfWidth,
  type Section,
  sectionAt,
  verticalSpan,
} from './loft/shellSection';
import { sliceStations } from './loft/shellSlices';

export interface ShellSpec {
  body: Outline;
  cabin: Outline;
  boxy?: boolean;
  width: number;
  clearance: number;
  cabinWidth: number;
  slices?: number;
  /** Stations that must have a slice, such as both edges of a door seam. */
  extraSlices?: readonly number[];
  /** Scales the number of points per ring. */
  ringDetail?: number;
  roofRatio?: number;
  shoulder?: number;
  tuck?: number;
  rollover?: number;
  crown?: number;
  roofEdge?: number;
  rearSail?: number;
  /** [height, half-width factor] pairs in place of `tuck` and `rollover`. */
  sectionAt?: Outline;
  fullEnds?: boolean;
  noseFace?: { open?: number; slope?: number };
  fenderRamp?: number;
  endTuck?: (s: number) => number;
  /** The deck's crown outside the greenhouse; negative for raised fenders. */
  crownAt?: (s: number) => number;
  floorAt?: (s: number) => number;
  /** A hood dome: its height, the lateral offsets that outline it, and the station that sets their spacing. */
  bump?: (s: number, w: number) => number;
  bumpKnots?: (s: number) => number[];
  bumpRefX?: number;
  /** Factor of the half-width in plan view. Takes z, like `archAt`. */
  plan: (z: number) => number;
  /** Height of the wheel arch; −∞ outside the arches. */
  archAt: (z: number) => number;
}

export interface ShellSlice {
  /** The height of the belt. */
  yB: number;
  /** The height of the top. */
  yt: number;
  /** The height at which the roof's edge begins. */
  yEdge: number;
  /** Half-width of the roof inside its rounded edge. */
  topHalf: number;
  /** Half-width of the greenhouse where it stands on the belt. */
  baseHalf: number;
  hasCabin: boolean;
}

export interface BodyShell {
  /** Positions and an index. */
  readonly geometry: BufferGeometry;
  /** Where its faces meet at more than this, the edge is sharp. */
  readonly creaseAngle: number;
  cabinMin: number;
  cabinMax: number;
  roofRear: number;
  roofFront: number;
  /** Half-width of the body below the windows. The one query that takes z rather than a station. */
  halfWidth(y: number, z: number): number;
  /** Half-width of body or greenhouse, whichever stands at that height. */
  flankHalfWidth(y: number, s: number): number;
  /** `flankHalfWidth`, but above the belt never more than at the roof's edge: the cabin's room at every height. */
  cabinHalfWidth(y: number, s: number): number;
  /** −∞ outside the cabin's span. */
  belt(s: number): number;
  top(s: number): number;
  /** Station of the windscreen's line, and of the rear window's, at a height. */
  frontGlassX(y: number): number;
  rearGlassX(y: number): number;
  slice(s: number): ShellSlice;
}

const ASSEMBLY = {
  slicesPerStep: 12,
  noseFaceRings: 3,
  capRings: { fine: 8, coarse: 6 },
} as const;
const CREASE_ANGLE = { boxy: Math.PI / 5, curved: Math.PI / 4.2 } as const;

/** Collects rings and joins each to the one before. */
class RingStack {
  readonly positions: number[] = [];
  readonly indices: number[] = [];

  /** Takes the right half and mirrors it; the two points on the centre line appear once. */
  add(half: readonly Point2[], s: number): void {
    const size = 2 * half.length - 2;
    const first = this.positions.length / 3;
    for (const [w, y] of half) this.positions.push(w, y, -s);
    for (let j = half.length - 2; j > 0; j--) this.positions.push(-half[j][0], half[j][1], -s);
    if (first === 0) return;
    for (let j = 0; j < size; j++) {
      const c = first + j;
      const d = first + ((j + 1) % size);
      const [a, b] = [c - size, d - size];
      // The diagonals are mirrored as well, or the two sides would reflect differently.
      if (j < size / 2) this.indices.push(a, c, b, b, c, d);
      else this.indices.push(a, d, b, a, c, d);
    }
  }
}

/** Rings that shrink from an end ring to a point in its middle. */
function endCap(half: readonly Point2[], rings: number): Point2[][] {
  const heights = half.reduce((sum, [, y]) => sum + 2 * y, 0) - half[0][1] - half[half.length - 1][1];
  const middleY = heights / (2 * half.length - 2);
  return Array.from({ length: rings }, (_, k) => {
    const t = (k + 1) / rings;
    return half.map(([w, y]) => [w * (1 - t), lerp(y, middleY, t)]);
  });
}

/** Rings that close sideways onto the centre plane. */
function flatFace(half: readonly Point2[], rings: number): Point2[][] {
  return Array.from({ length: rings }, (_, k) => half.map(([w, y]) => [w * (1 - (k + 1) / rings), y]));
}

function* stackRings(loft: Loft): Generator<void, RingStack> {
  const plan = planRings(loft);
  const stations = sliceStations(loft);
  const capRings = (loft.spec.ringDetail ?? 1) >= FINE_RING ? ASSEMBLY.capRings.fine : ASSEMBLY.capRings.coarse;
  const stack = new RingStack();
  for (const [i, s] of stations.entries()) {
    const ring = ringAt(loft, plan, s);
    if (i === 0) for (const inner of endCap(ring, capRings).reverse()) stack.add(inner, s);
    stack.add(ring, s);
    if (i === stations.length - 1) {
      const front = Number.isFinite(loft.sNose) ? flatFace(ring, ASSEMBLY.noseFaceRings) : endCap(ring, capRings);
      for (const inner of front) stack.add(inner, s);
    }
    if ((i + 1) % ASSEMBLY.slicesPerStep === 0) yield;
  }
  return stack;
}

/** Station at height y on the straight line through two points. */
function stationOnLine([s0, y0]: Point2, [s1, y1]: Point2, y: number): number {
  return lerp(s0, s1, (y - y0) / (y1 - y0 || 1e-6));
}

function flankHalfWidth(loft: Loft, section: Section, y: number): number {
  return y <= section.yB ? lowerHalfWidth(loft, section, y) : Math.max(0, greenhouseHalfWidth(loft, section, y));
}

function shellOf(loft: Loft, geometry: BufferGeometry): BodyShell {
  const { cabinMin, cabinMax, roofRear, roofFront } = loft;
  const { cabin } = loft.spec;
  return {
    geometry,
    creaseAngle: loft.spec.boxy ? CREASE_ANGLE.boxy : CREASE_ANGLE.curved,
    cabinMin,
    cabinMax,
    roofRear,
    roofFront,
    halfWidth(y, z) {
      const section = sectionAt(loft, -z);
      return lowerHalfWidth(loft, section, Math.min(y, section.yB));
    },
    flankHalfWidth: (y, s) => flankHalfWidth(loft, sectionAt(loft, s), y),
    cabinHalfWidth(y, s) {
      const section = sectionAt(loft, s);
      const flank = flankHalfWidth(loft, section, y);
      return y <= section.yB ? flank : Math.min(flank, Math.max(0, greenhouseHalfWidth(loft, section, section.yEdge)));
    },
    belt: (s) => beltAt(loft, s),
    top: (s) => verticalSpan(loft, s)[1],
    frontGlassX: (y) => stationOnLine(cabin[cabin.length - 2], cabin[cabin.length - 1], y),
    rearGlassX: (y) => stationOnLine(cabin[0], cabin[1], y),
    slice(s) {
      const { yB, yt, yEdge, gBase, gTop, rR, hasCabin } = sectionAt(loft, s);
      return { yB, yt, yEdge, hasCabin, baseHalf: gBase, topHalf: Math.max(0, gTop - rR) };
    },
  };
}

export function* buildBodyShell(spec: ShellSpec): Generator<void, BodyShell> {
  const loft = loftOf(spec);
  const { positions, indices } = yield* stackRings(loft);
  yield;
  const surface = new BufferGeometry().setAttribute('position', new Float32BufferAttribute(positions, 3));
  surface.setIndex(indexAttribute(indices, positions.length / 3));
  yield* dropDegenerate(surface);
  yield;
  yield* orientShell(surface, -(loft.sMin + loft.sMax) / 2);
  return shellOf(loft, surface);
}
