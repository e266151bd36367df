/** The Japanese pack: light coupés for drifting, saloons bred on gravel, and two that were built to beat supercars. */
import type { CompactCarDef } from '@/cars/catalogue/compactCars';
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

/** A pebble with pop-up eyes, a bubble of a roof, and one smoked band across its tail. */
// biome-ignore format: a drawing reads best with its points side by side
const kitsune7: CompactCarDef = {
  id: 'kitsune7', pack: 'jdm', name: 'Kitsune 7R', style: 'Cupê japonês de motor rotativo biturbo', shape: 'fastback',
  paint: 'red', wheels: 'gold', rim: 'multi', spokes: 5,
  L: 4.285, W: 1.76, H: 1.23, wb: 2.425, fo: 0.88, wr: 0.32, cl: 0.12,
  ws: 0.44, rf: -0.06, rr: -0.66, rg: -1.45, hood: 0.84, nose: 0.6, tail: 0.97,
  bodyPts: [
    [-2.06, 0.24], [-2.115, 0.32], [-2.14, 0.48], [-2.1425, 0.64], [-2.125, 0.78], [-2.08, 0.87], [-2, 0.925], [-1.9, 0.952],
    [-1.76, 0.962], [-1.6, 0.96], [-1.45, 0.952], [-1.05, 0.915], [-0.5, 0.872], [0, 0.852], [0.44, 0.842], [0.85, 0.818],
    [1.26, 0.782], [1.6, 0.735], [1.85, 0.66], [1.99, 0.585], [2.08, 0.51], [2.125, 0.44], [2.1425, 0.36], [2.13, 0.28], [2.09, 0.21],
  ],
  cabinPts: [[-1.45, 0.95], [-0.66, 1.195], [-0.42, 1.226], [-0.3, 1.23], [-0.18, 1.226], [-0.06, 1.205], [0.44, 0.84]],
  cabinWidth: 0.81, roofRatio: 0.74, hipsRear: 0.06, hipsFront: 0.04,
  dlo: [[0.4, 0.85], [-0.04, 1.18], [-0.3, 1.2], [-0.58, 1.18], [-1.15, 0.97], [-1.1, 0.86]], pillars: [{ x: -0.5, w: 0.024, lean: 0.4 }],
  fullEnds: true, noseFace: { slope: 45, open: 0.08 }, fenderRamp: 0.35, fenders: { front: 0.08, rear: 0.04 },
  planEnds: { nose: 0.45, tail: 0.6, from: 0.74, round: { nose: 0.75, tail: 0.45, noseP: 2, tailP: 2.4 } },
  section: { shoulder: 0.16, tuck: 0.03, roll: 0.08, crown: 0.02, endTuck: 0.16 }, flare: { front: 0.014, rear: 0.018 },
  popups: { x: 0.56, w: 0.32, h: 0.09, d: 0.26 },
  head: [
    lens([[0.47, 0.38], [0.5, 0.4], [0.74, 0.408], [0.785, 0.39], [0.76, 0.364], [0.5, 0.36]], { x: 0.64, y: 0.38 }),
    roundLamp(0.56, 0.382, 0.017), roundLamp(0.66, 0.385, 0.017),
  ],
  amber: [boxLamp(0.745, 0.386, 0.045, 0.026)],
  front: 'supra', face: [{ x: 0, y: 0.3, w: 0.64, h: 0.12, r: 0.06, frame: 'gloss', slats: 1, slat: 'dark' }], grilleDepth: 0.05,
  tail_: [
    boxLamp(0.6, 0.86, 0.46, 0.085, { lens: true }),
    roundLamp(0.43, 0.86, 0.033), roundLamp(0.58, 0.86, 0.033), roundLamp(0.73, 0.86, 0.033),
    boxLamp(0, 0.86, 0.4, 0.06, { lens: true, mirror: false }),
  ],
  tailPanel: [0.86, 0.1], diffuser: false,
  lines: [{ pts: [[1.6, 0.64], [0.2, 0.74], [-1.8, 0.83]], depth: 0.004, fade: 0.1 }],
  pipes: [{ x: 0.42, y: 0.27, r: 0.045 }, { x: 0.53, y: 0.27, r: 0.045 }], wing: 'hoop', wingPainted: true,
};

