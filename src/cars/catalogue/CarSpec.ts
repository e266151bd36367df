/**
 * The shape record of one drivable model: plain, immutable data from which the builder lofts a car.
 *
 * Lengths are metres. A side-view point is [station, height], the station counted from the car's middle towards the
 * nose (in the scene the car faces −z, so z = −station). A face point is [offset from the centre line, height].
 */

export type Point2 = readonly [number, number];
export type Outline = readonly Point2[];

/** One lit, lens or dark area of a lamp group, drawn in front or rear view. */
export interface LampElement {
  readonly shape: 'poly' | 'round' | 'box' | 'line';
  /** Centre of a `round` or `box`; for `poly` and `line` only a reference point. */
  readonly x: number;
  readonly y: number;
  /** The polygon of a `poly`, the polyline of a `line`. */
  readonly pts?: Outline;
  readonly r?: number;
  /** Width of a `box`; stroke width of a `line` or a hollow `round`. */
  readonly w?: number;
  readonly h?: number;
  readonly hollow?: boolean;
  /** The cover over the group rather than a lit area. */
  readonly lens?: boolean;
  /** A tail segment that stays dark red. */
  readonly dim?: boolean;
  /** A round head lamp with a lit halo just outside it. */
  readonly ring?: boolean;
  /** A head lamp that is never split into projector bowls. */
  readonly plain?: boolean;
  /** Left out at low quality. */
  readonly fine?: boolean;
  /** Side-view outline that carries the lamp round the corner of the body. */
  readonly sidePts?: Outline;
  /** Lamps stand on both sides unless this is false. */
  readonly mirror?: boolean;
}

type SlatFinish = 'dark' | 'gloss' | 'chrome';

/** A grille, intake or diffuser opening, drawn in front or rear view. */
export interface FaceElement {
  readonly x: number;
  readonly y: number;
  readonly w: number;
  readonly h: number;
  /** Corner radius of the rounded box. */
  readonly r?: number;
  /** Replaces the rounded box. */
  readonly poly?: Outline;
  readonly frame?: 'chrome' | 'gloss';
  readonly slats?: number;
  readonly slat?: SlatFinish;
  readonly vertical?: boolean;
  /** Horizontal slats are cut to the polygon's span at their height. */
  readonly slatFit?: boolean;
  readonly depth?: number;
  /** Openings stand once unless this is true. */
  readonly mirror?: boolean;
  /** Left out at low quality. */
  readonly fine?: boolean;
}

/** The body's cross-section. Fractions are of the half-width. */
export interface BodySection {
  /** Radius of the rounding at the belt. */
  readonly shoulder?: number;
  /** Fraction lost towards the sill. */
  readonly tuck?: number;
  /** Fraction lost towards the shoulder (tumblehome). */
  readonly roll?: number;
  /** Drop of the deck from the centre line to its edge. */
  readonly crown?: number;
  readonly roofEdge?: number;
  /** Fraction tucked in at the lower corners of nose and tail. */
  readonly endTuck?: number;
  /** [height, half-width factor] pairs; replaces `tuck` and `roll`. */
  readonly curve?: Outline;
}

/** How the plan view narrows towards nose and tail. */
export interface PlanEnds {
  /** Half-width factors at the very ends. */
  readonly nose: number;
  readonly tail: number;
  /** Fraction of the half-length at which the narrowing starts. */
  readonly from?: number;
  readonly tailFrom?: number;
  /** Superelliptic ends instead: their lengths, their exponents and the smallest factor. */
  readonly round?: {
    readonly nose: number;
    readonly tail: number;
    readonly noseP?: number;
    readonly tailP?: number;
    readonly min?: number;
  };
}

/** The raised ring round each wheel arch. */
export interface ArchFlare {
  readonly front?: number;
  readonly rear?: number;
  readonly band?: number;
  /** The ring is black cladding. */
  readonly clad?: boolean;
}

