/** The grilles, intakes and diffusers of a car's two faces: the ready-made fronts, and the regions that sink them in. */
import type { RegionSpec, SurfaceField } from '@/cars/body/panelSplitter';
import { type CarSpec, type FaceElement, type FrontStyle, type Outline, SPEC_DEFAULTS } from '@/cars/catalogue/CarSpec';
import type { CarEnd } from './carEnds';
import { polygonDistance, remembering, roundRectDistance, unionField } from './surfaceFields';

/**
 * Lengths are in metres. An opening's own `r` takes the place of `corner`, and `frameM` is how far
 * a frame reaches out from the opening's edge.
 */
const OPENING = { corner: 0.02, detail: 0.02, wallM: 0.01, rearDepth: 0.07, frameM: 0.02, frameRise: 0.006 } as const;

/** An opening whose slats are built as pieces of their own, once the body can be probed. */
export interface SlattedOpening extends FaceElement {
  readonly slats: number;
  readonly rear?: boolean;
}

/** What a ready-made front is fitted to. */
interface FrontMeasures {
  /** The clearance. */
  c: number;
  width: number;
  grille: NonNullable<CarSpec['grille']>;
}

/** An outline whose heights are counted from the car's underside. */
function above(c: number, points: Outline): Outline {
  // Only y moves: with c = 0.12 the point [0.48, 0.12] becomes [0.48, 0.24].
  return points.map(([x, y]) => [x, c + y]);
}

const gloss = { frame: 'gloss' } as const;
/**
 * Mirrored pieces are drawn for positive x alone, and `openingDistance` folds the other side on to
 * them. A polygon used with this must therefore stay on the positive side.
 */
const glossPair = { frame: 'gloss', mirror: true } as const;
const chromeKidneys = { r: 0.05, frame: 'chrome', mirror: true, vertical: true } as const;

