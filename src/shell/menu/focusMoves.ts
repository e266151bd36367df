/** Where the focus is and where it goes: the screen on top, its controls, and the nearest of them in a direction. */
import { entryControl, FOCUSABLE_SELECTOR, isLaidOut, pageRoot, showsMoney } from '@/base/dom/elements';
import { controlAgain } from '@/base/dom/redraw';
import { screenBox } from '@/base/dom/screenBox';
import { isTextEntry } from '@/base/dom/textFields';
import { clamp } from '@/base/maths';

export type Direction = 'up' | 'down' | 'left' | 'right';

/** A candidate must lie this far in the direction; straying from the line costs more than going on along it. */
const AIM = { leastPx: 4, crossWeight: 2.2 } as const;
const HEADINGS = { up: [0, -1], down: [0, 1], left: [-1, 0], right: [1, 0] } as const;
const SAME_PLACE_PX = 4;
/** The longest wait is for a wheel that turns. A button that is still disabled by then has nothing left to do. */
const BUSY_FOR_MS = 6000;
const DOUBLE_PRESS_MS = 320;
const OVER_THE_RACE = '.vis-pause, .vis-gameover';

/** Where the focus was, when, and in which screen or dialog. */
const last = { root: null as HTMLElement | null, control: null as HTMLElement | null, x: 0, y: 0, at: 0 };
const lastPress = { control: null as HTMLElement | null, at: -Infinity };

export function isNavVisible(element: Element): boolean {
  // What a closed fold holds has a size all the same, but the browser gives it no focus.
  if (!isLaidOut(element)) return false;
  const { width, height } = screenBox(element);
  const { visibility, display } = getComputedStyle(element);
  return width >= 1 && height >= 1 && visibility !== 'hidden' && display !== 'none';
}

function visibleIn(root: ParentNode, selector: string): HTMLElement[] {
  return [...root.querySelectorAll<HTMLElement>(selector)].filter(isNavVisible);
}

/** The dialog or screen on top. The HUD lies under every other screen, wherever it stands in the page. */
export function navRoot(): HTMLElement {
  const top =
    visibleIn(document, '[role="dialog"], [role="alertdialog"]').at(-1) ??
    visibleIn(document, '#app > .screen:not(#hud)').at(-1);
  return top ?? pageRoot();
}

const isApp = (selector: string): boolean => document.getElementById('app')?.matches(selector) === true;

/** The race has the screen, and keys and pads belong to the car. */
export function raceHudUp(): boolean {
  return document.body.classList.contains('vis-hud') && !isApp(OVER_THE_RACE);
}

/** The player is out of the race, and watches the others. */
export function isWatching(): boolean {
  return isApp('.vis-watching');
}

/** The focused element, when it can be seen inside the root. */
export function focusedIn(root: Element): HTMLElement | null {
  const focused = document.activeElement;
  return focused instanceof HTMLElement && root.contains(focused) && isNavVisible(focused) ? focused : null;
}

function focusOn(element: HTMLElement | undefined): void {
  element?.focus({ preventScroll: true });
  element?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
}

/** So that A in the lobby plays and does not mute the music. */
function focusFirst(root: Element): void {
  focusOn(entryControl(visibleIn(root, FOCUSABLE_SELECTOR)));
}

/** Called a few times a second. What has just opened gets the focus, and what loses it gets it back. */
export function keepFocus(): void {
  const root = navRoot();
  if (!focusedIn(root)) bringFocusInto(root);
  const control = focusedIn(root);
  if (control) noteFocus(root, control);
}

function noteFocus(root: HTMLElement, control: HTMLElement): void {
  const [x, y] = centreOf(control);
  Object.assign(last, { root, control, x, y, at: performance.now() });
}

function bringFocusInto(root: HTMLElement): void {
  const control = lastIn(root);
  const isDisabled = control?.matches(':disabled') === true;
  if (root !== last.root) focusFirst(root);
  // The player may be in the browser's own bars.
  else if (!document.hasFocus()) return;
  else if (!control || (isDisabled && performance.now() > last.at + BUSY_FOR_MS)) {
    focusOn(nearestToLast(visibleIn(root, FOCUSABLE_SELECTOR)));
  }
  // A busy button gets it back when it is done. A text field was left on purpose.
  else if (!isDisabled && !isTextEntry(last.control)) control.focus({ preventScroll: true });
}

/** The control that had the focus last, or the same one drawn anew, while it can be seen. */
function lastIn(root: HTMLElement): HTMLElement | undefined {
  if (root !== last.root || !last.control) return undefined;
  if (!last.control.isConnected) last.control = controlAgain(root, last.control) ?? last.control;
  const { control } = last;
  return control !== root && root.contains(control) && isNavVisible(control) ? control : undefined;
}

