/** Buying in the Android app of Google Play. The club is a subscription there, or a pass of 30 days. */
import { playConfig, playSubConfig, playSubVerify, playVerify } from '@/account/api/money/payments';
import { switchOn } from '@/shell/launch/launchSwitches';
import { type TextKey, tr } from '@/shell/text/texts';
import { trackPlayPurchase } from '@/site/ads/purchaseEvents';
import { type ClubeStoreSub, setClubeStore } from '../club/clubStore';
import { CANCELLED, failure, PENDING, StoreClient, type StorePurchaseResult, type StoreTerms } from './StoreClient';
import {
  type NativeProduct,
  NEVER_CONSUMED,
  type PlayBillingPlugin,
  type PlayPurchase,
  playBillingPlugin,
} from './storePlugins';

/** The store still holds an earlier purchase of the same product. */
const OWNED = 'owned';

type Receipt = PlayPurchase & { token: string; productId: string };

const isReceipt = (purchase: PlayPurchase | undefined): purchase is Receipt =>
  Boolean(purchase?.token && purchase.productId);
/**
 * Stricter than `isReceipt`: the lists of held purchases may contain some that are not paid yet,
 * and those must not go to the server.
 */
const isPaid = (purchase: PlayPurchase): purchase is Receipt => isReceipt(purchase) && purchase.state === 'purchased';

const packFailed = (code: unknown) => (code === 'NOT_FOUND' ? 'pay.packNoPlay' : 'pay.buyFailPlay');

/**
 * Turns the answer of the store's sheet into a result. The order matters: a cancelled or owned
 * answer is told apart before the purchase is looked at, and what has no token or product id
 * counts as pending. OWNED is handed back as it is, because it can only be dealt with after
 * `order` has ended.
 */
async function settle(
  { status, purchase }: { status?: string; purchase?: PlayPurchase },
  deliver: (purchase: Receipt) => Promise<StorePurchaseResult>,
): Promise<StorePurchaseResult | typeof OWNED> {
  if (status === 'cancelled') return CANCELLED;
  if (status === OWNED) return OWNED;
  if (status === 'pending' || !isReceipt(purchase) || purchase.state === 'pending') return PENDING;
  return deliver(purchase);
}

export class PlayBillingClient extends StoreClient<PlayBillingPlugin> {
  /** The purchases that the server is being asked about. */
  private readonly inflight = new Set<string>();
  /** What a subscription is bought with. */
  private offerToken = '';

  protected get plugin(): PlayBillingPlugin | null {
    return playBillingPlugin();
  }

  protected get isSelling(): boolean {
    return switchOn('playBilling');
  }

  /**
   * The switch is read at each access, so the club disappears as soon as it is turned off, without
   * a new load.
   */
  override get clubeSub(): ClubeStoreSub | null {
    return switchOn('clubePlay') ? super.clubeSub : null;
  }

  protected async askTerms(): Promise<StoreTerms | null> {
    const config = await playConfig(this.account);
    // What the server calls `account` is the token that goes into a purchase. With the switch off
    // the pass is not named, so the store is not asked for it.
    return config.ok
      ? { ...config, token: config.account, club: switchOn('clubePlay') ? config.clube30 : undefined }
      : null;
  }

  /**
   * Unlike in the App Store client, a plugin that fails to answer counts as unable to pay, and
   * nothing is loaded for sale.
   */
  protected canPay(plugin: PlayBillingPlugin): Promise<boolean> {
    return plugin.canPay().then(
      ({ ok }) => ok === true,
      () => false,
    );
  }

  /**
   * The pass goes first: if the store has described it, the subscription is not looked up at all.
   * The kind 'nr' then decides how the club is bought, delivered and restored. A failed lookup of
   * the subscription leaves the packs on sale, since it only makes the club null.
   */
  protected async findClub(plugin: PlayBillingPlugin, _: StoreTerms, pass?: NativeProduct) {
    if (!switchOn('clubePlay')) return null;
    const sub: ClubeStoreSub | null = pass
      ? { id: pass.id, price: pass.displayPrice, kind: 'nr' }
      : await this.loadSub(plugin).catch(() => null);
    setClubeStore(sub !== null);
    return sub;
  }

  private async loadSub(plugin: PlayBillingPlugin): Promise<ClubeStoreSub | null> {
    const config = await playSubConfig(this.account);
    if (!config.ok || !config.on || !config.product) return null;
    const { products = [] } = await plugin.products({ ids: [config.product], type: 'subs' });
    // A subscription cannot be ordered here without an offer token, so a product that lacks one is
    // passed over.
    const product = products.find(({ id, offerToken }) => id === config.product && offerToken);
    if (!product) return null;
    const { id, displayPrice: price, offerToken = '', trialToken, trialDays } = product;
    // Kept beside the result, as `buySub` needs it when there is no trial token.
    this.offerToken = offerToken;
    return { id, price, trialToken, trialDays };
  }

  async buy(id: string): Promise<StorePurchaseResult> {
    if (!this.account.loggedIn) return failure('loja.loginToBuy');
    if (!this.isLoaded) await this.load(true);
    const result = await this.order('pay.playStoreDown', packFailed, async (plugin) => {
      const answer = await plugin.purchase({ id, account: this.token });
      return settle(answer, (purchase) => this.deliver(plugin, purchase));
    });
    // Only here, after `order` has returned, is `busy` false again. Inside the callback the drain
    // would return at once and send nothing.
    return result === OWNED ? this.sendAgain('pay.pendingAgain') : result;
  }

