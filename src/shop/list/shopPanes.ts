/**
 * The list: one pane for each category. It is drawn anew only when its markup has changed, so it keeps its place and
 * its open folds; and a pane is not built before it is shown.
 */
import { elById, setShown } from '@/base/dom/elements';
import { type HtmlValue, html, type Markup, setHtml, setText } from '@/base/dom/html';
import { fmtBRL, updateWalletChip } from '@/economy/currency';
import { isStoreBuild } from '@/shell/appShell';
import { hasSkeleton } from '@/shell/menu/skeletons';
import { dataText } from '@/shell/text/dataTexts';
import { tr } from '@/shell/text/texts';
import { reaisOf } from '@/shop/catalogue/shopEntry';
import { funnel } from '@/site/funnelSteps';
import { PACK_GROUPS, SHOP_CATEGORIES, type ShopCategory, VISUAL_GROUPS } from '../catalogue/shopTables';
import { clubeCardHtml } from '../club/clubeCard';
import { iapHtml } from '../pay/storePacks';
import type { ShopUi } from '../ShopUi';
import { catOn, filterBarHtml, paintNav, showPane } from '../shopNavigation';
import { owned } from '../shopOwnership';
import { iapOfferPrice } from '../store/storePrices';
import {
  canBuyHtml,
  dealsHtml,
  dealTileHtml,
  filedUnder,
  gemsGoTileHtml,
  groupHtml,
  marketTileHtml,
  openDeals,
  showGoTiles,
} from './catalogueCards';
import { collectionsHtml } from './collections';
import { gemsPaneHtml } from './gemsPane';
import { balanceGrids } from './gridBalance';
import { galpaoBadge, galpaoEntryHtml } from './highlights/galpaoEntry';
import { showsHtml } from './highlights/highlightStrips';
import { rainbowHtml } from './highlights/rainbowSection';
import { rotatingVitrineHtml } from './highlights/rotatingVitrine';
import { vitrineHtml } from './highlights/vitrine';
import { paintAvisoOuro, statusNoteHtml } from './shopNotices';
import { offerHeroHtml } from './shopTiles';

/** Where the showroom shows the player's car. */
const STAGE = html`<div class="shop-stage" data-stage></div>`;
const EMPTY_NOTE = html`<p class="shop-empty" hidden></p>`;

const footNote = () => html`<p class="shop-foot">${tr(isStoreBuild() ? 'loja.foot.store' : 'loja.foot.pix')}</p>`;

function highlightsHtml(shop: ShopUi): Markup {
  const { stock } = shop;
  const [ways, strips] = [showGoTiles(shop), showsHtml(shop)];
  // A strip appears only together with its own tile: where ways[show] is falsy, that value stands
  // in place of the section and the strip is dropped.
  const shows = (['rb', 'vit', 'pass', 'vip'] as const).map(
    (show) => ways[show] && html`<section class="shop-show">${ways[show]}${strips[show]}</section>`,
  );
  const hero = offerHeroHtml(shop.offerNow, {
    catalog: stock.catalog,
    owned: (entry) => owned(shop, entry),
    // An empty price makes offerHeroHtml answer null, so outside a store build the hero is missing
    // while Pix is off.
    priceText: (entry) => {
      if (isStoreBuild()) return iapOfferPrice(shop, entry);
      return stock.pix ? fmtBRL(reaisOf(entry)) : '';
    },
  });
  // Runs whenever the markup is built, so also on a renderShop that then finds nothing to redraw.
  if (hero) funnel('ofl');
  return html`${STAGE}${statusNoteHtml(shop)}${hero}${gemsGoTileHtml(shop)}${canBuyHtml(shop)}${dealsHtml(shop)}
    ${rotatingVitrineHtml(shop)}${galpaoEntryHtml()}${shows}${collectionsHtml(shop)}`;
}

function carsHtml(shop: ShopUi): Markup {
  const deals = openDeals(shop).filter(({ entry }) => entry.kind === 'car');
  // Hands falsy content back as it is instead of wrapping it, which lets the filter at the end of
  // the array drop the block.
  const group = (id: string, content: HtmlValue) =>
    content && html`<section class="grp" data-grp="${id}">${content}</section>`;
  // The order here is the order on the pane. Blocks without content are removed before the filter
  // bar is made, because the bar gets the same array and would otherwise offer a group that is not
  // there.
  const blocks = [
    { id: 'pacotes', name: tr('loja.carPacks'), block: groupHtml(shop, 'carros', 'pacotes', tr('loja.carPacks')) },
    { id: 'vitrine', name: tr('loja.vitrine'), block: group('vitrine', vitrineHtml(shop)) },
    { id: 'rainbow', name: 'RAINBOW · S1', block: group('rainbow', rainbowHtml(shop)) },
    {
      id: 'ofertas',
      name: tr('loja.carDeals'),
      block:
        deals.length > 0 &&
        group(
          'ofertas',
          html`<h2>${tr('loja.carDeals')}<small>${deals.length}</small></h2><div class="shop-grid deal-grid">${deals.map(dealTileHtml)}</div>`,
        ),
    },
  ].filter(({ block }) => block);
  return html`${filterBarHtml(blocks, false)}${STAGE}${blocks.map(({ block }) => block)}${EMPTY_NOTE}${marketTileHtml()}${footNote()}`;
}

