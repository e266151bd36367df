/**
 * A car has no separate lamps or grilles: they are regions of its shell. This turns a model's two faces into the
 * ordered list of those regions, in which the earlier wins where two overlap.
 */
import { getOrMake } from '@/base/collections/getOrMake';
import { smoothstep } from '@/base/maths';
import type { RegionSpec, Relief, SurfaceField } from '@/cars/body/panelSplitter';
import { UNREFINED } from '@/cars/body/split/channels';
import { AS_IS } from '@/cars/build/asIsModels';
import type { CarTier } from '@/cars/build/builtCar';
import { bumperLines, type CarSpec, type LampElement } from '@/cars/catalogue/CarSpec';
import type { PanelFinish } from '@/cars/paint/panelMaterials';
import { type CarEnd, carEnd } from './carEnds';
import { frontOpeningRegions, frontOpenings, openingDistance, rearOpeningRegions, rearOpenings } from './faceOpenings';
import { isStroke, lampSize, splitHeadLamps } from './projectors';
import { rearFaceRegions } from './rearFaceRegions';
import { bodyRelief, LAMP_DEFAULTS, lampField, lengthOf, remembering, unionField } from './surfaceFields';

/** Edge lengths to which borders are refined, before the tier's factor. */
const DETAIL = { head: 0.015, bowl: 0.018, lamp: 0.02, finest: 0.006 } as const;
/**
 * How far the housing shows round the lamps. It is used as a negative threshold on their joined
 * field.
 */
const HOUSING_M = { head: 0.022, tail: 0.009 } as const;
/**
 * The ring's centre line runs `gap` outside the lamp. With r = 0.05 it is lit from 0.0555 to
 * 0.0665, which leaves 5.5 mm of housing between lamp and ring.
 */
const HALO = { gap: 0.011, halfWidth: 0.0055 } as const;
const SEAM_HALF_M = 0.003;
/** The bumper rises as a slope: a sharp step would tear the lamps and panels that reach down over it. */
const PROUD_BUMPER = { depth: 0.022, slopeM: 0.14, growM: 0.45 } as const;
const THIN_TAIL_M = 0.04;
/** The pair low in a modern rear bumper: shares of the car's width, then metres. */
const REFLECTOR = { across: 0.405, width: 0.08, aboveFloor: 0.2, height: 0.022 } as const;

/**
 * Negative depths sink into the body.
 */
const SUNK = {
  bowl: { depth: -0.006, axis: 'z', width: 0.006 },
  headLens: { depth: -0.012, axis: 'z', width: 0.008 },
  tailLens: { depth: -0.006, axis: 'z', width: 0.006 },
} as const satisfies Record<string, Relief>;

/** One car's faces at one quality. */
interface Faces {
  spec: CarSpec;
  nose: CarEnd;
  tail: CarEnd;
  fine: boolean;
  /**
   * Not the opposite of `fine`: at the middle tier both are false.
   */
  coarse: boolean;
  /** Thin and solid lit areas become regions of their own, each refined in its own way. */
  refine: boolean;
  /**
   * One field for each lamp object, found by identity, so that a lit area and its housing share
   * the work. A copied lamp gets a field of its own.
   */
  fieldOf(lamp: LampElement): SurfaceField;
}

/**
 * At the low tier this returns fresh copies, which `fieldOf` takes for new lamps. Call it once for
 * a face and pass the result on.
 */
function shownLamps({ coarse }: Faces, lamps: readonly LampElement[]): readonly LampElement[] {
  return coarse ? lamps.filter(({ fine }) => !fine).map((lamp) => ({ ...lamp, sidePts: undefined })) : lamps;
}

/** No region where nothing is drawn. */
function regionOver(
  end: CarEnd,
  fields: readonly SurfaceField[],
  region: Omit<RegionSpec, 'field'> & { mat: PanelFinish },
): RegionSpec[] {
  // `detail` stands before the spread so that a region can bring its own. The limit goes round the
  // union, so a threshold in `region` loosens the limit too.
  return fields.length > 0 ? [{ detail: DETAIL.lamp, ...region, field: end.limit(unionField(fields)) }] : [];
}

/**
 * Infinity for solid shapes keeps them from lowering the minimum in `litDetail`.
 */
function strokeWidth(lamp: LampElement): number {
  if (isStroke(lamp)) return lamp.w ?? (lamp.hollow ? LAMP_DEFAULTS.hollowW : LAMP_DEFAULTS.lineW);
  return lamp.shape === 'box' ? (lamp.h ?? LAMP_DEFAULTS.h) : Infinity;
}

