/** The imported sports cars, drawn by hand. Outlines lie 5 cm inside the finished skin; lamps and openings lie on it. */
import type { CarSpec } from '@/cars/catalogue/CarSpec';
import {
  bothHalves,
  boxLamp,
  eased,
  lens,
  lightLine,
  opening,
  oval,
  pipePair,
  pipeQuad,
  polyLamp,
  ringLamp,
  roundEnds,
  roundLamp,
  windowsBackTo,
} from './drawing';

/** A teardrop on wide hips, with round eyes and one blade of light across the tail. */
// biome-ignore format: a drawing reads best with its points side by side
const aero: CarSpec = {
  id: 'aero', name: 'Aero RS', style: 'Cupê de motor traseiro',
  length: 4.57, width: 1.98, tubWidth: 1.92, clearance: 0.14, wheelR: 0.35, wheelbase: 2.46, wheelShift: 0.03,
  body: [
    [-2.25, 0.27], [-2.28, 0.38], [-2.288, 0.51], [-2.27, 0.64], [-2.225, 0.75], [-2.11, 0.835], [-1.88, 0.905],
    [-1.62, 0.95], [-1.2, 0.935], [-0.7, 0.89], [-0.2, 0.85], [0.4, 0.82], [0.93, 0.81], [1.26, 0.785], [1.55, 0.735],
    [1.82, 0.665], [2.03, 0.595], [2.17, 0.525], [2.245, 0.445], [2.27, 0.36], [2.25, 0.22],
  ],
  cabin: [[-1.62, 0.955], [-0.9, 1.18], [-0.22, 1.262], [0.22, 1.21], [0.93, 0.825]],
  cabinWidth: 0.76, roof: [-0.9, 0.22, 1.262], rearGlassInset: 0.1,
  dlo: windowsBackTo(eased([[-0.3, 1.26], [-0.75, 1.17], [-1.2, 1.04], [-1.2, 1.0], [-0.95, 0.95]])),
  pillars: [{ x: -0.6, w: 0.026, lean: 0.3 }],
  fullEnds: true, noseFace: { slope: 45, open: 0.08 }, fenderRamp: 0.35, fenders: { front: 0.1, rear: 0.045 },
  planEnds: { nose: 0.3, tail: 0.7, from: 0.8, tailFrom: 0.7, round: { nose: 1.05, tail: 0.5, noseP: 1.9, tailP: 2.6 } },
  hipsFront: 0.03, hipsRear: 0.04,
  section: { shoulder: 0.12, tuck: 0.02, roll: 0.06, crown: 0.02 }, flare: { front: 0.015, rear: 0.026 }, floor: { rear: 0.26 },
  head: [
    lens(oval(0.6, 0.68, 0.115, 0.108, 0.12, 28)),
    ringLamp(0.6, 0.68, 0.085, 0.018),
    roundLamp(0.6, 0.68, 0.04),
    roundLamp(0.558, 0.638, 0.019, { fine: true }), roundLamp(0.642, 0.638, 0.019, { fine: true }),
    roundLamp(0.558, 0.722, 0.019, { fine: true }), roundLamp(0.642, 0.722, 0.019, { fine: true }),
    lightLine(0.018, [[0.47, 0.465], [0.73, 0.485]], { fine: true }),
  ],
  tail: [
    lens([[-0.1, 0.805], [0.5, 0.808], [0.8, 0.818], [0.87, 0.785], [0.865, 0.69], [0.58, 0.68], [0.46, 0.74], [-0.1, 0.74]]),
    lightLine(0.028, [[0, 0.773], [0.5, 0.776], [0.79, 0.786], [0.836, 0.76], [0.826, 0.718], [0.6, 0.712]]),
  ],
  front: 'gt3',
  face: [
    opening(bothHalves([[0.33, 0.42], [0.39, 0.23]]), { frame: 'gloss', slats: 2, slatFit: true }),
    opening([[0.47, 0.23], [0.72, 0.23], [0.74, 0.42], [0.43, 0.4]], { frame: 'gloss', slats: 3, slatFit: true, mirror: true }),
  ],
  rearFace: [
    opening(bothHalves([[0.32, 0.42], [0.38, 0.455], [0.58, 0.455], [0.68, 0.34], [0.68, 0.18]]), { slats: 8, vertical: true }),
    opening([[0.66, 0.58], [0.745, 0.5], [0.785, 0.38], [0.825, 0.4], [0.84, 0.59]], { mirror: true }),
  ],
  plateY: 0.55,
  vents: [[1.72, 0.19, 0.26, 0.2], [1.36, 0.66, 0.2, 0.12]],
  sideVents: [{ pts: [[-0.52, 0.76], [-0.74, 0.8], [-0.7, 0.66], [-0.58, 0.62]] }],
  pipes: pipePair(0.075, 0.31, 0.05), wing: 'swan', wingPainted: false, extras: ['engineSlats', 'splitter'],
};

