// The accounts' XP and their "2x XP" boosts, as stored and as the user record tells them.
import { firstOpenDay } from '@/account/runs/runRules';
import type { LevelState } from '@/progress/levels/levelRecords';
import type { BackEnd } from '../../BackEnd';
import { HIGHEST_LEVEL, levelAt, levelStart } from './xpRules';

export interface AccountLevel {
  xp: number;
  /** The minutes of each saved boost. */
  boosts: number[];
  boostFrom: number;
  boostUntil: number;
  credited: number;
}

const NEWCOMER: AccountLevel = { xp: 0, boosts: [], boostFrom: 0, boostUntil: 0, credited: 0 };

export function accountLevel({ store }: BackEnd, accountId: number): AccountLevel {
  return (
    store.get<AccountLevel>`
      SELECT xp, boosts, boost_from, boost_until, credited FROM account_levels WHERE account_id = ${accountId}` ??
    NEWCOMER
  );
}

export function saveAccountLevel({ store }: BackEnd, accountId: number, level: AccountLevel): void {
  const { xp, boosts, boostFrom, boostUntil, credited } = level;
  store.run`
    INSERT OR REPLACE INTO account_levels (account_id, xp, boosts, boost_from, boost_until, credited)
    VALUES (${accountId}, ${xp}, ${boosts}, ${boostFrom}, ${boostUntil}, ${credited})`;
}

export function levelOf(backEnd: BackEnd, accountId: number): number {
  return levelAt(accountLevel(backEnd, accountId).xp);
}

/** The user record's `lv`. */
export function levelState(backEnd: BackEnd, accountId: number): LevelState {
  const { xp, boosts, boostUntil, credited } = accountLevel(backEnd, accountId);
  const n = levelAt(xp);
  const a = levelStart(n);
  const b = n < HIGHEST_LEVEL ? levelStart(n + 1) : a;
  return { n, xp, a, b, x2u: boostUntil, x2n: boosts.length, ...(credited > 0 && { rl: credited }) };
}

export function xpOnDay({ store }: BackEnd, accountId: number, day: string): number {
  return store.count`SELECT xp FROM xp_days WHERE account_id = ${accountId} AND day = ${day}`;
}

export function addToDay({ store }: BackEnd, accountId: number, day: string, xp: number): void {
  store.run`INSERT INTO xp_days VALUES (${accountId}, ${day}, ${xp}) ON CONFLICT DO UPDATE SET xp = xp + excluded.xp`;
}

export function forgetOldXpDays({ store, clock }: BackEnd): boolean {
  return store.deleteSome`DELETE FROM xp_days WHERE day < ${firstOpenDay(clock.now())}`;
}
