/*
 * Runs `isHw26Look` over three records and one bare string, and compares the four answers in
 * order.
 */
import { expect, it } from 'vitest';
import { isHw26Look } from './halloweenLook';

it('finds Halloween items, but not the same letters inside a plate', () => {
  const looks = [{ paint: 'hw26_abobora' }, { charm: 'mirror:hw26bat' }, { plate: 'xhw26', glow: 26 }, 'hw26'];
  expect(looks.map(isHw26Look)).toEqual([true, true, false, false]);
});
