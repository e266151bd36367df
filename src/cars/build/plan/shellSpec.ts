/** Translates a model's record into what the shell generator lofts: plan view, arches, fenders and hood dome. */
import { clamp, smoothstep } from '@/base/maths';
import type { ShellSpec } from '@/cars/body/bodyShell';
import { domeHeight, domeKnots, powerDomeOf } from '@/cars/body/hoodDome';
import { doorCuts, floorProfile, pillarBand, seamCuts } from '@/cars/body/regions/doorCuts';
import type { BodyPlan } from '@/cars/build/plan/bodyPlan';
import type { CarSpec, PlanEnds } from '@/cars/catalogue/CarSpec';
import { BODY_BEVEL } from '@/cars/geometry/SideProfile';
import type { CarMeasures } from './carMeasures';

const CURVED_SECTION = { shoulder: 0.1, roll: 0.05 } as const;
const END_TUCK = { boxy: 0.03, curved: 0.1, from: 0.62 } as const;
/** Swellings round the axles: how far each spreads, and how far ahead of its axle the front fender peaks. */
const HIPS = { share: 0.8, frontM: 0.7, rearM: 0.8 } as const;
const FENDERS = { crown: 0.025, frontM: 0.9, rearM: 0.8, frontAheadM: 0.25 } as const;
/** Without `planEnds`: between which shares of the half-length the plan narrows, and by how much. */
const STOCK_PLAN = { boxy: { from: 0.94, to: 1.01, loss: 0.05 }, curved: { from: 0.6, to: 1.03, loss: 0.16 } } as const;
const PLAN_ENDS = { from: 0.72, exponent: 2, min: 0.04 } as const;
const SEAM_HALF_M = 0.002;

/**
 * Takes z, which is negative towards the nose. The callbacks written with `s` take a station
 * instead, and s = -z, so mixing the two would swap front and rear.
 */
type AlongCar = (z: number) => number;

/**
 * Is 1 at the centre and about 0.37 one `spread` away, then fades out smoothly, so a swelling
 * leaves no crease.
 */
function bell(distance: number, spread: number): number {
  return Math.exp(-((distance / spread) ** 2));
}

/**
 * Superellipse ends: `share` runs from 0 at the tip to 1 at `round.nose` or `round.tail` inwards,
 * where the full width is reached. With exponent 2, halfway in gives (1 - 0.5 ** 2) ** 0.5, about
 * 0.87. The floor keeps the tip from closing to zero width.
 */
function roundedEnds(round: NonNullable<PlanEnds['round']>, { profile }: CarMeasures): AlongCar {
  const stations = profile.upper.map(([s]) => s);
  const noseZ = -Math.max(...stations) - BODY_BEVEL;
  const tailZ = -Math.min(...stations) + BODY_BEVEL;
  return (z) => {
    const share = clamp(z < 0 ? (z - noseZ) / round.nose : (tailZ - z) / round.tail, 0, 1);
    const exponent = (z < 0 ? round.noseP : round.tailP) ?? PLAN_ENDS.exponent;
    return Math.max(round.min ?? PLAN_ENDS.min, (1 - (1 - share) ** exponent) ** (1 / exponent));
  };
}

function taperedEnds({ planEnds, boxy, length }: CarSpec): AlongCar {
  const outwards = (z: number) => Math.abs(z) / (length / 2);
  if (!planEnds) {
    const { from, to, loss } = boxy ? STOCK_PLAN.boxy : STOCK_PLAN.curved;
    return (z) => 1 - loss * smoothstep(from, to, outwards(z)) ** 2;
  }
  // `tailFrom` falls back on `from` after that has taken its own default, so a record with neither
  // narrows from 0.72 of the half-length at both ends.
  const { nose, tail, from = PLAN_ENDS.from, tailFrom = from } = planEnds;
  return (z) => 1 - (1 - (z < 0 ? nose : tail)) * smoothstep(z < 0 ? from : tailFrom, 1, outwards(z)) ** 1.8;
}

/**
 * Rounded ends are skipped at micro density, where `nose` and `tail` of the same `planEnds` still
 * taper the body. The hips then multiply the width: a `hipsRear` of 0.1 adds 8% at the rear axle.
 */
function planView({ spec, measures, density }: BodyPlan): AlongCar {
  const round = density === 'micro' ? undefined : spec.planEnds?.round;
  const ends = round ? roundedEnds(round, measures) : taperedEnds(spec);
  return (z) =>
    ends(z) *
    (1 + HIPS.share * spec.hipsRear * bell(z - measures.rearZ, HIPS.rearM)) *
    (1 + HIPS.share * spec.hipsFront * bell(z - measures.frontZ, HIPS.frontM));
}

