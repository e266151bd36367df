// All that the shop shows in one answer, and buying from it with gold or gems.
import * as v from 'valibot';
import { brasiliaMonth } from '@/base/brasilia';
import {
  type CommunityGoal,
  type DailyOffer,
  type PersoState,
  type RainbowSale,
  type ShopDeal,
  type ShopEntry,
  SUPPORTER_VIP_DAYS,
  type VitrineState,
} from '@/shop/catalogue/shopEntry';
import type { BackEnd } from '../BackEnd';
import { signedCarFor } from '../creator/signedCars';
import { featuresField, nonceField, text } from '../http/fields';
import { defineReasons, refuse, worded } from '../http/reasons';
import { route } from '../http/route';
import { tellNews } from '../social/feed/news';
import { switchOn } from '../status/switches';
import { timeOf } from '../time/calendar';
import { ownedItems } from '../wallet/items';
import { spend } from '../wallet/ledger';
import { type CatalogueEntry, entryOwned } from './catalogue';
import { giveGoods } from './goods';
import { offerOfDay } from './offers/dailyOffers';
import { asksForPayer } from './payments/payer';
import { centsFor, testerDiscount } from './payments/products';
import { paidSince } from './payments/purchases';
import { pricesNow } from './reducedPrices';
import { persoState } from './showcases/collections';
import { exclusiveWindow } from './showcases/exclusiveWindow';
import { rainbowSale } from './showcases/rainbowRoutes';

/** In reais a month. */
const COMMUNITY_GOAL = 5000;

const reason = defineReasons({
  'shop.notSold': 'Este item não está à venda.',
  'shop.otherCurrency': 'Este item não é vendido nessa moeda.',
  'shop.owned': 'Você já tem este item.',
  'shop.changed': 'O preço mudou. Confira e toque de novo.',
  'shop.goal': 'Servidores do mês',
});

interface ShopReply {
  catalog: readonly ShopEntry[];
  deals: readonly ShopDeal[];
  /** Entries that are sold only as deals. */
  dealItems: readonly ShopEntry[];
  vitrine: VitrineState;
  rainbow: RainbowSale;
  oferta: DailyOffer | null;
  perso: PersoState | null;
  /** Pix is taken. */
  pix: boolean;
  /** A charge needs the payer's name and CPF. */
  askPayer: boolean;
  /** A charge can be asked about by its id. */
  pixCheck: boolean;
}

/** As the shop shows it, with the tester's price for a tester. */
function shown(
  backEnd: BackEnd,
  { unpacks: _, needs: __, unless: ___, ...entry }: CatalogueEntry,
  testerId?: number,
): ShopEntry {
  return testerId && entry.price ? { ...entry, tprice: centsFor(backEnd, testerId, entry) / 100 } : entry;
}

function shopReply(backEnd: BackEnd, accountId?: number): ShopReply {
  const prices = pricesNow(backEnd);
  const testerId = accountId && testerDiscount(backEnd, accountId) > 0 ? accountId : undefined;
  const offer = accountId && switchOn(backEnd, 'ofertaDia') ? offerOfDay(backEnd, accountId) : null;
  return {
    catalog: prices.catalog.map((entry) => shown(backEnd, entry, testerId)),
    deals: prices.deals,
    dealItems: prices.dealItems.map((entry) => shown(backEnd, entry)),
    vitrine: exclusiveWindow(backEnd, accountId),
    rainbow: rainbowSale(backEnd, accountId),
    oferta: offer,
    perso: persoState(backEnd, accountId, prices),
    pix: true,
    askPayer: asksForPayer(backEnd),
    pixCheck: true,
  };
}

/** At the price of this moment. */
function entryFor(backEnd: BackEnd, accountId: number, item: string): CatalogueEntry | undefined {
  const { catalog, dealItems } = pricesNow(backEnd);
  const signedCar = signedCarFor(backEnd, accountId);
  return [...catalog, ...dealItems, ...(signedCar ? [signedCar] : [])].find(({ id }) => id === item);
}

export const shopRoutes = {
  'GET /api/shop': route({
    access: 'anyone',
    answersUser: true,
    handle: ({ backEnd, account }) => shopReply(backEnd, account?.id),
  }),

  'GET /api/goal': route({
    access: 'anyone',
    handle({ backEnd, now }): CommunityGoal {
      const monthStart = timeOf(`${brasiliaMonth(now)}-01`);
      return {
        goal: COMMUNITY_GOAL,
        raised: Math.round(paidSince(backEnd, monthStart)),
        ...worded({ label: reason('shop.goal') }),
        bonusVipDays: SUPPORTER_VIP_DAYS,
      };
    },
  }),

  'POST /api/shop/buy': route({
    body: v.object({
      item: text(64),
      currency: v.picklist(['gold', 'gems']),
      /** What the player saw. A deal may have ended since. */
      price: v.optional(v.number()),
      nonce: nonceField,
      ft: featuresField,
    }),
    once: (body) => body.nonce,
    answersUser: true,
    handle({ backEnd, account, body: { item, currency, price: seen } }) {
      const entry = entryFor(backEnd, account.id, item);
      if (!entry) throw refuse(reason('shop.notSold'));
      const price = entry[currency];
      if (!price) throw refuse(reason('shop.otherCurrency'));
      if (entryOwned(entry, ownedItems(backEnd, account.id))) throw refuse(reason('shop.owned'), { status: 409 });
      if (seen !== undefined && seen !== price) throw refuse(reason('shop.changed'), { status: 409 });

      spend(backEnd, account.id, currency, price, `shop:${item}`);
      const { collections } = giveGoods(backEnd, account.id, entry, `shop:${item}`);
      // The parts that everybody buys are no news.
      if (!entry.basic) tellNews(backEnd, account.id, { t: 'buy', item, itemName: entry.name });
      return { colBonus: collections.map(({ id }) => id) };
    },
  }),
};
