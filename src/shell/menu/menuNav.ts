/**
 * Every menu by keyboard or gamepad: arrows, d-pad or stick move the focus, Enter or A presses, Backspace or B goes
 * back, the shoulder buttons change tabs. Its loop runs only while a pad is connected or the focus ring is in use.
 */
import { topDialog } from '@/base/dom/dialogs';
import { isShortcut } from '@/base/dom/shortcuts';
import { isTextEntry } from '@/base/dom/textFields';
import { padConnected, padSlots, whenPadsWatched } from '../padWatch';
import {
  activateFocus,
  type Direction,
  focusedIn,
  isSlider,
  isWatching,
  keepFocus,
  moveFocus,
  navRoot,
  raceHudUp,
  stepSlider,
  switchTab,
} from './focusMoves';

/** Of the standard layout. */
export const NAV_PAD_BUTTONS = { a: 0, b: 1, lb: 4, rb: 5, up: 12, down: 13, left: 14, right: 15 } as const;

const PAD_COMMANDS = [
  { button: NAV_PAD_BUTTONS.a, run: pressFocused },
  { button: NAV_PAD_BUTTONS.b, run: pressBack },
  { button: NAV_PAD_BUTTONS.lb, run: () => switchTab(-1) },
  { button: NAV_PAD_BUTTONS.rb, run: () => switchTab(1) },
] as const;

/** The first that is held wins. `axis` is of the left stick. */
const PAD_DIRECTIONS = [
  { direction: 'up', axis: 1, sign: -1 },
  { direction: 'down', axis: 1, sign: 1 },
  { direction: 'left', axis: 0, sign: -1 },
  { direction: 'right', axis: 0, sign: 1 },
] as const;

const ARROW_KEYS = new Map<string, Direction>([
  ['ArrowUp', 'up'],
  ['ArrowDown', 'down'],
  ['ArrowLeft', 'left'],
  ['ArrowRight', 'right'],
]);
const BACK_KEYS = ['GoBack', 'BrowserBack'];
const ANDROID_BACK_KEY_CODE = 4;
const STICK_DEFLECTION = 0.5;
const TIMING = { firstRepeatMs: 420, repeatMs: 140, focusCheckMs: 250 } as const;

type PadSlots = ReturnType<typeof padSlots>;

const nav = {
  /** Keys or a pad are in use, and the focused control wears its ring. */
  focusMode: false,
  racing: false,
  padsSuspended: false,
  /** The pad has pressed a control or gone back, and the game does not know yet. */
  tookPress: false,
  /** Answers whether a press only woke the menu. */
  wakeHook: (): boolean => false,
  looping: false,
  commandsDown: PAD_COMMANDS.map(() => false),
  heldDirection: null as Direction | null,
  repeatAt: 0,
  focusCheckAt: 0,
};

export function installMenuNav(): void {
  addEventListener('keydown', onNavKey);
  addEventListener('pointerdown', () => setNavMode(false), { capture: true, passive: true });
  whenPadsWatched(() => {
    addEventListener('gamepadconnected', startLoop);
    startLoop();
  });
}

/** The game tells this in every frame. */
export function setMenuNavRacing(racing: boolean): void {
  if (nav.racing && !racing) startLoop();
  nav.racing = racing;
}

export function setNavWakeHook(hook: () => boolean): void {
  nav.wakeHook = hook;
}

/** While a device is being set up, none of its buttons acts in the menus. */
export function suspendNavPads(on: boolean): void {
  nav.padsSuspended = on;
}

/** Whether the pad has pressed a control, or gone back, since the last call. The race may be on again since then. */
export function takeNavPress(): boolean {
  const { tookPress } = nav;
  nav.tookPress = false;
  return tookPress;
}

export function isNavMode(): boolean {
  return nav.focusMode;
}

function setNavMode(on: boolean): void {
  if (on === nav.focusMode) return;
  nav.focusMode = on;
  document.documentElement.classList.toggle('nv-mode', on);
  if (on) startLoop();
}

function pressFocused(): void {
  nav.tookPress = focusedIn(navRoot()) !== null;
  activateFocus();
}

function pressBack(): void {
  nav.tookPress = true;
  navBack();
}

function navBack(): void {
  window.__corvenaBack?.();
}

