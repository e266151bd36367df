/*
 * Checks `findTrayPlace` with plain numbers, without a page. Two phone layouts, each with its safe
 * area, handle and obstacles, go in, and the resulting rectangle is tested for size, overlap and
 * screen edges. A last test pins exact positions for a short tray and for a screen with no free
 * space.
 */
import { expect, test } from 'vitest';
import { type Box, findTrayPlace, type TraySpace } from './trayPlace';

const NO_NOTCH = { t: 0, r: 0, b: 0, l: 0 };
const box = (left: number, top: number, width: number, height: number): Box => ({
  left,
  top,
  right: left + width,
  bottom: top + height,
});

/** The race's own controls, as a phone shows them lying and upright. */
const LYING: TraySpace = {
  width: 844,
  height: 390,
  safe: { ...NO_NOTCH, l: 44, r: 44 },
  handle: box(744, 124, 44, 44),
  leftColumn: 150,
  obstacles: [
    box(322, 8, 200, 56),
    box(744, 12, 44, 96),
    box(56, 12, 94, 60),
    box(56, 290, 180, 84),
    box(690, 276, 98, 98),
    box(580, 300, 84, 74),
    box(307, 366, 230, 10),
  ],
};
const UPRIGHT: TraySpace = {
  width: 390,
  height: 844,
  safe: { ...NO_NOTCH, t: 47, b: 34 },
  handle: box(334, 260, 44, 44),
  leftColumn: 130,
  obstacles: [box(12, 55, 366, 60), box(334, 124, 44, 120), box(12, 124, 118, 80), box(12, 640, 366, 150)],
};

test.each([
  ['lying', LYING],
  ['upright', UPRIGHT],
])('on a phone that is %s, the tray covers nothing that the race needs', (_name, space) => {
  // Content of 600 px exceeds both free stretches, so the tray fills them: 72 to 268 lying, 212 to
  // 632 upright.
  const { left, width, top, height } = findTrayPlace(space, 600);
  expect(height).toBeGreaterThanOrEqual(160);
  expect(width).toBeGreaterThanOrEqual(220);
  // Strict comparisons: boxes that only touch do not count as covered.
  const covered = [space.handle, ...space.obstacles].filter(
    (other) => other.right > left && other.left < left + width && other.bottom > top && other.top < top + height,
  );
  expect(covered).toEqual([]);
  expect([top >= space.safe.t, top + height <= space.height - space.safe.b]).toEqual([true, true]);
});

test('a short tray stands level with its handle; on a full screen it takes the left edge', () => {
  // The handle's top of 124 less the gap of 8.
  expect(findTrayPlace(LYING, 100).top).toBe(116);
  const full = { ...LYING, obstacles: [box(0, 0, 844, 390)] };
  // The left edge is 44 + 8 = 52, and the height 390 - 8 - 8 = 374.
  expect(findTrayPlace(full, 600)).toEqual({ left: 52, width: 300, top: 8, height: 374 });
});