/** All curves: a long soft nose, a bubble of glass, and a row of round lamps under the hoop. */
// biome-ignore format: a drawing reads best with its points side by side
const kaze: CarSpec = {
  id: 'kaze', name: 'Kaze 2J', style: 'Clássico japonês',
  length: 4.52, width: 1.81, clearance: 0.13, wheelR: 0.325, wheelbase: 2.55, wheelShift: -0.008,
  tireWidth: 0.255, rim: 'multi', spokes: 5, doors: 2,
  body: [
    [-2.15, 0.27], [-2.215, 0.4], [-2.23, 0.56], [-2.215, 0.74], [-2.16, 0.86], [-2.0, 0.905], [-1.7, 0.91], [-1.1, 0.875],
    [-0.3, 0.825], [0.68, 0.835], [1.27, 0.795], [1.7, 0.715], [2.02, 0.615], [2.18, 0.52], [2.23, 0.38], [2.19, 0.19],
  ],
  cabin: [[-1.74, 0.91], [-0.82, 1.18], [-0.42, 1.225], [-0.02, 1.18], [0.68, 0.835]],
  cabinWidth: 0.8, roofRatio: 0.76, roof: [-0.82, -0.02, 1.225], rearGlassInset: 0.05,
  dlo: windowsBackTo(eased([[-0.5, 1.22], [-0.85, 1.12], [-1.18, 0.99], [-1.05, 0.9]])),
  pillars: [{ x: -0.78, w: 0.03, lean: 0.35 }],
  fullEnds: true, noseFace: { open: 0.1 }, planEnds: roundEnds([0.85, 2.3], [0.55, 2.6]), hipsFront: 0.015, hipsRear: 0.03,
  floor: { rear: 0.22 },
  section: { shoulder: 0.17, tuck: 0.03, roll: 0.06, crown: 0.035, roofEdge: 0.08 },
  head: [
    lens([[0.33, 0.585], [0.4, 0.665], [0.6, 0.69], [0.71, 0.66], [0.73, 0.6], [0.66, 0.565]]),
    roundLamp(0.43, 0.618, 0.034), roundLamp(0.535, 0.625, 0.043), roundLamp(0.645, 0.625, 0.045),
  ],
  amber: [boxLamp(0.64, 0.475, 0.17, 0.035)],
  tail: [
    lens([[0.2, 0.72], [0.24, 0.83], [0.72, 0.835], [0.8, 0.79], [0.79, 0.71], [0.7, 0.69], [0.26, 0.7]]),
    roundLamp(0.71, 0.765, 0.054), roundLamp(0.575, 0.765, 0.054), roundLamp(0.445, 0.765, 0.049),
    roundLamp(0.325, 0.765, 0.042, { dim: true }),
  ],
  front: 'supra',
  sideVents: [{ pts: [[-0.62, 0.46], [-0.8, 0.5], [-0.78, 0.3], [-0.66, 0.3]], frame: false }],
  pipes: [{ x: -0.56, y: 0.26, r: 0.062 }], wing: 'hoop', wingPainted: true, extras: [],
};

