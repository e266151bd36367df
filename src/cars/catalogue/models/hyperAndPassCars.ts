/** The five hypercars and the three cars of the second season pass, drawn by hand. */
import type { CarSpec } from '@/cars/catalogue/CarSpec';
import { S2_NAMES } from '@/cars/catalogue/passS2Cars';
import {
  bothHalves,
  boxLamp,
  eased,
  lens,
  lightLine,
  opening,
  pipePair,
  pipeQuad,
  polyLamp,
  ringLamp,
  roundEnds,
  roundLamp,
  windowsBackTo,
} from './drawing';

/** Round and massive: a horseshoe grille, eight square eyes, a chrome C round each door, one bar of light behind. */
// biome-ignore format: a drawing reads best with its points side by side
const hiperion: CarSpec = {
  id: 'hiperion', name: 'Hiperion 16', style: 'Hiper-carro de 16 cilindros · exclusivo', perf: 'hyper',
  signature: { paint: 'navy', wheels: 'black', stance: 'low' },
  length: 4.56, width: 2.04, clearance: 0.11, wheelR: 0.365, wheelbase: 2.71, wheelShift: 0,
  tireWidth: 0.31, archGap: 0.055, rim: 'twin', spokes: 10, caliperHex: 0x2f6bff,
  body: [
    [-2.19, 0.28], [-2.23, 0.42], [-2.245, 0.62], [-2.235, 0.8], [-2.16, 0.89], [-1.85, 0.94], [-1.35, 0.96], [-0.5, 0.88],
    [0.4, 0.83], [1.0, 0.865], [1.36, 0.872], [1.72, 0.79], [2.02, 0.685], [2.19, 0.585], [2.245, 0.4], [2.235, 0.14],
  ],
  cabin: [[-1.7, 0.95], [-0.55, 1.17], [-0.1, 1.205], [0.32, 1.16], [1.05, 0.868]],
  cabinWidth: 0.76, roofRatio: 0.76, roof: [-0.55, 0.32, 1.205], rearGlassInset: 0.24,
  dlo: windowsBackTo(eased([[-0.2, 1.22], [-0.5, 1.1], [-0.56, 0.9]])), pillars: [],
  fullEnds: true, noseFace: { open: 0.08 }, fenderRamp: 0.35, fenders: { front: 0.055, rear: 0.04 },
  planEnds: roundEnds([0.7, 2.7], [0.42, 3]), hipsFront: 0.012, hipsRear: 0.025, floor: { rear: 0.2 },
  section: { shoulder: 0.16, tuck: 0.03, roll: 0.05, roofEdge: 0.08, endTuck: 0.04 },
  head: [
    lens([[0.42, 0.61], [0.44, 0.685], [0.85, 0.725], [0.87, 0.635]]),
    boxLamp(0.5, 0.652, 0.06, 0.045), boxLamp(0.6, 0.66, 0.06, 0.045), boxLamp(0.7, 0.668, 0.06, 0.045), boxLamp(0.795, 0.676, 0.055, 0.045),
  ],
  tail: [boxLamp(0, 0.8, 1.72, 0.075, { lens: true, mirror: false }), lightLine(0.036, [[0, 0.8], [0.82, 0.8]])],
  front: 'superIntake', plateY: 0.58, plateFrontY: 0.235,
  face: [
    opening(bothHalves([[0.06, 0.66], [0.14, 0.625], [0.2, 0.545], [0.215, 0.45], [0.185, 0.34]]), { frame: 'chrome', slats: 6, slatFit: true }),
    opening([[0.31, 0.22], [0.33, 0.42], [0.84, 0.5], [0.87, 0.22]], { mirror: true, frame: 'gloss', slats: 1, slat: 'gloss', slatFit: true }),
  ],
  rearFace: [
    opening(bothHalves([[0.8, 0.87], [0.9, 0.8], [0.86, 0.62], [0.5, 0.5]])),
    opening(bothHalves([[0.3, 0.43], [0.44, 0.35], [0.8, 0.37], [0.84, 0.21]]), { slats: 6, vertical: true }),
  ],
  sideTrim: [{ pts: eased([[-0.3, 0.87], [-0.72, 0.84], [-0.86, 0.56], [-0.62, 0.3], [0.85, 0.27]]), w: 0.05, chrome: true, lift: 0.012 }],
  sideVents: [{ pts: [[-0.5, 0.81], [-0.68, 0.77], [-0.77, 0.57], [-0.64, 0.4], [-0.6, 0.6]], frame: false }],
  pipes: pipeQuad(0.06, 0.33, 0.05), wing: 'lip', wingPainted: true, extras: ['splitter'],
};

