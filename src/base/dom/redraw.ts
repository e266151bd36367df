/** For a block that is drawn whole after every change, and keeps its focus. */
import { type Markup, setHtml } from './html';

const drawn = new WeakMap<Element, string>();

/** Writes nothing when the markup is the one of last time. */
export function redraw(root: Element, markup: Markup): void {
  if (drawn.get(root) === String(markup)) return;
  drawn.set(root, String(markup));
  drawAgain(root, markup);
}

/** Writes it in any case, for a block that is also changed in other ways. The focus stays on the same control. */
export function drawAgain(root: Element, markup: Markup): void {
  const focused = root.querySelector<HTMLElement>(':focus');
  setHtml(root, markup);
  if (!focused) return;
  const control = controlAgain(root, focused) ?? root.querySelector<HTMLElement>('[aria-pressed="true"]');
  control?.focus({ preventScroll: true });
}

/** Finds a control that has been drawn anew: by its id, or else by its data, where no other has the same. */
export function controlAgain(root: ParentNode, { id, attributes }: HTMLElement): HTMLElement | null {
  // A thumbnail is marked once it has been painted.
  const isMark = ({ name }: Attr) => (id ? name === 'id' : name.startsWith('data-') && !name.includes('thumb'));
  const marks = [...attributes].filter(isMark);
  const selector = marks.map(({ name, value }) => `[${name}="${CSS.escape(value)}"]`).join('');
  const found = selector ? root.querySelectorAll<HTMLElement>(selector) : [];
  return found.length === 1 ? found[0] : null;
}
