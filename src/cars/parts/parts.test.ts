// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { baseModel, exclusiveTier } from '@/cars/catalogue/exclusiveCars';
import { MODEL_IDS } from '@/cars/catalogue/modelIds';
import { S2_CAR_IDS } from '@/cars/catalogue/passS2Cars';
import { rightsOf } from '@/cars/owned/pageLooks';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { basicPartItem } from './basicPartItems';
import {
  basicTrialExpired,
  basicTrialLeftText,
  keptBasicParts,
  markBasicClaimed,
  markBasicEnded,
  rememberKeptParts,
  setBasicPartsAccount,
} from './basicParts';
import { anyFactoryPart, FACTORY_KITS, factoryExhaustSide, factoryPart } from './factoryKits';
import { partLabel } from './partLabel';
import { PART_KEYS, PART_SLOTS, type PartKey, partAllowed, partItemLooks, UNICA_SLOTS } from './partSlots';

// Starts each test as a guest, with empty storage and the season cars on. The sets that PlayerKeys
// holds in memory are not emptied, so tests that mark a player each use a different name.
beforeEach(() => {
  localStorage.clear();
  takeLaunchSwitches({ s2: true });
  setBasicPartsAccount('');
});

// Without this the blocked storage of one test would reach the next, whose setup calls
// localStorage.clear().
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

// Owned items against the answer for a player without VIP: solo and premium parts stay shut to
// bundles, a bundle opens only its own slots, and factory parts and plates need nothing.
test.each<[PartKey, string, string[], boolean]>([
  ['exhaust', 'hoodmini', ['parts:all', 'exhausts:all'], false],
  ['exhaust', 'hoodmini', ['exhaust:hoodmini'], true],
  ['hood', 'open', ['parts:all'], true],
  ['hood', 'open', ['bumpers:all'], false],
  ['hood', 'blower', ['parts:all'], false],
  ['hood', 'unica', [], true],
  ['plates', 'off', [], true],
])('%s %s with %j is allowed: %s', (slot, option, owned, allowed) => {
  expect(partAllowed(slot, option, rightsOf(false, owned))).toBe(allowed);
});

test('the shop tries on every part of a bundle', () => {
  // The solo exhaust and the two premium ones are missing because the bundle does not hold them.
  expect(partItemLooks('exhausts:all')?.map(({ name }) => name)).toEqual(['4 saídas', 'Oval', 'Bocão']);
  expect(partItemLooks('mirror:chrome')).toEqual([{ name: 'Clássico cromado', look: { mirrors: 'chrome' } }]);
  // The combined look and the five single parts.
  expect(partItemLooks('kit:premium')).toHaveLength(6);
  // 'constructor' guards against a lookup that would find inherited members.
  expect(['rims:all', 'constructor'].map(partItemLooks)).toEqual([null, null]);
});

describe('factory kits', () => {
  test('every car with a shape of its own has one, the kart aside', () => {
    // The Set folds editions into their base car. The season cars are added outside it, so one
    // that also stood in MODEL_IDS would appear twice and fail the comparison.
    expect(Object.keys(FACTORY_KITS).sort()).toEqual([...new Set(MODEL_IDS.map(baseModel)), ...S2_CAR_IDS].sort());
    // Counts the kits that fill each slot, so adding or removing a factory part means changing the
    // numbers below.
    const filled = UNICA_SLOTS.map((slot) => [slot, Object.values(FACTORY_KITS).filter((kit) => kit[slot]).length]);
    expect(Object.fromEntries(filled)).toEqual({
      bumperF: 82,
      wing: 80,
      skirts: 69,
      bumperR: 59,
      hood: 19,
      exhaust: 16,
    });
    expect(PART_KEYS.filter((slot) => !anyFactoryPart(slot))).toEqual(['mirrors', 'plates']);
    expect(MODEL_IDS.filter(factoryExhaustSide)).toEqual(['barra70']);
  });

  test('an edition has the parts of its base car, and a car that is switched off has none', () => {
    // The edition has no entry in the table; the name comes from the hood of 'aero'.
    expect(partLabel('hood', 'unica', 'aero_ouro')).toBe('Capô de fábrica RS');
    expect(partLabel('exhaust', 'quad', 'aero')).toBe('Escapamento 4 saídas');
    expect(factoryPart('s2_albion', 'wing')?.short).toBe('Asa ativa');
    // Replaces the switches of the setup, which turns the season cars off; the kit is gone at the
    // very next call.
    takeLaunchSwitches({});
    expect(factoryPart('s2_albion', 'wing')).toBeNull();
  });
});

