/** Keys that hold something down besides the driving, such as the horn. */
import { isTyping } from './driveKeys';
import { isPressOf } from './keyBindings';
import type { KeyAction } from './keys/keyActions';
import { onLetGo } from './letGo';

/** `hold` hears when the action's key goes down, when it comes up, and whenever held input is let go of. */
export function followHeldKey(action: KeyAction, hold: (down: boolean) => void): void {
  /** The pressed key: its release counts although it may have been bound to something else since. */
  let pressed: string | null = null;
  const release = (): void => {
    pressed = null;
    hold(false);
  };
  addEventListener('keydown', (event) => {
    if (event.repeat || isTyping(event) || !isPressOf(action, event)) return;
    pressed = event.code;
    hold(true);
  });
  addEventListener('keyup', ({ code }) => {
    if (code === pressed) release();
  });
  onLetGo(release);
}

/** Keeps in `held` which of two keys is down: one for the left, one for the right. */
export function followSideKeys(held: { l: boolean; r: boolean }, left: KeyAction, right: KeyAction): void {
  followHeldKey(left, (down) => {
    held.l = down;
  });
  followHeldKey(right, (down) => {
    held.r = down;
  });
}
