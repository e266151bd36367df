/** Fills one part of the item sheet. A part without content is hidden. */
import { elById, setShown } from '@/base/dom/elements';
import { type HtmlValue, html, setHtml } from '@/base/dom/html';

export function paintPart(id: string, content: HtmlValue): HTMLElement {
  const element = elById(id);
  setHtml(element, html`${content}`);
  setShown(element, Boolean(content));
  return element;
}
