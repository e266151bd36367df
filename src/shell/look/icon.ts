/** An icon of the page's sprite (`icons.html`), in the colour and size of the text around it. */
import { html, type Markup } from '@/base/dom/html';

export const icon = (name: string): Markup => html`<svg class="ico" aria-hidden="true"><use href="#i-${name}"/></svg>`;
