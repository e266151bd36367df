/** The sentence beside every box with which a player accepts the terms. */
import { html, type Markup, trustedMarkup } from '@/base/dom/html';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { termsPageUrl } from './termsPages';

registerTexts({ 'terms.check': 'Li e aceito os {terms}Termos de uso{end} e as {rules}Regras da comunidade{end}' });

export function termsConsentHtml(): Markup {
  const linkTo = (fragment: string) => html`<a href="${termsPageUrl(fragment)}" target="_blank" rel="noopener">`;
  return trHtml('terms.check', { terms: linkTo(''), rules: linkTo('#comunidade'), end: trustedMarkup('</a>') });
}
