/** The weekly warehouse as the server tells it: six offers at half price, sealed for each player or open for all. */
import type { Currency } from '../currency';
import type { Rarity } from '../reveal/rarities';

/** Of a week. */
export const GALPAO_OFFERS = { count: 6, off: 50 } as const;

/** The rarities that an offer can have, from the commonest. */
export const ROLL_ORDER = ['comum', 'raro', 'épico', 'lendário', 'mítico'] as const satisfies readonly Rarity[];

export type OfferRarity = (typeof ROLL_ORDER)[number];

/** A sealed offer tells nothing but its slot. */
export interface GalpaoOffer {
  /** The slot. */
  i: number;
  /** The offer has been opened. */
  rev: boolean;
  /** How rare the piece is. */
  r?: OfferRarity;
  kind?: string;
  /** The shop's item: "paint:ouro". */
  key?: string;
  id?: string;
  model?: string;
  name?: string | null;
  tier?: string;
  pack?: string;
  packName?: string;
  gold?: number;
  gems?: number;
  wasGold?: number;
  wasGems?: number;
  bought?: boolean;
  cur?: Currency;
  paid?: number;
  owned?: boolean;
  /** The item has left the shop meanwhile. */
  gone?: boolean;
}

export interface GalpaoOddsRow {
  r: OfferRarity;
  pct: number;
  /** `pct` is an upper bound. */
  lim?: boolean;
  note?: string;
}

export interface GalpaoBand {
  r: OfferRarity;
  label: string;
}

export interface GalpaoInfo {
  fixed?: boolean;
  slots?: number;
  off?: number;
  rules?: string[];
  regular?: GalpaoOddsRow[];
  car?: GalpaoOddsRow[];
  high?: GalpaoOddsRow[];
  bands?: GalpaoBand[];
}

export interface GalpaoState {
  on: boolean;
  open: boolean;
  left?: number;
  opensIn?: number;
  week: string;
  info?: GalpaoInfo;
  offers?: GalpaoOffer[];
  /** What a reveal or a purchase was about. */
  offer?: GalpaoOffer;
  currency?: Currency;
  paid?: number;
}
