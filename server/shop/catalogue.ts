// Everything that is sold for gold or gems, with its price. The client only shows these prices; it never names one.

import { UI_COLOUR_PACK, UI_COLOURS } from '@/settings/colours/uiColourTable';
import type { BackEnd } from '../BackEnd';
import { launchSwitches } from '../status/switches';
import { LOOK_ITEMS } from './priceList';

export interface ShopEntry {
  /** Also the item that the buyer owns afterwards. */
  id: string;
  kind: string;
  name: string;
  desc?: string;
  /** An entry is sold only for the currencies that it has a price in. */
  gold?: number;
  gems?: number;
  /** Whoever owns this entry has these too. */
  includes?: readonly string[];
  /** The buyer is given what it includes, piece by piece: the rules of looks do not know the pack. */
  unpacks?: boolean;
  /** One of the parts that used to be free. */
  basic?: boolean;
  /** The launch switches without which it is not on sale. */
  needs?: readonly string[];
}

const SINGLE_UI_COLOURS = UI_COLOURS.flatMap(({ item, name, gems }) => (item ? [{ id: item, name, gems }] : []));
const ALL_UI_COLOURS = {
  id: UI_COLOUR_PACK.item,
  name: 'Todas as cores',
  gems: UI_COLOUR_PACK.gems,
  includes: SINGLE_UI_COLOURS.map(({ id }) => id),
};

export const CATALOGUE: readonly ShopEntry[] = [
  ...[...SINGLE_UI_COLOURS, ALL_UI_COLOURS].map((entry) => ({ ...entry, kind: 'perso', needs: ['perso2'] })),
  ...LOOK_ITEMS,
];

export function catalogueEntry(item: string): ShopEntry | undefined {
  return CATALOGUE.find(({ id }) => id === item);
}

export function isOnSale(backEnd: BackEnd, entry: ShopEntry): boolean {
  return switchedOn(launchSwitches(backEnd), entry);
}

export function entriesOnSale(backEnd: BackEnd): ShopEntry[] {
  const switches = launchSwitches(backEnd);
  return CATALOGUE.filter((entry) => switchedOn(switches, entry));
}

function switchedOn(switches: ReturnType<typeof launchSwitches>, { needs = [] }: ShopEntry): boolean {
  return needs.every((name) => switches[name] === true);
}

/** By itself, through a pack, or as a pack whose every piece has been bought. */
export function entryOwned({ id, includes }: ShopEntry, owned: readonly string[]): boolean {
  const has = (item: string) =>
    owned.includes(item) || CATALOGUE.some((pack) => pack.includes?.includes(item) && owned.includes(pack.id));
  return has(id) || (includes?.every(has) ?? false);
}
