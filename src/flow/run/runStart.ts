/** Every run begins here: the road is cleared and laid anew, the car is set up and the countdown is armed. */
import { raceLevelsOf } from '@/account/api/carPerformance';
import { loadRankGoal } from '@/account/boards/boardLoading';
import { startRun } from '@/account/client/runTickets';
import { dailySeedNow } from '@/account/daily/dailyCard';
import { closeDialogs } from '@/base/dom/dialogs';
import { perfEvent } from '@/base/perfLog';
import { STOCK_PERF } from '@/cars/upgrades/carPerf';
import { beginCoaching, isFilmRun } from '@/coach/coachedRun';
import { showTutCar } from '@/coach/starter/tutorialCar';
import { afterPopulate, beginTreino } from '@/coach/training/TreinoRun';
import { paintRace } from '@/coach/training/treinoUi';
import { takeRiderSeat } from '@/cockpit/crew/rideAlong';
import { applyAccelMode } from '@/core/car/controlSettings';
import { applyCambio } from '@/core/car/manualGears';
import { showRaceGroups } from '@/core/effects/RaceEffects';
import { beginStartPreparation } from '@/core/frame/startPreparation';
import type { Game } from '@/core/Game';
import { leaveBackdrop } from '@/core/gameover/resultBackdrop';
import { isPractice } from '@/core/gameQueries';
import { isBetweenRuns } from '@/core/gameStates';
import { startWaitsForQuality } from '@/core/graphics/autoQuality';
import { tnTrafficScale } from '@/core/race/phaseRules';
import { rkTraffic } from '@/core/race/rankedRoad';
import { roadExtras } from '@/core/race/road/roadSpecials';
import { phantomActive } from '@/core/race/specialPowers';
import { bestOfRun, isRanked } from '@/core/run/localBests';
import { type RunMode, RunState } from '@/core/run/RunState';
import {
  careerRouteOptions,
  resetRoute,
  seededRouteOptions,
  soloRouteOptions,
  tutorialRouteOptions,
} from '@/core/run/routeReset';
import { warmTrafficNow } from '@/core/start/idleWarmups';
import { changeState } from '@/core/stateChange';
import { leaveGarage } from '@/garage/garageEntry';
import { applyEngineSound } from '@/garage/look/engineKits';
import { dropPreviews } from '@/garage/preview/dropPreviews';
import { raceStart } from '@/group/meet/meetRace';
import { setPracticeLabel, setRaceBest, showScreen } from '@/hud/Hud';
import { showToast } from '@/hud/race/Notices';
import { lendaReset } from '@/live/legendLoader';
import { activeLiveMods } from '@/live/liveState';
import { play } from '@/lobby/home/menuEntries';
import { stopCinematic } from '@/lobby/scenes/sceneSwitch';
import { startFreeRoam } from '@/online/freeRoam/freeLives';
import { takeGridPlace } from '@/online/match/gridPlace';
import { releasePlayer } from '@/online/queue/releasePlayer';
import { cancel } from '@/online/relay/requests';
import { takeSeat } from '@/online/spectate/watchOnly';
import { snapRig } from '@/player/camera/CameraRig';
import { setRunMods, setUpgrades } from '@/player/carPower';
import { armDriftModel } from '@/player/drift/driftArming';
import { calibrateTilt } from '@/player/input/InputHub';
import { adaptQuiet, adaptRestore } from '@/render/quality/governor/adaptation';
import { touchPrograms } from '@/render/warmup/shaderWarmup';
import { matchRouteOptions } from '@/road/biomes/matchBiomes';
import type { RouteOptions } from '@/road/route/RouteGenerator';
import { switchOn } from '@/shell/launch/launchSwitches';
import { requestViewportFix } from '@/shell/page/viewportFix';
import { trHtml } from '@/shell/text/texts';
import { countFunnelRace, funnel, funnelTrainingOnce } from '@/site/funnelSteps';
import { unlockSound } from '@/sound/soundCore';
import { PLAYER_CAR_TUNING } from '@/track/tuning';
import { SyncTraffic } from '@/traffic/schedule/SyncTraffic';
import { setSync } from '@/traffic/schedule/syncedCars';
import { populate } from '@/traffic/trafficSpawning';
import { initFantasma } from '../specialModes';
import { leaveRun } from '../stateChanges';
import { paintReadouts } from '../step/paintHud';
import { crEnd } from './careerRun';

