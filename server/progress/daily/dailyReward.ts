// Gold for coming back: more of it on each day in a row, and something else on the seventh.
import { brasiliaDay } from '@/base/brasilia';
import { VIP_GEMS } from '@/economy/promisedGifts';
import type { ProgressState } from '@/progress/pass/passRecords';
import { type Account, isVip } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { defineReasons, refuse } from '../../http/reasons';
import { switchOn } from '../../status/switches';
import { DAY_MS } from '../../time/calendar';
import { grant } from '../../wallet/rewards';
import { raiseDeed } from '../achievements/deeds';

/**
 * Indexed by pos, and its length sets the cycle: after the seventh day's 300, the eighth pays 50
 * again while the streak goes on counting.
 */
export const DAILY_WEEK = [50, 75, 100, 125, 150, 200, 300];
const SEVENTH_DAY = { gems: 10, tickets: 1 } as const;

const reason = defineReasons({ 'daily.taken': 'Você já pegou a recompensa de hoje. Volte amanhã!' });

interface Taken {
  day: string;
  streak: number;
}

/**
 * Both the state shown and the payment read this, so the switch changes them together. The ticket
 * does not depend on it.
 */
export const seventhGems = (backEnd: BackEnd) => (switchOn(backEnd, 'semDiamanteGratis') ? 0 : SEVENTH_DAY.gems);

/** The last one, while the row of days goes on. */
function runningStreak({ store, clock }: BackEnd, accountId: number | null): Taken | undefined {
  const last = store.get<Taken>`SELECT day, streak FROM daily_rewards WHERE account_id = ${accountId}`;
  // Days are compared as text, so their form must sort by date. A reward of yesterday or today
  // keeps the row going; after an older one the streak counts as 0.
  return last && last.day >= brasiliaDay(clock.now() - DAY_MS) ? last : undefined;
}

/**
 * A null account matches no row in SQL, so it sees an open first day with streak 0.
 */
export function dailyState(backEnd: BackEnd, accountId: number | null): ProgressState['daily'] {
  const last = runningStreak(backEnd, accountId);
  const can = last?.day !== brasiliaDay(backEnd.clock.now());
  const streak = last?.streak ?? 0;
  // With a streak of 6 and today open, pos is 6, the seventh day; once taken, 7 - 1 keeps it at 6,
  // and tomorrow 7 % 7 gives 0.
  return {
    can,
    streak,
    pos: (can ? streak : streak - 1) % DAILY_WEEK.length,
    week: DAILY_WEEK,
    gems7: seventhGems(backEnd),
    tickets7: SEVENTH_DAY.tickets,
  };
}

export function takeDailyReward(backEnd: BackEnd, account: Account) {
  const { can, streak, pos } = dailyState(backEnd, account.id);
  if (!can) throw refuse(reason('daily.taken'), { status: 409 });
  const day = brasiliaDay(backEnd.clock.now());
  // Today's row makes a second call fail the check above.
  backEnd.store.run`INSERT OR REPLACE INTO daily_rewards VALUES (${account.id}, ${day}, ${streak + 1})`;
  raiseDeed(backEnd, account.id, 'dailyStreak', streak + 1);

  const isSeventh = pos === DAILY_WEEK.length - 1;
  const gold = DAILY_WEEK[pos];
  const gems = isSeventh ? seventhGems(backEnd) : 0;
  const tickets = isSeventh ? SEVENTH_DAY.tickets : 0;
  const vipGems = isVip(backEnd, account) ? VIP_GEMS.gems : 0;
  grant(backEnd, account.id, { gold, gems: gems + vipGems, tickets }, `daily:${day}`);
  // The VIP gems are told apart from gems, though one grant pays both.
  return { gold, gems, tickets, ...(vipGems > 0 && { vip: { gems: vipGems } }) };
}
