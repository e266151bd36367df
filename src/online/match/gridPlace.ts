/** The player's place on the grid, and the countdown that ends for everybody at the same moment. */
import type { Game } from '@/core/Game';
import { RUN_TIMING } from '@/core/gameStates';
import { announceCount, rollToGrid } from '@/core/run/countdown';
import { placeCar } from '@/player/carBody';
import { gridSlotBack, gridSlotX } from '../startGrid';
import { secondsToGo, stepCountdown } from '../startTiming';
import { SHORTEST_COUNTDOWN_S, startHolds } from './loadWait';
import { mpStartAt } from './matchFlow';

export function takeGridPlace(game: Game): void {
  const { online, run, player } = game;
  const slot = online.match?.players.find(({ id }) => id === online.match?.id)?.slot ?? 0;
  player.x = gridSlotX(slot);
  placeCar(player);
  run.distance = run.startOffset = gridSlotBack(slot);
  const toGo = secondsToGo(mpStartAt(game), performance.now(), RUN_TIMING.countdown);
  run.countdown = Math.max(SHORTEST_COUNTDOWN_S, toGo);
  online.loadWait.lpFrames = 0;
  online.loadWait.lpAt = 0;
  rollToGrid(game);
}

/** The seconds left, one step on. Alone, they simply pass; in a duel, they wait for whoever still loads. */
export function nextCountdown(game: Game): number {
  const { run, tick } = game;
  const left = stepCountdown(run.countdown, tick.dt, mpStartAt(game), performance.now(), RUN_TIMING.countdown);
  return startHolds(game) ? Math.max(SHORTEST_COUNTDOWN_S, left) : left;
}

/** Nothing moves while a start is being prepared, but a match's count goes on, and the player reads it with the others. */
export function countInPreparation(game: Game): void {
  const { state, online, preparation, run } = game;
  if (!preparation.stages || state !== 'countdown' || !online.timed || online.carless) return;
  run.countdown = nextCountdown(game);
  announceCount(game);
}