/** At the highest quality the borders are refined down to the thinnest lamp. */
function litDetail({ fine }: Faces, lamps: readonly LampElement[], usual: number): number {
  // A stroke 0.012 wide brings a head lamp's 0.015 down to 0.012; one of 0.004 stops at the floor
  // of 0.006. Without lamps the usual value stands.
  return fine ? Math.max(DETAIL.finest, Math.min(usual, ...lamps.map(strokeWidth))) : usual;
}

/**
 * Bowls match the grille. Chrome anywhere wins; otherwise dark slats, which is also what an
 * opening with slats but no `slat` counts as, give dark chrome.
 */
function bowlFinish({ spec, coarse }: Faces): PanelFinish {
  const openings = frontOpenings(spec, coarse);
  if (spec.chromeTrim || openings.some(({ frame, slat }) => frame === 'chrome' || slat === 'chrome')) {
    return 'chrome';
  }
  return openings.some(({ slats, slat = 'dark' }) => slats && slat === 'dark') ? 'darkChrome' : 'lensHousing';
}

function litHeadRegions(faces: Faces, lamps: readonly LampElement[]): RegionSpec[] {
  const { nose, fieldOf } = faces;
  const head = { key: 'head', mat: 'headLamp', detail: litDetail(faces, lamps, DETAIL.head) } as const;
  // Below the highest quality a lamp is lit as a whole, with no bowls.
  if (!faces.fine) return regionOver(nose, lamps.map(fieldOf), { ...head, thin: lamps.some(isStroke) });
  // Cores come before bowls, so a bowl shows only where no core has claimed the surface. Without
  // `refine` the solid cores join the thin ones in one region.
  const { thin, solid, solidMin, bowls } = splitHeadLamps(lamps, fieldOf);
  return [
    ...regionOver(nose, faces.refine ? thin : [...thin, ...solid], { ...head, thin: true }),
    ...regionOver(nose, faces.refine ? solid : [], { ...head, minSize: solidMin / 2 }),
    ...regionOver(nose, bowls, { key: 'headBowl', mat: bowlFinish(faces), detail: DETAIL.bowl, relief: SUNK.bowl }),
  ];
}

function haloField(lamp: LampElement): SurfaceField {
  const radius = (lamp.r ?? LAMP_DEFAULTS.r) + HALO.gap;
  return ({ x, y }) => HALO.halfWidth - Math.abs(lengthOf(Math.abs(x) - Math.abs(lamp.x), y - lamp.y) - radius);
}

/**
 * The order does the cutting. The housing covers all the lamps and a margin of 2.2 cm, but comes
 * last, so it keeps just what lamps, rings, ambers and lenses have left over. Moved forward, it
 * would black them out.
 */
function headRegions(faces: Faces): RegionSpec[] {
  const { spec, nose, fieldOf } = faces;
  const lamps = shownLamps(faces, spec.head);
  const lit = lamps.filter(({ lens }) => !lens);
  const lenses = lamps.filter(({ lens }) => lens).map(fieldOf);
  const amber = (spec.amber ?? []).map(fieldOf);
  const halos = lit.filter(({ shape, ring }) => shape === 'round' && ring).map(haloField);
  return [
    ...litHeadRegions(faces, lit),
    ...regionOver(nose, halos, { key: 'headRing', mat: 'headLamp' }),
    ...regionOver(nose, amber, { key: 'amber', mat: 'amber' }),
    ...regionOver(nose, lenses, { key: 'headLens', mat: 'lensHousing', relief: SUNK.headLens }),
    ...regionOver(nose, [...lamps.map(fieldOf), ...amber], {
      key: 'headHousing',
      mat: spec.chromeTrim ? 'chrome' : 'lensHousing',
      threshold: -HOUSING_M.head,
    }),
  ];
}

function litTailRegions(faces: Faces, lamps: readonly LampElement[]): RegionSpec[] {
  const { tail, fieldOf } = faces;
  const lit = { key: 'tail', mat: 'tailLamp', detail: litDetail(faces, lamps, DETAIL.lamp) } as const;
  // A lamp without `h` counts as solid here, unless it is a stroke.
  const thin = lamps.filter((lamp) => isStroke(lamp) || (lamp.h ?? Infinity) < THIN_TAIL_M);
  const solid = lamps.filter((lamp) => !thin.includes(lamp));
  if (!faces.fine || !faces.refine || thin.length === 0) {
    return regionOver(tail, lamps.map(fieldOf), { ...lit, thin: thin.length > 0 });
  }
  return [
    ...regionOver(tail, thin.map(fieldOf), { ...lit, thin: true }),
    ...regionOver(tail, solid.map(fieldOf), { ...lit, minSize: Math.min(...solid.map(lampSize)) / 2 }),
  ];
}

