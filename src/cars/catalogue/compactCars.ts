/**
 * The short way to write a car: a few principal dimensions, and only as much drawing as sets it apart. Whatever a
 * row leaves out (outline, greenhouse, lamps, trim) is generated from the dimensions when it becomes a `CarSpec`.
 */
import type { CarSpec, LampElement, Outline, Point2 } from './CarSpec';
import type { PackKey } from './modelIds';
import { pipePair, roundLamp } from './models/drawing';

/** The optional shape keys, which reach the record as they are written. */
// biome-ignore format: rows read better than one key a line
const PASS_THROUGH_KEYS = [
  'section', 'dlo', 'pillars', 'lines', 'flare', 'face', 'rearFace', 'grilleDepth', 'diffuser', 'dome', 'popups',
  'twoTone', 'pods', 'tubWidth', 'vents', 'sideIntake', 'roofWing', 'floor', 'scoop', 'buttress', 'moldingY',
  'sideVents', 'roofRails', 'plateY', 'plateHigh', 'plateFrontY', 'fullEnds', 'rearSail', 'rearGlassInset',
  'accentLine', 'archGap', 'noseFace', 'fenderRamp',
] as const;

/** Trim and tuning of the outline, copied likewise. */
// biome-ignore format: rows read better than one key a line
const TRIM_KEYS = [
  'boxy', 'amber', 'tailPanel', 'spokes', 'tireWidth', 'front', 'grille', 'bumpers', 'decals', 'chromeTrim',
  'roofBlack', 'fenders', 'planEnds', 'roofRatio',
] as const;

/** Only the RAINBOW cars carry these. */
const RAINBOW_KEYS = ['doorX', 'spare', 'fenderLamps', 'bed', 'backGlass'] as const;

type CopiedKey = (typeof PASS_THROUGH_KEYS | typeof TRIM_KEYS | typeof RAINBOW_KEYS)[number];
// biome-ignore format: rows read better than one key a line
type DefaultedKey =
  | 'head' | 'cabinWidth' | 'hipsRear' | 'hipsFront' | 'pipes' | 'wing' | 'wingPainted' | 'extras' | 'doors' | 'rim'
  | 'caliperHex' | 'badges';

/** Lengths are metres; a station counts from the car's middle towards the nose. */
export interface CompactCarDef
  extends Pick<CarSpec, 'id' | 'name' | 'style'>,
    Partial<Pick<CarSpec, CopiedKey | DefaultedKey>>,
    NonNullable<CarSpec['signature']> {
  readonly pack?: PackKey;
  readonly shape: 'coupe' | 'fastback' | 'hatch' | 'mid' | 'sedan' | 'wagon';
  /** The car's length. */
  readonly L: number;
  /** The car's width. */
  readonly W: number;
  /** The height of its roof. */
  readonly H: number;
  /** The wheelbase. */
  readonly wb: number;
  /** The front overhang. */
  readonly fo?: number;
  /** The wheels' radius. */
  readonly wr: number;
  /** The ground clearance. */
  readonly cl?: number;
  /** The station of the windscreen's base. */
  readonly ws: number;
  /** The station of the roof's front edge. */
  readonly rf: number;
  /** The station of the roof's rear edge. */
  readonly rr: number;
  /** The station of the rear glass's base. */
  readonly rg: number;
  /** The height of the hood at the windscreen. */
  readonly hood: number;
  /** The height of the nose. */
  readonly nose: number;
  /** The height of the deck at the rear end. */
  readonly tail: number;
  /** Hand-drawn outlines, in place of the generated ones. */
  readonly bodyPts?: Outline;
  readonly cabinPts?: Outline;
  /** The tail lamps; `tail` is taken by the deck's height. */
  readonly tail_?: readonly LampElement[];
}

const DEFAULTS = {
  clearance: 0.14,
  /** Share of both overhangs that lies ahead of the front axle. */
  frontOverhangShare: 0.45,
  cabinWidth: { boxy: 0.86, curved: 0.85 },
  hipsRear: 0.04,
  hipsFront: 0.025,
  pipes: { x: 0.5, aboveFloor: 0.16 },
  caliperHex: 0x2a2c30,
  badges: [
    { shape: 'round', at: 'grille' },
    { shape: 'round', at: 'trunk' },
  ],
} as const;

