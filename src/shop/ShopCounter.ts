/**
 * The counter of the shop: the sheet of one item, and the ways to pay for it. Looking around needs neither, so they are
 * downloaded as the shop opens, while the server is asked what there is to buy.
 */
import type { ShopEntry } from './catalogue/shopEntry';
import { CreatorCodeField } from './pay/CreatorCodeField';
import { CardPaySheet } from './pay/card/CardPaySheet';
import { bindPayments, followPayments } from './pay/shopPayments';
import { bindStore, buyIap, resumeIap, storeOf } from './pay/storePurchases';
import type { ShopUi } from './ShopUi';
import { backFromSheet, refreshSheet, renewPrice } from './sheet/afterSheet';
import { openSheet } from './sheet/itemSheet';
import { bindSheet } from './sheet/sheetControls';

export class ShopCounter {
  readonly coupon: CreatorCodeField;
  readonly card: CardPaySheet;
  /** The app store, in the apps that sell through one. */
  readonly iap: ReturnType<typeof storeOf>;

  constructor(private readonly shop: ShopUi) {
    const { account } = shop;
    this.coupon = new CreatorCodeField(account);
    this.card = new CardPaySheet(account);
    this.iap = storeOf(account);
    bindSheet(shop);
    bindPayments(shop, this.card);
    bindStore(shop, this.iap);
  }

  openSheet(entry: ShopEntry): void {
    openSheet(this.shop, entry);
  }

  backFromSheet(): void {
    backFromSheet(this.shop);
  }

  /** After every change of the account. */
  refreshSheet(): void {
    refreshSheet(this.shop);
  }

  /** Something on show has changed by itself. */
  renewPrice(): void {
    renewPrice(this.shop);
  }

  followPayments(): Promise<void> {
    return followPayments(this.shop);
  }

  buyPack(product: string): Promise<void> {
    return buyIap(this.shop, product);
  }

  resumePack(product: string): Promise<void> {
    return resumeIap(this.shop, product);
  }
}
