// Posto Urutau, named for the bird that sings at night: its canopy, its pumps and its price totem.
import {
  CatmullRomCurve3,
  CircleGeometry,
  CylinderGeometry,
  PlaneGeometry,
  Shape,
  ShapeGeometry,
  TubeGeometry,
  Vector3,
} from 'three';
import type { Point } from '@/scenery/chunk/ChunkBuilder';
import { lettering } from '../bench/lettering';
import { type BakedSet, box, CAR, LIGHT, PAINT, tint } from './BakedSet';

/**
 * Spans x 0.7 to 15.7 and z −19 to −11, with its underside at 4.2 and the top of the fascia at
 * 5.2. The ground takes its drain and yellow line from the front edge, so they move along with it.
 */
export const CANOPY = { x: 8.2, z: -15, width: 15, depth: 8, ceiling: 4.2, fascia: 1 } as const;
export const ISLANDS = { xs: [2.9, 8.2, 13.5], z: -13.6 } as const;
const TOTEM = { x: -1.5, z: -11, width: 1.5, height: 4.05 } as const;
const FUELS = [
  { name: 'GASOLINA', price: '5,89', colour: 0xff5a3c },
  { name: 'ETANOL', price: '3,97', colour: 0x46e06a },
  { name: 'DIESEL', price: '6,12', colour: 0xffc933 },
] as const;

/** Faces +z. */
export const card = (width: number, height: number, centre: Point) =>
  new PlaneGeometry(width, height).translate(...centre);

/**
 * The point is the middle of the foot, not the centre as in `box` and `card`: a post on an island
 * starts at y 0.18, the top of the kerb.
 */
export const post = (radius: number, height: number, [x, y, z]: Point, sides = 8) =>
  new CylinderGeometry(radius, radius, height, sides).translate(x, y + height / 2, z);

/** The brand's mark: the bird on its stump, beak up, against a full moon. */
function addMark(set: BakedSet, radius: number, [x, y, z]: Point): void {
  // Drawn for a circle of radius 1 and scaled by `radius` below. The foot at (±0.2, −1) just
  // reaches the rim, so the stump seems to rise from the moon's edge.
  const bird = new Shape()
    .moveTo(-0.2, -1)
    .lineTo(-0.17, -0.5)
    .lineTo(-0.46, -0.78)
    .quadraticCurveTo(-0.42, 0, -0.1, 0.34)
    .quadraticCurveTo(-0.1, 0.62, 0.14, 0.62)
    .lineTo(0.46, 0.76)
    .lineTo(0.28, 0.42)
    .quadraticCurveTo(0.42, -0.08, 0.14, -0.42)
    .lineTo(0.2, -1);
  set.glow(new CircleGeometry(radius, 24).translate(x, y, z), PAINT.amber, 1.3);
  set.glow(new ShapeGeometry(bird, 4).scale(radius, radius, 1).translate(x, y, z + 0.02), PAINT.deep, 0.5);
}

