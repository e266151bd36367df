/** The home-made cars, from the seventies on, drawn by hand: narrow tyres, tall glass, and bumpers that are bolted on. */
import type { CarSpec } from '@/cars/catalogue/CarSpec';
import {
  bothHalves,
  boxLamp,
  eased,
  lens,
  lightLine,
  opening,
  polyLamp,
  roundEnds,
  roundLamp,
  windowsBackTo,
} from './drawing';

/**
 * Kept above the cars because quadrado reads it while the module loads; a const declared below its
 * first reader would throw at that point. The as const keeps 'round', 'grille' and 'trunk' as
 * literal types instead of widening them to string, and makes the tuple readonly for the type
 * checker, though nothing is frozen at run time. The 'grille' entry goes with a spec that also
 * sets a grille, as quadrado does at height 0.645.
 */
const ROUND_BADGES = [
  { shape: 'round', at: 'grille' },
  { shape: 'round', at: 'trunk' },
] as const;

/**
 * One array shared by reference between tubarao, astro, gemass and perua, so an edit here changes
 * all four, and a car that needs a different set should get its own constant rather than a change
 * in place. All four also define a grille, which the first entry names as its place; duna has no
 * grille and takes no badges. Like the set above, it must be initialised before the first car that
 * reads it.
 */
const BOWTIE_BADGES = [
  { shape: 'bowtie', at: 'grille' },
  { shape: 'bowtie', at: 'trunk' },
] as const;

/** Folded from flat sheets, with a slanted hatch and a red line across its face. */
// biome-ignore format: a drawing reads best with its points side by side
const quadrado: CarSpec = {
  id: 'quadrado', name: 'Quadrado GTS', style: 'Hatch nacional anos 90',
  signature: { paint: 'black', wheels: 'silver' },
  length: 3.87, width: 1.62, clearance: 0.15, wheelR: 0.3, wheelbase: 2.36, wheelShift: 0.08,
  tireWidth: 0.2, archGap: 0.06, rim: 'mesh', caliperHex: null, doors: 2, boxy: true,
  body: [[-1.85, 0.3], [-1.885, 0.5], [-1.87, 0.8], [-1.81, 0.86], [0.74, 0.83], [1.4, 0.785], [1.83, 0.715], [1.875, 0.66], [1.885, 0.45], [1.84, 0.28]],
  cabin: [[-1.805, 0.86], [-1.18, 1.28], [-0.5, 1.305], [0.16, 1.285], [0.74, 0.83]],
  cabinWidth: 0.93, roofRatio: 0.8, roof: [-1.18, 0.16, 1.305], roofWing: true, floor: { front: 0.27, rear: 0.29 },
  dlo: windowsBackTo([[-0.95, 1.32], [-1.38, 0.92]]), pillars: [{ x: -0.46, w: 0.07 }],
  fullEnds: true, planEnds: roundEnds([0.2, 4.5], [0.16, 5]), hipsFront: 0, hipsRear: 0,
  section: { shoulder: 0.035, roll: 0.03, crown: 0.014, roofEdge: 0.035 }, flare: { front: 0.014, rear: 0.014, band: 0.045, clad: true },
  head: [boxLamp(0.48, 0.645, 0.27, 0.105, { plain: true }), roundLamp(0.27, 0.52, 0.05, { fine: true })],
  amber: [boxLamp(0.695, 0.645, 0.11, 0.105)],
  tail: [boxLamp(0.52, 0.705, 0.46, 0.16, { lens: true }), boxLamp(0.52, 0.675, 0.42, 0.07), boxLamp(0.62, 0.75, 0.22, 0.045, { dim: true })],
  front: 'gti', grille: { w: 0.62, h: 0.1, y: 0.645, slats: 3 },
  bumpers: { style: 'black', y: 0.43, h: 0.15, rearY: 0.46, wrap: 0.45 }, plateY: 0.69, plateHigh: true,
  decals: ['molding'], moldingY: 0.5, badges: ROUND_BADGES,
  pipes: [{ x: -0.45, y: 0.27, r: 0.032 }], wing: 'roofLip', wingPainted: false, extras: [],
};

