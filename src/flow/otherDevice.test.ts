// Ana has a screen open on her phone, which is the game of this file, and uses up on the computer what it offers.
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { levelsOf, perfBuy } from '@/account/api/carPerformance';
import { refresh } from '@/account/client/session';
import { closeDialogs } from '@/base/dom/dialogs';
import { isLaidOut } from '@/base/dom/elements';
import { HOUR_MS } from '@/base/durations';
import { openGarage } from '@/garage/garageEntry';
import { fetchLaunch } from '@/shell/launch/launchConfig';
import { TEST_PASSWORD, type TestServer } from '../../server/testing/TestServer';
import { useHeadlessGame } from '../../tests/support/game/headlessGame';
import { wordsAt } from '../../tests/support/game/pageWords';

/**
 * Seconds of game time run after a press, so that the request it sends can be answered and drawn
 * before the next selector is looked up or an expectation reads the page.
 */
const ANSWERED_S = 0.6;
const NONCE = 'a-key-of-the-computer';

const headless = useHeadlessGame({ account: 'Ana' });
/**
 * Ana's second session. What it sends goes straight to the server, so the game on the phone learns
 * of it no sooner than its own next request.
 */
let computer: ReturnType<TestServer['withToken']>;

/**
 * Hidden copies of a button are passed over. Where no match is laid out the answer is undefined,
 * which the tests use as proof that something is not offered.
 */
const shown = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)].find(isLaidOut);

/**
 * Each selector is looked up when its turn comes, since an earlier press may be what brings up the
 * next button. A missing one throws at once and names itself.
 */
async function press(...selectors: string[]): Promise<void> {
  for (const selector of selectors) {
    const button = shown(selector);
    if (!button) throw new Error(`Nothing shows for ${selector}`);
    button.click();
    await headless().advance(ANSWERED_S);
  }
}

// One game and one account serve the whole file, so what a test changes on the server is still
// there for the next. The gold is given behind the game's back, hence the refresh at the end.
beforeAll(async () => {
  const { backEnd, clock, game } = headless();
  const { token } = await backEnd.guest.ok('POST /api/login', { name: 'Ana', password: TEST_PASSWORD });
  computer = backEnd.withToken(token);
  backEnd.give('Ana', { gold: 5000 });
  await fetchLaunch();
  await clock.runUntil(refresh(game.account));
});
afterEach(() => {
  closeDialogs();
  headless().game.commands.toMenu();
});

test('a phone that wakes offers no reward that was collected meanwhile, and knows the cars that were saved and the fases that were won', async () => {
  const { game, backEnd, clock } = headless();
  // The dot has to be lit beforehand, or its absence at the end would prove nothing.
  expect(wordsAt('#menu-pass-dot')).toBe('1');
  await clock.runUntil(game.screens.career.warm());
  await clock.runUntil(game.screens.career.ui.open());
  await backEnd.admin('career', 'Ana', 'c1-03');
  await computer.ok('POST /api/progress/daily', { nonce: NONCE });
  await computer.ok('POST /api/presets', { act: 'save', name: 'Noite', look: { ...game.look } });
  // While the argument is worked out the spy still passes through to the real clock. From then on
  // time stands still, one hour ahead, so that the waking page finds its knowledge old.
  const later = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + HOUR_MS);
  document.dispatchEvent(new Event('visibilitychange'));
  await headless().until(() => game.account.progressState?.daily.can === false && game.presetStore.list.length === 1);
  expect([shown('#menu-pass-dot'), wordsAt('#cr-sub')]).toEqual([undefined, 'Capítulo 1 · 2/600 estrelas']);
  later.mockRestore();
});

test('the career goes on where the computer has got to', async () => {
  const { backEnd, game, clock } = headless();
  await clock.runUntil(game.screens.career.warm());
  // The screen is made ready before the server moves the career, so what it holds is out of date
  // when quick() is called.
  await clock.runUntil(game.screens.career.ui.warm(true));
  await backEnd.admin('career', 'Ana', 'c1-02');
  // Not awaited, because the start itself is the sign to wait for: crBegin sets crStart before the
  // first frame under the veil.
  void game.screens.career.ui.quick();
  await headless().until(() => game.careerRun.crStart);
  expect(game.careerRun.crStart?.fase.id).toBe('c1-02');
});

test('an escape is driven at the level by which the server judges it, and not offered once the hunt is over', async () => {
  const { backEnd, game, clock } = headless();
  // Sets the level on the server first and then opens the panel, so that phone and server agree
  // until the test changes the level again.
  const openAt = async (level: string) => {
    await backEnd.admin('wanted', 'Ana', level);
    await clock.runUntil(game.screens.career.ui.open());
    await press('#cr-wanted');
  };
  await clock.runUntil(game.screens.career.warm());
  await openAt('1');
  // The panel still shows level 1. The fase that starts must carry the 3 that the server has by
  // now, and the goal of 2700 that belongs to it.
  await backEnd.admin('wanted', 'Ana', '3');
  await press('#cr-start');
  await headless().until(() => game.careerRun.crStart);
  expect(game.careerRun.crStart?.fase).toMatchObject({ procurado: 3, meta: 2700 });
  // Drops the attempt under way, since crBegin refuses a new one unless the game is between runs.
  game.commands.toMenu();

  await openAt('1');
  await backEnd.admin('wanted', 'Ana', '0');
  await press('#cr-start');
  expect([wordsAt('.cr-error'), shown('#cr-start')]).toEqual(['A polícia não está atrás de você.', undefined]);
});