function onNavKey(event: KeyboardEvent): void {
  if (event.key === 'Tab') setNavMode(true);
  const command = event.defaultPrevented || isShortcut(event) ? null : commandOfKey(event);
  if (!command) return;
  event.preventDefault();
  setNavMode(true);
  // A key that is still down, such as the nitro of the run that just ended, presses nothing on the next screen.
  if (!event.repeat || ARROW_KEYS.has(event.key)) command();
}

function commandOfKey({ key, keyCode, target }: KeyboardEvent): (() => void) | null {
  if (BACK_KEYS.includes(key) || keyCode === ANDROID_BACK_KEY_CODE) return navBack;
  if (isTextEntry(target) || target instanceof HTMLSelectElement) return null;
  if (key === 'Backspace') return navBack;
  if (raceHudUp()) return null;
  if (key === 'Enter' || key === ' ') return focusedIn(navRoot()) ? activateFocus : null;

  const direction = ARROW_KEYS.get(key);
  if (!direction || (isSlider(target) && (direction === 'left' || direction === 'right'))) return null;
  return () => moveFocus(direction);
}

function startLoop(): void {
  if (nav.looping) return;
  nav.looping = true;
  requestAnimationFrame(navFrame);
}

function navFrame(): void {
  const now = performance.now();
  nav.looping = padConnected() || (nav.focusMode && !nav.racing);
  if (nav.looping) requestAnimationFrame(navFrame);
  // What is asked after a crash lies over the road. Keys reach it by themselves, by Tab, Enter and Escape.
  const racing = raceHudUp() && (nav.racing || !topDialog());
  if (nav.looping && nav.focusMode && !racing && now >= nav.focusCheckAt) {
    nav.focusCheckAt = now + TIMING.focusCheckMs;
    keepFocus();
  }
  if (padConnected()) pollNavPads(now, racing || nav.padsSuspended);
  else releasePads();
}

function releasePads(): void {
  nav.heldDirection = null;
  nav.commandsDown.fill(false);
}

function pollNavPads(now: number, muted: boolean): void {
  const pads = padSlots();
  for (let i = 0; i < PAD_COMMANDS.length; i++) {
    const { button, run } = PAD_COMMANDS[i];
    const down = isDownOnAny(pads, button);
    const pressed = down && !nav.commandsDown[i];
    nav.commandsDown[i] = down;
    if (pressed) setNavMode(true);
    // Whoever drives looks back with B. Whoever watches has no other way out.
    const rests = muted && !(button === NAV_PAD_BUTTONS.b && isWatching());
    if (pressed && !rests && !nav.wakeHook()) run();
  }
  const direction = padDirection(pads);
  if (muted) ignoreUntilLetGo(direction);
  else holdDirection(direction, now);
}

/** Whoever still steers when a race ends must not move the focus, perhaps onto a button that costs something. */
function ignoreUntilLetGo(direction: Direction | null): void {
  nav.heldDirection = direction;
  nav.repeatAt = Infinity;
}

function holdDirection(direction: Direction | null, now: number): void {
  const fresh = direction !== nav.heldDirection;
  nav.heldDirection = direction;
  if (!direction || (!fresh && now < nav.repeatAt)) return;
  nav.repeatAt = now + (fresh ? TIMING.firstRepeatMs : TIMING.repeatMs);
  setNavMode(true);
  if (!nav.wakeHook() && !stepSlider(direction)) moveFocus(direction);
}

function isDownOnAny(pads: PadSlots, button: number): boolean {
  for (let slot = 0; slot < pads.length; slot++) if (pads[slot]?.buttons[button]?.pressed) return true;
  return false;
}

function padDirection(pads: PadSlots): Direction | null {
  for (let i = 0; i < PAD_DIRECTIONS.length; i++) {
    const { direction, axis, sign } = PAD_DIRECTIONS[i];
    if (isDownOnAny(pads, NAV_PAD_BUTTONS[direction])) return direction;
    for (let slot = 0; slot < pads.length; slot++) {
      // Only the standard layout has a stick there. On a wheel it is a pedal, which rests at one end.
      const pad = pads[slot];
      if (pad?.mapping === 'standard' && sign * pad.axes[axis] > STICK_DEFLECTION) return direction;
    }
  }
  return null;
}
