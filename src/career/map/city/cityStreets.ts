/** The streets between the blocks: their paint, the cars at their kerbs, their lamps and traffic lights. */
import { CircleGeometry } from 'three';
import { drawSign, drawWithin } from '@/base/seededGenerators';
import type { PieceBox } from '@/career/map/meshes/meshBuilders';
import { type CityDraft, HEIGHTS, type Land, layFlat, parkCar, type Side, STREET } from './cityGrid';

export interface CrossStreet {
  /**
   * The depth of its centre line.
   */
  readonly z: number;
  /** The spot that it belongs to. */
  readonly i: number;
  readonly sides: readonly Side[];
}

const PAINT = { white: 0xd9d6cf, yellow: 0xd8b24a } as const;
/**
 * `offJunctions` is measured from the dash's middle. With a dash of 2 m this leaves half a metre
 * or more to the edge of a street that is 3 m to each side: the dash from 34.92 is dropped near
 * the street at 38, the one from 30.92 stays.
 */
const DASH = { length: 2, width: 0.14, pitch: 4, from: 10.92, to: 180, offJunctions: 4.5 } as const;
/** The stripes of a crossing run along the street that is crossed. */
const ZEBRA = { stripes: 7, pitch: 0.78, width: 0.42, from: 0.35 } as const;
const MAIN_ZEBRA = { stripes: 9, pitch: 0.82, width: 0.44, length: 2.6, beside: 5.6, y: 0.05 } as const;
/** Where the cross street meets the road. */
const ROAD_END = { zebra: [4.82, 7.22], stopLine: [7.72, 8.07], stopLineGap: 0.25 } as const;
/**
 * The stripes reach from 3.4 to 5.8 m off the cross street's centre, so they begin just outside
 * its half width of 3.
 */
const JUNCTION_ZEBRA = { beside: 4.6, length: 2.4 } as const;

const CROSS_CARS = { from: 12.92, to: 94, step: [5.6, 8.1], offJunctions: 6, empty: 0.42, emptyOnLow: 0.65 } as const;
/** Only in the streets that are near enough to be seen well. */
const PARALLEL_CARS = { streets: 2, step: [5.4, 7.4], empty: 0.45, emptyOnLow: 0.7 } as const;
/**
 * Keeps the paint and cars of a spot off the cross streets. With spots of 26 m the zebras of the
 * junctions end 7.2 m from the spot's middle.
 */
const PARALLEL_HALF_M = 5.5;

/**
 * The lamps stand half a metre outside the street, on the pavement, at distances that fall inside
 * the first three columns and not on a parallel street.
 */
const LAMPS = { at: [15.92, 30, 52, 80], kerb: 3.5, c: 0xffc477, pool: { at: 1.4, s: 7, c: 0xffb35c } } as const;

function paint({ o, pintura }: CityDraft, land: Land, colour: number, y: number = HEIGHTS.streetPaint): void {
  layFlat(o, pintura, land, y, colour);
}

/**
 * Marks, parks and lights the street on each given side, then lays the zebra over the main road
 * itself. Parking and lamps draw from the same generator, so the order of the calls decides what
 * each gets.
 */
export function addCrossStreet(city: CityDraft, { z, i, sides }: CrossStreet): void {
  for (const side of sides) {
    markCrossStreet(city, z, side);
    parkAcross(city, z, side);
    lightCrossStreet(city, z, side);
    addTrafficLight(city, z, side);
  }
  // Only spots with an even index get a zebra over the main road.
  if (i % 2 !== 0) return;
  const { stripes, pitch, width, length, beside, y } = MAIN_ZEBRA;
  const middle = z + beside;
  for (let stripe = 0; stripe < stripes; stripe++) {
    // Centres the stripes on the road: the first covers -3.5 to -3.06, the fifth -0.22 to 0.22,
    // the last ends at 3.5. Negative distances on side 1 reach over to the left half, so one side
    // is enough.
    const at = (stripe - (stripes - 1) / 2) * pitch;
    const d = [at - width / 2, at + width / 2] as const;
    paint(city, { side: 1, z: [middle + length / 2, middle - length / 2], d }, PAINT.white, y);
  }
}