/** A slim notchback with a narrowed stare, a gaping bumper, and tail lamps cut like blades. */
// biome-ignore format: a drawing reads best with its points side by side
const shiro15: CompactCarDef = {
  id: 'shiro15', pack: 'jdm', name: 'Shiro 15', style: 'Cupê japonês de drift, tração traseira', shape: 'coupe',
  paint: 'white', wheels: 'bronze', stance: 'low', rim: 'twin', spokes: 6, tireWidth: 0.235, archGap: 0.055,
  L: 4.445, W: 1.695, H: 1.285, wb: 2.525, fo: 0.86, wr: 0.31, cl: 0.12,
  ws: 0.75, rf: 0.1, rr: -0.64, rg: -1.33, hood: 0.9, nose: 0.66, tail: 0.98,
  bodyPts: [
    [-2.156, 0.28], [-2.179, 0.39], [-2.185, 0.54], [-2.15, 0.72], [-2.115, 0.87], [-2.03, 0.94], [-1.72, 0.955], [-1.33, 0.94], [-0.5, 0.86],
    [0.2, 0.845], [0.75, 0.865], [1.36, 0.795], [1.8, 0.705], [2.05, 0.62], [2.16, 0.52], [2.185, 0.36], [2.178, 0.16],
  ],
  cabinPts: [[-1.33, 0.94], [-0.64, 1.25], [-0.27, 1.285], [0.1, 1.245], [0.75, 0.865]],
  cabinWidth: 0.86, roofRatio: 0.78, hipsRear: 0.022, hipsFront: 0.018,
  dlo: windowsBackTo(eased([[-0.45, 1.3], [-0.75, 1.14], [-1.02, 0.98], [-0.9, 0.92]])), pillars: [{ x: -0.5, w: 0.03, lean: 0.25 }],
  fullEnds: true, planEnds: roundEnds([0.62, 2.7], [0.45, 2.9]), floor: { rear: 0.22 },
  section: { shoulder: 0.1, tuck: 0.02, roll: 0.05, crown: 0.03, endTuck: 0.04 }, flare: { front: 0.02, rear: 0.022 },
  head: [
    lens([[0.24, 0.575], [0.33, 0.635], [0.7, 0.7], [0.75, 0.65], [0.7, 0.59], [0.5, 0.565]]),
    roundLamp(0.47, 0.612, 0.032), roundLamp(0.6, 0.628, 0.042), lightLine(0.02, [[0.3, 0.59], [0.4, 0.605]], { fine: true }),
  ],
  amber: [polyLamp([[0.67, 0.61], [0.68, 0.68], [0.735, 0.65]])],
  front: 'default',
  face: [
    opening(bothHalves([[0.33, 0.45], [0.4, 0.2]]), { slats: 3, slat: 'chrome', slatFit: true }),
    opening([[0.49, 0.21], [0.45, 0.39], [0.67, 0.37], [0.69, 0.23]], { mirror: true, slats: 1, slatFit: true }),
  ],
  tail_: [
    lens([[0.26, 0.745], [0.44, 0.865], [0.73, 0.895], [0.78, 0.8], [0.75, 0.735]]),
    polyLamp([[0.33, 0.763], [0.41, 0.815], [0.755, 0.815], [0.735, 0.755]]),
    lightLine(0.026, [[0.48, 0.848], [0.72, 0.868]], { dim: true }),
  ],
  diffuser: false, plateY: 0.52, lines: [{ pts: [[-1.95, 0.87], [-0.3, 0.77], [1.0, 0.73]] }],
  pipes: [{ x: -0.5, y: 0.25, r: 0.058 }], wing: 'duck',
};

