/*
 * Drives the shop through its page, in a headless game with a simulated server and clock. The shop
 * is opened once before the tests, and taps then go through the same click listeners as a
 * player's. Most waiting is done by moving the game's clock on. The tests share that one shop and
 * account, so filters, category and purchases left by one are what the next starts from, and their
 * order matters.
 */
import { existsSync } from 'node:fs';
import { beforeAll, expect, test, vi } from 'vitest';
import { afterLogin, clear } from '@/account/client/session';
import { fetchLaunch } from '@/shell/launch/launchConfig';
import { dataText } from '@/shell/text/dataTexts';
import { useHeadlessGame } from '../../tests/support/game/headlessGame';
import { itemPerks } from './catalogue/itemPerks';
import { kindLabel } from './catalogue/kindLabel';
import { shopPlacements } from './catalogue/placements';
import type { ShopKind } from './catalogue/shopEntry';
import { leaveShop, openShop } from './shopEntrance';

const headless = useHeadlessGame({ account: 'Ana' });
const SWITCHES = ['perso2', 'perso2Temas', 'corNitro', 'escape2', 'adesivos', 'pecasBasicas'] as const;

const list = () => document.querySelector('#shop-list') as HTMLElement;
/**
 * Looked up anew at each call, because a render may replace the panes and an element kept from
 * before would be stale. It relies on `showPane` hiding all but one.
 */
const pane = () => list().querySelector('[data-pane]:not([hidden])') as HTMLElement;
/**
 * `closest` starts at the element itself, so this drops hidden cards as well as cards inside a
 * hidden group.
 */
const shown = (selector: string) =>
  [...pane().querySelectorAll<HTMLElement>(selector)].filter((element) => !element.closest('[hidden]'));
const shopOf = () => {
  const shop = headless().game.screens.shop.inst;
  if (!shop) throw new Error('The shop has not been opened');
  return shop;
};

/**
 * The short advance gives the work that a tap starts time to run. A selector that matches nothing
 * makes the test fail here, on null.
 */
async function press(selector: string): Promise<void> {
  (document.querySelector(selector) as HTMLElement).click();
  await headless().advance(0.1);
}

beforeAll(async () => {
  const { backEnd, clock, game } = headless();
  // The switches are set before the launch settings are fetched, and the money is given before the
  // shop opens, so that neither is loaded too early to show them.
  for (const name of SWITCHES) backEnd.setSwitch(name, true);
  backEnd.give('Ana', { gold: 5000, gems: 2000 });
  await clock.runUntil(fetchLaunch());
  await clock.runUntil(openShop(game));
});

test('everything on sale has a name, a picture and lines that say something', () => {
  const { catalog } = shopOf().stock;
  // Without a floor, an empty catalogue would pass the checks below.
  expect(catalog.length).toBeGreaterThan(100);
  // Catches a text key that was never translated, such as `loja.empty.all`, and a raw id, such as
  // `trails:all`.
  const bare = /^(item|loja|oferta|perso)\.|^[a-z]+:/;
  const faults = catalog.flatMap((entry) => {
    const perks = itemPerks(entry, { catalog, supporterDays: 7, firstPurchase: true });
    const texts = [dataText(entry.name), ...perks];
    const drawnOtherwise = ['vip', 'coins', 'bundle', 'basicpart'].includes(entry.kind);
    // The file name is formed as in `shopImageUrl`: `trails:all` becomes `trails-all.webp`. The
    // path is relative, so the tests have to run from the project's root.
    const picture = drawnOtherwise || existsSync(`public/shop/${entry.id.replaceAll(':', '-')}.webp`);
    // More than two texts means the name and at least two perks. `flatMap` removes one level of
    // arrays, so the double brackets keep each fault as one row, with its id and texts readable in
    // the failure.
    return texts.length > 2 && picture && !texts.some((text) => !text || bare.test(text))
      ? []
      : [[entry.id, picture, ...texts]];
  });
  expect(faults).toEqual([]);
  // Equality works both ways: it fails when a further kind has an entry without a place in the
  // list, and when every entry of a kind named here gets one.
  const unfiled = catalog.filter((entry) => shopPlacements(entry).length === 0).map(({ kind }) => kind);
  expect(new Set(unfiled)).toEqual(new Set(['bundle', 'passlv', 'basicpart', 'interior', 'interiorpack']));
  expect(kindLabel('of a newer server' as ShopKind)).toBe('');
});

