/** A key that holds something down besides the driving, such as the horn. */
import { isTyping } from './driveKeys';
import { isPressOf } from './keyBindings';
import type { KeyAction } from './keys/keyActions';

export class HeldKey {
  /** The pressed key: its release counts although it may have been bound to something else since. */
  private code: string | null = null;

  constructor(private readonly action: KeyAction) {}

  /** Answers whether this is the action's key. */
  press(event: KeyboardEvent): boolean {
    if (!isPressOf(this.action, event)) return false;
    this.code = event.code;
    return true;
  }

  /** Answers whether the pressed key has been let go. */
  release({ code }: KeyboardEvent): boolean {
    if (code !== this.code) return false;
    this.code = null;
    return true;
  }
}

/** Keeps in `held` which of two keys is down: one for the left, one for the right. */
export function followSideKeys(held: { l: boolean; r: boolean }, left: KeyAction, right: KeyAction): void {
  const [leftKey, rightKey] = [new HeldKey(left), new HeldKey(right)];
  addEventListener('keydown', (event) => {
    if (isTyping(event)) return;
    if (leftKey.press(event)) held.l = true;
    if (rightKey.press(event)) held.r = true;
  });
  addEventListener('keyup', (event) => {
    if (leftKey.release(event)) held.l = false;
    if (rightKey.release(event)) held.r = false;
  });
  addEventListener('blur', () => {
    held.l = held.r = false;
  });
}
