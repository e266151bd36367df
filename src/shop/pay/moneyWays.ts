/** The ways to pay money on an item's sheet, beside what the sheet itself paints there. */
import { elById, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { tr } from '@/shell/text/texts';
import type { ShopEntry } from '../catalogue/shopEntry';
import type { ShopUi } from '../ShopUi';
import { owned } from '../shopOwnership';

/** After the sheet's own price and buttons: a creator's code may change the price. */
export function paintMoneyWays(shop: ShopUi, entry: ShopEntry, takesPix: boolean): void {
  const { card, coupon, payment, sale } = shop;
  const byCard = card.takes(entry) && !owned(shop, entry);
  const isVouched = byCard && card.isPagbank;
  setShown(elById('sheet-buy-card'), byCard);
  setShown(elById('sheet-pb-trust'), isVouched);
  setShown(elById('sheet-safe'), !isVouched);

  const pixButton = elById<HTMLButtonElement>('sheet-buy');
  const inStore = sale.buying === entry.id;
  pixButton.disabled = inStore || payment.requested === entry.id;
  if (pixButton.disabled) setText(pixButton, tr(inStore ? 'loja.opening' : 'loja.pix.making'));
  coupon.show(entry, takesPix);
}
