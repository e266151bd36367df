/**
 * What the server sells and for how much, as it last said. The prices are only shown: the server charges its own, and
 * refuses a purchase that names another.
 */
import type { AccountClient } from '@/account/AccountClient';
import { request } from '@/account/client/session';
import { brasiliaDay } from '@/base/brasilia';
import { Listeners } from '@/base/collections/Listeners';
import { serverNow } from '@/base/serverClock';
import type { ShopEntry } from '@/shop/catalogue/shopEntry';
import { KNOWN_GEMS } from './knownPrices';

let catalogue: readonly ShopEntry[] = [];
/** The day whose prices these are: other deals begin at midnight. */
let day = '';
const arrivals = new Listeners();

/** Whatever shows prices is painted anew when others have come. */
export function onPrices(listener: () => void): void {
  arrivals.add(listener);
}

/** When the server does not answer, the earlier prices stand. */
export async function loadPrices(account: AccountClient): Promise<void> {
  const today = brasiliaDay(serverNow());
  const reply = await request(account, 'GET /api/shop');
  if (!reply.ok || !Array.isArray(reply.catalog)) return;
  catalogue = reply.catalog;
  day = today;
  arrivals.tell();
}

/** Asks the server only when the prices on hand are of another day. */
export async function pricesOfToday(account: AccountClient): Promise<readonly ShopEntry[]> {
  if (day !== brasiliaDay(serverNow())) await loadPrices(account);
  return catalogue;
}

export function allPrices(): readonly ShopEntry[] {
  return catalogue;
}

export function priceOf(item: string): ShopEntry | undefined {
  return catalogue.find(({ id }) => id === item);
}

/** Also before the shop has answered, for items whose price is known without it. */
export function gemsFor(item: string): number {
  return priceOf(item)?.gems || KNOWN_GEMS[item];
}
