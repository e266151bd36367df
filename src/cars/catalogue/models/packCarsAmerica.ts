/** The American pack: four of today's heavyweights, and six from the years of chrome and cheap petrol. */
import type { CompactCarDef } from '@/cars/catalogue/compactCars';
import {
  bothHalves,
  boxLamp,
  eased,
  lens,
  lightLine,
  opening,
  pipePair,
  pipeQuad,
  ringLamp,
  roundEnds,
  roundLamp,
  windowsBackTo,
} from './drawing';

/** A bunker on wheels: gun-slit windows, a scowl over a huge mouth, and square shoulders. */
// biome-ignore format: a drawing reads best with its points side by side
const toross: CompactCarDef = {
  id: 'toross', pack: 'us', name: 'Toro Selvagem', style: 'Muscle car americano moderno V8', shape: 'coupe',
  paint: 'yellow', wheels: 'black', rim: 'twin', spokes: 5, caliperHex: 0xc81d25, tireWidth: 0.285,
  L: 4.78, W: 1.9, H: 1.29, wb: 2.81, fo: 0.9, wr: 0.355, cl: 0.13,
  ws: 0.68, rf: 0.06, rr: -0.9, rg: -1.68, hood: 0.94, nose: 0.76, tail: 1,
  bodyPts: [
    [-2.317, 0.3], [-2.344, 0.43], [-2.35, 0.6], [-2.34, 0.78], [-2.325, 0.94], [-2.26, 0.995], [-1.95, 1.005], [-1.68, 1.015], [-1.2, 1.01],
    [-0.5, 0.945], [0.68, 0.94], [1.49, 0.9], [2.0, 0.83], [2.27, 0.755], [2.35, 0.68], [2.35, 0.44], [2.35, 0.17],
  ],
  cabinPts: [[-1.68, 1.015], [-0.9, 1.255], [-0.4, 1.29], [0.06, 1.265], [0.68, 0.94]],
  cabinWidth: 0.8, roofRatio: 0.82, hipsRear: 0.04, hipsFront: 0.015, rearGlassInset: 0.07,
  dlo: windowsBackTo([[-0.7, 1.3], [-1.12, 1.12], [-0.88, 1.0]]), pillars: [],
  fullEnds: true, noseFace: { open: 0.05 }, planEnds: roundEnds([0.6, 2.5], [0.34, 3.3]), floor: { rear: 0.23 },
  section: { shoulder: 0.06, tuck: 0.025, roll: 0.055, crown: 0.025, roofEdge: 0.05, endTuck: 0.03 }, flare: { front: 0.022, rear: 0.024 },
  head: [
    lens([[0.46, 0.675], [0.44, 0.73], [0.82, 0.77], [0.83, 0.69]]), lightLine(0.022, [[0.5, 0.693], [0.79, 0.705], [0.795, 0.745]]),
    roundLamp(0.68, 0.733, 0.02), lightLine(0.026, [[0.76, 0.5], [0.74, 0.3]], { fine: true }),
  ],
  face: [
    opening(bothHalves([[0.46, 0.73], [0.46, 0.67]])),
    opening(bothHalves([[0.44, 0.57], [0.58, 0.26], [0.5, 0.2]]), { frame: 'gloss', slats: 4, slatFit: true }),
    opening([[0.6, 0.5], [0.8, 0.54], [0.8, 0.26], [0.68, 0.26]], { mirror: true }),
  ],
  tail_: [
    lens([[0.34, 0.84], [0.32, 0.925], [0.84, 0.935], [0.85, 0.83]]),
    lightLine(0.03, [[0.37, 0.9], [0.39, 0.862], [0.55, 0.86], [0.56, 0.903]]), lightLine(0.03, [[0.62, 0.905], [0.63, 0.86], [0.8, 0.858], [0.81, 0.908]]),
  ],
  rearFace: [opening(bothHalves([[0.72, 0.46], [0.8, 0.24]]), { slats: 4, vertical: true })], plateY: 0.62,
  dome: [0.8, 2.15, 0.9, 0.035, 0.55], decals: ['hoodStripes'], lines: [{ pts: [[-0.8, 0.86], [1.9, 0.78]], depth: 0.008 }, { pts: [[-0.85, 0.48], [1.0, 0.36]] }],
  pipes: pipePair(0.62, 0.32, 0.06), wing: 'duck', wingPainted: false, extras: ['splitter'],
};

