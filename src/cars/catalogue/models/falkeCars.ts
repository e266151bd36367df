/** The five Falkes, drawn by hand. They share twin grilles, paired lamps and the kink in the last side window. */
import type { CarSpec } from '@/cars/catalogue/CarSpec';
import {
  bothHalves,
  lens,
  lightLine,
  opening,
  pipeQuad,
  polyLamp,
  ringLamp,
  roundEnds,
  roundLamp,
  windowsBackTo,
} from './drawing';

/** The muscular saloon: barrel sides, a domed hood, and an L of light in each tail lamp. */
// biome-ignore format: a drawing reads best with its points side by side
const falke: CarSpec = {
  id: 'falke', name: 'Falke M', style: 'Sedã esportivo alemão',
  length: 4.75, width: 1.93, clearance: 0.16, wheelR: 0.35, wheelbase: 2.85, wheelShift: 0.05,
  rim: 'twin', spokes: 7, caliperHex: 0x1e5bd8, doors: 4,
  body: [
    [-2.25, 0.3], [-2.325, 0.42], [-2.34, 0.58], [-2.32, 0.78], [-2.3, 0.92], [-2.22, 0.985], [-1.95, 1.0], [-1.68, 1.0],
    [-0.6, 0.955], [0.4, 0.925], [0.95, 0.93], [1.48, 0.885], [1.95, 0.805], [2.22, 0.725], [2.32, 0.62], [2.345, 0.42], [2.31, 0.21],
  ],
  cabin: [[-1.74, 1.0], [-0.95, 1.335], [-0.35, 1.385], [0.2, 1.335], [0.95, 0.93]],
  cabinWidth: 0.8, roof: [-0.95, 0.2, 1.385], rearGlassInset: 0.05,
  dlo: windowsBackTo([[-0.8, 1.38], [-1.34, 1.13], [-1.2, 1.02]]),
  pillars: [{ x: -0.3, w: 0.03, lean: -0.1 }, { x: -1.0, w: 0.025, lean: 0.1 }], doorX: [0.82, -0.3, -0.92],
  fullEnds: true, noseFace: { open: 0.06 }, planEnds: roundEnds([0.6, 2.9], [0.45, 3]), hipsFront: 0.012, hipsRear: 0.018,
  floor: { rear: 0.25 },
  section: { curve: [[0.15, 0.95], [0.3, 0.975], [0.45, 0.992], [0.6, 1], [0.74, 0.993], [0.85, 0.97], [0.96, 0.93], [1.1, 0.86]] },
  flare: { front: 0.02, rear: 0.024 },
  head: [
    lens([[0.37, 0.625], [0.39, 0.7], [0.81, 0.755], [0.83, 0.665], [0.74, 0.625]]),
    lightLine(0.022, [[0.44, 0.685], [0.47, 0.645], [0.56, 0.645], [0.585, 0.7]]),
    lightLine(0.022, [[0.64, 0.705], [0.665, 0.652], [0.75, 0.655], [0.785, 0.725]]),
  ],
  tail: [
    lens([[0.36, 0.8], [0.4, 0.875], [0.62, 0.885], [0.68, 0.925], [0.83, 0.925], [0.86, 0.8], [0.8, 0.775]]),
    lightLine(0.04, [[0.42, 0.822], [0.79, 0.812], [0.805, 0.89]]),
    polyLamp([[0.66, 0.855], [0.69, 0.905], [0.76, 0.905], [0.755, 0.855]], { dim: true }),
  ],
  front: 'kidneyM', plateY: 0.66,
  rearFace: [opening(bothHalves([[0.56, 0.4], [0.68, 0.22]]), { slats: 4, vertical: true })],
  lines: [{ pts: [[-2.0, 0.89], [0, 0.82], [1.0, 0.78]] }, { pts: [[-0.9, 0.44], [1.0, 0.38]], depth: 0.005 }],
  dome: [1, 2.12, 0.5, 0.02, 0.36],
  pipes: pipeQuad(0.33, 0.3), wing: 'lip', wingPainted: true, extras: ['powerDome'],
};

