/** Makes the game: hands it its commands, its screens and the records of the features, then joins what it owns. */
import { AccountClient } from '@/account/AccountClient';
import { createRankGoal } from '@/account/boards/boardLoading';
import { Standings } from '@/account/runs/Standings';
import { sleep } from '@/base/frames';
import { lazyUi } from '@/base/loading/lazyUi';
import { CareerRun } from '@/career/race/CareerRun';
import { coachHost, filmHost } from '@/coach/film/onboardingBindings';
import { TutorialFilm } from '@/coach/film/TutorialFilm';
import { Onboarding } from '@/coach/Onboarding';
import { StarterState } from '@/coach/starter/StarterState';
import { Tips } from '@/coach/tips/Tips';
import { TreinoRun } from '@/coach/training/TreinoRun';
import { setupCockpit } from '@/cockpit/cockpitLoading';
import { RideState } from '@/cockpit/crew/RideState';
import { wireMusic } from '@/core/audio/musicWiring';
import { applyRadioSetting } from '@/core/audio/policeRadio';
import { applyAccelMode, applyControlFeel } from '@/core/car/controlSettings';
import { applyCambio } from '@/core/car/manualGears';
import type { Features } from '@/core/Features';
import { Game } from '@/core/Game';
import { applyGfx, applyMicro } from '@/core/graphics/applyOptions';
import { onAmbienteChange, onAutoAdjChange, onGfxChange } from '@/core/graphics/graphicsChanges';
import { diarySource } from '@/core/graphics/perfSource';
import { applyHeadColor } from '@/core/race/specialPowers';
import { resetZone } from '@/core/race/zone/zoneUpdate';
import { furnishGame } from '@/core/start/construction';
import { wireScene } from '@/core/start/sceneWiring';
import { WebAds } from '@/economy/ads/WebAds';
import { ContainerWatch } from '@/economy/trunk/containerWatch';
import { GarageState } from '@/garage/GarageState';
import { AccountCarState } from '@/garage/look/accountCar';
import { applyEngineSound, applyNitroStyle, EngineKitState } from '@/garage/look/engineKits';
import { EnginePreview } from '@/garage/look/enginePreview';
import { LookPresetStore } from '@/garage/presets/LookPresetStore';
import { buildShowroomLights, setShowroomLights } from '@/garage/showroom/showroom';
import { VitrineFloor } from '@/garage/showroom/VitrineFloor';
import { GhostDuelState } from '@/group/ghostDuel/ghostInRace';
import { QuintaGlue } from '@/group/meet/QuintaGlue';
import { PartyClient } from '@/group/party/link/PartyClient';
import { partyVoiceHost } from '@/group/party/partyVoice';
import { RankedState } from '@/group/ranked/RankedState';
import { SquadState } from '@/group/squad/SquadState';
import { GameVoice } from '@/group/voice/GameVoice';
import { installAvisos } from '@/hud/alerts/alertLayout';
import { setHudOpacity, showScreen } from '@/hud/Hud';
import { applyHudSettings } from '@/hud/hudSettings';
import { setRecMode } from '@/hud/race/cleanScreen';
import { showToast } from '@/hud/race/Notices';
import { Event500 } from '@/live/event500/runTicks';
import { StreamerMode } from '@/live/stream/StreamerMode';
import { HalloweenDraft } from '@/live/wither/halloweenDraft';
import { MenuIdle } from '@/lobby/home/MenuIdle';
import { InstallPrompt } from '@/lobby/install/InstallPrompt';
import { CineState } from '@/lobby/scenes/CineState';
import { SiegeBackdrop } from '@/lobby/scenes/SiegeBackdrop';
import { RemoteCars } from '@/online/cars/RemoteCars';
import { FreeRoamState } from '@/online/freeRoam/FreeRoamState';
import { OnlineMatch } from '@/online/match/OnlineMatch';
import { roomVoiceHost } from '@/online/match/raceVoice';
import { RestartNotice } from '@/online/notices/RestartNotice';
import { OnlineQueue } from '@/online/queue/OnlineQueue';
import { MpClient } from '@/online/relay/MpClient';
import { SpectateState } from '@/online/spectate/SpectateState';
import { setCustom, setStyle, snapRig } from '@/player/camera/CameraRig';
import { loadCamCustom } from '@/player/camera/customCam';
import { syncHandbrakeKey } from '@/player/drift/driftArming';
import { TouchControlsHider } from '@/player/input/TouchControlsHider';
import { EventsClient } from '@/progress/events/eventsClient';
import { LevelNews } from '@/progress/levels/LevelNews';
import { setGpuDiarySource } from '@/render/perf/gpuDiary';
import { watchAutoAdj, watchGfx, watchMicro } from '@/render/quality/gfxOptions';
import { ReplayState } from '@/replay/ReplayState';
import { subscribeAmbiente } from '@/scenery/ambiente';
import { SettingsUi } from '@/settings/settingsEntry';
import { hasRotationPlugin, setScreenOrientation, setScreenRotation } from '@/shell/page/screenOrientation';
import { onLangChange } from '@/shell/text/texts';
import { AvatarStore } from '@/social/avatar/AvatarStore';
import { FriendList } from '@/social/friends/FriendList';
import { resumeSound, suspendSound } from '@/sound/soundCore';
import { PLAYER_CAR_TUNING } from '@/track/tuning';
import { blockerLength } from '@/traffic/roadObstacles';
import { bindAccount } from '../accountChange';
import { bindAccountScreen } from '../accountScreen';
import { bindAppLinks } from '../appLinks';
import { CarAccessories } from '../car/carAccessories';
import { bindKartDolls } from '../car/kartDolls';
import { bindGapcam } from '../car/ownGapcam';
import { createCommands } from '../commands';
import { LazyScreens } from '../LazyScreens';
import { bindEvents } from '../limitedEvents';
import { bindLiveNight } from '../liveNight';
import { bindNightSky } from '../nightSky';
import { showBests } from '../run/records';
import { RunRecording } from '../run/runRecording';
import { startRace } from '../run/runStart';
import { initHeli } from '../specialModes';
import { bindAppOffers } from './appOffers';
import { startCarPictures } from './carPictures';
import { installPageHandlers } from './pageHandlers';
import { bindUi } from './uiBinding';

