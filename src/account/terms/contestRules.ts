/** The fine print under everything that is played for prizes. */
import { html, type Markup, setHtml } from '@/base/dom/html';
import { isIosApp } from '@/shell/appShell';
import { registerTexts, tr } from '@/shell/text/texts';
import { termsPageUrl } from './termsPages';

registerTexts({
  'contest.rules': 'Regras oficiais',
  'contest.apple': 'A Apple não é patrocinadora nem participa destas competições.',
});

export function contestRulesHtml(className = 'contest-fine'): Markup {
  const link = html`<a class="cv-sec cv-sec-in" href="${termsPageUrl('#competicoes')}" target="_blank" rel="noopener">${tr('contest.rules')}</a>`;
  return html`<span class="${className}">${link}${isIosApp() && ` · ${tr('contest.apple')}`}</span>`;
}

/** Puts it into the static markup, wherever that is marked `data-contest-fine`. */
export function fillContestRules(): void {
  for (const place of document.querySelectorAll('[data-contest-fine]')) setHtml(place, contestRulesHtml());
}
