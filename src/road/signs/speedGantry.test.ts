import type { MeshBasicMaterial } from 'three';
import { expect, test } from 'vitest';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { feedSpeedGantry, gantryMaterials } from './speedGantry';

installCanvas();

const route = new RouteGenerator({ seed: 1, b3: true, showFirst: 'descida' });
const gantryAt = route.b3Blocks[0].a + 2 * 48 + 26;

/** The colour of the last digit's top segment, which 0 has and the idle dash has not. */
function topSegmentAfter(metresBefore: number, kmh: number): number[] {
  feedSpeedGantry(route, gantryAt - metresBefore, kmh / 3.6, 1);
  const canvas = (gantryMaterials()[0] as MeshBasicMaterial).map?.image as HTMLCanvasElement;
  return [...(canvas.getContext('2d')?.getImageData(153, 18, 1, 1).data.slice(0, 3) ?? [])];
}

// The distances lie just inside and outside the reading range of 320 m before and 40 m behind.
// Both speeds end in 0, whose top segment is lit.
test.each([
  ['green at the limit', 300, 60, [0x36, 0xff, 0x6a]],
  ['dark while the car is far', 330, 200, [0x1a, 0x07, 0x07]],
  ['red above the limit', -30, 200, [0xff, 0x2a, 0x1a]],
  ['dark again once it has passed', -50, 200, [0x1a, 0x07, 0x07]],
])('the display is %s', (_, metresBefore, kmh, colour) => {
  expect(topSegmentAfter(metresBefore, kmh)).toEqual(colour);
});
