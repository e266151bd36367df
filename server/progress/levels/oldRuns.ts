// The runs from before there were levels. They are credited once, when the first server with levels opens the file.
import { mainPeriod, scoreOf } from '../../ranking/scores';
import { playerByPlayer } from '../../time/playerByPlayer';
import { addXp } from './earnXp';
import { ONLINE_WIN_XP, xpOfRun } from './xpRules';

interface Totals {
  distance: number;
  nearMisses: number;
  escapes: number;
}

export const oldRunsCredit = playerByPlayer({
  what: 'levels',
  due: () => ['old-runs'],
  next: ({ store }, _, lastId) => store.count`
    SELECT account_id FROM run_totals WHERE account_id > ${lastId} ORDER BY account_id LIMIT 1`,
  closeFor(backEnd, _, accountId) {
    const totals = backEnd.store.get<Totals>`
      SELECT odo AS distance, near_misses, escapes FROM run_totals WHERE account_id = ${accountId}`;
    if (!totals) return;
    const wins = scoreOf(backEnd, 'wins', mainPeriod('wins', backEnd.clock.now()), accountId);
    addXp(backEnd, accountId, xpOfRun(totals) + wins * ONLINE_WIN_XP, { forOldRuns: true });
  },
});
