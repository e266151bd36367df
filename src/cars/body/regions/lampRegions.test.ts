/*
 * Checks which region wins at a chosen point of a car's face. `keyAt` changes one catalogue car,
 * has `lampRegions` build its list, and returns the key of the first region that claims the point,
 * just as order decides on the real shell. The table probes single lamps along one height; the
 * later tests cover the two ends, drawn faces and the room for slats.
 */
import { expect, test } from 'vitest';
import type { CarTier } from '@/cars/build/builtCar';
import type { CarSpec, LampElement } from '@/cars/catalogue/CarSpec';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { lampRegions } from './lampRegions';
import { polygonSpan } from './surfaceFields';

/** The key of the region that claims a point of the nose, or of the tail. */
function keyAt(changes: Partial<CarSpec>, tier: CarTier, x: number, y: number, end = -1): string | undefined {
  // Well beyond the wheel and facing straight out, so that the limits of the end do not interfere.
  const point = { x, y, z: 2.2 * end, nx: 0, ny: 0, nz: end };
  return lampRegions({ ...CAR_SPECS.kaze, ...changes }, -1.3, 1.3, tier).find(
    ({ field, threshold = 0, pass, slab }) => !pass && !slab && field(point) > threshold,
  )?.key;
}

/**
 * Its edge is at 0.65, so 0.66 lies 1 cm outside, within the 2.2 cm of the housing.
 */
const round: LampElement = { shape: 'round', x: 0.6, y: 0.65, r: 0.05 };
const box: LampElement = { shape: 'box', x: 0.5, y: 0.65, w: 0.4, h: 0.1 };

test.each<[string, LampElement, CarTier, number, string | undefined]>([
  ['the core of a projector', round, 'high', 0.62, 'head'],
  ['its bowl', round, 'high', 0.64, 'headBowl'],
  ['the same place at medium quality', round, 'mid', -0.64, 'head'],
  ['the housing', round, 'mid', 0.66, 'headHousing'],
  ['the rim of a flat lamp', box, 'high', 0.695, 'head'],
  ['its middle projector', box, 'high', 0.5, 'head'],
  ['between its projectors', box, 'high', 0.575, 'headHousing'],
  ['a plain lamp stays whole', { ...box, plain: true }, 'high', 0.575, 'head'],
  ['an unmirrored lamp has no twin', { ...round, mirror: false }, 'high', -0.6, undefined],
  ['a fine lamp at low quality', { ...round, fine: true }, 'low', 0.6, undefined],
  ['the hole of a ring', { ...round, hollow: true }, 'mid', 0.6, undefined],
])('%s', (_name, lamp, tier, x, key) => {
  expect(keyAt({ head: [lamp] }, tier, x, 0.65)).toBe(key);
});

test('a drawing stays on its own end, and a drawn face replaces the ready-made one', () => {
  expect(keyAt({ head: [round], tail: [] }, 'mid', 0.6, 0.65, 1)).toBeUndefined();
  expect(keyAt({ front: 'gti' }, 'mid', 0, 0.56)).toBe('redLine');
  expect(keyAt({ front: 'gti', face: [] }, 'mid', 0, 0.56)).toBeUndefined();
});

test('a slat spans an opening only where there is room', () => {
  const triangle = [
    [-1, 0],
    [1, 0],
    [0, 1],
  ] as const;
  // At height 0.5 the triangle reaches from −0.5 to 0.5. At 0.95 it is a mere 0.1 wide, too little
  // for this slat.
  expect(polygonSpan(triangle, 0.5, 0.1)).toEqual([-0.4, 0.4]);
  expect(polygonSpan(triangle, 0.95, 0.1)).toBeNull();
  expect(polygonSpan(triangle, 2, 0)).toBeNull();
});
