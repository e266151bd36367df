/** The cards of the catalogue, the deals of the day, and the tiles that lead from the highlights to a category. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { serverNow } from '@/base/serverClock';
import { isJourneyLoan, loanLeftFor, loanLeftText } from '@/cars/owned/itemLoans';
import { dualPriceHtml, fmtAmount, fmtBRL, goldHtml, walletAmount } from '@/economy/currency';
import { isStoreBuild } from '@/shell/appShell';
import { icon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, tr } from '@/shell/text/texts';
import { reaisOf } from '@/shop/catalogue/shopEntry';
import { entryKindText } from '../catalogue/kindLabel';
import { contentPictureHtml, packContents, packCountText, priceNoteText } from '../catalogue/packFacts';
import { type Placement, shopPlacements } from '../catalogue/placements';
import type { ShopDeal, ShopEntry } from '../catalogue/shopEntry';
import type { ShopCategory } from '../catalogue/shopTables';
import type { ShopUi } from '../ShopUi';
import { owned } from '../shopOwnership';
import { iapOfferPrice } from '../store/storePrices';
import { countdownHtml } from './countdowns';
import { vipBadgeHtml, vipTermText } from './highlights/highlightStrips';
import { RAINBOW_NAME } from './highlights/rainbowSection';
import { unlockedHtml } from './highlights/rotatingVitrine';
import { carPictureHtml } from './highlights/vitrine';
import { passSealsHtml, premiumGold } from './passCards';
import { shopPictureHtml, tileHtml } from './shopTiles';

// Builds the catalogue's markup from the shop's state, which it reads and never changes. Entries
// are first filed under a category and group by their placements, and each filed entry becomes one
// card whose ownership steers its tag, look and foot. The sections for groups, affordable items
// and deals give null when they have nothing to show, so that no heading stands over an empty
// grid. Tiles that lead elsewhere carry their target in a data attribute and handle no tap
// themselves.
registerTexts({ 'fr.j.shopLoan': 'Emprestado · {left}' });

/**
 * Fewer than three pictures make no mosaic, three or four make the 'is-few' one, and from five on
 * at most the first six are shown.
 */
const MOSAIC = { least: 3, few: 4, most: 6 } as const;
const NAMES_SHOWN = 8;
/**
 * A window exactly 480 pixels wide still counts as narrow.
 */
const CAN_BUY = { narrowUpToPx: 480, narrow: 2, wide: 3 } as const;
/** Bought for real money, for a time, in a showcase of their own, or in the garage. */
const NOT_FOR_GOLD: readonly string[] = ['coins', 'vip', 'pass', 'passlv', 'perk', 'excl', 'rainbow', 'basicpart'];

const dealOf = ({ stock }: ShopUi, id: string) => stock.deals.find((deal) => deal.id === id);
const dealTag = ({ off }: ShopDeal) => tr('loja.tag.deal', { off });

/**
 * The first match wins: a running loan, then a deal, then what the kind itself calls for. An owned
 * entry skips loan and deal but can still get a tag for its kind. An empty string means no tag,
 * and the card then has no mark.
 */
function tagText(shop: ShopUi, entry: ShopEntry, isOwned: boolean): string {
  const loan = isOwned ? 0 : loanLeftFor(entry.id);
  if (loan > 0) return tr(isJourneyLoan(entry.id) ? 'fr.j.shopLoan' : 'loja.tag.loan', { left: loanLeftText(loan) });
  const deal = dealOf(shop, entry.id);
  if (deal && !isOwned) return dealTag(deal);
  if (entry.kind === 'vip') return shop.account.vip ? tr('loja.tag.active') : '';
  if (entry.kind === 'kit') return tr('loja.tag.excl');
  return entry.kind === 'pack' || entry.includes ? tr('loja.tag.best') : '';
}

