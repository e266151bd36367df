// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { playerKey } from './playerKey';

// The order counts: the call without an id stores nothing, id 7 then takes 'ana', and id 9 must
// settle for 'ana#9'.
test('a player keeps the key of the first nickname here, which whoever has that nickname later does not get', () => {
  expect(playerKey({ name: 'Ana' })).toBe('ana');
  expect(
    [
      { id: 7, name: 'Ana' },
      { id: 7, name: 'Lua' },
      { id: 9, name: 'ANA' },
      { id: 9, name: 'Bia' },
    ].map(playerKey),
  ).toEqual(['ana', 'ana', 'ana#9', 'ana#9']);
});
