// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { readRecord, writeText } from '@/base/storage';
import { stripeCode, stripeDefaults } from '@/cars/look/stripes';
import { lookFrom } from '@/cars/owned/pageLooks';
import { applyCarFaixas, carFaixas, faixasForUser, faixasFromServer, setCarFaixas } from './faixasStore';
import { lookSaveHook, userLookFor } from './lookSync';

const fa1 = stripeCode(stripeDefaults('a'));

// A player's name matches whatever its case, since 'ANA' finds what is stored for 'ana', but a
// model's name must fit exactly.
test("each model has its own stripes, and they are one player's", () => {
  // The `__proto__` entry would lend its `fa1` to lookups by that name if it ever became the
  // record's prototype.
  const cars = `{"__proto__":{"fa1":"${fa1}"},"Kaze":{"fa1":"${fa1}"},"ryu":{"fa1":"?"},"aero":{"fa2":"${fa1}"}}`;
  writeText('corvena.faixas', `{"u":"ana","cars":${cars}}`);
  faixasForUser('ANA');
  // Aero's lone `fa2` comes back as `fa1`, and the unreadable code of `ryu` leaves nothing.
  expect(['aero', 'Kaze', 'ryu', 'constructor', 'fa1'].map(carFaixas)).toEqual([{ fa1 }, {}, {}, {}, {}]);

  const look = lookFrom({ model: 'kaze', fa1 });
  applyCarFaixas(look);
  expect(look.fa1).toBeUndefined();
  setCarFaixas('aero', { fa1: 'none' });
  expect(carFaixas('aero')).toEqual({});

  // Of a hundred cars the first eighty stay, so `car79` is the last one kept.
  faixasFromServer('Ana', Object.fromEntries(Array.from({ length: 100 }, (_, nth) => [`car${nth}`, { fa1 }])));
  expect([carFaixas('car79'), carFaixas('car80')]).toEqual([{ fa1 }, {}]);
  faixasForUser('Bia');
  expect(readRecord('corvena.faixas')).toEqual({ u: 'bia', cars: {} });
});

test('the device remembers the looks of the eight accounts that saved last, whatever they are called', () => {
  const owner = (playerKey: string) => ({ playerKey, vip: false, owned: [], user: null });
  const save = (name: string, paint = 'red') => lookSaveHook(owner(name), lookFrom({ paint }));
  const paintOf = (name: string) => userLookFor(owner(name))?.paint;
  // Saving Ana again moves her to the end, which leaves Bia as the oldest of eight.
  for (const name of ['Ana', 'Bia', 'c', 'd', 'e', 'f', 'g', 'h', 'Ana']) save(name);
  expect(['__proto__', 'constructor'].map(paintOf)).toEqual([undefined, undefined]);
  save('__proto__', 'blue');
  save('Ana', 'chrome');
  // `__proto__` was the ninth name and pushed Bia out. Chrome is locked for Ana, so that save is
  // skipped and her red look remains.
  expect(['Ana', 'Bia', '__proto__'].map(paintOf)).toEqual(['red', undefined, 'blue']);
});