function pictureHtml(entry: ShopEntry, isPack: boolean, shop: ShopUi): HtmlValue {
  if (entry.noAds)
    return html`<span class="no-ads">${icon('film')}</span><b class="vip-term">${tr('loja.forever')}</b>`;
  if (entry.kind === 'vip') return html`${vipBadgeHtml(entry)}<b class="vip-term">${vipTermText(entry)}</b>`;
  // Pieces without a picture are dropped before the count, so a pack of five with two pictures
  // falls back to the shop's picture. An entry not shown as a pack has no pieces and falls back as
  // well.
  const pieces = isPack ? packContents(entry, shop.stock.catalog).filter(({ img, thumb }) => img || thumb) : [];
  if (pieces.length < MOSAIC.least) return shopPictureHtml(entry.id);
  const mosaic = html`<span class="mosaic ${pieces.length <= MOSAIC.few && 'is-few'}">${pieces.slice(0, MOSAIC.most).map(contentPictureHtml)}</span>`;
  // Cars are pictured one by one. Until all are there, the pack's own picture stands for them.
  return pieces.some(({ thumb }) => thumb) ? [shopPictureHtml(entry.id), mosaic] : mosaic;
}

/**
 * A pack lists its contents by name: eleven names give the first eight and then " +3". A pack
 * without known contents is described like a single item.
 */
function subText(entry: ShopEntry, isPack: boolean, { stock: { catalog } }: ShopUi): string {
  if (entry.kind === 'vip') return priceNoteText(entry, catalog);
  const names = isPack ? packContents(entry, catalog).map(({ name }) => name) : [];
  if (names.length === 0) return dataText(entry.desc ?? '');
  const rest = names.length > NAMES_SHOWN ? ` +${names.length - NAMES_SHOWN}` : '';
  return names.slice(0, NAMES_SHOWN).join(', ') + rest;
}

/** A tester's price takes the place of a higher one. */
export function reaisHtml(entry: ShopEntry): Markup {
  const { price = 0 } = entry;
  const reais = reaisOf(entry);
  // With a price of 10 and 7 from reaisOf, the 10 is struck through before the 7. Equal amounts
  // show one figure.
  return html`<span class="reais">${reais < price && html`<s>${fmtBRL(price)}</s>`}${fmtBRL(reais)}</span>`;
}

/** In money where that is taken, and in the game's own currencies. */
function entryPriceHtml(entry: ShopEntry): HtmlValue {
  const { price = 0 } = entry;
  // A store build shows only the game's currencies here, even for an entry that has a price in
  // reais.
  if (price === 0 || isStoreBuild()) return dualPriceHtml(entry);
  return html`${reaisHtml(entry)} <small class="or">${tr('loja.cur.or')}</small> ${dualPriceHtml(entry)}`;
}

/**
 * A noAds entry is shown without the game's currencies. In a store build its foot depends on
 * iapOfferPrice, which is why filedUnder leaves the entry out while that gives nothing.
 */
function cardPriceHtml(shop: ShopUi, entry: ShopEntry): HtmlValue {
  if (!entry.noAds) return entryPriceHtml(entry);
  return isStoreBuild() ? iapOfferPrice(shop, entry) : reaisHtml(entry);
}

/**
 * Whether this is a pack comes from the placement and not from the entry, so one entry can be
 * drawn as a pack in one group and as a single item in another. An owned entry shows that it is
 * unlocked in place of a price.
 */
export function catalogueCardHtml(shop: ShopUi, entry: ShopEntry, isPack: boolean): Markup {
  const isOwned = owned(shop, entry);
  const tag = tagText(shop, entry, isOwned);
  // False for a single item. An empty count also takes the separating dot out of the band.
  const count = isPack && packCountText(entry, shop.stock.catalog);
  return tileHtml({
    item: entry.id,
    classes: html`lj-card ${isOwned && 'is-owned'} ${isPack && 'is-pack'}`,
    band: isPack ? [tr('loja.kind.pack'), count && ` · ${count}`] : entryKindText(entry),
    mark: tag && html`<b class="mark">${tag}</b>`,
    picture: pictureHtml(entry, isPack, shop),
    name: dataText(entry.name),
    sub: html`${subText(entry, isPack, shop)}${passSealsHtml(entry, premiumGold(shop.account))}`,
    foot: isOwned ? unlockedHtml() : cardPriceHtml(shop, entry),
  });
}

/**
 * One placement of one entry. An entry with two matching placements is filed twice, and so gets
 * two cards.
 */
interface Filed extends Placement {
  entry: ShopEntry;
}

