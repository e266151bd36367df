/** Plots without houses: car parks, squares with their fountain, and the civic monument of the capital. */
import { CircleGeometry, CylinderGeometry, SphereGeometry } from 'three';
import { drawWithin, pickOne } from '@/base/seededGenerators';
import { type CityDraft, HEIGHTS, type Land, layFlat, layLand, parkCar } from './cityGrid';

const GROUND_PIECE_M = 2;

const CAR_PARK = {
  ground: 0x222327,
  paint: 0xc9c6bf,
  /** Two rows of bays, each so far inside the plot. */
  row: { inside: 0.4, depth: 5 },
  bay: { from: 0.5, pitch: 2.7, width: 2.6, line: 0.1, taken: 0.62 },
  dash: { from: 2, pitch: 6, length: 1.6, width: 0.16, end: 3 },
  lamp: 0xe8f0ff,
  pool: { s: 12, c: 0xd8e6ff },
} as const;

/**
 * `fromPaths` counts from the centre line of a path, so a trunk stands at least 1.7 m from its
 * edge.
 */
const SQUARE = {
  ground: 0x24402a,
  path: { colour: 0x6d685e, half: 0.9 },
  trees: { tries: 7, inside: 1.5, fromPaths: 2.6, scale: [1, 1.4], leaves: [0x2f5d38, 0x3f6e3c] },
  lamp: { at: 3, c: 0xffd08a },
  pool: { s: 8, c: 0x6fb2ff },
} as const;
const FOUNTAIN = { stone: 0x77736b, water: 0x2f6fae, jet: 0x9fd2ff } as const;

/**
 * `rim` is tied to the podium: its top is at 0.16 + 2.2 = 2.36, and the stem of 2.2 m ends at
 * 4.56. Whoever changes the podium's height has to move the rim with it.
 */
const MONUMENT = {
  ground: 0x24402a,
  stone: 0xd8d4ca,
  podium: { h: 2.2, acrossLess: 2, alongLess: 3 },
  bowls: { aside: 0.22, rim: 4.56, sides: 20 },
  towers: { w: 7, d: 3.4, apart: 2.2, most: 46, belowCap: 4, colour: 0x3a3b40, lit: 0.45, roof: 0x323338 },
  bridge: { colour: 0x8e8b84, at: 0.72 },
  pool: { colour: 0x1f4f7a, y: 0.19, aside: 0.42, alongLess: 6 },
} as const;

const middleOf = ([from, to]: readonly [number, number]) => (from + to) / 2;

/**
 * Lays the ground, then two rows of bays with some cars, a dashed line down the aisle and one lamp
 * in the middle.
 */
export function addCarPark(city: CityDraft, plot: Land): void {
  const { o, chao, pintura } = city;
  const { ground, paint, row, bay, dash, lamp, pool } = CAR_PARK;
  const { side, z, d } = plot;
  const [near, far] = z;
  layLand(o, chao, plot, HEIGHTS.plot, ground, GROUND_PIECE_M);
  const mark = (fromZ: number, lengthM: number, across: readonly [number, number]) =>
    layFlat(o, pintura, { side, z: [fromZ + lengthM, fromZ], d: across }, HEIGHTS.plotPaint, paint);

  // Each row lies against one edge. A plot from 43.2 to 60.8 has rows from 43.6 and 55.4, which
  // leaves an aisle of 6.8 m.
  const rows = [d[0] + row.inside, d[1] - row.inside - row.depth];
  for (const [i, inner] of rows.entries()) {
    // The two rows face each other over the aisle.
    const turn = ((i === 0 ? side : -side) * Math.PI) / 2;
    // Only whole bays are marked: a plot 15.6 m long has room for five, which start 0.5 to 11.3 m
    // from its far end. Each draws its line at its start.
    for (let from = far + bay.from; from + bay.width <= near; from += bay.pitch) {
      mark(from, bay.line, [inner, inner + row.depth]);
      const middle = from + bay.pitch / 2;
      // An empty bay takes one draw; a taken one takes the further draws of `parkCar` as well.
      if (o.rnd() < bay.taken) parkCar(city, o.offX(middle, side, inner + row.depth / 2), middle, o.ang(middle) + turn);
    }
  }
  const centre = middleOf(d);
  // In the same plot the dashes start at 2 and 8 m; one at 14 would have only 1.6 m left before
  // the near end.
  for (let from = far + dash.from; near - from > dash.end; from += dash.pitch) {
    mark(from, dash.length, [centre - dash.width / 2, centre + dash.width / 2]);
  }
  const middle = middleOf(z);
  const x = o.offX(middle, side, centre);
  city.postes.push({ x, z: middle, ry: o.ang(middle), c: lamp });
  if (!o.low) city.pocas.push({ x, z: middle, ...pool });
}

