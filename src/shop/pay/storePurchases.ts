/** Buying for money in the apps that sell through a store: gem packs from the list, offers from their sheet. */
import type { AccountClient } from '@/account/AccountClient';
import { request } from '@/account/client/session';
import { elById, isUnhidden } from '@/base/dom/elements';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { walletAmount } from '@/economy/currency';
import { showToast } from '@/hud/race/Notices';
import { isIosApp } from '@/shell/appShell';
import { fmtNumber } from '@/shell/text/formats';
import { tr, trHtml } from '@/shell/text/texts';
import { playEscape } from '@/sound/cues/gameCues';
import { primaryPlacement } from '../catalogue/placements';
import type { ShopEntry } from '../catalogue/shopEntry';
import { renderShop } from '../list/shopPanes';
import type { ShopUi } from '../ShopUi';
import { renderBuy } from '../sheet/buyArea';
import { celebrate, doneText, showNewPicks, takeSnapshot } from '../sheet/celebration';
import { onGems } from '../sheet/gemStage';
import { openSheet } from '../sheet/itemSheet';
import { AppStoreClient } from '../store/AppStoreClient';
import { PlayBillingClient } from '../store/PlayBillingClient';
import type { StorePurchaseResult } from '../store/StoreClient';
import { appStorePlugin, playBillingPlugin, storeTitle } from '../store/storePlugins';
import { storeOfferOf } from '../store/storePrices';

/**
 * How long `bindStore` waits before it first asks the client for purchases left over from earlier.
 */
const FIRST_DRAIN_MS = 8000;

/** Null where the shop takes Pix and cards instead. */
export function storeOf(account: AccountClient): AppStoreClient | PlayBillingClient | null {
  // Each call makes a new client, so the caller has to keep the one it binds and buys with.
  if (appStorePlugin()) return new AppStoreClient(account);
  return playBillingPlugin() ? new PlayBillingClient(account) : null;
}

/**
 * Connects the client's late deliveries to the shop. The handlers are set at once and the first
 * drain comes 8 seconds later, so what it delivers finds them in place. Without a store there is
 * nothing to bind.
 */
export function bindStore(shop: ShopUi, iap: ReturnType<typeof storeOf>): void {
  const { game, sale } = shop;
  if (!iap) return;
  const tell = (news: Markup) => {
    // It may still say that this is awaited.
    sale.iapMsg = null;
    shop.refresh();
    playEscape(game.audio);
    showToast(game.hud, news);
  };
  iap.onDelivered = (gems) => tell(trHtml('loja.iap.delivered', { qty: fmtNumber(gems), store: storeTitle() }));
  iap.onOfferDelivered = (offer) => {
    // Both conditions count: an entry may still be selected while the shop itself is hidden, and
    // then a toast has to carry the news instead of the sheet.
    if (shop.selected?.id === offer.id && isUnhidden(shop.root)) return celebrate(shop, offer);
    tell(html`${doneText(shop, offer)}`);
    showNewPicks(shop, offer);
  };
  setTimeout(() => void iap.drain(), FIRST_DRAIN_MS);
}

/**
 * A result that names no owner counts as the player's own. A name differs when the store's
 * purchase belongs to another account of the game.
 */
const isOwn = ({ account }: ShopUi, { owner }: { owner?: string }) => !owner || owner === account.user?.name;

const badHtml = (text: string) => html`<span class="bad">${text}</span>`;

/** Nothing for a purchase that the player has cancelled. */
function whyNothing(result: StorePurchaseResult, goods: 'gems' | 'offer'): HtmlValue {
  if (result.ok) return null;
  // The text key is put together from platform and goods: a pending offer on iOS reads
  // `loja.iap.pendAppleOffer`, pending gems elsewhere `loja.iap.pendPlay`.
  if (result.pending) return tr(`loja.iap.${isIosApp() ? 'pendApple' : 'pendPlay'}${goods === 'offer' ? 'Offer' : ''}`);
  return result.error && badHtml(result.error);
}

/**
 * Has to run after the purchase has settled, because it reads the new balance from the wallet.
 * Gems that went to another account are reported with that account's name and without a balance.
 */
function packMessage(shop: ShopUi, result: StorePurchaseResult): HtmlValue {
  if (!result.ok) return whyNothing(result, 'gems');
  if (!isOwn(shop, result)) return trHtml('loja.iap.otherAcc', { name: result.owner ?? '' });
  const bal = fmtNumber(walletAmount(shop.account.user, 'gems'));
  return trHtml('loja.iap.credited', { qty: fmtNumber(result.credited), bal });
}