/** An endurance racer: a narrow bubble between four tall fenders, upright lamps, and a fin that runs into the wing. */
// biome-ignore format: a drawing reads best with its points side by side
const sarthe: CarSpec = {
  id: 'sarthe', name: 'Sarthe P1', style: 'Protótipo de 24 horas · exclusivo', perf: 'hyper',
  signature: { paint: 'white', wheels: 'black', stance: 'low' },
  length: 4.9, width: 1.98, clearance: 0.07, wheelR: 0.36, wheelbase: 3, wheelShift: -0.05,
  tireWidth: 0.32, archGap: 0.055, rim: 'rally', spokes: 6, caliperHex: 0xff3b1f,
  body: [
    [-2.38, 0.3], [-2.405, 0.42], [-2.412, 0.56], [-2.39, 0.68], [-2.25, 0.745], [-1.9, 0.83], [-1.55, 0.862], [-1.1, 0.8], [-0.5, 0.7],
    [0.2, 0.67], [0.7, 0.71], [1.1, 0.81], [1.45, 0.862], [1.8, 0.77], [2.12, 0.56], [2.33, 0.38], [2.41, 0.25], [2.41, 0.1],
  ],
  cabin: [[-1.4, 0.85], [-0.1, 1.09], [0.2, 1.14], [0.5, 1.11], [1.1, 0.81]],
  cabinWidth: 0.56, roofRatio: 0.76, roof: [-0.1, 0.5, 1.14], rearGlassInset: 0.5,
  dlo: [[1.1, 0.84], [0.6, 1.2], [0.05, 1.15], [-0.25, 0.92], [0.05, 0.8], [0.7, 0.78]], pillars: [],
  fullEnds: true, fenderRamp: 0.35, fenders: { front: 0.13, rear: 0.07 },
  planEnds: roundEnds([0.5, 3.6], [0.2, 4.5]), hipsFront: 0.01, hipsRear: 0.01, floor: { rear: 0.26 },
  section: { shoulder: 0.1, tuck: 0, roll: 0.02, roofEdge: 0.09, endTuck: 0 },
  head: [
    lens([[0.62, 0.46], [0.64, 0.78], [0.84, 0.8], [0.87, 0.46]]),
    lightLine(0.03, [[0.83, 0.5], [0.81, 0.76]]), boxLamp(0.715, 0.53, 0.1, 0.05), boxLamp(0.715, 0.62, 0.1, 0.05), boxLamp(0.715, 0.71, 0.1, 0.05),
  ],
  tail: [
    lens([[0.78, 0.4], [0.78, 0.72], [0.9, 0.72], [0.9, 0.4]]), lightLine(0.05, [[0.84, 0.44], [0.84, 0.68]]),
    lightLine(0.028, [[0, 0.68], [0.7, 0.68]]),
  ],
  front: 'gt3', plateY: 0.54, plateFrontY: 0.2, handle: 'none',
  face: [opening([[0.24, 0.13], [0.16, 0.42], [0.5, 0.44], [0.58, 0.3], [0.82, 0.28], [0.82, 0.13]], { mirror: true, depth: 0.06 })],
  rearFace: [opening(bothHalves([[0.72, 0.63], [0.72, 0.45]])), opening(bothHalves([[0.72, 0.43], [0.72, 0.27]]), { slats: 6, vertical: true })],
  vents: [[1.55, 0.66, 0.3, 0.2], [1.85, 0, 0.3, 0.5]], sideVents: [{ pts: [[0.95, 0.62], [0.3, 0.5], [0.1, 0.22], [0.95, 0.2]], depth: 0.07, frame: false }],
  fin: { from: -0.05, to: -2.3, top: [1.08, 1.07], thick: 0.022 },
  pipes: pipePair(0.44, 0.55, 0.045), wing: 'lmp', wingPainted: false, extras: ['splitter'],
};

