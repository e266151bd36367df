/** The German saloons, hatches and coupés of the RAINBOW season. */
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
  polyLamp,
  roundEnds,
  roundLamp,
  windowsBackTo,
} from '@/cars/catalogue/models/drawing';

/** A small, crisp saloon: a bright six-sided grille, notched lamps, and one hard line from end to end. */
// biome-ignore format: a drawing reads best with its points side by side
const vierTres: CompactCarDef = {
  id: 'rb_a3', name: 'Vier Tres Sedã', style: 'Sedã compacto alemão turbo', shape: 'sedan', doors: 4,
  wheels: 'graphite', rim: 'twin', spokes: 5, tireWidth: 0.235,
  L: 4.458, W: 1.796, H: 1.416, wb: 2.637, fo: 0.88, wr: 0.318, cl: 0.13,
  ws: 1, rf: 0.3, rr: -0.62, rg: -1.55, hood: 0.94, nose: 0.74, tail: 1.03,
  bodyPts: [
    [-2.16, 0.28], [-2.188, 0.4], [-2.195, 0.57], [-2.178, 0.76], [-2.155, 0.92], [-2.09, 0.985], [-1.85, 0.995], [-1.55, 0.99],
    [-0.6, 0.935], [0.4, 0.895], [1.0, 0.9], [1.35, 0.865], [1.8, 0.795], [2.06, 0.735], [2.165, 0.64], [2.195, 0.41], [2.187, 0.17],
  ],
  cabinPts: [[-1.55, 0.99], [-0.62, 1.385], [-0.2, 1.416], [0.3, 1.355], [1, 0.9]],
  cabinWidth: 0.86, roofRatio: 0.79, hipsRear: 0.012, hipsFront: 0.012, rearGlassInset: 0.05,
  dlo: windowsBackTo(eased([[-0.4, 1.43], [-0.85, 1.29], [-1.26, 1.08], [-1.15, 1.0]])),
  pillars: [{ x: -0.16, w: 0.03, lean: -0.1 }, { x: -0.86, w: 0.025, lean: 0.1 }], doorX: [0.85, -0.16, -0.84],
  fullEnds: true, noseFace: { open: 0.06 }, planEnds: roundEnds([0.55, 2.9], [0.4, 3]), floor: { rear: 0.22 },
  section: { shoulder: 0.07, roll: 0.05, crown: 0.03, endTuck: 0.04 }, flare: { front: 0.02, rear: 0.02, band: 0.06 },
  head: [
    lens([[0.45, 0.685], [0.41, 0.74], [0.77, 0.775], [0.795, 0.68], [0.64, 0.655], [0.6, 0.685]]),
    lightLine(0.025, [[0.5, 0.7], [0.47, 0.728], [0.755, 0.753]]), roundLamp(0.7, 0.7, 0.026),
  ],
  face: [
    opening(bothHalves([[0.33, 0.715], [0.41, 0.63], [0.33, 0.35]]), { frame: 'chrome', slats: 6, slat: 'chrome', slatFit: true }),
    opening([[0.46, 0.27], [0.5, 0.42], [0.75, 0.45], [0.74, 0.27]], { mirror: true, slats: 1, slatFit: true }),
    { x: 0, y: 0.245, w: 0.76, h: 0.05 },
  ],
  tail_: [
    lens([[0.3, 0.89], [0.34, 0.93], [0.76, 0.945], [0.8, 0.83], [0.56, 0.82], [0.5, 0.865]]),
    lightLine(0.03, [[0.37, 0.902], [0.74, 0.912], [0.755, 0.858], [0.6, 0.852]]),
  ],
  rearFace: [opening(bothHalves([[0.7, 0.37], [0.74, 0.23]]), { slats: 1, slatFit: true })], plateY: 0.76, plateFrontY: 0.43,
  lines: [{ pts: [[-2.0, 0.9], [1.2, 0.79]], depth: 0.008 }, { pts: [[-0.85, 0.44], [0.9, 0.34]] }],
  pipes: [{ x: -0.55, y: 0.3, r: 0.038 }, { x: -0.46, y: 0.3, r: 0.038 }], wing: 'lip',
};

