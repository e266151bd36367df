/*
 * Checks the colour and gradient readers on strings written as computed styles give them, with
 * expected values that can be worked out by hand. Layers pass through `splitList`, `readGradient`
 * and `parseStops` in turn, and the stops then go to `averageColour`.
 */
import { expect, test } from 'vitest';
import { averageColour, gradientAngle, isVisibleColour, parseStops, readGradient, splitList } from './cssColours';

test.each([
  ['rgba(1, 2, 3, 0.01)', false],
  ['rgb(1 2 3 / 2%)', true],
  ['transparent', false],
  ['oklch(0.5 0.1 20)', true],
])('%s is seen: %s', (colour, isSeen) => expect(isVisibleColour(colour)).toBe(isSeen));

test.each([
  ['', 180],
  ['to right', 90],
  ['0.25turn', 90],
  ['100grad', 90],
  ['to top right', 26.57],
  ['to bottom left', 206.57],
])('"%s" points to %d degrees in a box twice as wide as high', (direction, angle) => {
  expect(gradientAngle(direction, 200, 100)).toBeCloseTo(angle, 2);
});

test('the stops of a gradient are placed as a browser places them', () => {
  const [layer, picture] = splitList(
    'linear-gradient(45deg, rgb(0, 0, 0) 20px, #fff, red, rgba(0, 0, 0, 0.5) 50% 40%), url("a,b.png")',
  );
  expect(readGradient(picture)).toBeNull();
  const gradient = readGradient(layer);
  expect(gradient).toMatchObject({ isPlainLinear: true, direction: '45deg' });
  // 20px of 100 is 0.2. The two colours without a place share the room up to 0.5, and 40% is
  // raised to the 50% before it.
  expect(parseStops(gradient?.stops ?? [], 100).map(({ at }) => Number(at.toFixed(2)))).toEqual([
    0.2, 0.3, 0.4, 0.5, 0.5,
  ]);
});

test('the mean colour counts each by the length that it takes', () => {
  const { stops = [] } =
    readGradient('radial-gradient(circle at 50% 0px, rgb(200, 0, 0) 50%, rgba(0, 0, 0, 0) 100%)') ?? {};
  // Red takes 0.75 of the line and the transparent stop 0.25, so 200 becomes 150.
  expect(averageColour(parseStops(stops, 100))).toBe('rgba(150, 0, 0, 0.75)');
  expect(averageColour([{ colour: 'red', at: 0 }])).toBe('');
});