const QUIET_AT_START_MS = 3000;

export function startMode(game: Game, mode: RunMode): void {
  if (!releasePlayer(game)) return;
  crEnd(game);
  game.runMode = mode;
  game.dailyRun = false;
  startRace(game);
}

export function startDaily(game: Game): void {
  if (!isBetweenRuns(game.state) || !releasePlayer(game)) return;
  crEnd(game);
  game.runMode = 'classic';
  game.dailyRun = true;
  startRace(game);
}

/** The start key: a classic run from the menu, and the same mode again from the game-over screen. */
export function quickStart(game: Game): void {
  if (game.state !== 'menu') startRace(game);
  else if (game.onb.fresh) play(game);
  else startMode(game, 'classic');
}

/** A solo run of the chosen mode, a fase of the career, or, while there is a match, the player's part in it. */
export function startRace(game: Game): void {
  const { match } = game.online;
  const { crStart } = game.careerRun;
  // It has the scene and the car on loan, which the next steps already change.
  leaveBackdrop(game);
  const isStillWanted = () => game.online.match === match && game.careerRun.crStart === crStart;
  if (startWaitsForQuality(game, () => isStillWanted() && startRace(game))) return;
  if (match) {
    crEnd(game);
    game.runMode = 'classic';
  }
  const alone = isAlone(game) && !crStart;
  perfEvent('corrida', game.runMode);
  // First of all, so that it is the player's own car that the device is made ready for.
  leaveLobby(game);
  showTutCar(game, alone && game.onb.pending && game.runMode === 'chase');
  readyDevice(game);
  leaveRun(game);
  game.run = new RunState();
  game.tips.raceStart();
  const practice = beginTreino(game.treino, alone) || game.streamer.begin(alone);
  const counts = !practice && !game.online.carless;
  if (game.treino.active) funnelTrainingOnce();
  else if (!game.online.carless) countFunnelRace(match !== null);

  const route = routeOptions(game);
  resetRoute(game, route);
  setUpCar(game);
  setUpControls(game);
  setUpTraffic(game, crStart ? null : (route.seed ?? null));
  void initFantasma(game);
  beginCoaching(game);
  lendaReset(game);
  roadExtras(game);
  if (match) enterMatch(game);
  setRaceBest(game.hud, bestOfRun(game));
  setPracticeLabel(game.hud, game.run.hyperRun);
  paintReadouts(game);
  if (counts && !crStart && (game.live.ready || activeLiveMods().length > 0)) void game.live.ui.raceStart();
  if (game.online.mode === 'free' && !game.online.riding) return;

  if (counts && !crStart) startRun(game.account, game.look.model);
  beginCountdown(game);
  if (isRanked(game)) void loadRankGoal(game);
}

/** Nobody else drives on this road, now or later. */
function isAlone({ online, dailyRun }: Game): boolean {
  return !online.match && !dailyRun;
}

function routeOptions(game: Game): RouteOptions {
  if (game.online.match) return matchRouteOptions(game.online.match);
  if (game.dailyRun) return seededRouteOptions(dailySeedNow(game));
  if (game.careerRun.crStart) return careerRouteOptions(game.careerRun.crStart.fase);
  return isFilmRun(game) ? tutorialRouteOptions() : soloRouteOptions();
}

