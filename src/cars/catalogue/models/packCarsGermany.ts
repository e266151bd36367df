/** The German pack: seven modern machines for the open motorway, and three that started their family lines. */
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
  roundEnds,
  roundLamp,
  windowsBackTo,
} from './drawing';

/** A long, low estate on blistered arches, whose face is one six-sided grille. */
// biome-ignore format: a drawing reads best with its points side by side
const vierrs: CompactCarDef = {
  id: 'vierrs', pack: 'de', name: 'Vier RS Perua', style: 'Perua alemã V8 biturbo', shape: 'wagon',
  paint: 'concrete', wheels: 'black', rim: 'twin', spokes: 10, caliperHex: 0xc81d25, tireWidth: 0.285,
  L: 4.98, W: 1.94, H: 1.46, wb: 2.915, fo: 1, wr: 0.36, cl: 0.12, tubWidth: 1.89,
  ws: 0.95, rf: 0.3, rr: -2.05, rg: -2.37, hood: 1, nose: 0.8, tail: 1.05,
  bodyPts: [
    [-2.424, 0.28], [-2.449, 0.4], [-2.455, 0.58], [-2.437, 0.78], [-2.415, 0.96], [-2.37, 1.04], [-2.05, 1.045], [-1.3, 1.02],
    [-0.2, 0.97], [0.95, 0.965], [1.49, 0.925], [2.0, 0.845], [2.31, 0.775], [2.425, 0.67], [2.455, 0.42], [2.447, 0.16],
  ],
  cabinPts: [[-2.37, 1.04], [-2.05, 1.365], [-1.3, 1.435], [-0.35, 1.46], [0.3, 1.395], [0.95, 0.965]],
  cabinWidth: 0.85, roofRatio: 0.8, hipsRear: 0.045, hipsFront: 0.04, roofWing: true, roofRails: 'black',
  dlo: windowsBackTo([[-1.7, 1.44], [-2.06, 1.18], [-1.9, 1.08]]), pillars: [{ x: -0.28, w: 0.03, lean: -0.1 }, { x: -1.2, w: 0.03, lean: 0.2 }],
  fullEnds: true, planEnds: roundEnds([0.55, 3], [0.42, 3.1]), floor: { rear: 0.21 },
  section: { shoulder: 0.08, roll: 0.06, crown: 0.03, endTuck: 0.03 }, flare: { front: 0.028, rear: 0.03, band: 0.12 },
  head: [
    lens([[0.5, 0.73], [0.47, 0.785], [0.83, 0.82], [0.85, 0.72], [0.62, 0.695]]),
    lightLine(0.024, [[0.53, 0.768], [0.81, 0.793]]), roundLamp(0.66, 0.738, 0.024), roundLamp(0.76, 0.745, 0.024),
  ],
  front: 'honeycomb',
  face: [
    opening(bothHalves([[0.36, 0.75], [0.47, 0.64], [0.38, 0.32]]), { frame: 'chrome', slats: 5, slat: 'gloss', slatFit: true }),
    opening([[0.5, 0.22], [0.57, 0.5], [0.82, 0.55], [0.82, 0.22]], { mirror: true, frame: 'gloss', slats: 2, slatFit: true }),
  ],
  tail_: [
    lens([[0.3, 0.9], [0.33, 0.965], [0.82, 0.975], [0.85, 0.85], [0.56, 0.845], [0.5, 0.89]]),
    lightLine(0.028, [[0.36, 0.935], [0.8, 0.945]]), boxLamp(0.62, 0.885, 0.06, 0.045), boxLamp(0.7, 0.885, 0.06, 0.045), boxLamp(0.78, 0.885, 0.06, 0.045),
  ],
  rearFace: [opening(bothHalves([[0.74, 0.46], [0.8, 0.22]]), { slats: 4, vertical: true })], plateY: 0.76,
  lines: [{ pts: [[-2.2, 0.94], [1.0, 0.86]] }, { pts: [[-0.95, 0.44], [1.0, 0.36]], depth: 0.008 }],
  pipes: pipePair(0.6, 0.33, 0.075),
};

