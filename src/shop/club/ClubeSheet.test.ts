/*
 * Plays the club's sheet in a headless game against a test back end. Both tests order a Pix
 * charge, close the sheet, have the back end mark the charge as paid by the id in its code, and
 * look at what a later opening shows.
 */
import { expect, test, vi } from 'vitest';
import { afterLogin, clear } from '@/account/client/session';
import { HOUR_MS } from '@/base/durations';
import { openShop } from '@/shop/shopEntrance';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { pressAt, wordsAt } from '../../../tests/support/game/pageWords';

const headless = useHeadlessGame({ account: 'Ana' });

test('whoever is back from the bank two hours later is a member, and is not asked to pay again', async () => {
  const { backEnd, clock, game } = headless();
  backEnd.setSwitch('clube', true);
  const sheet = () => game.screens.shop.inst?.clube.inst;
  const open = async () => {
    await clock.runUntil(openShop(game, 'clube'));
    await headless().until(() => document.querySelector('#clube-code, #clube [data-act="pix"]'));
  };
  await open();
  pressAt('#clube [data-act="pix"]');
  await headless().until(() => document.querySelector('#clube-code'));
  sheet()?.close();
  // Somebody else had a look at the game meanwhile.
  const { token, user } = game.account;
  // Without the account the sheet is drawn for another player, so the next opening may not show
  // the code.
  clear(game.account);
  await clock.runUntil(Promise.resolve(sheet()?.open()));
  expect(document.querySelector('#clube-code')).toBeNull();
  sheet()?.close();
  afterLogin(game.account, { ok: true, token, user });
  await clock.runUntil(Promise.resolve(sheet()?.open()));
  sheet()?.close();

  // The id is the 24 hex digits between two slashes of the code, which is back now that its owner
  // is.
  const id = /\/([0-9a-f]{24})\//.exec(document.querySelector<HTMLTextAreaElement>('#clube-code')?.value ?? '')?.[1];
  await backEnd.admin('pay', String(id));
  const later = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 2 * HOUR_MS);
  // The first check fails offline. That is no "unpaid", so the charge stays and the Pix button
  // must not return.
  const network = vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('offline'));
  await clock.runUntil(Promise.resolve(sheet()?.open()));
  expect(document.querySelector('#clube [data-act="pix"]')).toBeNull();
  network.mockRestore();
  await headless().until(() => game.account.user?.clube?.active);
  await headless().advance(0.5);
  expect(wordsAt('#clube')).toContain('Ativo até');
  later.mockRestore();
});

test('what was paid for after the page was left is told when the shop opens', async () => {
  const { backEnd, clock, game } = headless();
  await clock.runUntil(openShop(game, 'clube'));
  await headless().until(() => document.querySelector('#clube [data-act="pix"]'));
  pressAt('#clube [data-act="pix"]');
  const code = () => document.querySelector<HTMLTextAreaElement>('#clube-code')?.value;
  await headless().until(code);
  game.screens.shop.inst?.clube.inst?.close();
  await backEnd.admin('pay', String(/\/([0-9a-f]{24})\//.exec(code() ?? '')?.[1]));
  // The club is not named here, yet its sheet has to tell of the payment.
  await clock.runUntil(openShop(game));
  await headless().until(() => wordsAt('#clube .club-message'));
});
