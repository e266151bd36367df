/** The standings after an online race, which may still be running for others. */
import type { Game } from '@/core/Game';
import type { MatchRecord, StandingsEntry, WinWhy } from '../relay/relayRecords';

export interface RaceResult {
  match: Pick<MatchRecord, 'id' | 'mode' | 'cl' | 'prace'>;
  /** In the order of their places. */
  standings: readonly StandingsEntry[];
  /** The race has been decided. */
  over: boolean;
  /** Why a win did not count, and whose. */
  winWhy?: WinWhy | null;
  winFor?: number | null;
}

export class RaceResults {
  constructor(protected readonly game: Game) {}

  /** Fills the screen `mpresults`, which `showScreen` shows. */
  showResults(_result: RaceResult): void {}
}
