/** The ticket itself, as the profile of its holder shows it. */
import { html, type Markup } from '@/base/dom/html';
import { registerTexts, tr } from '@/shell/text/texts';
import { loadGoldenStyles, newGradientId } from '../tags/goldenTicket';
import { monthText } from './profileTexts';

registerTexts({
  'gt.card': 'Influenciador · Piloto Convidado Corvena',
  'gt.since': 'Convidado em {date}',
  'gt.byUs': 'Convidado pelo Corvena',
});

const OUTLINE = 'M4 2h112v15a6 6 0 0 0 0 12v15H4V29a6 6 0 0 0 0-12z';
const STAR = 'M101 14l2.6 6.2 6.7.5-5.1 4.4 1.6 6.5-5.8-3.5-5.8 3.5 1.6-6.5-5.1-4.4 6.7-.5z';

/** The words on it are part of the drawing, and stay as they are in every language. */
function ticketSvg(): Markup {
  const id = newGradientId();
  return html`<svg viewBox="0 0 120 46" aria-hidden="true" translate="no">
    <linearGradient id="${id}" x2="1" y2="1"><stop stop-color="#fff4c2"/><stop offset=".45" stop-color="#f3c552"/><stop offset="1" stop-color="#9a6614"/></linearGradient>
    <path d="${OUTLINE}" fill="url(#${id})"/><path d="${STAR}" fill="#3a2606"/>
    <path d="M88 6v34" stroke="#3a2606" stroke-width="1.4" stroke-dasharray="3 3"/>
    <text x="48" y="21">BILHETE</text><text x="48" y="36">DOURADO</text>
  </svg>`;
}

/** @param invitedAt in ms */
export function goldenCardHtml(invitedAt?: number): Markup {
  loadGoldenStyles();
  const since = invitedAt ? tr('gt.since', { date: monthText(invitedAt) }) : tr('gt.byUs');
  return html`<div class="gt-card" role="note"><span class="gt-ticket">${ticketSvg()}</span><p><b>${tr('gt.card')}</b><small>${since}</small></p></div>`;
}
