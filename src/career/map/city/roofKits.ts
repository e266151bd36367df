/** What stands on the roofs: air conditioning, water tanks, solar panels, antennas and helipads. */
import { BoxGeometry, CylinderGeometry, SphereGeometry, TorusGeometry } from 'three';
import { scaleColour } from '@/base/cssColor';
import { drawWithin } from '@/base/seededGenerators';
import type { CityDraft } from './cityGrid';

/** Shops, flats, and towers. */
export type RoofKit = 'baixo' | 'residencial' | 'torre';

/**
 * `y` is the height of the roof's surface: whatever is put on it counts its own heights from
 * there.
 */
interface Roof {
  readonly x: number;
  readonly y: number;
  readonly z: number;
  readonly w: number;
  readonly d: number;
  readonly ry: number;
  /** The colour of the walls below. */
  readonly col: number;
}

const COOLERS = { count: [1, 4], reach: 0.3, body: 0x7a7e85, fan: 0x2a2c30 } as const;
const PLANT = { reach: 0.2, lighter: 1.15 } as const;
const SOLAR = { chance: 0.45, leastW: 7, leastD: 6, columns: 3, rows: 2, tilt: 0.45, colour: 0x1b2a4a } as const;
const STAIRS = { reach: 0.15, lighter: 1.1 } as const;
const TANK = { body: 0x8d939b, lid: 0x6a7078, sides: 10 } as const;
const MACHINES = { share: 0.4, h: 2.6, colour: 0x2e3036 } as const;
const ANTENNA = { chance: 0.7, height: [6, 14], colour: 0x9aa0a8, beacon: 0xff2a2a } as const;
/**
 * These heights build on `MACHINES.h`. The deck is 0.1 thick around 2.65, so it rests on the box's
 * top at 2.6. The mark's underside at 2.71 clears the deck's top at 2.70, which keeps the two from
 * flickering. Change them together.
 */
const HELIPAD = { share: 0.42, y: 2.65, mark: { share: 0.22, y: 2.72 }, sides: 24 } as const;
const HELIPAD_COLOURS = { deck: 0x3b3e45, mark: 0xe8e4d8, ring: 0x6fff9a } as const;

/**
 * The kits draw from the city's one random sequence, so one more draw here, or another order,
 * changes what is drawn after it. At low detail nothing is drawn at all.
 */
export function addRoofKit(city: CityDraft, kit: RoofKit, roof: Roof): void {
  if (city.o.low) return;
  addCoolers(city, roof);
  if (kit === 'baixo') addShopRoof(city, roof);
  else if (kit === 'residencial') addFlatsRoof(city, roof);
  else addTowerRoof(city, roof);
}

/** A random place on the roof, up to this share of its size from the middle. */
function placeWithin({ o: { rnd } }: CityDraft, { w, d }: Roof, reach: number): readonly [x: number, z: number] {
  // The reach bounds the middle of a thing, not its edge: on a roof 10 m wide, 0.3 gives -3 to 3
  // m.
  return [drawWithin(rnd, [-reach, reach]) * w, drawWithin(rnd, [-reach, reach]) * d];
}

function addCoolers(city: CityDraft, roof: Roof): void {
  // Rounded down, so a draw of 3.9 gives three coolers.
  const count = Math.floor(drawWithin(city.o.rnd, COOLERS.count));
  for (let i = 0; i < count; i++) {
    const [dx, dz] = placeWithin(city, roof, COOLERS.reach);
    city.pecas.boxAt(roof, { size: [1.2, 0.8, 0.9], colour: COOLERS.body, middle: [dx, 0.4, dz] });
    // The fan is 0.04 thick around 0.82, so it lies right on top of the 0.8 m body.
    city.pecas.boxAt(roof, { size: [0.9, 0.04, 0.7], colour: COOLERS.fan, middle: [dx, 0.82, dz] });
  }
}