/** A slab five metres long, with four halos glaring from under a flat brow. */
// biome-ignore format: a drawing reads best with its points side by side
const desafio: CompactCarDef = {
  id: 'desafio', pack: 'us', name: 'Desafio V8', style: 'Muscle car americano retrô de 6,4 litros', shape: 'coupe',
  paint: 'lime', wheels: 'black', rim: 'yspoke', spokes: 10, caliperHex: 0xc81d25, tireWidth: 0.285,
  L: 5.02, W: 1.93, H: 1.37, wb: 2.95, fo: 0.96, wr: 0.365, cl: 0.14,
  ws: 0.72, rf: 0.12, rr: -1, rg: -1.68, hood: 0.96, nose: 0.84, tail: 1,
  bodyPts: [
    [-2.431, 0.32], [-2.461, 0.44], [-2.47, 0.6], [-2.465, 0.78], [-2.455, 0.94], [-2.39, 0.995], [-2.05, 1.01], [-1.68, 1.02], [-1.15, 1.02],
    [-0.65, 0.96], [0.72, 0.96], [1.55, 0.93], [2.15, 0.875], [2.41, 0.83], [2.47, 0.76], [2.467, 0.48], [2.46, 0.18],
  ],
  cabinPts: [[-1.68, 1.02], [-1, 1.335], [-0.44, 1.37], [0.12, 1.34], [0.72, 0.96]],
  cabinWidth: 0.84, roofRatio: 0.82, hipsRear: 0.015, hipsFront: 0.005, rearGlassInset: 0.06, roofBlack: true,
  dlo: windowsBackTo([[-0.78, 1.38], [-1.08, 1.12], [-0.86, 1.02]]), pillars: [{ x: -0.58, w: 0.025, lean: 0.1 }],
  fullEnds: true, planEnds: roundEnds([0.36, 3.6], [0.26, 4]), floor: { rear: 0.25 },
  section: { shoulder: 0.075, tuck: 0.035, roll: 0.05, crown: 0.025, roofEdge: 0.055, endTuck: 0.05 }, flare: { front: 0.022, rear: 0.022, band: 0.06 },
  head: [ringLamp(0.73, 0.725, 0.055, 0.024), ringLamp(0.56, 0.725, 0.055, 0.024), roundLamp(0.73, 0.725, 0.026), roundLamp(0.56, 0.725, 0.026), roundLamp(0.7, 0.36, 0.04, { fine: true })],
  face: [
    { x: 0, y: 0.725, w: 1.64, h: 0.15, r: 0.05, depth: 0.02 },
    opening(bothHalves([[0.5, 0.46], [0.56, 0.28]]), { slats: 2, slatFit: true }),
  ],
  tail_: [
    boxLamp(0.48, 0.85, 0.7, 0.13, { lens: true }),
    lightLine(0.03, [[0.18, 0.885], [0.79, 0.885], [0.79, 0.815], [0.18, 0.815], [0.18, 0.885]]),
  ],
  tailPanel: [0.85, 0.18], rearFace: [opening(bothHalves([[0.74, 0.4], [0.78, 0.26]]))], plateY: 0.58,
  dome: [0.85, 2.3, 0.96, 0.028, 0.85], vents: [[1.85, 0.26, 0.14, 0.2]],
  lines: [{ pts: [[-2.3, 0.92], [-1.1, 0.93], [-0.7, 0.85], [2.2, 0.8]], depth: 0.009 }],
  pipes: pipePair(0.62, 0.32, 0.055), wing: 'lip', wingPainted: false, extras: ['splitter'],
};

