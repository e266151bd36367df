/*
 * Pins the mode for levels 1, 2.7 and 3, and shows that a quick match or a level given as text
 * switches everything off.
 */
import { expect, it } from 'vitest';
import { matchBiomeMode } from './matchBiomes';

it.each([
  [1, false, { on: true, touge: 1, b3: false }],
  [2.7, false, { on: true, touge: 2, b3: false }],
  [3, false, { on: true, touge: 2, b3: true }],
  [3, true, { on: false, touge: false, b3: false }],
  ['3', false, { on: false, touge: false, b3: false }],
])('biome level %j (quick match: %s) gives %j', (level, quickMatch, mode) => {
  expect(matchBiomeMode(level, quickMatch)).toEqual(mode);
});
