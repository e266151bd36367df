/** The blocks between the streets: a kerb around each, trees along it, and a plot within that is put to some use. */
import { drawWithin, pickOne } from '@/base/seededGenerators';
import { cutsOf } from '../land/landGrid';
import { addBuildings } from './buildings';
import {
  blockColumns,
  type CityDraft,
  HALF_BLOCK_M,
  HEIGHTS,
  type Land,
  layFlat,
  layLand,
  type Side,
} from './cityGrid';
import type { CityOptions, CitySpot } from './cityRecords';
import { addCarPark, addMonument, addSquare } from './openPlots';

/**
 * Leaves a strip of pavement around the plot: a block of 41 to 63 m gets a plot of 43.2 to 60.8 m.
 * The trees of `plantBlock` stand in this strip, so their `at` has to stay smaller.
 */
const PLOT_INSET_M = 2.2;
const PLOT = { ground: 0x2b2c31, pieceM: 2 } as const;
const SLAB = { top: 0x5b5c62, pieceM: 1.5, kerb: 0x8d8d92, kerbM: 0.25 } as const;

/** Only in these columns may a plot stay without houses: up to the first share a car park, up to the second a square. */
const OPEN_COLUMNS: ReadonlySet<number> = new Set([1, 2]);
/**
 * A draw of 0.1 gives a car park, 0.15 a square, and 0.22 or more houses, so squares take a tenth
 * of these plots.
 */
const OPEN_SHARES = { carPark: 0.12, square: 0.22 } as const;
const MONUMENT = { region: 'capital', column: 4, everySpots: 3 } as const;

const TREES = {
  columns: 3,
  alongRoad: { at: 1.3, from: 3, before: 2, step: [7, 10], chance: 0.8, scale: [0.85, 1.2] },
  alongEnds: { at: 1.1, from: 4, before: 3, step: [7, 11], chance: 0.55, scale: [0.75, 1.1] },
} as const;
const LEAVES = { alongRoad: [0x2f5d38, 0x3d6b3a], alongEnds: [0x2f5d38, 0x436f3d] } as const;

/** All blocks of one spot on one side of the road. */
export function* addBlocks(city: CityDraft, spot: CitySpot, side: Side): Generator<void> {
  const { o } = city;
  for (const [column, [inner, outer]] of blockColumns(o).entries()) {
    // Hands control back before each column, so that the caller can spread the work.
    yield;
    // Depth falls with the way ahead, so the near end is the larger number: a spot at -26 has a
    // block from -16 to -36.
    const block: Land = { side, z: [spot.z + HALF_BLOCK_M, spot.z - HALF_BLOCK_M], d: [inner, outer] };
    addSlab(city, block);
    addPlot(city, spot, column, {
      side,
      z: [block.z[0] - PLOT_INSET_M, block.z[1] + PLOT_INSET_M],
      d: [inner + PLOT_INSET_M, outer - PLOT_INSET_M],
    });
    if (!o.low && column < TREES.columns) plantBlock(city, block, column);
  }
}

function addPlot(city: CityDraft, spot: CitySpot, column: number, plot: Land): void {
  // Drawn before the choice, so a monument takes a number from the shared generator too. Moving
  // this line would change what is drawn after it.
  const use = city.o.rnd();
  const { region, column: civicColumn, everySpots } = MONUMENT;
  // One in three spots by index (0, 3, 6 and so on), on the right side only and in the farthest
  // column.
  if (spot.reg === region && plot.side > 0 && column === civicColumn && spot.i % everySpots === 0) {
    addMonument(city, plot);
  } else if (OPEN_COLUMNS.has(column) && use < OPEN_SHARES.carPark) {
    addCarPark(city, plot);
  } else if (OPEN_COLUMNS.has(column) && use < OPEN_SHARES.square) {
    addSquare(city, plot);
  } else {
    // The other uses lay their own ground; here it has to be laid before the houses are added.
    layLand(city.o, city.chao, plot, HEIGHTS.plot, PLOT.ground, PLOT.pieceM);
    addBuildings(city, spot.reg, column, plot);
  }
}