/** The villain's car: a black slot for a face, a bottle waist, and sails either side of its rear window. */
// biome-ignore format: a drawing reads best with its points side by side
const carga69: CompactCarDef = {
  id: 'carga69', pack: 'us', name: 'Carga 69', style: 'Muscle car americano de bloco grande', shape: 'coupe',
  paint: 'ssorange', wheels: 'graphite', rim: 'turbine', caliperHex: null, tireWidth: 0.265, chromeTrim: true,
  L: 5.24, W: 1.95, H: 1.3, wb: 2.97, fo: 1, wr: 0.345, cl: 0.17,
  ws: 0.74, rf: 0.2, rr: -0.9, rg: -1.9, hood: 0.88, nose: 0.8, tail: 0.88,
  bodyPts: [
    [-2.47, 0.38], [-2.542, 0.5], [-2.56, 0.66], [-2.575, 0.83], [-2.51, 0.875], [-2.1, 0.895], [-1.56, 0.925], [-1.1, 0.92],
    [-0.4, 0.855], [0.74, 0.88], [1.62, 0.87], [2.2, 0.83], [2.51, 0.795], [2.57, 0.74], [2.549, 0.52], [2.465, 0.3],
  ],
  cabinPts: [[-1.9, 0.906], [-0.9, 1.265], [-0.35, 1.3], [0.2, 1.27], [0.74, 0.88]],
  cabinWidth: 0.82, roofRatio: 0.8, hipsRear: 0.035, hipsFront: 0.02, roofBlack: true, rearSail: 0.7, rearGlassInset: 0.12,
  dlo: windowsBackTo([[-0.72, 1.31], [-1.06, 1.02], [-0.95, 0.92]]), pillars: [],
  fullEnds: true, planEnds: roundEnds([0.2, 5], [0.22, 4.5]), floor: { front: 0.26, rear: 0.34 },
  section: { shoulder: 0.06, tuck: 0.07, roll: 0.06, crown: 0.02, roofEdge: 0.05, endTuck: 0.07 },
  head: [boxLamp(0.66, 0.68, 0.26, 0.06, { plain: true })], amber: [roundLamp(0.6, 0.4, 0.035)],
  face: [
    { x: 0.445, y: 0.68, w: 0.81, h: 0.17, r: 0.03, mirror: true, frame: 'chrome', depth: 0.03 },
    { x: 0.27, y: 0.68, w: 0.44, h: 0.17, mirror: true, slats: 7, vertical: true, depth: 0.03 },
  ],
  tail_: [lens([[0.14, 0.715], [0.14, 0.785], [0.83, 0.8], [0.83, 0.69], [0.7, 0.69], [0.64, 0.715]]), lightLine(0.042, [[0.19, 0.75], [0.66, 0.754], [0.79, 0.745]])],
  tailPanel: [0.745, 0.19], bumpers: { style: 'chrome', y: 0.52, h: 0.06, rearY: 0.57, wrap: 0.2, guards: [0.42] }, plateFrontY: 0.42, plateY: 0.45, plateHigh: true,
  sideVents: [0.5, 0.26].map((x) => ({ pts: [[x, 0.76], [x - 0.1, 0.75], [x - 0.04, 0.62], [x, 0.62]], depth: 0.015, frame: false })),
  lines: [{ pts: [[-2.4, 0.8], [-1.2, 0.84], [-0.5, 0.76]] }, { pts: [[-0.3, 0.7], [0.9, 0.8], [2.4, 0.75]] }],
  pipes: pipePair(0.56, 0.35, 0.042),
};

