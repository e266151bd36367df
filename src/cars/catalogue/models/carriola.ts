/** The wheelbarrow kart as the catalogue lists it. Its outline is for previews and effects: no body is lofted from it. */
import type { CarSpec } from '@/cars/catalogue/CarSpec';

// biome-ignore format: an outline reads best on one line
export const CARRIOLA_SPEC: CarSpec = {
  id: 'carriola',
  name: 'Carriola do Dorvi',
  style: 'Carrinho de mão de obra virado kart · exclusivo do Dorvi',
  length: 3.96, width: 1.66, clearance: 0.3,
  wheelR: 0.34, wheelbase: 2.35, wheelShift: -0.025, tireWidth: 0.06,
  body: [[-1.98, 0.62], [-1.6, 0.86], [-1.27, 1.02], [0.6, 1.02], [1.57, 1.02], [1.6, 0.7], [1.2, 0.42]],
  cabin: [[-0.9, 1.02], [-0.75, 1.42], [-0.45, 1.46], [-0.2, 1.42], [0.1, 1.02]],
  cabinWidth: 0.8, roof: [-0.75, -0.45, 1.46], hipsRear: 0, hipsFront: 0,
  tail: [{ shape: 'box', x: 0, y: 0.8, w: 0.08, h: 0.05 }],
  head: [{ shape: 'round', x: 0, y: 1, w: 0.08, h: 0.08 }],
  pipes: [{ x: 0.3, y: 0.36, r: 0.032 }],
  wing: 'none', wingPainted: false, extras: [], doors: 2, rim: 'steelie', caliperHex: null,
  fixedPaint: 'carriola-ferrugem',
  signature: { paint: 'black', wheels: 'black' },
};