/** Cab forward and clean as a lens, with a dark blade standing behind each door. */
// biome-ignore format: a drawing reads best with its points side by side
const vierr8: CompactCarDef = {
  id: 'vierr8', pack: 'de', name: 'Vier V10', style: 'Superesportivo alemão V10 de motor central', shape: 'mid',
  paint: 'white', wheels: 'black', rim: 'twin', spokes: 10, caliperHex: 0xc81d25, tireWidth: 0.29, archGap: 0.055,
  L: 4.44, W: 1.94, H: 1.24, wb: 2.65, fo: 1, wr: 0.34, cl: 0.11,
  ws: 0.85, rf: 0.22, rr: -0.45, rg: -1.1, hood: 0.82, nose: 0.58, tail: 1.02,
  bodyPts: [
    [-2.16, 0.26], [-2.18, 0.42], [-2.185, 0.62], [-2.17, 0.84], [-2.1, 0.94], [-1.8, 0.99], [-1.43, 1.04], [-1.1, 1.06],
    [-0.75, 0.98], [-0.35, 0.87], [0.3, 0.81], [0.85, 0.83], [1.22, 0.82], [1.62, 0.75], [1.97, 0.645], [2.14, 0.57], [2.185, 0.42], [2.17, 0.15],
  ],
  cabinPts: [[-1.1, 1.06], [-0.45, 1.21], [-0.12, 1.24], [0.22, 1.2], [0.85, 0.83]],
  cabinWidth: 0.78, roofRatio: 0.76, hipsRear: 0.025, hipsFront: 0.012,
  dlo: windowsBackTo([[-0.2, 1.26], [-0.24, 1.1], [-0.24, 0.9]]),
  planEnds: roundEnds([0.62, 2.9], [0.36, 3.4]), floor: { rear: 0.2 },
  section: { shoulder: 0.12, tuck: 0.025, roll: 0.06, crown: 0.03, roofEdge: 0.05, endTuck: 0.04 }, flare: { front: 0.02, rear: 0.02 },
  head: [
    lens([[0.46, 0.6], [0.5, 0.665], [0.82, 0.72], [0.84, 0.62], [0.7, 0.585]]),
    lightLine(0.024, [[0.53, 0.645], [0.79, 0.69], [0.8, 0.635]]), roundLamp(0.68, 0.625, 0.024),
  ],
  front: 'honeycomb',
  face: [
    opening(bothHalves([[0.36, 0.56], [0.45, 0.48], [0.35, 0.2]]), { frame: 'gloss', slats: 4, slatFit: true }),
    opening([[0.47, 0.22], [0.54, 0.5], [0.82, 0.52], [0.8, 0.22]], { mirror: true, slats: 2, vertical: true, slat: 'gloss' }),
  ],
  tail_: [
    lens([[0.42, 0.82], [0.46, 0.9], [0.84, 0.9], [0.87, 0.78], [0.56, 0.78]]),
    lightLine(0.03, [[0.49, 0.865], [0.82, 0.865], [0.83, 0.812], [0.6, 0.812]]),
  ],
  rearFace: [
    opening([[0.46, 0.74], [0.85, 0.74], [0.83, 0.54], [0.54, 0.56]], { mirror: true, slats: 3, slatFit: true }),
    opening(bothHalves([[0.44, 0.4], [0.52, 0.21]]), { slats: 5, vertical: true }),
  ],
  plateY: 0.62, sideVents: [{ pts: [[-0.56, 0.88], [-0.88, 0.93], [-0.9, 0.6], [-0.74, 0.3], [-0.46, 0.3]], depth: 0.02 }],
  lines: [{ pts: [[-0.5, 0.78], [0.8, 0.72]] }],
  pipes: pipePair(0.66, 0.36, 0.068), extras: ['splitter', 'engineSlats'],
};

