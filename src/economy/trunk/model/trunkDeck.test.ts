/*
 * Checks `findDeck` against bodies drawn as side profiles, which `carOf` sweeps across the width
 * into one mesh. The saloon is measured first, as the winged car must yield the very same deck.
 * Edges are compared to within 0.05, since the search samples every 0.02.
 */
import { BufferGeometry, Float32BufferAttribute, Group, Mesh, MeshStandardMaterial } from 'three';
import { expect, test } from 'vitest';
import { findDeck } from './trunkDeck';

type Line = [z: number, y: number][];

/** A car 4.4 m long and 1.8 m wide, whose top follows each line from the rear end to the nose. */
function carOf(...lines: Line[]) {
  const corners = lines.flatMap((line) =>
    line.slice(1).flatMap(([z, y], n) => {
      const [rearZ, rearY] = line[n];
      // The inner strips overlap by 0.05, so no seam runs along x = 0, where the search samples
      // the profile.
      return [-0.85, -0.4, 0, 0.4].flatMap((left) => {
        const right = left < -0.4 ? -0.4 : left + 0.45;
        const [a, b, c, d] = [
          [left, rearY, rearZ],
          [right, rearY, rearZ],
          [right, y, z],
          [left, y, z],
        ];
        return [a, b, c, a, c, d];
      });
    }),
  );
  const body = new BufferGeometry().setAttribute('position', new Float32BufferAttribute(corners.flat(), 3));
  return { group: new Group().add(new Mesh(body, new MeshStandardMaterial())), length: 4.4, width: 1.8 };
}

const CABIN: Line = [
  [1.3, 1],
  [0.9, 1.4],
  [-2.2, 1.4],
];
const SALOON: Line = [[2.2, 0.5], [2.16, 1], ...CABIN];

test('the deck is the first long flat stretch from the rear, below the roof and under any wing', () => {
  const saloon = findDeck(carOf(SALOON));
  expect(saloon?.winged).toBe(false);
  expect(saloon?.deck.yDeck).toBeCloseTo(1);
  expect(saloon?.deck.zRear).toBeCloseTo(2.16, 1);
  expect(saloon?.deck.zFront).toBeCloseTo(1.3, 1);

  const bumper: Line = [[2.2, 0.5], [2.19, 0.7], [1.98, 0.7], [1.94, 1], ...CABIN];
  expect(findDeck(carOf(bumper))?.deck.zRear).toBeCloseTo(1.94, 1);

  // Its top at 1.3 exceeds 0.84 × 1.4 = 1.176, so the uncapped search fails; the next looks only
  // below 0.8 × 1.4 = 1.12, where the deck lies.
  const wing: Line = [
    [2.05, 1.3],
    [1.6, 1.31],
  ];
  const winged = findDeck(carOf(SALOON, wing));
  expect(winged?.winged).toBe(true);
  expect(winged?.deck).toEqual(saloon?.deck);

  const pickup: Line = [
    [2.2, 0.5],
    [2.19, 1.25],
    [2.1, 1.25],
    [2.09, 0.87],
    [1, 0.87],
    [0.99, 1.8],
    [-2.2, 1.8],
  ];
  expect(findDeck(carOf(pickup))?.deck.zRear).toBeCloseTo(2.08, 1);

  const hatchback: Line = [
    [2.2, 0.5],
    [2.15, 0.9],
    [1.8, 1.4],
    [-2.2, 1.4],
  ];
  // Found once the cap hides the roof, then refused, as the roof covers more than 0.8 of it.
  const loadFloor: Line = [
    [2, 0.7],
    [1, 0.7],
  ];
  expect(findDeck(carOf(hatchback, loadFloor))).toBeNull();
});