/** What stands in a group, packs first. */
export function filedUnder({ stock, iap }: ShopUi, cat: ShopCategory, grp?: string): Filed[] {
  // Only noAds entries can be dropped here, and only in a store build that has no offer price for
  // them.
  const shown = stock.catalog.filter((entry) => !entry.noAds || !isStoreBuild() || iapOfferPrice({ iap }, entry));
  // Without a group, all placements in the category count, whichever group they name.
  const filed = shown.flatMap((entry) =>
    shopPlacements(entry)
      .filter((place) => place.cat === cat && (grp === undefined || place.grp === grp))
      .map((place) => ({ ...place, entry })),
  );
  // Two passes over the same list keep the catalogue's order within the packs and within the rest.
  return [...filed.filter(({ pack }) => pack), ...filed.filter(({ pack }) => !pack)];
}

/**
 * The number in the heading counts the cards drawn, so packs and single items both add to it.
 */
export function groupHtml(shop: ShopUi, cat: ShopCategory, grp: string, name: string, lead?: string): Markup | null {
  const filed = filedUnder(shop, cat, grp);
  if (filed.length === 0) return null;
  const cards = filed.map(({ entry, pack }) => catalogueCardHtml(shop, entry, pack));
  return html`<section class="grp" data-grp="${grp}"><h2>${name}<small>${filed.length}</small></h2>
    ${lead && html`<p class="shop-lead">${lead}</p>`}<div class="shop-grid card-grid">${cards}</div></section>`;
}

/** A car is shown as itself, anything else by the shop's picture. */
function smallPictureHtml({ id, model }: ShopEntry): Markup {
  return model ? carPictureHtml(model) : shopPictureHtml(id);
}

/** The dearest that the player's gold buys, of as many kinds as possible. */
export function buyableWithGold(shop: ShopUi): ShopEntry[] {
  const gold = walletAmount(shop.account.user, 'gold');
  const price = (entry: ShopEntry) => walletAmount(entry, 'gold');
  // A price equal to the player's gold still counts as affordable. Entries without a gold price
  // read as 0 or less and drop out. The filters make a new array, so the sort below leaves the
  // catalogue's own order alone.
  const candidates = shop.stock.catalog
    .filter((entry) => !NOT_FOR_GOLD.includes(entry.kind) && price(entry) > 0 && price(entry) <= gold)
    .filter((entry) => !owned(shop, entry))
    .sort((a, b) => price(b) - price(a));
  // The candidates are already sorted by price, so the first of each kind is its dearest. This
  // relies on the sort above.
  const firstOfKind = candidates.filter(
    (entry, index) => candidates.findIndex(({ kind }) => kind === entry.kind) === index,
  );
  // The width is read at each call, so resizing the window changes the number only when the
  // section is built again.
  const most = innerWidth <= CAN_BUY.narrowUpToPx ? CAN_BUY.narrow : CAN_BUY.wide;
  // A Set keeps the order in which its members were added, so one of each kind leads and the next
  // dearest fill what is left. With cars at 900 and 800, a paint at 130 and room for three, the
  // order is 900, 130, 800.
  return [...new Set([...firstOfKind, ...candidates])].slice(0, most);
}

export function canBuyHtml(shop: ShopUi): Markup | null {
  const entries = buyableWithGold(shop);
  if (entries.length === 0) return null;
  const cards = entries.map((entry) =>
    tileHtml({
      item: entry.id,
      classes: 'line deal-mini',
      band: entryKindText(entry),
      picture: smallPictureHtml(entry),
      name: dataText(entry.name),
      foot: goldHtml(walletAmount(entry, 'gold')),
    }),
  );
  return html`<section class="grp"><h2>${tr('loja.canBuy')}</h2><div class="shop-grid can-grid">${cards}</div></section>`;
}

/** Those whose entry is known and not owned. */
export function openDeals(shop: ShopUi): { deal: ShopDeal; entry: ShopEntry }[] {
  const { catalog, dealExtra, deals } = shop.stock;
  return deals.flatMap((deal) => {
    // A deal may name an item that stands only in dealExtra. The catalogue is searched first, so
    // its entry wins where both have the id. A deal found in neither is left out.
    const entry = [...catalog, ...dealExtra].find(({ id }) => id === deal.id);
    return entry && !owned(shop, entry) ? { deal, entry } : [];
  });
}

/**
 * Name and picture come from the entry, but the prices come from the deal, with its earlier ones
 * passed along for comparison. The label speaks name and discount together.
 */
