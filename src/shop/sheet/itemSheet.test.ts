/*
 * Plays the item sheet from outside, in a headless game with a test back end and the player Ana. A
 * test gives her gold, gems or items, opens an entry or wears it directly, and presses buttons by
 * their ids. Answers come asynchronously, so it waits for a condition before it reads words,
 * visible views, focus and the account. What is checked is mostly the order of things: busy at
 * once, charged once, and nothing painted for an item that is no longer open.
 */
import { expect, test } from 'vitest';
import { refresh } from '@/account/client/session';
import { elById, isUnhidden } from '@/base/dom/elements';
import { DAY_MS } from '@/base/durations';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { paintOf } from '@/cars/look/carLook';
import { lookFrom } from '@/cars/owned/pageLooks';
import { takeLook } from '@/garage/look/applyLook';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { press, wordsOf } from '../../../tests/support/game/pageWords';
import { openShop } from '../shopEntrance';
import { wearItem } from './wearItem';

const headless = useHeadlessGame({ account: 'Ana' });

const shown = (id: string) => isUnhidden(elById(id));

/**
 * Gives back the shop only once it is loaded, and throws otherwise, so that a failed load is not
 * mistaken for a wrong sheet.
 */
async function openItem(item: string) {
  const drive = headless();
  await openShop(drive.game, item);
  const shop = drive.game.screens.shop.inst;
  if (!shop) throw new Error('The shop did not load');
  return shop;
}

const settled = (condition: () => boolean) => headless().until(condition);

const focusedId = () => document.activeElement?.id;

test('a rim is bought with gold, put on at once and driven with; the second tap charges nothing', async () => {
  const { game, backEnd } = headless();
  backEnd.give('Ana', { gold: 1000 });
  const shop = await openItem('rim:blade');
  expect([wordsOf('sheet-name'), shown('sheet-buy-gold'), focusedId()]).toEqual(['Roda Lâmina', true, 'sheet-close']);
  press('sheet-buy-gold');
  // Read without waiting: `ask` marks the purchase and repaints the buttons before it awaits the
  // answer.
  expect([wordsOf('sheet-buy-gold'), elById<HTMLButtonElement>('sheet-buy-gold').disabled]).toEqual([
    'Comprando…',
    true,
  ]);
  // Falls on the disabled button. The balance checked below, less by a single price, shows that it
  // bought nothing.
  press('sheet-buy-gold');
  await settled(() => shown('sheet-done'));
  expect([wordsOf('spoken'), focusedId()]).toEqual(['Liberado! Roda Lâmina já está na sua garagem.', 'done-use']);
  expect(game.account.user?.gold).toBe(1000 - (shop.selected?.gold ?? 0));
  press('done-use');
  await settled(() => game.hud.current === 'garage');
  expect(game.look.rim).toBe('blade');
});

test('a colour of the interface is worn at once, in the menu', async () => {
  const { game, backEnd } = headless();
  backEnd.give('Ana', { item: 'ui:ciano' });
  // The gift is made in the back end; the refresh brings it to the account on the page before the
  // item is worn.
  await refresh(game.account);
  wearItem(game, 'ui:ciano');
  await settled(() => game.account.user?.uiCor === 'ciano');
  expect([game.hud.current, document.documentElement.dataset.uicor]).toEqual(['menu', 'ciano']);
});

test('a late answer paints nothing on the sheet of another item', async () => {
  const { game, backEnd } = headless();
  backEnd.give('Ana', { gold: 2000 });
  await openItem('rim:split10');
  press('sheet-buy-gold');
  // Opened without waiting for the first purchase, so its answer finds another entry selected.
  const other = await openItem('rim:mesh3');
  // Waits until the first rim is owned; otherwise the check below could pass merely because no
  // answer had come yet.
  await settled(() => game.account.owned.includes('rim:split10'));
  expect([other.selected?.id, shown('sheet-info'), shown('sheet-done')]).toEqual(['rim:mesh3', true, false]);
});

test('whoever is short is led to the gem pack that covers it, or told how gold is earned, until some arrives', async () => {
  const { game, backEnd } = headless();
  const shop = await openItem('vip:365');
  press('sheet-buy-coins');
  // With no gems 2400 are missing, which the pack of 1300 does not cover, so 2800 is expected.
  // With 1200 gems only 1200 are missing and 1300 is enough. Either way the VIP entry stays in
  // `wanted`.
  const missing = 2400 - (shop.account.user?.gems ?? 0);
  expect([shop.selected?.id, shop.wanted?.id]).toEqual([missing > 1300 ? 'coins:2800' : 'coins:1300', 'vip:365']);
  await openItem('cars:all');
  press('sheet-buy-gold');
  // Gold has no pack to lead to, so the sheet stays and the answer is a note. The pattern leaves
  // the amount open.
  expect(wordsOf('spoken')).toMatch(/^Faltam [\d.]+ de ouro\. Ouro você ganha jogando/);
  backEnd.give('Ana', { gold: 500_000 });
  await refresh(game.account);
  expect([wordsOf('sheet-buy-gold'), wordsOf('sheet-price-note')]).toEqual([
    expect.stringMatching(/^Usar/),
    expect.stringMatching(/^Seu saldo/),
  ]);
});

test('a deal that ended while its sheet was open is told, and paid only at the next press', async () => {
  const { game, backEnd } = headless();
  await openShop(game);
  const [deal] = game.screens.shop.inst?.stock.deals ?? [];
  backEnd.give('Ana', { gems: 500 });
  await openItem(deal.id);
  const gems = game.account.user?.gems ?? 0;
  // The open sheet still shows the deal's price, and that is the price the press sends. The
  // refusal makes `ask` refresh the account, and the button then asks for the full price.
  backEnd.advance(DAY_MS);
  press('sheet-buy-coins');
  await settled(() => wordsOf('sheet-buy-coins') === `Usar ${deal.wasGems}`);
  expect([wordsOf('sheet-price-note'), game.account.user?.gems]).toEqual([expect.stringContaining('mudou'), gems]);
  press('sheet-buy-coins');
  await settled(() => shown('sheet-done'));
  // A deal without `wasGems` makes this NaN, which no real balance equals, so the test fails
  // instead of passing with a price of zero.
  expect(game.account.user?.gems).toBe(gems - (deal.wasGems ?? Number.NaN));
});

test('a bought paint shows on a car that comes in a fixed one', async () => {
  const { game, backEnd } = headless();
  // Looked up in the catalogue, so the test depends on no particular model.
  const fixed = Object.keys(CAR_SPECS).find((model) => CAR_SPECS[model].fixedPaint) ?? '';
  backEnd.give('Ana', { items: ['paint:chrome', `x:${fixed}`] });
  await refresh(game.account);
  takeLook(game, lookFrom({ model: fixed }));
  wearItem(game, 'paint:chrome');
  expect(paintOf(game.look, CAR_SPECS[fixed].fixedPaint)).toBe('chrome');
  takeLook(game, lookFrom({}));
});
