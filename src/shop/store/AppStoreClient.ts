/** Buying in the iPhone app, through the App Store. */
import { iapConfig, iapVerify } from '@/account/api/money/payments';
import { tr } from '@/shell/text/texts';
import { APPLE_SUBSCRIPTIONS_PAGE } from '@/shell/update/storeLinks';
import { attStatus } from '@/site/ads/installAttribution';
import { trackAppStorePurchase } from '@/site/ads/purchaseEvents';
import { type ClubeStoreSub, setClubeStore } from '../club/clubStore';
import {
  CANCELLED,
  codeOf,
  failure,
  PENDING,
  StoreClient,
  type StorePurchaseResult,
  type StoreTerms,
} from './StoreClient';
import { type AppleTransaction, type AppStorePlugin, appStorePlugin, type NativeProduct } from './storePlugins';

const whyFailed = (code: unknown) => (code === 'NOT_FOUND' ? 'pay.packNoApple' : 'pay.buyFailApple');

export class AppStoreClient extends StoreClient<AppStorePlugin> {
  protected readonly isSelling = true;

  protected get plugin(): AppStorePlugin | null {
    return appStorePlugin();
  }

  /**
   * The server calls the club's product `clube`; the base class asks for it as `club`. Null makes
   * `fetchStock` clear the stock.
   */
  protected async askTerms(): Promise<StoreTerms | null> {
    const config = await iapConfig(this.account);
    return config.ok ? { ...config, club: config.clube } : null;
  }

  /** An app that cannot tell may pay. */
  protected canPay(plugin: AppStorePlugin): Promise<boolean> {
    return plugin.canPay().then(
      ({ ok }) => ok === true,
      () => true,
    );
  }

  /**
   * A plugin whose `storeInfo` fails counts as one without subscriptions. The club's id is then
   * left out of the product request, and `findClub` gets no product.
   */
  protected override sellsClub(plugin: AppStorePlugin): Promise<boolean> {
    return plugin.storeInfo().then(
      ({ subs }) => subs === true,
      () => false,
    );
  }

  /**
   * The club store is told one of three things: null when the server names no club product, true
   * when the store has described it, and false when it is named but the store did not describe it.
   */
  protected async findClub(_: AppStorePlugin, { club }: StoreTerms, product?: NativeProduct) {
    const sub: ClubeStoreSub | null = product
      ? { id: product.id, price: product.displayPrice, trialDays: product.trialDays ?? 0 }
      : null;
    setClubeStore(club ? sub !== null : null);
    return sub;
  }

  async buy(id: string): Promise<StorePurchaseResult> {
    if (!this.account.loggedIn) return failure('loja.loginToBuy');
    // The stock may belong to the account before. Loading by force fetches the terms and token of
    // the one signed in now, without which `order` would refuse.
    if (!this.isLoaded) await this.load(true);
    return this.order('pay.appleStoreDown', whyFailed, async (plugin) => {
      const { status, ...transaction } = await plugin.purchase({ id, token: this.token });
      if (status === 'cancelled') return CANCELLED;
      // What is no transaction makes `deliver` answer null, so it ends as PENDING, just like the
      // status 'pending'. A failed verdict is an object and is passed on as it is.
      return (status !== 'pending' && (await this.deliver(plugin, transaction))) || PENDING;
    });
  }

  async buySub(): Promise<StorePurchaseResult> {
    return this.clubeSub ? this.buy(this.clubeSub.id) : failure('pay.clubeNoApple');
  }

  /** Finished only once the server has accepted it or wants it no more. Null for what is no transaction. */
  private async deliver(
    plugin: AppStorePlugin,
    { jws, transactionId, revoked }: AppleTransaction,
  ): Promise<StorePurchaseResult | null> {
    if (!jws || !transactionId || revoked) return null;
    const verdict = await iapVerify(this.account, jws, attStatus());
    // Should this fail, the store hands it out again, and the server knows it.
    if (verdict.ok || verdict.final) await plugin.finish({ transactionId }).catch(() => {});
    if (verdict.ok) trackAppStorePurchase(jws);
    // The id of the transaction is the key under which an unanswered receipt is remembered, so it
    // must be the same when the store hands the purchase out again.
    return this.resultOf(transactionId, verdict);
  }

  /**
   * One after the other, as each is verified and finished before the next. Those that are no
   * transaction leave no result.
   */
  private async deliverAll(plugin: AppStorePlugin, transactions: readonly AppleTransaction[] = []) {
    const results: StorePurchaseResult[] = [];
    for (const transaction of transactions) {
      const result = await this.deliver(plugin, transaction);
      if (result) results.push(result);
    }
    return results;
  }

  protected async deliverHeld(plugin: AppStorePlugin): Promise<StorePurchaseResult[]> {
    return this.deliverAll(plugin, (await plugin.pending()).transactions);
  }

  async restore() {
    const { plugin } = this;
    if (!plugin || !this.token) return { ok: false, found: 0, error: tr('pay.appleDown') };
    try {
      const { transactions } = await plugin.restore().catch((error) => {
        // An app without a restore of its own goes on with an empty list, and the drain below
        // still delivers what is held. Other errors end in the message that the store cannot be
        // reached.
        if (codeOf(error) !== 'UNIMPLEMENTED') throw error;
        return { transactions: [] };
      });
      const results = await this.deliverAll(plugin, transactions);
      await this.drain();
      // A purchase that was credited long ago counts too: its result is ok, with 0 gems. What the
      // drain delivers is not counted.
      return { ok: true, found: results.filter(({ ok }) => ok).length };
    } catch {
      return { ok: false, found: 0, error: tr('pay.appleNoTalk') };
    }
  }

  /** Where the subscription is ended: in the store's own sheet, or on its page. */
  async manage(): Promise<void> {
    const answer = await this.plugin?.manage().catch(() => null);
    // Without a plugin, or when its call fails, the answer is empty and the page is opened
    // instead.
    if (!answer?.opened && APPLE_SUBSCRIPTIONS_PAGE) open(APPLE_SUBSCRIPTIONS_PAGE, '_blank', 'noopener');
  }
}
