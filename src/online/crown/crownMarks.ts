/** The crown of a free-roam room outside the 3D picture: before a name, and in the words of whoever wins or loses it. */
import { html, type Markup } from '@/base/dom/html';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';

registerTexts({
  'race.crown.got': 'Você é o 1º da pista!',
  'race.crown.lost': '<strong>{name}</strong> passou você',
  'race.crown.first': '1º da pista',
});

const CROWN = html`<svg viewBox="0 0 24 16" width="18" height="12" fill="currentColor" aria-hidden="true"><path d="M3 14 1.6 4.2l5.8 4.2L12 1.6l4.6 6.8 5.8-4.2L21 14z"/></svg>`;

export function crownGotToast(): Markup {
  return html`<span class="fc-toast">${CROWN}<b>${tr('race.crown.got')}</b></span>`;
}

export function crownLostToast(name: string): Markup {
  return html`<span class="fc-toast is-lost">${CROWN}<span>${trHtml('race.crown.lost', { name })}</span></span>`;
}

/** Before the name of whoever wears it. */
export function firstPlaceMark(): Markup {
  const label = tr('race.crown.first');
  return html`<i class="fc-mark" role="img" title="${label}" aria-label="${label}">${CROWN}</i>`;
}
