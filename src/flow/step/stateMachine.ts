/** What a step does in each state of the game, and when a passing state ends. */
import { boardCar } from '@/cockpit/crew/rideAlong';
import type { Game } from '@/core/Game';
import { cinematicOn } from '@/core/gameQueries';
import { type GameState, MENU_ROLL_SPEED, NO_INPUT, RUN_TIMING } from '@/core/gameStates';
import { driveRivals } from '@/core/race/chaseAndRivals';
import { updateCountdown } from '@/core/run/countdown';
import { updatePreview } from '@/garage/look/enginePreview';
import { updateEcuDemo } from '@/garage/sound/ecuDemo';
import { exitQnPit, qnPitFrame } from '@/group/meet/pitBackdrop';
import { squadFrame } from '@/group/squad/squadLobbyFlow';
import { updateCinematic } from '@/lobby/scenes/attractRun';
import { cercoFrame, exitCerco } from '@/lobby/scenes/SiegeBackdrop';
import { stopCinematic } from '@/lobby/scenes/sceneSwitch';
import { tbTick } from '@/online/crashSheet/crashPause';
import { nextCountdown } from '@/online/match/gridPlace';
import { updateSpectate } from '@/online/spectate/spectatedCar';
import { beginWatching } from '@/online/spectate/watchOnly';
import { updateCar } from '@/player/carPhysics';
import { stepInstantReplay } from '@/replay/instant/instantReplayFlow';
import { recBegin } from '@/replay/raceRecording';
import { updateChaser } from '@/traffic/police/PoliceChaser';
import { updatePolice } from '@/traffic/police/PoliceManager';
import { updateTraffic } from '@/traffic/TrafficManager';
import { updateRace } from '../race/raceUpdate';
import { finishRace } from '../run/finishRace';
import { offerRevive } from '../run/revive';

/** The arrested car loses this share of its speed a second, exponentially. */
const ARREST_BRAKING = 2.2;
const HEAT_BRAKING = 1.25;

/** In a pause and behind the summary nothing moves. */
const STATE_STEPS: Readonly<Partial<Record<GameState, (game: Game) => void>>> = {
  menu: updateMenu,
  countdown: countDown,
  running: updateRace,
  crashing: updateCrash,
  busted: updateArrest,
  finished: updateFinish,
  spectating: updateSpectate,
  replay: playBack,
};

export function runState(game: Game): void {
  if (game.state !== 'menu') {
    exitCerco(game);
    exitQnPit(game);
  }
  const isParked = game.siege.cercoOn || game.qnGlue.backdrop.on;
  game.player.body.idleRoll = game.state === 'menu' && !isParked ? MENU_ROLL_SPEED : 0;
  STATE_STEPS[game.state]?.(game);
}

function countDown(game: Game): void {
  if (game.online.carless) {
    if (game.online.riding) boardCar(game);
    else beginWatching(game);
    return;
  }
  updateCountdown(game, nextCountdown(game));
  game.screens.liveNight.inst?.prepareInCountdown(game.run.countdown);
  if (game.state !== 'running') return;
  recBegin(game);
  game.careerRun.crStart?.screen.go();
}

function playBack(game: Game): void {
  const { saved } = game.replay;
  if (saved) saved.frame();
  else stepInstantReplay(game);
}

function updateMenu(game: Game): void {
  const { dt } = game.tick;
  squadFrame(game);
  updateMenuScene(game, dt);
  const demoRpm = updateEcuDemo(game, dt);
  game.tick.rpmOverride = updatePreview(game, dt) ?? demoRpm;
}

function updateMenuScene(game: Game, dt: number): void {
  if (qnPitFrame(game, dt)) return;
  if (cercoFrame(game, dt)) return;
  if (cinematicOn(game)) {
    updateCinematic(game, dt);
    return;
  }
  stopCinematic(game);
  game.worldDistance += MENU_ROLL_SPEED * dt;
  updateCar(game.player, dt, NO_INPUT, 0, false);
}

function updateCrash(game: Game): void {
  const { run, tick } = game;
  if (run.crashTimer > RUN_TIMING.reviveOfferAt) offerRevive(game);
  rollOut(game, tick.cruise);
  if (hasEnded(game, RUN_TIMING.crashEnds) && !run.revive.open) finishRace(game, 'crash');
}

function updateArrest(game: Game): void {
  const { tick, player } = game;
  player.speed *= Math.exp(-ARREST_BRAKING * tick.dt);
  rollOut(game, 0);
  if (hasEnded(game, RUN_TIMING.bustEnds)) finishRace(game, 'busted');
}

/** In free roam the crash sheet may hold the player, for as long as they like. */
function hasEnded(game: Game, usual: number): boolean {
  if (game.online.mode !== 'free') return game.run.crashTimer > usual;
  return !tbTick(game) && game.run.crashTimer > RUN_TIMING.lifeEnds;
}

/** Over the line, the car drives on as it was. At the meet it comes to rest, since the pit is near. */
function updateFinish(game: Game): void {
  const { run, tick, player, online } = game;
  const isHeat = online.match?.qn !== undefined;
  if (isHeat) player.speed *= Math.exp(-HEAT_BRAKING * tick.dt);
  rollOut(game, isHeat ? 0 : tick.cruise);
  run.distance += player.speed * tick.dt;
  if (run.crashTimer > RUN_TIMING.finishEnds) finishRace(game, 'finish');
}

/** The road lives on around a car that nobody drives any more: nothing hits it and no pursuit begins. */
function rollOut(game: Game, targetSpeed: number): void {
  const { player, traffic, police } = game;
  const { sceneDt, ramp, cruise } = game.tick;
  updateCar(player, sceneDt, NO_INPUT, targetSpeed, false);
  game.worldDistance += player.speed * sceneDt;
  updateTraffic(traffic, sceneDt, player, ramp, false);
  updatePolice(police, sceneDt, player, traffic, cruise);
  // Left to itself, the chaser would drive on through the car that it has just stopped.
  updateChaser(game.chase, sceneDt, player, traffic);
  driveRivals(game, sceneDt, false);
}