/** Bumpers formed in the body, rather than bolted on. */
function hasMouldedBumpers(spec: CarSpec): boolean {
  return !spec.chromeTrim && !spec.bumpers && !spec.pods;
}

/** The reflectors are left out where a lamp or an opening has their place. */
function reflectorRegions({ spec, coarse, tail }: Faces): RegionSpec[] {
  // At width 1.8 and clearance 0.12 the pair is centred on x = ±0.729, y = 0.32, and each is 0.144
  // wide.
  const centreX = REFLECTOR.across * spec.width;
  const centreY = spec.clearance + REFLECTOR.aboveFloor;
  // More than −0.04 means inside an opening or less than 4 cm from it. Both sides are tried, since
  // an opening need not be mirrored.
  const nearOpening = rearOpenings(spec, coarse).some((opening) =>
    [centreX, -centreX].some((x) => openingDistance(opening, x, centreY) > -0.04),
  );
  // The lamp's full height is taken off its centre, not half, which leaves some room below it.
  // With clearance 0.12, a lamp at y = 0.5 with h = 0.12 gives 0.38, under the limit of 0.40, and
  // rules the reflectors out.
  const lowLamp = spec.tail.some(({ y, h, r = LAMP_DEFAULTS.hollowR }) => y - (h ?? 2 * r) < spec.clearance + 0.28);
  if (coarse || !hasMouldedBumpers(spec) || nearOpening || lowLamp) return [];
  const halfWidth = (REFLECTOR.width * spec.width) / 2;
  // The field bounds the width alone; the height comes from `slab`.
  return regionOver(tail, [({ x }) => halfWidth - Math.abs(Math.abs(x) - centreX)], {
    key: 'tailLens',
    mat: 'tailLens',
    detail: UNREFINED,
    slab: ['y', centreY - REFLECTOR.height / 2, centreY + REFLECTOR.height / 2],
    slabIn: tail.slabIn,
  });
}

function tailRegions(faces: Faces): RegionSpec[] {
  const { spec, tail, fieldOf } = faces;
  const lamps = shownLamps(faces, spec.tail);
  const dim = lamps.filter((lamp) => lamp.dim && !lamp.lens).map(fieldOf);
  const lenses = lamps.filter(({ lens }) => lens).map(fieldOf);
  // The zeros only let `panel` be defined on a car without one. Such a car gets no panel region,
  // as the list handed over below is empty.
  const [panelY, panelHeight] = spec.tailPanel ?? [0, 0];
  const panel: SurfaceField = ({ x, y }) =>
    Math.min(panelHeight / 2 - Math.abs(y - panelY), 0.43 * spec.width - Math.abs(x));
  // Lit areas win over dim ones, and both over lenses. A lamp marked as both `lens` and `dim` is
  // treated as a lens. Reflectors share the key of the lenses and appear only on cars that have
  // some. The panel is last and fills in behind the housings.
  return [
    ...litTailRegions(
      faces,
      lamps.filter((lamp) => !lamp.lens && !lamp.dim),
    ),
    ...regionOver(tail, dim, { key: 'tailDim', mat: 'dimLamp' }),
    ...regionOver(tail, lenses, {
      key: 'tailLens',
      mat: 'tailLens',
      relief: faces.coarse ? undefined : SUNK.tailLens,
    }),
    ...(lenses.length > 0 ? reflectorRegions(faces) : []),
    ...regionOver(tail, lamps.map(fieldOf), {
      key: 'tailHousing',
      mat: 'lensHousing',
      threshold: -HOUSING_M.tail,
    }),
    ...regionOver(tail, spec.tailPanel ? [panel] : [], { key: 'tailPanel', mat: 'trimGloss' }),
  ];
}

/**
 * The field gives the line its width and the slab its height, 12 mm unless the car says otherwise.
 */
