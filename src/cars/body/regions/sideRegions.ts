/** What is pressed or painted into a body between its two faces: seams, sills, vents, creases, flares and the bed. */
import { clamp, lerp, smoothstep } from '@/base/maths';
import type { BodyShell } from '@/cars/body/bodyShell';
import { hoodVentList } from '@/cars/body/hoodDome';
import type { RegionSpec, Relief, SurfaceField } from '@/cars/body/panelSplitter';
import { UNREFINED } from '@/cars/body/split/channels';
import type { BodyPlan } from '@/cars/build/plan/bodyPlan';
import type { CarSpec, Outline } from '@/cars/catalogue/CarSpec';
import { doorCuts, seamCuts } from './doorCuts';
import { bodyRelief, lengthOf, polygonDistance, roundRectDistance } from './surfaceFields';

/**
 * The minNx limits here and below are compared with Math.abs(nx), so they keep a region to skin
 * that faces sideways, on both flanks alike.
 */
const SEAM = { halfM: 0.0023, aboveFloorM: 0.12, underBeltM: 0.02, minNx: 0.55 } as const;
const SILL = { aboveFloorM: 0.07, halfM: 0.04, fromWheelM: 0.12, minNx: 0.55 } as const;
const VENT = { depth: 0.035, wallM: 0.012, detail: 0.02, frameM: 0.014, minNx: 0.3 } as const;
const INTAKE = { cornerShare: 0.35, frameM: 0.015, minNx: 0.35 } as const;
const CREASE = { depth: 0.006, stepM: 0.028, fadeM: 0.12, endM: 0.4, beyondEndM: 0.12 } as const;
const FLARE = {
  front: 0.012,
  rear: 0.014,
  band: 0.07,
  fromWidth: 0.3,
  coarseMinDepth: 0.02,
  cladDetail: 0.06,
} as const;
const HOOD_VENT = { depth: 0.022, wallM: 0.008, corner: 0.02, reachM: 0.2, detail: 0.02 } as const;
const BED = { wallM: 0.012, reachM: 0.12, detail: 0.03 } as const;
const COARSE_DECK_DETAIL = 0.06;
const STOCK_TWO_TONE = { hex: 0xb4b8be, y: 0.44, line: true } as const;
const PINSTRIPE = { halfM: 0.007, aboveSplitM: 0.008 } as const;

function doorSeams({ spec }: BodyPlan, shell: BodyShell): RegionSpec {
  // Cuts are z positions, while the belt is asked by station, which is -z. A cut where the belt
  // has no finite height is dropped, or its top would spoil the comparisons in the field.
  const cuts = seamCuts(spec, doorCuts(spec))
    .map((z) => ({ z, top: shell.belt(-z) - SEAM.underBeltM }))
    .filter(({ top }) => Number.isFinite(top));
  const field: SurfaceField = ({ y, z, nx }) => {
    // Starting at -1 means a car without cuts gets no seam anywhere. The loop takes the union of
    // the cuts, each 0.0046 wide and ending 0.02 under the belt; the return then trims them all at
    // the floor and by facing.
    let onCut = -1;
    for (const cut of cuts) onCut = Math.max(onCut, Math.min(SEAM.halfM - Math.abs(z - cut.z), cut.top - y));
    return Math.min(onCut, y - spec.clearance - SEAM.aboveFloorM, Math.abs(nx) - SEAM.minNx);
  };
  return { key: 'seam', field, mat: 'seam', detail: UNREFINED };
}

/** A slab, since the band is narrower than the rows of a coarse shell. */
function sills({ spec, measures }: BodyPlan): RegionSpec {
  // The strip stops this far short of frontZ and rearZ: with a wheel radius of 0.32 it keeps 0.44
  // from each. If the two are closer than twice that, the field is negative throughout and no sill
  // appears.
  const clear = spec.wheelR + SILL.fromWheelM;
  const y = spec.clearance + SILL.aboveFloorM;
  return {
    key: 'sill',
    field: ({ z, nx }) => Math.min(z - measures.frontZ - clear, measures.rearZ - clear - z, Math.abs(nx) - SILL.minNx),
    slab: ['y', y - SILL.halfM, y + SILL.halfM],
    slabIn: ['z', measures.frontZ, measures.rearZ],
    mat: 'trimGloss',
    detail: UNREFINED,
  };
}

