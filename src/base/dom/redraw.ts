/** For a block that is drawn whole after every change: it is left alone when nothing differs, and keeps its focus. */
import { type Markup, setHtml } from './html';

const drawn = new WeakMap<Element, string>();

/** Writes nothing when the markup is the one of last time. The focus stays on the element of its id. */
export function redraw(root: Element, markup: Markup): void {
  if (drawn.get(root) === String(markup)) return;
  drawn.set(root, String(markup));
  const focused = root.querySelector(':focus');
  setHtml(root, markup);
  if (!focused) return;
  const same = root.querySelector<HTMLElement>(`[id="${focused.id}"]:not(:disabled)`);
  (same ?? root.querySelector<HTMLElement>('[aria-pressed="true"]'))?.focus({ preventScroll: true });
}
