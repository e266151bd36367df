// The collections: sets of items, what is missing of each for an account, and the colour for whoever has them all.
import { LOOK_SETS, type LookSet } from '@/cars/cosmetics/lookSets';
import type { CollectionItem, PersoState, ShopCollection } from '@/shop/catalogue/shopEntry';
import type { BackEnd } from '../../BackEnd';
import { switchOn } from '../../status/switches';
import { giveItem, ownedItems } from '../../wallet/items';
import { catalogueEntry, itemHeld } from '../catalogue';
import { pricesNow, type ShopPrices } from '../reducedPrices';

/** In per cent, for buying all that is missing at once. */
const PACK_OFF = 20;
/** A skin is of no use without the camera that it is for, which is dearer than a collection's pack would suggest. */
const GAPCAM = { item: 'acc:gapcam', skins: 'gct:' } as const;
/** The last missing item is bought like any other. */
const SMALLEST_PACK = 2;

/** Whether buying what is missing brings it. */
export function isInPack({ own, gems, need }: CollectionItem): boolean {
  return !own && gems > 0 && !need;
}

function collectionOf({ catalog }: ShopPrices, set: LookSet, owned: readonly string[]): ShopCollection {
  const items = set.items.map((id): CollectionItem => {
    const entry = catalog.find((each) => each.id === id) ?? catalogueEntry(id);
    const own = itemHeld(id, owned);
    const need = id.startsWith(GAPCAM.skins) && !own && !owned.includes(GAPCAM.item) ? { need: GAPCAM.item } : {};
    return { id, name: entry?.name ?? id, own, gems: entry?.gems ?? 0, ...need };
  });
  const missing = items.filter(isInPack);
  const was = missing.reduce((sum, { gems }) => sum + gems, 0);
  const pack = { n: missing.length, gems: Math.round(was * (1 - PACK_OFF / 100)), was, off: PACK_OFF };
  return {
    id: set.id,
    name: set.name,
    desc: set.description,
    have: items.filter(({ own }) => own).length,
    total: items.length,
    done: owned.includes(set.bonus),
    bonus: set.bonus,
    items,
    ...(missing.length >= SMALLEST_PACK && { pack }),
  };
}

/** Null while the theme lines are switched off. */
export function persoState(backEnd: BackEnd, accountId?: number, prices = pricesNow(backEnd)): PersoState | null {
  if (!switchOn(backEnd, 'perso2') || !switchOn(backEnd, 'perso2Temas')) return null;
  const owned = accountId ? ownedItems(backEnd, accountId) : [];
  return {
    packOff: PACK_OFF,
    colecoes: LOOK_SETS.map((set) => collectionOf(prices, set, owned)),
    vitrine: prices.window,
  };
}

/** Gives the bonus of every collection that has become whole, and answers them. */
export function completeCollections(backEnd: BackEnd, accountId: number): LookSet[] {
  const owned = ownedItems(backEnd, accountId);
  const whole = LOOK_SETS.filter(
    ({ items, bonus }) => !owned.includes(bonus) && items.every((id) => itemHeld(id, owned)),
  );
  for (const { id, bonus } of whole) giveItem(backEnd, accountId, bonus, `collection:${id}`);
  return whole;
}