/** The owner's own: a slim, upright saloon with four halos and broad red tail lamps. */
// biome-ignore format: a drawing reads best with its points side by side
const falke12: CarSpec = {
  id: 'falke12', name: 'Falke 320 · Nº12', style: 'O carro do dono · pintura roxa',
  signature: { paint: 'black', wheels: 'black', stance: 'low' }, livery: 'storm12',
  length: 4.63, width: 1.81, clearance: 0.13, wheelR: 0.335, wheelbase: 2.81, wheelShift: 0.117,
  tireWidth: 0.245, rim: 'multi', spokes: 15, doors: 4,
  body: [
    [-2.2, 0.28], [-2.275, 0.4], [-2.285, 0.56], [-2.25, 0.74], [-2.235, 0.9], [-2.16, 0.97], [-1.9, 0.98], [-1.6, 0.975],
    [-0.5, 0.92], [0.98, 0.895], [1.52, 0.845], [1.95, 0.77], [2.19, 0.7], [2.27, 0.6], [2.285, 0.4], [2.24, 0.18],
  ],
  cabin: [[-1.66, 0.975], [-0.98, 1.335], [-0.35, 1.38], [0.28, 1.325], [0.98, 0.895]],
  cabinWidth: 0.85, roof: [-0.98, 0.28, 1.38], rearGlassInset: 0.05,
  dlo: windowsBackTo([[-0.85, 1.38], [-1.28, 1.09], [-1.16, 0.99]]),
  pillars: [{ x: -0.24, w: 0.03, lean: -0.1 }, { x: -0.95, w: 0.025 }], doorX: [0.86, -0.24, -0.86],
  fullEnds: true, noseFace: { open: 0.06 }, planEnds: roundEnds([0.6, 2.6], [0.45, 2.8]), hipsFront: 0.008, hipsRear: 0.01,
  floor: { rear: 0.22 },
  section: { shoulder: 0.085, roll: 0.05, crown: 0.03 },
  head: [
    lens([[0.33, 0.6], [0.35, 0.665], [0.56, 0.7], [0.76, 0.72], [0.78, 0.62], [0.7, 0.585], [0.48, 0.585]]),
    ringLamp(0.52, 0.64, 0.036, 0.02), ringLamp(0.675, 0.65, 0.043, 0.02),
  ],
  tail: [
    lens([[0.3, 0.775], [0.33, 0.85], [0.54, 0.86], [0.58, 0.905], [0.77, 0.9], [0.81, 0.78], [0.74, 0.745], [0.5, 0.755]]),
    polyLamp([[0.34, 0.79], [0.355, 0.83], [0.56, 0.84], [0.595, 0.885], [0.755, 0.88], [0.785, 0.79], [0.73, 0.765]]),
  ],
  front: 'kidney', plateY: 0.74, diffuser: false, lines: [{ pts: [[-2.0, 0.87], [1.05, 0.75]] }],
  pipes: [{ x: -0.56, y: 0.25, r: 0.04 }, { x: -0.47, y: 0.25, r: 0.04 }], wing: 'lip', wingPainted: true, extras: ['sunroof'],
};

/** The flagship: a cliff of a nose with grilles to the chin, and a roof that sweeps almost to the tail. */
// biome-ignore format: a drawing reads best with its points side by side
const falke8: CarSpec = {
  id: 'falke8', name: 'Falke A8 Imperial', style: 'Sedã alemão de grade vertical',
  signature: { paint: 'white', wheels: 'black' },
  length: 4.79, width: 1.9, clearance: 0.15, wheelR: 0.345, wheelbase: 2.86, wheelShift: 0.05,
  rim: 'yspoke', spokes: 10, doors: 4,
  body: [
    [-2.26, 0.3], [-2.345, 0.42], [-2.36, 0.6], [-2.335, 0.8], [-2.335, 0.95], [-2.27, 1.02], [-2.0, 1.02], [-1.3, 1.0],
    [-0.3, 0.955], [0.82, 0.955], [1.48, 0.925], [2.0, 0.86], [2.27, 0.8], [2.355, 0.7], [2.365, 0.44], [2.34, 0.19],
  ],
  cabin: [[-2.0, 1.02], [-0.98, 1.335], [-0.4, 1.385], [0.1, 1.335], [0.82, 0.955]],
  cabinWidth: 0.82, roof: [-0.98, 0.1, 1.385], roofBlack: true, rearGlassInset: 0.06,
  dlo: windowsBackTo([[-0.8, 1.38], [-1.52, 1.14], [-1.3, 1.04]]),
  pillars: [{ x: -0.36, w: 0.03, lean: -0.12 }, { x: -1.08, w: 0.03, lean: 0.3 }], doorX: [0.74, -0.36, -0.94],
  fullEnds: true, noseFace: { open: 0.05 }, planEnds: roundEnds([0.5, 3], [0.42, 3]), hipsFront: 0.015, hipsRear: 0.03,
  floor: { rear: 0.24 },
  section: { shoulder: 0.075, roll: 0.055, crown: 0.028, endTuck: 0.05 }, flare: { front: 0.02, rear: 0.026, band: 0.09 },
  head: [
    lens([[0.43, 0.69], [0.42, 0.755], [0.82, 0.8], [0.83, 0.72], [0.74, 0.685]]),
    lightLine(0.024, [[0.47, 0.74], [0.58, 0.75], [0.55, 0.707]]), lightLine(0.024, [[0.65, 0.758], [0.78, 0.772], [0.74, 0.712]]),
  ],
  tail: [
    lens([[0.26, 0.885], [0.3, 0.935], [0.82, 0.95], [0.85, 0.84], [0.66, 0.825], [0.58, 0.87]]),
    lightLine(0.034, [[0.33, 0.907], [0.6, 0.905], [0.68, 0.86], [0.81, 0.868]]),
    lightLine(0.026, [[0.69, 0.918], [0.8, 0.922]], { dim: true }),
  ],
  front: 'kidneyTall', plateY: 0.7, plateFrontY: 0.33,
  rearFace: [
    opening(bothHalves([[0.36, 0.46], [0.62, 0.4], [0.7, 0.21]]), { slats: 4, vertical: true }),
    { x: 0.79, y: 0.54, w: 0.05, h: 0.2, mirror: true, fine: true },
  ],
  sideVents: [{ pts: [[0.98, 0.74], [0.8, 0.75], [0.86, 0.7], [0.98, 0.68]] }], lines: [{ pts: [[-2.05, 0.92], [0.7, 0.83]] }],
  dome: [0.95, 2.2, 0.9, 0.018, 0.8],
  pipes: pipeQuad(0.36, 0.3, 0.048), wing: 'lip', wingPainted: false, extras: ['splitter'],
};

