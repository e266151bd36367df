// The times and points of each meet as they are stored, and the boards that are made of them.
import { MEET_RULES, type MeetBoard, type MeetTrial } from '@/group/meet/meetRecords';
import { type Account, accountById } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { racesDriven } from '../../runs/runLog';
import { suspendedIds } from '../../social/staff/silences';
import { DAY_MS } from '../../time/calendar';
import type { Meet } from './meetCalendar';

const ROWS_SHOWN = 10;

export interface Best {
  accountId: number;
  /** Seconds, or the points of a drift. */
  value: number;
}

/** All who have one at that trial and are not suspended, best first; of two equal ones, whoever drove first. */
export function bestsOf(backEnd: BackEnd, { day }: Pick<Meet, 'day'>, trial: MeetTrial): Best[] {
  const sign = trial === 'drift' ? -1 : 1;
  const suspended = suspendedIds(backEnd);
  const bests = backEnd.store.all<Best>`
    SELECT account_id, value FROM meet_bests WHERE day = ${day} AND trial = ${trial} ORDER BY ${sign} * value, at`;
  return bests.filter(({ accountId }) => !suspended.includes(accountId));
}

/** Answers whether it is the player's best of the night. */
export function enterBest(
  { store, clock }: BackEnd,
  { day }: Pick<Meet, 'day'>,
  trial: MeetTrial,
  best: Best,
): boolean {
  const { accountId, value } = best;
  const sign = trial === 'drift' ? -1 : 1;
  return (
    store.run`
      INSERT INTO meet_bests VALUES (${day}, ${trial}, ${accountId}, ${value}, ${clock.now()})
      ON CONFLICT DO UPDATE SET value = excluded.value, at = excluded.at
      WHERE ${sign} * excluded.value < ${sign} * value` > 0
  );
}

export function wipeBests({ store }: BackEnd, { day }: Meet, accountId: number): void {
  store.run`DELETE FROM meet_bests WHERE day = ${day} AND account_id = ${accountId}`;
}

export function noteVisit({ store }: BackEnd, { day }: Meet, accountId: number): void {
  store.run`INSERT OR IGNORE INTO meet_visits VALUES (${accountId}, ${day})`;
}

export function countVisits({ store }: BackEnd, accountId: number): number {
  return store.count`SELECT COUNT(*) FROM meet_visits WHERE account_id = ${accountId}`;
}

function isNew({ clock }: BackEnd, { createdAt }: Account): boolean {
  return clock.now() - createdAt < MEET_RULES.dias * DAY_MS;
}

/** Whether the account may win prizes. */
export function isEligible(backEnd: BackEnd, account: Account): boolean {
  return !isNew(backEnd, account) && racesDriven(backEnd, account.id, MEET_RULES.corridas) >= MEET_RULES.corridas;
}

export interface Ranking {
  total: number;
  top: { pos: number; name: string; nova?: boolean; value: number }[];
  /** By account. */
  ranks: ReadonlyMap<number, { pos: number; value: number }>;
}

export function rankingOf(backEnd: BackEnd, meet: Pick<Meet, 'day'>, trial: MeetTrial): Ranking {
  const bests = bestsOf(backEnd, meet, trial);
  return {
    total: bests.length,
    top: bests.slice(0, ROWS_SHOWN).map(({ accountId, value }, index) => {
      const account = accountById(backEnd, accountId);
      return { pos: index + 1, name: account.name, nova: isNew(backEnd, account) || undefined, value };
    }),
    ranks: new Map(bests.map(({ accountId, value }, index) => [accountId, { pos: index + 1, value }])),
  };
}

/** @param drift only at the place that has it */
export function boardOf(times: Ranking, drift: Ranking | undefined, accountId?: number): MeetBoard {
  const mine = accountId === undefined ? undefined : times.ranks.get(accountId);
  const myDrift = accountId === undefined ? undefined : drift?.ranks.get(accountId);
  return {
    top: times.top.map(({ value: t, ...row }) => ({ ...row, t })),
    total: times.total,
    me: mine && { pos: mine.pos, t: mine.value },
    drift: drift && {
      top: drift.top.map(({ pos, name, value: p }) => ({ pos, name, p })),
      total: drift.total,
      me: myDrift && { pos: myDrift.pos, p: myDrift.value },
    },
  };
}
