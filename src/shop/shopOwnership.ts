/** What the player has bought for good. Lent items count as not owned, so that they stay for sale. */
import { HOUR_MS } from '@/base/durations';
import { TRAILS } from '@/cars/cosmetics/trails';
import { carOwned } from '@/cars/owned/carOwnership';
import { ownedRealOf } from '@/cars/owned/itemLoans';
import { itemOwned, type OwnedList, rimOwned } from '@/cars/owned/ownedItems';
import { rightsOf } from '@/cars/owned/pageLooks';
import { partItemOwned } from '@/cars/parts/partSlots';
import { walletAmount } from '@/economy/currency';
import type { ShopEntry } from './catalogue/shopEntry';
import type { ShopUi } from './ShopUi';

type Catalog = readonly ShopEntry[];

/** A pack may hold packs, but not without end. */
const DEEPEST = 3;
/** A purchase of VIP moves its end by days; anything less is the clocks' difference. */
const VIP_MOVED_MS = HOUR_MS;

/** By itself, through a pack, or as a pack whose every piece is owned. The server sells nothing twice by the same rule. */
export function has(id: string, list: OwnedList, catalog: Catalog, depth = 0): boolean {
  if (list.includes(id)) return true;
  const [kind, rest] = id.split(':');
  if (kind === 'rim') return rimOwned(rest, false, list);
  if (catalog.some((pack) => pack.includes?.includes(id) && list.includes(pack.id))) return true;
  const includes = catalog.find((entry) => entry.id === id)?.includes;
  if (includes && depth < DEEPEST) return includes.every((piece) => has(piece, list, catalog, depth + 1));
  return partItemOwned(id, false, list);
}

export function entryOwned(entry: ShopEntry, list: OwnedList, catalog: Catalog): boolean {
  const { id, kind, model } = entry;
  switch (kind) {
    case 'vip':
    case 'coins':
      return false;
    case 'excl':
    case 'rainbow':
    case 'bundle':
    case 'perk':
      return list.includes(id);
    case 'car':
      return model !== undefined && carOwned(model, rightsOf(false, list));
    case 'trails':
      return list.includes(id) || TRAILS.every((trail) => list.includes(`trail:${trail.id}`));
    case 'pack':
      return catalog.filter((item) => item.kind === 'item').every((item) => itemOwned(item.id, false, list));
    default:
      return has(id, list, catalog);
  }
}

export function owned({ account: { user }, stock }: Pick<ShopUi, 'account' | 'stock'>, entry: ShopEntry): boolean {
  return user !== null && entryOwned(entry, ownedRealOf(user), stock.catalog);
}

/** Whether the payment that is awaited has arrived, judged by the account alone. */
export function justUnlocked(shop: ShopUi, entry: ShopEntry): boolean {
  const { user } = shop.account;
  if (!user || !shop.before) return false;
  if (entry.kind === 'coins') return walletAmount(user, 'gems') - shop.before.gems >= (entry.amount ?? 1);
  if (entry.kind === 'vip') return user.vipUntil > shop.before.vipUntil + VIP_MOVED_MS;
  return owned(shop, entry);
}