/** The soft one: a long hood, a drooping tail, and an eyebrow of light over each lamp. */
// biome-ignore format: a drawing reads best with its points side by side
const sternC18: CompactCarDef = {
  id: 'rb_c180', name: 'Stern C18', style: 'Sedã médio alemão de luxo', shape: 'sedan', doors: 4,
  wheels: 'silver', rim: 'twin', spokes: 5, tireWidth: 0.225,
  L: 4.686, W: 1.81, H: 1.442, wb: 2.84, fo: 0.81, wr: 0.32, cl: 0.13,
  ws: 0.95, rf: 0.24, rr: -0.84, rg: -1.58, hood: 0.955, nose: 0.76, tail: 1.06,
  bodyPts: [
    [-2.265, 0.29], [-2.3, 0.41], [-2.31, 0.57], [-2.28, 0.75], [-2.225, 0.9], [-2.12, 0.975], [-1.88, 1.01], [-1.58, 1.02],
    [-0.7, 0.96], [0.3, 0.925], [0.95, 0.925], [1.53, 0.875], [1.95, 0.805], [2.19, 0.74], [2.285, 0.63], [2.31, 0.41], [2.295, 0.18],
  ],
  cabinWidth: 0.85, roofRatio: 0.77, hipsRear: 0.01, hipsFront: 0.01, rearGlassInset: 0.05,
  dlo: windowsBackTo(eased([[-0.45, 1.46], [-0.92, 1.34], [-1.28, 1.08], [-1.2, 1.0]])),
  pillars: [{ x: -0.2, w: 0.03, lean: -0.1 }, { x: -0.9, w: 0.025, lean: 0.1 }], doorX: [0.82, -0.2, -0.86],
  fullEnds: true, noseFace: { open: 0.08 }, planEnds: roundEnds([0.68, 2.6], [0.62, 2.5]), floor: { rear: 0.23 },
  section: { shoulder: 0.15, tuck: 0.025, roll: 0.055, crown: 0.04, roofEdge: 0.09, endTuck: 0.06 },
  head: [
    lens([[0.48, 0.635], [0.5, 0.715], [0.62, 0.76], [0.75, 0.775], [0.785, 0.7], [0.72, 0.635]]),
    lightLine(0.025, [[0.515, 0.66], [0.54, 0.708], [0.63, 0.738], [0.74, 0.75]]), roundLamp(0.67, 0.68, 0.032),
  ],
  face: [
    opening(bothHalves([[0.34, 0.71], [0.41, 0.67], [0.42, 0.58], [0.33, 0.49]]), { frame: 'chrome', slats: 2, slat: 'chrome', slatFit: true }),
    opening(bothHalves([[0.26, 0.36], [0.38, 0.23]])),
    opening([[0.42, 0.38], [0.71, 0.46], [0.75, 0.38], [0.72, 0.25], [0.52, 0.25]], { mirror: true, slats: 2, slat: 'chrome', slatFit: true }),
  ],
  tail_: [
    lens([[0.44, 0.79], [0.52, 0.89], [0.68, 0.915], [0.78, 0.87], [0.79, 0.78], [0.68, 0.755]]),
    lightLine(0.03, [[0.55, 0.86], [0.67, 0.878], [0.75, 0.848]]), lightLine(0.03, [[0.51, 0.805], [0.66, 0.812], [0.755, 0.795]]),
  ],
  rearFace: [opening(bothHalves([[0.5, 0.36], [0.6, 0.33], [0.59, 0.24]]))], plateY: 0.74, plateFrontY: 0.41,
  lines: [{ pts: [[-1.3, 0.74], [0.2, 0.82], [1.4, 0.83]], depth: 0.007 }, { pts: [[-0.85, 0.48], [1.05, 0.33]] }],
  pipes: pipePair(0.5, 0.3, 0.04), wing: 'none',
};