/** A black canopy far forward on a flat wedge, and a long deck that ends in one bar of light. */
// biome-ignore format: a drawing reads best with its points side by side
const senko: CompactCarDef = {
  id: 'senko', pack: 'jdm', name: 'Senkō NS', style: 'Superesportivo japonês de motor central', shape: 'mid',
  paint: 'red', wheels: 'silver', rim: 'twin', spokes: 7, tireWidth: 0.25, archGap: 0.055,
  L: 4.405, W: 1.81, H: 1.17, wb: 2.53, fo: 0.8, wr: 0.32, cl: 0.12,
  ws: 0.98, rf: 0.38, rr: -0.34, rg: -1.1, hood: 0.8, nose: 0.55, tail: 1,
  bodyPts: [
    [-2.14, 0.27], [-2.165, 0.42], [-2.17, 0.62], [-2.16, 0.84], [-2.11, 0.925], [-1.8, 0.93], [-1.1, 0.9], [-0.3, 0.8],
    [0.5, 0.77], [0.98, 0.795], [1.4, 0.78], [1.72, 0.69], [2.0, 0.575], [2.14, 0.5], [2.17, 0.38], [2.15, 0.17],
  ],
  cabinPts: [[-1.1, 0.9], [-0.34, 1.14], [0.02, 1.17], [0.38, 1.13], [0.98, 0.795]],
  cabinWidth: 0.78, roofRatio: 0.76, hipsRear: 0.025, hipsFront: 0.008, roofBlack: true, buttress: { to: -1.6, lat: 0.66, w: 0.13 },
  dlo: windowsBackTo([[-0.3, 1.2], [-0.8, 0.95], [-0.7, 0.88]]), pillars: [{ x: -0.32, w: 0.03, lean: 0.3 }],
  planEnds: roundEnds([0.7, 2.8], [0.3, 4]), floor: { rear: 0.23 },
  section: { shoulder: 0.09, tuck: 0.035, roll: 0.05, crown: 0.02, roofEdge: 0.045, endTuck: 0.05 },
  head: [
    lens([[0.38, 0.635], [0.41, 0.715], [0.7, 0.725], [0.73, 0.635]]),
    roundLamp(0.485, 0.674, 0.03), roundLamp(0.63, 0.678, 0.034),
  ],
  amber: [boxLamp(0.56, 0.47, 0.26, 0.035)],
  front: 'superIntake',
  face: [
    opening(bothHalves([[0.36, 0.36], [0.42, 0.22]]), { slats: 1, slatFit: true }),
    { x: 0.6, y: 0.29, w: 0.2, h: 0.11, r: 0.03, mirror: true },
  ],
  tail_: [
    lens([[-0.1, 0.875], [0.8, 0.875], [0.83, 0.74], [0.4, 0.74], [0.34, 0.78], [-0.1, 0.78]]),
    lightLine(0.036, [[0, 0.835], [0.78, 0.835]]), boxLamp(0.62, 0.775, 0.34, 0.04),
  ],
  rearFace: [opening(bothHalves([[0.68, 0.4], [0.72, 0.25]]), { slats: 2, slatFit: true })], plateY: 0.58,
  sideVents: [{ pts: [[-0.22, 0.66], [-0.68, 0.74], [-0.66, 0.54], [-0.5, 0.54]], frame: false }],
  lines: [{ pts: [[-0.6, 0.52], [0.95, 0.47]], depth: 0.008 }],
  pipes: pipePair(0.56, 0.31, 0.05), wing: 'lip',
};

/** A paper-thin wedge in two colours, with square eyes and a long sheet of glass for a tail. */
// biome-ignore format: a drawing reads best with its points side by side
const hachi: CompactCarDef = {
  id: 'hachi', pack: 'jdm', name: 'Hachi 8.6', style: 'Liftback anos 80 de drift, faróis escamoteáveis', shape: 'hatch', boxy: true,
  paint: 'white', wheels: 'black', rim: 'rally', tireWidth: 0.205, archGap: 0.055,
  L: 4.205, W: 1.625, H: 1.335, wb: 2.4, fo: 0.8, wr: 0.295, cl: 0.14,
  ws: 0.97, rf: 0.28, rr: -0.95, rg: -1.93, hood: 0.86, nose: 0.72, tail: 0.95,
  bodyPts: [[-2.03, 0.28], [-2.035, 0.55], [-2.025, 0.87], [-1.99, 0.915], [-1.93, 0.92], [-0.8, 0.855], [0.97, 0.83], [1.5, 0.775], [1.93, 0.68], [2.03, 0.6], [2.035, 0.45], [2.03, 0.22]],
  cabinPts: [[-1.93, 0.92], [-0.95, 1.305], [-0.35, 1.335], [0.28, 1.3], [0.97, 0.83]],
  cabinWidth: 0.93, roofRatio: 0.78, hipsRear: 0, hipsFront: 0, floor: { front: 0.2, rear: 0.26 },
  dlo: windowsBackTo([[-0.75, 1.34], [-1.42, 0.99], [-1.3, 0.92]]), pillars: [{ x: -0.42, w: 0.09 }],
  twoTone: { hex: 0x141518, y: 0.47 }, bumpers: { style: 'black', y: 0.4, h: 0.14 },
  head: [boxLamp(0.55, 0.685, 0.3, 0.09, { lens: true }), boxLamp(0.55, 0.685, 0.22, 0.065, { plain: true })],
  amber: [boxLamp(0.64, 0.545, 0.2, 0.05)],
  front: 'default', face: [{ x: 0, y: 0.545, w: 0.98, h: 0.05, r: 0.01 }],
  tail_: [
    boxLamp(0.5, 0.77, 0.5, 0.15, { lens: true }), boxLamp(0.5, 0.805, 0.46, 0.045), boxLamp(0.62, 0.738, 0.22, 0.045),
    boxLamp(0.38, 0.738, 0.2, 0.045, { dim: true }),
  ],
  tailPanel: [0.77, 0.17], decals: ['molding'], moldingY: 0.5,
  pipes: [{ x: 0.48, y: 0.25, r: 0.042 }], wing: 'lip', wingPainted: false,
};

