// A phone app with its store, for tests in Node. The buyer does as told, and the store signs its receipts as the back
// end's stand-in for it does. What was paid is held until the game has finished it or used it up.
import type { TestServer } from '../../../server/testing/TestServer';

interface Held {
  id: string;
  product: string;
  signed: string;
  isPaid: boolean;
}

type Options = { ids?: string[]; id?: string; type?: string } & Record<'token' | 'account' | 'transactionId', string>;

const APPS = {
  apple: { marks: 'CorvenaApp CorvenaIOS', plugin: 'CorvenaStore', news: 'transaction' },
  play: { marks: 'CorvenaApp CorvenaPlay', plugin: 'CorvenaBilling', news: 'purchase' },
} as const;
const APPROVAL_S = 60;

const isSubscription = ({ product }: Held) => /clube.mes$/.test(product);

export class FakeStore {
  buyer: 'buys' | 'asks' | 'cancels' = 'buys';
  /** The store does not tell what it holds. */
  isBroken = false;
  held: Held[] = [];
  asked = 0;
  private readonly listeners: (() => void)[] = [];

  constructor(
    private readonly server: TestServer,
    readonly name: keyof typeof APPS,
  ) {
    const { marks, plugin, news } = APPS[name];
    Object.defineProperty(navigator, 'userAgent', { value: marks, configurable: true });
    const calls = name === 'apple' ? this.appleCalls : this.playCalls;
    const corvenaShell = {
      hasPlugin: (asked: string) => asked === plugin,
      call: async (_: string, call: string, options: Options) => calls[call](options),
      listen: (heard: string, event: string, onEvent: () => void) => {
        if (heard === plugin && event === news) this.listeners.push(onEvent);
      },
    };
    Object.assign(globalThis, { corvenaShell });
  }

  /** Whoever had to be asked has agreed. */
  approve(): void {
    this.server.advance(APPROVAL_S * 1000);
    for (const purchase of this.held) purchase.isPaid = true;
    for (const hear of this.listeners) hear();
  }

  private async sell(product = '', account: string): Promise<Held | null> {
    if (this.buyer === 'cancels') return null;
    const isPaid = this.buyer === 'buys';
    const order = { store: this.name, product, account, approvedInS: isPaid ? 0 : APPROVAL_S };
    const purchase = { ...(await this.server.guest.ok('POST /api/stand-ins/receipt', order)), product, isPaid };
    this.held.push(purchase);
    return purchase;
  }

  private async products({ ids = [] }: Options) {
    const { products } = await this.server.guest.ok('POST /api/stand-ins/products', { store: this.name, ids });
    return { products: products.map(({ id, price }) => ({ id, displayPrice: `R$ ${price}`, offerToken: 'monthly' })) };
  }

  private stillHeld(): Held[] {
    this.asked++;
    if (this.isBroken) throw new Error('The store is away.');
    return this.held;
  }

  private readonly appleCalls: Record<string, (options: Options) => unknown> = {
    canPay: () => ({ ok: true }),
    storeInfo: () => ({ subs: true }),
    products: (options) => this.products(options),
    purchase: async ({ id, token }) => {
      const purchase = await this.sell(id, token);
      if (!purchase) return { status: 'cancelled' };
      return purchase.isPaid ? { status: 'purchased', ...transaction(purchase) } : { status: 'pending' };
    },
    pending: () => ({
      transactions: this.stillHeld()
        .filter(({ isPaid }) => isPaid)
        .map(transaction),
    }),
    restore: () => ({ transactions: this.held.map(transaction) }),
    finish: ({ transactionId }) => {
      this.held = this.held.filter((purchase) => isSubscription(purchase) || purchase.id !== transactionId);
    },
  };

  private readonly playCalls: Record<string, (options: Options) => unknown> = {
    canPay: () => ({ ok: true }),
    products: (options) => this.products(options),
    purchase: async ({ id, account }) => {
      if (this.held.some(({ product }) => product === id)) return { status: 'owned' };
      const purchase = await this.sell(id, account);
      return purchase ? { status: 'purchased', purchase: playPurchase(purchase) } : { status: 'cancelled' };
    },
    pending: ({ type }) => ({
      purchases: this.stillHeld()
        .filter((purchase) => isSubscription(purchase) === (type === 'subs'))
        .map(playPurchase),
    }),
    consume: ({ token }) => {
      this.held = this.held.filter(({ signed }) => signed !== token);
    },
  };
}

const transaction = ({ id, signed }: Held) => ({ transactionId: id, jws: signed });
const playPurchase = ({ signed, product, isPaid }: Held) => ({
  token: signed,
  productId: product,
  state: isPaid ? 'purchased' : 'pending',
});