/** A big saloon with its jaw dropped: wide twin grilles, a ridged hood and long hooks of light. */
// biome-ignore format: a drawing reads best with its points side by side
const falkeCinco: CompactCarDef = {
  id: 'rb_m5', name: 'Falke Cinco M', style: 'Super-sedã alemão V8 biturbo', shape: 'sedan', doors: 4,
  wheels: 'black', rim: 'twin', spokes: 5, caliperHex: 0xc9a227, tireWidth: 0.285, archGap: 0.06,
  L: 4.966, W: 1.903, H: 1.469, wb: 2.982, fo: 0.88, wr: 0.35, cl: 0.12,
  ws: 0.82, rf: 0.2, rr: -0.86, rg: -1.6, hood: 0.99, nose: 0.78, tail: 1.08,
  bodyPts: [
    [-2.41, 0.28], [-2.442, 0.41], [-2.45, 0.59], [-2.43, 0.79], [-2.405, 0.96], [-2.33, 1.03], [-2.0, 1.045], [-1.6, 1.045],
    [-0.7, 0.99], [0.3, 0.96], [0.82, 0.965], [1.6, 0.915], [2.05, 0.845], [2.32, 0.78], [2.425, 0.68], [2.45, 0.42], [2.445, 0.16],
  ],
  cabinWidth: 0.85, roofRatio: 0.79, hipsRear: 0.02, hipsFront: 0.02, rearGlassInset: 0.05,
  dlo: windowsBackTo([[-0.8, 1.48], [-1.36, 1.17], [-1.2, 1.05]]),
  pillars: [{ x: -0.28, w: 0.03, lean: -0.1 }, { x: -1.0, w: 0.025, lean: 0.1 }], doorX: [0.76, -0.28, -0.95],
  fullEnds: true, noseFace: { open: 0.06 }, planEnds: roundEnds([0.55, 3], [0.42, 3.1]), floor: { rear: 0.21 },
  section: { shoulder: 0.09, roll: 0.05, crown: 0.03, endTuck: 0.03 }, flare: { front: 0.024, rear: 0.024, band: 0.09 },
  head: [
    lens([[0.44, 0.68], [0.43, 0.755], [0.82, 0.815], [0.845, 0.72], [0.76, 0.675]]),
    lightLine(0.026, [[0.6, 0.755], [0.57, 0.708], [0.48, 0.708]]), lightLine(0.026, [[0.8, 0.78], [0.755, 0.712], [0.65, 0.71]]),
  ],
  face: [
    opening([[0.035, 0.59], [0.03, 0.74], [0.32, 0.745], [0.39, 0.69], [0.33, 0.575], [0.08, 0.565]], { mirror: true, frame: 'chrome', slats: 6, vertical: true, slat: 'gloss' }),
    opening(bothHalves([[0.3, 0.48], [0.44, 0.3], [0.39, 0.2]]), { frame: 'gloss', slats: 3, slatFit: true }),
    opening([[0.47, 0.46], [0.81, 0.54], [0.8, 0.22], [0.56, 0.22]], { mirror: true, frame: 'gloss', slats: 1, slatFit: true }),
  ],
  tail_: [
    lens([[0.27, 0.84], [0.3, 0.9], [0.56, 0.91], [0.63, 0.97], [0.82, 0.965], [0.855, 0.85], [0.78, 0.82]]),
    lightLine(0.036, [[0.34, 0.868], [0.6, 0.868], [0.67, 0.932], [0.8, 0.93]]), boxLamp(0.745, 0.865, 0.14, 0.045),
  ],
  rearFace: [opening(bothHalves([[0.3, 0.47], [0.4, 0.42], [0.76, 0.42], [0.8, 0.22]]), { slats: 4, vertical: true })], plateY: 0.73, plateFrontY: 0.46,
  dome: [0.95, 2.25, 0.86, 0.028, 0.62], sideVents: [{ pts: [[1.12, 0.76], [0.86, 0.77], [0.92, 0.71], [1.1, 0.68]] }],
  lines: [{ pts: [[-2.2, 0.95], [0.82, 0.83]], depth: 0.008 }, { pts: [[-0.9, 0.46], [1.1, 0.36]], depth: 0.007 }],
  pipes: pipeQuad(0.52, 0.31, 0.048), wing: 'lip', wingPainted: false, extras: ['splitter'],
};

