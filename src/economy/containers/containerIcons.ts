/** How containers and what comes out of them are drawn and named, wherever the game speaks of them. */
import { html, type Markup, trustedMarkup } from '@/base/dom/html';
import { icon3dImg, registerIconFallback } from '@/garage/icons/icon3d';
import { CX_TIER_COLORS } from '@/scenery/stages/containerColours';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, tr } from '@/shell/text/texts';
import './containerIcons.lazy.css';

registerTexts({
  'cx.toastF': 'Você ganhou uma {name}',
  'cx.toastM': 'Você ganhou um {name}',
  'cx.toastWhere': 'está no Porta-malas, na garagem',
  'cx.inTrunk': 'está no Porta-malas',
});

/** The strokes of each kind, on a grid of 24. */
const CX_ICONS: Readonly<Record<string, string>> = {
  mochila:
    '<path d="M6 9.5a6 6 0 0 1 12 0V19a2 2 0 0 1-2 2H8a2 2 0 0 1-2-2z"/><path d="M9.5 4V3h5v1M9 9h6M8.5 21v-6h7v6M12 15v2.2M4 13v4M20 13v4"/>',
  caixote: '<path d="M4 5h16v14H4zM4 9h16M4 15h16M8 5v14M16 5v14M8 15l8-6"/>',
  container: '<path d="M3 7l3-2h15v12l-3 2H3zM3 7h15v12M18 7l3-2M6.5 10v6M10.5 10v6M14.5 10v6"/>',
  cheio:
    '<path d="M3 10l3-2h15v10l-3 2H3zM3 10h15v10M18 10l3-2"/><path d="M10.5 11.6l1 2.1 2.3.3-1.7 1.6.4 2.3-2-1.1-2 1.1.4-2.3L7.2 14l2.3-.3z"/><path d="M8 5.5V4M12.5 5.5V3M17 5.5V4"/>',
  gold: '<circle cx="12" cy="12" r="8.5"/><circle cx="12" cy="12" r="5.5"/><path d="M12 9.5v5"/>',
  trail: '<path d="M3 9c3-3 6 3 9 0s6 3 9 0M3 15c3-3 6 3 9 0s6 3 9 0"/>',
  rim: '<circle cx="12" cy="12" r="9"/><circle cx="12" cy="12" r="2"/><path d="M12 10V4M13.9 11.4l5.7-1.9M13.2 13.6l3.5 4.9M10.8 13.6l-3.5 4.9M10.1 11.4L4.4 9.5"/>',
  paint: '<path d="M12 3c4 4.8 6 8 6 11a6 6 0 0 1-12 0c0-3 2-6.2 6-11z"/>',
  paintrgb: '<path d="M12 3c4 4.8 6 8 6 11a6 6 0 0 1-12 0c0-3 2-6.2 6-11z"/><path d="M7 13c2.5-2 4.5 2.5 10 .5"/>',
  plate: '<rect x="2.5" y="7" width="19" height="10" rx="1.5"/><path d="M2.5 10h19M6 13.5h3M11 13.5h2M15 13.5h3"/>',
  neon: '<path d="M4 12l2-4.5h12l2 4.5v2.5H4zM7 14.5v1.5M17 14.5v1.5M3 19.5h18M6 17.8h12"/>',
  laser: '<path d="M3 12h15M13 7l5 5-5 5M21 5v14"/>',
  charm: '<path d="M12 3v6M9 3h6"/><path d="M12 9l4 4.5-4 6.5-4-6.5z"/><path d="M8 13.5h8"/>',
  horn: '<path d="M4 10v4h3l7 4.5v-13L7 10z"/><path d="M17 9.5c1.3 1.5 1.3 3.5 0 5M19.5 7c2.7 3 2.7 7 0 10"/>',
  lock: '<rect x="5" y="11" width="14" height="9" rx="2"/><path d="M8 11V8a4 4 0 0 1 8 0v3M12 14.5v2"/>',
};

registerIconFallback('cx', cxIconSvg);

/** A tier, the category of an item, `gold` or `lock`; anything else is drawn as a crate. */
export function cxIconSvg(kind: string): Markup {
  const strokes = Object.hasOwn(CX_ICONS, kind) ? CX_ICONS[kind] : CX_ICONS.caixote;
  return html`<svg class="cx-ico" viewBox="0 0 24 24" width="24" height="24" fill="none" stroke="currentColor" stroke-width="1.7" stroke-linecap="round" stroke-linejoin="round" aria-hidden="true">${trustedMarkup(strokes)}</svg>`;
}

/** The picture of a kind of item, or its drawing where the game has none. */
export function cxItemIcon(kind: string): Markup {
  return icon3dImg(`item-${kind}`, 'cx-item3d', 'cx', kind) ?? cxIconSvg(kind);
}

/** The server may know tiers that this version does not. */
export function cxTierColor(tier: string): string {
  return Object.hasOwn(CX_TIER_COLORS, tier)
    ? CX_TIER_COLORS[tier as keyof typeof CX_TIER_COLORS]
    : CX_TIER_COLORS.mochila;
}

/** A container that a run has brought. */
interface WonContainer {
  r: string;
  name: string;
}

const wonText = ({ r, name }: WonContainer): string =>
  tr(r === 'mochila' ? 'cx.toastF' : 'cx.toastM', { name: dataText(name) });

export function trunkRewardToast(container: WonContainer): Markup {
  const { r } = container;
  return html`<span class="cx-toast" style="--cx:${cxTierColor(r)}">${cxIconSvg(r)}<span><strong>${wonText(container)}</strong> · ${tr('cx.toastWhere')}</span></span>`;
}

/** The container that was won, as the summary of the run tells of it. */
export function trunkRewardLine(container: WonContainer): Markup {
  return html`<span class="go-cx"><b>${wonText(container)}</b> · ${tr('cx.inTrunk')}</span>`;
}