/** The longest wedge, cut with a knife: arrowheads of light, hexagonal mouths and two huge pipes set high. */
// biome-ignore format: a drawing reads best with its points side by side
const furia: CarSpec = {
  id: 'furia', name: 'Fúria V12', style: 'Cunha de V12 · exclusivo', perf: 'hyper',
  signature: { paint: 'lime', wheels: 'black', stance: 'low' },
  length: 4.94, width: 2.04, clearance: 0.1, wheelR: 0.365, wheelbase: 2.7, wheelShift: -0.02,
  tireWidth: 0.32, archGap: 0.056, rim: 'turbine', spokes: 10, caliperHex: 0xff7a1a,
  body: [
    [-2.33, 0.3], [-2.39, 0.44], [-2.42, 0.64], [-2.43, 0.8], [-2.38, 0.875], [-2.0, 0.92], [-1.37, 0.95], [-0.5, 0.87],
    [0.5, 0.8], [1.0, 0.845], [1.33, 0.872], [1.7, 0.77], [2.08, 0.6], [2.35, 0.46], [2.435, 0.36], [2.42, 0.13],
  ],
  cabin: [[-2.0, 0.92], [-0.7, 1.1], [-0.35, 1.13], [0, 1.135], [0.35, 1.1], [1.33, 0.872]],
  cabinWidth: 0.76, roofRatio: 0.7, roof: [-0.7, 0.35, 1.135], roofBlack: true, rearGlassInset: 0.12, rearSail: 0.5,
  dlo: windowsBackTo([[-0.3, 1.18], [-0.82, 1.04], [-0.4, 0.88]]), pillars: [],
  fullEnds: true, noseFace: { open: 0.04 }, fenderRamp: 0.3, fenders: { front: 0.045, rear: 0.03 },
  planEnds: roundEnds([0.8, 2.3], [0.28, 3.4]), hipsFront: 0.005, hipsRear: 0.03, floor: { rear: 0.23 },
  section: { shoulder: 0.04, roofEdge: 0.035, endTuck: 0.03, curve: [[0.1, 0.985], [0.32, 0.955], [0.66, 1], [0.8, 0.97], [1.0, 0.9]] },
  head: [
    lens([[0.44, 0.53], [0.6, 0.68], [0.82, 0.75], [0.76, 0.63], [0.82, 0.53]]),
    lightLine(0.028, [[0.76, 0.705], [0.62, 0.645], [0.53, 0.56], [0.75, 0.562]]),
  ],
  tail: [
    lens([[0.34, 0.8], [0.38, 0.86], [0.9, 0.865], [0.92, 0.73], [0.44, 0.73]]),
    lightLine(0.03, [[0.54, 0.835], [0.45, 0.795], [0.54, 0.757]]), lightLine(0.03, [[0.7, 0.835], [0.61, 0.795], [0.7, 0.757]]),
    lightLine(0.03, [[0.86, 0.835], [0.77, 0.795], [0.86, 0.757]]),
  ],
  front: 'huracan', plateY: 0.47,
  face: [
    opening([[0.3, 0.28], [0.42, 0.42], [0.8, 0.45], [0.86, 0.3], [0.8, 0.17], [0.38, 0.16]], { mirror: true, frame: 'gloss', slats: 2, vertical: true, slat: 'gloss' }),
    opening(bothHalves([[0.22, 0.3], [0.29, 0.16]])),
  ],
  rearFace: [
    opening([[0.36, 0.6], [0.46, 0.69], [0.9, 0.69], [0.88, 0.48], [0.48, 0.48]], { mirror: true, slats: 3, slatFit: true }),
    opening(bothHalves([[0.16, 0.78], [0.26, 0.68], [0.16, 0.58]])),
    opening(bothHalves([[0.3, 0.36], [0.82, 0.41], [0.86, 0.24]]), { slats: 6, vertical: true }),
  ],
  sideVents: [{ pts: [[-0.1, 0.68], [-0.88, 0.86], [-0.9, 0.56], [-0.76, 0.3], [-0.58, 0.32]], depth: 0.06 }],
  pipes: pipePair(0.08, 0.68, 0.07), wing: 'pedestal', wingPainted: false, extras: ['engineSlats', 'splitter'],
};