export function dealTileHtml({ deal, entry }: { deal: ShopDeal; entry: ShopEntry }): Markup {
  const name = dataText(entry.name);
  return tileHtml({
    item: entry.id,
    classes: 'deal-mini',
    attrs: html`aria-label="${name}, -${deal.off}%"`,
    band: html`<b class="off">-${deal.off}%</b>`,
    picture: smallPictureHtml(entry),
    name,
    foot: dualPriceHtml(deal, { gold: deal.wasGold, gems: deal.wasGems }),
  });
}

export function dealsHtml(shop: ShopUi): Markup | null {
  const open = openDeals(shop);
  if (open.length === 0) return null;
  // The section has one countdown, taken from the first open deal. The check above guarantees that
  // there is one.
  return html`<section class="grp"><h2>${tr('loja.deals')}<span class="timer">${icon('clock')}${tr('loja.deals.ends')}
    ${countdownHtml('deal', open[0].deal.ends)}</span></h2><div class="shop-grid deal-grid">${open.map(dealTileHtml)}</div></section>`;
}

/** Leads to a category, and with a colon to one of its groups. */
function goTileHtml(to: string, picture: HtmlValue, name: HtmlValue, line: string, classes = 'lj-go'): Markup {
  return html`<button type="button" class="${classes}" data-go="${to}">${picture}<span><b>${name}</b><small>${line}</small></span>${icon('right')}</button>`;
}

/** Other players sell cars too, in a place of their own. */
export function marketTileHtml(): Markup {
  return html`<button type="button" class="lj-go is-alone" data-market>${icon('market')}
    <span><b>${tr('loja.nav.mercado')}</b><small>${tr('loja.market.sub')}</small></span><em>${tr('loja.open')}</em></button>`;
}

/**
 * A store build looks at the store's own list, and any other build at the catalogue's 'coins'
 * entries. A store list that has not arrived counts as empty.
 */
export function gemsGoTileHtml({ stock, account, iap, noGemSales }: ShopUi): Markup | null {
  const packs = isStoreBuild() ? (iap?.list ?? []) : stock.catalog.filter(({ kind }) => kind === 'coins');
  // The leading 0 matters for an empty list, where Math.max alone would give -Infinity and pass
  // the check for 0 below.
  const largest = Math.max(0, ...packs.map(({ amount = 0 }) => amount));
  // The tile also needs a way to pay: gem sales not ruled out in a store build, and stock.pix
  // elsewhere.
  if (largest === 0 || (isStoreBuild() ? noGemSales : !stock.pix)) return null;
  const line = tr(account.user?.firstCoins ? 'loja.go.gemsUpFirst' : 'loja.go.gemsUp', { qty: fmtAmount(largest) });
  return goTileHtml(
    'diamantes',
    html`<i class="gem" aria-hidden="true"></i>`,
    tr('loja.go.gems'),
    line,
    'lj-go is-alone',
  );
}

/**
 * The tiles are keyed by name, so the caller places each one itself and must expect null where
 * there is nothing to lead to. The pass and VIP tiles open the same place.
 */
export function showGoTiles(shop: ShopUi): Record<'rb' | 'vit' | 'pass' | 'vip', Markup | null> {
  const { stock, account } = shop;
  const { rainbow, vitrine, catalog } = stock;
  const pass = catalog.find(({ kind }) => kind === 'pass');
  // Called only for an open rainbow. Up to its start the line says that the sale is coming, and
  // from that moment on it counts what is on sale.
  const rainbowLine = () =>
    rainbow && serverNow() >= rainbow.start ? tr('loja.go.rbSale', { n: rainbow.onSale.length }) : tr('loja.go.rbSoon');
  return {
    rb: rainbow?.open ? goTileHtml('carros:rainbow', icon('spark'), RAINBOW_NAME, rainbowLine()) : null,
    vit:
      vitrine && goTileHtml('carros:vitrine', icon('car'), tr('loja.vitrine'), tr('loja.go.vit', { n: vitrine.slots })),
    pass: pass
      ? goTileHtml(
          'passe:todos',
          icon('pass'),
          dataText(pass.name),
          tr(owned(shop, pass) ? 'loja.go.passOwned' : 'loja.go.pass'),
        )
      : null,
    vip: catalog.some(({ kind }) => kind === 'vip')
      ? goTileHtml('passe:todos', icon('star'), 'VIP', tr(account.vip ? 'loja.go.vipOn' : 'loja.go.vip'))
      : null,
  };
}
