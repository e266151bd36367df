/** Every run begins here: the road is cleared and laid anew, the car is set up and the countdown is armed. */

import { perfEvent } from '@/base/perfLog';
import { STOCK_PERF } from '@/cars/upgrades/carPerf';
import { applyAccelMode } from '@/core/car/controlSettings';
import { showRaceGroups } from '@/core/effects/RaceEffects';
import { beginStartPreparation } from '@/core/frame/startPreparation';
import type { Game } from '@/core/Game';
import { leaveBackdrop } from '@/core/gameover/resultBackdrop';
import { startWaitsForQuality } from '@/core/graphics/autoQuality';
import { roadExtras } from '@/core/race/road/roadSpecials';
import { phantomActive } from '@/core/race/specialPowers';
import { clearRoad } from '@/core/run/clearRoad';
import { bestOfRun } from '@/core/run/localBests';
import { type RunMode, RunState } from '@/core/run/RunState';
import { resetRoute, soloRouteOptions } from '@/core/run/routeReset';
import { warmTrafficNow } from '@/core/start/idleWarmups';
import { applyEngineSound } from '@/garage/look/engineKits';
import { setPracticeLabel, setRaceBest, showScreen } from '@/hud/Hud';
import { showToast } from '@/hud/race/Notices';
import { stopCinematic } from '@/lobby/scenes/sceneSwitch';
import { snapRig } from '@/player/camera/CameraRig';
import { flushLook } from '@/player/carModelSlot';
import { setUpgrades } from '@/player/carPower';
import { armDriftModel } from '@/player/drift/driftArming';
import { askTiltPermission } from '@/player/input/dragAndTilt';
import { calibrateTilt } from '@/player/input/InputHub';
import { adaptQuiet, adaptRestore } from '@/render/quality/governor/adaptation';
import { touchPrograms } from '@/render/shaderWarmup';
import { perfOn, tkOn } from '@/shell/launch/launchSwitches';
import { trHtml } from '@/shell/text/texts';
import { unlockSound } from '@/sound/SoundCore';
import { PLAYER_CAR_TUNING } from '@/track/tuning';
import { populate } from '@/traffic/trafficSpawning';

const QUIET_AT_START_MS = 3000;

export function startMode(game: Game, mode: RunMode): void {
  game.runMode = mode;
  startRace(game);
}

/** The start key: a classic run from the menu, and the same mode again from the game-over screen. */
export function quickStart(game: Game): void {
  if (game.state === 'menu') startMode(game, 'classic');
  else startRace(game);
}

export function startRace(game: Game): void {
  leaveBackdrop(game);
  if (startWaitsForQuality(game, () => startRace(game))) return;
  perfEvent('corrida', game.runMode);
  readyDevice(game);
  stopCinematic(game);
  showRaceGroups(game);
  clearRoad(game);
  game.run = new RunState();

  resetRoute(game, soloRouteOptions());
  roadExtras(game);
  setUpCar(game);
  setUpControls(game);
  setUpTraffic(game);
  beginCountdown(game);
}

/** What the menu had not finished is finished now, and the run starts at full sharpness and with sound. */
function readyDevice(game: Game): void {
  warmTrafficNow(game);
  adaptRestore(game.renderer, 'corrida nova');
  adaptQuiet(game.renderer, QUIET_AT_START_MS);
  flushLook(game.player, true);
  unlockSound(game.audio);
}

function setUpCar(game: Game): void {
  const { player, run } = game;
  setUpgrades(player, armDriftModel(player, game.input, true, STOCK_PERF));
  run.perfRun = player.rules.burnoutRefill = perfOn();
  run.hyperRun = player.power.hyper && game.powers.hyperPower && !phantomActive(game);
  player.power.perfOn = run.hyperRun;
  player.speed = PLAYER_CAR_TUNING.rollingStart;
  applyEngineSound(game);
}

function setUpControls(game: Game): void {
  if (game.settings.steer === 'tilt') void askTiltPermission();
  calibrateTilt(game.input);
  game.input.pad.pedalUsed = false;
  applyAccelMode(game);
}

function setUpTraffic({ traffic }: Game): void {
  traffic.slowTrucks = tkOn();
  traffic.densityScale = traffic.truckScale = 1;
  populate(traffic, 0);
}

function beginCountdown(game: Game): void {
  const { hud, run } = game;
  game.state = 'countdown';
  touchPrograms(game.renderer);
  snapRig(game.rig, game.player);
  setRaceBest(hud, bestOfRun(game));
  setPracticeLabel(hud, run.hyperRun);
  showScreen(hud, 'race');
  if (run.hyperRun) showToast(hud, trHtml('race.hyperOn'));
  beginStartPreparation(game);
}
