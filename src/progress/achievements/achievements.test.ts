// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AccountClient } from '@/account/AccountClient';
import { TestServer } from '../../../server/testing/TestServer';
import { sheetHtml, sheetTiers } from './AchievementsSheet';
import { groupOf, tierOf } from './achievementGroups';
import { showAchMoment } from './achievementMoment';
import type { Achievement } from './achievementRecords';
import { achievementToast } from './achievementToast';

/**
 * An unfinished achievement without a prize or a rarity. Each test names just the fields that it
 * is about.
 */
const item = (fields: Partial<Achievement> = {}): Achievement => {
  const blank = { id: 'run10', name: 'Pegando o jeito', how: 'Termine 10 corridas', g: 'run', v: 4, goal: 10 };
  return { ...blank, done: false, gold: 0, tag: '', ...fields };
};
const page = (selector: string) =>
  [...document.querySelectorAll(selector)].map(({ textContent }) => textContent?.trim());

// The faked clock also runs on with real time, so awaited work that depends on timers can finish
// without being advanced by hand. The page is emptied because cards are mounted in the shared
// document.
beforeEach(() => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  document.body.replaceChildren();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('an id tells the group, and the prize the grade', () => {
  const ids = ['esc4', 'escrun4', 'chaseT2', 'chase3000', 'xyz1', 'toString1'];
  // `escrun4` must not be taken for `esc`, nor `chaseT2` for `chase`. `toString1` checks that
  // inherited names are not found in the table.
  expect(ids.map(groupOf)).toEqual(['escape', 'escrun', 'chaseT', 'chase', 'run', 'run']);
  const prizes = [
    { gold: 300, tag: 'a' },
    { gold: 300, tag: '' },
    { gold: 0, tag: 'a' },
    { gold: 0, tag: '' },
  ];
  expect(prizes.map(tierOf)).toEqual([3, 2, 1, 0]);
  const groups = ['solo', 'a', 'a', 'b', 'b', 'b', 'c', 'c', 'c', 'c', 'c'].map((g) => item({ g }));
  // Within a group the grades spread from 0 to 3 by position, as rounding 3 × i / (n − 1) gives:
  // three members get 0, 2, 3 and five get 0, 1, 2, 2, 3. A lone member gets 2.
  expect(sheetTiers(groups)).toEqual([2, 0, 3, 0, 2, 3, 0, 1, 2, 2, 3]);
});

test('the sheet names a group only where its category does not, and escapes what the server says', () => {
  const speed = item({ g: 'speed', name: '<img src=x>', done: true, gold: 50, tag: 'cqveloz' });
  document.body.innerHTML = sheetHtml({ list: [speed, item({ g: 'novo' })], done: 1, total: 2 }).toString();
  expect([page('h3'), page('h4')]).toEqual([['Velocidade 1 de 1', 'Outras 0 de 1'], ['novo']]);
  // The text content equals the raw name, which holds just when the tag was escaped and not parsed
  // as an element.
  expect(page('.ach-card b')[0]).toBe('<img src=x>');
  expect(page('.ach-card small')[0]).toContain('prêmio: 50 de ouro e tag');
  // With a single category there is nothing to move between, so the navigation is left out.
  document.body.innerHTML = sheetHtml({ list: [speed], done: 1, total: 1 }).toString();
  expect(page('.ach-nav')).toEqual([]);
});

test('a run that earns a medal shows it on its summary, and takes it along when it goes', async () => {
  const server = new TestServer();
  const { token } = await server.signUp('Ana');
  vi.stubGlobal('fetch', (url: string, init: RequestInit) => server.fetch(url, init));
  const account = Object.assign(new AccountClient(), { token });
  const summary = { shown: true };
  const toast = vi.fn();
  // Three earned at once: one fills the card and the other two become +2.
  const earned = [item({ gold: 50 }), item(), item()];
  await achievementToast(toast, earned, { account, alive: () => summary.shown });
  expect([page('.am-more'), toast.mock.calls]).toEqual([['+2'], []]);
  summary.shown = false;
  // One interval of the watch is enough. A card whose summary has gone skips the 260 ms of its
  // farewell.
  await vi.advanceTimersByTimeAsync(250);
  expect(page('.am')).toEqual([]);

  // `alive` is now false from the start, so no card is mounted and the same news goes to the
  // toast.
  await achievementToast(toast, earned, { account, alive: () => summary.shown });
  expect(String(toast.mock.calls[0])).toContain('Pegando o jeito e mais 2');
});

test('there is one card at a time, and it leaves by itself', async () => {
  for (const id of ['km10', 'run10']) await showAchMoment([item({ id })], () => true);
  expect(page('.am')).toHaveLength(1);
  // A lone achievement stays 5200 ms: at 5100 the card still stands. By 5500 the farewell, which
  // ends at 5460, is over too.
  await vi.advanceTimersByTimeAsync(5100);
  expect(page('.am')).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(400);
  expect(page('.am')).toEqual([]);
});
