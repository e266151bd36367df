/*
 * Checks that keepRecord compares the exact distance but keeps whole metres: 500.4 m beats 500,
 * yet the best stays 500.
 */
import { expect, test } from 'vitest';
import type { Game } from '../Game';
import { keepRecord } from './localBests';

test.each([
  { distance: 500, record: false, best: 500 },
  { distance: 500.4, record: true, best: 500 },
  { distance: 501.9, record: true, best: 501 },
])('$distance m against 500 m is a record: $record, as the race announces it', ({ distance, record, best }) => {
  const plainRun = {
    runMode: 'classic',
    player: { slot: {} },
    treino: {},
    streamer: {},
    onb: {},
    online: {},
    careerRun: {},
  };
  const game = { ...plainRun, run: { distance }, bests: { best: 500 } } as Game;
  // The array is filled from left to right, so the best is read after keepRecord has changed it.
  expect([keepRecord(game), game.bests.best]).toEqual([record, best]);
});