/** A recess in the side, with a gloss frame unless that is 0 wide. */
function sideOpening(field: SurfaceField, depth: number, frameM: number): RegionSpec[] {
  const relief = { depth: -depth, axis: 'x', width: VENT.wallM } as const;
  const recess: RegionSpec = { key: 'grille', field, mat: 'grille', detail: VENT.detail, relief };
  // The frame shares the recess's field but has its threshold lowered by frameM, so its outer edge
  // lies that far outside the opening. Its area covers the recess too, and the recess stands
  // before it in the list.
  const frame: RegionSpec = { key: 'sideFrame', field, mat: 'trimGloss', detail: VENT.detail, threshold: -frameM };
  return frameM > 0 ? [recess, frame] : [recess];
}

function sideIntake({ spec }: BodyPlan): RegionSpec[] {
  if (!spec.sideIntake) return [];
  const [station, centreY, length, height] = spec.sideIntake;
  const corner = INTAKE.cornerShare * Math.min(length, height);
  // The opening is laid out in station and height, with z negated. As x is not looked at, one
  // entry gives an opening on both sides.
  const field: SurfaceField = ({ y, z, nx }) =>
    Math.min(roundRectDistance(-z - station, y - centreY, length, height, corner), Math.abs(nx) - INTAKE.minNx);
  return sideOpening(field, VENT.depth, INTAKE.frameM);
}

function sideVentRegions({ spec }: BodyPlan): RegionSpec[] {
  // Leaving out frame means framed; only an explicit false passes a width of 0, which drops the
  // frame region.
  return (spec.sideVents ?? []).flatMap(({ pts, depth = VENT.depth, frame = true }) => {
    const field: SurfaceField = ({ y, z, nx }) => Math.min(polygonDistance(pts, -z, y), Math.abs(nx) - VENT.minNx);
    return sideOpening(field, depth, frame ? VENT.frameM : 0);
  });
}

function swell({ tier }: BodyPlan, depth: number, width: number): Relief {
  return { depth, axis: 'x', width, steps: tier === 'high' ? 3 : 2, vn: true };
}

/** The height of a line, whose points run from the tail to the nose, at a station. */
function heightOn(line: Outline, station: number): number {
  // Needs at least two points in rising station order. The loop stops at the last segment and the
  // clamp holds the end heights beyond the line, so nothing is extrapolated. The || 1 avoids
  // dividing by zero when two points share a station.
  let next = 1;
  while (next < line.length - 1 && station > line[next][0]) next++;
  const [from, to] = [line[next - 1], line[next]];
  return lerp(from[1], to[1], clamp((station - from[0]) / (to[0] - from[0] || 1), 0, 1));
}

/** A crease is a short step outwards, and a long slope above it that takes the step back. */
function creases(plan: BodyPlan): RegionSpec[] {
  if (plan.tier === 'low') return [];
  return (plan.spec.lines ?? []).flatMap(({ pts, depth = CREASE.depth, fade = CREASE.fadeM }) => {
    // Copied before sorting, because sort works in place and would reorder the spec's own points.
    const line = [...pts].sort(([a], [b]) => a - b);
    const [rear, front] = [line[0][0], line[line.length - 1][0]];
    // Distance to the nearer end of the line, negative beyond it.
    const fromEnds = (z: number) => Math.min(-z - rear, front + z);
    // It dies out in depth, not in its field: a field that bends between two rows of the shell leaves dents.
    const along = (z: number) => smoothstep(0, CREASE.endM, fromEnds(z));
    // The field carries on for 0.12 past the ends before it drops to -1. By then along has already
    // brought the depth to nothing, so the jump does not show.
    const above =
      (offset: number): SurfaceField =>
      ({ y, z }) =>
        fromEnds(z) < -CREASE.beyondEndM ? -1 : y - heightOn(line, -z) - offset;
    // The two reliefs must cancel, so they share depth and along. With the defaults the side steps
    // out 0.006 over the first 0.028 above the line, and the second takes it back over the next
    // 0.12, leaving the shell unchanged from 0.148 upwards.
    return [
      bodyRelief(above(0), { ...swell(plan, depth, CREASE.stepM), steps: 2, along }),
      bodyRelief(above(CREASE.stepM), { ...swell(plan, -depth, fade), along }),
    ];
  });
}

/** Width of the raised ring round each wheel arch. */
export function flareBand(spec: CarSpec): number {
  return spec.flare?.band ?? FLARE.band;
}

