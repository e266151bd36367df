// What every trunk carries: the bag, the fuel cans, the tool box, the extinguisher and the warning triangle.
import { TorusGeometry } from 'three';
import { lettering } from '../bench/lettering';
import { finish, Model } from '../bench/Model';
import {
  block,
  drum,
  facing,
  lying,
  type Outline,
  pipe,
  plate,
  rectangle,
  SIDES,
  shapeOf,
  spread,
} from '../bench/shapes';

/**
 * Builds five pieces of car gear as models that rest on or just above y = 0, around x = 0 and z =
 * 0. Each function stands alone: it sets a few measures, derives the positions of the pieces from
 * them and returns a new model without movable parts. Pieces are sunk slightly into one another
 * rather than made to touch, which hides their ends. The wire handle at the end is bare geometry
 * for other models to place.
 */
const STEEL = finish(0x9fa6b3, 'chrome');
const BLACK = finish(0x22222b, 'rubber');

export function bag(): Model {
  const cloth = finish([0x4b4163, 0x443b5b], 'paper');
  const strap = finish(0xd9b25a, 'paper');
  const model = new Model('bolsa');
  const [length, height, depth] = [0.27, 0.14, 0.16];
  // The drum is 0.16 across, so dividing by 0.16 gives the scale for the wanted size: 0.14 / 0.16
  // squashes the height to 0.875, and the depth stays as it is. The straps need the same scale to
  // hug the cloth.
  const body = lying(drum(0.08, length, 18, 0.024)).scale(1, height / 0.16, depth / 0.16);
  model.add(body, cloth, [0, height / 2, 0]);
  for (const x of [-0.062, 0.062]) {
    const band = lying(drum(0.0815, 0.022, 18, 0.001)).scale(1, height / 0.16, depth / 0.16);
    model.add(band, strap, [x, height / 2, 0]);
  }
  for (const side of SIDES) {
    const handle = pipe(
      [
        [-0.062, height * 0.8, side * 0.055],
        [-0.04, height + 0.028, side * 0.03],
        [0.04, height + 0.028, side * 0.03],
        [0.062, height * 0.8, side * 0.055],
      ],
      0.0055,
      12,
      5,
    );
    model.add(handle, strap);
  }
  model.add(block([0.19, 0.004, 0.007], [0, height + 0.0005, 0], 0.001), STEEL);
  model.add(block([0.008, 0.005, 0.02], [0.07, height + 0.003, 0.004], 0.001), strap);
  const pocket = plate(shapeOf(rectangle(0.09, 0.055, 0.012, 2)), 0.014, 0.004);
  return model.add(pocket, finish(0x5a4e78, 'paper'), [0, 0.058, depth / 2 + 0.004]);
}

export function fuelCan(): Model {
  const paint = finish(0xd03a2b, 'paint');
  const rib = finish(0xe25544, 'paint');
  const [width, height, depth] = [0.095, 0.175, 0.135];
  const model = new Model('galao');
  model.add(block([width, height, depth], [0, height / 2, 0], 0.016), paint);
  for (const side of SIDES) {
    for (const turn of SIDES) {
      // The bar is tilted while it is still at the origin and moved afterwards, so both bars of a
      // side cross in the middle and make an X.
      const bar = block([0.006, 0.15, 0.014], [0, 0, 0], 0.002).rotateX(turn * 0.62);
      // Centred on the face of the can, so that half of its 0.006 stands out.
      model.add(bar, rib, [(side * width) / 2, height / 2, 0]);
    }
  }
  for (const x of [-0.026, 0, 0.026]) {
    const handle = pipe(
      [
        [x, height - 0.004, -0.042],
        [x, height + 0.024, -0.034],
        [x, height + 0.024, 0.012],
        [x, height - 0.004, 0.02],
      ],
      0.005,
      8,
      5,
    );
    model.add(handle, paint);
  }
  model.add(drum(0.017, 0.024, 12, 0.003), BLACK, [0, height + 0.008, 0.047]);
  return model;
}

