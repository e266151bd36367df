// The days of each account: what it did, the pass XP of its runs, and the missions that it was paid for. A day stays until
// all of it is paid.
import { brasiliaDay } from '@/base/brasilia';
import type { BackEnd } from '../../BackEnd';
import type { Deeds } from './missionDeeds';

export interface ProgressDay {
  day: string;
  deeds: Deeds;
  runXp: number;
  claimed: string[];
}

export function progressDayOf({ store, clock }: BackEnd, accountId: number | null): ProgressDay {
  const day = brasiliaDay(clock.now());
  const stored = store.get<ProgressDay>`SELECT * FROM progress_days WHERE account_id = ${accountId} AND day = ${day}`;
  return stored ?? { day, deeds: {}, runXp: 0, claimed: [] };
}

/** Answers the days that are over, and forgets them. */
export function takeEndedDays({ store, clock }: BackEnd, accountId: number): ProgressDay[] {
  const today = brasiliaDay(clock.now());
  return store.all`DELETE FROM progress_days WHERE account_id = ${accountId} AND day < ${today} RETURNING *`;
}

export function saveProgressDay({ store }: BackEnd, accountId: number, today: ProgressDay): void {
  const { day, deeds, runXp, claimed } = today;
  store.run`INSERT OR REPLACE INTO progress_days VALUES (${accountId}, ${day}, ${deeds}, ${runXp}, ${claimed})`;
}