/** Nearly all hood: a toothed grille, gills behind the wheels, and a round tail under a small cabin. */
// biome-ignore format: a drawing reads best with its points side by side
const sterngt: CompactCarDef = {
  id: 'sterngt', pack: 'de', name: 'Stern GT', style: 'Cupê alemão V8 de capô longo', shape: 'fastback',
  paint: 'yellow', wheels: 'black', rim: 'multi', spokes: 10, caliperHex: 0xc81d25, tireWidth: 0.29,
  L: 4.55, W: 1.94, H: 1.29, wb: 2.63, fo: 0.92, wr: 0.35, cl: 0.12,
  ws: 0.45, rf: -0.06, rr: -0.8, rg: -1.75, hood: 0.96, nose: 0.66, tail: 0.98,
  bodyPts: [
    [-2.207, 0.27], [-2.232, 0.39], [-2.24, 0.55], [-2.21, 0.71], [-2.11, 0.83], [-1.95, 0.9], [-1.75, 0.935], [-1.27, 0.945], [-0.4, 0.88],
    [0.45, 0.925], [0.9, 0.905], [1.36, 0.865], [1.8, 0.78], [2.1, 0.68], [2.22, 0.58], [2.24, 0.4], [2.225, 0.16],
  ],
  cabinPts: [[-1.75, 0.935], [-0.8, 1.245], [-0.42, 1.29], [-0.06, 1.255], [0.45, 0.925]],
  cabinWidth: 0.76, roofRatio: 0.76, hipsRear: 0.035, hipsFront: 0.015,
  dlo: windowsBackTo(eased([[-0.5, 1.3], [-0.92, 1.18], [-1.14, 1.04], [-0.9, 0.97]])), pillars: [{ x: -0.82, w: 0.025, lean: 0.2 }],
  fullEnds: true, planEnds: roundEnds([0.62, 2.7], [0.65, 2.5]), floor: { rear: 0.21 },
  section: { shoulder: 0.17, tuck: 0.025, roll: 0.055, crown: 0.028, roofEdge: 0.055, endTuck: 0.05 }, flare: { front: 0.02, rear: 0.02 },
  head: [
    lens([[0.55, 0.62], [0.6, 0.72], [0.76, 0.8], [0.82, 0.74], [0.8, 0.65], [0.7, 0.61]]),
    lightLine(0.024, [[0.595, 0.64], [0.63, 0.71], [0.76, 0.768]]), roundLamp(0.725, 0.68, 0.038),
  ],
  front: 'default',
  face: [
    opening(bothHalves([[0.34, 0.62], [0.44, 0.55], [0.48, 0.4], [0.42, 0.33]]), { frame: 'chrome', slats: 13, vertical: true, slat: 'chrome' }),
    opening([[0.54, 0.21], [0.58, 0.43], [0.8, 0.46], [0.8, 0.21]], { mirror: true, slats: 2, slatFit: true }),
    { x: 0, y: 0.225, w: 0.9, h: 0.06 },
  ],
  tail_: [
    lens([[0.28, 0.775], [0.36, 0.82], [0.76, 0.83], [0.85, 0.78], [0.8, 0.735], [0.42, 0.745]]),
    lightLine(0.036, [[0.37, 0.783], [0.6, 0.788], [0.8, 0.778]]),
  ],
  rearFace: [opening(bothHalves([[0.66, 0.43], [0.76, 0.22]]), { slats: 4, vertical: true })], plateY: 0.56,
  dome: [0.6, 2.0, 0.8, 0.028, 0.6], sideVents: [{ pts: [[0.88, 0.78], [0.5, 0.77], [0.62, 0.66], [0.86, 0.6]] }],
  lines: [{ pts: [[-0.8, 0.38], [0.85, 0.33]], depth: 0.008 }],
  pipes: pipePair(0.56, 0.32, 0.06), wing: 'lip',
};

/** A formal saloon gone bad: a barred grille, swollen arches and a vented hood. */
// biome-ignore format: a drawing reads best with its points side by side
const stern63: CompactCarDef = {
  id: 'stern63', pack: 'de', name: 'Stern 63 Trovão', style: 'Sedã alemão V8 aspirado de para-lamas largos', shape: 'sedan',
  paint: 'silver', wheels: 'graphite', rim: 'multi', spokes: 16, caliperHex: 0xc81d25, tireWidth: 0.27,
  L: 4.72, W: 1.88, H: 1.38, wb: 2.77, fo: 0.84, wr: 0.345, cl: 0.13, tubWidth: 1.8,
  ws: 0.88, rf: 0.2, rr: -0.88, rg: -1.56, hood: 0.92, nose: 0.76, tail: 1,
  bodyPts: [
    [-2.294, 0.3], [-2.319, 0.42], [-2.325, 0.58], [-2.299, 0.76], [-2.27, 0.92], [-2.19, 0.99], [-1.9, 1.0], [-1.56, 0.995], [-0.5, 0.94],
    [0.4, 0.905], [0.88, 0.92], [1.52, 0.88], [1.95, 0.82], [2.2, 0.76], [2.29, 0.66], [2.325, 0.42], [2.317, 0.17],
  ],
  cabinPts: [[-1.56, 0.995], [-0.88, 1.335], [-0.33, 1.38], [0.2, 1.33], [0.88, 0.92]],
  cabinWidth: 0.85, roofRatio: 0.8, hipsRear: 0.06, hipsFront: 0.06, rearGlassInset: 0.05,
  dlo: windowsBackTo(eased([[-0.62, 1.39], [-1.0, 1.24], [-1.24, 1.04], [-1.2, 0.98]])), pillars: [{ x: -0.24, w: 0.03, lean: -0.1 }, { x: -0.92, w: 0.025 }],
  fullEnds: true, noseFace: { open: 0.05 }, planEnds: roundEnds([0.55, 2.7], [0.38, 3.2]), floor: { rear: 0.23 },
  section: { shoulder: 0.07, roll: 0.06, crown: 0.03, endTuck: 0.03 }, flare: { front: 0.034, rear: 0.034, band: 0.09 },
  head: [
    lens([[0.5, 0.63], [0.48, 0.73], [0.76, 0.79], [0.81, 0.7], [0.77, 0.63]]),
    roundLamp(0.7, 0.705, 0.046), lightLine(0.022, [[0.53, 0.715], [0.54, 0.66], [0.62, 0.66]]),
    lightLine(0.026, [[0.56, 0.44], [0.77, 0.45]], { fine: true }),
  ],
  face: [
    opening(bothHalves([[0.42, 0.73], [0.44, 0.66], [0.37, 0.53]]), { frame: 'chrome', slats: 2, slat: 'chrome', slatFit: true }),
    opening(bothHalves([[0.34, 0.42], [0.45, 0.21]]), { slats: 2, slatFit: true }),
    { x: 0.66, y: 0.3, w: 0.24, h: 0.16, r: 0.03, mirror: true },
  ],
  tail_: [
    lens([[0.46, 0.76], [0.54, 0.925], [0.78, 0.935], [0.82, 0.84], [0.8, 0.76]]),
    lightLine(0.036, [[0.56, 0.893], [0.77, 0.9]]), lightLine(0.026, [[0.54, 0.843], [0.785, 0.845]], { dim: true }),
    lightLine(0.036, [[0.51, 0.792], [0.775, 0.792]]),
  ],
  rearFace: [opening(bothHalves([[0.36, 0.44], [0.44, 0.24]]), { slats: 4, vertical: true })], plateY: 0.78,
  vents: [[1.55, 0.3, 0.36, 0.14]], dome: [1.0, 2.1, 0.4, 0.022, 0.7], sideIntake: [0.98, 0.52, 0.07, 0.24],
  lines: [{ pts: [[-2.05, 0.92], [1.05, 0.74]], depth: 0.008 }],
  pipes: pipeQuad(0.53, 0.3, 0.046), wing: 'duck', wingPainted: false, extras: ['splitter', 'sunroof'],
};

