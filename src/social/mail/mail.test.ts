/*
 * Plays the mailbox and the gift screen by clicking through the page, with a back end that answers
 * the game's requests and whose clock can be moved. Bia, the second player, is signed up once and
 * acts through server calls, while Ana's side goes through the screens. Letters, items and gems
 * carry over between the tests, so amounts are compared with what was there before, and each test
 * closes what it opened. The last test ends Ana's session, so tests that need her signed in belong
 * above it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { clear } from '@/account/client/session';
import { elById, isLaidOut, isUnhidden } from '@/base/dom/elements';
import type { TestPlayer } from '../../../server/testing/TestServer';
import { DAY_MS } from '../../../server/time/calendar';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { wordsAt } from '../../../tests/support/game/pageWords';

const ANSWERED_S = 0.5;
const LETTER_AFTER_MS = 20 * 60_000;
const ITEM = 'paint:matte';

const headless = useHeadlessGame({ account: 'Ana' });
/**
 * Set by the first `beforeEach` and kept for the whole run.
 */
let bia: TestPlayer | undefined;

const gems = () => headless().game.account.user?.gems ?? 0;

/**
 * Selectors are pressed in order, and each is looked up only after the one before has had half a
 * second to take effect, so one call can open a dialog and press a button inside it. Matches that
 * are not laid out are passed over.
 */
async function press(...selectors: string[]): Promise<void> {
  for (const selector of selectors) {
    const button = [...document.querySelectorAll<HTMLElement>(selector)].find(isLaidOut);
    if (!button) throw new Error(`Nothing shows for ${selector}`);
    button.click();
    await headless().advance(ANSWERED_S);
  }
}

/** Closes it, and answers what it said. */
async function revealed(): Promise<string | undefined> {
  // The stage appears some time after the press, and its words must be read before the button
  // closes it.
  await headless().until(() => document.querySelector('.st3-stage.shown'));
  const said = wordsAt('.st3-card');
  await press('.st3-go');
  return said;
}

/** The server hears the next request, and its answer is lost. */
function loseAnswer(): void {
  // Taken before the spy is set; a call to `globalThis.fetch` inside the mock would not reach the
  // real one.
  const { fetch } = globalThis;
  vi.spyOn(globalThis, 'fetch').mockImplementationOnce(async (...request) => {
    await fetch(...request);
    throw new TypeError('lost');
  });
}

beforeEach(async () => {
  const { backEnd, game, clock } = headless();
  // Friendship and gems are set up once, as the back end keeps them from one test to the next.
  if (!bia) {
    bia = await backEnd.signUp('Bia', { dev: 'biasphone00' });
    await bia.ok('POST /api/friends', { act: 'add', name: 'Ana' });
    await backEnd.withToken(game.account.token ?? '').ok('POST /api/friends', { act: 'accept', name: 'Bia' });
    backEnd.advance(4 * DAY_MS);
    for (const name of ['Ana', 'Bia']) backEnd.give(name, { gems: 2000 });
  }
  await clock.runUntil(game.screens.mail.warm());
  // Fetches what the server has written since the last request, so that each test starts from a
  // current list and badge.
  await clock.runUntil(Promise.resolve(game.screens.mail.ui.refresh()));
});

test('the welcome letter is counted on the lobby, and its reward is revealed and collected once', async () => {
  const { game } = headless();
  const { gold = 0 } = game.account.user ?? {};
  expect(wordsAt('#mail-badge')).toBe('1');
  await press('#btn-mail', '.ml-letter > .row', '[data-ml="claim"]');
  expect(await revealed()).toContain('Bem-vindo ao Corvena!Correio +1.000 de ouro+20 diamantes2 cones');
  expect([game.account.user?.gold, wordsAt('.ml-state')]).toEqual([gold + 1000, 'Coletado']);
  expect([isUnhidden(elById('mail-badge')), isUnhidden(elById('mail-all'))]).toEqual([false, false]);
  game.screens.mail.ui.hide();
});

test("a friend's words stay text; the gift is opened, and one that is owned already goes back", async () => {
  const { game, clock } = headless();
  const send = () => bia?.ok('POST /api/gift', { act: 'send', to: 'Ana', item: ITEM, msg: 'Para <i>ti</i>' });
  await send();
  await press('#btn-mail', '.ml-letter.new > .row');
  expect(wordsAt('.ml-from')).toBe('Bia mandou um presente para você:Para <i>ti</i>');
  await press('.ml-box');
  expect(await revealed()).toContain('Presentede Bia Pintura Preto fosco');
  expect(game.account.user?.owned).toContain(ITEM);

  // Read after the first gift is paid, so an equal sum at the end means that the second one was
  // refunded in full.
  const before = bia?.user().gems;
  await send();
  await clock.runUntil(Promise.resolve(game.screens.mail.ui.refresh()));
  await press('.ml-letter.new > .row', '.ml-box');
  expect(wordsAt('.toast-item:last-child')).toBe('Você já tinha esse item: o presente voltou para Bia.');
  expect([bia?.user().gems, document.querySelector('.ml-letter.new')]).toEqual([before, null]);
  game.screens.mail.ui.hide();
});