/** A black roof on a long, straight body, and a grille that runs into the lamps with a red thread through it. */
// biome-ignore format: a drawing reads best with its points side by side
const wolfJato: CompactCarDef = {
  id: 'rb_jetta', name: 'Wolf Jato GL', style: 'Sedã esportivo alemão turbo', shape: 'sedan', doors: 4,
  wheels: 'black', rim: 'twin', spokes: 5, caliperHex: 0xc8102e, tireWidth: 0.23,
  L: 4.702, W: 1.799, H: 1.458, wb: 2.686, fo: 0.92, wr: 0.32, cl: 0.13,
  ws: 0.98, rf: 0.28, rr: -0.92, rg: -1.62, hood: 0.955, nose: 0.78, tail: 1.06,
  bodyPts: [
    [-2.27, 0.3], [-2.308, 0.42], [-2.318, 0.6], [-2.3, 0.8], [-2.285, 0.97], [-2.23, 1.035], [-1.95, 1.035], [-1.62, 1.025],
    [-0.7, 0.965], [0.3, 0.925], [0.98, 0.925], [1.43, 0.89], [1.9, 0.83], [2.19, 0.775], [2.29, 0.68], [2.318, 0.42], [2.31, 0.18],
  ],
  cabinWidth: 0.87, roofRatio: 0.8, hipsRear: 0.008, hipsFront: 0.008, rearGlassInset: 0.045, roofBlack: true,
  dlo: windowsBackTo([[-0.86, 1.47], [-1.46, 1.11], [-1.3, 1.03]]),
  pillars: [{ x: -0.18, w: 0.03, lean: -0.1 }, { x: -0.98, w: 0.03, lean: 0.3 }], doorX: [0.84, -0.18, -0.82],
  fullEnds: true, noseFace: { open: 0.05 }, planEnds: roundEnds([0.48, 3.1], [0.34, 3.3]), floor: { rear: 0.24 },
  section: { shoulder: 0.06, roll: 0.04, crown: 0.028, roofEdge: 0.055, endTuck: 0.04 }, flare: { front: 0.016, rear: 0.016, band: 0.05 },
  head: [
    lens([[0.4, 0.69], [0.4, 0.765], [0.79, 0.795], [0.81, 0.7], [0.73, 0.655], [0.5, 0.645]]),
    lightLine(0.025, [[0.46, 0.738], [0.52, 0.678], [0.72, 0.685], [0.775, 0.73]]), boxLamp(0.63, 0.742, 0.13, 0.035, { plain: true }),
  ],
  face: [
    opening(bothHalves([[0.42, 0.76], [0.42, 0.685]]), { slats: 1, slat: 'gloss' }),
    opening(bothHalves([[0.44, 0.65], [0.35, 0.55]]), { slats: 2, slat: 'gloss', slatFit: true }),
    opening(bothHalves([[0.42, 0.44], [0.54, 0.23]]), { frame: 'gloss', slats: 3, slatFit: true }),
    opening([[0.58, 0.47], [0.77, 0.5], [0.77, 0.26], [0.67, 0.26], [0.69, 0.41]], { mirror: true }),
  ],
  accentLine: { y: 0.668, w: 0.76, h: 0.011 },
  tail_: [
    lens([[0.28, 0.945], [0.78, 0.975], [0.815, 0.87], [0.72, 0.835], [0.38, 0.85]]),
    polyLamp([[0.34, 0.925], [0.53, 0.937], [0.56, 0.87], [0.4, 0.873]]), lightLine(0.032, [[0.6, 0.93], [0.755, 0.94], [0.77, 0.885], [0.63, 0.87]]),
  ],
  rearFace: [opening(bothHalves([[0.7, 0.42], [0.72, 0.25]]), { slats: 2, slatFit: true })], plateY: 0.75, plateFrontY: 0.48,
  lines: [{ pts: [[-2.15, 0.93], [1.1, 0.81]], depth: 0.009 }],
  pipes: pipePair(0.56, 0.32, 0.048), wing: 'lip', wingPainted: false,
};

