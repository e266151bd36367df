/** The search for a match: the open online screen, or the bar into which the search folds. */

export class OnlineQueue {
  /** The online screen is open. */
  mpOpen = false;
  /** Which search is folded into the bar. */
  queueMin: 'mp' | 'rk' | null = null;
  mpQueueCount = 1;
}
