// The scores table: for every board and period, each player's best run or the sum of their runs.
import { type Board, PODIUM_PLACES, type SeasonBoard } from '@/account/ranking/boards';
import { brasiliaDay, brasiliaMonth, endOfDay, endOfMonth } from '@/base/brasilia';
import { currentSeason } from '@/cars/cosmetics/rankingSeasons';
import type { BackEnd } from '../BackEnd';
import { SECOND_MS } from '../time/calendar';

export type ScoreBoard = Board | 'daily';
export type PeriodKind = 'day' | 'month' | 'season';

const FOR_EVER = 'all';
const SUMMED: readonly ScoreBoard[] = ['km', 'wins'];
/** Whose first three wear the mark of their place beside the name. */
const PODIUM_BOARDS = ['solo', 'chase', 'free'] as const satisfies readonly Board[];

export interface Score {
  accountId: number;
  value: number;
  seconds: number;
  car: string;
  /** When the run began, which decides the periods that the score belongs to. */
  startedAt: number;
}

interface Placed {
  accountId: number;
  name: string;
  value: number;
}

/** The period that a board shows first: the day, the season, or for wins all time. */
export function mainPeriod(board: ScoreBoard, time: number): string {
  if (board === 'daily') return brasiliaDay(time);
  return board === 'wins' ? FOR_EVER : currentSeason(time).id;
}

/** Answers whether the player's value in the board's main period has grown. */
export function enterScore(backEnd: BackEnd, board: ScoreBoard, score: Score): boolean {
  if (score.value <= 0) return false;
  const main = mainPeriod(board, score.startedAt);
  const before = scoreOf(backEnd, board, main, score.accountId);
  for (const period of openPeriods(backEnd, board, score.startedAt)) writeScore(backEnd, board, period, score);
  return scoreOf(backEnd, board, main, score.accountId) > before;
}

/** The periods that a score of this time counts in, each noted for its closing. */
function openPeriods({ store }: BackEnd, board: ScoreBoard, time: number): string[] {
  const open = (kind: PeriodKind, period: string, endsAt: number) => {
    store.run`INSERT OR IGNORE INTO score_periods VALUES (${period}, ${kind}, ${endsAt})`;
    return period;
  };
  const [day, month, season] = [brasiliaDay(time), brasiliaMonth(time), currentSeason(time)];
  if (board === 'daily') return [open('day', day, endOfDay(day))];
  const periods = [FOR_EVER, open('month', month, endOfMonth(month))];
  return board === 'wins' ? periods : [...periods, open('season', season.id, season.end + SECOND_MS)];
}

function writeScore(backEnd: BackEnd, board: ScoreBoard, period: string, score: Score): void {
  const { accountId, seconds, car } = score;
  const held = scoreOf(backEnd, board, period, accountId);
  const value = SUMMED.includes(board) ? held + score.value : score.value;
  if (value <= held) return;
  backEnd.store.run`
    INSERT INTO scores VALUES (${accountId}, ${period}, ${board}, ${value}, ${seconds}, ${car}, ${backEnd.clock.now()}, 0)
    ON CONFLICT DO UPDATE SET value = excluded.value, seconds = excluded.seconds, car = excluded.car, at = excluded.at`;
}

export function scoreOf({ store }: BackEnd, board: ScoreBoard, period: string, accountId: number): number {
  return store.count`SELECT value FROM scores WHERE account_id = ${accountId} AND period = ${period} AND board = ${board}`;
}

/**
 * Best first, and of two equals the one who got there first. Hidden players are left out unless asked for, and whoever is
 * suspended in any case: they win no prize either.
 */
export function topScores(
  { store, clock }: BackEnd,
  board: ScoreBoard,
  period: string,
  rows: number,
  { hiddenToo = false } = {},
): Placed[] {
  // CROSS JOIN keeps the planner on the index of places, so it reads hardly more rows than it answers.
  return store.all<Placed>`
    SELECT account_id, name, value FROM scores CROSS JOIN accounts ON id = account_id
    WHERE board = ${board} AND period = ${period} AND NOT name_blocked AND (${hiddenToo} OR NOT hide_rank)
      AND NOT EXISTS (SELECT 1 FROM silences WHERE account_id = id AND kind = 'online' AND until > ${clock.now()})
    ORDER BY value DESC, at, scores.account_id LIMIT ${rows}`;
}

/** How many have driven the day's challenge. */
export function dailyPlayers({ store }: BackEnd, day: string): number {
  return store.count`SELECT SUM(players) FROM daily_steps WHERE period = ${day}`;
}

/** A player's place among all who have, however far down; null without a result. */
export function dailyPlace({ store }: BackEnd, day: string, accountId: number) {
  const own = store.get<{ value: number; at: number }>`
    SELECT value, at FROM scores WHERE account_id = ${accountId} AND period = ${day} AND board = 'daily'`;
  if (!own) return null;
  const km = Math.floor(own.value / 1000);
  const farther = store.count`SELECT SUM(players) FROM daily_steps WHERE period = ${day} AND km > ${km}`;
  const ahead = store.count`
    SELECT COUNT(*) FROM scores
    WHERE board = 'daily' AND period = ${day} AND value >= ${own.value} AND value < ${(km + 1) * 1000}
      AND (value > ${own.value} OR (at, account_id) < (${own.at}, ${accountId}))`;
  return { pos: farther + ahead + 1, value: own.value };
}

/** Everybody who stands on a podium now, with their best place. */
export function podiumPlaces(backEnd: BackEnd): Map<number, number> {
  const places = new Map<number, number>();
  for (const board of PODIUM_BOARDS) {
    const podium = topScores(backEnd, board, mainPeriod(board, backEnd.clock.now()), PODIUM_PLACES);
    for (const [index, { accountId }] of podium.entries()) {
      places.set(accountId, Math.min(index + 1, places.get(accountId) ?? PODIUM_PLACES));
    }
  }
  return places;
}

/** Oldest first. */
export function endedPeriods({ store }: BackEnd, kind: PeriodKind, now: number): string[] {
  return store.column`SELECT period FROM score_periods WHERE kind = ${kind} AND ends_at <= ${now} ORDER BY ends_at`;
}

export function keepPlace({ store }: BackEnd, board: Board, period: string, accountId: number, place: number): void {
  store.run`UPDATE scores SET place = ${place} WHERE account_id = ${accountId} AND period = ${period} AND board = ${board}`;
}

/** A player's results in the seasons that are over, the latest first. */
export function pastSeasonScores({ store, clock }: BackEnd, accountId: number) {
  return store.all<{ period: string; board: SeasonBoard; value: number; place: number }>`
    SELECT period, board, value, place FROM scores JOIN score_periods USING (period)
    WHERE account_id = ${accountId} AND kind = 'season' AND ends_at <= ${clock.now()} ORDER BY ends_at DESC`;
}