/**
 * Height of the arch's edge above the road: with a wheel radius of 0.33 and an arch of 0.4, a
 * point 0.24 from the axle gives 0.33 + 0.32 = 0.65. Outside both arches the answer is -Infinity,
 * which is below any real height.
 */
function archTops({ wheelR }: CarSpec, { arches }: CarMeasures): AlongCar {
  return (z) => {
    const arch = arches.find((candidate) => Math.abs(z - candidate.z) < candidate.r);
    return arch ? wheelR + Math.sqrt(arch.r ** 2 - (z - arch.z) ** 2) : -Infinity;
  };
}

function endTuck({ section, boxy, length, wheelShift }: CarSpec): ShellSpec['endTuck'] {
  const tuck = section?.endTuck ?? (boxy ? END_TUCK.boxy : END_TUCK.curved);
  const reach = length / 2 - Math.abs(wheelShift) + 1e-6;
  return (s) => tuck * smoothstep(END_TUCK.from, 1, Math.abs(s - wheelShift) / reach) ** 1.5;
}

function fenderCrown({ fenders }: CarSpec, { frontZ, rearZ }: CarMeasures): ShellSpec['crownAt'] {
  if (!fenders) return undefined;
  const { front = 0, rear = 0 } = fenders;
  // Fenders lower the crown value instead of raising it: `front` of 0.04 alone takes 0.025 down to
  // -0.015 at its peak. As `frontZ` is negative, s + frontZ is the distance ahead of the front
  // axle.
  return (s) =>
    FENDERS.crown -
    front * bell(s + frontZ - FENDERS.frontAheadM, FENDERS.frontM) -
    rear * bell(s + rearZ, FENDERS.rearM);
}

function hoodBump(spec: CarSpec): Pick<ShellSpec, 'bump' | 'bumpKnots' | 'bumpRefX'> {
  const dome = powerDomeOf(spec);
  if (!dome) return {};
  return {
    bump: (s, w) => domeHeight(dome, w, s),
    bumpKnots: (s) => domeKnots(dome, s),
    bumpRefX: (dome[0] + dome[1]) / 2,
  };
}

/** Door seams and window pillars are too narrow to be found between slices, so they get slices of their own. */
function edgeSlices(spec: CarSpec): number[] {
  const pillar = pillarBand(spec);
  // Each cut gets a slice on either side of it: a seam at z = 0.5 gives stations -0.502 and
  // -0.498.
  const seams = seamCuts(spec, doorCuts(spec)).flatMap((z) => [-z - SEAM_HALF_M, -z + SEAM_HALF_M]);
  // A leaning pillar crosses a range of stations, so a single slice could not follow its edge.
  const upright = (spec.pillars ?? []).filter(({ lean }) => !lean).map(({ x }) => x);
  return [...seams, ...upright, pillar.x - pillar.w / 2, pillar.x + pillar.w / 2];
}

/**
 * Only `density` and its quality are read here, not `tier`, so plans of one model that differ in
 * tier alone loft the same shell. The arches hold z, and are negated where stations are wanted.
 */
export function shellSpecOf(plan: BodyPlan): ShellSpec {
  const { spec, measures, quality } = plan;
  const { body, cabin, boxy, clearance, cabinWidth, roofRatio, noseFace, fenderRamp, rearSail, section = {} } = spec;
  const [front, rear] = measures.arches;
  return {
    body,
    cabin,
    boxy,
    clearance,
    cabinWidth,
    roofRatio,
    noseFace,
    fenderRamp,
    rearSail,
    width: spec.tubWidth ?? spec.width,
    slices: quality.slices,
    ringDetail: quality.ring,
    extraSlices: edgeSlices(spec),
    fullEnds: spec.fullEnds && plan.density !== 'micro',
    shoulder: section.shoulder ?? (boxy ? undefined : CURVED_SECTION.shoulder),
    rollover: section.roll ?? (boxy ? undefined : CURVED_SECTION.roll),
    tuck: section.tuck,
    crown: section.crown,
    roofEdge: section.roofEdge,
    sectionAt: section.curve,
    endTuck: endTuck(spec),
    crownAt: fenderCrown(spec, measures),
    floorAt: floorProfile(spec, -front.z, -rear.z, front.r, rear.r),
    plan: planView(plan),
    archAt: archTops(spec, measures),
    ...hoodBump(spec),
  };
}
