/** The prize wheel's odds. The page publishes this table, and the server draws from it. */
import { type ExclusiveTier, exclusiveTier } from '@/cars/catalogue/exclusiveCars';
import type { TextKey } from '@/shell/text/texts';
import type { Rarity } from '../reveal/rarityOrder';
import type { WheelPrize, WheelPrizeKind } from './spinRecords';

export interface WheelOdds {
  /** What colours its line: a rarity, or the edition of an exclusive car. */
  readonly rarity: Rarity | 'rubi' | 'ouro';
  /** The text that describes it. */
  readonly key: TextKey;
  /** Its chance in per cent. */
  readonly pct: number;
  readonly kind: WheelPrizeKind;
  /** Of gold, from the least to the most; of VIP, the days. */
  readonly amount?: readonly [least: number, most: number];
  /** Of exclusive cars. */
  readonly tier?: ExclusiveTier;
}

/** From the commonest. The chances add up to 100. */
export const WHEEL_ODDS: readonly WheelOdds[] = [
  { rarity: 'comum', key: 'giro.odds.gold', pct: 55.57, kind: 'gold', amount: [10, 30] },
  { rarity: 'incomum', key: 'giro.odds.gold', pct: 20, kind: 'gold', amount: [50, 100] },
  { rarity: 'raro', key: 'giro.vip', pct: 6, kind: 'vip', amount: [1, 1] },
  { rarity: 'raro', key: 'giro.gold', pct: 5, kind: 'gold', amount: [300, 300] },
  { rarity: 'raro', key: 'giro.odds.trail', pct: 4, kind: 'trail' },
  { rarity: 'épico', key: 'giro.odds.plate', pct: 3, kind: 'plate' },
  { rarity: 'épico', key: 'giro.odds.paint', pct: 2.5, kind: 'paint' },
  { rarity: 'lendário', key: 'giro.odds.car', pct: 1.5, kind: 'car' },
  { rarity: 'rubi', key: 'giro.odds.ruby', pct: 1.5, kind: 'excl', tier: 'red' },
  { rarity: 'ouro', key: 'giro.odds.goldCar', pct: 0.5, kind: 'excl', tier: 'gold' },
  { rarity: 'mítico', key: 'giro.odds.hyper', pct: 0.4, kind: 'excl', tier: 'hyper' },
  { rarity: 'secreto', key: 'giro.odds.secret', pct: 0.03, kind: 'excl', tier: 'secret' },
];

/** The chance of a prize that was drawn. What turned into gold counts as that gold. */
export function oddsOf({ kind, id, amount }: WheelPrize): WheelOdds {
  const rows = WHEEL_ODDS.filter((row) => row.kind === kind);
  const fits = ({ tier, amount: [least] = [0, 0] }: WheelOdds) => (tier ? tier === exclusiveTier(id) : amount >= least);
  return rows.findLast(fits) ?? rows[0];
}

/** A car comes within so many spins. */
export const WHEEL_PITY = 40;

/** The players read one number for both. */
const PAINT_OR_PLATE = 400;
/** The gold for a prize that is owned. */
export const DUPLICATE_GOLD = { trail: 200, paint: PAINT_OR_PLATE, plate: PAINT_OR_PLATE, car: 1000 } as const;
export const DUPLICATE_EXCLUSIVE_GOLD = { red: 600, gold: 1500, hyper: 3000, secret: 10_000 } as const;
/** The guarantee, for whoever has every car. */
export const NO_CAR_LEFT_GOLD = 1000;