/**
 * The game is made in three stages. The constructor makes the bare object, furnishGame builds the
 * world and calls createFeatures for the records, and finishConstruction joins them.
 * createFeatures is handed over as a function because its records read things such as game.hud and
 * game.settings, which have to exist first. The caller receives the game only after the last
 * stage.
 */
export async function createGame(app: HTMLElement, canvas: HTMLCanvasElement): Promise<Game> {
  const game = new Game(app, canvas);
  await furnishGame(game, createFeatures);
  // Gives the browser a turn between two long stretches of work, so that waiting events and
  // painting are not held up by both together.
  await sleep(0);
  finishConstruction(game);
  return game;
}

/** The world's objects exist by now, but no record of this list: one that needs another is handed it. */
function createFeatures(game: Game): Features {
  // Kept in a variable because the preset store, the events, the avatars and the ranked state take
  // it in their constructors, while the list that will carry it is still being built. The records
  // that take the whole game, and the functions passed to the lazy layers and the voice, can reach
  // other records only later, once the list has been returned.
  const account = new AccountClient();
  return {
    commands: createCommands(game),
    screens: new LazyScreens(game),
    account,
    presetStore: new LookPresetStore(account),
    accountCar: new AccountCarState(),
    standings: new Standings(),
    rankGoal: createRankGoal(game.hud),
    recording: new RunRecording(),
    mp: new MpClient(),
    online: new OnlineMatch(),
    queue: new OnlineQueue(),
    restart: new RestartNotice(),
    freeRoam: new FreeRoamState(),
    spectate: new SpectateState(),
    events: new EventsClient(account),
    live: lazyUi(
      () => import('@/live/mods/liveLayer'),
      ({ createLiveGame }) => createLiveGame(game),
      ['raceEnd', 'leaveRoom', 'onWin'],
    ),
    lenda: lazyUi(
      () => import('@/live/legend/legendLayer'),
      ({ createLendas }) => createLendas(game),
    ),
    halloween: new HalloweenDraft(),
    event500: new Event500(),
    rides: new RideState(),
    remotes: new RemoteCars(),
    social: new FriendList(),
    avatar: new AvatarStore(account),
    party: new PartyClient(),
    voice: new GameVoice(
      () => roomVoiceHost(game),
      () => partyVoiceHost(game),
      game.settings.voiceHear,
    ),
    ranked: new RankedState(account),
    squad: new SquadState(),
    qnGlue: new QuintaGlue(),
    fantasma: new GhostDuelState(),
    replay: new ReplayState(game),
    onb: new Onboarding(coachHost(game)),
    film: new TutorialFilm(filmHost(game)),
    treino: new TreinoRun(game),
    streamer: new StreamerMode(),
    careerRun: new CareerRun(),
    cine: new CineState(),
    siege: new SiegeBackdrop(),
    menuIdle: new MenuIdle(game),
    ctlHide: new TouchControlsHider(game.hud.controls, (message) => showToast(game.hud, message)),
    tips: new Tips(game),
    install: new InstallPrompt(),
    garage: new GarageState(),
    ads: new WebAds(
      () => suspendSound(game.audio),
      () => resumeSound(game.audio),
    ),
    containerWatch: new ContainerWatch(),
    levelNews: new LevelNews(),
    starter: new StarterState(),
    kit: new EngineKitState(),
    accessories: new CarAccessories(game),
    rev: new EnginePreview(),
    settingsUi: new SettingsUi(game.hud),
    vitrine: new VitrineFloor(),
    ckGate: null,
    cockpit: null,
  };
}

/**
 * Runs in one go, without waiting for anything: turnScreen and initHeli are started here and
 * finish later, so no step after them may count on their results. Every record of createFeatures
 * is in place by now, which lets the bindings refer to one another's features.
 */
