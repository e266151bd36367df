/** For the panels that are painted whole from their state, while the player is in the middle of them. */
import { onClickIn } from '@/base/dom/elements';
import { type Markup, setHtml } from '@/base/dom/html';

const painted = new WeakMap<Element, string>();

/** Paints only what has changed, and leaves the focus on the control with the same `data-key`. */
export function repaint(root: HTMLElement, markup: Markup): void {
  if (painted.get(root) === markup.toString()) return;
  painted.set(root, markup.toString());
  const focused = document.activeElement;
  const key = focused instanceof HTMLElement && root.contains(focused) ? focused.dataset.key : undefined;
  setHtml(root, markup);
  if (key === undefined) return;
  const controls = [...root.querySelectorAll<HTMLElement>('[data-key]')];
  controls.find((control) => control.dataset.key === key)?.focus({ preventScroll: true });
}

/** Tells of a press on any enabled button inside that has a `data-act`. */
export function onAct(root: HTMLElement, handle: (act: string, button: HTMLElement) => void): void {
  onClickIn(root, 'button[data-act]:not(:disabled)', (button) => handle(button.dataset.act ?? '', button));
}