/** A guest signs in first, and is then led back to the pack. */
export async function buyIap(shop: ShopUi, product: string): Promise<void> {
  const { iap, sale, account, game, place } = shop;
  // Packs and offers share `sale.buying`, so one purchase at a time runs in the whole shop; a
  // second tap ends here.
  if (!iap || sale.buying) return;
  if (!account.loggedIn) {
    sale.afterLoginIap = product;
    return game.commands.openAccount();
  }
  // Set and painted before the await, so that the cards are already disabled while the store's
  // sheet opens.
  sale.buying = product;
  renderShop(shop);
  const result = await iap.buy(product);
  sale.buying = '';
  const message = packMessage(shop, result);
  sale.iapMsg = message ? html`<p class="shop-lead" data-spoken>${message}</p>` : null;
  if (result.ok) playEscape(game.audio);
  // Gems credited to another account count as 0 here, so no gain is shown for them.
  const gems = result.ok && isOwn(shop, result) ? result.credited : 0;
  if (gems > 0) onGems(shop, gems, gems);
  // When this leads back to the wanted item, `backToWanted` has already painted the list and
  // opened the sheet, and the steps below would only repeat it.
  const isBack = result.ok && isOwn(shop, result) && backToWanted(shop);
  if (isBack) return;
  renderShop(shop);
  // The message stands above the packs, so a list scrolled down would hide it.
  if (place.cat === 'diamantes') elById('shop-list').scrollTop = 0;
}

/** To the item for which gems were missing, unless the player has moved on meanwhile. */
function backToWanted(shop: ShopUi): boolean {
  const { wanted, place, root } = shop;
  if (!wanted || shop.selected || !isUnhidden(root)) return false;
  // Cleared before the sheet opens, so that a later pack does not lead to the same item again.
  shop.wanted = null;
  place.coinsFromShop = false;
  place.cat = primaryPlacement(wanted)?.cat ?? 'destaques';
  renderShop(shop);
  openSheet(shop, wanted);
  return true;
}

/** The main button of an offer's sheet. */
export async function buyIapOffer(shop: ShopUi, entry: ShopEntry): Promise<void> {
  const { iap, sale } = shop;
  const offer = storeOfferOf(shop, entry);
  // Unlike `buyIap`, which stores the product's id, this keeps the entry's id in `sale.buying`;
  // the store itself gets `offer.id`.
  if (!iap || !offer || sale.buying) return;
  sale.buying = entry.id;
  renderBuy(shop);
  // An offer of the day has to be reserved before the store opens, so that a refusal comes before
  // any payment. Other offers skip this.
  const refusal = entry.od ? await reserve(shop, entry) : null;
  // The celebration needs the state from before the purchase, so this has to precede `iap.buy`.
  if (!refusal) takeSnapshot(shop);
  // A refusal takes the shape of a failed purchase, and so reaches the note through `whyNothing`
  // like the store's own errors.
  const result: StorePurchaseResult = refusal ? { ok: false, error: refusal } : await iap.buy(offer.id);
  sale.buying = '';
  renderShop(shop);
  // The player may have opened another entry while the store was busy; that sheet must not show
  // this result.
  if (shop.selected?.id !== entry.id) return;
  // `repaintBuy` falls back to the ordinary note only on null or undefined, hence the `|| null`
  // for an empty error after a cancelled purchase.
  if (!result.ok) renderBuy(shop, () => whyNothing(result, 'offer') || null);
  else if (isOwn(shop, result)) celebrate(shop, entry);
  else renderBuy(shop, () => trHtml('loja.iap.otherAcc', { name: result.owner ?? '' }));
}

/** The store knows only the price of an offer of the day, so the server has to know which one is meant. */
async function reserve({ account }: ShopUi, { id }: ShopEntry): Promise<string | null> {
  // Null means that the purchase may go on; a string is the reason to show.
  const reply = await request(account, 'POST /api/oferta/reservar', { id });
  return reply.ok ? null : reply.error || tr('loja.od.changed');
}

/** The purchase that a guest had begun. */
export async function resumeIap(shop: ShopUi, product: string): Promise<void> {
  const { iap, account } = shop;
  if (!iap) return;
  // The list is loaded afresh before the product is looked up. If it is no longer sold, or the
  // player is still a guest, the pane of packs stays open and no purchase starts. Without the
  // check of `loggedIn`, `buyIap` would send a guest to the account screen once more.
  await iap.load(true);
  await shop.openCoins();
  const isForSale = iap.list.some(({ id }) => id === product);
  if (isForSale && account.loggedIn && iap.ready) await buyIap(shop, product);
}
