/** A run's record, kept on the device and shown wherever the game names it. */
import { SOLO_MODES } from '@/account/runs/runRules';
import { sendQuitScore } from '@/account/runs/scoreResults';
import type { Game } from '@/core/Game';
import { BEST_FIELDS, bestOfRun, countsForRecord, keepRecord, raiseBest } from '@/core/run/localBests';
import { setBest, setRaceBest } from '@/hud/Hud';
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
  if (game.state === 'paused' && countsForRecord(game)) void sendQuitScore(game, settleRecord(game));
}

/** A record that the account has set on another device is this one's too. */
export function adoptAccountBests(game: Game): void {
  const { user } = game.account;
  if (!user) return;
  const raised = SOLO_MODES.map((mode) => raiseBest(game, mode, user[BEST_FIELDS[mode]]));
  if (!raised.includes(true)) return;
  showBests(game);
  setRaceBest(game.hud, bestOfRun(game));
}