/** The deck that is left behind the rear glass, at the least. */
const MIN_DECK_M = { boxy: 0.1, curved: 0.16 } as const;
/** How far lamps stay inside the half-width. Those of a car that is drawn in full may go nearer to its corners. */
const LAMP_INSET_M = { head: { drawn: 0.03, plain: 0.13 }, tail: { drawn: 0.02, plain: 0.07 } } as const;
const LAMP_BELOW_TOP_M = { head: 0.1, tail: 0.12 } as const;

function rearGlassFoot({ L, rg, boxy }: CompactCarDef): number {
  return Math.max(rg, -L / 2 + (boxy ? MIN_DECK_M.boxy : MIN_DECK_M.curved));
}

// biome-ignore format: a drawing reads best with its points side by side
function rearEndPoints({ L, tail, boxy }: CompactCarDef, clearance: number): Outline {
  const end = -L / 2;
  if (boxy) return [[end + 0.05, clearance + 0.07], [end + 0.005, clearance + 0.2], [end, tail - 0.05], [end + 0.05, tail - 0.004]];
  return [
    [end + 0.08, clearance + 0.07], [end + 0.01, clearance + 0.2], [end, tail - 0.2], [end + 0.03, tail - 0.06],
    [end + 0.13, tail - 0.008],
  ];
}

// biome-ignore format: a drawing reads best with its points side by side
function deckPoints(def: CompactCarDef): Outline {
  const { L, tail, shape } = def;
  const foot = rearGlassFoot(def);
  if (shape === 'hatch' || shape === 'wagon') return [[foot, tail]];
  return [[Math.max(foot - 0.3, (foot - L / 2) / 2 + 0.05), tail + 0.004], [foot, tail + 0.006]];
}

// biome-ignore format: a drawing reads best with its points side by side
function frontPoints({ L, ws, hood, nose, boxy }: CompactCarDef, clearance: number): Outline {
  const end = L / 2;
  const drop = hood - nose;
  if (boxy) {
    return [
      [ws + 0.5 * (end - ws), hood - 0.4 * drop], [end - 0.1, nose], [end - 0.01, nose - 0.04], [end, clearance + 0.22],
      [end - 0.03, clearance + 0.08],
    ];
  }
  return [
    [ws + 0.45 * (end - ws), hood - 0.38 * drop], [end - 0.24, nose + 0.1 * drop], [end - 0.08, nose - 0.015],
    [end - 0.01, nose - 0.11], [end, Math.max(clearance + 0.28, nose - 0.24)], [end - 0.02, clearance + 0.17],
    [end - 0.08, clearance + 0.07],
  ];
}

function generatedBody(def: CompactCarDef, clearance: number): Outline {
  return [...rearEndPoints(def, clearance), ...deckPoints(def), [def.ws, def.hood], ...frontPoints(def, clearance)];
}

// biome-ignore format: a drawing reads best with its points side by side
function generatedCabin(def: CompactCarDef): Outline {
  const { H, ws, rf, rr, hood, tail, boxy } = def;
  const roofLength = rf - rr;
  return [
    [rearGlassFoot(def), tail - 0.005], [rr, H - (boxy ? 0.006 : 0.022)], [rr + 0.22 * roofLength, H - 0.004],
    [(rf + rr) / 2, H], [rf - 0.15 * roofLength, H - 0.003], [rf, H - (boxy ? 0.006 : 0.016)], [ws, hood - 0.01],
  ];
}

function raised(y: number, points: Outline): Outline {
  return points.map(([x, rise]) => [x, y + rise]);
}

// biome-ignore format: one lamp a line
function defaultHeadLamps(y: number): LampElement[] {
  return [
    { shape: 'poly', lens: true, x: 0.59, y, pts: raised(y, [[0.34, 0.035], [0.59, 0.07], [0.84, 0.09], [0.86, -0.025], [0.38, -0.045]]) },
    roundLamp(0.49, y + 0.005),
    roundLamp(0.65, y + 0.01),
    { shape: 'line', w: 0.01, x: 0.59, y, pts: raised(y, [[0.37, 0.028], [0.59, 0.057], [0.82, 0.08]]) },
  ];
}

