/*
 * Builds small cities from a few spots and checks where their pieces end up, how many there are,
 * and that a second run gives the same result. The options describe a straight road that slants,
 * so a mix-up of a scene x with a distance from the road would show. Builders are run into
 * geometry, and the vertices are brought back to a depth and a signed distance, negative on the
 * left, which the tests compare with the blocks and streets.
 */
import type { BufferGeometry } from 'three';
import { describe, expect, test } from 'vitest';
import { runSync } from '@/base/loading/slicedJobs';
import { seededXorshift } from '@/base/seededGenerators';
import type { FacadeBuilder, FlatBuilder, PieceBuilder } from '@/career/map/meshes/meshBuilders';
import type { RegionKey } from '../../rules/mapRegions';
import { buildCity } from './buildCity';
import type { CityOptions } from './cityRecords';

const STEP_M = 26;
const SLOPE = 0.2;
const HEADING = Math.atan2(SLOPE, -1);

/** Spots of these regions along a road that runs straight, but at an angle. */
function options(regions: readonly RegionKey[], more: Partial<CityOptions> = {}): CityOptions {
  const roadX = (z: number) => -SLOPE * z;
  return {
    fases: regions.map((reg, i) => ({ z: -STEP_M * i, reg, i })),
    step: STEP_M,
    inner: 3.92,
    low: false,
    roadX,
    // The offset goes along x, not square to the slanted road, so it is stretched: 10 m from the
    // road become about 10.2 m in x. `pointsOf` undoes this.
    offX: (z, side, d) => roadX(z) + (side * d) / Math.cos(HEADING - Math.PI),
    ang: () => HEADING,
    rnd: seededXorshift(777),
    praia: () => false,
    capAt: () => 90,
    ...more,
  };
}

/** Every vertex, with its depth and its distance from the road. */
function pointsOf(builder: FacadeBuilder | PieceBuilder | FlatBuilder): { d: number; y: number; z: number }[] {
  const position = (runSync(builder.geometry()) as BufferGeometry).getAttribute('position');
  return Array.from({ length: position.count }, (_, i) => {
    const z = position.getZ(i);
    return { d: (position.getX(i) + SLOPE * z) * Math.cos(HEADING - Math.PI), y: position.getY(i), z };
  });
}

/**
 * Calls `options` anew for each city, so each starts with a fresh generator. With a shared one,
 * the second city of a comparison would go on with later numbers.
 */
const build = (regions: readonly RegionKey[], more?: Partial<CityOptions>) =>
  runSync(buildCity(options(regions, more)));

describe('the city', () => {
  test('houses stand on their blocks, on both sides, and below their cap', () => {
    const houses = pointsOf(build(Array(8).fill('capital'), { capAt: () => 30 }).fachadas);
    expect(houses.some(({ d }) => d < 0)).toBe(true);
    // Cross streets lie at 13 plus multiples of 26. Adding 39 keeps the remainder positive for
    // negative depths: z = -13 gives 39, then 13, then 0, the middle of a street.
    const inCrossStreet = ({ z }: { z: number }) => Math.abs(((((z - 13) % 26) + 39) % 26) - 13) < 3;
    const inParallelStreet = ({ d }: { d: number }) => [38, 66, 100, 138].some((at) => Math.abs(Math.abs(d) - at) < 3);
    // The last bound is the road's `inner` of 3.92 plus the gap of 0.12 before the first block.
    expect(
      houses.filter((point) => inCrossStreet(point) || inParallelStreet(point) || Math.abs(point.d) < 4.04),
    ).toEqual([]);
    expect(Math.max(...houses.map(({ y }) => y))).toBeLessThan(33);
  });

  test('the coast has houses on its right only, and nothing of the others stands in its sand', () => {
    expect(pointsOf(build(['litoranea', 'litoranea']).fachadas).filter(({ d }) => d < 0)).toEqual([]);
    const shore = { praia: (z: number, side: number, margin: number) => side < 0 && z - margin < -20 };
    const { carros, arvores, postes, pocas } = build(['aurora', 'litoranea', 'litoranea'], shore);
    const things = [...carros, ...arvores, ...postes, ...pocas];
    expect(things.filter(({ x, z }) => x < -SLOPE * z && z < -17.5)).toEqual([]);
  });

  test('the same career has the same city, and a weak device a plainer one', () => {
    const regions: RegionKey[] = ['aurora', 'expressa', 'capital', 'capital'];
    const [city, again, plain] = [build(regions), build(regions), build(regions, { low: true })];
    expect(city.carros).toEqual(again.carros);
    expect(pointsOf(city.fachadas)).toEqual(pointsOf(again.fachadas));
    expect([plain.arvores, plain.pocas]).toEqual([[], []]);
    expect(plain.carros.length).toBeLessThan(0.8 * city.carros.length);
  });
});
