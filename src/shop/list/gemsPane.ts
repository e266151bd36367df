/** Where gems are sold: the packs, what a first or a loyal purchase brings, and how to earn gems without one. */
import { type HtmlValue, html, type Markup, setHtml } from '@/base/dom/html';
import { fmtBRL, gemsHtml, walletAmount } from '@/economy/currency';
import { earnHelpHtml } from '@/economy/earnHelp';
import { isStoreBuild } from '@/shell/appShell';
import { dataText } from '@/shell/text/dataTexts';
import { fmtDec2 } from '@/shell/text/formats';
import { tr, trHtml } from '@/shell/text/texts';
import { reaisOf } from '@/shop/catalogue/shopEntry';
import type { ShopEntry } from '../catalogue/shopEntry';
import { LOYALTY } from '../catalogue/shopTables';
import type { ShopUi } from '../ShopUi';
import { gemPackCardHtml } from './shopTiles';

/** With more packs than this, the largest is called the best value. */
export const BEST_VALUE_ABOVE = 2;

/** The way back to what the player wanted when gems ran short. */
export function wantedHtml({ wanted, account }: ShopUi): Markup | null {
  // Null leaves the banner empty, but its element still stands in the pane so that paintWanted can
  // fill it later.
  if (!wanted) return null;
  // An item for 500 gems and a wallet of 320 leave 180 missing, and the text names that amount. At
  // 0 or below the player can already pay, so the text without an amount is taken.
  const missing = walletAmount(wanted, 'gems') - walletAmount(account.user, 'gems');
  const name = dataText(wanted.name);
  const text =
    missing > 0 ? trHtml('loja.wanted.need', { name, qty: gemsHtml(missing) }) : trHtml('loja.wanted', { name });
  return html`<p>${text}</p><button type="button" class="btn" data-item="${wanted.id}">${tr('loja.wanted.back')}</button>`;
}

/**
 * Redraws the banner alone, so the packs and the opened help below it stay as they are. Empty
 * markup stands in for null, which clears a banner that is no longer wanted.
 */
export function paintWanted(shop: ShopUi): void {
  const banner = shop.root.querySelector('.shop-wanted');
  if (banner) setHtml(banner, wantedHtml(shop) ?? html``);
}

/** Above the packs: how many purchases are missing for the bonus. */
export function loyaltyNoteHtml({ account: { user } }: ShopUi): HtmlValue {
  // No count is shown when the bonus is already earned, or while the first purchase has a bonus of
  // its own.
  if (user?.bonusReady || user?.firstCoins) return null;
  // A guest is told the full number of purchases. A count of 0 is kept by ?? and then yields no
  // note.
  const n = user?.purchasesToBonus ?? LOYALTY.purchases;
  return n > 0 && html`<p class="shop-lead">${trHtml(n === 1 ? 'loja.loyal.one' : 'loja.loyal.many', { n })}</p>`;
}

/**
 * The pack has to be one of the loyalty packs and the bonus ready. The first purchase's bonus goes
 * before it, so the two are not promised together.
 */
export function earnsLoyalty({ account: { user } }: ShopUi, item: string): boolean {
  return LOYALTY.packs.includes(item) && user?.bonusReady === true && !user.firstCoins;
}

/**
 * Smallest amount first. packCards takes the last as the largest and webPacksHtml the first as the
 * smallest, so both rely on this order. The filter makes a new array, and the sort therefore
 * leaves the catalogue as it was.
 */
export function gemPacks({ stock }: Pick<ShopUi, 'stock'>): ShopEntry[] {
  return stock.catalog.filter(({ kind }) => kind === 'coins').sort((a, b) => (a.amount ?? 0) - (b.amount ?? 0));
}

function packCards(shop: ShopUi): Markup[] {
  const packs = gemPacks(shop);
  // Here k still counts from the smallest pack. With three packs the one at k = 2 is marked as the
  // best value, and with two packs none is.
  const cards = packs.map((entry, k) =>
    gemPackCardHtml({
      attr: html`data-item="${entry.id}"`,
      k,
      amount: entry.amount ?? 0,
      bonus: entry.bonus ?? 0,
      first: shop.account.user?.firstCoins === true,
      mega: packs.length > BEST_VALUE_ABOVE && k === packs.length - 1,
      loyalty: earnsLoyalty(shop, entry.id),
      price: fmtBRL(reaisOf(entry)),
    }),
  );
  // Turned round only after k is given out: the largest pack is drawn first and keeps the highest
  // k.
  return cards.reverse();
}

/** A supporter has had the gift already. */
export function bonusDays({ account: { user }, stock: { goal } }: Pick<ShopUi, 'account' | 'stock'>): number {
  return user?.supporter ? 0 : (goal?.bonusVipDays ?? 0);
}

export function factsHtml(): Markup {
  const facts = (['a', 'b', 'c'] as const).map((fact) => html`<li>${tr(`loja.facts.${fact}`)}</li>`);
  return html`<div class="gem-facts"><b>${tr('loja.facts.lead')}</b><ul>${facts}</ul></div>`;
}

function webPacksHtml(shop: ShopUi): Markup {
  const days = bonusDays(shop);
  // The price of the pack with the smallest amount, or 0 when the catalogue has no packs.
  const least = fmtDec2(gemPacks(shop)[0]?.price ?? 0);
  return html`${loyaltyNoteHtml(shop)}
    <div class="shop-grid gem-packs">${packCards(shop)}</div>
    <p class="shop-trust">${trHtml(shop.counter?.card.available ? 'loja.trust.card' : 'loja.trust.pix')}</p>
    ${days > 0 && html`<p class="shop-trust">${trHtml('loja.supporter', { days, least })}</p>`}
    ${factsHtml()}`;
}

/** @param storePacks as the app's store sells them; null where it sells none */
export function gemsPaneHtml(shop: ShopUi, statusNote: HtmlValue, storePacks: Markup | null): Markup {
  // One answer decides both which packs are drawn and which help on earning gems is given. In a
  // store build without packs of its own, the web packs do not take their place.
  const inStore = isStoreBuild();
  return html`<div class="shop-wanted">${wantedHtml(shop)}</div>${statusNote}
    ${inStore ? storePacks : webPacksHtml(shop)}
    <details class="fold shop-fold" id="earn-box" ${shop.noGemSales && 'open'}><summary>${tr('loja.earnBox')}</summary>${earnHelpHtml(inStore)}</details>
    <p class="shop-foot">${tr('loja.gemsRule')}</p>`;
}