/** The pavement, its edge toward the streets, and the kerbstones along it. */
function addSlab({ o, chao }: CityDraft, { side, z: [near, far], d: [inner, outer] }: Land): void {
  // The same cuts serve the top, the kerbstones and the edges, so their corners meet where the
  // road bends.
  const cuts = cutsOf([near, far], SLAB.pieceM);
  const { kerb, kerbEdge } = HEIGHTS;
  for (let i = 1; i < cuts.length; i++) {
    const z = [cuts[i - 1], cuts[i]] as const;
    layFlat(o, chao, { side, z, d: [inner, outer] }, kerb, SLAB.top);
    // The kerbstones lie 4 mm above the pavement that they cover; at equal height the two faces
    // would flicker.
    layFlat(o, chao, { side, z, d: [inner, inner + SLAB.kerbM] }, kerbEdge, SLAB.kerb);
    layFlat(o, chao, { side, z, d: [outer - SLAB.kerbM, outer] }, kerbEdge, SLAB.kerb);
  }
  for (const z of [[near, near - SLAB.kerbM] as const, [far + SLAB.kerbM, far] as const]) {
    layFlat(o, chao, { side, z, d: [inner, outer] }, kerbEdge, SLAB.kerb);
  }
  addSlabEdges(o, chao, { side, z: [near, far], d: [inner, outer] }, cuts);
}

/**
 * Stands the upright faces around a block, from the ground to the kerb's height. Each runs from
 * left to right as seen from the street, which gives all four sides the same winding, outward.
 */
function addSlabEdges(
  o: CityOptions,
  chao: CityDraft['chao'],
  { side, z: [near, far], d }: Land,
  cuts: readonly number[],
): void {
  const edge = (from: readonly [x: number, z: number], to: readonly [x: number, z: number]) =>
    chao.quad(
      [from[0], 0, from[1]],
      [to[0], 0, to[1]],
      [to[0], HEIGHTS.kerb, to[1]],
      [from[0], HEIGHTS.kerb, from[1]],
      SLAB.kerb,
    );
  const point = (z: number, distance: number) => [o.offX(z, side, distance), z] as const;
  // On the left side the greater distance has the smaller x, so the pair is swapped to keep the
  // winding.
  const [left, right] = side > 0 ? d : [d[1], d[0]];
  edge(point(near, left), point(near, right));
  edge(point(far, right), point(far, left));
  for (let i = 1; i < cuts.length; i++) {
    const [from, to] = [cuts[i - 1], cuts[i]];
    edge(point(to, left), point(from, left));
    edge(point(from, right), point(to, right));
  }
}

/**
 * Plants the front of the first column along the road, and both ends of the block in each column
 * it is called for.
 */
function plantBlock(
  { o, arvores }: CityDraft,
  { side, z: [near, far], d: [inner, outer] }: Land,
  column: number,
): void {
  const { rnd } = o;
  const { alongRoad, alongEnds } = TREES;
  if (column === 0) {
    const x = inner + alongRoad.at;
    // Here `x` is a distance from the road, which `offX` turns into a scene x. In a block from 10
    // to -10 the first try is at -7, and the last must lie below 8, so there are two or three.
    for (let z = far + alongRoad.from; z < near - alongRoad.before; z += drawWithin(rnd, alongRoad.step)) {
      // A gap still moves on by a drawn step, since the loop's update runs after `continue`.
      if (rnd() >= alongRoad.chance) continue;
      arvores.push({
        x: o.offX(z, side, x),
        z,
        s: drawWithin(rnd, alongRoad.scale),
        c: pickOne(rnd, LEAVES.alongRoad),
      });
    }
  }
  for (const z of [near - alongEnds.at, far + alongEnds.at]) {
    for (let x = inner + alongEnds.from; x < outer - alongEnds.before; x += drawWithin(rnd, alongEnds.step)) {
      if (rnd() >= alongEnds.chance) continue;
      arvores.push({
        x: o.offX(z, side, x),
        z,
        s: drawWithin(rnd, alongEnds.scale),
        c: pickOne(rnd, LEAVES.alongEnds),
      });
    }
  }
}
