/** A guest's run, kept on the device for the account that they may yet sign in to. There is one: the latest mode's longest. */
import { SECOND_MS } from '@/base/durations';
import { isFiniteNumber, isOneOf } from '@/base/fields';
import { readRecord, removeKey, writeJson } from '@/base/storage';
import type { RunMode } from '@/core/run/RunState';
import type { Score } from '../client/runReports';
import { SOLO_MODES, TICKET_LIFE_MS } from './runRules';
import type { Standings } from './Standings';

const KEY = 'corvena.guestRun';

export interface GuestRun {
  mode: RunMode;
  score: Score;
}

/** As it was written down before the page was loaded anew. */
export function readGuestRun(): GuestRun | null {
  const { mode, distance, seconds, ticket, car, startedAt } = readRecord(KEY);
  if (!isOneOf(mode, SOLO_MODES) || !isFiniteNumber(distance) || !isFiniteNumber(seconds)) return null;
  if (typeof ticket !== 'string' || !isFiniteNumber(startedAt) || Date.now() - startedAt > TICKET_LIFE_MS) return null;
  const papers = { ticket: Promise.resolve(ticket), car: typeof car === 'string' ? car : undefined };
  return { mode, score: { distance, seconds, papers } };
}

export async function keepGuestRun(standings: Standings, run: GuestRun): Promise<void> {
  const { mode, score } = run;
  const kept = standings.pendingRun;
  if (kept?.mode === mode && score.distance < kept.score.distance) return;
  standings.pendingRun = run;
  const { distance, seconds, papers } = score;
  const ticket = await papers?.ticket;
  const startedAt = Date.now() - seconds * SECOND_MS;
  if (standings.pendingRun === run) writeJson(KEY, { mode, distance, seconds, ticket, car: papers?.car, startedAt });
}

/** Answers the run, which is kept no longer. */
export function takeGuestRun(standings: Standings): GuestRun | null {
  const run = standings.pendingRun;
  standings.pendingRun = null;
  removeKey(KEY);
  return run;
}
