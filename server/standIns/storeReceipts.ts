// Stands in for both app stores: the pretend app shell asks here for a purchase, and gets a receipt that is signed like a
// store's own. The key survives a restart, since a receipt may be handed in days later.
import { jwtVerify, SignJWT } from 'jose';
import * as v from 'valibot';
import type { BackEnd } from '../BackEnd';
import { text } from '../http/fields';
import { route } from '../http/route';
import { signingKey } from '../secrets';
import { clubProduct, storeItem } from '../shop/payments/storeProducts';
import { SECOND_MS } from '../time/calendar';

const STORES = v.picklist(['apple', 'play']);
const RECEIPT = v.object({
  store: STORES,
  /** Of the transaction. */
  id: v.string(),
  product: v.string(),
  /** The account's token, as the server handed it out. */
  account: v.string(),
  /** A purchase that somebody has yet to approve is paid later. */
  paidAt: v.number(),
});

export type StoreReceipt = v.InferOutput<typeof RECEIPT>;

const THOUSANDTHS = 1000;

/** The App Store's transactions also tell the page what was bought. */
function transactionOf(backEnd: BackEnd, { store, id, product }: StoreReceipt) {
  const { price = 0 } = storeItem(backEnd, store, product) ?? {};
  return {
    transactionId: id,
    productId: product,
    type: product === clubProduct(store) ? 'Auto-Renewable Subscription' : 'Consumable',
    price: Math.round(price * THOUSANDTHS),
    currency: 'BRL',
    environment: 'Sandbox',
  };
}

const keyOf = (backEnd: BackEnd) => new TextEncoder().encode(signingKey(backEnd, 'stores'));

/** Null for anything that the store did not sign. */
export async function readReceipt(backEnd: BackEnd, signed: string): Promise<StoreReceipt | null> {
  if (!backEnd.settings.standIns) return null;
  try {
    const { payload } = await jwtVerify(signed, keyOf(backEnd), { algorithms: ['HS256'] });
    return v.parse(RECEIPT, payload);
  } catch {
    return null;
  }
}

export const storeStandInRoutes = {
  'POST /api/stand-ins/products': route({
    access: 'anyone',
    body: v.object({ store: STORES, ids: v.array(text(64)) }),
    handle: ({ backEnd, body: { store, ids } }) => ({
      products: ids.flatMap((id) => {
        const known = storeItem(backEnd, store, id);
        return known ? [{ id, price: known.price }] : [];
      }),
    }),
  }),

  'POST /api/stand-ins/receipt': route({
    access: 'anyone',
    body: v.object({ store: STORES, product: text(64), account: text(64), approvedInS: v.optional(v.number(), 0) }),
    async prepare({ backEnd, body: { store, product, account, approvedInS }, now }) {
      const id = backEnd.random.hex(16);
      const receipt: StoreReceipt = { store, id, product, account, paidAt: now + approvedInS * SECOND_MS };
      const payload = store === 'apple' ? { ...receipt, ...transactionOf(backEnd, receipt) } : receipt;
      return { id, signed: await new SignJWT(payload).setProtectedHeader({ alg: 'HS256' }).sign(keyOf(backEnd)) };
    },
    handle: (_, receipt) => receipt,
  }),
};
