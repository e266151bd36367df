// The points of each player and season. A new season starts half-way back to where everybody began.
import type { RankTier } from '@/account/ranking/rankTiers';
import { currentSeason } from '@/cars/cosmetics/rankingSeasons';
import type { BackEnd } from '../../BackEnd';
import { CHALLENGER, heightOf, POINTS, type Step, stepAt } from './ladder';

export interface RankedPlayerRow {
  accountId: number;
  season: number;
  /** The points. */
  pr: number;
  /** The highest tier of the season. */
  peak: RankTier;
  shields: number;
  games: number;
  wins: number;
  streak: number;
  cooldown: number;
  ban: boolean;
  /** When the points were reached. */
  at: number;
}

export const rankedSeason = ({ clock }: BackEnd) => currentSeason(clock.now()).n;

function pointsAtStart({ store }: BackEnd, accountId: number, season: number): number {
  const last = store.get<{ pr: number; season: number }>`
    SELECT pr, season FROM ranked_players WHERE account_id = ${accountId} AND season < ${season}
    ORDER BY season DESC LIMIT 1`;
  if (!last) return POINTS.start;
  return Math.round(POINTS.start + (last.pr - POINTS.start) / 2 ** (season - last.season));
}

export function storedRanked({ store }: BackEnd, accountId: number, season: number): RankedPlayerRow | undefined {
  return store.get`SELECT * FROM ranked_players WHERE account_id = ${accountId} AND season = ${season}`;
}

/** As the player stands in the running season, whether or not they have raced in it. */
export function rankedPlayerOf(backEnd: BackEnd, accountId: number): RankedPlayerRow {
  const season = rankedSeason(backEnd);
  const stored = storedRanked(backEnd, accountId, season);
  if (stored) return stored;
  const pr = pointsAtStart(backEnd, accountId, season);
  const counts = { shields: 0, games: 0, wins: 0, streak: 0, cooldown: 0, ban: false };
  return { accountId, season, pr, peak: stepAt(pr).tier, ...counts, at: backEnd.clock.now() };
}

export function saveRankedPlayer({ store }: BackEnd, row: RankedPlayerRow): void {
  const { accountId, season, pr, peak, shields, games, wins, streak, cooldown, ban, at } = row;
  store.run`
    INSERT OR REPLACE INTO ranked_players
    VALUES (${accountId}, ${season}, ${pr}, ${peak}, ${shields}, ${games}, ${wins}, ${streak}, ${cooldown}, ${ban}, ${at})`;
}

/** In the season's ranking; 0 before the first duel. */
export function placeOf({ store }: BackEnd, { accountId, season, pr, games, at }: RankedPlayerRow): number {
  if (games === 0) return 0;
  const ahead = store.count`
    SELECT COUNT(*) FROM ranked_players
    WHERE season = ${season} AND games > 0 AND (pr > ${pr} OR (pr = ${pr} AND (at, account_id) < (${at}, ${accountId})))`;
  return ahead + 1;
}

export function stepOf(backEnd: BackEnd, row: RankedPlayerRow): Step {
  return stepAt(row.pr, row.pr >= CHALLENGER.min ? placeOf(backEnd, row) : 0);
}

/** Sets the points, and keeps the highest tier that they have reached. */
export function setPoints(backEnd: BackEnd, row: RankedPlayerRow, pr: number): Step {
  if (row.pr !== pr) row.at = backEnd.clock.now();
  row.pr = pr;
  saveRankedPlayer(backEnd, row);
  const step = stepOf(backEnd, row);
  if (heightOf(step.tier) > heightOf(row.peak)) {
    row.peak = step.tier;
    saveRankedPlayer(backEnd, row);
  }
  return step;
}

/** Those who have raced, best first. Whoever hides from the rankings keeps their place, and is marked. */
export function topRanked({ store }: BackEnd, season: number, rows: number) {
  return store.all<RankedPlayerRow & { name: string; hidden: 0 | 1 }>`
    SELECT ranked_players.*, name, hide_rank OR name_blocked AS hidden
    FROM ranked_players JOIN accounts ON accounts.id = account_id
    WHERE season = ${season} AND games > 0 ORDER BY pr DESC, at, account_id LIMIT ${rows}`;
}

/**
 * Of a walk over all who have driven a duel in that season, in the order of their ids: 0 after the last one. The `+`
 * keeps SQLite from sorting the whole season by them at every step.
 */
export function nextRanked({ store }: BackEnd, season: number, lastId: number): number {
  return store.count`
    SELECT account_id FROM ranked_players WHERE +season = ${season} AND games > 0 AND account_id > ${lastId}
    ORDER BY account_id LIMIT 1`;
}

/** What a profile shows of it, once there has been a duel. */
export function rankedStanding(
  backEnd: BackEnd,
  accountId: number,
): { t: RankTier; d: number; pr: number } | undefined {
  const row = rankedPlayerOf(backEnd, accountId);
  if (row.games === 0) return undefined;
  const { tier, div, pr } = stepOf(backEnd, row);
  return { t: tier, d: div, pr };
}