/** The tidy hot hatch: a broad rear pillar, and one red line drawn from lamp to lamp. */
// biome-ignore format: a drawing reads best with its points side by side
const wolf7: CompactCarDef = {
  id: 'wolf7', pack: 'de', name: 'Wolf 7 Turbo', style: 'Hatch esportivo alemão turbo', shape: 'hatch',
  paint: 'white', wheels: 'graphite', rim: 'turbine', caliperHex: 0xc81d25, tireWidth: 0.235, archGap: 0.06,
  L: 4.27, W: 1.8, H: 1.39, wb: 2.63, fo: 0.88, wr: 0.33, cl: 0.14,
  ws: 0.98, rf: 0.22, rr: -1.6, rg: -2, hood: 0.92, nose: 0.73, tail: 0.99,
  bodyPts: [
    [-2.07, 0.28], [-2.094, 0.4], [-2.1, 0.56], [-2.082, 0.72], [-2.055, 0.9], [-2.0, 0.99], [-1.7, 0.99], [-0.8, 0.95],
    [0.3, 0.91], [0.98, 0.92], [1.3, 0.885], [1.7, 0.81], [1.96, 0.73], [2.07, 0.62], [2.1, 0.4], [2.093, 0.18],
  ],
  cabinPts: [[-2, 0.99], [-1.6, 1.33], [-0.45, 1.39], [0.22, 1.335], [0.98, 0.92]],
  cabinWidth: 0.86, roofRatio: 0.8, hipsRear: 0.015, hipsFront: 0.012, roofWing: true, roofBlack: true,
  dlo: windowsBackTo([[-1.05, 1.4], [-1.38, 1.12], [-1.25, 1.0]]), pillars: [{ x: -0.42, w: 0.03, lean: -0.1 }],
  fullEnds: true, noseFace: { open: 0.06 }, planEnds: roundEnds([0.55, 2.9], [0.36, 3.2]), floor: { rear: 0.22 },
  section: { shoulder: 0.08, roll: 0.045, crown: 0.03, endTuck: 0.04 }, flare: { front: 0.02, rear: 0.02, band: 0.06 },
  head: [
    lens([[0.38, 0.655], [0.36, 0.715], [0.77, 0.765], [0.8, 0.68], [0.72, 0.635], [0.46, 0.63]]),
    lightLine(0.022, [[0.46, 0.705], [0.48, 0.66], [0.57, 0.66], [0.58, 0.715]]), lightLine(0.022, [[0.64, 0.72], [0.65, 0.665], [0.73, 0.67], [0.755, 0.73]]),
  ],
  face: [
    { x: 0, y: 0.68, w: 0.72, h: 0.06, r: 0.01 },
    opening(bothHalves([[0.46, 0.44], [0.38, 0.23]]), { frame: 'gloss', slats: 3, slatFit: true }),
    opening([[0.47, 0.25], [0.54, 0.45], [0.77, 0.46], [0.76, 0.25]], { mirror: true, slats: 3, slat: 'gloss', slatFit: true }),
  ],
  accentLine: { y: 0.638, w: 0.76, h: 0.02 },
  tail_: [
    lens([[0.33, 0.83], [0.38, 0.925], [0.79, 0.935], [0.82, 0.82], [0.56, 0.8]]),
    lightLine(0.032, [[0.39, 0.85], [0.52, 0.842], [0.55, 0.9]]), lightLine(0.032, [[0.6, 0.838], [0.76, 0.845], [0.77, 0.905]]),
  ],
  rearFace: [opening(bothHalves([[0.7, 0.39], [0.74, 0.23]]), { slats: 4, vertical: true })], plateY: 0.55,
  lines: [{ pts: [[-1.85, 0.88], [0.95, 0.8]], depth: 0.008 }],
  pipes: pipePair(0.58, 0.3, 0.048), wing: 'roofLip', wingPainted: false,
};

