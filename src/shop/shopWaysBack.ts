/** The list's ways back, out of the shop too; and what a change of the account does to the shop. */
import { elById, isLaidOut, isUnhidden, setShown } from '@/base/dom/elements';
import type { ShopEntry } from './catalogue/shopEntry';
import { balanceGrids } from './list/gridBalance';
import { renderShop } from './list/shopPanes';
import type { ShopUi } from './ShopUi';
import { leaveShop } from './shopEntrance';
import { goCat } from './shopNavigation';
import { loadStock } from './shopOpening';
import { stopPoll } from './shopState';
import { showOnCar } from './showOnCar';

/** Without `endPreview` the car goes on wearing what was just bought. */
export function closeSheet(shop: ShopUi, endPreview = true): void {
  const { root, place, payment, counter, list, selected } = shop;
  stopPoll(payment);
  payment.paymentId = '';
  counter?.card.close();
  counter?.coupon.hide();
  shop.selected = null;
  setShown(elById('shop-sheet'), false);
  if (root.classList.contains('showcase')) {
    root.classList.remove('showcase');
    if (list.isStale) renderShop(shop);
    balanceGrids(shop);
    elById('shop-list').scrollTop = place.listTop;
    cardOf(selected)?.focus({ preventScroll: true });
  }
  if (endPreview) showOnCar(shop.game, null);
}

/** Another category may have the same one. */
function cardOf(entry: ShopEntry | null): HTMLElement | undefined {
  const cards = elById('shop-list').querySelectorAll<HTMLElement>('[data-item]');
  return [...cards].find((card) => card.dataset.item === entry?.id && isLaidOut(card));
}

/** The arrow of the list. */
export function backFromList(shop: ShopUi): void {
  const { place, game } = shop;
  closeSheet(shop);
  if (place.cat === 'diamantes' && place.coinsFromShop) {
    place.coinsFromShop = false;
    goCat(shop, place.prevCat);
  } else {
    leaveShop(game, place.cameFrom);
  }
}

/** To the gem packs. From the shop itself, the way back leads to the category that the player came from. */
export function showGemPacks(shop: ShopUi, { fromShop }: { fromShop: boolean }): void {
  const { place, sale } = shop;
  closeSheet(shop);
  sale.iapMsg = null;
  if (fromShop && place.cat !== 'diamantes') place.prevCat = place.cat;
  place.coinsFromShop = fromShop;
  renderShop(shop);
  goCat(shop, 'diamantes', 'reset');
}

/** To the help on how gold and gems are earned. */
export function showEarnHelp(shop: ShopUi): void {
  closeSheet(shop);
  goCat(shop, 'diamantes', 'reset');
  const box = shop.root.querySelector<HTMLDetailsElement>('#earn-box');
  if (!box) return;
  box.open = true;
  box.scrollIntoView({ behavior: 'smooth', block: 'start' });
}

/** After a purchase or a sign-in that has changed what the shop sells to this player, and at which price. */
export async function reloadShop(shop: ShopUi): Promise<void> {
  if ((await loadStock(shop)) === null) refreshShop(shop);
}

/** What one player has typed, wanted and bought must not greet the next. */
function forgetPlayer(shop: ShopUi): void {
  const { playerKey } = shop.account;
  if (playerKey === shop.player) return;
  shop.player = playerKey;
  shop.buying = shop.wanted = shop.sale.iapMsg = shop.collection.note = null;
  for (const field of elById('shop-sheet').querySelectorAll<HTMLInputElement>('#shop-form input, #sheet-card input')) {
    field.value = '';
  }
  shop.counter?.card.close();
  void shop.counter?.card.load();
  if (shop.stock.catalog.length > 0) void reloadShop(shop);
  if (shop.clube.inst?.isOpen) void shop.clube.inst.open();
}

/** The account has changed. */
export function refreshShop(shop: ShopUi): void {
  const { list, root, stock } = shop;
  forgetPlayer(shop);
  // Behind another screen or behind a sheet, the list waits until it is next seen.
  if (!isUnhidden(root) || root.classList.contains('showcase')) list.isStale = true;
  else if (stock.catalog.length > 0) renderShop(shop);
  shop.counter?.refreshSheet();
  shop.clube.inst?.refresh();
}
