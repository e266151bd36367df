// The window of exclusive cars: a few at a time for each account, others after every purchase and at midnight.
import { brasiliaDay, endOfDay } from '@/base/brasilia';
import { keysOf } from '@/base/fields';
import { type ExclusiveTier, exclusiveTier, SECRET_CAR_ID } from '@/cars/catalogue/exclusiveCars';
import { itemId } from '@/cars/owned/ownedItems';
import type { VitrineCar, VitrineState } from '@/shop/catalogue/shopEntry';
import { VITRINE } from '@/shop/catalogue/shopTables';
import type { BackEnd } from '../../BackEnd';
import { ownedItems } from '../../wallet/items';
import { EXCLUSIVES_FOR_SALE, missingExclusives } from '../goods';
import { picksOf } from '../offers/picks';
import { drawn } from '../reducedPrices';

/**
 * A tier without `gold` is sold for gems only: the buy route looks up the price by currency and
 * refuses when it finds none. The order of the keys is also the order in which the tiers are
 * listed in the window's answer.
 */
export const TIER_PRICES: Readonly<Record<ExclusiveTier, { gems: number; gold?: number }>> = {
  red: { gems: 300, gold: 6000 },
  gold: { gems: 600, gold: 12_000 },
  hyper: { gems: 1500 },
  secret: { gems: 3000 },
};

/**
 * A car without a tier of its own counts as red, so it costs 300 gems or 6000 gold.
 */
const tierOf = (car: string): ExclusiveTier => exclusiveTier(car) ?? 'red';
const priced = (id: string): VitrineCar => ({ id, ...TIER_PRICES[tierOf(id)] });

function changesToday({ store }: BackEnd, accountId: number, day: string): number {
  return store.count`SELECT changes FROM exclusive_windows WHERE account_id = ${accountId} AND day = ${day}`;
}

/**
 * Must run after a car has been handed over. The count is part of the seed of the draw, so one
 * more change gives the same account a different seed on the same day.
 */
export function changeWindow(backEnd: BackEnd, accountId: number): void {
  const day = brasiliaDay(backEnd.clock.now());
  const changes = changesToday(backEnd, accountId, day) + 1;
  backEnd.store.run`INSERT OR REPLACE INTO exclusive_windows VALUES (${accountId}, ${day}, ${changes})`;
}

/** The secret car joins the others once all hypercars are owned, and stays until it is bought. */
function carsInWindow(owned: readonly string[], seed: string): string[] {
  // The secret car is kept out of the draw because it has a rule of its own on the next line.
  const missing = EXCLUSIVES_FOR_SALE.filter((car) => car !== SECRET_CAR_ID && !owned.includes(itemId('x', car)));
  const secret = secretMissing(owned) && missingExclusives(owned, 'hyper').length === 0 ? [SECRET_CAR_ID] : [];
  // The secret car takes up one of the slots, so one car fewer is drawn beside it.
  const others = drawn(
    missing.map((id) => ({ id })),
    VITRINE.slots - secret.length,
    seed,
  ).map(({ id }) => id);
  return [...others, ...secret];
}

const secretMissing = (owned: readonly string[]) => missingExclusives(owned, 'secret').length > 0;

/**
 * What is left to buy in a tier, at full price. With two red cars missing, `maxCost` is 600 and
 * `maxGold` 12000; with two hypercars missing it is 3000, and both gold fields are left out.
 */
function tierView(tier: ExclusiveTier, owned: readonly string[]): VitrineState['tiers'][number] {
  const { gems, gold } = TIER_PRICES[tier];
  const total = EXCLUSIVES_FOR_SALE.filter((car) => tierOf(car) === tier).length;
  const missing = missingExclusives(owned, tier).length;
  return {
    tier,
    total,
    owned: total - missing,
    price: gems,
    maxCost: missing * gems,
    ...(gold && { gold, maxGold: missing * gold }),
  };
}

/**
 * The list of cars is not stored but worked out anew from the day, the account, its changes today
 * and what it owns. Two calls with none of these changed therefore draw with the same seed.
 * Visitors without an account share the seed of account 0 and count as owning nothing.
 */
export function exclusiveWindow(backEnd: BackEnd, accountId?: number): VitrineState {
  const day = brasiliaDay(backEnd.clock.now());
  const owned = accountId ? ownedItems(backEnd, accountId) : [];
  const changes = accountId ? changesToday(backEnd, accountId, day) : 0;
  const cars = carsInWindow(owned, `corvena-exclusivos-${day}-${accountId ?? 0}-${changes}`);
  // `pack` is no tier, so it is taken out before the keys of `picks` are used as tiers below.
  const { pack: _, ...picks } = accountId ? picksOf(backEnd, accountId) : {};
  const tiers = keysOf(TIER_PRICES).map((tier) => tierView(tier, owned));
  return {
    ends: endOfDay(day),
    slots: VITRINE.slots,
    offers: cars.map(priced),
    locked: secretMissing(owned) && !cars.includes(SECRET_CAR_ID) ? [priced(SECRET_CAR_ID)] : [],
    pickable: keysOf(picks).flatMap((tier) => missingExclusives(owned, tier)),
    picks,
    tiers,
    maxCost: tiers.reduce((sum, { maxCost }) => sum + maxCost, 0),
  };
}
