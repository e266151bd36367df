/*
 * Checks which strip of an 800 by 600 canvas garageRect leaves free beside a sheet, and when it
 * answers null.
 */
import { expect, test } from 'vitest';
import { garageRect } from './visibleCanvas';

const box = (left: number, top: number, width: number, height: number) => ({
  left,
  top,
  width,
  height,
  right: left + width,
  bottom: top + height,
});

// The strip reaches one pixel under the sheet: 252 + 1 gives h 253, and y is 600 - 253 = 347.
test.each([
  ['at the right', box(464.5, 0, 335.5, 600), { x: 0, y: 0, w: 466, h: 600 }],
  ['at the bottom, counted from below', box(0, 252, 800, 348), { x: 0, y: 347, w: 800, h: 253 }],
  ['short of the edge', box(450, 0, 336, 600), null],
  ['in a corner', box(400, 300, 400, 300), null],
  ['hidden', box(0, 0, 0, 0), null],
])('a sheet %s', (_, sheet, visible) => {
  expect(garageRect(box(0, 0, 800, 600), sheet)).toEqual(visible);
});
