/**
 * How the city lies beside the road: five columns of blocks on each side, streets that run along with the road between
 * them, and a cross street at every border of two spots. Distances are measured from the road's centre, in metres.
 */
import { pickOne } from '@/base/seededGenerators';
import type { FlatBuilder } from '@/career/map/meshes/meshBuilders';
import type { RegionKey } from '../../rules/mapRegions';
import { cutsOf } from '../land/landGrid';
import type { City, CityCar, CityLamp, CityOptions, CityTree, LightPool } from './cityRecords';

export type Side = -1 | 1;

/** A city while it is being built. */
export interface CityDraft extends City {
  /** What the map asks of the city. */
  readonly o: CityOptions;
  readonly carros: CityCar[];
  readonly arvores: CityTree[];
  readonly postes: CityLamp[];
  readonly pocas: LightPool[];
  readonly letreiros: City['letreiros'][number][];
}

/** A piece of land beside the road: its depths, the nearer first, and its distances from the road. */
export interface Land {
  readonly side: Side;
  readonly z: readonly [near: number, far: number];
  readonly d: readonly [inner: number, outer: number];
}

export const HEIGHTS = { kerb: 0.16, kerbEdge: 0.164, plot: 0.17, plotPaint: 0.18, streetPaint: 0.02 } as const;

/** Half the length of a block. A cross street takes the rest of the spot. */
export const HALF_BLOCK_M = 10;
const FIRST_BLOCK = { gap: 0.12, end: 35 } as const;
const FURTHER_BLOCKS = [
  [41, 63],
  [69, 97],
  [103, 135],
  [141, 180],
] as const;

/** From the road outward. */
export function blockColumns({ inner }: CityOptions): readonly (readonly [number, number])[] {
  return [[inner + FIRST_BLOCK.gap, FIRST_BLOCK.end], ...FURTHER_BLOCKS];
}

export const STREET = {
  half: 3,
  /** Centres of the streets that run along with the road. */
  parallel: [38, 66, 100, 138],
  /** Where cars park, from the street's centre. */
  kerbCars: 1.85,
} as const;

const BOTH_SIDES: readonly Side[] = [-1, 1];
const RIGHT_SIDE: readonly Side[] = [1];

/** The coast road has the sea on its left. */
export function sidesOf(region: RegionKey): readonly Side[] {
  return region === 'litoranea' ? RIGHT_SIDE : BOTH_SIDES;
}

/** One flat face that looks up. It follows the road only at its corners, so long land is laid in pieces. */
export function layFlat(o: CityOptions, faces: FlatBuilder, { side, z, d }: Land, y: number, colour: number): void {
  const [near, far] = z;
  const [left, right] = side > 0 ? d : [d[1], d[0]];
  faces.quad(
    [o.offX(near, side, left), y, near],
    [o.offX(near, side, right), y, near],
    [o.offX(far, side, right), y, far],
    [o.offX(far, side, left), y, far],
    colour,
  );
}

/** Lays land like `layFlat`, but cut along the road into pieces of at most `pieceM`. */
export function layLand(
  o: CityOptions,
  faces: FlatBuilder,
  { side, z, d }: Land,
  y: number,
  colour: number,
  pieceM: number,
): void {
  const cuts = cutsOf(z, pieceM);
  for (let i = 1; i < cuts.length; i++) layFlat(o, faces, { side, z: [cuts[i - 1], cuts[i]], d }, y, colour);
}

const PAINTS = [
  0xe9eae6, 0xaeb3ba, 0x2a2c31, 0xe9eae6, 0x868b93, 0x3b3f46, 0x8e1b1f, 0x1c3f8a, 0xaeb3ba, 0x5a6b4a, 0xc9a227,
] as const;
/** Up to which draw a parked car is a sedan, a hatch, an suv, or the first kind of van. */
const KIND_SHARES = [0.38, 0.62, 0.82, 0.93] as const;
const LAST_KIND = 4;

/** Parks a car in random paint, of a random kind. */
export function parkCar({ o, carros }: CityDraft, x: number, z: number, ry: number): void {
  const cor = pickOne(o.rnd, PAINTS);
  const draw = o.rnd();
  const kind = KIND_SHARES.findIndex((share) => draw < share);
  carros.push({ x, z, ry, cor, tipo: kind < 0 ? LAST_KIND : (kind as CityCar['tipo']) });
}
