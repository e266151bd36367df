/** The career's small drawings: estrelas, icons, and the sign of a fase as the roads and the menu's card show it. */
import { html, type Markup } from '@/base/dom/html';
import { drawnIcon, icon } from '@/shell/look/icon';
import { registerTexts, tr } from '@/shell/text/texts';
import type { CardNode } from './careerState';
import type { CarreiraFase } from './rules/phaseRecord';
import './careerMarks.lazy.css';

registerTexts({ 'carreira.starsOf': '{n} de 3 estrelas' });

const ESTRELAS = [1, 2, 3] as const;
const MARKERS = { policia: 'siren', rival: 'flag' } as const;

const drawn = (path: string): Markup => drawnIcon(html`<path class="f" d="${path}"/><path d="${path}"/>`);

const CROWN = drawn('M4 18.5 3 7.5l5 4 4-6.5 4 6.5 5-4-1 11z');
export const MAP_ICON = drawn('M3.5 6.5 9 4.5l6 2.5 5.5-2v12.5L15 19.5 9 17l-5.5 2z');

/** `xs` in lines, `sm` beside a fase, `lg` in the result. */
export function estrelasHtml(won: number, size: 'xs' | 'sm' | 'lg'): Markup {
  const estrelas = ESTRELAS.map((n) => html`<i class="${n <= won && 'on'}"></i>`);
  return html`<span class="cr-stars is-${size}" role="img" aria-label="${tr('carreira.starsOf', { n: won })}">${estrelas}</span>`;
}

/** The number on its sign, or a lock. */
export function signHtml({ n, st, e }: CardNode, marco: CarreiraFase['marco'] = ''): Markup {
  const marker = marco === 'chefe' ? CROWN : marco !== '' && icon(MARKERS[marco]);
  return html`<b class="cr-plate">${st === 'lock' ? icon('lock') : n}${marker && html`<i class="cr-marker">${marker}</i>`}</b>
    ${e > 0 && estrelasHtml(e, 'sm')}`;
}
