/**
 * The on-screen buttons under real thumbs: several at once, landing a little beside a button, sliding from one to the
 * next. The buttons' own events cannot tell that, so fingers are tracked and tested against measured rectangles.
 */
import { screenBox } from '@/base/dom/screenBox';
import { HUB_ACTIONS, type HubAction } from './DriveInput';
import { refreshHeld } from './heldActions';
import type { InputHub } from './InputHub';

const REACH_PX = {
  /** A finger that lands this close to a button presses it. */
  landing: 10,
  /** A sliding finger keeps its button this far outside it. */
  keeping: 8,
  /** From one steering button to the other it must come this far inside. */
  crossing: 12,
} as const;

/** The style sheet draws a pressed button at this size. */
const PRESSED_SCALE = 0.94;
const CANCEL_BURST = { fingers: 3, withinMs: 150 } as const;
const OWN_TOUCH_AREAS = '#steer-zone, .steer-wheel';
const HUD_CONTROLS = 'button, a, input, select, textarea, label, dialog, [role="dialog"], #spectate';

interface Finger {
  x: number;
  y: number;
  /** A tracked finger may press nothing, until it slides onto a button. */
  action: HubAction | null;
}

interface ButtonRect {
  action: HubAction;
  left: number;
  right: number;
  top: number;
  bottom: number;
}

export class TouchButtons {
  /** In page order. */
  readonly buttons = new Map<HubAction, Element>();
  readonly fingers = new Map<number, Finger>();
  /** Topmost first. */
  rects: ButtonRect[] = [];
  stale = true;
  cancelN = 0;
  cancelAt = -Infinity;

  constructor(controls: HTMLElement) {
    for (const button of controls.querySelectorAll('[data-action]')) {
      const action = actionOf(button);
      if (action) this.buttons.set(action, button);
    }
  }
}

function actionOf(button: Element | null | undefined): HubAction | null {
  const name = button?.getAttribute('data-action');
  return HUB_ACTIONS.find((action) => action === name) ?? null;
}

function measure(touch: TouchButtons): void {
  touch.rects = [];
  touch.stale = false;
  for (const [action, button] of touch.buttons) {
    const { left, right, top, bottom, width, height } = screenBox(button);
    if (width === 0 || height === 0) continue;
    const grow = button.classList.contains('pressed') ? (1 / PRESSED_SCALE - 1) / 2 : 0;
    const [dx, dy] = [width * grow, height * grow];
    touch.rects.unshift({ action, left: left - dx, right: right + dx, top: top - dy, bottom: bottom + dy });
  }
}

function distanceTo(rect: ButtonRect, { x, y }: Finger): number {
  return Math.hypot(Math.max(rect.left - x, 0, x - rect.right), Math.max(rect.top - y, 0, y - rect.bottom));
}

function buttonAt({ rects }: TouchButtons, finger: Finger, reachPx: number): ButtonRect | null {
  let nearest: ButtonRect | null = null;
  let nearestPx = reachPx;
  for (const rect of rects) {
    const distancePx = distanceTo(rect, finger);
    if (distancePx === 0) return rect;
    if (distancePx > nearestPx) continue;
    nearest = rect;
    nearestPx = distancePx;
  }
  return nearest;
}

function isSteering(action: HubAction | null): boolean {
  return action === 'left' || action === 'right';
}

function actionAfterSlide(touch: TouchButtons, finger: Finger): HubAction | null {
  const hit = buttonAt(touch, finger, 0);
  if (!hit) {
    const own = touch.rects.find((rect) => rect.action === finger.action);
    return own && distanceTo(own, finger) <= REACH_PX.keeping ? finger.action : null;
  }
  const barelyInside = Math.min(finger.x - hit.left, hit.right - finger.x) < REACH_PX.crossing;
  return barelyInside && isSteering(hit.action) && isSteering(finger.action) ? finger.action : hit.action;
}

/** `touched` is the button that the page itself found under the finger; it overrules the rectangles. */
function track(hub: InputHub, event: PointerEvent, touched: HubAction | null): void {
  const { touch } = hub;
  const finger: Finger = { x: event.clientX, y: event.clientY, action: null };
  const outdated = touch.stale || (buttonAt(touch, finger, 0)?.action ?? null) !== touched;
  if (outdated || touch.fingers.size === 0) measure(touch);
  finger.action = touched ?? buttonAt(touch, finger, REACH_PX.landing)?.action ?? null;
  touch.fingers.set(event.pointerId, finger);
  refreshHeld(hub);
}

function onPointerDown(hub: InputHub, event: PointerEvent): void {
  const { controls } = hub;
  const { target } = event;
  if (!(target instanceof Element)) return;
  if (controls.contains(target)) {
    event.preventDefault();
    if (!target.closest(OWN_TOUCH_AREAS)) track(hub, event, actionOf(target.closest('[data-action]')));
  } else if (!controls.matches('.hidden, .spectating') && isOpenPicture(target)) {
    track(hub, event, null);
  }
}

/** The race picture itself, or a part of the HUD that only shows something. */
function isOpenPicture(target: Element): boolean {
  return target.id === 'game' || (target.closest('#hud') !== null && target.closest(HUD_CONTROLS) === null);
}

function onPointerMove(hub: InputHub, event: PointerEvent): void {
  const { touch } = hub;
  const finger = touch.fingers.get(event.pointerId);
  if (!finger) return;
  if (touch.stale) measure(touch);
  finger.x = event.clientX;
  finger.y = event.clientY;
  const action = actionAfterSlide(touch, finger);
  if (action === finger.action) return;
  finger.action = action;
  refreshHeld(hub);
}

function onPointerEnd(hub: InputHub, event: PointerEvent): void {
  const { touch } = hub;
  if (!touch.fingers.delete(event.pointerId)) return;
  refreshHeld(hub);
  if (event.type !== 'pointercancel') return;
  const now = performance.now();
  touch.cancelN = now - touch.cancelAt > CANCEL_BURST.withinMs ? 1 : touch.cancelN + 1;
  touch.cancelAt = now;
  if (touch.cancelN === CANCEL_BURST.fingers) hub.onMultiCancel?.();
}

export function listenToTouches(hub: InputHub): void {
  // In the capture phase, so that no screen can keep a lifted finger from being heard.
  const early = { capture: true };
  window.addEventListener('pointerdown', (event) => onPointerDown(hub, event));
  window.addEventListener('pointermove', (event) => onPointerMove(hub, event), early);
  window.addEventListener('pointerup', (event) => onPointerEnd(hub, event), early);
  window.addEventListener('pointercancel', (event) => onPointerEnd(hub, event), early);
  hub.controls.addEventListener('contextmenu', (event) => event.preventDefault());

  const invalidate = () => {
    hub.touch.stale = true;
  };
  for (const type of ['resize', 'orientationchange', 'fullscreenchange', 'corvena:ctl-layout']) {
    window.addEventListener(type, invalidate, early);
  }
  new MutationObserver(invalidate).observe(hub.controls, { attributeFilter: ['class', 'data-size', 'data-gear'] });
}

export function releaseFingers({ fingers }: TouchButtons): void {
  for (const finger of fingers.values()) finger.action = null;
}

/** Answers false while the controls are not laid out. */
export function reacquireFingers(touch: TouchButtons): boolean {
  measure(touch);
  if (touch.rects.length === 0) return false;
  for (const finger of touch.fingers.values())
    finger.action = buttonAt(touch, finger, REACH_PX.landing)?.action ?? null;
  return true;
}
