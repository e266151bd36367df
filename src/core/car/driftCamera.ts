/** What a drift of the tyre model feels like: the camera swings with the tail, the score counts and its moments sound. */
import { damp } from '@/base/maths';
import type { CameraRig } from '@/player/camera/CameraRig';
import type { DriftModel } from '@/player/drift/DriftModel';
import type { DriftScoreHud } from '@/player/drift/DriftScoreHud';
import { driftAssistFor } from '@/player/drift/driftArming';
import { liveDriftModel } from '@/player/drift/driftModelLink';
import { DRIFT_MODEL_TUNING } from '@/player/drift/driftModelTuning';
import { CHAIN_PHASE, type DriftEvent } from '@/player/drift/model/driftChain';
import type { InputHub } from '@/player/input/InputHub';
import { isPadLive } from '@/player/input/pad/GamepadReader';
import type { PlayerCar } from '@/player/PlayerCar';
import { a11yState } from '@/shell/a11y/a11yState';
import { vibrate } from '@/shell/device';
import { playBoostStart, playBreak, playEscape } from '@/sound/cues/gameCues';
import type { SoundEngine } from '@/sound/SoundEngine';

const { visual: VISUAL } = DRIFT_MODEL_TUNING;
/** At the middle of a 360. */
const SPIN = { fovDeg: 5, pullBackM: 1.6, vibrationMs: 45 } as const;
/**
 * `damp` takes a rate, so this is passed as 1 / 0.12, about 8.3 per second.
 */
const SMOOTHING_SECONDS = 0.12;

/**
 * A kind without an entry makes no sound, but `playEvents` takes it off the queue all the same.
 */
const EVENT_SOUNDS: Partial<Record<DriftEvent['kind'], (audio: SoundEngine) => void>> = {
  saved: playEscape,
  exit: playBoostStart,
  spin: playBreak,
  giro360: playEscape,
};

export interface DriftStage {
  readonly player: PlayerCar;
  readonly input: InputHub;
  readonly rig: CameraRig;
  readonly audio: SoundEngine;
  readonly drift2Hud: DriftScoreHud;
}

/** Once a step, after the car has moved and before the camera does. `active` while the player has the wheel. */
export function driftCameraFrame(stage: DriftStage, active: boolean, dt: number): void {
  const { drift } = stage.rig;
  // Without the wheel or a live drift model this is null: the camera offsets drop to 0 at once
  // instead of easing back, the score display is still told, and no events are taken.
  const model = active ? liveDriftModel(stage.player) : null;
  if (model && !a11yState.reduceMotion) swingCamera(drift, model, dt);
  else drift.yaw = drift.fov = drift.back = 0;
  stage.drift2Hud.update(model, performance.now());
  if (!model) return;
  // Chosen anew each frame, because the player can change from one device to another in the middle
  // of a run.
  model.assist = driftAssistFor(deviceInHand(stage.input));
  playEvents(model, stage.audio);
}

/**
 * The order decides: a live pad wins over the pointer, and the keyboard is what remains when
 * neither a pad nor a coarse pointer is there.
 */
function deviceInHand({ pad, coarsePointer }: InputHub): Parameters<typeof driftAssistFor>[0] {
  if (isPadLive(pad)) return pad.state.wheel ? 'volante' : 'controle';
  return coarsePointer ? 'celular' : 'teclado';
}

function swingCamera(drift: CameraRig['drift'], model: DriftModel, dt: number): void {
  const { chain, spinPulse } = model;
  // In a 360 the camera aims straight ahead instead of following the heading round; `damp` eases
  // it there.
  const yaw = model.engaged && !model.spin360 ? model.heading * VISUAL.giro : 0;
  const longChain = chain.phase !== CHAIN_PHASE.idle && chain.mult >= VISUAL.fovMult;
  // The larger one wins and they do not add up: a pulse of 0.5 asks for 2.5 degrees, which counts
  // only if a long chain does not ask for more.
  const fov = Math.max(longChain ? VISUAL.fovMais : 0, spinPulse * SPIN.fovDeg);
  drift.yaw = damp(drift.yaw, yaw, 1 / SMOOTHING_SECONDS, dt);
  drift.fov = damp(drift.fov, fov, 1 / SMOOTHING_SECONDS, dt);
  // Not damped, so it follows the pulse directly: 0.5 pulls the camera back by 0.8 m.
  drift.back = spinPulse * SPIN.pullBackM;
}

function playEvents({ events }: DriftModel, audio: SoundEngine): void {
  // Taking each event off the model's own queue makes it play once. The loop ends when `shift`
  // finds the queue empty.
  for (let event = events.shift(); event; event = events.shift()) {
    EVENT_SOUNDS[event.kind]?.(audio);
    if (event.kind === 'giro360' && !a11yState.reduceMotion) vibrate(SPIN.vibrationMs);
  }
}