/** Its grandfather: a bread tin with four round lamps in a black grille, and black arches. */
// biome-ignore format: a drawing reads best with its points side by side
const wolf2: CompactCarDef = {
  id: 'wolf2', pack: 'de', name: 'Wolf 2 16V', style: 'Hatch alemão anos 80 de 16 válvulas', shape: 'hatch', boxy: true,
  paint: 'red', wheels: 'silver', rim: 'mesh', caliperHex: null, tireWidth: 0.2, archGap: 0.055,
  L: 3.99, W: 1.68, H: 1.35, wb: 2.47, fo: 0.8, wr: 0.3, cl: 0.15,
  ws: 0.8, rf: 0.26, rr: -1.46, rg: -1.87, hood: 0.87, nose: 0.76, tail: 0.9,
  bodyPts: [
    [-1.911, 0.3], [-1.925, 0.5], [-1.915, 0.84], [-1.875, 0.9], [-1.2, 0.885], [0.8, 0.865],
    [1.4, 0.825], [1.86, 0.765], [1.92, 0.72], [1.93, 0.45], [1.91, 0.24],
  ],
  cabinPts: [[-1.87, 0.9], [-1.46, 1.315], [-1.1, 1.345], [-0.3, 1.35], [0.26, 1.32], [0.8, 0.865]],
  cabinWidth: 0.93, roofRatio: 0.8, hipsRear: 0, hipsFront: 0, roofWing: true, rearGlassInset: 0.06,
  dlo: windowsBackTo([[-1.06, 1.36], [-1.26, 0.93]]), pillars: [{ x: -0.36, w: 0.08 }],
  fullEnds: true, planEnds: roundEnds([0.26, 4], [0.22, 4.2]), floor: { front: 0.2, rear: 0.27 },
  section: { shoulder: 0.055, tuck: 0.02, roll: 0.035, crown: 0.02, roofEdge: 0.055 }, flare: { front: 0.024, rear: 0.024, band: 0.065, clad: true },
  head: [roundLamp(0.61, 0.665, 0.078), roundLamp(0.42, 0.66, 0.055, { plain: true })],
  front: 'gti', face: [{ x: 0, y: 0.665, w: 1.44, h: 0.17, r: 0.02, depth: 0.015 }, { x: 0, y: 0.665, w: 0.68, h: 0.17, slats: 4, depth: 0.015 }, { x: 0, y: 0.3, w: 0.9, h: 0.06 }],
  accentLine: { y: 0.562, w: 1.46, h: 0.018 },
  tail_: [boxLamp(0.58, 0.66, 0.32, 0.17, { lens: true }), boxLamp(0.58, 0.625, 0.28, 0.07), boxLamp(0.64, 0.705, 0.16, 0.05, { dim: true })],
  bumpers: { style: 'black', y: 0.45, h: 0.15, rearY: 0.46, wrap: 0.5 }, plateY: 0.72, plateHigh: true, decals: ['molding'], moldingY: 0.53,
  pipes: [{ x: -0.5, y: 0.27, r: 0.03 }, { x: -0.43, y: 0.27, r: 0.03 }], wing: 'roofLip', wingPainted: false, extras: ['sunroof'],
};