function addShopRoof(city: CityDraft, roof: Roof): void {
  const { w, d, col } = roof;
  const [dx, dz] = placeWithin(city, roof, PLANT.reach);
  city.pecas.boxAt(roof, { size: [2.2, 2.4, 2.4], colour: scaleColour(col, PLANT.lighter), middle: [dx, 1.2, dz] });
  // The chance comes first, so a roof that is too small uses up the same random number as a large
  // one.
  if (city.o.rnd() >= SOLAR.chance || w <= SOLAR.leastW || d <= SOLAR.leastD) return;
  for (let row = 0; row < SOLAR.rows; row++) {
    for (let column = 0; column < SOLAR.columns; column++) {
      // Tilted before it is moved, so that each panel turns about its own middle and not about the
      // roof's.
      const panel = new BoxGeometry(1.7, 0.06, 1.1).rotateX(SOLAR.tilt);
      // A roof 8 m wide gets its columns at -2, -0.1 and 1.8 m. Steps of 1.9 leave 0.2 m between
      // panels that are 1.7 wide.
      panel.translate(-0.25 * w + 1.9 * column, 0.55, -0.2 * d + 2.2 * row);
      city.luzes.add(panel, SOLAR.colour, roof);
    }
  }
}

function addFlatsRoof(city: CityDraft, roof: Roof): void {
  const { w, d, col } = roof;
  const [dx, dz] = placeWithin(city, roof, STAIRS.reach);
  // At most 0.4 of the roof, and its middle at most 0.15 away, so the stairs reach 0.35 from the
  // middle and stay inside the edge at 0.5.
  const [stairsW, stairsD] = [Math.min(4, 0.4 * w), Math.min(3.5, 0.4 * d)];
  const colour = scaleColour(col, STAIRS.lighter);
  city.pecas.boxAt(roof, { size: [stairsW, 2.4, stairsD], colour, middle: [dx, 1.2, dz] });
  // The tank stands on the stairs, from 2.4 to 4 m, and so shares their random place.
  city.pecas.add(new CylinderGeometry(1, 1, 1.6, TANK.sides).translate(dx, 3.2, dz), TANK.body, roof);
  city.pecas.add(new CylinderGeometry(1.05, 1.05, 0.12, TANK.sides).translate(dx, 4.05, dz), TANK.lid, roof);
}

function addTowerRoof(city: CityDraft, roof: Roof): void {
  const { x, y, z, w, d } = roof;
  const { rnd } = city.o;
  const { share, h, colour } = MACHINES;
  city.pecas.boxAt(roof, { size: [share * w, h, share * d], colour, middle: [0, h / 2, 0] });
  if (rnd() >= ANTENNA.chance) {
    addHelipad(city, roof);
    return;
  }
  const height = drawWithin(rnd, ANTENNA.height);
  // The antenna stands at the roof's middle, so it needs no turn. One of 10 m has its middle at
  // `y` + 7.6 and its beacon at `y` + 12.6.
  const foot = y + h;
  city.pecas.add(new CylinderGeometry(0.06, 0.12, height, 5), ANTENNA.colour, { x, y: foot + height / 2, z });
  city.luzes.add(new SphereGeometry(0.28, 6, 4), ANTENNA.beacon, { x, y: foot + height, z });
}

function addHelipad({ pecas, luzes }: CityDraft, { x, y, z, w, d, ry }: Roof): void {
  // The shorter side decides, so the round deck fits any roof: 20 by 15 m gives a radius of 6.3
  // and bars of 3.3.
  const size = Math.min(w, d);
  const radius = HELIPAD.share * size;
  const bar = HELIPAD.mark.share * size;
  const deck = new CylinderGeometry(radius, radius, 0.1, HELIPAD.sides);
  pecas.add(deck, HELIPAD_COLOURS.deck, { x, y: y + HELIPAD.y, z });
  const mark = { x, y: y + HELIPAD.mark.y, z, ry };
  const colour = HELIPAD_COLOURS.mark;
  // The two long bars stand 0.7 of their length apart, which is just how long the crossbar is, so
  // the three join into an H.
  for (const side of [-1, 1]) luzes.boxAt(mark, { size: [0.25, 0.02, bar], colour, middle: [side * 0.35 * bar, 0, 0] });
  luzes.boxAt(mark, { size: [0.7 * bar, 0.02, 0.25], colour });
  // A torus is made standing up, so it is laid flat here, just inside the deck's rim.
  const ring = new TorusGeometry(0.95 * radius, 0.06, 4, HELIPAD.sides).rotateX(Math.PI / 2);
  luzes.add(ring, HELIPAD_COLOURS.ring, { ...mark, ry: 0 });
}
