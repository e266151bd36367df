/** What all sheets of the career have in common. */
import { html, type Markup } from '@/base/dom/html';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({ 'carreira.close': 'Fechar' });

/**
 * Both ids in this module are fixed, so two heads in the document at once would repeat them.
 */
export function sheetHead(kicker: string, title: string, wayOut: Markup): Markup {
  return html`<header><div><p class="kicker">${kicker}</p><h2 id="cr-sheet-title">${title}</h2></div>${wayOut}</header>`;
}

/**
 * A function rather than a constant, so `tr` looks the label up at each call.
 */
export const closeButton = (): Markup =>
  html`<button type="button" class="ico-btn" id="cr-sheet-close" data-act="sheet-close" aria-label="${tr('carreira.close')}">${icon('x')}</button>`;
