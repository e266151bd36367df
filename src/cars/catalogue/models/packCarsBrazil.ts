/** The Brazilian pack: the cars of every street and every family album, from air-cooled days to the nineties. */
import type { CompactCarDef } from '@/cars/catalogue/compactCars';
import {
  bothHalves,
  boxLamp,
  eased,
  lens,
  opening,
  oval,
  pipePair,
  polyLamp,
  roundEnds,
  roundLamp,
  windowsBackTo,
} from './drawing';

/** A dome between four loose fenders, with running boards and no grille at all. */
// biome-ignore format: a drawing reads best with its points side by side
const besouro: CompactCarDef = {
  id: 'besouro', pack: 'br', name: 'Besouro 1600', style: 'Clássico nacional de motor traseiro a ar', shape: 'fastback',
  paint: 'sky', wheels: 'white', stance: 'stock', rim: 'hubcap', caliperHex: null, tireWidth: 0.17, archGap: 0.058, chromeTrim: true,
  L: 3.95, W: 1.58, H: 1.45, wb: 2.4, fo: 0.68, wr: 0.31, cl: 0.2, tubWidth: 1.32,
  ws: 0.66, rf: 0.36, rr: -0.86, rg: -1.42, hood: 0.94, nose: 0.6, tail: 0.8,
  bodyPts: [
    [-1.87, 0.3], [-1.9, 0.38], [-1.85, 0.55], [-1.68, 0.79], [-1.42, 0.97], [-1.05, 0.97], [-0.2, 0.925], [0.66, 0.94],
    [1.1, 0.905], [1.48, 0.805], [1.75, 0.63], [1.88, 0.43], [1.86, 0.3],
  ],
  cabinPts: [[-1.42, 0.97], [-0.86, 1.345], [-0.2, 1.45], [0.36, 1.37], [0.66, 0.94]],
  cabinWidth: 0.95, roofRatio: 0.82, hipsRear: 0, hipsFront: 0, rearGlassInset: 0.07,
  dlo: windowsBackTo(eased([[-0.45, 1.42], [-0.82, 1.27], [-1.04, 1.06], [-0.9, 1.0]])), pillars: [{ x: -0.3, w: 0.08 }],
  fullEnds: true, noseFace: { open: 0.1 }, planEnds: roundEnds([1.0, 2.6], [0.8, 2.7]), floor: { front: 0.26, rear: 0.26 },
  section: { shoulder: 0.18, tuck: 0.02, roll: 0.03, crown: 0.04, roofEdge: 0.1, endTuck: 0 }, flare: { front: 0, rear: 0 },
  pods: {
    front: {
      pts: [[0.72, 0.24], [0.86, 0.54], [1.06, 0.75], [1.32, 0.81], [1.6, 0.73], [1.78, 0.54], [1.85, 0.3]], inner: 0.3, outer: 0.8, h: 0.16,
      lamp: { kind: 'head', lat: 0.55, px: 1.77, y: 0.64, r: 0.088 },
    },
    rear: {
      pts: [[-0.6, 0.24], [-0.68, 0.55], [-0.88, 0.76], [-1.14, 0.81], [-1.44, 0.72], [-1.68, 0.52], [-1.82, 0.3]], inner: 0.34, outer: 0.8, h: 0.16,
      lamp: { kind: 'tail', lat: 0.57, px: -1.68, y: 0.6, r: 0.075 },
    },
    board: { w: 0.77, y: 0.23 },
  },
  head: [], tail_: [], face: [], rearFace: [{ x: 0.15, y: 0.87, w: 0.2, h: 0.07, mirror: true, slats: 2 }],
  bumpers: { style: 'chrome', y: 0.38, h: 0.07, out: 0.06, guards: [0.33] }, plateY: 0.58, plateHigh: true,
  pipes: pipePair(0.22, 0.27, 0.024),
};

