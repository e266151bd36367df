// What the player has won or bought, and keeps in the trunk. Parts whose name ends in _tint take the item's colour.
import { TorusGeometry } from 'three';
import { lettering } from '../bench/lettering';
import { finish, LAMP, Model } from '../bench/Model';
import {
  block,
  drum,
  facing,
  lying,
  type Outline,
  pipe,
  plate,
  polygon,
  rectangle,
  ring,
  SIDES,
  shapeOf,
  spread,
  star,
  turned,
} from '../bench/shapes';
import { wireHandle } from './carGear';

/**
 * Builds the trunk's collectibles as models that stand at y = 0 and face +z, most of them from
 * blocks, drums and turned profiles. What should take the item's colour goes into a fixed part
 * with a name in _tint, and the rest is added to the model itself, so the choice between the two
 * decides what gets recoloured. Details are usually laid out at the front or along +x and then
 * turned about the y axis into place. Thin layers are set a fraction apart so that the front one
 * stays visible.
 */
const WHITE = finish(0xffffff, 'gloss');
const STEEL = finish(0x9fa6b3, 'chrome');
const DARK = finish(0x2b2a35, 'iron');
const SPOKES = 5;

/** A rim lying on its back, 0.1 m high like the step of the stack. */
export function rim(): Model {
  // biome-ignore format: a profile
  const barrel: Outline = [
    [0.096, 0.004], [0.112, 0], [0.122, 0.006], [0.122, 0.014], [0.106, 0.022], [0.102, 0.06],
    [0.112, 0.084], [0.125, 0.089], [0.126, 0.097], [0.118, 0.1], [0.108, 0.092], [0.098, 0.068], [0.094, 0.02],
  ];
  const silver = finish(0xa6adba, 'chrome');
  // The first point is repeated at the end to close the profile, which gives the barrel an inside
  // as well as an outside.
  const model = new Model('roda').add(turned([...barrel, barrel[0]], 28), silver);
  // Yields the whole numbers 0 to 4, one for each pair of spokes.
  for (const n of spread(0, SPOKES - 1, SPOKES)) {
    for (const aside of SIDES) {
      // The bar is made away from the axle, from x = 0.019 to 0.101, so that it runs from the hub
      // to the barrel. The turn about z lifts its outer end, and the one about y splits the pair
      // by 0.15 either way.
      const spoke = block([0.082, 0.015, 0.0135], [0.06, 0, 0], 0.004)
        .rotateZ(0.08)
        .rotateY(aside * 0.15);
      model.add(spoke.rotateY((n * 2 * Math.PI) / SPOKES), silver, [0, 0.072, 0]);
    }
    // The half step puts the bolts between the spokes: 36° for the first, then 72° on.
    const bolt = (2 * Math.PI * (n + 0.5)) / SPOKES;
    model.add(drum(0.0035, 0.006, 6, 0.001), DARK, [0.018 * Math.cos(bolt), 0.087, 0.018 * Math.sin(bolt)]);
  }
  model.add(drum(0.028, 0.022, 18, 0.004), silver, [0, 0.074, 0]);
  return model.add(drum(0.011, 0.008, 12, 0.002), finish(0x8b3dff, 'gloss'), [0, 0.087, 0]);
}

export function paintCan(): Model {
  const [radius, height] = [0.052, 0.118];
  const model = new Model('lata');
  model.add(drum(radius, height, 20, 0.003), STEEL, [0, height / 2, 0]);
  for (const y of [0.008, height - 0.006]) model.add(ring(radius, 0.0026, 20, 5), STEEL, [0, y, 0]);
  // The sleeve, the paint on top and the drips take the colour; the steel and the lettering stay
  // outside this part.
  const paint = model.fixedPart('lata_tint');
  paint.add(drum(radius + 0.001, 0.07, 20, 0.0004), WHITE, [0, 0.057, 0]);
  paint.add(drum(radius - 0.009, 0.004, 20, 0.0015), WHITE, [0, height + 0.0015, 0]);
  // It ran down the side when it was poured.
  for (const [angle, length] of [
    [1.2, 0.024],
    [1.45, 0.014],
    [4.2, 0.02],
  ]) {
    paint.add(
      block([0.012, length, 0.003], [0, height - 0.004 - length / 2, radius + 0.001], 0.001).rotateY(angle),
      WHITE,
    );
  }
  // Made at height 0 and tilted there, so that it falls forward about its own ends; only then is
  // it lifted to the can.
  model.add(wireHandle(radius + 0.003, 0).rotateX(1.25), DARK, [0, height - 0.016, 0]);
  model.add(lettering('TINTA', 0.019, [0, 0.057, radius + 0.0026]), finish(0x1f1d28, 'paper'));
  return model;
}

