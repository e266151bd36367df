import { expect, test } from 'vitest';
import { CAR_SPECS } from './carCatalogue';

test('an edition is its base car under another name and paint', () => {
  expect(CAR_SPECS.aero_ouro).toEqual({
    ...CAR_SPECS.aero,
    id: 'aero_ouro',
    name: 'Aero RS Ouro',
    fixedPaint: 'excl-gold',
  });
});

test('only real ids name a car', () => {
  for (const id of ['constructor', '__proto__', 'toString'])
    expect([CAR_SPECS[id], id in CAR_SPECS]).toEqual([undefined, false]);
});