/** A little glasshouse of an estate: four round eyes, a blank nose, and gills over its rear wheels. */
// biome-ignore format: a drawing reads best with its points side by side
const brasa: CompactCarDef = {
  id: 'brasa', pack: 'br', name: 'Brasa 76', style: 'Perua compacta nacional de motor a ar', shape: 'hatch',
  paint: 'yellow', wheels: 'silver', stance: 'stock', rim: 'steelie', caliperHex: null, tireWidth: 0.18, chromeTrim: true,
  L: 4.01, W: 1.61, H: 1.37, wb: 2.4, fo: 0.76, wr: 0.3, cl: 0.18,
  ws: 0.86, rf: 0.4, rr: -1.36, rg: -1.84, hood: 0.84, nose: 0.74, tail: 0.86,
  bodyPts: [
    [-1.886, 0.31], [-1.928, 0.42], [-1.94, 0.58], [-1.92, 0.77], [-1.84, 0.86], [-1.5, 0.855], [-0.4, 0.83],
    [0.86, 0.84], [1.3, 0.82], [1.72, 0.775], [1.9, 0.735], [1.945, 0.66], [1.927, 0.48], [1.872, 0.29],
  ],
  cabinPts: [[-1.84, 0.86], [-1.36, 1.325], [-0.45, 1.37], [0.4, 1.33], [0.86, 0.84]],
  cabinWidth: 0.92, roofRatio: 0.82, hipsRear: 0, hipsFront: 0, roofWing: true,
  dlo: windowsBackTo([[-1.2, 1.38], [-1.56, 0.98], [-1.5, 0.9]]), pillars: [{ x: -0.24, w: 0.07 }],
  fullEnds: true, planEnds: roundEnds([0.3, 3.8], [0.26, 3.8]), floor: { front: 0.26, rear: 0.28 },
  section: { shoulder: 0.06, tuck: 0.045, roll: 0.03, crown: 0.022, roofEdge: 0.055, endTuck: 0.06 },
  head: [boxLamp(0.515, 0.645, 0.34, 0.16, { lens: true }), roundLamp(0.595, 0.645, 0.064), roundLamp(0.44, 0.645, 0.064)],
  amber: [boxLamp(0.56, 0.37, 0.14, 0.04)], face: [], accentLine: { y: 0.645, w: 0.6, h: 0.02, chrome: true },
  tail_: [boxLamp(0.54, 0.69, 0.32, 0.12, { lens: true }), boxLamp(0.54, 0.718, 0.28, 0.04), boxLamp(0.54, 0.663, 0.28, 0.04)],
  rearFace: [{ x: 0, y: 0.35, w: 0.8, h: 0.08, slats: 9, vertical: true }],
  bumpers: { style: 'chrome', y: 0.47, h: 0.075, wrap: 0.22, strip: 'black' },
  sideVents: [0.77, 0.72].map((y) => ({ pts: [[-1.42, y + 0.014], [-1.72, y + 0.014], [-1.72, y - 0.014], [-1.42, y - 0.014]], depth: 0.012, frame: false })),
  lines: [{ pts: [[-1.35, 0.75], [1.8, 0.71]] }],
  pipes: [{ x: -0.46, y: 0.27, r: 0.028 }],
};

