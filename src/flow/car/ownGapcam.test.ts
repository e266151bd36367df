/*
 * Takes the pole camera from an offer in the garage to a filmed race, by clicks and key presses in
 * a headless game. The tests depend on their order: the first leaves the garage open at the
 * camera's options, and the second begins there without opening it.
 */
import { expect, test } from 'vitest';
import { refresh } from '@/account/client/session';
import { elById, isUnhidden } from '@/base/dom/elements';
import { gapcam } from '@/cockpit/gapcam/gapcamLoader';
import { closeGarage, openGarage } from '@/garage/garageEntry';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';

const headless = useHeadlessGame({ account: 'Ana' });

const option = (selector: string) => document.querySelector(`.gc-opt ${selector}`) as HTMLInputElement;
const pressO = () => dispatchEvent(new KeyboardEvent('keydown', { code: 'KeyO' }));

/**
 * Time moves on a little after each click, so that what one click draws is there for the next
 * selector.
 */
async function press(...selectors: string[]): Promise<void> {
  for (const selector of selectors) {
    (document.querySelector(selector) as HTMLElement).click();
    await headless().advance(0.1);
  }
}

test('without the item the garage only offers it', async () => {
  const { clock, game } = headless();
  await clock.runUntil(openGarage(game));
  await press('[data-tab="extras"]', '[data-sub="gapcam"]');
  expect(['.gc-buy', '.gc-on', '.gc-tweaks'].map((part) => isUnhidden(option(part)))).toEqual([true, false, false]);
  // A mere offer downloads nothing and leaves the look without a pole.
  expect([gapcam.module, game.look.gc]).toEqual([null, undefined]);
});

test('a pole is set up in the garage, and the race is filmed from it for as long as the player wants', async () => {
  const { backEnd, clock, game } = headless();
  const { player, rig } = game;
  backEnd.give('Ana', { items: ['acc:gapcam'] });
  // The item is given on the server's side, so the client learns of it only by a refresh.
  await clock.runUntil(refresh(game.account));
  await press('.gc-on [data-value="on"]', '.gc-tweaks [data-value="r"]');
  const slider = option('[data-step="len"] input');
  slider.value = '9';
  // While the slider moves, input changes the label alone and the look keeps 53rt. The change
  // event then stores the 9 as the first character, which gives 93rt.
  slider.dispatchEvent(new Event('input'));
  expect([game.look.gc, option('.opt-label em').textContent]).toEqual(['53rt', '2,2 m · 30°']);
  slider.dispatchEvent(new Event('change'));
  expect(game.look.gc).toBe('93rt');
  const pole = () => player.model && gapcam.module?.gapcamOf(player.model);
  // The shorter one may have been fitted meanwhile.
  await headless().until(() => Number(pole()?.mount.len) > 2);
  expect(pole()?.mount.len).toBeCloseTo(2.2);
  closeGarage(game);

  // Pressed before the race, the key must not switch the camera on: the race still starts with
  // inGap false.
  pressO();
  game.commands.startMode('classic');
  await headless().until(({ state }) => state === 'running');
  expect([rig.inGap, isUnhidden(elById('btn-gapcam'))]).toEqual([false, true]);
  pressO();
  await headless().advance(0.5);
  expect([rig.inGap, rig.camera.near, elById('btn-gapcam').ariaPressed]).toEqual([true, 0.06, 'true']);
  expect(document.querySelector('#toast')?.textContent).toContain('Gapcam ligada · tecla O');
  // Its own race copy wears the pole too.
  expect(pole()).toBeTruthy();
  pressO();
  await headless().advance(0.1);
  expect(rig.inGap).toBe(false);
});