/** Square-backed and sober, but for a chrome thread across its face, three big mouths and four pipes. */
// biome-ignore format: a drawing reads best with its points side by side
const wolfSete: CompactCarDef = {
  id: 'rb_golfr', name: 'Wolf Sete R', style: 'Hatch alemão turbo 4x4', shape: 'hatch', doors: 4,
  wheels: 'graphite', rim: 'twin', spokes: 5, caliperHex: 0x1e5bd8, tireWidth: 0.235, archGap: 0.06,
  L: 4.263, W: 1.799, H: 1.436, wb: 2.63, fo: 0.88, wr: 0.32, cl: 0.12,
  ws: 0.9, rf: 0.09, rr: -1.82, rg: -1.98, hood: 0.952, nose: 0.745, tail: 1,
  bodyPts: [
    [-2.065, 0.26], [-2.092, 0.38], [-2.098, 0.55], [-2.08, 0.72], [-2.05, 0.9], [-1.98, 0.98], [-1.7, 0.98], [-0.8, 0.945],
    [0.3, 0.915], [0.9, 0.92], [1.25, 0.885], [1.68, 0.81], [1.96, 0.735], [2.068, 0.63], [2.098, 0.4], [2.093, 0.16],
  ],
  cabinPts: [[-1.98, 0.98], [-1.82, 1.345], [-1.3, 1.405], [-0.5, 1.436], [0.09, 1.38], [0.9, 0.92]],
  cabinWidth: 0.87, roofRatio: 0.8, hipsRear: 0.015, hipsFront: 0.012, roofWing: true,
  dlo: windowsBackTo([[-1.12, 1.45], [-1.42, 1.14], [-1.3, 1.0]]),
  pillars: [{ x: -0.28, w: 0.03, lean: -0.1 }, { x: -1.05, w: 0.025 }], doorX: [0.78, -0.28, -0.98],
  fullEnds: true, noseFace: { open: 0.06 }, planEnds: roundEnds([0.52, 3], [0.32, 3.3]), floor: { rear: 0.2 },
  section: { shoulder: 0.08, roll: 0.045, crown: 0.03, endTuck: 0.03 }, flare: { front: 0.02, rear: 0.02, band: 0.06 },
  head: [
    lens([[0.4, 0.685], [0.38, 0.735], [0.77, 0.78], [0.8, 0.69], [0.74, 0.665], [0.64, 0.675]]),
    roundLamp(0.55, 0.712, 0.026), roundLamp(0.7, 0.724, 0.032),
  ],
  face: [
    { x: 0, y: 0.7, w: 0.76, h: 0.06, r: 0.01 },
    opening(bothHalves([[0.34, 0.5], [0.42, 0.21]]), { frame: 'gloss', slats: 4, slat: 'gloss', slatFit: true }),
    opening([[0.44, 0.5], [0.76, 0.53], [0.78, 0.24], [0.52, 0.21]], { mirror: true, frame: 'chrome', slats: 2, slatFit: true }),
  ],
  accentLine: { y: 0.66, w: 1.24, h: 0.01, chrome: true },
  tail_: [
    lens([[0.3, 0.87], [0.34, 0.925], [0.79, 0.93], [0.82, 0.82], [0.72, 0.79], [0.42, 0.8]]),
    lightLine(0.028, [[0.37, 0.892], [0.77, 0.898]]), lightLine(0.034, [[0.46, 0.835], [0.55, 0.832]]), lightLine(0.034, [[0.63, 0.83], [0.77, 0.838]]),
  ],
  rearFace: [opening(bothHalves([[0.72, 0.4], [0.76, 0.21]]), { slats: 3, vertical: true })], plateY: 0.55, plateFrontY: 0.44,
  lines: [{ pts: [[-1.85, 0.86], [0.95, 0.79]], depth: 0.008 }, { pts: [[-0.9, 0.38], [0.8, 0.34]] }],
  pipes: pipeQuad(0.47, 0.29, 0.045), wing: 'roofLip',
};