/** A square-shouldered three-box coupé with a frown in front and four burning rings behind. */
// biome-ignore format: a drawing reads best with its points side by side
const ryu: CarSpec = {
  id: 'ryu', name: 'Ryu 34', style: 'Japonês de pista',
  length: 4.6, width: 1.8, clearance: 0.13, wheelR: 0.33, wheelbase: 2.665, wheelShift: 0.098,
  tireWidth: 0.255, rim: 'twin', spokes: 5, caliperHex: 0xc9a227, doors: 2,
  body: [
    [-2.2, 0.27], [-2.255, 0.38], [-2.265, 0.56], [-2.25, 0.76], [-2.235, 0.9], [-2.17, 0.955], [-1.9, 0.96], [-1.55, 0.95],
    [-0.5, 0.885], [0.84, 0.865], [1.43, 0.825], [1.9, 0.76], [2.15, 0.7], [2.235, 0.62], [2.27, 0.42], [2.255, 0.17],
  ],
  cabin: [[-1.58, 0.95], [-0.92, 1.275], [-0.4, 1.31], [0.14, 1.265], [0.84, 0.865]],
  cabinWidth: 0.85, roof: [-0.92, 0.14, 1.31], rearGlassInset: 0.045,
  dlo: windowsBackTo([[-0.72, 1.32], [-1.16, 1.03], [-1.12, 0.95]]), pillars: [{ x: -0.55, w: 0.03, lean: 0.12 }],
  fullEnds: true, noseFace: { open: 0.06 }, planEnds: roundEnds([0.5, 3.2], [0.3, 3.6]), hipsFront: 0.02, hipsRear: 0.025,
  floor: { rear: 0.22 },
  section: { shoulder: 0.07, roll: 0.045, crown: 0.022, roofEdge: 0.05, endTuck: 0.04 }, flare: { front: 0.022, rear: 0.026, band: 0.1 },
  head: [
    lens([[0.33, 0.595], [0.36, 0.665], [0.77, 0.715], [0.79, 0.62], [0.72, 0.595]]),
    roundLamp(0.5, 0.637, 0.034), roundLamp(0.66, 0.65, 0.046),
  ],
  amber: [boxLamp(0.62, 0.49, 0.16, 0.035)],
  tail: [
    ringLamp(0.65, 0.8, 0.078, 0.042), roundLamp(0.65, 0.8, 0.1, { lens: true }),
    ringLamp(0.43, 0.79, 0.052, 0.036), roundLamp(0.43, 0.79, 0.072, { lens: true }),
  ],
  front: 'r34', lines: [{ pts: [[-2.0, 0.86], [0, 0.77], [1.0, 0.75]] }], dome: [0.95, 2.0, 0.8, 0.016, 0.7],
  pipes: [{ x: -0.52, y: 0.25, r: 0.06 }], wing: 'pedestal', wingPainted: true, extras: ['splitter'],
};

