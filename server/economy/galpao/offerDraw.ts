// Which six offers a week has: one car, one that is épico or better, and four of any kind. A rarity is a band of shop
// prices, so it says what an item is worth.
import { numbered } from '@/base/numberedText';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { exclusiveTier } from '@/cars/catalogue/exclusiveCars';
import { S2_CAR_IDS } from '@/cars/catalogue/passS2Cars';
import { itemId } from '@/cars/owned/ownedItems';
import { GALPAO_OFFERS, type GalpaoInfo, type GalpaoOffer, type OfferRarity } from '@/economy/galpao/galpaoState';
import type { ShopKind } from '@/shop/catalogue/shopEntry';
import type { BackEnd } from '../../BackEnd';
import { classicPassOpen } from '../../progress/pass/classicPass';
import { entriesOnSale, itemHeld } from '../../shop/catalogue';
import { EXCLUSIVES_FOR_SALE } from '../../shop/goods';
import { SINGLE_CARS } from '../../shop/reducedPrices';
import { TIER_PRICES } from '../../shop/showcases/exclusiveWindow';
import { switchOn } from '../../status/switches';
import { byShare } from '../odds';

/** Those that the game can show with a picture. */
// biome-ignore format: a list of names reads better in rows
const KINDS: readonly ShopKind[] = [
  'item', 'trails', 'trail', 'plate', 'laser', 'rim', 'rims', 'part', 'parts', 'kit', 'pack', 'cars', 'nitro', 'ecu',
  'filtro', 'turbo', 'fogo', 'fogo2', 'tow', 'interior', 'interiorpack',
];
const CAR_KINDS: readonly string[] = ['car', 'excl'];

/** By its price in gems, from the dearest. */
const BANDS = [
  { r: 'mítico', from: 1000 },
  { r: 'lendário', from: 300 },
  { r: 'épico', from: 150 },
  { r: 'raro', from: 50 },
  { r: 'comum', from: 0 },
] as const;
const BAND_TEXTS = {
  dearest: '{n} diamantes ou mais',
  between: 'de {n} a {n2} diamantes',
  cheapest: 'menos de {n} diamantes',
} as const;

interface Slot {
  /** From the commonest rarity. */
  odds: readonly { r: OfferRarity; pct: number }[];
  onlyCars: boolean;
}

const ANY: Slot = {
  odds: [
    { r: 'comum', pct: 56 },
    { r: 'raro', pct: 32 },
    { r: 'épico', pct: 9 },
    { r: 'lendário', pct: 2.5 },
    { r: 'mítico', pct: 0.5 },
  ],
  onlyCars: false,
};
const A_CAR: Slot = {
  odds: [
    { r: 'raro', pct: 82 },
    { r: 'lendário', pct: 15 },
    { r: 'mítico', pct: 3 },
  ],
  onlyCars: true,
};
const HIGH: Slot = {
  odds: [
    { r: 'épico', pct: 78 },
    { r: 'lendário', pct: 19 },
    { r: 'mítico', pct: 3 },
  ],
  onlyCars: false,
};
const SLOTS: readonly Slot[] = [A_CAR, HIGH, ANY, ANY, ANY, ANY];

/** An item as it was laid out, at half its price. */
export type LaidOffer = Omit<GalpaoOffer, 'i' | 'rev'> & { key: string; r: OfferRarity; gems: number };

type Ware = Omit<LaidOffer, 'r'>;

/** The classic pass gave them. Now that it has closed, they turn up here alone. */
const PASS_CARS = S2_CAR_IDS.map((model): Ware => {
  const id = itemId('car', model);
  return { key: id, id, kind: 'car', name: CAR_SPECS[model].name, model, ...TIER_PRICES.gold };
});

const rarityOf = ({ gems }: Ware): OfferRarity => BANDS.find(({ from }) => gems >= from)?.r ?? 'comum';
const isCar = ({ kind = '' }: Ware) => CAR_KINDS.includes(kind);

