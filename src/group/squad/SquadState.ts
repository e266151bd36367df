/** What the game remembers of the squad's lobby between two steps of the menu. */
import type { SquadMode } from './squadModes';

export class SquadState {
  /** The player's own car drives in as soon as the scene stands. */
  squadArrive = false;
  /** The party as it was last seen: its code, and whether anybody else is in it. */
  code = '';
  isDuo = false;
  /** For which party, and over which pick, the leader's own was last compared. */
  toldCode = '';
  toldMode: SquadMode | undefined;
  /** Until when the leader waits for the others after a ranked duel, in ms of the page's clock, and for which mode. */
  rkAgainUntil = 0;
  rkAgainMode: SquadMode = 'ranked';
}
