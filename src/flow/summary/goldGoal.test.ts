/*
 * Checks which entry `goalFor` picks from a small catalogue, by the gold at hand and by what is
 * already owned.
 */
import { expect, test } from 'vitest';
import type { ShopEntry } from '@/shop/catalogue/shopEntry';
import { goalFor } from './goldGoal';

const entry = (id: string, gold: number, more: Partial<ShopEntry> = {}): ShopEntry => ({
  id,
  kind: 'item',
  name: id,
  gold,
  ...more,
});
const CATALOGUE = [
  entry('paint:a', 500),
  entry('paint:b', 900),
  entry('paint:twin', 900),
  entry('pack:ab', 1000, { kind: 'pack', includes: ['paint:a', 'paint:b'] }),
  entry('rim:x', 950, { kind: 'rim' }),
  entry('cars:jdm', 8000, { kind: 'cars' }),
  entry('cars:all', 24000, { kind: 'cars', includes: ['cars:jdm'] }),
];

// With 5000 the pack for 1000 wins, as rims are no goal. Owning both its paints counts as owning
// the pack, which leaves the twin. In the last row `cars:all` covers `cars:jdm`, so nothing
// remains.
test.each([
  [900, [], 'paint:b'],
  [100, [], 'paint:a'],
  [5000, [], 'pack:ab'],
  [5000, ['paint:a', 'paint:b'], 'paint:twin'],
  [10, ['paint:a', 'paint:b', 'paint:twin'], 'cars:jdm'],
  [9000, ['paint:a', 'paint:b', 'paint:twin', 'cars:jdm'], undefined],
  [9000, ['paint:a', 'paint:b', 'paint:twin', 'cars:all'], undefined],
])('with %d of gold and %j', (gold, owned, goal) => {
  expect(goalFor(CATALOGUE, owned, gold)?.id).toBe(goal);
});
