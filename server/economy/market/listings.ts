// The tables of listings and their sales, and the end of a listing.
import type { CarLook } from '@/cars/look/carLook';
import type { ListingStatus } from '@/economy/market/marketRecords';
import type { BackEnd } from '../../BackEnd';
import type { Closing } from '../../time/closings';
import { ownedItems } from '../../wallet/items';
import { earn } from '../../wallet/ledger';
import { type Build, priceFor } from './builds';

/** Of a list, the newest. */
export const MOST_SHOWN = 60;

export interface Listing {
  id: number;
  accountId: number;
  /** The device on which it was made. */
  dev: string;
  name: string;
  look: CarLook;
  build: Build;
  price: number;
  fee: number;
  at: number;
  exp: number;
  status: ListingStatus;
}

interface Sale {
  listingId: number;
  /** The buyer. */
  accountId: number;
  price: number;
  payout: number;
}

export function addListing({ store, clock }: BackEnd, listing: Omit<Listing, 'id' | 'at' | 'status'>): number {
  return store.insert('listings', { ...listing, at: clock.now() });
}

export function listingById({ store }: BackEnd, id: number): Listing | undefined {
  return store.get<Listing>`SELECT * FROM listings WHERE id = ${id}`;
}

/** Those on sale first, and of them the newest. */
export function listingsOf({ store }: BackEnd, accountId: number): Listing[] {
  return store.all<Listing>`
    SELECT * FROM listings WHERE account_id = ${accountId} ORDER BY status = 'active' DESC, id DESC LIMIT ${MOST_SHOWN}`;
}

interface Wish {
  pack: 'all' | Build['pack'];
  sort: 'new' | 'cheap' | 'expensive';
  sellerId: number | null;
}

/** Of equal prices, the newest first. The index tells which, so only those are read that are shown. */
export function listingsOnSale(backEnd: BackEnd, { pack, sort, sellerId }: Wish): Listing[] {
  const ids = backEnd.store.column<number>`
    SELECT id FROM listings INDEXED BY listings_on_sale
    WHERE status = 'active' AND exp > ${backEnd.clock.now()} AND (${pack} = 'all' OR build ->> 'pack' = ${pack})
      AND account_id = COALESCE(${sellerId}, account_id)
    ORDER BY CASE ${sort} WHEN 'cheap' THEN price WHEN 'expensive' THEN -price END, id DESC LIMIT ${MOST_SHOWN}`;
  return ids.flatMap((id) => listingById(backEnd, id) ?? []);
}

export function activeCount({ store }: BackEnd, accountId: number): number {
  return store.count`SELECT COUNT(*) FROM listings WHERE account_id = ${accountId} AND status = 'active'`;
}

/** Answers the sale's id. */
export function addSale({ store, clock }: BackEnd, sale: Sale): number {
  return store.insert('market_sales', { ...sale, payer: sale.accountId, at: clock.now() });
}

/** The sales to an account, which may be gone, the latest first; `build` is the listing's name. */
export function boughtSince({ store }: BackEnd, payer: number, since: number) {
  return store.all<{ id: number; sellerId: number; build: string }>`
    SELECT market_sales.id, listings.account_id AS seller_id, name AS build
    FROM market_sales JOIN listings ON listings.id = listing_id
    WHERE payer = ${payer} AND market_sales.at >= ${since} ORDER BY market_sales.id DESC`;
}

export function lowerPayout({ store }: BackEnd, saleId: number, gems: number): void {
  store.run`UPDATE market_sales SET payout = payout - ${gems} WHERE id = ${saleId}`;
}

export function salesOf({ store }: BackEnd, listingId: number): number {
  return store.count`SELECT COUNT(*) FROM market_sales WHERE listing_id = ${listingId}`;
}

/** Of all the seller's listings. */
export function salesTotal({ store }: BackEnd, sellerId: number): { sold: number; earned: number } {
  const total = store.get<{ sold: number; earned: number | null }>`
    SELECT COUNT(*) AS sold, SUM(payout) AS earned FROM market_sales
    WHERE listing_id IN (SELECT id FROM listings WHERE account_id = ${sellerId})`;
  return { sold: total?.sold ?? 0, earned: total?.earned ?? 0 };
}

/** Ends an active listing, whatever the reason. The fee of one that sold nothing goes back. */
export function endListing(backEnd: BackEnd, id: number, unsold: 'expired' | 'removed'): void {
  const listing = listingById(backEnd, id);
  if (listing?.status !== 'active') return;
  const hasSold = salesOf(backEnd, id) > 0;
  backEnd.store.update('listings', id, { status: hasSold && unsold === 'expired' ? 'sold' : unsold });
  if (hasSold) return;
  earn(backEnd, listing.accountId, 'gems', listing.fee, `listing:${id}`);
  forgetUnsold(backEnd, listing.accountId);
}

/** Putting a car up and taking it down costs nothing, so only as many stay as the player is shown. */
function forgetUnsold({ store }: BackEnd, accountId: number): void {
  store.keepNewest(MOST_SHOWN)`
    DELETE FROM listings
    WHERE account_id = ${accountId} AND status <> 'active' AND id NOT IN (SELECT listing_id FROM market_sales)`;
}

/** After something has been taken back: nobody sells what they do not have any more. */
export function endListingsOfLost(backEnd: BackEnd, accountId: number): void {
  const owned = ownedItems(backEnd, accountId);
  for (const { id, build } of listingsOf(backEnd, accountId)) {
    const { car, items } = priceFor(build, owned);
    if (!car.owned || items.some((item) => !item.owned)) endListing(backEnd, id, 'removed');
  }
}

/** Its periods are listings. */
export const listingEnds: Closing = {
  what: 'listing',
  due: ({ store }, now) =>
    store.column<number>`SELECT id FROM listings WHERE status = 'active' AND exp <= ${now} ORDER BY id`.map(String),
  close: (backEnd, id) => endListing(backEnd, Number(id), 'expired'),
};