export function addSquare(city: CityDraft, plot: Land): void {
  const { o, chao, pintura, pecas, luzes } = city;
  const { ground, path, trees, lamp, pool } = SQUARE;
  const { side, z, d } = plot;
  layLand(o, chao, plot, HEIGHTS.plot, ground, GROUND_PIECE_M);
  const [middle, centre] = [middleOf(z), middleOf(d)];
  const along: Land = { side, z, d: [centre - path.half, centre + path.half] };
  layLand(o, pintura, along, HEIGHTS.plotPaint, path.colour, GROUND_PIECE_M);
  const across: Land = { side, z: [middle + path.half, middle - path.half], d };
  // Both paths have the same height and colour, so their overlap in the middle does not show. This
  // one is only 1.8 m long along the road and needs no cutting.
  layFlat(o, pintura, across, HEIGHTS.plotPaint, path.colour);

  const x = o.offX(middle, side, centre);
  // The fountain is round, so it is placed without a heading.
  const fountain = { x, z: middle };
  pecas.add(new CylinderGeometry(2.2, 2.3, 0.5, 16).translate(0, 0.41, 0), FOUNTAIN.stone, fountain);
  // The basin reaches from 0.16 to 0.66, and the water ends 1 cm above its rim, or the stone would
  // hide it.
  luzes.add(new CylinderGeometry(1.9, 1.9, 0.06, 16).translate(0, 0.64, 0), FOUNTAIN.water, fountain);
  luzes.add(new CylinderGeometry(0.12, 0.2, 1.2, 6).translate(0, 1.06, 0), FOUNTAIN.jet, fountain);
  if (!o.low) {
    city.pocas.push({ x, z: middle, ...pool });
    for (let i = 0; i < trees.tries; i++) {
      // The far end is the smaller depth, so it comes first in the range.
      const treeZ = drawWithin(o.rnd, [z[1] + trees.inside, z[0] - trees.inside]);
      const distance = drawWithin(o.rnd, [d[0] + trees.inside, d[1] - trees.inside]);
      // The smaller of the two distances counts, so a tree must be clear of both paths and ends up
      // in one of the four corners. A rejected try is not repeated, so seven is the most.
      if (Math.min(Math.abs(treeZ - middle), Math.abs(distance - centre)) < trees.fromPaths) continue;
      const [s, c] = [drawWithin(o.rnd, trees.scale), pickOne(o.rnd, trees.leaves)];
      city.arvores.push({ x: o.offX(treeZ, side, distance), z: treeZ, s, c });
    }
  }
  // Moved 3 m both ways from the middle, the lamp clears the fountain, whose radius is 2.3 m, and
  // both paths.
  const lampZ = middle + lamp.at;
  city.postes.push({ x: o.offX(lampZ, side, centre + lamp.at), z: lampZ, ry: o.ang(lampZ), c: lamp.c });
}

/** Two halls under a dome and a bowl, with two joined towers between them and a long pool behind. */
export function addMonument(city: CityDraft, plot: Land): void {
  const { o, chao, pecas, luzes, fachadas } = city;
  const { ground, stone, podium, bowls, towers, bridge, pool } = MONUMENT;
  const { side, z, d } = plot;
  layLand(o, chao, plot, HEIGHTS.plot, ground, GROUND_PIECE_M);
  const [length, depth] = [z[0] - z[1], d[1] - d[0]];
  const middle = middleOf(z);
  const x = o.offX(middle, side, middleOf(d));
  const ry = o.ang(middle);
  // Parts are placed in this turned frame: local x runs across the plot, local z along the road.
  const site = { x, z: middle, ry };
  const base = HEIGHTS.kerb + podium.h;
  pecas.boxAt(site, {
    size: [depth - podium.acrossLess, podium.h, length - podium.alongLess],
    colour: stone,
    middle: [0, HEIGHTS.kerb + podium.h / 2, 0],
  });

  // The heading is about half a turn, so minus `side` points away from the road. The dome stands
  // there, the bowl on the road's side.
  const away = -side * bowls.aside * depth;
  const upperHalf = [0, 2 * Math.PI, 0, Math.PI / 2] as const;
  const lowerHalf = [0, 2 * Math.PI, Math.PI / 2, Math.PI / 2] as const;
  const dome = new SphereGeometry(3.4, bowls.sides, 6, ...upperHalf).scale(1, 0.55, 1).translate(away, base, 0);
  pecas.add(dome, stone, site);
  const bowl = new SphereGeometry(4, bowls.sides, 6, ...lowerHalf).scale(1, 0.5, 1).translate(-away, bowls.rim, 0);
  pecas.add(bowl, stone, site);
  // Closes the bowl, which as a half sphere is open on top.
  const lid = new CircleGeometry(4, bowls.sides).rotateX(-Math.PI / 2).translate(-away, bowls.rim, 0);
  pecas.add(lid, stone, site);
  const stem = new CylinderGeometry(0.6, 0.9, 2.2, 10).translate(-away, base + 1.1, 0);
  pecas.add(stem, stone, site);

  // Under a cap of 90 the towers get their full 46 m, under 30 only 26. They stand on the podium,
  // so the latter end at 28.36, still below the cap.
  const h = Math.min(towers.most, o.capAt(x, middle) - towers.belowCap);
  for (const [i, end] of [-1, 1].entries()) {
    // Sine and cosine of the heading give the direction of local z in the scene, so the towers
    // stand one behind the other along the road, 4.4 m between their middles.
    const aside = end * towers.apart;
    fachadas.box({
      x: x + aside * Math.sin(ry),
      z: middle + aside * Math.cos(ry),
      y0: base,
      h,
      ry,
      w: towers.w,
      d: towers.d,
      col: towers.colour,
      style: 'faixa',
      lit: towers.lit,
      roof: towers.roof,
      seed: 0.2 * (i + 1),
    });
  }
  // Slightly thicker than the metre between the towers, so its ends reach into both. It rises with
  // them: at 46 m its middle is at about 35.5.
  pecas.boxAt(site, { size: [7.2, 2.4, 1.2], colour: bridge.colour, middle: [0, base + bridge.at * h, 0] });
  luzes.boxAt(site, {
    size: [2.5, 0.05, length - pool.alongLess],
    colour: pool.colour,
    middle: [-side * pool.aside * depth, pool.y, 0],
  });
}