  async buySub(): Promise<StorePurchaseResult> {
    const sub = this.clubeSub;
    if (!sub) return failure('pay.clubeNoPlay');
    // A pass is ordered like a pack, without a type or an offer token.
    if (sub.kind === 'nr') return this.buy(sub.id);
    const result = await this.order(
      'pay.clubeNoPlay',
      () => 'pay.subFailPlay',
      async (plugin) => {
        // The trial's token wins if there is one; a missing or empty one falls back to the plain
        // offer.
        const offerToken = sub.trialToken || this.offerToken;
        const order = { id: sub.id, account: this.token, type: 'subs', offerToken } as const;
        return settle(await plugin.purchase(order), (purchase) => this.deliverSub(purchase));
      },
    );
    return result === OWNED ? this.sendAgain('pay.clubeAlreadyPlay') : result;
  }

  /**
   * Hands in what the store still holds before the player reads the message. The goods are
   * announced by the drain, so the answer itself stays a failure with words.
   */
  private async sendAgain(message: TextKey): Promise<StorePurchaseResult> {
    await this.drain();
    return failure(message);
  }

  /** A drain and a purchase may come upon the same one. */
  private async verifyOnce(token: string, verify: () => Promise<StorePurchaseResult>): Promise<StorePurchaseResult> {
    // The second caller gets a failure at once instead of waiting. In a drain that counts as not
    // delivered, so another try is scheduled.
    if (this.inflight.has(token)) return failure('pay.safe');
    this.inflight.add(token);
    try {
      return await verify();
    } finally {
      // Also after an error, or this receipt could not be verified again until the app is
      // restarted.
      this.inflight.delete(token);
    }
  }

  /** Used up only once the server has accepted it or wants it no more: then it can be bought again. */
  private deliver(plugin: PlayBillingPlugin, receipt: Receipt): Promise<StorePurchaseResult> {
    const { token, productId } = receipt;
    return this.verifyOnce(token, async () => {
      const verdict = await playVerify(this.account, token, productId);
      const isOver = verdict.ok || verdict.final;
      // A failed consume is swallowed: the purchase stays with the store and is handed in again by
      // a later drain. `resultOf` then credits 0 for what the server already had, unless its first
      // answer was lost.
      if (isOver && !NEVER_CONSUMED.includes(productId)) await plugin.consume({ token }).catch(() => {});
      if (verdict.ok) this.reportSale(receipt, verdict.test === true);
      return this.resultOf(token, verdict);
    });
  }

  private reportSale({ token, productId, orderId = '' }: Receipt, test: boolean): void {
    // The price comes from the last description by the store. Without a price or currency no sale
    // is reported.
    const { priceMicros, currency } = this.products.find(({ id }) => id === productId) ?? {};
    if (priceMicros && currency) trackPlayPurchase({ orderId, token, productId, priceMicros, currency, test });
  }

  /**
   * A subscription brings no gems and is not consumed, so it does without `resultOf`. A lost
   * connection gives its own message, and the receipt is not noted as unanswered.
   */
  private deliverSub({ token, productId }: Receipt): Promise<StorePurchaseResult> {
    return this.verifyOnce(token, async () => {
      const verdict = await playSubVerify(this.account, token, productId);
      if (verdict.ok) return { ok: true, credited: 0, owner: verdict.owner };
      if (verdict.pending) return PENDING;
      if (verdict.net) return failure('pay.subOffline');
      return verdict.error ? { ok: false, error: verdict.error } : failure('pay.safe');
    });
  }

  private async paidSubs(plugin: PlayBillingPlugin): Promise<Receipt[]> {
    const { purchases = [] } = await plugin.pending({ type: 'subs' });
    // Subscriptions to other products are ignored, and so are all of them while no club is loaded.
    return purchases.filter(isPaid).filter(({ productId }) => productId === this.sub?.id);
  }

  protected async deliverHeld(plugin: PlayBillingPlugin): Promise<StorePurchaseResult[]> {
    const results: StorePurchaseResult[] = [];
    const { purchases = [] } = await plugin.pending({});
    for (const purchase of purchases.filter(isPaid)) {
      // What is never used up stays in the store's list after it has arrived.
      const hasArrived = NEVER_CONSUMED.includes(purchase.productId) && this.account.user?.noAds;
      if (!hasArrived) results.push(await this.deliver(plugin, purchase));
    }
    // A pass is not ordered as a subscription, so there is no list of those to go through.
    if (!this.sub || this.sub.kind === 'nr') return results;
    // Failing to list the subscriptions must not lose the results of the packs delivered above.
    const subs = await this.paidSubs(plugin).catch(() => []);
    // Acknowledged ones are left alone here, or each drain would send them again. `restore` sends
    // those as well.
    for (const purchase of subs.filter(({ acknowledged }) => !acknowledged)) {
      results.push(await this.deliverSub(purchase));
    }
    return results;
  }

  async restore() {
    const { plugin, sub } = this;
    if (!plugin || !sub) return { ok: false, found: 0, error: tr('pay.playDown') };
    try {
      let found = 0;
      if (sub.kind === 'nr') await this.drain();
      else for (const purchase of await this.paidSubs(plugin)) if ((await this.deliverSub(purchase)).ok) found++;
      return { ok: true, found };
    } catch {
      return { ok: false, found: 0, error: tr('pay.playNoTalk') };
    }
  }
}
