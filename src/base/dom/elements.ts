/** Finding the page's elements. */
import { screenBox } from './screenBox';

export const FOCUSABLE_SELECTOR = [
  'button:not(:disabled)',
  'a[href]',
  'input:not([type="hidden"]):not(:disabled)',
  'select:not(:disabled)',
  'textarea:not(:disabled)',
  'summary',
  '[tabindex]:not([tabindex="-1"])',
].join();

export function showsMoney(control: Element): boolean {
  return control.querySelector('.coin, .gem') !== null;
}

/**
 * Which of them gets the focus when their screen or dialog opens: the one marked `autofocus`, the main action, or the
 * first. Unless it is marked, it is none with an amount of money: a second press of Enter would pay it.
 */
export function entryControl(controls: readonly HTMLElement[]): HTMLElement | undefined {
  const free = controls.filter((control) => !showsMoney(control));
  const marked = controls.find((control) => control.matches('[autofocus]'));
  return marked ?? free.find((control) => control.matches('.primary')) ?? free[0];
}

/** What holds the canvas, the screens and the dialogs. */
export function pageRoot(): HTMLElement {
  return document.getElementById('app') ?? document.body;
}

/** The element with that id. The markup is part of the build, so a missing one is a bug and throws. */
export function elById<T extends Element = HTMLElement>(id: string): T {
  const element: Element | null = document.getElementById(id);
  if (!element) throw new Error(`Elemento #${id} não encontrado`);
  return element as T;
}

/** The element inside `root` that the selector names. It is markup of the game's own, so a missing one throws too. */
export function within<T extends Element = HTMLElement>(root: ParentNode, selector: string): T {
  const element = root.querySelector<T>(selector);
  if (!element) throw new Error(`Elemento ${selector} não encontrado`);
  return element;
}

/** Writes to the page only on a change, so it may be called every frame. */
export function setShown(element: Element, shown: boolean): void {
  element.classList.toggle('hidden', !shown);
}

/** Shows whether a button is the chosen one of its row. */
export function markActive(button: Element, active: boolean): void {
  if (button.ariaPressed === String(active)) return;
  button.classList.toggle('active', active);
  button.ariaPressed = String(active);
}

/** Whether the element itself is shown, whatever its ancestors are. */
export function isUnhidden(element: Element): boolean {
  return !element.classList.contains('hidden');
}

/** Whether neither the element nor an ancestor is hidden. */
export function isLaidOut(element: Element): boolean {
  return !element.closest('.hidden, [hidden]') && element.checkVisibility?.() !== false;
}

export function onClick(id: string, action: () => void): void {
  elById(id).addEventListener('click', (event) => {
    event.preventDefault();
    action();
  });
}

/** Hears a form, or all forms inside `root`. The game never leaves sending one to the browser. */
export function onSubmit(root: Element, submit: (form: HTMLFormElement) => unknown): void {
  root.addEventListener('submit', (event) => {
    event.preventDefault();
    void submit(event.target as HTMLFormElement);
  });
}

/** Hears every press inside `root` on what matches the selector, also on what is drawn there later. */
export function onClickIn<Tag extends keyof HTMLElementTagNameMap>(
  root: Element,
  selector: Tag,
  press: (pressed: HTMLElementTagNameMap[Tag]) => void,
): void;
export function onClickIn(root: Element, selector: string, press: (pressed: HTMLElement) => void): void;
export function onClickIn(root: Element, selector: string, press: (pressed: HTMLElement) => void): void {
  root.addEventListener('click', ({ target }) => {
    const pressed = (target as Element).closest<HTMLElement>(selector);
    if (pressed) press(pressed);
  });
}

/**
 * Does what the table says for the word in a pressed element's attribute. A word that the table lacks does nothing.
 * @param subjectOf what the press is about; null while presses don't count
 */
export function onPressIn<Subject>(
  root: Element,
  attribute: `data-${string}`,
  presses: Readonly<Record<string, ((subject: Subject) => unknown) | undefined>>,
  subjectOf: (pressed: HTMLElement) => Subject | null,
): void {
  onClickIn(root, `[${attribute}]`, (pressed) => {
    const subject = subjectOf(pressed);
    if (subject !== null) void presses[pressed.getAttribute(attribute) ?? '']?.(subject);
  });
}

/** Where an element stands on screen; null when there is none, or it is hidden. */
export function elementCenter(element: Element | null | undefined): { x: number; y: number } | null {
  const box = element && screenBox(element);
  return box?.width ? { x: box.left + box.width / 2, y: box.top + box.height / 2 } : null;
}

export function isTouchDevice(): boolean {
  return globalThis.matchMedia?.('(pointer: coarse)').matches || globalThis.navigator?.maxTouchPoints > 1;
}
