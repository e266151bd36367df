/** Keeps the daily challenge's clock, and tells the player what becomes of results that had to wait. */
import { keepFlushing } from '@/account/client/retryQueue';
import { runDailyClock } from '@/account/daily/dailyCard';
import { tellSavedScore } from '@/account/runs/scoreResults';
import type { Game } from '@/core/Game';

export function bindStandings(game: Game): void {
  const { account } = game;
  runDailyClock(game);
  account.runs.onRetryDone = (late) => {
    if (late.path === '/api/carreira') game.screens.career.inst?.takeLate(late);
    else if (late.path === '/api/lenda') game.lenda.inst?.tellClaim(late.body.act, late.reply);
    else if (late.path !== '/api/progress/run') void tellSavedScore(game, late);
  };
  keepFlushing(account);
}