/** An upright saloon with a split grille, a mouth full of intercooler, and boxed arches. */
// biome-ignore format: a drawing reads best with its points side by side
const raijin: CompactCarDef = {
  id: 'raijin', pack: 'jdm', name: 'Raijin IX', style: 'Sedã de rali 4x4 turbo', shape: 'sedan',
  paint: 'silver', wheels: 'white', rim: 'twin', spokes: 6, caliperHex: 0xc81d25, tireWidth: 0.24,
  L: 4.49, W: 1.77, H: 1.45, wb: 2.625, fo: 0.9, wr: 0.32, cl: 0.14, tubWidth: 1.72,
  ws: 0.86, rf: 0.28, rr: -0.78, rg: -1.3, hood: 0.98, nose: 0.75, tail: 1.06,
  bodyPts: [
    [-2.183, 0.3], [-2.202, 0.4], [-2.205, 0.58], [-2.183, 0.76], [-2.155, 0.94], [-2.09, 1.01], [-1.75, 1.02], [-1.3, 1.01], [-0.4, 0.94],
    [0.4, 0.92], [0.86, 0.94], [1.35, 0.89], [1.85, 0.805], [2.09, 0.735], [2.18, 0.63], [2.21, 0.42], [2.205, 0.18],
  ],
  cabinPts: [[-1.3, 1.01], [-0.78, 1.41], [-0.25, 1.45], [0.28, 1.405], [0.86, 0.94]],
  cabinWidth: 0.89, roofRatio: 0.8, hipsRear: 0.04, hipsFront: 0.04,
  dlo: windowsBackTo([[-0.66, 1.45], [-1.05, 1.08], [-1.0, 1.0]]), pillars: [{ x: -0.15, w: 0.03, lean: -0.08 }, { x: -0.76, w: 0.025 }],
  fullEnds: true, planEnds: roundEnds([0.48, 3.1], [0.3, 3.6]), floor: { rear: 0.24 },
  section: { shoulder: 0.065, roll: 0.05, crown: 0.028, roofEdge: 0.055, endTuck: 0.03 }, flare: { front: 0.026, rear: 0.026, band: 0.12 },
  head: [
    lens([[0.37, 0.655], [0.4, 0.745], [0.74, 0.79], [0.77, 0.69], [0.7, 0.645]]),
    roundLamp(0.49, 0.7, 0.04), roundLamp(0.63, 0.71, 0.05),
  ],
  amber: [boxLamp(0.725, 0.72, 0.04, 0.07)],
  front: 'default',
  face: [
    opening([[0.04, 0.65], [0.07, 0.735], [0.33, 0.735], [0.3, 0.65]], { mirror: true }),
    opening(bothHalves([[0.38, 0.52], [0.44, 0.22]]), { slats: 4, slat: 'chrome', slatFit: true }),
    { x: 0.63, y: 0.36, w: 0.17, h: 0.22, r: 0.04, mirror: true },
  ],
  tail_: [
    lens([[0.42, 0.79], [0.54, 0.965], [0.76, 0.97], [0.79, 0.79]]),
    roundLamp(0.685, 0.885, 0.062), roundLamp(0.545, 0.845, 0.04),
  ],
  rearFace: [opening(bothHalves([[0.4, 0.42], [0.5, 0.26]]), { slats: 4, vertical: true })], plateY: 0.8,
  vents: [[1.6, 0, 0.34, 0.56]], lines: [{ pts: [[-1.95, 0.92], [0.95, 0.8]] }],
  pipes: [{ x: 0.56, y: 0.28, r: 0.058 }], wing: 'pedestal', extras: ['splitter'],
};

