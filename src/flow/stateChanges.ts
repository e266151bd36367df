/**
 * What always follows when the game goes from one state to another, whichever way has led there, and what ends with a
 * run. What one way alone asks for stands with it: of a crash in `run/crash.ts`, of a run's end in `run/finishRace.ts`.
 */
import { endCoaching } from '@/coach/coachedRun';
import type { Game } from '@/core/Game';
import { leaveBackdrop } from '@/core/gameover/resultBackdrop';
import { ENDING_STATES, RACE_STATES, RUN_STATES, states } from '@/core/gameStates';
import { endImmunity } from '@/core/race/immunity';
import { hidePursuit } from '@/core/race/police/pursuit';
import { resetDraft } from '@/core/race/slipstream';
import { clearRoad } from '@/core/run/clearRoad';
import type { StateChange } from '@/core/stateChange';
import { settleCar } from '@/garage/look/accountCar';
import { fantasmaAbort } from '@/group/ghostDuel/ghostInRace';
import { showScreen } from '@/hud/Hud';
import { setFlash } from '@/hud/race/Notices';
import { leaveLendas } from '@/live/legendLoader';
import { clearHalloweenDraft } from '@/live/wither/halloweenDraft';
import { setCrash, snapRig } from '@/player/camera/CameraRig';
import { clearInput, resetBoost, suspendInput } from '@/player/input/InputHub';
import { clearReplay } from '@/replay/instant/InstantReplay';
import { endInstantReplay } from '@/replay/instant/instantReplayFlow';
import { recReset } from '@/replay/raceRecording';
import { resumeSound } from '@/sound/soundCore';
import { stopChaser } from '@/traffic/police/PoliceChaser';
import { closeRevive } from './run/revive';
import { resetRecording } from './run/runRecording';
import { hideGoal } from './summary/goldGoal';
import { clearClimb } from './summary/runClimb';

export const STATE_CHANGES: readonly StateChange[] = [
  { from: RUN_STATES, to: ENDING_STATES, follow: takeTheWheel },
  { from: states('crashing', 'busted'), to: states('running', 'spectating'), follow: leaveTheWreck },
  { from: RUN_STATES, to: states('spectating', 'gameover'), follow: callOffTheChase },
  { from: states('paused'), to: RACE_STATES, follow: backToTheRoad },
  { from: states('replay'), to: states('menu', 'gameover'), follow: leaveTheReplay },
  { from: RUN_STATES, to: states('menu', 'gameover'), follow: settleCar },
];

/** The player drives no more, and nothing of how they drove goes on. */
function takeTheWheel(game: Game): void {
  const { run, player, input, online, state } = game;
  run.crashTimer = 0;
  player.boosting = player.body.launching = false;
  resetDraft(game);
  endImmunity(game);
  resetBoost(input);
  // On a free-roam road the next life follows at once, and what the player holds down counts in it. After a revive
  // only the fingers that stayed down do.
  const letGo = state === 'crashing' ? suspendInput : clearInput;
  if (online.mode !== 'free') letGo(input);
}

function leaveTheWreck({ run, rig, hud }: Game): void {
  run.combo = run.comboTimer = 0;
  setCrash(rig, null);
  setFlash(hud, '');
}

function callOffTheChase(game: Game): void {
  endCoaching(game);
  stopChaser(game.chase);
  hidePursuit(game);
}

function backToTheRoad({ hud, audio }: Game): void {
  showScreen(hud, 'race');
  // A match may end while the player is in another app.
  if (!document.hidden) resumeSound(audio);
}

function leaveTheReplay({ audio, rig, player }: Game): void {
  audio.timeWarp = 1;
  rig.override = null;
  snapRig(rig, player);
}

/**
 * A run leaves nothing to the next one or to the menu. Its match is left afterwards: the recording names it, and the
 * room is told of a duel that is given up. What may begin again from a summary, such as a training, ends in `toMenu`.
 */
export function leaveRun(game: Game): void {
  const { replay, screens } = game;
  // These two have the car and the road on loan, and give them back as they were: the road is cleared after them.
  leaveBackdrop(game);
  endInstantReplay(game);
  clearReplay(replay.instant);
  recReset(game);
  closeRevive(game);
  resetRecording(game);
  endCoaching(game);
  fantasmaAbort(game);
  leaveLendas(game);
  clearHalloweenDraft(game);
  clearRoad(game);
  // A training and a watched race end on the same screens, and have brought nothing.
  clearClimb();
  hideGoal();
  screens.pushOffer.inst?.hide();
}
