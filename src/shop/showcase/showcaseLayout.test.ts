/*
 * Checks the showroom's placement arithmetic with plain boxes, so no DOM is needed.
 */
import { expect, test } from 'vitest';
import { frameBesideSheet, slotInList } from './showcaseLayout';

const box = (left: number, top: number, width: number, height: number) => ({
  left,
  top,
  width,
  height,
  bottom: top + height,
});

const WIDE = box(10, 20, 1000, 600);
const TALL = box(0, 0, 390, 844);

// The first sheet starts 350 px in, past 0.3 * 1000, so the left is used. In the last, 60 px above
// is less than 0.3 * 844 = 253.2.
test.each([
  ['a sheet at the right leaves the left', WIDE, box(360, 20, 650, 600), { cx: 175, cy: 300, w: 350, h: 600 }],
  ['one below leaves what is above it', TALL, box(0, 354, 390, 490), { cx: 195, cy: 177 + 0.08 * 354, w: 390, h: 354 }],
  ['a tall one still leaves three tenths', TALL, box(0, 60, 390, 784), { cx: 195, cy: 0.58 * 253.2, w: 390, h: 253.2 }],
])('%s', (_, shop, sheet, free) => {
  const frame = frameBesideSheet(shop, sheet);
  for (const [side, pixels] of Object.entries(free)) expect(frame[side as keyof typeof frame]).toBeCloseTo(pixels);
});

test('a slot goes with the list, and knows when it has left it', () => {
  const list = box(200, 100, 800, 500);
  const slotAt = (top: number) => slotInList(WIDE, list, box(210, top, 600, 200));
  expect(slotAt(120)).toEqual({ cx: 500, cy: 200, w: 600, h: 200, show: true });
  // Both edges are strict: at -179 the slot's bottom is 21, just below the shop's top of 20, and
  // at 600 its top meets the list's bottom.
  expect([slotAt(-179).show, slotAt(-180).show, slotAt(599).show, slotAt(600).show]).toEqual([
    true,
    false,
    true,
    false,
  ]);
});
