/** Joins the manual gearbox to the game: its sounds, its settings and its place in the step. */
import { showToast } from '@/hud/race/Notices';
import { addShake } from '@/player/camera/cameraShake';
import { CambioHud, configureCambio, detachGearbox, setCambioAvailable, showCambio } from '@/player/gears/CambioHud';
import { isPadReady } from '@/player/input/pad/GamepadReader';
import { switchOn } from '@/shell/launch/launchSwitches';
import { playShift, playShiftDenied } from '@/sound/cues/gameCues';
import type { Game } from '../Game';

const SHIFT_SHAKE = 0.012;

export function createCambio(game: Game): CambioHud {
  return new CambioHud({
    shift(direction, perfect) {
      playShift(game.audio, direction, perfect);
      addShake(game.rig, SHIFT_SHAKE);
    },
    denied: () => playShiftDenied(game.audio),
    racing: () => game.state === 'running',
    toast: (message) => showToast(game.hud, message),
    pad: () => ({ connected: isPadReady(game.input.pad), wheel: game.input.pad.state.wheel }),
  });
}

/** In every state. A pause keeps the gear; any other way out of the race must not hand it to the next run. */
export function stepCambio(game: Game): void {
  const { cambio, state } = game;
  if (game.look.model !== cambio.model) applyCambio(game);
  if (state !== 'running' && state !== 'paused') detachGearbox(cambio, game.player);
  showCambio(cambio, state === 'running', state === 'countdown');
}

/** The manual gearbox follows its settings, the server's switch and the car. A timed heat of the meet demands it. */
export function applyCambio({ cambio, settings, look, online }: Game): void {
  const isDemanded = online.match?.qn?.kind === 'tempo' && !online.watchOnly;
  const available = switchOn('cambio') || isDemanded;
  setCambioAvailable(available);
  configureCambio(cambio, {
    active: available && (isDemanded || settings.gearbox === 'manual'),
    hint: isDemanded || settings.gearHint,
    touch: isDemanded || settings.gearBtns,
    model: look.model,
  });
}