/** The online screen gives way to the road. A race begins on the grid; a free-roam room is under way. */
function enterMatch(game: Game): void {
  const { online, queue } = game;
  queue.mpOpen = online.mpOut = false;
  online.mpAnnounced.clear();
  if (online.riding) takeRiderSeat(game);
  else if (online.mode === 'free') startFreeRoam(game);
  else if (online.watchOnly) takeSeat(game);
  else takeGridPlace(game);
  if (!online.match?.qn) return;
  raceStart(game);
  applyCambio(game);
}

/** What the menu had not finished is finished now, and the run starts at full sharpness and with sound. */
function readyDevice(game: Game): void {
  requestViewportFix();
  warmTrafficNow(game);
  adaptRestore(game.renderer, 'corrida nova');
  adaptQuiet(game.renderer, QUIET_AT_START_MS);
  unlockSound(game.audio);
}

function leaveLobby(game: Game): void {
  // A party or a friend may call the player away from a popup, or from the garage.
  closeDialogs();
  // What is paid from here on is celebrated at the shop's next opening, and not over the road.
  game.screens.shop.inst?.closeSheet();
  dropPreviews(game);
  leaveGarage(game);
  // The answer to what was asked for before would break into this run.
  if (!game.online.match && game.mp.searching) cancel(game.mp);
  stopCinematic(game);
  showRaceGroups(game);
  if (game.starter.raceDue) funnel('fr');
  game.starter.raceDue = false;
}

function setUpCar(game: Game): void {
  const { player, run, online } = game;
  const alone = isAlone(game);
  run.perfRun = player.rules.burnoutRefill = online.match?.fx.perf ?? switchOn('perf');
  player.rules.dualNitro = online.mode === 'racha';
  const levels = run.perfRun ? raceLevelsOf(game.account, game.look.model) : STOCK_PERF;
  const isDriftHeat = online.match?.qn?.drift === true && !online.watchOnly;
  setUpgrades(player, armDriftModel(player, game.input, alone, levels, isDriftHeat));
  setRunMods(player, game.careerRun.crStart?.fx ?? null);
  run.hyperRun = player.power.hyper && game.powers.hyperPower && !phantomActive(game) && alone;
  player.power.perfOn = run.hyperRun;
  player.speed = PLAYER_CAR_TUNING.rollingStart;
  applyEngineSound(game);
}

function setUpControls(game: Game): void {
  calibrateTilt(game.input);
  game.input.pad.pedalUsed = false;
  applyAccelMode(game);
}

/** On a seeded road everybody meets the same cars, and nobody else; on an empty road nobody at all. */
function setUpTraffic(game: Game, seed: number | null): void {
  const { traffic, rivals, treino, online, careerRun } = game;
  const solo = seed === null;
  rivals.enabled = solo && !careerRun.crStart;
  traffic.slowTrucks = online.match ? online.match.tk === 1 : solo && switchOn('tk');
  traffic.sync.noScript = online.emptyRoad;
  traffic.densityScale = traffic.truckScale = 1;
  if (solo) populate(traffic, 0);
  else if (online.match?.rk?.rf) setSync(traffic, rkTraffic(matchRouteOptions(online.match)));
  else setSync(traffic, new SyncTraffic(seed, traffic.slowTrucks, tnTrafficScale(game)));
  afterPopulate(treino, traffic);
}

function beginCountdown(game: Game): void {
  const { hud, run } = game;
  changeState(game, 'countdown');
  touchPrograms(game.renderer);
  snapRig(game.rig, game.player);
  paintRace(game);
  showScreen(hud, 'race');
  enterCareer(game);
  if (run.hyperRun && !isPractice(game)) showToast(hud, trHtml('race.hyperOn'));
  beginStartPreparation(game);
}

/** The rivals take their places, and the flight over the cars shows them. */
function enterCareer({ careerRun: { crStart }, screens }: Game): void {
  if (!crStart) return;
  crStart.run.place();
  void screens.entrada.ui.foundFase(crStart);
}
