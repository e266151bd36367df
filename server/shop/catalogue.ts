// Everything that is sold for gold or gems, with its price. The client only shows these prices; it never names one.

import { UI_COLOUR_PACK, UI_COLOURS } from '@/settings/colours/uiColourTable';
import type { BackEnd } from '../BackEnd';
import { switchOn } from '../status/switches';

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
  /** The launch switch without which it is not on sale. */
  needs?: string;
}

const SINGLE_UI_COLOURS = UI_COLOURS.flatMap(({ item, name, gems }) => (item ? [{ id: item, name, gems }] : []));
const ALL_UI_COLOURS = {
  id: UI_COLOUR_PACK.item,
  name: 'Todas as cores',
  gems: UI_COLOUR_PACK.gems,
  includes: SINGLE_UI_COLOURS.map(({ id }) => id),
};

export const CATALOGUE: readonly ShopEntry[] = [
  ...[...SINGLE_UI_COLOURS, ALL_UI_COLOURS].map((entry) => ({ ...entry, kind: 'perso', needs: 'perso2' })),
];

export function isOnSale(backEnd: BackEnd, { needs }: ShopEntry): boolean {
  return !needs || switchOn(backEnd, needs);
}

/** By itself, through a pack, or as a pack whose every piece has been bought. */
export function entryOwned({ id, includes }: ShopEntry, owned: readonly string[]): boolean {
  const has = (item: string) =>
    owned.includes(item) || CATALOGUE.some((pack) => pack.includes?.includes(item) && owned.includes(pack.id));
  return has(id) || (includes?.every(has) ?? false);
}