test('a container that cannot be opened now, and a piece that is on another car by now, are shown as they are', async () => {
  const { backEnd, game, clock } = headless();
  // Two are needed: the computer starts one, and the phone then tries the other.
  for (let nth = 0; nth < 2; nth++) await backEnd.admin('container', 'Ana', 'mochila');
  await clock.runUntil(refresh(game.account));
  await clock.runUntil(openGarage(game));
  await clock.runUntil(game.screens.trunk.warm());
  await press('#btn-garage-trunk', '#trunk-cx-open');
  const [first, second] = (await computer.ok('GET /api/containers')).containers;
  await computer.ok('POST /api/containers', { act: 'start', id: second.id });
  await press(`[data-cx="${first.id}"] [data-act="start"]`);
  expect(wordsAt('.cx-msg')).toBe('Um container de cada vez: espere o outro terminar.');
  // Besides the message, the refusal must leave no bay with an enabled start button, although the
  // phone itself started nothing.
  expect(shown('.cx-bays [data-act="start"]:enabled')).toBeUndefined();

  // Moves the server on by an hour, so that the container started above can be opened.
  backEnd.advance(HOUR_MS);
  const pick = second.contents?.options?.[0].id;
  await computer.ok('POST /api/containers', { act: 'open', id: second.id, pick });
  await press('#cx-room-close');
  await clock.runUntil(refresh(game.account));
  // The piece is chosen on the phone while it still lies in the trunk. The computer then puts it
  // on falke8, and the phone's choice of aero comes too late.
  await press('[data-piece]');
  const [{ id }] = game.account.user?.trunk ?? [];
  await computer.ok('POST /api/portamalas', { act: 'install', id, car: 'falke8' });
  await press('[data-car="aero"]', '[data-act="ok"]');
  expect([wordsAt('.tk-error'), document.querySelector('[data-piece]')]).toEqual([
    'Esta peça já está instalada em outro carro.',
    null,
  ]);
});

test('an upgrade that the car has by now is refused once, and the next one offered', async () => {
  const { account } = headless().game;
  const upgrade = { part: 'motor', level: 1 } as const;
  await computer.ok('POST /api/perf/buy', { car: 'aero', currency: 'gold', nonce: NONCE, ...upgrade });
  // The phone has not heard of the purchase and asks for the same level. It bought nothing itself,
  // so the level 1 read afterwards must come from the server.
  const reply = await headless().clock.runUntil(perfBuy(account, 'aero', upgrade, 'gold'));
  expect([reply.ok, levelsOf(account, 'aero').motor]).toEqual([false, 1]);
});

test('a letter that was thrown away is gone at the first press', async () => {
  const { game, clock } = headless();
  await clock.runUntil(game.screens.mail.warm());
  // The letter is opened first, so that its claim button is still on the screen after the computer
  // has claimed and deleted it.
  await press('#btn-mail', '.ml-letter > .row');
  const [{ id }] = (await computer.ok('GET /api/mail')).mail;
  for (const act of ['claim', 'delete'] as const) await computer.ok('POST /api/mail', { act, id });
  await press('[data-ml="claim"]');
  expect(document.querySelector('.ml-letter')).toBeNull();
});

test('whoever has joined a clan elsewhere is led into it, and a tournament that was called off takes no entry', async () => {
  const { backEnd, game, clock } = headless();
  const bia = await backEnd.signUp('Bia');
  backEnd.give('Bia', { gold: 5000 });
  const look = { desc: '', color: 'cyan', icon: 'wolf', join: 'open' } as const;
  const founded = await bia.ok('POST /api/clan', { act: 'create', name: 'Lobos', tag: 'LOB', ...look });
  await clock.runUntil(game.screens.community.warm());
  const community = game.screens.community.inst;
  await clock.runUntil(game.screens.community.ui.open('clan'));
  await headless().until(() => shown('[data-cm="clan-view"]'));
  await press('[data-cm="clan-view"]');
  // The reply need not contain a clan, so the type has to be narrowed; without one the id falls to
  // 0. Ana is a member from here on, while the phone still offers to join.
  await computer.ok('POST /api/clan', { act: 'join', id: ('clan' in founded && founded.clan?.id) || 0 });
  await press('[data-cm="clan-join"]');
  expect([community?.pane, community?.player.mine?.clan?.name]).toEqual(['chat', 'Lobos']);
  closeDialogs();

  await backEnd.admin('role', 'Bia', 'influencer');
  const cfg = { mode: 'survival', traffic: 'normal', police: 'sem', biome: 'sem' } as const;
  // Reckoned from the server's clock, because an earlier test moves the server on and the time of
  // this machine may lie behind it.
  const at = backEnd.backEnd.clock.now() + HOUR_MS;
  const { t } = await bia.ok('POST /api/torneios/criar', { title: 'Copa', at, max: 16, car: 'cars:br', cfg });
  await clock.runUntil(game.screens.tournaments.warm());
  void game.screens.tournaments.ui.open();
  await headless().until(() => shown(`#tn-t-${t.id}`));
  await press(`#tn-t-${t.id}`);
  // Called off while its page is open on the phone, so the button pressed next is one that the
  // server no longer honours.
  await bia.ok('POST /api/torneios/cancelar', { id: t.id });
  await press('#tn-inscrever');
  expect([wordsAt('#tn-msg'), shown('#tn-inscrever')]).toEqual(['As inscrições deste torneio acabaram.', undefined]);
});
