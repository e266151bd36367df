/** The two ways into the car and out of it while driving: a key, and a button for touch screens. */
import { setShown } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { isTyping } from '@/player/input/driveKeys';
import { isPressOf, setActionEnabled } from '@/player/input/keyBindings';
import { isTouchOnly } from '@/shell/device';
import { lineIcon } from '@/shell/look/icon';
import { onLangChange, tr } from '@/shell/text/texts';
import type { CockpitGate } from './CockpitGate';

const ICON =
  'M12 4a8 8 0 1 0 0 16 8 8 0 0 0 0-16zM12 10.2a1.8 1.8 0 1 0 0 3.6 1.8 1.8 0 0 0 0-3.6zM4.2 11.2l6 .4M19.8 11.2l-6 .4M12 13.8V20';

/**
 * Call it once for a gate: the listener stays on the window, and a second one would toggle the
 * view straight back.
 */
export function bindCockpitKeys(gate: CockpitGate): void {
  for (const action of ['cockpit', 'lookLeft', 'lookRight'] as const) setActionEnabled(action, true);
  window.addEventListener('keydown', (event) => {
    // A held key repeats and would flip the view over and over.
    if (!event.repeat && !isTyping(event) && isPressOf('cockpit', event)) gate.toggle();
  });
}

/** Answers how to bring it up to date. */
export function mountCockpitButton(gate: CockpitGate): () => void {
  // Without the column, or on a device with more than touch, the answer is a function that does
  // nothing, so the caller can repaint without asking.
  const column = document.getElementById('hud-rcol');
  if (!column || !isTouchOnly()) return () => {};
  const button = mountMarkup(
    html`<button type="button" class="hud-btn lights-btn cockpit-btn hidden" id="btn-cockpit">${lineIcon(ICON)}</button>`,
    column,
  );
  // Does not paint: `createGate` does that from `gate.onChange`.
  button.addEventListener('click', () => gate.setEnabled(!gate.on));
  const paint = (): void => {
    // Also shown while the view is on, so that there is a way out.
    setShown(button, gate.btnOn || gate.on);
    button.classList.toggle('active', gate.on);
    button.classList.toggle('off', !gate.on);
    button.ariaLabel = tr('ctl.k.cockpit');
    button.ariaPressed = String(gate.on);
  };
  // The label is translated text and has to be set again.
  onLangChange(paint);
  paint();
  return paint;
}
