/** The pad's share of a step, before all else: its buttons that do not drive, and what its pedals mean for the car. */
import { padHorn } from '@/core/car/EnfeitesControls';
import type { Game } from '@/core/Game';
import { canPadStart, isDriving, overlayOpen } from '@/core/gameQueries';
import { heldFree, isPadReady, pollPad, spendPresses } from '@/player/input/pad/GamepadReader';
import { FREE_PAD_BUTTONS } from '@/player/input/pad/padConfig';
import { isPressed } from '@/player/input/pad/padGears';
import { padSignature } from '@/player/input/TouchControlsHider';
import { closeSettings } from '@/settings/settingsEntry';
import { isNavMode, NAV_PAD_BUTTONS, takeNavPress } from '@/shell/menu/menuNav';
import { pause, resume } from '../run/pause';
import { quickStart } from '../run/runStart';

export function padStep(game: Game): void {
  const state = pollPad(game.input.pad);
  const { pressed } = state;
  if (takeNavPress()) spendPresses(game.input.pad);
  game.ctlHide.frame(isDriving(game), padSignature(state));
  const acts = (pressed.pause || pressed.boost) && !game.menuIdle.padInput();
  if (acts && pressed.pause) onPauseButton(game);
  else if (acts && !pressesFocusedControl(game) && canPadStart(game)) quickStart(game);
  game.padButtons.navWasOn = isNavMode();
  game.screens.radio.inst?.pad(heldFree(game.input.pad, FREE_PAD_BUTTONS.radio));
  padHorn(game.enfeites, heldFree(game.input.pad, FREE_PAD_BUTTONS.horn));
  followLightsButton(game);
  followPedals(game);
}

function onPauseButton(game: Game): void {
  if (game.settingsUi.settingsOpen) {
    if (!overlayOpen()) closeSettings(game);
  } else if (game.state === 'paused') resume(game);
  else if (isDriving(game)) pause(game);
  else if (canPadStart(game)) quickStart(game);
}

/** Otherwise A on "Voltar ao menu" would go to the menu and start the next run in one press. */
function pressesFocusedControl({ input, padButtons }: Game): boolean {
  return padButtons.navWasOn && isPressed(input.pad.device, NAV_PAD_BUTTONS.a);
}

function followLightsButton(game: Game): void {
  const { padButtons, input } = game;
  const { lightGesture } = game.hud;
  const held = input.pad.state.held.lights && (padButtons.holdsLights || isDriving(game));
  if (held === padButtons.holdsLights) return;
  padButtons.holdsLights = held;
  if (held) lightGesture.down();
  else if (isPadReady(input.pad)) lightGesture.up();
  else lightGesture.cancel();
}

/** Whoever presses a pedal wants the throttle for the rest of the run, or for as long as there is a pedal to press. */
function followPedals(game: Game): void {
  const { pad } = game.input;
  if (!pad.pedalUsed || !isDriving(game)) return;
  pad.pedalUsed = isPadReady(pad);
  game.player.rules.manualThrottle = pad.pedalUsed || game.settings.accel === 'manual';
}
