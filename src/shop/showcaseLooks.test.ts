/*
 * Checks which cars the shop shows off for a sale and a window, with the server's clock set by
 * hand to either side of the season's start.
 */
import { afterAll, expect, test } from 'vitest';
import { setServerClock } from '@/base/serverClock';
import { RAINBOW_S1 } from '@/cars/owned/rainbowSale';
import { rainbowShowcaseIds, showcaseLooks } from './showcaseLooks';

const START = Date.UTC(2031, 0, 1);
const SALE = {
  open: true,
  start: START,
  visible: 2,
  paint: RAINBOW_S1.paint,
  cars: RAINBOW_S1.cars.slice(0, 4),
  onSale: ['rb_m5', 'rb_gone'],
};

afterAll(() => setServerClock(Date.now()));

test("the server's clock tells which cars of the season are shown", () => {
  setServerClock(START - 1000);
  expect(rainbowShowcaseIds(SALE)).toEqual(['rb_a3', 'rb_c180']);
  setServerClock(START + 1000);
  // 'rb_gone' is on sale but not among the season's cars, so it is dropped.
  expect([rainbowShowcaseIds(SALE), rainbowShowcaseIds({ ...SALE, open: false })]).toEqual([['rb_m5'], []]);
});

test('a car that may not wear the paint comes in its own, and what is no car is left out', () => {
  // The clock still stands past START from the test above, so the ids come from `onSale`.
  const sale = { ...SALE, cars: [...SALE.cars, { id: 'kaze' }], onSale: ['rb_m5', 'kaze'] };
  // 'toString' is a name that plain objects inherit, so it must not pass for a car.
  const looks = showcaseLooks(sale, { offers: [{ id: 'hiperion' }, { id: 'toString' }], locked: [{ id: 'fantasma' }] });
  expect(looks.map(({ model }) => model)).toEqual(['rb_m5', 'kaze', 'hiperion', 'fantasma']);
  expect([looks[0].paint, looks[1].paint === RAINBOW_S1.paint]).toEqual([RAINBOW_S1.paint, false]);
});
