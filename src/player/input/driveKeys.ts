/** The keyboard as a way of driving, and the rules for when a key press belongs to the page instead. */
import { isAndroidApp } from '@/shell/appShell';
import { HUB_ACTIONS, type HubAction } from './DriveInput';
import { refreshHeld } from './heldActions';
import type { InputHub } from './InputHub';
import { actionForKey, isPressOf } from './keyBindings';

const TEXT_FIELDS = 'input, select, textarea, [contenteditable]:not([contenteditable="false"])';
const PRESSABLE = 'button, a[href], summary, [role="button"], [role="tab"]';

function isOn(event: Event, selector: string): boolean {
  return event.target instanceof Element && event.target.closest(selector) !== null;
}

export function isTyping(event: Event): boolean {
  return isOn(event, TEXT_FIELDS);
}

/** Whether this key press starts a run. One that presses a focused button, or was handled already, does not. */
export function isStartKey(event: KeyboardEvent): boolean {
  if (event.repeat || event.defaultPrevented || isTyping(event) || isOn(event, PRESSABLE)) return false;
  return isPressOf('start', event);
}

function actionsOf(code: string): HubAction[] {
  const bound = actionForKey(code, HUB_ACTIONS);
  const actions = bound ? [bound] : [];
  // Remotes and some pads reach the Android app with Enter as their main button.
  if ((code === 'Enter' || code === 'NumpadEnter') && isAndroidApp()) actions.push('boost');
  return actions;
}

/** In a race, Space is the nitro even while a button has the focus; outside one, it presses that button. */
function claim(hub: InputHub, event: KeyboardEvent): void {
  if (!(hub.controls.classList.contains('hidden') && isOn(event, PRESSABLE))) event.preventDefault();
}

export function listenToKeys(hub: InputHub): void {
  const { keys } = hub.actions;
  window.addEventListener('keydown', (event) => {
    // A key that has pressed a button of a menu does not drive as well.
    const actions = isTyping(event) || event.defaultPrevented ? [] : actionsOf(event.code);
    if (actions.length === 0) return;
    claim(hub, event);
    keys.set(event.code, actions);
    refreshHeld(hub);
  });
  // A release counts wherever the focus is, and whatever the key has been bound to since.
  window.addEventListener('keyup', (event) => {
    if (!keys.delete(event.code)) return;
    claim(hub, event);
    refreshHeld(hub);
  });
}
