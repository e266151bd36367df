import { expect, test } from 'vitest';
import { CrownRule } from './CrownRule';

const DT = 0.1;

test('the crown goes to a clear lead at once, and to a small one only when it lasts', () => {
  const rule = new CrownRule();
  const race = (...distances: number[]) => {
    const cars = distances.map((d, id) => ({ id, d }));
    return rule.update(DT, cars, cars.length);
  };
  expect([race(100, 90), race(100, 103), race(104, 103), race(104, 108)]).toEqual([0, 0, 0, 1]);
  // Of two challengers, each has to lead for half a second of its own.
  const holders = [race(103, 100, 99), race(103, 100, 99)];
  for (let n = 0; n < 5; n++) holders.push(race(102, 100, 103));
  expect(holders).toEqual([1, 1, 1, 1, 1, 1, 2]);
  // Out of the race, and at last nobody left.
  expect([rule.update(DT, [{ id: 1, d: 5 }], 1), rule.update(DT, [], 0)]).toEqual([1, null]);
});
