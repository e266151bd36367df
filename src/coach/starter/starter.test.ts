// A new player's first car, in the whole game.
import { expect, test } from 'vitest';
import { levelsOf } from '@/account/api/carPerformance';
import { register } from '@/account/api/signIn';
import { refresh } from '@/account/client/session';
import { topDialog } from '@/base/dom/dialogs';
import { elById } from '@/base/dom/elements';
import { HOUR_MS } from '@/base/durations';
import { removeKey } from '@/base/storage';
import { storeGfxPick } from '@/core/graphics/deviceBench';
import { enterFree } from '@/online/queue/queueEntry';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { LOOK_STYLES, styleLook } from './lookStyles';

/**
 * One headless game is shared by the tests below, and calling `headless()` inside a test gives the
 * drive for it.
 */
const headless = useHeadlessGame({ params: { fresh: '1', starter: '1' } });

/**
 * The cast hides a null: a selector that matches nothing in the dialog fails at the click that
 * follows.
 */
const tile = (selector: string) => elById('starter').querySelector(selector) as HTMLElement;

test('every alternative of every style is one that the starter car can wear', () => {
  for (const [index, { fields }] of LOOK_STYLES.entries()) {
    // The draws rise and fall one into each fifth of the range from 0 to 1, so up to five equally
    // likely alternatives are all met, in the order in which they are listed.
    const looks = [0, 0.21, 0.41, 0.61, 0.99].map((draw) => styleLook(index, () => draw));
    for (const [field, listed] of Object.entries(fields)) {
      const drawn = new Set(looks.map((look) => String(Reflect.get(look, field))));
      // A set keeps the order of first insertion and drops repeats, so joining it gives back the
      // listed text. An alternative that the car cannot wear would come out changed, and the two
      // texts would differ.
      expect([...drawn].join('/')).toBe(String(listed));
    }
  }
});

test('whoever is called onto the road before the first car is built is asked for it again', async () => {
  const drive = headless();
  const { game } = drive;
  // Joins free driving from wherever the game stands, checks that the showroom was put away, and
  // goes back to the menu with the car still unbuilt.
  const followFriend = async () => {
    enterFree(game);
    await drive.until(({ state }) => state === 'running', 20);
    expect(game.rig.showroom.on).toBe(false);
    game.commands.toMenu();
  };
  await game.screens.starter.warm();
  await drive.until(({ hud }) => hud.current === 'starter');
  await followFriend();
  // Without a stored pick the graphics question comes before the dialog, so this second departure
  // happens while `openStarter` is still waiting and the starter screen has not been shown.
  removeKey('corvena.gfxPicked');
  elById('btn-start').click();
  await drive.until(() => topDialog()?.id === 'gfx-pick', 5);
  await followFriend();
  // With a pick stored, `getReady` skips the question and the next press leads to the dialog.
  storeGfxPick('auto');
  elById('btn-start').click();
  await drive.until(({ hud }) => hud.current === 'starter', 5);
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
  // The order matters: a group and a category are opened before the tile in them is pressed, and
  // `#st-go` comes last because it ends the choosing.
  for (const selector of [...choices, '[data-value="gt"]:not(.is-tut)', '#st-go']) tile(selector).click();
  await drive.until(({ state }) => state === 'running');
  expect(game.player.slot.shown?.look).toMatchObject({ model: 'falke8', paint: 'chrome', wing: 'gt' });
  expect([game.runMode, game.rig.showroom.on]).toEqual(['chase', false]);

  game.commands.toMenu();
  expect(await register(game.account, 'Ana', 'senha-da-ana-1', true)).toBeNull();
  await drive.advance(3);
  // Back in the menu the slot shows the player's own look again. The wing was kept, while the
  // chrome paint belonged to the tutorial only.
  expect(game.player.slot.shown?.look).toEqual(game.look);
  expect(game.look).toMatchObject({ model: 'falke8', wing: 'gt', neon: 'purple', laser: 'off' });
  expect(game.look.paint).not.toBe('chrome');
  expect(levelsOf(game.account, 'falke8').type).toBe('turbo');

  // The back end's clock moves first, and the refresh then brings the account up to date: the
  // trial stands at 0 and the wing is still on.
  drive.backEnd.advance(HOUR_MS);
  await drive.clock.runUntil(refresh(game.account));
  expect([game.account.user?.basicTrial, game.look.wing]).toEqual([0, 'gt']);
});