function visualHtml(shop: ShopUi): Markup {
  // Groups with nothing filed under them are dropped first, so the filter bar and the headings
  // below agree on what exists.
  const groups = VISUAL_GROUPS.map((group) => ({ id: group.id, name: dataText(group.name) })).filter(
    ({ id }) => filedUnder(shop, 'visual', id).length > 0,
  );
  return html`${filterBarHtml(groups, shop.account.loggedIn)}
    ${groups.map(({ id, name }) => groupHtml(shop, 'visual', id, name))}${EMPTY_NOTE}${footNote()}`;
}

function packsHtml(shop: ShopUi): Markup {
  const groups = PACK_GROUPS.map((group) => ({ id: group.id, name: dataText(group.name) })).filter(
    ({ id }) => filedUnder(shop, 'pacotes', id).length > 0,
  );
  return html`${filterBarHtml(groups, shop.account.loggedIn)}${collectionsHtml(shop, 'p')}
    ${groups.map(({ id, name }) => groupHtml(shop, 'pacotes', id, name))}${EMPTY_NOTE}${footNote()}`;
}

/**
 * Typed over ShopCategory, so a new category does not compile until it has a builder here.
 * Builders return markup and leave the DOM alone; renderShop runs one for each entry of
 * SHOP_CATEGORIES, hidden panes included, because the results make up its key.
 */
const PANES: Readonly<Record<ShopCategory, (shop: ShopUi) => Markup>> = {
  destaques: highlightsHtml,
  // The store packs are null until shop.iap is ready, so a render after that moment is what brings
  // them in.
  diamantes: (shop) => gemsPaneHtml(shop, statusNoteHtml(shop), shop.iap?.ready ? iapHtml(shop) : null),
  carros: carsHtml,
  visual: visualHtml,
  pacotes: packsHtml,
  passe: (shop) =>
    html`${clubeCardHtml(shop.account, shop.iap)}
      ${groupHtml(shop, 'passe', 'vip', 'VIP', tr('loja.vipLead'))}
      ${groupHtml(shop, 'passe', 'semanuncios', tr('loja.noAds'), tr('loja.noAdsLead'))}
      ${groupHtml(shop, 'passe', 'passe', tr('loja.passPremium'))}`,
};

function paintHead({ account: { user } }: ShopUi): void {
  const wallet = elById('shop-wallet');
  setShown(wallet, user !== null);
  updateWalletChip(wallet, user);
  setText(elById('shop-title'), tr('loja.title'));
}

/**
 * Puts empty, hidden sections into the list and parks their markup in list.lazyPanes, from where
 * showPane is to take it. The map must therefore be filled before showPane is called.
 */
function rebuild(shop: ShopUi, contents: ReadonlyMap<ShopCategory, Markup>): void {
  const { list } = shop;
  const element = elById('shop-list');
  // Read before setHtml empties the list, since the browser cuts the scroll position down to the
  // height that is left. It is put back last, when the shown pane has its height again.
  const top = element.scrollTop;
  list.lazyPanes.clear();
  for (const [cat, content] of contents) list.lazyPanes.set(cat, content);
  setHtml(
    element,
    html`${SHOP_CATEGORIES.map(({ id, nameKey }) => html`<section data-pane="${id}" aria-label="${tr(nameKey)}" hidden></section>`)}`,
  );
  // A node of this very drawing. If something else replaces the list's content, the node is no
  // longer connected and renderShop draws again though the key is equal. It is taken before the
  // gold notice is prepended, so it is a pane and not the notice, which comes and goes.
  list.mark = element.firstElementChild;
  list.user = shop.account.playerKey;
  showPane(shop, shop.place.cat);
  balanceGrids(shop);
  element.scrollTop = top;
}

/** On every opening, change of the account and purchase. */
export function renderShop(shop: ShopUi): void {
  const { place, list } = shop;
  list.isStale = false;
  paintHead(shop);
  // Must precede showPane and rebuild, which both go by place.cat: a category that is off would
  // otherwise be the one shown.
  if (!catOn(shop, place.cat)) place.cat = 'destaques';
  const contents = new Map(SHOP_CATEGORIES.map(({ id }) => [id, PANES[id](shop)]));
  // The window size belongs to the key because balanceGrids runs only in rebuild: the same markup
  // at 800 by 600 and at 600 by 800 gives two keys, so turning the device redraws the list on the
  // next render.
  const key = [innerWidth, innerHeight, ...contents.values()].join('|~|');
  const isDrawn = list.mark?.isConnected && !hasSkeleton(elById('shop-list'));
  // With an equal key the existing nodes stay, and the freshly built contents are thrown away.
  if (isDrawn && key === list.key) showPane(shop, place.cat);
  else rebuild(shop, contents);
  list.key = key;
  paintNav(shop);
  void galpaoBadge(shop);
  // Comes after rebuild, which would wipe the notice with the rest of the list. As the notice is
  // not part of the key, its changing text never causes a redraw.
  paintAvisoOuro(shop);
}
