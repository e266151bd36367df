/*
 * Plays whole purchases through a headless game against a fake store, from the tap to what the
 * player is told. One `FakeStore` serves the whole run: `beforeAll` ties it to the back end, and
 * its `buyer` decides whether a purchase goes through, is cancelled or waits for approval. That
 * setting stays as a test leaves it, so the order of the tests matters: the club test sets none
 * and buys with the one before it. The helpers read the page anew at every call, which lets
 * `until` poll them.
 */
import { beforeAll, expect, test } from 'vitest';
import { clear, refresh } from '@/account/client/session';
import { TOKEN_KEY } from '@/account/client/tokenKey';
import { elById, isUnhidden } from '@/base/dom/elements';
import { fetchLaunch } from '@/shell/launch/launchConfig';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { FakeStore } from '../../../tests/support/standIns/fakeStore';
import { openShop } from '../shopEntrance';

const headless = useHeadlessGame({ account: 'Ana' });
let store: FakeStore;

/**
 * A missing element reads as an empty string and runs of white space shrink to one blank, so a
 * poll can compare at once without asking whether the element is there yet.
 */
const text = (selector: string) => document.querySelector(selector)?.textContent?.replace(/\s+/g, ' ').trim() ?? '';
const pack = (item: string) => document.querySelector<HTMLButtonElement>(`[data-iap="corvena.${item}"]`);
const shopOf = () => {
  const shop = headless().game.screens.shop.inst;
  if (!shop) throw new Error('The shop did not load');
  return shop;
};

beforeAll(async () => {
  const { backEnd, clock } = headless();
  store = new FakeStore(backEnd, 'apple');
  // The switches have to be on before the launch is fetched on the next line, or the game would
  // start from an answer without them.
  for (const name of ['clube', 'clubeIos', 'ofertaDia', 'ofertaDiaIos'] as const) backEnd.setSwitch(name, true);
  await clock.runUntil(fetchLaunch());
});

// Covers `buyIap` followed by `backToWanted`. The wallet ends at 960, twice the pack's 480, which
// covers the 250 that the button of the wanted item then names.
test('in the iPhone app missing gems lead to the store, and its pack leads back to the item', async () => {
  const { game } = headless();
  await openShop(game, 'vip:30');
  elById('sheet-buy-coins').click();
  await headless().until(() => pack('coins.480'));
  expect([text('.shop-wanted'), text('.gem-packs + .shop-trust')]).toEqual([
    expect.stringContaining('VIP'),
    expect.stringContaining('App Store'),
  ]);
  pack('coins.480')?.click();
  // Read straight after the click, without waiting: `buyIap` marks the purchase and repaints the
  // list before its first await.
  expect([pack('coins.480')?.disabled, text('[data-iap="corvena.coins.480"] .coin-price')]).toEqual([true, 'Abrindo…']);
  await headless().until(() => shopOf().selected?.id === 'vip:30');
  expect([game.account.user?.gems, text('#sheet-buy-coins')]).toEqual([960, 'Usar 250']);
});

test('an offer of the day is reserved, paid at the price of its tier and celebrated', async () => {
  const { game } = headless();
  const offer = () => shopOf().stock.catalog.find(({ od }) => od);
  await openShop(game);
  // Opened twice because the offer's id is known only once the first opening has brought the
  // catalogue.
  await openShop(game, offer()?.id);
  expect([text('#sheet-price'), text('#sheet-buy')]).toEqual([expect.stringMatching(/^R\$ \d/), 'Comprar']);
  store.buyer = 'cancels';
  elById('sheet-buy').click();
  await headless().until(() => text('#sheet-buy') === 'Comprar');
  store.buyer = 'buys';
  // Worked out before the second press, since the purchase changes the balance. An offer without
  // `bundleGems` gives NaN, which no real balance equals. As the sum counts one bundle, it also
  // shows that the cancelled try credited nothing.
  const paid = (game.account.user?.gems ?? 0) + (offer()?.bundleGems ?? Number.NaN);
  elById('sheet-buy').click();
  await headless().until(() => isUnhidden(elById('sheet-done')));
  expect(game.account.user?.gems).toBe(paid);
});

test('whoever joins the club is welcomed on its sheet and over the game', async () => {
  const { game } = headless();
  await openShop(game, 'clube');
  await headless().until(() => document.querySelector('#clube [data-act="buy"]'));
  document.querySelector<HTMLElement>('#clube [data-act="buy"]')?.click();
  await headless().until(() => text('#clube').includes('Bem-vindo ao Clube Corvena!'));
  expect(game.hud.notices.toasts.textContent).toContain('Clube Corvena ativo');
  shopOf().clube.ui.close();
});

test('a guest signs in first, and what is approved later is told wherever the player is', async () => {
  const { game, backEnd } = headless();
  // Kept before `clear` signs the account out. Putting it back on the account and in local
  // storage, then refreshing, signs the player in again without the form.
  const { token } = game.account;
  clear(game.account);
  await openShop(game);
  await shopOf().openCoins();
  store.buyer = 'asks';
  pack('coins.100')?.click();
  // For a guest `buyIap` only notes the product and opens the account screen; the store is asked
  // after the return.
  await headless().until(() => game.hud.current === 'account');
  Object.assign(game.account, { token });
  localStorage.setItem(TOKEN_KEY, String(token));
  await refresh(game.account);
  elById('acc-back').click();
  await headless().until(() => text('[data-pane="diamantes"]').includes('aguardando aprovação'));
  shopOf().closeSheet();
  store.approve();
  await headless().until(() => game.hud.notices && document.body.textContent?.includes('compra da App Store entregue'));
  expect(await backEnd.admin('check')).toContain('Every wallet');
});

// `place` is more than a title: where it mentions the sheet, the sheet stays open and the news has
// to appear on it, otherwise the sheet is closed and a toast has to tell it. `told` is a function
// so that each poll reads the current text.
test.each([
  ['2026-10-21 12:00', 'on its open sheet', () => text('#sheet-done:not(.hidden) #done-text')],
  ['2026-10-29 12:00', 'wherever the player is', () => headless().game.hud.notices.toasts.textContent],
])('an offer of %s that is approved later tells of its car, %s', async (day, place, told) => {
  const { game, backEnd, clock } = headless();
  // The day has to be set before the shop opens, as the offer is picked from the catalogue loaded
  // then.
  backEnd.setTime(day);
  await openShop(game);
  await openShop(game, shopOf().stock.catalog.find(({ od }) => od)?.id);
  store.buyer = 'asks';
  elById('sheet-buy').click();
  await headless().until(() => text('#sheet-price-note').includes('aguardando aprovação'));
  if (!place.includes('sheet')) shopOf().closeSheet();
  store.approve();
  await clock.runUntil(Promise.resolve());
  await headless().until(() => told()?.includes('escolha o seu carro Rubi'));
});