/** All creases and points: a jet's canopy, an arrow for a nose, and a boomerang in each flank. */
// biome-ignore format: a drawing reads best with its points side by side
const corsario: CompactCarDef = {
  id: 'corsario', pack: 'us', name: 'Corsário 8', style: 'Superesportivo americano V8 de motor central', shape: 'mid',
  paint: 'red', wheels: 'graphite', rim: 'split10', caliperHex: 0xf2c318, tireWidth: 0.3, archGap: 0.055,
  L: 4.66, W: 1.98, H: 1.19, wb: 2.72, fo: 1, wr: 0.35, cl: 0.11,
  ws: 1.1, rf: 0.34, rr: -0.42, rg: -1.62, hood: 0.84, nose: 0.54, tail: 0.96,
  bodyPts: [
    [-2.257, 0.27], [-2.284, 0.42], [-2.29, 0.62], [-2.295, 0.86], [-2.25, 0.945], [-1.95, 0.955],
    [-1.62, 0.97], [-1.2, 0.96], [-0.4, 0.87], [0.5, 0.82], [1.1, 0.845], [1.35, 0.84],
    [1.7, 0.74], [2.05, 0.6], [2.25, 0.5], [2.295, 0.42], [2.29, 0.28], [2.282, 0.15],
  ],
  cabinPts: [[-1.62, 0.97], [-0.42, 1.165], [-0.02, 1.19], [0.34, 1.15], [1.1, 0.845]],
  cabinWidth: 0.74, roofRatio: 0.76, hipsRear: 0.03, hipsFront: 0.008, rearGlassInset: 0.13, roofBlack: true,
  dlo: windowsBackTo([[-0.3, 1.22], [-0.82, 1.04], [-0.45, 0.9]]), pillars: [],
  fullEnds: true, noseFace: { open: 0.05 }, fenderRamp: 0.25, fenders: { front: 0.06, rear: 0.04 }, planEnds: roundEnds([0.85, 2], [0.26, 3.6]),
  floor: { rear: 0.2 }, section: { shoulder: 0.06, tuck: 0.045, roll: 0.06, roofEdge: 0.05, endTuck: 0.04 }, flare: { front: 0.018, rear: 0.022 },
  head: [
    lens([[0.47, 0.585], [0.62, 0.72], [0.79, 0.81], [0.81, 0.72], [0.68, 0.605]]),
    lightLine(0.024, [[0.54, 0.612], [0.64, 0.705], [0.77, 0.775]]), roundLamp(0.7, 0.675, 0.026),
  ],
  face: [
    opening(bothHalves([[0.22, 0.36], [0.32, 0.18]])),
    opening([[0.3, 0.4], [0.78, 0.5], [0.8, 0.2], [0.42, 0.19]], { mirror: true, frame: 'gloss', slats: 1, slat: 'gloss', slatFit: true }),
  ],
  tail_: [
    lens([[0.36, 0.87], [0.4, 0.925], [0.9, 0.925], [0.88, 0.8], [0.52, 0.8]]),
    lightLine(0.03, [[0.44, 0.895], [0.62, 0.895], [0.6, 0.835], [0.53, 0.835]]), lightLine(0.03, [[0.68, 0.895], [0.86, 0.895], [0.84, 0.835], [0.72, 0.835]]),
  ],
  rearFace: [
    opening([[0.54, 0.72], [0.87, 0.75], [0.86, 0.5], [0.7, 0.54]], { mirror: true, slats: 3, slatFit: true }),
    opening(bothHalves([[0.34, 0.46], [0.8, 0.38], [0.82, 0.21]]), { slats: 6, vertical: true }),
  ],
  plateY: 0.64, sideVents: [{ pts: [[0.0, 0.72], [-0.88, 0.86], [-0.86, 0.6], [-0.66, 0.36], [-0.64, 0.66]], depth: 0.045 }],
  lines: [{ pts: [[0, 0.72], [0.9, 0.66]], depth: 0.01 }],
  pipes: pipeQuad(0.06, 0.33, 0.046), wing: 'duck', wingPainted: false, extras: ['splitter'],
};

/** Lean as its name: an endless hood, a cabin over the rear axle, and one thread of light at each end. */
// biome-ignore format: a drawing reads best with its points side by side
const galgo: CompactCarDef = {
  id: 'galgo', pack: 'us', name: 'Galgo Turbo', style: 'Gran turismo americano de 6 em linha biturbo', shape: 'fastback',
  paint: 'purple', wheels: 'silver', rim: 'turbine', caliperHex: 0xc0c4ca, tireWidth: 0.28, archGap: 0.058,
  L: 4.76, W: 1.94, H: 1.2, wb: 2.86, fo: 0.92, wr: 0.36, cl: 0.11,
  ws: 0.36, rf: -0.3, rr: -1.05, rg: -2.14, hood: 0.88, nose: 0.58, tail: 0.9,
  bodyPts: [
    [-2.278, 0.28], [-2.314, 0.44], [-2.332, 0.64], [-2.345, 0.82], [-2.3, 0.89], [-2.14, 0.9], [-1.8, 0.925], [-1.4, 0.94], [-0.6, 0.84],
    [0.36, 0.88], [1.0, 0.88], [1.46, 0.86], [1.85, 0.765], [2.18, 0.635], [2.33, 0.55], [2.335, 0.44], [2.297, 0.16],
  ],
  cabinPts: [[-2.14, 0.9], [-1.05, 1.17], [-0.66, 1.2], [-0.3, 1.165], [0.36, 0.88]],
  cabinWidth: 0.72, roofRatio: 0.74, hipsRear: 0.045, hipsFront: 0.03, rearGlassInset: 0.04, roofBlack: true,
  dlo: windowsBackTo([[-0.9, 1.22], [-1.6, 1.04], [-1.1, 0.93]]), pillars: [],
  fullEnds: true, noseFace: { open: 0.06 }, fenderRamp: 0.45, fenders: { front: 0.06, rear: 0.06 }, planEnds: roundEnds([0.75, 2.4], [0.55, 2.7]),
  floor: { rear: 0.24 }, section: { shoulder: 0.14, tuck: 0.06, roll: 0.05, roofEdge: 0.045, endTuck: 0.08 },
  head: [
    lens([[-0.1, 0.565], [-0.1, 0.605], [0.56, 0.615], [0.78, 0.72], [0.81, 0.62], [0.62, 0.565]]),
    lightLine(0.022, [[0, 0.585], [0.58, 0.592], [0.77, 0.675]]),
  ],
  face: [opening(bothHalves([[0.5, 0.46], [0.66, 0.36], [0.58, 0.21]]), { frame: 'chrome', slats: 3, slat: 'gloss', slatFit: true })],
  tail_: [
    lens([[-0.1, 0.865], [0.8, 0.865], [0.85, 0.66], [0.77, 0.66], [0.73, 0.79], [-0.1, 0.79]]),
    lightLine(0.032, [[0, 0.828], [0.765, 0.828], [0.805, 0.69]]),
  ],
  rearFace: [opening(bothHalves([[0.56, 0.48], [0.72, 0.25]]), { slats: 7, vertical: true })], plateY: 0.64,
  vents: [[1.15, 0.28, 0.5, 0.1]], sideVents: [{ pts: [[0.98, 0.72], [0.2, 0.7], [0.92, 0.6]] }],
  pipes: [{ x: 0.8, y: 0.2, r: 0.04, side: true }, { x: 0.68, y: 0.2, r: 0.04, side: true }], wing: 'none', extras: ['splitter'],
};

