/** What the server says it sells: the entries of the catalogue, and the records of the shop's showcases. */
import type { ExclusiveTier } from '@/cars/catalogue/exclusiveCars';

export type ShopKind =
  | 'car'
  | 'rainbow'
  | 'excl'
  | 'passlv'
  | 'kit'
  | 'parts'
  | 'part'
  | 'rims'
  | 'rim'
  | 'vip'
  /** All paints and neons together. Packs of other things have kinds of their own, such as `cars` and `rims`. */
  | 'pack'
  | 'item'
  | 'cars'
  | 'trails'
  /** Gems, which are paid for in money. */
  | 'coins'
  | 'pass'
  | 'plate'
  | 'bundle'
  | 'perk'
  | 'laser'
  | 'laserrgb'
  | 'acc'
  | 'perso'
  | 'interior'
  | 'interiorpack'
  | 'nitro'
  | 'ecu'
  | 'filtro'
  | 'turbo'
  | 'fogo'
  | 'fogo2'
  | 'tow'
  | 'basicpart'
  | 'trail'
  | 'tema'
  | 'faixa';

/** The most gems for what the buyer of an offer has already. */
export const OWNED_MAX = 100;
/** Of the offers of the day, a player may buy so many. */
export const OFFER_LIMITS = { aDay: 1, most: 3, days: 7 } as const;
/** The terms of VIP. */
export const VIP_DAYS = { month: 30, year: 365 } as const;
/** Days of VIP that come with a first top-up. */
export const SUPPORTER_VIP_DAYS = 7;

/** An entry is sold only for the currencies that it has a price in. */
export interface ShopEntry {
  /** For most kinds also the item that the buyer owns afterwards. */
  id: string;
  kind: ShopKind;
  name: string;
  desc?: string;
  /** Replaces `desc` where the pass gives cars. */
  descCars?: string;
  /** In reais, for Pix and card. */
  price?: number;
  /** A tester's price in reais, which holds when it is lower. */
  tprice?: number;
  gold?: number;
  gems?: number;
  /** Of a gem pack: the gems delivered, and how many of them are the bonus. */
  amount?: number;
  bonus?: number;
  /** Of a single car: its model, and the pack that it belongs to. */
  model?: string;
  pack?: string;
  packName?: string;
  /** Whoever owns this entry has these too. */
  includes?: readonly string[];
  /** VIP days. */
  days?: number;
  noAds?: boolean;
  /** Furnishes the inside of a car; the second kind can also be a piece from a container. */
  cockpit?: boolean;
  enfeites?: boolean;
  /** One of the parts that used to be free; no link opens it. */
  basic?: boolean;
  /** Pass levels; 5 when absent. */
  levels?: number;
  /** The price tier of a daily offer: its store product is "odf:<tier>". */
  od?: string;
  odKind?: OfferKind;
  items?: readonly OfferItem[];
  /** A car pack to choose after the purchase. */
  bundlePackPick?: boolean;
  /** Exclusive cars of this tier to choose after the purchase; one when the count is absent. */
  bundleExclPick?: ExclusiveTier;
  bundleExclPicks?: number;
  /** All cars of free roam. */
  bundleFreeCars?: boolean;
  bundleItems?: readonly string[];
  bundleGems?: number;
  vipDays?: number;
  /** The most gems that owned items of the offer turn into; `OWNED_MAX` when absent. */
  bundleOwnedMax?: number;
}

/** A tester pays less. */
export function reaisOf({ price = 0, tprice }: ShopEntry): number {
  return tprice && tprice < price ? tprice : price;
}

/** `sc` is for supporters, once; `reserve` takes the place of an offer that the player nearly owns. */
export type OfferKind = 'sc' | 'reserve' | 'day';

export interface OfferItem {
  id: string;
  name: string;
  owned: boolean;
}

/** The offer of the day, which is also the catalogue's entry of that id. */
export interface DailyOffer extends ShopEntry {
  kind: 'bundle';
  /** The price tier: the store's product is "odf:<tier>". */
  od: string;
  odKind: OfferKind;
  price: number;
  items: readonly OfferItem[];
  ends: number;
}

/** A price, and the one that it takes the place of. */
export interface ReducedPrice {
  gold?: number;
  gems?: number;
  wasGold?: number;
  wasGems?: number;
}

export interface ShopDeal extends ReducedPrice {
  /** An entry of the catalogue, or of the entries that are sold only as deals. */
  id: string;
  /** In per cent. */
  off: number;
  ends: number;
}

/** An exclusive car in the window. Hypercars and the secret car cost gems only. */
export interface VitrineCar {
  id: string;
  gems: number;
  gold?: number;
}

export interface VitrineTier {
  tier: ExclusiveTier;
  total: number;
  owned: number;
  /** In gems. */
  price: number;
  gold?: number;
  /** What the cars of the tier cost that the player does not have yet. */
  maxCost: number;
  maxGold?: number;
}

export interface VitrineState {
  /** When the window changes at the latest. */
  ends: number;
  /** How many cars it shows. */
  slots: number;
  offers: readonly VitrineCar[];
  /** Shown with a lock: the secret car, until the player has the four hypercars. */
  locked: readonly VitrineCar[];
  /** Cars that the player may take for free, and how many of each tier. */
  pickable: readonly string[];
  picks: Partial<Record<ExclusiveTier, number>>;
  tiers: readonly VitrineTier[];
  /** The whole collection, in gems. */
  maxCost: number;
}

export interface RainbowSaleCar {
  id: string;
  name: string;
  gems: number;
  /** Its place in the season, from 0. */
  index: number;
  status: 'soon' | 'sale' | 'gone';
  start: number;
  end: number;
  owned: boolean;
}

export interface RainbowSale {
  /** The server's time. */
  now: number;
  /** The season is shown at all. */
  open: boolean;
  start: number;
  /** How many cars are shown before the start. */
  visible: number;
  paint: string;
  cars: readonly RainbowSaleCar[];
  onSale: readonly string[];
  nextCar: { start: number } | null;
  passed: number;
  total: number;
  ownedCount: number;
}

export interface CollectionItem {
  id: string;
  name: string;
  own: boolean;
  /** Another item that this one needs first. */
  need?: string;
  gems: number;
}

export interface ShopCollection {
  id: string;
  name: string;
  desc: string;
  have: number;
  total: number;
  /** The bonus has been given. */
  done: boolean;
  bonus: string;
  items: readonly CollectionItem[];
  /** The missing items together; absent when fewer than two can be bought. */
  pack?: { n: number; gems: number; was: number; off: number };
}

export interface RotatingItem extends ReducedPrice {
  id: string;
  name: string;
}

/** The collections, and the small window that is the same for everybody. */
export interface PersoState {
  packOff: number;
  colecoes: readonly ShopCollection[];
  vitrine: { items: readonly RotatingItem[]; off: number; ends: number; days: number };
}

/** What the players have bought together, and the gift of a player's first top-up. */
export interface CommunityGoal {
  goal: number;
  raised: number;
  label: string;
  bonusVipDays: number;
}