function flares(plan: BodyPlan): RegionSpec[] {
  const { spec, measures, tier } = plan;
  const { front = FLARE.front, rear = FLARE.rear, clad } = spec.flare ?? {};
  const band = flareBand(spec);
  return measures.arches.flatMap((arch, axle) => {
    const depth = axle === 0 ? front : rear;
    // A whole disc round the wheel centre rather than a ring: an arch of 0.35 with a band of 0.07
    // reaches 0.42. The x limit keeps it off the middle of the car, within 0.54 of the centre line
    // at a width of 1.8.
    const field: SurfaceField = ({ x, y, z }) =>
      Math.min(arch.r + band - lengthOf(z - arch.z, y - spec.wheelR), Math.abs(x) - FLARE.fromWidth * spec.width);
    // At the low tier the default depths of 0.012 and 0.014 fall under 0.02 and stay flat; only
    // bolder flares are raised.
    const raised = tier === 'low' ? depth >= FLARE.coarseMinDepth : depth > 0;
    const regions = raised ? [bodyRelief(field, swell(plan, depth, band))] : [];
    // Cladding does not depend on the relief, so a clad car keeps its dark arches even where the
    // flare is not raised.
    if (clad) regions.push({ key: 'clad', field, mat: 'trimMatte', detail: FLARE.cladDetail });
    return regions;
  });
}

/** The regions that swell the side out of the shell, which whatever lies on the side must ride over. */
export function sideSwells(plan: BodyPlan): RegionSpec[] {
  return [...creases(plan), ...flares(plan)];
}

/**
 * Only the door seams need the shell, for the belt height that ends them.
 */
export function sideRegions(plan: BodyPlan, shell: BodyShell): RegionSpec[] {
  return [doorSeams(plan, shell), sills(plan), ...sideIntake(plan), ...sideVentRegions(plan), ...sideSwells(plan)];
}

export function hoodRegions({ spec, measures: { profile }, tier }: BodyPlan): RegionSpec[] {
  const coarse = tier === 'low';
  const regions = hoodVentList(spec).map(([station, lateral, length, width]) => {
    // The outline is tested in x and z only, so without this floor the same shape would also mark
    // surfaces far below the hood.
    const lowest = profile.topY(station) - HOOD_VENT.reachM;
    // Math.abs(x) turns one entry into a pair at plus and minus lateral; a lateral of 0 gives a
    // single vent in the middle.
    const field: SurfaceField = ({ x, y, z }) =>
      Math.min(roundRectDistance(Math.abs(x) - lateral, -z - station, width, length, HOOD_VENT.corner), y - lowest);
    const relief = { depth: -HOOD_VENT.depth, axis: 'y', width: HOOD_VENT.wallM } as const;
    return bodyRelief(field, relief, coarse ? COARSE_DECK_DETAIL : HOOD_VENT.detail);
  });
  if (!spec.bed) return regions;
  const { from, to, depth, rail } = spec.bed;
  const lowest = profile.topY((from + to) / 2) - BED.reachM;
  regions.push({
    key: 'bed',
    // from and to are stations with from the smaller, hence the negated z. A width of 1.8 and a
    // rail of 0.1 leave a bed reaching 0.8 to each side.
    field: ({ x, y, z }) => Math.min(spec.width / 2 - rail - Math.abs(x), -z - from, to + z, y - lowest),
    mat: 'trimMatte',
    detail: coarse ? COARSE_DECK_DETAIL : BED.detail,
    relief: { depth: -depth, axis: 'y', width: BED.wallM },
  });
  return regions;
}

export function twoToneRegions(spec: CarSpec): RegionSpec[] {
  // The spec's own twoTone wins over the decal, which only brings in the stock colours and height.
  const tone = spec.twoTone ?? (spec.decals?.includes('twoTone') ? STOCK_TWO_TONE : null);
  if (!tone) return [];
  // For a split at 0.44 the stripe runs from 0.441 to 0.455, so it sits just above the lower
  // colour without overlapping it.
  const lineY = tone.y + PINSTRIPE.aboveSplitM;
  // As a slab, since a band this thin would slip between the rows of the shell.
  const pinstripe: RegionSpec = {
    key: 'redLine',
    // Positive everywhere, so the slab alone bounds the stripe and it runs right round the body.
    field: () => 1,
    slab: ['y', lineY - PINSTRIPE.halfM, lineY + PINSTRIPE.halfM],
    mat: 'redLine',
    detail: UNREFINED,
  };
  const lower: RegionSpec = {
    key: 'twoTone',
    field: ({ y }) => tone.y - y,
    mat: tone.hex,
    detail: UNREFINED,
  };
  return tone.line ? [pinstripe, lower] : [lower];
}
