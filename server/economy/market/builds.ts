// What a build is worth in the market: its car, and a share of the shop's price for each item. A buyer pays only for
// what is missing.
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { exclusiveTier, exclusiveVariant } from '@/cars/catalogue/exclusiveCars';
import { HAND_MADE_IDS, type PackKey, packOf } from '@/cars/catalogue/modelIds';
import type { CarLook } from '@/cars/look/carLook';
import { itemId } from '@/cars/owned/ownedItems';
import {
  MARKET_LOCK,
  MARKET_RULES,
  type MarketBuyerPrice,
  type MarketItem,
  THE_CAR,
} from '@/economy/market/marketRecords';
import type { Account } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { ownedForGood } from '../../garage/levelCars';
import { lookSwitchesOf } from '../../garage/lookRights';
import { defineReasons, refuse } from '../../http/reasons';
import { CATALOGUE, type CatalogueEntry, catalogueEntry, itemHeld } from '../../shop/catalogue';
import { offerById } from '../../shop/offers/dailyOffers';
import { offersBoughtSince } from '../../shop/offers/offerLog';
import { GOLD_PER_GEM } from '../../shop/priceList';
import { SINGLE_CAR } from '../../shop/reducedPrices';
import { TIER_PRICES } from '../../shop/showcases/exclusiveWindow';
import { DAY_MS } from '../../time/calendar';
import { itemsSince } from '../../wallet/items';
import { itemsOfLook } from './lookItems';

const reason = defineReasons(
  {
    'market.car': 'Este carro não pode ser vendido no Mercado.',
    'market.prize': 'Este visual usa um prêmio, e prêmio não se vende. Troque essa peça e tente de novo.',
    'market.locked': 'O que veio do Mercado ou da oferta do dia só pode ser vendido {days} dias depois.',
  },
  MARKET_LOCK,
);

export interface Build {
  model: string;
  /** The collection that the car belongs to. */
  pack: PackKey | 'free';
  /** The car's value; 0 for a free one. */
  car: number;
  items: MarketItem[];
}

const gemsOf = ({ gems, gold = 0 }: CatalogueEntry) => gems ?? Math.ceil(gold / GOLD_PER_GEM);

export const valueOfItem = (gems: number) => Math.round(gems * MARKET_RULES.itemShare);
export const payoutOf = (price: number) => Math.round(price * MARKET_RULES.payout);

/** What the shop sells it as: itself, or the cheapest pack that holds it. */
function soldAs(item: string): CatalogueEntry | undefined {
  const packs = CATALOGUE.filter(({ includes }) => includes?.includes(item));
  return catalogueEntry(item) ?? packs.sort((a, b) => gemsOf(a) - gemsOf(b))[0];
}

/** Null for a car that everybody has. */
function carItem(model: string): string | null {
  if (HAND_MADE_IDS.includes(model)) return null;
  return itemId(exclusiveVariant(model) ? 'x' : 'car', model);
}

function valueOfCar(model: string): number {
  const tier = exclusiveTier(model);
  if (tier) return TIER_PRICES[tier].gems;
  return packOf(model) ? SINGLE_CAR.gems : 0;
}

/** Throws the refusal for what nobody can buy. */
export function buildOf(backEnd: BackEnd, look: CarLook): Build {
  const { model } = look;
  if (carItem(model) && valueOfCar(model) === 0) throw refuse(reason('market.car'));
  const entries = itemsOfLook(look, lookSwitchesOf(backEnd)).map((item) => {
    const entry = soldAs(item);
    if (!entry) throw refuse(reason('market.prize'));
    return entry;
  });
  const items = [...new Set(entries)].map((entry) => {
    const coins = gemsOf(entry);
    return { item: entry.id, name: entry.name, coins, value: valueOfItem(coins) };
  });
  return { model, pack: packOf(model) ?? 'free', car: valueOfCar(model), items };
}

export function priceOf({ car, items }: Pick<Build, 'car' | 'items'>): number {
  return items.reduce((sum, { value }) => sum + value, car);
}

/** What somebody who owns these items would get, and pay. */
export function priceFor({ model, car, items }: Build, owned: readonly string[]): MarketBuyerPrice {
  const itsItem = carItem(model);
  const forBuyer = {
    car: { value: car, owned: itsItem === null || itemHeld(itsItem, owned) },
    items: items.map((item) => ({ ...item, owned: itemHeld(item.item, owned) })),
  };
  const missing = { car: forBuyer.car.owned ? 0 : car, items: forBuyer.items.filter((item) => !item.owned) };
  const price = priceOf(missing);
  return { ...forBuyer, price, full: priceOf({ car, items }), payout: payoutOf(price) };
}

/** The items that a buyer is given. */
export function missingItems({ model }: Build, { car, items }: MarketBuyerPrice): { item: string; name: string }[] {
  const itsItem = carItem(model);
  const fresh = items.filter(({ owned }) => !owned);
  return itsItem && !car.owned ? [{ item: itsItem, name: CAR_SPECS[model].name }, ...fresh] : fresh;
}

/** What comes out of the market or an offer of the day, also by choice, does not go straight into the market. */
function lockedItems(backEnd: BackEnd, accountId: number): string[] {
  const since = backEnd.clock.now() - MARKET_LOCK.days * DAY_MS;
  const offered = offersBoughtSince(backEnd, accountId, since)
    .flatMap((id) => offerById(id)?.items ?? [])
    .map(({ id }) => id);
  const isLocked = ({ item, why }: { item: string; why: string }) =>
    /^(?:market|pick):/.test(why) || (why.startsWith('pay:') && offered.includes(item));
  return itemsSince(backEnd, accountId, since)
    .filter(isLocked)
    .map(({ item }) => item);
}

/** The names of what the seller does not own for good. Throws the refusal when a part may not be sold yet. */
export function lackingNames(backEnd: BackEnd, account: Account, build: Build): string[] {
  const owned = ownedForGood(backEnd, account);
  const { car, items, price } = priceFor(build, owned);
  const lacksCar = !car.owned || owned.includes(itemId('pl', build.model));
  const lacking = [...(lacksCar ? [THE_CAR] : []), ...items.filter((item) => !item.owned).map(({ name }) => name)];

  const locked = lockedItems(backEnd, account.id);
  const tradable = owned.filter((item) => !locked.includes(item));
  if (priceFor(build, tradable).price > price) throw refuse(reason('market.locked'));
  return lacking;
}
