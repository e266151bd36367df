/** "Tela limpa" hides the HUD and the controls for players who record their runs. A corner brings the way out back. */
import { elById, onClick } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { readText, writeText } from '@/base/storage';
import type { Hud } from '@/hud/Hud';
import { tr } from '@/shell/text/texts';

const HINT_KEY = 'corvena.cleanHint';
const EXIT_SHOWN_MS = 3000;

export class CleanScreen {
  readonly pauseButton = elById('btn-recmode-pause');
  readonly pauseLabel = elById('recmode-label');
  readonly exitButton = elById('rec-exit');
  on = false;
  exitTimer = 0;
}

export function bindCleanScreen(hud: Hud): void {
  // The click only asks for the setting with the opposite of the current state. `on` itself
  // changes in `setRecMode`.
  onClick('btn-recmode-pause', () => hud.slots.onSetting('recMode', !hud.cleanScreen.on));
  onClick('rec-corner', () => showRecExit(hud.cleanScreen));
  onClick('rec-exit', () => hud.slots.onSetting('recMode', false));
}

export function setRecMode(hud: Hud, on: boolean): void {
  const { cleanScreen } = hud;
  cleanScreen.on = on;
  hud.root.classList.toggle('rec-mode', on);
  hud.controls.classList.toggle('rec-mode', on);
  setText(cleanScreen.pauseLabel, tr(on ? 'race.hud.recExit' : 'race.hud.rec'));
  // Leaving the mode also takes down an exit button still on show, without waiting for its timer.
  if (!on) hideRecExit(cleanScreen);
}

/** The button stands out on a device's first pause. */
export function hintCleanScreenOnce(hud: Hud): void {
  // The key is written only when it is absent. On later calls it is found, so the toggle gets
  // false and removes the class.
  hud.cleanScreen.pauseButton.classList.toggle('is-new', readText(HINT_KEY) === null && writeText(HINT_KEY, '1'));
}

function showRecExit(cleanScreen: CleanScreen): void {
  if (!cleanScreen.on) return;
  // Another tap on the corner restarts the full time: taps at 0 and 2000 ms keep the button until
  // 5000 ms. Without this, the first timer would hide it at 3000 ms.
  window.clearTimeout(cleanScreen.exitTimer);
  cleanScreen.exitButton.classList.add('show');
  cleanScreen.exitTimer = window.setTimeout(() => hideRecExit(cleanScreen), EXIT_SHOWN_MS);
}

function hideRecExit(cleanScreen: CleanScreen): void {
  // Needed when the mode ends early, or the old timer could cut short a button shown after the
  // mode is switched on again.
  window.clearTimeout(cleanScreen.exitTimer);
  cleanScreen.exitButton.classList.remove('show');
}