/** A hatch with a long nose and a round back: one blade in its grille, and a crease that climbs to the rear wheel. */
// biome-ignore format: a drawing reads best with its points side by side
const sternHatch: CompactCarDef = {
  id: 'rb_a45', name: 'Stern A45', style: 'Hatch alemão turbo 4x4 de alto desempenho', shape: 'hatch', doors: 4,
  wheels: 'black', rim: 'twin', spokes: 5, caliperHex: 0xc8102e, tireWidth: 0.24, archGap: 0.06,
  L: 4.359, W: 1.78, H: 1.417, wb: 2.699, fo: 0.87, wr: 0.325, cl: 0.12,
  ws: 0.81, rf: 0.19, rr: -1.72, rg: -1.94, hood: 0.955, nose: 0.75, tail: 1.02,
  bodyPts: [
    [-2.11, 0.27], [-2.14, 0.39], [-2.146, 0.56], [-2.12, 0.74], [-2.06, 0.92], [-1.94, 1.02], [-1.6, 1.04], [-0.8, 0.98],
    [0.2, 0.925], [0.81, 0.925], [1.31, 0.885], [1.75, 0.815], [2.02, 0.745], [2.12, 0.64], [2.146, 0.4], [2.14, 0.16],
  ],
  cabinPts: [[-1.94, 1.02], [-1.72, 1.28], [-1.1, 1.38], [-0.35, 1.417], [0.19, 1.355], [0.81, 0.925]],
  cabinWidth: 0.85, roofRatio: 0.76, hipsRear: 0.025, hipsFront: 0.02, roofWing: true,
  dlo: windowsBackTo(eased([[-0.6, 1.44], [-1.2, 1.32], [-1.62, 1.17], [-1.2, 1.04]])),
  pillars: [{ x: -0.34, w: 0.03, lean: -0.1 }, { x: -1.1, w: 0.025, lean: 0.2 }], doorX: [0.72, -0.34, -0.98],
  fullEnds: true, noseFace: { open: 0.07 }, planEnds: roundEnds([0.58, 2.7], [0.5, 2.7]), floor: { rear: 0.21 },
  section: { shoulder: 0.14, tuck: 0.025, roll: 0.055, crown: 0.035, roofEdge: 0.08, endTuck: 0.04 }, flare: { front: 0.022, rear: 0.022 },
  head: [
    lens([[0.46, 0.635], [0.5, 0.72], [0.74, 0.805], [0.785, 0.73], [0.73, 0.66]]),
    lightLine(0.025, [[0.56, 0.665], [0.52, 0.69], [0.73, 0.772]]), roundLamp(0.69, 0.705, 0.028),
  ],
  face: [
    opening(bothHalves([[0.3, 0.71], [0.39, 0.64], [0.41, 0.55], [0.35, 0.5]]), { frame: 'gloss', slats: 1, slat: 'chrome', slatFit: true }),
    opening(bothHalves([[0.24, 0.4], [0.4, 0.2]]), { slats: 4, vertical: true }),
    opening([[0.36, 0.41], [0.74, 0.52], [0.76, 0.22], [0.52, 0.21]], { mirror: true, frame: 'gloss', slats: 2, slat: 'gloss', slatFit: true }),
  ],
  tail_: [
    lens([[0.3, 0.86], [0.44, 0.93], [0.7, 0.95], [0.78, 0.89], [0.77, 0.8], [0.56, 0.795]]),
    lightLine(0.032, [[0.4, 0.865], [0.58, 0.9], [0.72, 0.905]]), lightLine(0.032, [[0.58, 0.835], [0.735, 0.84]]),
  ],
  rearFace: [
    opening(bothHalves([[0.34, 0.46], [0.44, 0.39], [0.68, 0.39], [0.7, 0.22]]), { slats: 4, vertical: true }),
    { x: 0.73, y: 0.56, w: 0.05, h: 0.18, mirror: true, fine: true },
  ],
  plateY: 0.7, plateFrontY: 0.43, lines: [{ pts: [[-0.6, 0.8], [1.1, 0.83]] }, { pts: [[-0.95, 0.54], [0.85, 0.38]] }],
  pipes: pipePair(0.55, 0.3, 0.058), wing: 'roofLip', wingPainted: false, extras: ['splitter', 'powerDome'],
};

