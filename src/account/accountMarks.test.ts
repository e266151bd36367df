// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { markCountryDone, recordCountryAsk, shouldAskCountry } from './accountMarks';

/**
 * With an empty user no country is known, so the answer rests on the race count and on this
 * device's record.
 */
const asks = (player: string, races: number) => shouldAskCountry(player, {}, races, true);

beforeEach(() => localStorage.clear());

test.each(['Ana', '__proto__', 'constructor'])(
  '%s is asked at 10 races, again 30 later, and never a third time',
  (name) => {
    expect([asks(name, 9), asks(name, 10)]).toEqual([false, true]);
    recordCountryAsk(name, 10);
    // The second asking is due at 10 + 30 = 40 races, so 39 is still too early.
    expect([asks(name, 39), asks(name, 40)]).toEqual([false, true]);
    recordCountryAsk(name, 40);
    expect(asks(name, 500)).toBe(false);
  },
);

test('a choice ends the asking for that account alone, and the device remembers eight accounts', () => {
  markCountryDone('Ana');
  expect([asks('Ana', 10), asks('Bia', 10)]).toEqual([false, true]);
  expect(shouldAskCountry('Bia', { ccLast: 'PT' }, 10, true)).toBe(false);
  for (let n = 0; n < 8; n++) recordCountryAsk(`Piloto ${n}`, 10);
  // Nine accounts were recorded and eight are kept, so Ana's entry, the oldest, is gone together
  // with its done mark.
  expect([asks('Ana', 10), asks('Piloto 0', 10)]).toEqual([true, false]);
});