/** A compact with a V8: a pouting nose, a waist that kicks up, and a tail that slides down to nothing. */
// biome-ignore format: a drawing reads best with its points side by side
const mavero: CompactCarDef = {
  id: 'mavero', pack: 'br', name: 'Mavero V8', style: 'Cupê nacional V8 anos 70', shape: 'fastback',
  paint: 'blue', wheels: 'silver', rim: 'steelie', caliperHex: null, tireWidth: 0.235, chromeTrim: true,
  L: 4.58, W: 1.79, H: 1.29, wb: 2.62, fo: 0.86, wr: 0.325, cl: 0.17,
  ws: 0.6, rf: 0.08, rr: -0.72, rg: -1.66, hood: 0.86, nose: 0.74, tail: 0.82,
  bodyPts: [
    [-2.146, 0.34], [-2.206, 0.46], [-2.23, 0.62], [-2.245, 0.78], [-2.19, 0.825], [-1.95, 0.84], [-1.66, 0.885], [-1.15, 0.91],
    [-0.4, 0.84], [0.6, 0.86], [1.43, 0.835], [1.95, 0.785], [2.19, 0.735], [2.245, 0.67], [2.214, 0.5], [2.13, 0.3],
  ],
  cabinPts: [[-1.66, 0.885], [-0.72, 1.245], [-0.3, 1.29], [0.08, 1.255], [0.6, 0.86]],
  cabinWidth: 0.84, roofRatio: 0.78, hipsRear: 0.022, hipsFront: 0.01, rearSail: 0.35,
  dlo: windowsBackTo(eased([[-0.52, 1.3], [-0.85, 1.15], [-1.02, 1.04], [-0.7, 0.9]])), pillars: [{ x: -0.52, w: 0.03 }],
  fullEnds: true, planEnds: roundEnds([0.4, 3.4], [0.42, 3.2]), floor: { front: 0.26, rear: 0.3 },
  section: { shoulder: 0.11, tuck: 0.06, roll: 0.05, crown: 0.025, endTuck: 0.1 },
  head: [boxLamp(0.65, 0.65, 0.22, 0.18, { lens: true }), roundLamp(0.65, 0.65, 0.075), roundLamp(0.3, 0.645, 0.048, { plain: true })],
  face: [{ x: 0, y: 0.645, w: 0.98, h: 0.14, r: 0.05, frame: 'chrome', depth: 0.02 }, { x: 0, y: 0.645, w: 0.44, h: 0.14, slats: 2, depth: 0.02 }],
  tail_: [boxLamp(0.58, 0.71, 0.32, 0.12, { lens: true }), ...[0.485, 0.58, 0.675].map((x) => boxLamp(x, 0.71, 0.075, 0.085))],
  bumpers: { style: 'chrome', y: 0.5, h: 0.06, rearY: 0.53, wrap: 0.2 }, plateFrontY: 0.4, plateY: 0.7, plateHigh: true,
  dome: [0.75, 2.1, 0.7, 0.022, 0.7], vents: [[1.3, 0.2, 0.22, 0.12]], decals: ['sideStripe'],
  pipes: pipePair(0.5, 0.31, 0.034),
};

/** A tiny glass-fibre coupé: eyes sunk in its fenders, a flat beak between them, and a chopped tail. */
// biome-ignore format: a drawing reads best with its points side by side
const onca: CompactCarDef = {
  id: 'onca', pack: 'br', name: 'Onça Fibra', style: 'Esportivo nacional de fibra, motor a ar', shape: 'coupe',
  paint: 'lime', wheels: 'silver', rim: 'rally', caliperHex: null, tireWidth: 0.205, archGap: 0.058, chromeTrim: true,
  L: 3.98, W: 1.64, H: 1.13, wb: 2.15, fo: 0.92, wr: 0.3, cl: 0.15,
  ws: 0.55, rf: 0.06, rr: -0.56, rg: -1.16, hood: 0.77, nose: 0.52, tail: 0.78,
  bodyPts: [
    [-1.858, 0.3], [-1.912, 0.42], [-1.933, 0.58], [-1.945, 0.73], [-1.89, 0.775], [-1.6, 0.79], [-1.16, 0.815], [-0.7, 0.785],
    [-0.1, 0.745], [0.55, 0.77], [1.07, 0.745], [1.45, 0.685], [1.76, 0.6], [1.9, 0.52], [1.94, 0.4], [1.842, 0.24],
  ],
  cabinPts: [[-1.16, 0.815], [-0.56, 1.1], [-0.24, 1.13], [0.06, 1.1], [0.55, 0.77]],
  cabinWidth: 0.8, roofRatio: 0.78, hipsRear: 0.035, hipsFront: 0.02, rearGlassInset: 0.06,
  dlo: windowsBackTo(eased([[-0.45, 1.15], [-0.62, 1.0], [-0.6, 0.88], [-0.4, 0.8]])), pillars: [],
  fullEnds: true, noseFace: { open: 0.05 }, fenderRamp: 0.35, fenders: { front: 0.085, rear: 0.04 }, planEnds: roundEnds([0.45, 2.9], [0.36, 3]),
  floor: { front: 0.22, rear: 0.27 }, section: { shoulder: 0.14, tuck: 0.07, roll: 0.05, roofEdge: 0.055, endTuck: 0.12 },
  head: [lens(oval(0.54, 0.615, 0.095, 0.07)), polyLamp(oval(0.54, 0.612, 0.075, 0.054), { plain: true })], amber: [boxLamp(0.52, 0.47, 0.12, 0.03)],
  face: [{ x: 0, y: 0.33, w: 0.56, h: 0.06, r: 0.03 }],
  tail_: [boxLamp(0.5, 0.665, 0.34, 0.1, { lens: true }), boxLamp(0.555, 0.665, 0.19, 0.065), boxLamp(0.4, 0.665, 0.09, 0.065, { dim: true })],
  bumpers: { style: 'chrome', y: 0.41, h: 0.035, rearY: 0.52, wrap: 0.15, out: 0.01, thick: 0.04 }, plateFrontY: 0.3, plateY: 0.66, plateHigh: true,
  sideVents: [{ pts: [[0.62, 0.62], [0.42, 0.62], [0.46, 0.57], [0.62, 0.57]], depth: 0.015 }],
  pipes: [{ x: 0.42, y: 0.28, r: 0.036 }],
};

