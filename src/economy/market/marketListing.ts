/** A listing as it comes from the server, made sound: its look may be of another version of the game. */
import { sanitizeLook } from '@/cars/look/sanitizeLook';
import { lookSwitches } from '@/cars/owned/lookSwitches';
import type { MarketBuyerPrice, MarketListing } from './marketRecords';

export function readListing(listing: MarketListing): MarketListing {
  return { ...listing, look: sanitizeLook(listing.look, lookSwitches()) };
}

/** Without a word of the server on this player's price, it is the full one. */
export function buyerPriceOf({ forMe, car, items, price }: MarketListing): MarketBuyerPrice {
  if (forMe) return forMe;
  const unowned = items.map((item) => {
    const known = typeof item === 'string' ? { item: '', name: item, coins: 0, value: 0 } : item;
    return { ...known, owned: false };
  });
  return { car: { value: car, owned: car === 0 }, items: unowned, price, full: price, payout: 0 };
}
