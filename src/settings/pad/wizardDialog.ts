/** The dialog in which both wizards of a wheel ask their questions and show what is moving. */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, onClick, setShown } from '@/base/dom/elements';
import { html, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { clamp } from '@/base/maths';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import type { LiveReading, WizardHost } from '@/player/input/pad/padListening';
import { learnGear, setupPad } from '@/player/input/pad/padWizards';
import { suspendNavPads } from '@/shell/menu/menuNav';
import { registerTexts, type TextKey, tr, trHtml } from '@/shell/text/texts';
import { renderSettings } from '../settingsEntry';
import './wizardDialog.lazy.css';

// Runs one wizard inside a modal dialog and reports how it ended. `runWizard` mounts and opens the
// dialog, then hands the wizard a host object through which it draws its steps, learns of a
// cancellation and picks up a wish to redo. The two exported functions differ in the wizard they
// start and in the closing message. The signal from `openDialog` marks the dialog's end: the
// cleanup hangs on it, and the host reads it to tell the wizard to stop.
registerTexts({
  'jogo.pad.redo': 'Refazer esta etapa',
  'jogo.pad.cancel': 'Cancelar',
  'jogo.pad.moving': '{what} mexendo',
  'jogo.pad.still': 'Nada mexendo',
  'jogo.pad.wheelDone': '<strong>Volante configurado</strong> · é só correr',
  'jogo.pad.noWheel': '<strong>Sem volante</strong> · conecte o volante ou o controle primeiro',
  'jogo.pad.shiftDone': '<strong>Câmbio configurado</strong> · escolha Manual em Ajustes → Controles → Câmbio',
});

/**
 * Does not test for a device itself; the button that leads here in the device block is disabled
 * while none is connected.
 */
export function setUpDevice(game: Game): Promise<void> {
  return runWizard(game, 'jogo.pad.wheelDone', (host) => setupPad(game.input.pad, host));
}

/**
 * Without a device no question could be answered, so a message takes the place of the dialog.
 */
export async function chooseGearButtons(game: Game): Promise<void> {
  const { pad } = game.input;
  if (!pad.state.connected) return showToast(game.hud, trHtml('jogo.pad.noWheel'));
  await runWizard(game, 'jogo.pad.shiftDone', (host) => {
    // Possible only here, inside the callback: `runWizard` calls it after the dialog has been
    // mounted.
    setShown(elById('pad-live'), false);
    // Without an H-shifter this wizard ends by cancelling, and a player with only a pad in hand must be able to.
    return learnGear(pad, { ...host, cancelled: () => host.cancelled() || pad.state.held.pause });
  });
}

/** `wizard` answers what it has stored, or null. */
async function runWizard(
  game: Game,
  doneText: TextKey,
  wizard: (host: WizardHost) => Promise<object | null>,
): Promise<void> {
  // The name is taken once, so the heading keeps it even if the device is unplugged while the
  // dialog is open.
  const root = mountDialog(game.input.pad.state.name);
  const close = (): void => closeDialog(root);
  const signal = openDialog(root, { onEscape: close });
  // Any button may be the answer to a question, also those that would press or leave the dialog.
  suspendNavPads(true);
  // The cleanup hangs on the signal and not on the end of the wizard, so closing by button or by
  // Escape gives the pads back to the menu as well.
  signal.addEventListener('abort', () => {
    suspendNavPads(false);
    root.remove();
  });
  // Holds a press until the wizard next asks for it.
  let redoAsked = false;
  onClick('pad-cancel', close);
  onClick('pad-redo', () => {
    redoAsked = true;
  });

  const stored = await wizard({
    // Once the dialog is gone its elements are too, so a late step is dropped and not drawn.
    progress: (title, hint, live) => signal.aborted || showStep(title, hint, live),
    cancelled: () => signal.aborted,
    // Asking also clears the wish, so one press repeats one step. Several presses between two
    // questions count as one.
    redo() {
      const asked = redoAsked;
      redoAsked = false;
      return asked;
    },
  });
  // Reached after a cancellation too. In that case `stored` is null, no success message appears,
  // and the settings are still redrawn.
  close();
  if (stored) showToast(game.hud, trHtml(doneText));
  renderSettings(game);
}

function mountDialog(deviceName: string): HTMLElement {
  return mountMarkup(html`<div class="support hidden" id="pad-setup">
    <div class="dialog" role="dialog" aria-modal="true" aria-labelledby="pad-setup-name">
      <span class="kicker" id="pad-setup-name" translate="no">${deviceName}</span>
      <h2 id="pad-step" aria-live="polite"></h2>
      <p id="pad-hint"></p>
      <div id="pad-live"><span id="pad-live-label"></span><div class="bar"><i id="pad-live-bar"></i></div></div>
      <div class="acts">
        <button type="button" class="ghost" id="pad-cancel">${tr('jogo.pad.cancel')}</button>
        <button type="button" class="btn" id="pad-redo">${tr('jogo.pad.redo')}</button>
      </div>
    </div>
  </div>`);
}

function showStep(title: string, hint: string, live: LiveReading | null): void {
  setText(elById('pad-step'), title);
  setText(elById('pad-hint'), hint);
  setText(elById('pad-live-label'), liveLabel(live));
  // The comparison makes a real boolean: `toggle` given undefined would flip the class on each
  // call.
  elById('pad-live').classList.toggle('ok', live?.ok === true);
  // A level of 0.374 becomes "37%". No reading gives 0%, and a level beyond 1 stops at 100%.
  elById('pad-live-bar').style.setProperty('--v', `${Math.round(clamp(live?.level ?? 0, 0, 1) * 100)}%`);
}

/**
 * No reading and a reading without a label both say that nothing moves. An accepted one shows its
 * label alone, any other one with "mexendo" after it.
 */
function liveLabel(live: LiveReading | null): string {
  if (!live?.label) return tr('jogo.pad.still');
  return live.ok ? live.label : tr('jogo.pad.moving', { what: live.label });
}
