// The runs from before there were levels. They are credited once, when the first server with levels opens the file.
import type { BackEnd } from '../../BackEnd';
import { mainPeriod, scoreOf } from '../../ranking/scores';
import type { Closing } from '../../time/closings';
import { addXp } from './earnXp';
import { ONLINE_WIN_XP, xpOfRun } from './xpRules';

interface Totals {
  accountId: number;
  distance: number;
  nearMisses: number;
  escapes: number;
}

export const oldRunsCredit: Closing = {
  what: 'levels',
  due: () => ['old-runs'],
  close(backEnd) {
    for (const totals of totalsOfAll(backEnd)) {
      const wins = scoreOf(backEnd, 'wins', mainPeriod('wins', backEnd.clock.now()), totals.accountId);
      addXp(backEnd, totals.accountId, xpOfRun(totals) + wins * ONLINE_WIN_XP, { forOldRuns: true });
    }
  },
};

function totalsOfAll({ store }: BackEnd): Totals[] {
  return store.all`SELECT account_id, odo AS distance, near_misses, escapes FROM run_totals ORDER BY account_id`;
}
