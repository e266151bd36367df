/*
 * Checks how the contents of a device's storage become the race count and tutorial flag that
 * decide whether a player is coached. Each case sets up a device and reads it back through
 * readOnboardState, so parsing and fallbacks are tested together.
 */
import { expect, test } from 'vitest';
import { installDevice } from '../../tests/support/standIns/device';
import { ONBOARD_KEY, readOnboardState } from './onboardState';

// The columns are name, storage, expected races and expected `done`. A finished tutorial with 0
// races reads as 1, since finishing it implies a race.
test.each<[string, Record<string, unknown>, number, boolean]>([
  ['a new device', {}, 0, false],
  ['a best distance from before', { 'tavexo.best': '1200' }, 99, true],
  ['a session from before', { 'tavexo.token': 'abc' }, 99, true],
  ['a broken record', { [ONBOARD_KEY]: '{"races' }, 99, true],
  ['a finished tutorial', { [ONBOARD_KEY]: { races: 0, tut: { done: true } } }, 1, true],
  ['races without a word of the tutorial', { [ONBOARD_KEY]: { races: 2, tut: 'yes' } }, 2, true],
  ['a first race that was not coached', { [ONBOARD_KEY]: { races: 3, tut: { done: false } } }, 3, false],
  ['a count that is no number', { [ONBOARD_KEY]: { races: 'many' } }, 0, false],
])('%s', (_what, stored, races, done) => {
  installDevice({ stored });
  expect(readOnboardState()).toMatchObject({ races, tut: { done } });
});

test('unknown lessons are dropped, and a device that cannot remember is not coached', () => {
  const storage = installDevice({ stored: { [ONBOARD_KEY]: { tut: { steps: ['lane', 'fly', 7] } } } });
  expect(readOnboardState().tut).toEqual({ done: false, steps: ['lane'] });
  storage.state = 'blocked';
  expect(readOnboardState().tut.done).toBe(true);
});