/** A racer of the eighties: a flat nose with lamps under glass, ducts everywhere, and a tail squared off by its wing. */
// biome-ignore format: a drawing reads best with its points side by side
const quaranta: CarSpec = {
  id: 'quaranta', name: 'Quaranta 87', style: 'Clássico biturbo dos anos 80 · exclusivo', perf: 'hyper',
  signature: { paint: 'red', wheels: 'silver' },
  length: 4.36, width: 1.97, clearance: 0.12, wheelR: 0.335, wheelbase: 2.45, wheelShift: 0,
  tireWidth: 0.31, archGap: 0.058, rim: 'rally', spokes: 5,
  body: [
    [-2.1, 0.3], [-2.135, 0.42], [-2.145, 0.6], [-2.14, 0.78], [-2.1, 0.855], [-1.9, 0.87], [-1.22, 0.875], [-0.4, 0.81],
    [0.4, 0.775], [0.9, 0.805], [1.22, 0.812], [1.55, 0.72], [1.9, 0.57], [2.09, 0.47], [2.145, 0.36], [2.14, 0.15],
  ],
  cabin: [[-1.85, 0.87], [-0.45, 1.1], [-0.1, 1.125], [0.22, 1.095], [0.95, 0.808]],
  cabinWidth: 0.74, roofRatio: 0.76, roof: [-0.45, 0.22, 1.125], rearGlassInset: 0.05,
  dlo: windowsBackTo([[-0.35, 1.16], [-0.95, 0.97], [-0.8, 0.88]]), pillars: [{ x: -0.42, w: 0.08 }],
  fullEnds: true, noseFace: { open: 0.05 }, planEnds: roundEnds([0.45, 3.4], [0.16, 4.5]), hipsFront: 0, hipsRear: 0.015, floor: { rear: 0.25 },
  section: { shoulder: 0.055, tuck: 0.015, roll: 0.04, crown: 0.015, roofEdge: 0.05, endTuck: 0.03 }, flare: { front: 0.016, rear: 0.016 },
  head: [lens([[0.44, 0.52], [0.45, 0.62], [0.81, 0.62], [0.83, 0.52]]), boxLamp(0.58, 0.57, 0.22, 0.06, { plain: true })],
  amber: [boxLamp(0.76, 0.57, 0.08, 0.06)],
  tail: [roundLamp(0.56, 0.72, 0.068), ringLamp(0.75, 0.72, 0.052, 0.034), roundLamp(0.75, 0.72, 0.072, { lens: true }), roundLamp(0.56, 0.72, 0.072, { lens: true })],
  tailPanel: [0.72, 0.2], front: 'default', plateY: 0.72,
  face: [
    { x: 0, y: 0.29, w: 0.86, h: 0.15, r: 0.04, slats: 2 },
    { x: 0.67, y: 0.29, w: 0.26, h: 0.13, r: 0.03, mirror: true },
  ],
  rearFace: [opening(bothHalves([[0.84, 0.46], [0.84, 0.29]]))],
  vents: [[1.55, 0.26, 0.26, 0.11], [-1.55, 0.78, 0.36, 0.12]],
  sideVents: [{ pts: [[-0.2, 0.69], [-0.78, 0.77], [-0.78, 0.62]] }, { pts: [[-0.3, 0.32], [-0.76, 0.42], [-0.76, 0.26]] }],
  sideTrim: [{ pts: [[-2.0, 0.52], [1.85, 0.48]], w: 0.022 }],
  pipes: [{ x: -0.1, y: 0.345, r: 0.045 }, { x: 0, y: 0.345, r: 0.036 }, { x: 0.1, y: 0.345, r: 0.045 }],
  wing: 'hoop', wingPainted: true, extras: ['engineSlats'],
};

