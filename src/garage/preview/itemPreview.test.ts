import { beforeAll, expect, test } from 'vitest';
import { refresh } from '@/account/client/session';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { type CarLook, paintOf } from '@/cars/look/carLook';
import { lookFrom } from '@/cars/owned/pageLooks';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { takeLook } from '../look/applyLook';
import { selectModel } from '../look/modelSwitch';
import { previewItem, stepPreview } from './itemPreview';

const headless = useHeadlessGame({ account: 'Ana' });

const FIXED_PAINT_CAR = Object.keys(CAR_SPECS).find((model) => CAR_SPECS[model].fixedPaint) ?? '';

function worn(): CarLook {
  const { want, shown } = headless().game.player.slot;
  return (want ?? shown)?.look as CarLook;
}

beforeAll(async () => {
  const { backEnd, clock, game } = headless();
  backEnd.give('Ana', { items: ['laser:farol', 'laser:rgb', 'tow:red'] });
  await clock.runUntil(refresh(game.account));
});

test.each<[item: string, own: Partial<CarLook>, shown: Partial<CarLook>]>([
  ['plate:custom', {}, { plateText: 'ANA' }],
  ['laser:farol', { laser: 'violet' }, { laser: 'violet' }],
  ['laser:farol', { laser: 'rgb' }, { laser: 'red' }],
  ['perso:escada', {}, { model: 'unico', esc: 1 }],
  ['turbo:ryu', {}, { sx: '00b20' }],
  ['tow:pink', { ts: 'rl1' }, { ts: 'rl6' }],
  ['car:rb_m5', {}, { model: 'rb_m5', paint: 'rainbow_s1' }],
  ['kit:premium', {}, { hood: 'blower', wing: 'triple' }],
  ['constructor:x', { paint: 'red' }, { paint: 'red' }],
])('%s on %o', (item, own, shown) => {
  const { game } = headless();
  takeLook(game, lookFrom(own));
  previewItem(game, item);
  expect(worn()).toMatchObject(shown);
  previewItem(game, null);
  expect([worn(), game.look, game.rig.showroom.on]).toEqual([lookFrom(own), lookFrom(own), false]);
});

test('a car is shown as the player would get it, without the parts of their own', () => {
  const { game } = headless();
  takeLook(game, lookFrom({ model: 'aero', wing: 'gt', hood: 'vents', rim: 'mesh' }));
  previewItem(game, 'x:hiperion');
  const shown = worn();
  selectModel(game, 'hiperion');
  expect([shown, shown.wing, shown.hood]).toEqual([game.look, 'stock', 'stock']);
  selectModel(game, 'aero');
  previewItem(game, null);
});

test('a paint shows on a car that comes in a fixed one', () => {
  const { game } = headless();
  takeLook(game, lookFrom({ model: FIXED_PAINT_CAR }));
  previewItem(game, 'paint:chrome');
  expect(paintOf(worn(), CAR_SPECS[FIXED_PAINT_CAR].fixedPaint)).toBe('chrome');
});

test('variants go round, and a race starts in the own car with the own flame', async () => {
  const { game } = headless();
  takeLook(game, lookFrom({}));
  previewItem(game, 'cars:all');
  stepPreview(game, -1);
  expect([worn().model, game.garage.preview.pvName]).toEqual(['barra70', `${CAR_SPECS.barra70.name} · 40 de 40`]);
  previewItem(game, null);
  await headless().until(({ siege }) => siege.cerco?.on === true, 20);
  previewItem(game, 'nitro:gold');
  await headless().advance(1);
  expect([game.player.nitroStyle.colour, game.player.nitroStyle.nitroShow > 0]).toEqual(['gold', true]);
  game.commands.startMode('classic');
  expect([worn().model, game.player.nitroStyle.colour, game.rig.showroom.on]).toEqual(['aero', 'blue', false]);
});

test('VIP shows its golden name over the car', () => {
  const { game } = headless();
  const { root } = game.player;
  const before = root.children.length;
  previewItem(game, 'vip:30');
  expect(root.children.slice(before).map(({ type }) => type)).toEqual(['Sprite']);
  previewItem(game, 'plate:custom');
  expect(root.children).toHaveLength(before);
  previewItem(game, null);
});
