// The offer of the day, from the first look to the choice of a car pack that came with it.
import * as v from 'valibot';
import { CAR_PACKS } from '@/cars/catalogue/modelIds';
import type { OfertaDiaState } from '@/shop/catalogue/paymentRecords';
import { updateAccount } from '../../account/accounts';
import { text } from '../../http/fields';
import { defineReasons, refuse } from '../../http/reasons';
import { route } from '../../http/route';
import { switchOn } from '../../status/switches';
import { giveItem, ownedItems } from '../../wallet/items';
import { itemHeld } from '../catalogue';
import { offerOfDay } from './dailyOffers';
import { noteOffer } from './offerLog';
import { picksOf, usePick } from './picks';

const PACK_ITEMS = Object.values(CAR_PACKS).map(({ item }) => item);

const reason = defineReasons({
  'offer.changed': 'A oferta mudou. Volte ao menu para ver a de agora.',
  'offer.noPick': 'Você não tem um pacote de carros para escolher.',
  'offer.packOwned': 'Você já tem este pacote.',
});

const offerIdField = v.object({ id: text(64) });

export const offerRoutes = {
  'GET /api/oferta': route({
    handle({ backEnd, account }): OfertaDiaState {
      const on = switchOn(backEnd, 'ofertaDia');
      return {
        on,
        offer: on ? offerOfDay(backEnd, account.id) : null,
        packPicks: picksOf(backEnd, account.id).pack ?? 0,
      };
    },
  }),

  /** When the player's first race was, from which the welcome and the comeback pack count. The first answer stands. */
  'POST /api/oferta/inicio': route({
    body: v.object({ at: v.number() }),
    handle({ backEnd, account, body, now }) {
      const offerStart = account.offerStart ?? Math.round(Math.min(now, Math.max(account.createdAt, body.at)));
      if (account.offerStart === null) updateAccount(backEnd, account.id, { offerStart });
      return { offerStart };
    },
  }),

  /** Before a store opens its own sheet, which could otherwise outlast the offer. */
  'POST /api/oferta/reservar': route({
    body: offerIdField,
    handle({ backEnd, account, body }) {
      if (offerOfDay(backEnd, account.id)?.id !== body.id) throw refuse(reason('offer.changed'), { status: 409 });
      noteOffer(backEnd, account.id, body.id, 'reserved');
      return {};
    },
  }),

  'POST /api/oferta/abriu': route({
    body: offerIdField,
    handle({ backEnd, account, body }) {
      if (offerOfDay(backEnd, account.id)?.id === body.id) noteOffer(backEnd, account.id, body.id, 'opened');
      return {};
    },
  }),

  'POST /api/oferta/escolher': route({
    body: v.object({ pack: v.picklist(PACK_ITEMS) }),
    answersUser: true,
    handle({ backEnd, account, body: { pack } }) {
      if (itemHeld(pack, ownedItems(backEnd, account.id))) throw refuse(reason('offer.packOwned'), { status: 409 });
      if (!usePick(backEnd, account.id, 'pack')) throw refuse(reason('offer.noPick'), { status: 409 });
      giveItem(backEnd, account.id, pack, `pick:${pack}`);
      return { packPicks: picksOf(backEnd, account.id).pack ?? 0 };
    },
  }),
};
