/*
 * Moves two points on the road's centre line, one at the chunk's start and one 48 m on at its end,
 * through the sheared layer matrix and compares their x and height. A second table checks the
 * class that a bridge or trench gets from its two altitudes.
 */
import { Matrix4, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { b3Layer } from '@/scenery/chunk/b3Layer';
import { b3LayerMatrix, type LayerFit } from './stretchLayers';
import { type Altitudes, b3RoadClass } from './stretchMolds';

const CURBS: LayerFit = { sh0: [1, 1], sh1: [1, 1] };

test.each<[string, string, LayerFit, number[]]>([
  ['the left side follows its shoulder', b3Layer(-1, 'r'), { sh0: [1.4, 1], sh1: [3.4, 1] }, [-0.4, 0, -2.4, 0]],
  ['water keeps its level', b3Layer(0, 'a'), { ...CURBS, alt: [10, 12] }, [0, -10, 0, -12]],
  ['the old bridge lags only above the ground', b3Layer(0, 'p'), { ...CURBS, alt: [-5, 8] }, [0, 0, 0, -2]],
  [
    'the other road is highest halfway down',
    b3Layer(0, 'o'),
    { ...CURBS, alt: [0, -50], blk: { h: [0, -100] } },
    [0, 0, 0, 7.5],
  ],
])('%s', (_name, layer, fit, expected) => {
  const matrix = b3LayerMatrix(layer, fit, new Matrix4());
  const moved = [0, -48].flatMap((z) => new Vector3(0, 0, z).applyMatrix4(matrix).toArray().slice(0, 2));
  expect(moved).toEqual(expected.map((value) => expect.closeTo(value)));
});

// The trench falls from -2 to -6, so its four lights sit at about -2.5, -3.5, -4.5 and -5.5; only
// the last two lie below -3.7, giving 0011.
test.each<['ponte' | 'tunel', Altitudes, string]>([
  ['ponte', [7, 8], 'gp'],
  ['ponte', [0, 0.5], 'a'],
  ['ponte', [-1, -1], 'ga'],
  ['tunel', [-2, -6], '0011'],
])('%s at altitudes %j is of class %s', (biome, altitudes, expected) => {
  expect(b3RoadClass({ biome, tunnel: false }, altitudes)).toBe(expected);
});