/** A button with an amount of money gets the focus only at the very place: there it is the same one, drawn anew. */
function nearestToLast(candidates: HTMLElement[]): HTMLElement | undefined {
  const distanceTo = (x: number, y: number) => Math.hypot(x - last.x, y - last.y);
  const mayTake = (control: Element) => !showsMoney(control) || distanceTo(...centreOf(control)) < SAME_PLACE_PX;
  // To its edge: what has taken the place of a button is often wider.
  const distance = (control: Element): number => {
    const { left, top, right, bottom } = screenBox(control);
    return distanceTo(clamp(last.x, left, right), clamp(last.y, top, bottom));
  };
  return candidates.filter(mayTake).sort((a, b) => distance(a) - distance(b))[0];
}

function centreOf(element: Element): [x: number, y: number] {
  const { left, top, width, height } = screenBox(element);
  return [left + width / 2, top + height / 2];
}

export function isSlider(target: EventTarget | null): target is HTMLInputElement {
  return target instanceof HTMLInputElement && target.type === 'range';
}

/** A slider is in line with all that lies above or below it, or a column of small buttons would pass it by. */
function aimPoint(element: Element, fromX: number): [x: number, y: number] {
  const [x, y] = centreOf(element);
  const { left, right } = screenBox(element);
  return [isSlider(element) ? clamp(fromX, left, right) : x, y];
}

function nearestInDirection(candidates: HTMLElement[], from: Element, direction: Direction): HTMLElement | undefined {
  const [fromX, fromY] = centreOf(from);
  const [headingX, headingY] = HEADINGS[direction];
  let nearest: HTMLElement | undefined;
  let lowest = Infinity;
  for (const candidate of candidates) {
    const [x, y] = aimPoint(candidate, fromX);
    const along = (x - fromX) * headingX + (y - fromY) * headingY;
    const score = along + AIM.crossWeight * Math.abs((x - fromX) * headingY + (y - fromY) * headingX);
    if (along <= AIM.leastPx || score >= lowest) continue;
    nearest = candidate;
    lowest = score;
  }
  return nearest;
}

export function moveFocus(direction: Direction): void {
  const root = navRoot();
  const candidates = visibleIn(root, FOCUSABLE_SELECTOR);
  const from = candidates.find((candidate) => candidate === document.activeElement) ?? lastIn(root);
  if (from) focusOn(nearestInDirection(candidates, from, direction));
  else focusFirst(root);
}

/** Does for a pad what the browser does for the arrow keys. Answers whether a slider took the direction. */
export function stepSlider(direction: Direction): boolean {
  const [steps] = HEADINGS[direction];
  const slider = focusedIn(navRoot());
  if (steps === 0 || !isSlider(slider) || slider.disabled) return false;
  slider.value = String(Number(slider.value) + steps * (Number(slider.step) || 1));
  tellChange(slider);
  return true;
}

/** No script may open a list of choices, so each press takes the next one. */
function chooseNext(list: HTMLSelectElement): void {
  list.selectedIndex = (list.selectedIndex + 1) % list.length;
  tellChange(list);
}

function tellChange(control: HTMLElement): void {
  for (const type of ['input', 'change']) control.dispatchEvent(new Event(type, { bubbles: true }));
}

/** The second half of a double press lands on whatever the first has brought up there, such as a part drawn anew. */
function paysByDoublePress(control: HTMLElement): boolean {
  const at = performance.now();
  const isDouble = at - lastPress.at < DOUBLE_PRESS_MS && control !== lastPress.control;
  lastPress.at = at;
  if (isDouble && showsMoney(control)) return true;
  lastPress.control = control;
  return false;
}

export function activateFocus(): void {
  const root = navRoot();
  const focused = focusedIn(root);
  if (focused && paysByDoublePress(focused)) return;
  // The press may take it away at once.
  if (focused) noteFocus(root, focused);
  if (focused instanceof HTMLSelectElement) chooseNext(focused);
  else if (focused) focused.click();
  else focusFirst(root);
}

export function switchTab(step: -1 | 1): void {
  const tabs = visibleIn(navRoot(), '[role="tab"]');
  if (tabs.length < 2) return;
  const current = tabs.findIndex((tab) => tab.matches('[aria-selected="true"], .active'));
  const next = tabs[(Math.max(0, current) + step + tabs.length) % tabs.length];
  next.click();
  focusOn(next);
}
