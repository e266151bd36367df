// The gold that a guest's runs have earned. It waits under the device's id for the first account that asks for it.
import { brasiliaDay } from '@/base/brasilia';
import type { BackEnd } from '../BackEnd';
import { DAY_MS } from '../time/calendar';
import { earn } from '../wallet/ledger';
import { goldOfRun, type RunCounts } from './runGold';

/** No more waits for a device. Device ids cost nothing, so an account collects no more in a day either. */
const MOST_WAITING = 500;
/** After the device's last run. */
const KEPT_MS = 365 * DAY_MS;

interface GuestGold {
  waiting: number;
  day: string;
  dayGold: number;
}

function guestGoldOf({ store }: BackEnd, dev: string): GuestGold {
  return store.get<GuestGold>`SELECT * FROM guest_gold WHERE dev = ${dev}` ?? { waiting: 0, day: '', dayGold: 0 };
}

export function payGuest(backEnd: BackEnd, dev: string, run: RunCounts): { gold: number; pending: number } {
  const { waiting, day, dayGold } = guestGoldOf(backEnd, dev);
  const today = brasiliaDay(backEnd.clock.now());
  const earnedToday = day === today ? dayGold : 0;
  const gold = Math.min(goldOfRun(run, earnedToday), MOST_WAITING - waiting);
  backEnd.store
    .run`INSERT OR REPLACE INTO guest_gold VALUES (${dev}, ${waiting + gold}, ${today}, ${earnedToday + gold})`;
  return { gold, pending: waiting + gold };
}

/** Answers the gold that was handed over. */
export function claimGuestGold(backEnd: BackEnd, dev: string, accountId: number): number {
  const { store, clock } = backEnd;
  const today = brasiliaDay(clock.now());
  const claimedToday = store.count`SELECT gold FROM guest_claims WHERE account_id = ${accountId} AND day = ${today}`;
  const gold = Math.min(guestGoldOf(backEnd, dev).waiting, MOST_WAITING - claimedToday);
  if (gold === 0) return 0;
  store.run`UPDATE guest_gold SET waiting = waiting - ${gold} WHERE dev = ${dev}`;
  store.run`INSERT OR REPLACE INTO guest_claims VALUES (${accountId}, ${today}, ${claimedToday + gold})`;
  earn(backEnd, accountId, 'gold', gold, `guest:${today}`);
  return gold;
}

export function forgetOldGuests({ store, clock }: BackEnd): boolean {
  return store.deleteSome`DELETE FROM guest_gold WHERE day < ${brasiliaDay(clock.now() - KEPT_MS)}`;
}
