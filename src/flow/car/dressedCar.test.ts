/*
 * Drives a headless game to check when stripes, stickers and a tow strap show on a car. One look
 * carries all three: the first test follows it on the player's model into a race, the second on a
 * separately built far hull. The loaded painters are shared module state, so the check without
 * them has to come first.
 */
import { expect, test } from 'vitest';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import { setModelTier } from '@/cars/build/carLod';
import { livery } from '@/cars/build/liveryLoader';
import { loadLookModules } from '@/cars/build/lookModules';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { setLook } from '@/player/model/carModelSlot';
import { decalSurf, previewDecals, previewFaixas } from '@/player/model/liveryPreview';
import { stickerFields, stripeFields } from '../../../tests/support/cars/liveries';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';

const headless = useHeadlessGame();
const DRESSED = { ...LOOK_DEFAULTS, ...stripeFields('a-h'), ...stickerFields(), ts: 'rb1' };

test('a car is dressed once the painters are there, its race copy follows a preview, and a race takes off an unowned strap', async () => {
  const drive = headless();
  const { player, commands } = drive.game;
  const hasStrap = () => Boolean(player.model?.group.getObjectByName('towstrap'));
  // Without the painters both previews must decline with false instead of throwing.
  expect([livery.module, previewFaixas(player, DRESSED), previewDecals(player, DRESSED)]).toEqual([null, false, false]);

  setLook(player, DRESSED);
  await loadLookModules(DRESSED);
  await drive.until(() => Boolean(player.model?.decals?.mesh.visible && player.raceCopy.race));
  expect([player.model?.faixas?.mesh.visible, hasStrap()]).toEqual([true, true]);

  expect(decalSurf(player)?.light).toBe(false);

  // Model and key are kept to show that the preview repaints the same model: the key changes, the
  // object does not.
  const { model } = player;
  const dressedKey = model?.faixas?.key;
  expect(previewFaixas(player, { ...LOOK_DEFAULTS, ...stripeFields('k2') })).toBe(true);
  await drive.until(() => player.raceCopy.race !== null);
  expect(player.model).toBe(model);
  expect(model?.faixas?.key).not.toBe(dressedKey);
  expect(player.raceCopy.race?.faixas?.key).toBe(model?.faixas?.key);

  // An unowned strap shows in the menu only. In the race towFrame asks for ownership and passes no
  // code.
  commands.startMode('classic');
  await drive.until(({ state }) => state === 'running');
  expect(hasStrap()).toBe(false);
});

test('the far hull shows neither stripes nor stickers, even those that were still being built', async () => {
  await loadLookModules(DRESSED);
  const car = buildPlayerModel(DRESSED, 'low', { far: true });
  const seen = () => {
    const names: string[] = [];
    car.group.traverseVisible(({ name }) => /^(faixas|decals)$/.test(name) && names.push(name));
    return names;
  };
  // The tier changes before the stickers are finished, so they arrive on a hull that is already
  // far. Their own visible flag still turns true, which is why seen() uses traverseVisible: it
  // skips whatever lies under a hidden parent.
  setModelTier(car, 2);
  await headless().until(() => Boolean(car.decals?.mesh.visible));
  expect(seen()).toEqual([]);
  setModelTier(car, 0);
  expect(seen()).toEqual(['faixas', 'decals']);
});
