/** Fades the touch controls while keys or a pad drive on a touch screen. The first touch brings them back. */
import { html, type Markup } from '@/base/dom/html';
import { mediaMatches } from '@/shell/device';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { HUB_ACTIONS } from './DriveInput';
import { isTyping } from './driveKeys';
import { actionForKey } from './keyBindings';
import { keyboardHint } from './keyboardHint';
import type { PadState } from './pad/GamepadReader';

registerTexts({
  'ctl.padOn': '<strong>Controle conectado</strong> · RT acelera · LT freia · A nitro · Start pausa',
  'ctl.kbdOn': '<strong>Teclado conectado</strong> · ',
});

/**
 * How far a trigger must be pressed to count, so that one resting slightly off zero leaves the
 * signature alone.
 */
const PEDAL_DOWN = 0.2;

/** A number that changes with all that a driver does on a pad, but not with a trembling stick. 0 at rest. */
export function padSignature({ steer, throttle, brake, held, gear }: PadState): number {
  // The flags are distinct powers of two, so a sum stands for one combination of pedals and
  // buttons.
  const pedals = (throttle > PEDAL_DOWN ? 8 : 0) + (brake > PEDAL_DOWN ? 16 : 0);
  const buttons = (held.boost ? 32 : 0) + (held.look ? 64 : 0) + (gear.up ? 128 : 0) + (gear.down ? 256 : 0);
  // Steering counts in half steps: a stick at 0.3 gives 1, one at 0.2 gives 0. With the throttle
  // down, 0.3 makes 1 + 3 × 8 = 25. Flags move the result by at least 24, so for a steer from −1
  // to 1 the two parts cannot be mistaken for each other.
  return Math.round(steer * 2) + 3 * (pedals + buttons);
}

export class TouchControlsHider {
  enabled = true;
  hidden = false;
  private racing = false;
  private padSeen = 0;
  private readonly toasted = { pad: false, kbd: false };
  private readonly touch = navigator.maxTouchPoints > 0 || mediaMatches('(pointer: coarse)');

  constructor(
    private readonly el: HTMLElement,
    private readonly toast: (message: Markup) => void,
  ) {
    // Capturing lets these listeners hear a touch even when a control stops the event from going
    // further, as the touch wheel does with `pointerdown`.
    const early = { capture: true, passive: true };
    addEventListener('touchstart', () => this.setHidden(false), early);
    // A mouse click leaves the controls as they are; a finger or a pen shows them.
    addEventListener('pointerdown', ({ pointerType }) => pointerType === 'mouse' || this.setHidden(false), early);
    addEventListener('keydown', (event) => {
      if (!event.repeat && !isTyping(event) && actionForKey(event.code, HUB_ACTIONS)) this.used('kbd');
    });
  }

  /**
   * Takes the pad's signature for this frame. `racing` is stored first because `used` reads it.
   */
  frame(racing: boolean, signature: number): void {
    this.racing = racing;
    if (!racing) this.setHidden(false);
    // A pad held still is not news, so controls that a touch brought back stay until the signature
    // changes. Letting go, which gives 0, does not hide them either.
    if (signature !== this.padSeen && signature !== 0) this.used('pad');
    this.padSeen = signature;
  }

  setEnabled(enabled: boolean): void {
    this.enabled = enabled;
    if (!enabled) this.setHidden(false);
  }

  private used(kind: 'pad' | 'kbd'): void {
    // These checks come before the toast, so a key pressed in a menu does not use up the one
    // message for its kind.
    if (!this.enabled || !this.touch || !this.racing) return;
    if (!this.toasted[kind])
      this.toast(kind === 'pad' ? trHtml('ctl.padOn') : html`${trHtml('ctl.kbdOn')}${keyboardHint()}`);
    this.toasted[kind] = true;
    this.setHidden(true);
  }

  private setHidden(hidden: boolean): void {
    // Frames outside a race ask for this each time; the class is touched only on a change.
    if (hidden === this.hidden) return;
    this.hidden = hidden;
    this.el.classList.toggle('phys-hide', hidden);
  }
}