/** A boulevard barge: a thin roof on a flat deck, a grille from side to side, and three round lamps each side of the tail. */
// biome-ignore format: a drawing reads best with its points side by side
const impalo: CompactCarDef = {
  id: 'impalo', pack: 'us', name: 'Imperador 64', style: 'Banheira americana V8 dos anos 60', shape: 'sedan', boxy: true,
  paint: 'teal', wheels: 'silver', stance: 'low', rim: 'hubcap', caliperHex: null, tireWidth: 0.215, archGap: 0.058, chromeTrim: true,
  L: 5.33, W: 1.98, H: 1.33, wb: 3.02, fo: 0.88, wr: 0.335, cl: 0.16,
  ws: 0.98, rf: 0.46, rr: -0.95, rg: -1.42, hood: 0.86, nose: 0.8, tail: 0.81,
  bodyPts: [
    [-2.52, 0.36], [-2.592, 0.5], [-2.61, 0.76], [-2.56, 0.81], [-1.42, 0.86], [0.98, 0.86],
    [1.9, 0.845], [2.55, 0.8], [2.61, 0.75], [2.582, 0.5], [2.519, 0.28],
  ],
  cabinPts: [[-1.42, 0.86], [-0.95, 1.3], [-0.25, 1.33], [0.46, 1.3], [0.98, 0.86]],
  cabinWidth: 0.88, roofRatio: 0.84, hipsRear: 0, hipsFront: 0, rearGlassInset: 0.04,
  dlo: windowsBackTo([[-0.76, 1.34], [-1.02, 0.9]]), pillars: [{ x: -0.08, w: 0.03 }, { x: 0.62, w: 0.02 }],
  fullEnds: true, planEnds: roundEnds([0.24, 4.5], [0.26, 4.2]), floor: { front: 0.24, rear: 0.32 },
  section: { shoulder: 0.05, tuck: 0.05, roll: 0.03, crown: 0.018, roofEdge: 0.055, endTuck: 0.05 },
  head: [roundLamp(0.77, 0.675, 0.066), roundLamp(0.61, 0.675, 0.066)], amber: [boxLamp(0.66, 0.37, 0.16, 0.04)],
  face: [
    { x: 0, y: 0.675, w: 1.72, h: 0.17, r: 0.03, frame: 'chrome', depth: 0.02 },
    { x: 0, y: 0.675, w: 1.04, h: 0.17, slats: 5, slat: 'chrome', depth: 0.02 },
  ],
  tail_: [0.76, 0.58, 0.4].flatMap((x) => [roundLamp(x, 0.69, 0.052), roundLamp(x, 0.69, 0.068, { lens: true })]),
  bumpers: { style: 'chrome', y: 0.49, h: 0.11, wrap: 0.35, guards: [0.4] }, plateY: 0.68, plateHigh: true,
  lines: [{ pts: [[-2.45, 0.74], [2.4, 0.76]], depth: 0.008 }], decals: ['molding', 'chromeRocker'], moldingY: 0.72,
  pipes: pipePair(0.62, 0.32, 0.032),
};

