/** The contract between the interface and the game: what each button does. */
import { onClick } from '@/base/dom/elements';
import { bindLazyClicks } from '@/base/loading/lazyUi';
import { bindOnboarding } from '@/coach/film/onboardingBindings';
import { bindTreino } from '@/coach/training/treinoUi';
import { setupCockpit } from '@/cockpit/cockpitLoading';
import { applyCambio } from '@/core/car/manualGears';
import type { Game } from '@/core/Game';
import { isDriving } from '@/core/gameQueries';
import { applyMicro } from '@/core/graphics/applyOptions';
import { isLite, rq } from '@/core/graphics/GraphicsState';
import { nextHeadColor, toggleLights } from '@/core/race/specialPowers';
import { bindEarnHelp } from '@/economy/earn/earnEntrance';
import { bindMarketEntry } from '@/economy/market/marketEntrance';
import { bindContainersEntry } from '@/economy/trunk/containersEntry';
import { followContainers } from '@/economy/trunk/containerWatch';
import { openGarage } from '@/garage/garageEntry';
import { bindStarterBoot } from '@/garage/starter/starterFlow';
import { setSquadOpen } from '@/group/squad/squadLobbyFlow';
import { installGuideLinks } from '@/lobby/guides/guideLinks';
import { bindModes } from '@/lobby/home/menuEntries';
import { bindOnlineNudges } from '@/lobby/home/onlineNudges';
import { bindSpin, followSpins } from '@/lobby/home/spinEntry';
import { bindMusicButtons } from '@/lobby/menuBindings';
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
import { openSettings } from '@/settings/settingsEntry';
import { fetchLaunch } from '@/shell/launch/launchConfig';
import { biomesOn, onLaunchFlags, squadOn } from '@/shell/launch/launchSwitches';
import { setNavWakeHook } from '@/shell/menu/menuNav';
import { openGemShop, openShop } from '@/shop/shopEntrance';
import { bindCommunity } from '@/social/community/bindCommunity';
import { bindProfileLinks } from '@/social/profile/profileLinks';
import { applySetting } from '../applySetting';
import { pause, resume } from '../run/pause';
import { toMenu } from '../run/returnToMenu';
import { startMode, startRace } from '../run/runStart';
import { onScreenShown } from '../screenChange';
import { initHeli } from '../specialModes';
import { bindStandings } from '../standings';
import { bindGoal } from '../summary/goldGoal';
import { bindShareRun } from '../summary/shareRun';
import { installPageKeys, toggleFullscreen } from './pageKeys';

export function bindUi(game: Game): void {
  fillSlots(game);
  setStageQuality(
    () => rq(game),
    () => isLite(game),
  );
  bindModes(game);
  bindStarterBoot(game);
  bindOnboarding(game);
  bindTreino(game);
  bindStandings(game);
  bindMusicButtons(game);
  bindMultiplayer(game);
  bindOnlineNudges(game);
  bindProfileLinks(game);
  bindCommunity(game);
  bindShareRun(game);
  bindGoal(game);
  bindContainersEntry(game);
  bindMarketEntry(game);
  bindSpin(game);
  bindPass(game);
  bindEarnHelp(game);
  bindLazyClicks(game.screens.mail, 'btn-mail');
  onClick('btn-roadmap', () => void game.screens.roadmap.ui.open());
  onClick('btn-bug', () => void game.screens.roadmap.ui.openBugReport());
  onClick('btn-replay', () => void startReplay(game));
  installGuideLinks(game);
  bindPad(game);
  setNavWakeHook(() => game.menuIdle.padInput() || game.screens.entrada.inst?.skipSplash() === true);
  installPageKeys(game);
  onLaunchFlags(() => followSwitches(game));
  void fetchLaunch();
}

function fillSlots(game: Game): void {
  const { slots } = game.hud;
  slots.onStart = () => startMode(game, 'classic');
  slots.onStartChase = () => startMode(game, 'chase');
  slots.onRetry = () => retry(game);
  slots.onPause = () => pause(game);
  slots.onResume = () => resume(game);
  slots.onQuit = () => toMenu(game);
  slots.onShow = (screen, before) => onScreenShown(game, screen, before);
  slots.onOpenGarage = () => void openGarage(game);
  slots.onOpenShop = () => void openShop(game);
  slots.onOpenCoins = () => void openGemShop(game);
  slots.onOpenSettings = () => openSettings(game);
  slots.onSetting = (key, value) => applySetting(game, key, value);
  slots.onToggleLights = () => toggleLights(game);
  slots.onLightColor = () => nextHeadColor(game);
  slots.onFlash = (on) => setFlash(game.player, on && isDriving(game));
  slots.onToggleFullscreen = toggleFullscreen;
}

/** A phase of the career is prepared anew, by its own screen. */
function retry(game: Game): void {
  const { crStart } = game.careerRun;
  if (crStart) crStart.screen.retry();
  else startRace(game);
}

/** The server has switched a feature on or off. */
function followSwitches(game: Game): void {
  applyMicro(game);
  if (game.state === 'menu') completeShown(game.player);
  void initHeli(game);
  if (biomesOn() && game.state === 'menu') paintSignAtlasIdle();
  applyCambio(game);
  syncHandbrakeKey();
  if (!squadOn()) setSquadOpen(game, false);
  followLobbySwitch(game);
  followContainers(game);
  followSpins(game);
  setupCockpit(game);
}
