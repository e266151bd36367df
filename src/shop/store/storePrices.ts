/** What the app's store asks for an offer. It sells the offers of the day by price tiers, not one by one. */
import type { ShopEntry } from '../catalogue/shopEntry';
import type { ShopUi } from '../ShopUi';

type Shop = Pick<ShopUi, 'iap'>;
type Offered = Pick<ShopEntry, 'id' | 'od'>;

export function storeOfferOf({ iap }: Shop, { id, od }: Offered) {
  return iap?.offerFor(od ? `odf:${od}` : id) ?? null;
}

/** Empty while the store does not sell it. */
export function iapOfferPrice(shop: Shop, offered: Offered): string {
  return storeOfferOf(shop, offered)?.price ?? '';
}