/** The middle class's pride: a two-door saloon with a sloping nose, wide lamps and a silver lower half. */
// biome-ignore format: a drawing reads best with its points side by side
const moncao: CompactCarDef = {
  id: 'moncao', pack: 'br', name: 'Monção 2.0', style: 'Sedã médio nacional anos 80', shape: 'sedan', doors: 2,
  paint: 'wine', wheels: 'silver', stance: 'stock', rim: 'turbine', caliperHex: null, tireWidth: 0.195,
  L: 4.37, W: 1.67, H: 1.31, wb: 2.57, fo: 0.84, wr: 0.3, cl: 0.16,
  ws: 0.86, rf: 0.22, rr: -0.86, rg: -1.44, hood: 0.83, nose: 0.66, tail: 0.88,
  bodyPts: [
    [-2.099, 0.31], [-2.12, 0.42], [-2.125, 0.6], [-2.11, 0.8], [-2.05, 0.87], [-1.8, 0.885], [-1.44, 0.885], [-0.4, 0.835],
    [0.86, 0.83], [1.35, 0.79], [1.8, 0.725], [2.0, 0.68], [2.08, 0.58], [2.125, 0.44], [2.098, 0.24],
  ],
  cabinPts: [[-1.44, 0.885], [-0.86, 1.275], [-0.32, 1.31], [0.22, 1.275], [0.86, 0.83]],
  cabinWidth: 0.9, roofRatio: 0.8, hipsRear: 0, hipsFront: 0, rearGlassInset: 0.04,
  dlo: windowsBackTo([[-0.74, 1.32], [-1.16, 0.92]]), pillars: [{ x: -0.36, w: 0.09 }],
  fullEnds: true, planEnds: roundEnds([0.36, 3.5], [0.24, 4]), floor: { front: 0.21, rear: 0.27 },
  section: { shoulder: 0.06, tuck: 0.03, roll: 0.04, crown: 0.022, roofEdge: 0.05, endTuck: 0.04 },
  head: [polyLamp([[0.33, 0.565], [0.34, 0.67], [0.64, 0.67], [0.64, 0.565]], { plain: true })], amber: [boxLamp(0.705, 0.617, 0.09, 0.105)],
  face: [opening(bothHalves([[0.29, 0.675], [0.28, 0.56]]), { slats: 3, slat: 'chrome' }), { x: 0, y: 0.3, w: 0.8, h: 0.06 }],
  tail_: [
    boxLamp(0.52, 0.73, 0.46, 0.19, { lens: true }), boxLamp(0.52, 0.79, 0.42, 0.04, { dim: true }),
    boxLamp(0.52, 0.73, 0.42, 0.04), boxLamp(0.52, 0.67, 0.42, 0.04),
  ],
  diffuser: false, bumpers: { style: 'black', y: 0.45, h: 0.12, rearY: 0.5, wrap: 0.5, strip: 'chrome' }, plateY: 0.73, plateHigh: true,
  twoTone: { hex: 0xb4b8be, y: 0.5 }, decals: ['molding'], moldingY: 0.52,
  pipes: [{ x: -0.46, y: 0.27, r: 0.028 }],
};