/** The secret one: a drop of water with a visor for a cabin, and a single thread of light round each end. */
// biome-ignore format: a drawing reads best with its points side by side
const fantasma: CarSpec = {
  id: 'fantasma', name: 'Fantasma', style: '???', perf: 'hyper', fixedPaint: 'ghost',
  signature: { paint: 'white', wheels: 'white', stance: 'low' },
  length: 4.75, width: 1.99, clearance: 0.1, wheelR: 0.355, wheelbase: 2.745, wheelShift: -0.02,
  tireWidth: 0.3, archGap: 0.056, rim: 'turbine', spokes: 10, caliperHex: 0x9ff3ff,
  body: [
    [-2.26, 0.3], [-2.32, 0.43], [-2.34, 0.58], [-2.32, 0.7], [-2.2, 0.78], [-1.85, 0.86], [-1.39, 0.9], [-0.6, 0.8],
    [0.3, 0.74], [0.95, 0.815], [1.35, 0.852], [1.72, 0.76], [2.06, 0.6], [2.27, 0.47], [2.34, 0.34], [2.32, 0.13],
  ],
  cabin: [[-1.9, 0.852], [-0.45, 1.1], [0, 1.135], [0.42, 1.095], [1.25, 0.85]],
  cabinWidth: 0.66, roofRatio: 0.7, roof: [-0.45, 0.42, 1.135], roofBlack: true, rearGlassInset: 0.03,
  dlo: windowsBackTo(eased([[-0.5, 1.16], [-1.15, 1.0], [-0.6, 0.86]])), pillars: [], handle: 'none',
  fullEnds: true, noseFace: { open: 0.1 }, fenderRamp: 0.3, fenders: { front: 0.1, rear: 0.09 },
  planEnds: roundEnds([0.9, 2.4], [0.7, 2.6]), hipsFront: 0.02, hipsRear: 0.035, floor: { rear: 0.24 },
  section: { shoulder: 0.17, tuck: 0.05, roll: 0.05, roofEdge: 0.12, endTuck: 0.06 },
  head: [
    lens([[-0.1, 0.495], [0.5, 0.52], [0.68, 0.62], [0.76, 0.78], [0.82, 0.76], [0.78, 0.57], [0.56, 0.46], [-0.1, 0.44]]),
    lightLine(0.028, eased([[0, 0.467], [0.53, 0.485], [0.74, 0.59], [0.785, 0.745]])),
  ],
  tail: [
    lens([[-0.1, 0.735], [0.66, 0.75], [0.84, 0.7], [0.84, 0.5], [0.76, 0.5], [0.74, 0.64], [0.62, 0.675], [-0.1, 0.67]]),
    lightLine(0.032, eased([[0, 0.702], [0.66, 0.715], [0.79, 0.67], [0.8, 0.53]])),
  ],
  front: 'superIntake', plateY: 0.52, plateFrontY: 0.2,
  face: [opening(bothHalves([[0.4, 0.3], [0.72, 0.38], [0.76, 0.17]]), { frame: 'gloss', slats: 4, vertical: true, slat: 'gloss' })],
  rearFace: [opening(bothHalves([[0.56, 0.62], [0.68, 0.56], [0.7, 0.4]])), opening(bothHalves([[0.7, 0.41], [0.7, 0.25]]), { slats: 6, vertical: true })],
  sideVents: [{ pts: [[0.7, 0.56], [-0.85, 0.7], [-0.88, 0.42], [-0.4, 0.5]], depth: 0.05, frame: false }],
  pipes: pipePair(0.48, 0.51, 0.055), wing: 'duck', wingPainted: true, extras: [],
};

