// What a bought entry gives. The same goods come for gold, for gems and for real money.
import { keysOf } from '@/base/fields';
import { EXCLUSIVE_CARS, type ExclusiveTier, exclusiveTier, isRankedOrPass } from '@/cars/catalogue/exclusiveCars';
import { CAR_PACKS } from '@/cars/catalogue/modelIds';
import type { LookSet } from '@/cars/cosmetics/lookSets';
import { itemId } from '@/cars/owned/ownedItems';
import { OWNED_MAX } from '@/shop/catalogue/shopEntry';
import type { BackEnd } from '../BackEnd';
import { LEVEL_CARS } from '../garage/levelCars';
import { addClassicLevels } from '../progress/pass/classicPass';
import { ownedItems } from '../wallet/items';
import type { Why } from '../wallet/ledger';
import { grant } from '../wallet/rewards';
import { type CatalogueEntry, catalogueEntry, itemHeld, unpacked } from './catalogue';
import { addPicks, type Pick, picksOf } from './offers/picks';

export interface Goods {
  items: string[];
  gems: number;
  vipDays: number;
  picks: Partial<Record<Pick, number>>;
}

const NOTHING: Goods = { items: [], gems: 0, vipDays: 0, picks: {} };

/** The exclusive cars that the shop sells; the others are prizes. */
export const EXCLUSIVES_FOR_SALE = EXCLUSIVE_CARS.filter(({ id }) => !isRankedOrPass(id)).map(({ id }) => id);

/** How many cars or packs somebody could still choose. */
export function picksThatRemain(owned: readonly string[], what: Pick): number {
  if (what !== 'pack') return missingExclusives(owned, what).length;
  return keysOf(CAR_PACKS).filter((pack) => !itemHeld(CAR_PACKS[pack].item, owned)).length;
}

export function missingExclusives(owned: readonly string[], tier: ExclusiveTier): string[] {
  return EXCLUSIVES_FOR_SALE.filter((car) => exclusiveTier(car) === tier && !owned.includes(itemId('x', car)));
}

/** What the account has, or has nothing left to choose from, turns into gems. */
function bundleGoods(backEnd: BackEnd, accountId: number, entry: CatalogueEntry): Goods {
  const owned = ownedItems(backEnd, accountId);
  const wanted = [...(entry.bundleItems ?? []), ...(entry.items ?? []).map(({ id }) => id)];
  const fresh = wanted.filter((item) => !itemHeld(item, owned));
  const held = wanted.filter((item) => !fresh.includes(item));
  let worth = held.reduce((sum, item) => sum + (catalogueEntry(item)?.gems ?? 0), 0);

  const picks: Goods['picks'] = {};
  const waiting = picksOf(backEnd, accountId);
  const give = (what: Pick, count: number) => {
    const usable = Math.min(count, Math.max(0, picksThatRemain(owned, what) - (waiting[what] ?? 0)));
    if (usable > 0) picks[what] = usable;
    if (usable < count) worth += OWNED_MAX;
  };
  if (entry.bundleExclPick) give(entry.bundleExclPick, entry.bundleExclPicks ?? 1);
  if (entry.bundlePackPick) give('pack', 1);

  return {
    // The packs that are sold once are owned by their own id too.
    items: [
      ...(entry.od ? [] : [entry.id]),
      ...fresh,
      ...(entry.bundleFreeCars ? LEVEL_CARS.map((model) => itemId('car', model)) : []),
    ],
    gems: (entry.bundleGems ?? 0) + Math.min(worth, entry.bundleOwnedMax ?? OWNED_MAX),
    vipDays: entry.vipDays ?? 0,
    picks,
  };
}

function goodsOf(backEnd: BackEnd, accountId: number, entry: CatalogueEntry): Goods {
  if (entry.kind === 'bundle') return bundleGoods(backEnd, accountId, entry);
  if (entry.kind === 'passlv') return NOTHING;
  if (entry.kind === 'vip') return { items: [], gems: 0, vipDays: entry.days ?? 0, picks: {} };
  return { items: unpacked(entry.id), gems: 0, vipDays: 0, picks: {} };
}

/**
 * Answers the goods, and the collections that they have completed.
 * @param why also finds the items again, when a payment is given back
 */
export function giveGoods(
  backEnd: BackEnd,
  accountId: number,
  entry: CatalogueEntry,
  why: Why,
): Goods & { collections: LookSet[] } {
  if (entry.levels) addClassicLevels(backEnd, accountId, entry.levels);
  const goods = goodsOf(backEnd, accountId, entry);
  const collections = grant(backEnd, accountId, goods, why);
  for (const what of keysOf(goods.picks)) addPicks(backEnd, accountId, what, goods.picks[what] ?? 0);
  return { ...goods, collections };
}
