/** What a finished run leaves for the game-over screen. */

export type RunEnd = 'crash' | 'busted';

export interface RunSummary {
  reason: RunEnd;
  distance: number;
  /** At the crash, or at the moment of the arrest. */
  crashSpeed: number;
  topSpeed: number;
  nearMisses: number;
  /** Pursuits that the player got away from. */
  escapes: number;
  /** The best distance of the run's mode, this run included. */
  best: number;
  newRecord: boolean;
  /** The daily challenge is not measured against the record. */
  daily?: boolean;
}
