/*
 * Checks the layout's geometry with plain boxes, without a page. Alerts go through
 * `FreePlaces.claim`, whose shift is added to the natural corner so that the tables can state
 * final positions; the coach goes through `coachShift`, where the shift itself is compared. The
 * expected numbers depend on the gaps, margins and road shares in the alert table, and change with
 * them.
 */
import { expect, test } from 'vitest';
import type { Band } from './alertTable';
import { type Box, coachShift, FreePlaces } from './freePlaces';

const box = (x: number, y: number, width: number, height: number): Box => ({ x, y, r: x + width, b: y + height });
const NO_NOTCH = { t: 0, r: 0, b: 0, l: 0 };
const BANDS: Band[] = ['nat', 'center', 'right', 'left'];
/** On a screen of 1000 × 800 the road is x 350 to 650, y 200 to 680. */
const ON_ROAD = box(450, 300, 100, 40);

// Below a part, the place is its bottom plus a gap of 8 plus 1: 90 gives 99. With a bottom of 160
// it would be 169, and the alert would end at 209, past the road's top at 200, so the right edge
// is next: 1000 - 4 - 100 = 896.
test.each([
  ['stays where it is free', box(450, 100, 100, 40), [], [450, 100]],
  ['leaves the road for the sky, under the speed', ON_ROAD, [box(400, 0, 200, 90)], [450, 99]],
  ['steps beside a part on the left', ON_ROAD, [box(0, 0, 480, 190)], [489, 4]],
  ['never sinks below the top of the road in the middle', ON_ROAD, [box(400, 0, 200, 160)], [896, 4]],
  ['takes the left edge last', ON_ROAD, [box(400, 0, 600, 800), box(0, 0, 50, 50)], [4, 59]],
  ['finds nothing on a full screen', ON_ROAD, [box(0, 0, 1000, 800)], null],
])('an alert %s', (_, natural, parts, place) => {
  const shift = new FreePlaces(1000, 800, NO_NOTCH, parts).claim(natural, BANDS);
  expect(shift && [natural.x + shift.x, natural.y + shift.y]).toEqual(place);
});

// Both claims must go to one instance, which remembers the first: 20 + 4 = 24, then 24 + 40 + 8 +
// 1 = 73.
test('alerts keep clear of the notch and of those placed before them', () => {
  const places = new FreePlaces(1000, 800, { ...NO_NOTCH, t: 20, l: 44 }, []);
  const corner = box(0, 0, 100, 40);
  expect([1, 2].map(() => places.claim(corner, ['nat', 'left']))).toEqual([
    { x: 48, y: 24 },
    { x: 48, y: 73 },
  ]);
});

// Sideways: 250 + 8 - 200 = 58. Down: 120 + 8 - 100 = 28. In the last row the first step, to 18,
// meets the second box, and 240 + 8 - 100 gives 148.
test.each([
  ['stays', [], { x: 0, y: 0 }],
  ['steps right of the left shoulder', [box(0, 0, 250, 120)], { x: 58, y: 0 }],
  ['goes down when that would cover the buttons', [box(0, 0, 250, 120), box(820, 0, 60, 150)], { x: 0, y: 28 }],
  ['goes down past one thing after another', [box(450, 0, 100, 110), box(700, 190, 50, 50)], { x: 0, y: 148 }],
])('the coach %s', (_, obstacles, shift) => {
  expect(coachShift(box(200, 100, 600, 80), obstacles, 1000)).toEqual(shift);
});
