/** The heavyweights of the RAINBOW season: four SUVs, a pick-up and a supercharged saloon. */
import type { CompactCarDef } from '@/cars/catalogue/compactCars';
import {
  bothHalves,
  boxLamp,
  lens,
  lightLine,
  opening,
  pipePair,
  pipeQuad,
  ringLamp,
  roundEnds,
  roundLamp,
  windowsBackTo,
} from '@/cars/catalogue/models/drawing';

/** The family SUV, drawn with a ruler: chrome bars from lamp to lamp, black arches and silver rails. */
// biome-ignore format: a drawing reads best with its points side by side
const wolfTigra: CompactCarDef = {
  id: 'rb_tiguan', name: 'Wolf Tigra', style: 'SUV médio alemão turbo', shape: 'hatch', doors: 4,
  wheels: 'graphite', stance: 'stock', rim: 'twin', spokes: 5, tireWidth: 0.245, archGap: 0.06,
  L: 4.486, W: 1.839, H: 1.63, wb: 2.681, fo: 0.89, wr: 0.356, cl: 0.19,
  ws: 0.97, rf: 0.31, rr: -1.88, rg: -2.12, hood: 1.15, nose: 0.98, tail: 1.17,
  bodyPts: [
    [-2.17, 0.38], [-2.203, 0.5], [-2.21, 0.68], [-2.198, 0.88], [-2.175, 1.06], [-2.12, 1.135], [-1.8, 1.135], [-0.8, 1.1],
    [0.3, 1.08], [0.97, 1.1], [1.35, 1.075], [1.8, 1.02], [2.08, 0.96], [2.18, 0.86], [2.21, 0.58], [2.19, 0.3],
  ],
  cabinPts: [[-2.12, 1.135], [-1.88, 1.55], [-1.2, 1.615], [-0.35, 1.63], [0.31, 1.575], [0.97, 1.1]],
  cabinWidth: 0.88, roofRatio: 0.82, hipsRear: 0.01, hipsFront: 0.01, roofWing: true, roofRails: 'silver',
  dlo: windowsBackTo([[-1.58, 1.64], [-1.82, 1.32], [-1.5, 1.17]]),
  pillars: [{ x: -0.22, w: 0.03, lean: -0.1 }, { x: -1.12, w: 0.03, lean: 0.15 }], doorX: [0.84, -0.22, -1.02],
  fullEnds: true, noseFace: { open: 0.05 }, planEnds: roundEnds([0.48, 3.1], [0.32, 3.4]), floor: { front: 0.26, rear: 0.31 },
  section: { shoulder: 0.07, roll: 0.04, crown: 0.03, endTuck: 0.04 }, flare: { front: 0.02, rear: 0.02, band: 0.06, clad: true },
  twoTone: { hex: 0x17181b, y: 0.37 },
  head: [
    lens([[0.46, 0.84], [0.44, 0.945], [0.81, 0.965], [0.83, 0.87], [0.76, 0.835]]),
    boxLamp(0.56, 0.905, 0.1, 0.045, { plain: true }), boxLamp(0.71, 0.912, 0.1, 0.045, { plain: true }), lightLine(0.022, [[0.5, 0.858], [0.77, 0.86]]),
  ],
  face: [
    opening(bothHalves([[0.44, 0.935], [0.45, 0.82], [0.4, 0.77]]), { slats: 3, slat: 'chrome', slatFit: true }),
    opening(bothHalves([[0.42, 0.62], [0.5, 0.42]]), { frame: 'gloss', slats: 3, slatFit: true }),
    { x: 0.68, y: 0.53, w: 0.2, h: 0.14, r: 0.02, mirror: true, slats: 1, slat: 'chrome' },
  ],
  tail_: [
    lens([[0.32, 0.99], [0.32, 1.08], [0.81, 1.09], [0.835, 0.96], [0.56, 0.95], [0.52, 0.99]]),
    lightLine(0.034, [[0.37, 1.04], [0.5, 1.042]]), lightLine(0.034, [[0.79, 1.052], [0.6, 1.048], [0.6, 0.992], [0.72, 0.992]]),
  ],
  rearFace: [opening(bothHalves([[0.7, 0.52], [0.76, 0.33]]), { slats: 1, slat: 'chrome', slatFit: true })], plateY: 0.85, plateFrontY: 0.67,
  lines: [{ pts: [[-2.05, 1.02], [1.2, 0.96]], depth: 0.01 }], pipes: pipePair(0.56, 0.39, 0.042), wing: 'roofLip',
};