export function toolBox(): Model {
  const paint = finish(0xc9272f, 'paint');
  const model = new Model('ferramentas');
  const [width, depth] = [0.235, 0.115];
  model.add(block([width, 0.066, depth], [0, 0.033, 0], 0.006), paint);
  model.add(block([width + 0.006, 0.03, depth + 0.006], [0, 0.083, 0], 0.009), finish(0xe0444a, 'paint'));
  // Fills the slit between the body, which ends at 0.066, and the lid, which starts at 0.068.
  // Being narrower than both, it shows as a dark groove.
  model.add(block([width - 0.006, 0.004, depth - 0.004], [0, 0.067, 0], 0.001), BLACK);
  for (const x of [-0.07, 0.07]) {
    model.add(block([0.024, 0.032, 0.006], [x, 0.067, depth / 2 + 0.004], 0.002), STEEL);
    // At 0.75 * 0.07 = 0.0525 the posts stand just inside the ends of the grip, which reach
    // 0.0575.
    model.add(block([0.01, 0.02, 0.012], [0.75 * x, 0.104, 0], 0.002), STEEL);
  }
  model.add(lying(drum(0.0065, 0.115, 8, 0.001)), BLACK, [0, 0.116, 0]);
  model.add(lettering('CORVENA', 0.017, [0, 0.03, depth / 2 + 0.0008], 1.15), finish(0xffe7d6, 'paper'));
  return model;
}

/** Lies on its side, so that it fits under the lowest lid. */
export function extinguisher(): Model {
  const radius = 0.034;
  const model = new Model('extintor');
  // The axis is one radius up, so the cylinder rests on the ground.
  model.add(lying(drum(radius, 0.15, 16, 0.012)), finish(0xd92323, 'gloss'), [-0.01, radius, 0]);
  model.add(lying(drum(radius + 0.0006, 0.055, 16, 0.0004)), finish(0xf2ead8, 'paper'), [-0.015, radius, 0]);
  model.add(lying(drum(0.011, 0.03, 10, 0.002)), STEEL, [0.076, radius, 0]);
  model.add(block([0.04, 0.006, 0.013], [0.096, radius + 0.018, 0], 0.002).rotateZ(0.04), BLACK);
  model.add(block([0.034, 0.005, 0.013], [0.092, radius + 0.006, 0], 0.002), BLACK);
  // The hose starts in the valve and runs back beside the cylinder. Its last point is 0.041 from
  // the axis; less its own 0.0052, that still clears the radius of 0.034.
  const hose = pipe(
    [
      [0.088, radius, 0.008],
      [0.092, radius - 0.004, 0.036],
      [0.05, radius - 0.006, 0.042],
      [0, radius - 0.01, 0.04],
    ],
    0.0052,
    12,
    5,
  );
  return model.add(hose, BLACK);
}

const triangle = (side: number): Outline => {
  const height = (side * Math.sqrt(3)) / 2;
  // Its middle stays in place when it is made smaller.
  return [
    [-side / 2, -height / 3],
    [side / 2, -height / 3],
    [0, (2 * height) / 3],
  ];
};

/** Faces +z and stands on its foot. */
export function warningTriangle(): Model {
  const side = 0.2;
  // The first term is how far the base lies below the middle, 0.0577, so the base ends up 0.012
  // above the ground.
  const y = (side * Math.sqrt(3)) / 6 + 0.012;
  const model = new Model('triangulo');
  // Both outlines share their middle, so the frame is equally wide on its three sides: (0.2 -
  // 0.098) / (2 * √3) = 0.029.
  const frame = shapeOf(triangle(side), [triangle(0.098)]);
  model.add(plate(frame, 0.007, 0.002), finish(0xd8352a, 'gloss'), [0, y, 0.004]);
  const reflector = shapeOf(triangle(0.178), [triangle(0.138)]);
  // Its front is 0.0016 before the frame's, less than its thickness of 0.002, so no gap shows
  // behind it.
  model.add(plate(reflector, 0.002, 0.0005), { colour: 0xff5a36 }, [0, y, 0.0056]);
  for (const x of spread(-0.07, 0.07, 2)) model.add(block([0.03, 0.008, 0.05], [x, 0.005, 0], 0.002), BLACK);
  model.add(facing(drum(0.004, 0.004, 8, 0.001)), STEEL, [0, y + 0.094, 0.005]);
  return model;
}

/** The handle of a paint can or a bucket, standing on `y` over something that wide. */
export function wireHandle(radius: number, y: number): TorusGeometry {
  // Half a torus rises from `y` to `y + radius`. A caller that tilts the handle should pass 0 and
  // place it afterwards, as otherwise the turn swings it about a point below its ends.
  return new TorusGeometry(radius, 0.0018, 4, 16, Math.PI).translate(0, y, 0) as TorusGeometry;
}
