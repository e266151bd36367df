/** Icons in the colour and size of the text around them. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';

/** One of the page's sprite (`icons.html`). */
export const icon = (name: string): Markup => html`<svg class="ico" aria-hidden="true"><use href="#i-${name}"/></svg>`;

/** Shapes on the sprite's grid of 24. */
export const drawnIcon = (shapes: HtmlValue): Markup =>
  html`<svg class="ico" viewBox="0 0 24 24" aria-hidden="true">${shapes}</svg>`;

export const lineIcon = (path: string): Markup => drawnIcon(html`<path d="${path}"/>`);

/** As part of a path. */
export const circle = (x: number, y: number, r: number): string =>
  `M${x - r} ${y}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0`;
