// Everything that is sold, with its price. The client only shows these prices; it never names one.
import { UI_COLOUR_PACK, UI_COLOURS } from '@/account/uiColours/uiColourTable';
import type { LaunchSwitch } from '@/base/launchTable';
import { CAR_PACKS, packOf } from '@/cars/catalogue/modelIds';
import type { ShopEntry } from '@/shop/catalogue/shopEntry';
import type { BackEnd } from '../BackEnd';
import { PASS_FOR_SALE } from '../progress/pass/classicTracks';
import { launchSwitches } from '../status/switches';
import { sameForAll } from '../store/sameForAll';
import { GEMS_FOR_SALE, oncePacks, VIP_FOR_SALE } from './moneyList';
import { LOOK_ITEMS } from './priceList';

export interface CatalogueEntry extends ShopEntry {
  /** The buyer is given what it includes, piece by piece: the rules of looks do not know the pack. */
  unpacks?: boolean;
  /** The launch switches without which it is not on sale. */
  needs?: readonly LaunchSwitch[];
  /** Those that end its sale. */
  unless?: readonly LaunchSwitch[];
}

const SINGLE_UI_COLOURS = UI_COLOURS.flatMap(({ item, name, gems }) => (item ? [{ id: item, name, gems }] : []));
const ALL_UI_COLOURS = {
  id: UI_COLOUR_PACK.item,
  name: 'Todas as cores',
  gems: UI_COLOUR_PACK.gems,
  includes: SINGLE_UI_COLOURS.map(({ id }) => id),
};

/** Packs are worth a payment of their own. */
const SOLD_FOR_MONEY: readonly ShopEntry['kind'][] = ['cars', 'pack', 'kit', 'parts', 'rims', 'trails'];
const MONEY = { reaisPerGem: 0.045, least: 4.9 } as const;

function withMoneyPrice(entry: CatalogueEntry): CatalogueEntry {
  if (!SOLD_FOR_MONEY.includes(entry.kind) || !entry.gems) return entry;
  return { ...entry, price: Math.max(MONEY.least, Math.round(entry.gems * MONEY.reaisPerGem) - 0.1) };
}

/** All that is bought with gold or gems, on sale or not. */
export const CATALOGUE: readonly CatalogueEntry[] = [
  ...VIP_FOR_SALE,
  ...PASS_FOR_SALE,
  ...[...SINGLE_UI_COLOURS, ALL_UI_COLOURS].map(
    (entry): CatalogueEntry => ({ ...entry, kind: 'perso', needs: ['perso2'] }),
  ),
  ...LOOK_ITEMS.map(withMoneyPrice),
];

export function catalogueEntry(item: string): CatalogueEntry | undefined {
  return CATALOGUE.find(({ id }) => id === item);
}

/** All that somebody owns who is given the item. */
export function unpacked(item: string): string[] {
  const { unpacks, includes = [] } = catalogueEntry(item) ?? {};
  return unpacks ? [item, ...includes] : [item];
}

/** What gold still buys from the day on that `precosOuroEm` names. */
const ALWAYS_FOR_GOLD: readonly string[] = ['cars', 'car', 'excl', 'basicpart'];

export function soldForGold(backEnd: BackEnd, kind: string): boolean {
  const endsAt = Number(launchSwitches(backEnd).precosOuroEm) || Infinity;
  return ALWAYS_FOR_GOLD.includes(kind) || backEnd.clock.now() < endsAt;
}

/** At their full prices. */
export const entriesOnSale = sameForAll((backEnd): readonly CatalogueEntry[] => {
  const switches = launchSwitches(backEnd);
  const isOn = ({ needs = [], unless = [] }: CatalogueEntry) =>
    needs.every((name) => switches[name] === true) && !unless.some((name) => switches[name] === true);
  const entries = CATALOGUE.filter(isOn).map(({ gold, ...entry }) =>
    gold && soldForGold(backEnd, entry.kind) ? { ...entry, gold } : entry,
  );
  return [...GEMS_FOR_SALE, ...oncePacks(backEnd), ...entries];
});

/** These are used up, and can be bought again. */
const NEVER_OWNED: readonly ShopEntry['kind'][] = ['coins', 'vip', 'passlv'];

function packOfCar(item: string): string | null {
  const pack = item.startsWith('car:') ? packOf(item.slice('car:'.length)) : null;
  return pack && CAR_PACKS[pack].item;
}

/** By itself, through a pack, or as a pack whose every piece has been bought. */
export function entryOwned({ id, kind, includes }: ShopEntry, owned: readonly string[]): boolean {
  if (NEVER_OWNED.includes(kind)) return false;
  const has = (item: string): boolean => {
    const carPack = packOfCar(item);
    return (
      owned.includes(item) ||
      CATALOGUE.some((pack) => pack.includes?.includes(item) && owned.includes(pack.id)) ||
      (carPack !== null && has(carPack))
    );
  };
  return has(id) || (includes?.every(has) ?? false);
}

/** An item that may have no entry of its own. */
export function itemHeld(item: string, owned: readonly string[]): boolean {
  return entryOwned(catalogueEntry(item) ?? { id: item, kind: 'item', name: item }, owned);
}
