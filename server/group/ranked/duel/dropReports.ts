// What games report of the duels that they were cut off from, so that staff can tell a bad network from a pulled plug.
import type { BackEnd } from '../../../BackEnd';
import type { Heard } from '../../../online/frames/clientFrames';
import { DAY_MS } from '../../../time/calendar';

const KEPT = { ms: 30 * DAY_MS, ofAccount: 20 } as const;

type DropReport = NonNullable<Heard<'rkback'>['dq']>;

interface DropRow {
  name: string;
  matchId: string;
  at: number;
  report: DropReport;
}

/** The latest of a duel replaces those of earlier attempts to return. */
export function saveDrop({ store, clock }: BackEnd, accountId: number, report: DropReport | undefined): void {
  if (!report) return;
  store.run`
    INSERT OR REPLACE INTO ranked_drops VALUES (${accountId}, ${report.id}, ${clock.now()}, ${report})`;
  // A game may tell of duels that never were.
  store.keepNewest(KEPT.ofAccount)`DELETE FROM ranked_drops WHERE account_id = ${accountId}`;
}

export function latestDrops({ store }: BackEnd, rows: number): DropRow[] {
  return store.all`
    SELECT name, match_id, at, report FROM ranked_drops JOIN accounts ON accounts.id = account_id
    ORDER BY at DESC LIMIT ${rows}`;
}

export function forgetOldDrops({ store, clock }: BackEnd): boolean {
  return store.deleteSome`DELETE FROM ranked_drops WHERE at < ${clock.now() - KEPT.ms}`;
}