/** A chiselled front-engined GT: a slot under the hood's edge, vents under its tail lamps, three pipes in a triangle. */
// biome-ignore format: a drawing reads best with its points side by side
const kaminari: CarSpec = {
  id: 's2_kaminari', name: S2_NAMES.s2_kaminari, style: 'GT japonês de motor V10 dianteiro · Passe S2',
  signature: { paint: 'white', wheels: 'silver' },
  length: 4.505, width: 1.895, clearance: 0.12, wheelR: 0.345, wheelbase: 2.605, wheelShift: 0.08,
  tireWidth: 0.285, archGap: 0.055, rim: 'split10',
  body: [
    [-2.17, 0.28], [-2.205, 0.42], [-2.218, 0.62], [-2.21, 0.82], [-2.15, 0.92], [-1.9, 0.945], [-1.3, 0.945], [-0.5, 0.865],
    [0.2, 0.845], [0.66, 0.865], [1.38, 0.832], [1.78, 0.745], [2.06, 0.645], [2.185, 0.55], [2.218, 0.38], [2.21, 0.15],
  ],
  cabin: [[-1.62, 0.948], [-0.75, 1.185], [-0.38, 1.215], [-0.02, 1.175], [0.66, 0.865]],
  cabinWidth: 0.78, roofRatio: 0.76, roof: [-0.75, -0.02, 1.215], rearGlassInset: 0.09, rearSail: 0.3,
  dlo: windowsBackTo([[-0.55, 1.24], [-1.05, 1.06], [-0.7, 0.92]]), pillars: [{ x: -0.66, w: 0.03, lean: 0.3 }],
  fullEnds: true, noseFace: { open: 0.05 }, planEnds: roundEnds([0.62, 2.7], [0.3, 3.4]), hipsFront: 0.012, hipsRear: 0.03, floor: { rear: 0.21 },
  section: { shoulder: 0.07, tuck: 0.02, roll: 0.05, crown: 0.03, roofEdge: 0.05, endTuck: 0.03 }, flare: { front: 0.02, rear: 0.02 },
  head: [
    lens([[0.46, 0.59], [0.6, 0.71], [0.79, 0.775], [0.81, 0.66], [0.7, 0.6]]),
    roundLamp(0.715, 0.685, 0.04), lightLine(0.024, [[0.6, 0.675], [0.54, 0.612], [0.66, 0.622]]),
  ],
  tail: [
    lens([[0.36, 0.87], [0.82, 0.9], [0.85, 0.79], [0.5, 0.795]]),
    lightLine(0.034, [[0.46, 0.848], [0.79, 0.865], [0.805, 0.82]]),
  ],
  face: [
    opening(bothHalves([[0.42, 0.6], [0.38, 0.565]])), opening(bothHalves([[0.3, 0.42], [0.42, 0.19]]), { slats: 3, slatFit: true }),
    opening([[0.5, 0.47], [0.79, 0.52], [0.77, 0.2], [0.66, 0.2]], { mirror: true, frame: 'gloss' }),
  ],
  rearFace: [
    opening([[0.42, 0.76], [0.84, 0.76], [0.82, 0.46], [0.66, 0.48]], { mirror: true, slats: 4, slatFit: true }),
    opening(bothHalves([[0.1, 0.46], [0.24, 0.34], [0.72, 0.33], [0.76, 0.22]])),
  ],
  plateY: 0.72, vents: [[1.45, 0.34, 0.26, 0.13]],
  sideVents: [{ pts: [[-0.45, 0.8], [-0.88, 0.85], [-0.8, 0.74]] }, { pts: [[-0.4, 0.28], [-0.76, 0.48], [-0.76, 0.26]] }],
  lines: [{ pts: [[-0.4, 0.74], [0.9, 0.7]] }],
  pipes: [{ x: -0.085, y: 0.27, r: 0.046 }, { x: 0.085, y: 0.27, r: 0.046 }, { x: 0, y: 0.345, r: 0.046 }], wing: 'lip', wingPainted: true, extras: [],
};