/** A rounder saloon with teardrop eyes, big driving lamps, and a scoop that fills the view ahead. */
// biome-ignore format: a drawing reads best with its points side by side
const hoshi: CompactCarDef = {
  id: 'hoshi', pack: 'jdm', name: 'Hoshi SRi', style: 'Sedã de rali com motor boxer e aerofólio alto', shape: 'sedan',
  paint: 'blue', wheels: 'gold', rim: 'rally', caliperHex: 0xc9a227, tireWidth: 0.235,
  L: 4.465, W: 1.74, H: 1.425, wb: 2.525, fo: 0.88, wr: 0.31, cl: 0.15,
  ws: 0.86, rf: 0.28, rr: -0.72, rg: -1.28, hood: 0.96, nose: 0.74, tail: 1.04,
  bodyPts: [
    [-2.175, 0.3], [-2.195, 0.42], [-2.195, 0.6], [-2.17, 0.78], [-2.13, 0.91], [-2.03, 0.975], [-1.7, 0.995], [-1.28, 0.985],
    [-0.4, 0.915], [0.4, 0.9], [0.86, 0.92], [1.35, 0.87], [1.8, 0.79], [2.07, 0.705], [2.17, 0.6], [2.195, 0.42], [2.185, 0.19],
  ],
  cabinPts: [[-1.28, 0.985], [-0.72, 1.375], [-0.22, 1.425], [0.28, 1.37], [0.86, 0.92]],
  cabinWidth: 0.87, roofRatio: 0.77, hipsRear: 0.02, hipsFront: 0.025,
  dlo: windowsBackTo(eased([[-0.52, 1.43], [-0.82, 1.25], [-1.04, 1.05], [-0.9, 0.98]])), pillars: [{ x: -0.14, w: 0.03, lean: -0.12 }],
  planEnds: roundEnds([0.55, 2.9], [0.42, 3]), floor: { rear: 0.24 },
  section: { shoulder: 0.13, roll: 0.05, crown: 0.035, roofEdge: 0.08, endTuck: 0.05 }, flare: { front: 0.024, rear: 0.02, band: 0.1 },
  head: [
    lens([[0.34, 0.64], [0.37, 0.715], [0.56, 0.76], [0.72, 0.765], [0.75, 0.68], [0.68, 0.615], [0.56, 0.605], [0.48, 0.635]]),
    roundLamp(0.615, 0.685, 0.056, { ring: true }), roundLamp(0.45, 0.682, 0.03),
    roundLamp(0.58, 0.38, 0.07, { fine: true }),
  ],
  front: 'default',
  face: [
    opening(bothHalves([[0.29, 0.715], [0.23, 0.61]]), { frame: 'gloss', slats: 1, slatFit: true }),
    opening(bothHalves([[0.33, 0.47], [0.4, 0.4], [0.36, 0.25]]), { slats: 2, slatFit: true }),
  ],
  tail_: [
    lens([[0.4, 0.78], [0.42, 0.9], [0.72, 0.915], [0.78, 0.8], [0.7, 0.72], [0.56, 0.72], [0.52, 0.77]]),
    ringLamp(0.64, 0.805, 0.055, 0.036), boxLamp(0.49, 0.845, 0.1, 0.06),
  ],
  diffuser: false, plateY: 0.52, scoop: { kind: 'ram', x: 1.3, w: 0.6, l: 0.46, h: 0.09, paint: true },
  lines: [{ pts: [[-0.7, 0.42], [0.9, 0.38]] }],
  pipes: [{ x: -0.52, y: 0.27, r: 0.062 }], wing: 'hoop',
};

