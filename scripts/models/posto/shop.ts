// The buildings behind the pumps: the all-night shop with its lit shelves, and the tyre mender's shed.
import { CylinderGeometry, PlaneGeometry, TorusGeometry } from 'three';
import { seededRandom } from '@/base/seededGenerators';
import { lettering } from '../bench/lettering';
import { type BakedSet, box, LIGHT, PAINT, tint } from './BakedSet';
import { card, post } from './station';

/**
 * The front stands at z −23 and the body reaches back to −29; the side walls are at x 2.5 and
 * 17.5. Things on the front are placed at `front` plus a few centimetres, so that they do not
 * share a plane with the wall.
 */
const SHOP = { x: 10, front: -23, width: 15, depth: 6, height: 4.1 } as const;
/**
 * Eight bays of 1.7 m run from x 3.2 to 16.8 and leave 0.7 m of wall at either end. A change to
 * the bays must still fit the shop's width.
 */
const GLASS = { left: 3.2, bayM: 1.7, bays: 8, sill: 0.45, head: 2.75, doorBay: 3 } as const;
const SHED = { x: -5.4, front: -22, width: 5.4, height: 3.3 } as const;
const GOODS = [0xe23b2e, 0xffc12e, 0x2f8fe0, 0x3cb85a, 0xf2f0e6, 0xf07a22, 0x7a3fc0];

/** The room is a lit picture right behind the glass; from the forecourt nobody can tell. */
function addWindowBay(set: BakedSet, bay: number, random: () => number): void {
  const { bayM, sill, head } = GLASS;
  const x = GLASS.left + bayM * (bay + 0.5);
  const z = SHOP.front + 0.03;
  const isDoor = bay === GLASS.doorBay;
  // Bays 1 and 5; the door in bay 3 is never one of them.
  const isFridge = bay % 4 === 1;
  const foot = isDoor ? 0.15 : sill;
  // The three divisions in height give the squared ramp below some vertices to bend at. That shade
  // ignores the lamps: it is 0.76 at the head and about 0.16 at the sill.
  const room = new PlaneGeometry(bayM, head - foot, 1, 3).translate(x, (head + foot) / 2, z);
  set.shaded(room, (at) => tint(isFridge ? LIGHT.led : 0xffb866, 0.14 + 0.62 * (at.y / head) ** 2));
  set.glow(card(1.1, 0.05, [x, head - 0.2, z + 0.02]), LIGHT.warm, 3);
  set.solid(box([0.08, head, 0.1], [x - bayM / 2, head / 2, z + 0.05]), PAINT.black);
  if (isDoor) {
    set.solid(box([0.06, head, 0.1], [x, head / 2, z + 0.05]), PAINT.black);
    set.glow(lettering('24h', 0.3, [x + 0.42, 1.9, z + 0.04]), LIGHT.pink, 2.6);
    return;
  }
  for (const shelfY of [0.85, 1.3, 1.75]) {
    set.shaded(card(bayM - 0.2, 0.05, [x, shelfY, z + 0.02]), () => tint(0x2a1a10));
    for (let slot = 0; slot < 7; slot++) {
      // At most 0.31 high and raised by 0.03, so it ends below the next shelf, 0.45 up.
      const height = 0.16 + 0.15 * random();
      // Drawn here and not in the shade, which runs once for each vertex during the bake and would
      // give the corners of one article different colours.
      const colour = tint(GOODS[Math.floor(random() * GOODS.length)], 0.2 + 0.3 * random());
      set.shaded(card(0.16, height, [x + 0.21 * (slot - 3), shelfY + 0.03 + height / 2, z + 0.02]), () => colour);
    }
  }
}

function addShopfront(set: BakedSet): void {
  const { x, front, width, depth, height } = SHOP;
  const random = seededRandom(24);
  set.block([width, height, depth], [x, height / 2, front - depth / 2], 0xb9ab94);
  set.block([width + 1, 0.15, 1.8], [x, 0.075, front + 0.9], PAINT.concrete);
  set.solid(box([width + 0.3, 0.95, 0.5], [x, 3.35, front + 0.25]), PAINT.deep);
  set.glow(card(width + 0.3, 0.05, [x, 2.9, front + 0.52]), PAINT.amber, 1.5);
  set.glow(lettering('CONVENIÊNCIA', 0.46, [7.6, 3.4, front + 0.53]), LIGHT.warm, 1.8);
  set.glow(lettering('PÃO DE QUEIJO', 0.4, [14.3, 3.4, front + 0.53]), LIGHT.pink, 2.4);
  for (let bay = 0; bay < GLASS.bays; bay++) addWindowBay(set, bay, random);
  // Glowing shapes light nothing around them. These lamps throw the shop's light outside, and the
  // glints put it into the wet ground.
  for (const lampX of [4.5, 8, 11.5, 15]) {
    set.lamps.push({ at: [lampX, 2.2, front + 1.3], colour: LIGHT.warm, power: 5 });
    set.glints.push({ at: [lampX, 2, front], colour: 0xffb866, power: 0.12, widthM: 1.3 });
  }
  // The blue water tank that every roof has.
  set.solid(new CylinderGeometry(0.95, 0.75, 1, 12).translate(3.8, height + 0.5, front - 2), 0x2d62c9);
  for (let bottle = 0; bottle < 4; bottle++) {
    set.solid(post(0.17, 0.5, [2.6 + 0.38 * bottle, 0.15, front + 0.9]), 0x3f7fd0, 'hi_detalhes');
  }
}

function addShed(set: BakedSet): void {
  const { x, front, width, height } = SHED;
  set.block([width, height, 4], [x, height / 2, front - 2], 0xc9b58c);
  set.solid(box([width + 0.6, 0.1, 5.2], [x, height + 0.05, front - 1.8]), PAINT.steel);
  // Slats of 0.19 at steps of 0.22 leave gaps of 0.03, and the top one ends near 2.2, below the
  // lettering.
  for (let slat = 0; slat < 10; slat++) {
    set.solid(card(2.4, 0.19, [x + 1, 0.12 + 0.22 * slat, front + 0.03]), 0x41627a);
  }
  set.solid(lettering('BORRACHARIA', 0.42, [x + 0.6, 2.68, front + 0.03]), 0x8c150e);
  set.glow(box([0.16, 0.12, 0.16], [x + 1, height - 0.1, front + 0.7]), LIGHT.sodium, 4);
  set.lamps.push({ at: [x + 1, height - 0.3, front + 1.2], colour: 0xffb060, power: 5 });
  for (const [stackX, tyres] of [
    [-1.9, 5],
    [-1, 3],
    [2.9, 4],
  ]) {
    // A tyre is 0.26 thick but the step is 0.24, so each sinks slightly into the one below and no
    // gap shows.
    for (let tyre = 0; tyre < tyres; tyre++) {
      const shape = new TorusGeometry(0.3, 0.13, 4, 8).rotateX(Math.PI / 2);
      set.solid(shape.translate(x + stackX, 0.12 + 0.24 * tyre, front + 1), 0x2c2c30, 'hi_detalhes');
    }
  }
}

export function addShop(set: BakedSet): void {
  addShopfront(set);
  addShed(set);
}
