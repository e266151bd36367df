/** What the game remembers of the rankings between runs. */
import type { RunMode } from '@/core/run/RunState';
import type { BoardRow, DailyInfo } from '../api/rankings';
import type { Score } from '../client/runReports';

export class Standings {
  /** A guest's run, kept for the account that they may yet sign in to. */
  pendingRun: { mode: RunMode; score: Score } | null = null;
  /** The daily challenge as the server last told it. */
  dailyInfo: DailyInfo | null = null;
  /** The boards beside the mode cards, or why one could not be had, and when they were asked for. */
  readonly mini: Partial<Record<'solo' | 'chase', BoardRow[] | string>> = {};
  miniAt = -Infinity;
}
