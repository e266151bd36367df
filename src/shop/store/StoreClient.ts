/**
 * Selling through an app store, as far as both stores are alike: what can be sold to whom, one purchase at a time, and
 * the delivery of what the store still holds. A purchase stays with the store until the server has accepted it, so an
 * app that is closed too early loses nothing.
 */
import type { AccountClient } from '@/account/AccountClient';
import { MINUTE_MS } from '@/base/durations';
import { asRecord } from '@/base/fields';
import { type TextKey, tr } from '@/shell/text/texts';
import type { StoreOfferProduct, StoreProduct } from '../catalogue/paymentRecords';
import type { ShopEntry } from '../catalogue/shopEntry';
import type { ClubeStore, ClubeStoreSub } from '../club/clubStore';
import { type NativeProduct, onStoreNews, type StorePlugin } from './storePlugins';
import '../texts/buyingTexts';
import '../texts/offerTexts';

/** Something that the store sells: its own id, the shop's item, and the price as the store writes it. */
interface StoreOffer {
  id: string;
  item: string;
  price: string;
}

interface StorePack extends StoreOffer {
  amount: number;
}

interface StoreFailure {
  ok: false;
  /** The player closed the store's sheet: nothing is said. */
  cancelled?: true;
  /** Somebody has yet to approve or pay it. */
  pending?: true;
  /** Ready to be shown. */
  error?: string;
}

/** `owner` is the account that the goods went to: the one that was open when the purchase was made. */
export type StorePurchaseResult = { ok: true; credited: number; owner?: string; entry?: ShopEntry } | StoreFailure;

/** The server's configuration of a store. */
export interface StoreTerms {
  on: boolean;
  /** Names the account in a purchase. */
  token: string;
  products: readonly StoreProduct[];
  offers: readonly StoreOfferProduct[];
  /** A product of the club that is asked for with the others. */
  club?: string;
}

/** The server's answer to a receipt. */
type Verdict =
  | { ok: true; credited: number; already: boolean; owner: string; entry?: ShopEntry }
  | { ok: false; error?: string; net?: boolean; final?: unknown; held?: unknown; pending?: unknown };

const WARM_EVERY_MS = 300_000;
const RETRY_MINUTES = [2, 5, 15, 30, 60] as const;

export const CANCELLED: StoreFailure = { ok: false, cancelled: true };
export const PENDING: StoreFailure = { ok: false, pending: true };

export const failure = (key: TextKey): StoreFailure => ({ ok: false, error: tr(key) });

export const codeOf = (error: unknown): unknown => asRecord(error).code;

export abstract class StoreClient<Plugin extends StorePlugin> implements ClubeStore {
  /** Hears how many gems have arrived without a tap. */
  onDelivered: (gems: number) => void = () => {};
  /** Hears of an offer that has. */
  onOfferDelivered: (offer: ShopEntry) => void = () => {};

  /** The gem packs, the smallest first. */
  list: readonly StorePack[] = [];
  protected sub: ClubeStoreSub | null = null;
  /** As the store has last described them. */
  protected products: readonly NativeProduct[] = [];
  /** Goes into every purchase, so that the goods reach this account. */
  protected token = '';
  /** The account for which all of this was loaded; empty for a guest. */
  private loadedFor = '';
  private offers: readonly StoreOffer[] = [];

  private triedAt = -Infinity;
  private loading: Promise<boolean> | null = null;
  private busy = false;
  private draining = false;
  private retryTimer: ReturnType<typeof setTimeout> | undefined;
  private retryStep = 0;
  /** The receipts to which no answer came: the server may have taken them, and the player does not know. */
  private readonly unanswered = new Set<string>();

  constructor(protected readonly account: AccountClient) {
    onStoreNews(() => void this.drain());
    document.addEventListener('visibilitychange', () => this.drainIfSeen());
    addEventListener('online', () => this.drainIfSeen());
  }

  protected abstract get plugin(): Plugin | null;
  /** What was paid is delivered also while nothing is for sale. */
  protected abstract get isSelling(): boolean;
  protected abstract askTerms(): Promise<StoreTerms | null>;
  protected abstract canPay(plugin: Plugin): Promise<boolean>;
  /** An older app does not know subscriptions, and would stumble over the product. */
  protected sellsClub(_plugin: Plugin): Promise<boolean> {
    return Promise.resolve(true);
  }
  /** Null where the club cannot be had. */
  protected abstract findClub(
    plugin: Plugin,
    terms: StoreTerms,
    product: NativeProduct | undefined,
  ): Promise<ClubeStoreSub | null>;
  abstract buy(id: string): Promise<StorePurchaseResult>;
  abstract buySub(): Promise<StorePurchaseResult>;
  abstract restore(): Promise<{ ok: boolean; found: number; error?: string }>;
  /** Hands everything that the store holds to the server, one after the other. */
  protected abstract deliverHeld(plugin: Plugin): Promise<StorePurchaseResult[]>;

  /** Something can be bought now, by whoever is signed in now. */
  get ready(): boolean {
    return this.isSelling && this.list.length > 0 && this.isLoaded;
  }

  get clubeSub(): ClubeStoreSub | null {
    return this.isLoaded ? this.sub : null;
  }

  protected get isLoaded(): boolean {
    return this.loadedFor === this.account.playerKey;
  }

