/** Joins the instant replay to the game: what a run feeds it, and how the car, the camera and the sound follow it. */
import { showRecordedCrash } from '@/core/effects/impacts';
import { clearEffects } from '@/core/effects/RaceEffects';
import { MARKED_SOUNDS } from '@/core/effects/replayMarks';
import type { Game } from '@/core/Game';
import { leaveBackdrop } from '@/core/gameover/resultBackdrop';
import type { GameState } from '@/core/gameStates';
import { changeState } from '@/core/stateChange';
import { showScreen } from '@/hud/Hud';
import { applyPose, poseInto } from '@/player/CarPose';
import { CRASH_RUMBLE, rumble } from '@/player/input/pad/GamepadReader';
import { setSkyTunnel } from '@/scenery/sky/skyAir';
import { playBreak, playCrash, playNearMiss, playRivalPass } from '@/sound/cues/gameCues';
import { clampReplayCam } from '../replayCamera';
import { beginReplay, captureFrame, type InstantHost, stopReplay, tickReplay, updateReplay } from './InstantReplay';
import type { ReplayMoment } from './ReplayFrame';
import { shotView } from './shots';

/**
 * `gameover` and `replay` are not among them, so neither the summary nor a playback records frames
 * over the run that is to be shown.
 */
const RECORDED_STATES: ReadonlySet<GameState> = new Set(['running', 'crashing', 'busted', 'finished']);

type Sound = (game: Game, a: number, b: number) => void;
/**
 * Looked up by the kind that a mark carries. `satisfies` turns a kind in MARKED_SOUNDS that has no
 * sound here into a type error, while the wider annotation lets any number be asked for.
 */
const SOUNDS: Readonly<Record<number, Sound>> = {
  [MARKED_SOUNDS.nearMiss]: ({ audio }, side, combo) => playNearMiss(audio, side, combo),
  [MARKED_SOUNDS.impact]: ({ audio }) => playBreak(audio),
  [MARKED_SOUNDS.rivalPass]: ({ audio }, side) => playRivalPass(audio, side),
} satisfies Record<(typeof MARKED_SOUNDS)[keyof typeof MARKED_SOUNDS], Sound>;

export function instantHost(game: Game): InstantHost {
  return {
    onCrash(x, z, side) {
      showRecordedCrash(game, { x, z }, side, game.look);
      playCrash(game.audio);
      rumble(game.input.pad, CRASH_RUMBLE);
    },
    // A kind without an entry stays silent.
    onSound: (kind, a, b) => SOUNDS[kind]?.(game, a, b),
    onEnd: () => endInstantReplay(game),
  };
}

/** Every step, before anything moves in it. */
export function recordMoment(game: Game): void {
  const { replay, run, state, tick } = game;
  // The order counts: outside the recorded states `tickReplay` is not called at all, so it is
  // passed no time there. When it answers false, this step leaves no frame.
  if (!RECORDED_STATES.has(state) || !tickReplay(replay.instant, tick.dt, run.marks)) return;
  readMoment(game, captureFrame(replay.instant, run.marks));
}

/**
 * Fills the record it is given: a new frame during the run, or `found` just before a playback.
 * `showMoment` is its counterpart for the distance, the tunnel and the pose; the siren's two
 * values go to the replay's sound instead.
 */
function readMoment({ worldDistance, zone, player, sound }: Game, moment: ReplayMoment): void {
  moment.d = worldDistance;
  moment.tunnel = zone.tunnelK;
  moment.siren = sound.siren.level;
  moment.sirenPan = sound.siren.pan;
  poseInto(player, moment.p);
}

/** "Ver replay" on the summary. */
export async function startReplay(game: Game): Promise<void> {
  const { replay, screens, hud } = game;
  const bar = await screens.replayBar.fetch();
  // Tested only after the wait, because the game may have left the summary while the bar was being
  // fetched.
  if (!bar || game.state !== 'gameover' || !replay.instant.hasData) return;
  leaveBackdrop(game);
  clearEffects(game);
  // Must come before the first step of the playback, which overwrites the very distance, tunnel
  // and pose that `endInstantReplay` restores from `found`.
  readMoment(game, replay.instant.found);
  changeState(game, 'replay');
  showScreen(hud, 'replay');
  beginReplay(replay.instant);
  setReplaySpeed(game, 1);
}

/** One step in the state `replay`, unless a saved one is being watched. */
export function stepInstantReplay(game: Game): void {
  const { replay, tick } = game;
  const { instant, rplSound } = replay;
  if (!updateReplay(instant, tick.dt)) return;
  showMoment(game, instant.now, tick.sceneDt);

  const { d, p, siren, sirenPan } = instant.now;
  const shot = shotView(instant.shots, p.x, d, instant.t);
  clampReplayCam(shot.pos, shot.look, d, replay.camEnv);
  // A view from the cockpit, if there is one, takes precedence over the shot from the cycle.
  const inside = game.cockpit?.replayShot() ?? null;
  game.rig.override = inside ?? shot;

  rplSound.on = !instant.paused;
  rplSound.boosting = p.boosting;
  rplSound.braking = p.braking;
  rplSound.siren = siren;
  rplSound.sirenPan = sirenPan;
  game.screens.replayBar.inst?.paint();
}

function showMoment(game: Game, { d, tunnel, p }: ReplayMoment, dt: number): void {
  game.worldDistance = d;
  game.zone.tunnelK = tunnel;
  setSkyTunnel(game.env, tunnel);
  applyPose(game.player, p, dt);
}

export function setReplaySpeed({ replay, audio }: Game, speed: number): void {
  // The picture and the sound share one number, so that slow motion slows both: 0.5 here means 0.5
  // in each. Setting either alone would let them drift apart.
  replay.instant.speed = audio.timeWarp = speed;
}

/** Whichever is playing. One whose buttons were put away shows them first: without a pointer nothing else would. */
export function endReplay(game: Game): void {
  const { replay, screens } = game;
  if (!replay.saved) endInstantReplay(game);
  else if (!screens.replayControls.inst?.callBack()) replay.saved.exit();
}

/** Back to the summary, with the road as it was. */
export function endInstantReplay(game: Game): void {
  const { instant } = game.replay;
  // Both the end of the recording and the player can lead here. Without this test, a call while
  // nothing plays would put an old `found` on the road and switch to the summary.
  if (!instant.playing) return;
  stopReplay(instant);
  // No time passes with this pose: it is put back, not driven to.
  showMoment(game, instant.found, 0);
  clearEffects(game);
  changeState(game, 'gameover');
  showScreen(game.hud, 'gameover');
}
