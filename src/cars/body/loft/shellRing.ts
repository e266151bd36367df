/**
 * The points of one cross-section, from the bottom centre line up the right side to the top centre line. Every ring
 * of a shell has the same number of points, so that neighbours join into quads.
 */
import { clamp, lerp, smoothstep } from '@/base/maths';
import type { Point2 } from '@/cars/catalogue/CarSpec';
import { greenhouseHalfWidth, type Loft, lowerHalfWidth, type Section, sectionAt } from './shellSection';

/** Points of each run of a ring: [at full detail, at least]. */
const RUNS = {
  floor: [3, 2],
  /** With full ends the floor also climbs the end faces, where lamps and grilles are cut out of it. */
  endFloor: [16, 6],
  corner: [3, 2],
  wall: [10, 5],
  shoulder: [6, 3],
  deck: [4, 2],
  glass: [9, 4],
  roofEdge: [5, 3],
  roofCrown: [9, 4],
} as const;

/** From this ring detail on, a shell gets its finer end caps and walls. */
export const FINE_RING = 0.9;
const POINTS_PER_DOME_FLANK = 3;
/** Where the floor climbs an end face its corners open up, or they would crease a V into the bumper. */
const END_CORNER = { radius: 0.16, fromM: 0.08, toM: 0.24 } as const;
const NOSE = { narrowShoulderM: 0.6, referenceM: 0.12 } as const;

/** How the points are dealt out; decided once per shell. */
export interface RingPlan {
  counts: Record<keyof typeof RUNS, number>;
  /** Points in each interval of the wall, and of a top without greenhouse. */
  wall: number[];
  top: number[];
  /** The half-width over which the crown of a flat nose is spread. */
  noseHalf: number;
}

function cornerRadius({ shape, spec }: Loft, { yb, yB }: Section): number {
  const climb = smoothstep(END_CORNER.fromM, END_CORNER.toM, yb - spec.clearance);
  return Math.max(0.002, Math.min(lerp(shape.corner, END_CORNER.radius, climb), 0.3 * Math.max(0.03, yB - yb)));
}

function noseShoulderRadius({ rS, hwB }: Section): number {
  return Math.min(rS, Math.max(0.004, 0.6 * hwB));
}

function shoulderStartWidth(loft: Loft, section: Section): number {
  return lowerHalfWidth(loft, section, section.yB - section.rS);
}

function wallKnots(loft: Loft, from: number, to: number): number[] {
  return [from, ...(loft.spec.sectionAt ?? []).map(([y]) => clamp(y, from, to)), to];
}

function topKnots(loft: Loft, s: number, outer: number): number[] {
  const dome = [...(loft.spec.bumpKnots?.(s) ?? [])].sort((a, b) => b - a);
  return [outer, ...dome.map((w) => clamp(w, 0, Math.max(0, outer))), 0];
}

/** Gives `spare` more points, one at a time, to whichever of the `open` intervals has the widest spacing. */
function dealPoints(knots: number[], counts: number[], spare: number, open = [...counts.keys()]): number[] {
  const spacing = (i: number) => Math.abs(knots[i + 1] - knots[i]) / counts[i];
  for (let dealt = 0; dealt < spare; dealt++)
    counts[open.reduce((best, i) => (spacing(i) > spacing(best) ? i : best))]++;
  return counts;
}

function planWall(loft: Loft, wallPoints: number): number[] {
  if (!loft.spec.sectionAt) return [wallPoints];
  const section = sectionAt(loft, (loft.cabinMin + loft.cabinMax) / 2);
  const knots = wallKnots(loft, section.yb + cornerRadius(loft, section), section.yB - section.rS);
  const counts = knots.slice(1).map(() => 1);
  return dealPoints(knots, counts, (loft.spec.ringDetail ?? 1) >= FINE_RING ? wallPoints : wallPoints - counts.length);
}