/** A small saloon whose nose leans forward like a shark's, with a dropping boot and chrome all round. */
// biome-ignore format: a drawing reads best with its points side by side
const tubarao: CarSpec = {
  id: 'tubarao', name: 'Tubarão SL', style: 'Clássico nacional anos 80',
  signature: { paint: 'red', wheels: 'silver' },
  length: 4.19, width: 1.58, clearance: 0.17, wheelR: 0.29, wheelbase: 2.395, wheelShift: 0.15,
  tireWidth: 0.185, rim: 'turbine', caliperHex: null, doors: 2, chromeTrim: true,
  body: [
    [-1.95, 0.32], [-2.03, 0.44], [-2.055, 0.6], [-2.05, 0.72], [-1.98, 0.775], [-1.7, 0.8], [-1.3, 0.82], [-0.3, 0.8],
    [0.78, 0.81], [1.35, 0.785], [1.85, 0.74], [2.03, 0.705], [2.055, 0.65], [2.01, 0.48], [1.93, 0.28],
  ],
  cabin: [[-1.36, 0.82], [-0.82, 1.235], [-0.28, 1.275], [0.28, 1.24], [0.78, 0.81]],
  cabinWidth: 0.9, roof: [-0.82, 0.28, 1.275], rearGlassInset: 0.04, floor: { front: 0.25, rear: 0.28 },
  dlo: windowsBackTo(eased([[-0.62, 1.27], [-0.8, 1.1], [-1.0, 0.9], [-0.9, 0.86]])), pillars: [{ x: -0.3, w: 0.05 }],
  fullEnds: true, planEnds: roundEnds([0.3, 4], [0.26, 4]), hipsFront: 0, hipsRear: 0,
  section: { shoulder: 0.06, tuck: 0.04, roll: 0.04, crown: 0.022, roofEdge: 0.05, endTuck: 0.05 },
  head: [boxLamp(0.55, 0.615, 0.19, 0.125, { plain: true })], amber: [boxLamp(0.56, 0.38, 0.14, 0.04)],
  tail: [boxLamp(0.5, 0.66, 0.38, 0.115, { lens: true }), boxLamp(0.585, 0.66, 0.18, 0.085), boxLamp(0.4, 0.66, 0.14, 0.085, { dim: true })],
  front: 'chrome', grille: { w: 0.78, h: 0.12, y: 0.615, slats: 4 },
  bumpers: { style: 'chrome', y: 0.46, h: 0.065, wrap: 0.25, strip: 'black' },
  lines: [{ pts: [[-1.9, 0.7], [1.85, 0.68]], depth: 0.005 }], decals: ['chromeRocker'], badges: BOWTIE_BADGES,
  pipes: [{ x: -0.42, y: 0.27, r: 0.028 }], wing: 'none', wingPainted: true, extras: [],
};

/** A tall, short hot hatch with a rising belt, fog lights like teeth, and lamps high on its corners. */
// biome-ignore format: a drawing reads best with its points side by side
const duna: CarSpec = {
  id: 'duna', name: 'Duna RS 2.0', style: 'Hatch esportivo nacional',
  signature: { paint: 'silver', wheels: 'black' },
  length: 4.07, width: 1.73, clearance: 0.17, wheelR: 0.33, wheelbase: 2.59, wheelShift: 0.02,
  tireWidth: 0.215, rim: 'twin', spokes: 5, doors: 4,
  body: [
    [-1.92, 0.26], [-1.99, 0.42], [-2.005, 0.6], [-1.975, 0.8], [-1.95, 0.96], [-1.88, 1.035], [-1.3, 1.02], [-0.2, 0.96],
    [1.04, 0.965], [1.4, 0.925], [1.72, 0.86], [1.92, 0.785], [1.99, 0.64], [2.005, 0.42], [1.97, 0.21],
  ],
  cabin: [[-1.88, 1.035], [-1.42, 1.395], [-0.45, 1.46], [0.22, 1.405], [1.04, 0.965]],
  cabinWidth: 0.87, roof: [-1.42, 0.22, 1.46], roofWing: true,
  dlo: windowsBackTo([[-1.1, 1.46], [-1.36, 1.17], [-1.15, 1.05]]), pillars: [{ x: -0.25, w: 0.03, lean: -0.12 }],
  doorX: [0.84, -0.25, -0.84],
  fullEnds: true, noseFace: { open: 0.08 }, planEnds: roundEnds([0.6, 2.7], [0.38, 3]), hipsFront: 0.012, hipsRear: 0.015,
  section: { shoulder: 0.11, roll: 0.05, crown: 0.035 }, flare: { front: 0.018, rear: 0.018 },
  head: [
    polyLamp([[0.37, 0.745], [0.36, 0.815], [0.7, 0.85], [0.74, 0.78], [0.66, 0.725]]),
    lightLine(0.024, [[0.6, 0.5], [0.72, 0.505], [0.71, 0.4]], { fine: true }),
  ],
  tail: [
    lens([[0.5, 0.85], [0.53, 0.97], [0.73, 0.985], [0.78, 0.86], [0.72, 0.79]]),
    polyLamp([[0.54, 0.865], [0.555, 0.95], [0.715, 0.962], [0.75, 0.865], [0.705, 0.82]]),
  ],
  front: 'honeycomb', plateY: 0.56,
  rearFace: [opening(bothHalves([[0.56, 0.41], [0.66, 0.23]]), { slats: 4, vertical: true })],
  decals: ['checker'],
  pipes: [{ x: 0.4, y: 0.3, r: 0.04 }, { x: 0.49, y: 0.3, r: 0.04 }], wing: 'roofLip', wingPainted: true, extras: [],
};

