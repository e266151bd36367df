// The career as a player meets it: from its card to a driven fase, its verdict and its pay, on the real back end.
import { expect, test, vi } from 'vitest';
import { clear, refresh } from '@/account/client/session';
import { closeDialogs } from '@/base/dom/dialogs';
import { elById } from '@/base/dom/elements';
import { showScreen } from '@/hud/Hud';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';

/**
 * The tests share this game and run in order: some begin on the sheet or map that the one before
 * left open.
 */
const headless = useHeadlessGame({ account: 'Ana' });

const gold = () => headless().game.account.user?.gold;
const sheetText = () => elById('cr-sheet').textContent ?? '';
const isOpen = (id: string) => document.getElementById(id)?.classList.contains('hidden') === false;

/**
 * Throws when nothing matches, so each press also checks that the button is there.
 */
function press(selector: string): void {
  const button = document.querySelector<HTMLElement>(selector);
  if (!button) throw new Error(`There is no ${selector}`);
  button.click();
}

const holdNitro = (type: 'keydown' | 'keyup') => dispatchEvent(new KeyboardEvent(type, { code: 'Space' }));

async function winWithoutLine(): Promise<() => void> {
  const drive = headless();
  // The line is cut only once the countdown runs, because preparing the attempt needs the server's
  // answer.
  await drive.until(({ state }) => state === 'countdown', 30);
  const line = vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('away'));
  await winFase();
  await drive.until(() => sheetText().includes('Sem internet'));
  // The verdict is judged on the device, so it shows although the server has not been told.
  expect(sheetText()).toMatch(/Vitória!|Escapou!/);
  // The caller decides when the line returns, and so which screen the late answer meets.
  return () => line.mockRestore();
}

/** With a free lane, and nitro as if the player had grazed cars all the way. */
async function winFase(): Promise<void> {
  const drive = headless();
  const { game } = drive;
  await drive.until(({ state }) => state === 'running', 30);
  drive.keepClearAt = game.player.x;
  // Refilled before each frame, so holding the key never runs the nitro dry.
  drive.beforeFrame = () => {
    game.player.boost = 1;
  };
  holdNitro('keydown');
  await drive.until(({ state }) => state === 'gameover', 90);
  holdNitro('keyup');
  // Undone here, or the next drive would start with this help still on.
  drive.beforeFrame = () => {};
  drive.keepClearAt = null;
}

test('a new player opens the map from its card, wins the first fase, is paid, and goes on to the next', async () => {
  const drive = headless();
  const before = gold() ?? 0;
  showScreen(drive.game.hud, 'modes');
  await drive.until(() => document.getElementById('carreira-card'));
  expect(elById('carreira-card').textContent).toContain('Comece pela fase 1');
  await drive.clock.runUntil(drive.game.screens.career.warm());
  press('.crh-map');
  await drive.until(() => document.querySelector('[data-fase="c1-02"]'));
  expect(elById('cr-sub').textContent).toBe('Capítulo 1 · 0/600 estrelas');
  // A locked fase still opens its sheet, which says that it is locked.
  press('#cr-road [data-fase="c1-02"]');
  expect(sheetText()).toContain('Bloqueada');
  press('#cr-sheet-close');
  press('#cr-road [data-fase="c1-01"]');
  expect(sheetText()).toContain('Primeira arrancada');
  press('#cr-start');
  await winFase();
  await drive.until(() => sheetText().includes('1ª vitória'));
  expect(sheetText()).toContain('Vitória!');
  const paid = (gold() ?? 0) - before;
  // Three sums are accepted, so the test does not hang on how well the drive went.
  expect([55, 76, 108]).toContain(paid);

  press('[data-act="run-next"][data-fase="c1-02"]');
  await drive.until(() => sheetText().includes('Correr'));
  // The gold is compared again to show that going on to the next fase pays nothing more.
  expect([drive.game.state, isOpen('carreira'), gold()]).toEqual(['menu', true, before + paid]);
  expect(elById('carreira-card').textContent).toContain('Fase 2');
});