/** The small Aero: its engine amidships, a mouth behind each door, and a fixed wing on a short tail. */
// biome-ignore format: a drawing reads best with its points side by side
const aerocay: CompactCarDef = {
  id: 'aerocay', pack: 'de', name: 'Aero Cais GT', style: 'Cupê alemão de motor central boxer', shape: 'mid',
  paint: 'sky', wheels: 'graphite', rim: 'yspoke', spokes: 10, caliperHex: 0xf2c318, tireWidth: 0.265, archGap: 0.055,
  L: 4.4, W: 1.82, H: 1.22, wb: 2.48, fo: 1, wr: 0.345, cl: 0.11,
  ws: 0.92, rf: 0.24, rr: -0.5, rg: -1.66, hood: 0.83, nose: 0.56, tail: 0.88,
  bodyPts: [
    [-2.131, 0.27], [-2.158, 0.39], [-2.165, 0.55], [-2.14, 0.71], [-2.1, 0.82], [-1.95, 0.87], [-1.66, 0.9], [-1.25, 0.91], [-0.5, 0.85],
    [0.3, 0.81], [0.92, 0.835], [1.2, 0.83], [1.58, 0.735], [1.92, 0.61], [2.1, 0.52], [2.165, 0.39], [2.157, 0.15],
  ],
  cabinPts: [[-1.66, 0.9], [-0.5, 1.185], [-0.12, 1.22], [0.24, 1.18], [0.92, 0.835]],
  cabinWidth: 0.78, roofRatio: 0.76, hipsRear: 0.03, hipsFront: 0.015, rearGlassInset: 0.1,
  dlo: windowsBackTo(eased([[-0.3, 1.24], [-0.68, 1.12], [-0.86, 1.02], [-0.55, 0.9]])), pillars: [{ x: -0.45, w: 0.025, lean: 0.2 }],
  fullEnds: true, noseFace: { open: 0.08 }, fenderRamp: 0.35, fenders: { front: 0.07, rear: 0.05 }, planEnds: roundEnds([0.75, 2.5], [0.5, 2.7]),
  floor: { rear: 0.2 }, section: { shoulder: 0.13, tuck: 0.03, roll: 0.05, roofEdge: 0.055, endTuck: 0.05 },
  head: [
    lens([[0.48, 0.6], [0.53, 0.71], [0.64, 0.775], [0.73, 0.76], [0.755, 0.67], [0.68, 0.6]]),
    roundLamp(0.585, 0.645, 0.022), roundLamp(0.675, 0.65, 0.022), roundLamp(0.605, 0.715, 0.022), roundLamp(0.69, 0.72, 0.022),
  ],
  face: [
    opening(bothHalves([[0.3, 0.38], [0.42, 0.18]]), { frame: 'gloss' }),
    opening([[0.4, 0.42], [0.73, 0.45], [0.76, 0.22], [0.51, 0.2]], { mirror: true, slats: 2, slatFit: true }),
  ],
  tail_: [
    lens([[0.42, 0.74], [0.44, 0.82], [0.74, 0.83], [0.81, 0.76], [0.76, 0.705], [0.52, 0.705]]),
    lightLine(0.03, [[0.48, 0.785], [0.73, 0.795], [0.765, 0.755]]), roundLamp(0.62, 0.742, 0.022), roundLamp(0.69, 0.742, 0.022),
  ],
  tailPanel: [0.78, 0.04], rearFace: [opening(bothHalves([[0.52, 0.42], [0.7, 0.21]]), { slats: 6, vertical: true })], plateY: 0.56,
  vents: [[1.9, 0, 0.1, 0.56]], sideVents: [{ pts: [[-0.46, 0.72], [-0.8, 0.76], [-0.76, 0.5], [-0.56, 0.36]], depth: 0.05 }],
  lines: [{ pts: [[-0.5, 0.72], [0.7, 0.62]], depth: 0.01 }],
  pipes: pipePair(0.3, 0.3, 0.052), wing: 'pedestal', wingPainted: false, extras: ['splitter'],
};

