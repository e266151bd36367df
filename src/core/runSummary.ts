/** What a finished run leaves: for the game-over screen, and for the server. */
import type { RunState } from './run/RunState';

/** How a run on one's own ends; a race with a goal may also be finished. */
export type SoloEnd = 'crash' | 'busted';
export type RunEnd = SoloEnd | 'finish';

/** What the server is told of a run, or of one life in a free-roam room. Distances in metres, times in seconds. */
export interface RunFigures {
  distance: number;
  seconds: number;
  nearMisses: number;
  escapes: number;
  boostTime: number;
  bestCombo: number;
}

export function figuresOf(run: RunState): RunFigures {
  const { distance, startOffset, raceTime, nearMisses, escapes, boostTime, bestCombo } = run;
  return { distance: distance - startOffset, seconds: raceTime, nearMisses, escapes, boostTime, bestCombo };
}

export interface RunSummary {
  reason: SoloEnd;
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
