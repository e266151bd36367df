// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { HOUR_MS } from '@/base/durations';
import { nitroColorFor, nitroColorOfLook, setChosenNitroColor, withNitroColor } from '@/cars/cosmetics/nitroChoice';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import {
  engineKitFromLook,
  engineKitOf,
  engineKitOwned,
  normalizeEngineKit,
  setEngineKitBit,
  setEngineKitOwned,
} from '@/cars/upgrades/engineKit';
import { ENGINE_KIT_ITEM } from '@/cars/upgrades/engineKitCode';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';

beforeEach(() => localStorage.clear());
// Brings the real clock back even when a test fails halfway, so that its shifted time does not
// reach the next one.
afterEach(() => vi.useRealTimers());

// At exactly 6 hours the nitro colours and sound kits have lapsed while the kart holds on; after
// 720 hours it is gone too. A clock set back by an hour keeps none of the three.
test.each([
  [5.9, [true, true, true]],
  [6, [false, false, true]],
  [30 * 24, [false, false, false]],
  [-1, [false, false, false]],
])('a start after %d hours finds nitro colours, sound kits and the kart at %j', async (hours, expected) => {
  // The clock is frozen before the switches are taken, so the shift below is exact to the
  // millisecond.
  vi.useFakeTimers();
  takeLaunchSwitches({ corNitro: true, escape2: true, carriola: true });
  vi.setSystemTime(Date.now() + hours * HOUR_MS);
  // The import below then yields a new module instance, which has not been handed the answer
  // itself, as after a page start.
  vi.resetModules();
  const { switchOn } = await import('@/shell/launch/launchSwitches');
  expect([switchOn('corNitro'), switchOn('escape2'), switchOn('carriola')]).toEqual(expected);
});

test('a nitro colour travels, and a sold one burns, only while the switch is on', () => {
  // A function, so that the same five questions are asked again after each change of the switches.
  const colors = () => [
    withNitroColor(LOOK_DEFAULTS).nc,
    nitroColorOfLook({ nc: 'red' }, 'none'),
    nitroColorFor('gold', ['nitro:gold']),
    nitroColorFor('gold', []),
    nitroColorFor('orange', []),
  ];
  setChosenNitroColor('gold');
  takeLaunchSwitches({ corNitro: true });
  expect(colors()).toEqual(['gold', 'red', 'gold', 'blue', 'orange']);
  // The number 1 does not count as on; only the unsold orange burns as before.
  takeLaunchSwitches({ corNitro: 1 });
  expect(colors()).toEqual([undefined, 'none', 'blue', 'blue', 'orange']);
});

test('the engine kit yields to the sound kit, and is sent as it really works', () => {
  setEngineKitOwned([ENGINE_KIT_ITEM]);
  expect(engineKitOf({ k3s: '11111', sx: '00a00' })).toEqual({
    v8: true,
    turbo: false,
    filtro: true,
    ecu: true,
    fx: true,
  });
  // Places in the two codes do not line up: letters in the first two places of `sx` clear the
  // third and fourth bits of `k3s`.
  expect(normalizeEngineKit({ sx: 'ab000' })).toEqual({ sx: 'ab000', k3: 1, k3s: '11001' });
  expect(normalizeEngineKit({ k3: 1, k3s: setEngineKitBit({}, 0, false) })).toEqual({ k3s: '01111' });
  // A stored 0 takes the kit off the look although the item is still owned.
  localStorage.setItem('corvena.k333', '0');
  expect(normalizeEngineKit({ k3: 1 })).toEqual({});
});

test('without the item one’s own kit is off, but another player’s still shows', () => {
  setEngineKitOwned([]);
  expect(engineKitOwned()).toBe(false);
  expect(normalizeEngineKit({ k3: 1, k3s: '11111' })).toEqual({});
  // Without `k3s`, the flag alone means all five parts on.
  expect(Object.values(engineKitFromLook({ k3: 1 }))).toEqual([true, true, true, true, true]);
});
