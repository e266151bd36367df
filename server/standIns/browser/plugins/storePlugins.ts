// Both app stores' plugins, over one pretend store. What was paid stays on the device until the game has finished or
// used it up, so a purchase outlives an app that was closed too early.
import { choose } from '../choiceSheet';
import { tell } from './pluginEvents';

type StoreName = 'apple' | 'play';

interface Held {
  id: string;
  product: string;
  /** The signed receipt. */
  signed: string;
  /** When whoever has to approve the purchase does so. */
  approvedAt: number;
  /**
   * Set by `finish` on an Apple subscription: it leaves `pending` but stays in the list for
   * `restore`.
   */
  acknowledged: boolean;
}

const APPROVAL_S = 30;
const MICROS = 1_000_000;
const MONTH_MS = 30 * 86_400_000;
/** Of a subscription's free trial. */
const TRIAL_DAYS = 0;

/** The other products are used up. */
const isSubscription = (product: string) => /clube.mes$/.test(product);

const keyOf = (store: StoreName) => `standIns.store.${store}`;

/** A subscription ends after a month: the pretend store renews none. */
function held(store: StoreName): Held[] {
  const purchases: Held[] = JSON.parse(localStorage.getItem(keyOf(store)) ?? '[]');
  // The month counts from the approval, so a subscription still waiting for one, with `approvedAt`
  // ahead of now, is kept. An ended one is only hidden here; it leaves the storage when a caller
  // writes the filtered list back through `keep`.
  return purchases.filter(({ product, approvedAt }) => !isSubscription(product) || approvedAt > Date.now() - MONTH_MS);
}

function keep(store: StoreName, purchases: readonly Held[]): void {
  localStorage.setItem(keyOf(store), JSON.stringify(purchases));
}

async function ask(address: string, body: object) {
  const response = await fetch(new URL(address, import.meta.url), { method: 'POST', body: JSON.stringify(body) });
  return response.json();
}

/** What the player chooses on the store's own sheet. */
function askBuyer(store: StoreName, product: string): Promise<string> {
  return choose('stand-in-store', store === 'apple' ? 'App Store' : 'Google Play', product, {
    buy: 'Buy',
    later: `Ask a parent (${APPROVAL_S} s)`,
    cancel: 'Cancel',
  });
}

/**
 * Does nothing for a purchase that is already approved. The event carries no details, so a
 * listener has to ask `pending` which purchase it was.
 */
function tellWhenApproved(store: StoreName, { approvedAt }: Held): void {
  const [plugin, event] = store === 'apple' ? ['CorvenaStore', 'transaction'] : ['CorvenaBilling', 'purchase'];
  if (approvedAt > Date.now()) setTimeout(() => tell(plugin, event), approvedAt - Date.now());
}

/** The store also tells an app that was opened anew meanwhile. */
for (const store of ['apple', 'play'] as const) {
  // Timers end with the page, so each load sets them anew from the stored purchases. An approval
  // that fell while the app was closed raises no event; `pending` shows it.
  for (const purchase of held(store)) tellWhenApproved(store, purchase);
}

/** Null when the player cancels. */
async function buy(store: StoreName, product: string, account: string): Promise<Held | null> {
  // The server is asked first, so an unknown product fails with `NOT_FOUND` before any sheet
  // opens.
  const { products } = await ask('../products', { store, ids: [product] });
  if (products.length === 0) throw Object.assign(new Error(`No product ${product}.`), { code: 'NOT_FOUND' });
  const choice = await askBuyer(store, product);
  if (choice === 'cancel') return null;
  const approvedInS = choice === 'later' ? APPROVAL_S : 0;
  const { id, signed } = await ask('../receipt', { store, product, account, approvedInS });
  // Approval is reckoned by the browser's clock. Bought at 1,000,000 ms, "Ask a parent" gives
  // 1,000,000 + 30 × 1000 = 1,030,000, and "Buy" gives 1,000,000, which counts as approved at
  // once.
  const purchase = { id, product, signed, approvedAt: Date.now() + approvedInS * 1000, acknowledged: false };
  // The list is read again here, after the waits, so whatever changed in it while the sheet was
  // open is kept. Storing comes before the return, so the purchase survives even if the caller
  // never handles the result.
  keep(store, [...held(store), purchase]);
  tellWhenApproved(store, purchase);
  return purchase;
}