/** A soap bar of a saloon: a drooping nose, an arched roof and a high, short boot. */
// biome-ignore format: a drawing reads best with its points side by side
const astro: CarSpec = {
  id: 'astro', name: 'Astro GLS', style: 'Sedã nacional 2000',
  signature: { paint: 'silver', wheels: 'silver', stance: 'stock' },
  length: 4.51, width: 1.71, clearance: 0.15, wheelR: 0.305, wheelbase: 2.61, wheelShift: 0.11,
  tireWidth: 0.205, rim: 'rally', caliperHex: null, doors: 4,
  body: [
    [-2.13, 0.3], [-2.2, 0.42], [-2.215, 0.58], [-2.19, 0.78], [-2.165, 0.93], [-2.08, 0.99], [-1.8, 1.0], [-1.1, 0.955],
    [0, 0.89], [1.12, 0.875], [1.5, 0.82], [1.9, 0.725], [2.13, 0.64], [2.2, 0.53], [2.215, 0.38], [2.17, 0.21],
  ],
  cabin: [[-1.72, 0.995], [-0.92, 1.33], [-0.3, 1.38], [0.3, 1.32], [1.12, 0.875]],
  cabinWidth: 0.88, roof: [-0.92, 0.3, 1.38], rearGlassInset: 0.04,
  dlo: windowsBackTo(eased([[-0.7, 1.38], [-1.05, 1.2], [-1.25, 1.04], [-1.15, 0.98]])),
  pillars: [{ x: -0.2, w: 0.08, lean: -0.1 }, { x: -0.92, w: 0.025 }], doorX: [0.9, -0.2, -0.8],
  fullEnds: true, noseFace: { open: 0.08 }, planEnds: roundEnds([0.7, 2.5], [0.42, 2.9]), hipsFront: 0, hipsRear: 0,
  section: { shoulder: 0.1, roll: 0.04, crown: 0.035, roofEdge: 0.075 },
  head: [polyLamp([[0.36, 0.575], [0.39, 0.655], [0.66, 0.69], [0.7, 0.62], [0.66, 0.575]])],
  tail: [
    lens([[0.47, 0.72], [0.6, 0.94], [0.72, 0.94], [0.77, 0.82], [0.76, 0.72]]),
    polyLamp([[0.51, 0.74], [0.565, 0.835], [0.745, 0.835], [0.74, 0.74]]),
    polyLamp([[0.58, 0.86], [0.615, 0.92], [0.71, 0.92], [0.735, 0.86]], { dim: true }),
  ],
  front: 'chrome', grille: { w: 0.56, h: 0.07, y: 0.605, slats: 1 },
  bumpers: { style: 'black', y: 0.45, h: 0.12, rearY: 0.53, wrap: 0.45, painted: true, strip: 'black' }, plateY: 0.79, plateHigh: true,
  decals: ['molding'], moldingY: 0.54, badges: BOWTIE_BADGES,
  pipes: [{ x: -0.48, y: 0.25, r: 0.032 }], wing: 'none', wingPainted: true, extras: [],
};

