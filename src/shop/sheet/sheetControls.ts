/** What a press in the item's sheet does. */
import { elById, onClick, onClickIn } from '@/base/dom/elements';
import { stepPreview } from '@/garage/preview/itemPreview';
import { bindInspect } from '@/garage/showroom/inspectGestures';
import { listenTo } from '@/garage/sound/soundEdits';
import { isStoreBuild } from '@/shell/appShell';
import { buyByPix } from '../pay/pixPayment';
import { buyIapOffer } from '../pay/storePurchases';
import type { ShopUi } from '../ShopUi';
import { afterPurchase, backFromSheet } from './afterSheet';
import { coinsClick } from './coinPurchases';
import { paintVariant } from './itemSheet';
import '@/shell/look/carSheet.lazy.css';
import './sheet.lazy.css';

/** What keeps its own gestures while the car beside the sheet is turned. */
const NOT_THE_CAR = '.shop-sheet, .shop-body, .shop-top, button, input';

/**
 * The step comes first, because paintVariant reads the name from the preview as it then stands.
 */
function stepVariant(shop: ShopUi, direction: 1 | -1): void {
  stepPreview(shop.game, direction);
  paintVariant(shop);
}

/** A guest signs in first, and is then back on this sheet. */
function buyClick(shop: ShopUi): void {
  const { selected, account, game } = shop;
  if (!selected) return;
  if (account.loggedIn) {
    // An app store build pays through the store, any other by Pix.
    if (isStoreBuild()) void buyIapOffer(shop, selected);
    else buyByPix(shop);
    return;
  }
  // Only the id is kept for the time after signing in, and it is noted before the sheet closes.
  shop.afterLogin = selected.id;
  shop.closeSheet();
  void game.commands.openAccount();
}

/**
 * The handlers look up `shop.selected` at the moment of the press, so one binding serves every
 * item that the sheet shows later.
 */
export function bindSheet(shop: ShopUi): void {
  const { root, game } = shop;
  onClick('sheet-close', () => backFromSheet(shop));
  onClick('done-use', () => afterPurchase(shop));
  onClick('sheet-buy', () => buyClick(shop));
  onClick('sheet-buy-gold', () => coinsClick(shop, 'gold'));
  // Despite the id, this is the button for gems.
  onClick('sheet-buy-coins', () => coinsClick(shop, 'gems'));
  onClick('sheet-gift', () => shop.selected && void game.screens.gifts.ui.open({ item: shop.selected.id }));
  onClick('sheet-listen', () => shop.selected && listenTo(game, shop.selected.id));
  onClick('car-prev', () => stepVariant(shop, -1));
  onClick('car-next', () => stepVariant(shop, 1));
  // Listened for on the sheet itself, because the help button comes and goes with the note that
  // shortNote writes.
  onClickIn(elById('shop-sheet'), '[data-earn-help]', () => void shop.openHelp());
  // The car can be turned only while the root has the class that openSheet sets.
  bindInspect(root, game.rig, () => root.classList.contains('showcase'), NOT_THE_CAR);
}