/** A long flat hood over a shark's nose, a fastback roof, and three bars of light each side. */
// biome-ignore format: a drawing reads best with its points side by side
const stallion: CarSpec = {
  id: 'stallion', name: 'Stallion GT', style: 'Muscle car V8',
  length: 4.79, width: 1.916, clearance: 0.14, wheelR: 0.345, wheelbase: 2.72, wheelShift: 0.115,
  rim: 'twin', spokes: 5, doors: 2,
  body: [
    [-2.25, 0.3], [-2.335, 0.42], [-2.36, 0.58], [-2.34, 0.76], [-2.32, 0.92], [-2.25, 0.975], [-1.9, 0.99], [-1.25, 0.985],
    [-0.4, 0.925], [0.62, 0.945], [1.47, 0.905], [1.98, 0.84], [2.26, 0.77], [2.35, 0.68], [2.36, 0.44], [2.33, 0.19],
  ],
  cabin: [[-1.92, 0.99], [-0.8, 1.285], [-0.42, 1.32], [-0.06, 1.285], [0.62, 0.945]],
  cabinWidth: 0.8, roof: [-0.8, -0.06, 1.32], rearGlassInset: 0.07,
  dlo: windowsBackTo([[-0.55, 1.33], [-0.95, 1.19], [-1.32, 1.075], [-0.95, 0.99]]), pillars: [{ x: -0.8, w: 0.03, lean: 0.25 }],
  fullEnds: true, noseFace: { open: 0.06 }, planEnds: roundEnds([0.6, 2.8], [0.4, 3]), hipsFront: 0.015, hipsRear: 0.035,
  floor: { rear: 0.23 },
  section: { shoulder: 0.09, roll: 0.05, crown: 0.03 }, flare: { front: 0.018, rear: 0.022 },
  head: [
    lens([[0.51, 0.655], [0.48, 0.745], [0.82, 0.775], [0.84, 0.7], [0.76, 0.66]]),
    roundLamp(0.745, 0.718, 0.04),
    lightLine(0.02, [[0.555, 0.675], [0.535, 0.73]]), lightLine(0.02, [[0.605, 0.677], [0.585, 0.735]]),
    lightLine(0.02, [[0.655, 0.679], [0.635, 0.74]]),
  ],
  amber: [boxLamp(0.68, 0.42, 0.24, 0.035)],
  tail: [
    lens([[0.41, 0.725], [0.42, 0.935], [0.8, 0.935], [0.8, 0.725]]),
    lightLine(0.062, [[0.475, 0.765], [0.495, 0.895]]), lightLine(0.062, [[0.595, 0.765], [0.615, 0.895]]),
    lightLine(0.062, [[0.715, 0.765], [0.735, 0.895]]),
  ],
  tailPanel: [0.83, 0.2], front: 'mustang', plateY: 0.54,
  lines: [{ pts: [[-0.75, 0.83], [1.05, 0.8]] }, { pts: [[-0.75, 0.42], [0.95, 0.36]], depth: 0.008 }],
  dome: [0.75, 2.1, 0.78, 0.03, 0.6], vents: [[1.62, 0.5, 0.24, 0.12]],
  pipes: pipeQuad(0.56, 0.29), wing: 'lip', wingPainted: true, extras: ['splitter'],
};

/** One wedge from nose to roof, the cab pushed forward, and a Y of light in every lamp. */
// biome-ignore format: a drawing reads best with its points side by side
const vento: CarSpec = {
  id: 'vento', name: 'Vento A10', style: 'Superesportivo de motor central',
  length: 4.52, width: 1.98, clearance: 0.12, wheelR: 0.35, wheelbase: 2.62, wheelShift: 0,
  tireWidth: 0.29, archGap: 0.06, caliperHex: 0xf2c318,
  body: [
    [-2.1, 0.28], [-2.19, 0.42], [-2.22, 0.62], [-2.225, 0.8], [-2.18, 0.885], [-1.9, 0.915], [-1.3, 0.925], [-0.5, 0.86],
    [0.5, 0.81], [1.31, 0.84], [1.62, 0.755], [1.92, 0.635], [2.15, 0.52], [2.23, 0.43], [2.22, 0.3], [2.2, 0.16],
  ],
  cabin: [[-1.92, 0.915], [-0.6, 1.125], [-0.15, 1.155], [0.3, 1.115], [1.3, 0.84]],
  cabinWidth: 0.78, roofRatio: 0.74, roof: [-0.6, 0.3, 1.155], rearGlassInset: 0.14, rearSail: 0.4,
  dlo: windowsBackTo([[-0.35, 1.2], [-1.05, 1.02], [-0.7, 0.93]]), pillars: [{ x: -0.42, w: 0.03, lean: 0.5 }],
  fullEnds: true, noseFace: { open: 0.05 }, planEnds: roundEnds([0.7, 2.2], [0.3, 3.2]), hipsFront: 0.005, hipsRear: 0.025,
  floor: { rear: 0.21 },
  section: { shoulder: 0.055, tuck: 0.03, roll: 0.07, crown: 0.02, roofEdge: 0.04, endTuck: 0.06 },
  head: [
    lens([[0.42, 0.585], [0.56, 0.675], [0.8, 0.715], [0.8, 0.635], [0.68, 0.585]]),
    lightLine(0.022, [[0.5, 0.61], [0.66, 0.645], [0.77, 0.69]]), lightLine(0.022, [[0.66, 0.645], [0.75, 0.632]]),
  ],
  tail: [
    lens([[0.3, 0.83], [0.36, 0.875], [0.87, 0.875], [0.88, 0.77], [0.66, 0.76], [0.56, 0.795]]),
    lightLine(0.03, [[0.38, 0.836], [0.66, 0.826], [0.84, 0.852]]), lightLine(0.03, [[0.66, 0.826], [0.84, 0.786]]),
  ],
  front: 'huracan', plateY: 0.47,
  rearFace: [
    opening(bothHalves([[0.5, 0.74], [0.82, 0.71], [0.76, 0.58], [0.4, 0.6]]), { slats: 3, slatFit: true }),
    opening(bothHalves([[0.4, 0.35], [0.76, 0.39], [0.8, 0.17]]), { slats: 7, vertical: true }),
  ],
  sideVents: [{ pts: [[-0.3, 0.3], [-0.82, 0.28], [-0.8, 0.56], [-0.66, 0.5]] }],
  lines: [{ pts: [[-0.85, 0.8], [0.85, 0.62]], depth: 0.01 }],
  pipes: pipeQuad(0.54, 0.3), wing: 'duck', wingPainted: true, extras: ['engineSlats', 'splitter'],
};

