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
  closePart(backEnd, _, lastId) {
    const totals = nextTotals(backEnd, lastId);
    if (!totals) return 'done';
    const { accountId } = totals;
    const wins = scoreOf(backEnd, 'wins', mainPeriod('wins', backEnd.clock.now()), accountId);
    addXp(backEnd, accountId, xpOfRun(totals) + wins * ONLINE_WIN_XP, { forOldRuns: true });
    return accountId;
  },
};

function nextTotals({ store }: BackEnd, lastId: number): Totals | undefined {
  return store.get`
    SELECT account_id, odo AS distance, near_misses, escapes FROM run_totals
    WHERE account_id > ${lastId} ORDER BY account_id LIMIT 1`;
}