/** A hatch with half a boot, a black wing across it, and driving lamps on its bumper. */
// biome-ignore format: a drawing reads best with its points side by side
const escorpiao: CompactCarDef = {
  id: 'escorpiao', pack: 'br', name: 'Escorpião 1.8', style: 'Hatch esportivo nacional de teto solar', shape: 'hatch', boxy: true,
  paint: 'yellow', wheels: 'silver', rim: 'steelie', caliperHex: null, tireWidth: 0.195, archGap: 0.06,
  L: 4.06, W: 1.64, H: 1.29, wb: 2.4, fo: 0.8, wr: 0.295, cl: 0.15,
  ws: 0.8, rf: 0.2, rr: -0.98, rg: -1.66, hood: 0.83, nose: 0.68, tail: 0.89,
  bodyPts: [
    [-1.955, 0.3], [-1.97, 0.48], [-1.955, 0.84], [-1.91, 0.885], [-1.66, 0.895], [-1.0, 0.85],
    [0.8, 0.825], [1.35, 0.78], [1.82, 0.705], [1.93, 0.66], [1.97, 0.48], [1.955, 0.21],
  ],
  cabinPts: [[-1.66, 0.895], [-0.98, 1.265], [-0.4, 1.29], [0.2, 1.265], [0.8, 0.825]],
  cabinWidth: 0.92, roofRatio: 0.79, hipsRear: 0, hipsFront: 0, rearGlassInset: 0.045,
  dlo: windowsBackTo([[-0.86, 1.3], [-1.38, 0.92]]), pillars: [{ x: -0.38, w: 0.03, lean: 0.08 }],
  fullEnds: true, planEnds: roundEnds([0.36, 3.4], [0.22, 4.2]), floor: { front: 0.18, rear: 0.26 },
  section: { shoulder: 0.055, tuck: 0.025, roll: 0.04, crown: 0.02, roofEdge: 0.05 }, flare: { front: 0.016, rear: 0.016, band: 0.05 },
  head: [boxLamp(0.5, 0.625, 0.28, 0.1, { plain: true }), roundLamp(0.24, 0.575, 0.066)], amber: [boxLamp(0.7, 0.625, 0.08, 0.1)],
  face: [{ x: 0, y: 0.65, w: 0.62, h: 0.035, r: 0.01 }, { x: 0, y: 0.29, w: 0.9, h: 0.07, slats: 5, vertical: true }],
  tail_: [
    lens([[0.3, 0.65], [0.36, 0.8], [0.75, 0.8], [0.76, 0.65]]),
    polyLamp([[0.335, 0.668], [0.36, 0.725], [0.74, 0.725], [0.74, 0.668]]), boxLamp(0.62, 0.765, 0.22, 0.04, { dim: true }),
  ],
  bumpers: { style: 'black', y: 0.43, h: 0.13, rearY: 0.48, wrap: 0.5, strip: 'grey' }, plateY: 0.71, plateHigh: true,
  twoTone: { hex: 0x3a3d44, y: 0.36, line: true },
  pipes: [{ x: -0.44, y: 0.26, r: 0.034 }], wing: 'pedestal', wingPainted: false, extras: ['sunroof'],
};

