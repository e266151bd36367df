// The log of all that staff and Support do to players, refused attempts too. It is only ever added to.
import { LOGGED_ACTS, type LogDetails, type LoggedAct, type ModLogEntry } from '@/social/staff/staffRecords';
import type { BackEnd } from '../../BackEnd';
import { Refusal } from '../../http/reasons';
import { DAY_MS, HOUR_MS } from '../../time/calendar';

const SHOWN = { ms: 7 * DAY_MS, lines: 1000, ofPlayer: 30 } as const;
const FORGED = { max: 10, perMs: HOUR_MS } as const;

export interface Attempt {
  byId: number | null;
  role: ModLogEntry['role'];
  act: LoggedAct;
  targetId: number | null;
  reason?: string;
  details?: LogDetails;
}

interface Row extends Required<Omit<Attempt, 'targetId' | 'byId'>> {
  at: number;
  refusal: string;
  target: string | null;
  author: string | null;
}

export function noteAct({ store, clock }: BackEnd, { reason = '', details = {}, ...attempt }: Attempt, refusal = '') {
  store.insert('staff_log', { ...attempt, at: clock.now(), refusal, reason, details });
}

/** An act of somebody who has no such role, or whose role rests. Nobody fills the log that way. */
export function noteForged(backEnd: BackEnd, attempt: Attempt & { byId: number }, refusal: Refusal): Refusal {
  if (backEnd.tally.take(`forged ${attempt.byId}`, FORGED)) noteAct(backEnd, attempt, refusal.reason.text);
  return refusal;
}

/**
 * Does it and logs it; what was done may turn out to have another name. What was refused leaves nothing behind but its
 * line in the log, so the refusal is answered, and must be returned.
 */
export function logged<Done extends { act?: LoggedAct; details?: LogDetails }>(
  backEnd: BackEnd,
  attempt: Attempt,
  act: () => Done,
) {
  try {
    const done = backEnd.store.transaction(act);
    noteAct(backEnd, { ...attempt, act: done.act ?? attempt.act, details: { ...attempt.details, ...done.details } });
    return done;
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    noteAct(backEnd, attempt, error.reason.text);
    return error;
  }
}

/** How many of these acts somebody has done since then. */
export function countActs({ store }: BackEnd, byId: number, acts: readonly LoggedAct[], since: number): number {
  return store.count`
    SELECT COUNT(*) FROM staff_log
    WHERE by_id = ${byId} AND refusal = '' AND at > ${since} AND act IN (SELECT value FROM json_each(${acts}))`;
}

function entryOf({ details, refusal, target, author, reason, ...row }: Row): ModLogEntry {
  return {
    ...details,
    ...row,
    ok: refusal === '',
    why: refusal || undefined,
    tgt: target ?? undefined,
    by: author ?? undefined,
    reason: reason || undefined,
  };
}

/** The latest first; all of them, or what was done by one player or to them. */
export function sharedLog({ store, clock }: BackEnd, aboutId: number | null): ModLogEntry[] {
  return store.all<Row>`
    SELECT at, staff_log.role, act, refusal, reason, details, targets.name AS target, authors.name AS author
    FROM staff_log LEFT JOIN accounts targets ON targets.id = target_id LEFT JOIN accounts authors ON authors.id = by_id
    WHERE at > ${clock.now() - SHOWN.ms} AND act IN (SELECT value FROM json_each(${LOGGED_ACTS}))
      AND (${aboutId} IS NULL OR target_id = ${aboutId} OR by_id = ${aboutId})
    ORDER BY staff_log.id DESC LIMIT ${SHOWN.lines}`.map(entryOf);
}

/** What was ever done to a player, or tried. */
export function historyOf({ store }: BackEnd, accountId: number): ModLogEntry[] {
  return store.all<Row>`
    SELECT at, staff_log.role, act, refusal, reason, details, NULL AS target, authors.name AS author
    FROM staff_log LEFT JOIN accounts authors ON authors.id = by_id
    WHERE target_id = ${accountId} AND act IN (SELECT value FROM json_each(${LOGGED_ACTS}))
    ORDER BY staff_log.id DESC LIMIT ${SHOWN.ofPlayer}`.map(entryOf);
}

/** What a member of Support has done as such. */
export function ownLog({ store, clock }: BackEnd, accountId: number): ModLogEntry[] {
  return store.all<Row>`
    SELECT at, staff_log.role, act, refusal, reason, details, targets.name AS target, NULL AS author
    FROM staff_log LEFT JOIN accounts targets ON targets.id = target_id
    WHERE by_id = ${accountId} AND staff_log.role = 'sup' AND at > ${clock.now() - SHOWN.ms}
    ORDER BY staff_log.id DESC LIMIT ${SHOWN.lines}`.map(entryOf);
}
