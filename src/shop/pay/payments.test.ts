/*
 * Drives the real shop page against a test server, from the press on a buy button to the
 * celebration. Each test opens an item, lets the server mark the payment as paid or breaks the
 * connection, and then reads what the page says. Clocks and fetch are replaced only for the
 * stretch that needs it and restored after, because the waiting for an answer runs on both.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { login } from '@/account/api/signIn';
import { clear, refresh } from '@/account/client/session';
import { elById, isUnhidden } from '@/base/dom/elements';
import { fetchLaunch } from '@/shell/launch/launchConfig';
import { addPicks } from '../../../server/shop/offers/picks';
import { TEST_PASSWORD } from '../../../server/testing/TestServer';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { press, pressAt, wordsOf } from '../../../tests/support/game/pageWords';
import { leaveShop, openShop } from '../shopEntrance';

const headless = useHeadlessGame({ account: 'Ana' });

const shown = (id: string) => isUnhidden(elById(id));
const settled = (condition: () => boolean) => headless().until(condition);
/**
 * Setting a value from a script fires no input event, so one is sent for whatever listens to
 * typing.
 */
const type = (id: string, value: string) => {
  elById<HTMLInputElement>(id).value = value;
  elById(id).dispatchEvent(new Event('input'));
};

async function openItem(item: string) {
  const { game } = headless();
  await openShop(game, item);
  const shop = game.screens.shop.inst;
  if (!shop) throw new Error('The shop did not load');
  return shop;
}

// Kept charges outlive a test: an open one for coins:100 would be shown again where the next test
// expects a new one.
beforeEach(() => localStorage.removeItem('corvena.pix'));

test('a Pix pays for its own gems only, is shown again while it is open, and leads back to the wanted item', async () => {
  const { game, backEnd } = headless();
  const shop = await openItem('vip:30');
  press('sheet-buy-coins');
  expect(shop.selected?.id).toBe('coins:480');
  press('sheet-buy');
  // The button is repainted before the request is awaited, so this can be read without waiting.
  expect(wordsOf('sheet-buy')).toBe('Gerando o Pix…');
  await settled(() => shown('sheet-pay'));
  const { paymentId } = shop.payment;
  // The countdown rounds up to whole seconds, so a charge that is some milliseconds old still
  // reads 60:00.
  expect([wordsOf('pay-timer'), wordsOf('pay-value')]).toEqual(['60:00', 'R$ 19,90']);

  // Gems from elsewhere are no payment.
  backEnd.give('Ana', { gems: 600 });
  // The first question goes out 5 seconds after the charge is shown. The wait has to reach past
  // it, or the sheet would have had no chance to take the 600 gems for a payment.
  await headless().advance(6);
  expect([game.account.user?.gems, shown('sheet-pay')]).toEqual([600, true]);

  shop.closeSheet();
  await openItem('coins:480');
  press('sheet-buy');
  // Same player, item and creator with most of the hour left: the kept charge is reused, so no
  // second one is made.
  expect(shop.payment.paymentId).toBe(paymentId);
  await backEnd.admin('pay', paymentId);
  await settled(() => shown('sheet-done'));
  expect(wordsOf('done-text')).toContain('+960 diamantes');
  // Forgetting writes back the list without the charge, so the key stays and holds an empty list.
  expect(localStorage.getItem('corvena.pix')).toBe('[]');
  press('done-use');
  expect([shop.selected?.id, wordsOf('sheet-buy-coins')]).toEqual(['vip:30', 'Usar 250']);
});

test('only a "no" from after its hour ends a charge, so silence never lets the player pay twice', async () => {
  const { backEnd } = headless();
  const shop = await openItem('coins:100');
  press('sheet-buy');
  await settled(() => shown('sheet-pay'));
  await backEnd.admin('pay', shop.payment.paymentId);
  // Holds the clock one second past the end of the charge that is shown at the time of the call,
  // so it serves the second charge too.
  const toItsEnd = () => vi.spyOn(Date, 'now').mockReturnValue(shop.payment.expires + 1000);
  const clock = toItsEnd();
  const real = globalThis.fetch;
  // Only calls to the API fail; everything else that the page loads still goes through.
  const network = vi.spyOn(globalThis, 'fetch').mockImplementation((...request) => {
    return String(request[0]).includes('/api/') ? Promise.reject(new TypeError('offline')) : real(...request);
  });
  await headless().advance(2);
  // The time is up, yet the button still offers the old code: a question without an answer must
  // not expire the charge.
  expect([wordsOf('pay-timer'), wordsOf('shop-copy')]).toEqual(['00:00', 'Copiar código Pix']);
  // The next question gets its answer, and "paid" is looked at before the hour is, so a late
  // answer is still celebrated.
  network.mockRestore();
  await settled(() => shown('sheet-done'));

  clock.mockRestore();
  await openItem('coins:100');
  press('sheet-buy');
  await settled(() => shown('sheet-pay'));
  const laterClock = toItsEnd();
  // This second charge was never paid. The server can be reached and says no after the hour, which
  // is what changes the button.
  await settled(() => wordsOf('shop-copy') === 'Gerar outro Pix');
  laterClock.mockRestore();
});

