// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { readRecord, writeJson } from '@/base/storage';
import { switchOn, takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { isProgLocked, progEntry } from './carProgression';
import { applyLoans, type Borrower, clearLoans, isJourneyLoan, loanLeftFor, loanLeftText } from './itemLoans';
import { adoptAccountStarter, chooseStarter, patchStarter, readStarter, starterPerf } from './starterCar';

afterEach(() => {
  // The globals must come back before the storage is cleared: one test replaces `localStorage`
  // with undefined, and `clear()` on that would throw.
  vi.unstubAllGlobals();
  vi.useRealTimers();
  localStorage.clear();
});

test('lent items join the list, run out, and never become owned for good', () => {
  vi.useFakeTimers();
  // C is lent twice, for 5000 ms through the ids of B and for 9000 ms by itself. D has no time
  // left, and 7 and null name no item.
  const loans = [
    { id: 'B', left: 5000, ids: ['C', 7, 'A'], j: 1 },
    { id: 'D', left: 0 },
    null,
    { id: 'C', left: 9000 },
  ];
  const user: Borrower = { owned: ['A'], loans };
  // A second call must give the same 5000, the shortest time still running, and must not count the
  // lent B and C as `ownedReal`.
  expect([applyLoans(user), applyLoans(user)]).toEqual([5000, 5000]);
  expect(user).toMatchObject({ ownedReal: ['A'], owned: ['A', 'B', 'C'] });
  vi.advanceTimersByTime(6000);
  // After 6000 ms B has run out, while C goes by its longer loan: 9000 - 6000 = 3000.
  expect(['A', 'B', 'C', 'D'].map(loanLeftFor)).toEqual([0, 0, 3000, 0]);
  expect(isJourneyLoan('B')).toBe(true);
  clearLoans();
  expect([loanLeftFor('C'), isJourneyLoan('B')]).toEqual([0, false]);
  // Time is rounded up in the unit shown: 59 seconds give 1 min, 1.5 hours give 2 h, and 25 hours
  // give 2 dias.
  expect([59 / 3600, 1.5, 24, 25].map((hours) => loanLeftText(hours * 3_600_000))).toEqual(
    ['1 min', '2 h', '1 dia', '2 dias'].map((left) => `acaba em ${left}`),
  );
});

test('the first starter stands, and a stored one is read through the table', () => {
  writeJson('corvena.starter', { model: 'kaze' });
  expect([readStarter(), chooseStarter('kaze')]).toEqual([null, null]);
  writeJson('corvena.starter', { model: 'duna', ind: 'sc', claim: 'maybe', built: 1 });
  // The stored duna outlives the later choice of aero; its `ind` of `sc` is read as `na`, and the
  // absent `at` as 0.
  expect(chooseStarter('aero')).toEqual({ model: 'duna', ind: 'na', at: 0 });
  expect([starterPerf('duna')?.aspOwn, starterPerf('aero')]).toEqual([['na'], null]);
  expect([{}, { starter: 'aero' }, { starter: 'aero' }].map(adoptAccountStarter)).toEqual([false, true, false]);
  expect(readRecord('corvena.starter')).toMatchObject({ built: true, claim: 'ok' });
});

test('with storage blocked the starter lasts as long as the page', () => {
  vi.stubGlobal('localStorage', undefined);
  chooseStarter('falke8');
  patchStarter({ built: true });
  expect(readStarter()).toMatchObject({ model: 'falke8', built: true });
});

test('progression follows its switch, and locks only what is marked', () => {
  takeLaunchSwitches({ progCarros: 1 });
  // A switch counts as on only for a real `true`; the truthy 1 leaves it off.
  expect(switchOn('progCarros')).toBe(false);
  takeLaunchSwitches({ progCarros: true });
  expect(switchOn('progCarros')).toBe(true);
  expect([isProgLocked('kaze', ['pl:kaze']), isProgLocked('kaze', ['car:kaze'])]).toEqual([true, false]);
  const cars = [{ m: 'kaze', l: 4, g: 20, ok: false }];
  expect([progEntry({ cars, n: 1 }, 'kaze'), progEntry(null, 'kaze')]).toEqual([cars[0], null]);
});
