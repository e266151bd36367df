/** What the game remembers of the rankings between runs. */
import type { BoardRow, DailyInfo } from '../api/rankings';

export class Standings {
  /** The daily challenge as the server last told it. */
  dailyInfo: DailyInfo | null = null;
  /** The boards beside the mode cards, or why one could not be had, and when they were asked for. */
  readonly mini: Partial<Record<'solo' | 'chase', BoardRow[] | string>> = {};
  miniAt = -Infinity;
}
