/**
 * Decides when the game starts looking for gamepads. On Android that waits for a first key press, which is how a
 * pad announces itself there; a phone without one never pays for polling.
 */
import { isField } from '@/base/dom/textFields';
import { deviceNavigator, userAgent } from './device';

const NO_SLOTS: readonly Gamepad[] = [];

let watched = false;
let anyConnected = false;
const waiting: (() => void)[] = [];

/** Called once by the start. */
export function installPadWatch(): void {
  if (!deviceNavigator().getGamepads || watched) return;
  if (/Android/i.test(userAgent())) window.addEventListener('keydown', watchOnKey, true);
  else watchPads();
}

function watchOnKey(event: KeyboardEvent): void {
  if (!isField(event.target)) watchPads();
}

/** Starts looking now. */
export function watchPads(): void {
  if (watched) return;
  watched = true;
  window.removeEventListener('keydown', watchOnKey, true);
  window.addEventListener('gamepadconnected', countPads);
  window.addEventListener('gamepaddisconnected', countPads);
  countPads();
  for (const callback of waiting.splice(0)) callback();
}

/** Runs the callback once the game looks for pads; at once if it does already. */
export function whenPadsWatched(callback: () => void): void {
  if (watched) callback();
  else waiting.push(callback);
}

export function padConnected(): boolean {
  return anyConnected;
}

/** The browser's own list, gaps and all. Empty before the game looks for pads, and where the page may not ask. */
export function padSlots(): ArrayLike<Gamepad | null> {
  try {
    return watched ? navigator.getGamepads() : NO_SLOTS;
  } catch {
    return NO_SLOTS;
  }
}

export function connectedPads(): Gamepad[] {
  return Array.from(padSlots()).filter((pad): pad is Gamepad => pad?.connected === true);
}

function countPads(): void {
  anyConnected = connectedPads().length > 0;
}