/** The long, low coupé: a big bulge in the hood, a black roof, and two strokes in each tail lamp. */
// biome-ignore format: a drawing reads best with its points side by side
const falke9: CarSpec = {
  id: 'falke9', name: 'Falke M9 V8', style: 'Cupê alemão V8 aspirado',
  signature: { paint: 'yellow', wheels: 'silver' },
  length: 4.62, width: 1.82, clearance: 0.15, wheelR: 0.35, wheelbase: 2.76, wheelShift: 0.06,
  tireWidth: 0.255, rim: 'multi', spokes: 12, caliperHex: 0x1a1b1e, doors: 2,
  body: [
    [-2.18, 0.3], [-2.26, 0.42], [-2.28, 0.58], [-2.25, 0.76], [-2.225, 0.89], [-2.14, 0.95], [-1.85, 0.96], [-1.3, 0.95],
    [-0.4, 0.905], [0.84, 0.9], [1.44, 0.855], [1.9, 0.77], [2.17, 0.69], [2.255, 0.58], [2.28, 0.4], [2.24, 0.2],
  ],
  cabin: [[-1.76, 0.96], [-0.82, 1.285], [-0.36, 1.325], [0.08, 1.28], [0.84, 0.9]],
  cabinWidth: 0.82, roof: [-0.82, 0.08, 1.325], roofBlack: true, rearGlassInset: 0.05,
  dlo: windowsBackTo([[-0.62, 1.33], [-1.3, 1.07], [-1.18, 0.97]]), pillars: [{ x: -0.56, w: 0.03, lean: 0.05 }],
  fullEnds: true, noseFace: { open: 0.08 }, planEnds: roundEnds([0.7, 2.6], [0.5, 2.7]), hipsFront: 0.022, hipsRear: 0.028,
  floor: { rear: 0.24 },
  section: { shoulder: 0.12, roll: 0.06, crown: 0.035 }, flare: { front: 0.022, rear: 0.022 },
  head: [
    lens([[0.38, 0.595], [0.37, 0.665], [0.75, 0.705], [0.78, 0.64], [0.7, 0.585]]),
    roundLamp(0.5, 0.632, 0.026, { ring: true }), roundLamp(0.66, 0.642, 0.032, { ring: true }),
  ],
  tail: [
    lens([[0.3, 0.79], [0.34, 0.865], [0.76, 0.885], [0.82, 0.81], [0.76, 0.735], [0.56, 0.735], [0.5, 0.78]]),
    lightLine(0.034, [[0.37, 0.83], [0.75, 0.847]]), lightLine(0.034, [[0.58, 0.772], [0.76, 0.778]]),
  ],
  front: 'kidney', plateY: 0.68,
  rearFace: [opening(bothHalves([[0.44, 0.37], [0.54, 0.21]]), { slats: 3, vertical: true })],
  sideVents: [{ pts: [[0.96, 0.76], [0.74, 0.77], [0.78, 0.72], [0.96, 0.71]] }], lines: [{ pts: [[-2.0, 0.86], [0.72, 0.77]] }],
  dome: [1.0, 1.85, 0.58, 0.045], vents: [[1.3, 0.4, 0.14, 0.1]],
  pipes: pipeQuad(0.24, 0.29), wing: 'lip', wingPainted: true, extras: [],
};

