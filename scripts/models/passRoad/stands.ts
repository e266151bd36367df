// What stands at every level: the billboard of the premium cell, the panel of the free one and the marker post. Their
// faces are 3.8 by 4.4 around the origin, and the game stretches them to the cells.
import { IcosahedronGeometry, PlaneGeometry } from 'three';
import { finish, LAMP, Model } from '../bench/Model';
import { block, plainBox, rod, SIDES } from '../bench/shapes';

const FACE = { width: 3.8, height: 4.4 } as const;
/** The game lays a glow over each floodlight: these are its places. */
const FLOODLIGHT = { x: 0.27 * FACE.width, y: 2.62, z: 0.7 } as const;

const RIM = 0.2;
const DIM = { colour: 0x3a3a3a };

const STEEL = finish(0x2e2f38, 'iron');
const DARK = finish(0x121217, 'iron');
const WHITE = finish(0xe8e4da, 'paint');

function frame(model: Model, bar: number, depth: number): void {
  const [x, y] = [(FACE.width + bar) / 2, (FACE.height + bar) / 2];
  for (const side of SIDES) {
    model.add(block([bar, FACE.height + 2 * bar, depth], [side * x, 0, 0], 0.02), STEEL);
    model.add(block([FACE.width, bar, depth], [0, side * y, 0], 0.02), STEEL);
  }
  model.add(plainBox([FACE.width, FACE.height, 0.04], [0, 0, -0.08]), DARK);
}

/** Behind the page's cell only the rim of the light is seen, so the rest may be dim and leave the night dark. */
function addFace(model: Model): void {
  const [width, height] = [FACE.width - 2 * RIM, FACE.height - 2 * RIM];
  model.add(new PlaneGeometry(width, height), DIM);
  for (const side of SIDES) {
    model.add(new PlaneGeometry(RIM, FACE.height), LAMP, [(side * (FACE.width - RIM)) / 2, 0, 0]);
    model.add(new PlaneGeometry(width, RIM), LAMP, [0, (side * (FACE.height - RIM)) / 2, 0]);
  }
}

export function billboard(): Model {
  const model = new Model('outdoor');
  const surround = model.fixedPart('outdoor_moldura');
  frame(surround, 0.13, 0.24);
  for (const side of SIDES) {
    const { x, y, z } = FLOODLIGHT;
    surround.add(rod([side * x, FACE.height / 2, 0], [side * x, y, z], 0.03, 5), DARK);
    surround.add(block([0.5, 0.1, 0.2], [side * x, y + 0.03, z], 0.02), STEEL);
  }
  addFace(model.fixedPart('outdoor_luz'));
  const legs = model.fixedPart('outdoor_pernas');
  for (const side of SIDES) legs.add(plainBox([0.2, 1.2, 0.2], [side * 1.2, -0.4, -0.14]), STEEL);
  return model;
}

export function panel(): Model {
  const model = new Model('painel');
  frame(model.fixedPart('painel_moldura'), 0.09, 0.16);
  addFace(model.fixedPart('painel_luz'));
  return model;
}

export function markerPost(): Model {
  const model = new Model('marco');
  const post = model.fixedPart('marco_poste');
  post.add(block([0.17, 1, 0.1], [0, 0.5, 0], 0.02), WHITE);
  post.add(plainBox([0.18, 0.16, 0.11], [0, 0.6, 0]), DARK);
  model.fixedPart('marco_olho').add(plainBox([0.13, 0.11, 0.03], [0, 0.84, 0.065]), LAMP);
  return model;
}

/** Its seas are the facets in the darker shade. */
export function moon(): Model {
  const colours = [0xffffff, 0xf2f0f4, 0xffffff, 0xd9d5e0, 0xf6f4f8];
  return new Model('lua').add(new IcosahedronGeometry(1.15, 3), { colour: colours });
}