/** An open box with a gear, a spring and a piston in it. */
export function partsBox(): Model {
  const plastic = finish(0x7a43e6, 'paint');
  const [width, height, depth] = [0.225, 0.095, 0.165];
  const model = new Model('caixa');
  const wall = shapeOf(rectangle(width, depth, 0.014, 2), [rectangle(width - 0.014, depth - 0.014, 0.008, 2)]);
  model.add(plate(wall, height, 0.003).rotateX(-Math.PI / 2), plastic, [0, height, 0]);
  model.add(block([width - 0.01, 0.006, depth - 0.01], [0, 0.005, 0], 0.001), finish(0x3c2370, 'paint'));
  // Reaches 0.006 out and 0.006 in from the wall's outer face, so it caps the wall and overhangs
  // it.
  const lip = shapeOf(rectangle(width + 0.012, depth + 0.012, 0.018, 2), [
    rectangle(width - 0.012, depth - 0.012, 0.008, 2),
  ]);
  model.add(plate(lip, 0.009, 0.002).rotateX(-Math.PI / 2), finish(0x9a66ff, 'paint'), [0, height, 0]);
  model.add(lettering('PEÇAS', 0.03, [0, 0.044, depth / 2 + 0.0008], 1.1), finish(0xffffff, 'paper'));

  // reverse() works in place, so the points are copied first.
  const gear = shapeOf(star(0.052, 0.042, 12), [[...polygon(0.016, 10)].reverse()]);
  model.add(plate(gear, 0.016, 0.003).rotateX(-1.15).rotateY(0.3), STEEL, [-0.045, 0.088, 0.005]);
  const turns = 5;
  // The angle runs through five turns while the height grows in proportion to it, up to 0.085;
  // halfway, it is 0.0425.
  const coil = spread(0, turns * 2 * Math.PI, turns * 8).map(
    (angle) => [0.021 * Math.cos(angle), (0.085 * angle) / (turns * 2 * Math.PI), 0.021 * Math.sin(angle)] as const,
  );
  const spring = pipe(coil, 0.0042, 56, 5);
  // The coil starts at y = 0, so it leans over from its foot and not from its middle.
  model.add(spring.rotateZ(-0.35), finish(0xff9d2e, 'gloss'), [0.028, 0.058, -0.03]);
  model.add(drum(0.026, 0.036, 16, 0.003).rotateX(0.5), finish(0xb4bac6, 'chrome'), [0.055, 0.092, 0.04]);
  return model;
}

/** A glowing tube on two feet. */
export function neonTube(): Model {
  const model = new Model('neon');
  const tube = model.fixedPart('neon_tint');
  // The tubes end at x = ±0.085 and the feet begin at ±0.08, so the ends are hidden inside them.
  for (const z of [-0.013, 0.013]) tube.add(lying(drum(0.0068, 0.17, 8, 0.002)), LAMP, [0, 0.021, z]);
  for (const side of SIDES) model.add(block([0.016, 0.032, 0.05], [side * 0.088, 0.017, 0], 0.005), DARK);
  const cable = pipe(
    [
      [0.094, 0.016, 0],
      [0.115, 0.006, 0.012],
      [0.1, 0.004, 0.04],
      [0.05, 0.004, 0.05],
    ],
    0.003,
    12,
    4,
  );
  return model.add(cable, DARK);
}

