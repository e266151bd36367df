/** The five rankings and their seasons, as the game and its server both know them. */
import {
  currentSeason,
  SEASON_TIERS,
  type Season,
  type SeasonPrizeRow,
  seasonPrizeTable,
} from '@/cars/cosmetics/rankingSeasons';

export const BOARDS = ['solo', 'chase', 'free', 'wins', 'km'] as const;
export type Board = (typeof BOARDS)[number];

/** The boards that start anew with each season. Wins count for ever. */
export const SEASON_BOARDS = { solo: 'Recorde', chase: 'Perseguição', free: 'Pista livre', km: 'KM rodados' } as const;
export type SeasonBoard = keyof typeof SEASON_BOARDS;

export const BOARD_NAMES = { ...SEASON_BOARDS, wins: 'Vitórias' } as const;

export const BOARD_ROWS = 100;
export const PODIUM_PLACES = SEASON_TIERS.pod.to;
/** The places that win a prize when a day, a month or a season ends. */
export const PRIZE_PLACES = SEASON_TIERS.top.to;
/** For the first of the daily challenge. */
export const DAILY_WINNER = { gold: 2000, gems: 30, tickets: 10 } as const;

export interface SeasonInfo extends Season {
  /** The clock of whoever made the record. */
  now: number;
  boards: Readonly<Record<string, string>>;
  prizes: readonly SeasonPrizeRow[];
  top: number;
  /** A season that has just ended, while its prizes are on their way. */
  closing?: Pick<Season, 'id' | 'name'>;
}

export function defaultSeasonInfo(now: number): SeasonInfo {
  const season = currentSeason(now);
  return { ...season, now, boards: SEASON_BOARDS, prizes: seasonPrizeTable(season.n), top: PRIZE_PLACES };
}
