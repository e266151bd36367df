/** The run that all players watch once it has passed 500 km. */

export type E5Phase = 'live' | 'boom' | 'end';

/** As the server reports it, and as it is shown: `d` in metres, `v` in m/s. */
export interface E5State {
  n: string;
  d: number;
  v: number;
  st: E5Phase;
  /** How many others are beyond 500 km too. */
  more: number;
}
