/** The ways back: from the sheet to the list, from the gems to what the player wanted, and out of the shop. */
import { elById, isUnhidden, setShown } from '@/base/dom/elements';
import { serverNow } from '@/base/serverClock';
import type { Game } from '@/core/Game';
import { walletAmount } from '@/economy/currency';
import { openPass } from '@/progress/pass/passEntrance';
import { balanceGrids } from './list/gridBalance';
import { renderShop } from './list/shopPanes';
import { forgetPlayer } from './pay/moneyWays';
import type { ShopUi } from './ShopUi';
import { repaintBuy } from './sheet/buyArea';
import { celebrate } from './sheet/celebration';
import { openSheet } from './sheet/itemSheet';
import { wearItem } from './sheet/wearItem';
import { leaveShop } from './shopEntrance';
import { goCat } from './shopNavigation';
import { justUnlocked } from './shopOwnership';
import { stopPoll } from './shopState';
import { showOnCar } from './showOnCar';

/** Without `endPreview` the car goes on wearing what was just bought. */
export function closeSheet(shop: ShopUi, endPreview = true): void {
  const { root, place, payment, card, coupon, list } = shop;
  stopPoll(payment);
  payment.paymentId = '';
  card.close();
  coupon.hide();
  shop.selected = null;
  setShown(elById('shop-sheet'), false);
  if (root.classList.contains('showcase')) {
    root.classList.remove('showcase');
    if (list.isStale) renderShop(shop);
    balanceGrids(shop);
    elById('shop-list').scrollTop = place.listTop;
  }
  if (endPreview) showOnCar(shop.game, null);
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

const isDone = () => !elById('sheet-done').classList.contains('hidden');

/** The arrow of the sheet. One that was opened from another screen leads back there, and what was bought is put on. */
export function backFromSheet(shop: ShopUi): void {
  const { place, selected, game } = shop;
  if (!place.directBack || !selected) {
    closeSheet(shop);
    return;
  }
  place.directBack = false;
  const bought = isDone() && selected.kind !== 'coins';
  closeSheet(shop, !bought);
  if (bought) wearItem(game, selected.id);
  else leaveShop(game, place.cameFrom);
}

/** A car pack that was bought is chosen in the lobby. */
function pickOfferPack(game: Game): void {
  leaveShop(game);
  void game.screens.gift.ui.pickPack();
}

/** "Usar agora", or whatever the button says for this purchase. */
export function afterPurchase(shop: ShopUi): void {
  const { selected, wanted, game } = shop;
  if (!selected) return;
  if (selected.kind === 'coins') {
    shop.wanted = null;
    renderShop(shop);
    if (wanted) openSheet(shop, wanted);
    else closeSheet(shop);
    return;
  }
  const { id, kind, bundlePackPick, bundleExclPick } = selected;
  const isPass = kind === 'pass' || kind === 'passlv';
  const isWorn = kind !== 'bundle' && !isPass;
  closeSheet(shop, !isWorn);
  if (isWorn) wearItem(game, id);
  else if (bundlePackPick) pickOfferPack(game);
  else if (bundleExclPick) void shop.open('vitrine');
  else if (isPass) void openPass(game);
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

/** The account has changed; perhaps because the charge on the sheet was paid. */
export function refreshShop(shop: ShopUi): void {
  const { list, root, stock, payment, selected } = shop;
  forgetPlayer(shop);
  // Behind another screen or behind a sheet, the list waits until it is next seen.
  if (!isUnhidden(root) || root.classList.contains('showcase')) list.isStale = true;
  else if (stock.catalog.length > 0) renderShop(shop);
  // What a gem pack costs does not hang on the wallet, and its creator's code may be half typed.
  if (selected?.kind !== 'coins') repaintBuy(shop);
  // Gems may have come from anywhere: for them only the charge itself counts, if the server can be asked about it.
  const noticed = selected?.kind !== 'coins' || !stock.pixCheck;
  if (selected && payment.paymentId && noticed && justUnlocked(shop, selected)) celebrate(shop, selected);
}

/** What a payment that starts now will be compared with. */
export function takeSnapshot(shop: ShopUi): void {
  const { user } = shop.account;
  shop.before = {
    gems: walletAmount(user, 'gems'),
    firstCoins: user?.firstCoins === true,
    bonusReady: user?.bonusReady === true,
    supporter: user?.supporter === true,
    vipUntil: Math.max(serverNow(), user?.vipUntil ?? 0),
  };
}