function planTop(loft: Loft, topPoints: number): number[] {
  const s = loft.spec.bumpRefX;
  if (s === undefined) return [topPoints];
  const section = sectionAt(loft, s);
  const knots = topKnots(loft, s, shoulderStartWidth(loft, section) - section.rS);
  const inner = knots.length - 2;
  const counts = knots.slice(1).map((_, i): number => (i === 0 || i === inner ? 1 : POINTS_PER_DOME_FLANK));
  return dealPoints(knots, counts, topPoints - counts.reduce((sum, count) => sum + count), [0, inner]);
}

export function planRings(loft: Loft): RingPlan {
  const count = ([full, least]: readonly [number, number]) =>
    Math.max(least, Math.round(full * (loft.spec.ringDetail ?? 1)));
  const counts = {
    floor: count(RUNS.floor),
    endFloor: count(RUNS.endFloor),
    corner: count(RUNS.corner),
    wall: count(RUNS.wall),
    shoulder: count(RUNS.shoulder),
    deck: count(RUNS.deck),
    glass: count(RUNS.glass),
    roofEdge: count(RUNS.roofEdge),
    roofCrown: count(RUNS.roofCrown),
  };
  const nose = Number.isFinite(loft.sNose) ? sectionAt(loft, loft.sNose - NOSE.referenceM) : null;
  return {
    counts,
    wall: planWall(loft, counts.wall),
    top: planTop(loft, counts.deck + counts.glass + counts.roofEdge + counts.roofCrown),
    noseHalf: nose ? Math.max(0.05, shoulderStartWidth(loft, nose) - noseShoulderRadius(nose)) : 0,
  };
}

/** `count` points of a curve over 0 ≤ t < 1: its end is the next run's start. */
function run<T>(count: number, pointAt: (t: number) => T): T[] {
  const points: T[] = [];
  for (let k = 0; k < count; k++) points.push(pointAt(k / count));
  return points;
}

function quarter(count: number, pointAt: (cos: number, sin: number) => Point2): Point2[] {
  return run(count, (t) => pointAt(Math.cos((t * Math.PI) / 2), Math.sin((t * Math.PI) / 2)));
}

function spread(knots: number[], counts: number[]): number[] {
  return counts.flatMap((count, i) => run(count, (t) => lerp(knots[i], knots[i + 1], t)));
}

/** Height of a top that falls by `crown` from the centre line to `halfWidth`. */
function crowned(yt: number, w: number, halfWidth: number, crown: number): number {
  return yt - crown * Math.min(1, w / Math.max(0.05, halfWidth)) ** 2;
}

function floorAndWall(loft: Loft, plan: RingPlan, section: Section, arch: number): Point2[] {
  const { yb } = section;
  const radius = cornerRadius(loft, section);
  const floorHalf = lowerHalfWidth(loft, section, yb + radius) - radius;
  const wallTop = section.yB - section.rS;
  // The rows of the wall run on level through an arch, which only cuts them off. Spread anew above the arch, they
  // would jump at its ends and leave a dent in the reflections there.
  const heights = spread(wallKnots(loft, yb + radius, wallTop), plan.wall).map((y) =>
    Math.max(y, Math.min(arch, wallTop)),
  );
  return [
    ...run(loft.spec.fullEnds ? plan.counts.endFloor : plan.counts.floor, (t): Point2 => [floorHalf * t, yb]),
    ...quarter(plan.counts.corner, (cos, sin) => [floorHalf + sin * radius, yb + radius - cos * radius]),
    ...heights.map((y): Point2 => [lowerHalfWidth(loft, section, y), y]),
  ];
}

/** The shoulder arc and the deck that it leads onto. */
interface Shoulder {
  /** Lateral offset of the arc's inner end, and the arc's width. */
  inner: number;
  radius: number;
  /** The deck falls by `crown` over `crownHalf`; a negative crown raises the fenders. */
  crown: number;
  crownHalf: number;
}

