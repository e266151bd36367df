// Every reported run, and what an account's runs add up to.
import type { ReportedMode } from '@/account/runs/runRules';
import { brasiliaDay, endOfDay } from '@/base/brasilia';
import type { BackEnd } from '../BackEnd';
import { DAY_MS } from '../time/calendar';
import type { RunCounts } from './runGold';

export interface Run extends RunCounts {
  accountId: number;
  startedAt: number;
  mode: ReportedMode;
  model: string;
}

/** In metres. A shorter run is no race that was finished. */
export const RACE_LEAST_M = 500;

/** Answers the run's id. */
export function logRun({ store }: BackEnd, run: Run, gold: number): number {
  store.run`
    INSERT INTO run_totals VALUES (${run.accountId}, 1, ${run.distance}, ${run.nearMisses}, ${run.escapes}, ${run.boostTime})
    ON CONFLICT DO UPDATE SET races = races + 1, odo = odo + excluded.odo, near_misses = near_misses + excluded.near_misses,
      escapes = escapes + excluded.escapes, boost_time = boost_time + excluded.boost_time`;
  return store.insert('runs', { ...run, gold });
}

export function goldOnDayOf({ store }: BackEnd, { accountId, startedAt }: Run): number {
  const end = endOfDay(brasiliaDay(startedAt));
  return store.count`
    SELECT SUM(gold) FROM runs WHERE account_id = ${accountId} AND started_at >= ${end - DAY_MS} AND started_at < ${end}`;
}

/** `odo` is in metres. */
export function runTotals({ store }: BackEnd, accountId: number): { races: number; odo: number } {
  return store.get`SELECT races, odo FROM run_totals WHERE account_id = ${accountId}` ?? { races: 0, odo: 0 };
}

/** Counted up to `most`. For whatever is only for those who really play: a few seconds on the road are no race. */
export function racesDriven({ store }: BackEnd, accountId: number, most: number): number {
  return store.count`
    SELECT COUNT(*) FROM (
      SELECT 1 FROM runs WHERE account_id = ${accountId} AND distance >= ${RACE_LEAST_M} LIMIT ${most})`;
}

/** The runs of at least so many metres since that time, and the distance of them all. */
export function runsSince({ store }: BackEnd, accountId: number, since: number, metres: number) {
  const sums = store.get<{ runs: number; metres: number | null }>`
    SELECT COUNT(*) AS runs, SUM(distance) AS metres FROM runs
    WHERE account_id = ${accountId} AND started_at >= ${since} AND distance >= ${metres}`;
  return { runs: sums?.runs ?? 0, km: Math.floor((sums?.metres ?? 0) / 1000) };
}
