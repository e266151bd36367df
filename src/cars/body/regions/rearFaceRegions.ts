/** The pressed details of a tail that are not lamps: the plate's pocket, the lower valance and the boot lid. */
import type { RegionSpec, Slab, SurfaceField } from '@/cars/body/panelSplitter';
import { UNREFINED } from '@/cars/body/split/channels';
import type { CarTier } from '@/cars/build/builtCar';
import { bumperLines, type CarSpec, cabinSpan, type ExhaustTip, SPEC_DEFAULTS } from '@/cars/catalogue/CarSpec';
import { SideProfile } from '@/cars/geometry/SideProfile';
import type { CarEnd } from './carEnds';
import { hasModernRear, rearOpenings } from './faceOpenings';
import { bodyRelief, roundRectDistance } from './surfaceFields';

export const PLATE_POCKET = { w: 0.6, h: 0.2, corner: 0.03, depth: 0.04, wallM: 0.006, detail: 0.02 } as const;
/** The plate's usual height over the underside, the area round it that a pipe takes from it, and where it goes then. */
const PLATE = { aboveFloorM: 0.36, halfWidthM: 0.3, halfHeightM: 0.08, fromPipeM: 0.1, lowestM: 0.1 } as const;
/** Heights of its upper edge are over the underside. */
const VALANCE = {
  usualM: 0.15,
  lowestM: 0.12,
  highestM: 0.3,
  worthwhileM: 0.1,
  overOpeningsM: 0.025,
  underSeamM: 0.14,
  widthShare: 0.44,
  reachM: 0.09,
  relief: { depth: -0.05, axis: 'z', width: 0.014, steps: 2, vn: true },
} as const;
const LID = { behindCabinM: 0.06, endDropM: 0.05, shortestDeckM: 0.28, stepM: 0.01 } as const;
const LID_LIP = {
  lengthM: 0.11,
  widthShare: 0.4,
  reachM: 0.12,
  minNy: 0.55,
  /** The lip dies away slowly as the lid turns down, or the paint would crack above the lamps. */
  metresPerNy: 0.11,
  relief: { depth: 0.024, axis: 'y', width: 0.045, steps: 2, vn: true },
} as const;
const LID_SEAM = { halfM: 0.003, usualShare: 0.36, narrowestShare: 0.22, widestShare: 0.45, fromLampM: 0.03 } as const;

export interface RearFace {
  spec: CarSpec;
  tier: CarTier;
  tail: CarEnd;
  /** All the tail lamps as one field. */
  lamps: SurfaceField;
}

interface BootLid {
  /** Height of the deck just behind the cabin. */
  deckY: number;
  endZ: number;
  /** False on a hatchback, whose tail drops straight from the glass. */
  hasDeck: boolean;
}

/** The first of these pipes that comes out where the plate would hang. */
export function pipeAtPlate(spec: CarSpec, pipes: readonly ExhaustTip[] = spec.pipes): ExhaustTip | undefined {
  const plateY = spec.clearance + PLATE.aboveFloorM;
  return pipes.find(
    ({ x, y, r, side }) => !side && Math.abs(x) < PLATE.halfWidthM + r && Math.abs(y - plateY) < PLATE.halfHeightM + r,
  );
}

/** Height of the rear plate on a car without bumper bars. */
export function plainPlateY(spec: CarSpec, pipe = pipeAtPlate(spec)): number {
  if (pipe) return Math.max(spec.clearance + PLATE.lowestM, pipe.y - pipe.r - PLATE.fromPipeM);
  return spec.plateY ?? spec.clearance + PLATE.aboveFloorM;
}

function tailZOf(spec: CarSpec): number {
  return -Math.min(...spec.body.map(([station]) => station));
}

function platePocket({ spec, tail }: RearFace): RegionSpec {
  const { w, h, corner, depth, wallM, detail } = PLATE_POCKET;
  const plateY = plainPlateY(spec);
  const field = tail.limit(({ x, y }) => roundRectDistance(x, y - plateY, w, h, corner));
  return bodyRelief(field, { depth: -depth, axis: 'z', width: wallM }, detail);
}

function valance({ spec, tier, tail }: RearFace): RegionSpec[] {
  const floor = spec.clearance;
  const openings = rearOpenings(spec, tier === 'low').map(({ y, h }) => ({ bottom: y - h / 2, top: y + h / 2 }));
  const overOpenings = Math.max(...openings.map(({ top }) => top + VALANCE.overOpeningsM), floor + VALANCE.lowestM);
  const line = Math.min(
    openings.length > 0 ? overOpenings : floor + VALANCE.usualM,
    bumperLines(spec).rear - VALANCE.underSeamM,
    floor + VALANCE.highestM,
  );
  const crossed = openings.some(({ bottom, top }) => bottom < line && top > line - 0.005);
  if (crossed || line <= floor + VALANCE.worthwhileM) return [];
  const fromZ = tailZOf(spec) - VALANCE.reachM;
  const field = tail.limit(({ x, y, z }) =>
    Math.min(line - y, VALANCE.widthShare * spec.width - Math.abs(x), z - fromZ),
  );
  return [{ key: 'valance', field, mat: 'trimGloss', detail: UNREFINED, relief: VALANCE.relief }];
}

