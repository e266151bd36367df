/** The players' market as the server tells it. Every price is the server's; the game only shows them. */
import type { CarLook } from '@/cars/look/carLook';

export interface MarketRules {
  fee: number;
  /** The share of each sale that the seller gets. */
  payout: number;
  /** The share of an item's shop price that a buyer pays. */
  itemShare: number;
  pendingHours: number;
  days: number;
  maxActive: number;
}

/** What the page tells before the server has answered; the server's own. */
export const MARKET_RULES: MarketRules = {
  fee: 15,
  payout: 0.9,
  itemShare: 0.85,
  pendingHours: 24,
  days: 7,
  maxActive: 5,
};

/** What came out of the market, or with an offer of the day, stays out of the market for so long. */
export const MARKET_LOCK = { days: 7 } as const;

/** Stands for the car itself among the names of what a seller lacks. */
export const THE_CAR = 'o carro';

export interface MarketItem {
  item: string;
  name: string;
  /** The shop's price in gems, and the market's. */
  coins: number;
  value: number;
}

/** What one player would get from a listing, and pay for it. */
export interface MarketBuyerPrice {
  car: { value: number; owned: boolean };
  items: (MarketItem & { owned: boolean })[];
  price: number;
  full: number;
  payout: number;
}

export type ListingStatus = 'active' | 'sold' | 'expired' | 'removed';

export interface MarketListing {
  id: string;
  name: string;
  model: string;
  seller: string;
  look: CarLook;
  paint?: string;
  rim?: string;
  items: (MarketItem | string)[];
  /** The car's value; 0 for a free car. */
  car: number;
  price: number;
  /** What this player would pay, where it differs. */
  myPrice?: number;
  currency: 'gems';
  sales: number;
  mine: boolean;
  status?: ListingStatus;
  exp: number;
  forMe?: MarketBuyerPrice;
}

export interface MarketQuote {
  car: number;
  items: MarketItem[];
  price: number;
  payout: number;
  fee: number;
  active: number;
  currency: 'gems';
}
