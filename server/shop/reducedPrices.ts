// What costs less for a while, the same for everybody: the day's deals, the window that turns every three days, and
// what an event has on offer.
import { BEHIND_UTC_MS, brasiliaDay, endOfDay } from '@/base/brasilia';
import { keysOf } from '@/base/fields';
import { fnv1a } from '@/base/hashes';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { CAR_PACKS, PACK_MODELS } from '@/cars/catalogue/modelIds';
import { itemId } from '@/cars/owned/ownedItems';
import type { PersoState, ReducedPrice, ShopDeal, ShopEntry, ShopKind } from '@/shop/catalogue/shopEntry';
import { EVENT_OFF_PERCENT, EVENTS, isRunning } from '../progress/events/eventList';
import { sameForAll } from '../store/sameForAll';
import { DAY_MS } from '../time/calendar';
import { type CatalogueEntry, entriesOnSale } from './catalogue';

const DEALS = { items: 3, off: 30 } as const;
const WINDOW = { items: 6, off: 20, days: 3 } as const;
export const SINGLE_CAR = { gems: 70, gold: 1400 } as const;
/** Single pieces only: a pack is cheap already. */
const REDUCIBLE: readonly ShopKind[] = [
  'item',
  'rim',
  'part',
  'trail',
  'laser',
  'nitro',
  'ecu',
  'filtro',
  'turbo',
  'fogo',
];

/** Single cars are sold on the day of their deal, and otherwise with their pack. */
export const SINGLE_CARS: readonly CatalogueEntry[] = keysOf(PACK_MODELS).flatMap((pack) =>
  PACK_MODELS[pack].map((model) => ({
    id: itemId('car', model),
    kind: 'car' as const,
    name: CAR_SPECS[model].name,
    model,
    pack: CAR_PACKS[pack].item,
    packName: CAR_PACKS[pack].name,
    ...SINGLE_CAR,
  })),
);

/** The order follows from the text alone, so a restart changes nothing. */
export function drawn<Entry extends { id: string }>(entries: readonly Entry[], count: number, seed: string): Entry[] {
  const places = new Map(entries.map((entry) => [entry, fnv1a(`${seed} ${entry.id}`)]));
  return [...entries].sort((a, b) => (places.get(a) ?? 0) - (places.get(b) ?? 0)).slice(0, count);
}

function reduced({ gold, gems }: ShopEntry, off: number): ReducedPrice {
  const less = (price: number) => Math.max(1, Math.round(price * (1 - off / 100)));
  return {
    ...(gold && { gold: less(gold), wasGold: gold }),
    ...(gems && { gems: less(gems), wasGems: gems }),
  };
}

export interface ShopPrices {
  /** At the prices of this moment. */
  catalog: readonly CatalogueEntry[];
  deals: readonly ShopDeal[];
  dealItems: readonly CatalogueEntry[];
  /** Of the event that runs. */
  atEvent: readonly (ReducedPrice & { id: string; name: string })[];
  window: PersoState['vitrine'];
}

export const pricesNow = sameForAll((backEnd): ShopPrices => {
  const now = backEnd.clock.now();
  const day = brasiliaDay(now);
  const turn = Math.floor((now - BEHIND_UTC_MS) / DAY_MS / WINDOW.days);
  const entries = entriesOnSale(backEnd);
  const { onOffer = [] } = EVENTS.find((event) => isRunning(event, now)) ?? {};
  const isOnOffer = ({ id }: ShopEntry) => onOffer.includes(id);
  const candidates = entries.filter((entry) => REDUCIBLE.includes(entry.kind) && !entry.basic && !isOnOffer(entry));

  const inWindow = drawn(candidates, WINDOW.items, `corvena-vitrine-${turn}`);
  const others = candidates.filter((entry) => !inWindow.includes(entry));
  const cars = drawn(SINGLE_CARS, 1, `corvena-carro-${day}`);
  const ends = endOfDay(day);
  const deals = [...drawn(others, DEALS.items, `corvena-ofertas-${day}`), ...cars].map((entry) => ({
    id: entry.id,
    off: DEALS.off,
    ends,
    ...reduced(entry, DEALS.off),
  }));
  const items = inWindow.map((entry) => ({ id: entry.id, name: entry.name, ...reduced(entry, WINDOW.off) }));

  const atEvent = entries
    .filter(isOnOffer)
    .map((entry) => ({ id: entry.id, name: entry.name, ...reduced(entry, EVENT_OFF_PERCENT) }));

  const reductions = new Map([...deals, ...items, ...atEvent].map(({ id, gold, gems }) => [id, { gold, gems }]));
  const priced = (entry: CatalogueEntry) => ({ ...entry, ...reductions.get(entry.id) });
  return {
    catalog: entries.map(priced),
    deals,
    dealItems: cars.map(priced),
    atEvent,
    window: { items, off: WINDOW.off, ends: (turn + 1) * WINDOW.days * DAY_MS + BEHIND_UTC_MS, days: WINDOW.days },
  };
});