/** A tall little box with a wheel at each corner, and a roof that was born to carry a ladder. */
// biome-ignore format: a drawing reads best with its points side by side
const unico: CompactCarDef = {
  id: 'unico', pack: 'br', name: 'Único Turbo', style: 'Popular nacional turbo, o mais rápido da firma', shape: 'hatch', boxy: true,
  paint: 'white', wheels: 'graphite', stance: 'stock', rim: 'steelie', caliperHex: null, tireWidth: 0.175, archGap: 0.06,
  L: 3.65, W: 1.55, H: 1.39, wb: 2.36, fo: 0.72, wr: 0.28, cl: 0.16,
  ws: 0.88, rf: 0.3, rr: -1.44, rg: -1.72, hood: 0.85, nose: 0.68, tail: 0.89,
  bodyPts: [
    [-1.758, 0.3], [-1.77, 0.46], [-1.76, 0.84], [-1.725, 0.89], [-1.0, 0.87], [0.88, 0.845],
    [1.3, 0.785], [1.68, 0.695], [1.75, 0.65], [1.77, 0.44], [1.75, 0.24],
  ],
  cabinPts: [[-1.72, 0.89], [-1.44, 1.365], [-0.5, 1.39], [0.3, 1.365], [0.88, 0.845]],
  cabinWidth: 0.95, roofRatio: 0.83, hipsRear: 0, hipsFront: 0, roofWing: true, rearGlassInset: 0.04,
  dlo: windowsBackTo([[-1.28, 1.4], [-1.48, 0.92]]), pillars: [{ x: -0.36, w: 0.09 }],
  fullEnds: true, planEnds: roundEnds([0.26, 4], [0.16, 5]), floor: { front: 0.22, rear: 0.26 },
  section: { shoulder: 0.04, tuck: 0.015, roll: 0.025, crown: 0.018, roofEdge: 0.04 }, flare: { front: 0.014, rear: 0.014, band: 0.04, clad: true },
  head: [boxLamp(0.46, 0.615, 0.26, 0.08, { plain: true })], amber: [boxLamp(0.655, 0.615, 0.09, 0.08)],
  face: [{ x: 0, y: 0.615, w: 0.58, h: 0.08, r: 0.01, slats: 2 }],
  tail_: [boxLamp(0.6, 0.69, 0.2, 0.22, { lens: true }), boxLamp(0.6, 0.65, 0.165, 0.1), boxLamp(0.6, 0.755, 0.165, 0.055, { dim: true })],
  bumpers: { style: 'black', y: 0.42, h: 0.22, rearY: 0.43, wrap: 0.4 }, plateY: 0.7, plateHigh: true,
  decals: ['sideStripe'],
  pipes: [{ x: 0.42, y: 0.26, r: 0.032 }], wing: 'none', wingPainted: false,
};

/** The boss's saloon: six side windows, a long level boot, and a band of red from lamp to lamp. */
// biome-ignore format: a drawing reads best with its points side by side
const santo: CompactCarDef = {
  id: 'santo', pack: 'br', name: 'Santo Executivo', style: 'Sedã de luxo nacional anos 90', shape: 'sedan', boxy: true,
  paint: 'navy', wheels: 'gold', stance: 'stock', rim: 'mesh', caliperHex: null, tireWidth: 0.2,
  L: 4.57, W: 1.7, H: 1.37, wb: 2.55, fo: 0.92, wr: 0.305, cl: 0.16,
  ws: 0.86, rf: 0.28, rr: -1, rg: -1.52, hood: 0.86, nose: 0.74, tail: 0.93,
  bodyPts: [
    [-2.206, 0.32], [-2.225, 0.5], [-2.205, 0.87], [-2.15, 0.925], [-1.52, 0.925], [-1.0, 0.875],
    [0.86, 0.855], [1.5, 0.815], [2.1, 0.745], [2.19, 0.7], [2.225, 0.48], [2.197, 0.25],
  ],
  cabinPts: [[-1.52, 0.925], [-1, 1.345], [-0.36, 1.37], [0.28, 1.34], [0.86, 0.855]],
  cabinWidth: 0.92, roofRatio: 0.8, hipsRear: 0, hipsFront: 0, rearGlassInset: 0.04,
  dlo: windowsBackTo([[-0.92, 1.38], [-1.32, 0.94]]), pillars: [{ x: -0.14, w: 0.09 }, { x: -0.86, w: 0.08 }],
  fullEnds: true, planEnds: roundEnds([0.3, 3.8], [0.22, 4.4]), floor: { front: 0.22, rear: 0.28 },
  section: { shoulder: 0.05, tuck: 0.025, roll: 0.035, crown: 0.02, roofEdge: 0.05 },
  head: [boxLamp(0.575, 0.655, 0.23, 0.11, { plain: true }), boxLamp(0.385, 0.655, 0.1, 0.11, { plain: true })], amber: [boxLamp(0.745, 0.655, 0.06, 0.11)],
  face: [{ x: 0, y: 0.655, w: 0.56, h: 0.12, r: 0.01, frame: 'chrome', slats: 4 }, { x: 0, y: 0.32, w: 1, h: 0.05 }],
  tail_: [
    lens([[-0.1, 0.845], [0.78, 0.845], [0.78, 0.725], [-0.1, 0.725]]), boxLamp(0.6, 0.785, 0.32, 0.085),
    boxLamp(0, 0.785, 0.82, 0.085, { dim: true, mirror: false }),
  ],
  bumpers: { style: 'black', y: 0.46, h: 0.14, wrap: 0.55, painted: true, strip: 'chrome' },
  lines: [{ pts: [[-2.05, 0.83], [-0.8, 0.8], [1.9, 0.74]] }], decals: ['molding'], moldingY: 0.5,
  pipes: [{ x: -0.46, y: 0.28, r: 0.03 }], wing: 'lip',
};

