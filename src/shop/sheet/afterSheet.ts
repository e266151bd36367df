/**
 * Where the sheet leads, back to where the player came from or on to what was bought; and what a change of the account
 * does to it.
 */
import { elById } from '@/base/dom/elements';
import type { Game } from '@/core/Game';
import { renderShop } from '../list/shopPanes';
import type { ShopUi } from '../ShopUi';
import { leaveShop } from '../shopEntrance';
import { justUnlocked } from '../shopOwnership';
import { closeSheet } from '../shopWaysBack';
import { repaintBuy } from './buyArea';
import { celebrate } from './celebration';
import { openSheet } from './itemSheet';
import { wearItem } from './wearItem';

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
  else if (isPass) void game.screens.pass.ui.open();
}

/** What a gem pack costs does not change, and its creator's code may be half typed. */
export function renewPrice(shop: ShopUi): void {
  if (shop.selected?.kind !== 'coins') repaintBuy(shop);
}

/** The account has changed; perhaps because the charge on the sheet was paid. */
export function refreshSheet(shop: ShopUi): void {
  const { stock, payment, selected } = shop;
  renewPrice(shop);
  // Gems may have come from anywhere: for them only the charge itself counts, if the server can be asked about it.
  const noticed = selected?.kind !== 'coins' || !stock.pixCheck;
  if (selected && payment.paymentId && noticed && justUnlocked(shop, selected)) celebrate(shop, selected);
}
