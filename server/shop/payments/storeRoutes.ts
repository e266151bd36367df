// Purchases in the app stores. The store tells the app, the app hands the signed receipt in here, and the goods go to the
// account that the receipt names, whoever is signed in by then.
import * as v from 'valibot';
import type { AppleConfigReply, PlayConfigReply, StoreVerdict } from '@/shop/catalogue/paymentRecords';
import { accountById, findAccountById } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { text } from '../../http/fields';
import { defineReasons, Refusal, refuse } from '../../http/reasons';
import { route } from '../../http/route';
import { readReceipt, type StoreReceipt } from '../../standIns/storeReceipts';
import { switchOn } from '../../status/switches';
import { offerById } from '../offers/dailyOffers';
import { reservedOffers } from '../offers/offerLog';
import { paidProduct } from './products';
import { addPurchase, findPurchase, type PurchaseKind } from './purchases';
import { markPaid } from './settle';
import {
  buyerOfToken,
  clubPassProduct,
  clubProduct,
  gemProducts,
  offerProducts,
  storeItem,
  storeToken,
  tierOfItem,
} from './storeProducts';

const reason = defineReasons({
  'store.notSigned': 'Esta compra não foi confirmada pela loja.',
  'store.waits': 'A loja ainda não confirmou o pagamento.',
  'store.refund': 'Nada foi entregue por esta compra, e o valor volta para você pela loja.',
});

/** A reserved offer is delivered however long the store took: the money has been paid. */
function orderedItem(backEnd: BackEnd, accountId: number | null, item: string): string {
  // Only items with the tier prefix stand for an offer. The first reserved offer of that tier
  // takes the item's place; without a buyer or a matching reservation the item stays as it came,
  // and delivery decides what becomes of it.
  const tier = tierOfItem(item);
  if (!tier || !accountId) return item;
  return reservedOffers(backEnd, accountId).find((offer) => offerById(offer)?.od === tier) ?? item;
}

/** Refused without `final`, a purchase stays in the store, and the app hands it in again. */
function credit(
  backEnd: BackEnd,
  kind: PurchaseKind,
  receipt: StoreReceipt | null,
  product?: string,
): StoreVerdict | Refusal {
  // Purchases of the kinds 'play' and 'sub' both come from the Play store. The kind still matters
  // further on, for finding the purchase and for whether the club renews by itself.
  const store = kind === 'apple' ? 'apple' : 'play';
  const sold = receipt && storeItem(backEnd, store, receipt.product);
  // An unreadable receipt, an unknown product, a receipt from the other store and a product that
  // differs from the one the app named all end in the same refusal. The Apple route names no
  // product, so that comparison is left out there.
  if (!sold || receipt.store !== store || (product && product !== receipt.product)) {
    throw refuse(reason('store.notSigned'), { status: 403, held: true });
  }
  // A payment time that still lies ahead means the store has not finished. Nothing is stored yet,
  // so the app can hand in the same receipt later.
  if (receipt.paidAt > backEnd.clock.now()) throw refuse(reason('store.waits'), { status: 409, pending: true });

  // A receipt handed in again finds its stored purchase here and skips markPaid, so it delivers
  // nothing twice and is answered with already set to true.
  const known = findPurchase(backEnd, kind, receipt.id);
  const named = buyerOfToken(backEnd, receipt.account);
  // Without a valid token or a living account the buyer becomes null, but the purchase is still
  // stored. deliver then answers null and the refund is noted, where a refusal at this point would
  // leave no trace of the money.
  const accountId = named && findAccountById(backEnd, named) ? named : null;
  // Prices are kept in reais and purchases in cents. The rounding is needed because 19.99 * 100
  // comes out slightly below 1999 in floating point.
  const purchase =
    known ??
    markPaid(
      backEnd,
      addPurchase(backEnd, {
        accountId,
        kind,
        providerId: receipt.id,
        item: orderedItem(backEnd, accountId, sold.item),
        cents: Math.round(sold.price * 100),
      }),
    );
  // Returned, not thrown: that the money goes back must stay noted.
  if (!purchase.accountId || !purchase.given) return refuse(reason('store.refund'), { status: 409, final: true });
  // The name comes from the stored purchase and not from the session, so the app can tell a player
  // that the goods went to another account.
  const owner = accountById(backEnd, purchase.accountId).name;
  const entry = paidProduct(backEnd, purchase.item);
  return { credited: purchase.given.gems, already: known !== undefined, owner, final: true, entry };
}

/**
 * Shared by the one-time purchase and the subscription, so both Play routes take the same two
 * fields.
 */
const playReceipt = v.object({ purchaseToken: text(2000), productId: text(64) });

export const storeRoutes = {
  'GET /api/iap/apple': route({
    access: 'anyone',
    // Who is not signed in still gets the products, but with an empty token and no offer marked as
    // owned.
    handle({ backEnd, account }): AppleConfigReply {
      return {
        on: backEnd.settings.standIns,
        token: account ? storeToken(backEnd, account.id) : '',
        products: gemProducts('apple'),
        offers: offerProducts(backEnd, 'apple', account?.id),
        clube: clubProduct('apple'),
      };
    },
  }),

  'POST /api/iap/apple': route({
    access: 'anyone',
    body: v.object({ jws: text(8000), att: v.optional(text(32), '') }),
    answersUser: true,
    // The receipt is read before handle runs and reaches it as the second argument. It may be
    // null, which credit refuses.
    prepare: ({ backEnd, body }) => readReceipt(backEnd, body.jws),
    handle: ({ backEnd }, receipt) => credit(backEnd, 'apple', receipt),
  }),

  'GET /api/iap/play': route({
    access: 'anyone',
    handle({ backEnd, account }): PlayConfigReply {
      return {
        on: backEnd.settings.standIns,
        account: account ? storeToken(backEnd, account.id) : '',
        products: gemProducts('play'),
        offers: offerProducts(backEnd, 'play', account?.id),
        // The pass of 30 days takes the place of the subscription.
        ...(switchOn(backEnd, 'clube30') && { clube30: clubPassProduct() }),
      };
    },
  }),

  'POST /api/iap/play': route({
    access: 'anyone',
    body: playReceipt,
    answersUser: true,
    prepare: ({ backEnd, body }) => readReceipt(backEnd, body.purchaseToken),
    handle({ backEnd, body }, receipt) {
      const verdict = credit(backEnd, 'play', receipt, body.productId);
      // A Refusal must go out as the object it is. Spreading it into a new one would lose its
      // class, and the answer would no longer be known as a refusal.
      return verdict instanceof Refusal ? verdict : { ...verdict, test: true };
    },
  }),

  'GET /api/iap/play/sub': route({
    access: 'anyone',
    handle: ({ backEnd }) => ({ on: backEnd.settings.standIns, product: clubProduct('play') }),
  }),

  'POST /api/iap/play/sub': route({
    access: 'anyone',
    body: playReceipt,
    answersUser: true,
    prepare: ({ backEnd, body }) => readReceipt(backEnd, body.purchaseToken),
    // The kind 'sub' is what makes settle add club days that renew by themselves, while the pass
    // handed in as 'play' runs out.
    handle: ({ backEnd, body }, receipt) => credit(backEnd, 'sub', receipt, body.productId),
  }),
};