/** Shaped by the wind: a drooping nose with no grille to speak of, and a high tail cut off square. */
// biome-ignore format: a drawing reads best with its points side by side
const cadete: CompactCarDef = {
  id: 'cadete', pack: 'br', name: 'Cadete 2.0i', style: 'Hatch nacional aerodinâmico com injeção', shape: 'hatch',
  paint: 'red', wheels: 'white', rim: 'turbine', tireWidth: 0.195, archGap: 0.055,
  L: 4, W: 1.66, H: 1.33, wb: 2.52, fo: 0.8, wr: 0.295, cl: 0.15,
  ws: 0.86, rf: 0.16, rr: -0.98, rg: -1.84, hood: 0.85, nose: 0.62, tail: 0.96,
  bodyPts: [
    [-1.923, 0.29], [-1.946, 0.4], [-1.95, 0.56], [-1.934, 0.74], [-1.915, 0.9], [-1.84, 0.96], [-1.4, 0.935], [-0.4, 0.865],
    [0.86, 0.845], [1.2, 0.795], [1.6, 0.705], [1.83, 0.63], [1.925, 0.53], [1.95, 0.38], [1.935, 0.19],
  ],
  cabinPts: [[-1.84, 0.96], [-0.98, 1.29], [-0.4, 1.33], [0.16, 1.285], [0.86, 0.845]],
  cabinWidth: 0.9, roofRatio: 0.78, hipsRear: 0, hipsFront: 0, roofWing: true,
  dlo: windowsBackTo([[-0.86, 1.34], [-1.3, 1.04], [-1.24, 0.94]]), pillars: [{ x: -0.4, w: 0.03, lean: 0.1 }],
  fullEnds: true, noseFace: { open: 0.06 }, planEnds: roundEnds([0.5, 2.9], [0.28, 3.6]), floor: { rear: 0.24 },
  section: { shoulder: 0.085, tuck: 0.025, roll: 0.04, crown: 0.03, roofEdge: 0.07, endTuck: 0.05 },
  head: [polyLamp([[0.33, 0.56], [0.35, 0.65], [0.62, 0.665], [0.63, 0.56]], { plain: true }), boxLamp(0.54, 0.3, 0.15, 0.05, { plain: true, fine: true })],
  amber: [polyLamp([[0.655, 0.56], [0.645, 0.667], [0.71, 0.675], [0.735, 0.57]])],
  face: [{ x: 0, y: 0.575, w: 0.5, h: 0.03, r: 0.01 }, { x: 0, y: 0.38, w: 0.76, h: 0.15, r: 0.02, slats: 3 }],
  tail_: [boxLamp(0.61, 0.76, 0.26, 0.22, { lens: true }), boxLamp(0.61, 0.82, 0.22, 0.06), boxLamp(0.61, 0.755, 0.22, 0.035, { dim: true }), boxLamp(0.61, 0.695, 0.22, 0.05)],
  tailPanel: [0.8, 0.12], diffuser: false, plateY: 0.5, vents: [[1.3, 0.26, 0.2, 0.16]], decals: ['molding'], moldingY: 0.5,
  pipes: [{ x: -0.5, y: 0.26, r: 0.03 }, { x: -0.43, y: 0.26, r: 0.03 }], wing: 'roofLip', wingPainted: false,
};