/** The Aero's older, plumper brother: a sloping tail with separate lamps, and mouths in its hips. */
// biome-ignore format: a drawing reads best with its points side by side
const aeroturbo: CarSpec = {
  id: 'aeroturbo', name: 'Aero Turbo R', style: 'Cupê biturbo de motor traseiro',
  signature: { paint: 'arctic', wheels: 'black' },
  length: 4.51, width: 1.88, clearance: 0.115, wheelR: 0.345, wheelbase: 2.45, wheelShift: 0.022,
  rim: 'twin', spokes: 10, caliperHex: 0xf2c318, doors: 2,
  body: [
    [-2.15, 0.26], [-2.215, 0.38], [-2.225, 0.54], [-2.19, 0.68], [-2.09, 0.78], [-1.85, 0.865], [-1.5, 0.91], [-0.8, 0.875],
    [0, 0.845], [0.85, 0.86], [1.25, 0.83], [1.65, 0.745], [2.0, 0.625], [2.17, 0.53], [2.225, 0.38], [2.19, 0.17],
  ],
  cabin: [[-1.82, 0.87], [-0.7, 1.215], [-0.15, 1.275], [0.26, 1.23], [0.85, 0.86]],
  cabinWidth: 0.77, roofRatio: 0.78, roof: [-0.7, 0.26, 1.275], rearGlassInset: 0.07,
  dlo: windowsBackTo(eased([[-0.25, 1.28], [-0.7, 1.17], [-1.15, 1.0], [-1.0, 0.92]])), pillars: [{ x: -0.5, w: 0.03, lean: 0.2 }],
  fullEnds: true, noseFace: { open: 0.08 }, fenderRamp: 0.4, fenders: { front: 0.075, rear: 0.02 },
  planEnds: roundEnds([0.8, 2.4], [0.6, 2.6]), hipsFront: 0.01, hipsRear: 0.05,
  floor: { rear: 0.21 },
  section: { shoulder: 0.15, tuck: 0.02, roll: 0.05, roofEdge: 0.075 }, flare: { rear: 0.02 },
  head: [lens(oval(0.63, 0.69, 0.108, 0.088, 0.3)), roundLamp(0.63, 0.69, 0.052, { ring: true }), lightLine(0.02, [[0.42, 0.5], [0.74, 0.505]])],
  tail: [
    lens([[0.3, 0.73], [0.42, 0.775], [0.76, 0.775], [0.83, 0.72], [0.8, 0.665], [0.46, 0.69]]),
    polyLamp([[0.38, 0.733], [0.44, 0.755], [0.75, 0.755], [0.8, 0.718], [0.78, 0.69], [0.47, 0.71]]),
  ],
  front: 'sideSlats',
  rearFace: [
    opening(bothHalves([[0.62, 0.32], [0.7, 0.16]]), { slats: 3, vertical: true }),
    { x: 0.7, y: 0.46, w: 0.14, h: 0.14, r: 0.04, mirror: true, slats: 3 },
  ],
  sideIntake: [-0.68, 0.7, 0.17, 0.2],
  pipes: pipeQuad(0.44, 0.25), wing: 'duck', wingPainted: true, extras: ['engineSlats'],
};

