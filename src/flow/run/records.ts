/** A run's record, kept on the device and shown wherever the game names it. */

import type { Game } from '@/core/Game';
import { keepRecord } from '@/core/run/localBests';
import { setBest } from '@/hud/Hud';
import { showChaseBest } from '@/lobby/home/menuEntries';

export function showBests(game: Game): void {
  setBest(game.hud, game.bests.best);
  showChaseBest(game);
}

/** For a run that is over. Answers whether it set a record. */
export function settleRecord(game: Game): boolean {
  const isRecord = keepRecord(game);
  if (isRecord) showBests(game);
  return isRecord;
}

/** The player leaves a run from the pause screen. */
export function keepQuitRecord(game: Game): void {
  if (game.state === 'paused') settleRecord(game);
}
