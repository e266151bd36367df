/** The sentence beside every box with which a player accepts the terms. */
import { html, type Markup, trustedMarkup } from '@/base/dom/html';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { termsPageUrl } from './termsPages';

// The single `{end}` closes both links, so a translation can move or reword each linked phrase.
registerTexts({ 'terms.check': 'Li e aceito os {terms}Termos de uso{end} e as {rules}Regras da comunidade{end}' });

export function termsConsentHtml(): Markup {
  // Leaves the anchor open on purpose; the sentence supplies the link text and then `{end}`, the
  // closing tag.
  const linkTo = (page: string) => html`<a href="${page}" target="_blank" rel="noopener">`;
  const links = { terms: linkTo(termsPageUrl()), rules: linkTo(termsPageUrl('#comunidade')) };
  return trHtml('terms.check', { ...links, end: trustedMarkup('</a>') });
}