/**
 * All rings within the cabin's span are laid out as a greenhouse, even where it has no height. The layout then
 * changes between two flat rings; between a flat and a raised one it would pleat the cowl.
 */
function isUnderCabin({ cabinMin, cabinMax }: Loft, s: number): boolean {
  return s > cabinMin && s < cabinMax;
}

function shoulderAt(loft: Loft, plan: RingPlan, section: Section, s: number): Shoulder {
  const { spec, sNose } = loft;
  const outer = shoulderStartWidth(loft, section);
  const round = s > sNose - NOSE.narrowShoulderM ? noseShoulderRadius(section) : section.rS;
  const open = spec.noseFace?.open;
  const opening = open && Number.isFinite(sNose) ? smoothstep(sNose - open, sNose + 0.02, s) : 0;
  const radius = round + Math.max(0, 0.92 * outer - round) * opening;
  const inner = outer - radius;
  const crownHalf = s > sNose - NOSE.referenceM ? Math.max(inner, plan.noseHalf) : inner;
  if (isUnderCabin(loft, s)) return { inner, radius, crown: 0, crownHalf };

  const fromCabin = Math.min(Math.abs(s - loft.cabinMin), Math.abs(s - loft.cabinMax));
  const wanted = spec.crownAt?.(s) ?? loft.shape.crown;
  const crown =
    wanted > 0
      ? Math.min(0.8 * section.rS, wanted) * smoothstep(0, 0.4, fromCabin)
      : wanted * (spec.fenderRamp ? smoothstep(0, spec.fenderRamp, fromCabin) : 1);
  return { inner, radius, crown, crownHalf };
}

function greenhouse(loft: Loft, { counts }: RingPlan, section: Section, deckStart: number): Point2[] {
  const { yB, yt, rR, gBase, gTop } = section;
  const yEdge = Math.min(section.yEdge, yt);
  const roofHalf = gTop - rR;
  return [
    ...run(counts.deck, (t): Point2 => [lerp(deckStart, gBase, t), yB]),
    ...run(
      counts.glass,
      (t): Point2 => [greenhouseHalfWidth(loft, section, lerp(yB, section.yEdge, t)), lerp(yB, yEdge, t)],
    ),
    ...quarter(counts.roofEdge, (cos, sin) => [roofHalf + cos * rR, yEdge + sin * rR]),
    ...run(counts.roofCrown, (t): Point2 => {
      const w = roofHalf * (1 - t);
      return [w, crowned(yt, w, roofHalf, section.roofCrown)];
    }),
  ];
}

/** The right half of the ring at s, as [lateral offset, height]. */
export function ringAt(loft: Loft, plan: RingPlan, s: number): Point2[] {
  const section = sectionAt(loft, s);
  const { yB, yt, rS } = section;
  const hasCabin = isUnderCabin(loft, s);
  const arch = loft.spec.archAt(-s);
  const { inner, radius, crown, crownHalf } = shoulderAt(loft, plan, section, s);
  const shoulderRise = crowned(rS, Math.max(0, inner), crownHalf, crown);
  const bump = (w: number) => loft.spec.bump?.(s, w) ?? 0;
  const deck = (w: number): Point2 => [w, crowned(yt, w, crownHalf, crown) + bump(w)];

  const ring = [
    ...floorAndWall(loft, plan, section, arch),
    ...quarter(plan.counts.shoulder, (cos, sin) => [inner + cos * radius, yB - rS + sin * shoulderRise]),
    ...(hasCabin ? greenhouse(loft, plan, section, inner) : spread(topKnots(loft, s, inner), plan.top).map(deck)),
  ];
  // Lifting everything under the arch onto it is what carves the wheel wells.
  const archY = Math.min(arch, yB - 0.01);
  const carved = ring.map((point): Point2 => {
    return point[1] < arch ? [Math.min(point[0], lowerHalfWidth(loft, section, archY)), archY] : point;
  });
  return [...carved, [0, hasCabin ? yt : yt + bump(0)]];
}