function finishConstruction(game: Game): void {
  resetZone(game);
  applyStoredSettings(game);
  followGraphicsOptions(game);
  wireScene(game);
  // The watcher of the micro option, registered by followGraphicsOptions, sets these lights. Both
  // steps run in the same task, so no change made by the player can fall between them.
  buildShowroomLights(game);
  wireMusic(game);
  void turnScreen(game);
  bindNightSky(game);
  bindUi(game);
  bindEvents(game);
  bindLiveNight(game);
  // Left to run by itself: it returns at once when its switch is off, waits for the player's car
  // before it makes the helicopter, and catches a failed download.
  void initHeli(game);
  showBests(game);
  // The records are written out once above and again after each change of language, as their text
  // would otherwise stay in the old one.
  onLangChange(() => showBests(game));
  bindAccount(game);
  bindAccountScreen(game);
  bindGapcam(game);
  setupCockpit(game);
  bindKartDolls(game);
  bindAppLinks(game);
  bindAppOffers(game);
  showScreen(game.hud, 'menu');
  installPageHandlers(game);
  // Takes the present number of started races as its baseline, and the thumbnail studio is warmed
  // only once that number has grown. It therefore comes before the autostart: with a baseline of 3
  // the fourth race opens the way, but a race already counted in the baseline would make the
  // studio wait for one more.
  startCarPictures(game);
  setGpuDiarySource(diarySource(game));
  // Puts the camera straight at its place behind the car, after the stored style, view and custom
  // values have been applied to the rig. The countdown of each run does the same again.
  snapRig(game.rig, game.player);
  // Only the presence of the parameter counts, not its value, so autostart=0 starts a run as well.
  // It is the last step because startRace reaches into nearly everything joined above.
  if (new URLSearchParams(location.search).has('autostart')) startAtCruise(game);
}

function applyStoredSettings(game: Game): void {
  const { settings, hud } = game;
  // The settings have to hold in the menu too, before any run. Some are applied again later:
  // setUpControls repeats the acceleration mode and setUpCar the engine sound at the start of each
  // run.
  applyAccelMode(game);
  applyControlFeel(game);
  game.ctlHide.setEnabled(settings.touchAutoHide);
  applyCambio(game);
  syncHandbrakeKey();
  // The setting is stored in percent and the HUD takes a fraction, so a stored 80 becomes 0.8.
  setHudOpacity(hud, settings.hudOpacity / 100);
  setRecMode(hud, settings.recMode);
  applyHudSettings(game);
  installAvisos();
  applyGfx(game, false);
  applyHeadColor(game);
  applyNitroStyle(game);
  applyEngineSound(game);
  applyRadioSetting(game);
  applyCameraSettings(game);
}

/**
 * Three of the values are copied to the rig once, while blockerLength is a function that reads
 * game.state at each call. It needs no renewal when the state changes: it measures the traffic
 * between the two points in 'gameover' and answers 0 in every other state.
 */
function applyCameraSettings(game: Game): void {
  const { settings, rig, traffic } = game;
  setStyle(rig, settings.camera);
  rig.view = settings.camView;
  // The custom camera has a store of its own and is not part of game.settings, so it is loaded
  // separately.
  setCustom(rig, loadCamCustom());
  // Before the summary the others drive on, and the camera would bob over each of them.
  rig.blockerLength = (from, to) => (game.state === 'gameover' ? blockerLength(traffic, from, to) : 0);
}

/** An app that cannot hold the stored orientation may still let the screen follow the sensor. */
async function turnScreen({ settings, settingsUi }: Game): Promise<void> {
  // shellTurns tells the settings screen which kind of turning works here. When the stored
  // orientation is accepted, the free rotation is not touched; when it is refused and there is no
  // rotation plugin either, shellTurns keeps its initial value.
  if (await setScreenOrientation(settings.orientacao)) settingsUi.shellTurns = 'orientation';
  else if (hasRotationPlugin()) {
    settingsUi.shellTurns = 'rotation';
    setScreenRotation(settings.rotateFree);
  }
}

function followGraphicsOptions(game: Game): void {
  watchGfx(() => onGfxChange(game));
  watchAutoAdj(() => onAutoAdjChange(game));
  watchMicro(() => {
    applyMicro(game);
    // The lights are set anew from the last wish kept in showroomWant, so that a change of the
    // micro option in the middle of a garage visit keeps the showroom as it was asked for.
    setShowroomLights(game, game.garage.lamps.showroomWant);
  });
  subscribeAmbiente(() => onAmbienteChange(game, false));
  // A subscription serves the changes still to come, so the present value is applied by this
  // direct call. It alone passes true, and the subscribed handler passes false.
  onAmbienteChange(game, true);
}

/**
 * Starts a run without the wait of the countdown and already at cruising speed. Both values are
 * written after startRace, which replaces game.run with a new RunState and, through setUpCar, sets
 * the speed to rollingStart; written earlier, they would be lost.
 */
function startAtCruise(game: Game): void {
  startRace(game);
  game.run.countdown = 0;
  game.player.speed = PLAYER_CAR_TUNING.cruiseStart;
}
