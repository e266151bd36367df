/**
 * Gives every menu its feel without any screen asking for it: it listens to the whole page for presses and for screens
 * that open, and tells the style sheets whether the way led forward or back. In a race it does nothing.
 */
import { screenBox } from '@/base/dom/screenBox';
import { installEscapeBack } from './backNavigation';
import { enterLists } from './listEntrance';
import { inputMarks, raceHudLive } from './motionGates';
import { pressDown, release } from './pressMotion';
import { type ScreenChanges, watchScreens } from './screenWatch';
import { growBarsOnOpening } from './skeletons';
import { followTabSwitch } from './tabMotion';

const PRESSABLE = 'button, [role="button"], a.dock-btn, .wallet-chip, .gsel-tile';
const NEVER_PRESSED = '#hud, #controls, .ctrl, #garage-drag';
const BACK_LIKE = '[id$="-back"], .sheet-close, #btn-garage-done, #mpr-menu, #btn-menu, [data-m-back]';
/** A key has no moment of letting go that the control would hear of. */
const KEY_PRESS_MS = 90;
/** A screen that changes this soon after a press on "back" does so because of it. */
const BACK_LASTS_MS = 400;

/** The control under the finger. */
let pressed: Element | null = null;

/** `watchWallets` is handed in because money lives above the shell. */
export function installMenuMotion(watchWallets: (root?: ParentNode) => void): void {
  const seen = new Set<string>();
  const showing = watchScreens('#hud, #app .screen, .support', (changes) => {
    markDirection(changes);
    for (const screen of changes.shown) {
      watchWallets(screen);
      if (screen.id === 'menu' || raceHudLive()) continue;
      if (!seen.has(keyOf(screen))) enterLists(screen);
      seen.add(keyOf(screen));
      growBarsOnOpening(screen);
    }
  });
  for (const screen of showing) seen.add(keyOf(screen));
  watchWallets();

  const overhear = { capture: true, passive: true };
  addEventListener('pointerdown', onPointerDown, overhear);
  addEventListener('pointerup', onPointerUp, overhear);
  addEventListener('pointercancel', onPointerUp, overhear);
  addEventListener('keydown', markInput, overhear);
  addEventListener('click', onClick, overhear);
  installEscapeBack();
}

const keyOf = (screen: Element): string => screen.id || screen.className;

function markDirection({ shown, hidden }: ScreenChanges): void {
  const { classList, dataset } = document.documentElement;
  const isMenu = ({ id }: Element) => id === 'menu';
  const wentBack = shown.some(isMenu) || performance.now() - inputMarks.lastBackAt < BACK_LASTS_MS;
  classList.toggle('m-instant', raceHudLive());
  if (hidden.some(isMenu)) classList.toggle('m-menu-seen', true);
  if (shown.some((element) => element.matches('.screen'))) dataset.mNav = wentBack ? 'back' : 'fwd';
  else if (hidden.length > 0 && wentBack) dataset.mNav = 'back';
}

function controlOf({ target }: Event): Element | null {
  const control = target instanceof Element ? target.closest(PRESSABLE) : null;
  return control && !control.matches(':disabled') && !control.closest(NEVER_PRESSED) ? control : null;
}

function markInput(): void {
  inputMarks.lastInputAt = performance.now();
}

function markBack(control: Element): void {
  if (control.matches(BACK_LIKE)) inputMarks.lastBackAt = performance.now();
}

function markPlace(control: Element): DOMRect {
  inputMarks.lastPressRect = screenBox(control);
  return inputMarks.lastPressRect;
}

function onPointerDown(event: PointerEvent): void {
  if (raceHudLive()) return;
  markInput();
  // A second finger would leave the first one's control sunk for good.
  onPointerUp();
  pressed = controlOf(event);
  if (!pressed) return;
  const { width } = markPlace(pressed);
  markBack(pressed);
  if (event.button === 0) pressDown(pressed, width);
}

function onPointerUp(): void {
  if (pressed) release(pressed);
  pressed = null;
}

function onClick(event: MouseEvent): void {
  const control = raceHudLive() ? null : controlOf(event);
  if (!control) return;
  markBack(control);
  if (event.isTrusted && event.detail === 0) {
    markInput();
    pressDown(control, markPlace(control).width);
    setTimeout(() => release(control), KEY_PRESS_MS);
  }
  followTabSwitch(control);
}