/** Bolt-on bumper bars, for cars whose bumpers are not formed in the body. */
export interface BumperBars {
  /** `trim` is a black bar with a chrome strip. */
  readonly style: 'chrome' | 'black' | 'trim';
  readonly y: number;
  readonly h: number;
  readonly rearY?: number;
  readonly rearH?: number;
  /** Present: the bars follow the body this far round the corners. */
  readonly wrap?: number;
  /** Stand-off from the body. */
  readonly out?: number;
  readonly thick?: number;
  readonly strip?: 'chrome' | 'grey' | 'black';
  /** Lateral offsets of the over-riders. */
  readonly guards?: readonly number[];
  readonly painted?: boolean;
}

interface FenderPod {
  /** Side-view curve of the pod's top. */
  readonly pts: Outline;
  /** Lateral offsets of its two edges. */
  readonly inner: number;
  readonly outer: number;
  readonly h: number;
  readonly lamp?: {
    readonly kind: 'head' | 'tail';
    readonly lat: number;
    readonly px: number;
    readonly y: number;
    readonly r: number;
  };
}

/** Separate fenders along a narrow tub, with an optional running board between them. */
export interface FenderPods {
  readonly front: FenderPod;
  readonly rear: FenderPod;
  readonly board?: { readonly w: number; readonly y: number };
}

export interface ExhaustTip {
  /** Signed lateral offset; for a `side` exit the station, and the tip stands on both sides. */
  readonly x: number;
  readonly y: number;
  readonly r: number;
  readonly side?: boolean;
}

/** A bulge on the hood; with `taper` it narrows to that share of its width at the front. */
export type HoodDome = readonly [from: number, to: number, width: number, height: number, taper?: number];

/** A slatted vent in the hood: one on the centre line when `lateral` is 0, else a pair. */
export type HoodVent = readonly [station: number, lateral: number, length: number, width: number];

export interface SideVent {
  readonly pts: Outline;
  readonly depth?: number;
  /** False drops the gloss frame. */
  readonly frame?: boolean;
}

interface SideTrim {
  readonly pts: Outline;
  readonly w: number;
  readonly chrome?: boolean;
  /** Height of a raised rib instead of a flat strip. */
  readonly lift?: number;
}

interface CreaseLine {
  readonly pts: Outline;
  readonly depth?: number;
  /** Width over which the crease fades back into the side. */
  readonly fade?: number;
}

interface WindowPillar {
  /** Station of its centre at the belt. */
  readonly x: number;
  readonly w: number;
  /** Change of station per metre of height; positive leans the top forward. */
  readonly lean?: number;
}

interface CarBadge {
  readonly shape: 'round' | 'shield' | 'bowtie' | 'diamond';
  readonly at: 'grille' | 'trunk' | 'top' | 'fender';
  readonly inset?: number;
}

export type FrontStyle =
  | 'default'
  | 'kidney'
  | 'kidneyM'
  | 'kidneyTall'
  | 'sideSlats'
  | 'superIntake'
  | 'honeycomb'
  | 'chrome'
  | 'gti'
  | 'supra'
  | 'r34'
  | 'mustang'
  | 'gt3'
  | 'huracan';

type FactoryDecal = 'twoTone' | 'molding' | 'chromeRocker' | 'checker' | 'hoodStripes' | 'sideStripe';
type FactoryExtra = 'splitter' | 'engineSlats' | 'powerDome' | 'hoodVents' | 'hoodScoop' | 'sunroof';
type FactoryWing = 'none' | 'lip' | 'swan' | 'hoop' | 'pedestal' | 'duck' | 'roofLip' | 'lmp';

interface CarIdentity {
  readonly id: string;
  readonly name: string;
  /** One line under the name in the garage. */
  readonly style: string;
  /** The model's own colours, worn wherever it is shown without a player's look. */
  readonly signature?: { readonly paint?: string; readonly wheels?: string; readonly stance?: 'low' | 'stock' };
  /** A paint that the model wears in place of the look's, until the player repaints it. */
  readonly fixedPaint?: string;
  readonly livery?: string;
  readonly perf?: 'hyper';
}

