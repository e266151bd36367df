/** What of the shop may be given to a friend. */
import type { ShopEntry } from '@/shop/catalogue/shopEntry';

const KINDS: readonly ShopEntry['kind'][] = [
  'item',
  'pack',
  'cars',
  'trails',
  'plate',
  'rims',
  'rim',
  'parts',
  'part',
  'kit',
  'vip',
  'pass',
  'laser',
];

/** Gifts are paid with gems. */
export function giftable({ kind, gems = 0 }: Pick<ShopEntry, 'kind' | 'gems'>): boolean {
  return KINDS.includes(kind) && gems > 0;
}