test('a Pix that is paid on the road is celebrated at the next opening of the shop, as what it brought', async () => {
  const { backEnd, game } = headless();
  const shop = await openItem('coins:100');
  press('sheet-buy');
  await settled(() => shown('sheet-pay'));
  const { paymentId } = shop.payment;
  // A match may be found while the player waits for the bank.
  game.commands.startMode('classic');
  await settled(() => game.state === 'running');
  await backEnd.admin('pay', paymentId);
  await headless().advance(6);
  // The payment has arrived, but nothing may open over a running match.
  expect([shown('sheet-done'), shop.selected]).toEqual([false, null]);
  game.commands.toMenu();
  // These gems come between payment and celebration, and must not be counted into the +100 below.
  backEnd.give('Ana', { gems: 50 });
  await openShop(game);
  await settled(() => shown('sheet-done') && shop.selected?.id === 'coins:100');
  expect(wordsOf('done-text')).toMatch(/^\+100 diamantes/);
});

test('an offer of the day that is paid after the page was left is told at the next visit, and leads to its car', async () => {
  const { backEnd, game, clock } = headless();
  backEnd.setSwitch('ofertaDia', true);
  backEnd.setTime('2026-10-21 12:00');
  await clock.runUntil(fetchLaunch());
  const { stock } = await openItem('');
  const offer = stock.catalog.find(({ od }) => od);
  const shop = await openItem(offer?.id ?? '');
  press('sheet-buy');
  await settled(() => shown('sheet-pay'));
  const { paymentId } = shop.payment;
  // While an item is selected, a payment that arrives is held back for a later opening, so the
  // sheet is closed along with the shop.
  leaveShop(game);
  shop.closeSheet();
  await backEnd.admin('pay', paymentId);
  await openShop(game);
  await settled(() => shown('sheet-done'));
  expect([wordsOf('done-text'), wordsOf('done-use')]).toEqual([
    expect.stringContaining('escolha o seu carro Rubi'),
    'Escolher meu carro',
  ]);
});

test('the car pack that came with an offer can be chosen again after the connection failed', async () => {
  const { game, backEnd, clock } = headless();
  expect(game.screens.gift.ui.offersPack()).toBe(true);
  addPicks(backEnd.backEnd, backEnd.idOf('Ana'), 'pack', 1);
  await clock.runUntil(refresh(game.account));
  await clock.runUntil(game.screens.gift.warm());
  await clock.runUntil(Promise.resolve(game.screens.gift.ui.pickPack()));
  // Only the first request fails; the spy passes later ones on to the real fetch. So the first
  // press leaves the pack unowned and the gift open, and the second press takes it.
  const network = vi.spyOn(globalThis, 'fetch').mockRejectedValueOnce(new TypeError('offline'));
  // Registered at once, so that a failed expectation does not leave the spy to the next test.
  onTestFinished(() => network.mockRestore());
  for (const owned of [false, true]) {
    pressAt('#gift [data-pack="cars:jdm"]');
    await headless().advance(0.5);
    expect([game.account.owned.includes('cars:jdm'), shown('gift')]).toEqual([owned, !owned]);
  }
});

test('a lost answer charges a card once, and what one player typed and wanted is gone for the next', async () => {
  const { backEnd, game, clock } = headless();
  const shop = await openItem('coins:480');
  await settled(() => shown('sheet-buy-card'));
  press('sheet-buy-card');
  const fields = { name: 'Ana Souza', cpf: '52998224725', phone: '11900001111', email: 'ana@example.com' };
  for (const [field, value] of Object.entries(fields)) type(`buyer-${field}`, value);
  const { payWithCard } = await import('./card/cardPayment');
  shop.card.ip = '203.0.113.7';
  const before = game.account.user?.gems ?? 0;

  const real = globalThis.fetch;
  // The real request is finished before the error is thrown: the server has dealt with the
  // payment, and only the page believes that the line was dead.
  const lossy = vi.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    const answer = await real(...request);
    if (String(request[0]).includes('/api/card/pay')) throw new TypeError('The line is dead.');
    return answer;
  });
  await clock.runUntil(payWithCard(shop.card, 'tok-paid-0123456789abcdef', 'ANA SOUZA'));
  expect(wordsOf('card-status')).toContain('Sem conexão');
  lossy.mockRestore();
  // The card is sent again under a different token. The wallet must still grow by 480 once, not by
  // 960.
  await payWithCard(shop.card, 'tok-paid-fedcba9876543210', 'ANA SOUZA');
  await settled(() => shown('sheet-done'));
  expect(game.account.user?.gems).toBe(before + 480);
  expect(await backEnd.admin('check')).toContain('Every wallet');

  shop.wanted = shop.selected;
  clear(game.account);
  expect([elById<HTMLInputElement>('buyer-cpf').value, shop.wanted]).toEqual(['', null]);
});

test('whose session was ended elsewhere is asked to sign in, and does not wait for a Pix', async () => {
  const { backEnd, game, clock } = headless();
  await clock.runUntil(login(game.account, 'Ana', TEST_PASSWORD));
  await openItem('coins:100');
  // Ends the session on the server alone, so the page still believes that it is signed in when the
  // button is pressed.
  await backEnd.withToken(game.account.token ?? '').ok('POST /api/logout');
  press('sheet-buy');
  // The refused request signs the player out, so the sheet no longer counts as theirs. The button
  // has to be repainted all the same, or it would go on saying that it is busy.
  await settled(() => wordsOf('sheet-buy') === 'Entrar para comprar');
});