/** The stubby one: a tall cabin on boxed hips, with hooks of light at its corners. */
// biome-ignore format: a drawing reads best with its points side by side
const falke2: CarSpec = {
  id: 'falke2', name: 'Falke 2C Competição', style: 'Cupê compacto de 6 cilindros turbo',
  signature: { paint: 'blue', wheels: 'black' },
  length: 4.47, width: 1.86, tubWidth: 1.79, clearance: 0.125, wheelR: 0.348, wheelbase: 2.695, wheelShift: 0.094,
  rim: 'yspoke', spokes: 10, caliperHex: 0xc81d25, doors: 2,
  body: [
    [-2.12, 0.28], [-2.195, 0.4], [-2.205, 0.58], [-2.17, 0.78], [-2.155, 0.94], [-2.09, 1.005], [-1.85, 1.015], [-1.3, 0.99],
    [-0.3, 0.935], [0.8, 0.92], [1.44, 0.875], [1.86, 0.8], [2.1, 0.725], [2.185, 0.62], [2.205, 0.4], [2.18, 0.17],
  ],
  cabin: [[-1.64, 1.01], [-0.88, 1.325], [-0.36, 1.365], [0.16, 1.32], [0.8, 0.92]],
  cabinWidth: 0.82, roof: [-0.88, 0.16, 1.365], rearGlassInset: 0.055,
  dlo: windowsBackTo([[-0.72, 1.37], [-1.2, 1.14], [-1.05, 1.01]]), pillars: [{ x: -0.55, w: 0.03, lean: 0.1 }],
  fullEnds: true, noseFace: { open: 0.06 }, planEnds: roundEnds([0.5, 3], [0.38, 3.2]), hipsFront: 0.05, hipsRear: 0.07,
  floor: { rear: 0.21 },
  section: { shoulder: 0.1, roll: 0.075, endTuck: 0.04 }, flare: { front: 0.026, rear: 0.03, band: 0.12 },
  head: [
    lens([[0.4, 0.63], [0.44, 0.705], [0.76, 0.75], [0.8, 0.68], [0.72, 0.615]]),
    lightLine(0.026, [[0.47, 0.685], [0.51, 0.648], [0.7, 0.645], [0.755, 0.69]]), roundLamp(0.63, 0.695, 0.026),
  ],
  tail: [
    lens([[0.42, 0.83], [0.46, 0.93], [0.76, 0.94], [0.81, 0.84], [0.76, 0.765], [0.6, 0.765]]),
    lightLine(0.038, [[0.49, 0.895], [0.73, 0.903], [0.765, 0.845], [0.735, 0.802], [0.62, 0.802]]),
  ],
  front: 'kidneyM', plateY: 0.72,
  rearFace: [
    opening(bothHalves([[0.3, 0.34], [0.4, 0.42], [0.6, 0.42], [0.68, 0.18]]), { slats: 5, vertical: true }),
    { x: 0.76, y: 0.52, w: 0.06, h: 0.22, mirror: true },
  ],
  lines: [{ pts: [[-1.9, 0.9], [0.95, 0.78]] }],
  pipes: pipeQuad(0.4, 0.29), wing: 'lip', wingPainted: true, extras: ['splitter', 'powerDome'],
};

/**
 * The specs above are private to the module, so a Falke left out of this array cannot be imported
 * from here. The order is this list's own: `falke` comes first here but near the end of
 * `HAND_MADE_IDS`, so match the two by `id`, never by index. Ids are plain strings, and a misspelt
 * one still compiles. The drawing helpers run once, when the module loads, and importers share the
 * resulting objects; `readonly` guards the array at compile time only. For `falke`,
 * `pipeQuad(0.33, 0.3)` has by then become four tips at x -0.44, -0.33, 0.33 and 0.44, each of
 * radius 0.042.
 */
export const FALKE_CARS: readonly CarSpec[] = [falke, falke12, falke8, falke9, falke2];