/** A black roof sinking towards a climbing belt, until the last window is only a slit. */
// biome-ignore format: a drawing reads best with its points side by side
const lordeEvok: CompactCarDef = {
  id: 'rb_evoque', name: 'Lorde Evok', style: 'SUV cupê de luxo britânico', shape: 'hatch', doors: 4,
  wheels: 'graphite', stance: 'stock', rim: 'twin', spokes: 5, tireWidth: 0.255,
  L: 4.371, W: 1.904, H: 1.649, wb: 2.681, fo: 0.87, wr: 0.364, cl: 0.21,
  ws: 0.95, rf: 0.3, rr: -1.78, rg: -1.95, hood: 1.15, nose: 1.02, tail: 1.3,
  bodyPts: [
    [-2.09, 0.44], [-2.14, 0.56], [-2.152, 0.74], [-2.135, 0.95], [-2.09, 1.15], [-1.95, 1.26], [-1.6, 1.26], [-0.7, 1.19],
    [0.3, 1.115], [0.95, 1.11], [1.32, 1.09], [1.75, 1.05], [2.02, 1.0], [2.125, 0.9], [2.152, 0.62], [2.125, 0.34],
  ],
  cabinPts: [[-1.95, 1.26], [-1.78, 1.525], [-1.0, 1.6], [-0.1, 1.649], [0.3, 1.6], [0.95, 1.11]],
  cabinWidth: 0.86, roofRatio: 0.82, hipsRear: 0.02, hipsFront: 0.02, roofWing: true, roofBlack: true, rearGlassInset: 0.03,
  dlo: windowsBackTo([[-1.72, 1.66], [-1.86, 1.26]]), pillars: [{ x: -0.26, w: 0.03, lean: -0.15 }, { x: -1.14, w: 0.03, lean: 0.2 }], doorX: [0.82, -0.26, -1.04],
  fullEnds: true, noseFace: { open: 0.06 }, planEnds: roundEnds([0.55, 2.8], [0.42, 3]), floor: { front: 0.29, rear: 0.37 },
  section: { shoulder: 0.1, tuck: 0.03, roll: 0.05, crown: 0.022, roofEdge: 0.045, endTuck: 0.06 }, flare: { front: 0.03, rear: 0.03, band: 0.11 },
  head: [
    lens([[0.42, 0.915], [0.41, 0.975], [0.82, 1.015], [0.85, 0.96], [0.76, 0.915]]),
    lightLine(0.025, [[0.47, 0.94], [0.74, 0.945], [0.8, 0.982]]), lightLine(0.024, [[0.58, 0.66], [0.78, 0.67]], { fine: true }),
  ],
  face: [
    opening(bothHalves([[0.39, 0.965], [0.4, 0.89], [0.34, 0.84]]), { frame: 'gloss', slats: 2, slatFit: true }),
    opening(bothHalves([[0.4, 0.62], [0.46, 0.54], [0.36, 0.38]]), { frame: 'chrome', slats: 2, slatFit: true }),
    opening([[0.56, 0.7], [0.8, 0.72], [0.79, 0.5], [0.62, 0.52]], { mirror: true, slats: 2, slat: 'chrome', slatFit: true }),
  ],
  tail_: [
    lens([[0.42, 1.085], [0.42, 1.155], [0.82, 1.165], [0.84, 1.1], [0.76, 1.07]]),
    lightLine(0.032, [[0.47, 1.12], [0.6, 1.12]]), lightLine(0.032, [[0.66, 1.12], [0.79, 1.125]]),
  ],
  tailPanel: [1.12, 0.08], rearFace: [opening(bothHalves([[0.5, 0.7], [0.62, 0.62], [0.78, 0.62], [0.76, 0.39]]), { slats: 2, slatFit: true })],
  plateY: 0.9, plateFrontY: 0.71, sideVents: [{ pts: [[1.25, 1.0], [0.7, 1.02], [0.74, 0.985], [1.22, 0.965]], depth: 0.015 }],
  lines: [{ pts: [[-1.95, 1.13], [0.68, 1.0]], depth: 0.008 }, { pts: [[-0.9, 0.56], [0.85, 0.46]], depth: 0.009 }],
  pipes: pipePair(0.58, 0.5, 0.05), wing: 'roofLip', wingPainted: false,
};

