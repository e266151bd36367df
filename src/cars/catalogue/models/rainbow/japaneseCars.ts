/** The Japanese cars of the RAINBOW season: two coupés, two hot hatches and two rally saloons. */
import type { CompactCarDef } from '@/cars/catalogue/compactCars';
import {
  bothHalves,
  boxLamp,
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

/** A wedge of a coupé, with a black wing across its face and a bridge of light across its tail. */
// biome-ignore format: a drawing reads best with its points side by side
const tsubasaCoupe: CompactCarDef = {
  id: 'rb_civic', name: 'Tsubasa Si', style: 'Cupê japonês turbo', shape: 'fastback', doors: 2,
  wheels: 'black', rim: 'multi', spokes: 10, tireWidth: 0.235,
  L: 4.491, W: 1.8, H: 1.395, wb: 2.698, fo: 0.95, wr: 0.323, cl: 0.13,
  ws: 0.92, rf: 0.08, rr: -0.75, rg: -1.72, hood: 0.88, nose: 0.7, tail: 1,
  bodyPts: [
    [-2.16, 0.3], [-2.2, 0.42], [-2.212, 0.6], [-2.2, 0.8], [-2.185, 0.95], [-2.12, 1.01], [-1.92, 1.015], [-1.72, 1.01],
    [-0.8, 0.95], [0.2, 0.87], [0.92, 0.86], [1.3, 0.835], [1.75, 0.76], [2.06, 0.685], [2.18, 0.59], [2.212, 0.39], [2.205, 0.17],
  ],
  cabinPts: [[-1.72, 1.01], [-0.75, 1.345], [-0.3, 1.395], [0.08, 1.345], [0.92, 0.86]],
  cabinWidth: 0.84, roofRatio: 0.76, hipsRear: 0.04, hipsFront: 0.035, rearGlassInset: 0.05,
  dlo: windowsBackTo([[-0.5, 1.41], [-0.95, 1.25], [-1.28, 1.13], [-0.9, 1.0]]), pillars: [{ x: -0.56, w: 0.03, lean: 0.15 }],
  fullEnds: true, noseFace: { open: 0.06 }, planEnds: roundEnds([0.62, 2.7], [0.4, 3]), floor: { rear: 0.24 },
  section: { shoulder: 0.07, roll: 0.03, crown: 0.03, endTuck: 0.06 }, flare: { front: 0.018, rear: 0.018, band: 0.09 },
  head: [
    lens([[0.42, 0.605], [0.44, 0.675], [0.76, 0.725], [0.9, 0.765], [0.84, 0.66], [0.72, 0.615]]),
    boxLamp(0.53, 0.655, 0.055, 0.035), boxLamp(0.61, 0.665, 0.055, 0.035), boxLamp(0.69, 0.677, 0.055, 0.035),
    lightLine(0.024, [[0.74, 0.64], [0.81, 0.67], [0.84, 0.725]]),
  ],
  face: [
    opening(bothHalves([[0.44, 0.67], [0.42, 0.59], [0.28, 0.51]]), { frame: 'gloss', slats: 1, slat: 'gloss', slatFit: true }),
    opening(bothHalves([[0.3, 0.38], [0.4, 0.22]]), { slats: 2, slatFit: true }),
    opening([[0.42, 0.39], [0.72, 0.48], [0.76, 0.24], [0.52, 0.23]], { mirror: true, frame: 'gloss' }),
  ],
  tail_: [
    lens([[-0.1, 0.975], [0.74, 0.975], [0.92, 0.9], [0.84, 0.78], [0.5, 0.77], [0.56, 0.83], [0.7, 0.85], [0.66, 0.915], [-0.1, 0.92]]),
    lightLine(0.03, [[0, 0.947], [0.71, 0.945], [0.81, 0.89], [0.78, 0.815], [0.58, 0.802]]),
  ],
  rearFace: [
    opening(bothHalves([[0.2, 0.42], [0.32, 0.25]])),
    opening([[0.5, 0.38], [0.58, 0.52], [0.78, 0.55], [0.77, 0.36]], { mirror: true, slats: 2, slatFit: true }),
  ],
  plateY: 0.72, plateFrontY: 0.43, lines: [{ pts: [[-1.9, 0.93], [0.85, 0.72]], depth: 0.009 }, { pts: [[-0.95, 0.54], [0.8, 0.34]], depth: 0.007 }],
  pipes: pipePair(0.055, 0.33, 0.05), wing: 'lip',
};

/** All edges and vents: a scoop, a red lip, boomerangs of light under a big wing, and three pipes in the middle. */
// biome-ignore format: a drawing reads best with its points side by side
const tsubasaHatch: CompactCarDef = {
  id: 'rb_fk8', name: 'Tsubasa Tipo R', style: 'Hatch japonês de pista, 3 saídas no meio', shape: 'hatch', doors: 4,
  wheels: 'black', rim: 'twin', spokes: 5, caliperHex: 0xc8102e, tireWidth: 0.255, archGap: 0.055,
  L: 4.557, W: 1.877, H: 1.434, wb: 2.7, fo: 0.97, wr: 0.33, cl: 0.12, tubWidth: 1.82,
  ws: 0.93, rf: 0.18, rr: -0.95, rg: -2, hood: 0.9, nose: 0.72, tail: 1.03,
  bodyPts: [
    [-2.21, 0.26], [-2.238, 0.4], [-2.245, 0.6], [-2.228, 0.8], [-2.2, 0.96], [-2.13, 1.03], [-2.0, 1.04], [-1.4, 1.01],
    [-0.5, 0.93], [0.4, 0.875], [0.93, 0.875], [1.31, 0.85], [1.78, 0.78], [2.1, 0.705], [2.215, 0.61], [2.245, 0.38], [2.243, 0.13],
  ],
  cabinPts: [[-2, 1.04], [-0.95, 1.385], [-0.35, 1.434], [0.18, 1.37], [0.93, 0.875]],
  cabinWidth: 0.85, roofRatio: 0.77, hipsRear: 0.05, hipsFront: 0.05, rearGlassInset: 0.07,
  dlo: windowsBackTo([[-0.85, 1.44], [-1.44, 1.18], [-1.12, 1.02]]), pillars: [{ x: -0.16, w: 0.03, lean: -0.2 }, { x: -1.0, w: 0.025, lean: 0.15 }],
  fullEnds: true, noseFace: { open: 0.05 }, planEnds: roundEnds([0.56, 2.9], [0.34, 3.3]), floor: { rear: 0.19 },
  section: { shoulder: 0.055, roll: 0.06, crown: 0.025, roofEdge: 0.05, endTuck: 0.02 }, flare: { front: 0.032, rear: 0.032, band: 0.09 },
  head: [
    lens([[0.4, 0.625], [0.42, 0.69], [0.8, 0.775], [0.82, 0.69], [0.72, 0.635]]),
    lightLine(0.025, [[0.46, 0.65], [0.71, 0.665], [0.78, 0.735]]), lightLine(0.025, [[0.56, 0.695], [0.68, 0.718]]),
  ],
  face: [
    opening(bothHalves([[0.42, 0.69], [0.4, 0.6], [0.3, 0.53]]), { frame: 'gloss', slats: 2, slatFit: true }),
    opening(bothHalves([[0.28, 0.44], [0.38, 0.32], [0.33, 0.2]]), { slats: 3, slatFit: true }),
    opening([[0.4, 0.44], [0.72, 0.55], [0.8, 0.46], [0.79, 0.21], [0.5, 0.21]], { mirror: true, frame: 'gloss', slats: 4, slatFit: true }),
  ],
  accentLine: { y: 0.145, w: 1.5, h: 0.012 },
  tail_: [
    lens([[0.36, 0.78], [0.42, 0.85], [0.66, 0.87], [0.6, 0.99], [0.72, 0.99], [0.82, 0.87], [0.8, 0.77]]),
    lightLine(0.04, [[0.44, 0.812], [0.75, 0.815], [0.765, 0.865], [0.68, 0.96]]),
  ],
  rearFace: [
    opening(bothHalves([[0.24, 0.42], [0.34, 0.33], [0.7, 0.31], [0.74, 0.2]]), { slats: 4, vertical: true }),
    opening([[0.42, 0.42], [0.52, 0.6], [0.81, 0.66], [0.8, 0.39]], { mirror: true, slats: 4, slatFit: true }),
  ],
  plateY: 0.68, plateFrontY: 0.44, scoop: { kind: 'ram', x: 1.35, w: 0.34, l: 0.4, h: 0.045, paint: true }, sideIntake: [0.95, 0.66, 0.22, 0.07],
  lines: [{ pts: [[-1.95, 0.94], [0.8, 0.76]], depth: 0.009 }, { pts: [[-0.9, 0.5], [0.8, 0.32]], depth: 0.009 }],
  pipes: [{ x: -0.12, y: 0.31, r: 0.052 }, { x: 0, y: 0.31, r: 0.038 }, { x: 0.12, y: 0.31, r: 0.052 }],
  wing: 'pedestal', wingPainted: false, extras: ['splitter'],
};

/** Small and low, with its cabin set back, one wide mouth, and a ducktail over a pinched rear. */
// biome-ignore format: a drawing reads best with its points side by side
const kaze86: CompactCarDef = {
  id: 'rb_gr86', name: 'Kaze 86', style: 'Cupê japonês boxer de tração traseira', shape: 'coupe', doors: 2,
  wheels: 'black', rim: 'multi', spokes: 10, caliperHex: 0xc8102e, tireWidth: 0.225, archGap: 0.06,
  L: 4.265, W: 1.775, H: 1.31, wb: 2.575, fo: 0.87, wr: 0.315, cl: 0.13,
  ws: 0.55, rf: 0.08, rr: -0.62, rg: -1.45, hood: 0.885, nose: 0.635, tail: 0.98,
  bodyPts: [
    [-2.055, 0.28], [-2.09, 0.4], [-2.1, 0.56], [-2.075, 0.74], [-2.04, 0.88], [-1.96, 0.94], [-1.7, 0.95], [-1.45, 0.95],
    [-0.7, 0.885], [0, 0.85], [0.55, 0.86], [1.26, 0.8], [1.65, 0.725], [1.94, 0.635], [2.065, 0.54], [2.1, 0.38], [2.09, 0.17],
  ],
  cabinPts: [[-1.45, 0.95], [-0.62, 1.275], [-0.26, 1.31], [0.08, 1.255], [0.55, 0.86]],
  cabinWidth: 0.81, roofRatio: 0.77, hipsRear: 0.04, hipsFront: 0.018, rearGlassInset: 0.05,
  dlo: windowsBackTo([[-0.4, 1.33], [-0.8, 1.17], [-1.02, 1.05], [-0.7, 0.92]]), pillars: [{ x: -0.62, w: 0.03, lean: 0.25 }],
  fullEnds: true, noseFace: { open: 0.08 }, fenderRamp: 0.5, fenders: { front: 0.05, rear: 0.01 }, planEnds: roundEnds([0.64, 2.6], [0.52, 2.6]),
  floor: { rear: 0.22 }, section: { shoulder: 0.13, tuck: 0.02, roll: 0.06, roofEdge: 0.075, endTuck: 0.04 }, flare: { front: 0.018, rear: 0.022 },
  head: [
    lens([[0.44, 0.595], [0.52, 0.68], [0.72, 0.75], [0.765, 0.68], [0.72, 0.605]]),
    lightLine(0.024, [[0.5, 0.615], [0.69, 0.628], [0.73, 0.69]]), roundLamp(0.635, 0.675, 0.028),
  ],
  face: [
    opening(bothHalves([[0.36, 0.49], [0.43, 0.44], [0.49, 0.26], [0.43, 0.21]]), { frame: 'gloss', slats: 4, slatFit: true }),
    opening([[0.6, 0.47], [0.72, 0.5], [0.74, 0.24], [0.58, 0.23], [0.64, 0.32]], { mirror: true }),
  ],
  tail_: [
    lens([[0.4, 0.835], [0.46, 0.88], [0.7, 0.89], [0.775, 0.82], [0.74, 0.745], [0.56, 0.76]]),
    lightLine(0.034, [[0.47, 0.842], [0.68, 0.853], [0.73, 0.815], [0.71, 0.782], [0.6, 0.79]]),
  ],
  tailPanel: [0.84, 0.045], rearFace: [opening(bothHalves([[0.3, 0.6], [0.44, 0.42], [0.68, 0.4], [0.7, 0.23]]))], plateY: 0.51, plateFrontY: 0.38,
  sideIntake: [0.86, 0.6, 0.22, 0.07], lines: [{ pts: [[-0.9, 0.5], [-0.5, 0.35], [0.8, 0.31]], depth: 0.009 }],
  pipes: pipePair(0.55, 0.31, 0.058), wing: 'duck',
};

/** A tall hatch on rally hips, with a square black jaw and three pipes spread across its tail. */
// biome-ignore format: a drawing reads best with its points side by side
const kazeHatch: CompactCarDef = {
  id: 'rb_corolla', name: 'Kaze Corola GR', style: 'Hatch japonês 4x4 de 3 cilindros turbo', shape: 'hatch', doors: 4,
  wheels: 'black', rim: 'multi', spokes: 15, caliperHex: 0xc8102e, tireWidth: 0.245,
  L: 4.41, W: 1.851, H: 1.48, wb: 2.64, fo: 0.92, wr: 0.323, cl: 0.14, tubWidth: 1.77,
  ws: 0.93, rf: 0.3, rr: -1.5, rg: -1.86, hood: 0.955, nose: 0.745, tail: 1.02,
  bodyPts: [
    [-2.135, 0.28], [-2.165, 0.4], [-2.172, 0.58], [-2.14, 0.76], [-2.09, 0.93], [-1.99, 1.03], [-1.86, 1.06], [-1.4, 1.05], [-0.6, 0.975],
    [0.3, 0.925], [0.93, 0.925], [1.29, 0.89], [1.72, 0.815], [2.02, 0.735], [2.14, 0.63], [2.172, 0.4], [2.168, 0.17],
  ],
  cabinPts: [[-1.86, 1.06], [-1.5, 1.385], [-0.9, 1.455], [-0.25, 1.48], [0.3, 1.405], [0.93, 0.925]],
  cabinWidth: 0.86, roofRatio: 0.77, hipsRear: 0.075, hipsFront: 0.06, roofWing: true,
  dlo: windowsBackTo([[-1.0, 1.48], [-1.34, 1.25], [-1.0, 1.04]]), pillars: [{ x: -0.24, w: 0.03, lean: -0.15 }], doorX: [0.8, -0.24, -0.92],
  fullEnds: true, noseFace: { open: 0.06 }, planEnds: roundEnds([0.52, 3], [0.42, 3]), floor: { rear: 0.22 },
  section: { shoulder: 0.1, roll: 0.075, crown: 0.03, endTuck: 0.02 }, flare: { front: 0.034, rear: 0.038, band: 0.12 },
  head: [
    lens([[0.3, 0.675], [0.34, 0.715], [0.74, 0.8], [0.77, 0.72], [0.66, 0.66], [0.56, 0.69]]),
    lightLine(0.025, [[0.38, 0.7], [0.72, 0.77]]), lightLine(0.025, [[0.62, 0.705], [0.67, 0.692], [0.73, 0.725]]),
  ],
  face: [
    { x: 0, y: 0.69, w: 0.62, h: 0.035, r: 0.01 },
    opening(bothHalves([[0.44, 0.58], [0.53, 0.5], [0.53, 0.27], [0.47, 0.22]]), { frame: 'gloss', slats: 6, slatFit: true }),
    { x: 0.69, y: 0.39, w: 0.13, h: 0.28, r: 0.03, mirror: true, frame: 'gloss' },
  ],
  tail_: [
    lens([[0.2, 0.935], [0.26, 0.975], [0.72, 0.995], [0.78, 0.9], [0.7, 0.84], [0.54, 0.86], [0.46, 0.915]]),
    lightLine(0.028, [[0.28, 0.948], [0.69, 0.962]]), polyLamp([[0.54, 0.92], [0.735, 0.925], [0.69, 0.868], [0.575, 0.88]]),
  ],
  rearFace: [
    opening(bothHalves([[0.44, 0.52], [0.56, 0.44], [0.74, 0.44], [0.76, 0.23]]), { slats: 2, slatFit: true }),
    { x: 0.76, y: 0.61, w: 0.06, h: 0.2, mirror: true },
  ],
  plateY: 0.75, plateFrontY: 0.44, vents: [[1.5, 0.32, 0.22, 0.15]], sideVents: [{ pts: [[0.87, 0.76], [0.82, 0.76], [0.82, 0.54], [0.86, 0.58]] }],
  lines: [{ pts: [[-0.85, 0.36], [0.8, 0.34]], depth: 0.01 }],
  pipes: [{ x: -0.6, y: 0.32, r: 0.05 }, { x: 0, y: 0.31, r: 0.058 }, { x: 0.6, y: 0.32, r: 0.05 }], wing: 'roofLip', wingPainted: false,
};

/** A shark's nose with one mouth from hood to chin, scowling lamps, and a short, high boot. */
// biome-ignore format: a drawing reads best with its points side by side
const raijinX: CompactCarDef = {
  id: 'rb_evox', name: 'Raijin X', style: 'Sedã japonês de rali 4x4 turbo', shape: 'sedan', doors: 4,
  wheels: 'graphite', rim: 'multi', spokes: 9, caliperHex: 0xc8102e, tireWidth: 0.245,
  L: 4.495, W: 1.81, H: 1.48, wb: 2.65, fo: 0.93, wr: 0.327, cl: 0.14, tubWidth: 1.77,
  ws: 0.95, rf: 0.22, rr: -0.85, rg: -1.32, hood: 0.975, nose: 0.8, tail: 1.08,
  bodyPts: [
    [-2.16, 0.32], [-2.2, 0.44], [-2.212, 0.62], [-2.195, 0.82], [-2.175, 0.99], [-2.11, 1.055], [-1.75, 1.065], [-1.32, 1.055],
    [-0.5, 0.99], [0.4, 0.94], [0.95, 0.945], [1.32, 0.915], [1.8, 0.85], [2.1, 0.79], [2.195, 0.72], [2.214, 0.48], [2.205, 0.17],
  ],
  cabinPts: [[-1.32, 1.055], [-0.85, 1.42], [-0.3, 1.48], [0.22, 1.42], [0.95, 0.945]],
  cabinWidth: 0.87, roofRatio: 0.8, hipsRear: 0.04, hipsFront: 0.04, rearGlassInset: 0.05,
  dlo: windowsBackTo([[-0.72, 1.49], [-1.08, 1.15], [-1.02, 1.05]]), pillars: [{ x: -0.16, w: 0.03, lean: -0.12 }], doorX: [0.82, -0.16, -0.92],
  fullEnds: true, noseFace: { open: 0.04 }, planEnds: roundEnds([0.52, 2.8], [0.32, 3.4]), floor: { rear: 0.26 },
  section: { shoulder: 0.06, roll: 0.055, crown: 0.028, roofEdge: 0.055, endTuck: 0.03 }, flare: { front: 0.028, rear: 0.028, band: 0.13 },
  head: [
    lens([[0.38, 0.7], [0.36, 0.735], [0.77, 0.825], [0.79, 0.73], [0.7, 0.685], [0.48, 0.675]]),
    roundLamp(0.55, 0.722, 0.03), roundLamp(0.69, 0.745, 0.04), roundLamp(0.56, 0.43, 0.04, { plain: true, fine: true }),
  ],
  face: [
    opening(bothHalves([[0.3, 0.74], [0.35, 0.56], [0.43, 0.3], [0.4, 0.22]]), { frame: 'chrome', slats: 6, slatFit: true }),
    opening([[0.49, 0.5], [0.74, 0.52], [0.76, 0.26], [0.55, 0.25]], { mirror: true }),
  ],
  tail_: [
    lens([[0.28, 0.865], [0.34, 0.92], [0.77, 1.0], [0.8, 0.88], [0.72, 0.84]]),
    roundLamp(0.7, 0.915, 0.05), roundLamp(0.57, 0.9, 0.04), lightLine(0.028, [[0.35, 0.885], [0.48, 0.89]]),
  ],
  rearFace: [opening(bothHalves([[0.5, 0.5], [0.64, 0.27]]), { slats: 5, vertical: true })], plateY: 0.73, plateFrontY: 0.5,
  vents: [[1.62, 0.3, 0.24, 0.18], [1.25, 0, 0.16, 0.16]], sideIntake: [1.05, 0.72, 0.24, 0.07], lines: [{ pts: [[-2.0, 0.98], [0.85, 0.79]], depth: 0.009 }],
  pipes: pipePair(0.4, 0.34, 0.05), wing: 'pedestal',
};

/** A letterbox on the hood, a C of light at each corner, and a wing as tall as the rear window. */
// biome-ignore format: a drawing reads best with its points side by side
const hoshiSedan: CompactCarDef = {
  id: 'rb_wrx', name: 'Hoshi WRX', style: 'Sedã japonês boxer turbo 4x4, asa alta', shape: 'sedan', doors: 4,
  wheels: 'gold', rim: 'twin', spokes: 5, caliperHex: 0xd7e02a, tireWidth: 0.245,
  L: 4.595, W: 1.795, H: 1.475, wb: 2.65, fo: 0.94, wr: 0.327, cl: 0.14,
  ws: 0.92, rf: 0.33, rr: -0.78, rg: -1.38, hood: 0.968, nose: 0.78, tail: 1.07,
  bodyPts: [
    [-2.22, 0.29], [-2.255, 0.41], [-2.264, 0.59], [-2.24, 0.78], [-2.21, 0.95], [-2.13, 1.02], [-1.8, 1.04], [-1.38, 1.035],
    [-0.5, 0.97], [0.4, 0.935], [0.92, 0.94], [1.36, 0.9], [1.82, 0.83], [2.12, 0.76], [2.23, 0.66], [2.264, 0.42], [2.258, 0.18],
  ],
  cabinWidth: 0.86, roofRatio: 0.78, hipsRear: 0.025, hipsFront: 0.025, rearGlassInset: 0.05,
  dlo: windowsBackTo([[-0.66, 1.49], [-1.16, 1.17], [-0.98, 1.03]]), pillars: [{ x: -0.16, w: 0.03, lean: -0.1 }, { x: -0.8, w: 0.025, lean: 0.1 }],
  doorX: [0.8, -0.16, -0.82],
  fullEnds: true, noseFace: { open: 0.06 }, planEnds: roundEnds([0.5, 3], [0.42, 3]), floor: { rear: 0.23 },
  section: { shoulder: 0.1, roll: 0.06, crown: 0.035, endTuck: 0.03 }, flare: { front: 0.026, rear: 0.024, band: 0.1 },
  head: [
    lens([[0.45, 0.66], [0.43, 0.725], [0.77, 0.795], [0.795, 0.69], [0.72, 0.65]]),
    lightLine(0.025, [[0.6, 0.735], [0.745, 0.762], [0.76, 0.7], [0.71, 0.675], [0.6, 0.675]]), roundLamp(0.53, 0.698, 0.028),
  ],
  face: [
    opening(bothHalves([[0.32, 0.73], [0.39, 0.65], [0.3, 0.52]]), { frame: 'gloss', slats: 3, slatFit: true }),
    opening(bothHalves([[0.36, 0.41], [0.45, 0.23]]), { slats: 2, slatFit: true }),
    opening([[0.56, 0.44], [0.75, 0.52], [0.76, 0.26], [0.54, 0.26]], { mirror: true, frame: 'gloss' }),
  ],
  amber: [boxLamp(0.66, 0.42, 0.13, 0.035)],
  tail_: [
    lens([[0.42, 0.84], [0.46, 0.94], [0.76, 0.965], [0.8, 0.88], [0.76, 0.8], [0.54, 0.8]]),
    lightLine(0.036, [[0.5, 0.908], [0.735, 0.927], [0.76, 0.88], [0.735, 0.836], [0.56, 0.836]]),
  ],
  rearFace: [opening(bothHalves([[0.28, 0.47], [0.38, 0.41], [0.7, 0.41], [0.73, 0.24]]), { slats: 3, vertical: true })], plateY: 0.78, plateFrontY: 0.46,
  scoop: { kind: 'ram', x: 1.45, w: 0.62, l: 0.5, h: 0.07, paint: true }, sideIntake: [1, 0.68, 0.22, 0.06],
  lines: [{ pts: [[-2.05, 0.93], [0.85, 0.82]], depth: 0.007 }, { pts: [[-0.85, 0.44], [0.9, 0.38]] }],
  pipes: pipeQuad(0.48, 0.32), wing: 'hoop',
};

/**
 * Order here is free, because rainbowCars.ts merges this list with the German and heavy cars and
 * sorts by position in RAINBOW_IDS; an id absent from that list gets -1 and sorts to the front.
 * Specs are then keyed by id, so a repeated id would keep only the later car. In the five drawings
 * with cabinPts, the first point's x equals rg, the last equals ws, and the greatest height equals
 * H: kaze86 has -1.45, 0.55 and 1.31 in both places. Change such a pair together. The bodyPts run
 * from negative to positive x and end about 0.03 short of half of L.
 */
export const JAPANESE_CARS: readonly CompactCarDef[] = [
  tsubasaCoupe,
  tsubasaHatch,
  kaze86,
  kazeHatch,
  raijinX,
  hoshiSedan,
];
