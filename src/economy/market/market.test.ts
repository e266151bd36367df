/*
 * Plays the market through its page: a headless game is given a back end and a clock, buttons are
 * pressed, time is advanced, and the words on screen are compared. Ana sits at the screen and Bia
 * sells the one build that is looked at. The back end keeps its state from test to test, so their
 * order counts: what Ana buys in one test makes the same build free for her in the next.
 */
import { beforeEach, expect, test } from 'vitest';
import { login } from '@/account/api/signIn';
import { clear, refresh } from '@/account/client/session';
import { elById, isLaidOut } from '@/base/dom/elements';
import type { CarLook } from '@/cars/look/carLook';
import { lookFrom } from '@/cars/owned/pageLooks';
import { takeLook } from '@/garage/look/applyLook';
import { showScreen } from '@/hud/Hud';
import { TEST_PASSWORD, type TestPlayer } from '../../../server/testing/TestServer';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { wordsOf } from '../../../tests/support/game/pageWords';
import { openMarket } from './marketEntrance';

const LOOK = lookFrom({ model: 'kaze', paint: 'chameleon', neon: 'rgb' });
/**
 * Given to Bia so that she owns the paint and neon of the build she sells.
 */
const PARTS = ['paint:chameleon', 'neon:rgb'];
const PRICE = 170;
/**
 * Advanced after a press, so that the answer has come before the page is read.
 */
const ANSWERED_S = 0.3;

const headless = useHeadlessGame({ account: 'Ana' });
let bia: TestPlayer | undefined;

/**
 * A look that is still wanted counts before the one already shown.
 */
const worn = (): CarLook => {
  const { want, shown } = headless().game.player.slot;
  return (want ?? shown)?.look as CarLook;
};

/**
 * Takes the first match that is laid out, and throws if there is none, so a hidden button cannot
 * pass for a pressed one. Time advances after each press, so a later selector may name something
 * that an earlier press brings up.
 */
async function press(...selectors: string[]): Promise<void> {
  for (const selector of selectors) {
    const button = [...document.querySelectorAll<HTMLElement>(selector)].find(isLaidOut);
    if (!button) throw new Error(`Nothing shows for ${selector}`);
    button.click();
    await headless().advance(ANSWERED_S);
  }
}

beforeEach(async () => {
  const { game, backEnd, clock } = headless();
  // The players, their goods and the listing are made once and serve all the tests. The look, the
  // screen and the market's opening below are set anew for each.
  if (!bia) {
    backEnd.setSwitch('pecasBasicas', false);
    bia = await backEnd.signUp('Bia', { dev: 'biasphone00' });
    backEnd.give('Bia', { gems: 1000, items: PARTS });
    backEnd.give('Ana', { gems: 1000, items: ['paint:matte'] });
    await bia.ok('POST /api/market', { act: 'sell', look: LOOK, name: 'Noite', price: PRICE });
  }
  takeLook(game, lookFrom({ model: 'aero', paint: 'lime' }));
  showScreen(game.hud, 'menu');
  await clock.runUntil(openMarket(game));
});

// No time passes between the two clicks, so the answer is still on its way when the sheet closes.
// Had it been used, the car would be a kaze and not the aero.
test('an answer that comes after its sheet was closed changes nothing', async () => {
  document.querySelector<HTMLElement>('[data-listing]')?.click();
  elById('market-close').click();
  await headless().advance(ANSWERED_S);
  expect([worn().model, isLaidOut(elById('market-sheet'))]).toEqual(['aero', false]);
});

test('a sheet that is opened during another deal offers its own once that is done', async () => {
  const market = headless().game.screens.market.inst;
  let end = () => {};
  // The deal belongs to no sheet and lasts until `end` is called, so the sheet opened meanwhile is
  // one that `runDeal` has to repaint.
  const deal = market?.runDeal(null, () => new Promise<void>((resolve) => (end = resolve)));
  await press('[data-listing]');
  expect(wordsOf('market-go')).toBe('Comprando…');
  end();
  await deal;
  expect(wordsOf('market-go')).toBe('Comprar por 170');
});