/** Five metres of muscle: a slit of a face under a nostrilled hood, and one racetrack of light round the tail. */
// biome-ignore format: a drawing reads best with its points side by side
const toroInfernal: CompactCarDef = {
  id: 'rb_hellcat', name: 'Toro Infernal', style: 'Sedã muscle americano V8 com compressor', shape: 'sedan', doors: 4,
  wheels: 'black', rim: 'twin', spokes: 5, caliperHex: 0xc8102e, tireWidth: 0.3, archGap: 0.055,
  L: 5.1, W: 1.905, H: 1.46, wb: 3.052, fo: 0.98, wr: 0.364, cl: 0.12,
  ws: 0.85, rf: 0.22, rr: -0.95, rg: -1.6, hood: 1.02, nose: 0.8, tail: 1.08,
  bodyPts: [
    [-2.46, 0.3], [-2.495, 0.42], [-2.505, 0.6], [-2.495, 0.8], [-2.48, 0.98], [-2.41, 1.05], [-2.0, 1.07], [-1.48, 1.07],
    [-0.6, 1.01], [0.3, 0.99], [0.85, 0.995], [1.57, 0.95], [2.1, 0.88], [2.4, 0.81], [2.495, 0.72], [2.516, 0.44], [2.512, 0.15],
  ],
  cabinWidth: 0.83, roofRatio: 0.79, hipsRear: 0.028, hipsFront: 0.02, rearGlassInset: 0.06,
  dlo: windowsBackTo([[-0.8, 1.47], [-1.32, 1.19], [-1.05, 1.06]]), pillars: [{ x: -0.04, w: 0.03, lean: -0.35 }, { x: -0.9, w: 0.025, lean: 0.1 }],
  fullEnds: true, noseFace: { open: 0.05 }, planEnds: roundEnds([0.52, 3], [0.3, 3.6]), floor: { rear: 0.23 },
  section: { shoulder: 0.085, roll: 0.045, crown: 0.03, endTuck: 0.03 }, flare: { front: 0.032, rear: 0.032, band: 0.08 },
  head: [
    lens([[0.5, 0.68], [0.48, 0.77], [0.83, 0.8], [0.85, 0.71], [0.78, 0.67]]),
    lightLine(0.025, [[0.62, 0.758], [0.8, 0.772], [0.815, 0.72], [0.77, 0.695], [0.55, 0.7]]), roundLamp(0.71, 0.732, 0.02),
  ],
  face: [
    opening(bothHalves([[0.5, 0.765], [0.5, 0.68], [0.42, 0.645]]), { frame: 'gloss' }), { x: 0, y: 0.56, w: 0.5, h: 0.04 },
    opening(bothHalves([[0.46, 0.46], [0.58, 0.2]]), { frame: 'gloss', slats: 4, slatFit: true }),
    opening([[0.62, 0.46], [0.82, 0.48], [0.82, 0.23], [0.69, 0.23]], { mirror: true }),
  ],
  tail_: [
    boxLamp(0, 0.9, 1.66, 0.19, { lens: true, mirror: false }),
    lightLine(0.034, bothHalves([[0, 0.958], [0.75, 0.958], [0.79, 0.92], [0.77, 0.842], [0.46, 0.842], [0.4, 0.88], [0, 0.88]]), { mirror: false }),
  ],
  rearFace: [opening(bothHalves([[0.72, 0.42], [0.78, 0.24]]), { slats: 4, vertical: true })], plateY: 0.58, plateFrontY: 0.36,
  scoop: { kind: 'ram', x: 1.85, w: 0.42, l: 0.45, h: 0.05, paint: true }, vents: [[1.5, 0.56, 0.28, 0.14]], dome: [0.98, 2.25, 0.72, 0.03],
  lines: [{ pts: [[-2.25, 0.98], [-0.9, 0.93]] }, { pts: [[-0.7, 0.85], [0.95, 0.82]], depth: 0.012 }, { pts: [[-0.9, 0.42], [0.95, 0.44]], depth: 0.008 }],
  pipes: pipePair(0.58, 0.32, 0.062), wing: 'lip', wingPainted: false,
};

