/** Brings a screen's markup into the page when the screen is first used, and not with the first download. */
import { pageRoot } from './elements';
import { type Markup, setHtml, trustedMarkup } from './html';

/**
 * Adds the markup at the end of `parent` and answers its first element. A plain string must be the text of one of the
 * game's own `*.lazy.html` files; anything with values in it is made with `html`.
 */
export function mountMarkup(markup: string | Markup, parent: Element = pageRoot()): HTMLElement {
  const holder = document.createElement('div');
  setHtml(holder, typeof markup === 'string' ? trustedMarkup(markup) : markup);
  const first = holder.firstElementChild as HTMLElement;
  parent.append(...holder.children);
  return first;
}
