// Looking at the window of exclusive cars, and taking one: bought, or chosen as a gift of a pack.
import * as v from 'valibot';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { exclusiveTier } from '@/cars/catalogue/exclusiveCars';
import { itemId } from '@/cars/owned/ownedItems';
import { nonceField, text } from '../../http/fields';
import { defineReasons, refuse } from '../../http/reasons';
import { route } from '../../http/route';
import { tellNews } from '../../social/feed/news';
import { giveItem } from '../../wallet/items';
import { spend } from '../../wallet/ledger';
import { usePick } from '../offers/picks';
import { changeWindow, exclusiveWindow } from './exclusiveWindow';

/**
 * `vitrine.noPick` also covers a car that cannot be picked, for example one that is already owned.
 */
const reason = defineReasons({
  'vitrine.notShown': 'Este carro não está na Vitrine agora.',
  'vitrine.noPick': 'Você não tem um carro deste tipo para escolher.',
  'vitrine.gemsOnly': 'Este carro é vendido só por diamantes.',
});

export const vitrineRoutes = {
  'GET /api/vitrine': route({
    access: 'anyone',
    handle: ({ backEnd, account }) => ({ vitrine: exclusiveWindow(backEnd, account?.id) }),
  }),

  'POST /api/vitrine': route({
    body: v.object({
      id: text(32),
      pick: v.optional(v.boolean(), false),
      currency: v.optional(v.picklist(['gold', 'gems']), 'gems'),
      nonce: nonceField,
    }),
    once: (body) => body.nonce,
    answersUser: true,
    // Buying and picking differ only in how the car is paid for; both then give it, change the
    // window and tell the news. The window read at the start decides what may be taken, and goes
    // along with each refusal.
    handle({ backEnd, account, body: { id, pick, currency } }) {
      const vitrine = exclusiveWindow(backEnd, account.id);
      const why = `vitrine:${id}` as const;
      if (pick) {
        // False for a car outside `pickable`. The next condition then stops before `usePick`, so a
        // wrong id uses up no pick.
        const tier = vitrine.pickable.includes(id) && exclusiveTier(id);
        if (!tier || !usePick(backEnd, account.id, tier)) {
          throw refuse(reason('vitrine.noPick'), { status: 409, vitrine });
        }
      } else {
        // Only `offers` can be bought. The secret car is refused here while it still stands under
        // `locked`.
        const offer = vitrine.offers.find((car) => car.id === id);
        if (!offer) throw refuse(reason('vitrine.notShown'), { status: 409, vitrine });
        // The price comes from the server's own window; the request only names the currency. Gold
        // for a hypercar finds no price and is refused.
        const price = offer[currency];
        if (!price) throw refuse(reason('vitrine.gemsOnly'), { vitrine });
        spend(backEnd, account.id, currency, price, why);
      }
      giveItem(backEnd, account.id, itemId('x', id), why);
      // A picked car changes the window just as a bought one does.
      changeWindow(backEnd, account.id);
      tellNews(backEnd, account.id, { t: 'buy', item: itemId('x', id), itemName: CAR_SPECS[id].name });
      // Read again, because both the owned items and the number of changes differ from those at
      // the start.
      return { vitrine: exclusiveWindow(backEnd, account.id) };
    },
  }),
};
