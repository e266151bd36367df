/*
 * Plays the second pass through its page: clicks what is laid out, lets the back end answer, then
 * reads the words, the toasts and the wallet. The tests share one game, one account and one server
 * clock, and they build on each other in order. Levels, Premium, the kit and the open screen of
 * one test are what the next starts from, so none can be moved or run alone without preparing that
 * state.
 */
import { beforeAll, expect, test } from 'vitest';
import { clear, refresh } from '@/account/client/session';
import { isLaidOut } from '@/base/dom/elements';
import { onlineStats } from '@/online/publicStatus';
import { drive } from '../../../../server/testing/testRuns';
import { useHeadlessGame } from '../../../../tests/support/game/headlessGame';
import { wordsAt } from '../../../../tests/support/game/pageWords';

/**
 * Time that passes after each click, for the answer to arrive and the page to be drawn again.
 */
const ANSWERED_S = 0.5;
/** Six levels, and a little more. */
const PLAYED_XP = 6 * 400 + 50;

const headless = useHeadlessGame({ account: 'Ana' });

const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)];
const wallet = () => {
  const { gold = 0, gems = 0 } = headless().game.account.user ?? {};
  return { gold, gems };
};
const lastToast = () => all('.toast-item').at(-1)?.textContent;

/**
 * Looks each selector up only when its turn comes, as the click before it may have drawn the
 * button. The first match that is laid out is clicked, so hidden copies do not count.
 */
async function press(...selectors: string[]): Promise<void> {
  for (const selector of selectors) {
    const button = all(selector).find(isLaidOut);
    if (!button) throw new Error(`Nothing shows for ${selector}`);
    button.click();
    await headless().advance(ANSWERED_S);
  }
}

/**
 * The gift changes the back end alone; the refresh brings it into the client's account.
 */
async function earnGems(gems: number): Promise<void> {
  const { backEnd, game, clock } = headless();
  backEnd.give('Ana', { gems });
  await clock.runUntil(refresh(game.account));
}

/**
 * The header comes with the first drawn state, not with the waiting line. On a later opening the
 * old header is still in the page, and then the pause inside `press` is what lets the new state
 * in.
 */
async function openPass(): Promise<void> {
  const { game, clock } = headless();
  await clock.runUntil(game.screens.pass.warm());
  await press('#btn-pass');
  await headless().until(() => document.querySelector('.p2-top'));
}

beforeAll(async () => {
  const { backEnd, clock } = headless();
  backEnd.setTime('2026-12-26 12:00');
  // It brings the switches of that day.
  await clock.runUntil(onlineStats());
});

test('levels are collected one by one and all at once, and the track keeps its place', async () => {
  const { backEnd } = headless();
  await backEnd.admin('pass-xp', 'Ana', String(PLAYED_XP));
  await openPass();
  expect([wordsAt('.p2-name h1'), wordsAt('.p2-tier b'), wordsAt('.p2-xp > small')]).toEqual([
    'Gelo',
    '6',
    '50/400 XP',
  ]);

  const before = wallet();
  await press('.p2-cell[data-p2sel="2"][data-side="free"]');
  // A place no selection would scroll to by itself; it has to survive the redraw that follows the
  // claim.
  all('.p2-track')[0].scrollLeft = 222;
  await press('[data-p2act="claim"]');
  expect([wallet().gold - before.gold, lastToast()]).toEqual([75, 'Você ganhou: 75 de ouro']);
  expect(all('.p2-track')[0].scrollLeft).toBe(222);
  await press('[data-p2act="all"]');
  // Two of the six are no gold, or more of it: level 3 gives a kit and level 5 gives 200.
  expect(wallet().gold - before.gold).toBe(75 + 3 * 75 + 200);
  expect(all('.p2-cell.free.st-claimed')).toHaveLength(6);
  // The kit of level 3, which a later test puts to use.
  expect(wordsAt('.p2-parts .count')).toBe('1');
});

test('Premium, then Plus: the gold of its levels waits until they are played', async () => {
  await earnGems(600);
  const before = wallet();
  await press('.p2-offers [data-p2buy="premium"]', '[data-p2act="buyok"]');
  expect([before.gems - wallet().gems, wordsAt('.p2-status')]).toEqual([500, 'Premium ativo']);
  // What is left does not pay for the next step.
  await press('.p2-offers [data-p2buy="up"]');
  // 100 of the 600 gems are left, so the sheet offers gems instead of the purchase, and the focus
  // lies on its close button.
  expect([wordsAt('.p2-sheet .primary'), document.activeElement?.id]).toEqual(['Ver diamantes', 'p2-sheet-close']);
  await press('#p2-sheet-close');
  await earnGems(250);
  await press('.p2-offers [data-p2buy="up"]', '[data-p2act="buyok"]');
  // 6 levels played and 20 bought.
  expect([lastToast(), wordsAt('.p2-tier b')]).toEqual(['Premium Plus liberado: +20 níveis!', '26']);
  // The first bought level: its cell is reached, but its gold waits for play.
  await press('.p2-cell[data-p2sel="7"][data-side="free"]');
  expect(wordsAt('.p2-state')).toBe('O ouro deste nível vem quando você chegar nele jogando');
});

