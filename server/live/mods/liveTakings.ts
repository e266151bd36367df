// What an account has got today of everything that live modifiers give only so much of.
import { firstOpenDay } from '@/account/runs/runRules';
import { brasiliaDay } from '@/base/brasilia';
import type { LiveModId } from '@/live/liveRecords';
import type { BackEnd } from '../../BackEnd';

/**
 * The trail is no modifier, but its gems are counted in the same table.
 */
export type Taking = LiveModId | 'trail';

export function takenOn({ store }: BackEnd, accountId: number, day: string, what: Taking): number {
  return store.count`SELECT count FROM live_takings WHERE account_id = ${accountId} AND day = ${day} AND what = ${what}`;
}

/**
 * The day is Brasília's, so the count starts afresh at midnight there, not at midnight UTC.
 */
export function takenToday(backEnd: BackEnd, accountId: number, what: Taking): number {
  return takenOn(backEnd, accountId, brasiliaDay(backEnd.clock.now()), what);
}

/**
 * Adds to what the day already has: 3 and then 2 make 5. No cap is checked here, so callers must
 * limit the count first.
 */
export function noteTaken({ store }: BackEnd, accountId: number, day: string, what: Taking, count: number): void {
  store.run`
    INSERT INTO live_takings VALUES (${accountId}, ${day}, ${what}, ${count})
    ON CONFLICT DO UPDATE SET count = count + excluded.count`;
}

/**
 * Days on which a run can still be booked keep their counts.
 */
export function forgetOldTakings({ store, clock }: BackEnd): boolean {
  return store.deleteSome`DELETE FROM live_takings WHERE day < ${firstOpenDay(clock.now())}`;
}
