/** The search for a match: the open online screen, or the bar into which the search folds. */
import { loadRoomPrefs } from '../screens/roomPrefs';

export class OnlineQueue {
  /** The mode and the room size that the next search uses. */
  readonly prefs = loadRoomPrefs();
  /** The online screen is open. */
  mpOpen = false;
  /** Which search is folded into the bar. */
  queueMin: 'mp' | 'rk' | null = null;
  mpQueueCount = 1;
  /** The global chat is being asked to call others into the queue. */
  isCalling = false;
}
