/** The small window of reduced items that is the same for every player, and changes every few days. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { dualPriceHtml } from '@/economy/currency';
import { icon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { tr } from '@/shell/text/texts';
import type { RotatingItem } from '@/shop/catalogue/shopEntry';
import { countdownHtml } from '@/shop/list/countdowns';
import { shopPictureHtml, tileHtml } from '@/shop/list/shopTiles';
import type { ShopUi } from '@/shop/ShopUi';
import { owned } from '@/shop/shopOwnership';

export function unlockedHtml(): HtmlValue {
  return html`✓ ${tr('loja.unlocked')}`;
}

export function rotatingVitrineHtml(shop: ShopUi): Markup | null {
  const vitrine = shop.stock.perso?.vitrine;
  // An empty window is treated like a missing one, so no heading or timer stands above nothing.
  if (!vitrine?.items.length) return null;
  const { items, off, ends, days } = vitrine;
  const card = (item: RotatingItem) => {
    // Ownership is judged by the catalogue's entry, because the window's item carries only its own
    // data. An item that the catalogue does not list counts as not owned and is drawn with its
    // price.
    const entry = shop.stock.catalog.find(({ id }) => id === item.id);
    const isOwned = entry !== undefined && owned(shop, entry);
    const name = dataText(item.name);
    // An owned item loses the reduction and the price, and says that it is unlocked. Otherwise the
    // former gold and gems go along with the item, so that the price can be set against them.
    return tileHtml({
      item: item.id,
      classes: html`deal-mini ${isOwned && 'is-owned'}`,
      attrs: html`aria-label="${name}, −${off}%"`,
      band: isOwned ? '' : html`<b class="off">-${off}%</b>`,
      picture: shopPictureHtml(item.id),
      name,
      foot: isOwned ? unlockedHtml() : dualPriceHtml(item, { gold: item.wasGold, gems: item.wasGems }),
    });
  };
  // The timer is drawn empty. The kind `vs` makes paintCountdowns write it with days once a full
  // day or more is left.
  return html`<section class="grp">
    <h2>${tr('perso.vs.title')}<span class="timer" role="timer" aria-label="${tr('perso.vs.timerAria')}"
      >${icon('clock')}${countdownHtml('vs', ends)}</span></h2>
    <p class="shop-lead">${tr('perso.vs.sub', { days })}</p>
    <div class="shop-grid deal-grid">${items.map(card)}</div>
  </section>`;
}