/** A double cab with a level hood, a sports bar over its bed, and upright lamps beside the tailgate. */
// biome-ignore format: a drawing reads best with its points side by side
const wolfAmarelo: CompactCarDef = {
  id: 'rb_amarok', name: 'Wolf Amarelo V6', style: 'Picape média V6 turbodiesel, cabine dupla', shape: 'sedan', doors: 4,
  wheels: 'graphite', stance: 'stock', rim: 'twin', spokes: 5, tireWidth: 0.265, archGap: 0.1,
  L: 5.254, W: 1.954, H: 1.834, wb: 3.097, fo: 0.93, wr: 0.38, cl: 0.24,
  ws: 0.9, rf: 0.42, rr: -0.95, rg: -0.97, hood: 1.32, nose: 1.2, tail: 1.25,
  bodyPts: [
    [-2.57, 0.48], [-2.59, 0.58], [-2.594, 0.75], [-2.588, 0.95], [-2.582, 1.14], [-2.55, 1.21], [-2.42, 1.22], [-1.7, 1.22], [-0.97, 1.22],
    [0.2, 1.22], [0.9, 1.26], [1.7, 1.235], [2.2, 1.19], [2.46, 1.14], [2.56, 1.03], [2.594, 0.7], [2.57, 0.4],
  ],
  cabinPts: [[-0.97, 1.22], [-0.95, 1.79], [-0.6, 1.826], [-0.1, 1.834], [0.42, 1.785], [0.9, 1.26]],
  cabinWidth: 0.92, roofRatio: 0.84, hipsRear: 0.012, hipsFront: 0.012, roofWing: true, backGlass: true,
  bed: { from: -2.54, to: -1.03, depth: 0.4, rail: 0.1, bar: true },
  dlo: windowsBackTo([[-0.72, 1.86], [-0.8, 1.38], [-0.72, 1.26]]), pillars: [{ x: -0.08, w: 0.09 }], doorX: [0.84, -0.08, -0.84],
  fullEnds: true, noseFace: { open: 0.05 }, planEnds: roundEnds([0.46, 3.2], [0.14, 4.5]), floor: { front: 0.35, rear: 0.44 },
  section: { shoulder: 0.05, roll: 0.02, crown: 0.02, roofEdge: 0.06, endTuck: 0.02 }, flare: { front: 0.034, rear: 0.034, band: 0.12 },
  head: [
    lens([[0.52, 0.96], [0.5, 1.11], [0.87, 1.125], [0.89, 1.0], [0.82, 0.955]]),
    lightLine(0.026, [[0.55, 1.08], [0.57, 0.99], [0.81, 0.988], [0.85, 1.03]]), roundLamp(0.72, 1.06, 0.04),
    boxLamp(0.72, 0.75, 0.14, 0.06, { plain: true, fine: true }),
  ],
  face: [
    opening(bothHalves([[0.48, 1.1], [0.49, 0.94], [0.42, 0.86]]), { frame: 'chrome', slats: 2, slat: 'chrome', slatFit: true }),
    opening(bothHalves([[0.42, 0.78], [0.48, 0.68]]), { slats: 1, slatFit: true }), { x: 0.71, y: 0.75, w: 0.28, h: 0.12, r: 0.03, mirror: true },
  ],
  accentLine: { y: 0.44, w: 0.8, h: 0.04, chrome: true },
  tail_: [
    lens([[0.74, 0.82], [0.72, 1.17], [0.9, 1.17], [0.91, 0.82]]),
    boxLamp(0.815, 1.085, 0.13, 0.11), boxLamp(0.82, 0.99, 0.12, 0.04, { dim: true }), boxLamp(0.825, 0.895, 0.12, 0.1),
  ],
  rearFace: [{ x: 0, y: 1.1, w: 0.26, h: 0.05 }], diffuser: false, bumpers: { style: 'black', y: 0.57, h: 0.16, rearY: 0.58, rearH: 0.17, wrap: 0.3 },
  lines: [{ pts: [[-2.4, 1.1], [1.3, 1.08]], depth: 0.008 }],
  pipes: [{ x: 0.6, y: 0.46, r: 0.042 }], wing: 'none',
};

