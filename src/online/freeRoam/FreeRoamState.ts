/** The player's lives in a free-roam room, and the computer drivers that this client moves for it. */
import type { RunFigures } from '@/core/runSummary';
import { FreeCrown } from '../crown/freeCrown';
import type { RoomBot } from './roomBots';

export class FreeRoamState {
  /** The room's clock is the page's clock, in seconds, less this. */
  freeBase = 0;
  /** By how many seconds the time of day was ahead of the page's clock then. */
  wallLead = 0;
  /** The run's counters at the moment the present life began. */
  lifeStart: RunFigures = { distance: 0, seconds: 0, nearMisses: 0, escapes: 0, boostTime: 0, bestCombo: 0 };
  /** A life of this room has been reported. */
  freeCounted = false;
  /** The next life's run ticket has been asked for. */
  freeTicketNext = false;
  /** When the ranking of free roam was last asked for. */
  freeBoardAt = 0;
  /** The crash waits for the player's answer on the crash sheet, which is about to open, or is open. */
  tbHold: 'due' | 'open' | null = null;
  bots: readonly RoomBot[] = [];
  /** When the computer drivers were last moved, in milliseconds; 0 while there is nothing to move. */
  botAt = 0;
  readonly crown = new FreeCrown();
}
