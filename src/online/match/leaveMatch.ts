/** Ends everything that a match has set up on this page, in one order, so that nothing of it reaches the next run. */
import { clearCrews } from '@/cockpit/crew/crewNow';
import type { Game } from '@/core/Game';
import { syncRadio } from '@/group/radio/raceRadio';
import { paintVoice } from '@/group/voice/GameVoice';
import { syncRoomChat } from '@/online/people/roomChat/roomChat';
import { clearRemotes } from '../cars/remoteRoster';
import { clearFreeCrown } from '../crown/freeCrown';
import { onBot } from '../freeRoam/roomBots';
import { leave, leaveRoom } from '../relay/requests';
import { leaveRoomVoice } from './raceVoice';

/** The match is over for the player, but not the private lobby that it may have been started from. */
export function backFromMatch(game: Game): void {
  const { online, mp, state, commands } = game;
  online.keepRoom = mp.proom !== null;
  if (state === 'menu') leaveMatch(game);
  else commands.toMenu();
  online.keepRoom = false;
}

/** Also called without a match. With `keepRoom`, the private lobby behind the match stays. */
export function leaveMatch(game: Game): void {
  const { online, mp, remotes, screens } = game;
  onBot(game, []);
  clearTimeout(online.matchTimer);
  leaveRoomVoice(game);
  leave(mp);
  if (!online.keepRoom) leaveRoom(mp);
  online.match = null;
  clearCrews(game);
  game.commands.setPanelSky(null);
  syncRoomChat(game);
  syncRadio(game);
  paintVoice(game);
  online.copBehind = false;
  clearRemotes(remotes);
  remotes.ghosts.on = false;
  clearFreeCrown(game);
  void game.live.ui.leaveRoom();
  screens.liveBoard.ui.clear();
  screens.classicMark.ui.clear();
  screens.rankedLobby.inst?.paint();
  game.traffic.external = [];
}