test('a voucher raises a part for good, and a kit the whole car for its days', async () => {
  const { game } = headless();
  await press('.p2-cell[data-p2sel="5"][data-side="prem"]', '[data-p2act="claim"]', '[data-p2act="parts"]');
  await press('[data-part="motor"]');
  expect(game.account.user?.perf).toMatchObject({ [game.look.model]: { motor: 1 } });
  expect(lastToast()).toContain('Motor subiu para o nível 1');
  // The list of parts is opened anew before and after the kit is used, as each use is followed by
  // a fresh look at it.
  await press('[data-p2act="parts"]', '[data-kit="0"]', '[data-p2act="parts"]');
  expect(wordsAt('.p2-sheet')).toContain(': Estágio 2 até 27/12');
  await press('#p2-sheet-close');
});

test('runs fill the missions', async () => {
  const { backEnd, game } = headless();
  const ana = backEnd.withToken(game.account.token ?? '');
  const report = await drive(backEnd, ana, 30_000);
  // Sent straight to the back end, past the client, which therefore learns of it only when the
  // screen is opened again.
  await ana.ok('POST /api/progress/run', { ...report, nearMisses: 300, escapes: 10, boostTime: 200 });
  await press('#p2-back');
  await openPass();
  await press('[data-p2tab="missions"]', '[data-p2m="1"]');
  const done = all('.p2m-row.ready').length;
  expect(done).toBeGreaterThan(1);
  await press('[data-p2act="mall"]');
  expect([all('.p2m-row.ready').length, all('.p2m-row.claimed').length]).toEqual([0, done]);
});

test('a mission is swapped for another, and only so often', async () => {
  await press('[data-p2m="1"]');
  const texts = () => all('.p2m-what > b').map(({ textContent }) => textContent);
  const before = texts();
  await press('[data-p2swap]');
  expect(texts()).not.toEqual(before);
  await press('[data-p2swap]');
  // Both swaps of the period are spent, so the buttons are gone.
  expect([all('[data-p2swap]').length, wordsAt('.p2-list > footer > span')]).toEqual([0, 'Trocas neste período 0/2']);
});

test('what the first season still owes is collected here too, its things before its gold', async () => {
  const { backEnd } = headless();
  // The clock goes back so that the XP falls into the first season, and then forward again to
  // where only its leftovers can be collected.
  backEnd.setTime('2026-10-10 12:00');
  await backEnd.admin('pass-xp', 'Ana', '30000');
  backEnd.setTime('2026-12-26 12:00');
  await press('#p2-back');
  await openPass();
  await press('[data-p2tab="levels"]', '[data-p2act="old"]');
  // The lookahead refuses a list that begins with an amount of gold; the gold has to follow after
  // the dot.
  expect(lastToast()).toMatch(/^Passe: (?!\d+ de ouro).+ · [\d.]+ de ouro/);
  expect(all('[data-p2act="old"]')).toEqual([]);
});

test('a purchase that was still open when its season ended buys nothing of the next', async () => {
  const { backEnd } = headless();
  await earnGems(200);
  await press('.p2-offers [data-p2buy="skip"]');
  backEnd.setTime('2027-02-08 00:01');
  const before = wallet();
  // The sheet dates from the season before. The refusal brings the new season's state, which
  // closes the sheet and shows level 0.
  await press('[data-p2act="buyok"]');
  expect([wallet(), lastToast()]).toEqual([before, 'Esta oferta mudou. Confira e compre de novo.']);
  expect([all('.p2-sheet').length, wordsAt('.p2-tier b')]).toEqual([0, '0']);
});

test("after a change of account nothing is left of the last one's pass", async () => {
  clear(headless().game.account);
  await headless().advance(ANSWERED_S);
  // The offers and the track are on this tab, and another one was last open.
  await press('[data-p2tab="levels"]');
  expect([wordsAt('.p2-tier b'), wordsAt('.p2-offers .primary'), all('.st-claimed').length]).toEqual([
    '0',
    'Entrar',
    0,
  ]);
});