test('exclusives rank by how they are won', () => {
  // Includes cars that rank without an edition suffix, and a plain car, which has no tier.
  const ids = ['aero_ouro', 'kaze_rubi', 'rk_s1_gm', 'ps_s1_neon', 'hiperion', 'fantasma', 'aero'];
  expect(ids.map(exclusiveTier)).toEqual(['gold', 'red', 'gold', 'gold', 'hyper', 'secret', null]);
});

describe('basic parts', () => {
  // Builds the rights anew at each call, so the same question can get another answer once the
  // clock or the account has changed.
  const mayFit = (wing: string) => partAllowed('wing', wing, rightsOf(false, []));

  test('are exactly the options that change the car and have no item', () => {
    for (const { key, options } of PART_SLOTS) {
      for (const { id, item } of options) {
        // These ids stay free even under the rule. The comparison works both ways: a new option
        // without an item fails until it is in BASIC_PARTS, and a sold one fails if it is listed
        // there.
        const isFree = ['stock', 'none', 'on', 'off'].includes(id);
        expect(basicPartItem(key, id) !== null, `${key} ${id}`).toBe(!item && !isFree);
      }
    }
  });

  test('are free for guests, and for a new player until the trial runs out', () => {
    // Must come before the account is set, because that notes the current time, from which the
    // trial is counted.
    vi.useFakeTimers();
    takeLaunchSwitches({ pecasBasicas: true });
    expect(mayFit('duck')).toBe(true);
    setBasicPartsAccount('bia', 60_000);
    expect(basicTrialLeftText()).toBe('1 min');
    // Leaves 59,999 ms, which rounds down to 0 whole minutes: the text changes while the trial
    // still runs.
    vi.advanceTimersByTime(1);
    expect([basicTrialLeftText(), basicTrialExpired(), mayFit('duck')]).toEqual(['menos de 1 min', false, true]);
    // Now 60,001 ms have passed, so the trial is over; 'none' still fits, as it is no basic part.
    vi.advanceTimersByTime(60_000);
    expect([basicTrialExpired(), mayFit('duck'), mayFit('none')]).toEqual([true, false, true]);
    // VIP or owning the item opens the part even after the trial.
    expect([
      partAllowed('wing', 'duck', rightsOf(true, [])),
      partAllowed('wing', 'duck', rightsOf(false, ['wing:duck'])),
    ]).toEqual([true, true]);
  });

  test('an older player keeps what was on the car when the rule came, until the server has taken the list', () => {
    // The open hood is a sold part, so it does not enter the kept list.
    localStorage.setItem('tavexo.garage', JSON.stringify({ wing: 'duck', bumperR: 'track', hood: 'open' }));
    takeLaunchSwitches({ pecasBasicas: true });
    rememberKeptParts();
    localStorage.setItem('tavexo.garage', JSON.stringify({ wing: 'gt' }));
    // The second call finds the list already written and leaves it, so the wing fitted since is
    // not kept.
    rememberKeptParts();
    expect(keptBasicParts()).toEqual(['wing:duck', 'rbumper:track']);
    // Without a time left the account counts as older than the rule, which is what brings the kept
    // list into play.
    setBasicPartsAccount('caio');
    expect([mayFit('duck'), mayFit('gt')]).toEqual([true, false]);
    markBasicClaimed('caio');
    // Once claimed, the kept list no longer counts and the part must be among the owned items,
    // which are empty here.
    expect(mayFit('duck')).toBe(false);
  });

  test('the end of the trial is announced once, after a reload and with storage blocked', () => {
    // Only the stored record knows this player, as after a reload, when the set in memory is
    // empty.
    localStorage.setItem('corvena.pecasBasicas.fim', '["duda"]');
    expect(markBasicEnded('duda')).toBe(false);
    vi.stubGlobal('localStorage', undefined);
    // With no storage to read or write, the second answer can come only from the set in memory.
    expect(['edu', 'edu'].map(markBasicEnded)).toEqual([true, false]);
  });
});
