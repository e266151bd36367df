// The RAINBOW collection's sale. The page knows the schedule too, but must take the time from here.
import * as v from 'valibot';
import { itemId } from '@/cars/owned/ownedItems';
import { RAINBOW_S1, rainbowCarEntry, rainbowState, rainbowWindow } from '@/cars/owned/rainbowSale';
import type { RainbowSale, RainbowSaleCar } from '@/shop/catalogue/shopEntry';
import type { BackEnd } from '../../BackEnd';
import { nonceField, text } from '../../http/fields';
import { defineReasons, refuse } from '../../http/reasons';
import { route } from '../../http/route';
import { tellNews } from '../../social/feed/news';
import { DAY_MS } from '../../time/calendar';
import { giveItem, ownedItems, owns } from '../../wallet/items';
import { spend } from '../../wallet/ledger';

/** How long the shop still says that the collection is over. */
const SHOWN_AFTER_END_MS = 7 * DAY_MS;

/** For whoever has bought any of the cars. */
const COLLECTOR_TAG = 'tag:s1';

/**
 * `rainbow.gone` is also the answer for an id that is no car of the collection.
 */
const reason = defineReasons({
  'rainbow.soon': 'Este carro ainda não chegou na loja.',
  'rainbow.gone': 'Este carro já saiu da loja e não volta mais.',
  'rainbow.owned': 'Você já tem este carro.',
});

/**
 * A car without a sale window or a state at `now` is dropped, so it is missing from `total` too.
 * The fields of the window are spread after those of the car and win where both have the same
 * name.
 */
function carsOf(owned: readonly string[], now: number): RainbowSaleCar[] {
  return RAINBOW_S1.cars.flatMap((car) => {
    const sale = rainbowWindow(car.id);
    const status = rainbowState(car.id, now);
    return sale && status ? { ...car, ...sale, status, owned: owned.includes(itemId('car', car.id)) } : [];
  });
}

/**
 * Only reads, so it can be called both before and after a purchase. One `now` serves the whole
 * answer, which keeps the cars' states in step with the time that is sent along.
 */
export function rainbowSale(backEnd: BackEnd, accountId?: number): RainbowSale {
  const now = backEnd.clock.now();
  const { start, end, visible, paint } = RAINBOW_S1;
  const cars = carsOf(accountId ? ownedItems(backEnd, accountId) : [], now);
  // The first in the collection's own order, which is the next to arrive only as long as the cars
  // are listed by their start.
  const next = cars.find(({ status }) => status === 'soon');
  return {
    now,
    open: now < end + SHOWN_AFTER_END_MS,
    start,
    visible,
    paint,
    cars,
    onSale: cars.filter(({ status }) => status === 'sale').map(({ id }) => id),
    nextCar: next ? { start: next.start } : null,
    passed: cars.filter(({ status }) => status === 'gone').length,
    total: cars.length,
    ownedCount: cars.filter(({ owned }) => owned).length,
  };
}

/**
 * Both routes answer with the whole sale, so the page can replace what it shows after a purchase
 * as well as after a refusal.
 */
export const rainbowRoutes = {
  'GET /api/rainbow': route({
    access: 'anyone',
    answersUser: true,
    handle: ({ backEnd, account }) => ({ rainbow: rainbowSale(backEnd, account?.id) }),
  }),

  'POST /api/rainbow': route({
    body: v.object({ id: text(32), currency: v.optional(v.literal('gems'), 'gems'), nonce: nonceField }),
    once: (body) => body.nonce,
    answersUser: true,
    // Every refusal of the handler itself comes before the payment.
    handle({ backEnd, account, body, now }) {
      const car = rainbowCarEntry(body.id);
      const status = car && rainbowState(car.id, now);
      // Taken before anything is bought, for the refusals. The answer at the end has to build it
      // again, since the car is owned by then.
      const rainbow = rainbowSale(backEnd, account.id);
      if (!car || status !== 'sale') {
        throw refuse(reason(status === 'soon' ? 'rainbow.soon' : 'rainbow.gone'), { status: 409, rainbow });
      }
      const item = itemId('car', car.id);
      if (owns(backEnd, account.id, item)) throw refuse(reason('rainbow.owned'), { status: 409, rainbow });

      // Payment comes before the gifts: if it throws, neither the car nor the tag is given.
      spend(backEnd, account.id, 'gems', car.gems, `rainbow:${car.id}`);
      // The tag goes out with each car, not just with the first.
      for (const each of [item, COLLECTOR_TAG]) giveItem(backEnd, account.id, each, `rainbow:${car.id}`);
      tellNews(backEnd, account.id, { t: 'buy', item, itemName: car.name });
      return { rainbow: rainbowSale(backEnd, account.id) };
    },
  }),
};