/** The coupé of the millennium: slim pillars, four round lamps under glass, and gills behind the front wheels. */
// biome-ignore format: a drawing reads best with its points side by side
const falkeCoupe: CompactCarDef = {
  id: 'rb_e46', name: 'Falke E46', style: 'Cupê alemão de 6 em linha aspirado', shape: 'coupe', doors: 2,
  wheels: 'silver', rim: 'twin', spokes: 7, tireWidth: 0.25, archGap: 0.055,
  L: 4.492, W: 1.78, H: 1.372, wb: 2.731, fo: 0.76, wr: 0.33, cl: 0.12, tubWidth: 1.74,
  ws: 0.86, rf: 0.02, rr: -1, rg: -1.68, hood: 0.948, nose: 0.76, tail: 1.025,
  bodyPts: [
    [-2.17, 0.28], [-2.205, 0.4], [-2.212, 0.55], [-2.185, 0.72], [-2.165, 0.9], [-2.1, 0.97], [-1.9, 0.98], [-1.68, 0.975],
    [-0.7, 0.92], [0.3, 0.89], [0.86, 0.9], [1.49, 0.85], [1.86, 0.785], [2.09, 0.72], [2.18, 0.62], [2.212, 0.4], [2.2, 0.17],
  ],
  cabinPts: [[-1.68, 0.975], [-1, 1.315], [-0.48, 1.372], [0.02, 1.325], [0.86, 0.9]],
  cabinWidth: 0.88, roofRatio: 0.78, hipsRear: 0.035, hipsFront: 0.035, rearGlassInset: 0.04,
  dlo: windowsBackTo(eased([[-0.7, 1.39], [-1.08, 1.24], [-1.38, 1.06], [-1.2, 0.98]])), pillars: [{ x: -0.52, w: 0.03, lean: -0.1 }], doorX: [0.76, -0.52],
  fullEnds: true, noseFace: { open: 0.07 }, planEnds: roundEnds([0.5, 2.9], [0.36, 3.1]), floor: { rear: 0.22 },
  section: { shoulder: 0.1, roll: 0.055, crown: 0.035, roofEdge: 0.07, endTuck: 0.04 }, flare: { front: 0.03, rear: 0.03, band: 0.08 },
  head: [
    lens([[0.33, 0.615], [0.32, 0.705], [0.7, 0.725], [0.7, 0.62], [0.6, 0.6], [0.53, 0.615], [0.44, 0.598]]),
    roundLamp(0.44, 0.657, 0.038), roundLamp(0.6, 0.663, 0.042), roundLamp(0.62, 0.33, 0.036, { plain: true, fine: true }),
  ],
  amber: [polyLamp([[0.715, 0.635], [0.715, 0.72], [0.77, 0.725], [0.785, 0.66]])],
  face: [
    { x: 0.15, y: 0.645, w: 0.22, h: 0.11, r: 0.045, mirror: true, frame: 'chrome', slats: 6, vertical: true },
    opening(bothHalves([[0.36, 0.41], [0.45, 0.35], [0.42, 0.25], [0.34, 0.22]]), { slats: 2, slatFit: true }),
    { x: 0.62, y: 0.33, w: 0.22, h: 0.12, r: 0.05, mirror: true },
  ],
  tail_: [
    lens([[0.34, 0.73], [0.34, 0.83], [0.53, 0.835], [0.56, 0.89], [0.75, 0.885], [0.785, 0.8], [0.77, 0.725]]),
    boxLamp(0.555, 0.775, 0.39, 0.06), boxLamp(0.66, 0.85, 0.16, 0.04, { dim: true }),
  ],
  rearFace: [opening(bothHalves([[0.42, 0.37], [0.48, 0.23]]))], plateY: 0.78, plateFrontY: 0.47,
  dome: [1.0, 1.9, 0.56, 0.032], sideIntake: [1, 0.68, 0.2, 0.06], lines: [{ pts: [[-2.0, 0.87], [0.85, 0.77]] }],
  pipes: pipeQuad(0.24, 0.29, 0.04), wing: 'lip',
};