/** A pillarless fastback with a bottle waist, round eyes in a full-width grille, and four round tail lamps. */
// biome-ignore format: a drawing reads best with its points side by side
const gemass: CarSpec = {
  id: 'gemass', name: 'Gema SS 250', style: 'Cupê nacional de 6 cilindros',
  signature: { paint: 'ssorange', wheels: 'black' },
  length: 4.76, width: 1.76, clearance: 0.16, wheelR: 0.33, wheelbase: 2.67, wheelShift: 0.07,
  tireWidth: 0.225, rim: 'rally', caliperHex: null, doors: 2, chromeTrim: true,
  body: [
    [-2.2, 0.33], [-2.3, 0.45], [-2.335, 0.6], [-2.335, 0.74], [-2.26, 0.8], [-1.85, 0.86], [-1.15, 0.895], [-0.45, 0.84],
    [0.72, 0.85], [1.4, 0.84], [2.0, 0.8], [2.27, 0.765], [2.335, 0.7], [2.32, 0.5], [2.23, 0.28],
  ],
  cabin: [[-1.92, 0.855], [-0.72, 1.25], [-0.25, 1.3], [0.2, 1.265], [0.72, 0.85]],
  cabinWidth: 0.86, roof: [-0.72, 0.2, 1.3], rearGlassInset: 0.09, rearSail: 0.5, floor: { front: 0.24, rear: 0.3 },
  dlo: windowsBackTo(eased([[-0.45, 1.3], [-0.8, 1.17], [-1.12, 0.99], [-0.9, 0.92]])), pillars: [], doorX: [0.62, -0.6],
  fullEnds: true, planEnds: roundEnds([0.3, 4], [0.3, 3.6]), hipsFront: 0.008, hipsRear: 0.025,
  section: { shoulder: 0.08, tuck: 0.05, roll: 0.05, crown: 0.025, endTuck: 0.07 },
  head: [roundLamp(0.63, 0.645, 0.082)], amber: [boxLamp(0.62, 0.39, 0.16, 0.04)],
  tail: [roundLamp(0.65, 0.68, 0.058), roundLamp(0.48, 0.68, 0.058), roundLamp(0.65, 0.68, 0.075, { lens: true }), roundLamp(0.48, 0.68, 0.075, { lens: true })],
  tailPanel: [0.68, 0.18], front: 'chrome', grille: { w: 1.0, h: 0.16, y: 0.645, slats: 3 },
  bumpers: { style: 'chrome', y: 0.48, h: 0.07, wrap: 0.3, guards: [0.36] },
  decals: ['hoodStripes', 'sideStripe'], badges: BOWTIE_BADGES,
  pipes: [{ x: 0.5, y: 0.29, r: 0.036 }], wing: 'none', wingPainted: true, extras: [],
};

/** A long two-door estate, all glass and straight lines, with upright lamps beside its tailgate. */
// biome-ignore format: a drawing reads best with its points side by side
const perua: CarSpec = {
  id: 'perua', name: 'Gema Perua', style: 'Perua nacional anos 70',
  signature: { paint: 'gold', wheels: 'black' },
  length: 4.64, width: 1.76, clearance: 0.17, wheelR: 0.33, wheelbase: 2.67, wheelShift: 0.1,
  tireWidth: 0.205, rim: 'hubcap', caliperHex: null, doors: 2, boxy: true, chromeTrim: true,
  body: [[-2.2, 0.32], [-2.27, 0.5], [-2.26, 0.82], [-2.21, 0.88], [0.78, 0.865], [1.6, 0.84], [2.22, 0.79], [2.27, 0.73], [2.26, 0.48], [2.18, 0.28]],
  cabin: [[-2.205, 0.88], [-1.84, 1.315], [-0.7, 1.345], [0.26, 1.32], [0.78, 0.865]],
  cabinWidth: 0.91, roof: [-1.84, 0.26, 1.345], roofWing: true, roofRails: 'silver', floor: { front: 0.25, rear: 0.29 },
  dlo: windowsBackTo([[-1.7, 1.36], [-2.04, 0.94]]), pillars: [{ x: -0.42, w: 0.08, lean: 0.1 }, { x: -1.2, w: 0.03 }],
  fullEnds: true, planEnds: roundEnds([0.22, 4.5], [0.2, 4.5]), hipsFront: 0, hipsRear: 0.008,
  section: { shoulder: 0.05, tuck: 0.04, roll: 0.035, crown: 0.02, roofEdge: 0.05 },
  head: [roundLamp(0.66, 0.665, 0.066), roundLamp(0.5, 0.665, 0.062)], amber: [boxLamp(0.64, 0.39, 0.15, 0.04)],
  tail: [boxLamp(0.72, 0.72, 0.13, 0.25, { lens: true }), boxLamp(0.72, 0.685, 0.1, 0.15), boxLamp(0.72, 0.805, 0.1, 0.05, { dim: true })],
  front: 'chrome', grille: { w: 0.76, h: 0.15, y: 0.665, slats: 5 },
  bumpers: { style: 'chrome', y: 0.49, h: 0.075, wrap: 0.25 },
  sideTrim: [{ pts: [[-2.1, 0.8], [2.05, 0.78]], w: 0.018, chrome: true }], decals: ['chromeRocker'], badges: BOWTIE_BADGES,
  pipes: [{ x: 0.5, y: 0.28, r: 0.03 }], wing: 'none', wingPainted: true, extras: [],
};

/**
 * The specs are built once, when the module loads, and this list is their only way out; readonly
 * stops callers from reordering it in typed code but does not freeze the array. The roof triple
 * repeats the cabin line here too: duna's [-1.42, 0.22, 1.46] is the x of cabin points two and
 * four and the height of point three. Where doorX is given it holds one more edge than there are
 * doors on a side, three for four doors and two for gemass, and in duna and astro the middle edge
 * equals the first pillar's x, -0.25 and -0.2, so move them together.
 */
export const NATIONAL_CARS: readonly CarSpec[] = [quadrado, tubarao, duna, astro, gemass, perua];