  /** @param item a shop entry, or "odf:" and the price tier of an offer of the day */
  offerFor(item: string): StoreOffer | null {
    if (!this.isSelling || !this.isLoaded) return null;
    return this.offers.find((offer) => offer.item === item) ?? null;
  }

  /** May be called as often as one likes. */
  warm(): void {
    if (!this.isSelling || this.ready || this.loading || Date.now() - this.triedAt < WARM_EVERY_MS) return;
    void this.load();
  }

  /** Answers whether there are packs to sell. */
  async load(force = false): Promise<boolean> {
    const { plugin } = this;
    if (!plugin || !this.isSelling) return this.clear();
    if (!force && this.ready) return true;
    this.triedAt = Date.now();
    this.loading ??= this.fetchStock(plugin)
      .catch(() => this.clear())
      .finally(() => {
        this.loading = null;
      });
    return this.loading;
  }

  private clear(): false {
    this.list = [];
    this.offers = [];
    return false;
  }

  private async fetchStock(plugin: Plugin): Promise<boolean> {
    const { playerKey: user } = this.account;
    const terms = await this.askTerms();
    if (!terms?.on || terms.products.length === 0 || (user && !terms.token)) return this.clear();
    if (user !== this.account.playerKey || !(await this.canPay(plugin))) return this.clear();

    const ids = [...terms.products, ...terms.offers].map(({ id }) => id);
    if (user && terms.club && (await this.sellsClub(plugin))) ids.push(terms.club);
    const { products = [] } = await plugin.products({ ids });
    this.products = products;
    const priceOf = (wanted: string) => products.find(({ id }) => id === wanted)?.displayPrice;
    const clubProduct = products.find(({ id }) => id === terms.club);
    const sub = user ? await this.findClub(plugin, terms, clubProduct) : null;

    this.list = terms.products
      .flatMap(({ id, item, amount }) => {
        const price = priceOf(id);
        return price ? [{ id, item, amount, price }] : [];
      })
      .sort((a, b) => a.amount - b.amount);
    this.offers = terms.offers.flatMap(({ id, item, owned }) => {
      const price = priceOf(id);
      return price && !owned ? [{ id, item, price }] : [];
    });
    this.sub = sub;
    this.token = user && terms.token;
    this.loadedFor = user;
    void this.drain();
    return this.list.length > 0;
  }

  /**
   * One purchase at a time, and only with the token of whoever is signed in now: with another the goods would go there.
   * @param down what is said when the store cannot be reached
   * @param whyFailed words a purchase that the plugin gave up, by its code
   */
  protected async order<Answer>(
    down: TextKey,
    whyFailed: (code: unknown) => TextKey,
    purchase: (plugin: Plugin) => Promise<Answer>,
  ): Promise<Answer | StoreFailure> {
    const { plugin } = this;
    if (!plugin || !this.token || !this.isLoaded) return failure(down);
    if (this.busy) return failure('pay.busy');
    this.busy = true;
    try {
      return await purchase(plugin);
    } catch (error) {
      return failure(whyFailed(codeOf(error)));
    } finally {
      this.busy = false;
      // The store may still hold what was paid, and what it told meanwhile was not heard.
      this.retryStep = 0;
      this.scheduleRetry(true);
    }
  }

  /** Delivers what the store still holds: approved later, or paid when the server could not be reached. */
  async drain(): Promise<void> {
    const { plugin, account } = this;
    if (!plugin || this.draining || this.busy || !account.loggedIn) return;
    this.draining = true;
    try {
      const results = await this.deliverHeld(plugin);
      let gems = 0;
      for (const result of results) {
        if (!result.ok || !this.isOwn(result)) continue;
        const { entry, credited } = result;
        if (entry?.kind === 'bundle') this.onOfferDelivered(entry);
        else gems += credited;
      }
      if (gems > 0) this.onDelivered(gems);
      this.scheduleRetry(results.some(({ ok }) => !ok));
    } catch {
      this.scheduleRetry(true);
    } finally {
      this.draining = false;
    }
  }

  /** What a receipt has brought. Handed in again, it is told again only where the first answer was lost. */
  protected resultOf(receipt: string, verdict: Verdict): StorePurchaseResult {
    const isNews = this.unanswered.delete(receipt);
    if (verdict.ok) {
      const { credited, already, owner, entry } = verdict;
      return already && !isNews ? { ok: true, credited: 0, owner } : { ok: true, credited, owner, entry };
    }
    const { error, net, final, held, pending } = verdict;
    if (pending) return PENDING;
    if (net) {
      this.unanswered.add(receipt);
      return failure('pay.buyOffline');
    }
    if (final) return error ? { ok: false, error } : failure('pay.confirmFail');
    return held && error ? { ok: false, error } : failure('pay.safe');
  }

  private isOwn({ owner }: { owner?: string }): boolean {
    return !owner || owner === this.account.user?.name;
  }

  private drainIfSeen(): void {
    if (!document.hidden) void this.drain();
  }

  /** Ever later, until everything is delivered. On a hidden page the next look at it takes over. */
  private scheduleRetry(failed: boolean): void {
    clearTimeout(this.retryTimer);
    if (!failed) {
      this.retryStep = 0;
      return;
    }
    const minutes = RETRY_MINUTES[Math.min(this.retryStep++, RETRY_MINUTES.length - 1)];
    this.retryTimer = setTimeout(() => this.drainIfSeen(), minutes * MINUTE_MS);
  }
}
