import { expect, test } from 'vitest';
import { fitGrid } from './gridFit';

test.each([
  [2, 844, 390, { columns: 2, rowHeight: 68, withCars: true, withTags: true }],
  [16, 844, 390, { columns: 4, rowHeight: 44, withCars: false, dense: true }],
  [2, 390, 844, { columns: 1, rowHeight: 84, withTags: true }],
  [16, 390, 844, { columns: 2, withCars: false, dense: false }],
  [16, 1280, 720, { columns: 4, withCars: true, withTags: false }],
  [16, 320, 568, { columns: 2, rowHeight: 40 }],
])('%i cars in a window of %i×%i', (players, width, height, expected) => {
  expect(fitGrid(players, width, height)).toMatchObject(expected);
});