// biome-ignore format: one lamp a line
function defaultTailLamps(y: number): LampElement[] {
  return [
    { shape: 'poly', lens: true, x: 0.64, y, pts: raised(y, [[0.42, 0.05], [0.86, 0.06], [0.87, -0.05], [0.45, -0.03]]) },
    { shape: 'line', w: 0.02, x: 0.64, y, pts: raised(y, [[0.46, 0.018], [0.82, 0.022], [0.825, -0.022], [0.72, -0.02]]) },
  ];
}

function outerEdge({ pts, x, r, w = 0 }: LampElement): number {
  return pts ? Math.max(...pts.map(([across]) => across)) : x + (r ?? w / 2);
}

/** Pulls a group of lamps in to `limit` from the centre line. Round and box lamps move at their own size. */
export function fitLamps(lamps: readonly LampElement[], limit: number): readonly LampElement[] {
  const edge = Math.max(0, ...lamps.filter(({ mirror }) => mirror !== false).map(outerEdge));
  if (edge <= limit) return lamps;
  const ratio = limit / edge;
  return lamps.map((lamp) => {
    const narrowed = lamp.pts ? { ...lamp, pts: lamp.pts.map(([x, y]): Point2 => [x * ratio, y]) } : lamp;
    if (lamp.mirror !== false) return { ...narrowed, x: lamp.x * ratio };
    return lamp.w === undefined ? narrowed : { ...narrowed, w: Math.min(lamp.w, 2 * limit) };
  });
}

function fittedLamps({ W, dlo, head, tail_, nose, tail }: CompactCarDef): Pick<CarSpec, 'head' | 'tail'> {
  const limit = (end: keyof typeof LAMP_INSET_M, own: unknown) =>
    W / 2 - LAMP_INSET_M[end][own && dlo ? 'drawn' : 'plain'];
  return {
    head: fitLamps(head ?? defaultHeadLamps(nose - LAMP_BELOW_TOP_M.head), limit('head', head)),
    tail: fitLamps(tail_ ?? defaultTailLamps(tail - LAMP_BELOW_TOP_M.tail), limit('tail', tail_)),
  };
}

/** Those of the keys that the row has: an absent key must stay absent. */
function present<Key extends keyof CompactCarDef>(
  def: CompactCarDef,
  keys: readonly Key[],
): Partial<Pick<CompactCarDef, Key>> {
  const copy: Partial<Pick<CompactCarDef, Key>> = {};
  for (const key of keys) if (def[key] !== undefined) copy[key] = def[key];
  return copy;
}

export function expandCarDef(def: CompactCarDef): CarSpec {
  const { id, name, style, shape, L, wb, cl: clearance = DEFAULTS.clearance } = def;
  const frontAxle = L / 2 - (def.fo ?? DEFAULTS.frontOverhangShare * (L - wb));
  return {
    id,
    name,
    style,
    signature: present(def, ['paint', 'wheels', 'stance']),
    length: L,
    width: def.W,
    clearance,
    wheelR: def.wr,
    wheelbase: wb,
    wheelShift: frontAxle - wb / 2,
    body: def.bodyPts ?? generatedBody(def, clearance),
    cabin: def.cabinPts ?? generatedCabin(def),
    roof: [def.rr, def.rf, def.H],
    ...fittedLamps(def),
    cabinWidth: def.cabinWidth ?? DEFAULTS.cabinWidth[def.boxy ? 'boxy' : 'curved'],
    hipsRear: def.hipsRear ?? DEFAULTS.hipsRear,
    hipsFront: def.hipsFront ?? DEFAULTS.hipsFront,
    pipes: def.pipes ?? pipePair(DEFAULTS.pipes.x, clearance + DEFAULTS.pipes.aboveFloor),
    wing: def.wing ?? 'none',
    wingPainted: def.wingPainted ?? true,
    extras: def.extras ?? [],
    doors: def.doors ?? (shape === 'sedan' || shape === 'wagon' ? 4 : 2),
    rim: def.rim ?? 'multi',
    caliperHex: def.caliperHex === undefined ? DEFAULTS.caliperHex : def.caliperHex,
    badges: def.badges ?? DEFAULTS.badges,
    ...present(def, TRIM_KEYS),
    ...present(def, PASS_THROUGH_KEYS),
  };
}

/** A RAINBOW car wears the season's paint and no maker's badge. */
export function expandRainbowCar(def: CompactCarDef): CarSpec {
  return { ...expandCarDef({ ...def, paint: def.paint ?? 'rainbow_s1' }), ...present(def, RAINBOW_KEYS), badges: [] };
}