function markCrossStreet(city: CityDraft, z: number, side: Side): void {
  const nearJunction = (d: number) => STREET.parallel.some((street) => Math.abs(d - street) < DASH.offJunctions);
  const line = [z + DASH.width / 2, z - DASH.width / 2] as const;
  for (let d = DASH.from; d + DASH.length <= DASH.to; d += DASH.pitch) {
    if (!nearJunction(d + DASH.length / 2)) paint(city, { side, z: line, d: [d, d + DASH.length] }, PAINT.yellow);
  }
  // The offset of a stripe's lower edge from the street's centre. The first starts at -2.65 and
  // the last ends at 2.45, within the street's 3 m. The junctions below use it too, because the
  // parallel streets are as wide.
  const stripe = (k: number) => -STREET.half + ZEBRA.from + k * ZEBRA.pitch;
  for (let k = 0; k < ZEBRA.stripes; k++) {
    const far = z + stripe(k);
    paint(city, { side, z: [far + ZEBRA.width, far], d: ROAD_END.zebra }, PAINT.white);
  }
  const half = STREET.half - ROAD_END.stopLineGap;
  // Covers one half of the street, up to 0.25 m from its edge: for a street at 13 it runs from
  // 15.75 to 13 on the right, and from 13 to 10.25 on the left.
  paint(city, { side, z: side > 0 ? [z + half, z] : [z, z - half], d: ROAD_END.stopLine }, PAINT.white);

  for (const street of STREET.parallel) {
    for (const end of [-1, 1]) {
      const middle = z + end * JUNCTION_ZEBRA.beside;
      const length = [middle + JUNCTION_ZEBRA.length / 2, middle - JUNCTION_ZEBRA.length / 2] as const;
      for (let k = 0; k < ZEBRA.stripes; k++) {
        const d = street + stripe(k);
        paint(city, { side, z: length, d: [d, d + ZEBRA.width] }, PAINT.white);
      }
    }
  }
}

function parkAcross(city: CityDraft, z: number, side: Side): void {
  const { o } = city;
  const { from, to, step, offJunctions } = CROSS_CARS;
  const empty = o.low ? CROSS_CARS.emptyOnLow : CROSS_CARS.empty;
  for (const kerb of [1, -1]) {
    const at = z + kerb * STREET.kerbCars;
    for (let d = from; d < to; d += drawWithin(o.rnd, step)) {
      // Near a junction the test ends before the second draw, so only the step is drawn there.
      // Around the street at 38 no car has its middle between 32 and 44.
      if (STREET.parallel.some((street) => Math.abs(d - street) < offJunctions) || o.rnd() < empty) continue;
      // Cars at opposite kerbs face opposite ways, and `side` mirrors this for the other side of
      // the road.
      parkCar(city, o.offX(at, side, d), at, (-kerb * side * Math.PI) / 2);
    }
  }
}

function lightCrossStreet({ o, postes, pocas }: CityDraft, z: number, side: Side): void {
  const { kerb, c, pool } = LAMPS;
  for (const d of LAMPS.at) {
    // Picks one of the two kerbs for the lamp. Its pool lies on the same side, nearer to the
    // street's centre. The pool takes no draw, so leaving it out on a weak device does not shift
    // the sequence.
    const end = drawSign(o.rnd);
    const lampZ = z + end * kerb;
    postes.push({ x: o.offX(lampZ, side, d), z: lampZ, ry: (-end * Math.PI) / 2, c });
    const poolZ = z + end * pool.at;
    if (!o.low) pocas.push({ x: o.offX(poolZ, side, d), z: poolZ, s: pool.s, c: pool.c });
  }
}

