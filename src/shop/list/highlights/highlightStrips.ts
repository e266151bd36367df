/** The strips among the highlights: the season's cars, the exclusive cars' window, and what VIP gives. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { TRAILS } from '@/cars/cosmetics/trails';
import { PLATE_STYLES } from '@/cars/look/plateText';
import { fmtBRL, gemsHtml, walletAmount } from '@/economy/currency';
import { isStoreBuild } from '@/shell/appShell';
import { switchOn } from '@/shell/launch/launchSwitches';
import { icon } from '@/shell/look/icon';
import { tr } from '@/shell/text/texts';
import { packSavings } from '@/shop/catalogue/packFacts';
import { reaisOf, type ShopEntry, VIP_DAYS } from '@/shop/catalogue/shopEntry';
import { passStripCards } from '@/shop/list/passCards';
import { tileHtml } from '@/shop/list/shopTiles';
import type { ShopUi } from '@/shop/ShopUi';
import { vip3dAttrs } from '@/shop/showcase/showcaseState';
import { rbCardsHtml } from './rainbowSection';
import { vitrineStripCards } from './vitrine';

/**
 * The plan that the perk cards open. Without it they open the first VIP plan of the catalogue.
 */
const MONTHLY_VIP = 'vip:30';

/**
 * The key is part of two text keys, `loja.vg.` with the key and the same with `Line` after it, so
 * a new key needs both texts.
 */
type VipPerk = readonly [icon: string, key: 'gems' | 'visual' | 'plate' | 'name' | 'parts' | 'room'];

/** What VIP gives. A row of the third kind stands only while rooms keep a place for members. */
const VIP_GIVES: readonly VipPerk[] = [
  ['gem', 'gems'],
  ['drop', 'visual'],
  ['pencil', 'plate'],
  ['star', 'name'],
  ['wheel', 'parts'],
];
/**
 * Kept apart from VIP_GIVES because vipCards adds it only while the `xv` switch is on.
 */
const FULL_ROOM: VipPerk = ['group', 'room'];

/**
 * An entry without days counts as a month. Only the exact number of days of a year gets the year's
 * text, and other terms are told in days.
 */
export function vipTermText({ days = VIP_DAYS.month }: ShopEntry): string {
  return days === VIP_DAYS.year ? tr('loja.vip.year') : tr('loja.vip.days', { days });
}

/**
 * There are two badges: each term other than the year shares the monthly one.
 */
export function vipBadgeHtml(entry: ShopEntry): Markup {
  const badge = entry.days === VIP_DAYS.year ? 'vip365' : 'vip30';
  return html`<span class="vip-badge" ${vip3dAttrs(badge)}></span>`;
}

/** In money where that is taken, or else in gems. */
function priceHtml(entry: ShopEntry): HtmlValue {
  // A store build shows gems even for an entry that has a price in money. On the web, an entry
  // without such a price falls back to gems as well.
  const reais = reaisOf(entry);
  return !isStoreBuild() && reais > 0 ? fmtBRL(reais) : gemsHtml(walletAmount(entry, 'gems'));
}

function vipCardHtml(entry: ShopEntry, catalog: readonly ShopEntry[]): Markup {
  const term = vipTermText(entry);
  // Only savings that carry a `pct` can fill the short text. Other savings, or none, get the
  // general line.
  const savings = packSavings(entry, catalog);
  return tileHtml({
    item: entry.id,
    classes: 'sp-card',
    band: 'VIP',
    picture: vipBadgeHtml(entry),
    name: `VIP · ${term}`,
    sub: savings && 'pct' in savings ? tr('loja.vip.saveShort', savings) : tr('loja.vip.addShort'),
    foot: priceHtml(entry),
  });
}

/**
 * A perk is not sold by itself: its tile carries the id of a VIP plan and has an empty foot in
 * place of a price. The counts of trails and plate styles go to each line alike.
 */
function vipPerkHtml(item: string, [picture, key]: VipPerk): Markup {
  return tileHtml({
    item,
    classes: 'sp-card is-perk',
    band: tr('loja.vipGives'),
    picture: icon(picture),
    name: tr(`loja.vg.${key}`),
    sub: tr(`loja.vg.${key}Line`, { n: TRAILS.length, styles: PLATE_STYLES.length }),
    foot: '',
  });
}

function vipCards({ stock: { catalog } }: ShopUi): Markup[] {
  const plans = catalog.filter(({ kind }) => kind === 'vip');
  const plan = plans.find(({ id }) => id === MONTHLY_VIP) ?? plans[0];
  // Without a plan there is nothing for a perk card to open, so the perks are left out too and the
  // strip becomes null.
  if (!plan) return [];
  const gives = switchOn('xv') ? [...VIP_GIVES, FULL_ROOM] : VIP_GIVES;
  // The plans come first, in the catalogue's order, and the perks follow.
  return [...plans.map((entry) => vipCardHtml(entry, catalog)), ...gives.map((row) => vipPerkHtml(plan.id, row))];
}

/**
 * Null instead of an empty frame, so that a caller can tell that there is nothing to show.
 */
function stripHtml(cards: readonly Markup[]): Markup | null {
  return cards.length > 0 ? html`<div class="shop-strip">${cards}</div>` : null;
}

/** Each is null without a card. */
export function showsHtml(shop: ShopUi): Record<'rb' | 'vit' | 'pass' | 'vip', Markup | null> {
  // The pass gets priceHtml handed in, so its price follows the same choice between money and gems
  // as the VIP cards.
  return {
    rb: stripHtml(rbCardsHtml(shop, true)),
    vit: stripHtml(vitrineStripCards(shop)),
    pass: stripHtml(passStripCards(shop, priceHtml)),
    vip: stripHtml(vipCards(shop)),
  };
}
