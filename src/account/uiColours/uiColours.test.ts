/*
 * Plays through trying on, buying and saving interface colours with a headless game and its back
 * end. The tests share one signed-in account and run in order: the gems go from 160 to 100, up to
 * 250 and down to 0, and what one test buys the next ones own. Requests are held back where the
 * outcome depends on when an answer arrives.
 */
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { elById } from '@/base/dom/elements';
import { readText } from '@/base/storage';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { press } from '../../../tests/support/game/pageWords';
import { clear, refresh } from '../client/session';
import { chooseUiColour } from './uiColourChoice';

const headless = useHeadlessGame({ account: 'Ana' });

const worn = () => document.documentElement.dataset.uicor;
const lastToast = () => elById('toast').lastElementChild?.textContent;
/**
 * Both have to end: a purchase is followed by a choice, which is saved by a request of its own.
 */
const settled = () => headless().until(({ settingsUi: { colour } }) => !colour.purchase.busy && !colour.saving);

/** The next request waits until it is let through, refused, or carried out with its answer lost. */
function holdNextRequest(): (fate: 'pass' | 'refuse' | 'drop') => void {
  // Taken before the spy replaces it, so that a held request can still reach the real one.
  const realFetch = fetch;
  let decide = (_fate: string): void => {};
  const decided = new Promise<string>((resolve) => (decide = resolve));
  vi.spyOn(globalThis, 'fetch').mockImplementationOnce(async (...request) => {
    const fate = await decided;
    if (fate === 'refuse') return Response.json({ ok: false, error: 'Agora não.' });
    const answer = await realFetch(...request);
    // The server has done its work by now; only the caller sees a network error.
    return fate === 'drop' ? Response.error() : answer;
  });
  return decide;
}

beforeAll(async () => {
  const { game, backEnd } = headless();
  // Tops the account up to exactly 160, whatever it started with.
  backEnd.give('Ana', { gems: 160 - Number(game.account.user?.gems) });
  await refresh(game.account);
  await game.screens.settings.ui.open();
  press('set-tab-jogo');
  await headless().advance(0.2);
});
afterEach(() => vi.restoreAllMocks());

test('a locked colour is worn on trial until the screen closes, and the server will not keep it', async () => {
  const { game } = headless();
  press('uic-rosa');
  // A trial shows on the page but is not written to the device.
  expect([worn(), readText('corvena.uicor')]).toEqual(['rosa', null]);
  press('btn-settings-back');
  await headless().advance(0.1);
  expect(worn()).toBeUndefined();
  press('btn-settings');
  await chooseUiColour(game, 'rosa');
  expect([worn(), lastToast()]).toEqual([undefined, 'Não deu para trocar a cor: Você não tem essa cor.']);
});

test('a double press and a lost answer cost the price once, and too few gems buy nothing', async () => {
  const { account } = headless().game;
  press('uic-rosa');
  // Decided in advance: the first purchase is carried out but its answer is lost. The second round
  // asks again, and 160 - 60 = 100 shows that only one price was taken.
  holdNextRequest()('drop');
  for (let attempt = 0; attempt < 2; attempt++) {
    press('uic-buy');
    press('uic-buy');
    await settled();
  }
  expect([account.user?.gems, account.user?.uiCor, readText('corvena.uicor')]).toEqual([100, 'rosa', 'rosa']);
  press('uic-dourado');
  press('uic-buy');
  await settled();
  // The colour costs 120, so 100 gems are 20 short.
  expect([account.user?.gems, lastToast()]).toEqual([100, expect.stringContaining('falta juntar 20')]);
});

test('the pack puts on the colour that was being tried', async () => {
  headless().backEnd.give('Ana', { gems: 150 });
  press('uic-verde');
  press('uic-pack');
  expect(headless().game.settingsUi.colour.purchase.busy, 'so soon after "Comprar"').toBe(false);
  await headless().advance(1);
  press('uic-pack');
  await settled();
  // 100 gems left over and 150 given pay the 250 of the pack exactly.
  expect([headless().game.account.user?.gems, worn(), document.getElementById('uic-pack')]).toEqual([0, 'verde', null]);
});

test.each(['pass', 'refuse'] as const)('a late answer (%s) to an earlier choice leaves the later one', async (fate) => {
  const { game } = headless();
  // A different colour for each run: the second starts on laranja, so ending there would not tell
  // a kept choice from one taken back.
  const later = fate === 'pass' ? 'laranja' : 'dourado';
  const answer = holdNextRequest();
  press('uic-ciano');
  press(`uic-${later}`);
  answer(fate);
  await settled();
  expect([worn(), game.account.user?.uiCor]).toEqual([later, later]);
});

test('a success that comes after the sign-out stores nothing', async () => {
  const { game } = headless();
  const answer = holdNextRequest();
  const choosing = chooseUiColour(game, 'ciano');
  // Lets the request go out before the sign-out; otherwise the token check would keep it from
  // being sent at all.
  await headless().advance(0.1);
  clear(game.account);
  answer('pass');
  await choosing;
  expect([worn(), readText('corvena.uicor')]).toEqual([undefined, null]);
});