async function productsOf(store: StoreName, ids: readonly string[]) {
  const { products } = await ask('../products', { store, ids });
  // The server's price is in whole reais with a fraction: 9.9 becomes 9,900,000 micros. Rounding
  // removes what floating-point multiplication may leave behind.
  return products.map(({ id, price }: { id: string; price: number }) => ({
    id,
    displayPrice: price.toLocaleString('pt-BR', { style: 'currency', currency: 'BRL' }),
    priceMicros: Math.round(price * MICROS),
    currency: 'BRL',
  }));
}

const isApproved = ({ approvedAt }: Held) => approvedAt <= Date.now();
const transaction = ({ id, product, signed }: Held) => ({ transactionId: id, productId: product, jws: signed });

export const CorvenaStore = {
  canPay: () => ({ ok: true }),
  storeInfo: () => ({ subs: true }),
  manage: () => ({ opened: true }),
  async products({ ids }: { ids: string[] }) {
    const subscription = { periodValue: 1, periodUnit: 'month', trialDays: TRIAL_DAYS };
    return { products: (await productsOf('apple', ids)).map((product: object) => ({ ...product, ...subscription })) };
  },
  async purchase({ id, token }: { id: string; token: string }) {
    const purchase = await buy('apple', id, token);
    if (!purchase) return { status: 'cancelled' };
    return isApproved(purchase) ? { status: 'purchased', ...transaction(purchase) } : { status: 'pending' };
  },
  pending() {
    // Only what is approved and not yet finished, so the game can ask again at each start and gets
    // the same purchase until it calls `finish`.
    const waiting = held('apple').filter((purchase) => isApproved(purchase) && !purchase.acknowledged);
    return { transactions: waiting.map(transaction) };
  },
  /** The finished subscriptions too. */
  restore: () => ({ transactions: held('apple').filter(isApproved).map(transaction) }),
  finish({ transactionId }: { transactionId: string }) {
    // `flatMap` lets one pass keep, change or drop: an empty array removes a consumable, while a
    // subscription stays, marked as acknowledged. An unknown id leaves the list as it was.
    keep(
      'apple',
      held('apple').flatMap((purchase) => {
        if (purchase.id !== transactionId) return purchase;
        return isSubscription(purchase.product) ? { ...purchase, acknowledged: true } : [];
      }),
    );
  },
};

function playPurchase(purchase: Held) {
  const { id, product, signed, acknowledged } = purchase;
  const state = isApproved(purchase) ? 'purchased' : 'pending';
  // The signed receipt doubles as the purchase token, and `consume` finds the purchase by it.
  return { token: signed, productId: product, state, orderId: id, acknowledged };
}

export const CorvenaBilling = {
  canPay: () => ({ ok: true }),
  async products({ ids, type }: { ids: string[]; type?: string }) {
    const products = await productsOf('play', ids);
    const offer = { offerToken: 'monthly', trialDays: TRIAL_DAYS };
    // For any other type the spread of `false` adds nothing, so only subscriptions carry an offer.
    return { products: products.map((product: object) => ({ ...product, ...(type === 'subs' && offer) })) };
  },
  async purchase({ id, account }: { id: string; account: string }) {
    // A product still held cannot be bought twice, even while its approval is pending. A
    // consumable is free again after `consume`, a subscription once its month is over.
    if (held('play').some(({ product }) => product === id)) return { status: 'owned' };
    const purchase = await buy('play', id, account);
    if (!purchase) return { status: 'cancelled' };
    return { status: isApproved(purchase) ? 'purchased' : 'pending', purchase: playPurchase(purchase) };
  },
  pending({ type }: { type?: string } = {}) {
    // Without a type this answers the consumables. Unlike Apple's `pending`, it includes purchases
    // that await approval, and their `state` tells them apart.
    const wanted = held('play').filter(({ product }) => isSubscription(product) === (type === 'subs'));
    return { purchases: wanted.map(playPurchase) };
  },
  consume({ token }: { token: string }) {
    keep(
      'play',
      held('play').filter(({ signed }) => signed !== token),
    );
  },
};