test('closing the screen calls a start off, and so does going to another; a fase won without a line is paid in the lobby, and opens the next', async () => {
  const drive = headless();
  const before = gold() ?? 0;
  press('#cr-start');
  // Pressed before the server can answer the start. Once the answer is in, begin finds the screen
  // closed and drops the attempt, so no race starts.
  press('#cr-close');
  await drive.advance(3);
  expect([drive.game.state, drive.game.careerRun.crStart]).toEqual(['menu', null]);
  // Not awaited, so that the player can move to another screen while quick is still asking for the
  // current fase. It then sees that hud.current has changed and neither opens the map nor starts a
  // race.
  void drive.game.screens.career.ui.quick();
  showScreen(drive.game.hud, 'pass');
  await drive.advance(3);
  expect([drive.game.state, drive.game.careerRun.crStart, isOpen('carreira')]).toEqual(['menu', null, false]);
  showScreen(drive.game.hud, 'menu');

  await drive.game.screens.career.ui.open('c1-02', true);
  press('#cr-start');
  const bringBackLine = await winWithoutLine();
  press('#cr-result-close');
  // Both the result and the map are closed before the line returns, so the pay has to arrive
  // without the career screen open.
  press('#cr-close');
  bringBackLine();
  await drive.until(() => (gold() ?? 0) > before, 40);
  expect(elById('carreira-card').textContent).toContain('Fase 3');
});

test('a race that begins elsewhere is not drawn over by the map, which opens again afterwards', async () => {
  const drive = headless();
  const { screens, careerRun } = drive.game;
  await screens.career.ui.open();
  await drive.until(() => careerRun.crMap);
  // Closing the dialogs from outside aborts the visit, which makes the screen close its road, and
  // crMap goes back to null.
  closeDialogs();
  expect(careerRun.crMap).toBeNull();
  await screens.career.ui.open();
  await drive.until(() => careerRun.crMap);
});

test('with a pad the map goes along with the focus, so every fase can be reached', async () => {
  const drive = headless();
  const fase = (id: string) => document.querySelector<HTMLElement>(`#cr-road [data-fase="${id}"]`);
  await drive.until(() => fase('c1-03')?.hidden === false);
  dispatchEvent(new KeyboardEvent('keydown', { key: 'Tab' }));
  fase('c1-06')?.focus();
  await drive.until(() => fase('c1-03')?.hidden, 3);
  await drive.advance(1);
  // The fases on both sides of the focused one have to be showing, or the focus could not step on
  // in either direction.
  expect(['c1-05', 'c1-07'].map((id) => fase(id)?.hidden)).toEqual([false, false]);
});

test('the sheet tells of the police that a wanted driver meets, and an escape that ends the hunt offers no other, also when its answer comes late', async () => {
  const drive = headless();
  const { career } = drive.game.screens;
  const sheetAt = async (level: string) => {
    // The level changes on the server only. Opening the screen asks for the state again, which
    // brings it to the sheet.
    await drive.backEnd.admin('wanted', 'Ana', level);
    await career.ui.open('c1-01', true);
    const text = sheetText();
    // The sheet has to be closed, since open does not replace one that is already showing.
    press('#cr-sheet-close');
    return ['Sem polícia', 'mais viaturas'].map((words) => text.includes(words));
  };
  // Each pair tells whether the sheet says there is no police, then whether it speaks of more
  // cars. Level 3 gives the second text, level 1 the first.
  expect([await sheetAt('3'), await sheetAt('1')]).toEqual([
    [false, true],
    [true, false],
  ]);
  // The level is still 1 from the check above, which keeps this button shown, and one escape
  // brings it to 0.
  press('#cr-wanted');
  press('#cr-start');
  const bringBackLine = await winWithoutLine();
  bringBackLine();
  // The result is still on screen, so the late answer redraws it with the new level.
  await drive.until(() => sheetText().includes('nível 0'), 40);
  expect(document.querySelector('#cr-sheet [data-fase="fuga"][data-act="run-next"]')).toBeNull();
  press('#cr-result-close');
});

test('another player sees nothing of the last one, not even in a late answer, and a guest is asked to sign in', async () => {
  const drive = headless();
  drive.backEnd.give('Ana', { gold: 5000 });
  // The gold was given on the server, and the client has to fetch it before the parts sheet is
  // drawn from its user.
  await drive.clock.runUntil(refresh(drive.game.account));
  await drive.game.screens.career.ui.open();
  press('[data-act="pecas"]');
  press('#cr-sheet [data-act="buy"]');
  // Signs out while the purchase is still on its way. Its answer then finds another token and is
  // dropped, so it cannot bring Ana's career back.
  clear(drive.game.account);
  await drive.until(() => elById('cr-sub').textContent === 'Sem conta');
  // Leaves the late answer time to arrive before looking at what the guest sees.
  await drive.advance(1);
  expect(elById('cr-road').textContent).toContain('Entre na sua conta');
  expect(elById('carreira-card').textContent).toContain('Comece pela fase 1');
});
