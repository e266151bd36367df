// Cards: what a page needs to read one, the payment itself, and what became of an order. The nonce of a page's attempt
// stays with its order, so an attempt that is repeated after a lost answer finds the order and charges nothing.
import * as v from 'valibot';
import type { CardInfoReply, CardOrderReply } from '@/shop/catalogue/paymentRecords';
import { recoveryMailOf } from '../../account/recovery/recoveryMail';
import { loginFields } from '../../account/signIn/logins';
import type { BackEnd } from '../../BackEnd';
import { creatorForTopUp } from '../../creator/topUpShares';
import { deviceField, text } from '../../http/fields';
import { defineReasons, refuse, worded } from '../../http/reasons';
import { route } from '../../http/route';
import { campaignField } from '../../site/funnel/originFields';
import { pagbankKey, readCard } from '../../standIns/cards';
import { launchSwitches } from '../../status/switches';
import { checkPayer } from './payer';
import { centsFor, paidProduct, productFor } from './products';
import { addPurchase, findPurchase, type Purchase, purchaseByNonce } from './purchases';
import { markInReview, markPaid, markRefused } from './settle';

const EXTERNAL_ID = 'corvena-stand-in';
const PAGBANK_ID = { prefix: 'ORDE_', digits: 24 } as const;
/** The other provider numbers its orders. */
const APPMAX_IDS = { from: 100_000_000, count: 900_000_000 } as const;

const reason = defineReasons({
  'card.off': 'O pagamento com cartão não está disponível agora.',
  'card.notThis': 'Este item não é vendido no cartão.',
  'card.unreadable': 'Não deu para ler o cartão. Confira os dados e tente de novo.',
  'card.unknown': 'Esse pedido não é da sua conta.',
  'card.refused': 'o cartão foi recusado pelo banco.',
});

/** There are no cards without the stand-ins. `npm run admin -- set cartao '"pagbank"'` picks the provider. */
function providerOf(backEnd: BackEnd): 'appmax' | 'pagbank' | null {
  if (!backEnd.settings.standIns) return null;
  return launchSwitches(backEnd).cartao === 'pagbank' ? 'pagbank' : 'appmax';
}

function newOrderId({ random }: BackEnd, provider: 'appmax' | 'pagbank'): string {
  if (provider === 'pagbank') return PAGBANK_ID.prefix + random.hex(PAGBANK_ID.digits);
  return String(APPMAX_IDS.from + random.below(APPMAX_IDS.count));
}

function orderReply({ providerId, refund, ...purchase }: Purchase): CardOrderReply {
  const order = providerId.startsWith(PAGBANK_ID.prefix) ? providerId : Number(providerId);
  // What could not be delivered is on its way back to the payer.
  const state = refund ? 'reversed' : purchase.state;
  return { order, state, ...(state === 'refused' && worded({ reason: reason('card.refused') })) };
}

export const cardRoutes = {
  'GET /api/card': route({
    handle({ backEnd, account }): CardInfoReply {
      const provider = providerOf(backEnd);
      const email = recoveryMailOf(backEnd, account.id).email ?? loginFields(backEnd, account.id).googleEmail;
      const info = { on: provider !== null, sandbox: true, script: '', externalId: '', email };
      if (provider === 'pagbank') return { ...info, provider, publicKey: pagbankKey(), bundles: true };
      return provider ? { ...info, script: '/api/stand-ins/appmaxCards', externalId: EXTERNAL_ID } : info;
    },
  }),

  'POST /api/card/pay': route({
    body: v.object({
      item: text(64),
      /** A token, or the card encrypted for its provider; never a number. */
      card: text(4000),
      ip: v.optional(text(64), ''),
      name: text(120),
      cpf: text(32),
      email: text(120),
      phone: v.optional(text(32), ''),
      holder: text(60),
      nonce: text(64),
      code: v.optional(text(32), ''),
      dev: deviceField,
      tracking: campaignField,
    }),
    answersUser: true,
    handle({ backEnd, account, body: { item, card, name, cpf, nonce, code, dev, tracking }, address }): CardOrderReply {
      const known = purchaseByNonce(backEnd, account.id, nonce);
      if (known) return orderReply(known);
      const provider = providerOf(backEnd);
      if (!provider) throw refuse(reason('card.off'));
      const entry = productFor(backEnd, account, item);
      const isBundle = entry.kind === 'bundle' && provider === 'pagbank';
      if (entry.kind !== 'coins' && !isBundle) throw refuse(reason('card.notThis'));
      checkPayer(name, cpf);
      const verdict = readCard(provider, card);
      if (!verdict) throw refuse(reason('card.unreadable'));

      const creator = entry.kind === 'coins' ? creatorForTopUp(backEnd, { account, dev, address }, code) : undefined;
      const order = addPurchase(backEnd, {
        accountId: account.id,
        kind: 'card',
        providerId: newOrderId(backEnd, provider),
        nonce,
        item,
        // One provider's sheet shows everybody the plain price.
        cents: centsFor(backEnd, account.id, entry, provider === 'appmax' || creator !== undefined),
        creatorId: creator?.accountId,
        tracking,
      });
      if (verdict === 'paid') return orderReply(markPaid(backEnd, order));
      if (verdict === 'refused') return orderReply(markRefused(backEnd, order));
      return orderReply(markInReview(backEnd, order));
    },
  }),

  'POST /api/card/check': route({
    body: v.object({ order: v.union([text(64), v.number()]) }),
    answersUser: true,
    handle({ backEnd, account, body }): CardOrderReply {
      const order = findPurchase(backEnd, 'card', String(body.order));
      if (order?.accountId !== account.id) throw refuse(reason('card.unknown'), { status: 404 });
      return { ...orderReply(order), entry: paidProduct(backEnd, order.item) };
    },
  }),
};
