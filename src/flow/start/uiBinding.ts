/** Joins the interface to the game: the lobby, the race's own buttons, and what follows the server's switches. */
import { bindProfileLinks } from '@/account/profile/profileLinks';
import { onClick } from '@/base/dom/elements';
import { bindOnboarding } from '@/coach/film/onboardingBindings';
import { bindStarterBoot } from '@/coach/starter/starterFlow';
import { bindTreino } from '@/coach/training/treinoUi';
import { setupCockpit } from '@/cockpit/cockpitLoading';
import { syncMusic } from '@/core/audio/raceMusic';
import { applyCambio } from '@/core/car/manualGears';
import type { Game } from '@/core/Game';
import { isDriving } from '@/core/gameQueries';
import { applyMicro } from '@/core/graphics/applyOptions';
import { isLite, rq } from '@/core/graphics/GraphicsState';
import { nextHeadColor, toggleLights } from '@/core/race/specialPowers';
import { bindEarnHelp } from '@/economy/earn/earnEntrance';
import { bindSpin, followSpins } from '@/economy/spin/spinEntry';
import { paintContainersEntry } from '@/economy/trunk/containersEntry';
import { followContainers } from '@/economy/trunk/containerWatch';
import { setSquadOpen } from '@/group/squad/squadLobbyFlow';
import { installGuideLinks } from '@/lobby/guides/guideLinks';
import { bindModes } from '@/lobby/home/menuEntries';
import { followLobbySwitch } from '@/lobby/scenes/sceneSwitch';
import { bindMultiplayer } from '@/online/match/bindMultiplayer';
import { setFlash } from '@/player/carLights';
import { syncHandbrakeKey } from '@/player/drift/driftArming';
import { completeShown } from '@/player/model/carModelSlot';
import { bindPass } from '@/progress/pass/passEntrance';
import { startReplay } from '@/replay/instant/instantReplayFlow';
import { paintSignAtlasIdle } from '@/scenery/kit/signAtlas';
import { setStageQuality } from '@/scenery/stages/stageOptions';
import { bindPad } from '@/settings/pad/padNotices';
import { fetchLaunch } from '@/shell/launch/launchConfig';
import { onLaunchFlags, switchOn } from '@/shell/launch/launchSwitches';
import { setNavWakeHook } from '@/shell/menu/menuNav';
import { followCommunityLink } from '@/social/community/communityLink';
import { applySetting } from '../applySetting';
import { pause, resume } from '../run/pause';
import { toMenu } from '../run/returnToMenu';
import { startRace } from '../run/runStart';
import { onScreenShown } from '../screenChange';
import { initHeli } from '../specialModes';
import { bindStandings } from '../standings';
import { bindGoal } from '../summary/goldGoal';
import { bindShareRun } from '../summary/shareRun';
import { bindLobbyButtons } from './lobbyButtons';
import { installPageKeys } from './pageKeys';

/**
 * Meant to run once for a page: `installPageKeys` adds new key listeners at every call, so after a
 * second one a single press of the fullscreen key would toggle twice. Nothing here is awaited, and
 * what loads in the background finishes after the binding is done.
 */
export function bindUi(game: Game): void {
  fillSlots(game);
  bindLobbyButtons(game);
  // Functions are handed over instead of values, so the quality can be read when a stage needs it
  // and a later change of the graphics is not missed.
  setStageQuality(
    () => rq(game),
    () => isLite(game),
  );
  bindModes(game);
  bindStarterBoot(game);
  bindOnboarding(game);
  bindTreino(game);
  bindStandings(game);
  syncMusic(game);
  bindMultiplayer(game);
  bindProfileLinks(game);
  void followCommunityLink(game);
  bindShareRun(game);
  bindGoal(game);
  paintContainersEntry(game);
  bindSpin(game);
  bindPass(game);
  bindEarnHelp(game);
  onClick('btn-replay', () => void startReplay(game));
  installGuideLinks(game);
  bindPad(game);
  // The splash is asked only when `padInput` has not already answered true. The entrance screen
  // may have no instance yet: `skipSplash` is then skipped, and `undefined === true` gives a plain
  // false.
  setNavWakeHook(() => game.menuIdle.padInput() || game.screens.entrada.inst?.skipSplash() === true);
  installPageKeys(game);
  // The listener is registered before the fetch begins, so that the switches find it in place when
  // they arrive.
  onLaunchFlags(() => followSwitches(game));
  void fetchLaunch();
}

/**
 * The interface calls these slots without knowing the flow behind them. Each is a closure over
 * `game`, so it acts on the state at the moment of the press and not on that at binding time.
 */
function fillSlots(game: Game): void {
  const { slots } = game.hud;
  slots.onRetry = () => retry(game);
  slots.onPause = () => pause(game);
  slots.onResume = () => resume(game);
  slots.onQuit = () => toMenu(game);
  slots.onShow = (screen, before) => onScreenShown(game, screen, before);
  slots.onSetting = (key, value) => applySetting(game, key, value);
  slots.onToggleLights = () => toggleLights(game);
  slots.onLightColor = () => nextHeadColor(game);
  // A flash lights only while driving, but letting go gets through in any state: `on` false gives
  // false without asking `isDriving`. A button still held when the driving ends can thus turn the
  // light off.
  slots.onFlash = (on) => setFlash(game.player, on && isDriving(game));
}

/** A fase of the career is prepared anew, by its own screen. */
function retry(game: Game): void {
  // Looked up at each press, since the same button serves both kinds of run. With a `crStart` the
  // screen takes over entirely and `startRace` is not called from here.
  const { crStart } = game.careerRun;
  if (crStart) crStart.screen.retry();
  else startRace(game);
}

/** The server has switched a feature on or off. */
function followSwitches(game: Game): void {
  // This may run in any game state and more than once, so each step has to bear being repeated and
  // work from the switches as they stand now.
  applyMicro(game);
  // The car is completed only in the menu; one that is out on a run is left as it is.
  if (game.state === 'menu') completeShown(game.player);
  // Not awaited: the steps below go on before it has finished and must not count on its result.
  void initHeli(game);
  if (switchOn('biomes') && game.state === 'menu') paintSignAtlasIdle();
  applyCambio(game);
  syncHandbrakeKey();
  // Works in one direction only. Switching `squad` off closes it, while switching it on opens
  // nothing and leaves that to the player's press.
  if (!switchOn('squad')) setSquadOpen(game, false);
  followLobbySwitch(game);
  followContainers(game);
  followSpins(game);
  setupCockpit(game);
}