test('a build stands in the showroom, is bought, and lies among the saved looks', async () => {
  const { game, clock } = headless();
  await clock.runUntil(game.screens.garage.warm());
  await press('[data-listing]');
  expect([worn().paint, game.rig.showroom.on]).toEqual(['chameleon', true]);
  expect(wordsOf('market-go')).toBe('Comprar por 170');
  await press('#market-go');
  expect(wordsOf('market-sheet')).toContain('Comprado! Você ganhou: Pintura Camaleão, Neon RGB.');
  expect(game.presetStore.list).toMatchObject([{ name: 'Noite', from: 'Bia', look: { model: 'kaze' } }]);

  // The button keeps its id but now carries the act `use`, so the second press leads to the
  // garage.
  await press('#market-go');
  expect([game.hud.current, game.look.paint]).toEqual(['garage', 'chameleon']);
});

test('an open sheet is priced anew for whoever signs in, and what another player buys meanwhile is not theirs', async () => {
  const { account } = headless().game;
  const ana = account.token;
  const { token } = await headless().backEnd.signUp('Caio');
  headless().backEnd.give('Caio', { gems: 1000 });
  await press('[data-listing]');
  // Ana owns the parts since the test before, so nothing is left to pay.
  expect(wordsOf('market-go')).toBe('Pegar a predefinição (grátis)');
  // Clicked without advancing the clock, so that the purchase is still under way when the account
  // changes. Caio then sees the full 170 and keeps his 1000 gems.
  elById('market-go').click();
  account.token = token;
  await refresh(account);
  await headless().advance(ANSWERED_S);
  expect([wordsOf('market-go'), account.user?.gems]).toEqual(['Comprar por 170', 1000]);
  // The tests that follow expect Ana to be signed in again.
  account.token = ana;
  await refresh(account);
});

test('the player lists a car for a fee, which comes back when the listing is withdrawn', async () => {
  const { game } = headless();
  const gems = game.account.user?.gems ?? 0;
  // Build 0 is the car as it stands, here the lime aero from the setup.
  await press('[data-mtab="sell"]', '[data-build="0"]');
  // The fee would be all that a car worth nothing brings.
  expect([document.getElementById('market-go'), wordsOf('market-sheet')]).toEqual([
    null,
    expect.stringContaining('Ninguém pagaria por este'),
  ]);
  // The matte paint was given to Ana in the setup, and with it the car is worth enough to be
  // listed.
  takeLook(game, lookFrom({ model: 'aero', paint: 'matte' }));
  await press('#market-close', '[data-mtab="sell"]', '[data-build="0"]');
  expect(wordsOf('market-go')).toBe('Anunciar · taxa 15');
  await press('#market-go');
  expect([wordsOf('market-body'), game.account.user?.gems]).toEqual([expect.stringContaining('1 / 5'), gems - 15]);
  // The button is pressed twice to withdraw. The 15 gems of the fee are then back, and the balance
  // is where it began.
  await press('[data-remove]', '[data-remove]');
  expect([wordsOf('market-body'), game.account.user?.gems]).toEqual([expect.stringContaining('Retirado'), gems]);

  // What one player sells is nothing for the next.
  clear(game.account);
  expect(wordsOf('market-body')).toContain('Entre para ver os seus anúncios');
});

test('whose session was ended elsewhere is asked to sign in, and not told that buying fails', async () => {
  const { game, backEnd, clock } = headless();
  // The test before cleared the account, so Ana has to sign in first.
  await clock.runUntil(login(game.account, 'Ana', TEST_PASSWORD));
  await press('[data-listing]');
  // Ends the session on the server alone. The page still takes Ana for signed in and offers the
  // purchase, and learns of it only by pressing.
  await backEnd.withToken(game.account.token ?? '').ok('POST /api/logout');
  await press('#market-go');
  await headless().until(() => wordsOf('market-go') === 'Entrar para comprar');
  expect(isLaidOut(elById('market-wallet'))).toBe(false);
});
