/*
 * Checks which lacking items a look is reported with, and what single items are called. Looks are
 * built through `lookFrom`, so they are filled with defaults and sanitised before they are judged.
 */
import { expect, test } from 'vitest';
import type { CarLook } from '@/cars/look/carLook';
import { itemDisplayName, lookLockReasons, lookModelLocked } from './lookLocks';
import { lookFrom, setOwnerProvider } from './pageLooks';

const SHOP_LOOK = { paint: 'chrome', neon: 'rgb', rim: 'blade' };

// Order counts in the comparison. VIP alone opens the chrome paint, RGB neon and blade rim, but
// not the Sakura paint, rose-gold wheels or RGB laser.
test.each<[Partial<CarLook>, vip: boolean, owned: string[], reasons: string[]]>([
  [{ wing: 'unica', ts: 'rl1', paint: 'hw26_abobora' }, false, [], []],
  [SHOP_LOOK, false, [], ['Pintura Cromado preto', 'Neon RGB', 'Roda Lâmina']],
  [SHOP_LOOK, false, ['rims:all', 'neon:rgb'], ['Pintura Cromado preto']],
  [SHOP_LOOK, true, [], []],
  [
    { paint: 'sakura', wheels: 'rosaouro', laser: 'rgb' },
    true,
    [],
    ['Pintura Sakura', 'Rodas Rosa-ouro', 'Laser no farol RGB'],
  ],
  [
    { laser: 'red', trail: 'storm', plateText: 'ANA' },
    false,
    [],
    ['Laser no farol', 'Rastro Tempestade', 'Placa personalizada'],
  ],
])('%o, VIP %s, owning %o lacks %o', (fields, vip, owned, reasons) => {
  expect(lookLockReasons(lookFrom(fields), vip, owned)).toEqual(reasons);
});

test('a piece from the trunk counts on its own car, and the model is judged apart', () => {
  // Provider and calls must share this one array: trunk pieces are matched by array identity, so
  // an equal copy would lose the swan wing on kaze too.
  const owned: string[] = [];
  setOwnerProvider(() => ({ owned, tk: { kaze: ['wing:swan'] } }));
  const lacks = (model: string) => lookLockReasons(lookFrom({ model, wing: 'swan' }), false, owned);
  expect([lacks('kaze'), lacks('aero')]).toEqual([[], [itemDisplayName('wing', 'swan')]]);
  expect([[], ['pl:kaze']].map((list) => lookModelLocked(lookFrom({ model: 'kaze' }), true, list))).toEqual([
    false,
    true,
  ]);
});

// `square` shows the gap trimmed when no name is found, and `constructor` that inherited object
// keys are no items.
test.each([
  ['laser', 'red', 'Laser no farol vermelho'],
  ['laser', 'toxico', 'Laser Tóxico'],
  ['rim', 'square', 'Roda'],
  ['ts', 'ab1', 'Fita de reboque vermelha'],
  ['ts', 'zz1', 'Item da loja'],
  ['wheels', 'black', 'Item da loja'],
  ['wing', 'unica', ''],
  ['constructor', 'x', 'Item da loja'],
])('%s %s is called "%s"', (kind, value, name) => expect(itemDisplayName(kind, value)).toBe(name));