// biome-ignore format: one opening a line
const FRONT_STYLES: Record<FrontStyle, (measures: FrontMeasures) => FaceElement[]> = {
  // The chrome slats reach beyond the grille: `bowlFinish` in lampRegions.ts looks for them and
  // then makes the headlamp bowls chrome too.
  default: ({ c, width }) => [
    { x: 0, y: c + 0.22, w: 0.62 * width, h: 0.18, r: 0.03, slats: 7, vertical: true, slat: 'chrome' },
  ],
  kidneyTall: ({ c }) => [
    { x: 0.19, y: c + 0.38, w: 0.33, h: 0.46, r: 0.07, ...glossPair, slats: 9 },
    { x: 0.67, y: c + 0.2, w: 0.3, h: 0.22, r: 0.04, ...glossPair, slats: 3 },
    { x: 0, y: c + 0.1, w: 0.55, h: 0.06 },
  ],
  kidney: ({ c }) => [
    { x: 0.165, y: 0.62, w: 0.27, h: 0.16, ...chromeKidneys, slats: 8 },
    { x: 0, y: c + 0.2, w: 0.62, h: 0.16, r: 0.03, ...gloss },
    { x: 0.62, y: c + 0.18, w: 0.28, h: 0.14, r: 0.03, ...glossPair },
  ],
  // Where a piece has a `poly`, `openingDistance` reads the polygon alone, so changing x, y, w or
  // h does not move the recess or its frame.
  kidneyM: ({ c }) => [
    { x: 0.17, y: 0.6, w: 0.28, h: 0.17, ...chromeKidneys, slats: 7 },
    { x: 0, y: c + 0.2, w: 0.5, h: 0.13, r: 0.03, ...gloss, slats: 2 },
    { x: 0.64, y: c + 0.22, w: 0.3, h: 0.22, ...glossPair, slats: 3,
      poly: above(c, [[0.48, 0.12], [0.82, 0.12], [0.84, 0.34], [0.52, 0.3]]) },
  ],
  sideSlats: ({ c }) => [
    { x: 0.58, y: c + 0.22, w: 0.42, h: 0.2, r: 0.04, ...glossPair, slats: 7, vertical: true, slat: 'gloss' },
    { x: 0, y: c + 0.17, w: 0.48, h: 0.07, ...gloss },
  ],
  superIntake: ({ c, width }) => [
    { x: 0, y: c + 0.19, w: 0.66 * width, h: 0.15, r: 0.03, ...gloss, slats: 3 },
    { x: 0.82, y: c + 0.28, w: 0.14, h: 0.14, r: 0.03, ...glossPair },
  ],
  // The last two share one box and sink in as one recess. Two entries are needed because each
  // holds slats of one direction, and only the first of the pair brings the frame.
  honeycomb: ({ c }) => [
    { x: 0, y: 0.79, w: 0.6, h: 0.07, ...gloss, slats: 1 },
    { x: 0, y: c + 0.24, w: 1, h: 0.26, r: 0.05, ...gloss, slats: 3 },
    { x: 0, y: c + 0.24, w: 1, h: 0.26, r: 0.05, slats: 9, vertical: true },
  ],
  chrome: ({ c, width, grille }) => [
    { x: 0, ...grille, r: 0.01, frame: 'chrome', slat: 'chrome' },
    { x: 0, y: c + 0.16, w: 0.5 * width, h: 0.06, r: 0.01 },
  ],
  gti: ({ c, width, grille }) => [
    { x: 0, ...grille, r: 0.01, ...gloss, slat: 'gloss' },
    { x: 0, y: c + 0.18, w: 0.56 * width, h: 0.08 },
  ],
  supra: ({ c }) => [
    { x: 0, y: c + 0.2, w: 0.74, h: 0.17, r: 0.07, ...gloss, slats: 1 },
    { x: 0.66, y: c + 0.2, w: 0.2, h: 0.1, r: 0.04, ...glossPair },
  ],
  r34: ({ c }) => [
    { x: 0, y: 0.62, w: 0.46, h: 0.07, r: 0.015, ...gloss, slats: 2 },
    { x: 0, y: c + 0.24, w: 0.9, h: 0.2, ...gloss, slats: 3,
      poly: above(c, [[-0.46, 0.14], [0.46, 0.14], [0.38, 0.34], [-0.38, 0.34]]) },
    { x: 0.68, y: c + 0.2, w: 0.16, h: 0.12, r: 0.03, ...glossPair },
  ],
  // This polygon does not go through `above`: its heights are absolute and stay put when the
  // clearance changes, unlike the lower intake.
  mustang: ({ c }) => [
    { x: 0, y: 0.58, w: 0.9, h: 0.28, ...gloss, slats: 4,
      poly: [[-0.36, 0.45], [0.36, 0.45], [0.46, 0.57], [0.41, 0.71], [-0.41, 0.71], [-0.46, 0.57]] },
    { x: 0, y: c + 0.14, w: 0.8, h: 0.08 },
  ],
  gt3: ({ c }) => [
    { x: 0, y: c + 0.2, w: 0.5, h: 0.14, r: 0.04, ...gloss, slats: 2 },
    { x: 0.62, y: c + 0.21, w: 0.36, h: 0.2, ...glossPair, slats: 3,
      poly: above(c, [[0.44, 0.12], [0.8, 0.12], [0.84, 0.3], [0.46, 0.28]]) },
  ],
  huracan: ({ c }) => [
    { x: 0.6, y: c + 0.2, w: 0.4, h: 0.22, ...glossPair, slats: 3, vertical: true,
      poly: above(c, [[0.38, 0.1], [0.84, 0.12], [0.82, 0.33], [0.6, 0.3], [0.44, 0.22]]) },
    { x: 0, y: c + 0.14, w: 0.56, h: 0.06, ...gloss },
  ],
};

/**
 * The red line hangs from the same measures as the grille, so both must come from here. A car 1.8
 * wide without a grille of its own gets one 0.9 wide, from 0.59 to 0.73 in height.
 */
function mainGrille(spec: CarSpec): FrontMeasures['grille'] {
  return spec.grille ?? { w: 0.5 * spec.width, h: 0.14, y: 0.66, slats: 3 };
}

/**
 * A drawn `face` replaces the ready-made front even when it is an empty list, which leaves the
 * nose without openings. The ready-made pieces are built anew on each call, so they cannot be
 * matched by identity.
 */
export function frontOpenings(spec: CarSpec, coarse: boolean): readonly FaceElement[] {
  if (spec.face) return spec.face.filter(({ fine }) => !(coarse && fine));
  return FRONT_STYLES[spec.front ?? 'default']({ c: spec.clearance, width: spec.width, grille: mainGrille(spec) });
}

/** Whether the tail ends in a diffuser; classic and square-cut cars have none unless they say so. */
export function hasModernRear(spec: CarSpec): boolean {
  // `diffuser: false` counts as an answer, since `??` falls through only on null or undefined.
  return spec.diffuser ?? !(spec.chromeTrim || spec.boxy || spec.front === 'gti' || spec.front === 'chrome');
}

/**
 * A drawn rear face is taken before the diffuser is asked about, so a classic car can have one
 * too. At width 1.8 the ready-made trapezoid narrows from ±0.576 at the bottom to ±0.522 at the
 * top.
 */