/** At their full prices. */
function waresOf(backEnd: BackEnd): Ware[] {
  const entries = entriesOnSale(backEnd).filter(({ kind, gems }) => KINDS.includes(kind) && gems);
  const singleCars = SINGLE_CARS.map(({ id, kind, name, model, pack, packName, gems = 0, gold }) => {
    return { key: id, id, kind, name, model, pack, packName, gems, gold };
  });
  const exclusives = EXCLUSIVES_FOR_SALE.flatMap((id) => {
    const tier = exclusiveTier(id);
    // The secret car has to be earned by a collection.
    return tier && tier !== 'secret'
      ? { key: itemId('x', id), id, kind: 'excl', name: CAR_SPECS[id].name, tier, ...TIER_PRICES[tier] }
      : [];
  });
  return [
    ...entries.map(({ id, kind, name, gems = 0, gold }) => ({ key: id, id, kind, name, gems, gold })),
    ...singleCars,
    ...(switchOn(backEnd, 's2') && !classicPassOpen(backEnd) ? PASS_CARS : []),
    ...exclusives,
  ];
}

export function isStillSold(backEnd: BackEnd, key: string): boolean {
  return waresOf(backEnd).some((ware) => ware.key === key);
}

function atHalfPrice({ gems, gold, ...ware }: Ware): Ware {
  const half = (price: number) => Math.ceil((price * (100 - GALPAO_OFFERS.off)) / 100);
  return { ...ware, gems: half(gems), wasGems: gems, ...(gold && { gold: half(gold), wasGold: gold }) };
}

/**
 * @param fraction gives the next random number from 0 to 1: one that the week settles for everybody, or pure chance
 * @param owned what is left out for as long as there is something else
 */
export function drawOffers(backEnd: BackEnd, fraction: () => number, owned: readonly string[] = []): LaidOffer[] {
  const offers: LaidOffer[] = [];
  const wares = waresOf(backEnd);
  for (const slot of SLOTS) {
    const fitting = wares.filter(
      (ware) => (isCar(ware) || !slot.onlyCars) && !offers.some(({ key }) => key === ware.key),
    );
    const group = drawGroup(slot, fitting, fraction(), owned);
    const ware = group[Math.floor(fraction() * group.length)];
    offers.push({ ...atHalfPrice(ware), r: rarityOf(ware) });
  }
  return offers;
}

/** When the player has all of the drawn rarity, the next cheaper one of the slot takes its place. */
function drawGroup({ odds }: Slot, wares: readonly Ware[], fraction: number, owned: readonly string[]): Ware[] {
  const row = byShare(odds, fraction);
  const ofRarity = ({ r }: Slot['odds'][number]) => wares.filter((ware) => rarityOf(ware) === r);
  const groups = odds.slice(0, odds.indexOf(row) + 1).map(ofRarity);
  const fresh = groups.map((group) => group.filter(({ key }) => !itemHeld(key, owned)));
  return fresh.findLast(({ length }) => length > 0) ?? groups[groups.length - 1];
}

/** @param next where the dearer band begins, if there is one */
function bandText(from: number, next?: number): string {
  if (!next) return numbered(BAND_TEXTS.dearest, from);
  return from > 0 ? numbered(BAND_TEXTS.between, from, next - 1) : numbered(BAND_TEXTS.cheapest, next);
}

/** The rules sheet. An upper bound is marked where owned items may leave nothing to draw. */
export function galpaoInfo(fixed: boolean): GalpaoInfo {
  const rows = ({ odds }: Slot) => odds.map((row, i) => ({ ...row, ...(i > 0 && { lim: true }) }));
  return {
    fixed,
    slots: SLOTS.length,
    off: GALPAO_OFFERS.off,
    bands: BANDS.map(({ r, from }, i) => ({ r, label: bandText(from, BANDS[i - 1]?.from) })).reverse(),
    ...(!fixed && { regular: rows(ANY), car: rows(A_CAR), high: rows(HIGH) }),
  };
}