function addCanopy(set: BakedSet): void {
  const { x, z, width, depth, ceiling, fascia } = CANOPY;
  const front = z + depth / 2;
  // The fascia box has vertices only at its lower and upper edges, so testing against this height
  // gives 0.95 below and 0.3 above, and blending between them makes the gradient.
  const middle = ceiling + fascia / 2;
  // The fascia is lit from inside, brightest over its stripe.
  set.shaded(box([width, fascia, depth], [x, middle + 0.02, z]), (at, normal) =>
    tint(PAINT.brand, (at.y < middle ? 0.95 : 0.3) * (normal.z > 0 ? 1 : 0.55)),
  );
  set.solid(box([width + 0.24, 0.08, depth + 0.24], [x, ceiling + fascia + 0.05, z]), PAINT.steel);
  for (const [height, y, colour, power] of [
    [0.11, ceiling + 0.07, PAINT.amber, 1.9],
    [0.035, ceiling + fascia - 0.04, LIGHT.aqua, 1.6],
  ]) {
    set.glow(card(width, height, [x, y, front + 0.02]), colour, power);
    set.glow(
      new PlaneGeometry(depth, height).rotateY(Math.PI / 2).translate(x - width / 2 - 0.02, y, z),
      colour,
      power,
    );
  }
  // The disc covers y 4.40 to 5.12, which fits between the amber stripe, ending near 4.33, and the
  // aqua one, starting near 5.14.
  addMark(set, 0.36, [3.1, middle + 0.06, front + 0.03]);
  set.glow(lettering('URUTAU', 0.6, [5.3, middle + 0.06, front + 0.03], 1.35), 0xffffff, 1.3);
  set.glow(lettering('ABERTO 24 HORAS', 0.26, [10.4, middle + 0.06, front + 0.03]), PAINT.amber, 1.1);
  set.glints.push({ at: [6, middle, front], colour: LIGHT.aqua, power: 0.1, widthM: 3 });

  // Six across and three deep make 18 lamps. The islands' columns, at x 2.9, 8.2 and 13.5, fall
  // between the lamp rows at 2 and 4.5, 6.95 and 9.45, 11.9 and 14.4, so no lamp ends up inside a
  // column.
  const lampXs = [-6.2, -3.7, -1.25, 1.25, 3.7, 6.2].map((along) => x + along);
  const lampZs = [z - 2.6, z, z + 2.7];
  const lamps = lampXs.flatMap((lampX) => lampZs.map((lampZ) => new Vector3(lampX, ceiling, lampZ)));
  // Turned to face down, and divided into cells of about 0.4 by 0.5 m so that the pools of light
  // show. It needs its own shade: the lamps hang below it, and a lamp with a focus gives no direct
  // light to a point above itself. Right at a lamp the shade is about 0.2.
  const soffit = new PlaneGeometry(width, depth, 36, 16).rotateX(Math.PI / 2).translate(x, ceiling, z);
  set.shaded(soffit, (at) =>
    tint(LIGHT.led, 0.035 + lamps.reduce((sum, lamp) => sum + 0.17 * Math.exp(-1.3 * lamp.distanceToSquared(at)), 0)),
  );
  for (const lamp of lamps) {
    set.glow(box([0.8, 0.06, 0.6], [lamp.x, ceiling - 0.04, lamp.z]), LIGHT.led, 2.6);
    // The fixture above is only a bright box; this entry does the lighting. It hangs lower than
    // the fixture and below the tops of the columns, which therefore cast shadows.
    set.lamps.push({ at: [lamp.x, ceiling - 0.2, lamp.z], colour: LIGHT.led, power: 4.2, focus: 0.8 });
  }
  // One glint for each row going back, not for each of the 18 lamps: the ground adds up all glints
  // at every one of its vertices.
  for (const lampX of lampXs)
    set.glints.push({ at: [lampX, ceiling, z + 2], colour: LIGHT.led, power: 0.1, widthM: 0.6 });
}

function addPump(set: BakedSet, x: number, z: number, number: number): void {
  // The body's front is at z + 0.25, so flat parts here lie 0.02 before it. The header is deeper,
  // to z + 0.3, and its strip and number need the further 0.04.
  const face = z + 0.27;
  set.block([0.95, 0.95, 0.5], [x, 0.65, z], PAINT.brand);
  set.block([0.95, 0.8, 0.5], [x, 1.53, z], PAINT.white);
  set.solid(box([1.08, 0.34, 0.6], [x, 2.1, z]), PAINT.deep);
  set.glow(card(1.08, 0.05, [x, 1.95, face + 0.04]), PAINT.amber, 1.8);
  set.glow(lettering(`${number}`, 0.2, [x, 2.13, face + 0.04]), 0xffffff, 1.4);
  set.solid(card(0.72, 0.44, [x, 1.62, face]), PAINT.black);
  // The limit of 1.6 lies between the two rows and picks their colours, so a row moved across it
  // changes colour.
  for (const y of [1.73, 1.54]) set.glow(card(0.56, 0.12, [x, y, face + 0.02]), y > 1.6 ? 0x9dffd8 : PAINT.amber, 0.9);
  FUELS.forEach(({ colour }, index) => {
    const nozzleX = x + 0.29 * (index - 1);
    set.glow(card(0.2, 0.08, [nozzleX, 1.28, face]), colour, 0.7);
    set.solid(box([0.08, 0.26, 0.12], [nozzleX, 1.04, face + 0.04]), colour);
  });
  for (const side of [-1, 1]) {
    // Distance out from the pump's middle, and height. The hose starts just outside the body,
    // whose half width is 0.475, sags to 0.42 and comes up again to 1.1, level with the nozzles.
    const bends = [
      [0.5, 2],
      [0.68, 1.5],
      [0.7, 0.6],
      [0.58, 0.42],
      [0.5, 1.1],
    ];
    const hose = new CatmullRomCurve3(bends.map(([out, y]) => new Vector3(x + side * out, y, z + 0.15)));
    set.solid(new TubeGeometry(hose, 10, 0.025, 4), PAINT.black);
  }
}

