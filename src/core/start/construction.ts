/** How the objects that need the canvas or the settings are made, and what joins them once they all exist. */

import { elById } from '@/base/dom/elements';
import { setChromeEnv } from '@/cars/paint/specialPaints';
import { applyEngineSound, applyNitroStyle } from '@/garage/look/engineKits';
import { setBest, setHudOpacity, showScreen } from '@/hud/Hud';
import { setRecMode } from '@/hud/race/cleanScreen';
import { showToast } from '@/hud/race/Notices';
import { applyAccelMode, applyCambio, applyControlFeel } from '@/lobby/settings/applySetting';
import { setCustom, setStyle, snapRig } from '@/player/camera/CameraRig';
import { isDefaultCamCustom, loadCamCustom } from '@/player/camera/customCam';
import { mountCar } from '@/player/carModelSlot';
import { syncHandbrakeKey } from '@/player/drift/driftArming';
import { EnfeitesControls } from '@/player/input/EnfeitesControls';
import { InputHub } from '@/player/input/InputHub';
import { PlayerCar } from '@/player/PlayerCar';
import { PLAYER_CAR_TUNING } from '@/player/tuning';
import { bakeNightEnv, bakeShowroomEnv } from '@/render/envMaps';
import { GameRenderer } from '@/render/GameRenderer';
import { setGpuDiarySource } from '@/render/perf/gpuDiary';
import { gfxNow, watchAutoAdj, watchGfx, watchMicro } from '@/render/quality/gfxOptions';
import { WorldStreamer } from '@/road/world/WorldStreamer';
import { subscribeAmbiente } from '@/scenery/ambiente';
import { SkyEnvironment } from '@/scenery/sky/SkyEnvironment';
import { isTouchFirst } from '@/shell/device';
import { setScreenOrientation, setScreenRotation } from '@/shell/page/screenOrientation';
import { trHtml } from '@/shell/text/texts';
import { wireMusic } from '../audio/musicWiring';
import { applyRadioSetting } from '../audio/policeRadio';
import type { Game } from '../Game';
import { isDriving } from '../gameQueries';
import { applyGfx, roadAnisotropy } from '../graphics/applyGfx';
import { applyMicro, applyRenderOpts, onAmbienteChange, onGfxChange, rq } from '../graphics/applyGraphics';
import { diarySource } from '../graphics/perfSource';
import { applyHeadColor } from '../race/specialPowers';
import { resetZone } from '../race/zone/zoneUpdate';
import { refreshEventScene } from '../run/eventScene';
import { bindNightSky } from '../run/nightSky';
import { startRace } from '../run/runStart';
import { initHeli } from '../specialModes';
import { installPageHandlers } from './pageHandlers';
import { wireScene } from './sceneWiring';
import { bindUi } from './uiBinding';

const ENV_MAP = { lowTexels: 64, touchTexels: 128, texels: 256, intensity: 0.85 } as const;
const CHROME_ENV = { lowTexels: 96, texels: 192 } as const;

const isLow = (game: Game): boolean => game.settings.quality === 'low';

export function createRenderer(game: Game): GameRenderer {
  return new GameRenderer(game.canvas, rq(game), game.scene, game.rig.camera);
}

export function createSky(game: Game): SkyEnvironment {
  const { scene, renderer } = game;
  const texels = isLow(game) ? ENV_MAP.lowTexels : isTouchFirst() ? ENV_MAP.touchTexels : ENV_MAP.texels;
  scene.environmentIntensity = ENV_MAP.intensity;
  game.warm.envReady = bakeNightEnv(renderer.renderer, texels).then((map) => {
    scene.environment = map;
  });
  setChromeEnv(() => bakeShowroomEnv(renderer.renderer, isLow(game) ? CHROME_ENV.lowTexels : CHROME_ENV.texels));
  return new SkyEnvironment(scene, isLow(game));
}

export function createWorld(game: Game): WorldStreamer {
  return new WorldStreamer(game.route, isLow(game), roadAnisotropy(game));
}

export function createPlayer({ look }: Game): PlayerCar {
  const player = new PlayerCar();
  mountCar(player, look, { headlight: gfxNow.lights === 'on', deferred: true });
  return player;
}

export function createInput(game: Game): InputHub {
  const input = new InputHub(elById('controls'));
  input.onMultiCancel = () => {
    if (game.state !== 'running') return;
    showToast(game.hud, trHtml('race.threeFingers'));
    input.onMultiCancel = null;
  };
  return input;
}

export function createEnfeites(game: Game): EnfeitesControls {
  const { audio, player, settings } = game;
  return new EnfeitesControls({ audio, player, opts: settings, racing: () => isDriving(game) });
}

export function finishConstruction(game: Game): void {
  resetZone(game);
  applyStoredSettings(game);
  followGraphicsOptions(game);
  wireScene(game);
  wireMusic(game);
  void turnScreen(game);
  bindNightSky(game);
  bindUi(game);
  refreshEventScene(game);
  void initHeli(game);
  setBest(game.hud, game.bests.best);
  showScreen(game.hud, 'menu');
  installPageHandlers(game);
  setGpuDiarySource(diarySource(game));
  snapRig(game.rig, game.player);
  if (new URLSearchParams(location.search).has('autostart')) startAtCruise(game);
}

function applyStoredSettings(game: Game): void {
  const { settings, hud } = game;
  applyAccelMode(game);
  applyControlFeel(game);
  applyCambio(game);
  syncHandbrakeKey();
  setHudOpacity(hud, settings.hudOpacity / 100);
  setRecMode(hud, settings.recMode);
  applyGfx(game, false);
  applyHeadColor(game);
  applyNitroStyle(game);
  applyEngineSound(game);
  applyRadioSetting(game);
  applyCameraSettings(game);
}

function applyCameraSettings({ settings, rig }: Game): void {
  const custom = loadCamCustom();
  setStyle(rig, settings.camera);
  rig.view = settings.camView;
  setCustom(rig, isDefaultCamCustom(custom) ? null : custom);
}

/** An app that cannot hold the stored orientation may still let the screen follow the sensor. */
async function turnScreen({ settings }: Game): Promise<void> {
  if (!(await setScreenOrientation(settings.orientacao))) setScreenRotation(settings.rotateFree);
}

function followGraphicsOptions(game: Game): void {
  watchGfx(() => onGfxChange(game));
  watchAutoAdj(() => applyRenderOpts(game));
  watchMicro(() => applyMicro(game));
  subscribeAmbiente(() => onAmbienteChange(game, false));
  onAmbienteChange(game, true);
}

function startAtCruise(game: Game): void {
  startRace(game);
  game.run.countdown = 0;
  game.player.speed = PLAYER_CAR_TUNING.cruiseStart;
}