/** What one spot has of the streets that run along with the road. */
export function addParallelStreets(city: CityDraft, middle: number, side: Side): void {
  const { o } = city;
  const [near, far] = [middle + PARALLEL_HALF_M, middle - PARALLEL_HALF_M];
  const empty = o.low ? PARALLEL_CARS.emptyOnLow : PARALLEL_CARS.empty;
  for (const [column, street] of STREET.parallel.entries()) {
    const line = [street - DASH.width / 2, street + DASH.width / 2] as const;
    // A spot at 0 gets dashes from -5.5, -1.5 and 2.5; the next would start at 6.5, past the limit
    // of 4.5.
    for (let z = far; z < near - 1; z += DASH.pitch) {
      paint(city, { side, z: [z + DASH.length, z], d: line }, PAINT.yellow);
    }
    if (column >= PARALLEL_CARS.streets) continue;
    for (const kerb of [1, -1]) {
      // `side` appears here and again in `offX`, so kerb 1 is the one with the greater x on both
      // sides of the road. Its cars take the road's heading, those at the other kerb are turned by
      // half a turn.
      const d = street + kerb * side * STREET.kerbCars;
      for (let z = far; z < near; z += drawWithin(o.rnd, PARALLEL_CARS.step)) {
        if (o.rnd() < empty) continue;
        parkCar(city, o.offX(z, side, d), z, o.ang(z) + (kerb > 0 ? 0 : Math.PI));
      }
    }
  }
}

const TRAFFIC_LIGHT = {
  beyond: 3.9,
  at: 4.52,
  pole: { w: 0.16, h: 5.6 },
  arm: { length: 3.4, y: 5.56, w: 0.12 },
  steel: 0x2b2e33,
  head: { at: 3, w: 0.34, h: 0.95, d: 0.3, colour: 0x16171a },
  plate: { w: 0.5, h: 1.1, d: 0.04, colour: 0x101114 },
  /** Only the green lamp is on. */
  lamps: { radius: 0.1, apart: 0.29, colours: [0x3a0d0d, 0x3a2a0a, 0x3dff8a] },
} as const;

/**
 * Builds the light in a frame that stands at the pole's foot and is turned to the road's heading.
 * For a road toward negative z that is about half a turn, so local x points to the scene's left,
 * and `side` times a length leads from the pole back over the road.
 */
function addTrafficLight({ o, pecas, luzes }: CityDraft, street: number, side: Side): void {
  const { beyond, at, pole, arm, steel, head, plate, lamps } = TRAFFIC_LIGHT;
  const z = street + beyond;
  const foot = { x: o.offX(z, side, at), z, ry: o.ang(z) };
  const headX = side * head.at;
  const boxes: readonly PieceBox[] = [
    { size: [pole.w, pole.h, pole.w], colour: steel, middle: [0, HEIGHTS.kerb + pole.h / 2, 0] },
    { size: [arm.length, arm.w, arm.w], colour: steel, middle: [(side * arm.length) / 2, arm.y, 0] },
    { size: [head.w, head.h, head.d], colour: head.colour, middle: [headX, arm.y, 0] },
    { size: [plate.w, plate.h, plate.d], colour: plate.colour, middle: [headX, arm.y, (head.d + plate.d) / 2] },
  ];
  for (const box of boxes) pecas.boxAt(foot, box);
  // The model's front, toward those who drive up to it, is at its negative z.
  const front = -head.d / 2 - 0.01;
  for (const [i, colour] of lamps.colours.entries()) {
    // A circle faces positive z when made, so it is turned to look out of the front, 1 cm before
    // the head. The index puts the first colour on top, 0.29 m above the middle, and the last
    // below.
    const lamp = new CircleGeometry(lamps.radius, 8).rotateY(Math.PI);
    luzes.add(lamp.translate(headX, arm.y + (1 - i) * lamps.apart, front), colour, foot);
  }
}
