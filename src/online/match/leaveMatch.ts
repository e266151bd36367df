/** Ends everything that a match has set up on this page, in one order, so that nothing of it reaches the next run. */
import type { Game } from '@/core/Game';
import { clearRemotes } from '../cars/remoteRoster';
import { clearFreeCrown } from '../crown/freeCrown';
import { onBot } from '../freeRoam/roomBots';
import { syncRoomChat } from '../people/roomChat';
import { leave, leaveRoom } from '../relay/requests';

/** Also called without a match. With `keepRoom`, the private lobby behind the match stays. */
export function leaveMatch(game: Game): void {
  const { online, mp, remotes, screens } = game;
  onBot(game, []);
  clearTimeout(online.matchTimer);
  leave(mp);
  if (!online.keepRoom) leaveRoom(mp);
  online.match = null;
  syncRoomChat(game);
  online.copBehind = false;
  clearRemotes(remotes);
  clearFreeCrown(game);
  screens.liveBoard.ui.clear();
  screens.classicMark.ui.clear();
  game.traffic.external = [];
}