/** Short overhangs, one arc from screen to tail, and lamps that stand upright at all four corners. */
// biome-ignore format: a drawing reads best with its points side by side
const zeta35: CompactCarDef = {
  id: 'zeta35', pack: 'jdm', name: 'Zeta 35', style: 'Cupê japonês V6 de tração traseira', shape: 'fastback',
  paint: 'lava', wheels: 'black', rim: 'twin', spokes: 5, tireWidth: 0.255,
  L: 4.31, W: 1.815, H: 1.315, wb: 2.65, fo: 0.7, wr: 0.33, cl: 0.13, tubWidth: 1.77,
  ws: 0.64, rf: 0.1, rr: -0.66, rg: -1.6, hood: 0.9, nose: 0.66, tail: 1.03,
  bodyPts: [
    [-2.09, 0.28], [-2.114, 0.4], [-2.12, 0.56], [-2.09, 0.74], [-2.02, 0.88], [-1.88, 0.96], [-1.6, 0.995], [-1.1, 0.97], [-0.3, 0.875],
    [0.64, 0.885], [1.1, 0.875], [1.46, 0.83], [1.8, 0.735], [2.02, 0.63], [2.105, 0.52], [2.12, 0.36], [2.11, 0.17],
  ],
  cabinPts: [[-1.6, 0.995], [-0.66, 1.265], [-0.22, 1.315], [0.1, 1.275], [0.64, 0.895]],
  cabinWidth: 0.8, roofRatio: 0.75, hipsRear: 0.05, hipsFront: 0.04,
  dlo: windowsBackTo([[-0.42, 1.33], [-1.02, 1.1], [-0.72, 0.96]]), pillars: [{ x: -0.62, w: 0.03, lean: 0.2 }],
  fullEnds: true, planEnds: roundEnds([0.55, 2.7], [0.6, 2.6]), floor: { rear: 0.22 },
  section: { shoulder: 0.15, roll: 0.05, crown: 0.028, roofEdge: 0.055, endTuck: 0.04 }, flare: { front: 0.03, rear: 0.032, band: 0.1 },
  head: [
    lens([[0.47, 0.6], [0.57, 0.76], [0.72, 0.825], [0.74, 0.72], [0.7, 0.6]]),
    roundLamp(0.6, 0.655, 0.04), roundLamp(0.655, 0.745, 0.03),
  ],
  amber: [boxLamp(0.68, 0.39, 0.04, 0.16)],
  front: 'default', face: [{ x: 0, y: 0.37, w: 0.96, h: 0.2, r: 0.025, frame: 'gloss', slats: 3, slat: 'chrome' }],
  tail_: [
    lens([[0.42, 0.74], [0.62, 0.935], [0.72, 0.95], [0.8, 0.74]]),
    polyLamp([[0.48, 0.762], [0.635, 0.912], [0.705, 0.922], [0.765, 0.762]]),
  ],
  rearFace: [opening(bothHalves([[0.56, 0.37], [0.6, 0.24]]))], plateY: 0.56,
  lines: [{ pts: [[-0.72, 0.4], [0.95, 0.36]], depth: 0.008 }],
  pipes: pipePair(0.44, 0.3, 0.052), wing: 'lip',
};

/** A low three-door bubble with big swept eyes, a small grille, and a lid of a spoiler. */
// biome-ignore format: a drawing reads best with its points side by side
const tsubasa: CompactCarDef = {
  id: 'tsubasa', pack: 'jdm', name: 'Tsubasa R', style: 'Hatch japonês de giro alto', shape: 'hatch',
  paint: 'white', wheels: 'white', rim: 'multi', spokes: 5, caliperHex: 0xc81d25, tireWidth: 0.205, archGap: 0.06,
  L: 4.18, W: 1.695, H: 1.36, wb: 2.62, fo: 0.9, wr: 0.3, cl: 0.13,
  ws: 0.95, rf: 0.3, rr: -1.45, rg: -1.98, hood: 0.88, nose: 0.7, tail: 1,
  bodyPts: [
    [-2.026, 0.27], [-2.05, 0.38], [-2.055, 0.54], [-2.036, 0.72], [-2.015, 0.87], [-1.98, 0.94], [-1.7, 0.945], [-0.8, 0.875],
    [0.3, 0.835], [0.95, 0.845], [1.3, 0.8], [1.68, 0.72], [1.93, 0.635], [2.03, 0.53], [2.055, 0.37], [2.048, 0.17],
  ],
  cabinPts: [[-1.98, 0.94], [-1.45, 1.295], [-0.4, 1.36], [0.3, 1.295], [0.95, 0.845]],
  cabinWidth: 0.89, roofRatio: 0.78, hipsRear: 0.008, hipsFront: 0.008, roofWing: true,
  dlo: windowsBackTo(eased([[-1.15, 1.36], [-1.42, 1.16], [-1.55, 1.0], [-1.35, 0.94]])), pillars: [{ x: -0.45, w: 0.03, lean: 0.1 }],
  fullEnds: true, planEnds: roundEnds([0.62, 2.6], [0.36, 3]), floor: { rear: 0.21 },
  section: { shoulder: 0.11, roll: 0.04, crown: 0.035, roofEdge: 0.075, endTuck: 0.05 },
  head: [
    lens([[0.31, 0.57], [0.36, 0.67], [0.56, 0.735], [0.7, 0.75], [0.745, 0.65], [0.7, 0.57]]),
    roundLamp(0.555, 0.645, 0.058), roundLamp(0.42, 0.62, 0.03),
  ],
  amber: [polyLamp([[0.65, 0.59], [0.65, 0.715], [0.69, 0.725], [0.72, 0.65], [0.69, 0.59]])],
  front: 'default',
  face: [
    opening(bothHalves([[0.26, 0.65], [0.2, 0.575]]), { frame: 'gloss' }),
    opening(bothHalves([[0.46, 0.39], [0.4, 0.25]]), { slats: 1, slatFit: true }),
  ],
  tail_: [
    lens([[0.53, 0.68], [0.55, 0.92], [0.72, 0.92], [0.78, 0.8], [0.77, 0.68]]),
    boxLamp(0.645, 0.85, 0.15, 0.1), boxLamp(0.65, 0.735, 0.18, 0.07, { dim: true }),
  ],
  diffuser: false, plateY: 0.74, decals: ['molding'], moldingY: 0.52,
  pipes: [{ x: 0.48, y: 0.24, r: 0.048 }], wing: 'roofLip',
};

