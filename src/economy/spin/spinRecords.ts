/** The merit prizes and the older prize wheel as the server tells them. */
import type { Rarity } from '../reveal/rarityOrder';

/** Merit counts for so long, and so do the limits that are not of a week. */
export const MERIT_MONTH = { days: 30 } as const;

export interface MeritRequirement {
  k: string;
  label: string;
  need: number;
  have: number;
  ok: boolean;
}

export interface MeritItem {
  id: string;
  name: string;
  desc: string;
  /** In cones. */
  cost: number;
  ok: boolean;
  /** Why it can't be had now. */
  why?: string;
  reqs: MeritRequirement[];
  /** The period of its limit. */
  per?: 'week' | 'month';
  used?: number;
  max?: number;
  options?: { id: string; name: string }[];
}

export interface MeritState {
  tickets: number;
  stats: { runs: number; km: number };
  items: MeritItem[];
  /** How cones are earned, a line each. */
  rules: string[];
}

export interface MeritPrize {
  kind: string;
  amount?: number;
  days?: number;
  item?: string;
  itemName?: string;
  name: string;
  cost: number;
}

export type WheelPrizeKind = 'gold' | 'vip' | 'plate' | 'paint' | 'car' | 'trail' | 'excl';

export interface WheelPrize {
  kind: WheelPrizeKind;
  rarity: Rarity;
  /** Gold, or days of VIP. */
  amount: number;
  /** Empty for gold, VIP and the plate. */
  id: string;
}