export function rearOpenings(spec: CarSpec, coarse: boolean): readonly FaceElement[] {
  if (spec.rearFace) return spec.rearFace.filter(({ fine }) => !(coarse && fine));
  if (!hasModernRear(spec)) return [];
  const { clearance: c, width } = spec;
  const poly = above(c, [
    [-0.32 * width, 0.035],
    [0.32 * width, 0.035],
    [0.29 * width, 0.14],
    [-0.29 * width, 0.14],
  ]);
  return [{ x: 0, y: c + 0.09, w: 0.6 * width, h: 0.1, poly, slats: 5, vertical: true }];
}

export function slattedOpenings(spec: CarSpec, coarse: boolean): SlattedOpening[] {
  // Openings without slats, or with 0, drop out. Setting `slats` again after the test is what
  // makes it a plain number for the type.
  const slatted = (openings: readonly FaceElement[], rear: boolean) =>
    openings.flatMap((opening) => (opening.slats ? [{ ...opening, slats: opening.slats, rear }] : []));
  return [...slatted(frontOpenings(spec, coarse), false), ...slatted(rearOpenings(spec, coarse), true)];
}

/**
 * Positive inside and negative outside, so a caller can widen an opening by comparing with a
 * negative number. The place along the car plays no part: until `CarEnd.limit` confines it, a
 * drawing holds for both ends.
 */
export function openingDistance(opening: FaceElement, signedX: number, y: number): number {
  const x = opening.mirror ? Math.abs(signedX) : signedX;
  if (opening.poly) return polygonDistance(opening.poly, x, y);
  return roundRectDistance(x - opening.x, y - opening.y, opening.w, opening.h, opening.r ?? OPENING.corner);
}

function openingField(opening: FaceElement): SurfaceField {
  return remembering(({ x, y }) => openingDistance(opening, x, y));
}

/**
 * `depth` comes in positive and is negated here, because a relief below zero sinks.
 */
function recess(field: SurfaceField, depth: number): RegionSpec {
  const relief = { depth: -depth, axis: 'z', width: OPENING.wallM } as const;
  return { key: 'grille', field, mat: 'grille', detail: OPENING.detail, relief };
}

/** The hot hatch's red line, under its grille and both lamps. */
function redLineRegion(spec: CarSpec, nose: CarEnd): RegionSpec {
  const grille = mainGrille(spec);
  // With the fallback grille this is 0.66 − 0.07 − 0.03 = 0.56. The line is only 0.014 high, hence
  // a finer `detail` than the openings have.
  const lineY = grille.y - grille.h / 2 - 0.03;
  const field = nose.limit(({ x, y }) => roundRectDistance(x, y - lineY, grille.w + 0.9, 0.014, 0.004));
  return { key: 'redLine', field, mat: 'redLine', detail: 0.006 };
}

/** One recess for each depth in use, then the raised frames round them. */
export function frontOpeningRegions(spec: CarSpec, nose: CarEnd, coarse: boolean): RegionSpec[] {
  const grilleDepth = spec.grilleDepth ?? SPEC_DEFAULTS.grilleDepth;
  const openings = frontOpenings(spec, coarse).map((opening) => ({
    field: openingField(opening),
    frame: opening.frame,
    depth: coarse ? grilleDepth : (opening.depth ?? grilleDepth),
  }));
  const unionOf = (some: typeof openings) => nose.limit(unionField(some.map(({ field }) => field)));

  // First in the list, so that the line wins over a recess or frame that it meets.
  const regions = !spec.face && spec.front === 'gti' ? [redLineRegion(spec, nose)] : [];
  // Openings are grouped by exactly equal depth. At the coarse tier they were all given the same
  // one, so a single recess remains; with no openings the loop adds nothing.
  for (const depth of new Set(openings.map((opening) => opening.depth))) {
    regions.push(recess(unionOf(openings.filter((opening) => opening.depth === depth)), depth));
  }
  // A frame's field is that of its openings, widened by 2 cm through the threshold. It has to
  // follow the recesses: they have claimed the holes already, so only the rim is left to the
  // frame. The threshold loosens the limits of the nose by the same 2 cm.
  for (const finish of ['chrome', 'gloss'] as const) {
    const framed = openings.filter(({ frame }) => frame === finish);
    if (framed.length === 0) continue;
    regions.push({
      key: `frame_${finish}`,
      field: unionOf(framed),
      threshold: -OPENING.frameM,
      mat: finish === 'chrome' ? 'chrome' : 'trimGloss',
      detail: OPENING.detail,
      relief: { depth: OPENING.frameRise, axis: 'z', width: OPENING.frameRise },
    });
  }
  return regions;
}

export function rearOpeningRegions(spec: CarSpec, tail: CarEnd, coarse: boolean): RegionSpec[] {
  // The rear openings share one recess of fixed depth, whatever their number.
  const fields = rearOpenings(spec, coarse).map(openingField);
  return fields.length > 0 ? [recess(tail.limit(unionField(fields)), OPENING.rearDepth)] : [];
}
