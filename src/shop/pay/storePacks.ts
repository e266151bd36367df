/** The gem packs as the app's store sells them: a tap on one opens the store's own sheet. */
import { html, type Markup } from '@/base/dom/html';
import { tr } from '@/shell/text/texts';
import { BEST_VALUE_ABOVE, earnsLoyalty, factsHtml, loyaltyNoteHtml } from '../list/gemsPane';
import { gemPackCardHtml } from '../list/shopTiles';
import type { ShopUi } from '../ShopUi';
import { storeTitle } from '../store/storePlugins';

/**
 * The cards are built in the store list's own order and turned round at the end, so `k` counts
 * from the unturned list. With no store client, or nothing loaded yet, there are no cards. While
 * `sale.buying` names a product, every card is disabled, but only the one being bought swaps its
 * price for the opening text.
 */
function packCards(shop: ShopUi): Markup[] {
  const { iap, sale, stock, account } = shop;
  const packs = iap?.list ?? [];
  const cards = packs.map(({ id, item, amount, price }, k) =>
    gemPackCardHtml({
      attr: html`data-iap="${id}" ${sale.buying !== '' && 'disabled'}`,
      k,
      amount,
      bonus: stock.catalog.find((entry) => entry.id === item)?.bonus ?? 0,
      first: account.user?.firstCoins === true,
      mega: packs.length > BEST_VALUE_ABOVE && k === packs.length - 1,
      loyalty: earnsLoyalty(shop, item),
      price: sale.buying === id ? tr('loja.opening') : price,
      guest: !account.loggedIn,
    }),
  );
  // The last pack of the list, the one that may carry `mega`, thus becomes the first card.
  return cards.reverse();
}

export function iapHtml(shop: ShopUi): Markup {
  return html`${shop.sale.iapMsg}${shop.account.loggedIn && loyaltyNoteHtml(shop)}
    <div class="shop-grid gem-packs">${packCards(shop)}</div>
    <p class="shop-trust">${tr('loja.iap.trust', { store: storeTitle() })}</p>
    ${factsHtml()}`;
}