/** Broad and blunt, with four lamps in a split grille, stripes over a cowl hood, and one square lamp each side of the tail. */
// biome-ignore format: a drawing reads best with its points side by side
const chevaux: CompactCarDef = {
  id: 'chevaux', pack: 'us', name: 'Chevaux 454', style: 'Muscle car americano de 1970 com faixas', shape: 'coupe',
  paint: 'red', wheels: 'silver', rim: 'rally', caliperHex: null, tireWidth: 0.255, chromeTrim: true,
  L: 5, W: 1.92, H: 1.31, wb: 2.84, fo: 0.96, wr: 0.345, cl: 0.17,
  ws: 0.68, rf: 0.14, rr: -0.8, rg: -1.78, hood: 0.91, nose: 0.82, tail: 0.84,
  bodyPts: [
    [-2.362, 0.36], [-2.434, 0.47], [-2.455, 0.62], [-2.43, 0.77], [-2.34, 0.84], [-2.1, 0.875], [-1.78, 0.91], [-1.25, 0.94],
    [-0.5, 0.89], [0.68, 0.91], [1.54, 0.895], [2.1, 0.855], [2.38, 0.815], [2.45, 0.75], [2.443, 0.52], [2.366, 0.3],
  ],
  cabinPts: [[-1.78, 0.91], [-0.8, 1.275], [-0.33, 1.31], [0.14, 1.28], [0.68, 0.91]],
  cabinWidth: 0.84, roofRatio: 0.8, hipsRear: 0.02, hipsFront: 0.015, rearSail: 0.5, rearGlassInset: 0.1,
  dlo: windowsBackTo([[-0.62, 1.32], [-1.1, 1.08], [-0.84, 0.94]]), pillars: [{ x: -0.52, w: 0.02 }],
  fullEnds: true, planEnds: roundEnds([0.36, 3.4], [0.3, 3.8]), floor: { front: 0.26, rear: 0.32 },
  section: { shoulder: 0.11, tuck: 0.06, roll: 0.05, crown: 0.025, endTuck: 0.07 }, flare: { front: 0.024, rear: 0.024, band: 0.12 },
  head: [roundLamp(0.745, 0.7, 0.066), roundLamp(0.585, 0.7, 0.066)], amber: [boxLamp(0.66, 0.39, 0.12, 0.05)],
  face: [0.745, 0.645].map((y) => ({ x: 0, y, w: 0.92, h: 0.07, r: 0.01, frame: 'chrome' })),
  tail_: [boxLamp(0.66, 0.69, 0.22, 0.14, { lens: true }), boxLamp(0.66, 0.69, 0.18, 0.1)],
  tailPanel: [0.69, 0.07], bumpers: { style: 'chrome', y: 0.51, h: 0.1, rearH: 0.13, wrap: 0.3 }, plateY: 0.69, plateHigh: true,
  dome: [0.78, 1.9, 0.7, 0.05, 0.8], decals: ['hoodStripes', 'chromeRocker'],
  pipes: pipePair(0.54, 0.33, 0.04),
};

/** A beak with four square eyes, a scoop shaking through the hood, and one smoked band under a ducktail. */
// biome-ignore format: a drawing reads best with its points side by side
const fenix: CompactCarDef = {
  id: 'fenix', pack: 'us', name: 'Fênix 77', style: 'Cupê americano V8 de teto de vidro', shape: 'fastback',
  paint: 'gold', wheels: 'gold', rim: 'mesh', caliperHex: null, tireWidth: 0.25,
  L: 4.98, W: 1.87, H: 1.22, wb: 2.75, fo: 1.08, wr: 0.335, cl: 0.15,
  ws: 0.52, rf: -0.1, rr: -0.82, rg: -1.7, hood: 0.86, nose: 0.68, tail: 0.82,
  bodyPts: [
    [-2.401, 0.34], [-2.434, 0.45], [-2.445, 0.58], [-2.42, 0.74], [-2.35, 0.815], [-2.05, 0.845], [-1.7, 0.875], [-1.25, 0.885], [-0.5, 0.83],
    [0.52, 0.86], [1.41, 0.825], [1.95, 0.765], [2.26, 0.705], [2.39, 0.59], [2.445, 0.47], [2.417, 0.36], [2.372, 0.2],
  ],
  cabinPts: [[-1.7, 0.875], [-0.82, 1.19], [-0.46, 1.22], [-0.1, 1.19], [0.52, 0.86]],
  cabinWidth: 0.82, roofRatio: 0.77, hipsRear: 0.025, hipsFront: 0.012, rearGlassInset: 0.02, roofBlack: true,
  dlo: windowsBackTo(eased([[-0.62, 1.24], [-0.8, 1.08], [-0.86, 0.94], [-0.72, 0.86]])), pillars: [],
  fullEnds: true, planEnds: roundEnds([0.42, 3], [0.32, 3.5]), floor: { rear: 0.3 },
  section: { shoulder: 0.13, tuck: 0.07, roll: 0.05, crown: 0.025, roofEdge: 0.07, endTuck: 0.07 }, flare: { front: 0.024, rear: 0.024, band: 0.06 },
  head: [boxLamp(0.69, 0.635, 0.14, 0.085, { plain: true }), boxLamp(0.52, 0.635, 0.14, 0.085, { plain: true })], amber: [boxLamp(0.58, 0.33, 0.18, 0.04)],
  face: [
    opening([[0.05, 0.56], [0.1, 0.7], [0.79, 0.7], [0.79, 0.57]], { mirror: true, depth: 0.02 }),
    { x: 0.265, y: 0.635, w: 0.31, h: 0.12, mirror: true, slats: 3, depth: 0.02 },
    { x: 0.24, y: 0.33, w: 0.36, h: 0.07, mirror: true },
  ],
  tail_: [boxLamp(0.46, 0.7, 0.72, 0.15, { lens: true }), ...[0.745, 0.7, 0.655].map((y) => lightLine(0.026, [[0.15, y], [0.78, y]]))],
  tailPanel: [0.7, 0.17], diffuser: false, plateY: 0.5, plateFrontY: 0.44,
  scoop: { kind: 'shaker', x: 1.1, w: 0.38, l: 0.46, h: 0.075 }, sideIntake: [0.8, 0.7, 0.16, 0.09],
  pipes: pipeQuad(0.52, 0.31, 0.032), wing: 'duck',
};

