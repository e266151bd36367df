/**
 * Opens and closes every dialog. Dialogs stack: the one on top holds the focus and all behind it is inert. Closing
 * it gives the focus back to where it came from.
 */
import { entryControl, FOCUSABLE_SELECTOR, isLaidOut, isUnhidden, pageRoot, setShown } from './elements';

export interface DialogOptions {
  /** Gets the focus. By default: what has it already, in a dialog that opens again, or what `entryControl` chooses. */
  focus?: HTMLElement | null;
  /** Escape, while this dialog is on top. The key then reaches nothing else. */
  onEscape?: () => void;
  /** A click on the shade around the dialog. */
  onBackdrop?: () => void;
  /** What it shows, or does, is one player's: `closeOwnDialogs` closes it. */
  isOwn?: boolean;
}

interface OpenDialog {
  readonly root: HTMLElement;
  readonly options: DialogOptions;
  readonly opener: Element | null;
  readonly life: AbortController;
}

/** Toasts and other announcements must still be read out over a dialog. */
const NEVER_INERT = '[aria-live], [role="status"], script';

const stack: OpenDialog[] = [];
/** Only what was made inert here is woken again. */
const madeInert = new Set<Element>();

/**
 * Shows `root`, the dialog with its shade, at the end of the page; it need not be in the page yet. The signal aborts
 * when the dialog closes, so listeners and timers can end with it. Opening it again starts it afresh, on top.
 */
export function openDialog(root: HTMLElement, options: DialogOptions = {}): AbortSignal {
  closeGoneDialogs();
  const held = root.querySelector<HTMLElement>(':focus');
  closeDialog(root);
  const dialog = { root, options, opener: document.activeElement, life: new AbortController() };
  stack.push(dialog);
  pageRoot().append(root);
  setShown(root, true);
  coverPage();
  listen(dialog);
  focusInside(root, options.focus ?? held);
  return dialog.life.signal;
}

/** Hides the dialog, wherever it lies in the stack. It stays in the page for the next time. */
export function closeDialog(root: HTMLElement): void {
  const index = stack.findIndex((dialog) => dialog.root === root);
  setShown(root, false);
  if (index < 0) return;
  const [{ opener, life }] = stack.splice(index, 1);
  coverPage();
  if (index === stack.length) giveFocusBack(opener);
  life.abort();
}

/** Closes a dialog that was made for one showing, and takes it out of the page. */
export function dropDialog(root: HTMLElement | null): void {
  if (!root) return;
  closeDialog(root);
  root.remove();
}

/** The open dialog that holds the focus. */
export function topDialog(): HTMLElement | undefined {
  closeGoneDialogs();
  return stack.at(-1)?.root;
}

/** What Escape does to it, for whoever goes back in another way. A dialog without a way out stays. */
export function escapeDialog(root: Element): void {
  stack.find((dialog) => dialog.root === root)?.options.onEscape?.();
}

/** For when what they lie over gives way to something that needs the player's hands. */
export function closeDialogs(): void {
  for (const { root } of [...stack].reverse()) closeDialog(root);
}

/** For when the player has signed out, or is another one. */
export function closeOwnDialogs(): void {
  for (const { root } of stack.filter(({ options }) => options.isOwn)) closeDialog(root);
}

/** A dialog that was hidden or removed by other means must not leave the page inert. */
function closeGoneDialogs(): void {
  for (const { root } of stack.filter(({ root }) => !root.isConnected || !isUnhidden(root))) closeDialog(root);
}

function coverPage(): void {
  for (const element of madeInert) element.removeAttribute('inert');
  madeInert.clear();
  const top = stack.at(-1)?.root;
  if (!top) return;
  for (const element of [...document.body.children, ...pageRoot().children]) {
    if (element.contains(top) || element.hasAttribute('inert') || element.matches(NEVER_INERT)) continue;
    element.setAttribute('inert', '');
    madeInert.add(element);
  }
}

function listen(dialog: OpenDialog): void {
  const { root, options, life } = dialog;
  const { signal } = life;
  addEventListener('keydown', (event) => dialog === stack.at(-1) && onKeyDown(dialog, event), {
    signal,
    capture: true,
  });
  root.addEventListener('click', ({ target }) => target === root && options.onBackdrop?.(), { signal });
  const watcher = new MutationObserver(closeGoneDialogs);
  watcher.observe(root, { attributes: true, attributeFilter: ['class'] });
  watcher.observe(pageRoot(), { childList: true });
  signal.addEventListener('abort', () => watcher.disconnect());
}

function onKeyDown({ root, options }: OpenDialog, event: KeyboardEvent): void {
  if (event.key === 'Tab') keepTabInside(root, event);
  if (!options.onEscape || (event.key !== 'Escape' && event.code !== 'Escape')) return;
  event.stopImmediatePropagation();
  // A held key would close the whole stack.
  if (!event.repeat) options.onEscape();
}

/** With the page inert, Tab would leave the last control for the browser's own bars. */
function keepTabInside(root: HTMLElement, event: KeyboardEvent): void {
  const controls = controlsOf(root);
  if (event.shiftKey) controls.reverse();
  if (root.contains(document.activeElement) && document.activeElement !== controls.at(-1)) return;
  event.preventDefault();
  controls[0]?.focus();
}

function controlsOf(root: HTMLElement): HTMLElement[] {
  return [...root.querySelectorAll<HTMLElement>(FOCUSABLE_SELECTOR)].filter(isLaidOut);
}

function focusInside(root: HTMLElement, wanted?: HTMLElement | null): void {
  const target = wanted ?? entryControl(controlsOf(root)) ?? root;
  if (target === root) root.tabIndex = -1;
  target.focus({ preventScroll: true });
}

function giveFocusBack(opener: Element | null): void {
  if (opener instanceof HTMLElement) opener.focus({ preventScroll: true });
  const below = stack.at(-1)?.root;
  if (below && !below.contains(document.activeElement)) focusInside(below);
}
