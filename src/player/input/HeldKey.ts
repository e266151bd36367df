/** A key that holds something down besides the driving, such as the horn. */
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
