/** Pieces that both creator cards show. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { siteUrl } from '@/shell/siteLinks';

/**
 * The lower case matches captureApoio, which lowers a code before keeping it: AbCd gives the path
 * c/abcd.
 */
export function creatorLinkOf(code: string): string {
  return siteUrl(`c/${code.toLowerCase()}`);
}

/**
 * Drops the scheme for reading only; use creatorLinkOf for a link that is copied or opened.
 */
export function linkLineHtml(code: string): Markup {
  return html`<p class="cr-link" translate="no">${creatorLinkOf(code).replace(/^https:\/\//, '')}</p>`;
}

export function perksHtml(perks: readonly (readonly [what: HtmlValue, text: string])[]): Markup {
  return html`<dl class="cr-perks">${perks.map(([what, text]) => html`<dt>${what}</dt><dd>${text}</dd>`)}</dl>`;
}