function bootLidOf(spec: CarSpec): BootLid {
  const profile = new SideProfile(spec.body, spec.boxy);
  const cabinRear = cabinSpan(spec).rear;
  const tailStation = -tailZOf(spec);
  let end = cabinRear - LID.behindCabinM;
  const deckY = profile.topY(end);
  while (end - LID.stepM > tailStation && profile.topY(end - LID.stepM) >= deckY - LID.endDropM) end -= LID.stepM;
  return { deckY, endZ: -end, hasDeck: cabinRear - end > LID.shortestDeckM };
}

/** How far the boot lid's rear edge is pressed up out of the shell; 0 on a car without that lip. */
export function lidLipHeight(spec: CarSpec, tier: CarTier): number {
  const flatLid = spec.boxy || spec.bed || spec.pods || spec.extras.includes('engineSlats') || tier === 'low';
  return flatLid || !bootLidOf(spec).hasDeck ? 0 : LID_LIP.relief.depth;
}

function lidLip({ spec, tier }: RearFace, { deckY, endZ }: BootLid): RegionSpec {
  const { lengthM, widthShare, reachM, minNy, metresPerNy, relief } = LID_LIP;
  const field: SurfaceField = ({ x, y, z, ny }) =>
    Math.min((ny - minNy) * metresPerNy, z - endZ + lengthM, widthShare * spec.width - Math.abs(x), y - deckY + reachM);
  return bodyRelief(field, relief, tier === 'high' ? 0.03 : 0.05);
}

/** The lid's side seams run just inside the tail lamps. */
function lidHalfWidth({ spec, lamps }: RearFace): number {
  const atLampHeight = { y: spec.tail.at(0)?.y ?? SPEC_DEFAULTS.tailLineY, z: tailZOf(spec), nx: 0, ny: 0, nz: 1 };
  for (let x = 0.12; x < LID_SEAM.widestShare * spec.width; x += LID.stepM) {
    if (lamps({ ...atLampHeight, x }) <= -LID_SEAM.fromLampM) continue;
    return Math.max(LID_SEAM.narrowestShare * spec.width, x - LID_SEAM.fromLampM);
  }
  return LID_SEAM.usualShare * spec.width;
}

function lidSeams(face: RearFace, { deckY, endZ, hasDeck }: BootLid): RegionSpec[] {
  const { spec } = face;
  const half = lidHalfWidth(face);
  const frontZ = hasDeck ? 0.07 - cabinSpan(spec).rear : endZ - 0.02;
  const bottom = bumperLines(spec).rear + 0.025;
  const top = hasDeck ? deckY + 0.08 : spec.cabin[0][1] - 0.03;
  const seam = (axis: Slab[0], at: number, slabIn: Slab, field: SurfaceField): RegionSpec => {
    const slab = [axis, at - LID_SEAM.halfM, at + LID_SEAM.halfM] as const;
    return { key: 'seam', field, mat: 'seam', detail: UNREFINED, slab, slabIn };
  };
  const lengthwise: SurfaceField = ({ y, z }) => Math.min(z - frontZ, y - bottom, top - y);
  const across: SurfaceField = ({ x, y, ny }) => Math.min(ny - 0.3, half - Math.abs(x), y - deckY + 0.1);
  return [
    ...(hasDeck ? [seam('z', frontZ, ['y', deckY - 0.12, Infinity], across)] : []),
    ...[-half, half].map((x) => seam('x', x, ['z', frontZ - 0.02, Infinity], lengthwise)),
  ];
}

export function rearFaceRegions(face: RearFace): RegionSpec[] {
  const { spec, tier } = face;
  if (spec.pods) return [];
  const clean = !spec.chromeTrim && !spec.bumpers;
  const regions = spec.bumpers ? [] : [platePocket(face)];
  if (clean && hasModernRear(spec)) regions.push(...valance(face));
  if (spec.bed || tier === 'low') return regions;
  const lid = bootLidOf(spec);
  if (lidLipHeight(spec, tier) > 0) regions.push(lidLip(face, lid));
  if (clean && tier === 'high') regions.push(...lidSeams(face, lid));
  return regions;
}
