/** The tiles of the shop: the plate that everything is shown on, the gem packs, and the offer at the top. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { serverNow } from '@/base/serverClock';
import { fmtAmount, GEM_ICON_HTML } from '@/economy/currency';
import { BUILD_TAG } from '@/shell/buildSettings';
import { switchOn } from '@/shell/launch/launchSwitches';
import { dataText } from '@/shell/text/dataTexts';
import { fmtNumber } from '@/shell/text/formats';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import type { ShopEntry } from '../catalogue/shopEntry';
import { FIRST_FACTOR, LOYALTY, LOYALTY_TERMS } from '../catalogue/shopTables';
import { shopImageUrl } from '../shopImageUrl';
import '../texts/offerTexts';
import { countdownHtml } from './countdowns';

registerTexts({
  'fr.ol.kick': 'Oferta da vez',
  'fr.ol.ends': 'acaba em',
  'fr.ol.see': 'Ver oferta · {price}',
});

export interface Tile {
  /** What a tap opens. */
  item: string;
  classes?: HtmlValue;
  attrs?: Markup;
  /** On the coloured band: what it is, and a mark at its end. */
  band: HtmlValue;
  mark?: HtmlValue;
  picture: HtmlValue;
  name: HtmlValue;
  sub?: HtmlValue;
  foot: HtmlValue;
}

export function tileHtml({ item, classes, attrs, band, mark, picture, name, sub, foot }: Tile): Markup {
  return html`<button type="button" class="tile ${classes}" data-item="${item}" ${attrs}>
    <span class="band"><span>${band}</span>${mark}</span>
    <span class="pic">${picture}</span>
    <b class="name" data-fit="13">${name}</b>
    ${sub && html`<span class="sub">${sub}</span>`}
    <span class="foot">${foot}</span>
  </button>`;
}

export function shopPictureHtml(item: string): Markup {
  return html`<img class="shop-pic" src="${shopImageUrl(item)}" alt="" loading="lazy" decoding="async" draggable="false">`;
}

/** The first amount that is too large for each picture of a pile. */
const ART_TIERS = [220, 480, 1300, 2800, 6000, 13_900] as const;

export function gemPackArtTier(amount: number): number {
  const tier = ART_TIERS.findIndex((limit) => amount < limit);
  return tier < 0 ? ART_TIERS.length : tier;
}

export interface GemPackCard {
  /** What tells the list which pack it is. */
  attr: Markup;
  /** Its place among the packs, from 0 for the smallest. */
  k: number;
  amount: number;
  bonus: number;
  /** The first top-up is still to come, and is doubled. */
  first: boolean;
  /** The largest of more than two. */
  mega: boolean;
  loyalty: boolean;
  price: string;
  guest?: boolean;
}

function packRibbon({ first, loyalty, mega }: GemPackCard): string {
  if (first) return tr('loja.coin.first');
  if (loyalty) return tr('loja.coin.loyalty');
  return mega ? tr('loja.coin.best') : '';
}

function packSubHtml({ first, loyalty, amount, bonus }: GemPackCard): HtmlValue {
  const plain = html`<s>${fmtAmount(amount)}</s>`;
  if (first) return html`${plain} ${tr('loja.coin.x2')}`;
  if (loyalty) return html`${plain} +${LOYALTY_TERMS.percent}%`;
  return (
    bonus > 0 && bonus < amount && trHtml('loja.coin.bonus', { a: fmtAmount(amount - bonus), b: fmtAmount(bonus) })
  );
}

export function gemPackCardHtml(card: GemPackCard): Markup {
  const { attr, k, amount, first, loyalty, mega, price, guest } = card;
  const factor = first ? FIRST_FACTOR : loyalty ? LOYALTY.factor : 1;
  const ribbon = packRibbon(card);
  const art = `./shop/gempack-${gemPackArtTier(amount)}`;
  return html`<button type="button" class="tile coin-card tier-${k} ${mega && 'mega'} ${first && 'is-first'} ${loyalty && 'is-loyalty'}" ${attr}>
    <span class="band" ${!ribbon && 'aria-hidden="true"'}><span>${ribbon || ' '}</span></span>
    <span class="pic"><img src="${art}.webp?v=${BUILD_TAG}" srcset="${art}@2x.webp?v=${BUILD_TAG} 2x" width="88" height="88"
      alt="" loading="lazy" decoding="async" draggable="false"></span>
    <b class="coin-qty">${GEM_ICON_HTML}${fmtNumber(amount * factor)}</b>
    <span class="sub">${packSubHtml(card)}</span>
    <span class="foot"><span class="coin-price">${price}</span>${guest && html`<small>${tr('loja.iap.guest')}</small>`}</span>
  </button>`;
}

/** What an offer holds, in one line. */
export function offerSummary(entry: ShopEntry): string {
  const { desc = '', od, bundlePackPick, bundleExclPick, items = [], bundleGems, vipDays } = entry;
  if (!od) return dataText(desc);
  const car = bundleExclPick === 'gold' ? 'oferta.rowExclGold' : 'oferta.rowExclRuby';
  return [
    bundlePackPick && tr('oferta.rowPack'),
    bundleExclPick && tr(car),
    ...items.map((item) => dataText(item.name)),
    bundleGems && tr('oferta.gems', { gems: fmtAmount(bundleGems) }),
    vipDays && tr('oferta.vipDays', { n: vipDays }),
  ]
    .filter(Boolean)
    .join(' + ');
}

export interface OfferShop {
  catalog: readonly ShopEntry[];
  owned(entry: ShopEntry): boolean;
  /** Empty when the offer cannot be paid for here. */
  priceText(entry: ShopEntry): string;
}

function offerKicker({ od, odKind }: ShopEntry): string {
  if (odKind === 'sc') return tr('fr.sc.kick');
  return od ? tr('oferta.title') : tr('fr.ol.kick');
}

/** The offer that the lobby makes this player now. An offer of the day shows though it is owned: it turns into gems. */
export function offerHeroHtml(
  offer: { id: string; ends: number } | null,
  { catalog, ...shop }: OfferShop,
): Markup | null {
  const entry = catalog.find(({ id }) => id === offer?.id);
  if (!switchOn('ofertaLoja') || !offer || offer.ends <= serverNow() || entry?.kind !== 'bundle') return null;
  const price = shop.priceText(entry);
  if (!price || (!entry.od && shop.owned(entry))) return null;
  return html`<button type="button" class="offer" data-item="${entry.id}" data-ol>
    <span class="kicker">${offerKicker(entry)} <span>${tr('fr.ol.ends')} ${countdownHtml('deal', offer.ends)}</span></span>
    <b class="offer-name">${dataText(entry.name)}</b>
    <span class="offer-sum">${offerSummary(entry)}</span>
    <span class="primary offer-go">${tr('fr.ol.see', { price })}</span>
  </button>`;
}
