/** The parts of the item sheet. */
import { elById, setShown } from '@/base/dom/elements';
import { type HtmlValue, html, setHtml } from '@/base/dom/html';

/** One without content is hidden. */
export function paintPart(id: string, content: HtmlValue): HTMLElement {
  const element = elById(id);
  setHtml(element, html`${content}`);
  setShown(element, Boolean(content));
  return element;
}
