// What the user record says of a player's standing. The records are the running season's, like the boards.
import type { Board, SeasonBoard } from '@/account/ranking/boards';
import type { BackEnd } from '../BackEnd';
import { mainPeriod, pastSeasonScores, podiumPlaces, scoreOf } from './scores';

/**
 * One ended season as the player's record shows it. A board without a row for that season stays at
 * 0 in both records, so a lone solo run of 2000 at place 2 gives 2000 and 2 for solo and 0 for
 * chase, free and km.
 */
interface SeasonBest {
  /** "S1" */
  short: string;
  best: Record<SeasonBoard, number>;
  /** The final places; 0 outside the board. */
  pos: Record<SeasonBoard, number>;
}

const NOTHING = { solo: 0, chase: 0, free: 0, km: 0 } as const;

export function rankingFields(backEnd: BackEnd, accountId: number) {
  const now = backEnd.clock.now();
  // Takes `now` from outside so that the five values are read at one instant; a season turning in
  // between can't mix two periods. For wins the period is all time, so that value outlives the
  // season.
  const own = (board: Board) => scoreOf(backEnd, board, mainPeriod(board, now), accountId);
  return {
    best: own('solo'),
    bestChase: own('chase'),
    bestFree: own('free'),
    odoSeason: own('km'),
    wins: own('wins'),
    pod: podiumPlaces(backEnd).get(accountId) ?? 0,
    seasonBest: pastSeasons(backEnd, accountId),
  };
}

function pastSeasons(backEnd: BackEnd, accountId: number): SeasonBest[] {
  const seasons = new Map<string, SeasonBest>();
  for (const { period, board, value, place } of pastSeasonScores(backEnd, accountId)) {
    // Both records get their own copy of the zeros, because the lines below write into them;
    // sharing one object would mix values with places.
    const season = seasons.get(period) ?? { short: period.toUpperCase(), best: { ...NOTHING }, pos: { ...NOTHING } };
    season.best[board] = value;
    season.pos[board] = place;
    seasons.set(period, season);
  }
  // A map keeps the order of first insertion, so the seasons come out as the query sorted them,
  // the latest ended first.
  return [...seasons.values()];
}