test('what is unwrapped when the player is on the road by now is told, and not staged over it', async () => {
  const { game, clock } = headless();
  await bia?.ok('POST /api/gift', { act: 'send', to: 'Ana', item: 'paint:chrome' });
  await clock.runUntil(Promise.resolve(game.screens.mail.ui.refresh()));
  await press('#btn-mail', '.ml-letter.new > .row');
  const { fetch } = globalThis;
  let arrive = () => {};
  const way = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  // The server handles the request at once, but its answer is held until `arrive` is called, which
  // leaves time to start a race in between.
  vi.spyOn(globalThis, 'fetch').mockImplementationOnce(async (...request) => {
    const answer = await fetch(...request);
    await way;
    return answer;
  });
  await press('.ml-box');
  // Leaving the menu hides the mailbox, so it is no longer open when the answer comes.
  game.commands.startMode('classic');
  arrive();
  await headless().until(() => game.hud.notices.toasts.textContent?.includes('Cromado preto'));
  expect(document.querySelector('.st3-stage, .st3-hold')).toBeNull();
  game.commands.toMenu();
});

test('a gift whose answer was lost is paid once; another message makes another gift; a cancelled one pays back', async () => {
  const { game, clock } = headless();
  const had = gems();
  await clock.runUntil(game.screens.gifts.ui.open({ to: 'Bia', item: ITEM }));
  const price = Number(wordsAt('#gf-send .amt'));
  loseAnswer();
  // The first press is paid but its answer is lost; the second repeats the same gift and must not
  // be charged again.
  await press('#gf-send', '#gf-send');
  expect([wordsAt('.gf-sent p'), gems()]).toEqual([expect.stringContaining('para Bia'), had - price]);

  await press('#gf-again', `[data-gf="item"][data-v="${ITEM}"]`);
  loseAnswer();
  await press('#gf-send');
  const field = elById<HTMLInputElement>('gf-msg');
  field.value = 'Parabéns!';
  // Setting `value` from a script fires no event, so the screen would not notice the new message
  // without this one.
  field.dispatchEvent(new Event('input', { bubbles: true }));
  await press('#gf-send');
  // One price for the first gift, one for the second, whose answer was lost, and one more because
  // the changed message made it a different gift.
  expect(gems()).toBe(had - 3 * price);

  await press('#gf-tab-history', '[data-gf="cancel"]');
  expect([wordsAt('.gf-note'), gems()]).toEqual([`Presente cancelado: ${price} diamantes voltaram.`, had - 2 * price]);
  await press('#gf-close');
});

test('over midnight a gift may cost more than its button says: it is not sent, and the button tells the new price', async () => {
  const { game, backEnd, clock } = headless();
  const { items = [] } = (await bia?.ok('POST /api/gift', { act: 'list' })) ?? {};
  const { deals } = await backEnd.guest.ok('GET /api/shop');
  // A deal of the day that can also be given as a gift, so that its price changes when the day
  // does.
  const deal = deals.find(({ id }) => items.includes(id));
  await clock.runUntil(game.screens.gifts.ui.open({ to: 'Bia', item: deal?.id }));
  const had = gems();
  // Only the server's day moves on; the open screen still shows the price of the deal.
  backEnd.advance(DAY_MS);
  await press('#gf-send');
  expect([wordsAt('.gf-note'), wordsAt('#gf-send .amt')]).toEqual([
    `O preço mudou: agora são ${deal?.wasGems} diamantes. Confira e toque de novo.`,
    String(deal?.wasGems),
  ]);
  expect(gems()).toBe(had);
  await press('#gf-send');
  expect(gems()).toBe(had - (deal?.wasGems ?? 0));
  await press('#gf-close');
});

test('the letter of an unpaid Pix comes while the phone sleeps in the lobby, and brings its code up again', async () => {
  const { game, backEnd } = headless();
  // The charge is made with Ana's token but outside the game's screens, so the code shown at the
  // end has to come by way of the letter.
  const ana = backEnd.withToken(game.account.token ?? '');
  const { copyPaste } = await ana.ok('POST /api/shop/pix', { item: 'vip:30' });
  const count = () => Number(wordsAt('#mail-badge'));
  const before = count();
  backEnd.advance(LETTER_AFTER_MS);
  // The device's clock must jump as well: the mailbox asks again only when its letters are older
  // than two minutes, and 20 have now passed.
  const later = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + LETTER_AFTER_MS);
  document.dispatchEvent(new Event('visibilitychange'));
  await headless().until(() => count() > before);
  later.mockRestore();
  await press('#btn-mail', '.ml-letter.new > .row', '[data-ml="pix"]');
  expect(elById<HTMLTextAreaElement>('pxl-code').value).toBe(copyPaste);
  expect(isUnhidden(elById('mail'))).toBe(false);
  await press('#pxl-later');
});

test('the letters of one player are gone when they leave', async () => {
  const { game } = headless();
  await press('#btn-mail');
  // Makes sure that there were letters to lose, or the check for none would prove nothing.
  expect(document.querySelectorAll('.ml-letter').length).toBeGreaterThan(0);
  // Also from a mailbox that is open, as when the session ends elsewhere.
  clear(game.account);
  // Checked with no waiting in between: the open list and the badge are emptied as soon as the
  // session is cleared, without a request.
  expect([document.querySelector('.ml-letter'), isUnhidden(elById('mail-badge'))]).toEqual([null, false]);
  game.screens.mail.ui.hide();
  await press('#btn-mail');
  expect(wordsAt('#mail-list')).toMatch(/^Entre na sua conta/);
});