/** A heavy, chiselled coupé: a black mask, a roof that falls in a straight line, and four rings of fire. */
// biome-ignore format: a drawing reads best with its points side by side
const ryu35: CompactCarDef = {
  id: 'ryu35', pack: 'jdm', name: 'Ryu 35', style: 'Cupê japonês biturbo 4x4', shape: 'coupe',
  paint: 'arctic', wheels: 'black', rim: 'twin', spokes: 6, caliperHex: 0xc9a227, tireWidth: 0.285,
  L: 4.71, W: 1.895, H: 1.37, wb: 2.78, fo: 0.95, wr: 0.35, cl: 0.12,
  ws: 0.9, rf: 0.22, rr: -0.82, rg: -1.52, hood: 0.98, nose: 0.72, tail: 1.08,
  bodyPts: [
    [-2.29, 0.28], [-2.314, 0.4], [-2.32, 0.58], [-2.305, 0.78], [-2.285, 0.96], [-2.21, 1.035], [-1.9, 1.045], [-1.52, 1.04], [-0.5, 0.97],
    [0.4, 0.935], [0.9, 0.945], [1.4, 0.9], [1.9, 0.8], [2.18, 0.705], [2.29, 0.6], [2.32, 0.4], [2.315, 0.16],
  ],
  cabinPts: [[-1.52, 1.04], [-0.82, 1.29], [-0.1, 1.37], [0.22, 1.345], [0.9, 0.945]],
  cabinWidth: 0.82, roofRatio: 0.79, hipsRear: 0.03, hipsFront: 0.025, rearGlassInset: 0.05,
  dlo: windowsBackTo([[-0.62, 1.37], [-1.1, 1.15], [-0.86, 1.02]]), pillars: [{ x: -0.5, w: 0.03, lean: 0.2 }],
  fullEnds: true, planEnds: roundEnds([0.58, 2.9], [0.36, 3.3]), floor: { rear: 0.21 },
  section: { shoulder: 0.075, roll: 0.06, crown: 0.03, roofEdge: 0.05, endTuck: 0.03 }, flare: { front: 0.024, rear: 0.024, band: 0.11 },
  head: [
    lens([[0.52, 0.64], [0.62, 0.77], [0.8, 0.86], [0.83, 0.76], [0.76, 0.65]]),
    lightLine(0.024, [[0.59, 0.67], [0.72, 0.68], [0.69, 0.75], [0.785, 0.81]]), lightLine(0.024, [[0.66, 0.47], [0.8, 0.49]], { fine: true }),
  ],
  front: 'r34',
  face: [
    opening(bothHalves([[0.42, 0.66], [0.39, 0.5], [0.3, 0.28]]), { frame: 'gloss', slats: 3, slat: 'gloss', slatFit: true }),
    opening([[0.44, 0.19], [0.54, 0.38], [0.78, 0.4], [0.8, 0.19]], { mirror: true, slats: 2, slatFit: true }),
  ],
  tail_: [
    roundLamp(0.69, 0.9, 0.105, { lens: true }), ringLamp(0.69, 0.9, 0.08, 0.03), roundLamp(0.69, 0.9, 0.028),
    roundLamp(0.465, 0.89, 0.082, { lens: true }), ringLamp(0.465, 0.89, 0.06, 0.028),
  ],
  rearFace: [opening(bothHalves([[0.36, 0.4], [0.46, 0.47], [0.76, 0.47], [0.8, 0.22]]), { slats: 5, vertical: true })], plateY: 0.62,
  sideVents: [{ pts: [[0.93, 0.82], [0.8, 0.83], [0.84, 0.55], [0.9, 0.55]] }], lines: [{ pts: [[-2.05, 0.95], [0.75, 0.85]] }],
  pipes: pipeQuad(0.54, 0.33, 0.052), wing: 'pedestal', extras: ['splitter'],
};