/** A supercar's face on an SUV's bulk: slit windows under a falling roof, and a Y of light at every corner. */
// biome-ignore format: a drawing reads best with its points side by side
const toroU: CompactCarDef = {
  id: 'rb_urus', name: 'Toro U', style: 'Super-SUV italiano V8 biturbo', shape: 'hatch', doors: 4,
  wheels: 'black', stance: 'stock', rim: 'twin', spokes: 5, caliperHex: 0xf2c318, tireWidth: 0.31,
  L: 5.112, W: 2.016, H: 1.638, wb: 3.003, fo: 0.98, wr: 0.39, cl: 0.2,
  ws: 0.72, rf: 0.05, rr: -1.9, rg: -2.2, hood: 1.15, nose: 0.98, tail: 1.2,
  cabinPts: [[-2.2, 1.2], [-1.9, 1.46], [-1.2, 1.585], [-0.45, 1.638], [0.05, 1.585], [0.72, 1.15]],
  cabinWidth: 0.82, roofRatio: 0.77, hipsRear: 0.035, hipsFront: 0.02, roofWing: true,
  dlo: windowsBackTo([[-0.8, 1.64], [-1.66, 1.39], [-1.3, 1.26]]), pillars: [{ x: -0.38, w: 0.03, lean: -0.15 }, { x: -1.15, w: 0.025, lean: 0.3 }],
  doorX: [0.68, -0.38, -1.06],
  fullEnds: true, noseFace: { open: 0.05 }, planEnds: roundEnds([0.7, 2.6], [0.5, 2.8]), floor: { front: 0.22, rear: 0.28 },
  section: { shoulder: 0.07, tuck: 0.035, roll: 0.085, crown: 0.035, roofEdge: 0.045, endTuck: 0.05 },
  flare: { front: 0.03, rear: 0.03, band: 0.07, clad: true },
  head: [
    lens([[0.44, 0.86], [0.48, 0.93], [0.83, 0.985], [0.86, 0.88], [0.74, 0.845]]),
    lightLine(0.026, [[0.5, 0.89], [0.68, 0.905], [0.8, 0.952]]), lightLine(0.026, [[0.68, 0.905], [0.81, 0.888]]),
  ],
  face: [
    opening(bothHalves([[0.36, 0.85], [0.46, 0.76], [0.36, 0.62]]), { frame: 'gloss', slats: 3, slatFit: true }),
    opening(bothHalves([[0.32, 0.55], [0.44, 0.32]]), { slats: 3, vertical: true }),
    opening([[0.44, 0.58], [0.55, 0.74], [0.86, 0.77], [0.85, 0.38], [0.56, 0.34]], { mirror: true, frame: 'gloss', slats: 2, slat: 'gloss', slatFit: true }),
  ],
  tail_: [
    lens([[0.3, 1.06], [0.34, 1.11], [0.84, 1.14], [0.87, 1.0], [0.66, 1.0], [0.58, 1.04]]),
    lightLine(0.032, [[0.37, 1.078], [0.67, 1.072], [0.82, 1.11]]), lightLine(0.032, [[0.67, 1.072], [0.83, 1.03]]),
  ],
  tailPanel: [1.08, 0.07],
  rearFace: [
    opening(bothHalves([[0.4, 0.62], [0.52, 0.52], [0.82, 0.5], [0.82, 0.26]]), { slats: 4, vertical: true }),
    opening([[0.72, 0.84], [0.86, 0.88], [0.87, 0.62], [0.8, 0.62]], { mirror: true }),
  ],
  plateY: 0.78, plateFrontY: 0.55, dome: [0.85, 2.3, 0.95, 0.025, 0.55], sideVents: [{ pts: [[1.06, 0.94], [0.8, 0.95], [0.96, 0.72], [1.03, 0.72]] }],
  lines: [{ pts: [[-2.2, 1.1], [0.75, 0.97]], depth: 0.008 }, { pts: [[-0.9, 0.6], [0.9, 0.5]] }],
  pipes: pipeQuad(0.6, 0.31, 0.05), wing: 'roofLip', extras: ['splitter'],
};