test('a passing second writes the times and rebuilds nothing', async () => {
  const time = () => pane().querySelector('[data-deal-ends]')?.textContent;
  // Offers and news that were still on their way have arrived by then.
  await headless().advance(5);
  shopOf().refresh();
  const [first, before, markup] = [list().firstElementChild, time(), pane().childElementCount];
  expect(before).toMatch(/^\d\d:\d\d:\d\d$/);
  const later = Date.now() + 3000;
  // Three seconds ahead and then standing still, so the written time has to differ whatever moment
  // the test began at.
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => later);
  await headless().advance(1.1);
  shopOf().refresh();
  // Restored before the expectations, so that a failing one does not leave the false time to later
  // tests.
  clock.mockRestore();
  expect(time()).not.toBe(before);
  // `toBe` compares the node itself. A rebuilt list would fail even with identical content.
  expect(list().firstElementChild).toBe(first);
  expect(pane().childElementCount).toBe(markup);
});

test('the filters show what is owned, what is not, and one group alone', async () => {
  await press('[data-cat="visual"]');
  await press('[data-pane="visual"] [data-own="yes"]');
  expect(shown('.lj-card')).toEqual([]);
  expect(shown('.shop-empty')[0].textContent).toBe('Você ainda não tem nada daqui.');
  // The ownership filter has to be undone first. It holds along with the group, and with nothing
  // owned it would hide `rodas` too.
  await press('[data-pane="visual"] [data-own="all"]');
  await press('[data-pane="visual"] [data-sub="rodas"]');
  expect(shown('[data-grp]').map((group) => group.dataset.grp)).toEqual(['rodas']);
});

test('a link to the exclusive cars shows them, whatever the pane was filtered by', async () => {
  await press('[data-cat="carros"]');
  await press('[data-pane="carros"] [data-sub="pacotes"]');
  expect(shown('[data-grp="vitrine"]')).toEqual([]);
  await headless().clock.runUntil(shopOf().open('vitrine'));
  expect(shown('[data-grp="vitrine"]')).toHaveLength(1);
});

test('whoever signs in on the way is offered their own cars, and no longer those of a guest', async () => {
  const { account } = headless().game;
  const { token, user } = account;
  const cars = () => shopOf().stock.vitrine?.offers.map(({ id }) => id);
  // What the signed-in player is offered, kept for comparison: a guest has to get something else,
  // and the same login has to bring these back.
  const own = cars();
  clear(account);
  await headless().advance(0.5);
  expect(cars()).not.toEqual(own);
  afterLogin(account, { ok: true, token, user });
  await headless().advance(0.5);
  expect([cars(), shown('[data-grp="vitrine"] .vit-card:not(.is-locked)').length]).toEqual([own, own?.length]);
});

test('a collection is completed with a second tap, a late one only asks again, and a lost answer costs nothing', async () => {
  const { game } = headless();
  await press('[data-cat="pacotes"]');
  const button = '[data-pane="pacotes"] [data-col-buy="rua"]';
  const label = () => document.querySelector(button)?.textContent;
  await press(button);
  expect(label()).toContain('Toque de novo');
  // Long enough for the request to confirm to lapse, so the next tap asks again and does not buy.
  await headless().advance(4.5);
  expect(label()).toContain('Completar os 4');
  await press(button);
  const { fetch } = globalThis;
  // The request really reaches the server, which handles it, and only the answer is lost. The
  // `fetch` taken beforehand is the unreplaced one, so the call does not come back here.
  vi.spyOn(globalThis, 'fetch').mockImplementationOnce(async (...request) => {
    await fetch(...request);
    throw new TypeError('lost');
  });
  await press(button);
  // The wallet has told meanwhile that the gems are gone.
  Object.assign(game.account.user ?? {}, { gems: 0 });
  await headless().advance(0.5);
  // Asks and confirms once more. With no gems left in the wallet, this has to end in the completed
  // collection all the same.
  await press(button);
  await press(button);
  await headless().until(() => game.account.user?.owned.includes('plate:custom') === true);
  await headless().advance(0.5);
  expect(document.querySelector('[data-pane="pacotes"] [data-col="rua"] .col-note')?.textContent).toContain(
    'Coleção completa!',
  );
});

test('a shop that could not be reached is asked again by whichever category is pressed', async () => {
  const drive = headless();
  const away = vi.spyOn(globalThis, 'fetch').mockRejectedValue(new Error('No network'));
  await drive.clock.runUntil(shopOf().open());
  expect(list().textContent).toBe('Sem conexão com o servidor. Tente de novo.');
  away.mockRestore();
  await press('[data-cat="visual"]');
  // The pane may be missing while the list is still loading, hence the `?.` on each try.
  await drive.until(() => pane()?.dataset.pane === 'visual');
});

test('a link opens nothing once the player has left', async () => {
  const { game, clock } = headless();
  const opening = shopOf().open('trails:all');
  leaveShop(game);
  await clock.runUntil(opening);
  expect([shopOf().selected, game.garage.preview.shopItem]).toEqual([null, null]);
  // The same link with the player present does open, which shows that the first one was stopped by
  // the leaving and not by a dead id.
  await clock.runUntil(openShop(game, 'trails:all'));
  expect(shopOf().selected?.id).toBe('trails:all');
});
