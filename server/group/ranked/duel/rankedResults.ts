// Every duel that was decided, once, and what each of its players was told of it.
import type { RankedGame, RankedMsg, RankedOutcome, RankedReason } from '@/group/ranked/rankedRecords';
import type { BackEnd } from '../../../BackEnd';
import type { StandingsEntry } from '../../../online/frames/serverFrames';
import { sha256 } from '../../../secrets';
import { dayStart } from '../../../time/calendar';

const HISTORY_ROWS = 20;

export type ResultFlags = Pick<RankedGame, 'left' | 'afk' | 'cheat' | 'dc'>;

/** As the standings tell it, but for the name: that may change. */
export type Run = Pick<StandingsEntry, 'id' | 'd' | 'time' | 'out' | 'finished' | 'reason' | 'model'>;

export interface DuelResult {
  accountId: number;
  /** The one with which a game that was cut off comes back. */
  ticket: string;
  team: 0 | 1;
  place: number;
  run: Run;
  outcome: RankedOutcome;
  flags: ResultFlags;
}

export interface DecidedDuel {
  id: string;
  season: number;
  /** Players a side. */
  size: number;
  verdict: RankedReason | null;
}

interface ResultRow extends Omit<DuelResult, 'ticket'> {
  matchId: string;
  at: number;
  size: number;
}

/** Throws when this duel has been decided before. */
export function saveDuel({ store, clock }: BackEnd, duel: DecidedDuel, results: readonly DuelResult[]): void {
  store.insert('ranked_matches', { ...duel, at: clock.now() });
  for (const { ticket, ...result } of results) {
    store.insert('ranked_results', { ...result, matchId: duel.id, ticketHash: sha256(ticket) });
  }
}

/** What its player is told of it, however often they ask. */
export function resultFor({ store }: BackEnd, matchId: string, ticket: string) {
  const own = store.get<ResultRow & Pick<DecidedDuel, 'verdict'>>`
    SELECT team, outcome, flags, verdict FROM ranked_results JOIN ranked_matches ON id = match_id
    WHERE match_id = ${matchId} AND ticket_hash = ${sha256(ticket)}`;
  if (!own) return null;
  const rows = store.all<{ name: string; place: number; run: Run }>`
    SELECT name, place, run FROM ranked_results JOIN accounts ON accounts.id = account_id
    WHERE match_id = ${matchId} ORDER BY place`;
  const standings = rows.map(({ run, ...shown }): StandingsEntry => ({ ...run, ...shown }));
  return { message: resultMsg(matchId, own, own.verdict), standings };
}

export function resultMsg(
  id: string,
  { team, outcome, flags }: Pick<DuelResult, 'team' | 'outcome' | 'flags'>,
  verdict: RankedReason | null,
): RankedMsg {
  const { left, afk, cheat } = flags;
  return { a: 'res', id, team, me: outcome, flags: { left, afk, cheat }, why: verdict ?? undefined };
}

/** Of the Brasília day that runs now. */
export function duelsToday({ store, clock }: BackEnd, accountId: number): Pick<DuelResult, 'outcome' | 'flags'>[] {
  return store.all`
    SELECT outcome, flags FROM ranked_results JOIN ranked_matches ON id = match_id
    WHERE account_id = ${accountId} AND at >= ${dayStart(clock.now())}`;
}

/** Newest first. */
export function historyOf({ store }: BackEnd, accountId: number, season: number): RankedGame[] {
  const rows = store.all<ResultRow>`
    SELECT match_id, at, size, team, place, outcome, flags FROM ranked_results JOIN ranked_matches ON id = match_id
    WHERE account_id = ${accountId} AND season = ${season} ORDER BY at DESC LIMIT ${HISTORY_ROWS}`;
  return rows.map(({ matchId, at, size, team, place, outcome, flags }) => {
    const { won, void: isVoid, wo, mvp, strike, delta } = outcome;
    const opp = store.column<string>`
      SELECT name FROM ranked_results JOIN accounts ON accounts.id = account_id
      WHERE match_id = ${matchId} AND team <> ${team} ORDER BY place`;
    return { at, won, void: isVoid, wo, mvp, strike, ...flags, T: size, place, n: 2 * size, opp, d: delta };
  });
}

/** How many different players somebody has met as rivals, in duels that counted. */
export function rivalsMet({ store }: BackEnd, accountId: number, season: number): number {
  return store.count`
    SELECT COUNT(DISTINCT other.account_id) FROM ranked_results AS own
    JOIN ranked_matches ON ranked_matches.id = own.match_id
    JOIN ranked_results AS other ON other.match_id = own.match_id AND other.team <> own.team
    WHERE own.account_id = ${accountId} AND season = ${season} AND own.outcome ->> 'void' IS NULL`;
}
