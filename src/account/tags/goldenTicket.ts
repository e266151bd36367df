/** How a holder of the golden ticket, an influencer whom the game invited, stands out: foil, seal and ticket. */
import { html, type Markup } from '@/base/dom/html';
import { registerTexts, tr } from '@/shell/text/texts';
import { tagLabel } from './tagLabels';

registerTexts({
  'gt.seal': 'Verificado, Bilhete Dourado',
  'gt.badge': 'Bilhete Dourado: influenciador convidado do Corvena',
});

const SEAL = { corners: 32, outer: 11.6, inner: 10.1, middle: 12 } as const;

const page = { stylesAsked: false, gradients: 0 };

/** A name that no other gradient of the page has: a shared one would vanish with a hidden first picture. */
export function newGradientId(): string {
  return `gt-foil-${++page.gradients}`;
}

/** Few players ever meet a golden ticket, so its styles come when the first one is drawn. */
export function loadGoldenStyles(): void {
  if (page.stylesAsked) return;
  page.stylesAsked = true;
  import('./goldenTicket.lazy.css').catch(() => {
    page.stylesAsked = false;
  });
}

function sealOutline(): string {
  return Array.from({ length: SEAL.corners }, (_, corner) => {
    const angle = (corner * 2 * Math.PI) / SEAL.corners - Math.PI / 2;
    const radius = corner % 2 === 0 ? SEAL.outer : SEAL.inner;
    return [Math.cos(angle), Math.sin(angle)].map((part) => (SEAL.middle + radius * part).toFixed(2)).join();
  }).join(' ');
}

function goldenSealSvg(): Markup {
  const id = newGradientId();
  return html`<svg class="gt-seal" width="1em" height="1em" viewBox="0 0 24 24" role="img" aria-label="${tr('gt.seal')}"><linearGradient id="${id}" x2="1" y2="1"><stop stop-color="#fff4c2"/><stop offset=".45" stop-color="#f3c552"/><stop offset="1" stop-color="#9a6614"/></linearGradient><polygon points="${sealOutline()}" fill="url(#${id})"/><circle cx="12" cy="12" r="8.1" fill="none" stroke="#3a2606" stroke-width=".6"/><path d="M7.3 8.2h3.1l1.9 6.1 3.3-6.1h1.1l-4.6 8.4h-1.5z" fill="#1f1404"/></svg>`;
}

export function goldenNameHtml(name: string): Markup {
  loadGoldenStyles();
  return html`<span class="gt-wrap"><span class="gt-name" translate="no">${name}</span>${goldenSealSvg()}</span>`;
}

export function goldenBadgeHtml(): Markup {
  loadGoldenStyles();
  return html`<b class="staff-badge name-tag b-gt" title="${tr('gt.badge')}"><i class="gt-tk" aria-hidden="true"></i>${tagLabel('gt')}</b>`;
}
