// The catalogue, and buying from it with gold or gems.
import * as v from 'valibot';
import { nonceField, text } from '../http/fields';
import { defineReasons, refuse } from '../http/reasons';
import { route } from '../http/route';
import { tellNews } from '../social/feed/news';
import { giveItem, ownedItems } from '../wallet/items';
import { spend } from '../wallet/ledger';
import { catalogueEntry, entriesOnSale, entryOwned, isOnSale } from './catalogue';

const reason = defineReasons({
  'shop.notSold': 'Este item não está à venda.',
  'shop.otherCurrency': 'Este item não é vendido nessa moeda.',
  'shop.owned': 'Você já tem este item.',
});

export const shopRoutes = {
  'GET /api/shop': route({
    access: 'anyone',
    answersUser: true,
    handle: ({ backEnd }) => ({ catalog: entriesOnSale(backEnd) }),
  }),

  'POST /api/shop/buy': route({
    body: v.object({
      item: text(64),
      currency: v.picklist(['gold', 'gems']),
      nonce: nonceField,
      ft: v.optional(v.string()),
    }),
    once: (body) => body.nonce,
    answersUser: true,
    handle({ backEnd, account, body: { item, currency } }) {
      const entry = catalogueEntry(item);
      if (!entry || !isOnSale(backEnd, entry)) throw refuse(reason('shop.notSold'));
      const price = entry[currency];
      if (!price) throw refuse(reason('shop.otherCurrency'));
      if (entryOwned(entry, ownedItems(backEnd, account.id))) throw refuse(reason('shop.owned'), { status: 409 });

      spend(backEnd, account.id, currency, price, `shop:${item}`);
      const pieces = entry.unpacks ? (entry.includes ?? []) : [];
      for (const given of [item, ...pieces]) giveItem(backEnd, account.id, given, `shop:${item}`);
      // The parts that everybody buys are no news.
      if (!entry.basic) tellNews(backEnd, account.id, { t: 'buy', item, itemName: entry.name });
      return {};
    },
  }),
};