/** Faces +z with its foot on the ground, and leans back. */
export function numberPlate(): Model {
  const [width, height] = [0.25, 0.088];
  const model = new Model('placa');
  // Takes positions measured from the middle of the plate and lifts them by half its height and
  // 0.001, so that its lower edge clears the ground. The layers below differ only in their small
  // z, which must keep growing from the back to the lettering.
  const at = (x: number, y: number, z: number) => [x, y + height / 2 + 0.001, z + 0.016] as const;
  const rim = shapeOf(rectangle(width, height, 0.01, 2));
  model.add(plate(rim, 0.005, 0.0012), finish(0x23222b, 'gloss'), at(0, 0, 0));
  model.add(
    plate(shapeOf(rectangle(width - 0.008, height - 0.008, 0.007, 2)), 0.002, 0.0005),
    finish(0xf4f4f0, 'gloss'),
    at(0, 0, 0.0012),
  );
  model.add(
    block([width - 0.009, 0.017, 0.0016], at(0, height / 2 - 0.013, 0.0012), 0.0004),
    finish(0x2747b8, 'gloss'),
  );
  model.add(lettering('BRASIL', 0.0095, at(0, height / 2 - 0.013, 0.0024), 1.2), finish(0xffffff, 'paper'));
  model.add(lettering('CRV 2R26', 0.04, at(0, -0.009, 0.0018), 1.08), finish(0x17161d, 'paper'));
  return model;
}

export function trophy(): Model {
  const gold = finish(0xffc53d, 'gold');
  // biome-ignore format: a profile
  const cup: Outline = [
    [0.024, 0.026], [0.026, 0.031], [0.009, 0.039], [0.0065, 0.052], [0.011, 0.058], [0.0075, 0.062], [0.02, 0.072],
    [0.034, 0.092], [0.039, 0.122], [0.042, 0.137], [0.039, 0.138], [0.035, 0.122], [0.028, 0.094], [0, 0.08],
  ];
  // The profile climbs the outside to the lip at 0.138 and comes down inside to [0, 0.08], so the
  // cup is hollow. It starts at 0.026, the top of the base.
  const model = new Model('trofeu').add(turned(cup, 20), gold);
  model.add(drum(0.031, 0.026, 20, 0.003), finish(0x241f33, 'gloss'), [0, 0.013, 0]);
  model.add(block([0.026, 0.011, 0.004], [0, 0.013, 0.0305], 0.001), gold);
  for (const side of SIDES) {
    // The half ring opens downwards at first; a quarter turn one way or the other makes it bulge
    // away from the cup on its side.
    const handle = new TorusGeometry(0.02, 0.0034, 5, 14, Math.PI).rotateZ((-side * Math.PI) / 2);
    model.add(handle, gold, [side * 0.033, 0.108, 0]);
  }
  const medal = shapeOf(star(0.012, 0.0052, 5));
  return model.add(plate(medal, 0.004, 0.001), finish(0xfff1bf, 'gold'), [0, 0.112, 0.041]);
}

/** A small copy of the crates that the races drop. */
export function crate(): Model {
  const [width, height, depth] = [0.108, 0.078, 0.084];
  const model = new Model('minicx');
  const panels = model.fixedPart('minicx_tint');
  // Smaller than the crate by 0.004 on each face, so that the dark frame stands out around it.
  panels.add(block([width - 0.008, height - 0.008, depth - 0.008], [0, height / 2, 0], 0.002), WHITE);
  for (const x of spread(-0.03, 0.03, 4)) {
    panels.add(
      block([0.008, height - 0.024, 0.004], [x, height / 2, depth / 2 - 0.003], 0.001),
      finish(0xd8d8e0, 'gloss'),
    );
  }
  for (const side of SIDES) {
    for (const end of SIDES) {
      const post = block(
        [0.012, height, 0.012],
        [side * (width / 2 - 0.006), height / 2, end * (depth / 2 - 0.006)],
        0.003,
      );
      model.add(post, DARK);
    }
    for (const y of [0.006, height - 0.006]) {
      // Here `side` picks front or back, and in the next line left or right. Both beams are 0.02
      // shorter than the crate, so their ends are sunk in the posts.
      model.add(block([width - 0.02, 0.011, 0.01], [0, y, side * (depth / 2 - 0.005)], 0.002), DARK);
      model.add(block([0.01, 0.011, depth - 0.02], [side * (width / 2 - 0.005), y, 0], 0.002), DARK);
    }
  }
  model.add(block([0.02, 0.018, 0.006], [0, height - 0.012, depth / 2 + 0.002], 0.002), finish(0xffcf5a, 'gold'));
  return model.add(facing(drum(0.004, 0.002, 8, 0.0005)), LAMP, [0, height - 0.012, depth / 2 + 0.0055]);
}