/** The sleekest Falke: lamps that run into its grilles, a bulging hood and a ducktail pressed into the lid. */
// biome-ignore format: a drawing reads best with its points side by side
const falke4: CompactCarDef = {
  id: 'falke4', pack: 'de', name: 'Falke Quatro Pista', style: 'Cupê alemão de 6 em linha biturbo', shape: 'coupe',
  paint: 'teal', wheels: 'black', rim: 'yspoke', spokes: 10, caliperHex: 0xc9a227, tireWidth: 0.275, archGap: 0.055,
  L: 4.68, W: 1.88, H: 1.31, wb: 2.81, fo: 0.82, wr: 0.345, cl: 0.12,
  ws: 0.82, rf: 0.08, rr: -0.78, rg: -1.74, hood: 0.89, nose: 0.68, tail: 1,
  bodyPts: [
    [-2.274, 0.28], [-2.299, 0.4], [-2.305, 0.57], [-2.287, 0.75], [-2.265, 0.92], [-2.22, 0.995], [-2.0, 0.975], [-1.74, 0.97], [-1.2, 0.955],
    [-0.2, 0.89], [0.82, 0.89], [1.52, 0.84], [1.92, 0.76], [2.18, 0.675], [2.28, 0.57], [2.305, 0.38], [2.303, 0.16],
  ],
  cabinPts: [[-1.74, 0.97], [-0.78, 1.27], [-0.34, 1.31], [0.08, 1.265], [0.82, 0.89]],
  cabinWidth: 0.8, roofRatio: 0.78, hipsRear: 0.04, hipsFront: 0.02, rearGlassInset: 0.05, roofBlack: true,
  dlo: windowsBackTo([[-0.55, 1.33], [-1.32, 1.08], [-1.14, 0.98]]), pillars: [{ x: -0.55, w: 0.03, lean: 0.1 }],
  fullEnds: true, noseFace: { open: 0.06 }, planEnds: roundEnds([0.6, 2.8], [0.42, 3]), floor: { rear: 0.21 },
  section: { shoulder: 0.1, tuck: 0.03, roll: 0.07, crown: 0.03, endTuck: 0.03 }, flare: { front: 0.022, rear: 0.026, band: 0.1 },
  head: [
    lens([[0.38, 0.6], [0.39, 0.645], [0.8, 0.725], [0.83, 0.64], [0.74, 0.585], [0.5, 0.58]]),
    lightLine(0.022, [[0.57, 0.655], [0.49, 0.635], [0.52, 0.605], [0.6, 0.607]]), lightLine(0.022, [[0.77, 0.693], [0.65, 0.665], [0.68, 0.615], [0.76, 0.625]]),
  ],
  front: 'kidneyM',
  face: [
    opening([[0.035, 0.52], [0.035, 0.645], [0.31, 0.65], [0.36, 0.6], [0.29, 0.52]], { mirror: true, frame: 'gloss', slats: 5, vertical: true, slat: 'chrome' }),
    opening(bothHalves([[0.3, 0.42], [0.4, 0.2]]), { slats: 1, slatFit: true }),
    opening([[0.42, 0.42], [0.8, 0.47], [0.78, 0.2], [0.56, 0.2], [0.5, 0.32]], { mirror: true, frame: 'gloss' }),
  ],
  tail_: [
    lens([[0.3, 0.8], [0.34, 0.855], [0.6, 0.865], [0.66, 0.9], [0.82, 0.895], [0.85, 0.8], [0.76, 0.775]]),
    lightLine(0.028, [[0.36, 0.825], [0.62, 0.825], [0.68, 0.868], [0.8, 0.866]]), lightLine(0.026, [[0.68, 0.81], [0.81, 0.818]]),
  ],
  rearFace: [opening(bothHalves([[0.5, 0.42], [0.66, 0.22]]), { slats: 3, vertical: true }), { x: 0.77, y: 0.52, w: 0.04, h: 0.2, mirror: true, fine: true }],
  plateY: 0.7, dome: [0.95, 1.9, 0.52, 0.04], sideVents: [{ pts: [[1.02, 0.7], [0.86, 0.69], [0.98, 0.42], [1.03, 0.42]] }],
  lines: [{ pts: [[-2.0, 0.88], [0.85, 0.73]], depth: 0.008 }],
  pipes: pipeQuad(0.2, 0.29, 0.045), extras: ['splitter'],
};

/** The touring-car Falke of the eighties: boxed arches, four round lamps, tiny grilles and a tall boot. */
// biome-ignore format: a drawing reads best with its points side by side
const falkee3: CompactCarDef = {
  id: 'falkee3', pack: 'de', name: 'Falke Três Turismo', style: 'Cupê alemão anos 80 feito para as pistas', shape: 'coupe', boxy: true,
  paint: 'white', wheels: 'gold', rim: 'mesh', tireWidth: 0.225, archGap: 0.055,
  L: 4.35, W: 1.7, H: 1.32, wb: 2.56, fo: 0.76, wr: 0.31, cl: 0.13, tubWidth: 1.64,
  ws: 0.82, rf: 0.3, rr: -0.82, rg: -1.38, hood: 0.85, nose: 0.73, tail: 0.93,
  bodyPts: [
    [-2.095, 0.28], [-2.115, 0.45], [-2.11, 0.88], [-2.06, 0.93], [-1.38, 0.92], [-0.9, 0.86], [0.82, 0.845],
    [1.5, 0.8], [2.06, 0.735], [2.115, 0.7], [2.12, 0.52], [2.12, 0.4], [2.115, 0.17],
  ],
  cabinPts: [[-1.38, 0.92], [-0.82, 1.295], [-0.25, 1.32], [0.3, 1.29], [0.82, 0.845]],
  cabinWidth: 0.91, roofRatio: 0.8, hipsRear: 0.05, hipsFront: 0.045, rearGlassInset: 0.05,
  dlo: windowsBackTo([[-0.7, 1.33], [-1.04, 1.02], [-0.95, 0.92]]), pillars: [{ x: -0.34, w: 0.03 }],
  fullEnds: true, planEnds: roundEnds([0.3, 3.8], [0.2, 4.5]), floor: { rear: 0.24 },
  section: { shoulder: 0.045, roll: 0.045, crown: 0.018, roofEdge: 0.045 }, flare: { front: 0.028, rear: 0.03, band: 0.14 },
  head: [roundLamp(0.62, 0.65, 0.064), roundLamp(0.455, 0.65, 0.064), boxLamp(0.56, 0.29, 0.16, 0.055, { plain: true, fine: true })],
  face: [
    { x: 0.08, y: 0.645, w: 0.1, h: 0.14, r: 0.03, mirror: true, frame: 'chrome', slats: 3, vertical: true },
    { x: 0.45, y: 0.65, w: 0.56, h: 0.15, r: 0.01, mirror: true, depth: 0.015 },
    { x: 0.27, y: 0.65, w: 0.2, h: 0.15, r: 0.01, mirror: true, slats: 4, depth: 0.015 },
    { x: 0, y: 0.29, w: 0.76, h: 0.1, slats: 1 },
  ],
  tail_: [boxLamp(0.52, 0.73, 0.44, 0.16, { lens: true }), boxLamp(0.52, 0.695, 0.4, 0.06), boxLamp(0.52, 0.772, 0.4, 0.045, { dim: true })],
  bumpers: { style: 'black', y: 0.46, h: 0.12, rearY: 0.5, wrap: 0.4, painted: true, strip: 'black' }, plateY: 0.73, plateHigh: true,
  lines: [{ pts: [[-1.95, 0.79], [1.9, 0.72]] }],
  pipes: [{ x: -0.3, y: 0.26, r: 0.036 }, { x: -0.21, y: 0.26, r: 0.036 }], wing: 'hoop', extras: ['splitter'],
};

