/** How far the wait for everybody's road has come, in the duel that is about to start. */
import type { MatchRecord } from '../relay/relayRecords';

export class LoadState {
  /** The match in which everybody has loaded, and the one in which the player was told of the wait. */
  lwFin: MatchRecord | null = null;
  lwToldFor: MatchRecord | null = null;
  /** Frames drawn in this countdown, and when this page said that it is ready; 0 before. */
  lpFrames = 0;
  lpAt = 0;
}
