// One turn of the prize wheel: by the published odds, with a car at the latest after so many spins, and gold for what
// the player has already.
import { exclusiveTier, exclusiveVariant } from '@/cars/catalogue/exclusiveCars';
import { PACK_MODELS } from '@/cars/catalogue/modelIds';
import { SPECIAL_PAINTS } from '@/cars/cosmetics/paints';
import { TRAILS } from '@/cars/cosmetics/trails';
import { itemId } from '@/cars/owned/ownedItems';
import type { WheelPrize } from '@/economy/spin/spinRecords';
import {
  DUPLICATE_EXCLUSIVE_GOLD,
  DUPLICATE_GOLD,
  NO_CAR_LEFT_GOLD,
  WHEEL_ODDS,
  WHEEL_PITY,
  type WheelOdds,
} from '@/economy/spin/wheelPrizes';
import type { Random } from '../../Random';
import { itemHeld } from '../../shop/catalogue';
import { EXCLUSIVES_FOR_SALE, missingExclusives } from '../../shop/goods';
import { byShare } from '../odds';

const PACK_CARS = Object.values(PACK_MODELS).flat();

/**
 * `prize` is what the player is shown, `item` what the account receives. Gold and VIP turns have
 * no item, as their amount is in the prize.
 */
export interface Turn {
  prize: WheelPrize;
  /** What the account is given beside gold and VIP. */
  item?: string;
  /** The turn brought a car. */
  isCar: boolean;
}

type ItemKind = keyof typeof DUPLICATE_GOLD;

const carTurn = (id: string): Turn => ({
  prize: { kind: 'car', rarity: 'lendário', amount: 0, id },
  item: itemId('car', id),
  isCar: true,
});

const exclusiveTurn = (id: string): Turn => ({
  prize: { kind: 'excl', rarity: exclusiveVariant(id)?.rarity ?? 'épico', amount: 0, id },
  item: itemId('x', id),
  isCar: true,
});

/**
 * Built once and handed out by reference, so a caller must not change a turn it gets. A paint's
 * prize carries the full item id, while those of cars and trails carry the bare one.
 */
const CHOICES: Readonly<Record<ItemKind, readonly Turn[]>> = {
  trail: TRAILS.map(({ id, item }) => ({
    prize: { kind: 'trail', rarity: 'raro', amount: 0, id },
    item,
    isCar: false,
  })),
  paint: SPECIAL_PAINTS.map(({ id }) => {
    const item = itemId('paint', id);
    return { prize: { kind: 'paint', rarity: 'épico', amount: 0, id: item }, item, isCar: false };
  }),
  plate: [{ prize: { kind: 'plate', rarity: 'épico', amount: 0, id: '' }, item: 'plate:custom', isCar: false }],
  car: PACK_CARS.map(carTurn),
};

function goldTurn(amount: number, rarity: WheelPrize['rarity']): Turn {
  return { prize: { kind: 'gold', rarity, amount, id: '' }, isCar: false };
}

/**
 * The row is settled already; this finds the prize within it, and swaps it for gold if the player
 * holds it.
 */
function turnOn(random: Random, { kind, rarity, amount = [0, 0], tier }: WheelOdds, owned: readonly string[]): Turn {
  if (kind === 'gold' || kind === 'vip') {
    const [least, most] = amount;
    // The + 1 lets the upper bound come up too: [3, 5] asks for `below(3)`, which adds 0, 1 or 2.
    const drawn = least + random.below(most - least + 1);
    return { prize: { kind, rarity: rarity as WheelPrize['rarity'], amount: drawn, id: '' }, isCar: false };
  }
  const cars = EXCLUSIVES_FOR_SALE.filter((car) => exclusiveTier(car) === tier);
  // Picks from all goods of the kind, owned or not. Leaving out the owned ones here would make
  // duplicates rarer.
  const turn = kind === 'excl' ? exclusiveTurn(random.pick(cars)) : random.pick(CHOICES[kind]);
  if (!itemHeld(turn.item ?? '', owned)) return turn;
  const gold = kind === 'excl' ? DUPLICATE_EXCLUSIVE_GOLD[tier ?? 'red'] : DUPLICATE_GOLD[kind];
  // The gold keeps the rarity of what it replaces, but the turn no longer counts as a car. A
  // duplicate car therefore does not restart the count towards the guarantee.
  return goldTurn(gold, turn.prize.rarity);
}

/**
 * Draws from what is missing, so there are no duplicates: pack cars first, exclusives once the
 * player has all of those.
 */
function guaranteedTurn(random: Random, owned: readonly string[]): Turn {
  const packCars = PACK_CARS.filter((model) => !itemHeld(itemId('car', model), owned));
  const exclusives = [...missingExclusives(owned, 'red'), ...missingExclusives(owned, 'gold')];
  if (packCars.length > 0) return carTurn(random.pick(packCars));
  if (exclusives.length > 0) return exclusiveTurn(random.pick(exclusives));
  // Counts as a car although it is gold. Otherwise the count would keep growing, and every later
  // spin without a car would pay this sum again.
  return { ...goldTurn(NO_CAR_LEFT_GOLD, 'lendário'), isCar: true };
}

/** @param spinsWithoutCar before this one */
export function drawTurn(random: Random, owned: readonly string[], spinsWithoutCar: number): Turn {
  const turn = turnOn(random, byShare(WHEEL_ODDS, random.fraction()), owned);
  // With a limit of 40, 38 spins without a car leave the drawn turn as it is (39 < 40), while 39
  // make this one the guaranteed. A car drawn by luck is kept even then.
  return turn.isCar || spinsWithoutCar + 1 < WHEEL_PITY ? turn : guaranteedTurn(random, owned);
}