/** A black canopy between swollen fenders, slits for eyes, and squared rings high on a chopped tail. */
// biome-ignore format: a drawing reads best with its points side by side
const fulmine: CarSpec = {
  id: 'fulmine', name: 'Fulmine 90', style: 'Superesportivo híbrido italiano',
  signature: { paint: 'yellow', wheels: 'black' },
  length: 4.71, width: 1.97, clearance: 0.11, wheelR: 0.36, wheelbase: 2.65, wheelShift: 0.03,
  tireWidth: 0.29, archGap: 0.06, rim: 'twin', spokes: 10, doors: 2,
  body: [
    [-2.18, 0.27], [-2.28, 0.42], [-2.31, 0.62], [-2.32, 0.82], [-2.26, 0.9], [-1.9, 0.915], [-1.3, 0.93], [-0.5, 0.85],
    [0.4, 0.815], [1.1, 0.86], [1.36, 0.86], [1.7, 0.755], [2.05, 0.595], [2.26, 0.48], [2.325, 0.38], [2.29, 0.15],
  ],
  cabin: [[-1.3, 0.93], [-0.52, 1.15], [-0.1, 1.18], [0.32, 1.14], [1.14, 0.865]],
  cabinWidth: 0.72, roofRatio: 0.76, roof: [-0.52, 0.32, 1.18], roofBlack: true, rearGlassInset: 0.05,
  dlo: windowsBackTo(eased([[-0.4, 1.2], [-0.75, 1.06], [-0.7, 0.98], [-0.35, 0.88]])), pillars: [],
  fullEnds: true, noseFace: { open: 0.08 }, fenderRamp: 0.3, fenders: { front: 0.06, rear: 0.075 },
  planEnds: roundEnds([0.9, 2.3], [0.4, 3]), hipsFront: 0.015, hipsRear: 0.035,
  floor: { rear: 0.20 },
  section: { shoulder: 0.12, tuck: 0.04, roll: 0.06, roofEdge: 0.08 },
  head: [
    lens([[0.42, 0.565], [0.48, 0.625], [0.79, 0.69], [0.8, 0.575]]),
    lightLine(0.024, [[0.52, 0.61], [0.76, 0.658], [0.77, 0.6], [0.6, 0.585]]),
  ],
  tail: [
    boxLamp(0.635, 0.82, 0.42, 0.13, { lens: true }),
    lightLine(0.03, [[0.67, 0.79], [0.8, 0.79], [0.8, 0.852], [0.67, 0.852], [0.67, 0.79]]),
    lightLine(0.03, [[0.47, 0.79], [0.6, 0.79], [0.6, 0.852], [0.47, 0.852], [0.47, 0.79]]),
  ],
  front: 'superIntake', plateY: 0.45,
  rearFace: [
    opening(bothHalves([[0.36, 0.76], [0.46, 0.7], [0.82, 0.69], [0.78, 0.56], [0.3, 0.58]])),
    opening(bothHalves([[0.55, 0.33], [0.78, 0.15]]), { slats: 5, vertical: true }),
  ],
  sideVents: [{ pts: [[-0.25, 0.72], [-0.82, 0.82], [-0.78, 0.6]], depth: 0.05 }],
  pipes: pipePair(0.2, 0.67, 0.055), wing: 'lip', wingPainted: true, extras: ['splitter'],
};

/**
 * The car constants above are private to the module, so a car that is not in this array cannot be
 * reached from outside. Edits to a spec must keep its repeated numbers in step. Each roof triple
 * copies its cabin line: the x of the second point, the x of the fourth, then the height of the
 * third, so aero's [-0.9, 0.22, 1.262] must move with its cabin. Lamp centres repeat as well:
 * aero's four fine lamps sit 0.042 either side of (0.6, 0.68), giving 0.558 and 0.642 across,
 * 0.638 and 0.722 up, and they do not follow when that centre moves.
 */
export const IMPORTED_CARS: readonly CarSpec[] = [aero, kaze, ryu, stallion, vento, aeroturbo, fulmine];
