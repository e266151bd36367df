// The app stores' products and what each stands for. A store knows fixed products only, so the offers of the day share
// one for each price.
import { keysOf } from '@/base/fields';
import type { StoreOfferProduct, StoreProduct } from '@/shop/catalogue/paymentRecords';
import type { BackEnd } from '../../BackEnd';
import { sameSecret, sha256, signingKey } from '../../secrets';
import { owns } from '../../wallet/items';
import { CLUB_ITEM } from '../club/clubs';
import { GEMS_FOR_SALE, NO_ADS_ITEM, oncePacks } from '../moneyList';
import { OFFER_TIERS } from '../offers/dailyOffers';

export type StoreName = 'apple' | 'play';

/** Stands for whichever offer of that price the player has reserved. */
const TIER_ITEM = 'odf:';
const SUBSCRIPTION = 'clube:mes';
const TOKEN_DIGITS = 24;

/** The game knows it by this name, and never uses it up. */
const NO_ADS_PRODUCT = 'sem_anuncios';

function productId(store: StoreName, item: string): string {
  if (item === NO_ADS_ITEM) return NO_ADS_PRODUCT;
  return store === 'apple' ? `corvena.${item.replace(/\W/g, '.')}` : item.replace(/\W/g, '_');
}

/** The iPhone app has no ads to take away. */
function oncePacksOf(backEnd: BackEnd, store: StoreName) {
  return oncePacks(backEnd).filter(({ noAds }) => store === 'play' || !noAds);
}

export const clubProduct = (store: StoreName) => productId(store, SUBSCRIPTION);
export const clubPassProduct = () => productId('play', CLUB_ITEM.id);

export function gemProducts(store: StoreName): StoreProduct[] {
  return GEMS_FOR_SALE.map(({ id, amount = 0 }) => ({ id: productId(store, id), item: id, amount }));
}

export function offerProducts(backEnd: BackEnd, store: StoreName, accountId?: number): StoreOfferProduct[] {
  const packs = oncePacksOf(backEnd, store).map(({ id }) => {
    return { item: id, owned: !!accountId && owns(backEnd, accountId, id) };
  });
  const tiers = keysOf(OFFER_TIERS).map((tier) => ({ item: TIER_ITEM + tier, owned: false }));
  return [...packs, ...tiers].map((offer) => ({ id: productId(store, offer.item), ...offer }));
}

/** What a store's product stands for, and its price in reais. */
export function storeItem(backEnd: BackEnd, store: StoreName, product: string): { item: string; price: number } | null {
  const forSale = [
    ...[...GEMS_FOR_SALE, ...oncePacksOf(backEnd, store), CLUB_ITEM].map(({ id, price = 0 }) => ({ item: id, price })),
    ...keysOf(OFFER_TIERS).map((tier) => ({ item: TIER_ITEM + tier, price: OFFER_TIERS[tier] })),
  ];
  if (product === clubProduct(store)) return { item: CLUB_ITEM.id, price: CLUB_ITEM.price ?? 0 };
  return forSale.find(({ item }) => productId(store, item) === product) ?? null;
}

export function tierOfItem(item: string): string | null {
  return item.startsWith(TIER_ITEM) ? item.slice(TIER_ITEM.length) : null;
}

const markOf = (backEnd: BackEnd, accountId: number) =>
  sha256(signingKey(backEnd, 'store-accounts') + accountId).slice(0, TOKEN_DIGITS);

/** Goes into the store's receipt, and says there whose purchase it was. */
export function storeToken(backEnd: BackEnd, accountId: number): string {
  return `${accountId}-${markOf(backEnd, accountId)}`;
}

export function buyerOfToken(backEnd: BackEnd, token: string): number | null {
  const [id, mark = ''] = token.split('-');
  return sameSecret(mark, markOf(backEnd, Number(id))) ? Number(id) : null;
}