/** An Aero stretched over four doors: no grille, raised fenders, and a roof that falls all the way to the tail. */
// biome-ignore format: a drawing reads best with its points side by side
const aeroPanam: CompactCarDef = {
  id: 'rb_panamera', name: 'Aero Panam', style: 'Gran turismo alemão de 4 portas V8', shape: 'fastback', doors: 4,
  wheels: 'graphite', rim: 'multi', spokes: 10, caliperHex: 0x9ad400, tireWidth: 0.29, archGap: 0.055,
  L: 5.049, W: 1.937, H: 1.423, wb: 2.95, fo: 0.96, wr: 0.363, cl: 0.13,
  ws: 0.74, rf: -0.02, rr: -0.62, rg: -2.02, hood: 0.9, nose: 0.72, tail: 1,
  bodyPts: [
    [-2.44, 0.29], [-2.48, 0.41], [-2.49, 0.57], [-2.465, 0.74], [-2.4, 0.88], [-2.26, 0.955], [-2.02, 0.99], [-1.39, 0.99],
    [-0.4, 0.935], [0.74, 0.91], [1.2, 0.895], [1.56, 0.868], [2.0, 0.775], [2.32, 0.665], [2.45, 0.56], [2.49, 0.4], [2.48, 0.17],
  ],
  cabinWidth: 0.82, roofRatio: 0.77, hipsRear: 0.035, hipsFront: 0.012, rearGlassInset: 0.08,
  dlo: windowsBackTo(eased([[-0.4, 1.44], [-1.05, 1.3], [-1.66, 1.11], [-1.35, 1.02]])),
  pillars: [{ x: -0.38, w: 0.03, lean: -0.12 }, { x: -1.08, w: 0.025, lean: 0.3 }], doorX: [0.66, -0.38, -0.96],
  fullEnds: true, noseFace: { open: 0.08 }, fenderRamp: 0.45, fenders: { front: 0.06, rear: 0 }, planEnds: roundEnds([0.72, 2.6], [0.6, 2.6]),
  floor: { rear: 0.23 }, section: { shoulder: 0.15, tuck: 0.025, roll: 0.055, roofEdge: 0.08, endTuck: 0.05 }, flare: { front: 0.018, rear: 0.02 },
  head: [
    lens([[0.5, 0.645], [0.55, 0.735], [0.68, 0.795], [0.78, 0.785], [0.81, 0.7], [0.73, 0.64]]),
    boxLamp(0.61, 0.675, 0.06, 0.03), boxLamp(0.725, 0.68, 0.06, 0.03), boxLamp(0.635, 0.735, 0.06, 0.03), boxLamp(0.74, 0.745, 0.06, 0.03),
    lightLine(0.025, [[0.54, 0.475], [0.79, 0.485]], { fine: true }),
  ],
  face: [
    opening(bothHalves([[0.44, 0.44], [0.4, 0.23]]), { frame: 'gloss', slats: 3, slat: 'gloss', slatFit: true }),
    opening([[0.51, 0.44], [0.81, 0.45], [0.79, 0.25], [0.48, 0.24]], { mirror: true, slats: 2, slat: 'gloss', slatFit: true }),
  ],
  tail_: [
    lens([[-0.1, 0.875], [0.76, 0.885], [0.85, 0.84], [0.82, 0.77], [0.52, 0.765], [0.44, 0.82], [-0.1, 0.82]]),
    lightLine(0.028, [[0, 0.848], [0.74, 0.854], [0.81, 0.832]]), boxLamp(0.59, 0.8, 0.08, 0.032), boxLamp(0.72, 0.8, 0.08, 0.032),
  ],
  rearFace: [opening(bothHalves([[0.72, 0.41], [0.78, 0.24]]), { slats: 3, vertical: true })], plateY: 0.56, plateFrontY: 0.38,
  sideVents: [{ pts: [[1.08, 0.7], [0.86, 0.69], [1.0, 0.46], [1.07, 0.44]] }], lines: [{ pts: [[-0.7, 0.72], [0.85, 0.71]], depth: 0.008 }],
  pipes: pipeQuad(0.52, 0.32, 0.048), wing: 'lip',
};

/**
 * Hands the eight drawings out in the order they stand above. The constants are not exported on
 * their own, so a new car reaches other modules only once it is listed here. Readonly guards the
 * list at compile time alone, and the entries are the same shared objects, not copies. Where a car
 * gives cabinPts, they start at rg, end at ws and peak at H: vierTres runs from -1.55 to 1 and
 * tops out at 1.416. Both end points are also in bodyPts, so move them together. doorX holds one
 * more value than pillars: two against one for falkeCoupe.
 */
export const GERMAN_CARS: readonly CompactCarDef[] = [
  vierTres,
  sternC18,
  falkeCinco,
  wolfJato,
  wolfSete,
  sternHatch,
  falkeCoupe,
  aeroPanam,
];
