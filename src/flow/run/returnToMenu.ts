/** The one way back to the menu, from a paused run or from its summary. */
import { leaveCoaching } from '@/coach/coachedRun';
import { adoptAccountProgress } from '@/coach/starter/starterFlow';
import { showTutCar } from '@/coach/starter/tutorialCar';
import { endTreino } from '@/coach/training/TreinoRun';
import { setupCockpit } from '@/cockpit/cockpitLoading';
import { applyCambio } from '@/core/car/manualGears';
import type { Game } from '@/core/Game';
import { RUN_STATES } from '@/core/gameStates';
import { applyPendingQuality, noteQualityRace } from '@/core/graphics/autoQuality';
import { resetRoute } from '@/core/run/routeReset';
import { changeState } from '@/core/stateChange';
import { applyEngineSound } from '@/garage/look/engineKits';
import { raceEnd } from '@/group/meet/meetRace';
import { showMeet } from '@/group/meet/meetRoom';
import { regroup } from '@/group/party/partyLaunch';
import { setSquadOpen } from '@/group/squad/squadLobbyFlow';
import { showScreen } from '@/hud/Hud';
import { refreshLive } from '@/live/liveClient';
import { journeyAfterRace } from '@/lobby/home/afterRacePrompts';
import { offerLobbyTour } from '@/lobby/home/tourOffer';
import { pickLobby } from '@/lobby/scenes/sceneSwitch';
import { endCrashPause } from '@/online/crashSheet/crashPause';
import { submitFreeLife } from '@/online/freeRoam/freeLives';
import { leaveMatch } from '@/online/match/leaveMatch';
import { reportCutRace } from '@/online/match/matchEnd';
import { followIdentity } from '@/online/people/signInFromRace';
import { endSpectate } from '@/online/spectate/spectatedCar';
import { refreshEvents } from '@/progress/events/eventsClient';
import { resumeSound } from '@/sound/soundCore';
import { refreshNightSky } from '../nightSky';
import { leaveRun } from '../stateChanges';
import { crEnd } from './careerRun';
import { keepQuitRecord } from './records';

export function toMenu(game: Game): void {
  // The player may have been called away from a replay.
  game.replay.saved?.exit(false);
  if (RUN_STATES.has(game.state)) noteQualityRace(game);
  keepQuitRecord(game);
  crEnd(game);
  leaveCoaching(game);
  endTreino(game.treino);
  game.streamer.toMenu();
  leaveRun(game);
  const wasMatch = game.online.match !== null && !game.online.keepRoom;
  const wasHeat = leaveOnline(game);
  game.dailyRun = false;
  game.rivals.enabled = true;
  game.player.power.perfOn = true;
  showTutCar(game, false);
  applyEngineSound(game);
  resetRoute(game);

  changeState(game, 'menu');
  refreshNightSky(game);
  void refreshEvents(game.events);
  void game.live.ui.raceEnd();
  void refreshLive();
  setSquadOpen(game, false);
  pickLobby(game);
  // A race may be lost while the player is in another app.
  if (!document.hidden) resumeSound(game.audio);
  showScreen(game.hud, 'menu');
  if (game.party.online.length > 1) setSquadOpen(game, true);
  if (wasMatch) regroup(game);
  // Somebody may have signed out on the road, and the room of the next heat or phase is still theirs.
  followIdentity(game);
  // The pit hides the menu, and without its panel there is no way out.
  if (wasHeat) showMeet(game);
  adoptAccountProgress(game);
  game.install.maybeShowCard(game.onb.popupsAllowed);
  void applyPendingQuality(game, 'menu');
  setupCockpit(game);
  void offerLobbyTour(game);
  void journeyAfterRace(game);
}

/**
 * A race or a life in free roam that has gone on without its link is paid. A life that the player leaves is only ranked.
 * Answers whether it was a heat of the meet that the player left.
 */
function leaveOnline(game: Game): boolean {
  const { online, mp } = game;
  if (!mp.inMatch || mp.reconnecting) reportCutRace(game);
  if (online.mode === 'free' && !online.mpOut) void submitFreeLife(game);
  const wasHeat = online.match?.qn !== undefined;
  endCrashPause(game);
  endSpectate(game);
  game.screens.freeBoard.ui.stop();
  leaveMatch(game);
  if (wasHeat) {
    raceEnd(game);
    applyCambio(game);
  }
  game.queue.mpOpen = false;
  return wasHeat;
}
