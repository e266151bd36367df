// A new player's first car, in the whole game.
import { expect, test } from 'vitest';
import { levelsOf } from '@/account/api/carPerformance';
import { register } from '@/account/api/signIn';
import { elById } from '@/base/dom/elements';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { LOOK_STYLES, styleLook } from './lookStyles';

/**
 * Tests the styles' alternatives by themselves, then clicks through the starter screen into a race
 * and registers an account afterwards. The second test compares the look shown on the car with the
 * saved one, since the chrome belongs to the first and must not reach the second.
 */
const headless = useHeadlessGame({ params: { fresh: '1', starter: '1' } });

const tile = (selector: string) => elById('starter').querySelector(selector) as HTMLElement;

test('every alternative of every style is one that the starter car can wear', () => {
  for (const [index, { fields }] of LOOK_STYLES.entries()) {
    // One draw from each fifth of the range from 0 to 1, so that different alternatives come up.
    const looks = [0, 0.21, 0.41, 0.61, 0.99].map((draw) => styleLook(index, () => draw));
    for (const [field, listed] of Object.entries(fields)) {
      const drawn = new Set(looks.map((look) => String(Reflect.get(look, field))));
      // A set keeps the order of first appearance, so the alternatives must come out complete and
      // in their listed order.
      expect([...drawn].join('/')).toBe(String(listed));
    }
  }
});

test('the tutorial is driven in chrome, and the rest of the car is kept, also by a new account', async () => {
  const drive = headless();
  const { game } = drive;
  await game.screens.starter.warm();
  await drive.until(({ hud }) => hud.current === 'starter');
  const choices = [
    '[data-cat="special"]',
    '.is-tut[data-value="chrome"]',
    '[data-group="carroceria"]',
    '[data-cat="wing"]',
  ];
  // `tile` searches again before each click, so a choice may redraw the screen for the next one.
  for (const selector of [...choices, '[data-value="gt"]:not(.is-tut)', '#st-go']) tile(selector).click();
  await drive.until(({ state }) => state === 'running');
  expect(game.player.slot.shown?.look).toMatchObject({ model: 'falke8', paint: 'chrome', wing: 'gt' });
  expect([game.runMode, game.rig.showroom.on]).toEqual(['chase', false]);

  game.commands.toMenu();
  expect(await register(game.account, 'Ana', 'senha-da-ana-1', true)).toBeNull();
  await drive.advance(3);
  expect(game.player.slot.shown?.look).toEqual(game.look);
  expect(game.look).toMatchObject({ model: 'falke8', wing: 'gt', neon: 'purple', laser: 'off' });
  expect(game.look.paint).not.toBe('chrome');
  expect(levelsOf(game.account, 'falke8').type).toBe('turbo');
});