interface CarChassis {
  readonly length: number;
  /** Over the wheel flares. */
  readonly width: number;
  /** Width of the shell, where the wheels and flares stand out of it. */
  readonly tubWidth?: number;
  /** Height of the underside. */
  readonly clearance: number;
  readonly wheelR: number;
  readonly wheelbase: number;
  /** Station of the midpoint between the axles. */
  readonly wheelShift: number;
  /** Air between tyre and arch. */
  readonly archGap?: number;
  readonly tireWidth?: number;
  readonly rim?: string;
  readonly spokes?: number;
  /** Null: no calipers unless the look picks a colour. Absent: the wheel kit's own. */
  readonly caliperHex?: number | null;
}

interface CarSilhouette {
  /** Upper outline without the greenhouse, from the rear bottom edge over the top to the front bottom edge. */
  readonly body: Outline;
  /** Square-cut: straight outlines and tight radii. */
  readonly boxy?: boolean;
  /** Greenhouse: base of the rear glass, rear end of the roof, …, front end of the roof, base of the windscreen. */
  readonly cabin: Outline;
  /** Width of the greenhouse's base as a fraction of the body's. */
  readonly cabinWidth: number;
  readonly roof: readonly [rear: number, front: number, height: number];
  /** Width of the roof as a fraction of the greenhouse's base. */
  readonly roofRatio?: number;
  readonly rearGlassInset?: number;
  /** 0..1: how far the greenhouse widens into sail panels behind the roof. */
  readonly rearSail?: number;
  /** Outline of the side windows. */
  readonly dlo?: Outline;
  readonly pillars?: readonly WindowPillar[];
  readonly planEnds?: PlanEnds;
  /** Swelling of the plan view over each axle. */
  readonly hipsFront: number;
  readonly hipsRear: number;
  /** The shell is carried to the extreme ends of the outline instead of being capped flat. */
  readonly fullEnds?: boolean;
  /** With `fullEnds`: where the nose is steeper than `slope` degrees it opens, over `open`, into a flat face. */
  readonly noseFace?: { readonly slope?: number; readonly open?: number };
  /** Distance from the cabin over which raised fenders grow in. */
  readonly fenderRamp?: number;
  /** How far the fender edges stand above the deck's centre line. */
  readonly fenders?: { readonly front?: number; readonly rear?: number };
  readonly section?: BodySection;
  readonly flare?: ArchFlare;
  /** The underside rises to these heights under the overhangs. */
  readonly floor?: { readonly front?: number; readonly rear?: number };
}

interface CarFaces {
  /** The first element's height is the lamp line, under which the bumper panel starts. Likewise in `tail`. */
  readonly head: readonly LampElement[];
  readonly tail: readonly LampElement[];
  readonly amber?: readonly LampElement[];
  /** A gloss-black band between the tail lamps. */
  readonly tailPanel?: readonly [y: number, h: number];
  readonly popups?: { readonly x: number; readonly w: number; readonly h: number; readonly d?: number };
  readonly fenderLamps?: {
    readonly px: number;
    readonly x: number;
    readonly w: number;
    readonly l: number;
    readonly h: number;
  };
  readonly pods?: FenderPods;
  /** A ready-made face, drawn when `face` is absent. */
  readonly front?: FrontStyle;
  readonly face?: readonly FaceElement[];
  /** Main grille of the `chrome` and `gti` faces. */
  readonly grille?: { readonly w: number; readonly h: number; readonly y: number; readonly slats: number };
  readonly grilleDepth?: number;
  readonly rearFace?: readonly FaceElement[];
  readonly diffuser?: boolean;
  readonly accentLine?: { readonly y: number; readonly w: number; readonly h?: number; readonly chrome?: boolean };
  readonly bumpers?: BumperBars;
  readonly plateY?: number;
  /** Keeps the rear plate at `plateY` although the car has bumper bars. */
  readonly plateHigh?: boolean;
  readonly plateFrontY?: number;
  readonly spare?: { readonly y: number; readonly r: number; readonly w: number; readonly x?: number };
}

