// The weekly warehouse: looking, opening sealed cubes, and buying at half price.
import * as v from 'valibot';
import type { GalpaoOffer, GalpaoState } from '@/economy/galpao/galpaoState';
import { weekWindow } from '@/economy/galpao/weekWindow';
import type { BackEnd } from '../../BackEnd';
import { nonceField, text, wholeNumber } from '../../http/fields';
import { defineReasons, refuse } from '../../http/reasons';
import { type RouteRequest, route } from '../../http/route';
import { catalogueEntry } from '../../shop/catalogue';
import { giveGoods } from '../../shop/goods';
import { switchOn } from '../../status/switches';
import { giveItem } from '../../wallet/items';
import { spend } from '../../wallet/ledger';
import { galpaoInfo } from './offerDraw';
import { markBought, offersOf, offerViews, reveal, type Week, weekOf } from './weekOffers';

const MOST = 1_000_000;

const reason = defineReasons({
  'galpao.off': 'O Galpão não está disponível agora.',
  'galpao.shut': 'O Galpão está fechado. Ele abre na quinta, à meia-noite.',
  'galpao.noOffer': 'Esta oferta não está mais no seu Galpão.',
  'galpao.sealed': 'Abra o cubo antes de comprar.',
  'galpao.bought': 'Esta oferta já foi comprada.',
  'galpao.owned': 'Você já tem este item.',
  'galpao.gone': 'Este item saiu da loja.',
  'galpao.noGold': 'Esta oferta é vendida só por diamantes.',
  'galpao.price': 'O preço mudou. Confira e tente de novo.',
});

const BODY = v.variant('act', [
  v.object({ act: v.literal('state') }),
  v.object({ act: v.literal('reveal'), i: v.union([wholeNumber(0, MOST), v.literal('all')]) }),
  v.object({
    act: v.literal('buy'),
    i: wholeNumber(0, MOST),
    currency: v.picklist(['gold', 'gems']),
    /** The item that was shown, and its price: another week has others in the same places. */
    key: v.optional(text(64)),
    expect: wholeNumber(0, MOST),
    nonce: nonceField,
  }),
]);

type Purchase = Extract<v.InferOutput<typeof BODY>, { act: 'buy' }>;

/**
 * weekWindow gives one duration with two meanings: until closing when open, until opening when
 * shut. It goes out as left or opensIn accordingly. The rules sheet lists the odds only for a
 * sealed week, as an open one leaves nothing to chance.
 */
function stateAt(backEnd: BackEnd, { week, sealed }: Week): GalpaoState {
  const { open, left } = weekWindow(backEnd.clock.now());
  return { on: true, open, ...(open ? { left } : { opensIn: left }), week, info: galpaoInfo(!sealed) };
}

/**
 * offersOf lays the week out if need be, so the rows exist before they are updated. An unknown
 * slot is refused here, because the update would match no row and pass in silence.
 */
function open(backEnd: BackEnd, week: Week, i: number | 'all'): void {
  const slots = offersOf(backEnd, week).map(({ slot }) => slot);
  if (i !== 'all' && !slots.includes(i)) throw refuse(reason('galpao.noOffer'), { status: 404 });
  reveal(backEnd, week, i === 'all' ? slots : [i]);
}

/**
 * Gives the first reason against the purchase, or null. The key comes first: if another item lies
 * in the slot, the later reasons would speak of something the player never saw. A sealed view has
 * no key, so a request that names one for it gets galpao.noOffer.
 */
function faultOf(offer: GalpaoOffer, { currency, key, expect }: Purchase) {
  if (key !== undefined && key !== offer.key) return reason('galpao.noOffer');
  if (!offer.rev) return reason('galpao.sealed');
  if (offer.bought) return reason('galpao.bought');
  if (offer.owned) return reason('galpao.owned');
  if (offer.gone) return reason('galpao.gone');
  if (!offer[currency]) return reason('galpao.noGold');
  // Any difference is refused, a lower price included: with 75 expected and 70 asked, the player
  // has to confirm again.
  return offer[currency] === expect ? null : reason('galpao.price');
}

function buy({ backEnd, account }: RouteRequest, week: Week, purchase: Purchase) {
  const { i, currency } = purchase;
  const offers = offerViews(backEnd, week);
  const offer = offers.find((each) => each.i === i);
  if (!offer) throw refuse(reason('galpao.noOffer'), { status: 404 });
  const fault = faultOf(offer, purchase);
  // The refusal carries the current offers, so the client can show what has changed without asking
  // again.
  if (fault) throw refuse(fault, { status: 409, offers });

  const { key = '', [currency]: paid = 0 } = offer;
  // Payment and goods are booked under the same reason, such as galpao:2026-10-15:paint:ouro.
  const why = `galpao:${week.week}:${key}` as const;
  // Payment comes first: if spend throws, nothing has been given or marked as bought.
  spend(backEnd, account.id, currency, paid, why);
  const entry = catalogueEntry(key);
  if (entry) giveGoods(backEnd, account.id, entry, why);
  else giveItem(backEnd, account.id, key, why);
  markBought(backEnd, week, i, { currency, paid });
  return { currency, paid };
}

export const galpaoRoutes = {
  'POST /api/mercado': route({
    body: BODY,
    // Only a purchase needs a key against repeats. Looking changes no offer once the week is laid
    // out, and revealing twice leaves the same state.
    once: (body) => (body.act === 'buy' ? body.nonce : null),
    answersUser: true,
    handle(request): GalpaoState {
      const { backEnd, account, body, now } = request;
      if (!switchOn(backEnd, 'mercado')) throw refuse(reason('galpao.off'), { on: false });
      // The switch is part of what identifies the stored rows. If merito changes during a week,
      // the account sees the other set, and the first one stays stored.
      const week: Week = { accountId: account.id, week: weekOf(now), sealed: !switchOn(backEnd, 'merito') };
      const state = stateAt(backEnd, week);
      if (!state.open && body.act !== 'state') throw refuse(reason('galpao.shut'), { status: 409 });
      // While the market is shut, a look returns before offerViews, so no week is laid out ahead
      // of its opening.
      if (!state.open) return state;

      if (body.act === 'reveal') open(backEnd, week, body.i);
      const bought = body.act === 'buy' ? buy(request, week, body) : {};
      // Read after the act, so the answer already shows the cube as revealed or the offer as
      // bought.
      const offers = offerViews(backEnd, week);
      // For a reveal of 'all' no slot matches, so offer stays undefined and the client reads the
      // whole list.
      const offer = body.act === 'state' ? undefined : offers.find(({ i }) => i === body.i);
      return { ...state, offers, offer, ...bought };
    },
  }),
};
