/*
 * Checks with plain boxes, without a page, how panels narrow the free area on lying and upright
 * screens, and where its lower limits hold.
 */
import { expect, test } from 'vitest';
import { freeAreaBeside, type PanelBox } from './freeArea';

const box = (left: number, top: number, width: number, height: number): PanelBox => ({
  left,
  top,
  width,
  height,
  right: left + width,
  bottom: top + height,
});

// The rail ends at 100 and the column starts at 700; a margin of 15 on each side gives 0.115 and
// 0.685.
test('on a lying screen the rail, the side column and the dock each take their edge', () => {
  const area = freeAreaBeside(1000, 500, 50, [box(0, 50, 100, 400), box(700, 50, 300, 300), box(100, 400, 600, 100)]);
  expect(area.cx).toBeCloseTo((0.115 + 0.685) / 2);
  expect(area.w).toBeCloseTo(0.685 - 0.115);
  expect(area.cy).toBeCloseTo((50 + 400) / 2 / 500);
  expect(area.h).toBeCloseTo(350 / 500);
});

test('on an upright screen panels only take height', () => {
  const area = freeAreaBeside(400, 800, 80, [box(0, 500, 400, 300), box(300, 600, 100, 100)]);
  expect(area.cx).toBeCloseTo(0.5);
  expect(area.cy).toBeCloseTo((80 + 500) / 2 / 800);
});

// The bar counts for at most 150 of its 400 pixels, and the left edge stops at 450.
test('some of the picture stays free however much the panels take', () => {
  const area = freeAreaBeside(1000, 500, 400, [box(0, 0, 440, 500), box(410, 0, 590, 500), box(0, 160, 1000, 340)]);
  expect(area.w).toBeGreaterThanOrEqual(0.25);
  expect(area.h).toBeGreaterThanOrEqual(0.3);
});
