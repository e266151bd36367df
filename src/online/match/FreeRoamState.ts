/** The player's lives in a free-roam room, the computer drivers that this client moves for it, and its crown. */

import type { RaceBot } from '@/traffic/rivals/RaceBot';

/** The run's counters at the moment the present life began. */
export interface LifeStart {
  d: number;
  t: number;
  nm: number;
  esc: number;
  boost: number;
}

export class FreeRoamState {
  /** The room's clock is the page's clock, in seconds, less this. */
  freeBase = 0;
  lifeStart: LifeStart = { d: 0, t: 0, nm: 0, esc: 0, boost: 0 };
  /** A life of this room has been reported. */
  freeCounted = false;
  /** The next life's run ticket has been asked for. */
  freeTicketNext = false;
  readonly bots = new Map<number, RaceBot>();
  /** When the computer drivers were last moved, in milliseconds; 0 while there is nothing to move. */
  botAt = 0;
}