interface CarSides {
  readonly doors?: 2 | 4;
  /** Stations of the door cuts, front first, in place of the automatic ones. */
  readonly doorX?: readonly number[];
  readonly handle?: 'bar' | 'flush' | 'none';
  readonly lines?: readonly CreaseLine[];
  readonly sideVents?: readonly SideVent[];
  readonly sideIntake?: readonly [station: number, y: number, length: number, height: number];
  readonly sideTrim?: readonly SideTrim[];
  readonly decals?: readonly FactoryDecal[];
  readonly moldingY?: number;
  /** The body below `y` in a fixed second colour, with an optional red pinstripe. */
  readonly twoTone?: { readonly hex: number; readonly y: number; readonly line?: boolean };
  /** Chrome window surrounds, mirrors, handles and lamp housings; no diffuser, valance or chin. */
  readonly chromeTrim?: boolean;
  readonly badges?: readonly CarBadge[];
}

interface CarDeck {
  readonly roofBlack?: boolean;
  readonly roofCarbon?: boolean;
  /** The wing sits at the rear end of the roof. */
  readonly roofWing?: boolean;
  readonly roofRails?: 'silver' | 'black';
  readonly dome?: HoodDome;
  readonly vents?: readonly HoodVent[];
  readonly scoop?: {
    readonly kind: 'ram' | 'shaker';
    readonly x?: number;
    readonly w: number;
    readonly l: number;
    readonly h: number;
    readonly paint?: boolean;
  };
  /** A shark fin on the engine cover, with its heights at `from` and `to`. */
  readonly fin?: { readonly from: number; readonly to: number; readonly top: Point2; readonly thick?: number };
  /** Flying buttresses from the roof down to station `to`, lateral offset `lat`. */
  readonly buttress?: { readonly to: number; readonly lat: number; readonly w?: number; readonly t?: number };
  readonly backGlass?: true | { readonly w?: number; readonly h?: number; readonly y?: number };
  readonly bed?: {
    readonly from: number;
    readonly to: number;
    readonly depth: number;
    readonly rail: number;
    readonly bar?: boolean;
  };
  readonly extras: readonly FactoryExtra[];
  readonly pipes: readonly ExhaustTip[];
  readonly wing: FactoryWing;
  readonly wingPainted: boolean;
}

export interface CarSpec extends CarIdentity, CarChassis, CarSilhouette, CarFaces, CarSides, CarDeck {}

/** What every reader assumes for a field that a record leaves out. */
export const SPEC_DEFAULTS = {
  archGap: 0.07,
  tireWidth: 0.27,
  rim: 'multi',
  spokes: 10,
  grilleDepth: 0.035,
  headLineY: 0.66,
  tailLineY: 0.78,
} as const;

/** Stations of the front and the rear axle. */
export function axleStations(spec: CarSpec): { front: number; rear: number } {
  return { front: spec.wheelShift + spec.wheelbase / 2, rear: spec.wheelShift - spec.wheelbase / 2 };
}

/** Stations of the greenhouse's two ends. */
export function cabinSpan(spec: CarSpec): { front: number; rear: number } {
  return { front: spec.cabin[spec.cabin.length - 1][0], rear: spec.cabin[0][0] };
}

/** From the roof's front edge to the foot of the windscreen, along the car. */
const BANNER_NEEDS_M = 0.4;

/** A windscreen that stands nearly upright has no room for a banner. */
export function takesBanner(spec: CarSpec): boolean {
  return cabinSpan(spec).front - spec.roof[1] > BANNER_NEEDS_M;
}

/** Heights at which the front and the rear bumper panel meet the rest of the body, just under the lamps. */
export function bumperLines(spec: CarSpec): { front: number; rear: number } {
  return {
    front: (spec.head.at(0)?.y ?? SPEC_DEFAULTS.headLineY) - 0.05,
    rear: (spec.tail.at(0)?.y ?? SPEC_DEFAULTS.tailLineY) - 0.07,
  };
}