/** A glass teardrop under flying buttresses, with dark eye sockets and hairlines of light on an open tail. */
// biome-ignore format: a drawing reads best with its points side by side
const albion: CarSpec = {
  id: 's2_albion', name: S2_NAMES.s2_albion, style: 'Superesportivo britânico de motor central V8 biturbo · Passe S2',
  signature: { paint: 'lava', wheels: 'graphite' },
  length: 4.543, width: 1.93, clearance: 0.11, wheelR: 0.335, wheelbase: 2.67, wheelShift: -0.0835,
  tireWidth: 0.285, archGap: 0.055, rim: 'multi', spokes: 5,
  body: [
    [-2.17, 0.3], [-2.22, 0.44], [-2.238, 0.62], [-2.23, 0.77], [-2.16, 0.85], [-1.85, 0.885], [-1.42, 0.9], [-0.6, 0.83],
    [0.3, 0.77], [0.9, 0.8], [1.25, 0.812], [1.62, 0.73], [1.96, 0.6], [2.17, 0.48], [2.238, 0.36], [2.22, 0.14],
  ],
  cabin: [[-1.55, 0.897], [-0.5, 1.145], [-0.08, 1.185], [0.32, 1.14], [1.12, 0.812]],
  cabinWidth: 0.72, roofRatio: 0.74, roof: [-0.5, 0.32, 1.185], roofBlack: true, rearGlassInset: 0.04,
  dlo: windowsBackTo(eased([[-0.5, 1.2], [-1.1, 1.0], [-0.6, 0.88]])), pillars: [{ x: -0.42, w: 0.03, lean: 0.3 }],
  buttress: { to: -2.05, lat: 0.74, w: 0.24, t: 0.045 },
  fullEnds: true, noseFace: { open: 0.08 }, fenderRamp: 0.3, fenders: { front: 0.07, rear: 0.04 },
  planEnds: roundEnds([0.8, 2.4], [0.45, 2.8]), hipsFront: 0.015, hipsRear: 0.025, floor: { rear: 0.24 },
  section: { shoulder: 0.14, tuck: 0.05, roll: 0.05, roofEdge: 0.09, endTuck: 0.05 },
  head: [
    lens([[0.46, 0.53], [0.54, 0.64], [0.7, 0.71], [0.78, 0.66], [0.78, 0.48], [0.7, 0.39], [0.56, 0.43]]),
    lightLine(0.026, [[0.51, 0.54], [0.66, 0.575], [0.755, 0.57]]), roundLamp(0.68, 0.64, 0.028),
  ],
  tail: [lightLine(0.03, eased([[0.34, 0.79], [0.7, 0.81], [0.8, 0.77], [0.81, 0.68]])), lens([[0.3, 0.76], [0.3, 0.82], [0.72, 0.84], [0.84, 0.79], [0.845, 0.65], [0.77, 0.65], [0.72, 0.76]])],
  face: [opening(bothHalves([[0.3, 0.33], [0.5, 0.29], [0.74, 0.31], [0.74, 0.17]]), { slats: 2, vertical: true, slat: 'gloss' })],
  rearFace: [
    opening(bothHalves([[0.74, 0.77], [0.76, 0.62], [0.4, 0.56]]), { slats: 3, slatFit: true }),
    opening(bothHalves([[0.5, 0.38], [0.72, 0.44], [0.76, 0.25]]), { slats: 6, vertical: true }),
  ],
  plateY: 0.46, vents: [[1.55, 0.3, 0.24, 0.12]], sideVents: [{ pts: [[0.75, 0.54], [0, 0.3], [0.78, 0.27]], frame: false }, { pts: [[-0.2, 0.7], [-1.0, 0.78], [-0.95, 0.66]], frame: false }],
  pipes: pipePair(0.24, 0.65, 0.052), wing: 'lip', wingPainted: false, extras: ['splitter'],
};

