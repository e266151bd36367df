/**
 * Makes the page behave like an app under the fingers: no zooming, selecting or scrolling from play, no double tap that
 * pays or leads astray, sliders that don't jump when scrolled past, and text fields that survive the keyboard. The start
 * installs each guard once.
 */
import { isLaidOut, showsMoney } from '@/base/dom/elements';
import { isField, isTextEntry } from '@/base/dom/textFields';
import { afterTwoFrames } from '@/base/frames';

const DOUBLE_TAP_MS = 320;
const DOUBLE_TAP_PX = 40;
/** A finger that has moved this far has shown whether it scrolls or slides. */
const GESTURE_DECIDED_PX = 8;

const PLAY_SURFACE_IDS = ['controls', 'game'];
const INTERACTIVE =
  'button, a, input, textarea, select, label, summary, [data-action], [tabindex], ' +
  '[role="button"], [role="tab"], [role="option"], [role="menuitem"]';
const CLIPPING_OVERFLOWS = ['auto', 'scroll', 'hidden'];

/** Touch listeners on the document are passive unless they say otherwise, and then cannot cancel. */
const CANCELLING = { passive: false } as const;
const WATCHING = { capture: true, passive: true } as const;

function cancel(event: Event): void {
  if (event.cancelable) event.preventDefault();
}

export function installTouchGuard(): void {
  preventPinchZoom();
  preventDoubleTapZoom();
  preventStrayTaps();
  for (const type of ['selectstart', 'contextmenu']) {
    document.addEventListener(type, (event) => {
      if (!isField(event.target)) cancel(event);
    });
  }
  // A cancelled touch makes no click: buttons on these surfaces must listen to pointer events.
  for (const id of PLAY_SURFACE_IDS) {
    const surface = document.getElementById(id);
    surface?.addEventListener('touchstart', cancel, CANCELLING);
    surface?.addEventListener('touchmove', cancel, CANCELLING);
  }
}

function preventPinchZoom(): void {
  const onTouchMove = (event: TouchEvent): void => {
    if (event.touches.length > 1) cancel(event);
  };
  document.addEventListener('touchmove', onTouchMove, CANCELLING);
  for (const type of ['gesturestart', 'gesturechange', 'gestureend'])
    document.addEventListener(type, cancel, CANCELLING);
}

function preventDoubleTapZoom(): void {
  let lastEndAt = -Infinity;
  const onTouchEnd = (event: TouchEvent): void => {
    const now = performance.now();
    if (now - lastEndAt < DOUBLE_TAP_MS && !isInteractive(event.target)) cancel(event);
    lastEndAt = now;
  };
  document.addEventListener('touchend', onTouchEnd, CANCELLING);
  document.addEventListener('dblclick', cancel, CANCELLING);
}

/** The second half of a double tap lands on whatever the first has brought up there, such as a button that buys. */
function preventStrayTaps(): void {
  let last = { seenAt: -Infinity, x: 0, y: 0, button: null as Element | null };
  const onClick = (event: MouseEvent): void => {
    const { target, detail, clientX: x, clientY: y, timeStamp } = event;
    // Keys click without a place.
    if (detail === 0 || !(target instanceof Element)) return;
    const button = target.closest('button');
    // Opening a screen keeps a slow phone busy, and fingers tap on at what they still see.
    const isDouble = timeStamp - last.seenAt < DOUBLE_TAP_MS && Math.hypot(x - last.x, y - last.y) < DOUBLE_TAP_PX;
    const isOther = button && button !== last.button;
    const isStray = isDouble && isOther && (showsMoney(button) || hasReplaced(button, last.button));
    if (isStray) event.stopImmediatePropagation();
    // So is a third tap.
    const tap = { seenAt: Infinity, x, y, button: isStray ? last.button : button };
    last = tap;
    afterTwoFrames(() => {
      tap.seenAt = performance.now();
    });
  };
  document.addEventListener('click', onClick, true);
}

/** Back buttons look the same on every screen, and so do next steps: those may be tapped through. */
function hasReplaced(button: Element, earlier: Element | null): boolean {
  return earlier !== null && !isLaidOut(earlier) && button.className !== earlier.className;
}

function isInteractive(target: EventTarget | null): boolean {
  if (!(target instanceof Element)) return false;
  return target.closest(INTERACTIVE) !== null || getComputedStyle(target).cursor === 'pointer';
}

/** A finger on a slider, until it is known to scroll or to slide. */
interface SliderTouch {
  slider: HTMLInputElement;
  value: string;
  down: PointerEvent;
}

/** A slider jumps to a finger as soon as it lands. If the finger meant to scroll, the old value is given back. */
export function installRangeScrollGuard(): void {
  let touch: SliderTouch | null = null;

  const onDown = (down: PointerEvent): void => {
    const slider = down.target;
    if (down.pointerType !== 'touch' || !(slider instanceof HTMLInputElement) || slider.type !== 'range') return;
    touch = { slider, value: slider.value, down };
  };
  const onMove = (event: PointerEvent): void => {
    if (touch?.down.pointerId !== event.pointerId) return;
    const across = Math.abs(event.clientX - touch.down.clientX);
    const along = Math.abs(event.clientY - touch.down.clientY);
    if (Math.max(across, along) < GESTURE_DECIDED_PX) return;
    if (along > across) giveValueBack(touch);
    touch = null;
  };
  const onEnd = (event: PointerEvent): void => {
    if (touch?.down.pointerId !== event.pointerId) return;
    // The browser cancels a pointer when it takes it over for scrolling.
    if (event.type === 'pointercancel') giveValueBack(touch);
    touch = null;
  };

  document.addEventListener('pointerdown', onDown, WATCHING);
  document.addEventListener('pointermove', onMove, WATCHING);
  document.addEventListener('pointercancel', onEnd, WATCHING);
  document.addEventListener('pointerup', onEnd, WATCHING);
}

/** With events, so that the setting behind the slider goes back too. */
function giveValueBack({ slider, value }: SliderTouch): void {
  if (slider.value === value) return;
  slider.value = value;
  for (const type of ['input', 'change']) slider.dispatchEvent(new Event(type, { bubbles: true }));
}

/** The keyboard can squeeze a scrolling box to nothing, and the field in it then takes no typing. One pixel is enough. */
export function installFieldMinHeight(): void {
  const ownMinHeights = new Map<HTMLElement, string>();

  const propOpen = (): void => {
    const field = document.activeElement;
    if (!isTextEntry(field)) return;
    for (let box = field.parentElement; box && box !== document.body; box = box.parentElement) {
      if (!isSqueezedShut(box)) continue;
      if (!ownMinHeights.has(box)) ownMinHeights.set(box, box.style.minHeight);
      box.style.minHeight = '1px';
    }
  };
  const restore = (): void => {
    if (isTextEntry(document.activeElement)) return;
    for (const [box, minHeight] of ownMinHeights) box.style.minHeight = minHeight;
    ownMinHeights.clear();
  };

  document.addEventListener('focusin', () => setTimeout(propOpen, 0));
  document.addEventListener('focusout', () => setTimeout(restore, 0));
  window.addEventListener('resize', propOpen);
  window.visualViewport?.addEventListener('resize', propOpen);
}

function isSqueezedShut(box: HTMLElement): boolean {
  if (box.clientHeight > 0) return false;
  const { display, overflowX, overflowY } = getComputedStyle(box);
  if (display === 'inline' || display === 'contents') return false;
  return CLIPPING_OVERFLOWS.includes(overflowX) || CLIPPING_OVERFLOWS.includes(overflowY);
}