/** The first Stallion: a jutting mouth with driving lamps in it, a scooped flank, and a roof that runs to the tail. */
// biome-ignore format: a drawing reads best with its points side by side
const stallion67: CompactCarDef = {
  id: 'stallion67', pack: 'us', name: 'Stallion 67', style: 'Fastback americano V8 clássico', shape: 'fastback',
  paint: 'arctic', wheels: 'silver', rim: 'rally', caliperHex: null, tireWidth: 0.24, chromeTrim: true,
  L: 4.66, W: 1.8, H: 1.27, wb: 2.74, fo: 0.84, wr: 0.33, cl: 0.17,
  ws: 0.58, rf: 0.1, rr: -0.62, rg: -1.98, hood: 0.87, nose: 0.8, tail: 0.89,
  bodyPts: [
    [-2.186, 0.35], [-2.252, 0.47], [-2.269, 0.64], [-2.285, 0.84], [-2.23, 0.89], [-1.98, 0.885], [-1.5, 0.9], [-0.95, 0.905],
    [-0.45, 0.855], [0.58, 0.87], [1.49, 0.855], [2.0, 0.82], [2.23, 0.79], [2.285, 0.74], [2.24, 0.52], [2.155, 0.3],
  ],
  cabinPts: [[-1.98, 0.885], [-0.62, 1.24], [-0.25, 1.27], [0.1, 1.245], [0.58, 0.87]],
  cabinWidth: 0.85, roofRatio: 0.79, hipsRear: 0.018, hipsFront: 0.004, rearSail: 0.3, rearGlassInset: 0.12,
  dlo: windowsBackTo([[-0.42, 1.28], [-0.66, 0.9]]), pillars: [{ x: 0.26, w: 0.02 }],
  fullEnds: true, planEnds: roundEnds([0.3, 3.8], [0.2, 4.5]), floor: { front: 0.26, rear: 0.31 },
  section: { shoulder: 0.06, tuck: 0.06, roll: 0.045, crown: 0.025, endTuck: 0.08 }, flare: { front: 0.018, rear: 0.018, band: 0.05 },
  head: [roundLamp(0.68, 0.69, 0.082), roundLamp(0.12, 0.675, 0.058, { plain: true })],
  face: [opening(bothHalves([[0.46, 0.77], [0.53, 0.7], [0.45, 0.58]]), { frame: 'chrome', depth: 0.045 }), { x: 0, y: 0.38, w: 0.8, h: 0.08, r: 0.04 }],
  tail_: [boxLamp(0.59, 0.735, 0.3, 0.19, { lens: true }), ...[0.495, 0.59, 0.685].map((x) => boxLamp(x, 0.735, 0.06, 0.155))],
  bumpers: { style: 'chrome', y: 0.51, h: 0.05, rearY: 0.56, wrap: 0.22 }, plateFrontY: 0.4, plateY: 0.44, plateHigh: true,
  sideVents: [{ pts: [[-0.6, 0.72], [-0.78, 0.7], [-0.78, 0.5], [-0.6, 0.46], [-0.68, 0.6]], depth: 0.025, frame: false }],
  lines: [{ pts: [[-0.7, 0.74], [2.0, 0.75]], depth: 0.009 }, { pts: [[-0.7, 0.46], [1.05, 0.4]] }], decals: ['hoodStripes'],
  pipes: pipePair(0.52, 0.33, 0.04), wing: 'lip',
};