/** The first turbo Aero: upright eyes on tall fenders, an upright screen, and hips far wider than its roof. */
// biome-ignore format: a drawing reads best with its points side by side
const aero930: CompactCarDef = {
  id: 'aero930', pack: 'de', name: 'Aero Baleia 77', style: 'Clássico alemão turbo de motor traseiro', shape: 'fastback',
  paint: 'green', wheels: 'silver', rim: 'rally', tireWidth: 0.25, archGap: 0.058,
  L: 4.29, W: 1.78, H: 1.26, wb: 2.27, fo: 0.95, wr: 0.315, cl: 0.15, tubWidth: 1.64,
  ws: 0.72, rf: 0.26, rr: -0.55, rg: -1.5, hood: 0.83, nose: 0.64, tail: 0.7,
  bodyPts: [
    [-2.043, 0.28], [-2.064, 0.38], [-2.07, 0.52], [-2.03, 0.64], [-1.85, 0.75], [-1.5, 0.85], [-1.1, 0.86], [-0.3, 0.82],
    [0.72, 0.83], [1.2, 0.785], [1.6, 0.73], [1.92, 0.665], [2.035, 0.58], [2.06, 0.4], [2.03, 0.22],
  ],
  cabinPts: [[-1.5, 0.85], [-0.55, 1.215], [-0.1, 1.26], [0.26, 1.225], [0.72, 0.83]],
  cabinWidth: 0.84, roofRatio: 0.78, hipsRear: 0.125, hipsFront: 0.085, rearGlassInset: 0.07,
  dlo: windowsBackTo(eased([[-0.3, 1.28], [-0.72, 1.13], [-1.08, 0.95], [-0.95, 0.88]])), pillars: [{ x: -0.42, w: 0.03, lean: 0.15 }],
  fullEnds: true, noseFace: { open: 0.06 }, fenderRamp: 0.45, fenders: { front: 0.115, rear: 0 }, planEnds: roundEnds([0.34, 3.3], [0.45, 2.9]),
  floor: { front: 0.19, rear: 0.26 }, section: { shoulder: 0.14, tuck: 0.04, roll: 0.06, roofEdge: 0.08 }, flare: { front: 0.02, rear: 0.028, band: 0.1 },
  head: [roundLamp(0.57, 0.665, 0.082)], amber: [boxLamp(0.58, 0.515, 0.2, 0.035)],
  face: [{ x: 0, y: 0.28, w: 0.8, h: 0.06, r: 0.03 }],
  tail_: [
    lens([[-0.1, 0.655], [0.74, 0.655], [0.77, 0.565], [-0.1, 0.565]]), boxLamp(0.59, 0.61, 0.28, 0.06),
    boxLamp(0, 0.61, 0.84, 0.045, { dim: true, mirror: false }),
  ],
  diffuser: false, bumpers: { style: 'black', y: 0.42, h: 0.11, rearY: 0.46, wrap: 0.4, painted: true, strip: 'black' }, plateY: 0.33, plateHigh: true,
  pipes: [{ x: -0.56, y: 0.27, r: 0.036 }, { x: -0.47, y: 0.27, r: 0.036 }], wing: 'duck', wingPainted: false,
};

/**
 * The module's only export, so a car defined above stays unreachable from outside until it is
 * listed here. In every entry the outline numbers agree with one another and have to be edited
 * together: cabinPts starts at x = rg, ends at x = ws and peaks at y = H, while bodyPts runs from
 * tail to nose inside half of L either way. For vierrs that means -2.37, 0.95 and 1.46, with the
 * body reaching 2.455 against a half length of 2.49. The readonly type stops callers adding or
 * reordering entries at compile time, but it neither freezes the array nor protects the shared
 * objects in it.
 */
export const GERMAN_PACK: readonly CompactCarDef[] = [
  vierrs,
  vierr8,
  sterngt,
  stern63,
  wolf7,
  wolf2,
  aerocay,
  falke4,
  falkee3,
  aero930,
];
