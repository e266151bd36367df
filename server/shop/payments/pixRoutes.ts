// Pix: a charge with its code, asking whether it was paid, and the reminder of one that was not. The codes are of our
// own and no bank accepts them; `npm run admin -- pay` plays the bank.
import * as v from 'valibot';
import type { PixCharge, PixReminderRecord, PixState } from '@/shop/catalogue/paymentRecords';
import type { BackEnd } from '../../BackEnd';
import { creatorForTopUp } from '../../creator/topUpShares';
import { sendLetter } from '../../economy/letters';
import { deviceField, text } from '../../http/fields';
import { defineReasons, refuse, worded } from '../../http/reasons';
import { route } from '../../http/route';
import { campaignField } from '../../site/funnel/originFields';
import { switchOn } from '../../status/switches';
import { HOUR_MS, MINUTE_MS } from '../../time/calendar';
import type { Closing } from '../../time/closings';
import { asksForPayer, checkPayer } from './payer';
import { centsFor, paidProduct, productFor } from './products';
import {
  addPurchase,
  findPurchase,
  forgottenPix,
  isOrderedAgain,
  type Purchase,
  unpaidPix,
  updatePurchase,
} from './purchases';
import { qrPicture } from './qrPicture';

const LIFETIME_MS = HOUR_MS;
const ID_DIGITS = 24;
/** Whoever is still looking at the code needs no reminder of it. */
const REMIND_AFTER_MS = 2 * MINUTE_MS;
const LETTER_AFTER_MS = 15 * MINUTE_MS;

const reason = defineReasons({
  'pix.unknown': 'Esse Pix não é da sua conta.',
  'pix.over': 'Esse Pix já venceu. Gere outro na loja.',
  'pix.paid': 'Esse Pix já foi pago.',
  'pix.letter': 'Seu Pix está esperando',
  'pix.letterText': 'O Pix de {name} ainda não foi pago. Copie o código e pague no app do seu banco.',
});

const codeOf = ({ providerId, cents }: Purchase) => `corvena-pix-de-teste/${providerId}/${(cents / 100).toFixed(2)}`;
const leftOf = ({ clock }: BackEnd, { at }: Purchase) => at + LIFETIME_MS - clock.now();

function reminderOf(backEnd: BackEnd, charge: Purchase): PixReminderRecord {
  return {
    left: leftOf(backEnd, charge),
    item: charge.item,
    name: paidProduct(backEnd, charge.item)?.name ?? charge.item,
    value: charge.cents / 100,
    code: codeOf(charge),
  };
}

/** The periods are charges. Its letter opens the code again. */
export const pixLetters: Closing = {
  what: 'pix-letter',
  due: (backEnd, now) =>
    switchOn(backEnd, 'pixLembrete') ? unpaidPix(backEnd, now - LIFETIME_MS, now - LETTER_AFTER_MS) : [],
  close(backEnd, providerId) {
    const charge = findPurchase(backEnd, 'pix', providerId);
    // It may have been paid since it was listed, or a later one in its place.
    if (!charge?.accountId || charge.state !== 'pending' || isOrderedAgain(backEnd, charge)) return;
    const { name } = reminderOf(backEnd, charge);
    sendLetter(backEnd, charge.accountId, {
      source: `pix:${providerId}`,
      title: reason('pix.letter'),
      text: reason('pix.letterText', { name }),
      action: 'pix',
      pix: providerId,
      exp: charge.at + LIFETIME_MS,
    });
  },
};

export const pixRoutes = {
  'POST /api/shop/pix': route({
    body: v.object({
      item: text(64),
      cpf: v.optional(text(32), ''),
      fullName: v.optional(text(120), ''),
      /** A creator's. */
      code: v.optional(text(32), ''),
      dev: deviceField,
      tracking: campaignField,
    }),
    limit: { max: 60, perMs: HOUR_MS },
    handle({ backEnd, account, body: { item, cpf, fullName, code, dev, tracking }, address }): PixCharge {
      const entry = productFor(backEnd, account, item);
      if (asksForPayer(backEnd)) checkPayer(fullName, cpf);
      const creator = entry.kind === 'coins' ? creatorForTopUp(backEnd, { account, dev, address }, code) : undefined;
      const charge = addPurchase(backEnd, {
        accountId: account.id,
        kind: 'pix',
        providerId: backEnd.random.hex(ID_DIGITS),
        item,
        cents: centsFor(backEnd, account.id, entry, creator !== undefined),
        creatorId: creator?.accountId,
        tracking,
      });
      return {
        paymentId: charge.providerId,
        qr: qrPicture(codeOf(charge)),
        copyPaste: codeOf(charge),
        value: charge.cents / 100,
        creator: code && creator ? creator.code : '',
      };
    },
  }),

  'POST /api/shop/check': route({
    body: v.object({ paymentId: text(64) }),
    answersUser: true,
    handle({ backEnd, account, body }): PixState {
      const charge = findPurchase(backEnd, 'pix', body.paymentId);
      if (charge?.accountId !== account.id) throw refuse(reason('pix.unknown'), { status: 404 });
      const paid = charge.state === 'paid' && !charge.refund;
      return { paid, ...(paid && { entry: paidProduct(backEnd, charge.item) }) };
    },
  }),

  'POST /api/shop/pixlembrete': route({
    body: v.variant('act', [v.object({ act: v.literal('check') }), v.object({ act: v.literal('code'), tx: text(64) })]),
    handle({ backEnd, account, body, now }): { pix?: PixReminderRecord; msg?: string } {
      if (!switchOn(backEnd, 'pixLembrete')) return {};
      if (body.act === 'check') {
        // Each is brought up once.
        const charge = forgottenPix(backEnd, account.id, now - LIFETIME_MS, now - REMIND_AFTER_MS);
        if (charge) updatePurchase(backEnd, charge, { reminded: true });
        return charge && !isOrderedAgain(backEnd, charge) ? { pix: reminderOf(backEnd, charge) } : {};
      }
      const charge = findPurchase(backEnd, 'pix', body.tx);
      if (charge?.accountId !== account.id) throw refuse(reason('pix.unknown'), { status: 404 });
      if (charge.state === 'pending' && leftOf(backEnd, charge) > 0) return { pix: reminderOf(backEnd, charge) };
      return worded({ msg: reason(charge.state === 'paid' ? 'pix.paid' : 'pix.over') });
    },
  }),
};
