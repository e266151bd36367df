/**
 * Takes the keyboard away from the game and the menus while a new key is being chosen. The release of such a key is
 * taken too, or letting go of Space would press the button that has the focus.
 */
import { suspendBindings } from '@/player/input/keyBindings';

/** A release that comes later than this belongs to no press that was seen here. */
const RELEASE_WITHIN_MS = 4000;

const takenAt = new Map<string, number>();

/** Hands every fresh press to `onKey` until the signal aborts. Tab stays the page's. */
export function captureKeys(signal: AbortSignal, onKey: (code: string) => void): void {
  suspendBindings(true);
  signal.addEventListener('abort', () => suspendBindings(false));
  addEventListener(
    'keydown',
    (event) => {
      if (event.code !== 'Tab') take(event);
      if (!event.repeat) onKey(event.code);
    },
    { capture: true, signal },
  );
}

function take(event: KeyboardEvent): void {
  swallow(event);
  takenAt.set(event.code, performance.now());
  addEventListener('keyup', onRelease, true);
  addEventListener('keydown', onRepeat, true);
  addEventListener('blur', forgetTaken);
}

/** A new Enter or arrow that is held a little too long must not act in the menus. */
function onRepeat(event: KeyboardEvent): void {
  if (event.repeat && takenAt.has(event.code)) swallow(event);
}

function onRelease(event: KeyboardEvent): void {
  if (performance.now() - (takenAt.get(event.code) ?? -Infinity) <= RELEASE_WITHIN_MS) swallow(event);
  takenAt.delete(event.code);
  if (takenAt.size === 0) forgetTaken();
}

function forgetTaken(): void {
  takenAt.clear();
  removeEventListener('keyup', onRelease, true);
  removeEventListener('keydown', onRepeat, true);
  removeEventListener('blur', forgetTaken);
}

function swallow(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}
