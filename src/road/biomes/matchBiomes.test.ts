import { expect, it } from 'vitest';
import { matchBiomeMode } from './matchBiomes';

it.each([
  [1, { on: true, touge: 1, b3: false }],
  [2.7, { on: true, touge: 2, b3: false }],
  [3, { on: true, touge: 2, b3: true }],
  ['3', { on: false, touge: false, b3: false }],
])('biome level %j gives %j', (level, mode) => {
  expect(matchBiomeMode(level)).toEqual(mode);
});