/** Half of it is hood: a snake's eyes over a crossed mouth, deep gills, a tiny cabin and pipes in the sills. */
// biome-ignore format: a drawing reads best with its points side by side
const cascavel: CarSpec = {
  id: 's2_cascavel', name: S2_NAMES.s2_cascavel, style: 'Esportivo americano V10 de capô gigante · Passe S2',
  signature: { paint: 'blue', wheels: 'silver' },
  length: 4.463, width: 1.941, clearance: 0.11, wheelR: 0.335, wheelbase: 2.51, wheelShift: 0.1865,
  tireWidth: 0.31, archGap: 0.055, rim: 'twin', spokes: 5, caliperHex: 0xc8102e,
  body: [
    [-2.13, 0.3], [-2.175, 0.42], [-2.187, 0.6], [-2.17, 0.78], [-2.1, 0.88], [-1.8, 0.92], [-1.1, 0.925], [-0.4, 0.85],
    [0.3, 0.865], [0.9, 0.86], [1.44, 0.82], [1.8, 0.73], [2.05, 0.625], [2.165, 0.52], [2.198, 0.36], [2.185, 0.14],
  ],
  cabin: [[-1.75, 0.922], [-0.92, 1.18], [-0.6, 1.22], [-0.28, 1.18], [0.3, 0.865]],
  cabinWidth: 0.74, roofRatio: 0.76, roof: [-0.92, -0.28, 1.22], rearGlassInset: 0.06,
  dlo: windowsBackTo(eased([[-0.65, 1.24], [-1.0, 1.1], [-1.05, 1.0], [-0.8, 0.92]])), pillars: [],
  fullEnds: true, noseFace: { open: 0.08 }, fenderRamp: 0.6, fenders: { front: 0.05, rear: 0.03 },
  planEnds: roundEnds([0.7, 2.5], [0.55, 2.7]), hipsFront: 0.02, hipsRear: 0.04, floor: { rear: 0.23 },
  section: { shoulder: 0.18, tuck: 0.04, roll: 0.06, roofEdge: 0.09, endTuck: 0.05 },
  head: [
    lens([[0.44, 0.575], [0.56, 0.68], [0.77, 0.765], [0.8, 0.68], [0.7, 0.595]]),
    roundLamp(0.62, 0.645, 0.034), lightLine(0.024, [[0.52, 0.592], [0.69, 0.612], [0.76, 0.68], [0.755, 0.725]]),
  ],
  tail: [
    lens([[0.34, 0.8], [0.44, 0.85], [0.74, 0.855], [0.83, 0.79], [0.76, 0.73], [0.5, 0.745]]),
    polyLamp([[0.41, 0.8], [0.46, 0.825], [0.73, 0.83], [0.79, 0.79], [0.745, 0.757], [0.51, 0.77]]),
  ],
  face: [
    opening([[0.02, 0.53], [0.38, 0.53], [0.46, 0.44], [0.02, 0.44]], { mirror: true }),
    opening([[0.02, 0.405], [0.46, 0.405], [0.36, 0.28], [0.02, 0.28]], { mirror: true }),
    opening([[0.58, 0.4], [0.76, 0.45], [0.76, 0.22], [0.54, 0.21]], { mirror: true, frame: 'gloss' }),
  ],
  rearFace: [
    opening(bothHalves([[0.5, 0.42], [0.68, 0.24]]), { slats: 5, vertical: true }),
    opening([[0.68, 0.64], [0.83, 0.66], [0.82, 0.46]], { mirror: true }),
  ],
  plateY: 0.6, plateFrontY: 0.225, dome: [0.7, 2, 0.44, 0.045], vents: [[1.3, 0.42, 0.44, 0.14]],
  sideVents: [{ pts: [[0.96, 0.76], [0.25, 0.74], [0.6, 0.6], [0.78, 0.36], [0.94, 0.36]], depth: 0.06, frame: false }],
  pipes: [{ x: -0.5, y: 0.2, r: 0.055, side: true }], wing: 'duck', wingPainted: true, extras: ['splitter'],
};

/**
 * Each of these five sets `perf: 'hyper'` and picks its own `front`, which the pass cars below
 * leave unset, so a car moved between the lists needs both looked at. Point counts grow where
 * `eased` is used: each pass turns n points into 2n - 2 and keeps both ends. The three-point rear
 * edge of `fantasma` thus goes from 3 to 4 to 6, and `windowsBackTo` adds four more for an outline
 * of ten. Because the ends stay put, it still reads -0.5 for the top and -0.6 for the bottom.
 */
export const HYPERCARS: readonly CarSpec[] = [hiperion, sarthe, furia, quaranta, fantasma];
/**
 * These three take their `name` from `S2_NAMES` under the same key as their `id`, so renaming an
 * id means changing the spec and that table together. They stay out of `HYPERCARS`, so code that
 * wants every car drawn here has to read both arrays. Mirrored openings must stop short of the
 * centre line if a bar is to remain: the mouth of `cascavel` starts at x 0.02, which leaves an
 * upright 0.04 wide once mirrored, and the gap from y 0.405 to 0.44 leaves a crossbar 0.035 high.
 * Starting at 0 would close the upright.
 */
export const PASS_S2_CARS: readonly CarSpec[] = [kaminari, albion, cascavel];
