/** The run that all players watch once it has passed 500 km. */

/** Where the event begins and ends, in metres of a run. */
export const E5_RUN = { fromM: 500_000, toM: 1_000_000 } as const;
/** How long a run is taken to have gone on since it was last told of, and when that counts for nothing. */
export const E5_REPORT_S = { aheadAtMost: 25, trustedFor: 60 } as const;
/** From here on a run is told to the server. */
export const E5_TOLD_FROM_M = 20_000;

/** The run goes on; it has reached 1,000 km; it has ended before. */
export type E5Phase = 'live' | 'boom' | 'end';

/** As the server reports it, and as it is shown. */
export interface E5State {
  /** The player's name. */
  n: string;
  /** How far the run has come, in metres. */
  d: number;
  /** The speed in m/s. */
  v: number;
  /** How the run stands. */
  st: E5Phase;
  /** How many others are beyond 500 km too. */
  more: number;
}
