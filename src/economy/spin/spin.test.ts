/*
 * Plays the spin screen of a headless game against its test back end, with merit switched on or
 * off. `openPrizes` sets the switch and the tickets on the server, has the page fetch both, and
 * only then opens the screen; `press` clicks and lets game time pass. The assertions read the
 * page's words and the account.
 */
import { expect, test } from 'vitest';
import { refresh } from '@/account/client/session';
import { elById, isLaidOut } from '@/base/dom/elements';
import { setServerClock } from '@/base/serverClock';
import { fetchLaunch } from '@/shell/launch/launchConfig';
import { noteTrade } from '../../../server/economy/merit/meritOffers';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { wordsOf } from '../../../tests/support/game/pageWords';

const ANSWERED_S = 0.3;
const REEL_S = 5;

const headless = useHeadlessGame({ account: 'Ana' });

async function press(id: string, seconds = ANSWERED_S): Promise<void> {
  elById(id).click();
  await headless().advance(seconds);
}

async function openPrizes(merito: boolean): Promise<void> {
  const { backEnd, clock, game } = headless();
  backEnd.setSwitch('merito', merito);
  backEnd.give('Ana', { tickets: 12 });
  await clock.runUntil(fetchLaunch());
  await clock.runUntil(refresh(game.account));
  // `openSpin` waits for the panel before it shows the screen, so loading it here keeps the short
  // wait in `press` enough.
  await clock.runUntil((merito ? game.screens.spin : game.screens.spinOld).warm());
  await press('btn-spin');
}

test('a prize asks for merit, and says so', async () => {
  await openPrizes(true);
  expect([wordsOf('menu-spin'), wordsOf('merit-tickets')]).toEqual(['Prêmios de Mérito', '12']);
  expect(wordsOf('merit-go-ouro')).toBe('Falta mérito.');
});

test('of ten spins the best lands under the marker, and the haul lists them all', async () => {
  await openPrizes(false);
  const { game } = headless();
  expect([isLaidOut(elById('merit')), isLaidOut(elById('wheel'))]).toEqual([false, true]);
  const gold = game.account.user?.gold ?? 0;
  document.querySelector<HTMLElement>('#spin-count [data-n="10"]')?.click();
  await press('spin-go');
  expect(wordsOf('spin-result')).toBe('Girando...');
  await press('spin-go', REEL_S);

  const won = document.querySelectorAll('#spin-reel .won');
  // Counted from 0: the winner has to be the 39th tile of the reel, and no second tile may be
  // marked.
  expect([won.length, elById('spin-reel').children[38]]).toEqual([1, won[0]]);
  expect(wordsOf('spin-result')).toMatch(/^(.+! )?10 giros · /);
  const gained = (game.account.user?.gold ?? 0) - gold;
  expect(wordsOf('spin-haul-list')).toContain(`+${gained.toLocaleString('pt-BR')}`);
  expect(game.account.user?.tickets).toBe(14);
});

test('over Monday the limits of the week end, also for whoever leaves the prizes open', async () => {
  const { backEnd } = headless();
  // Two trades entered straight on the server use up the week's limit before the page fetches
  // anything.
  for (let trade = 0; trade < 2; trade++) noteTrade(backEnd.backEnd, backEnd.idOf('Ana'), 'ouro', '');
  await openPrizes(true);
  expect(wordsOf('merit-go-ouro')).toBe('Limite desta semana atingido.');
  backEnd.setTime('2026-10-19 00:01');
  // The page's server time has to follow the back end into Monday before the event makes it look
  // again.
  setServerClock(backEnd.backEnd.clock.now());
  document.dispatchEvent(new Event('visibilitychange'));
  await headless().until(() => wordsOf('merit-go-ouro') === 'Falta mérito.');
});