/** A soft liftback with four round eyes, a wide grin, and every hole that a rally stage asks for. */
// biome-ignore format: a drawing reads best with its points side by side
const seika: CompactCarDef = {
  id: 'seika', pack: 'jdm', name: 'Seika GT4', style: 'Liftback japonês de rali 4x4', shape: 'hatch',
  paint: 'red', wheels: 'silver', rim: 'rally', tireWidth: 0.23,
  L: 4.42, W: 1.75, H: 1.305, wb: 2.54, fo: 0.9, wr: 0.31, cl: 0.13,
  ws: 0.86, rf: 0.18, rr: -0.76, rg: -1.7, hood: 0.9, nose: 0.66, tail: 1,
  bodyPts: [
    [-2.143, 0.29], [-2.167, 0.4], [-2.175, 0.56], [-2.15, 0.74], [-2.1, 0.88], [-1.98, 0.945], [-1.7, 0.96], [-1.1, 0.925],
    [-0.2, 0.855], [0.86, 0.865], [1.31, 0.82], [1.72, 0.755], [2.0, 0.67], [2.13, 0.56], [2.175, 0.4], [2.162, 0.18],
  ],
  cabinPts: [[-1.7, 0.96], [-0.76, 1.26], [-0.28, 1.305], [0.18, 1.255], [0.86, 0.865]],
  cabinWidth: 0.84, roofRatio: 0.76, hipsRear: 0.03, hipsFront: 0.015,
  dlo: windowsBackTo(eased([[-0.5, 1.31], [-0.85, 1.16], [-0.98, 1.03], [-0.72, 0.92]])), pillars: [{ x: -0.48, w: 0.03, lean: 0.2 }],
  fullEnds: true, planEnds: roundEnds([0.6, 2.7], [0.5, 2.7]), floor: { rear: 0.23 },
  section: { shoulder: 0.14, tuck: 0.03, roll: 0.05, crown: 0.03, roofEdge: 0.08, endTuck: 0.06 },
  head: [
    lens(oval(0.62, 0.675, 0.085, 0.075, 0.1)), roundLamp(0.62, 0.675, 0.062),
    lens(oval(0.4, 0.645, 0.06, 0.052)), roundLamp(0.4, 0.645, 0.042, { plain: true }), roundLamp(0.56, 0.33, 0.05, { fine: true }),
  ],
  amber: [boxLamp(0.64, 0.48, 0.16, 0.035)],
  front: 'default',
  face: [
    { x: 0, y: 0.61, w: 0.5, h: 0.06, r: 0.03 },
    opening(bothHalves([[0.36, 0.47], [0.45, 0.42], [0.4, 0.27], [0.3, 0.24]]), { slats: 2, slatFit: true }),
  ],
  tail_: [
    lens([[0.24, 0.79], [0.3, 0.865], [0.66, 0.885], [0.77, 0.84], [0.78, 0.77], [0.68, 0.745], [0.32, 0.755]]),
    polyLamp(oval(0.6, 0.812, 0.15, 0.045)), polyLamp(oval(0.36, 0.81, 0.07, 0.032), { dim: true }),
  ],
  diffuser: false, plateY: 0.54, scoop: { kind: 'ram', x: 1.72, w: 0.36, l: 0.3, h: 0.05, paint: true },
  lines: [{ pts: [[-0.8, 0.45], [0.9, 0.4]], depth: 0.008 }],
  pipes: [{ x: 0.5, y: 0.26, r: 0.055 }], wing: 'hoop', extras: ['hoodVents'],
};

/**
 * The car constants above are not exported, so a new car reaches importers only once it is listed
 * here as well. Each entry carries pack 'jdm' and an id equal to its constant's name, with no id
 * repeated. The readonly type bars adding, removing or swapping entries at compile time, but the
 * array is not frozen. In every entry cabinPts runs from x = rg to x = ws and peaks at H, so
 * change these together: shiro15 starts at -1.33, ends at 0.75 and tops out at 1.285, matching its
 * rg, ws and H.
 */
export const JAPANESE_PACK: readonly CompactCarDef[] = [
  kitsune7,
  shiro15,
  senko,
  hachi,
  raijin,
  hoshi,
  zeta35,
  tsubasa,
  ryu35,
  seika,
];