function accentRegions({ spec, nose }: Faces): RegionSpec[] {
  if (!spec.accentLine) return [];
  const { y, w, h = 0.012, chrome } = spec.accentLine;
  return regionOver(nose, [({ x }) => w / 2 - Math.abs(x)], {
    key: chrome ? 'accentChrome' : 'accentRed',
    mat: chrome ? 'chrome' : 'redLine',
    detail: UNREFINED,
    slab: ['y', y - h / 2, y + h / 2],
    slabIn: nose.slabIn,
  });
}

/** The black strip along the bottom of a bumper. A slab, since it is narrower than the rows of the shell. */
function lowerLip(key: string, end: CarEnd, top: number, halfWidth: number): RegionSpec {
  // The slab starts at 0, yet the strip does not: the limit of the end holds it 2 cm above the
  // underside. With clearance 0.12 the rear strip runs from 0.14 to 0.195.
  const field = end.limit(({ x }) => halfWidth - Math.abs(x));
  return { key, field, mat: 'trimGloss', detail: UNREFINED, slab: ['y', 0, top], slabIn: end.slabIn };
}

/**
 * The constant field leaves the sideways extent to the limit alone: the seam runs round the corner
 * until the surface turns too far from its end or the wheel is near.
 */
function bumperSeam(end: CarEnd, y: number): RegionSpec {
  const slab = ['y', y - SEAM_HALF_M, y + SEAM_HALF_M] as const;
  return { key: 'seam', field: end.limit(() => 1), mat: 'seam', detail: UNREFINED, slab, slabIn: end.slabIn };
}

/** A muscle car's rear bumper stands proud below its seam, growing out of the side behind the wheel. */
function proudBumper({ startZ }: CarEnd, seamY: number): RegionSpec {
  const { depth, slopeM, growM } = PROUD_BUMPER;
  // Zero at `startZ` and at the seam, and at most `slopeM`, which is reached 0.14 below the seam
  // and 0.45 behind `startZ`. As the smoothstep is zero further forward, no limit of the end is
  // needed. It relies on z growing towards the tail, so it suits the rear only.
  const field: SurfaceField = ({ y, z }) => Math.min(seamY - y, slopeM * smoothstep(startZ, startZ + growM, z));
  return bodyRelief(field, { depth, axis: 'z', width: slopeM, steps: 2, vn: true }, DETAIL.lamp);
}

function bumperRegions({ spec, nose, tail, fine }: Faces): RegionSpec[] {
  if (!hasMouldedBumpers(spec)) return [];
  const { clearance, width } = spec;
  const lines = bumperLines(spec);
  const regions = [
    lowerLip('valance', tail, clearance + 0.075, 0.47 * width),
    lowerLip('chin', nose, clearance + 0.04, 0.45 * width),
  ];
  // A line too close to the underside gets no seam; the rear one needs more height than the front.
  if (fine && lines.rear > clearance + 0.5) {
    if (AS_IS.has(spec.id)) regions.push(proudBumper(tail, lines.rear));
    regions.push(bumperSeam(tail, lines.rear));
  }
  if (fine && lines.front > clearance + 0.3) regions.push(bumperSeam(nose, lines.front));
  return regions;
}

/**
 * `frontZ` and `rearZ` are the z of the axles, the front one negative. Without a tier the middle
 * quality is used.
 */
export function lampRegions(
  spec: CarSpec,
  frontZ: number,
  rearZ: number,
  tier: CarTier = 'mid',
  refine = true,
): RegionSpec[] {
  // Made anew for each call, so remembered fields are shared within one car's list but not between
  // cars or tiers.
  const fields = new Map<LampElement, SurfaceField>();
  const faces: Faces = {
    spec,
    nose: carEnd(spec, frontZ, -1),
    tail: carEnd(spec, rearZ, 1),
    fine: tier === 'high',
    coarse: tier === 'low',
    refine,
    fieldOf(lamp) {
      return getOrMake(fields, lamp, () => remembering((point) => lampField(lamp, point)));
    },
  };
  // The order is part of the result: lamps come before the openings of their face, and openings
  // before bumpers, so a grille that reaches under a lamp does not eat into it.
  return [
    ...headRegions(faces),
    ...tailRegions(faces),
    ...frontOpeningRegions(spec, faces.nose, faces.coarse),
    ...accentRegions(faces),
    ...rearOpeningRegions(spec, faces.tail, faces.coarse),
    ...bumperRegions(faces),
    ...rearFaceRegions({ spec, tier, tail: faces.tail, lamps: unionField(spec.tail.map(faces.fieldOf)) }),
  ];
}
