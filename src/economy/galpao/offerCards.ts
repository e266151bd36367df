/** What an offer is called, costs and looks like, and the card that it has in the warehouse. */
import { fitTexts } from '@/base/dom/fitTexts';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { scanThumbs } from '@/cars/thumbs/carThumbs';
import { thumbHtml } from '@/cars/thumbs/thumbKey';
import { dualPriceHtml, fmtAmount } from '@/economy/currency';
import { carThumbAttr } from '@/garage/icons/itemPictures';
import { icon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { tr, trKnown } from '@/shell/text/texts';
import { shopImageUrl } from '@/shop/shopImageUrl';
import { rarityColor, rarityLabel } from '../reveal/rarities';
import type { GalpaoOffer } from './galpaoState';
import './offers.lazy.css';

// biome-ignore format: a list of names reads better in rows
const PREVIEW_KINDS: readonly string[] = [
  'item', 'trails', 'trail', 'plate', 'laser', 'rim', 'rims', 'part', 'parts', 'kit', 'pack', 'cars', 'car', 'excl',
];
// biome-ignore format: a list of names reads better in rows
const IMAGE_KINDS: readonly string[] = [
  'item', 'trails', 'trail', 'plate', 'laser', 'rim', 'rims', 'part', 'parts', 'kit', 'pack', 'cars', 'interior',
  'interiorpack', 'basicpart', 'passlv', 'nitro', 'ecu', 'filtro', 'turbo', 'fogo', 'fogo2', 'tow',
];

/** An exclusive car is called the same everywhere. */
export function offerName({ kind, name }: GalpaoOffer): string {
  if (!name) return '';
  return kind === 'excl' ? name : dataText(name);
}

export function kindText({ kind = '', tier = '', packName }: GalpaoOffer): string {
  if (kind === 'excl') return trKnown(`galpao.tier.${tier}`, tr('galpao.tier.any'));
  const label = trKnown(`galpao.kind.${kind}`, tr('galpao.kind.item'));
  return kind === 'car' && packName ? `${label} · ${dataText(packName)}` : label;
}

/** As it is read out. */
export function priceText({ gold, gems }: GalpaoOffer): string {
  const price = { gold: fmtAmount(gold), gems: fmtAmount(gems) };
  return tr(gold ? 'galpao.priceGoldGems' : 'galpao.priceGems', price);
}

function priceHtml({ gold, gems, wasGold, wasGems }: GalpaoOffer): Markup {
  return dualPriceHtml({ gold, gems }, { gold: wasGold, gems: wasGems });
}

/** What `previewItem` knows the offer by; null when a car cannot show it. */
export function previewKey({ kind = '', key, id, gone }: GalpaoOffer): string | null {
  if (gone || !PREVIEW_KINDS.includes(kind)) return null;
  if (kind === 'excl') return id ? `x:${id}` : null;
  return key ?? null;
}

export function offerPictureHtml({ kind = '', id = '', model = '', key }: GalpaoOffer): Markup {
  const car = kind === 'excl' ? id : kind === 'car' ? model : '';
  if (Object.hasOwn(CAR_SPECS, car)) return thumbHtml(carThumbAttr(car));
  if (key && IMAGE_KINDS.includes(kind)) {
    return html`<img src="${shopImageUrl(key)}" alt="" loading="lazy" decoding="async" draggable="false">`;
  }
  return icon(kind.startsWith('interior') ? 'garage' : 'pack');
}

/** A cube without 3D: six faces, or one picture on a weak device. They do not turn in step. */
export function cssCubeHtml(slot: number): Markup {
  const faces = Array.from({ length: 6 }, () => html`<i></i>`);
  return html`<span class="gp-cube" style="--slot:${slot}" aria-hidden="true">${faces}</span>`;
}

function sealedHtml({ i }: GalpaoOffer, total: number): Markup {
  const num = i + 1;
  return html`<button type="button" class="gp-face" data-a="reveal" aria-label="${tr('galpao.cubeAria', { num, total })}">
    <small>${tr('galpao.num', { num })}</small>
    <span class="gp-stage">${cssCubeHtml(i)}</span>
    <b class="gp-roll"></b>
    <span class="gp-open">${icon('lock')}${tr('galpao.openFree')}</span>
  </button>`;
}

export function labelOf(...parts: string[]): string {
  return parts.filter(Boolean).join(', ');
}

export function stampHtml(offer: GalpaoOffer): HtmlValue {
  const stamp = stampText(offer);
  return stamp && html`<b class="gp-stamp">${stamp}</b>`;
}

export function stampText({ bought, owned }: GalpaoOffer): string {
  if (bought) return tr('galpao.bought');
  return owned ? tr('galpao.owned') : '';
}

/** @param action what a press on it does, as an attribute */
export function revealedHtml(offer: GalpaoOffer, action: Markup, label: string, foot: HtmlValue): Markup {
  return html`<button type="button" class="tile gp-face" ${action} aria-label="${label}">
    <span class="band">${rarityLabel(offer.r ?? '')}</span>
    <span class="pic">${offerPictureHtml(offer)}</span>
    <b class="name" data-fit="13">${offerName(offer)}</b>
    <span class="foot">${foot}</span>
  </button>`;
}

function faceHtml(offer: GalpaoOffer, total: number): Markup {
  if (offer.gone) return html`<p class="gp-face gp-gone">${tr('galpao.gone')}</p>`;
  if (!offer.rev) return sealedHtml(offer, total);
  const label = labelOf(
    offerName(offer),
    kindText(offer),
    rarityLabel(offer.r ?? ''),
    priceText(offer),
    stampText(offer),
  );
  return revealedHtml(offer, html`data-a="pick"`, label, [priceHtml(offer), stampHtml(offer)]);
}

/** Gives the card the face that the offer has now. The light of a reveal stays over it, and so does the focus. */
export function paintCard(card: HTMLElement, offer: GalpaoOffer, total: number): void {
  const old = card.querySelector('.gp-face');
  const hadFocus = old !== null && old === document.activeElement;
  const face = mountMarkup(faceHtml(offer, total), card);
  old?.remove();
  card.prepend(face);
  if (hadFocus) face.focus({ preventScroll: true });

  card.classList.toggle('is-down', !offer.rev);
  card.classList.toggle('is-bought', offer.bought === true);
  card.classList.toggle('is-owned', offer.owned === true && !offer.bought);
  if (offer.r) card.style.setProperty('--rv', rarityColor(offer.r));
  scanThumbs(card);
  fitTexts(card);
}
