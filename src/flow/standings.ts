/** Joins the rankings and the daily challenge to the lobby, and the queue of saved results to the player's eyes. */
import { keepFlushing } from '@/account/client/retryQueue';
import { runDailyClock } from '@/account/daily/dailyCard';
import { MINI_BOARDS } from '@/account/ranking/miniRanking';
import { tellSavedRun } from '@/account/runs/scoreResults';
import { onClick } from '@/base/dom/elements';
import type { Game } from '@/core/Game';
import { startDaily } from './run/runStart';

export function bindStandings(game: Game): void {
  const { account, screens } = game;
  onClick('btn-ranking', () => screens.ranking.ui.open());
  for (const board of MINI_BOARDS) onClick(`mr-${board}`, () => screens.ranking.ui.open(board));
  onClick('mode-daily', () => startDaily(game));
  runDailyClock(game);
  account.runs.onRetryDone = (path, reply, body) => tellSavedRun(game, path, reply, body);
  keepFlushing(account);
}
