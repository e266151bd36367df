/*
 * Steps `prepareStart` through four frames with a one-yield generator: a pause only postpones the
 * preparation, while the menu drops it for good.
 */
import { expect, test, vi } from 'vitest';
import type { Game } from '../Game';
import type { GameState } from '../gameStates';
import { prepareStart } from './startPreparation';

test.each<[GameState, number]>([
  ['paused', 1],
  ['menu', 0],
])('a start that is interrupted by the state "%s" does its last stage %i times', (interruption, times) => {
  const lastStage = vi.fn();
  function* stages(): Generator<void> {
    yield;
  }
  const game = { preparation: { stages: stages() } } as unknown as Game;
  // After a pause the third call exhausts the generator and runs the last stage; the fourth finds
  // `stages` null and must not repeat it.
  for (const state of ['countdown', interruption, 'countdown', 'countdown'] as const) {
    Object.assign(game, { state });
    const spent = prepareStart(game, lastStage);
    if (state === interruption) expect(spent).toBe(false);
  }
  expect(lastStage).toHaveBeenCalledTimes(times);
});