function addIsland(set: BakedSet, x: number, index: number): void {
  const { z } = ISLANDS;
  set.block([4, 0.18, 1.2], [x, 0.09, z], PAINT.concrete);
  // Ten stripes of 0.4 cover the kerb's 4 m exactly, with centres from −1.8 to 1.8.
  for (let stripe = 0; stripe < 10; stripe++) {
    set.solid(card(0.4, 0.18, [x - 1.8 + 0.4 * stripe, 0.09, z + 0.61]), stripe % 2 ? PAINT.black : PAINT.amber);
  }
  set.block([0.46, CANOPY.ceiling, 0.46], [x, CANOPY.ceiling / 2, z], 0xaab0b2);
  // `solid` registers no blocker, and this sleeve needs none, as the column inside it already
  // casts the shadow.
  set.solid(box([0.52, 1.1, 0.52], [x, 0.7, z]), PAINT.brand);
  set.glow(card(0.06, 1.7, [x, 3.2, z + 0.25]), LIGHT.aqua, 1.7);
  set.solid(post(0.08, 0.45, [x, 1.35, z + 0.33]), PAINT.red, 'hi_detalhes');
  for (const side of [-1, 1]) {
    // Numbers run from left to right: island 0 has pumps 1 and 2, and island 2 has 2 × 2 + 1 = 5
    // and 6.
    addPump(set, x + side * 1.1, z, 2 * index + (side < 0 ? 1 : 2));
    set.solid(post(0.06, 0.85, [x + side * 1.9, 0.18, z + 0.4]), PAINT.amber);
  }
  // The attendant's watering can and squeegee bucket.
  set.solid(post(0.14, 0.32, [x - 0.35, 0.18, z + 0.42]), 0x2d62c9, 'hi_detalhes');
  set.solid(post(0.12, 0.26, [x + 0.35, 0.18, z + 0.42]), PAINT.black, 'hi_detalhes');
}

function addTotem(set: BakedSet): void {
  const { x, z, width, height } = TOTEM;
  const face = z + 0.22;
  set.block([width + 0.7, 0.4, 1.1], [x, 0.2, z], PAINT.concrete);
  set.block([width, height, 0.4], [x, height / 2, z], PAINT.brand);
  set.shaded(card(width - 0.12, 1.3, [x, height - 0.71, face]), (at) =>
    tint(PAINT.brand, at.y > height - 0.5 ? 0.4 : 0.9),
  );
  addMark(set, 0.38, [x, height - 0.53, face + 0.02]);
  set.glow(lettering('URUTAU', 0.23, [x, height - 1.13, face + 0.02], 1.25), 0xffffff, 1.4);
  FUELS.forEach(({ name, price, colour }, row) => {
    // The rows are centred at 2.33, 1.75 and 1.17. A step of 0.58 against cards of 0.53 leaves
    // 0.05 of the brand's colour between them. A fourth fuel would run into the concrete foot.
    const y = height - 1.72 - 0.58 * row;
    set.solid(card(width - 0.12, 0.53, [x, y, face]), PAINT.black);
    set.glow(card(0.07, 0.53, [x - width / 2 + 0.1, y, face + 0.02]), colour, 1);
    set.glow(lettering(name, 0.115, [x - 0.3, y, face + 0.02]), 0xffffff, 0.8);
    set.glow(lettering(price, 0.27, [x + 0.36, y, face + 0.02]), PAINT.amber, 1.6);
  });
  for (const side of [-1, 1])
    set.glow(card(0.035, height - 0.4, [x + (side * width) / 2, height / 2 + 0.2, face]), LIGHT.aqua, 1.6);
  set.lamps.push({ at: [x, 1.6, z + 1.2], colour: PAINT.amber, power: 3 });
  set.glints.push({ at: [x, 2.4, z], colour: PAINT.amber, power: 0.24, widthM: 0.8 });
}

/**
 * Nothing is lit here: the shades run in `bake`, after all lamps are known. So the car's lamp,
 * pushed last, still reaches the pumps added before it.
 */
export function addStation(set: BakedSet): void {
  addCanopy(set);
  ISLANDS.xs.forEach((x, index) => {
    addIsland(set, x, index);
  });
  addTotem(set);
  // The light that the game hangs over the car.
  set.lamps.push({ at: [CAR.x, 4.4, CAR.z], colour: LIGHT.led, power: 20, focus: 4 });
}
