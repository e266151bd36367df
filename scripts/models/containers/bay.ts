// One bay of the hall: its paint on the floor, a pallet, and the lamp that hangs over it. The hall draws each of them
// once for all bays, so nothing here may differ from bay to bay.
import { DIM_LAMP, finish, LAMP, Model } from '../bench/Model';
import { block, chevrons, drum, type Outline, plainBox, plate, rod, SIDES, spread, turned } from '../bench/shapes';

const WOOD = finish([0xc7955c, 0xba8a52, 0xd1a068], 'wood');
const DARK_WOOD = finish(0x7d5a33, 'wood');
const ENAMEL = finish(0x39404e, 'gloss');
const STEEL = finish(0xb9c0ca, 'steel');

const FLOOR = { width: 2.04, depth: 1.52 } as const;
const PALLET = { width: 1.78, depth: 1.24, top: 0.12 } as const;
/** The cone of light that the hall hangs here begins at this height. */
const LAMP_Y = 2.4;

function addMarking(bay: Model): void {
  const marking = bay.fixedPart('vaga_marca');
  const [x, z, line, arm] = [FLOOR.width / 2, FLOOR.depth / 2, 0.055, 0.36];
  for (const sx of SIDES) {
    for (const sz of SIDES) {
      marking.add(plainBox([arm, 0.005, line], [sx * (x - arm / 2), 0.005, sz * (z - line / 2)]), LAMP);
      marking.add(
        plainBox([line, 0.005, arm - line], [sx * (x - line / 2), 0.005, sz * (z - line - (arm - line) / 2)]),
        LAMP,
      );
    }
    marking.add(plainBox([0.02, 0.004, FLOOR.depth - 2 * arm - 0.1], [sx * (x - line / 2), 0.004, 0]), DIM_LAMP);
  }
  for (const arrow of chevrons(0.11, 4)) {
    marking.add(
      plate(arrow, 0.005, 0.0005, 1)
        .translate(-0.16, 0, 0)
        .rotateX(-Math.PI / 2),
      DIM_LAMP,
      [0, 0.008, z - 0.07],
    );
  }
}

function addPallet(bay: Model): void {
  const pallet = bay.fixedPart('vaga_palete');
  const { width, depth, top } = PALLET;
  for (const x of spread(-(width - 0.19) / 2, (width - 0.19) / 2, 8)) {
    pallet.add(block([0.185, 0.022, depth], [x, top - 0.011, 0], 0.005), WOOD);
  }
  for (const z of spread(-(depth - 0.1) / 2, (depth - 0.1) / 2, 3)) {
    pallet.add(block([width, 0.02, 0.1], [0, top - 0.032, z], 0.004), DARK_WOOD);
    pallet.add(block([width, 0.018, 0.1], [0, 0.011, z], 0.004), DARK_WOOD);
    for (const x of spread(-(width - 0.14) / 2, (width - 0.14) / 2, 3)) {
      pallet.add(block([0.14, 0.06, 0.1], [x, 0.049, z], 0.005), DARK_WOOD);
    }
  }
}

function addLamp(bay: Model): void {
  const lamp = bay.fixedPart('vaga_lampada');
  // biome-ignore format: a profile
  const shade: Outline = [[0.21, -0.02], [0.3, -0.03], [0.308, -0.018], [0.3, 0], [0.22, 0.075], [0.13, 0.12], [0.075, 0.135], [0.07, 0.2], [0, 0.21]];
  lamp.add(turned(shade, 28), ENAMEL, [0, LAMP_Y, 0]);
  lamp.add(drum(0.05, 0.05, 16, 0.01), STEEL, [0, LAMP_Y + 0.225, 0]);
  lamp.add(drum(0.2, 0.012, 28, 0.003), LAMP, [0, LAMP_Y - 0.006, 0]);
  lamp.add(rod([0, LAMP_Y + 0.24, 0], [0, 4.9, 0], 0.011, 6), STEEL);
}

export function bay(): Model {
  const model = new Model('vaga');
  addMarking(model);
  addPallet(model);
  addLamp(model);
  return model;
}