/** Short in the deck and wide in the hips, with a toothed grille and a black scoop on the engine itself. */
// biome-ignore format: a drawing reads best with its points side by side
const barra70: CompactCarDef = {
  id: 'barra70', pack: 'us', name: 'Barra 70', style: 'Muscle car americano de arrancada', shape: 'coupe',
  paint: 'pink', wheels: 'black', rim: 'steelie', caliperHex: null, tireWidth: 0.275, chromeTrim: true,
  L: 4.74, W: 1.9, H: 1.25, wb: 2.74, fo: 0.98, wr: 0.34, cl: 0.16,
  ws: 0.5, rf: -0.04, rr: -1, rg: -1.62, hood: 0.87, nose: 0.74, tail: 0.94,
  bodyPts: [
    [-2.214, 0.36], [-2.286, 0.5], [-2.31, 0.68], [-2.325, 0.88], [-2.26, 0.935], [-1.95, 0.945], [-1.62, 0.95], [-1.15, 0.94],
    [-0.55, 0.86], [0.5, 0.87], [1.39, 0.84], [1.95, 0.785], [2.26, 0.74], [2.325, 0.68], [2.3, 0.48], [2.216, 0.27],
  ],
  cabinPts: [[-1.62, 0.95], [-1, 1.22], [-0.5, 1.25], [-0.04, 1.22], [0.5, 0.87]],
  cabinWidth: 0.8, roofRatio: 0.8, hipsRear: 0.03, hipsFront: 0.008, roofBlack: true, rearGlassInset: 0.06,
  dlo: windowsBackTo(eased([[-0.82, 1.26], [-1.06, 1.1], [-1.08, 1.0], [-0.8, 0.9]])), pillars: [],
  fullEnds: true, planEnds: roundEnds([0.28, 4], [0.26, 4]), floor: { front: 0.23, rear: 0.32 },
  section: { shoulder: 0.1, tuck: 0.08, roll: 0.07, crown: 0.022, endTuck: 0.08 },
  head: [roundLamp(0.71, 0.635, 0.074), roundLamp(0.42, 0.36, 0.052, { plain: true, fine: true })],
  face: [0.1, 0.29, 0.48].map((x) => ({ x, y: 0.635, w: 0.15, h: 0.13, r: 0.03, mirror: true, frame: 'chrome', slats: 2 })),
  tail_: [boxLamp(0.6, 0.79, 0.32, 0.15, { lens: true }), boxLamp(0.6, 0.825, 0.28, 0.042), boxLamp(0.6, 0.755, 0.28, 0.042)],
  tailPanel: [0.79, 0.21], bumpers: { style: 'chrome', y: 0.49, h: 0.05, rearY: 0.6, wrap: 0.25 }, plateFrontY: 0.38, plateY: 0.78, plateHigh: true,
  scoop: { kind: 'shaker', x: 1.15, w: 0.5, l: 0.52, h: 0.1 }, decals: ['sideStripe'],
  sideVents: [0.86, 0.78, 0.7].map((x) => ({ pts: [[x, 0.7], [x - 0.035, 0.7], [x - 0.035, 0.58], [x, 0.58]], depth: 0.012, frame: false })),
  pipes: pipePair(0.42, 0.42, 0.045), wing: 'pedestal', wingPainted: false,
};

/**
 * A drawing counts only once it is listed here, since PACK_CAR_DEFS spreads this array, last of
 * the four, and the specs are built from that. The order matters: the test compares it position by
 * position with PACK_MODELS, so moving a car means moving its id there too. In each drawing above,
 * rg, rr, rf and ws repeat the first, second, second-to-last and last stations of cabinPts, and H
 * repeats its greatest height. For toross those are -1.68, -0.9, 0.06, 0.68 and 1.29. Change a
 * cabin point and its twin together, or the two descriptions of one roof drift apart.
 */
export const AMERICAN_PACK: readonly CompactCarDef[] = [
  toross,
  desafio,
  carga69,
  corsario,
  galgo,
  impalo,
  chevaux,
  fenix,
  stallion67,
  barra70,
];
