// The car that stands in for the player's own until that one has been baked. Its nose points along +x.
import { finish, Model } from '../bench/Model';
import { block, drum, facing, type Outline, plate, SIDES, shapeOf } from '../bench/shapes';

const WIDTH = 1.84;
const WHEEL = { radius: 0.33, width: 0.24, x: 1.36 } as const;
// biome-ignore format: outlines from the side, x towards the nose
const BODY: Outline = [
  [-2.2, 0.3], [-1.78, 0.22], [1.8, 0.22], [2.18, 0.3], [2.22, 0.5], [2.02, 0.68], [1.2, 0.8], [0.9, 0.84],
  [-1.5, 0.88], [-2.1, 0.92], [-2.24, 0.74],
];
// biome-ignore format: the same
const CABIN: Outline = [[0.98, 0.8], [0.28, 1.2], [-0.62, 1.24], [-1.62, 0.86]];
// biome-ignore format: the same
const ROOF: Outline = [[0.3, 1.18], [0.2, 1.24], [-0.6, 1.28], [-0.78, 1.2]];

/** A slab of the given width, centred on the car. */
const slab = (outline: Outline, width: number, bevel: number) =>
  plate(shapeOf(outline), width, bevel).translate(0, 0, width / 2);

export function coupe(): Model {
  const car = new Model('carro');
  const body = car.fixedPart('carro_lataria');
  const paint = finish(0xffffff, 'gloss');
  body.add(slab(BODY, WIDTH, 0.1), paint);
  body.add(slab(ROOF, 1.28, 0.05), paint);
  body.add(block([0.34, 0.05, 1.6], [-2.02, 1.06, 0], 0.02), paint);
  car.add(slab(CABIN, 1.42, 0.12), finish(0x10131a, 'glass'));
  for (const side of SIDES) {
    for (const end of SIDES) {
      const at = [end * WHEEL.x, WHEEL.radius, side * (WIDTH / 2 - 0.08)] as const;
      car.add(facing(drum(WHEEL.radius, WHEEL.width, 18, 0.03)), finish(0x15151a, 'rubber'), at);
      car.add(facing(drum(0.2, WHEEL.width + 0.02, 10, 0.02)), finish(0x9a9ca6, 'steel'), at);
    }
    car.add(block([0.08, 0.08, 0.36], [2.12, 0.58, 0.62 * side], 0.01), { colour: 0xfff1c8 });
    car.add(block([0.06, 0.07, 0.5], [-2.22, 0.74, 0.56 * side], 0.01), { colour: 0xff2a3a });
  }
  return car;
}