/** A brick: round lamps, indicators on its fenders, a spare on the door, and pipes that leave by the sides. */
// biome-ignore format: a drawing reads best with its points side by side
const sternG: CompactCarDef = {
  id: 'rb_g63', name: 'Stern G', style: 'Utilitário de luxo V8 biturbo, quadrado', shape: 'wagon', boxy: true, doors: 4,
  wheels: 'black', stance: 'stock', rim: 'twin', spokes: 5, caliperHex: 0xc8102e, tireWidth: 0.295,
  L: 4.873, W: 1.984, H: 1.966, wb: 2.89, fo: 0.83, wr: 0.397, cl: 0.24,
  ws: 0.95, rf: 0.64, rr: -2.08, rg: -2.1, hood: 1.22, nose: 1.19, tail: 1.24,
  bodyPts: [
    [-2.12, 0.34], [-2.19, 0.42], [-2.19, 0.62], [-2.15, 0.66], [-2.15, 1.2], [-2.13, 1.24], [-1, 1.24], [0.95, 1.22], [1.3, 1.215],
    [2.28, 1.2], [2.33, 1.17], [2.36, 1.1], [2.37, 0.76], [2.43, 0.72], [2.4365, 0.66], [2.4365, 0.44], [2.36, 0.35],
  ],
  cabinPts: [[-2.1, 1.24], [-2.08, 1.95], [-1, 1.966], [0.62, 1.96], [0.66, 1.935], [0.95, 1.22]],
  cabinWidth: 0.93, roofRatio: 0.93, hipsRear: 0, hipsFront: 0, roofWing: true, backGlass: true,
  dlo: [[0.92, 1.26], [0.64, 1.9], [-2.04, 1.9], [-2.06, 1.26]],
  pillars: [{ x: -0.24, w: 0.1, lean: 0 }, { x: -1.22, w: 0.1, lean: 0 }], doorX: [0.86, -0.26, -1.24],
  section: { shoulder: 0.03, tuck: 0.004, roll: 0.006, crown: 0.006, endTuck: 0.02, roofEdge: 0.035 }, flare: { front: 0.035, rear: 0.035, band: 0.1 },
  head: [roundLamp(0.68, 0.96, 0.114, { lens: true }), ringLamp(0.68, 0.96, 0.096, 0.016), roundLamp(0.68, 0.96, 0.042)],
  fenderLamps: { px: 2.2, x: 0.84, w: 0.13, l: 0.2, h: 0.055 },
  face: [
    { x: 0, y: 0.95, w: 0.98, h: 0.32, r: 0.015, frame: 'chrome', slats: 15, vertical: true, slat: 'chrome' },
    { x: 0, y: 0.54, w: 0.7, h: 0.16, r: 0.03, frame: 'gloss', slats: 2, slat: 'dark' },
    { x: 0.74, y: 0.54, w: 0.28, h: 0.16, r: 0.03, frame: 'gloss', slats: 1, vertical: true, slat: 'dark', mirror: true },
  ],
  accentLine: { y: 0.41, w: 1.3, h: 0.03, chrome: true }, grilleDepth: 0.04,
  tail_: [lens([[0.78, 1.18], [0.95, 1.18], [0.96, 0.82], [0.8, 0.82]]), lightLine(0.04, [[0.87, 1.14], [0.87, 0.86]])],
  rearFace: [{ x: 0, y: 0.5, w: 1.8, h: 0.1, r: 0.02 }], diffuser: false, spare: { y: 1.02, r: 0.4, w: 0.24 },
  decals: ['molding'], moldingY: 0.84,
  pipes: [{ x: -0.62, y: 0.44, r: 0.045, side: true }, { x: -0.74, y: 0.44, r: 0.045, side: true }], wing: 'none',
};

/**
 * Only cars named in this list leave the module, in this order. Five of them give cabinPts, which
 * start at rg, end at ws and peak at H, so a change to one of those numbers needs the matching
 * point changed too: wolfAmarelo runs from -0.97 to 0.9 and tops out at 1.834. Not every car fills
 * the same fields. toroU gives no bodyPts, and its cabin ends at heights 1.2 and 1.15, the same as
 * its tail and hood. toroInfernal leaves out cabinPts, doorX and stance, and sternG writes its
 * four dlo corners out directly instead of calling windowsBackTo.
 */
export const HEAVY_CARS: readonly CompactCarDef[] = [wolfTigra, lordeEvok, toroInfernal, wolfAmarelo, toroU, sternG];