/** The last of the big sixes: long, smooth and flush-glazed, with smoked lamps on a high tail. */
// biome-ignore format: a drawing reads best with its points side by side
const alfacd: CompactCarDef = {
  id: 'alfacd', pack: 'br', name: 'Alvorada CD', style: 'Sedã grande nacional de 6 cilindros', shape: 'sedan',
  paint: 'green', wheels: 'silver', stance: 'stock', rim: 'multi', spokes: 14, tireWidth: 0.215,
  L: 4.74, W: 1.76, H: 1.37, wb: 2.73, fo: 0.9, wr: 0.32, cl: 0.15,
  ws: 0.98, rf: 0.2, rr: -0.98, rg: -1.7, hood: 0.87, nose: 0.68, tail: 0.95,
  bodyPts: [
    [-2.294, 0.3], [-2.317, 0.42], [-2.325, 0.56], [-2.303, 0.72], [-2.275, 0.88], [-2.2, 0.945], [-1.95, 0.955], [-1.7, 0.95],
    [-0.5, 0.885], [0.98, 0.87], [1.47, 0.82], [1.92, 0.745], [2.18, 0.68], [2.28, 0.57], [2.325, 0.42], [2.303, 0.2],
  ],
  cabinPts: [[-1.7, 0.95], [-0.98, 1.33], [-0.38, 1.37], [0.2, 1.325], [0.98, 0.87]],
  cabinWidth: 0.9, roofRatio: 0.79, hipsRear: 0, hipsFront: 0, rearGlassInset: 0.035,
  dlo: windowsBackTo([[-0.9, 1.38], [-1.5, 0.98]]), pillars: [{ x: -0.16, w: 0.03, lean: -0.08 }, { x: -0.95, w: 0.03, lean: 0.2 }],
  fullEnds: true, noseFace: { open: 0.06 }, planEnds: roundEnds([0.52, 3], [0.34, 3.4]), floor: { rear: 0.25 },
  section: { shoulder: 0.09, tuck: 0.025, roll: 0.04, crown: 0.03, roofEdge: 0.07, endTuck: 0.05 },
  head: [polyLamp([[0.34, 0.585], [0.37, 0.68], [0.68, 0.695], [0.69, 0.585]]), boxLamp(0.58, 0.31, 0.16, 0.045, { plain: true, fine: true })],
  amber: [polyLamp([[0.715, 0.585], [0.705, 0.697], [0.76, 0.705], [0.785, 0.595]])],
  face: [opening(bothHalves([[0.31, 0.68], [0.27, 0.585]]), { frame: 'chrome', slats: 2, slatFit: true }), { x: 0, y: 0.32, w: 0.84, h: 0.08, slats: 1 }],
  accentLine: { y: 0.48, w: 1.6, h: 0.014, chrome: true },
  tail_: [
    lens([[0.34, 0.7], [0.38, 0.885], [0.78, 0.885], [0.81, 0.7]]),
    boxLamp(0.585, 0.745, 0.4, 0.055), boxLamp(0.68, 0.83, 0.17, 0.065), boxLamp(0.485, 0.83, 0.15, 0.065, { dim: true }),
  ],
  diffuser: false, plateY: 0.78, twoTone: { hex: 0x44484f, y: 0.46 }, decals: ['molding'], moldingY: 0.49,
  pipes: [{ x: -0.54, y: 0.27, r: 0.034 }, { x: -0.46, y: 0.27, r: 0.034 }], extras: ['sunroof'],
};

/**
 * This array is spread between the German and American packs, and its order has to follow the ids
 * in PACK_MODELS. Ids must be unique across all the packs, because the specs are keyed by id and a
 * later duplicate would replace the earlier car. Besouro's empty head and tail_ lists are
 * deliberate data: its lamps are given inside pods, one of kind head and one of kind tail, on the
 * fenders. Cadete and alfacd leave caliperHex out where the other eight set it to null; the two
 * are different inputs to expandCarDef, so do not swap them for tidiness.
 */
export const BRAZILIAN_PACK: readonly CompactCarDef[] = [
  besouro,
  brasa,
  mavero,
  onca,
  moncao,
  escorpiao,
  unico,
  santo,
  cadete,
  alfacd,
];
