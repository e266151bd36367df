/** A guest's longest run of each kind, kept on the device for the account that they may yet sign in to. */
import { brasiliaDay } from '@/base/brasilia';
import { SECOND_MS } from '@/base/durations';
import { asRecord, isFiniteNumber } from '@/base/fields';
import { readRecord, removeKey, writeJson } from '@/base/storage';
import type { Score } from '../client/runReports';
import { SOLO_MODES, TICKET_LIFE_MS } from './runRules';
import type { Standings } from './Standings';

const KEY = 'corvena.guestRun';

/** Each has a ranking of its own. */
const SCORE_KINDS = [...SOLO_MODES, 'daily'] as const;
export type ScoreKind = (typeof SCORE_KINDS)[number];

interface GuestRun {
  distance: number;
  seconds: number;
  ticket: string;
  car?: string;
  startedAt: number;
}

export type GuestRuns = Partial<Record<ScoreKind, GuestRun>>;

/** As they were written down before the page was loaded anew. */
export function readGuestRuns(): GuestRuns {
  const stored = readRecord(KEY);
  const runs: GuestRuns = {};
  for (const kind of SCORE_KINDS) {
    // Earlier versions of the game kept a single run, with its mode.
    const run = asRecord(stored.mode === kind ? stored : stored[kind]);
    if (isGuestRun(run)) runs[kind] = run;
  }
  return runs;
}

function isGuestRun(run: object): run is GuestRun {
  const { distance, seconds, ticket, startedAt } = run as Partial<GuestRun>;
  const whole = isFiniteNumber(distance) && isFiniteNumber(seconds) && typeof ticket === 'string';
  return whole && isFiniteNumber(startedAt) && Date.now() - startedAt < TICKET_LIFE_MS;
}

/** Without a ticket the ranking would refuse it. */
export async function keepGuestRun(
  standings: Standings,
  kind: ScoreKind,
  { distance, seconds, papers }: Required<Score>,
): Promise<void> {
  const startedAt = Date.now() - seconds * SECOND_MS;
  const ticket = await papers.ticket;
  const { guestRuns } = standings;
  if (!ticket || distance < longestBefore(guestRuns, kind, startedAt)) return;
  guestRuns[kind] = { distance, seconds, ticket, car: papers.car, startedAt };
  writeJson(KEY, guestRuns);
}

/** Each day has a challenge of its own. */
function longestBefore(runs: GuestRuns, kind: ScoreKind, startedAt: number): number {
  const kept = runs[kind];
  const isOther = kind === 'daily' && kept && brasiliaDay(kept.startedAt) !== brasiliaDay(startedAt);
  return kept && !isOther ? kept.distance : 0;
}

/** Answers them as they are to be sent. They are kept no longer. */
export function takeGuestRuns(standings: Standings): [ScoreKind, Score][] {
  const taken = Object.entries(standings.guestRuns) as [ScoreKind, GuestRun][];
  standings.guestRuns = {};
  removeKey(KEY);
  return taken.map(([kind, { distance, seconds, ticket, car }]) => {
    return [kind, { distance, seconds, papers: { ticket: Promise.resolve(ticket), car } }];
  });
}
