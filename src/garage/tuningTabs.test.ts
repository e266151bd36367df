// "Desempenho" and "Som" in the whole game, against the real server.
import { afterEach, expect, test } from 'vitest';
import { refresh } from '@/account/client/session';
import { elById } from '@/base/dom/elements';
import { useHeadlessGame } from '../../tests/support/game/headlessGame';
import { closeGarage, openGarage } from './garageEntry';
import { selectModel } from './look/modelSwitch';

/**
 * Drives the performance and sound tabs by clicking real elements, and checks the account, the
 * look and the running car. The tests share one pattern: `give` supplies gold or items, `openTab`
 * waits for the panel, and `tap` clicks with a pause after each click. Those pauses matter,
 * because some taps only count within a time limit.
 */
const headless = useHeadlessGame({ account: 'Ana' });

async function tap(...ids: string[]): Promise<void> {
  for (const id of ids) {
    elById(id).click();
    await headless().advance(0.2);
  }
}

/**
 * The reward is made on the server's side, so the session is refreshed before the game can know of
 * it.
 */
async function give(reward: { gold?: number; items?: string[] }): Promise<void> {
  headless().backEnd.give('Ana', reward);
  await refresh(headless().game.account);
}

/**
 * Loads the lazy modules first, so that waiting for the element does not also include their
 * import.
 */
async function openTab(tab: string, drawn: string): Promise<void> {
  await Promise.all([
    import('./performance/PerformanceUi'),
    import('./sound/SomPanel'),
    import('@/shop/ShopUi'),
    import('@/shop/ShopCounter'),
  ]);
  await openGarage(headless().game, tab);
  await headless().until(() => document.getElementById(drawn) !== null);
}

afterEach(() => closeGarage(headless().game));

test('only a second tap in time buys, and the next race is driven with what was bought', async () => {
  const { game } = headless();
  await give({ gold: 300 });
  expect(document.querySelector('#btn-garage .pfm-nudge:not(.hidden)')).not.toBeNull();
  await openTab('perf', 'pf-stage-1-gold');
  expect(document.querySelector('.pfm-nudge:not(.hidden)')).toBeNull();

  await tap('pf-stage-1-gold');
  // Long enough for the first tap to lapse, so the next one starts afresh.
  await headless().advance(3.5);
  // Tapping another button in between also breaks the pair, so neither gold purchase goes through.
  await tap('pf-stage-1-gold', 'pf-motor-1-gold', 'pf-stage-1-gems', 'pf-stage-1-gems');
  expect(game.account.user).toMatchObject({ gold: 300, perf: {} });
  await tap('pf-stage-1-gold', 'pf-stage-1-gold');
  // The stage cost 80 of the 300 gold, and it alone raises both `motor` and `susp` to 1.
  expect(game.account.user?.gold).toBe(220);
  await tap('pf-drift', 'pf-tire-drift-gold', 'pf-tire-drift-gold');

  closeGarage(game);
  game.commands.startMode('classic');
  await headless().until(({ state }) => state === 'running');
  expect(game.player.power.levels).toMatchObject({ motor: 1, susp: 1, tire: 'drift' });
  expect(game.player.drift2).not.toBeNull();
  game.commands.toMenu();
});

test('a lent car says why it cannot be improved', async () => {
  const { game, backEnd } = headless();
  await backEnd.admin('loan', 'Ana', 'cars:jdm', '600');
  // Gives some gold, so that an empty purse is not what disables the button.
  await give({ gold: 100 });
  await openTab('perf', 'pf-motor');
  selectModel(game, 'senko');
  expect(elById('perf-panel').textContent).toContain('Carro emprestado');
  expect(elById<HTMLButtonElement>('pf-motor-1-gold').disabled).toBe(true);
  selectModel(game, 'aero');
});

test('a locked sound part is played and then shown in the shop, and never enters the look', async () => {
  const { game } = headless();
  await openTab('som', 'som-4-b');
  await tap('som-4-b');
  // The flame is the fifth place of `sx`. The demo gets its own copy with `b` there, while the
  // look stays untouched.
  expect([game.kit.ecuDemo?.sx, game.player.exhaust?.fireCode]).toEqual(['0000b', 'b']);
  expect(game.tick.rpmOverride).not.toBeNull();
  await headless().advance(4);
  expect([game.kit.ecuDemo, game.player.exhaust?.fireCode]).toEqual([null, '0']);
  await tap('som-4-b');
  await headless().until(({ screens }) => screens.shop.inst?.selected);
  expect([game.screens.shop.inst?.selected?.id, game.look.sx]).toEqual(['fogo:roxo', undefined]);
  elById('sheet-close').click();
  await headless().until(({ garage }) => garage.garageOpen);
});

test('"Rajada longa" is shown with its whole rattle', async () => {
  const { game } = headless();
  await openTab('som', 'som-0-c');
  await tap('som-0-c');
  await headless().until(({ kit }) => kit.ecuDemo?.lifted);
  // The array must match in length too, so exactly one bang has a sound of its own.
  expect(game.kit.ecuDemo?.bf.bangs.filter(({ sound }) => sound)).toMatchObject([{ burst: -1 }]);
});

test("a shop turbo and the engine kit's take each other's place", async () => {
  const { game } = headless();
  await give({ items: ['kit:t333', 'turbo:kaze'] });
  expect([game.kit.voice.v8, game.kit.kitFx !== null]).toEqual([true, true]);
  await openTab('som', 'som-k1-1');
  await tap('som-2-a');
  // Picking the shop turbo clears the second digit of `k3s`, the kit's turbo, and leaves its other
  // parts on.
  expect(game.look).toMatchObject({ sx: '00a00', k3s: '10111' });
  const level = elById<HTMLInputElement>('som-level');
  level.value = '3';
  // Setting `value` from a script fires no event, so the change has to be sent by hand.
  level.dispatchEvent(new Event('change', { bubbles: true }));
  await headless().until(({ player }) => player.slot.shown?.look.sx === '00a30');
  await tap('som-k1-1', 'som-mist');
  // The kit's turbo empties the slot and the level goes with it, which leaves `sx` absent; the
  // mist then clears the last digit.
  expect([game.look.sx, game.look.k3s, game.kit.kitFx]).toEqual([undefined, '11110', null]);
});
